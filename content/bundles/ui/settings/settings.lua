local languages = {HorizontalLayoutGroup {spacing = 20, alignment = TextAlign.MiddleCenter}}
for i, name in ipairs {"简体中文", "English", "繁體中文"} do
  languages[i + 1] = Image("Language" .. i) {
    rect = {w = 270, h = 96}, sprite = ui "flat", color = paint "mist", Button {pressedScale = 0.96},
    Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
    Label("Text", name, {fontSize = 38, bold = true}),
  }
end
languages.rect = {y = -200, w = 900, h = 100, anchor = "top"}
local function volume(name, id, y)
  return Object(name .. "Row") {
    rect = {y = y, w = 860, h = 80, anchor = "top"},
    LocalLabel("Name", id, {rect = {w = 260, high = true, anchor = "left"}, fontSize = 40, alignment = TextAlign.MiddleLeft}),
    SlideBar("Card/" .. name .. "Row/" .. name, {w = 560, h = 64, anchor = "right"}, {max = 100, value = 100, tint = "sky"}),
  }
end
Template "SettingsView" {
  rect = {fill = true}, LocalizationRoot {},
  Panel("Card", {w = 1000, h = 760}, "paper", {
    LocalLabel("Title", "Menu_Settings", {rect = {y = -30, w = 800, h = 90, anchor = "top"}, fontSize = 64, bold = true, color = paint "sea"}),
    LocalLabel("Language", "Settings_Language", {rect = {y = -132, w = 800, h = 60, anchor = "top"}, fontSize = 38}),
    Object "Languages" (languages),
    Object "SmoothRow" {
      rect = {y = -538, w = 860, h = 64, anchor = "top"},
      LocalLabel("Name", "Settings_Smooth", {rect = {w = 560, high = true, anchor = "left"}, fontSize = 40, alignment = TextAlign.MiddleLeft}),
      TickBox("Card/SmoothRow/Smooth", {w = 64, h = 64, anchor = "right"}),
    },
    volume("Music", "Settings_Music", -350), volume("Effects", "Settings_Effects", -450),
    MenuButton("Restart", {y = 50, w = 560, h = 110, anchor = "bottom"}, "Menu_Restart", "slate"),
  }),
  BackButton(),
}
