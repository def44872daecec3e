-- Karts come in parts, each a template of its own: a suspension that holds four wheels, a body on it, a driver in its seat.
-- The game puts them together (content/bundles/karts/parts.lua has their names); for a scene that only shows a kart, Kart does.

-- What there is. Ids are places in these lists, for tables and templates alike.
kartBodies = {"pebble", "comet", "acorn", "tugboat", "swallow", "cactus", "teapot", "windmill"}
kartDrivers = {"mika", "bram", "suki", "otis", "fern", "rook", "pipa", "gus"}
kartWheels = {{name = "road", radius = 0.28, size = 0}, {name = "slick", radius = 0.27, size = 1},
  {name = "balloon", radius = 0.33, size = 2}, {name = "roller", radius = 0.26, size = 0}}
kartSuspensions = {1, 1.03, 1.08}  -- how wide, by the size of the wheels

-- Gives back a list with an entry for each of these things, in its place or by its name. The packer stops where one is missing.
function complete(things, list)
  for i, thing in ipairs(things) do
    local name = thing.name or thing
    if not (list[i] or list[name]) then error("no entry for " .. name .. ", which content/karts.lua lists", 2) end
  end
  if #list > #things then error("more entries than content/karts.lua lists", 2) end
  return list
end

-- What the wardrobe has, for so many coins. Id 0 is a bare head, no antenna, the plain flames. Short hair is seen below `open` hats,
-- and a driver's name hangs higher above `tall` ones, by so many metres. For its picture a thing is looked at in `photo`: at this
-- height, so many degrees wide, and from behind if that says so.
kartHats = {{name = "Cap", price = 250, photo = {0.88, 25}}, {name = "Crown", price = 500, open = true, tall = 0.12, photo = {1.11, 21}},
  {name = "Phones", price = 750, open = true, photo = {0.87, 27}},
  {name = "Boat", price = 150, open = true, tall = 0.25, photo = {1.17, 34}}, {name = "Propeller", price = 300, photo = {0.94, 27}},
  {name = "Icecream", price = 400, tall = 0.25, photo = {0.99, 31}}, {name = "Owl", price = 500, photo = {0.87, 28, "behind"}},
  {name = "Tophat", price = 600, open = true, tall = 0.15, photo = {1.1, 29}},
  {name = "Wheel", price = 900, tall = 0.46, photo = {1.12, 30}}}
kartAerials = {{name = "Star", price = 200}, {name = "Duck", price = 400, photo = {0.08, 20}},
  {name = "Pencil", price = 150, photo = {0.16, 30}}, {name = "Balloons", price = 250, photo = {0.22, 30}},
  {name = "Kite", price = 350, photo = {0.04, 45}}, {name = "Lantern", price = 500, photo = {0.17, 24}}}
kartFlames = {{name = "Mint", price = 300}, {name = "Bubbles", price = 250}, {name = "Frost", price = 400},
  {name = "Fireworks", price = 600}}
for _, things in ipairs {kartHats, kartAerials, kartFlames} do
  for i, thing in ipairs(things) do
    for _, value in ipairs {"name", "price", things == kartHats and "photo" or nil} do
      if not thing[value] then error((thing.name or "the thing in place " .. i) .. " has no " .. value) end
    end
  end
end
-- how far an engine revs before the start: up to the first nothing, then a small boost, a large one, a stall
revGrades = {30, 62, 84, 100}
-- seconds until "Go": from 3 to 4, because its pictures are hidden after 5
countdownTime = 3.6

-- Skins: every kart and every driver's suit in other colours. Ids count them through from 1, one kart or driver after the other.
kartLooks = {{name = "gold", color = "#ffcf4a", dark = "#d98a1f"}, {name = "candy", color = "#f0428a", dark = "#b52a68"},
  {name = "night", color = "#46508c", dark = "#2b3262"}}
