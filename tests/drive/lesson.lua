-- The first lesson, as a beginner takes it: once with his fingers and once with the keys. He waits, touches beside the
-- button and lets go of drifts too early. Then he leaves it at every step, and the next race is like any other.
local main, hud, lesson = "GameRootView/Main/UIRoot/MainPanel/", "TrackRoot/InGameUI/HUD/", "TrackRoot/TutorialPrefab/"
local hands, corner, menu = hud .. "hudRoot/", hud .. "NomalPanel/RightTopPanel/", hud .. "settingPanelCtrl"
local buttons = {left = "hudType0/hudCtrls0/leftButton", right = "hudType0/hudCtrls0/RightButton", brake = "BreakRoot/BreakBtn",
  item = "useItemPanelCtrl/itemBtn", drift = "DriftRoot/DriftButton"}
local letters = {left = "left", right = "d", brake = "s", item = "h", drift = "j"}
local fingers = {left = 0, right = 0, brake = 1, item = 2, drift = 3}

local touches  -- whether he has a touch screen
local function hold(what) if touches then touch(hands .. buttons[what], fingers[what]) else setKey(letters[what], true) end end
local function letGo(what) if touches then lift(fingers[what]) else setKey(letters[what], false) frames(2) end end
local function press(what) hold(what) wait(0.2) letGo(what) end

local function says(hint) return SceneObject.Find(lesson .. "Hints/" .. hint) ~= nil end
local function clock()
  local minutes, seconds, rest = SceneObject.Find(hud
    .. "NomalPanel/lapInfoObject/lapInfoPanelCtrl/Total/totalCurTime"):GetComponent("Text").text:match "(%d+):(%d+):(%d+)"
  return minutes * 60 + seconds + rest / 1000
end
-- Seconds of the race in one second.
local function pace() frames(2) local before = clock() wait(1) return clock() - before end
local function standsStill(why) expect(pace() == 0, "the race stands still " .. why) end

local function begin(withTouches)
  touches = withTouches
  setTouchScreen(touches)
  tap(main .. "CareerView/Lesson")
  waitFor(lesson .. "TutourialRoot/Steer", 40)
end
-- Follows the road, and between the bends whatever `isDone` does.
local function follow(isDone, limit)
  local side
  driveByHand("shell_beach", function(turn)
    if side then letGo(side) end
    side = turn < 0 and "left" or turn > 0 and "right" or nil
    if side then hold(side) end
  end, isDone, limit or 60)
end
-- ---- its hints, and what he does about them: wrong things first ----

local steps = {
  {"Steer", function()
    standsStill "until he steers"
    if touches then touch(lesson .. "Hints/Steer", 0) wait(0.3) lift(0) else setKey("h", true) wait(0.3) setKey("h", false) end
    standsStill "after another button"
    tap(corner .. "pauseButton") waitFor(menu)
    expect(not SceneObject.Find(menu .. "/Card/Driving"), "the lesson has its own controls, and helps with steering in any case")
    tap(menu .. "/Card/Resume") waitGone(menu)
    standsStill "after a look at the menu"
    press "left"
    waitGone(lesson .. "Hints/Steer", 1)
  end},
  {"Brake", function()
    press "right"
    expect(says "Brake", "he does not brake yet")
    hold "brake" waitGone(lesson .. "Hints/Brake", 3) letGo "brake"
  end},
  {"Parcels", function()
    setFocused(false) frames(10) setFocused(true)
    expect(pace() > 0.95, "the race goes on while nobody looks")
  end},
  {"Use", function()
    expectEqual(itemsHeld(), 1, "nitros")
    wait(0.6) press "item"
    waitUntil("the nitro burns", function() return itemsHeld() == 0 end, 1)
    -- He brakes into the next bend, where the lesson stops him, and lets go only then.
    local kart = SceneObject.Find("TrackRoot/RealPlayer/Players/Player0").transform
    follow(function() return kart.position.x < -200 end)
    hold "brake"
  end},
  {"Drift", function()
    letGo "brake"
    standsStill "until he drifts"
    press "item"
    standsStill "after another button"
    hold "drift" wait(0.4) letGo "drift"
    expect(says "Drift", "he has let go too early")
    standsStill "until he holds it again"
    hold "drift"
  end},
  {"LetGo", function() standsStill "until he lets go" letGo "drift" end},
  {"Boost", function() end},
  {"Yourself", function()
    local kart = SceneObject.Find("TrackRoot/RealPlayer/Players/Player0").transform
    local yaw, rest = kart.localEulerAngles.y, 0
    -- Drifts where the road bends, as long as `enough` does not say otherwise, until `isDone`.
    local function driftUntil(isDone, enough)
      follow(function()
        local turned = math.abs((kart.localEulerAngles.y - yaw + 540) % 360 - 180)
        yaw, rest = kart.localEulerAngles.y, rest - 1
        if rest < 0 and turned > 0.7 then
          rest = 10
          hold "drift" waitUntil("he has held it long enough", enough, 3) letGo "drift"
        end
        return isDone()
      end)
    end
    press "drift"
    expect(says "NotSteered", "without the wheel there is no drift")
    driftUntil(function() return says "TooEarly" end, function() return true end)
    -- He does not try again: there is no way round it.
    local function isHome() return kart.position.x > 30 and kart.position.z > -100 and kart.position.z < 0 end
    follow(isHome) follow(function() return not isHome() end)
    expect(says "TooEarly", "he is put back, and still reads why")
    driftUntil(function() return says "Win" end, function() return math.floor(kartStatus() / 0x80) % 2 == 1 end)
  end},
  {"Win", function() end},
}
-- Drives on until the hint of a step is there.
local function arrive(hint, who)
  step("the lesson with " .. who .. ": " .. hint)
  follow(function() return says(hint) end)
  wait(0.3)
