-- The courses, each at a place that is to be seen there, with its map. The look of a course gives the place as its `card`, see
-- CourseMoment.
local function card(name, moment, isRaining)
  local map = courseMap(name, 120, 13, 8)
  map.size = nil
  local picture = CourseMoment(name, moment.eye, moment.to, moment.racers, {480, 400}, isRaining)
  for _, part in ipairs {{group = map, at = {22, 258}}, {pen = {{4, 4, 4, 396, 476, 396, 476, 4, 4, 4}}, width = 14, fill = "#ffffff"}} do
    picture[#picture + 1] = part
  end
  return picture
end
local pictures = forCourses(function(name) return card(name, lookOf(name).card) end)
pictures.palm_bay_rain = card("palm_bay", {eye = {764.4, -1, 1.9}, to = {750, 2.8, 1.9}, racers = {{3, 758.6, 1, -8}, {5, 751, -1.8}}},
  true)
-- The more of them, the harder the course.
pictures.pepper = {size = {96, 96}, {pen = {{34, 66, 36, 50, 46, 36, 60, 26}}, width = 28, fill = palette.red},
  {pen = {{60, 26, 76, 20, 88, 22}}, width = 12, fill = palette.red},
  {pen = {{38, 60, 42, 48, 50, 38}}, width = 6, fill = "#ffffff", alpha = 0.5},
  {pen = {{34, 74, 32, 84, 24, 90}}, width = 8, fill = palette.moss}, {pen = {{22, 70, 34, 76, 46, 70}}, width = 10, fill = palette.leaf}}
Sprites "maps" (pictures)

local peppers = {}
for i = 1, 5 do peppers[i] = Image(tostring(i)) {rect = {w = 26, h = 26}, sprite = asset ":pepper", raycastTarget = false} end
Template "TrackCell" {
  rect = {w = 330, h = 410}, Image {sprite = ui "panel", color = paint "paper"}, Button {pressedScale = 0.97},
  Image "Chosen" {rect = {fill = true, inset = -8}, sprite = ui "frame", color = paint "orange", raycastTarget = false, active = false},
  Image "Map" {rect = {y = -17, w = 296, h = 247, anchor = "top"}, waitsForSprite = true, raycastTarget = false},
  Image "Best" {rect = {y = 152, w = 284, h = 40, anchor = "bottom"}, color = paint("ink", 0.65), raycastTarget = false, active = false,
    Label("Text", "", {fontSize = 28, bold = true, color = paint "white"})},
  Label("Name", "", {rect = {y = 68, w = 310, h = 70, anchor = "bottom"}, fontSize = 46, bold = true, color = paint "sea", wrap = false}),
  Label("Length", "", {rect = {x = 26, y = 30, w = 150, h = 40, anchor = "bottomleft"}, fontSize = 28, color = paint "slate",
    alignment = TextAlign.MiddleLeft, wrap = false}),
  Object "Stars" {rect = {x = -24, y = 30, w = 160, h = 36, anchor = "bottomright"},
    HorizontalLayoutGroup {alignment = TextAlign.MiddleRight}, peppers},
}
