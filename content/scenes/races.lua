-- A race on each course, to look at: tests/drive puts its karts and its camera where a picture wants them.

-- Air that rushes by when the nitro burns: lines from the middle of the picture to its edges.
local lines = {active = false}
for i = 1, 20 do
  local angle, far = (i + 0.5) / 20 * 6.283, 3 + i * 7 % 5 * 0.35
  lines[i] = MeshRenderer("Line" .. i) {pos = {math.cos(angle) * far * 1.5, math.sin(angle) * far, 5 + i * 5 % 7},
    rot = {0, 0, math.deg(angle) + 90}, mesh = asset "karts:streak", sharedMaterials = {asset "karts:wind"}}
end

-- `weather` is what content/rain.lua has for a course, where it does not look as on other days.
local function race(scene, name, weather)
  local look, karts, items, way = lookOf(name), {}, {}, {}
  for i = 1, 8 do  -- as many as race, whatever the garage has
    local more = KartEffects(kartBodies[i])
    if look.lamps then more[#more + 1] = HeadlightBeam() end
    if weather then more[#more + 1] = WheelSpray() end
    karts[i] = OwnKart("Kart" .. i - 1, i - 1, more)
  end
  local function item(kind, pos, yaw, looks)
    items[#items + 1] = MeshRenderer(kind .. #items) {pos = pos, rot = {0, yaw, 0}, mesh = asset("scenery:" .. kind),
      sharedMaterials = looks, showTo = 130}
  end
  local slots = itemsOf(name)
  for i, pos in ipairs(slots.boxes) do item("parcel", pos, i * 31, {asset "karts:paint", asset "scenery:bubble"}) end
  for i, pos in ipairs(slots.coins) do item("coin", pos, i * 23, {asset "karts:paint"}) end
  -- The lap and its short cuts as points, four metres apart, each looking ahead.
  for road = 0, 9 do
    local line, points = mapOf(name, road), {}
    if not line then break end
    for i = 0, math.floor((#line - 1) / 2) do
      local at = placeOn(name, i * 4, 0, 0, road)
      points[i + 1] = Object("At" .. i * 4) {pos = at.pos, rot = at.rot}
    end
    way[road + 1] = Object("Road" .. road) (points)
  end

  local x, z, reach = courseFrame(name)
  -- Its root with the course's name tells the drive scripts that the scene is there.
  Scene(scene) {
    weather and weather.light or courseLight(name),
    Camera "Eye" {tag = "MainCamera", fieldOfView = 58, farPlane = 1500, Object "Wind" (lines)},
    Object "TrackRoot" {
      -- Sees the same part of the course as its map; only asked where things are.
      Object "MiniMapCamera" {pos = {x, 300, z}, rot = {90, 0, 0}, Camera {enabled = false, orthographic = true, orthographicSize = reach}},
    },
    Object(scene)(weather and weather.objects or courseObjects(name)), Object "Items" (items), Object "Way" (way), Object "Karts" (karts),
    weather and weather.rain or {},
  }
end
for _, name in ipairs(courses) do race(name, name) end
race("palm_bay_rain", "palm_bay", rainOn "palm_bay")
