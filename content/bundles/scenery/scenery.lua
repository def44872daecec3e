-- The courses themselves, and what all of them share.
for _, name in ipairs(courses) do Course(name) {} end

-- The materials of all that stands beside a road, by the parts of its models: plain, what shines by itself, beams of light,
-- cloth, which moves in the wind: it is held where its picture begins, at the left; and people, who jump for joy.
Material "plain" {}
Material "shining" {shader = "Unlit"}
Material "cloth" {shader = "Cloth", doubleSided = true}
Material "crowd" {shader = "Crowd"}
Picture "beam" {size = {64, 64}, {poly = {26, 62, 38, 62, 58, 4, 6, 4}, fill = "#000000", to = "#ffffff", soft = 10}}
Material "beam" {shader = "Additive", texture = asset ":beam", color = color "#80542a"}

-- Specks and worn patches. The picture repeats, so what crosses an edge comes in again on the other side.
local grain, chance = {size = {256, 256}, back = "#ffffff"}, chanceFrom(7)
local function blot(radius, ink, alpha, soft)
  local x, y = chance(256), chance(256)
  for _, dx in ipairs {-256, 0, 256} do
    for _, dy in ipairs {-256, 0, 256} do
      if math.abs(x + dx - 128) < 200 and math.abs(y + dy - 128) < 200 then
        grain[#grain + 1] = {circle = {x + dx, y + dy, radius}, fill = ink, alpha = alpha, soft = soft}
      end
    end
  end
end
for _ = 1, 26 do blot(14 + chance(18), chance(2) == 0 and "#c9ccd6" or "#ffffff", 0.35, 22) end
for _ = 1, 420 do blot(0.7 + chance(8) / 10, chance(3) == 0 and "#ffffff" or "#9aa0b0", 0.28) end
Tile "grain" (grain)
Material "painted" {shader = "Ground", texture = asset ":grain"}
-- The surface of a road, from kerb to kerb and 28 metres long: slabs of two shades with tarred joints, lanes that traffic has
-- polished, mended places and cracks.
local tar, surface, chance = "#6d7382", {size = {512, 1024}, back = "#e6dfd9"}, chanceFrom(41)
local function lay(shape) surface[#surface + 1] = shape end
lay {box = {-8, 512, 528, 512, 0}, fill = "#bdc6d8", soft = 3}
for _ = 1, 70 do
  lay {box = {chance(500), chance(620) + 20, 2 + chance(9), 130 + chance(240), 1}, fill = chance(2) == 0 and "#ffffff" or "#a3a9b8", alpha = 0.2, soft = 7}
end
for _, place in ipairs {{60, 90, 92, 190, "#b1b7c5"}, {318, 300, 120, 130, "#eceef2"}, {190, 610, 84, 230, "#adb3c2"}, {372, 800, 88, 120, "#bcc2ce"}, {30, 860, 110, 84, "#e6e8ee"}} do
  lay {box = {place[1], place[2], place[3], place[4], 3}, fill = place[5], alpha = 0.9, stroke = 1, ink = tar, soft = 2}
end
for _, y in ipairs {3, 514} do lay {line = {-9, y, 521, y, 4}, fill = tar, alpha = 0.85, soft = 2} end
lay {pen = {{258, 0, 255, 180, 260, 390, 256, 512, 252, 700, 259, 900, 258, 1024}}, width = 3, fill = tar, alpha = 0.7, soft = 2}
for _ = 1, 7 do
  local x, y, crack = 40 + chance(430), 40 + chance(800), {}
  for i = 0, 5 do crack[i * 2 + 1], crack[i * 2 + 2] = x + chance(26) - 13 + i * (chance(9) - 4), y + i * (14 + chance(12)) end
  lay {pen = {crack}, width = 1.1, fill = tar, alpha = 0.6, soft = 1.5}
end
lay {circle = {410, 640, 13}, fill = "#8f96a6", stroke = 2, ink = tar} lay {ring = {410, 640, 8, 2}, fill = tar, alpha = 0.7}
for _ = 1, 500 do lay {circle = {chance(512), chance(1024), 0.8 + chance(9) / 10}, fill = chance(3) == 0 and "#ffffff" or "#8f96a6", alpha = 0.4} end
Tile "surface" (surface)
Material "road" {shader = "Ground", texture = asset ":surface"}
Material "wetroad" {shader = "WetGround", texture = asset ":surface", gloss = 0.7}
-- Pads: the left half is for those that push, the right one for those that throw karts into the air.
local pads = {size = {128, 128}, back = "#ff8a1f", backTo = "#ffd23f", {box = {64, 0, 64, 128, 0}, fill = "#2f7dff", to = "#3fd0a4"}}
for _, x in ipairs {32, 96} do
  for _, y in ipairs {14, 72} do pads[#pads + 1] = {poly = {x - 24, y, x, y + 30, x + 24, y, x + 24, y + 16, x, y + 46, x - 24, y + 16}, fill = "#ffffff"} end
end
Picture "arrows" (pads)
Material "pad" {shader = "Unlit", texture = asset ":arrows"}

-- Lies under things that stand in the sun.
Picture "softshade" {size = {64, 64}, {circle = {32, 32, 15}, fill = "#16203a", soft = 30}}
Material "shade" {shader = "Decal", texture = asset ":softshade"}
Model "shade" {{plane = {2, 2}, color = "#ffffff", dark = "#ffffff"}}

for _, name in ipairs(courses) do GroundCover(name .. "_cover") {course = name, unpack(courseObjects(name))} end
-- In the rain no sun throws shades.
GroundCover "palm_bay_rain_cover" {course = "palm_bay", cloudy = true, unpack(courseObjects "palm_bay")}
