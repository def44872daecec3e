-- A race of eight whose karts are one mesh each: it looks like any other, and takes one call for each kart.
local main = "GameRootView/Main/UIRoot/MainPanel/"
open("launch")
waitFor(main .. "TitleView", 30)
local calls = {}
for _, joins in ipairs {false, true} do
  local name = joins and "joined" or "parts"
  amongScripts("RzLuaData.isOpenBatch = " .. tostring(joins))
  LuaSystem.GhostBattle.StartInstanceGame(1)
  waitFor("Intro", 30) wait(3.3)
  picture("joined-grid-" .. name)
  local players, before = SceneObject.Find("TrackRoot/RealPlayer/Players").transform, costOfPicture().calls
  local function show(on)
    for i = 0, players.childCount - 1 do
      Component.ObjectOf(players:Child(i):Find("kart_InGame/" .. (joins and "CombinedMesh" or "body/kartInGame"))):SetActive(on)
    end
  end
  show(false)
  calls[name] = before - costOfPicture().calls
  show(true)
  waitGone "Intro"
  wait(1)
  letComputerDrive()
  wait(7)
  picture("joined-race-" .. name)
  LuaSystem.LuaTransBase.GetSystemUIManager():FinishInGameToMenu()
  waitFor(main .. "TitleView", 30) wait(0.5)
end
expectEqual(calls.joined, 8, "calls for the karts")
expect(calls.parts > 20, "karts of many parts take more: " .. calls.parts)
expectNoErrors()
