-- What karts are made of, as toys: eight bodies that are told apart from far behind.

-- Drawn after the beams of headlights, which lie on the road: they do not shine on the tyres that stand in them.
local above = 2002
Material "paint" {shader = "Quorrin2/NormalSpecularCubeReflect", gloss = 0.6, queue = above}
Material "rubber" {shader = "Quorrin2/NormalSpecularCubeReflect", gloss = 0.12, queue = above}
Material "lamp" {shader = "Unlit", queue = above}

local white, ink, steel, seat = "#ffffff", "#22314f", "#aab4c4", "#4a5878"

-- Red ones behind, white ones in front. They shine at night, as part 2.
local function lamps(x, y, z, size)
  return pairOf {{lathe = {1.1, -0.5, 1, 0.2, 0, 0.5}, steps = 12, scale = size, at = {x, y, z}, turn = {-90, 0, 0}, part = 2,
    color = "#ff4f45", dark = "#ff4f45"}}
end
local function lights(x, y, z, size)
  local at, turn = {x, y + 0.02, z + 0.07}, {84, 0, 0}
  return pairOf {{lathe = {1, 0, 0, 0.3}, steps = 8, scale = size, at = at, turn = turn, part = 2, color = "#fff6c8",
    dark = "#fff6c8", small = true},
    {lathe = {0.8, -1.6, 1, 0}, steps = 8, scale = size, at = at, turn = turn, color = "#e4e9f1", dark = steel, small = true}}
end
local function pipes(at)
  return pairOf {{lathe = {0.05, 0, 0.08, 0.22}, steps = 7, at = at, turn = {-82, 0, 0}, color = "#e4e9f1", small = true},
    {lathe = {0.08, 0.22, 0, 0.2}, steps = 7, at = at, turn = {-82, 0, 0}, color = ink, dark = ink, small = true}}
end

