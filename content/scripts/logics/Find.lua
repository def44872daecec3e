-- Races over the internet: the game server brings players together, referees their race, and tells who came when.
local object = Component.ObjectOf
local word = LocalizationMgr.GetTextById
local view = Views.New "FindView"
local facade = LuaSystem.LuaTransBase.GetSystemUIManager
view.behind = "Online"
-- What the program is told of the menu, from the beginning of a race until its player is back.
local menuOfMatches = 4
local room  -- as the server has told; none until then

-- ---- to the server and back ----

local function tell(message, content) if NetWorkManager.IsConnected then Messages.Send(message, content) end end

local function find() tell(Messages.FindRace, DescribePlayer()) end
local function leave()
  room = nil
  tell(Messages.Leave, {})
end

Messages.On(Messages.Room, function(told)
  if Views.current ~= "Find" or not Showroom.IsOpen() then return end  -- he has left meanwhile
  room = told
  local isShown, problem = pcall(view.Refresh)
  if isShown then return end
  leave()
  view.Refresh()
  Log.LogError(tostring(problem))
end)

Messages.On(Messages.Begin, function(told)
  if not room then return end  -- he has left meanwhile, and perhaps looks for another one
  room, CurrentModel = nil, menuOfMatches
  local account = RzLuaData.int64UserID
  local isThere, problem = pcall(function()
    -- The others have no number that they could be spoken for with: here they are counted.
    for i, racer in ipairs(told.players) do
      racer.uid, racer.robotId = i == told.seat + 1 and told.id or tostring(i), 0
      local isComputer = racer.pathIdList[1] ~= nil
      if isComputer then racer.playerName = word(racer.playerName) end
    end
    RzLuaData.WanRoomData, RzLuaData.WanPlayerData, RzLuaData.int64UserID = told.room, told.players, told.id
    facade():OnLuaConnectBattleServer(told.ip, told.port, told.world)
  end)
  RzLuaData.int64UserID = account
  if isThere then return end
  Match.GiveUp()
  view.Refresh()
  Log.LogError(tostring(problem))
  Notice(word "Find_NotUnderstood")
end)

Messages.On(Messages.Result, function(told)
  if CurrentModel ~= menuOfMatches or RzLuaData.MatchRankResult or not facade():IsIngameUIShow() then return end
  local ranks, list = {}, {}
  for i, rank in ipairs(told.ranks) do
    ranks[i] = {index = tonumber(rank.index), millisecond = tonumber(rank.millisecond), finish = rank.finish == true}
    list[i] = {index = ranks[i].index, playerUid = RzLuaData.WanPlayerData[i].uid, robotId = 0}
  end
  RzLuaData.MatchRankResult, RzLuaData.MatchPlayersResult = ranks, {infoList = list}
  facade():OnHandleMatchGameRaceOver(false)
end)

-- ---- what the program tells of the race ----

MatchControl = {OnEnterGame = function() end, OnQuitWanGame = leave}
function MatchControl.OnQuitMatchGame()
  Result.KeepWithoutPodium()
  CurrentModel, RzLuaData.MatchRankResult = Together.MenuOfRoom(), nil
end
NetPackHandler = {Disconnect = leave}

Match = {}
function Match.IsRunning() return CurrentModel == menuOfMatches end
-- His friends' host may begin while he waits here. Then the race that he was looking for begins without him.
function Match.MakeWay() if not Match.IsRunning() then leave() end end
-- The others wait for nobody whose race could not begin.
function Match.GiveUp()
  if not Match.IsRunning() then return end
  leave()
  MatchControl.OnQuitMatchGame()
end
-- Everybody has arrived. The server tells the result, unless it is gone.
function Match.AwaitResult()
  StartRoutine(function()
    for _ = 1, 20 do
      if not Match.IsRunning() or RzLuaData.MatchRankResult then return end
      if not NetWorkManager.IsConnected then break end
      Yield(0.5)
    end
    facade():OnHandleRaceErrorMsg(word "Find_NoResult")
  end)
end

-- ---- the view ----

function view.Awake()
  view.Click("Back", Views.Back)
  view.Click("Room/Find", find)
  view.Click("Room/Ready", function() tell(Messages.Ready, {ready = true}) end)
  view.Click("Room/Wait", function() tell(Messages.Ready, {ready = false}) end)
  view.showSeats = Seats.New(view, "Room/Seats")
end

function view.Refresh()
  if not view.showSeats then return end
  if not NetWorkManager.IsConnected then return Views.Open "Online" end  -- where one signs in again
  local seats, own = {}, room and room.players[room.seat + 1]
  for i, who in ipairs(room and room.players or {}) do
    seats[i] = Seats.Driver(who.name, who.kart, who.role)
    seats[i].isMine = who == own
    if who.ready then seats[i].line = word "Find_IsReady" end
  end
  view.showSeats(seats)
  view.Text("Room/State").text = word(room and "Find_Room" or "Find_None")
  view.Text("Room/Info").text = word(room and "Find_Begins" or "Find_How")
  local now = not room and "Find" or own.ready and "Wait" or "Ready"
  for _, button in ipairs {"Find", "Ready", "Wait"} do object(view.Find("Room/" .. button)):SetActive(button == now) end
  if now ~= view.button then KeyFocus.BeginAt(object(view.Find("Room/" .. now))) end  -- the one before has gone
  view.button = now
  local race = room or {}
  Seats.ShowCourse(view, "Next", race.course, race.kind, race.laps)
end

function view.Show()
  view.Refresh()
  find()
end
function view.Hide() leave() end
-- The server has gone: nobody is in a room any more.
function Match.LineBroken()
  room = nil
  if Views.current == "Find" and Showroom.IsOpen() then view.Refresh() end
end
