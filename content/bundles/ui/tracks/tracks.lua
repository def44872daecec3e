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
  rect = {w = 500, h = 690}, Image {sprite = ui "panel", color = paint "paper"}, Button {pressedScale = 0.97},
  Image "Chosen" {rect = {fill = true, inset = -8}, sprite = ui "frame", color = paint "orange", raycastTarget = false, active = false},
  Image "Map" {rect = {y = -26, w = 452, h = 377, anchor = "top"}, raycastTarget = false},
  Label("Name", "", {rect = {y = 150, w = 460, h = 80, anchor = "bottom"}, fontSize = 56, bold = true, color = paint "sea"}),
  Label("Length", "", {rect = {y = 106, w = 460, h = 50, anchor = "bottom"}, fontSize = 32, color = paint "slate"}),
  Object "Stars" {rect = {y = 34, w = 300, h = 56, anchor = "bottom"}, HorizontalLayoutGroup {spacing = 8, alignment = TextAlign.MiddleCenter},
    Icon("1", {w = 52, h = 52}, "star"), Icon("2", {w = 52, h = 52}, "star"), Icon("3", {w = 52, h = 52}, "star"), Icon("4", {w = 52, h = 52}, "star"), Icon("5", {w = 52, h = 52}, "star")},
}
