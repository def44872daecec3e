-- The courses, each as one sees it from a balloon, with its map.
local function card(name)
  local look, map = lookOf(name), courseMap(name, 150, 15, 9)
  local view = look.card
  map.size = nil
  return {size = {480, 400}, back = "#ffffff", {box = {10, 10, 460, 380}, fill = view.low, to = view.high},
    {photo = courseObjects(name), eye = view.eye, to = view.to, view = 42, light = look.air},
    {pen = {{4, 4, 4, 396, 476, 396, 476, 4, 4, 4}}, width = 14, fill = "#ffffff"}, {group = map, at = {322, 14}}}
end
Sprites "maps" (forCourses(card))

Template "TrackCell" {
  rect = {w = 560, h = 700}, Image {sprite = ui "panel", color = paint "paper"},
  Image "Map" {rect = {y = -34, w = 492, h = 410, anchor = "top"}, raycastTarget = false},
  Label("Name", "", {rect = {y = 150, w = 500, h = 80, anchor = "bottom"}, fontSize = 56, bold = true, color = paint "sea"}),
  Label("Length", "", {rect = {y = 106, w = 500, h = 50, anchor = "bottom"}, fontSize = 32, color = paint "slate"}),
  Object "Stars" {rect = {y = 34, w = 300, h = 56, anchor = "bottom"}, HorizontalLayoutGroup {spacing = 8, alignment = TextAlign.MiddleCenter},
    Icon("1", {w = 52, h = 52}, "star"), Icon("2", {w = 52, h = 52}, "star"), Icon("3", {w = 52, h = 52}, "star"), Icon("4", {w = 52, h = 52}, "star"), Icon("5", {w = 52, h = 52}, "star")},
}
Template "TracksView" {
  rect = {fill = true}, LocalizationRoot {},
  LocalLabel("Title", "Menu_Tracks", {rect = {x = 180, y = -42, w = 700, h = 92, anchor = "topleft"}, fontSize = 72, bold = true, color = paint "white", outlineWidth = 4, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
  Object "Cells" {rect = {fill = true, inset = {60, 60, 60, 170}}, GridLayoutGroup {cellSize = {560, 700}, spacing = {60, 40}, alignment = TextAlign.MiddleCenter}},
  BackButton(),
}
