-- What moves on a course, by the type that its track gives it. Karts that meet it are thrown off. Its middle is as high as it is wide.
local ink, white = palette.ink, "#ffffff"
local function obstacle(name, size, shapes)
  Model(name)(shapes)
  Prefab {"DynamicObject/" .. name}(Object(name) {
    MeshRenderer "Shape" {mesh = asset(":" .. name), sharedMaterials = kartPaints()},
    MeshRenderer "Shade" {pos = {0, 0.06 - size, 0}, scale = size * 1.25, mesh = asset ":shade", sharedMaterials = {asset ":shade"}, castShadows = false},
  })
end

-- A spinning top with a lamp.
local top = {
  {lathe = {0, -0.9, 0.16, -0.82, 0.78, -0.22, 0.9, 0.02, 0.86, 0.22, 0.4, 0.5, 0.16, 0.56, 0.14, 0.86, 0, 0.88}, steps = 14, color = palette.red, dark = "#b5323f"},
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
    {lathe = {0, 0, 0.36, 0, 0.34, 0.08, 0, 0.1}, steps = 14, at = {0.33, 0.42, -0.68}, turn = {-82, -14, 0}, color = "#fff3c0", dark = "#ffe08a", part = 2},
    {ball = {0.15, 0.17, 0.08}, steps = 5, at = {0.31, 0.42, -0.82}, color = ink, dark = ink},
    {ball = {0.2, 0.5, 0.46}, steps = 5, at = {0.88, -0.1, -0.02}, turn = {0, 0, 10}, color = "#8a5434"},
    {lathe = {0, -0.1, 0.26, -0.1, 0.26, 0.1, 0, 0.1}, steps = 10, at = {0.6, -0.74, -0.5}, turn = {0, 0, 90}, color = palette.red},
    {lathe = {0, -0.1, 0.26, -0.1, 0.26, 0.1, 0, 0.1}, steps = 10, at = {0.6, -0.74, 0.5}, turn = {0, 0, 90}, color = palette.red},
  },
  {lathe = {0.13, 0, 0, 0.3}, steps = 5, at = {0, 0.3, -0.78}, turn = {-125, 0, 0}, color = palette.orange},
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
  local a, far = i * math.pi / 5, i % 2 == 0 and 1 or 0.46
  points[#points + 1] = {tube = {0.14, math.sin(a) * far, math.cos(a) * far, 0, math.sin(a + math.pi / 5) * (1.46 - far), math.cos(a + math.pi / 5) * (1.46 - far), 0}, steps = 5, color = palette.sun, dark = palette.sun, part = 2}
end
Model "checkpoint_star" (points)
