-- Players of one machine race together, twice in a row in the same room, over lines that are late and lossy. In a third
-- race one goes while he loads, one in the middle of it, and at last the host's program is killed, when another player has
-- arrived. Each player is a program of his own that runs this same script.
dofile(debug.getinfo(1, "S").source:match "^@(.*)/" .. "/parts/company.lua")
local names = {"Ada", "Holly", "Ben", "Cleo"}
local isFirst, isHost, goesEarly, comesLate = me == 1, me == 2, me == 3, me == 4
local page = menu .. "TogetherView/"

arrive(names[me], "Together")
local room = LuaSystem.LuaTransBase.GetLuaUpdControl()
local race = LuaSystem.LuaTransBase.GetRzData().ingameData
if isFirst then
  -- Between the host and his guests stands the bad line.
  local port = freePort()
  io.popen(("'%s/relay' %d %d %s >&2 &"):format(programs, port + 2, room.client_port, os.getenv "BAD_LINE" or "30 20 3")):close()
  call(2, "RONDEL_LAN_PORT=" .. port) call(3)
end
if isHost then
  click(page .. "Room/Open")
  click(page .. "Plan/Choices/Laps/Chips/1")
else
  await("there is a room", function() return seats "Together" == 1 end)
  click(page .. "Room/Seats/Cells/TogetherCell")
end

local function begin(players)
  await("everybody is in the room", function() return seats "Together" == players end)
  if isHost then rest(1) click(page .. "Plan/Choices/Start") end
end
for round = 1, comesLate and 0 or 2 do
  begin(3)
  await("the race begins", isRunning)
  if isFirst and round == 2 then call(4) end
  rest(5)
  picture("together-" .. round .. "-" .. me)
  driveUntil("palm_bay", isDecided)
  local result = "race " .. round .. "\n" .. ranking()
  note(result)
  if isFirst then
    await("everybody has the same result", function() return noted(result) == 3 end)
    expect(result:find "8%. %d %d+\n", "eight ranks in\n" .. result)
  end
  rest(3)
  picture("together-podium-" .. round .. "-" .. me)
  expectEqual(SceneObject.Find "ResultInGameUI/PodiumView/Menu/Text":GetComponent("Text").text, "Room", "where they go from here")
  LuaSystem.LuaTransBase.GetSystemUIManager():FinishInGameToMenu()
  await("the menu is back", shows(menu .. "TogetherView"))
  note("back " .. round .. "\n")
  await("all are back", function() return noted("back " .. round) == 3 end)
end

local function readThatTheyRace()
  await("he reads that they race",
    function() return SceneObject.Find(page .. "Room/Info"):GetComponent("Text").text:find("in a race", 1, true) end)
end
if comesLate then readThatTheyRace() end
begin(4)
if comesLate then
  await("the race is loaded", function() return race.lanGameData.allPlayers and #race.lanGameData.allPlayers == 8 end)
  return
end
await("the race begins without who has gone", isRunning)
if goesEarly then
  rest(6)
  click(hud .. "NomalPanel/RightTopPanel/pauseButton")
  click(hud .. "settingPanelCtrl/Card/Quit")
  await("the menu is back", shows(menu .. "TogetherView"))
  readThatTheyRace()
  expectNoErrors()
  return note "Ben is out\n"
end
if isHost then
  await("Ada has arrived", function() return noted "Ada is home" == 1 end)
  os.execute "kill -9 $PPID"
end
local function bestTime() return amongScripts "return Records.Best 'time_0_1'" end
amongScripts "Records.Note('time_0_1')"
driveUntil("palm_bay", function() return race.isMainRoleFinished end)
note "Ada is home\n"
await("he hears that the host has gone", shows(hud .. "disconnectPannel"))
picture "together-host-gone"
expect(not bestTime(), "nothing is kept yet")
click(hud .. "disconnectPannel/Card/Quit")
await("the menu is back", shows(menu .. "TogetherView"))
rest(1)
expect(bestTime(), "he keeps his time")
expect(not SceneObject.Find "GameRootView/Main/UIRoot/TopPanel/NoticeView", "he has read it already")
burnNotes()
expectNoErrors()
