-- Karts on show: dressed on the turntable, in frames and in a race; and the podium after a race with others.
local menu = "GameRootView/Main/UIRoot/MainPanel/"
open "launch"
CacheDataHelper.SaveCacheData("1", "records", '{"coins":1452,"bought":{}}')
waitFor(menu .. "TitleView", 30)
waitGone "GameRootView/Main/LoadingRoot"
local function object(node) return node and Component.ObjectOf(node) end
-- An active object of this name, anywhere below.
local function below(node, name)
  for i = 0, node.childCount - 1 do
    local child = node:Child(i)
    if object(child).activeSelf then
      if object(child).name:find(name) then return child end
      local found = below(child, name)
      if found then return found end
    end
  end
end
local function wears(node, what, list)
  for _, name in ipairs(list) do expect(below(node, name), name .. " " .. what) end
end

-- ---- what is chosen is seen everywhere ----
step "dressed in frames"
tap(menu .. "TitleView/Buttons/Garage") waitFor(menu .. "GarageView/List/Cells/Kart0") wait(0.6)
tap(menu .. "GarageView/Wardrobe")
local page = menu .. "WardrobeView/"
waitFor(page .. "Frames/Cells/Driver7")
local sets = waitFor "Stage/Sets".transform
wait(1)
expectEqual(sets.childCount, SceneObject.Find(page .. "Frames/Cells").transform.childCount, "karts and drivers")
local last = sets.childCount - 1
for _, choice in ipairs {"Hat/Chips/4", "Aerial/Chips/3", "Flames/Chips/2"} do tap(page .. "Worn/" .. choice) end
wait(1)
expectEqual(SceneObject.Find(page .. "Purse/Coins/Text"):GetComponent("Text").text, "2", "coins left")
tap(page .. "Worn/Hat/Chips/2")
waitFor "GameRootView/Main/UIRoot/TopPanel/NoticeView" press "return"
for choice, isHis in pairs {["Hat/Chips/4"] = true, ["Hat/Chips/2"] = false} do
  expectEqual(SceneObject.Find(page .. "Worn/" .. choice .. "/Coins") == nil, isHis, choice .. " is his")
end
local dress = {"^Hat_3$", "^aerial_duck$", "^aerial_rod$", "^fire_mint_ui$"}
wears(sets:Child(2):Find "Exihibit", "in its frame", dress)
expect(not below(sets:Child(2):Find "Exihibit", "Top_hair") and below(sets:Child(2):Find "Exihibit", "Top_short"),
  "short hair below the headphones")
local function films(number) return object(sets:Child(number):Find "Camera").activeSelf end
picture "show-frames"
SceneObject.Find(page .. "Frames").transform.size = Vector2(460, 500)  -- so that some are out of sight
wait(0.2)
expect(films(0) and not films(last), "only frames in sight are filmed")
waitUntil("the last one is", function() drag(page .. "Frames", 0.5, 0.2, 0.5, 0.9) return films(last) end)
wait(1)
expect(films(last) and not films(0), "others, once the list has moved")
picture "show-frames-moved"
tap(page .. "Back")
waitGone "Stage/Sets"
wait(0.4) tap(menu .. "GarageView/Back") waitFor(menu .. "TitleView")  -- two taps, not a double one

step "dressed on the turntable"
LuaSystem.LuaTransBase.GetMagicShow():SetBoostOn(1, true)
wait(1)
wears(SceneObject.Find "RotRoot/KartShow".transform, "on the turntable", {"^hat_phones$", unpack(dress, 2)})
picture "show-turntable"

-- ---- fifty wishes while the models still load ----
step "fifty wishes"
local template
LuaSystem.ResourceManager.LoadPrefab("ui/wardrobe", "KartSet", function(found) template = found end)
local set = SceneObject.Instantiate(waitUntil("there is a stand", function() return template end), nil)
local stand = object(set.transform:Find "Exihibit")
local exhibit = stand:GetComponent "KartExhibit"
exhibit:UpdateKart(-1, 1, 0, 0, -1)  -- wheels without a kart wait for one
for i = 1, 50 do
  exhibit:UpdateAll(i % 9, (i * 3) % 9, i % 5, i % 4, 0, i % 5, 0, i % 3 - 1)  -- some of them do not exist
  if i % 3 == 0 then frames(1) end
