-- What moves on a course, by the type that its track gives it. Karts that meet it are thrown off. Its middle is as high as it is wide.
local ink, white = palette.ink, "#ffffff"
local function obstacle(name, size, shapes, o)
  o = o or {}
  Model(name)(shapes)
  Prefab {"DynamicObject/" .. name}(Object(name) {
    MeshRenderer "Shape" {pos = o.pos, scale = o.scale, mesh = asset(":" .. name), sharedMaterials = o.paints or kartPaints(), o.more},
    MeshRenderer "Shade" {pos = {0, 0.06 - size, 0}, scale = size * 1.25, mesh = asset ":shade",
      sharedMaterials = {asset ":shade"}, castShadows = false},
  })
end

-- A spinning top with a lamp.
local top = {
  {lathe = {0, -0.9, 0.16, -0.82, 0.78, -0.22, 0.9, 0.02, 0.86, 0.22, 0.4, 0.5, 0.16, 0.56, 0.14, 0.86, 0, 0.88}, steps = 14,
    color = palette.red, dark = "#b5323f"},
  {lathe = {0.905, -0.06, 0.92, 0.02, 0.9, 0.12}, steps = 14, color = white, dark = palette.mist},
  {ball = 0.17, steps = 4, at = {0, 0.98, 0}, color = "#fff3a0", dark = "#ffd94a", part = 2},
}
-- Knobs all round show that it turns.
for i = 0, 7 do
  local a, tint = i * math.pi / 4, i % 2 == 0 and palette.sun or palette.sky
  top[#top + 1] = {ball = 0.17, steps = 4, at = {math.sin(a) * 0.68, 0.42, math.cos(a) * 0.68}, color = tint, dark = tint}
  top[#top + 1] = {ball = {0.1, 0.2, 0.1}, steps = 4, at = {math.sin(a) * 0.56, -0.46, math.cos(a) * 0.56}, color = tint, dark = tint}
end
obstacle("top", 0.9, top)

-- A wooden owl on wheels, which looks at whoever comes.
obstacle("owl", 1, {
  {lathe = {0, -0.74, 0.66, -0.74, 0.92, -0.3, 0.94, 0.1, 0.78, 0.62, 0.5, 0.9, 0, 1}, steps = 14, color = "#a86a3c", dark = "#7a4630"},
  {ball = {0.62, 0.66, 0.4}, steps = 6, at = {0, -0.16, -0.6}, color = "#f0d2a0", dark = "#c99a6a"},
  pairOf {
    {lathe = {0.2, 0, 0, 0.46}, steps = 6, at = {0.46, 0.72, -0.1}, turn = {0, 0, -22}, color = "#7d4c30"},
    {lathe = {0, 0, 0.36, 0, 0.34, 0.08, 0, 0.1}, steps = 14, at = {0.33, 0.42, -0.68}, turn = {-82, -14, 0}, color = "#fff3c0",
      dark = "#ffe08a", part = 2},
    {ball = {0.15, 0.17, 0.08}, steps = 5, at = {0.31, 0.42, -0.82}, color = ink, dark = ink},
    {ball = {0.2, 0.5, 0.46}, steps = 5, at = {0.88, -0.1, -0.02}, turn = {0, 0, 10}, color = "#8a5434"},
    {lathe = {0, -0.1, 0.26, -0.1, 0.26, 0.1, 0, 0.1}, steps = 10, at = {0.6, -0.74, -0.5}, turn = {0, 0, 90}, color = palette.red},
    {lathe = {0, -0.1, 0.26, -0.1, 0.26, 0.1, 0, 0.1}, steps = 10, at = {0.6, -0.74, 0.5}, turn = {0, 0, 90}, color = palette.red},
  },
  {lathe = {0.13, 0, 0, 0.3}, steps = 5, at = {0, 0.3, -0.78}, turn = {-125, 0, 0}, color = palette.orange},
})

-- Carved animals that turn slowly, so that the light plays in them. Beside a road they are larger.
for name, shapes in pairs(iceAnimals) do
  obstacle("carved" .. name, 2, shapes, {pos = {0, -1.9, 0}, paints = sceneryPaints(),
    more = ParticleSystem "Sparkle" {pos = {0, 2.6, 0}, sharedMaterials = {asset "karts:glint"}, rate = 7, lifetime = {0.3, 0.6},
      speed = {0, 0.3}, size = {0.25, 0.6}, endSize = 0.1, startColor = color "#ffffff", endColor = color "#ffffff", spread = 180,
      radius = 2, largest = 8}})
end

-- A snowball that rolls over the road and back, as far and as fast as the course's text says.
local ball = {{ball = 1.3, steps = 8, color = "#d3e0f6", dark = "#a9bfe6"}}
for i = 0, 9 do
  ball[i + 2] = {group = {{ball = {0.5, 0.22, 0.5}, steps = 4, at = {0, 1.18, 0}, color = i % 2 == 0 and "#eef4ff" or "#b4c8ee",
    dark = "#bccff0"}}, turn = {i * 67, 0, i * 139}}
end
Clip "rolls" {length = 6, loop = true, nodes = {[""] = {turn = {z = straight {0, 0, 3, -660, 6, 0}}}}}
AnimatorController "rolls" {states = {{"Roll", asset ":rolls"}}}
obstacle("snowball", 1.3, ball, {paints = sceneryPaints(), more = Animator {controller = asset ":rolls"}})

-- A curling stone.
obstacle("stone", 1, {
  {lathe = {0, -0.95, 0.9, -0.9, 1.15, -0.5, 1.15, -0.2, 0.9, 0.1, 0, 0.16}, steps = 14, color = "#8796b4", dark = "#5a6888"},
  {lathe = {1.17, -0.46, 1.19, -0.35, 1.17, -0.24}, steps = 14, color = white},
  {lathe = {0.8, 0.1, 0.72, 0.22, 0, 0.24}, steps = 12, color = palette.red},
  {tube = {0.13, 0, 0.2, -0.1, 0, 0.6, -0.1, 0, 0.66, 0.2, 0, 0.66, 0.7}, steps = 6, color = palette.red}})

-- A sheep in no hurry, as white as the clouds.
local fleece = {}
for i = 0, 6 do
  local a = i / 7 * math.pi * 2
  fleece[i + 1] = {ball = {0.42, 0.42, 0.42}, steps = 5, at = {math.sin(a) * 0.42, 0.1 + i % 2 * 0.16, math.cos(a) * 0.5},
    color = white, dark = "#d9d6f0"}
end
obstacle("sheep", 0.9, {
  {ball = {0.62, 0.6, 0.78}, steps = 7, at = {0, 0.14, 0}, color = white, dark = "#d9d6f0"}, {group = fleece},
  {ball = {0.32, 0.36, 0.34}, steps = 6, at = {0, 0.34, -0.86}, color = "#5a4a6c", dark = "#43375a"},
  {ball = {0.3, 0.2, 0.26}, steps = 5, at = {0, 0.68, -0.74}, color = white},
  pairOf {{ball = {0.2, 0.08, 0.12}, steps = 4, at = {0.4, 0.42, -0.78}, turn = {0, 0, -20}, color = "#5a4a6c"},
    {ball = {0.09, 0.1, 0.05}, steps = 4, at = {0.13, 0.42, -1.16}, color = white, dark = white, part = 2},
    {ball = {0.045, 0.055, 0.04}, steps = 3, at = {0.12, 0.41, -1.2}, color = ink, dark = ink, part = 2},
    {lathe = {0.1, -0.9, 0.09, -0.2}, steps = 5, at = {0.3, 0, -0.4}, color = "#43375a"},
    {lathe = {0.1, -0.9, 0.09, -0.2}, steps = 5, at = {0.3, 0, 0.42}, color = "#43375a"}},
  {ball = {0.12, 0.13, 0.12}, steps = 4, at = {0, 0.06, -0.98}, color = palette.sun},
})

-- ---- gates of the gate race ----

-- Light over the whole road, and a star to drive under. It is gone once it was passed.
local arch = {}
for i = 0, 17 do
  local function at(k) local a = math.pi * k / 18 return math.cos(a) * 8.4, math.sin(a) * 6.6 end
  local x1, y1 = at(i + 0.06)
  local x2, y2 = at(i + 0.94)
  local tint = i % 2 == 0 and "#3fffc0" or white
  arch[#arch + 1] = {tube = {0.24, x1, y1, 0, x2, y2, 0}, steps = 6, color = tint, dark = tint, part = 2}
end
for i = 0, 5 do arch[#arch + 1] = {plane = {1.5, 0.7}, at = {i * 2.4 - 6, 0.08, 0}, color = "#3fffc0", dark = "#3fffc0", part = 2} end
Model "checkpoint" (arch)
local points = {}
for i = 0, 9 do
  local function at(k) local a, far = k * math.pi / 5, k % 2 == 0 and 1 or 0.46 return math.sin(a) * far, math.cos(a) * far end
  local x1, y1 = at(i)
  local x2, y2 = at(i + 1)
  for _, shape in ipairs {{tube = {0.14, x1, y1, 0, x2, y2, 0}, steps = 6}, {ball = 0.14, at = {x1, y1, 0}, steps = 4}} do
    points[#points + 1] = with(shape, {color = palette.sun, dark = palette.sun, part = 2})
  end
end
Model "checkpoint_star" (points)
