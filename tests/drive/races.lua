-- A race on each course, from a script's request to the result.
open("launch")
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
local race = LuaSystem.LuaTransBase.GetRzData().ingameData

for _, course in ipairs {{"palm_bay", 0}, {"owl_pass", 2}} do
  local name, section = unpack(course)
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor("TrackRoot", 30) waitFor("Intro", 30)
  wait(1) picture(name .. "-race-intro")
  waitFor("TrackRoot/CarCamera/Roll/Pivot/Eye", 30)
  wait(0.4) picture(name .. "-race-swing")
  wait(2) picture(name .. "-race-grid")
  letComputerDrive()
  wait(6) picture(name .. "-race-bend")
  LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
  waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
end
expectNoErrors()
