-- Driving by hand: with one finger, with two, and with keys, in every layout and at three frame rates. What reaches the
-- race is what the hands do, and no tap is lost.
local hud = "TrackRoot/InGameUI/HUD/"
local hands = hud .. "hudRoot/"
local left, right, drift = hands .. "hudType0/hudCtrls0/leftButton", hands .. "hudType0/hudCtrls0/RightButton", hands .. "DriftRoot/DriftButton"
local item, brake = hands .. "useItemPanelCtrl/itemBtn", hands .. "BreakRoot/BreakBtn"
local driftLeft, driftRight, braking, jumping = 0x100, 0x200, 0x400, 0x8000
local title = "GameRootView/Main/UIRoot/MainPanel/TitleView"
local facade

local function has(bit) return math.floor(controls() / bit) % 2 == 1 end
-- A word is on its way for a frame or two.
local function becomes(what, condition) waitUntil(what, condition, 0.5) end
local function steers(value) becomes("the wheel stands at " .. value, function() return steering() == value end) end

local function race(touches)
  setTouchScreen(touches)
  LuaSystem.GhostBattle.StartInstanceGame(0)
  waitFor(hud .. "skipButton", 40) frames(3)
  tap(hud .. "skipButton")
  waitFor(hud .. "NomalPanel", 10)
  facade = LuaSystem.LuaTransBase.GetSystemUIManager()
end
local function leave()
  facade:QuitInGame()
  waitFor(title, 30)
end

open("launch")
waitFor(title, 30)
race(true)

-- The start: the engine may be revved before, and a drift that is held too early begins later.
touch(hands .. "BeginEffectRoot/BeginEffectButton")
becomes("the engine revs", function() return has(0x10000) end)
lift()
waitFor(drift, 10)

for _, rate in ipairs {60, 30, 144} do
  frameRate(rate)
  step("two buttons at " .. rate)
  touch(left) steers(0)
  lift() steers(100)
  touch(right) steers(200)
  touch(drift, 1) becomes("drifts to the right", function() return has(jumping) and has(driftRight) and not has(driftLeft) end)
  lift(0) steers(100)
  lift(1) becomes("drifts no more", function() return not has(jumping) end)
  touch(brake) becomes("brakes", function() return has(braking) end)
  lift() becomes("brakes no more", function() return not has(braking) end)

  -- The shortest tap there is, again and again.
  for _ = 1, 6 do
    giveItem(2)
    waitUntil("an item is there", function() return itemsHeld() > 0 end, 2)
    wait(0.1)
    touch(item) frames(1) setFinger(0, false, pointOn(SceneObject.Find(item)))
    waitUntil("the item is used", function() return itemsHeld() == 0 end, 1)
    wait(0.1)
  end
end

frameRate(60)
local function choose(layout)
  waitFor(hud .. "NomalPanel/RightTopPanel/pauseButton", 8)
  tap(hud .. "NomalPanel/RightTopPanel/pauseButton")
  waitFor(hud .. "settingPanelCtrl")
  local time = controls()
  tap(hud .. "settingPanelCtrl/Card/Layouts/Layout" .. layout)
  frames(2) picture("wheel-pause-" .. layout)
  tap(hud .. "settingPanelCtrl/Card/Resume")
  waitGone(hud .. "settingPanelCtrl")
end

step "the halves of the screen"
choose(3)
local view = SceneObject.Find(hud .. "NomalPanel")
local function half(x, finger) setFinger(finger, true, pointOn(view, x, 0.55)) end
half(0.3, 0) steers(0)
half(0.7, 1) becomes("both drift to the side of the first", function() return has(jumping) and has(driftLeft) end)
setFinger(1, false, pointOn(view, 0.7, 0.55)) steers(0)
setFinger(0, false, pointOn(view, 0.3, 0.55)) steers(100)
becomes("drifts no more", function() return not has(jumping) end)

step "the stick"
choose(4)
local stick = hands .. "hudType0/hudCtrls3/Stick"
touch(stick) frames(2)
touch(stick, 0, 1, 0.5) steers(200)
touch(stick, 0, 0, 0.5) steers(0)
lift() steers(100)
choose(1)
leave()

step "keys"
race(false)
waitFor(drift, 10)
picture("wheel-keys")
for _, key in ipairs {"a", "left"} do
  setKey(key, true) steers(0)
  setKey(key, false) steers(100)
end
setKey("d", true) setKey("j", true)
becomes("drifts to the right", function() return has(jumping) and has(driftRight) end)
setKey("j", false) setKey("d", false) steers(100)
giveItem(2)
waitUntil("an item is there", function() return itemsHeld() > 0 end, 2)
wait(0.1) press("h")
waitUntil("the item is used", function() return itemsHeld() == 0 end, 1)
leave()
expectNoErrors()
