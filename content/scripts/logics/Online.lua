-- The way to the others: the player signs in, chooses a game server, and stays on its line while he goes through the menu.
require "logics.Messages"
local object = Component.ObjectOf
local view = Views.New "OnlineView"

local slate, sun, leaf, red = Color(0.36, 0.45, 0.58, 1), Color(1, 0.79, 0.24, 1), Color(0.35, 0.72, 0.28, 1), Color(0.95, 0.33, 0.36, 1)
local lamps = {Offline = slate, SigningIn = sun, Choosing = sun, Connecting = sun, Connected = leaf, Broken = red}
local state, info, servers, chosen = "Offline", "Online_OfflineInfo", {}, nil
local cells = {}  -- of the servers

-- What was asked for in the state before is heard no more.
local question
local function go(to, why)
  state, info, question = to, why or "Online_" .. to .. "Info", nil
  view.Refresh()
end
-- Into a state that ends with an answer, or back after ten seconds. Gives what makes a handler of a function.
local function await(to, back)
  go(to)
  local mine = {}
  question = mine
  StartRoutine(function()
    Yield(10)
    if question ~= mine then return end
    NetWorkManager.Close()
    go(back, "Online_NoAnswer")
  end)
  return function(heard) return function(...) if question == mine then heard(...) end end end
end

-- ---- the way there ----

NetWorkManager.SetLuaOnDisconnect(function()
  if state ~= "Connected" or NetWorkManager.IsConnected then return end  -- left, or on another line by now
  go "Broken"
  Match.LineBroken()
  -- On the way to a race, and in it, he hears of it there, and comes back to this page.
  if Views.current ~= "Online" and Views.current ~= "Find" then Notice(LocalizationMgr.GetTextById "Online_BrokenInfo", "Online_Broken") end
end)

-- A line can die without a word. So the server is asked from time to time, and when something else got no answer.
local isAsked
local function askServer() Messages.Send(Messages.StillThere, {}) end
Messages.On(Messages.StillThere, function() isAsked = false end)
LuaSystem.LuaTransBase.GetNetManager().OnRecvPackTimeoutEvent:Add(function()
  if state ~= "Connected" then return end
  if not isAsked then
    isAsked = true
    return askServer()
  end
  isAsked = false
  NetWorkManager.Close()  -- the end is told above, as any other
end)
StartRoutine(function()
  while true do
    Yield(10)
    if state == "Connected" then askServer() end
  end
end)

PellSDKManager.SetErrorHandle(function()
  if question then go(state == "Connecting" and "Choosing" or "Offline", "Online_Refused") end
end)

Messages.On(Messages.SignedIn, function(reply)
  if state ~= "Connecting" then return end
  if reply.ok then return go "Connected" end
  NetWorkManager.Close()
  go("Choosing", "Online_Refused")
end)

local function signIn()
  if question then return end
  if not PellSDKManager.IsInit then return go("Offline", "Online_NoPlatform") end
  local answer = await("SigningIn", "Offline")
  PellSDKManager.Login(answer(function()
    PellSDKManager.GetServerList(answer(function(list)
      servers, chosen = list, nil
      go("Choosing", #servers == 0 and "Online_NoServers" or nil)
      if cells[1] then KeyFocus.BeginAt(object(cells[1])) end  -- not at "Sign out", which is there first
      IMManager.LogIn()
    end))
  end))
end

local function signOut()
  go "Offline"
  NetWorkManager.Close()
  PellSDKManager.LogOut()
  IMManager.LogOut()
end

local function choose(server)
  if state == "Connected" and server.ServerId == chosen then return end
  chosen = server.ServerId
  NetWorkManager.Close()
  local answer = await("Connecting", "Choosing")
  PellSDKManager.GetHash(chosen, answer(function(hash)
    if tonumber(hash.err_code or 0) ~= 0 then return go("Choosing", "Online_Refused") end
    NetWorkManager.LuaConnectServer(server.Host, server.Port, answer(function(isThere)
      if not isThere then return go("Choosing", "Online_NoServer") end
      Messages.Send(Messages.SignIn, {account = hash.pid})
    end))
  end))
end

-- ---- the view ----

function view.Awake()
  view.Click("Back", Views.Back)
  view.Click("Line/SignIn", signIn)
  view.Click("Line/Do/SignOut", signOut)
  view.Click("Line/Do/Find", function() Views.Open "Find" end)
  IMControl.Awake(view)
  view.AskName(IMControl.Refresh)
  LuaSystem.ResourceManager.LoadPrefab("ui/online", "ServerCell", function(template) view.cell = template view.Refresh() end)
end

local function showServers(isOpen)
  local list, rows = view.Find "Line/Servers", #servers > 4 and 3.5 or #servers  -- half a row says that there are more
  object(list):SetActive(isOpen and rows > 0)
  list.sizeDelta = Vector2(list.size.x, rows * 110 - 14)
  for i = 1, math.max(#servers, #cells) do
    local server = isOpen and servers[i - 1]
    if server and not cells[i] then
      cells[i] = SceneObject.Instantiate(view.cell, view.Find("Line/Servers/Cells")).transform
      view.luaBehaviour:AddClick(object(cells[i]), function() choose(servers[i - 1]) end, 0)
    end
    if cells[i] then object(cells[i]):SetActive(server and true or false) end
    if server then
      local function write(part, text) Views.TextIn(cells[i], part).text = text end
      write("Name", server.ServerName)
      write("Mark", server.Hot == 1 and LocalizationMgr.GetTextById "Online_Busy" or server.New == 1
        and LocalizationMgr.GetTextById "Online_New" or "")
      object(cells[i]:Find "On"):SetActive(server.ServerId == chosen and state ~= "Choosing")
    end
  end
end

function view.Refresh()
  if not view.transform then return end
  view.Text("Line/State").text = LocalizationMgr.GetTextById("Online_" .. state)
  view.Text("Line/Info").text = LocalizationMgr.GetTextById(info)
  object(view.Find "Line/Lamp"):GetComponent("Image").color = lamps[state]
  local isIn = state == "Choosing" or state == "Connecting" or state == "Connected"
  object(view.Find "Line/SignIn"):SetActive(not isIn)
  object(view.Find "Line/Do"):SetActive(isIn)
  object(view.Find "Line/Do/Find"):SetActive(state == "Connected")
  if view.cell then showServers(isIn) end
end
function view.Show()
  view.Refresh()
  view.ShowName()
  IMControl.ShowTalk()
end
function view.Hide() IMControl.ShowTalk() end

-- The line has outlived the scripts of the start before.
if NetWorkManager.IsConnected then
  servers, chosen = PellSDKManager.CacheData.ServerInfoList, PellSDKManager.ServerID
  go "Connected"
  IMManager.LogIn()
end
