-- Where players write to each other, and the square code by which they find each other: a card of the page "Online".
local wide = 800

-- A line takes as much height as its bubble, which is known a frame after it shows.
for name, look in pairs {ChatLineOwn = {side = "right", tint = "mint"}, ChatLineOther = {side = "left", tint = "white"}} do
  Template(name) {
    rect = {w = wide, h = 74},
    Image "Bubble" {
      rect = {w = 700, h = 74, anchor = look.side}, sprite = ui "pill", color = paint(look.tint), raycastTarget = false,
      Component "ImviewInlineText" "Text" {
        rect = {w = 600, h = 50}, fontSize = 34, color = paint "ink", alignment = TextAlign.MiddleLeft,
        material = asset "builtin:emoji", raycastTarget = false,
        _expectSize = {600, 0}, _padding = {52, 26}},
    },
  }
end

local function iconButton(name, rect, tint, icon)
  return Image(name) {rect = rect, sprite = ui "button", color = paint(tint), Button {pressedScale = 0.92},
    Icon("Icon", {w = 50, h = 50}, icon)}
end

function ChatCard(rect, upright)
  local inside, path = {fill = true, inset = {30, 30, 30, 124}}, "Chat/Talk/"
  return Panel("Chat", rect, "cream", {
    Icon("Head", {x = 40, y = -30, w = 72, h = 72, anchor = "topleft"}, "headicon", "sea"),
    Label("Partner", "", {rect = {x = 130, y = -26, w = 450, h = 80, anchor = "topleft"}, fontSize = 46, bold = true, wrap = false,
      richText = false, color = paint "sea", alignment = TextAlign.MiddleLeft}),
    iconButton("Code", {x = -30, y = -22, w = 88, h = 88, anchor = "topright"}, "sky", "code"),
    iconButton("Block", {x = -132, y = -22, w = 88, h = 88, anchor = "topright"}, "slate", "block"),
    Object "Talk" {
      rect = inside, active = false,
      Object "View" {
        rect = {fill = true, inset = {0, 106, 0, 0}}, RectMask {}, TouchArea {}, ScrollRect {content = ref(path .. "View/Lines")},
        Object "Lines" {rect = {wide = true, anchor = "top", h = 100}, VerticalLayoutGroup {spacing = 8}, ContentSizeFitter {}},
      },
      Image "Field" {
        rect = {w = wide - 132, h = 90, anchor = "bottomleft"}, sprite = ui "slot",
        InputField {textComponent = ref(path .. "Field/Window/Text"), placeholder = ref(path .. "Field/Window/Hint"), characterLimit = 200},
        Object "Window" {
          rect = {fill = true, inset = {24, 8, 24, 8}}, RectMask {},
          Component "InlineText" "Text" {rect = {fill = true}, fontSize = 34, color = paint "ink", alignment = TextAlign.MiddleLeft,
            wrap = false, material = asset "builtin:emoji", raycastTarget = false},
          Label("Hint", "", {richText = false, alignment = TextAlign.MiddleLeft, color = paint("slate", 0.7)}),
        },
      },
      iconButton("Send", {w = 118, h = 90, anchor = "bottomright"}, "leaf", "arrow"),
    },
    Object "Codes" {
      rect = inside, active = false,
      RawImage "Picture" {rect = {y = 108, w = 460, h = 460}, raycastTarget = false},
      Label("Said", "", {rect = {y = -194, wide = true, h = 64}, fontSize = 30, richText = false, color = paint "slate"}),
      MenuButton("Save", {w = 390, h = 100, anchor = "bottomleft"}, "Chat_Save", "sky"),
      MenuButton("Read", {w = 390, h = 100, anchor = "bottomright"}, "Chat_Read", "orange"),
    },
  }, upright)
end
