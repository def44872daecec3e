-- Faces that move, by their numbers, and a line to draw below them. Four pictures each.
local head, eyes, mouth, laugh, heart = face.head, face.eyes, face.mouth, face.laugh, face.heart
local smile = mouth {18, 26, 25, 18, 39, 18, 46, 26}
local function wink(y) return {{circle = {22, y, 4.5}, fill = "#6b4300"}, {line = {37, y, 47, y, 5}, fill = "#6b4300"}} end
local function roll(turn)
  return {group = {head(eyes(42), laugh())}, at = {32 + 45 * math.sin(math.rad(turn - 45)), 32 - 45 * math.cos(math.rad(turn - 45))},
    turn = turn}
end

local faces = {
  {head(eyes(40), smile), head(eyes(40), smile), head(wink(40), smile), head(wink(40), laugh())},
  {roll(0), roll(90), roll(180), roll(270)},
  {head(eyes(42), heart(32, 20, 0.3)), head(eyes(42), heart(32, 24, 0.5)), head(eyes(42), heart(32, 30, 0.8)), heart(32, 32, 1.5)},
}
local moving, still = {}, {}
for i, frames in ipairs(faces) do
  for k, shapes in ipairs(frames) do moving[string.format("chatface-%03d_%02d", i, k - 1)] = {size = {64, 64}, shapes} end
end
still.white = {size = {8, 8}, {box = {-4, -4, 16, 16, 0}, fill = "#ffffff"}}
still.bubble = {size = {192, 160}, border = {110, 80, 70, 70}, {box = {4, 40, 184, 116, 56}, fill = "#ffffff"},
  {poly = {56, 44, 104, 44, 44, 6}, round = 4, fill = "#ffffff"}}
Atlas "info" {moving, still}