end
exhibit:UpdateAll(5, 6, 1, 1, 0, 2, 0, 0)
exhibit:ActiveBoost(true)
waitUntil("all of it is there", function() return exhibit.KartEntity:IsLoadOK() and exhibit.RoleEntity:IsLoadOK() end)
frames(2)
local function count(node, name)
  local found = object(node).name:find(name) and 1 or 0
  for i = 0, node.childCount - 1 do found = found + count(node:Child(i), name) end
  return found
end
for name, wanted in pairs {["^Role_5_0$"] = 1, ["^Role_"] = 1, ["^Kart_6_0$"] = 1, ["^Kart_"] = 1, ["^suspension_2$"] = 1,
  ["^suspension_"] = 1, ["^wheel_slick$"] = 4, ["^wheel_"] = 4,
  ["^Hat_2$"] = 1, ["^Hat_%d"] = 1, ["^aerial_star$"] = 1, ["^aerial_"] = 2, ["^fire_blue_ui$"] = 2, ["^fire_"] = 2} do
  expectEqual(count(stand.transform, name), wanted, name)
end
expect(not pcall(function() exhibit.KartEntity:SetParent(exhibit.KartEntity.Body) end), "its own body carries no kart")
-- A body with another exhaust has a flame there, too.
local body
InGameResManager.LoadPrefab("AutoPrefab/KartDisplay/Kart_4_0", function(found) body = found end)
waitUntil("there is a body", function() return body end)
local exhaust = SceneObject.Instantiate(object(body.transform:Find "Boost_L"), body.transform)
exhaust.name = "Boost1"
exhibit:SetKart(4)
waitUntil("it is there", function() return exhibit.KartEntity:IsLoadOK() end)
frames(2)
expectEqual(count(stand.transform, "^fire_blue_ui$"), 3, "flames")
SceneObject.Destroy(exhaust)
-- What still loads for parts that are gone is dropped.
exhibit:UpdateAll(1, 1, 0, 2, 0, 1, 0, 1)
exhibit:DestroyModel()
wait(1)
expectEqual(stand.transform.childCount, 0, "parts left over")

step "a driver without his kart"
local told
exhibit.OnLoadAllOK = function(it) told = it end
exhibit:ShowType(false, true)
exhibit:UpdateAll(3, 3, 0, 0, 0, 0, 0, -1)
exhibit:SetAniTrigger("celebrate", "Play_ui_click")
local hips = waitUntil("he is there", function() return below(stand.transform, "^Spine$") end)
local function stands() return hips.localPosition.y > 0.3 end
local right = below(hips, "^ArmRight$")
waitUntil("he raises his hand, as he was told before", function() return right.localEulerAngles.x > 300 end, 1)
for _ = 1, 120 do expect(stands(), "he stands all the time") frames(1) end
exhibit:ShowType(false, false) frames(2)
exhibit:ShowType(false, true) frames(1)
expect(stands(), "also as soon as he is seen again")
expectEqual(told, exhibit, "the exhibit that is whole")
exhibit:ShowType(true, true) frames(2)
expect(not stands(), "he sits in his kart")
for what, wishes in pairs {SetHat = {2, 0}, SetAerial = {1, 0}, SetBoost = {1, -1}} do
  told = nil
  for _, id in ipairs(wishes) do exhibit[what](exhibit, id) end
  waitUntil("it is whole without what was taken back, " .. what, function() return told end, 1)
end
SceneObject.Destroy(set)

-- ---- in a race, and on the podium after it ----
step "dressed in a race"
startRace(0)
local kart = SceneObject.Find("TrackRoot/RealPlayer/Players/Player0").transform
local head = below(kart, "^aerial_duck$")
wears(kart, "in the race", {"^Hat_3$", "^aerial_duck$", "^aerial_rod$"})
local function lean() return math.min(head.localEulerAngles.x, 360 - head.localEulerAngles.x) end
expect(lean() < 0.1, "the antenna is at rest while the kart stands")
waitUntil("it swings as the kart speeds up", function() return lean() > 8 end)
picture "show-race"

