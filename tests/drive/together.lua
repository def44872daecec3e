-- Players of one machine race together, twice in a row in the same room, over lines that are late and lossy. In a third
-- race one goes while he loads, one in the middle of it, and at last the host's program is killed. Each player is a program
-- of his own that runs this same script.
local names = {"Ada", "Holly", "Ben", "Cleo"}
local me = tonumber((os.getenv "RONDEL_LAN"):match "(%d+)$")
local isFirst, isHost, goesEarly, comesLate = me == 1, me == 2, me == 3, me == 4
-- drive SCRIPT --pictures DIR
local drive, command = io.popen("readlink /proc/$PPID/exe"):read(), io.popen "tr '\\0' '\\n' < /proc/$PPID/cmdline"
local _, script, _, pictures = command:read(), command:read(), command:read(), command:read() or ""
local notes = os.getenv "TOGETHER" or os.tmpname()  -- what the players tell the first one
local function call(who) io.popen(("TOGETHER=%s RONDEL_LAN=127.0.0.%d timeout 400 '%s' '%s' --pictures '%s' >&2 &"):format(notes, who, drive, script, pictures)):close() end

-- Races with others keep to the clock on the wall, and frames here take next to no time.
local socket = require "socket.core"
local frame = socket.gettime()
local function pace()
  frame = math.max(frame + 1 / 60, socket.gettime() - 0.1)
  socket.sleep(math.max(frame - socket.gettime(), 0))
end
local function await(what, condition, seconds) return waitUntil(names[me] .. ": " .. what, function() pace() return condition() end, seconds or 60) end
local function rest(seconds) for _ = 1, seconds * 60 do pace() frames(1) end end
local function click(path) tap(path) rest(0.3) end

local menu = "GameRootView/Main/UIRoot/MainPanel/"
local page, hud = menu .. "TogetherView/", "TrackRoot/InGameUI/HUD/"
local function shows(path) return function() return SceneObject.Find(path) end end
local function seats()
  local count, cells = 0, SceneObject.Find(page .. "Room/Seats/Cells")
  for i = 0, cells and cells.transform.childCount - 1 or -1 do if Component.ObjectOf(cells.transform:Child(i)).activeSelf then count = count + 1 end end
  return count
end

open "launch"
await("the menu opens", shows(menu .. "TitleView")) rest(1)
local room = LuaSystem.LuaTransBase.GetLuaUpdControl()
local race = LuaSystem.LuaTransBase.GetRzData().ingameData
local function isRunning() return race.inGameState == 1 end
local function isDecided() return race.inGameState == 3 end
room.server_port, room.client_port = 8964, isHost and 8966 or 8976  -- other tests run beside this one
LuaSystem.LuaUtil.CallMethod("Records", "Rename", {names[me]})
click(menu .. "TitleView/Buttons/Together")
if isFirst then
  io.popen(("'%s/relay' 8966 8976 %s >&2 &"):format(drive:match "^(.*)/", os.getenv "BAD_LINE" or "30 20 3")):close()
  call(2) call(3)
end
if isHost then
  click(page .. "Room/Open")
  click(page .. "Plan/Choices/Laps/Chips/1")
else
  await("there is a room", function() return seats() == 1 end)
  click(page .. "Room/Seats/Cells/TogetherCell")
end

local function begin(players)
  await("everybody is in the room", function() return seats() == players end)
  if isHost then rest(1) click(page .. "Plan/Choices/Start") end
end
local function driveUntil(isOver)
  driveByHand("palm_bay", function(want) setKey("left", want < 0) setKey("right", want > 0) end, function() pace() return isOver() end, 200)
end

local function note(text) local file = io.open(notes, "a") file:write(text) file:close() end
local function noted(text) local _, count = io.open(notes):read("*a"):gsub(text:gsub("%p", "%%%0"), "") return count end
for round = 1, comesLate and 0 or 2 do
  begin(3)
  await("the race begins", isRunning)
  rest(5)
  picture("together-" .. round .. "-" .. me)
  driveUntil(isDecided)
  local result = "race " .. round .. "\n" .. ranking()
  note(result)
  if isFirst then
    await("everybody has the same result", function() return noted(result) == 3 end)
    expect(result:find "8%. %d %d+\n", "eight ranks in\n" .. result)
  end
  rest(3)
  picture("together-podium-" .. round .. "-" .. me)
  LuaSystem.LuaTransBase.GetSystemUIManager():FinishInGameToMenu()
  await("the menu is back", shows(menu .. "TogetherView"))
end

if isFirst then call(4) end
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
  expectNoErrors()
  return note "Ben is out\n"
end
if isHost then
  driveUntil(function() return noted "Ben is out" == 1 end)
  rest(1)
  os.execute "kill -9 $PPID"
end
driveUntil(shows(hud .. "disconnectPannel"))
picture "together-host-gone"
click(hud .. "disconnectPannel/Card/Quit")
await("the menu is back", shows(menu .. "TogetherView"))
os.remove(notes)
expectNoErrors()
