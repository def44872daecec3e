-- Paint on the lens, of those who throw it: two colours in stripes, with drops around.
local shapes, chance = {size = {512, 512}}, chanceFrom(11)
local function add(shape) shapes[#shapes + 1] = shape end
for _, blot in ipairs {{256, 270, 132}, {160, 330, 74}, {356, 330, 80}, {190, 170, 70}, {340, 180, 76}} do add {circle = blot, fill = palette.sun, to = palette.orange} end
for i = -2, 2 do add {line = {256 + i * 52 - 30, 170, 256 + i * 52 + 30, 372, 20}, fill = palette.plum} end
for i = 1, 16 do
  local angle, far = i * 0.3927, 186 + chance() * 46
  add {circle = {256 + math.cos(angle) * far, 262 + math.sin(angle) * far, 8 + chance() * 14}, fill = i % 3 == 0 and palette.plum or palette.orange}
end
Picture "stripes" (shapes)

-- The plain one: blots around the middle, between which one still sees the own kart.
shapes, chance = {size = {512, 512}}, chanceFrom(5)
for _, blot in ipairs {{118, 150, 84}, {388, 128, 74}, {412, 338, 88}, {128, 372, 66}, {262, 444, 44}, {256, 62, 40}} do
  local x, y, size = unpack(blot)
  for i = 1, 7 do
    local angle, far = i * 0.9 + chance(), size * (0.72 + chance() * 0.3)
    add {circle = {x + math.cos(angle) * far, y + math.sin(angle) * far, size * (0.18 + chance() * 0.24)}, fill = "#1f9a8a"}
  end
  add {circle = {x, y, size}, fill = palette.mint, to = "#1f9a8a"}
  add {circle = {x - size * 0.35, y + size * 0.38, size * 0.16}, fill = palette.mist}
end
Picture "plain" (shapes)
