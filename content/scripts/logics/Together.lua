-- Races with others on the same network: who opens a room is its host, plans the race and begins it; the others join.
local object = Component.ObjectOf
local word = LocalizationMgr.GetTextById
local view = Views.New "TogetherView"
local room = LuaSystem.LuaTransBase.GetLuaUpdControl()
local laps = {1, 3, 5}
local plan = {Course = 1, Kind = 1, Laps = 2, Rivals = 3}
local players, course  -- as the host has told; nobody and none until then
local belongs  -- to a room, or is on his way into one
local menuOfRooms = 5  -- the program is told it until the room is left

local function state()
  return room.IsServer and room.roomId > 0 and "Host" or room.IsInRoom and "Guest" or room.IsJoining and "Joining" or "Looking"
end

-- Where keys begin in a room. A guest's seats do nothing, and whoever presses once too often is not to leave the room.
local function firstButton() return object(view.Find(state() == "Host" and "Plan/Choices/Start" or "Back")) end

-- ---- what the program tells of the room ----

Together = {}
-- Of the host's plan all guests hear whenever it changes, and when one has come.
function Together.TellPlan()
  room:SetLanServerData(plan.Course - 1, laps[plan.Laps], plan.Kind - 1, plan.Rivals - 1)
  room:SendRoomInfoToC(room.roomId, plan.Course - 1, 0)
end
function Together.ShowPlayers(list)
  players = list
  view.Refresh()
end
function Together.ShowPlan(told)
  course = told[1]
  view.Refresh()
end

function Together.IsInRoom() return state() == "Host" or state() == "Guest" end

-- The last moment at which the karts of the race are still there.
function Together.TellResult() room:SendGameResult() end

-- After a race over the internet he is still in his room.
function Together.MenuOfRoom() return belongs and menuOfRooms or nil end
local function forget() players, course, belongs, CurrentModel = nil, nil, false, nil end

-- The race begins and ends. The next one may begin while he still reads that the host has left the one before.
local hasRaced = false
WaitingControl = {}
function WaitingControl.OnEnterGame()
  Result.KeepWithoutPodium()
  hasRaced = true
end
CreateroomControl = {}
-- Also called when a player in a room leaves a race of his own. Whose line has ended in the room's race has read it there, unless
-- that was decided already.
function CreateroomControl.OnLanRaceOver()
  Result.KeepWithoutPodium()
  local race, lan, decided = LuaSystem.LuaTransBase.GetRzData().ingameData, 6, 3  -- by inGameType and inGameState
  if race.inGameType ~= lan or race.inGameState == decided then return end
  -- The race gives up a host after ten silent seconds, and the line later: he would come back to a room that closes a moment after.
  local silence = LuaSystem.LuaTransBase.GetRzData().net_ping  -- milliseconds
  if silence > 10000 then room:CloseUpd() room:InitUIHost(false) end
  if state() == "Looking" then forget() end
end
-- From a race of the room its players come back to it, wherever in the menu they were.
function Together.LeadsBack() return hasRaced and Together.IsInRoom() end
function Together.ComeBack()
  if Together.LeadsBack() then
    if Views.current == "Together" then view.keysAt = firstButton() else Views.Open "Together" end
  end
  hasRaced = false
end

-- ---- the way into a room, and out ----

local function look()
  forget()
  room:CloseUpd()
  room:InitUIHost(false)
  view.Refresh()
end
-- The others wait for nobody whose race could not begin.
function Together.GiveUp() if state() ~= "Looking" then look() end end
local function open()
  players, belongs, CurrentModel = nil, true, menuOfRooms
  room:InitUIHost(true)
  if room:CreateRoom() == 0 then
    look()
    return Notice(word "Together_NoRoom", "Menu_Together")
  end
  players = room.all_players
  Together.TellPlan()
  view.Refresh()
  KeyFocus.BeginAt(firstButton())
end
local function join(id)
  players, belongs, CurrentModel = nil, true, menuOfRooms
  room:JoinGame(id)
  view.Refresh()
  KeyFocus.BeginAt(firstButton())
end
-- Who has come just now has still to tell his name and what he drives.
local function isAwaited()
  for i = 1, #room.all_players - 1 do if room.all_players[i].playerName == "" then return true end end
end
local beginning  -- the room whose race is about to begin
local function start()
  local id = room.roomId
  if beginning == id then return end  -- he presses again
  beginning = id
  StartRoutine(function()
    for _ = 1, 10 do if isAwaited() then Yield(0.1) end end
    beginning = nil
    if room.roomId ~= id then return end  -- he has left it
    room:CreateGame()
    room:StartServerGame()
  end)