-- As a game server tells it to the scripts.
local lost  -- a place whose racer nobody knows
local function result(count)
  amongScripts(([[
    local names, people = {"Fern", "Mika", "Pipa", "Suki", "Bram", "Gus", "Otis", "Maximiliane <b>the</b> Great"}, {4, 0, 6, 2, 1, 7, 3, 5}
    RzLuaData.WanPlayerData, RzLuaData.MatchPlayersResult, RzLuaData.MatchRankResult = {}, {infoList = {}}, {}
    RzLuaData.TeamMatchPlayersResult = {resultInfo = {teamAWin = false, playerScoreList = {}}}
    for i = 1, %d do
      RzLuaData.WanPlayerData[i] = {uid = i == %d and "?" or tostring(i), playerName = names[i], roleId = people[i], roleSkinId = 0,
        roleHatId = 10 - i,  -- the tallest ones
        kartBody = i == 5 and 999 or people[i], kartSkinId = 0, tyreId = i %% 4, teamSide = i %% 2}
      RzLuaData.MatchPlayersResult.infoList[i] = {playerUid = tostring(i), robotId = 0, index = i}
      RzLuaData.TeamMatchPlayersResult.resultInfo.playerScoreList[i] = {playerUid = tostring(i), robotId = 0, index = i}
      RzLuaData.MatchRankResult[i] = {index = i, finish = true, millisecond = 61000 + i * 700}
    end
  ]]):format(count, (lost or -1) + 1))
end
local facade = LuaSystem.LuaTransBase.GetSystemUIManager
local function podium(name, count, over)
  step("podium " .. name)
  if SceneObject.Find(menu .. "TitleView") then startRace(0) end
  result(count)
  LuaSystem.LuaTransBase.GetRzData().ingameData.inGameType = 7
  over()
  local places = waitFor "Jetty/Exhibits".transform
  waitUntil("everybody stands there", function()
    for i = 0, count - 1 do
      local it = object(places:Child(i)):GetComponent "KartExhibit"
      if i ~= lost and not (it.RoleEntity.ModelObj and it.RoleEntity:IsLoadOK() and it.KartEntity:IsLoadOK()) then return false end
    end
    return true
  end, 1)
  for i = 0, 7 do expectEqual(object(places:Child(i)).activeSelf, i < count and i ~= lost, "place " .. i) end
  wait(4)
  local rows = SceneObject.Find "ResultInGameUI/PodiumView/Rows".transform
  expectEqual(rows.childCount, count, "lines of the ranking")
  expectEqual(object(rows:Child(0):Find "Time"):GetComponent("Text").text, "1:01.700", "the winner's time")
  local names = {}
  for i = 0, count - 1 do if i ~= lost then
    local name = SceneObject.Find "ResultInGameUI/HUD/PlayerNameParent".transform:Child(i)
    local from, to = pointOn(object(name), 0, 0), pointOn(object(name), 1, 1)
    expect(from.x >= 0 and to.x <= Screen.width, "name " .. i .. " is on the screen")
    for _, other in ipairs(names) do
      local isApart = from.x >= other[2].x or to.x <= other[1].x or from.y >= other[2].y or to.y <= other[1].y
      expect(isApart, "name " .. i .. " covers no other")
    end
    names[#names + 1] = {from, to}
  end end
  -- All racers are whole at every level of pictures. Small ones tell it as well.
  local width, height, whole = Screen.width, Screen.height, 0
  windowSize(width / 2, height / 2)
  for level = 2, 0, -1 do
    facade():SetGFXQualityLevel(level) frames(2)
    local seen = seenPart(object(places))
    expect(seen > whole * 0.8, "as much of them as in finer pictures, at level " .. level)
    whole = seen
  end
  for i = 0, count - 1 do expect(i == lost or seenPart(object(places:Child(i))) > 2, "place " .. i .. " is seen") end
  facade():SetGFXQualityLevel(2)
  windowSize(width, height)
  picture("podium-" .. name)
  local cost = costOfPicture()
  expect(cost.triangles < 60000 and cost.calls < 200,
    name .. " is cheap enough: " .. cost.triangles .. " triangles, " .. cost.calls .. " draw calls")
  tap "ResultInGameUI/PodiumView/Menu"
  waitFor(menu .. "TitleView", 30)
  waitGone "GameRootView/Main/LoadingRoot"
  wait(1)
end
podium("eight", 8, function() facade():OnHandleMatchGameRaceOver(false) end)
windowSize(1024, 768) lost = 6
podium("eight-narrow", 8, function() facade():OnHandleMatchGameRaceOver(false) end)
windowSize(720, 1280) lost = nil
podium("eight-upright", 8, function() facade():OnHandleMatchGameRaceOver(false) end)
podium("pairs-upright", 4, function() facade():OnHandleTeamMatchGameRaceOver(false) end)
windowSize(1280, 720)
podium("one", 1, function() facade():OnHandleMatchGameRaceOver(true) end)
podium("teams", 8, function() facade():OnHandleTeamMatchGameRaceOver(false) end)
podium("four", 4, function() facade():OnHandleInGameRaceOverNoAward() end)
expectNoErrors()
