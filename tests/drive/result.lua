-- Whole races as a player goes through them: from the menu to the result and back, once more, against the own ghost, and
-- out of one half-way.
local main = "GameRootView/Main/UIRoot/MainPanel/"
local title, plan = main .. "TitleView", main .. "RaceView/Plan/"
local hud = "TrackRoot/InGameUI/HUD/"
local result = "TrackRoot/InGameUI/ResultView"

local function begin(kind)
  if SceneObject.Find(title) then tap(title .. "/Buttons/Race") end
  waitFor(plan .. "Start", 30) wait(0.8)
  tap(plan .. "Kind/Chips/" .. kind)
  if kind ~= 3 then tap(plan .. "Laps/Chips/1") end
  tap(plan .. "Start")
end
local function drive()
  waitFor(hud .. "NomalPanel", 60)
  letComputerDrive()
end

open("launch")
waitFor(title .. "/Buttons/Race", 30) wait(0.8)
setTouchScreen(true)
begin(1)
drive()
waitFor(hud .. "finishCountDownCtrl/rankRoot", 200)
picture "result-finish"
waitFor(result, 60) wait(0.3)
picture "result"
expect(SceneObject.Find(result .. "/Cards/Ranks/Rows").transform.childCount > 3, "everybody is in the ranking")
expect(SceneObject.Find(result .. "/Cards/Own/Goal1/Got"), "the first goal is to finish")
-- However the player holds his phone, the cards are whole and leave the driver and his kart in sight.
for _, size in ipairs {{540, 960}, {920, 1104}, {1024, 768}, {1280, 720}} do
  windowSize(size[1], size[2]) wait(0.8)
  local cards, buttons = SceneObject.Find(result .. "/Cards"), SceneObject.Find(result .. "/Next")
  local low, high = pointOn(cards, 0, 0), pointOn(cards, 1, 1)
  local kart = playersKart().transform.parent
  local function onScreen(up, x, z)
    return Camera.Main():WorldToScreenPoint(kart.position + Vector3(x or 0, up, z or 0))
  end
  local yaw = math.rad(kart.localEulerAngles.y)
  local driver, wheel = onScreen(0), onScreen(0.4, -math.sin(yaw) - math.cos(yaw), math.sin(yaw) - math.cos(yaw))
  expect(low.x >= 0 and high.x <= size[1] and high.y <= size[2] and low.y >= pointOn(buttons, 0, 1).y, "the cards are whole")
  expect(driver.x > 0 and driver.y < size[2] and (wheel.x < low.x or driver.y > high.y), "he and his last wheel are in sight")
  expect(onScreen(2.1).y < size[2], "the tallest hat is whole")
end
local rank = LuaSystem.LuaTransBase.GetRzData().ingameData.resultData.result[0].kart_rank
local coins = SceneObject.Find(result .. "/Cards/Own/Coins/Text")
expect(rank > 3 or tonumber(coins:GetComponent("Text").text) >= 40 - rank * 10, "the first three have won coins")

step "once more, and out of it half-way"
tap(result .. "/Next/Again")
waitGone(result)
waitUntil("the race begins", function()
  expect(not SceneObject.Find(main .. "RaceView"), "no menu between two races")
  return SceneObject.Find(hud .. "NomalPanel")
end, 60)
letComputerDrive()
waitFor(hud .. "NomalPanel/RightTopPanel/pauseButton", 20)
tap(hud .. "NomalPanel/RightTopPanel/pauseButton")
waitFor(hud .. "settingPanelCtrl")
local before = SceneObject.Find("TrackRoot/CarCamera").transform.position
wait(1)
expectEqual(tostring(SceneObject.Find("TrackRoot/CarCamera").transform.position), tostring(before), "a paused race")
tap(hud .. "settingPanelCtrl/Card/Quit")

amongScripts "Records.Beat('time_0_3', 60)"  -- in a race of as many laps
for _, round in ipairs {"alone, for a ghost", "against the ghost"} do
  step(round)
  begin(3)
  drive()
  waitFor(result, 300) wait(0.8)
  picture("result-" .. round:match("%a+"))
  local best = SceneObject.Find(result .. "/Cards/Own/Bests"):GetComponent("Text").text:match "[^\n]+"
  tap(result .. "/Next/Menu")
  waitFor(main .. "RaceView/Replay", 30)
  expectEqual(best, SceneObject.Find(main .. "RaceView/Courses/Cells/Track0/Best/Text"):GetComponent("Text").text, "the time to beat")
end
expectEqual(amongScripts "return Records.Clock(59.9997)", "0:59.999", "a time as the race shows it")