local karts = complete(kartBodies, {
  -- Round as its name: one smooth stone that rolls.
  pebble = {
    {loft = {-1.06, 0, 0, 0.5, -1, 0.42, 0.2, 0.5, -0.8, 0.66, 0.29, 0.52, -0.5, 0.68, 0.3, 0.52, -0.1, 0.52, 0.26, 0.46,
      0.4, 0.38, 0.21, 0.42, 0.9, 0.25, 0.13, 0.38, 1.1, 0, 0, 0.35},
      steps = 14, color = palette.sky, dark = "#2f86cf"},
    {loft = {-0.94, 0, 0, 0.78, -0.86, 0.26, 0.14, 0.8, -0.62, 0.32, 0.24, 0.84, -0.44, 0.26, 0.22, 0.86, -0.4, 0, 0, 0.86},
      steps = 10, color = white},
    {loft = {0.2, 0, 0, 0.62, 0.3, 0.1, 0.06, 0.58, 0.9, 0.08, 0.06, 0.47, 1, 0, 0, 0.42}, steps = 6, color = white, small = true},
    lamps(0.42, 0.56, -0.99, 0.11), lights(0.2, 0.45, 0.92, 0.08)},
  -- Long and low, with a wing that one sees before the kart.
  comet = {
    {loft = {-1, 0, 0, 0.44, -0.98, 0.22, 0.16, 0.44, -0.6, 0.34, 0.24, 0.45, -0.1, 0.34, 0.18, 0.4, 0.5, 0.24, 0.14, 0.36,
      1.1, 0.1, 0.07, 0.3, 1.24, 0, 0, 0.28},
      steps = 12, color = palette.red, dark = "#b5323f"},
    {loft = {0.3, 0, 0, 0.52, 0.34, 0.07, 0.03, 0.51, 1.04, 0.05, 0.03, 0.35, 1.1, 0, 0, 0.33}, steps = 4, color = white, small = true},
    pairOf {{loft = {-0.42, 0, 0, 0.32, -0.36, 0.12, 0.1, 0.32, 0, 0.15, 0.12, 0.32, 0.4, 0, 0, 0.3}, steps = 7,
      at = {0.42, 0, 0}, color = white},
      {box = {0.05, 0.46, 0.16}, at = {0.26, 0.8, -0.92}, turn = {-14, 0, 0}, color = ink},
      {loft = {-0.26, 0, 0.1, 0, -0.24, 0.03, 0.19, 0, 0.2, 0.03, 0.15, -0.02, 0.24, 0, 0.08, -0.02}, square = 3, steps = 8,
        at = {0.8, 1.06, -1.02}, color = palette.red},
      {box = {0.04, 0.16, 0.32}, at = {0.62, 0.25, 1.1}, color = palette.red, small = true}},
    {loft = {-0.18, 0, 0, -0.03, -0.17, 0.79, 0.035, -0.02, 0.1, 0.79, 0.05, 0.02, 0.18, 0, 0, 0.02}, square = 5,
      steps = 12, at = {0, 1.05, -1.02}, turn = {-12, 0, 0}, color = palette.sun, dark = "#f2a52c"},
    {box = {0.5, 0.012, 0.3}, at = {0, 1.1, -1.03}, turn = {-12, 0, 0}, color = palette.red, small = true},
    {box = {1.24, 0.04, 0.26}, at = {0, 0.2, 1.1}, color = palette.sun}, lamps(0.3, 0.34, -0.93, 0.07)},
  -- A nut that lies on its side, cap to the rear.
  acorn = {
    {loft = {-0.74, 0.46, 0.44, 0.64, -0.4, 0.5, 0.34, 0.54, 0.1, 0.47, 0.27, 0.46, 0.6, 0.34, 0.22, 0.42, 0.92, 0.14, 0.1, 0.4,
      1, 0.05, 0.04, 0.4, 1.14, 0, 0, 0.4},
      steps = 12, color = "#f0a850", dark = "#b87438"},
    {group = {{lathe = {0.5, -0.06, 0.6, 0.02, 0.58, 0.13}, steps = 16, far = 9, color = "#a86c3e", dark = "#a86c3e"},
        {lathe = {0.58, 0.13, 0.48, 0.22}, steps = 16, far = 9, color = "#8a5632", dark = "#8a5632"},
        {lathe = {0.48, 0.22, 0.28, 0.3}, steps = 16, far = 9, color = "#a86c3e", dark = "#a86c3e"},
        {lathe = {0.28, 0.3, 0, 0.34}, steps = 16, far = 9, color = "#8a5632", dark = "#8a5632"}},
      at = {0, 0.62, -0.72}, turn = {-84, 0, 0}, scale = 0.95},
    {tube = {0.055, 0, 0.68, -1.02, 0, 0.73, -1.16, 0.04, 0.86, -1.22}, steps = 5, color = "#5f3a22"},
    pairOf {{loft = {-0.36, 0, 0, 0, -0.2, 0.13, 0.025, 0.05, 0.05, 0.17, 0.03, 0.07, 0.32, 0, 0, -0.02}, steps = 6,
      at = {0.58, 0.63, 0.66}, turn = {0, 0, -12}, color = "#8fdc5a", dark = palette.leaf},
      {tube = {0.022, 0.26, 0.5, 0.52, 0.42, 0.62, 0.58, 0.57, 0.69, 0.66}, steps = 4, color = "#5f3a22", small = true}},
    lamps(0.46, 0.44, -0.9, 0.08), lights(0.22, 0.48, 0.78, 0.08)},
  -- A hull, a funnel, a life-belt: everything a sailor wants on land.
  tugboat = {
    {loft = {-1.04, 0, 0, 0.42, -1.04, 0.46, 0.2, 0.42, -0.4, 0.52, 0.2, 0.42, 0.4, 0.48, 0.22, 0.44, 0.86, 0.28, 0.26, 0.5,
      1.14, 0, 0.2, 0.6}, square = 3.4,
      steps = 12, color = palette.sea, dark = palette.deep},
    {loft = {-1.08, 0, 0, 0.66, -1.08, 0.52, 0.07, 0.64, -0.4, 0.57, 0.06, 0.62, 0.4, 0.52, 0.06, 0.66,
      0.88, 0.32, 0.06, 0.76, 1.2, 0, 0.05, 0.86},
      square = 3, steps = 10, color = white},
    {loft = {-0.9, 0.36, 0.1, 0.24, 0.5, 0.34, 0.1, 0.24, 0.96, 0, 0.1, 0.3}, square = 3, steps = 6, color = palette.red, small = true},
    {group = {{lathe = {0.18, 0, 0.17, 0.46}, steps = 10, color = palette.red},
      {lathe = {0.17, 0.46, 0.165, 0.7}, steps = 10, color = white},
        {lathe = {0.165, 0.7, 0.16, 0.9, 0.2, 0.92, 0.2, 1.02, 0, 0.98}, steps = 10, color = ink, dark = ink}},
      at = {-0.36, 0.64, -0.8}, turn = {-7, 0, 0}},
    {group = {{lathe = {0.24, 0, 0.18, 0.05, 0.12, 0}, steps = 12, far = 7, color = "#ff6a4f", dark = "#ff6a4f"}},
      at = {0.16, 0.72, -1.12}, turn = {-90, 0, 0}},
    lamps(0.42, 0.42, -1.05, 0.07), lights(0.2, 0.62, 0.92, 0.08)},
  -- Wings it does not need and would not give away.
  swallow = {
    {loft = {-1.1, 0, 0, 0.5, -1, 0.16, 0.12, 0.5, -0.6, 0.36, 0.24, 0.48, -0.1, 0.36, 0.2, 0.42, 0.5, 0.26, 0.17, 0.4,
      0.95, 0.12, 0.1, 0.38, 1.2, 0, 0, 0.34},
      steps = 12, color = "#9a66e0", dark = "#6a3fb0"},
    {loft = {-0.8, 0.24, 0.1, 0.3, 0.4, 0.24, 0.1, 0.27, 0.9, 0, 0, 0.3}, steps = 8, color = white, small = true},
    pairOf {{loft = {0, 0.3, 0.05, 0, 0.45, 0.26, 0.04, 0.02, 0.85, 0.17, 0.03, 0.08}, steps = 6, at = {0.24, 0.56, -0.62},
      turn = {-33, 104, -48},
        color = "#9a66e0", dark = "#7a4cc0"},
      {loft = {0.84, 0.175, 0.032, 0.08, 1.2, 0, 0.01, 0.17}, steps = 6, at = {0.24, 0.56, -0.62},
        turn = {-33, 104, -48}, color = palette.pink},
      {loft = {0, 0.13, 0.03, 0, 0.5, 0, 0.01, 0.06}, steps = 5, at = {0.06, 0.52, -0.9}, turn = {-8, 158, 0}, color = palette.pink}},
    lamps(0.2, 0.46, -0.95, 0.07), lights(0.16, 0.44, 0.84, 0.07)},
  -- Grows a little every summer.
  cactus = {
    {loft = {-0.7, 0, 0, 0.4, -0.68, 0.4, 0.2, 0.4, -0.2, 0.48, 0.22, 0.42, 0.3, 0.45, 0.22, 0.42, 0.7, 0.36, 0.2, 0.4,
      1, 0.2, 0.12, 0.38, 1.08, 0, 0, 0.38},
      square = 2.5, steps = 12, color = "#62c44e", dark = palette.moss},
    {lathe = {0.3, 0, 0.41, 0.34, 0.47, 0.34, 0.48, 0.46, 0, 0.43}, steps = 12, scale = {1.12, 1, 0.8},
      at = {0, 0.26, -0.76}, color = "#ef8450", dark = "#b85a36"},
    {tube = {0.15, 0.2, 0.56, -0.76, 0.48, 0.7, -0.8, 0.6, 0.92, -0.82, 0.6, 1.36, -0.82}, steps = 8, color = "#7fe06a", dark = "#3f9a4a"},
    {lathe = {0.15, 0, 0.11, 0.1, 0, 0.15}, steps = 8, at = {0.6, 1.36, -0.82}, color = "#8cea74", dark = "#7fe06a"},
    {lathe = {0.13, 0, 0.12, 0.07, 0, 0.1}, steps = 8, at = {0.6, 1.48, -0.82}, color = "#ff6fae", dark = "#f0468f"},
    {tube = {0.15, -0.2, 0.56, -0.76, -0.48, 0.68, -0.8, -0.6, 0.88, -0.82, -0.6, 1.08, -0.82}, steps = 8,
      color = "#7fe06a", dark = "#3f9a4a"},
    {lathe = {0.15, 0, 0.11, 0.1, 0, 0.15}, steps = 8, at = {-0.6, 1.08, -0.82}, color = "#8cea74", dark = "#7fe06a"},
    lamps(0.2, 0.38, -1.06, 0.07),
    lights(0.22, 0.48, 0.92, 0.09)},
  -- Never spills a drop. The spout leads through left bends, the handle through right ones.
  teapot = {
    {loft = {-1.06, 0, 0, 0.56, -0.99, 0.33, 0.24, 0.57, -0.8, 0.47, 0.36, 0.58, -0.56, 0.47, 0.36, 0.57, -0.2, 0.45, 0.24, 0.46,
      0.4, 0.36, 0.19, 0.42, 0.9, 0.22, 0.12, 0.38, 1.06, 0, 0, 0.36},
      steps = 13, color = "#37c2b4", dark = "#1f8f92"},
    {tube = {0.1, -0.3, 0.74, -0.74, -0.58, 0.86, -0.76, -0.76, 1, -0.76, -0.94, 1.16, -0.76}, steps = 7,
      color = "#37c2b4", dark = "#1f8f92"},
    {lathe = {0.1, 0, 0.14, 0.05, 0.08, 0.03}, steps = 7, at = {-0.94, 1.14, -0.76}, turn = {0, 0, 42},
      color = palette.sun, dark = palette.sun},
    {tube = {0.06, 0.26, 0.86, -0.74, 0.6, 1.04, -0.74, 0.86, 0.98, -0.74, 0.82, 0.82, -0.74, 0.4, 0.74, -0.74}, steps = 6,
      color = palette.sun, dark = "#f2a52c"},
    {lathe = {0.3, 0, 0.25, 0.08, 0, 0.13}, steps = 12, far = 7, at = {0, 0.89, -0.7}, color = palette.sun, dark = "#f2a52c"},
    {ball = 0.075, steps = 4, at = {0, 1.06, -0.7}, color = palette.red},
    pairOf {{ball = {0.09, 0.09, 0.03}, steps = 3, at = {0.24, 0.68, -0.99}, turn = {-12, -22, 0}, color = white, dark = white},
      {ball = {0.07, 0.07, 0.03}, steps = 3, at = {0.13, 0.5, -1.04}, color = white, dark = white, small = true}},
      lamps(0.36, 0.44, -0.98, 0.07), lights(0.22, 0.46, 0.84, 0.08)},
  -- Drives against the wind, and thanks it for the help.
  windmill = {
    {loft = {-0.94, 0, 0, 0.42, -0.92, 0.42, 0.2, 0.42, -0.2, 0.47, 0.2, 0.42, 0.4, 0.42, 0.21, 0.42, 0.82, 0.28, 0.2, 0.44,
      1.04, 0, 0.12, 0.46}, square = 3.2, steps = 12, color = "#4f74b8",
      dark = "#34508c"},
    {loft = {-0.96, 0, 0, 0.6, -0.95, 0.46, 0.05, 0.6, 0.4, 0.46, 0.05, 0.62, 0.86, 0.3, 0.05, 0.64, 1.1, 0, 0.05, 0.6}, square = 3,
      steps = 10, color = white},
    {lathe = {0.37, 0, 0.3, 0.3}, steps = 8, at = {0, 0.58, -0.78}, color = "#fff6e4", dark = "#d9c4a0"},
    {lathe = {0.35, 0, 0.16, 0.2, 0, 0.3}, steps = 8, at = {0, 0.87, -0.78}, color = palette.red, dark = "#b5323f"},
    {tube = {0.05, 0, 1, -0.9, 0, 1, -1.24}, steps = 5, color = "#7d5236"}, lamps(0.34, 0.42, -0.95, 0.07), lights(0.24, 0.5, 0.86, 0.08)},
})

