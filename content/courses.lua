-- Words for courses. `courses` are all that have a file NAME.track in content/tracks. What one looks like says NAME.lua there.

-- The texts with the names that players read, by the courses' numbers. Palm Bay in the rain is one more.
courseNames = {}
for number = 0, #courses do courseNames[number + 1] = "Track_" .. number end
-- One thing of each course, by its name.
function forCourses(make)
  local list = {}
  for _, name in ipairs(courses) do list[name] = make(name) end
  return list
end

function sceneryPaints()
  return {asset "scenery:plain", asset "scenery:shining", asset "scenery:beam", asset "scenery:cloth", asset "scenery:crowd",
    asset "scenery:halo", asset "scenery:clearice", asset "scenery:flags"}
end

-- Metres within which small things are seen, and from which on others have a simpler form.
local smallWithin = {fans0 = 130, fans1 = 130, stall = 130, banners = 160, balloons = 140, tyres = 110, flowers = 70, nightflowers = 70,
  marker = 60, parasol = 150, redbooth = 125, greenbooth = 125, bluebooth = 125}
local simpler = {baypalm = {"farpalm", 75}, fir = {"farfir", 75}, snowfir = {"farsnowfir", 60}, fans0 = {"farfans0", 45},
  fans1 = {"farfans1", 45}, baystand = {"farstand", 55}, plum = {"farplum", 50}}

-- What there is in so many forms: name0, name1, ...
local kinds = {fans = 2, pennant = 8}

-- What is too high for the inner side of a bend, where it would hide the road.
local hides = {fans0 = true, fans1 = true, stall = true, banners = true, balloons = true, baystand = true, parasol = true, baypalm = true,
  fir = true, snowfir = true, redbooth = true, greenbooth = true, bluebooth = true, plum = true, poplar = true}

-- What stands as high as the road, where the land is about as high, and what is fixed to the wall wherever that leads.
local besideRoad = {fans = true, stall = true, banners = true, balloons = true, tyres = true}
local onWall = {marker = true, lantern = true}

-- How high something stands whose downhill side is not to hang in the air; nothing stands on a cliff.
function footingAt(name, x, z, ground)
  local low = ground
  for _, off in ipairs {{2, 0}, {-2, 0}, {0, 2}, {0, -2}} do
    local there = groundAt(name, x + off[1], z + off[2]) or ground
    if math.abs(there - ground) > 2 then return end
    low = math.min(low, there)
  end
  return ground + (low - ground) * 0.7
end

-- A course to look at: its land, its water, and all that stands there. Of content/tracks/NAME.lua it takes, where given:
--   models     which model a kind of scenery has, when not the one of its name
--   gate, arch, flags, landmarks (these always), wheel, birds, balloons, leaping, skylanterns, clouds, isles
--              models, or how many there are, of what content/sights.lua places by rule
--   woods      so many models, strewn where `grows` says so
--   props()    all that stands there only once
local made = {}
function courseObjects(name)
  if made[name] then return made[name] end
  local look, tiles, things = lookOf(name), {}, {}
  local models = look.models or {}
  for tile = 0, courseTiles - 1 do
    tiles[tile + 1] = MeshRenderer("Tile" .. tile) {layer = "Road", mesh = asset("scenery:" .. name .. tile),
      sharedMaterials = {asset "scenery:painted", asset "scenery:pad", asset("scenery:" .. (look.lamps and "wetroad" or "road")),
        asset "scenery:rock", asset "scenery:ice", asset "scenery:flow"}}
  end
  local function place(kind, x, y, z, yaw, scale)
    if kinds[kind] then kind = kind .. #things % kinds[kind] end
    if hides[kind] and isInsideBend(name, x, z) then return end
    local name, far = kind .. #things, simpler[kind]
    things[#things + 1] = far and Object(name) {pos = {x, y, z}, rot = {0, yaw, 0}, scale = scale, DetailGroup {},
        Standing("Near", kind, {0, 0, 0}, 0, nil, {showTo = far[2]}),
        Standing("Far", far[1], {0, 0, 0}, 0, nil, {showFrom = far[2], showTo = smallWithin[kind]})}
      or Standing(name, kind, {x, y, z}, yaw, scale, {showTo = smallWithin[kind]})
  end
  for _, thing in ipairs(sceneryOf(name)) do
    local at, kind = thing.pos, models[thing.kind] or thing.kind
    local ground = groundAt(name, at.x, at.z)
    if onWall[kind] or besideRoad[kind] and ground and math.abs(ground - at.y) < 1.6 then
      place(kind, at.x, at.y - 0.1, at.z, thing.yaw, thing.scale)
    elseif not besideRoad[kind] and ground and ground > (look.water.level or -99) + 0.3 then
      local foot = footingAt(name, at.x, at.z, ground)
      if foot then place(kind, at.x, foot - 0.1, at.z, thing.yaw, thing.scale) end
    end
  end
  local woods, chance = look.woods, chanceFrom(3)
  for _ = 1, woods and woods.count or 0 do
    local x, z = woods.from[1] + chance() * (woods.to[1] - woods.from[1]), woods.from[2] + chance() * (woods.to[2] - woods.from[2])
    local ground = groundAt(name, x, z)
    if ground and woods.grows(x, z, ground) and footingAt(name, x, z, ground) then
      place(woods.model, x, ground - 0.3, z, chance() * 360, 0.8 + chance() * 0.8)
    end
  end
  made[name] = {Object "Land" (tiles), Object "Things" (things), Object "Sights" (SightsOf(name)),
    Object "Props" (look.props and look.props() or {}),
    look.water.frozen and {} or MeshRenderer "Water" {mesh = asset("scenery:" .. name),
      sharedMaterials = {asset("scenery:" .. look.water.material), asset "scenery:surf"}}}
  return made[name]
