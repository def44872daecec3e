-- Nobody waits for ever: a guest who was frozen for a while races on, and hears of it when the host leaves the race, leaves
-- it before it has begun, or is killed, while the guest still loads. Both are programs that run this same script.
dofile(debug.getinfo(1, "S").source:match "^@(.*)/" .. "/parts/company.lua")
local names = {"Ada", "Holly"}
local isHost = me == 2
local page = menu .. "TogetherView/"
local function hears(text) return function() return noted(text) > 0 end end
local function freeze(seconds) os.execute("kill -STOP $PPID; sleep " .. seconds .. "; kill -CONT $PPID") end

arrive(names[me], "Together")
local room = LuaSystem.LuaTransBase.GetLuaUpdControl()
local race = LuaSystem.LuaTransBase.GetRzData().ingameData
if not isHost then call(2) end
local function join()
  await("there is a room", function() return seats "Together" == 1 end)
  click(page .. "Room/Seats/Cells/TogetherCell")
  await("is in", function() return room.IsInRoom end)
end
if isHost then click(page .. "Room/Open") else join() end
local round = 0
local function begin()
  round = round + 1
  await("both are in the room", function() return seats "Together" == 2 end)
  if not isHost then return note("ready " .. round .. "\n") end
  await("the guest is ready " .. round, hears("ready " .. round)) rest(0.5)
  click(page .. "Plan/Choices/Start")
end
local function quit()
  press "escape" rest(0.3)
  click(hud .. "settingPanelCtrl/Card/Quit")
  await("has quit", shows(menu .. "TogetherView"))
end
local function quitPanel(what)
  await(what, shows(hud .. "disconnectPannel"), 30)
  click(hud .. "disconnectPannel/Card/Quit")
  await("the menu is back", shows(menu .. "TogetherView"))
end
local function goBack()
  rest(1) LuaSystem.LuaTransBase.GetSystemUIManager():FinishInGameToMenu()
  await("the menu is back", shows(menu .. "TogetherView"))
end
local function loads() return race.lanGameData.allPlayers and #race.lanGameData.allPlayers == 8 and race.inGameState == -1 end

-- The guest is frozen in the race. Then the host leaves it, after the first one has arrived: it counts as it stands.
if isHost then click(page .. "Plan/Choices/Laps/Chips/1") end
begin()
await("race 1 runs", isRunning)
if isHost then await("the guest was frozen", hears "frozen 1")
  await("somebody has arrived", shows(hud .. "finishCountDownCtrl/countdownRoot")) quit()
else rest(5) freeze(7) rest(2) expect(isRunning() and not SceneObject.Find(hud .. "disconnectPannel"), "the race goes on") note "frozen 1\n"
  await("the host left: a word", shows(hud .. "tipViewCtrl/modal1"))
  click(hud .. "tipViewCtrl/modal1/btnOk")
  await("the podium", shows "ResultInGameUI/PodiumView") goBack() end
-- The host leaves while the guest loads.
begin()
if isHost then await("intro", function() return race.inGameState == 0 end) rest(1) quit()
else await("loads", loads) freeze(5) await("the host left in the intro: a word", isDecided, 30) picture "together-host-left" goBack() end
-- The host is killed while the guest loads.
begin()
if isHost then await("guest loads", hears "loading 3") os.execute "kill -9 $PPID" end
await("loads", loads) note "loading 3\n" freeze(1)
quitPanel "host killed while loading"
burnNotes()
expectNoErrors()
