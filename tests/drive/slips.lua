-- Slips of players and scripts that once kept the game from starting, hung it or started it inside itself.
local function startsWith(choices, start)
  step("a player's file of " .. choices)
  local folder = persistentFolder() .. "/player_data_cache/1"
  os.execute("mkdir -p '" .. folder .. "'")
  local file = io.open(folder .. "/choices.txt", "w")
  file:write(choices) file:close()
  start() frames(5)
  waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
  waitGone("GameRootView/Main/LoadingRoot")
end
startsWith('{"worn": 5}', function() open("launch") end)
startsWith('{"worn": {"1": 1e300, "2": 99999, "3": "x"}}', function() LuaSystem.LuaTransBase.Destory() end)
tap "GameRootView/Main/UIRoot/MainPanel/TitleView/Buttons/Garage"
wait(1)
press "escape" wait(1)
expectNoErrors()

step "scripts that fail when they hear of a race"
amongScripts [[for _, name in ipairs {'OnShowLoading', 'OnEnterInGameScene', 'OnHideLoading', 'OnShowResultScene', 'OnFinishShowResultScene'} do
  Game[name] = function() error 'a slip' end
end]]
LuaSystem.GhostBattle.StartInstanceGame(1)
waitFor("TrackRoot/InGameUI/HUD", 30)
LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
waitGone("GameRootView/Main/LoadingRoot")
LuaSystem.GhostBattle.StartInstanceGame(1)
waitFor("TrackRoot/InGameUI/HUD/NomalPanel", 30)
amongScripts "Podium.Celebrate 'A cup'"
waitFor("ResultInGameUI/PodiumView/GoOn", 30) wait(1)
tap "ResultInGameUI/PodiumView/GoOn"
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
waitGone("GameRootView/Main/LoadingRoot")

local panel = SceneObject.Find("GameRootView/Main/UIRoot/TopPanel").transform
local button = SceneObject.Find("GameRootView/Main/UIRoot/MainPanel/TitleView/Buttons/Race")
local function add(component, fields, on)
  step("a slip with " .. component)
  local object = SceneObject.Instantiate(on or button, panel)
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
-- Both belong on a canvas, and this object is on none.
local ears = SceneObject.Find "GameRootView/Ears"
add("BrixTouchJoystick", {}, ears) add("ImviewInlineText", {}, ears)
