-- A jetty in the harbour of Palm Bay where races are celebrated, on an evening. Its floor is at 0; who stands there looks
-- along +z.

-- What the sun of the morning has painted, in the light of the evening.
Material "ground" {shader = "Unlit", texture = asset "scenery:grain", color = color "#e0998c"}
Material "cloud" {shader = "Unlit", color = color "#ffa58e"}
Material "bright" {shader = "Unlit"}
Material "water" {shader = "Mirroring Water", texture = asset "scenery:ripples", gloss = 0.55, color = color "#e8a8b4"}

Picture "halo" {size = {128, 128}, {circle = {64, 64, 8}, fill = "#ffffff", soft = 112}}
Material "halo" {shader = "Additive", texture = asset ":halo", color = color "#ff9a4a", doubleSided = true}
Material "lampglow" {shader = "Additive", texture = asset ":halo", color = color("#ffb45a", 0.8), doubleSided = true}
Model "halo" {{plane = {2, 2}, turn = {-90, 0, 0}, color = "#ffffff", dark = "#ffffff"}}
Model "sun" {{lathe = {1, 0, 0, 0.01}, steps = 40, turn = {-90, 0, 0}, color = "#fff0c4", dark = "#fff0c4"}}
-- The way of the low sun over the water, in pieces.
local way, chance = {size = {64, 256}, back = "#000000"}, chanceFrom(5)
for i = 0, 46 do
  local wide = 6 + i * 0.26 + chance(9)
  way[#way + 1] = {box = {32 - wide + chance(9) - 4, 4 + i * 5.3, wide * 2, 2.6, 1.3}, fill = "#ffffff", soft = 2,
    alpha = 0.35 + chance() * 0.6}
end
Picture "sunway" (way)
Material "sunway" {shader = "Beam", texture = asset ":sunway", color = color "#ff9f56"}
Model "sunway" {{plane = {1, 1}, steps = 12, color = "#ffffff", dark = "#ffffff"}}

-- What is around the jetty, in the six directions that metal mirrors: right, left, up, down, ahead, back.
local around = {size = {384, 64}, back = "#ffb88c"}
for i, ground in ipairs {"#7a5a86", "#7a5a86", "#4a5cb4", "#a97a52", "#8a5a70", "#c87a5a"} do
  local x = i * 64 - 64
  around[i] = {box = {x, 0, 64, (i == 3 or i == 4) and 64 or 30, 0}, fill = ground}
