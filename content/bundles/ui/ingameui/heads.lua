-- The drivers' heads, for maps and lists. pictures.lua takes them into its texture.

local behind = complete(kartDrivers, {
  mika = palette.sky, bram = "#ffd98a", suki = "#8fdc5a", otis = palette.sea, fern = "#b48cf0",
  rook = "#ffb27a", pipa = palette.pink, gus = palette.mint})

-- Where the camera looks, in metres above the middle of the head, and how wide: a crest and a brim want room.
local usual, seen = {0.045, 23}, {rook = {0.1, 26}, gus = {0.045, 27}}

headPictures = {}
for _, name in ipairs(kartDrivers) do
  local up, view = unpack(seen[name] or usual)
  headPictures["head_" .. name] = {
    size = {192, 192}, {circle = {96, 96, 92}, fill = "#ffffff"}, {circle = {96, 96, 80}, fill = behind[name]},
    {photo = {HeadPart(name)}, eye = {0.5, 0.25, 2.4}, to = {0, up, 0}, view = view},
  }
end