local sail = {{box = {0.035, 0.7, 0.03}, at = {0, 0.36, 0}, color = "#7d5236"},
  {box = {0.17, 0.5, 0.015}, at = {0.09, 0.45, 0.01}, color = white, dark = "#ffe9c2"}}
KartModel "sails" {{ball = 0.07, steps = 3, color = palette.red}, {group = sail}, {group = sail, turn = {0, 0, 90}},
  {group = sail, turn = {0, 0, 180}}, {group = sail, turn = {0, 0, 270}}}

-- Antennas, from the foot of the rod and from its tip.
Model "aerial_rod" {{lathe = {0.05, 0, 0.03, 0.05, 0.013, 0.06, 0.009, 0.95}, steps = 5, color = "#e4e9f1", dark = steel}}
local star = {{ball = {0.07, 0.07, 0.05}, steps = 4, at = {0, 0.14, 0}, color = palette.sun}}
for i = 0, 4 do
  star[i + 2] = {group = {{lathe = {0.075, 0.02, 0, 0.18}, steps = 4, scale = {1, 1, 0.6}, color = palette.sun, dark = "#f2a52c"}},
    at = {0, 0.14, 0}, turn = {0, 0, i * 72}}
end
Model "aerial_star" (star)
Model "aerial_duck" {
  {ball = {0.1, 0.075, 0.14}, steps = 5, at = {0, 0.06, 0}, color = "#ffe25a", dark = palette.sun},
  {ball = 0.075, steps = 5, at = {0, 0.17, 0.08}, color = "#ffe25a", dark = palette.sun},
  {lathe = {0.035, 0, 0, 0.07}, steps = 5, at = {0, 0.16, 0.14}, turn = {90, 0, 0}, scale = {1.2, 1, 0.6}, color = palette.orange},
  {lathe = {0.05, 0, 0, 0.1}, steps = 5, at = {0, 0.08, -0.11}, turn = {-50, 0, 0}, color = "#ffe25a"},
  pairOf {{ball = 0.014, steps = 2, at = {0.04, 0.19, 0.14}, color = ink, dark = ink},
    {ball = {0.03, 0.045, 0.08}, steps = 3, at = {0.095, 0.07, -0.01}, color = palette.sun}},
}
-- Somebody at the table will miss it.
Model "aerial_pencil" {{group = {
  {lathe = {0, -0.06, 0.05, -0.05, 0.052, 0.02}, steps = 6, color = palette.pink},
  {lathe = {0.056, 0.02, 0.056, 0.06}, steps = 6, color = "#e4e9f1"},
  {lathe = {0.052, 0.06, 0.052, 0.29}, steps = 6, color = palette.sun, dark = "#f2a52c"},
  {lathe = {0.052, 0.29, 0.018, 0.37}, steps = 6, color = "#ffe4b8"}, {lathe = {0.018, 0.37, 0, 0.41}, steps = 6, color = ink, dark = ink}},
  turn = {0, 0, -12}}}