end

-- What he drives and wears, and his name: all may change while he is in the room.
function Together.TellSelf() if Together.IsInRoom() then room:SendKartInfo(-1, -1, -1, -1, -1, -1, -1) end end

-- ---- the view ----

function view.Awake()
  view.Click("Back", Views.Back)
  view.Click("Room/Open", open)
  view.Click("Room/Leave", look)
  view.Click("Plan/Choices/Start", start)
  view.AskName(Together.TellSelf)
  for name in pairs(plan) do
    view.Choice("Plan/Choices/" .. name, function(which) plan[name] = which Together.TellPlan() view.Refresh() end)
  end
  view.showSeats = Seats.New(view, "Room/Seats", function(entry) if entry.room then join(entry.room) end end)
end

local function rooms()
  local list, heard = {}, room:GetRooms()
  for i = 0, #heard - 1 do
    list[i + 1] = {room = heard[i], name = LocalizationMgr.Format("Together_Room", {tostring(heard[i])}), line = word "Together_Join"}
  end
  return list
end
-- Who drives a race that is not the room's has this place on the grid.
local function isAway(who) return who.inGamePos == -2 end
local function seats()
  local list = {}
  for i = 0, players and #players - 1 or -1 do
    local who = players[i]
    if not who.isAIPlayer then
      list[#list + 1] = Seats.Driver(who.playerName, who.kartId, who.charId, who.charHatId)
      list[#list].isMine = who.playerIdx == room.LocalIdx
      if isAway(who) then list[#list].line = word "Together_Away" end
    end
  end
  return list
end

-- While the host's race runs, his list has places on the grid. Without one, all have the same: -1 or, as some hosts tell it, 0.
local function isRacing()
  for i = 1, players and #players - 1 or 0 do
    if players[i].inGamePos ~= players[0].inGamePos and not isAway(players[i]) then return true end
  end
end

local function showPlan(now)
  object(view.Find "Plan"):SetActive(now == "Host")
  for name, which in pairs(plan) do view.Mark("Plan/Choices/" .. name, which) end
  local told = room.info
  Seats.ShowCourse(view, "Next", now == "Guest" and course or nil, told.mode, told.laps > 0 and told.laps or nil)
end

-- The first one in the list is the host.
local function title(now)
  if now ~= "Host" and now ~= "Guest" then return word "Together_Rooms" end
  local id = tostring(now == "Host" and room.roomId or room.info.roomId)
  if now == "Host" or not players or #players == 0 then return LocalizationMgr.Format("Together_Room", {id}) end
  return LocalizationMgr.Format("Together_Whose", {players[0].playerName, id})
end

local function info(now, hasRooms)
  if now == "Looking" then return hasRooms and "Choose" or now end
  if now ~= "Guest" or not players or #players == 0 then return now end
  return isAway(players[0]) and "HostAway" or isRacing() and "Later" or now
end

function view.Refresh()
  if not view.showSeats then return end
  local now = state()
  local isIn = now == "Host" or now == "Guest"
  local entries = isIn and seats() or now == "Looking" and rooms() or {}
  view.showSeats(entries)
  view.Text("Room/State").text = title(now)
  view.Text("Room/Info").text = word("Together_" .. info(now, entries[1]))
  object(view.Find "Room/Open"):SetActive(now == "Looking")
  object(view.Find "Room/Leave"):SetActive(now ~= "Looking")
  showPlan(now)
end

function view.Show()
  view.ShowName()
  if state() == "Looking" then return look() end
  Together.TellSelf()
  view.Refresh()
  KeyFocus.BeginAt(firstButton())
end
-- A player stays in his room while he goes through the menus.
function view.Hide() if state() == "Looking" then room:CloseUpd() end end

-- Rooms come and go, and so does the line to the host.
local before, count, pause = "Looking", 0, 0
UpdateBeat:Add(function(seconds)
  pause = pause - seconds
  if pause > 0 or not Showroom.IsOpen() then return end
  pause = 0.25
  local now, heard = state(), #room:GetRooms()
  local isOut = now == "Looking" and belongs  -- perhaps again before this has seen him on his way in
  if now == before and heard == count and not isOut then return end
  if isOut then
    Notice(word("Together_" .. room.WhyOut), "Menu_Together")
    forget()
  end
  before, count = now, heard
  if Views.current == "Together" then view.Refresh() end
end)
