-- Driving by hand: with one finger, with two, and with keys, in every layout and at three frame rates. What reaches the
-- race is what the hands do, and no tap is lost.
local hud = "TrackRoot/InGameUI/HUD/"
local hands, corner = hud .. "hudRoot/", hud .. "NomalPanel/RightTopPanel/"
local left, right, drift = hands .. "hudType0/hudCtrls0/leftButton", hands .. "hudType0/hudCtrls0/RightButton",
  hands .. "DriftRoot/DriftButton"
local pads = {[-1] = hands .. "LeftCtrlPad", [1] = hands .. "RightCtrlPad"}
local stick = hands .. "hudType0/hudCtrls3/Stick"
local item, brake, lookBack = hands .. "useItemPanelCtrl/itemBtn", hands .. "BreakRoot/BreakBtn", hands .. "LookBackRoot/lookbackBtn"
local driftLeft, driftRight, braking, jumping = 0x100, 0x200, 0x400, 0x8000
local title = "GameRootView/Main/UIRoot/MainPanel/TitleView"
local facade

local function has(bit) return math.floor(controls() / bit) % 2 == 1 end
-- A word is on its way for a frame or two.
local function becomes(what, condition) waitUntil(what, condition, 0.5) end
local function steers(value) becomes("the wheel stands at " .. value, function() return steering() == value end) end

local function race(touches, duringIntro)
  setTouchScreen(touches)
  LuaSystem.GhostBattle.StartInstanceGame(0)
  waitFor(hud .. "skipButton", 40)
  if not touches then setFocused(false) end  -- the race still loads
  frames(3)
  if duringIntro then duringIntro() end
  if touches then tap(hud .. "skipButton") end
  waitFor(hud .. "NomalPanel", 10)
  facade = LuaSystem.LuaTransBase.GetSystemUIManager()
end
local function choose(layout, finger)
  waitFor(corner .. "pauseButton", 8)
  tap(corner .. "pauseButton", finger)
  waitFor(hud .. "settingPanelCtrl")
  tap(hud .. "settingPanelCtrl/Card/Driving/Layouts/Layout" .. layout, finger)
  frames(2) picture("wheel-pause-" .. layout)
  tap(hud .. "settingPanelCtrl/Card/Resume", finger)
  waitGone(hud .. "settingPanelCtrl")
  expectEqual(facade:GetGameCtrlType(), layout, "the layout that the next race begins with")
end

local picturesLeft = 1
-- The shortest tap there is, again and again.
local function tapItems(count)
  for _ = 1, count do
    giveItem(2)
    waitUntil("an item is there", function() return itemsHeld() > 0 end, 2)
    wait(0.1) if picturesLeft > 0 then picturesLeft = 0 picture "wheel-item" end
    touch(item, 2) frames(1) setFinger(2, false, pointOn(SceneObject.Find(item)))
    waitUntil("the item is used", function() return itemsHeld() == 0 end, 1)
    wait(0.1)
  end
end

-- In each layout finger 0 steers to a side, -1 or 1; finger 1 adds the drift.
local function half(side, finger, down) setFinger(finger, down, pointOn(SceneObject.Find(hud .. "NomalPanel"), 0.5 + side * 0.2, 0.55)) end
local function letGo() lift(1) lift(0) end
local button = {steer = function(side) touch(side < 0 and left or right) end, drift = function() touch(drift, 1) end, letGo = letGo}
local layouts = {
  [1] = button,
  [2] = {steer = function(side) touch(pads[side]) end, drift = function(side) touch(pads[-side], 1) end,
    letGo = function(side) lift(1) steers(100 + side * 100) lift(0) end},
  [3] = {steer = function(side) half(side, 0, true) end, drift = function(side) half(-side, 1, true) end,
    letGo = function(side) half(-side, 1, false) steers(100 + side * 100) half(side, 0, false) end},
  [4] = {steer = function(side) touch(stick) frames(2) touch(stick, 0, (side + 1) / 2, 0.5) end, drift = button.drift, letGo = letGo},
}

open("launch")
waitFor(title, 30)
race(true)

-- The start: the engine may be revved before, and a drift that is held too early begins later.
touch(hands .. "BeginEffectRoot/BeginEffectButton")
becomes("the engine revs", function() return has(0x10000) end)
lift()
waitFor(drift, 10)

for _, layout in ipairs {1, 2, 3, 4} do
  frameRate(60)
  choose(layout)
  for _, rate in ipairs {60, 30, 144} do
    frameRate(rate)
    step("layout " .. layout .. " at " .. rate)
    for _, side in ipairs {-1, 1} do
      layouts[layout].steer(side) steers(100 + side * 100)
      layouts[layout].drift(side)
      becomes("drifts to its side", function() return has(jumping) and has(side < 0 and driftLeft or driftRight)
        and not has(side < 0 and driftRight or driftLeft) end)
      layouts[layout].letGo(side) steers(100)
      becomes("drifts no more", function() return not has(jumping) end)
    end
    touch(brake) becomes("brakes", function() return has(braking) end)
    lift() becomes("brakes no more", function() return not has(braking) end)
    touch(lookBack) becomes("looks back", looksBack)
    lift() becomes("looks ahead", function() return not looksBack() end)
    tapItems(3)
  end
