-- What can be held, by the icon names of the item table. Drawn round {0, 0}, 100 wide, so that three fit into one.

local ink, white, line = palette.ink, "#ffffff", 4
local function at(x, y, scale, shapes, turn) return {group = shapes, at = {x, y}, scale = scale, turn = turn} end
local function three(shapes) return {at(-20, -16, 0.56, shapes), at(21, -16, 0.56, shapes), at(0, 19, 0.56, shapes)} end

local function donut(icing, dough)
  local sprinkles = {}
  for i = 0, 6 do
    local a = i * 0.9 + 0.3
    sprinkles[#sprinkles + 1] = {math.cos(a) * 25 - 3, math.sin(a) * 25 + 2, math.cos(a) * 25 + 3, math.sin(a) * 25 - 1}
  end
  return {{ring = {0, 0, 26, 32}, fill = dough or "#c98a52", stroke = line, ink = ink},
    {ring = {0, 2, 26, 23}, fill = icing[1], to = icing[2]}, {pen = sprinkles, width = 4.5, fill = white}}
end
local pink, mint, sky = donut {"#f25e9a", "#ffa3cb"}, donut {"#2fb48c", "#8ef0c8"}, donut {"#2b8fe0", "#9fdcff"}
local homing = {{poly = {-20, 6, -42, 24, -38, -6}, round = 4, fill = white, stroke = line, ink = ink},
  {poly = {20, 6, 42, 24, 38, -6}, round = 4, fill = white, stroke = line, ink = ink},
  at(0, 0, 0.76, mint)}
local cone = {
  {poly = {-19, -2, 19, -2, 0, -44}, round = 3, fill = "#c9803c", to = "#f3c27a", stroke = line, ink = ink},
  {pen = {{-9, -8, 5, -26}, {9, -8, -5, -26}}, width = 2.5, fill = "#a8642c"},
  {circle = {0, 13, 23}, fill = "#ff7eb6", to = "#ffd0e4", stroke = line, ink = ink},
  {circle = {2, 39, 7}, fill = palette.red, stroke = 3, ink = ink},
  {circle = {-8, 20, 5}, fill = white, alpha = 0.7}}
local function bottle(low, high)
  return {{box = {-7, 20, 14, 18, 4}, fill = "#c9d3e4", stroke = line, ink = ink},
    {box = {-20, -42, 40, 64, 15}, fill = low, to = high, stroke = line, ink = ink},
    {box = {-20, -22, 40, 26, 2}, fill = white},
    {poly = {0, 4, 9, -8, 6, -19, -6, -19, -9, -8}, round = 2, fill = palette.orange}, {box = {-14, 8, 6, 8, 3}, fill = white, alpha = 0.7}}
end
local coin = {{circle = {0, 0, 40}, fill = "#f0a012", to = "#ffe98a", stroke = line, ink = ink}, {ring = {0, 0, 31, 4}, fill = "#d9820a"},
  {star = {0, 0, 21, 9, 5}, round = 2, fill = "#d9820a"}}
local bolt = {poly = {8, 46, -26, -6, -4, -6, -10, -46, 26, 10, 4, 10}, round = 3, fill = palette.orange, to = "#ffe98a",
  stroke = line, ink = ink}

local flame = {{poly = {-5, 46, 11, 24, 14, 8, 21, 18, 29, -8, 19, -31, 0, -39, -19, -31, -29, -8, -24, 10, -13, 20}, round = 4,
  fill = "#ff7a1f", to = "#ffd23f", stroke = 5, ink = ink},
  {poly = {-1, 12, 10, -8, 9, -25, -8, -25, -11, -10}, round = 4, fill = "#fff6c8"}}

local icons = {
  icecream = cone, icecream3 = three(cone), donut = pink, donut3 = three(pink), minidonut = three(sky), homing = homing,
  homing3 = three(homing),
  rainbow = {{ring = {0, 0, 26, 32}, fill = "#c98a52", stroke = line, ink = ink}, {ring = {0, 0, 36, 7}, fill = palette.red},
    {ring = {0, 0, 30, 7}, fill = palette.sun},
    {ring = {0, 0, 24, 7}, fill = palette.leaf}, {ring = {0, 0, 18, 7}, fill = palette.sky}},
  nitro = {at(0, 0, 1, bottle("#1d7fd0", "#7fd4ff"), -14)},
  bignitro = {at(-17, -2, 0.86, bottle("#d93a44", "#ff9a8a"), 12), at(17, -2, 0.86, bottle("#d93a44", "#ff9a8a"), -12)},
  bomb = {{pen = {{14, 18, 24, 34, 34, 34}}, width = 7, fill = "#c9803c", stroke = 3, ink = ink},
    {circle = {-5, -8, 32}, fill = "#1c2436", to = "#5a6f96", stroke = line, ink = ink},
    {star = {38, 36, 14, 6, 7}, fill = palette.sun, stroke = 3, ink = palette.red},
    {circle = {-5, -8, 17}, fill = white}, {pen = {{-5, -8, -5, 3}, {-5, -8, 3, -8}}, width = 4, fill = palette.red}},
  paint = {{star = {-4, 2, 33, 19, 7}, round = 9, fill = "#8e5bd0", to = "#d9a8ff", stroke = line, ink = ink},
    {circle = {34, -32, 8}, fill = "#8e5bd0", stroke = line, ink = ink},
    {circle = {38, 30, 5}, fill = "#b98cf2", stroke = line, ink = ink}, {circle = {-14, 14, 6}, fill = white, alpha = 0.7}},
  oil = {{pen = {{14, 14, 40, 32}}, width = 9, fill = "#8fa3bf", stroke = line, ink = ink},
    {box = {-34, -36, 52, 54, 10}, fill = "#3a4a66", to = "#7f97ba", stroke = line, ink = ink},
    {pen = {{-24, 26, -2, 26}}, width = 8, fill = "#8fa3bf", stroke = line, ink = ink},
    {poly = {-8, 8, 4, -12, -8, -24, -20, -12}, round = 5, fill = palette.sun}, {circle = {42, 12, 6}, fill = ink}},
  jam = {{box = {-30, -40, 60, 62, 16}, fill = "#d93a5a", to = "#ff8fa8", stroke = line, ink = ink},
    {box = {-28, 22, 56, 16, 5}, fill = white, stroke = line, ink = ink},
    {star = {0, -10, 23, 10, 5}, round = 2, fill = palette.sun, stroke = 3, ink = white}},
  siren = {{pen = {{-42, 26, -34, 20}, {42, 26, 34, 20}, {0, 44, 0, 36}}, width = 8, fill = palette.sun, stroke = 3, ink = ink},
    {pen = {{0, -8, 0, 4}}, width = 48, fill = "#1d7fd0", to = "#9fdcff", stroke = line, ink = ink},
    {box = {-34, -38, 68, 20, 7}, fill = "#5d7394", to = "#b9c9de", stroke = line, ink = ink}},
  drone = {{pen = {{-28, 20, 28, 20}}, width = 6, fill = ink}, {box = {-48, 22, 38, 10, 5}, fill = white, stroke = 3, ink = ink},
    {box = {10, 22, 38, 10, 5}, fill = white, stroke = 3, ink = ink},
    {box = {-26, -24, 52, 40, 16}, fill = "#46b6f2", to = "#dff6ff", stroke = line, ink = ink},
    {pen = {{0, -14, 0, 8}, {-9, -9, 9, 3}, {9, -9, -9, 3}}, width = 4, fill = "#1d7fd0"}},
  shock = {{ring = {0, 0, 40, 9}, fill = "#8fe3ff", stroke = 3, ink = ink}, at(0, 0, 0.9, {bolt})},
  speaker = {{pen = {{34, -20, 42, 0, 34, 20}}, width = 8, fill = palette.sun, stroke = 3, ink = ink},
    {poly = {-12, -10, 20, -32, 20, 32, -12, 10}, round = 4, fill = "#f06a1c", to = "#ffb347", stroke = line, ink = ink},
    {box = {-40, -13, 26, 26, 6}, fill = white, stroke = line, ink = ink}},
  chaos = {{box = {-18, -42, 36, 58, 9}, fill = "#7a45c4", to = "#c9a0ff", stroke = line, ink = ink},
    {box = {-8, 18, 16, 12, 4}, fill = white, stroke = line, ink = ink},
    {pen = {{20, 30, 40, 40}, {20, 24, 42, 24}}, width = 6, fill = palette.mint, stroke = 3, ink = ink},
    {pen = {{-7, -14, -3, -5, 6, -7, 8, -17, 0, -25, -9, -22}}, width = 5, fill = white}},
  coins = {at(16, 14, 0.66, coin), at(-14, -10, 0.8, coin)},
  spring = {{pen = {{-22, -30, 24, -22, -24, -8, 24, 2, -22, 16}}, width = 8, fill = "#c9d3e4", stroke = line, ink = ink},
    {box = {-32, 18, 64, 16, 7}, fill = palette.red, to = "#ff9a8a", stroke = line, ink = ink},
    {box = {-30, -44, 60, 12, 5}, fill = "#5d7394", stroke = line, ink = ink}},
  shield = {{poly = {-32, 30, 0, 40, 32, 30, 28, -12, 0, -40, -28, -12}, round = 6, fill = "#1d7fd0", to = "#8fe3ff", stroke = line,
    ink = ink}, {star = {0, 0, 23, 10, 5}, round = 2, fill = white}},
  -- Drivers' skills, by the same table.
  skill_0 = {{star = {0, 0, 44, 30, 9}, round = 3, fill = palette.red, to = palette.sun, stroke = line, ink = ink},
    {pen = {{-16, 14, -5, 7}, {16, 14, 5, 7}, {-10, -12, -4, -7, 4, -7, 10, -12}}, width = 5, fill = ink},
    {circle = {-8, 2, 4}, fill = ink}, {circle = {8, 2, 4}, fill = ink}},
  skill_1 = {{pen = {{-22, -6, 0, 16, 22, -6}, {-22, -30, 0, -8, 22, -30}}, width = 13, fill = white, stroke = line, ink = ink}},
  skill_2 = {{poly = {-18, 12, 30, 12, 24, -16, 4, -32, -34, -38, -18, -20}, round = 5, fill = ink, stroke = line, ink = ink},
    {circle = {6, 14, 29}, fill = ink},
    {poly = {-18, 12, 30, 12, 24, -16, 4, -32, -34, -38, -18, -20}, round = 5, fill = "#9fc8f0", to = white},
    {circle = {6, 14, 25}, fill = white},
    {pen = {{-4, 20, -4, 14}, {14, 20, 14, 14}}, width = 7, fill = ink}, {pen = {{0, 2, 5, -1, 10, 2}}, width = 4, fill = ink}},
  skill_3 = {{pen = {{0, -44, 0, 0}}, width = 8, fill = white, stroke = line, ink = ink},
    {circle = {0, 14, 28}, fill = "#f25e9a", to = "#ffc2dc", stroke = line, ink = ink},
    {pen = {{2, 14, 8, 18, 2, 26, -9, 20, -9, 8, 2, 0, 16, 6, 19, 18}}, width = 5, fill = white}},
  skill_4 = {at(-18, -6, 0.62, flame), at(18, -6, 0.62, flame), at(0, 0, 0.9, flame)},
  skill_5 = {{pen = {{-38, 16, -22, 16}, {-42, 0, -20, 0}, {-38, -16, -22, -16}}, width = 7, fill = white, stroke = line, ink = ink},
    {poly = {-6, 30, 38, 0, -6, -30, 4, 0}, round = 5, fill = palette.orange, to = palette.sun, stroke = line, ink = ink}},
  skill_6 = {{pen = {{-16, -22, -16, -30}, {14, -22, 14, -30}}, width = 11, fill = "#f25e9a", stroke = line, ink = ink},
    {pen = {{-8, -4, 6, -4}}, width = 50, fill = "#f58ab4", to = "#ffc2dc", stroke = line, ink = ink},
    {box = {22, -14, 17, 20, 7}, fill = "#f25e9a", stroke = 3, ink = ink},
    {circle = {12, 6, 4}, fill = ink}, {pen = {{-14, 14, 0, 14}}, width = 5, fill = ink},
    {circle = {-7, 34, 10}, fill = palette.sun, stroke = line, ink = ink}},
  skill_7 = {{star = {0, 0, 42, 33, 12}, round = 2, fill = "#2b2f3a", stroke = 3, ink = ink},
    {circle = {0, 0, 22}, fill = "#c9d3e4", to = white},
    {star = {0, 0, 17, 8, 5}, round = 2, fill = palette.orange}},
  skill_8 = {{pen = {{6, 30, -12, 26, -24, 10, -24, -10, -12, -26, 6, -30}}, width = 17, fill = palette.sun, to = "#fff0a8",
    stroke = line, ink = ink},
    {pen = {{8, 14, 24, 14, 8, -4, 24, -4}, {30, 34, 40, 34, 30, 22, 40, 22}}, width = 6, fill = white, stroke = 3, ink = ink}},
  skill_9 = {{pen = {{-42, 14, -18, 14}, {-44, -2, -20, -2}, {-42, -18, -18, -18}}, width = 7, fill = white, stroke = line, ink = ink},
    at(14, 0, 0.66, pink)},
  skill_10 = {{star = {10, 4, 36, 11, 4}, round = 2, fill = "#46b6f2", to = white, stroke = line, ink = ink},
    {star = {-26, -24, 17, 5, 4}, round = 2, fill = white, stroke = line, ink = ink},
    {star = {-24, 28, 12, 4, 4}, round = 2, fill = white, stroke = line, ink = ink}},
  skill_11 = {at(0, 0, 1,
    {at(0, -36, 0.5, flame, 180), {poly = {-14, -20, -28, -32, -24, -4}, round = 3, fill = palette.red, stroke = line, ink = ink},
    {poly = {14, -20, 28, -32, 24, -4}, round = 3, fill = palette.red, stroke = line, ink = ink},
    {poly = {-14, -22, 14, -22, 17, 6, 9, 28, 0, 40, -9, 28, -17, 6}, round = 3, fill = "#c9d3e4", to = white, stroke = line, ink = ink},
    {circle = {0, 8, 8}, fill = palette.sky, stroke = 3, ink = ink}}, -35)},
}
local sprites = {}
for name, shapes in pairs(icons) do sprites[name] = {size = {128, 128}, at(64, 64, 1.22, shapes)} end
Sprites "newskilliconatlas" (sprites)
