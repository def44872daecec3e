-- The first picture: racers come through an arch by the sea, below the logo. On an upright phone one sees the middle one.
local function cover(width, height)
  return CourseMoment("palm_bay", {1300, 0, 2.2}, {1290, 0, 3}, {{0, 1288, 0, 6}, {2, 1291.5, 3, 16}, {5, 1291.5, -3, -16}}, {width, height})
end
Picture "cover" (cover(1280, 720))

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
local share = cover(480, 270)
share[#share + 1] = {group = wheel, at = {184, 128}, scale = 0.44}
Picture "share" (share)
