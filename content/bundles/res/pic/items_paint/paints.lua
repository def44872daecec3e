-- Paint on the lens, of those who throw it: splashes with room between them, so that one still sees where to go.
local splashes = {{128, 360, 74}, {386, 376, 86}, {262, 248, 50}, {96, 168, 50}, {416, 186, 62}, {250, 92, 42}}
local function Paint(name, body, light, second)
  local shapes, chance = {size = {512, 512}}, chanceFrom(11)
  local function add(shape) shapes[#shapes + 1] = shape end
  for i, splash in ipairs(splashes) do
    local x, y, size = unpack(splash)
    local tint = second and i % 2 == 0 and second or body
    local function around(far, most, count)
      for i = 1, count do
        local angle = i * 6.283 / count + chance() * 0.5
        add {circle = {x + math.cos(angle) * size * far, y + math.sin(angle) * size * far, size * most * (0.5 + chance() * 0.5)},
          fill = tint}
      end
    end
    around(0.86, 0.46, 9)
    around(1.45, 0.16, 5)
    for run = -1, 1 do  -- down the glass
      local below = y - size * (1.3 + chance() * 0.7)
      add {line = {x + run * size * 0.5, y, x + run * size * 0.5, below, size * 0.2}, fill = tint}
      add {circle = {x + run * size * 0.5, below, size * 0.14}, fill = tint}
    end
    add {circle = {x, y, size}, fill = tint}
    add {circle = {x - size * 0.36, y + size * 0.4, size * 0.2}, fill = light, alpha = 0.8}
  end
  Picture(name)(shapes)
end
Paint("plain", palette.mint, palette.white)
Paint("stripes", palette.orange, palette.cream, palette.plum)