end

step "a script hides the stick"
BrixTouchInput.SetControlVisible("Stick", false)
expect(not SceneObject.Find(stick .. "/Thumb"):GetComponent("Image").enabled, "nothing of it is seen")
BrixTouchInput.SetControlVisible("Stick", true)

step "other controls under the thumb"
layouts[4].steer(1) steers(200)
choose(2, 1)
lift(0) steers(100)

step "a key that stays down through a pause, and one that is let go in it"
setKey("a", true) steers(0)
press "escape" frames(2) press "escape" steers(0)
press "escape" setKey("a", false) frames(2) press "escape" steers(100)

step "a second finger steers before the first is gone"
frameRate(60)
choose(1)
touch(left) steers(0)
touch(right, 1) steers(200)
lift(0) steers(200)
lift(1) steers(100)

step "a thumb slides"
touch(right) touch(drift, 1) becomes("drifts", function() return has(jumping) end)
for part = 0, 10 do touch(drift, 1, 0.5 - part * 0.12, 0.5 + part * 0.1) frames(1) end
wait(0.2) picture "wheel-sliding"
expect(has(jumping), "a thumb that slides off the drift button goes on drifting")
giveItem(2)
waitUntil("an item is there", function() return itemsHeld() > 0 end, 2)
wait(0.1) touch(item, 2) frames(2) lift(2)
waitUntil("another finger uses it meanwhile", function() return itemsHeld() == 0 end, 1)
touch(brake, 1) becomes("it slides on to the brake", function() return has(braking) end)
letGo() becomes("and lets go of all", function() return not has(jumping) and not has(braking) end)

step "to the finish"
letComputerDrive()
waitFor(hud .. "finishCountDownCtrl/rankRoot", 300)
facade:QuitInGame()
waitFor(title, 30)

step "keys"
local pause = hud .. "settingPanelCtrl"
race(false, function()  -- nobody misses the start who looks elsewhere
  setFocused(true) tap(pause .. "/Card/Resume")
  setFocused(false) frames(2) setFocused(true)
  tap(pause .. "/Card/Resume")
  press "escape" expect(SceneObject.Find(pause), "Escape pauses the introduction")
  press "return" press "return" expect(not SceneObject.Find(pause), "the return key goes on")
  picture "wheel-keys-intro"
  press "return"
end)
press "escape" expect(SceneObject.Find(pause), "and the countdown") wait(0.2)
-- A gamepad's A is also the return key.
local function holdA(down) setKey("pad a", down) setKey("return", down) frames(3) end
holdA(true) expect(not SceneObject.Find(pause) and not has(0x10000), "what ends the pause revs no engine") holdA(false)
holdA(true) expect(has(0x10000), "the next press does") holdA(false)
waitFor(drift, 10)
picture("wheel-keys")
for _, key in ipairs {"a", "left"} do
  setKey(key, true) steers(0)
  setKey(key, false) steers(100)
end
press "t" wait(0.5)
expect(SceneObject.Find(drift), "a key that means nothing leads nowhere")
setKey("d", true) setKey("j", true)
becomes("drifts to the right", function() return has(jumping) and has(driftRight) end)
press "escape" setKey("left", true) frames(2)
expectEqual(SceneObject.Find("TrackRoot/InGameUI/HUD"):GetComponent("UIManager").steer, 100, "keys drive no kart that is paused")
for _, key in ipairs {"left", "d", "j"} do setKey(key, false) end
press "escape" steers(100) expect(not has(jumping), "and what was held is over")
local byScript = SceneObject.Find(drift):GetComponent("BrixTouchButton")
byScript:OnPointerDown() wait(0.2) expect(has(jumping), "a button that a script has pressed stays down")
byScript:OnPointerUp() becomes("until it lets go", function() return not has(jumping) end)
giveItem(2)
waitUntil("an item is there", function() return itemsHeld() > 0 end, 2)
wait(0.1) press("h")
waitUntil("the item is used", function() return itemsHeld() == 0 end, 1)
local function namesDrift(name) return SceneObject.Find(drift .. "/Key/Text"):GetComponent("Text").text == name end
expect(namesDrift "J", "the controls show their keys")
setKey("pad b", true) becomes("a gamepad brakes", function() return has(braking) end) setKey("pad b", false)
expect(namesDrift "RB", "and to whoever holds a gamepad its buttons")
becomes("and lets go", function() return not has(braking) end)
setKey("r", true) becomes("a key asks for the road", function() return has(0x80000) end) setKey("r", false)
becomes("which comes out of the dark", function() return SceneObject.Find(hud .. "objFullScreenFade") end)
facade:QuitInGame()
waitFor(title, 30)
expectNoErrors()
