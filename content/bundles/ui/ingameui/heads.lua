-- The drivers' heads, for maps and lists, as they look in their karts. pictures.lua takes them into its texture.

local ink, white = palette.ink, "#ffffff"

-- What covers the upper half of a head, and a band round it.
local function dome(tint, half) return {box = {48 - half, 49, half * 2, 36, 18}, fill = tint} end
local function band(tint, y, high, half) return {box = {48 - half, y, half * 2, high, high / 2}, fill = tint} end
local function both(x, y, radius, tint) return {{circle = {48 - x, y, radius}, fill = tint}, {circle = {48 + x, y, radius}, fill = tint}} end

local heads = {
  mika = {behind = palette.sky, skin = "#ffd9b3", over = {{circle = {48, 86, 8}, fill = white}, dome(palette.sun, 28), band(white, 49, 12, 31)}},
  bram = {behind = "#ffd98a", skin = "#f7c79a", over = {dome("#f2545b", 30), {box = {42, 50, 12, 36, 4}, fill = white}, band(ink, 49, 6, 30)}},
  suki = {behind = "#8fdc5a", skin = "#ffe0bd", under = {box = {17, 14, 62, 46, 22}, fill = "#3a2a2a"},
    over = {{pen = {{48, 80, 53, 90}}, width = 6, fill = palette.bark}, {poly = {15, 54, 81, 54, 68, 76, 48, 84, 28, 76}, round = 4, fill = "#b87c46"}}},
  otis = {behind = palette.sea, skin = "#b5764a",
    over = {{box = {25, 10, 46, 22, 11}, fill = white}, {poly = {18, 78, 78, 78, 70, 58, 26, 58}, round = 5, fill = white}, band(palette.deep, 52, 11, 25),
      {circle = {48, 68, 5}, fill = palette.sun}}},
  fern = {behind = "#b48cf0", skin = "#d9a06c", under = {poly = {60, 70, 92, 78, 84, 50}, round = 5, fill = "#ff8a3d"},
    over = {dome("#ff8a3d", 29), band(palette.plum, 55, 8, 29), both(11, 59, 9, palette.plum), both(11, 59, 6, "#c8f0ff")}},
  rook = {behind = "#ffb27a", skin = "#8a5636", under = {poly = {20, 58, 26, 86, 38, 70, 48, 94, 58, 70, 70, 86, 76, 58}, round = 2, fill = "#8fdc3a"},
    over = {{poly = {21, 54, 75, 54, 66, 70, 30, 70}, round = 5, fill = "#4a3030"}}},
  pipa = {behind = palette.pink, skin = "#c98a5a", under = both(28, 62, 13, "#3a2a2a"), over = {{poly = {20, 52, 76, 52, 66, 72, 30, 72}, round = 6, fill = "#3a2a2a"}}},
  gus = {behind = palette.mint, skin = "#ffe2c4", over = {{poly = {21, 56, 75, 56, 66, 76, 30, 76}, round = 6, fill = palette.moss}, band("#bfe86a", 50, 9, 34)}},
}

headPictures = {}
for name, head in pairs(heads) do
  local picture = {size = {96, 96}, {circle = {48, 48, 46}, fill = white}, {circle = {48, 48, 40}, fill = head.behind}}
  local function add(shapes) picture[#picture + 1] = shapes end
  add(head.under)
  add {circle = {48, 42, 28}, fill = head.skin}
  for _, x in ipairs {31, 65} do add {circle = {x, 33, 5}, fill = "#ff8a78", alpha = 0.6, soft = 4} end
  add(both(10, 41, 6, ink))
  for _, x in ipairs {40, 60} do add {circle = {x, 43, 2}, fill = white} end
  add {pen = {{39, 28, 44, 25, 52, 25, 57, 28}}, width = 3.4, fill = "#8a3b34"}
  add(head.over)
  headPictures["head_" .. name] = picture
end