local balloons = {}
for i, it in ipairs {{-0.1, 0.2, 0.02, "red"}, {0.1, 0.24, 0.03, "sky"}, {0, 0.37, -0.05, "sun"}} do
  balloons[i] = {group = {{ball = {0.095, 0.115, 0.095}, steps = 5, at = {it[1], it[2], it[3]}, color = palette[it[4]]},
    {tube = {0.006, 0, -0.02, 0, it[1], it[2] - 0.1, it[3]}, steps = 3, color = white}}}
end
Model "aerial_balloons" (balloons)
local half = {{prism = {0.012, 0, 0.36, 0.14, 0.22, 0, 0.22}, turn = {-90, 0, 0}, color = palette.pink, dark = palette.pink},
  {prism = {0.012, 0, 0.22, 0.14, 0.22, 0, -0.02}, turn = {-90, 0, 0}, color = palette.sky, dark = palette.sky}}
local other = {with(half[1], {color = palette.sun, dark = palette.sun}), with(half[2], {color = white, dark = white})}
local kite = {{group = half}, {group = other, scale = {-1, 1, 1}},
  {tube = {0.009, 0, 0, 0, 0.05, -0.1, -0.03, -0.04, -0.2, -0.06, 0.04, -0.32, -0.08}, steps = 3, color = white}}
