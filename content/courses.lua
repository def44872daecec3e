-- Words for courses. What a course looks like says content/tracks/NAME.lua.

-- All of them, by their files in content/tracks. The names that players read are Track_0 and so on in content/texts.
courses = {"palm_bay", "owl_pass", "shell_beach"}
-- One thing of each course, by its name.
function forCourses(make)
  local list = {}
  for _, name in ipairs(courses) do list[name] = make(name) end
  return list
end

function sceneryPaints() return {asset "scenery:plain", asset "scenery:shining", asset "scenery:beam", asset "scenery:cloth", asset "scenery:crowd", asset "scenery:halo"} end

-- Small things are left out far away.
local seenTo = {fans0 = 110, fans1 = 110, flowers = 65, marker = 60, stall = 110, bunting = 120}
-- The middles of the bends of a course, in metres from the start, and to which side they lead: 1 is right.
local function bendsOf(name)
  local step, bends, sum, from = 6, {}, 0
  local function yawAt(i) return placeOn(name, i * step).rot.y end
  for i = 0, math.floor(lapOf(name) / step) - 1 do
    local turn = (yawAt(i + 1) - yawAt(i) + 180) % 360 - 180
    if math.abs(turn) > 3 and (sum == 0 or turn * sum > 0) then
      from, sum = from or i, sum + turn
    else
      if math.abs(sum) > 35 then bends[#bends + 1] = {(from + i) / 2 * step, sum > 0 and 1 or -1} end
      from, sum = nil, 0
    end
  end
  return bends
end

-- A course to look at: its land, its water, and all that stands there. Of content/tracks/NAME.lua it takes, where given:
--   models     which model a kind of scenery has, when not the one of its name
--   besideRoad what stands as high as the road instead of on the land
--   arches     where one drives below an arch, in metres from the start, and its model
--   landmarks  models for the outer sides of its bends, in turn
--   woods      so many models, strewn where `grows` says so
--   props()    all that stands there only once
local made = {}
function courseObjects(name)
  if made[name] then return made[name] end
  local look, tiles, things = lookOf(name), {}, {}
  local models, besideRoad, materials = look.models or {}, look.besideRoad or {}, sceneryPaints()
  for tile = 0, courseTiles - 1 do
    tiles[tile + 1] = MeshRenderer("Tile" .. tile) {mesh = asset("scenery:" .. name .. tile), sharedMaterials = {asset "scenery:painted", asset "scenery:pad", asset("scenery:" .. (look.lamps and "wetroad" or "road")), asset "scenery:rock"}}
  end
  -- How high something stands whose downhill side is not to hang in the air; nothing stands on a cliff.
  local function footing(x, z, ground)
    local low = ground
    for _, off in ipairs {{2, 0}, {-2, 0}, {0, 2}, {0, -2}} do
      local there = groundAt(name, x + off[1], z + off[2]) or ground
      if math.abs(there - ground) > 2 then return end
      low = math.min(low, there)
    end
    return ground + (low - ground) * 0.7
  end
  local function place(kind, x, y, z, yaw, scale)
    if kind == "fans" then kind = "fans" .. #things % 2 end
    things[#things + 1] = MeshRenderer(kind .. #things) {
      pos = {x, y, z}, rot = {0, yaw, 0}, scale = scale, mesh = asset("scenery:" .. kind), sharedMaterials = materials, showTo = seenTo[kind]
    }
  end
  for _, along in ipairs(look.arches or {}) do
    local at = placeOn(name, along)
    place(look.arches.model, at.pos.x, at.pos.y, at.pos.z, at.rot.y)
  end
  -- As near to the middle of its bend as the land allows.
  local function standAt(bend, model)
    for _, off in ipairs {0, 14, -14, 28, -28} do
      for _, away in ipairs {20, 25, 31} do
        local at = placeOn(name, (bend[1] + off) % lapOf(name), -bend[2] * away)
        local ground = groundAt(name, at.pos.x, at.pos.z)
        if ground and footing(at.pos.x, at.pos.z, ground) and math.abs(ground - at.pos.y) < 7 then
          return place(model, at.pos.x, math.max(ground, look.water.level or ground) - 0.2, at.pos.z, at.rot.y + bend[2] * 125, 1.45)
        end
      end
    end
  end
  for i, bend in ipairs(look.landmarks and bendsOf(name) or {}) do standAt(bend, look.landmarks[i % #look.landmarks + 1]) end
  for _, thing in ipairs(sceneryOf(name)) do
    local at, kind = thing.pos, models[thing.kind] or thing.kind
    local ground = besideRoad[kind] and at.y or groundAt(name, at.x, at.z)
    local foot = ground and ground > (look.water.level or -99) + 0.3 and footing(at.x, at.z, ground)
    if foot then
      place(kind, at.x, (besideRoad[kind] and ground or foot) - 0.1, at.z, thing.yaw, thing.scale)
    end
  end
  local woods, chance = look.woods, chanceFrom(3)
  for _ = 1, woods and woods.count or 0 do
    local x, z = woods.from[1] + chance() * (woods.to[1] - woods.from[1]), woods.from[2] + chance() * (woods.to[2] - woods.from[2])
    local ground = groundAt(name, x, z)
    if ground and woods.grows(x, z, ground) and footing(x, z, ground) then place(woods.model, x, ground - 0.3, z, chance() * 360, 0.8 + chance() * 0.8) end
  end
  made[name] = {Object "Land" (tiles), Object "Things" (things), Object "Props" (look.props and look.props() or {}),
    MeshRenderer "Water" {mesh = asset("scenery:" .. name), sharedMaterials = {asset("scenery:" .. look.water.material), asset "scenery:surf"}}}
  return made[name]
end
-- Copies of them with other paint: `paints` has materials by the beginnings of names.
function repaintedCourse(name, paints)
  local function copy(list, each)
    local new = {}
    for key, value in pairs(list) do new[key] = each and each(value) or value end
    return new
  end
  local function repainted(node)
    local new = copy(node)
    new.children = copy(node.children, repainted)
    for start, materials in pairs(paints) do
      if node.name:sub(1, #start) == start and node.components[1] then
        local shown = copy(node.components[1])
        shown.fields = copy(shown.fields)
        shown.fields.sharedMaterials, new.components = materials, {shown, unpack(node.components, 2)}
      end
    end
    return new
  end
  return copy(courseObjects(name), repainted)
end

-- The light that falls on a course, and its sky.
function courseLight(name)
  local light = {}
  for key, value in pairs(lookOf(name).air) do light[key] = value end
  light.cover, light.coverArea = asset("scenery:" .. name .. "_cover"), coverArea(name)
  if lookOf(name).lamps then light.lamps, light.lampsArea = asset("scenery:" .. name .. "_lamps"), lampsArea(name) end
  return SceneLight "Light" (light)
end

-- The flight that introduces a course: over the road towards the grid, down to the first kart's face. It begins while the
-- race is still loading, and ends a little before the karts may start.
function courseIntro(name)
  local function look(along, right, up, pitch, yaw)
    local at = placeOn(name, along, right)
    return Vector3(at.pos.x, at.pos.y + up, at.pos.z), Vector3(pitch, at.rot.y + 180 + yaw, 0)
  end
  local from, fromTurn = look(74, 13, 17, 13, 6)
  local to, toTurn = look(1.5, -1.2, 1.5, 5, 12)
  return {
    Camera "Intro" {tag = "MainCamera", fieldOfView = 55, farPlane = 1500, pos = from, rot = fromTurn, ArtSceneCameraSuper {}},
    Object "Path_c" {RzCameraPath "Flight" {useMainCamera = false, selectedCamera = ref "Intro", playOnAwakeTime = 3.9, places = {from, fromTurn, to, toTurn}}},
  }
end

-- A jump is seen from lower down, by a camera that falls behind: from the ramp's end to where karts land, which the course's
-- look gives as `jump`, in metres from the start.
function courseJump(name)
  local jump = lookOf(name).jump
  if not jump then return {} end
  local function gate(side, along)
    local at = placeOn(name, along)
    return Object(side) {pos = at.pos, rot = at.rot, BoxCollider {isTrigger = true, center = {0, 5, 0}, size = {30, 14, 1}}, SpecialCameraNode {}}
  end
  return Object "Jump" {
    SpecialCameraRoot {enterTriggers = {ref "Jump/In"}, leaveTriggers = {ref "Jump/Out"}}, SpecialCameraController {distance = 6.8, height = 1.9, fov = 68, rotationX = 4, smoothTime = 0.22},
    gate("In", jump[1]), gate("Out", jump[2]),
  }
end

-- The middle of a course, seen from above, and how far a square map reaches from there.
function courseFrame(name)
  local low, high = {1e9, 1e9}, {-1e9, -1e9}
  for _, p in ipairs(mapOf(name)) do
    low = {math.min(low[1], p.x), math.min(low[2], p.y)}
    high = {math.max(high[1], p.x), math.max(high[2], p.y)}
  end
  return (low[1] + high[1]) / 2, (low[2] + high[2]) / 2, math.max(high[1] - low[1], high[2] - low[2]) * 0.6
end
-- That map as a picture: a white road with a dark edge and a red line at the start.
function courseMap(name, size, edge, road)
  local line, x, y, reach = mapOf(name), courseFrame(name)
  local scale, way = size / 2 / reach, {}
  for i = 1, #line, 2 do way[#way + 1], way[#way + 2] = size / 2 + (line[i].x - x) * scale, size / 2 + (line[i].y - y) * scale end
  way[#way + 1], way[#way + 2] = way[1], way[2]
  local ahead, side = Vector2(way[3] - way[1], way[4] - way[2]), edge * 0.6
  local length = math.sqrt(ahead.x ^ 2 + ahead.y ^ 2)
  local across = {ahead.y / length * side, -ahead.x / length * side}
  return {size = {size, size}, {pen = {way}, width = edge, fill = palette.ink}, {pen = {way}, width = road, fill = "#ffffff"},
    {line = {way[1] - across[1], way[2] - across[2], way[1] + across[1], way[2] + across[2], road * 0.6}, fill = palette.red}}
end

-- A picture of a course from its road. Places are metres from the start, to the right of the middle, and up; a racer is
-- {number, metres from the start, metres to the right, degrees that it is turned}.
local standing = {}
function CourseMoment(name, eye, to, racers, size)
  standing[name] = standing[name] or Object "Course" (courseObjects(name))
  local look, seen = lookOf(name), {standing[name]}
  for i, racer in ipairs(racers) do
    local at = placeOn(name, racer[2], racer[3], 0)
    seen[#seen + 1] = Object("Racer" .. i) {pos = at.pos, rot = {at.rot.x, at.rot.y + (racer[4] or 0), at.rot.z}, OwnKart("Kart", racer[1])}
  end
  local from, aim = placeOn(name, eye[1], eye[2], eye[3]).pos, placeOn(name, to[1], to[2], to[3]).pos
  return {size = size or {1280, 720}, back = look.air.skyHorizon, backTo = look.air.skyTop,
    {photo = seen, eye = {from.x, from.y, from.z}, to = {aim.x, aim.y, aim.z}, view = 46, light = look.air}}
end
