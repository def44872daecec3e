-- What the loading screen shows on the way to a race: a moment on each course, by the name of its sprite. One is seen at a time, so
-- each is a texture of its own.
local has = {}
local function moment(sprite, course, eye, to, racers, isRaining)
  has[sprite] = true
  Sprites("moment_" .. sprite) {[sprite] = CourseMoment(course, eye, to, racers, {1280, 720}, isRaining)}
end
moment("palm_bay", "palm_bay", {40, -2.2, 1.1}, {30, 0.6, 0.9}, {{0, 33.5, -0.6, 8}, {2, 28, 2.6, -4}, {5, 24, -2.4}, {6, 14, 0.5}})
moment("owl_pass", "owl_pass", {60, 2.4, 1.2}, {50, -0.8, 0.9}, {{1, 53.5, 0.4, -8}, {3, 47, -2.4, 5}, {7, 42, 1.6}})
moment("palm_bay_rain", "palm_bay", {256, -2.4, 1.3}, {244, 0.5, 0.8},
  {{4, 250, -0.6, 8}, {1, 245, 2.4, -4}, {7, 240, -2.2}, {3, 232, 0.5}}, true)
moment("frost_fair", "frost_fair", {40, -2.4, 1.3}, {28, 0.6, 1}, {{3, 33.5, -0.6, 8}, {2, 28, 2.6, -4}, {1, 23, -2.2}, {7, 15, 0.4}})
moment("kite_heights", "kite_heights", {500, 3, 3.6}, {516, 0, -0.6}, {{6, 510, 1.4, 5}, {4, 516, -1.8}, {0, 527, 0.8}, {5, 540, -1.4}})
moment("shell_beach", "shell_beach", {126, -2.6, 1.3}, {112, 0.6, 0.8}, {{2, 119, -0.4, -30}, {6, 112, 2}, {0, 105, -1.6}})
-- A course without one has that of its card.
for _, name in ipairs(courses) do
  local card = lookOf(name).card
  if not has[name] then moment(name, name, card.eye, card.to, card.racers) end
end