for i, it in ipairs {{0.05, -0.1, -0.03, "sun"}, {-0.04, -0.2, -0.06, "pink"}, {0.04, -0.32, -0.08, "sky"}} do
  kite[i + 3] = {ball = {0.045, 0.02, 0.012}, steps = 3, at = {it[1], it[2], it[3]}, turn = {0, 0, i * 50}, color = palette[it[4]]}
end
Model "aerial_kite" {{group = kite, at = {0, 0.02, 0}, turn = {-8, 0, -10}}}
-- Of those that light the way over Owl Pass.
Model "aerial_lantern" {{ball = {0.12, 0.125, 0.12}, steps = 6, at = {0, 0.15, 0}, color = "#ffb04f", dark = "#ff7f45", part = 2},
  {lathe = {0.065, 0, 0.065, 0.045, 0, 0.05}, steps = 7, color = palette.red},
  {lathe = {0.06, 0.25, 0.06, 0.29, 0, 0.3}, steps = 7, color = palette.red},
  {tube = {0.012, 0, 0.3, 0, 0, 0.34, 0}, steps = 4, color = palette.sun}}

KartModel "suspension" {
  {tube = {0.035, -0.52, 0.31, -0.66, 0.52, 0.31, -0.66}, steps = 4, color = steel},
  {tube = {0.03, -0.5, 0.27, 0.68, 0.5, 0.27, 0.68}, steps = 4, color = steel},
}
-- One metre long, away from the middle.
KartModel "suspensionarm" {{tube = {0.03, 0, 0, 0, 1, -0.08, 0}, steps = 4, color = palette.sun}}
KartModel "steering" {{lathe = {0.13, 0, 0.19, 0, 0.165, 0.03, 0.13, 0}, steps = 10, color = ink, dark = ink},
  {plane = {0.28, 0.06}, color = steel}}

