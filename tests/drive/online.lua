-- To a game server of one's own: the player signs in, stays connected in the menu, reads that the server has gone, plays on,
-- and signs in again once it is back.
local bin = io.popen("dirname $(readlink /proc/$PPID/exe)"):read()
local nap = require("socket.core").sleep
-- The server has a clock of its own, and frames here take next to no time.
local function waitForServer(what, condition)
  return waitUntil(what, function() nap(0.01) return condition() end)
end
local server
local function startServer(port)
  local out = os.tmpname()
  server = io.popen(("timeout 250 '%s/gameserver' --port %d > %s & echo $!"):format(bin, port, out)):read()
  local heard = waitForServer("the server listens", function() return io.open(out):read "*l" end)
  os.remove(out)
  return tonumber(heard:match ":(%d+)$")
end
local function stopServer() os.execute("kill " .. server) end

local main = "GameRootView/Main/UIRoot/MainPanel/"
local line = main .. "OnlineView/Line/"
local function says(text, part)
  waitForServer("the page says " .. text,
    function() return SceneObject.Find(line .. (part or "State")):GetComponent("Text").text:find(text, 1, true) end)
end
local function choose(port)
  PellSDKManager.SelecrServerInfo.Port = port  -- other tests run beside this one
  tap(line .. "Servers/Cells/ServerCell")
end

open("launch")
waitFor(main .. "TitleView", 30) wait(1)
tap(main .. "TitleView/Buttons/Online")
waitFor(main .. "OnlineView") wait(0.3)
says "Offline"
picture("online-offline")

press "return" press "return"
says "Choose a server"
wait(0.3)
expectEqual(KeyFocus.Chosen().name, "ServerCell", "where the keys are after signing in")
choose(1)
says("cannot be reached", "Info")

local port = startServer(0)
choose(port)
says "Connected"
picture("online-connected")

-- Whatever is no sign-in comes back as it was.
local echo
GameNet.OpcodeMap.AddLuaCallback(770, function(text) echo = text end)
NetWorkManager.SendLuaCmd("\2\3\0\0" .. '{"greets":"Otis"}')
waitForServer("the server answers", function() return echo == '{"greets":"Otis"}' end)

-- The line outlives a new start from the menu, and the menu outlives the line.
LuaSystem.LuaTransBase.Destory()
waitGone(main .. "OnlineView")
waitFor(main .. "TitleView", 30) wait(1)
expect(NetWorkManager.IsConnected, "the line is still there")
stopServer()
local notice = "GameRootView/Main/UIRoot/TopPanel/NoticeView"
waitForServer("the player is told", function() return SceneObject.Find(notice) end)
picture("online-broken")
tap(notice .. "/Card/Ok")
tap(main .. "TitleView/Buttons/Garage") waitFor(main .. "GarageView") wait(0.3)
press "escape" waitFor(main .. "TitleView") wait(0.6)
tap(main .. "TitleView/Buttons/Online") waitFor(main .. "OnlineView") wait(0.3)
says "The line is broken"

startServer(port)
tap(line .. "SignIn")
says "Choose a server"
choose(port)
says "Connected"
local program = io.popen("ps -o pid= --ppid " .. server):read()
os.execute("kill -STOP " .. program)  -- the line dies without a word
waitUntil("this is noticed", function()
  nap(0.01)
  return SceneObject.Find(line .. "State"):GetComponent("Text").text == "The line is broken"
end, 40)
os.execute("kill -CONT " .. program)
tap(line .. "SignIn")
says "Choose a server"
choose(port)
says "Connected"
expectNoErrors()

-- Whoever gets nonsense in place of a room or a race looks for another one.
tap(line .. "Do/Find")
local room = main .. "FindView/Room/"
waitForServer("there is a room", function() return SceneObject.Find(room .. "Ready") end)
press "return"
expectEqual(KeyFocus.Chosen().name, "Ready", "where the keys are in a new room")
GameNet.OpcodeMap.DispathLuaMessage(12, '{"players":7}')
waitFor(room .. "Find") wait(0.3)
tap(room .. "Find")
waitForServer("there is another one", function() return SceneObject.Find(room .. "Ready") end)
GameNet.OpcodeMap.DispathLuaMessage(15, '{"players":[7]}')
waitFor(notice) wait(0.3)
expectEqual(SceneObject.Find(notice .. "/Card/Reason"):GetComponent("Text").text, LocalizationMgr.GetTextById "Find_NotUnderstood")
tap(notice .. "/Card/Ok")
press "escape" waitFor(main .. "OnlineView") wait(0.3)
tap(line .. "Do/SignOut")
says "Offline"
stopServer()
