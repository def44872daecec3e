-- The courses themselves, and what all of them share. Each has a number; 2 is Palm Bay in the rain.
local numbers = {[2] = true}
for _, name in ipairs(courses) do
  local number, card = lookOf(name).number, lookOf(name).card
  if not number or number > #courses or numbers[number] then
    error(("content/tracks/%s.lua: number %s is another course's, or leaves a gap"):format(name, tostring(number)), 0)
  end
  if not card then error(("content/tracks/%s.lua: no card, the place that the menu shows"):format(name), 0) end
  numbers[number] = true
  Course(name) {}
end

-- The materials of all that stands beside a road, by the parts of its models: plain, what shines by itself, beams of light,
-- cloth, which moves in the wind: it is held where its picture begins, at the left; people, who jump for joy; the halos of
-- lamps, each a plane of {4, 4}; and printed cloth, see Flag.
Material "plain" {}
Material "shining" {shader = "Unlit"}
Material "cloth" {shader = "Cloth", doubleSided = true}
Material "crowd" {shader = "Crowd"}
Picture "beam" {size = {64, 64}, {poly = {30, 57, 34, 57, 58, 4, 6, 4}, fill = "#000000", to = "#ffffff", soft = 9}}
Material "beam" {shader = "Light Cone", texture = asset ":beam", color = color "#80542a"}
Picture "halo" {size = {64, 64}, {circle = {32, 32, 2}, fill = "#ffffff", soft = 58}}
Material "halo" {shader = "Halo", texture = asset ":halo"}
Picture "flags" (flagSheet)
Material "flags" {shader = "Cloth", doubleSided = true, texture = asset ":flags"}

-- Fine stones for all ground, and nothing in it that is large enough to be known again.
local chance = chanceFrom(7)
local function strewn(picture, count)
  for i = 1, count do
    picture[#picture + 1] = {circle = {chance(picture.size[1]), chance(picture.size[2]), 0.6 + chance(8) / 10},
      fill = i % 3 == 0 and "#ffffff" or "#c4c7d0", alpha = 0.5, soft = 1.2}
  end
  return picture
end
Tile "grain" (strewn({size = {512, 512}, back = "#f4f4f6"}, 900))
Material "painted" {shader = "Ground", texture = asset ":grain"}
-- The surface of roads: four fields with cracks and mended places, none of which crosses the edge of its field. Along a road
-- they are laid in any order, see LayPicture in tools/pack/CourseRoad.cpp.
local tar, surface, field = "#8b8f9b", strewn({size = {512, 2048}, back = "#f4f4f6"}, 2600), 512
for _, place in ipairs {{70, 150, 84, 170, "#e6e8ed"}, {330, 1140, 100, 120, "#fcfcff"}} do
  surface[#surface + 1] = {box = {place[1], place[2], place[3], place[4], 3}, fill = place[5], alpha = 0.8,
    stroke = 1.2, ink = tar, soft = 1.5}
end
for row = 0, 3 do
  for _ = 1, 2 + row % 2 do
    local crack, x, y, way = {}, 60 + chance(390), row * field + 190 + chance(130), chance() * 6.28
    for k = 1, 9 do
      crack[k * 2 - 1], crack[k * 2], way, x, y = x, y, way + chance() * 1.6 - 0.8, x + math.cos(way) * 10, y + math.sin(way) * 10
    end
    surface[#surface + 1] = {pen = {crack, {crack[7], crack[8], crack[7] + 14, crack[8] - 9, crack[7] + 22, crack[8] - 22}}, width = 1.1,
      fill = tar, alpha = 0.6, soft = 1.3}
  end
