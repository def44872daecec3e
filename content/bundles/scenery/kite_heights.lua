-- What stands beside Kite Heights, and flies around it.
local rose, cream, gold, mint, lilac, white = "#ff8fa6", "#fff3e2", "#ffcf70", "#8fdcc0", "#a99cf5", "#ffffff"

-- The sea of clouds, whose colours come with the course, and water that falls into it.
Material "cloudsea" {shader = "Unlit"}
local streaks, chance = {size = {256, 64}, back = "#a9dcf2"}, chanceFrom(29)
for i = 1, 40 do
  local x, y, long = chance(256), i * 1.6, 30 + chance(90)
  for _, turn in ipairs {0, -256} do
    streaks[#streaks + 1] = {line = {x + turn, y, x + long + turn, y, 1 + chance() * 2.4}, fill = i % 4 == 0 and "#7fc3e8" or "#ffffff",
      alpha = 0.85, soft = 1.5}
  end
end
Tile "streaks" (streaks)
Material "falls" {shader = "Flowing", texture = asset ":streaks"}
-- It leaves its spout towards +z, and falls.
local function sheet(long, at, turn) return {plane = {long, 3}, at = at, turn = turn, color = "#ffffff", dark = "#ffffff"} end
Model "fall" {{group = {sheet(4.6, {-0.3, 0, 0}), sheet(1.6, {2.6, -0.4, 0}, {0, 0, -30}), sheet(1.6, {3.7, -1.4, 0}, {0, 0, -62}),
  sheet(34, {4.1, -19.1, 0}, {0, 0, -90})}, turn = {0, -90, 0}}}
Model "spout" {
  {box = {3.6, 0.5, 4.9}, at = {0, -0.4, -0.35}, color = "#f3dcc8", dark = "#c99a98"},
  pairOf {{box = {0.45, 1, 4.9}, at = {1.7, -0.1, -0.35}, color = "#fff3e4", dark = "#d8aaa4"}},
  {box = {4.4, 1.3, 0.6}, at = {0, -0.1, -2.9}, color = rose, dark = "#e0708c"},
}

-- ---- what grows ----

for name, steps in pairs {plum = 4, farplum = 3} do
  local tree = {{tube = {0.22, 0, -1.5, 0, 0.15, 1.4, 0, -0.1, 2.8, 0}, steps = steps, color = "#b98a86", dark = "#8a6470"}}
  for i, at in ipairs(steps == 4 and {{0, 3.9, 0, 1.7}, {1.2, 3.2, 0.4, 1.15}, {-1.15, 3.3, -0.3, 1.2}} or {{0, 3.7, 0, 2}}) do
    tree[i + 1] = {ball = {at[4] * 1.1, at[4] * 0.85, at[4]}, steps = steps, at = {at[1], at[2], at[3]},
      color = i == 2 and "#fff0ee" or "#ffb3c4", dark = i == 2 and "#ffb3c4" or "#e87f9e"}
  end
  Model(name)(tree)
end
Model "poplar" {{lathe = {0.16, -1.5, 0.12, 1}, steps = 3, color = "#b98a86"},
  {lathe = {0, 0.6, 0.95, 2, 0.75, 4.6, 0, 7}, steps = 5, color = "#a8e8b4", dark = "#4fae90"}}
-- Bags that show the wind.
local sock = {{lathe = {0.07, -1, 0.05, 4.8}, steps = 3, color = white, part = 2}}
for i = 0, 2 do
  local hue = i % 2 == 0 and rose or white
  sock[i + 2] = {lathe = {0.46 - i * 0.09, i * 0.8, 0.37 - i * 0.09, i * 0.8 + 0.8}, steps = 5, at = {0, 4.5, 0}, turn = {0, 0, -78},
    color = hue, dark = hue, part = 2}
end
Model "windsock" (sock)

-- ---- windmills ----

