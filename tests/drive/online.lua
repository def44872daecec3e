-- To a game server of one's own: the player signs in, stays connected in the menu, reads that the server has gone, plays on,
-- and signs in again once it is back.
local bin = io.popen("dirname $(readlink /proc/$PPID/exe)"):read()
local server
local function startServer(port)
  local out = os.tmpname()
  server = io.popen(("timeout 250 '%s/gameserver' --port %d > %s 2>&1 & echo $!"):format(bin, port, out)):read()
  local heard = waitUntil("the server listens", function() return io.open(out):read "*l" end)
  os.remove(out)
  return tonumber(heard:match ":(%d+)$")
end
-- Returns once its port is free.
local function stopServer()
  os.execute(("kill %s; while grep -q . /proc/%s/cmdline; do sleep 0.01; done 2>/dev/null"):format(server, server))
end

local main = "GameRootView/Main/UIRoot/MainPanel/"
local line = main .. "OnlineView/Line/"
local function says(text)
  waitUntil("the page says " .. text, function() return SceneObject.Find(line .. "State"):GetComponent("Text").text == text end)
end
local function signIn(port)
  tap(line .. "SignIn")
  says "Choose a server"
  PellSDKManager.SelecrServerInfo.Port = port  -- other tests run beside this one
  tap(line .. "Servers/Cells/ServerCell")
end

open("launch")
waitFor(main .. "TitleView", 30) wait(1)
tap(main .. "TitleView/Buttons/Online")
waitFor(main .. "OnlineView") wait(0.3)
says "Offline"
picture("online-offline")

local port = startServer(0)
stopServer()
signIn(port)
says "Choose a server"
expect(SceneObject.Find(line .. "Info"):GetComponent("Text").text:find "cannot be reached", "nobody is there")

startServer(port)
tap(line .. "Servers/Cells/ServerCell")
says "Connected"
picture("online-connected")

-- Whatever is no sign-in comes back as it was.
local echo
GameNet.OpcodeMap.AddLuaCallback(770, function(text) echo = text end)
NetWorkManager.SendLuaCmd("\2\3\0\0" .. '{"greets":"Otis"}')
waitUntil("the server answers", function() return echo == '{"greets":"Otis"}' end)

-- The line outlives a new start from the menu, and the menu outlives the line.
LuaSystem.LuaTransBase.Destory()
waitGone(main .. "OnlineView")
waitFor(main .. "TitleView", 30) wait(1)
expect(NetWorkManager.IsConnected, "the line is still there")
stopServer()
local notice = "GameRootView/Main/UIRoot/TopPanel/NoticeView"
waitFor(notice)
picture("online-broken")
tap(notice .. "/Card/Ok")
tap(main .. "TitleView/Buttons/Garage") waitFor(main .. "GarageView") wait(0.3)
press "escape" waitFor(main .. "TitleView") wait(0.6)
tap(main .. "TitleView/Buttons/Online") waitFor(main .. "OnlineView") wait(0.3)
says "The line is broken"

startServer(port)
signIn(port)
says "Connected"
tap(line .. "SignOut")
says "Offline"
stopServer()
expectNoErrors()
