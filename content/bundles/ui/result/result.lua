-- After a race: how it went, what it brought, and where to go next.
local function pic(name) return asset("ui/ingameui:" .. name) end

local function goal(name, y)
  return Object(name) {rect = {anchor = "top", y = y, w = 456, h = 84},
    Image "Socket" {rect = {anchor = "left", w = 84, h = 84}, sprite = pic "socket", color = paint "slate", raycastTarget = false}, Icon("Got", {anchor = "left", w = 84, h = 84}, "star"),
    Label("Text", "", {rect = {fill = true, inset = {96, 0, -4, 0}}, fontSize = 30, bold = true, alignment = TextAlign.MiddleLeft})}
end
Template "ResultRow" {
  rect = {w = 784, h = 62}, LayoutElement {preferredWidth = 784, preferredHeight = 62},
  Image "Back" {rect = {fill = true}, sprite = ui "pill", color = paint("mist", 0.8), raycastTarget = false},
  Image "SelfBK" {rect = {fill = true}, active = false, sprite = ui "pill", color = paint "sun", raycastTarget = false},
  Label("Rank", "", {rect = {anchor = "left", x = 8, w = 70, h = 62}, fontSize = 44, bold = true, color = paint "sea"}),
  Image "Head" {rect = {anchor = "left", x = 82, w = 58, h = 58}, raycastTarget = false},
  Label("Name", "", {rect = {fill = true, inset = {158, 0, 300, 0}}, fontSize = 38, bold = true, wrap = false, alignment = TextAlign.MiddleLeft}),
  Label("Time", "", {rect = {anchor = "right", x = -30, w = 270, h = 62}, fontSize = 38, bold = true, alignment = TextAlign.MiddleRight}),
}

Template "ResultView" {
  rect = {fill = true}, LocalizationRoot {},
  Image "Shade" {rect = {fill = true}, color = paint("night", 0.45)},
  LocalLabel("Title", "Result_Title", {
    rect = {anchor = "top", y = -22, w = 1000, h = 110}, fontSize = 92, bold = true, color = paint "white", outlineWidth = 5, outlineColor = paint "ink"
  }),
  Object "Cards" {
    rect = {y = 22, w = 1380, h = 740},
    Panel("Own", {anchor = "left", w = 510, h = 740}, "paper", {
      Image "Medal" {rect = {anchor = "top", y = 46, w = 248, h = 301}, sprite = pic "medal1", preserveAspect = true, raycastTarget = false},
      Label("Time", "", {rect = {anchor = "top", y = -262, w = 440, h = 84}, fontSize = 74, bold = true, color = paint "sea"}),
      goal("Goal1", -408), goal("Goal2", -508), goal("Goal3", -608),
    }),
    Panel("Ranks", {anchor = "right", w = 840, h = 740}, "paper", {
      Object "Rows" {rect = {anchor = "top", y = -36, w = 784, h = 668}, VerticalLayoutGroup {spacing = 16}},
    }),
  },
  Object "Next" {rect = {anchor = "bottom", y = 34, w = 1380, h = 122}, HorizontalLayoutGroup {spacing = 30, alignment = TextAlign.MiddleCenter},
    MenuButton("Menu", {w = 400, h = 118}, "Result_Menu", "slate", "home"), MenuButton("Again", {w = 400, h = 118}, "Result_Again", "sky", "again"),
    MenuButton("NextRace", {w = 480, h = 118}, "Result_Next", "orange", "flagicon")},
}
