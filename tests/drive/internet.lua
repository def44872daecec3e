-- Two players find each other through a game server, race to the end over a bad line, and stand on the podium. In their second
-- race the line goes silent for a while, then the server is killed: both read what happened, and come back to the menu.
dofile(debug.getinfo(1, "S").source:match "^@(.*)/" .. "/parts/company.lua")
local names = {"Ada", "Holly"}
local isFirst = me == 1
local port, front = isFirst and freePort() or tonumber(os.getenv "SERVER"), isFirst and freePort()
local line, page, corner = menu .. "OnlineView/Line/", menu .. "FindView/", hud .. "NomalPanel/RightTopPanel/"
local function run(command) return io.popen(("timeout 400 '%s'/%s >/dev/null & echo $!"):format(programs, command)):read() end
local function signal(name, timeout) os.execute(("kill -%s $(ps -o pid= --ppid %s)"):format(name, timeout)) end
local server, relay
if isFirst then
  server = run(("gameserver --port %d --tells %d --laps 1"):format(port, front))
  relay = run(("relay to %d %d 60 40 3"):format(port, front))
  call(2, "SERVER=" .. port)
end

arrive(names[me], "Online")
local race = LuaSystem.LuaTransBase.GetRzData().ingameData
click(line .. "SignIn")
await("there is a server", shows(line .. "Servers/Cells/ServerCell"))
PellSDKManager.SelecrServerInfo.Port = port
click(line .. "Servers/Cells/ServerCell")
await("a race can be looked for", shows(line .. "Do/Find"))
picture("internet-online-" .. me)
click(line .. "Do/Find")

local function begin()
  await("both are in the room", function() return seats "Find" == 2 end)
  picture("internet-room-" .. me)
  tap(page .. "Room/Ready")  -- and no rest: the loading screen may be a short one
  setFocused(isFirst)  -- the other one looks at something else until the race is there
  await("the loading screen says where", function()
    local course = SceneObject.Find "LoadingRoot/LoadingView/Course"
    return course and course:GetComponent("Text").text ~= ""
  end)
  await("the race begins", isRunning)
  setFocused(true)
end
begin()
driveUntil(LuaSystem.ConfigHelper.GetTrackById(race.trackId).trackLevelName, isDecided)
picture("internet-finish-" .. me)  -- no sooner: it takes so long that the server could miss the player
local function podium() return SceneObject.Find "Result" and SceneObject.Find("Result"):GetComponent("GameResultManager").racers or {} end
await("the podium is there", function() return #podium() > 0 end)
local result, racers = "the race\n", podium()
for i = 0, #racers - 1 do result = result .. racers[i].name .. " " .. racers[i].time .. "\n" end
expect(#racers == 8 and racers[0].time > 0, "a race of eight that somebody has won:\n" .. result)
note(result)
await("both have the same result", function() return noted(result) == 2 end)
rest(3)
picture("internet-podium-" .. me)
LuaSystem.LuaTransBase.GetSystemUIManager():FinishInGame()
await("the menu is back", shows(page .. "Room/Find"))
click(page .. "Room/Find")
begin()
rest(6)

-- After three seconds without a word there is a sign, and it goes as soon as the server is heard again.
note "in the second race\n"
await("both drive", function() return noted "in the second race" == 2 end)
if isFirst then signal("STOP", relay) end
await("the weak line shows", shows(corner .. "wifiAnimeCtrl/weakWifi"))
note "weak\n"
await("both have seen it", function() return noted "weak" == 2 end)
if isFirst then signal("CONT", relay) end
await("the line is good again", function() return not SceneObject.Find(corner .. "wifiAnimeCtrl/weakWifi") end)
rest(2)
expect(isRunning() and not SceneObject.Find(hud .. "tipViewCtrl"), "the race goes on")
expectNoErrors()
note "good\n"
await("both drive on", function() return noted "good" == 2 end)

if not isFirst then press "escape" end
note "paused\n"
await("one of them looks at the pause menu", function() return noted "paused" == 2 end)
if isFirst then signal("KILL", server) end
await("the player reads that the server has gone", shows(hud .. "tipViewCtrl/modal1"))
expect(not SceneObject.Find(hud .. "settingPanelCtrl") and Time.timeScale == 0, "the race stands still behind it")
picture("internet-lost-" .. me)
if isFirst then click(hud .. "tipViewCtrl/modal1/btnOk") else press "return" end
await("he can sign in again", shows(line .. "SignIn"))
rest(1)
expect(not SceneObject.Find "GameRootView/Main/UIRoot/TopPanel/NoticeView", "he has read it already")
picture("internet-menu-" .. me)
expectNoErrors()
note "home\n"
if not isFirst then return end
await("the other one is back, too", function() return noted "home" == 2 end)
signal("TERM", relay)
burnNotes()
