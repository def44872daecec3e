-- The karts as a race shows them: near and far, at rest and at work.
openCourse("palm_bay")
local eye, karts = SceneObject.Find("Eye"), {}
for i, name in ipairs {"pebble", "comet", "acorn", "tugboat", "swallow", "cactus", "pebble2", "comet2"} do karts[name] = SceneObject.Find("Karts/Kart" .. i - 1) end

-- Each kart: its name, metres from the start and to the right, and how it stands there, as put and pose read it.
local function moment(name, view, camera, list)
  for _, kart in pairs(karts) do kart:SetActive(false) end
  for _, it in ipairs(list) do
    local kart, how = karts[it[1]], it[4] or {}
    kart:SetActive(true)
    put(kart, it[2], it[3], how)
    pose(kart, how)
  end
  put(eye, unpack(camera))
  eye:GetComponent("Camera").fieldOfView = view
  wait(1.2)
  picture("karts-" .. name)
end

local row = {{"pebble", 60, -5.2}, {"comet", 60, -3.1}, {"acorn", 60, -1}, {"tugboat", 60, 1}, {"swallow", 60, 3.1}, {"cactus", 60, 5.2}}
moment("line-up", 48, {51.6, 0, {up = 2, pitch = 8}}, row)
moment("at-thirty-metres", 60, {30, 0, {up = 2, pitch = 2}}, row)
moment("from-the-front", 31.5, {73, 4.4, {up = 1.7, pitch = 3.8, yaw = 195}}, {
  {"pebble", 60, -5, {look = -14}}, {"comet", 61, -3, {look = 16}}, {"acorn", 62, -1.1}, {"tugboat", 63, 0.9, {look = 10}},
  {"swallow", 64, 3, {look = 12, lean = 4}}, {"cactus", 65, 5}})
moment("drift", 60, {233, -1.2, {up = 2.15, pitch = 5, yaw = 9}}, {
  {"swallow", 238, -1.2, {yaw = 30, steer = -22, roll = 4, lean = -10, look = 16, "Smoke", "RedSparks"}},
  {"tugboat", 246, 3.2, {yaw = 22, steer = -16, roll = 3, lean = -8, "Smoke", "BlueSparks"}},
  {"comet", 252, -3.6, {yaw = 12, steer = 5}}, {"acorn", 258, 1.2, {yaw = 6, steer = 8}}, {"cactus", 268, -2, {steer = 8}}, {"pebble", 274, 2.6, {"Nitro"}}})
Component.ObjectOf(eye.transform:Find("Wind")):SetActive(true)
moment("nitro", 60, {17, 0, {up = 2.15, pitch = 5}}, {
  {"comet", 22, 0, {lean = 3, tip = -2, "Nitro"}}, {"tugboat", 29, -3.3, {steer = 4}}, {"pebble", 31, 3.6, {look = -30}}, {"swallow", 37, -2.2, {lean = 4}},
  {"cactus", 42, 3.2}, {"acorn", 50, -0.4}, {"pebble2", 59, -4}, {"comet2", 67, 2.6}})
expectNoErrors()
