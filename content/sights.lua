-- What there is to see along every course. Its places are found by rule from the road, so that a new course has all of it as
-- soon as its look names the models; see courseObjects.

function Standing(name, model, pos, yaw, scale, more)
  return MeshRenderer(name)(with({pos = pos, rot = {0, yaw or 0, 0}, scale = scale, mesh = asset("scenery:" .. model),
    sharedMaterials = sceneryPaints()}, more))
end

-- The start, below the course's name, which one reads from both sides.
local function Gate(name, model)
  local at = placeOn(name, 0)
  local gate = {pos = at.pos, rot = {0, at.rot.y, 0}, Standing("Posts", model, {0, 0, 0}, 0, {(at.left + at.right) / 22, 1, 1})}
  for i, yaw in ipairs {0, 180} do
    gate[i + 1] = Standing("Name" .. i, "board_" .. name, {0, 5.55, i * 0.8 - 1.2}, yaw)
  end
  gate[#gate + 1] = DetailGroup {}
  return Object "Gate" (gate)
end

-- Functions of a course that are asked often, and always answer the same.
local function once(find)
  local known = {}
  return function(name)
    known[name] = known[name] or find(name)
    return known[name]
  end
end

-- The bends of a course in metres from its start, and to which side they lead: 1 is right.
bendsOf = once(function(name)
  local step, bends, sum, from = 6, {}, 0
  local function yawAt(i) return placeOn(name, i * step).rot.y end
  for i = 0, math.floor(lapOf(name) / step) - 1 do
    local turn = (yawAt(i + 1) - yawAt(i) + 180) % 360 - 180
    if math.abs(turn) > 3 and (sum == 0 or turn * sum > 0) then
      from, sum = from or i, sum + turn
    else
      if math.abs(sum) > 35 then
        bends[#bends + 1] = {from = from * step, middle = (from + i) / 2 * step, to = i * step, side = sum > 0 and 1 or -1}
      end
      from, sum = nil, 0
    end
  end
  return bends
end)

-- Points behind the inner walls of the bends, where drivers look through to see the road.
local insides = once(function(name)
  local list, length = {}, lapOf(name)
  for _, bend in ipairs(bendsOf(name)) do
    for along = bend.from - 12, bend.to - 6, 6 do
      local road = placeOn(name, along % length)
      list[#list + 1] = placeOn(name, along % length, bend.side * ((bend.side > 0 and road.right or road.left) + 5)).pos
    end
  end
  return list
end)
function isInsideBend(name, x, z)
  for _, at in ipairs(insides(name)) do
    if (at.x - x) ^ 2 + (at.z - z) ^ 2 < 49 then return true end
  end
end

-- Metres from a point to the middle of the nearest road.
local middles = once(function(name)
  local list = {}
  for road = 0, 9 do
    local line = mapOf(name, road) or {}
    for i = 1, #line, 3 do list[#list + 1] = {line[i].x, line[i].y} end
  end
  return list
end)
local function roomAt(name, x, z)
  local nearest = 1e9
  for _, at in ipairs(middles(name)) do nearest = math.min(nearest, (at[1] - x) ^ 2 + (at[2] - z) ^ 2) end
  return math.sqrt(nearest)
end

-- Something that spans the road from wall to wall, as wide as the road is there. None where its feet would stand on another
-- road, below a bridge, in a hill or in the air, none between the two places that the look wants `free` for a view, and none
-- where whoever leaps off the ramp would fly through it.
local function spanAt(name, along, model)
  local flight = 30  -- metres behind the gap
  local at, free, gap = placeOn(name, along), lookOf(name).free, gapOf(name)
  if free and along > free[1] and along < free[2] or gap and along > gap.from and along < gap.to + flight then return end
  for _, aside in ipairs {-at.left - 1, at.right + 1} do
    local foot = placeOn(name, along, aside).pos
    local ground = groundAt(name, foot.x, foot.z)
    if not ground or math.abs(ground - foot.y) > 1.6 then return end
  end
  local middle = placeOn(name, along, (at.right - at.left) / 2)
  return Standing(model .. along, model, middle.pos, at.rot.y, {(at.left + at.right) / 22, 1, 1})
end
-- Out of each bend leads an arch, and flags hang over the straight road behind it, most of them after the start.
local function SpansOver(name, arch, flags)
  local bends, length, list = bendsOf(name), lapOf(name), {}
  local function first(from, to, model)
    for along = from, to, 7 do
      local span = spanAt(name, along % length, model)
      if span then list[#list + 1] = span return along end
    end
  end
  for i, bend in ipairs(bends) do
    local ends = (bends[i + 1] or {from = bends[1].from + length}).from
    local along = first(bend.to + 4, math.min(bend.to + 60, ends - 20), arch)
    while along do along = first(along + (along > length and 34 or 75), ends - 12, flags) end
  end
  return Object "Spans" (list)
end

-- At the outer side of each bend stands one of these models, as near to its middle as the land allows, and looks at whoever comes.
local function LandmarksOf(name, models)
  local list = {}
  local function stand(i, bend)
    for _, off in ipairs {0, 14, -14, 28, -28} do
      local along = (bend.middle + off) % lapOf(name)
      local road = placeOn(name, along)
      for _, away in ipairs {9, 14, 20} do
        local function beside(more)
          return placeOn(name, along, -bend.side * ((bend.side > 0 and road.left or road.right) + away + more)).pos
        end
        local at, rim = beside(0), beside(4)
        local ground = groundAt(name, at.x, at.z)
        if ground and groundAt(name, rim.x, rim.z) and math.abs(ground - road.pos.y) < 7 and roomAt(name, at.x, at.z) > 18
            and footingAt(name, at.x, at.z, ground) then
          local model = models[i % #models + 1]
          return Standing(model .. i, model, {at.x, math.max(ground, lookOf(name).water.level) - 0.2, at.z},
            road.rot.y + bend.side * 125, 1.45)
        end
      end
    end
  end
  for i, bend in ipairs(bendsOf(name)) do list[#list + 1] = stand(i, bend) end
  return Object "Landmarks" (list)
end

-- A big wheel that turns, beyond the first bend that has room for it: one sees its face from the start all along the road that
-- leads there, and once more beside the bend.
local function BigWheel(name, model)
  local water, start = lookOf(name).water.level, placeOn(name, 0).pos
  for _, bend in ipairs(bendsOf(name)) do
    for away = 38, 80, 6 do
      for off = -30, 60, 15 do
        local at = placeOn(name, bend.from + off, -bend.side * away).pos
        local ground = groundAt(name, at.x, at.z) or water
        if roomAt(name, at.x, at.z) > 35 and ground < placeOn(name, bend.from).pos.y + 4 then
          return Object "BigWheel" {pos = {at.x, math.max(ground, water) + 0.6, at.z},
            rot = {0, math.deg(math.atan2(at.x - start.x, at.z - start.z)) - bend.side * 30, 0}, scale = 1.25,
            Standing("Frame", "bigwheelframe", {0, 0, 0}),
            Standing("Wheel", model, {0, 18, 0}, 0, nil, {Animator {controller = asset "scenery:rolling"}})}
        end
      end
    end
  end
end

-- Things that go round a point in the air: slowly with the wind, or as birds do.
local function Flock(name, model, at, reach, count, o)
  local list, chance = {pos = at, Animator {controller = asset("scenery:" .. (o.drifts and "drifting" or "circling"))}}, chanceFrom(41)
  for i = 1, count do
    local a, far = (i + chance() * 0.6) / count * 6.283, reach * (0.3 + 0.7 * math.sqrt(chance()))
    list[i + 1] = Standing(model .. i, model, {math.cos(a) * far, chance() * (o.high or 5), math.sin(a) * far},
      -math.deg(a), (o.scale or 1) * (0.8 + chance() * 0.5), {castShadows = false})
  end
  return Object(name) (list)
end
-- So many flocks of birds, and balloons that carry people, beyond its bends.
local function LifeInTheAir(name, bird, balloon)
  local list = {}
  for i, bend in ipairs(bendsOf(name)) do
    local near, far = placeOn(name, bend.middle, -bend.side * 34).pos, placeOn(name, bend.middle, -bend.side * 125).pos
    if i % 2 == 1 then list[#list + 1] = Flock("Birds" .. i, bird, {near.x, near.y + 15, near.z}, 15, 5, {}) end
    if i % 2 == 0 then
      list[#list + 1] = Flock("Balloon" .. i, balloon, {far.x, 52 + i * 7 % 4 * 6, far.z}, 25, 1, {drifts = true, scale = 1.5})
    end
  end
  return Object "Air" (list)
end

-- Animals that leap out of the water in rows, wherever there is enough of it beside the road.
local function Leaping(name, model)
  local rows, water, below, turning = {}, lookOf(name).water.level, 2.5, 5.5
  local function hasRoom(at, away)
    local ground = groundAt(name, at.x, at.z)
    if not ground or ground > water - 1 or roomAt(name, at.x, at.z) < away - 4 then return end
    for _, row in ipairs(rows) do
      if (row.x - at.x) ^ 2 + (row.z - at.z) ^ 2 < 50 ^ 2 then return end
    end
    return true
  end
  for along = 50, lapOf(name) - 50, 40 do
    for i = 0, 7 do
      local away = 34 + math.floor(i / 2) * 11
      local at = placeOn(name, along, (i % 2 * 2 - 1) * away)
      if hasRoom(at.pos, away) then rows[#rows + 1] = {x = at.pos.x, z = at.pos.z, yaw = at.rot.y} break end
    end
  end
  for i, row in ipairs(rows) do
    local turned = {Animator {controller = asset "scenery:leaping"}}
    for k = 0, 2 do
      local a = math.rad(k * -24)
      turned[k + 2] = Standing(model .. k, model, {k * 1.8, math.cos(a) * turning, math.sin(a) * turning}, 0, nil,
        {rot = {k * -24, 0, 0}, showTo = 140, castShadows = false})
    end
    rows[i] = Object("Row" .. i) {pos = {row.x, water - below, row.z}, rot = {0, row.yaw, 0}, Object "Turning" (turned)}
  end
  return Object "InTheWater" (rows)
end

-- What closes the view all around: so many things, of which `make(i, pos, yaw, chance)` makes one, from `near` metres on.
local function Horizon(name, count, near, make)
  local x, z, reach = courseFrame(name)
  local list, chance = {}, chanceFrom(23)
  for i = 1, count do
    local a, far = (i + chance() * 0.7) / count * 6.283, reach + near + chance() * 140
    list[i] = make(i, {x + math.cos(a) * far, 0, z + math.sin(a) * far}, -math.deg(a) + 90, chance)
  end
  return list
end
local function Clouds(name, count)
  return Horizon(name, count, 300, function(i, pos, yaw, chance)
    pos[2] = 80 + chance() * 100
    return Standing("Cloud" .. i, "cloud" .. i % 2, pos, yaw, 1.1 + chance() * 1.4, {sharedMaterials = {asset "scenery:shining"}})
  end)
end
local function Isles(name, count)
  return Horizon(name, count, 340, function(i, pos, yaw, chance)
    pos[2] = -2
    return Standing("Isle" .. i, "isle", pos, yaw, {1 + chance(), 0.6 + chance() * 0.8, 1 + chance()})
  end)
end

-- All of it; its models are in the course's look.
function SightsOf(name)
  local look = lookOf(name)
  for _, part in ipairs {"gate", "arch", "flags", "landmarks"} do
    if not look[part] then error(("content/tracks/%s.lua: no %s"):format(name, part), 0) end
  end
  local x, z = courseFrame(name)
  local list = {Gate(name, look.gate), SpansOver(name, look.arch, look.flags), LandmarksOf(name, look.landmarks)}
  if look.wheel then list[#list + 1] = BigWheel(name, look.wheel) end
  if look.birds then list[#list + 1] = LifeInTheAir(name, look.birds, look.balloons) end
  if look.leaping then list[#list + 1] = Leaping(name, look.leaping) end
  if look.skylanterns then list[#list + 1] = Flock("SkyLanterns", look.skylanterns, {x, 16, z}, 110, 60, {drifts = true, high = 40}) end
  if look.clouds then list[#list + 1] = Object "Sky" (Clouds(name, look.clouds)) end
  if look.isles then list[#list + 1] = Object "Isles" (Isles(name, look.isles)) end
  return list
end
