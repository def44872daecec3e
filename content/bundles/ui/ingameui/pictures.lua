-- The race's controls, numbers and signs. A control is one picture, sign and all; signs are drawn round {0, 0}, 100 wide.

local ink, white = palette.ink, "#ffffff"
local pictures = {}  -- one texture for all, so that the HUD is drawn in few pieces

-- Points on a circle, in degrees to the left from three o'clock.
local function arc(x, y, radius, from, to, list)
  list = list or {}
  local steps = math.ceil(math.abs(to - from) * (0.06 + radius / 1200))
  for i = 0, steps do
    local a = math.rad(from + (to - from) * i / steps)
    list[#list + 1], list[#list + 2] = x + math.cos(a) * radius, y + math.sin(a) * radius
  end
  return list
end

-- ---- controls ----

local function tyres(fill)
  local list = {}
  for _, x in ipairs {-15, 15} do for _, y in ipairs {-14, 14} do list[#list + 1] = {box = {x - 5, y - 8, 10, 16, 4}, fill = fill} end end
  return list
end
-- A kart from above, its nose up.
local function kart(body)
  return {tyres(ink), {box = {-11, -23, 22, 46, 10}, fill = body}, {circle = {0, -4, 8}, fill = palette.sun}}
end

local signs = {
  right = {{pen = {{-12, 28, 16, 0, -12, -28}}, width = 22, fill = white}},
  drift = {{group = {
    {pen = {arc(-62, -38, 52, -8, 52), arc(-62, -38, 84, -4, 47)}, width = 10, fill = white, alpha = 0.75},
    {group = kart(white), at = {-14, 22}, turn = 48, scale = 1.15}}, at = {6, -1}}},
  -- As the lamp on a dashboard.
  brake = {{pen = {arc(0, 0, 27, 0, 360), arc(0, 0, 45, 142, 218), arc(0, 0, 45, -38, 38)}, width = 9, fill = white},
    {pen = {{0, 13, 0, 0}, {0, -13, 0, -13}}, width = 10, fill = white}},
  lookback = {{pen = {{0, 30, 0, 44}}, width = 10, fill = white}, {box = {-46, -24, 92, 54, 24}, fill = white},
    {box = {-38, -17, 76, 40, 17}, fill = "#2f6fae", to = "#9fdcff"},
    {poly = {-10, -17, 10, -17, 4, 8, -4, 8}, fill = "#5d7394"}, {group = kart(palette.red), at = {0, -2}, scale = 0.55}},
  respawn = {{pen = {arc(0, 0, 30, 60, -230)}, width = 13, fill = white}, {poly = {2, 48, 2, 8, 32, 26}, round = 3, fill = white}},
  -- An item goes the way one drives, or stays behind.
  throw = {{pen = {{-28, -12, 0, 18, 28, -12}}, width = 20, fill = palette.orange, stroke = 4, ink = ink}},
  throwback = {{pen = {{-28, 12, 0, -18, 28, 12}}, width = 20, fill = palette.orange, stroke = 4, ink = ink}},
  pause = {{box = {-24, -27, 17, 54, 7}, fill = white}, {box = {7, -27, 17, 54, 7}, fill = white}},
  rev = {{pen = {arc(0, -12, 36, 200, -20)}, width = 11, fill = white}, {pen = {{0, -12, 20, 14}}, width = 11, fill = white},
    {circle = {0, -12, 10}, fill = white}},
}

-- A thick rim, a face that catches the light, and a sign.
local function knob(size, face, light, sign, pressed)
  local c, r = size / 2, size / 2 - 9
  return {
    {circle = {c, c - 5, r}, fill = ink, alpha = 0.4, soft = 9},
    {circle = {c, c, r}, fill = pressed and palette.sun or "#cfd8e8", to = pressed and "#fff0a8" or white},
    {circle = {c, c, r * 0.87}, fill = ink, alpha = 0.3},
    {circle = {c, c - (pressed and 2 or 0), r * 0.85}, fill = face, to = light},
    {group = {{box = {-0.46, 0.5, 0.92, 0.2, 0.1}, fill = white, alpha = pressed and 0.1 or 0.32, soft = 0.07}}, at = {c, c}, scale = r},
    {group = sign, at = {c, c}, scale = r * 1.12 / 100 * (pressed and 0.94 or 1)},
  }
end

for name, look in pairs {
  right = {212, "#1d7fd0", "#5cc6ff"}, drift = {264, "#f06a1c", "#ffb347"}, brake = {164, "#d93a44", "#ff7f7a"},
  lookback = {124, "#4a5f80", "#7f97ba"}, rev = {264, "#2f9a4e", "#7ee06a"},
  throw = {92, "#dfe9f6", white}, throwback = {92, "#dfe9f6", white},
  -- Buttons, which only grow under a finger.
  respawn = {124, "#4a5f80", "#7f97ba", grows = true}, pause = {124, "#4a5f80", "#7f97ba", grows = true},
} do
  for _, pressed in ipairs(look.grows and {false} or {false, true}) do
    local picture = knob(look[1], look[2], look[3], signs[name], pressed)
    picture.size = {look[1], look[1]}
    pictures[name .. (pressed and "_down" or "")] = picture
  end
end
-- What one hears in a voice channel, and what one says to it. A bar lies across what is off.
for name, sign in pairs {
  speaker = {{box = {-40, -14, 24, 28, 5}, fill = white}, {poly = {-28, 14, -4, 34, -4, -34, -28, -14}, round = 3, fill = white},
    {pen = {arc(-4, 0, 22, -45, 45), arc(-4, 0, 40, -45, 45)}, width = 9, fill = white}},
  microphone = {{box = {-14, -10, 28, 52, 14}, fill = white},
    {pen = {arc(0, 10, 28, 180, 360), {0, -18, 0, -38}, {-16, -38, 16, -38}}, width = 8, fill = white}},
} do
  pictures[name .. "_on"] = {size = {104, 104}, knob(104, "#2f9a4e", "#7ee06a", sign)}
  pictures[name .. "_off"] = {size = {104, 104}, knob(104, "#4a5f80", "#7f97ba",
    {{group = sign, at = {0, 0}}, {pen = {{-36, 36, 36, -36}}, width = 11, fill = "#ff7f7a", stroke = 5, ink = ink}})}
end
-- Empty faces that something else is shown on: an item, a skill.
pictures.slot = {size = {212, 212}, knob(212, "#dfe9f6", white, {}), {ring = {106, 106, 80, 3}, fill = "#b9c9de"}}
-- Lies on the slot until there is an item.
pictures.noitem = {size = {176, 176}, {circle = {88, 88, 86}, fill = "#33456b", to = "#5a7199"},
  {group = {{pen = {arc(0, 16, 19, 165, -75, {}), {5, -3, 0, -12}}, width = 11, fill = white, alpha = 0.55},
    {circle = {0, -31, 7}, fill = white, alpha = 0.55}}, at = {88, 84}, scale = 1.2}}
pictures.skill = {size = {172, 172}, knob(172, "#7a45c4", "#b98cf2", {})}
pictures.base = {size = {316, 316}, {circle = {158, 158, 148}, fill = ink, alpha = 0.34},
  {ring = {158, 158, 144, 9}, fill = white, alpha = 0.9},
  {group = {{poly = {0, -14, 20, 0, 0, 14}, round = 4, fill = white, alpha = 0.9}}, at = {268, 158}},
  {group = {{poly = {0, -14, 20, 0, 0, 14}, round = 4, fill = white, alpha = 0.9}}, at = {48, 158}, turn = 180}}
pictures.thumb = {size = {164, 164}, knob(164, "#1d7fd0", "#5cc6ff", {{ring = {0, 0, 20, 8}, fill = white, alpha = 0.8}})}
-- Round buttons that burn, and behind numbers that count more than others.
local function burst(points, inner, ...)
  local list, outer = {}, {...}
  for i = 0, points * 2 - 1 do
    local a, far = i * math.pi / points, i % 2 == 0 and inner or outer[(i - 1) / 2 % #outer + 1]
    list[#list + 1], list[#list + 2] = 128 + math.cos(a) * far, 128 + math.sin(a) * far
  end
  return list
end
pictures.blaze = {size = {256, 256}, {poly = burst(18, 92, 124, 108, 116), fill = white, soft = 4}, {circle = {128, 128, 82}, cut = true}}
pictures.rays = {size = {256, 256}, {poly = burst(12, 52, 124), fill = white, alpha = 0.75, soft = 5}}
-- A ring that runs full, white for any colour.
pictures.gauge = {size = {212, 212}, {ring = {106, 106, 92, 14}, fill = white}}
pictures.veil = {size = {128, 128}, {circle = {64, 64, 62}, fill = white}}
pictures.keycap = {size = {64, 64}, border = 22, {box = {2, 0, 60, 60, 15}, fill = ink},
  {box = {5, 8, 54, 52, 12}, fill = "#dbe3ef", to = white}}

-- ---- numbers ----

-- What a pen does for each digit, in a field of 100 by 140.
local digits = {
  [0] = {arc(50, 48, 27, 360, 180, arc(50, 92, 27, 180, 0))},
  {{30, 98, 55, 118, 55, 22}},
  {arc(50, 90, 28, 165, -38, {})}, {}, {{64, 22, 64, 118, 20, 50, 82, 50}}, {}, {}, {{22, 118, 78, 118, 44, 22}},
  {arc(50, 94, 23, -90, 270), arc(50, 47, 26, 90, 450)}, {},
}
local function add(list, ...) for _, number in ipairs {...} do list[#list + 1] = number end return list end
add(digits[0][1], 23, 92)
add(digits[2][1], 24, 22, 78, 22)
digits[3] = {arc(47, 47, 26, 90, -145, arc(47, 95, 23, 150, -90))}
digits[5] = {arc(47, 50, 28, 118, -145, {74, 118, 34, 118, 31, 74})}
digits[6] = {arc(50, 50, 28, 155, 515, {64, 118})}
digits[9] = {arc(50, 90, 28, -25, 335, {36, 22})}

-- Small letters for "1st" and the like, in a field of 10 by 16.
local letters = {
  s = {{8.4, 9.4, 6, 10.8, 3.4, 10.2, 2.6, 8.2, 5.2, 6.3, 7.9, 4.6, 7.9, 2.6, 5.4, 1.4, 2, 2.6}},
  t = {{4.4, 15, 4.4, 4, 5.6, 1.7, 8, 1.5}, {1.4, 10.8, 7.8, 10.8}},
  n = {{2, 11, 2, 1.5}, {2, 7.6, 3.3, 10, 5.4, 10.8, 7.4, 9.8, 8.2, 7.4, 8.2, 1.5}},
  d = {arc(5, 6.2, 3.6, 0, 360), {8.6, 15.5, 8.6, 1.5}},
  r = {{2.4, 11, 2.4, 1.5}, {2.4, 7.4, 4, 10, 7.6, 10.8}},
  h = {{2, 15.5, 2, 1.5}, {2, 7.6, 3.3, 10, 5.4, 10.8, 7.4, 9.8, 8.2, 7.4, 8.2, 1.5}},
}
local function write(word, x, y, size, strokes)
  strokes = strokes or {}
  for i = 1, #word do
    for _, stroke in ipairs(letters[word:sub(i, i)]) do
      local moved = {}
      for k, value in ipairs(stroke) do moved[k] = (k % 2 == 1 and x + (i - 1) * size * 11 or y) + value * size end
      strokes[#strokes + 1] = moved
    end
  end
  return strokes
end

-- All outlines first: no letter may lie under its neighbour's.
local function numeral(digit, low, high, ending)
  local parts = {{pen = digits[digit], width = 25}}
  if ending then parts[2] = {pen = write(ending, 104, 66, 3.4), width = 11} end
  local shapes = {}
  for _, outline in ipairs {true, false} do
    for _, part in ipairs(parts) do
      shapes[#shapes + 1] = {pen = part.pen, width = part.width + (outline and 18 or 0), fill = outline and ink or low,
        to = not outline and high or nil}
    end
  end
  return {group = shapes, at = {8, 6}}
end
for i = 0, 9 do pictures["combo" .. i] = {size = {112, 152}, numeral(i, "#ff8a1f", "#fff0a8")} end
local metals = {{"#f59a12", "#ffe98a", "st"}, {"#8fa6c6", white, "nd"}, {"#c2662a", "#ffc996", "rd"}}
for i = 1, 8 do
  local metal = metals[i] or {"#39a3e8", "#e4f6ff"}
  pictures["rank" .. i] = {size = {192, 152}, numeral(i, metal[1], metal[2], metal[3])}
end
local th = write("th", 8, 12, 3.4)
pictures.th = {size = {90, 84}, {pen = th, width = 29, fill = ink}, {pen = th, width = 11, fill = "#39a3e8", to = "#e4f6ff"}}
pictures.times = {size = {72, 72}, {pen = {{20, 20, 52, 52}, {20, 52, 52, 20}}, width = 32, fill = ink},
  {pen = {{20, 20, 52, 52}, {20, 52, 52, 20}}, width = 15, fill = "#ff8a1f", to = "#fff0a8"}}

-- ---- gauges and signs ----

-- The nitro gauge hangs like a smile; its needle turns round a point 1018 above it.
local reach, half = 1018, 11.33
local function smile(from, to, width, fill, high)
  return {pen = {arc(230, reach + 26, reach, -90 + from, -90 + to)}, width = width, fill = fill, to = high}
end
local flame = {{poly = {-5, 46, 11, 24, 14, 8, 21, 18, 29, -8, 19, -31, 0, -39, -19, -31, -29, -8, -24, 10, -13, 20}, round = 4,
  fill = "#ff7a1f", to = "#ffd23f", stroke = 6, ink = ink},
  {poly = {-1, 12, 10, -8, 9, -25, -8, -25, -11, -10}, round = 4, fill = "#fff6c8"}}

-- The dial of the start boost, with a colour for each of its grades. Its needle turns by 234 degrees.
local dial = {size = {300, 236}, {circle = {150, 128, 104}, fill = ink, alpha = 0.72}}
for i, fill in ipairs {"#8fa3bf", palette.sun, "#58d05a", palette.red} do
  local function at(grade) return 207 - 234 * (revGrades[grade] or 0) / revGrades[4] end
  dial[#dial + 1] = {pen = {arc(150, 128, 86, at(i - 1) - 5, at(i) + 5)}, width = 20, fill = fill}
end

-- The second stage of a nitro: there only while it can be used.
for _, pressed in ipairs {false, true} do
  pictures[pressed and "second_down" or "second"] = {size = {124, 124},
    knob(124, "#7a45c4", "#b98cf2",
      {{group = flame, at = {-15, 4}, scale = 0.72, turn = 8}, {group = flame, at = {15, 4}, scale = 0.72, turn = -8}}, pressed)}
end

-- What a combo is made of, in the order of its reasons; the last two are the combo's own nitro and a perfect start.
local chevrons = {pen = {{-24, -22, 0, 2, 24, -22}, {-24, 4, 0, 28, 24, 4}}, width = 13, fill = white, stroke = 5, ink = ink}
local wind = {pen = {{-32, 22, 18, 22, 26, 30}, {-32, 0, 32, 0}, {-32, -22, 12, -22, 20, -30}}, width = 10,
  fill = white, stroke = 5, ink = ink}
local sliding = {group = kart(white), turn = 40, scale = 1.25}
local function small(x, y, shapes, turn) return {group = shapes, at = {x, y}, scale = 0.62, turn = turn} end
local tricks = {
  {chevrons}, {wind}, {small(-14, 0, flame), small(16, 0, flame)}, {small(-16, 12, {sliding}), small(14, -8, flame)},
  {small(-16, -12, {sliding}), small(16, 12, {{group = kart(palette.red), scale = 1.2}})},
  {sliding, small(20, -16, {{star = {0, 0, 30, 13, 5}, round = 3, fill = palette.sun, stroke = 6, ink = ink}})},
  {sliding, small(20, -10, flame)}, {{group = flame, scale = 1.15}},
  {{circle = {0, 0, 32}, fill = "#2f9a4e", to = "#8cf08a", stroke = 5, ink = ink},
    {pen = {{-14, 0, -4, -12, 15, 12}}, width = 10, fill = white}},
}

local function medal(number, low, high, edge)
  local shapes = {size = {280, 340},
    {poly = {70, 330, 128, 330, 172, 190, 118, 176}, fill = "#d93a44", to = "#ff7f7a", round = 4, stroke = 7, ink = ink},
    {poly = {152, 330, 210, 330, 162, 176, 108, 190}, fill = "#1d7fd0", to = "#5cc6ff", round = 4, stroke = 7, ink = ink}}
  for i = 0, 11 do
    local a = i * math.pi / 6
    shapes[#shapes + 1] = {circle = {140 + math.cos(a) * 94, 122 + math.sin(a) * 94, 25}, fill = ink}
  end
  for i = 0, 11 do
    local a = i * math.pi / 6
    shapes[#shapes + 1] = {circle = {140 + math.cos(a) * 94, 122 + math.sin(a) * 94, 18}, fill = edge}
  end
  shapes[#shapes + 1] = {circle = {140, 122, 98}, fill = edge}
  shapes[#shapes + 1] = {circle = {140, 122, 84}, fill = low, to = high}
  shapes[#shapes + 1] = {ring = {140, 122, 74, 4}, fill = white, alpha = 0.6}
  shapes[#shapes + 1] = {group = {{pen = digits[number], width = 42, fill = ink}, {pen = digits[number], width = 24, fill = white}},
    at = {140 - 42, 122 - 59}, scale = 0.84}
  return shapes
end

for name, picture in pairs {
  nitro_back = {size = {460, 72}, smile(-half, half, 46, ink), smile(-half, half, 30, "#3c5078")},
  nitro_fill = {size = {460, 72}, smile(-half, half, 30, "#eef1f8", white)},
  nitro_needle = {size = {24, 66}, {pen = {{12, 12, 12, 54}}, width = 18, fill = ink}, {pen = {{12, 12, 12, 54}}, width = 9, fill = white}},
  bar = {size = {250, 22}, {box = {0, 0, 250, 22, 11}, fill = "#d8dde8", to = white}},
  flame = {size = {96, 96}, {group = flame, at = {48, 44}}},
  unlit = {size = {96, 96}, {group = {{poly = flame[1].poly, round = 4, fill = "#5a7199", to = "#8fa3bf", stroke = 6, ink = ink}},
    at = {48, 44}}},
  nonitro = {size = {96, 96}, {group = {{poly = flame[1].poly, round = 4, fill = "#b9c6d9"}}, at = {48, 44}}},
  dial = dial,
  dial_needle = {size = {40, 112}, {poly = {20, 104, 29, 20, 11, 20}, round = 3, fill = white, stroke = 5, ink = ink},
    {circle = {20, 20, 13}, fill = white, stroke = 5, ink = ink}},
  medal1 = medal(1, "#f59a12", "#ffe98a", "#ffc93c"), medal2 = medal(2, "#8fa6c6", white, "#c9d6e8"),
  medal3 = medal(3, "#c2662a", "#ffc996", "#e09457"),
  socket = {size = {96, 96}, {star = {48, 46, 42, 20, 5}, round = 4, fill = ink, alpha = 0.55},
    {star = {48, 46, 31, 15, 5}, round = 3, fill = white, alpha = 0.3}},
  uturn = {size = {240, 240}, {box = {8, 4, 224, 224, 60}, fill = ink, alpha = 0.4, soft = 9}, {box = {8, 10, 224, 224, 60}, fill = white},
    {box = {20, 22, 200, 200, 50}, fill = "#d93a44", to = "#ff7f7a"},
    {pen = {arc(120, 134, 38, 0, 180, {158, 60}), {82, 134, 82, 104}}, width = 27, fill = white},
    {poly = {46, 106, 118, 106, 82, 62}, round = 6, fill = white}},
  hazard = {size = {128, 128}, {poly = {64, 116, 118, 22, 10, 22}, round = 14, fill = "#d93a44", to = "#ff7f7a", stroke = 6, ink = white},
    {pen = {{64, 84, 64, 58}, {64, 38, 64, 38}}, width = 13, fill = white}},
  slow = {size = {80, 80}, {pen = {{16, 62, 40, 42, 64, 62}, {16, 38, 40, 18, 64, 38}}, width = 11, fill = palette.orange,
    stroke = 5, ink = ink}},
  arrow = {size = {48, 32}, {poly = {6, 27, 42, 27, 24, 6}, round = 3, fill = palette.orange, stroke = 4, ink = ink}},
  pointer = {size = {48, 32}, {poly = {6, 28, 42, 28, 24, 6}, round = 3, fill = white}},
  watch = {size = {96, 96}, {pen = {{48, 80, 48, 88}, {74, 72, 78, 76}}, width = 14, fill = white}, {circle = {48, 42, 36}, fill = white},
    {circle = {48, 42, 26}, fill = palette.slate},
    {pen = {{48, 58, 48, 42, 58, 34}}, width = 8, fill = white}},
  lamp = {size = {96, 96}, {circle = {48, 48, 42}, fill = ink}, {circle = {48, 48, 34}, fill = "#d8dde8", to = white},
    {circle = {38, 60, 8}, fill = white, alpha = 0.8, soft = 4}},
  -- As in the menus.
  flat = {size = {64, 64}, border = 24, {box = {2, 2, 60, 60, 20}, fill = white}},
  flat_top = {size = {64, 64}, border = 24, {box = {2, 2, 60, 60, 20}, fill = white}, {box = {2, 0, 60, 32, 0}, fill = white}},
  pill = {size = {48, 48}, border = 23, {box = {1, 1, 46, 46, 23}, fill = white}},
  line = {size = {48, 48}, {pen = {{10, 10, 10, 14}, {24, 10, 24, 24}, {38, 10, 38, 36}}, width = 9, fill = white, stroke = 3, ink = ink}},
  star = {size = {96, 96}, {star = {48, 46, 42, 20, 5}, round = 4, fill = "#ff9a1f", to = "#ffe066", stroke = 3, ink = "#9a5200"}},
  flag = {size = {96, 96}, {line = {24, 10, 24, 88, 9}, fill = white}, {box = {26, 42, 56, 44, 6}, fill = white},
    {box = {40, 64, 14, 11}, cut = true}, {box = {68, 64, 14, 11}, cut = true}, {box = {54, 53, 14, 11}, cut = true},
    {box = {26, 53, 14, 11}, cut = true}},
} do pictures[name] = picture end
-- Behind the names and the heads of racers: without teams, and of both.
for team, fill in pairs {[""] = {ink, white}, _red = {palette.red, palette.red}, _blue = {palette.sea, palette.sea}} do
  pictures["plate" .. team] = {size = {48, 48}, border = 23, {box = {1, 1, 46, 46, 23}, fill = fill[1]}}
  pictures["dot" .. team] = {size = {64, 64}, {circle = {32, 32, 31}, fill = fill[2]}}
end
for name, picture in pairs(headPictures) do pictures[name] = picture end
for i, shapes in ipairs(tricks) do
  pictures["trick" .. i - 1] = {size = {128, 128}, {star = {64, 64, 56, 44, 12}, round = 6, fill = ink},
    {star = {64, 64, 52, 40, 12}, round = 4, fill = "#1d7fd0", to = "#7fd4ff"},
    {group = shapes, at = {64, 64}, scale = 0.95}}
end
-- What lies on the lens: its middle stays clear. Ice grows in from all sides.
pictures.edges = {size = {256, 256}, {box = {-2, -2, 260, 260, 0}, fill = white}, {box = {26, 26, 204, 204, 90}, cut = true, soft = 100}}
local ice, chance = {size = {512, 288}, {box = {-2, -2, 516, 292, 0}, fill = white, alpha = 0.85},
  {box = {30, 22, 452, 244, 100}, cut = true, soft = 90}}, chanceFrom(7)
for i = 0, 43 do
  local turn = i * 360 / 44 + chance() * 6
  local way = math.rad(turn)
  local reach = 1 / math.max(math.abs(math.cos(way)) / 250, math.abs(math.sin(way)) / 138)
  local fern, long = {}, 50 + chance() * 55
  fern[1] = {0, 0, long, 0}
  for k = 1, 5 do
    local at, side = long * k / 6, (6 - k) * long / 22
    fern[#fern + 1] = {at, 0, at + side, side}
    fern[#fern + 1] = {at, 0, at + side, -side}
  end
  ice[#ice + 1] = {group = {{pen = fern, width = 2.4, fill = white, alpha = 0.8}},
    at = {256 + math.cos(way) * reach, 144 + math.sin(way) * reach}, turn = turn + 180 + chance(30) - 15}
end
pictures.frost = ice
Sprites "race" (pictures)
