-- Slips of scripts that once hung the game or started it inside itself.
open("launch")
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
waitGone("GameRootView/Main/LoadingRoot")
local panel = SceneObject.Find("GameRootView/Main/UIRoot/TopPanel").transform
local button = SceneObject.Find("GameRootView/Main/UIRoot/MainPanel/TitleView/Buttons/Race")
local function add(component, fields)
  step("a slip with " .. component)
  local object = SceneObject.Instantiate(button, panel)
  local made = object:AddComponent(component)
  for name, value in pairs(fields or {}) do made[name] = value end
  wait(1)
  expect(SceneObject.Find("GameRootView") and not SceneObject.Find("Launch"), "the game goes on")
  SceneObject.Destroy(object)
end
add("Main") add("Launch") add("LaunchView")
add("TyreTrail", {TrailTime = 2e9})
add("ParticleSystem", {rate = 2e9, burst = 2e9, largest = 2e9, lifetime = Vector2(9, 9)})
add("FramePlayer", {PlaySpeedScale = 2e9, XNum = 2, YNum = 2, LoopPlay = true})
