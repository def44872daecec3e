-- What each driver has on his flags, 96 pixels wide and high, in two colours.

-- The driver, both colours of his flag, and what is drawn on it with `ink`, and with `paper` where that has holes.
local signs = {
  {"mika", "#ffd23f", "#1f6fc0", function(ink, paper) return {
    {circle = {48, 79, 11}, fill = ink}, {box = {20, 26, 56, 46, 26}, fill = ink}, {box = {8, 32, 80, 5}, fill = paper},
    {box = {12, 14, 72, 18, 9}, fill = ink}} end},
  {"bram", "#ff5f58", "#ffffff", function(ink, paper) return {
    {circle = {48, 50, 35}, fill = ink}, {box = {8, 8, 80, 18}, fill = paper}, {box = {40, 36, 52, 20, 9}, fill = paper},
    {line = {18, 70, 60, 90, 6}, fill = paper}} end},
  {"suki", "#58b947", "#fff6dc", function(ink, paper) return {
    {poly = {24, 48, 72, 48, 66, 26, 48, 6, 30, 26}, round = 6, fill = ink}, {box = {8, 44, 80, 5}, fill = paper},
    {box = {18, 50, 60, 26, 13}, fill = ink}, {line = {48, 74, 54, 88, 8}, fill = ink}} end},
  {"otis", "#1f5fae", "#ffffff", function(ink) return {
    {ring = {48, 80, 8, 6}, fill = ink}, {line = {48, 72, 48, 14, 9}, fill = ink}, {line = {30, 60, 66, 60, 8}, fill = ink},
    {pen = {{16, 38, 22, 24, 34, 15, 48, 12, 62, 15, 74, 24, 80, 38}}, width = 9, fill = ink},
    {poly = {6, 34, 28, 34, 15, 50}, round = 1, fill = ink}, {poly = {68, 34, 90, 34, 81, 50}, round = 1, fill = ink}} end},
  {"fern", "#8e5bd0", "#ffe27a", function(ink) return {
    {poly = {2, 34, 16, 60, 38, 72, 48, 74, 58, 72, 80, 60, 94, 34, 76, 48, 58, 54, 48, 52, 38, 54, 20, 48}, round = 1, fill = ink},
    {poly = {40, 72, 48, 88, 56, 72, 55, 44, 41, 44}, round = 3, fill = ink},
    {poly = {41, 46, 55, 46, 72, 6, 48, 34, 24, 6}, round = 1, fill = ink}} end},
  {"rook", "#ff8a3d", "#fff6dc", function(ink) return {
    {line = {48, 20, 48, 80, 22}, fill = ink}, {pen = {{48, 36, 24, 40, 22, 62}}, width = 13, fill = ink},
    {pen = {{48, 30, 74, 34, 76, 52}}, width = 13, fill = ink}} end},
  {"pipa", "#2ec4c6", "#ffffff", function(ink) return {
    {circle = {46, 38, 27}, fill = ink}, {box = {28, 66, 36, 8, 4}, fill = ink}, {circle = {46, 80, 6}, fill = ink},
    {pen = {{64, 28, 80, 40, 88, 60}}, width = 11, fill = ink}, {ring = {18, 42, 13, 7}, fill = ink}} end},
  {"gus", "#fff3dc", "#e0483f", function(ink, paper) return {
    {poly = {32, 4, 64, 4, 56, 54, 40, 54}, round = 1, fill = ink}, {line = {48, 54, 82, 72, 12}, fill = ink},
    {line = {48, 54, 30, 88, 12}, fill = ink}, {line = {48, 54, 14, 36, 12}, fill = ink},
    {line = {48, 54, 70, 24, 12}, fill = ink}, {circle = {48, 54, 5}, fill = paper}} end},
}

-- Their flags and, in so many colours, those of the game, one below the other in one picture, with a white strip for poles; and
-- where each lies in it.
local wide, high, strip, tints = 192, 116, 8, {{"#ff6f61", "#ffffff"}, {"#ffd23f", "#d9482f"}, {"#2ec4c6", "#ffffff"}}
local all, low, flags = strip + #signs * high + #tints * wide, strip, {}
flagSheet = {size = {wide, all}, {box = {0, 0, wide, strip}, fill = "#ffffff"}}
local function add(name, tall, paper, shapes, scale)
  flagSheet[#flagSheet + 1] = {box = {0, low, wide, tall}, fill = paper}
  flagSheet[#flagSheet + 1] = {group = shapes, at = {wide / 2 - 48 * scale, low + tall / 2 - 48 * scale}, scale = scale}
  flags[name], low = {place = {0, (low + 2) / all, 1, (tall - 4) / all}, plain = {0, (low + 4) / all, 1, 0}}, low + tall
end
for _, sign in ipairs(signs) do
  local name, paper, ink, draw = unpack(sign)
  add(name, high, paper, draw(ink, paper), 0.98)
end
for i, tint in ipairs(tints) do
  local wheel = {{ring = {48, 48, 34, 13}, fill = tint[2]}, {circle = {48, 48, 9}, fill = tint[2]}}
  for k = 0, 4 do
    local a = k * 1.2566 + 1.5708
    wheel[#wheel + 1] = {line = {48, 48, 48 + math.cos(a) * 30, 48 + math.sin(a) * 30, 6}, fill = tint[2]}
  end
  add("game" .. i, wide, tint[1], wheel, 1.7)
end

-- A piece of such a flag {width, height}, or if it `isPlain` only of its cloth, and a pole, for models of the scenery. `o` says
-- where they are. They are one part, so that they are drawn at once.
local printed = 8
function Flag(name, size, o, isPlain)
  local flag = flags[name] or error("content/emblems.lua has no flag " .. name, 2)
  return with({plane = size, steps = 3, turn = {-90, 0, 0}, color = "#ffffff", dark = "#ffffff", part = printed,
    uv = isPlain and flag.plain or flag.place}, o)
end
function FlagPole(profile, o)
  return with({lathe = profile, steps = 4, color = "#ffffff", dark = "#ffffff", part = printed, uv = {0, strip / 2 / all, 0, 0}}, o)
end
