-- A race on each course as a menu's script asks for it: the first one to its end, the other one half way.
local menu = "GameRootView/Main/UIRoot/MainPanel/TitleView"
open("launch")
waitFor(menu, 30)
local race = LuaSystem.LuaTransBase.GetRzData().ingameData

-- What is worth a picture of the player's kart, and how many seconds later it is at its best.
local function status(mask) return function() return math.floor(kartStatus() / mask) % 2 == 1 end end
local moments = {
  {"drift", function() return kartStatus() % 8 == 1 or kartStatus() % 8 == 2 end, 0.35}, {"blue-sparks", status(0x80), 0.2},
  {"red-sparks", status(0x100), 0.2},
  {"boost", status(0x200), 0.25}, {"nitro", status(0x8), 0.4}, {"jump", status(0x10), 0.25}, {"slowed", status(0x4000), 0.15},
  {"stopped", status(0x8000), 0.15},
}
local function drive(name, section, seconds)
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor("Intro", 30)
  wait(1) picture(name .. "-race-intro")
  waitGone("Intro")
  wait(0.4) picture(name .. "-race-swing")
  hearStory()
  wait(2) picture(name .. "-race-grid")
  letComputerDrive()
  wait(6) picture(name .. "-race-bend")
  local seen = {}
  for _ = 1, seconds * 60 do
    frames(1)
    for _, moment in ipairs(moments) do
      if not seen[moment[1]] and moment[2]() then
        seen[moment[1]] = true
        wait(moment[3]) picture(name .. "-race-" .. moment[1])
      end
    end
  end
end
local function isOver()
  waitFor(menu, 60)
  expect(not SceneObject.Find("TrackRoot/CarCamera"), "nothing of the race is left")
end

drive("palm_bay", 1, 36)
waitUntil("the player has finished", function() return race.isMainRoleFinished end, 400)
wait(1.5) picture("palm_bay-race-finish")
waitFor("TrackRoot/InGameUI/ResultView", 60) wait(0.8)
picture("palm_bay-race-result")
tap("TrackRoot/InGameUI/ResultView/Next/Menu")
isOver()

drive("owl_pass", 2, 36)
LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
isOver()
expectNoErrors()
