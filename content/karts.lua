-- Karts as races show them: in parts that can move.

-- Where the parts belong: those of the driver from his seat on, all others from the ground under the kart.
kartPlaces = {
  driver = Vector3(0, 0.44, -0.2), head = Vector3(0, 0.7, 0.02), steering = Vector3(0, 0.72, 0.26),
  armLeft = Vector3(-0.2, 0.33, 0), armRight = Vector3(0.2, 0.33, 0), reachLeft = {6, 10, 0}, reachRight = {6, -10, 0},
  wheels = {{name = "FrontLeft", pos = Vector3(-0.56, 0.27, 0.68), size = 0.27}, {name = "FrontRight", pos = Vector3(0.56, 0.27, 0.68), size = 0.27},
    {name = "BackLeft", pos = Vector3(-0.58, 0.33, -0.66), size = 0.33}, {name = "BackRight", pos = Vector3(0.58, 0.33, -0.66), size = 0.33}},
  pipes = {pebble = {0.2, 0.34, -0.98}, comet = {0.13, 0.5, -0.95}, acorn = {0.46, 0.26, -0.86}, tugboat = {0.3, 0.3, -1.02},
    swallow = {0.16, 0.34, -0.98}, cactus = {0.42, 0.28, -1}},
}

function kartPaints() return {asset "karts:paint", asset "karts:rubber", asset "karts:lamp"} end

-- What flies behind a kart. It lies in the kart and sleeps until a race wakes it.
local function effect(name, look, emitters)
  local list = {active = false}
  for _, side in ipairs {-1, 1} do
    for _, emitter in ipairs(emitters) do
      local body = {}
      for key, value in pairs(emitter) do body[key] = value end
      body.pos = {side * emitter.pos[1], emitter.pos[2], emitter.pos[3]}
      list[#list + 1] = ParticleSystem(look) (body)
    end
  end
  return Object(name)(list)
end
local function flames(pipe)
  local from, back = {pipe[1], pipe[2] + 0.04, pipe[3] - 0.26}, {-4, 180, 0}
  return effect("Nitro", "Fire", {
    {pos = from, rot = back, worldSpace = false, sharedMaterials = {asset "karts:puff"}, rate = 260, lifetime = {0.16, 0.24}, speed = {4.6, 6},
      size = {0.3, 0.36}, endSize = 0.2, spread = 4, startColor = color "#ff8a1f", endColor = color("#ff3f2a", 0.9), largest = 80},
    {pos = from, rot = back, worldSpace = false, sharedMaterials = {asset "karts:fire"}, rate = 260, lifetime = {0.1, 0.17}, speed = {4.4, 5.6},
      size = {0.19, 0.24}, endSize = 0.15, spread = 2, startColor = color "#fffbe0", endColor = color "#ffc93c", largest = 60},
    {pos = from, rot = back, worldSpace = false, sharedMaterials = {asset "karts:glow"}, rate = 14, lifetime = {0.1, 0.16}, speed = {2, 3}, size = {0.8, 1.1},
      startColor = color("#ff8a2a", 0.25), endColor = color("#ff5a1a", 0)},
  })
end
local function smoke()
  return effect("Smoke", "Puffs", {
    {pos = {0.6, 0.2, -0.95}, rot = {-10, 180, 0}, sharedMaterials = {asset "karts:puff"}, rate = 46, lifetime = {0.3, 0.62}, speed = {2, 5.5},
      size = {0.22, 0.42}, endSize = 2, startColor = paint("white", 0.85), endColor = color("#dfe8f4", 0), spread = 15, radius = 0.1, gravity = {0, 1.6, 0}},
  })
end
local function sparks(name, bright, deep)
  return effect(name, "Sparks", {
    {pos = {0.62, 0.08, -0.8}, rot = {-34, 180, 0}, sharedMaterials = {asset "karts:glint"}, rate = 75, lifetime = {0.16, 0.4}, speed = {3.5, 7},
      size = {0.12, 0.26}, endSize = 0.3, startColor = color(bright), endColor = color(deep), gravity = {0, -9, 0}, spread = 36},
    {pos = {0.62, 0.32, -0.95}, worldSpace = false, sharedMaterials = {asset "karts:glow"}, rate = 20, lifetime = {0.1, 0.14}, speed = {0, 0.5},
      size = {0.5, 0.66}, startColor = color(deep), endColor = color(deep)},
  })
end

-- Beyond `close` metres small parts end and wheels are plainer; beyond `reach` one simple form stands for all parts.
local close, reach = 14, 24
function Kart(name, model, more)
  local at, paints = kartPlaces, kartPaints()
  local function part(called, mesh, o)
    local body = {mesh = asset("karts:" .. mesh), sharedMaterials = paints, showTo = reach + 1.5}  -- each is measured by its own place
    for key, value in pairs(o or {}) do body[key] = value end
    return MeshRenderer(called)(body)
  end
  local wheels = {}
  for i, wheel in ipairs(at.wheels) do
    wheels[i] = Object(wheel.name) {pos = wheel.pos, scale = wheel.size,
      Object "Side" {rot = {0, wheel.pos.x < 0 and 180 or 0, 0},
        part("Round", "round_" .. model, {showTo = close}), part("Plain", "wheel_" .. model, {showFrom = close})}}
  end
  return Object(name) {
    MeshRenderer "Shade" {pos = {0, 0.04, 0}, scale = {1.3, 1, 1.75}, mesh = asset "scenery:shade", sharedMaterials = {asset "scenery:shade"}},
    part("Suspension", "suspension", {showTo = close}), wheels,
    Object "Chassis" {
      part("Body", "body_" .. model), part("Steering", "steering", {pos = at.steering, rot = {-52, 0, 0}, showTo = close}),
      Object "Driver" {
        pos = at.driver, part("Torso", "torso_" .. model), part("Head", "head_" .. model, {pos = at.head}),
        part("ArmLeft", "arm_" .. model, {pos = at.armLeft, rot = at.reachLeft}), part("ArmRight", "arm_" .. model, {pos = at.armRight, rot = at.reachRight}),
      },
    },
    MeshRenderer "Far" {mesh = asset("karts:far_" .. model), sharedMaterials = paints, showFrom = reach},
    flames(at.pipes[model]), smoke(), sparks("BlueSparks", "#8fe0ff", "#2f7dff"), sparks("RedSparks", "#ffd04a", "#ff4a2a"), more,
  }
end