end

-- The first start offers it, and no other one.
forgetLesson()
open("launch")
waitFor("LessonView", 30) wait(0.5)
picture "lesson-offer"
tap "LessonView/Card/Later" waitGone "LessonView"
LuaSystem.LuaTransBase.Destory()
waitGone(main .. "TitleView") waitFor(main .. "TitleView", 30) wait(1.5)
expect(not SceneObject.Find "LessonView", "nobody is asked twice")
tap(main .. "TitleView/Buttons/Career")
waitFor(main .. "CareerView") wait(0.8)

for _, who in ipairs {"fingers", "keys"} do
  begin(who == "fingers")
  for _, one in ipairs(steps) do
    arrive(one[1], who)
    picture("lesson-" .. who .. "-" .. one[1]:lower())
    one[2]()
  end
  follow(function() return not SceneObject.Find(hud .. "hudRoot") end, 90)
  waitFor("TrackRoot/InGameUI/ResultView", 30) wait(2)
  picture("lesson-" .. who .. "-result")
  expectEqual(nameInRank(1), "Rookie", "the winner")
  tap "TrackRoot/InGameUI/ResultView/Next/Menu"
  waitFor(main .. "CareerView", 30) wait(0.8)
end

-- ---- left at every step; then a race like any other ----

local function leave()
  tap(corner .. "pauseButton") waitFor(menu) tap(menu .. "/Card/Quit")
  waitFor(main .. "CareerView", 30) wait(0.8)
end
for last, one in ipairs(steps) do
  begin(true)
  for i = 1, last do
    arrive(steps[i][1], "fingers, left at " .. one[1])
    if i < last then steps[i][2]() end
  end
  leave()
  lift(fingers.brake) lift(fingers.drift)
  tap(main .. "CareerView/Road/Cells/Race1/Card")
  waitFor(hud .. "skipButton", 40) frames(3) tap(hud .. "skipButton")
  waitFor(hands .. buttons.drift, 20) wait(0.5)
  for what, path in pairs(buttons) do expect(SceneObject.Find(hands .. path), what .. " is there after " .. one[1]) end
  expect(math.abs(pace() - 1) < 0.05, "time runs at full speed after " .. one[1])
  leave()
end

-- The whole program begins anew in the middle of a pause.
begin(true)
LuaSystem.LuaTransBase.Destory()
waitGone(lesson .. "TutourialRoot") waitFor(main .. "TitleView", 30) wait(1)
tap(main .. "TitleView/Buttons/Career")
waitFor(main .. "CareerView") wait(0.8)

-- The computer drives, and the step after that is missing: the player gets the wheel back.
begin(false)
local road, gates = Component.ObjectOf(SceneObject.Find(lesson .. "TutourialRoot").transform:Find "Road"),
  SceneObject.Find(lesson .. "Gates").transform
local computer, step = road:AddComponent "TTAction_AIManaged", road:GetComponent "TTState_TriggerPause"
computer.ctrlAtStart, computer.isManaged, step.nextState, step.TriggerObject = true, true, nil, Component.ObjectOf(gates:Find "Bend")
wait(1)
setStick(-1) waitGone(lesson .. "Hints/Steer", 1) setStick(0)
waitFor(lesson .. "TutourialRoot/Road", 2) waitGone(lesson .. "TutourialRoot/Road", 10)
hold "brake" wait(2)
local kart = SceneObject.Find("TrackRoot/RealPlayer/Players/Player0").transform
local x, z = kart.position.x, kart.position.z
wait(0.5) letGo "brake"
expect(math.abs(kart.position.x - x) + math.abs(kart.position.z - z) < 8, "he can brake")
leave()

-- A player who stops after his boost loses, and gets out all the same.
begin(false)
for i = 1, #steps - 1 do
  arrive(steps[i][1], "a loser")
  steps[i][2]()
end
hold "brake"
waitFor("TrackRoot/InGameUI/ResultView", 200) wait(2)
letGo "brake"
picture "lesson-lost"
expectEqual(nameInRank(2), "Rookie", "the loser")
for _, one in ipairs(steps) do expect(not says(one[1]), "no hint lies over the result") end
tap "TrackRoot/InGameUI/ResultView/Next/Menu"
waitFor(main .. "CareerView", 30)
expectNoErrors()
