-- What stands beside the courses, and the courses' roads.

Material "plain" {}

-- Specks and worn patches. The picture repeats, so what crosses an edge comes in again on the other side.
local grain, seed = {size = {256, 256}, back = "#ffffff"}, 7
local function chance(most) seed = (seed * 16807) % 2147483647 return seed % most end
local function blot(radius, ink, alpha, soft)
  local x, y = chance(256), chance(256)
  for _, dx in ipairs {-256, 0, 256} do
    for _, dy in ipairs {-256, 0, 256} do
      if math.abs(x + dx - 128) < 200 and math.abs(y + dy - 128) < 200 then
        grain[#grain + 1] = {circle = {x + dx, y + dy, radius}, fill = ink, alpha = alpha, soft = soft}
      end
    end
  end
end
for _ = 1, 26 do blot(14 + chance(18), chance(2) == 0 and "#c9ccd6" or "#ffffff", 0.35, 22) end
for _ = 1, 420 do blot(0.7 + chance(8) / 10, chance(3) == 0 and "#ffffff" or "#9aa0b0", 0.28) end
Tile "grain" (grain)
Material "ground" {texture = asset ":grain"}
Material "sea" {shader = "Water", color = color("#3fb6e8", 0.92), gloss = 0.9}
Picture "arrows" {size = {64, 128}, back = "#ff8a1f", backTo = "#ffd23f",
  {poly = {8, 14, 32, 44, 56, 14, 56, 30, 32, 60, 8, 30}, fill = "#ffffff"}, {poly = {8, 72, 32, 102, 56, 72, 56, 88, 32, 118, 8, 88}, fill = "#ffffff"}}
Material "pad" {shader = "Unlit", texture = asset ":arrows"}

local leaves = {}
for i = 1, 7 do
  local turn = i / 7 * 360
  leaves[i] = {group = {{ball = {0.34, 0.08, 1.1}, at = {0, -0.12, 1}, turn = {22, 0, 0}, color = "#5fcf5a", dark = "#2f9a4e"}}, turn = {0, turn, 0}, at = {0.55, 5.3, 0}}
end
Model "palm" {
  {tube = {0.2, 0, 0, 0, 0.08, 1.8, 0, 0.28, 3.6, 0, 0.55, 5.2, 0}, color = "#c99b66", dark = "#93683f"},
  {group = leaves}, {ball = 0.17, at = {0.75, 5.05, 0.15}, color = "#7d5236"}, {ball = 0.17, at = {0.4, 5, -0.12}, color = "#7d5236"},
}
Model "pine" {
  {lathe = {0.24, 0, 0.18, 1.4}, color = palette.bark},
  {lathe = {1.5, 1, 0.15, 3}, color = "#3f9a5e", dark = "#1f6b45"}, {lathe = {1.2, 2.2, 0.1, 4}, color = "#4fae68", dark = "#2a7a4e"}, {lathe = {0.85, 3.4, 0, 5.2}, color = "#63c077", dark = "#35885a"},
}
Model "rock" {{ball = {1.1, 0.8, 0.9}, steps = 5, color = "#b9bfca", dark = "#7e8796"}, {ball = {0.6, 0.5, 0.7}, steps = 4, at = {0.9, 0, 0.3}, color = "#aab1bd", dark = "#747d8c"}}
local stripes = {}
for i = 0, 7 do stripes[i + 1] = {prism = {0.02, 0, 0, math.cos(i * math.pi / 4) * 1.5, math.sin(i * math.pi / 4) * 1.5, math.cos((i + 1) * math.pi / 4) * 1.5, math.sin((i + 1) * math.pi / 4) * 1.5},
  at = {0, 2.2, 0}, color = i % 2 == 0 and "#ff6b6b" or "#ffffff"} end
Model "umbrella" {{lathe = {0.05, 0, 0.05, 2.3}, color = "#ffffff"}, {group = stripes}, {box = {0.7, 0.12, 1.7}, round = 0.05, at = {1.3, 0.3, 0}, color = palette.sun}}
local crowd = {}
for row = 0, 2 do
  crowd[#crowd + 1] = {box = {8, 0.5, 1}, at = {0, 0.25 + row * 0.6, row * 1}, color = "#dfe5ee", dark = "#b9c2cf"}
  for seat = 0, 8 do
    local tint = ({"red", "sun", "sky", "mint", "plum", "orange"})[(seat * 2 + row) % 6 + 1]
    crowd[#crowd + 1] = {ball = {0.24, 0.34, 0.22}, at = {-3.6 + seat * 0.9, 0.8 + row * 0.6, row * 1}, steps = 5, color = palette[tint]}
    crowd[#crowd + 1] = {ball = 0.19, at = {-3.6 + seat * 0.9, 1.28 + row * 0.6, row * 1}, steps = 5, color = "#ffd7b0"}
  end
end
crowd[#crowd + 1] = {box = {8.6, 0.16, 3.8}, round = 0.05, at = {0, 3.6, 1.2}, turn = {-6, 0, 0}, color = palette.red}
for _, x in ipairs {-4, 4} do crowd[#crowd + 1] = {lathe = {0.08, 0, 0.08, 3.6}, at = {x, 0, 2.6}, color = "#ffffff"} end
Model "stand" (crowd)
Model "flag" {{lathe = {0.06, 0, 0.05, 4}, color = "#ffffff"}, {box = {0.04, 0.7, 1.3}, at = {0, 3.5, 0.68}, color = palette.sun}, {box = {0.05, 0.24, 1.3}, at = {0, 3.5, 0.68}, color = palette.red}}
Model "lamp" {{lathe = {0.09, 0, 0.06, 4.2}, color = "#4a5570"}, {tube = {0.05, 0, 4.2, 0, 0, 4.4, 0.7}, color = "#4a5570"}, {ball = {0.22, 0.12, 0.3}, at = {0, 4.34, 0.8}, color = "#fff3b8", dark = "#ffe28a"}}
Model "sign" {{lathe = {0.07, 0, 0.07, 1.6}, color = "#8a94a6"}, {box = {0.08, 0.9, 1.6}, round = 0.03, at = {0, 1.9, 0}, color = palette.sun}, {prism = {0.1, -0.35, -0.4, 0.35, 0, -0.35, 0.4}, at = {0.02, 1.9, 0}, turn = {0, 0, 90}, color = palette.ink}}
Model "gate" {
  {box = {0.7, 6, 0.7}, round = 0.12, at = {-9, 3, 0}, color = palette.red}, {box = {0.7, 6, 0.7}, round = 0.12, at = {9, 3, 0}, color = palette.red},
  {box = {19, 1.5, 0.6}, round = 0.2, at = {0, 6, 0}, color = "#ffffff"}, {box = {18, 0.5, 0.66}, at = {0, 6, 0}, color = palette.ink},
}
Model "island" {
  {lathe = {330, -2.5, 305, 0.05, 0, 0.05}, steps = 48, color = "#8fd162", dark = "#f3d9a0"},
}
Model "ocean" {{plane = {1600, 1600}, steps = 40, color = "#ffffff", dark = "#ffffff"}}

Course "palm_bay" {}
Course "owl_pass" {}
-- Lies under things that stand in the sun.
Picture "softshade" {size = {64, 64}, {circle = {32, 32, 15}, fill = "#16203a", soft = 30}}
Material "shade" {shader = "Transparent", texture = asset ":softshade"}
Model "shade" {{plane = {2, 2}, color = "#ffffff", dark = "#ffffff"}}
