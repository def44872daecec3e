local function Answer(name, operation, tint)
  return PushButton(name, {w = 340, h = 110}, "", on("", operation), tint, {id = "Btn_" .. name})
end

-- What the patch says and asks, over the loading picture.
Template "LaunchView" {
  rect = {fill = true},
  LaunchView {MessageShow = ref "Message", ModalPanel = ref "Modal", ModalText = ref "Modal/Card/Text",
    OkBtn = ref "Modal/Card/Buttons/OK", CancelBtn = ref "Modal/Card/Buttons/Cancel", progress = ref "Progress",
    EventSysObj = ref "Events"},
  Object "Events" {},
  Text "Message" {rect = {y = 190, w = 1040, h = 70, anchor = "bottom"}, fontSize = 40, bold = true, color = paint "white",
    outlineWidth = 4, outlineColor = paint "ink"},
  Slider "Progress" {
    rect = {y = 130, w = 960, h = 34, anchor = "bottom"}, active = false, interactable = false, fill = ref "Progress/Way/Fill",
    Image "Back" {rect = {fill = true}, sprite = ui "pill", color = paint("ink", 0.5), raycastTarget = false},
    Object "Way" {rect = {fill = true, inset = 5},
      Image "Fill" {rect = {min = {0, 0}, max = {0, 1}}, sprite = ui "pill", color = paint "sun", raycastTarget = false}},
  },
  Image "Modal" {
    rect = {fill = true}, active = false, color = paint("ink", 0.55),
    Panel("Card", {w = 980, h = 480}, "paper", {
      Text "Text" {rect = {fill = true, inset = {70, 170, 70, 50}}, fontSize = 42, color = paint "ink"},
      Object "Buttons" {
        rect = {y = 50, w = 860, h = 120, anchor = "bottom"}, HorizontalLayoutGroup {spacing = 40, alignment = TextAlign.MiddleCenter},
        Answer("Cancel", "LaunchView.OnClickCancle", "slate"), Answer("OK", "LaunchView.OnClickOk", "leaf"),
      },
    }),
    Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}},
  },
}
