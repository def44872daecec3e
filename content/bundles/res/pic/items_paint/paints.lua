-- Paint on the lens, of those who throw it. Around the kart and the road before it there is less, so that one still guesses them.
local splashes = {{156, 310, 66}, {486, 318, 72}, {322, 396, 44}, {204, 160, 40}, {438, 164, 47}, {258, 256, 26}, {380, 264, 29},
  {80, 200, 33}, {566, 196, 35}, {318, 176, 19}}
local between  -- by chance, a number from one to another

-- A splash of this size round {0, 0}, which runs down the glass. It bursts to all sides, farthest to one of them.
local function splashOf(size)
  local shapes, rays, farthest = {}, {}, between(0, 6.283)
  local function add(shape) shapes[#shapes + 1] = shape end
  local count = math.floor(between(8, 13))
  for i = 1, count do
    local angle = (i + between(-0.3, 0.3)) * 6.283 / count
    local far = size * (between(0.95, 1.35) + 0.4 * math.max(math.cos(angle - farthest), 0))
    local x, y, drop = math.cos(angle) * far, math.sin(angle) * far, size * between(0.08, 0.17)
    rays[i] = {angle = angle, far = far, wide = between(0.1, 0.18)}
    add {circle = {x, y, drop}}
    if between(0, 1) < 0.6 then add {circle = {x * 1.35, y * 1.35, drop * between(0.35, 0.8)}} end
  end
  local outline, middle = {}, size * 0.74
  for angle = 0, 6.28, 0.05 do
    local far = middle
    for _, ray in ipairs(rays) do
      local off = (angle - ray.angle + 9.425) % 6.283 - 3.142  -- the short way round
      far = far + (ray.far - middle) * math.exp(-(off / ray.wide) ^ 2)
    end
    outline[#outline + 1], outline[#outline + 2] = math.cos(angle) * far, math.sin(angle) * far
  end
  add {poly = outline, round = size * 0.05}
  local runs = math.floor(between(1, 4))
  for run = 1, runs do
    local x, from, to = size * ((run - 0.5) / runs * 1.3 - 0.65 + between(-0.1, 0.1)), -size * 0.3, -size * between(1.2, 2.1)
    local wide = size * between(0.05, 0.09)
    add {poly = {x - wide * 2, from, x + wide * 2, from, x + wide * 0.6, to, x - wide * 0.6, to}}
    add {circle = {x, to, wide * 1.3}}
  end
  return shapes
end

-- `tints` take turns: each is a colour, and its shade.
local function Paint(name, light, tints)
  local picture, chance = {size = {640, 480}}, chanceFrom(11)
  function between(least, most) return least + chance() * (most - least) end
  for i, splash in ipairs(splashes) do
    local x, y, size = unpack(splash)
    local shapes, tint = splashOf(size), tints[(i - 1) % #tints + 1]
    local function coat(fill, lower)
      local coated = {at = {x, y - lower}, group = {}}
      for k, shape in ipairs(shapes) do coated.group[k] = with(shape, {fill = fill}) end
      picture[#picture + 1] = coated
    end
    coat(tint[2], size * 0.07)
    coat(tint[1], 0)
    -- It is wet: the sky shines in it.
    picture[#picture + 1] = {at = {x, y}, scale = size,
      group = {{line = {-0.46, 0.22, -0.2, 0.46, 0.14}, fill = light}, {circle = {0.02, 0.55, 0.07}, fill = light}}}
  end
  Picture(name)(picture)
end
Paint("plain", palette.white, {{palette.mint, "#1f9c78"}})
Paint("stripes", palette.cream, {{palette.orange, "#c8620c"}, {palette.plum, "#4d2a66"}})
