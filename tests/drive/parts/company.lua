-- Several players on one machine: each is a program of his own that runs the same script. The first one calls the others, and
-- each has an address of his own, whose last number is `me`.
local socket = require "socket.core"
-- drive SCRIPT --pictures DIR
local drive, command = io.popen("readlink /proc/$PPID/exe"):read(), io.popen "tr '\\0' '\\n' < /proc/$PPID/cmdline"
local _, script, _, pictures = command:read(), command:read(), command:read(), command:read() or ""
local notes = os.getenv "TOGETHER" or os.tmpname()  -- what the players tell each other
me, programs = tonumber((os.getenv "RONDEL_LAN"):match "(%d+)$"), drive:match "^(.*)/"
menu, hud = "GameRootView/Main/UIRoot/MainPanel/", "TrackRoot/InGameUI/HUD/"

-- `setting`: NAME=VALUE for the other's program.
function call(who, setting)
  local command = "%s TOGETHER=%s RONDEL_LAN=127.0.0.%d timeout 400 '%s' '%s' --pictures '%s' >&2 &"
  io.popen(command:format(setting or "", notes, who, drive, script, pictures)):close()
end
-- One that nobody has, and that the system gives nobody by itself.
math.randomseed(socket.gettime() * 1e6 % 2 ^ 31)
function freePort()
  while true do
    local port, tcp, udp = math.random(10000, 32000), socket.tcp(), socket.udp()
    local isFree = tcp:bind("127.0.0.1", port) and udp:setsockname("127.0.0.1", port)
    tcp:close() udp:close()
    if isFree then return port end
  end
end
function note(text) local file = io.open(notes, "a") file:write(text) file:close() end
function noted(text) local _, count = io.open(notes):read("*a"):gsub(text:gsub("%p", "%%%0"), "") return count end
function burnNotes() os.remove(notes) end

-- Races with others keep to the clock on the wall. So does the rest of the game here, however busy the machine is.
local last = socket.gettime()
function pace()
  socket.sleep(math.max(last + 1 / 60 - socket.gettime(), 0))
  local now = socket.gettime()
  local passed = math.min(now - last, 0.5)
  last = now
  setFrameTime(passed)
  return passed
end
function await(what, condition, seconds)
  return waitUntil("player " .. me .. ": " .. what, function() pace() return condition() end, seconds or 120)
end
function rest(seconds) while seconds > 0 do seconds = seconds - pace() frames(1) end end
-- The menu is there while its cover still lies over it, and takes all touches.
function click(path)
  await("nothing covers " .. path, function() return not SceneObject.Find "GameRootView/Main/LoadingRoot/LoadingView" end)
  tap(path) rest(0.3)
end
function shows(path) return function() return SceneObject.Find(path) end end
function driveUntil(course, isOver, seconds)
  local function steer(want) setKey("left", want < 0) setKey("right", want > 0) end
  driveByHand(course, steer, function() pace() return isOver() end, seconds or 200)
end

-- Opens the menu as a player of this name, and there the page.
function arrive(name, page)
  open "launch"
  await("the menu opens", shows(menu .. "TitleView")) rest(1)
  LuaSystem.LuaUtil.CallMethod("Records", "Rename", {name})
  click(menu .. "TitleView/Buttons/" .. page)
end
function isRunning() return LuaSystem.LuaTransBase.GetRzData().ingameData.inGameState == 1 end
function isDecided() return LuaSystem.LuaTransBase.GetRzData().ingameData.inGameState == 3 end

-- How many drivers or rooms the list of a page shows.
function seats(page)
  local count, cells = 0, SceneObject.Find(menu .. page .. "View/Room/Seats/Cells")
  for i = 0, cells and cells.transform.childCount - 1 or -1 do
    if Component.ObjectOf(cells.transform:Child(i)).activeSelf then count = count + 1 end
  end
  return count
end
