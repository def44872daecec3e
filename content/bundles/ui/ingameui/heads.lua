-- The drivers' heads, for maps and lists. pictures.lua takes them into its texture.

local behind = complete(kartDrivers, {
  mika = palette.sky, bram = "#ffd98a", suki = "#8fdc5a", otis = palette.sea, fern = "#b48cf0",
  rook = "#ffb27a", pipa = palette.pink, gus = palette.mint})

headPictures = {}
for _, name in ipairs(kartDrivers) do
  headPictures["head_" .. name] = {
    size = {96, 96}, {circle = {48, 48, 46}, fill = "#ffffff"}, {circle = {48, 48, 40}, fill = behind[name]},
    {photo = {HeadPart(name)}, eye = {0.5, 0.25, 2.4}, to = {0, 0.045, 0}, view = 23},
  }
end
