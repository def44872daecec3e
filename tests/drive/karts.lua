-- The karts as a race shows them: near and far, at rest and at work.
openCourse("palm_bay")
local eye, karts = SceneObject.Find("Eye"), {}
for i, name in ipairs {"pebble", "comet", "acorn", "tugboat", "swallow", "cactus", "teapot", "windmill"} do
  karts[name] = SceneObject.Find("Karts/Kart" .. i - 1)
end

-- Each kart: its name, metres from the start and to the right, and how it stands there, as put and pose read it. They
-- drive there at `speed` metres a second, and the camera with them.
local function moment(name, view, camera, list, speed, seconds)
  for _, kart in pairs(karts) do kart:SetActive(false) end
  eye:GetComponent("Camera").fieldOfView = view
  local count = math.floor((seconds or 1.2) * 60)
  for frame = count, 0, -1 do
    local back = frame / 60 * (speed or 0)
    for _, it in ipairs(list) do
      put(karts[it[1]], it[2] - back, it[3], it[4])
      if frame == count then karts[it[1]]:SetActive(true) pose(karts[it[1]], it[4] or {}) end
    end
    put(eye, camera[1] - back, camera[2], camera[3])
    frames(1)
  end
  picture("karts-" .. name)
end

local row = {}
for i, name in ipairs {"pebble", "comet", "acorn", "tugboat", "swallow", "cactus", "teapot", "windmill"} do
  row[i] = {name, 60, i * 1.95 - 8.8}
end
moment("line-up", 58, {51.2, 0, {up = 2, pitch = 8}}, row)
moment("at-thirty-metres", 60, {30, 0, {up = 2, pitch = 2}}, row)
moment("from-the-front", 36, {74, 4.6, {up = 1.7, pitch = 3.8, yaw = 197}}, {
  {"pebble", 60, -6.4}, {"comet", 61, -4.6}, {"acorn", 62, -2.8}, {"tugboat", 63, -0.9},
  {"swallow", 64, 1.2}, {"cactus", 65, 3.2}, {"teapot", 66, 5}, {"windmill", 67.4, 6.6}})
moment("drift", 60, {233, -1.2, {up = 2.15, pitch = 5, yaw = 9}}, {
  {"swallow", 238, -1.2, {yaw = 30, steer = -22, roll = 4, "Smoke", "RedSparks"}},
  {"tugboat", 246, 3.2, {yaw = 22, steer = -16, roll = 3, "Smoke", "BlueSparks"}},
  {"comet", 252, -3.6, {yaw = 12, steer = 5}}, {"acorn", 258, 1.2, {yaw = 6, steer = 8}}, {"cactus", 268, -2, {steer = 8}},
  {"pebble", 274, 2.6, {"Nitro"}}}, 24)
Component.ObjectOf(eye.transform:Find("Wind")):SetActive(true)
moment("nitro", 60, {17, 0, {up = 2.15, pitch = 5}}, {
  {"comet", 22, 0, {tip = -2, "Nitro"}}, {"tugboat", 29, -3.3, {steer = 4}}, {"pebble", 31, 3.6}, {"swallow", 37, -2.2},
  {"cactus", 42, 3.2}, {"acorn", 50, -0.4}, {"teapot", 59, -4}, {"windmill", 67, 2.6}}, 36)
Component.ObjectOf(eye.transform:Find("Wind")):SetActive(false)
-- What drivers do besides steering.
local states = {"HoldItem", "ThrowItem", "ThrowItemBack", "Hitted", "Jiasu", "Celebrate", "Win", "Lose"}
local show = {}
for i, name in ipairs {"pebble", "comet", "acorn", "tugboat", "swallow", "cactus", "teapot", "windmill"} do
  show[i] = {name, 60, 8.8 - i * 1.95, {play = states[i]}}
end
moment("moves", 50, {69.5, 0, {up = 1.9, pitch = 6, yaw = 180}}, show, 0, 0.25)

-- The parts as the game finds them by name: drivers without karts, some with hats from the shop.
local function part(folder, name)
  local template
  LuaSystem.ResourceManager.LoadPrefab("res/prefab/autoprefab_" .. folder .. ".ab", name, function(made) template = made end)
  return SceneObject.Instantiate(waitUntil(name .. " is loaded", function() return template end), nil)
end
for _, kart in pairs(karts) do kart:SetActive(false) end
for id = 0, 7 do
  local driver, hat = part("roledisplay", "Role_" .. id .. "_0"), id % 4 - 1
  if hat > 0 then
    part("hatdisplay", "Hat_" .. hat).transform:SetParent(driver.transform:Find("Spine/Neck/HatMount"), true)
    -- As the game does: a hat takes the place of the driver's own, and hair is seen below the open ones.
    Component.ObjectOf(driver.transform:Find("Spine/Neck/Top_hair")):SetActive(false)
    Component.ObjectOf(driver.transform:Find("Spine/Neck/Top_short")):SetActive(hat >= 2)
  end
  put(driver, 20, id * 1.1 - 3.9, {yaw = 180})
  driver:GetComponent("Animator"):Play("Blend Tree")
  expect(part("kartingame", "Kart_" .. id .. "_0").transform:Find("RoleMount"), "a seat in kart " .. id)
end
put(eye, 12.6, 0, {up = 1.3, pitch = 5})
wait(0.5)
picture "karts-drivers"
expectNoErrors()