end
surface[#surface + 1] = {circle = {150, 800, 13}, fill = "#b9bcc6", stroke = 2, ink = tar}
surface[#surface + 1] = {ring = {150, 800, 8, 2}, fill = tar, alpha = 0.7}
Tile "surface" (surface)
Material "road" {shader = "Ground", texture = asset ":surface"}
Material "wetroad" {shader = "WetGround", texture = asset ":surface", gloss = 0.7}
-- Rock lies in layers, some of which stick out and throw a shade on what is below.
local layers, high = {size = {256, 256}, back = "#f6f2ee"}, 6
while high < 246 do
  local thick, wave, tint = 14 + chance(22), 3 + chance(4), ({"#ffffff", "#ebe3de", "#f4ebe4", "#e2d8d3"})[chance(4) + 1]
  local edge, under = {}, {}
  for x = -16, 272, 16 do
    local y = high + wave * math.sin(x / 256 * 2 * math.pi + high) + 1.5 * math.sin(x / 256 * 6 * math.pi + high)
    edge[#edge + 1], edge[#edge + 2], under[#under + 1], under[#under + 2] = x, y, x, y
  end
  for x = 272, -16, -16 do edge[#edge + 1], edge[#edge + 2] = x, high + thick + wave * math.sin(x / 256 * 2 * math.pi + high) end
  layers[#layers + 1] = {poly = edge, fill = tint, soft = 1.5}
  layers[#layers + 1] = {pen = {under}, width = 2.6, fill = "#b3a29e", alpha = 0.5, soft = 3}
  high = high + thick
end
Tile "layers" (layers)
Material "rock" {shader = "Ground", texture = asset ":layers"}
-- Foam has holes.
local foam = {size = {128, 128}, back = "#000000"}
for _ = 1, 40 do
  local x, y, radius = chance(128), chance(128), 5 + chance(9)
  for _, dx in ipairs {-128, 0, 128} do
    for _, dy in ipairs {-128, 0, 128} do foam[#foam + 1] = {circle = {x + dx, y + dy, radius}, fill = "#ffffff", alpha = 0.7, soft = 6} end
  end
end
Tile "foam" (foam)
Material "surf" {shader = "Surf", texture = asset ":foam"}
-- Pads: the left half is for those that push, the right one for those that throw karts into the air.
local pads = {size = {128, 128}, back = "#ff8a1f", backTo = "#ffd23f", {box = {64, 0, 64, 128, 0}, fill = "#2f7dff", to = "#3fd0a4"}}
for _, x in ipairs {32, 96} do
  for _, y in ipairs {14, 72} do
    pads[#pads + 1] = {poly = {x - 24, y, x, y + 30, x + 24, y, x + 24, y + 16, x, y + 46, x - 24, y + 16}, fill = "#ffffff"}
  end
end
Picture "arrows" (pads)
Material "pad" {shader = "Unlit", texture = asset ":arrows"}

-- Roads of light: arrows and sparks that fly ahead.
local stream, spark = {size = {256, 256}, back = "#979dec"}, chanceFrom(19)
for i = 1, 26 do
  local x, y, long = spark(256), 8 + i * 9.2, 30 + spark(70)
  for _, turn in ipairs {0, -256} do
    stream[#stream + 1] = {line = {x + turn, y, x + long + turn, y, 1.5 + spark() * 2.5}, fill = i % 3 == 0 and "#ffffff" or "#b9c0ff",
      alpha = 0.35 + spark() * 0.4, soft = 2.5}
  end
end
stream[#stream + 1] = {poly = {58, 34, 92, 34, 152, 128, 92, 222, 58, 222, 118, 128}, fill = "#ffffff", alpha = 0.75, soft = 7}
Tile "stream" (stream)
Material "flow" {shader = "Flowing", texture = asset ":stream"}

-- Lies under things that stand in the sun.
Picture "softshade" {size = {64, 64}, {circle = {32, 32, 15}, fill = "#16203a", soft = 30}}
Material "shade" {shader = "Decal", texture = asset ":softshade"}
Model "shade" {{plane = {2, 2}, color = "#ffffff", dark = "#ffffff"}}

for _, name in ipairs(courses) do GroundCover(name .. "_cover") {course = name, unpack(courseObjects(name))} end
-- In the rain no sun throws shades.
GroundCover "palm_bay_rain_cover" {course = "palm_bay", cloudy = true, unpack(courseObjects "palm_bay")}