-- The same shapes in other colours.
local function repaint(shapes, colors)
  local list = {}
  for i, shape in ipairs(shapes) do
    local copy = {}
    for key, value in pairs(shape) do copy[key] = type(value) == "string" and colors[value] or value end
    if shape.group then copy.group = repaint(shape.group, colors) end
    list[i] = copy
  end
  return list
end
-- The first shape has the colour of the kart.
eachSkin(kartBodies, function(_, skin, place, look)
  local plain = karts[kartBodies[place]]
  karts[skin] = repaint(plain, {[plain[1].color] = look.color, [plain[1].dark] = look.dark})
end)

-- These are their own seats.
local hollow = {acorn = true, teapot = true, windmill = true}
for name, shapes in pairs(karts) do
  local kind = name:match "^%a+"
  local body = {
    {tube = {0.03, 0, 0.5, 0.5, 0, 0.68, 0.27}, steps = 4, color = seat}, pipes(kartPipes[kind]), {group = shapes},
  }
  if not hollow[kind] then
    body[4] = {loft = {-0.62, 0, 0, 0.78, -0.6, 0.2, 0.22, 0.74, -0.5, 0.22, 0.26, 0.7, -0.46, 0, 0, 0.68}, square = 3,
      steps = 8, color = seat}
  end
  KartModel("body_" .. name)(body)
  Model("farbody_" .. name)(Simple(body))
end
