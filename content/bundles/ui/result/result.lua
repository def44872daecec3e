-- After a race: how it went, what it brought, and where to go next.
local function pic(name) return asset("ui/ingameui:" .. name) end

local function goal(name, y)
  return Object(name) {rect = {anchor = "topright", x = -30, y = y, w = 430, h = 80},
    Image "Socket" {rect = {anchor = "left", w = 78, h = 78}, sprite = pic "socket", color = paint "slate", raycastTarget = false},
    Icon("Got", {anchor = "left", w = 78, h = 78}, "star"),
    Label("Text", "", {rect = {fill = true, inset = {92, 0, -4, 0}}, fontSize = 30, bold = true, alignment = TextAlign.MiddleLeft})}
end
Template "ResultRow" {
  rect = {w = 944, h = 58}, LayoutElement {preferredWidth = 944, preferredHeight = 58},
  Image "Back" {rect = {fill = true}, sprite = ui "pill", color = paint("mist", 0.8), raycastTarget = false},
  Image "SelfBK" {rect = {fill = true}, active = false, sprite = ui "pill", color = paint "sun", raycastTarget = false},
  Label("Rank", "", {rect = {anchor = "left", x = 8, w = 70, h = 62}, fontSize = 44, bold = true, color = paint "sea"}),
  Image "Head" {rect = {anchor = "left", x = 82, w = 58, h = 58}, waitsForSprite = true, raycastTarget = false},
  Label("Name", "", {rect = {fill = true, inset = {158, 0, 300, 0}}, fontSize = 38, bold = true, wrap = false,
    alignment = TextAlign.MiddleLeft}),
  Label("Time", "", {rect = {anchor = "right", x = -30, w = 270, h = 62}, fontSize = 38, bold = true, alignment = TextAlign.MiddleRight}),
}

-- The cards leave room for the driver: beside them, or above on an upright screen.
Template "ResultView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFitSelf {},
  Label("Title", "", {
    rect = {anchor = "topleft", x = 50, y = -30, w = 700, h = 110}, fontSize = 76, bold = true, color = paint "white", outlineWidth = 5,
    outlineColor = paint "ink", alignment = TextAlign.MiddleLeft
  }),
  Label("Ahead", "", {rect = {anchor = "topleft", x = 50, y = -142, w = 490, h = 100}, fontSize = 36, bold = true,
    color = paint "white", outlineWidth = 3, outlineColor = paint "ink", alignment = TextAlign.UpperLeft}),
  Object "Cards" {
    rect = {anchor = "right", x = -30, y = 74, w = 1000, h = 870}, upright = {anchor = "bottom", y = 190, w = 1000, h = 870},
    Panel("Own", {anchor = "top", w = 1000, h = 304}, "paper", {
      -- From the fourth place on a number, as in the race.
      Image "Medal" {rect = {anchor = "left", x = 34, y = 2, w = 190, h = 230}, sprite = pic "medal1", preserveAspect = true,
        raycastTarget = false,
        Image "Th" {rect = {anchor = "topleft", x = 103, y = -48, w = 89, h = 83}, sprite = pic "th", active = false,
          raycastTarget = false}},
      Label("Time", "", {rect = {anchor = "left", x = 232, y = 20, w = 300, h = 84}, fontSize = 58, bold = true, color = paint "sea"}),
      Image "Record" {rect = {anchor = "left", x = 244, y = 94, w = 280, h = 56}, active = false, sprite = ui "pill",
        color = paint "orange", raycastTarget = false,
        LocalLabel("Text", "Hud_Record", {fontSize = 34, bold = true, color = paint "white"})},
      CoinCount({anchor = "left", x = 322, y = -60, w = 200, h = 60}, "ink"),
      Label("Bests", "", {rect = {anchor = "right", x = -30, w = 420, h = 200}, fontSize = 36, bold = true, color = paint "slate"}),
      goal("Goal1", -26), goal("Goal2", -110), goal("Goal3", -194),
    }),
    Panel("Ranks", {anchor = "top", y = -318, w = 1000, h = 552}, "paper", {
      Object "Rows" {rect = {anchor = "top", y = -22, w = 944, h = 510}, VerticalLayoutGroup {spacing = 6}},
    }),
  },
  -- What stands first is where the keys begin.
  Object "Next" {rect = {anchor = "bottomright", x = -30, y = 30, w = 1340, h = 122},
    upright = {anchor = "bottom", y = 30, w = 1340, h = 122}, HorizontalLayoutGroup {spacing = 30, alignment = TextAlign.MiddleRight},
    MenuButton("NextRace", {w = 480, h = 118}, "Result_Next", "orange", "flagicon"),
    MenuButton("Again", {w = 400, h = 118}, "Result_Again", "sky", "again"),
    MenuButton("Menu", {w = 400, h = 118}, "Result_Menu", "slate", "home")},
  Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}},
}
