-- The courses themselves, and what all of them share.
for _, name in ipairs(courses) do Course(name) {} end

-- The materials of all that stands beside a road, by the parts of its models: plain, what shines by itself, beams of light,
-- and cloth, which moves in the wind: it is held where its picture begins, at the left.
Material "plain" {}
Material "shining" {shader = "Unlit"}
Material "cloth" {shader = "Cloth", doubleSided = true}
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
Material "painted" {shader = "Unlit", texture = asset ":grain"}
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