step "the replay"
local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
facade:SetGameCtrlType(4)
waitFor(main .. "RaceView/Replay", 30) wait(0.8)
tap(main .. "RaceView/Replay")
waitFor(hud .. "NomalPanel", 60)
waitUntil("a camera beside the road films him", function()
  return Component.ObjectOf(Camera.Main().transform).name:find "^Camera%d"
end)
expect(seenPart(playersKart()) > 2, "he is in the first picture, too") wait(0.5)
picture "result-replay"
for _, part in ipairs {"hudRoot/respawnButton", "NomalPanel/speedTextRoot", "NomalPanel/LeftTopPanel/inGameRankCtrl",
    "NomalPanel/RightTopPanel/minimapPanel", "hudRoot/roleSkillPanel/Face/panelClick", "hudRoot/roleSkillPanel/numBK"} do
  expect(not SceneObject.Find(hud .. part), "whoever watches sees no " .. part)
end
local right = SceneObject.Find(hud .. "hudRoot/hudType0/hudCtrls0/RightButton"):GetComponent "Image"
waitUntil("he is seen to steer", function() return right.sprite.name == "right_down" end)
-- He drives below a bridge, where another one waits.
for _ = 1, 3 do wait(1) expect(seenPart(playersKart()) > 2, "the film shows the kart") end
tap(hud .. "NomalPanel/RightTopPanel/pauseButton")
waitFor(hud .. "settingPanelCtrl")
expect(not SceneObject.Find(hud .. "settingPanelCtrl/Card/Driving"), "whoever watches is offered no help with steering")
picture "result-replay-pause"
tap(hud .. "settingPanelCtrl/Card/Quit")
waitFor(plan .. "Start", 30)
expectEqual(facade:GetGameCtrlType(), 4, "the player's controls after a replay")
expectNoErrors()

step "a driving test after a replay has its result, too"
press "escape"
waitFor(title) wait(0.8)
tap(title .. "/Buttons/Career")
waitFor(main .. "CareerView") wait(0.8)
tap(main .. "CareerView/Chapters/Chips/4")
press "return" press "return"  -- the keys begin at the first one
drive()
waitFor(result, 200) wait(0.8)
amongScripts "Result.of.again = function() error 'it cannot begin' end"  -- then the menu is next
tap(result .. "/Next/Again")
waitFor(main .. "CareerView", 30) wait(0.8)
press "escape"
waitFor(title) wait(0.8)

step "a ghost that cannot be saved"
local ghost = persistentFolder() .. "/rondel/own/best_0.bytes"
os.execute(("rm '%s' && mkdir '%s'"):format(ghost, ghost))
begin(3)
drive()
waitFor(result, 300) wait(0.8)
tap(result .. "/Next/Menu")
waitFor("GameRootView/Main/UIRoot/TopPanel/NoticeView", 30) wait(1)
picture "result-unsaved"

step "records that cannot be saved: they are as soon as there is room"
local records = persistentFolder() .. "/player_data_cache/1/records"
os.execute(("cd '%s' && rm *.txt && mkdir records.txt records_copy.txt"):format(records:match "^(.*)/"))
tap "GameRootView/Main/UIRoot/TopPanel/NoticeView/Card/Ok"
waitGone "GameRootView/Main/UIRoot/TopPanel/NoticeView"
amongScripts "Records.Note('unsaved', 12.5)"
waitFor "GameRootView/Main/UIRoot/TopPanel/NoticeView"
os.execute(("rmdir '%s.txt' '%s_copy.txt'"):format(records, records))
waitUntil("they are saved", function()
  local file = io.open(records .. ".txt")
  return file and file:read "*a":find('"unsaved":12.5', 1, true)
end)

step "two games on one machine: what the other one has saved stays"
local file = io.open(records .. ".txt", "w")
file:write '{"goals":{"race_9":"101"},"points":{"race_4":700},"driver":{"name":"Ann"}}' file:close()
amongScripts "Records.Reach('race_9', '010')"
local saved = io.open(records .. ".txt"):read "*a"
expect(saved:find('"race_9":"111"', 1, true) and saved:find('"race_4":700', 1, true), "both games' goals and points, not " .. saved)
expect(saved:find('"name":"Ann"', 1, true), "the name that was chosen there, not " .. saved)
local choices = records:gsub("records$", "choices.txt")
file = io.open(choices, "w")
file:write '{"worn":{"2":3,"12":7,"3":1},"thirty":true}' file:close()
amongScripts "Wear(Gear.hat, 2) Wear(Gear.kart, 1) Wear(Gear.kartSkin, 4)"
saved = io.open(choices):read "*a"
for _, choice in ipairs {'"3":1', '"thirty":true', '"11":2', '"2":1', '"12":4'} do
  expect(saved:find(choice, 1, true), choice .. " among both games' choices, not " .. saved)
end
-- Nor does a file that has lost its lines take anything from its copy.
file = io.open(records .. ".txt", "w")
file:write "{}" file:close()
amongScripts "package.loaded['logics.Records'] = nil require 'logics.Records' Records.Earn(1)"
saved = io.open(records .. ".txt"):read "*a"
expect(saved:find('"race_9":"111"', 1, true), "what the copy holds, not " .. saved)