end
for _, x in ipairs {0, 64, 256, 320} do around[#around + 1] = {box = {x, 31, 64, 33, 0}, fill = "#fff0d0", to = "#6a6cc0"} end
around[#around + 1] = {circle = {352, 42, 9}, fill = "#ffffff", soft = 8}
Picture "around" (around)

-- ---- the jetty ----

local jetty = {{box = {24.6, 0.3, 18}, at = {0, -0.26, 1.5}, color = "#8a5d42"}}
for i = 0, 24 do
  jetty[#jetty + 1] = {box = {25, 0.2, 0.66}, at = {0, -0.1, i * 0.72 - 7.2}, steps = 8,
    color = ({"#ecc796", "#d9ae80", "#e4ba8a", "#cfa377"})[i % 4 + 1], dark = "#a97a52"}
end
for _, x in ipairs {-12.2, -6, 0, 6, 12.2} do
  for _, z in ipairs(x == 0 and {-7.4} or {-7.4, 10.4}) do
    jetty[#jetty + 1] = {lathe = {0.3, -4, 0.3, 0.5, 0.2, 0.62, 0, 0.62}, steps = 9, at = {x, 0, z}, color = "#c98f5f", dark = "#7d5236"}
  end
end
Model "jetty" (jetty)
Model "carpet" {{plane = {1, 1}, steps = 6, color = "#f2545b", dark = "#f2545b"},
  {plane = {0.86, 0.96}, at = {0, 0.01, 0}, steps = 6, color = "#ff6f61", dark = "#ff6f61"}}

-- A line of lamps and pennants between two masts, from x = -1 to 1 times `half`, hanging through by `deep`.
local function festoon(half, deep, count)
  local parts, line = {}, {0.02}
  local function at(t) return t * half, (t * t - 1) * deep end
  for i = 0, 20 do
    local x, y = at(i / 10 - 1)
    for _, value in ipairs {x, y, 0} do line[#line + 1] = value end
  end
  parts[1] = {tube = line, steps = 3, color = "#4a3a4c", dark = "#4a3a4c"}
  local hues = {"#ff6f61", "#ffd23f", "#2ec4c6", "#ffffff", "#ff7eb6"}
  for i = 1, count do
    local x, y = at((i - 0.5) / count * 2 - 1)
    if i % 3 == 0 then parts[#parts + 1] = {ball = 0.11, at = {x, y - 0.1, 0}, steps = 4, color = "#fff3c0", dark = "#ffe08a", part = 2}
    else parts[#parts + 1] = {prism = {0.02, -0.17, 0, 0, -0.42, 0.17, 0}, at = {x, y - 0.02, 0}, turn = {-90, 0, 0},
      color = hues[i % 5 + 1], dark = hues[i % 5 + 1]} end
  end
  return parts
end
Model "festoon" (festoon(5.6, 1.1, 25))
Model "mast" {
  {lathe = {0.13, 0, 0.08, 6.1}, steps = 7, color = "#ffffff", dark = "#cfe0ee"},
  {lathe = {0.26, 0, 0.26, 0.4, 0.14, 0.5}, steps = 9, color = "#38bccb"},
  {ball = 0.17, at = {0, 6.2, 0}, steps = 5, color = "#ffd23f"},
}
Model "lantern" {
  {lathe = {0.2, 0, 0.2, 0.16, 0.06, 0.3, 0.05, 2.5, 0.2, 2.56, 0.2, 2.62}, steps = 8, color = "#33476b"},
  {lathe = {0.15, 2.62, 0.19, 3.02}, steps = 8, color = "#fff3c0", dark = "#ffd27a", part = 2},
  {lathe = {0.27, 3.02, 0, 3.28}, steps = 8, color = "#33476b"},
}

-- ---- the steps ----

-- Strokes of the numbers, on a field of 100 x 100.
local numbers = {
  {{36, 30, 54, 16, 54, 84}, {36, 84, 72, 84}},
  {{30, 34, 34, 22, 46, 16, 58, 18, 68, 28, 66, 42, 56, 54, 30, 84, 72, 84}},
  {{32, 22, 44, 16, 58, 17, 67, 26, 66, 38, 56, 47, 46, 48}, {56, 47, 68, 56, 70, 69, 62, 80, 48, 85, 32, 79}},
}
local metals = {{"#ffd23f", "#e89a1f"}, {"#eef3fa", "#a8b6cc"}, {"#f0a46a", "#b0673a"}}
local heights = {1.05, 0.7, 0.42}
for i, strokes in ipairs(numbers) do
  Picture("number" .. i) {size = {100, 100}, {circle = {50, 50, 46}, fill = metals[i][1]}, {circle = {50, 50, 41}, fill = "#2f4272"},
    {pen = strokes, width = 13, fill = "#ffffff"}}
  Material("number" .. i) {shader = "Transparent", texture = asset(":number" .. i)}
  local high = heights[i]
  Model("step" .. i) {
    {box = {2.2, high, 3.5}, at = {0, high / 2, 0}, round = 0.05, steps = 3, color = "#ffffff", dark = "#d8e2f0"},
    {box = {2.26, 0.12, 3.56}, at = {0, high - 0.05, 0}, round = 0.05, steps = 3, color = metals[i][1], dark = metals[i][2]},
    {box = {2.26, 0.1, 3.56}, at = {0, 0.05, 0}, color = "#38bccb"},
    {plane = {math.min(high * 0.66, 0.62), math.min(high * 0.66, 0.62)}, at = {0, high * 0.5 - 0.01, 1.765}, turn = {90, 0, 0},
      scale = {-1, 1, 1}, color = "#ffffff", dark = "#ffffff", part = 2},
  }
  -- Made of what its place is worth.
  local ears = {}
  for _, side in ipairs {-1, 1} do
    ears[#ears + 1] = {tube = {0.03, side * 0.22, 0.7, 0, side * 0.36, 0.7, 0, side * 0.35, 0.54, 0, side * 0.14, 0.42, 0}, steps = 6,
      color = metals[i][1], dark = metals[i][2]}
  end
  Model("cup" .. i) {
    {lathe = {0.17, 0, 0.17, 0.12, 0, 0.12}, steps = 12, color = "#7d5236"},
    {lathe = {0.12, 0.12, 0.04, 0.2, 0.04, 0.32, 0.16, 0.42, 0.23, 0.6, 0.25, 0.78, 0.21, 0.78, 0.1, 0.5}, steps = 16,
      color = metals[i][1], dark = metals[i][2]},
    {group = ears},
  }
  Material("metal" .. i) {shader = "Surrounded", gloss = 0.5}
end
-- For teams: a high one, a low one.
for name, it in pairs {stage = {0.95, 1}, floor = {0.34, 2}} do
  Model(name) {
    {box = {7.3, it[1], 3.5}, at = {0, it[1] / 2, 0}, round = 0.05, steps = 6, color = "#ffffff", dark = "#d8e2f0"},
    {box = {7.36, 0.12, 3.56}, at = {0, it[1] - 0.05, 0}, round = 0.05, steps = 6, color = metals[it[2]][1], dark = metals[it[2]][2]},
    {box = {7.36, 0.1, 3.56}, at = {0, 0.05, 0}, steps = 6, color = "#38bccb"},
  }
end
Model "column" {{lathe = {0.42, 0, 0.42, 0.14, 0.3, 0.2, 0.28, 1.2, 0.38, 1.28, 0.38, 1.38, 0, 1.38}, steps = 14,
  color = "#ffffff", dark = "#d8e2f0"}}

Picture "flake" {size = {32, 32}, {box = {5, 9, 22, 14, 2}, fill = "#ffffff", soft = 1}}
Material "flake" {shader = "Unlit", queue = 3000, texture = asset ":flake"}

-- ---- over the picture: who came when, and the way to the menu ----

-- Its pictures are of one bundle, and its texts lie over them: that makes two draw calls.
Template "PodiumRow" {
  rect = {w = 340, h = 58},
  Image "Back" {rect = {fill = true}, sprite = asset "ui/ingameui:pill", color = paint("white", 0.9), raycastTarget = false},
  Image "Self" {rect = {fill = true}, active = false, sprite = asset "ui/ingameui:pill", color = paint "sun", raycastTarget = false},
  Image "Head" {rect = {anchor = "left", x = 58, w = 52, h = 52}, waitsForSprite = true, raycastTarget = false},
  Label("Rank", "", {rect = {anchor = "left", x = 8, w = 48, h = 58}, fontSize = 36, bold = true, color = paint "sea"}),
  -- The time, if there is one, lies below the name.
  Label("Name", "", {rect = {fill = true, inset = {122, 22, 14, 2}}, fontSize = 28, bold = true, wrap = false,
    alignment = TextAlign.MiddleLeft}),
  Label("Time", "", {rect = {fill = true, inset = {122, 4, 14, 32}}, fontSize = 22, bold = true, color = paint "slate",
    alignment = TextAlign.MiddleLeft}),
}
Template "PodiumView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFitSelf {},
  Label("Title", "", {rect = {anchor = "top", y = -20, w = 1400, h = 130}, upright = {anchor = "top", y = -20, w = 980, h = 130},
    fontSize = 96, bold = true, wrap = false, fits = true, richText = false, color = paint "sun", outlineWidth = 6,
    outlineColor = paint "ink"}),
  MenuButton("Menu", {x = -36, y = 32, w = 380, h = 118, anchor = "bottomright"}, "Result_Menu", "orange", "home"),
  MenuButton("GoOn", {x = -36, y = 32, w = 380, h = 118, anchor = "bottomright"}, "Hud_Resume", "orange", "flagicon"),
  Image "Purse" {rect = {anchor = "bottomright", x = -36, y = 162, w = 190, h = 76},
    upright = {anchor = "bottomleft", x = 154, y = 53, w = 190, h = 76}, active = false, sprite = ui "pill",
    color = paint("white", 0.9), raycastTarget = false,
    CoinCount({anchor = "left", x = 20, w = 160, h = 60}, "ink")},
  Object "Rows" {rect = {min = {0, 0}, max = {1, 0}, inset = {36, 32, 440, -288}}, upright = {y = 170, w = 692, h = 256, anchor = "bottom"},
    GridLayoutGroup {cellSize = {340, 58}, spacing = {12, 8}, alignment = TextAlign.LowerLeft}},
  Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}},
}