end
-- Copies of them that look different: `changes` has fields of what is shown, by the beginnings of names.
function changedCourse(name, changes)
  local function changed(nodes)
    local list = {}
    for i, node in ipairs(nodes) do
      list[i] = with(node, {children = changed(node.children)})
      local shown = node.components[1]
      for start, fields in pairs(shown and changes or {}) do
        if node.name:sub(1, #start) == start then
          list[i].components = {with(shown, {fields = with(shown.fields, fields)}), unpack(node.components, 2)}
        end
      end
    end
    return list
  end
  return changed(courseObjects(name))
end

-- What one hears there: `sounds` or those of its look, which are events with the seconds until they come again, and those who stand
-- at the road.
function courseSounds(name, sounds)
  local list = {}
  for i, sound in ipairs(sounds or lookOf(name).sounds or {}) do
    list[i] = SoundSource("Sound" .. i) {event = sound[1], pause = sound[2]}
  end
  for i, thing in ipairs(sceneryOf(name)) do
    local event = thing.kind == "stand" and "Play_Stand" or thing.kind == "fans" and i % 3 == 0 and "Play_Fans"
    if event then list[#list + 1] = SoundSource("Crowd" .. #list) {pos = thing.pos, event = event} end
  end
  return Object "Sounds" (list)
end

-- The light that falls on a course, its sky, and what lies on its ground.
function courseAir(name)
  return with(lookOf(name).air, {cover = asset("scenery:" .. name .. "_cover"), coverArea = coverArea(name)})
end
function courseLight(name)
  local light = courseAir(name)
  if lookOf(name).lamps then light.lamps, light.lampsArea = asset("scenery:" .. name .. "_lamps"), lampsArea(name) end
  return SceneLight "Light" (light)
end

-- The flight that introduces a course: over the road towards the grid, down to the first kart's face, where the race's own camera
-- takes over. It begins while the race is still loading, and ends a little before the karts may start. A course's look may let it
-- begin elsewhere, as `intro = {place, angles}`.
function courseIntro(name)
  local function look(along, right, up, pitch, yaw)
    local at = placeOn(name, along, right)
    return Vector3(at.pos.x, at.pos.y + up, at.pos.z), Vector3(pitch, at.rot.y + 180 + yaw, 0)
  end
  local places = lookOf(name).intro or {look(74, 13, 17, 13, 6)}
  places = {places[1], places[2], look(-1.8, -2.4, 2.1, 7, 0)}
  return {
    Camera "Intro" {tag = "MainCamera", fieldOfView = 56, farPlane = 1500, pos = places[1], rot = places[2], ArtSceneCameraSuper {}},
    Object "Path_c" {RzCameraPath "Flight" {useMainCamera = false, selectedCamera = ref "Intro", playOnAwakeTime = 3.9, places = places}},
  }
end

-- Cameras beside the road that film a replay, in the order in which karts come to them, on both sides in turn, and outside of
-- bends. There is none where something may hide the karts: beside a short cut, at a gap, where the look wants a view of its own,
-- and where the road stands on its side or hangs overhead.
function courseFilm(name)
  local list, gap, free = {}, gapOf(name), lookOf(name).free
  local function isClear(along)
    for _, point in ipairs(mapOf(name, 1) or {}) do
      local at = placeOn(name, along).pos
      if (point.x - at.x) ^ 2 + (point.y - at.z) ^ 2 < 40 ^ 2 then return false end
    end
    for off = -40, 40, 20 do
      if math.cos(math.rad(placeOn(name, along + off).rot.z)) < 0.5 then return false end
    end
    local function isOff(from, to) return along < from - 30 or along > to + 20 end
    return (not gap or isOff(gap.from, gap.to)) and (not free or isOff(free[1], free[2]))
  end
  for along = 80, lapOf(name), 190 do
    local side = #list % 2 == 0 and 1 or -1
    -- Inside a bend, what grows there would hide whoever has driven round it.
    for _, bend in ipairs(bendsOf(name)) do
      if along > bend.from - 15 and along < bend.to + 15 then side = -bend.side end
    end
    local aside = side * math.min(placeOn(name, along)[side > 0 and "right" or "left"] - 1.4, 6.4)
    if isClear(along) then
      list[#list + 1] = Camera("Camera" .. along) {tag = "MainCamera", enabled = false, farPlane = 1500,
        pos = placeOn(name, along, aside, 2).pos}
    end
  end
  return Object "Film" (list)
end

-- A jump is seen from higher up, so that the road behind the gap is in the picture and not the ramp alone: from the foot of the ramp
-- to where karts have landed.
function courseJump(name)
  local gap = gapOf(name)
  if not gap then return {} end
  local function gate(side, along)
    local at = placeOn(name, along)
    return Object(side) {pos = at.pos, rot = at.rot, BoxCollider {isTrigger = true, center = {0, 5, 0}, size = {30, 14, 1}},
      SpecialCameraNode {}}
  end
  return Object "Jump" {
    SpecialCameraRoot {enterTriggers = {ref "Jump/In"}, leaveTriggers = {ref "Jump/Out"}},
    SpecialCameraController {distance = 6, height = 3.9, fov = 66, rotationX = 14, smoothTime = 0.2},
    gate("In", gap.from - 20), gate("Out", gap.to + 29),
  }
end

-- Two arms over the road, so many metres from the start, which lift for whoever comes.
function courseBarrier(name, along)
  local list = {}
  for i, side in ipairs {-1, 1} do
    local foot = placeOn(name, along, side * 10.9)
    -- The arm points to the middle of the road. What lifts it lies 32 metres before it.
    list[i] = Object("Barrier" .. i) {pos = foot.pos, rot = {0, foot.rot.y + side * 90, 0},
      BoxCollider {isTrigger = true, center = {side * 32, 3, -11}, size = {8, 8, 26}},
      GanUpTrigger {gan = ref("Barrier/Barrier" .. i .. "/Arm"), StayUpTime = 4},
      MeshRenderer "Post" {mesh = asset "res/prefab/scenedynamic:armpost", sharedMaterials = {asset "scenery:plain"}},
      MeshRenderer "Arm" {pos = {0, 1.2, 0}, mesh = asset "res/prefab/scenedynamic:arm", sharedMaterials = {asset "scenery:plain"}}}
  end
  return Object "Barrier" (list)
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
-- How large it is on the HUD, whose plate for it is 256 wide: the heads of those at its edge lie on the plate, too.
smallMap = 216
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

-- A picture of a course from its road, perhaps in the rain. Places are metres from the start, to the right of the middle, and up;
-- a racer is {number, metres from the start, metres to the right, degrees that it is turned}.
local standing = {}
function CourseMoment(name, eye, to, racers, size, isRaining)
  standing[name] = standing[name] or Object "Course" (courseObjects(name))
  local air, seen = isRaining and rainyAir or courseAir(name), {standing[name]}
  size = size or {1280, 720}
  for i, racer in ipairs(racers) do
    local at = placeOn(name, racer[2], racer[3], 0)
    seen[#seen + 1] = Object("Racer" .. i) {pos = at.pos, rot = {at.rot.x, at.rot.y + (racer[4] or 0), at.rot.z}, OwnKart("Kart", racer[1])}
  end
  local from, aim = placeOn(name, eye[1], eye[2], eye[3]).pos, placeOn(name, to[1], to[2], to[3]).pos
  return {size = size, {photo = seen, eye = {from.x, from.y, from.z}, to = {aim.x, aim.y, aim.z}, view = 46, light = air},
    {group = isRaining and rainBefore(size[1], size[2]) or {}}}
end
