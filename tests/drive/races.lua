-- A race on each course as a menu's script asks for it: the first one to its end, the other one half way.
local menu = "GameRootView/Main/UIRoot/MainPanel/TitleView"
open("launch")
waitFor(menu, 30)
local race = LuaSystem.LuaTransBase.GetRzData().ingameData

local function drive(name, section, seconds)
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor("Intro", 30)
  wait(1) picture(name .. "-race-intro")
  waitGone("Intro")
  wait(0.4) picture(name .. "-race-swing")
  wait(2) picture(name .. "-race-grid")
  letComputerDrive()
  for second = 3, seconds, 3 do wait(3) picture(("%s-race-%02d"):format(name, second)) end
end
local function isOver()
  waitFor(menu, 60)
  expect(not SceneObject.Find("TrackRoot/CarCamera"), "nothing of the race is left")
end

drive("palm_bay", 0, 36)
waitUntil("the player has finished", function() return race.isMainRoleFinished end, 400)
wait(1.5) picture("palm_bay-race-finish")
waitFor("TrackRoot/InGameUI/ResultView", 60) wait(0.5)
picture("palm_bay-race-result")
tap("TrackRoot/InGameUI/ResultView/Next/Menu")
isOver()

drive("owl_pass", 2, 36)
LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
isOver()
expectNoErrors()
