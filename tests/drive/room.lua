-- Two players of one machine meet in a room, choose and begin a race. The second one is another program that runs this same
-- script.
local isGuest = os.getenv "RONDEL_LAN" == "127.0.0.2"
-- drive SCRIPT --pictures DIR
local drive, command = io.popen("readlink /proc/$PPID/exe"):read(), io.popen "tr '\\0' '\\n' < /proc/$PPID/cmdline"
local _, script, _, pictures = command:read(), command:read(), command:read(), command:read() or ""
local nap = require("socket.core").sleep
local function waitForOther(what, condition) return waitUntil(what, function() nap(0.01) return condition() end, 200) end

local page = "GameRootView/Main/UIRoot/MainPanel/TogetherView/"
local function read(path) local found = SceneObject.Find(page .. path) return found and found:GetComponent("Text").text or "" end
local function seats()
  local count, cells = 0, SceneObject.Find(page .. "Room/Seats/Cells").transform
  for i = 0, cells.childCount - 1 do if Component.ObjectOf(cells:Child(i)).activeSelf then count = count + 1 end end
  return count
end
local function race() return LuaSystem.LuaTransBase.GetRzData().ingameData end

open("launch")
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30) wait(1)
local room = LuaSystem.LuaTransBase.GetLuaUpdControl()
tap "GameRootView/Main/UIRoot/MainPanel/TitleView/Buttons/Together"
waitFor "GameRootView/Main/UIRoot/MainPanel/TogetherView" wait(0.5)

if isGuest then
  waitForOther("the room is found", function() return seats() == 1 end)
  picture "room-found"
  tap(page .. "Room/Seats/Cells/TogetherCell")
  waitForOther("he is in", function() return seats() == 2 end)
  waitForOther("the next race is told", function() return read "Next/Text" == "Next race: Owl Pass\nSpeed · 1 lap" end)
  expect(read "Room/State":find("Rookie's room", 1, true), "whose room it is")
  amongScripts "Wear(Gear.hat, 2)"  -- as the wardrobe does
  picture "room-guest"
else
  picture "room-none"
  tap(page .. "Room/Open") frames(5)
  expectEqual(seats(), 1, "players in a new room")
  io.popen(("RONDEL_LAN=127.0.0.2 timeout 200 '%s' '%s' --pictures '%s' >&2 &"):format(drive, script, pictures)):close()
  waitForOther("the other comes", function() return seats() == 2 end)
  -- as the host is called, too
  waitForOther("he tells his name", function() return #room.all_players == 2 and room.all_players[1].playerName == "Rookie 2" end)
  tap(page .. "Plan/Choices/Course/Chips/2") tap(page .. "Plan/Choices/Laps/Chips/1") tap(page .. "Plan/Choices/Kind/Chips/2")
  wait(0.5)
  picture "room-host"
  waitForOther("he puts on a crown", function() return room.all_players[1].charHatId == 2 end)
  tap(page .. "Plan/Choices/Start")
end

-- Both load the same race.
waitForOther("the race begins", function() return #race().lanGameData.allPlayers > 0 end)
local lan, names, slots = race().lanGameData, {}, {}
for i = 0, #lan.allPlayers - 1 do
  local racer = lan.allPlayers[i]
  expectEqual(racer.playerIdx, i, "his place in the list")
  slots[racer.inGamePos], names[i] = true, racer.playerName
end
expectEqual(#lan.allPlayers, 8, "racers")
expectEqual(#slots, 7, "the last of the start slots, which begin with 0")
expectEqual(names[0] .. ", " .. names[1], "Rookie, Rookie 2")
expectEqual(lan.allPlayers[1].charHatId, 2, "the guest's hat")
expectEqual(lan.localPlayerIdx, isGuest and 1 or 0, "the own place")
expectEqual(race().trackId .. " " .. race().totalLap, "1 1", "course and laps")
expectNoErrors()
-- The guest goes while he loads: the race waits for him no more.
if isGuest then return room:CloseUpd() end
waitForOther("the guest has gone", function() return #room.all_players < 8 end)
