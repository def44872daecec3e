-- Paint on the lens, of those who throw it. Around the kart and the road before it there is less, so that one still guesses them.
local splashes = {{160, 310, 70}, {482, 318, 76}, {322, 388, 46}, {204, 160, 42}, {438, 164, 50}, {262, 254, 27}, {376, 262, 30},
  {84, 200, 34}, {562, 196, 36}, {318, 176, 20}}
local function Paint(name, body, shade, light, second, secondShade)
  local shapes, chance = {size = {640, 480}}, chanceFrom(11)
  local function between(least, most) return least + chance() * (most - least) end
  for i, splash in ipairs(splashes) do
    local x, y, size = unpack(splash)
    local isSecond = second and i % 2 == 0
    local wet = {{circle = {0, 0, size * 0.8}}}
    local function add(shape) wet[#wet + 1] = shape end
    -- It bursts to all sides, farthest to one of them.
    local rays, farthest = math.floor(between(7, 12)), between(0, 6.283)
    for ray = 1, rays do
      local angle = (ray + between(-0.3, 0.3)) * 6.283 / rays
      local far = size * (between(0.85, 1.15) + 0.35 * math.max(math.cos(angle - farthest), 0))
      local across, up, drop = math.cos(angle), math.sin(angle), size * between(0.1, 0.24)
      add {line = {0, 0, across * far, up * far, size * between(0.2, 0.5)}}
      add {circle = {across * far, up * far, drop}}
      if chance() < 0.6 then add {circle = {across * far * 1.4, up * far * 1.4, drop * between(0.35, 0.7)}} end
    end
    for run = 1, math.floor(between(1, 4)) do  -- down the glass
      local side, below, wide = size * between(-0.65, 0.65), -size * between(1.1, 2), size * between(0.1, 0.17)
      add {line = {side, 0, side, below, wide}}
      add {circle = {side, below, wide * 0.8}}
    end
    local function coat(fill, lower)
      local coated = {}
      for k, shape in ipairs(wet) do coated[k] = with(shape, {fill = fill}) end
      shapes[#shapes + 1] = {group = coated, at = {x, y - lower}}
    end
    coat(isSecond and secondShade or shade, size * 0.07)
    coat(isSecond and second or body, 0)
    shapes[#shapes + 1] = {line = {x - size * 0.42, y + size * 0.3, x - size * 0.16, y + size * 0.5, size * 0.13}, fill = light,
      alpha = 0.8}
  end
  Picture(name)(shapes)
end
Paint("plain", palette.mint, "#1f9c78", palette.white)
Paint("stripes", palette.orange, "#c8620c", palette.cream, palette.plum, "#4d2a66")
