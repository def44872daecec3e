-- Shapes of the interface. They are white or grey, and get their colour where they are used.

local function glossy(width, height, corner, line)
  return {
    {box = {3, 3, width - 6, height - 6, corner}, fill = "#c4c4cc", stroke = line or 0, ink = "#22314f"},
    {box = {3, 9, width - 6, height - 12, corner}, fill = "#ececf2", to = "#ffffff"},
    {box = {10, height - 20, width - 20, 9, 4.5}, fill = "#ffffff", alpha = 0.55},
  }
end

Sprites "interface" {
  -- In place of the pictures of hidden views.
  replaceSprite = {size = {4, 4}, {box = {0, 0, 4, 4}, fill = "#ffffff", alpha = 0.2}},
  panel = {size = {96, 96}, border = 36,
    {box = {4, 2, 88, 88, 26}, fill = "#22314f", alpha = 0.22, soft = 7},
    {box = {5, 7, 86, 84, 24}, fill = "#d9d9e2"},
    {box = {5, 11, 86, 80, 24}, fill = "#ffffff"}},
  flat = {size = {64, 64}, border = 24, {box = {2, 2, 60, 60, 20}, fill = "#ffffff"}},
  frame = {size = {64, 64}, border = 24,
    {box = {2, 2, 60, 60, 20}, fill = "#ffffff"}, {box = {8, 8, 48, 48, 14}, cut = true}},
  -- Around what the keys have chosen: to be seen on anything.
  focus = {size = {96, 96}, border = 40,
    {box = {1, 1, 94, 94, 32}, fill = "#22314f"}, {box = {4, 4, 88, 88, 29}, fill = "#ffffff"},
    {box = {13, 13, 70, 70, 20}, fill = "#22314f"}, {box = {16, 16, 64, 64, 17}, cut = true}},
  button = {size = {96, 96}, border = 40, glossy(96, 96, 30)},
  pill = {size = {40, 40}, border = 19, {box = {1, 1, 38, 38, 19}, fill = "#ffffff"}},
  slot = {size = {64, 64}, border = 24,
    {box = {2, 2, 60, 60, 16}, fill = "#8fa3bf"}, {box = {6, 5, 52, 52, 13}, fill = "#ffffff"}},
  knob = {size = {64, 64},
    {circle = {32, 29, 28}, fill = "#22314f", alpha = 0.3, soft = 5},
    {circle = {32, 33, 27}, fill = "#c9d3e4", to = "#ffffff"}, {circle = {32, 33, 11}, fill = "#ffc93c", to = "#ffe08a"}},
  tick = {size = {64, 64}, {line = {14, 32, 27, 17, 11}, fill = "#ffffff"}, {line = {27, 17, 51, 48, 11}, fill = "#ffffff"}},
  dot = {size = {32, 32}, {circle = {16, 16, 14}, fill = "#ffffff"}},
  glow = {size = {64, 64}, {circle = {32, 32, 16}, fill = "#ffffff", soft = 30}},
  shade = {size = {8, 64}, {box = {-4, 0, 16, 64, 0}, fill = "#000000", soft = 60}},
  star = {size = {96, 96},
    {star = {48, 46, 42, 20, 5}, round = 4, fill = "#ff9a1f", to = "#ffe066", stroke = 3, ink = "#9a5200"}},
  coin = {size = {96, 96},
    {circle = {48, 48, 42}, fill = "#e08a00", to = "#ffc93c"}, {circle = {48, 50, 35}, fill = "#ffc93c", to = "#fff0a8"},
    {star = {48, 49, 22, 10, 5}, fill = "#ef9d12"}},
  arrow = {size = {64, 64}, {poly = {18, 12, 46, 32, 18, 52}, round = 5, fill = "#ffffff"}},
  cross = {size = {64, 64}, {line = {16, 16, 48, 48, 12}, fill = "#ffffff"}, {line = {16, 48, 48, 16, 12}, fill = "#ffffff"}},
  flagicon = {size = {96, 96}, {line = {24, 10, 24, 88, 9}, fill = "#ffffff"}, {box = {26, 42, 56, 44, 6}, fill = "#ffffff"},
    {box = {40, 64, 14, 11}, cut = true}, {box = {68, 64, 14, 11}, cut = true}, {box = {54, 53, 14, 11}, cut = true},
    {box = {26, 53, 14, 11}, cut = true}},
  gear = {size = {96, 96},
    {line = {48, 8, 48, 88, 18}, fill = "#ffffff"}, {line = {8, 48, 88, 48, 18}, fill = "#ffffff"},
    {line = {20, 20, 76, 76, 18}, fill = "#ffffff"}, {line = {20, 76, 76, 20, 18}, fill = "#ffffff"},
    {circle = {48, 48, 30}, fill = "#ffffff"}, {circle = {48, 48, 13}, cut = true}},
  headicon = {size = {96, 96}, {circle = {48, 46, 36}, fill = "#ffffff"}, {circle = {36, 52, 5}, cut = true},
    {circle = {60, 52, 5}, cut = true},
    {pen = {{32, 38, 40, 30, 56, 30, 64, 38}}, width = 6, cut = true}},
  tableicon = {size = {96, 96}, {box = {6, 44, 84, 14, 6}, fill = "#ffffff"}, {line = {20, 46, 14, 10, 10}, fill = "#ffffff"},
    {line = {76, 46, 82, 10, 10}, fill = "#ffffff"},
    {line = {42, 56, 42, 90, 6}, fill = "#ffffff"}, {poly = {44, 90, 72, 80, 44, 70}, round = 2, fill = "#ffffff"}},
  camera = {size = {96, 96}, {box = {8, 18, 80, 52, 10}, fill = "#ffffff"}, {box = {32, 62, 32, 18, 6}, fill = "#ffffff"},
    {circle = {48, 44, 19}, cut = true}, {circle = {48, 44, 11}, fill = "#ffffff"}},
  karticon = {size = {96, 96}, {circle = {24, 30, 17}, fill = "#ffffff"}, {circle = {72, 30, 17}, fill = "#ffffff"},
    {circle = {24, 30, 7}, cut = true}, {circle = {72, 30, 7}, cut = true},
    {poly = {8, 46, 30, 66, 52, 68, 60, 54, 90, 50, 90, 42, 8, 42}, round = 5, fill = "#ffffff"}},
  palette = {size = {96, 96}, {circle = {48, 48, 39}, fill = "#ffffff"}, {circle = {28, 56, 8}, cut = true},
    {circle = {46, 70, 8}, cut = true}, {circle = {67, 60, 8}, cut = true},
    {circle = {62, 30, 12}, cut = true}},
  globe = {size = {96, 96}, {circle = {48, 48, 40}, fill = "#ffffff"}, {line = {4, 48, 92, 48, 6}, cut = true},
    {line = {48, 4, 48, 92, 6}, cut = true},
    {pen = {{36, 6, 24, 26, 21, 48, 24, 70, 36, 90}, {60, 6, 72, 26, 75, 48, 72, 70, 60, 90}}, width = 6, cut = true}},
  block = {size = {96, 96}, {ring = {48, 48, 38, 11}, fill = "#ffffff"}, {line = {24, 72, 72, 24, 11}, fill = "#ffffff"}},
  code = {size = {96, 96}, {box = {10, 52, 34, 34, 5}, fill = "#ffffff"}, {box = {52, 52, 34, 34, 5}, fill = "#ffffff"},
    {box = {10, 10, 34, 34, 5}, fill = "#ffffff"},
    {box = {18, 60, 18, 18}, cut = true}, {box = {60, 60, 18, 18}, cut = true}, {box = {18, 18, 18, 18}, cut = true},
    {box = {52, 32, 12, 12}, fill = "#ffffff"}, {box = {74, 32, 12, 12}, fill = "#ffffff"}, {box = {63, 21, 12, 12}, fill = "#ffffff"},
    {box = {52, 10, 12, 12}, fill = "#ffffff"}, {box = {74, 10, 12, 12}, fill = "#ffffff"}},
  home = {size = {96, 96}, {poly = {12, 46, 48, 80, 84, 46}, round = 6, fill = "#ffffff"}, {box = {24, 14, 48, 38, 6}, fill = "#ffffff"},
    {box = {40, 14, 16, 24, 4}, cut = true}},
  again = {size = {96, 96}, {pen = {{66, 74, 48, 80, 30, 74, 18, 60, 15, 44, 20, 28, 32, 17, 48, 13, 64, 17, 76, 28}}, width = 13,
    fill = "#ffffff"}, {poly = {60, 90, 60, 54, 88, 70}, round = 4, fill = "#ffffff"}},
}

-- For particles: sparks add light, smoke covers.
Picture "puff" {size = {64, 64}, {circle = {32, 32, 17}, fill = "#ffffff", soft = 28}}
Material "spark" {shader = "Additive", texture = asset ":puff"}
Material "smoke" {shader = "Transparent", texture = asset ":puff"}
