-- The first picture: a road that leads into the morning.
local shapes = {
  {circle = {690, 330, 62}, fill = "#fff3b0", soft = 8}, {circle = {690, 330, 120}, fill = "#fff3b0", alpha = 0.35, soft = 120},
  {box = {-10, 170, 980, 90}, fill = "#2f93d6", to = "#7fd0f2"},
}
local function add(shape) shapes[#shapes + 1] = shape end
for i, hill in ipairs {{120, 200, 190}, {330, 190, 130}, {900, 190, 170}, {760, 185, 90}} do
  add {circle = {hill[1], hill[2] - hill[3] * 0.55, hill[3]}, fill = i % 2 == 0 and "#5fb98c" or "#4aa57e"}
end
add {box = {-10, -10, 980, 196}, fill = "#f6dca0", to = "#f3cf8a"}
add {poly = {250, -10, 730, -10, 560, 186, 505, 186}, fill = "#5d6675", to = "#7c8696"}
add {poly = {225, -10, 255, -10, 506, 186, 502, 186}, fill = "#ffffff"}
add {poly = {728, -10, 762, -10, 563, 186, 559, 186}, fill = "#ffffff"}
for i = 0, 6 do
  local near, far = i / 7, (i + 0.5) / 7
  local function y(t) return 186 - 196 * (1 - t) ^ 2.2 end
  local function half(t) return 9 * (1 - t) ^ 2 + 1 end
  local function x(t) return 490 + (532 - 490) * (y(t) + 10) / 196 end
  add {poly = {x(near) - half(near), y(near), x(near) + half(near), y(near), x(far) + half(far), y(far), x(far) - half(far), y(far)},
    fill = "#ffffff"}
end
local function palm(x, y, size)
  add {line = {x, y, x + 14 * size, y + 150 * size, 13 * size}, fill = "#a8794c"}
  for k = 0, 6 do
    local angle = math.rad(-15 + k * 35)
    local tx, ty = x + 14 * size, y + 152 * size
    add {line = {tx, ty, tx + math.cos(angle) * 70 * size, ty + math.sin(angle) * 46 * size - 12 * size, 17 * size},
      fill = k % 2 == 0 and "#3f9c58" or "#56b868"}
  end
end
palm(130, 70, 1.5) palm(250, 130, 0.8) palm(850, 80, 1.3) palm(790, 140, 0.6)
shapes.size, shapes.back, shapes.backTo = {960, 540}, "#bfe6fb", "#4f9fe6"
Picture "cover" (shapes)

-- The wheel in the logo.
local wheel = {
  {circle = {128, 128, 120}, fill = "#1c2436"}, {circle = {128, 128, 78}, fill = "#dfe6f0", to = "#ffffff"},
  {line = {128, 60, 128, 196, 20}, fill = "#f2545b"}, {line = {69, 94, 187, 162, 20}, fill = "#f2545b"},
  {line = {69, 162, 187, 94, 20}, fill = "#f2545b"},
  {circle = {128, 128, 26}, fill = "#ffc93c", to = "#ffe69a"},
}
Sprites "logo" {wheel = {size = {256, 256}, wheel}}

-- Platforms show them beside what a player shares. The first start puts them into his data folder.
Picture "icon" {size = {256, 256}, {box = {0, 0, 256, 256, 56}, fill = "#4f9fe6", to = "#bfe6fb"},
  {group = wheel, at = {15, 15}, scale = 0.88}}
Picture "share" {size = {480, 270}, back = shapes.back, backTo = shapes.backTo, {group = shapes, scale = 0.5},
  {group = wheel, at = {164, 84}, scale = 0.6}}