-- A mill looks towards +z; its sails are a model of their own, with the axle as the origin.
Model "mill" {
  {lathe = {2.9, -3, 2.7, 0.6}, steps = 9, color = "#e8c2b4", dark = "#b98a98"},
  {lathe = {2.5, 0.6, 1.75, 8.4}, steps = 9, color = cream, dark = "#f0cfc6"},
  {lathe = {2.2, 8.2, 2, 9.1, 1.1, 10.5, 0, 11}, steps = 9, color = rose, dark = "#e0708c"},
  {lathe = {0.3, 0, 0.3, 2.6}, steps = 5, at = {0, 8.7, 0}, turn = {90, 0, 0}, color = "#a87a72"},
  {plane = {1.2, 2.2}, at = {0, 1.8, 2.42}, turn = {84, 0, 0}, color = "#8f7fd6", dark = "#8f7fd6"},
  {plane = {0.9, 1}, at = {0, 5.2, 2.08}, turn = {84, 0, 0}, color = gold, dark = gold, part = 2},
}
local function sails(name, hues)
  local cross = {{ball = 0.42, steps = 4, color = gold, part = 2}}
  for i = 0, 3 do
    local hue = hues[i % #hues + 1]
    cross[i + 2] = {group = {{box = {0.16, 6.6, 0.12}, at = {0, 3.3, 0}, color = "#b98a80", part = 2},
      {box = {1.35, 4.9, 0.07}, at = {0.72, 3.9, 0.03}, color = hue, dark = hue, part = 2},
      {box = {1.39, 0.18, 0.1}, at = {0.72, 2.9, 0.03}, color = white, part = 2},
      {box = {1.39, 0.18, 0.1}, at = {0.72, 4.6, 0.03}, color = white, part = 2}}, turn = {0, 0, i * 90}}
  end
  Model(name)(cross)
end
sails("sails", {"#fff8ee", "#ffb3c0"})
sails("bigsails", {rose, gold, mint, lilac})

-- ---- kites, as wide as a house, with a face that looks towards +z ----

local ink = "#5a4a8c"
local function half(side, hue, under)
  return {group = {{prism = {0.12, 0, 5.2, side * 3.7, 1.1, 0, 1.1}, turn = {-90, 0, 0}, color = hue, dark = hue, part = 2},
    {prism = {0.12, 0, 1.1, side * 3.7, 1.1, 0, -6}, turn = {-90, 0, 0}, color = under, dark = under, part = 2}}, turn = {0, side * 9, 0}}
end
-- Each has on what one of the drivers wears.
local function flat(hue, z, y, ...) return {prism = {0.08, ...}, at = {0, y, z}, turn = {-90, 0, 0}, color = hue, dark = hue, part = 2} end
local function dome(hue, wide, high, y)
  local line = {}
  for i = 0, 6 do line[i * 2 + 1], line[i * 2 + 2] = math.cos(i * math.pi / 6) * wide, math.sin(i * math.pi / 6) * high end
  return flat(hue, 0.2, y, unpack(line))
end
local function band(hue, wide, high, y) return flat(hue, 0.3, y, -wide, 0, -wide, high, wide, high, wide, 0) end
local function dot(hue, size, x, y) return {ball = {size, size, 0.16}, steps = 3, at = {x, y, 0.32}, color = hue, dark = hue, part = 2} end
local function spike(x, lean) return flat("#a5e84a", 0.28, 2.9, x - 0.45, 0, x + 0.45, 0, x + lean, 2) end
local wool, hair, cactus = "#ffc93c", "#ff8a3d", "#6a4634"
local looks = {
  -- Mika
  {"#7fc0f5", "#f0faff", rose, dome(wool, 1.9, 2, 2.4), band(white, 2, 0.7, 2.1), dot(white, 0.6, 0, 4.6)},
  -- Otis
  {"#6f93ea", "#eef3ff", gold, dome(white, 2.4, 1.5, 2.7), band("#1f4f9a", 1.9, 0.7, 2.1), dot(gold, 0.38, 0, 3.2)},
  -- Fern
  {"#ff9fc4", "#fff0f4", gold, dome(hair, 1.9, 1.9, 2.1), band("#8e5bd0", 1.95, 0.35, 2.7), dot("#c8f0ff", 0.62, -0.75, 2.9),
    dot("#c8f0ff", 0.62, 0.75, 2.9)},
  -- Pipa
  {mint, "#f2fff6", rose, dome("#6a45a8", 1.9, 1.5, 2.1), dot("#7d55c0", 0.9, -1.6, 3.6), dot("#7d55c0", 0.9, 1.6, 3.6)},
  -- Rook
  {"#ffb27a", "#fff3e6", mint, dome(cactus, 1.8, 1.1, 2.1), spike(-0.9, -0.5), spike(0, 0), spike(0.9, 0.5)},
  -- Bram
  {"#ff7f86", "#fff6f2", "#7fc0f5", dome("#f2384a", 1.95, 2, 2.2), flat(white, 0.3, 2.2, -0.35, 0, -0.35, 2, 0.35, 2, 0.35, 0),
    band(ink, 2.2, 0.3, 2)},
}
for i, hues in ipairs(looks) do
  local body = {half(-1, hues[1], hues[2]), half(1, hues[2], hues[1]), {tube = {0.1, 0, 5.2, -0.1, 0, -6, -0.1}, steps = 3,
    color = "#b98a80", part = 2}, {tube = {0.1, -3.6, 1.1, -0.5, 0, 1.1, -0.1, 3.6, 1.1, -0.5}, steps = 3, color = "#b98a80", part = 2}}
  for _, side in ipairs {-1, 1} do
    body[#body + 1] = {ball = {0.62, 0.78, 0.16}, steps = 3, at = {side * 1.05, 1.2, 0.2}, color = white, dark = white, part = 2}
    body[#body + 1] = {ball = {0.32, 0.42, 0.14}, steps = 3, at = {side * 0.95, 1.1, 0.34}, color = ink, dark = ink, part = 2}
    body[#body + 1] = {ball = {0.42, 0.26, 0.1}, steps = 3, at = {side * 1.75, 0.1, 0.12}, color = hues[3], dark = hues[3], part = 2}
  end
  body[#body + 1] = {tube = {0.13, -0.75, -0.2, 0.25, -0.35, -0.62, 0.3, 0.35, -0.62, 0.3, 0.75, -0.2, 0.25}, steps = 4,
    color = ink, dark = ink, part = 2}
  for k = 4, #hues do body[#body + 1] = hues[k] end
  Model("kite" .. i)(body)
  local tail, line = {}, {0.07}
  for k = 0, 7 do
    local x, y = math.sin(k * 1.1) * (0.5 + k * 0.16), -k * 2.1
    for _, n in ipairs {x, y, 0} do line[#line + 1] = n end
    if k > 0 then
      local hue = k % 3 == 0 and hues[3] or k % 3 == 1 and hues[1] or white
      for _, side in ipairs {-1, 1} do
        tail[#tail + 1] = {prism = {0.06, 0, 0, side * 1.05, 0.55, side * 1.05, -0.55}, at = {x, y, 0}, turn = {-90, 0, 0},
          color = hue, dark = hue, part = 2}
      end
    end
  end
  tail[#tail + 1] = {tube = line, steps = 3, color = white, dark = white, part = 2}
  Model("tail" .. i)(tail)
end
Model "string" {{tube = {0.045, 0, 0, 0, 0, 1, 0}, steps = 3, color = white, dark = white, part = 2}}
-- Painted on the road: a kite in two colours with a white edge, and its tail.
local function mark(high, hue, ...) return {prism = {high, ...}, color = hue, dark = hue, part = 2} end
local painted = {mark(0.004, white, 0, 2.65, 1.75, 0.6, 0, -2.75, -1.75, 0.6)}
for i, side in ipairs {-1, 1} do
  painted[#painted + 1] = mark(0.008, i == 1 and "#ff9db0" or "#ffd98a", 0, 2.3, side * 1.45, 0.6, 0, 0.6)
  painted[#painted + 1] = mark(0.008, i == 1 and "#ffd98a" or "#ff9db0", 0, 0.6, side * 1.45, 0.6, 0, -2.35)
end
for i = 1, 3 do
  local x, z = math.sin(i * 1.6) * 0.35, -2.5 - i * 0.95
  for _, side in ipairs {-1, 1} do painted[#painted + 1] = mark(0.004, white, x, z, x + side * 0.5, z + 0.28, x + side * 0.5, z - 0.28) end
end
Model "paintedkite" (painted)
-- Sways, as kites and what hangs from them do.
for name, sway in pairs {kiting = {5.2, 9, 1.4}, trailing = {3.4, 14, 0}} do
  local long, turn, rise = unpack(sway)
  Clip(name) {length = long, loop = true, nodes = {[""] = {turn = {z = smooth {0, -turn, long / 2, turn, long, -turn}},
    pos = rise > 0 and {y = smooth {0, 0, long / 4, rise, long * 0.75, -rise, long, 0}} or nil}}}
  AnimatorController(name) {states = {{"Sway", asset(":" .. name)}}}
end

-- ---- islands that nobody drives on ----

for i, top in ipairs {{}, {{"poplar", -2, 1, 1}, {"poplar", 1.4, -2, 0.8}}, {{"house", 0, 0, 1}},
    {{"plum", 1, 1, 1.2}, {"plum", -2.6, -1, 0.9}}} do
  local islet = {{lathe = {0, -15, 2.2, -10.5, 4.4, -7, 6.6, -2.6, 8, -0.4}, steps = 7, color = "#f0bfae", dark = "#a07c9e"},
    {lathe = {8, -0.4, 7.4, 0.5, 4, 1, 0, 1.2}, steps = 7, color = "#aeecbc", dark = "#86d3a4"},
    {lathe = {0, -8, 1.6, -5, 2.6, -1.6}, steps = 5, at = {5, -1.5, 3}, color = "#e8b3a8", dark = "#a07c9e"}}
  for _, it in ipairs(top) do
    local x, z, size = it[2], it[3], it[4]
    if it[1] == "poplar" then islet[#islet + 1] = {lathe = {0, 0.4, 1, 2, 0.8, 4.6, 0, 7}, steps = 5, at = {x, 1, z}, scale = size,
      color = "#a8e8b4", dark = "#4fae90"}
    elseif it[1] == "plum" then islet[#islet + 1] = {ball = {1.9, 1.5, 1.8}, steps = 4, at = {x, 3.6, z}, scale = size,
      color = "#ffc0ce", dark = "#e87f9e"}
    islet[#islet + 1] = {lathe = {0.25, 0, 0.2, 3}, steps = 4, at = {x, 0.6, z}, color = "#b98a86"}
    else
      islet[#islet + 1] = {prism = {3.4, -2, -1.6, -2, 1.6, 2, 1.6, 2, -1.6}, at = {x, 0.7, z}, color = cream, dark = "#f0cfc6"}
      islet[#islet + 1] = {prism = {4.4, -2.4, 0, 0, 2, 2.4, 0}, at = {x, 4, z - 2.2}, turn = {90, 0, 0}, scale = {1, 1, -1},
        color = rose, dark = "#e0708c"}
      islet[#islet + 1] = {plane = {0.9, 1}, at = {x, 2.6, z + 1.63}, turn = {90, 0, 0}, color = gold, dark = gold, part = 2}
    end
  end
  Model("islet" .. i)(islet)
end

-- ---- landmarks of the bends ----

-- Fish of cloth on a pole.
local carps = {{lathe = {0.2, -1.5, 0.14, 10.5}, steps = 5, color = white, dark = "#f0cfc6"},
  {ball = 0.5, steps = 5, at = {0, 10.7, 0}, color = gold}}
for i, hue in ipairs {rose, "#7fc0f5", gold} do
  local y, long = 10.6 - i * 2.4, 6.6 - i * 0.7
  carps[#carps + 1] = {group = {{loft = {0, 0.75, 0.75, 0, -long * 0.35, 0.95, 0.95, 0, -long * 0.8, 0.4, 0.5, 0.1, -long, 0.15, 1.2, 0.1},
    steps = 7, color = hue, dark = white, part = 1},
    {ball = {0.12, 0.34, 0.34}, steps = 3, at = {0.82, 0.15, -0.7}, color = white, dark = white, part = 2},
    {ball = {0.12, 0.34, 0.34}, steps = 3, at = {-0.82, 0.15, -0.7}, color = white, dark = white, part = 2},
    {ball = {0.12, 0.18, 0.18}, steps = 3, at = {0.92, 0.15, -0.6}, color = ink, dark = ink, part = 2},
    {ball = {0.12, 0.18, 0.18}, steps = 3, at = {-0.92, 0.15, -0.6}, color = ink, dark = ink, part = 2}}, at = {0.4, y, 0},
    turn = {0, -90, i * 4 - 6}}
end
Model "carps" (carps)
-- A toy wheel for the wind.
local wheel = {{lathe = {0.28, -1.5, 0.2, 7}, steps = 5, color = white, dark = "#f0cfc6"},
  {ball = {0.6, 0.6, 0.4}, steps = 5, at = {0, 7, 0.55}, color = gold, part = 2}}
for i = 0, 5 do
  local hue = ({rose, gold, mint, lilac, "#7fc0f5", "#ffb08a"})[i + 1]
  wheel[#wheel + 1] = {group = {{prism = {0.1, 0, 0, 0, 4, 2.1, 2.3}, at = {0, 0, 0.35}, turn = {-90, 0, 0}, color = hue, dark = hue,
    part = 2}, {prism = {0.1, 0, 0, 0, 4, -0.5, 2.6}, at = {0, 0, 0.25}, turn = {-90, 0, 0}, color = cream, dark = cream, part = 2}},
    at = {0, 7, 0}, turn = {0, 0, i * 60}}
end
Model "pinwheel" (wheel)

-- ---- in the clouds ----

local heap = {}
for i, at in ipairs {{-46, 2, 30}, {-14, 12, 38}, {24, 8, 36}, {56, -4, 26}, {2, 40, 25}} do
  heap[i] = {ball = {at[3], at[3] * 0.84, at[3] * 0.7}, steps = 4, at = {at[1], at[2], 0}, color = "#fff2e2", dark = "#c4b2e8", part = 2}
end
Model "cumulus" (heap)

Model "whale" {
  {loft = {-13, 0.3, 0.3, 1.6, -8, 1.6, 1.5, 0.9, -1, 3.9, 3.6, 0, 6, 4.3, 4, 0, 11, 3.2, 3, -0.2, 13.4, 0.5, 0.6, -0.5}, steps = 10,
    color = "#8ea6f0", dark = "#fff3ea"},
  pairOf {{ball = {2.6, 0.35, 1.3}, steps = 4, at = {2, 1.7, -13.4}, turn = {0, -24, 8}, color = "#8ea6f0", dark = "#7a90e0"},
    {ball = {3.4, 0.4, 1.4}, steps = 4, at = {5.4, -1.8, 4}, turn = {0, 24, -24}, color = "#8ea6f0", dark = "#7a90e0"},
    {ball = {0.25, 0.5, 0.45}, steps = 4, at = {3.72, 0.3, 9.2}, color = ink, dark = ink},
    {ball = {0.2, 0.3, 0.6}, steps = 4, at = {3.95, -0.9, 8.2}, color = "#ffb3c4", dark = "#ffb3c4"}},
}
Clip "breaching" {length = 17, loop = true, nodes = {[""] = {turn = {x = straight {0, 0, 17, 360}}}}}
AnimatorController "breaching" {states = {{"Turn", asset ":breaching"}}}
Clip "milling" {length = 9, loop = true, nodes = {[""] = {turn = {z = straight {0, 0, 9, -360}}}}}
AnimatorController "milling" {states = {{"Turn", asset ":milling"}}}

-- A ring around a road of light, which is its middle.
local ring = {}
for i = 0, 15 do
  local path = {0.26}
  for k = 0, 1 do
    local a = (i + k) / 16 * math.pi * 2
    for _, n in ipairs {math.cos(a) * 10.4, math.sin(a) * 10.4, 0} do path[#path + 1] = n end
  end
  ring[i + 1] = {tube = path, steps = 4, color = i % 4 < 2 and gold or white, dark = i % 4 < 2 and gold or white, part = 2}
end
Model "lightring" (ring)
