-- A race on each course, as a menu's script asks for it.
local menu = "GameRootView/Main/UIRoot/MainPanel/TitleView"
open("launch")
waitFor(menu, 30)

for name, section in pairs {palm_bay = 0, owl_pass = 2} do
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor("Intro", 30)
  wait(1) picture(name .. "-race-intro")
  waitGone("Intro")
  wait(0.4) picture(name .. "-race-swing")
  wait(2) picture(name .. "-race-grid")
  letComputerDrive()
  for second = 1, 12 do wait(3) picture(("%s-race-%02d"):format(name, second * 3)) end
  LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
  waitFor(menu, 30)
  expect(not SceneObject.Find("TrackRoot/CarCamera"), "nothing of the race is left")
end
expectNoErrors()