-- Calls call(skin, name of its model, place of its owner, look).
function eachSkin(names, call)
  for place, name in ipairs(names) do
    for i, look in ipairs(kartLooks) do call((place - 1) * #kartLooks + i, name .. "_" .. look.name, place, look) end
  end
end

-- Where the wheels hang, from the middle of the suspension; those at the back are larger. Shapes are drawn from the ground
-- up, for wheels of this radius.
kartAxle = 0.28
wheelPlaces = {{name = "LF", at = {-0.56, 0, 0.68}}, {name = "RF", at = {0.56, 0, 0.68}}, {name = "LB", at = {-0.58, 0.05, -0.66}},
  {name = "RB", at = {0.58, 0.05, -0.66}}}
local seat, steering = {0, 0.44, -0.2}, {0, 0.72, 0.26}
-- Of the driver, from his seat up.
driverPlaces = {head = {0, 0.7, 0.02}, arm = {0.2, 0.33, 0}, reach = {6, 10, 0}, hand = {0, 0.005, 0.42}}
-- Where the antenna stands.
kartAntennas = complete(kartBodies, {
  pebble = {0.36, 0.74, -0.72}, comet = {0.2, 0.58, -0.8}, acorn = {0.42, 0.86, -0.8}, tugboat = {0.4, 0.7, -0.9},
  swallow = {0.2, 0.56, -0.88}, cactus = {0.28, 0.7, -0.98}, teapot = {-0.36, 0.88, -0.72}, windmill = {0.43, 0.64, -0.82}})
-- Exhausts, on the right side.
kartPipes = complete(kartBodies, {
  pebble = {0.2, 0.34, -0.98}, comet = {0.13, 0.5, -0.95}, acorn = {0.42, 0.28, -0.84}, tugboat = {0.3, 0.3, -1.02},
  swallow = {0.1, 0.36, -0.9}, cactus = {0.32, 0.29, -0.84}, teapot = {0.2, 0.32, -0.96}, windmill = {0.36, 0.28, -0.92}})

-- Beyond `close` metres small things end, beyond `far` one simple form stands for each part, but for what somebody has chosen to
-- wear: his friends know him by it. The kart decides for all of them.
local close, far = 14, 22
function kartPaints() return {asset "karts:paint", asset "karts:lamp"} end
-- Parts that are made by Closely(make, ...) are seen from nearby, as menus show them.
local shapes = "karts:"
function Closely(make, ...)
  shapes = "showroom:"
  local part = make(...)
  shapes = "karts:"
  return part
end
local function drawn(name, mesh, o)
  local from = o and o.showFrom and "karts:" or shapes
  return MeshRenderer(name)(with({mesh = asset(from .. mesh), sharedMaterials = kartPaints()}, o))
end
local function fromAxle(at) return {at[1], at[2] - kartAxle, at[3]} end

function WheelPart(wheel, name)
  local mesh, ends = "wheel_" .. wheel.name, far
  local function form(called, model, from, to)
    return drawn(called, model, {showFrom = from, showTo = to, sharedMaterials = {asset "karts:rubber"}})
  end
  local simpler = {}
  if shapes ~= "karts:" then
    ends = 10.5
    simpler = {DetailGroup {}, form("Simple", mesh, ends)}
  end
  -- Modelled for the right side; all wheels are hung as left ones and mirrored.
  return Object(name) {
    Object "Side" {rot = {0, 180, 0}, scale = wheel.radius, form("Near", mesh, nil, ends), simpler,
      shapes == "karts:" and form("Far", "disc", far) or nil},
    Object "width" {pos = {wheel.radius * 0.4, 0, 0}},
  }
end

function SuspensionPart(wide, name)
  local parts = {drawn("Axles", "suspension", {pos = {0, -kartAxle, 0}, scale = {wide, 1, 1}, showTo = close})}
  for _, place in ipairs(wheelPlaces) do
    local at = place.at
    parts[#parts + 1] = Object("Wheel" .. place.name) {pos = {at[1] * wide, at[2], at[3]}}
    -- An arm that keeps pointing at its wheel.
    parts[#parts + 1] = Object("Dir" .. place.name) {pos = {at[1] * 0.4, 0.08, at[3]},
      drawn("Arm", "suspensionarm", {rot = {0, at[1] < 0 and 180 or 0, 0}, scale = {math.abs(at[1]) * (wide - 0.4), 1, 1}, showTo = close})}
  end
  return Object(name)(parts)
end

-- What a wheel becomes on a road of light: a ring that lies flat and shines at the ground. Its names keep it apart from the rest of
-- the kart, which is drawn as one, and say what changes its colour.
function HoverPart(name, isStill)
  local ring, glow = drawn(isStill and "Ring" or "Effect_Ring", "hoverring", {showTo = 60}),
    drawn("Glow", "hoverglow", {sharedMaterials = {asset "karts:hoverblue"}, showTo = 60})
  if isStill then return Object(name) {ring, glow} end
  return Object(name) {Animator {controller = asset "karts:hovering"}, KartAntWheelController {}, Object "Fold" {ring, glow},
    Object "Light" {pos = {0, -0.05, 0}, MeshRenderer "Effect_Light" {scale = 0.52, mesh = asset "scenery:shade",
      sharedMaterials = {asset "karts:glow"}, tint = color "#c8bcff", castShadows = false, showTo = 40}}}
end

-- Karts that race have mounts for wheels that hover.
function BodyPart(body, name, look, hovers)
  local pipe, mesh = kartPipes[body], look or body
  local parts = {
    drawn("Body", "body_" .. mesh, {pos = {0, -kartAxle, 0}, showTo = far}),
    drawn("Far", "farbody_" .. mesh, {pos = {0, -kartAxle, 0}, showFrom = far}),
    Object "RoleMount" {pos = fromAxle(seat)},
    -- The wheel turns about the column that carries it.
    Object "RotSteerRoot" {pos = fromAxle(steering), rot = {38, 0, 0},
      Object "RotSteerWheel" {drawn("Wheel", "steering", {rot = {-90, 0, 0}, showTo = close})}},
    Object "Boost_L" {pos = fromAxle {-pipe[1], pipe[2] + 0.03, pipe[3] - 0.24}},
    Object "Boost_R" {pos = fromAxle {pipe[1], pipe[2] + 0.03, pipe[3] - 0.24}},
    Object "Antenna" {pos = fromAxle(kartAntennas[body]), SpringRod {rodLength = 0.95, maxAngle = 32, spring = 8, damp = 0.07}},
    Object "bodyCol" {pos = fromAxle {0, 0.5, 0}, BoxCollider {size = {1.3, 1, 2}}},
  }
  for _, place in ipairs(hovers and wheelPlaces or {}) do
    parts[#parts + 1] = Object("AntWheel" .. place.name) {pos = {place.at[1], 0, place.at[3]}}
  end
  if body == "windmill" then
    parts[#parts + 1] = Object "Sails" {pos = fromAxle {0, 1, -1.25}, Animator {controller = asset "karts:sails"},
      drawn("Blades", "sails", {showTo = 80})}
  end
  return Object(name)(parts)
end

function HeadPart(driver, at)
  return Object "Neck" {pos = at, drawn("Head", "head_" .. driver, {showTo = far}), drawn("Top_hair", "top_" .. driver, {showTo = far}),
    drawn("Top_short", "short_" .. driver, {showTo = far, active = false}),  -- below hats that leave the hair in sight
    Object "HatMount" {}}
end
-- Who wears hats has his hair apart also far away.
function DriverPart(driver, name, look, wearsHats)
  local at, mesh = driverPlaces, look or driver
  local farther = wearsHats and {drawn("Far", "farbare_" .. mesh, {showFrom = far}),
    drawn("Far_hair", "fartop_" .. driver, {pos = at.head, showFrom = far}),
    drawn("Far_short", "farshort_" .. driver, {pos = at.head, showFrom = far, active = false})}
    or drawn("Far", "fardriver_" .. driver, {showFrom = far})
  local function arm(side, called, more)
    return drawn(called, "arm_" .. mesh,
      {pos = {side * at.arm[1], at.arm[2], at.arm[3]}, rot = {at.reach[1], -side * at.reach[2], 0}, showTo = far, more})
  end
  return Object(name) {
    Animator {controller = asset "karts:driver"}, drawn("Legs", "legs_" .. mesh, {showTo = 0.01}),  -- seen only where he stands
    Object "Spine" {
      drawn("Torso", "torso_" .. mesh, {showTo = far}),
      HeadPart(driver, at.head),
      arm(-1, "ArmLeft", Object "ItemMount" {pos = at.hand, rot = {40, 0, 0}}), arm(1, "ArmRight"), farther,
    },
  }
end

-- A hat stands where its driver has his feet, and lies where his head is. On some of them something turns: so high above his
-- head, so far ahead, and tilted towards whoever follows.
local turning = {Propeller = {0.43, -0.22, -28, "propeller"}, Wheel = {0.64, -0.04, 0, "sails"}}
function HatPart(hat)
  local head, turns, mesh = driverPlaces.head, turning[hat.name], "hat_" .. hat.name:lower()
  return Object "Hat" {drawn("Hat", mesh, {pos = head}), hat.tall and Object "Tall" {pos = {0, hat.tall, 0}} or {},
    turns and Object "Axle" {pos = {head[1], head[2] + turns[1], head[3] + turns[2]}, rot = {turns[3], 0, 0},
      Object "Turning" {Animator {controller = asset("karts:" .. turns[4])}, drawn("Blades", mesh .. "_turning")}}}
end
function AerialPart(kind) return Object "Aerial" {drawn("Shape", kind)} end

-- ---- a whole kart, for scenes ----

local function below(node, name)
  if node.name == name then return node end
  for _, child in ipairs(node.children) do
    local found = below(child, name)
    if found then return found end
  end
end

-- The light before a kart at night. It rises a little, so that no slope cuts it.
function HeadlightBeam(o)
  return MeshRenderer "Headlight" (with({rot = {-1.2, 0, 0}, mesh = asset "karts:headlight",
    sharedMaterials = {asset "karts:headlight"}, castShadows = false}, o))
end

-- Ids from 0, as in the tables: Kart("Kart0", {body = 0, driver = 0, wheels = 0}, what else belongs to it). `look` is the name
-- of one, for the body.
function Kart(name, ids, more)
  local wheel = kartWheels[ids.wheels + 1]
  local suspension = SuspensionPart(kartSuspensions[wheel.size + 1], "Suspension")
  local kind = kartBodies[ids.body + 1]
  local body = BodyPart(kind, "Body", ids.look and kind .. "_" .. ids.look)
  for _, place in ipairs(wheelPlaces) do
    local larger = (wheel.radius + place.at[2]) / wheel.radius
    table.insert(below(suspension, "Wheel" .. place.name).children,
      Object "WheelRotRoot" {scale = {place.at[1] < 0 and larger or -larger, larger, larger}, WheelPart(wheel, "Wheel")})
  end
  table.insert(below(body, "RoleMount").children, DriverPart(kartDrivers[ids.driver % #kartDrivers + 1], "Driver"))
  table.insert(suspension.children, body)
  return Object(name) {
    DetailGroup {}, MeshRenderer "Shade" {pos = {0, 0.04, 0}, scale = {1.3, 1, 1.75}, mesh = asset "scenery:shade",
      sharedMaterials = {asset "scenery:shade"}},
    Object "Chassis" {pos = {0, wheel.radius, 0}, suspension}, more,
  }
end
-- Every driver in the kart that is his.
function OwnKart(name, driver, more) return Kart(name, {body = driver, driver = driver, wheels = driver % #kartWheels}, more) end

-- ---- what flies behind it ----

-- What flies behind a kart. It lies in the kart and sleeps until a race wakes it.
local function effect(name, look, emitters)
  local list = {active = false}
  for _, side in ipairs {-1, 1} do
    for _, emitter in ipairs(emitters) do
      list[#list + 1] = ParticleSystem(look)(with(emitter, {pos = {side * emitter.pos[1], emitter.pos[2], emitter.pos[3]}}))
    end
  end
  return Object(name)(list)
end
local function flames(pipe)
  local from, back = {pipe[1], pipe[2] + 0.04, pipe[3] - 0.26}, {-4, 180, 0}
  return effect("Nitro", "Fire", {
    {pos = from, rot = back, worldSpace = false, sharedMaterials = {asset "karts:puff"}, rate = 260,
      lifetime = {0.16, 0.24}, speed = {4.6, 6},
      size = {0.3, 0.36}, endSize = 0.2, spread = 4, startColor = color "#ff8a1f", endColor = color("#ff3f2a", 0.9), largest = 80},
    {pos = from, rot = back, worldSpace = false, sharedMaterials = {asset "karts:fire"}, rate = 260,
      lifetime = {0.1, 0.17}, speed = {4.4, 5.6},
      size = {0.19, 0.24}, endSize = 0.15, spread = 2, startColor = color "#fffbe0", endColor = color "#ffc93c", largest = 60},
    {pos = from, rot = back, worldSpace = false, sharedMaterials = {asset "karts:glow"}, rate = 14, lifetime = {0.1, 0.16},
      speed = {2, 3}, size = {0.8, 1.1}, startColor = color("#ff8a2a", 0.25), endColor = color("#ff5a1a", 0)},
  })
end
local function smoke()
  return effect("Smoke", "Puffs", {
    -- It stays where it was made: the trail follows the way that the kart goes, wherever it points.
    {pos = {0.6, 0.2, -0.75}, rot = {-90, 0, 0}, sharedMaterials = {asset "karts:puff"}, rate = 60,
      lifetime = {0.25, 0.5}, speed = {0.4, 1.4},
      size = {0.24, 0.42}, endSize = 2.2, startColor = paint("white", 0.85), endColor = color("#dfe8f4", 0), spread = 40, radius = 0.1,
      gravity = {0, 1.6, 0}},
  })
end
local function sparks(name, bright, deep)
  return effect(name, "Sparks", {
    {pos = {0.62, 0.08, -0.8}, rot = {-34, 180, 0}, sharedMaterials = {asset "karts:glint"}, rate = 75,
      lifetime = {0.16, 0.4}, speed = {3.5, 7},
      size = {0.12, 0.26}, endSize = 0.3, startColor = color(bright), endColor = color(deep), gravity = {0, -9, 0}, spread = 36},
    {pos = {0.62, 0.32, -0.95}, worldSpace = false, sharedMaterials = {asset "karts:glow"}, rate = 20,
      lifetime = {0.1, 0.14}, speed = {0, 0.5}, size = {0.5, 0.66}, startColor = color(deep), endColor = color(deep)},
  })
end
function KartEffects(body)
  return {flames(kartPipes[body]), smoke(), sparks("BlueSparks", "#8fe0ff", "#2f7dff"), sparks("RedSparks", "#ffd04a", "#ff4a2a")}
end

-- ---- shapes ----

-- The same shapes with fewer steps and rings, and without those that are `small`; `far` is for shapes that need more.
function Simple(shapes)
  local usual, list = {ball = 3, lathe = 5, loft = 6, tube = 3}, {}
  for _, shape in ipairs(shapes) do
    if not shape.small then
      local copy = with(shape)
      for kind, steps in pairs(usual) do if shape[kind] then copy.steps = shape.far or math.min(steps, shape.steps or steps) end end
      if shape.loft and #shape.loft > 16 then
        copy.loft = {}
        local rings = #shape.loft / 4
        for ring = 1, rings do
          if ring == 1 or ring == rings or ring % 2 == 0 then
            for k = ring * 4 - 3, ring * 4 do copy.loft[#copy.loft + 1] = shape.loft[k] end
          end
        end
      end
      copy.round = nil
      if shape.group then copy.group = Simple(shape.group) end
      list[#list + 1] = copy
    end
  end
  return list
end

-- A curve through points of so many numbers each. It bends where they do, and keeps its edges: turns whose cosine is below
-- `edge`. `radial` are the numbers that are 0 where the shape is closed; there it goes on at the other side.
local function curve(numbers, count, radial, edge)
  local function each(call) local made = {} for k = 1, count do made[k] = call(k) end return made end
  local function dot(a, b) local sum = 0 for k = 1, count do sum = sum + a[k] * b[k] end return sum end
  local function unit(a) local long = math.sqrt(dot(a, a)) return long > 0 and each(function(k) return a[k] / long end) or a end
  local points, ways = {}, {}
  for i = 1, #numbers, count do points[#points + 1] = each(function(k) return numbers[i + k - 1] end) end
  for i = 1, #points - 1 do ways[i] = unit(each(function(k) return points[i + 1][k] - points[i][k] end)) end
  local function beyond(point, way)
    for k in pairs(radial) do if point[k] ~= 0 then return way end end
    return next(radial) and each(function(k) return radial[k] and way[k] or -way[k] end) or way
  end
  ways[0], ways[#points] = beyond(points[1], ways[1]), beyond(points[#points], ways[#points - 1])
  local list = {}
  for i = 1, #points - 1 do
    local a, b, way = points[i], points[i + 1], ways[i]
    local function towards(other) return dot(way, other) > edge and unit(each(function(k) return way[k] + other[k] end)) or way end
    local from, to = towards(ways[i - 1]), towards(ways[i + 1])
    local gap = each(function(k) return b[k] - a[k] end)
    local long, parts = math.sqrt(dot(gap, gap)), math.min(dot(from, way), dot(to, way)) > 0.999 and 1 or 3
    for part = 0, parts - 1 do
      local t = part / parts
      for k = 1, count do
        local at = a[k] + gap[k] * t * t * (3 - 2 * t) + long * t * (1 - t) * (from[k] * (1 - t) - to[k] * t)
        list[#list + 1] = radial[k] and math.max(at, 0) or at
      end
    end
  end
  for k = 1, count do list[#list + 1] = points[#points][k] end
  return list
end
-- The same shapes without corners.
local function Smooth(shapes)
  local list = {}
  for i, shape in ipairs(shapes) do
    local copy, steps = with(shape), shape.steps or 12
    if shape.group then copy.group = Smooth(shape.group) end
    if shape.ball then copy.steps = steps * 2 + 2 end
    if shape.lathe then copy.lathe, copy.steps = curve(shape.lathe, 2, {true}, 0.45), steps * 2 + 4 end
    if shape.loft then copy.loft, copy.steps = curve(shape.loft, 4, {nil, true, true}, 0.2), steps * 2 + 6 end
    if shape.tube then
      copy.tube, copy.steps = curve({unpack(shape.tube, 2)}, 3, {}, 0.2), steps * 2 + 4
      table.insert(copy.tube, 1, shape.tube[1])
    end
    list[i] = copy
  end
  return list
end
-- A part of a kart or a driver, for races. The bundle "showroom" has it without corners.
kartShapes = {}
function KartModel(name)
  return function(shapes)
    Model(name)(shapes)
    kartShapes[name] = Smooth(shapes)
  end
end
