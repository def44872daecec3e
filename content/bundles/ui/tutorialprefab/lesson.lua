-- The first lesson, on Shell Beach: steering, braking, an item, and the drift. TutourialRoot holds its steps, Hints what the
-- player reads meanwhile, and Gates the places that some steps wait for.
local function pic(name) return asset("ui/ingameui:" .. name) end

-- Two bells for every new hint.
local function bell(note, start) return {ratio = 3, strike = 0.07, from = note, start = start, length = 0.4, decay = 0.1} end
Sounds "Lesson" {clips = {hint = {loudness = -21, bell("C5", 0), bell("G5", 0.1)}}, events = {Play_lesson_hint = {"hint"}}}

-- ---- what the player reads ----

local left, right = {look = "right", key = "Left", scale = {-1, 1, 1}}, {look = "right", key = "Right"}
local brake, item, drift = {look = "brake", key = "Brake"}, {look = "slot", key = "Item", holds = asset "ui/newskilliconatlas:nitro"},
  {look = "drift", key = "Drift"}

-- Between the ranks and the map, on an upright screen below them.
local card, uprightCard = {min = {1 / 3, 1}, max = {0.9375, 1}, inset = {-180, -316, 340, 170}},
  {anchor = "top", y = -250, w = 860, h = 170}
-- One line, and beside it the controls that it speaks of: buttons on a touch screen, otherwise keys.
local hints = {rect = {fill = true}, Canvas {sortOrder = 9, leastWidth = 900}, LocalizationRoot {}}
local function hint(name, controls, conditions)
  local width, path = #controls * 116, "Hints/" .. name .. "/Card/"
  local touch, keys = {rect = {fill = true}}, {rect = {fill = true}}
  for i, control in ipairs(controls) do
    local rect = {anchor = "left", pivot = "center", x = i * 116 - 30, w = 108, h = 108}
    touch[i] = Image("Button" .. i) {rect = rect, scale = control.scale, sprite = pic(control.look), raycastTarget = false,
      control.holds and Image "Icon" {rect = {w = 62, h = 62}, sprite = control.holds, raycastTarget = false}}
    keys[i] = Image("Key" .. i) {rect = rect, sprite = pic "keycap", raycastTarget = false,
      Label("Text", "", {DrivingKey {control = control.key}, rect = {fill = true, inset = {8, 10, 8, 0}}, fontSize = 64, bold = true,
        wrap = false, fits = true})}
  end
  hints[#hints + 1] = Object(name) {
    rect = card, upright = uprightCard, active = false, conditions, TTSoundEvent {evt = "Play_lesson_hint"},
    Image "Card" {rect = {fill = true}, sprite = ui "panel", color = paint "paper",
      TTHands {touch = ref(path .. "Touch"), keys = ref(path .. "Keys")},
      Object "Touch" (touch), Object "Keys" (keys),
      Label("Text", "", {LocalizationFormat {TextID = "Lesson_" .. name}, rect = {fill = true, inset = {width + 40, 10, 30, 10}},
        fontSize = 40, bold = true, color = paint "sea"})},
  }
end
local function after(seconds) return TTUIDisplayCondition_Time {displayTime = seconds, clickToClose = true} end
local function pressed(...) return TTUIDisplayCondition_AnyKey {touchButtonTypes = {...}, timeToClose = 0.8} end

-- Nothing to read: the race shows itself first, and an item its picture.
local function pause(name, seconds) hints[#hints + 1] = Object(name) {rect = {}, active = false, after(seconds)} end
pause("Ready", 0.4) pause("Look", 1.7)
hint("Steer", {left, right}, {pressed(TutorialKey.Key_LeftButton, TutorialKey.Key_RightButton)})
hint("Brake", {brake}, {TTUIDisplayCondition_KartState {checkSpeedLess = true, targetSpeed = 45}, after(4)})
-- Whoever misses them all still has time for his nitro before the drift.
hint("Parcels", {}, {TTUIDisplayCondition_KartState {checkKartTool = true}, after(4.5)})
hint("Use", {item}, {pressed(TutorialKey.Key_ToolButton), after(12)})
hint("Drift", {drift}, {})
hint("LetGo", {drift}, {})
hint("Boost", {}, {after(3)})
local alone = {"Yourself", "OnceMore", "NotSteered", "TooSlow", "TooEarly", "TooLate", "WrongSide"}
for _, name in ipairs(alone) do hint(name, {drift}, {}) end
hint("Win", {}, {after(5)})

-- ---- its steps ----

-- What has been explained stays on the screen. The praise for combos waits for the end: it would lie over the hints.
local shown = {ctrlAtStart = true}
local function show(...)
  for _, part in ipairs {...} do shown["show" .. part] = true end
  local now = {}
  for name, value in pairs(shown) do now[name] = value end
  return TTAction_InGameUI(now)
end
local function read(name, options)
  options = options or {}
  options.UIClips, options.SoundClips = {ref("Hints/" .. name)}, {ref("Hints/" .. name)}
  return TTState_UIDisplay(options)
end
local function hintsOf(names)
  local list = {}
  for i, name in ipairs(names) do list[i] = ref("Hints/" .. name) end
  return list
end
local function reach(gate, options)
  options = options or {}
  options.TriggerObject = ref("Gates/" .. gate)
  return TTState_TriggerPause(options)
end

-- A chain of steps, one below the other in its parent: {name, state, its effects}.
local function chain(path, plan, parent)
  for i, step in ipairs(plan) do
    local name, state, effects = unpack(step)
    if plan[i + 1] then state.fields.nextState = ref(path .. "/" .. plan[i + 1][1]) end
    parent[#parent + 1] = Object(name) {active = false, state, effects}
  end
  return parent
end
local function tips(change)
  return {ctrlAtStart = change == "start", ctrlAtEnd = change == "end", root = ref "TutourialRoot", subMission = ref "TutourialRoot/Tips"}
end

local begin = {
  {"Begin", TTState_Entry {}},
  {"Ready", read "Ready"},
  {"Steer", read("Steer", {pauseGame = true, resumeGame = true}),
    {show("LeftRightButton", "PauseButton", "RespawnButton", "SpeedValue", "RightTop"), TTAction_StartEngineSound {ctrlAtEnd = true}}},
  {"Road", reach "Drift", {TTAction_StartMission(tips "start"), TTAction_StopMission(tips "end")}},
}
-- On the way to the first drift; whoever is slow to follow them drifts all the same.
local onTheWay = {
  {"ToBend", reach "Bend"},
  {"Brake", read "Brake", show "BrakeButton"},
  {"Parcels", read "Parcels", show "ToolButton"},
  -- Whatever was in it, and whether he has met one: he gets a nitro.
  {"ToParcels", reach("Parcels", {giveTool = true, playerIdx = {0}, toolId = {3}})},
  {"Look", read "Look"},
  {"Use", read "Use"},
}
local drifts = {
  {"Drift", TTState_DriftTeaching {checkBlue = true, UIClip_HoldButton = ref "Hints/Drift", UIClip_ReleaseButton = ref "Hints/LetGo"},
    {show("DriftButton", "DriftButtonWhenStart"), TTAction_PlaySound {ctrlAtStart = true, evt = "Play_lesson_hint"}}},
  {"Boost", read "Boost"},
  {"Yourself", TTState_DriftAlone {UIClips = hintsOf(alone), line = ref "Gates/Line", rivalsLine = ref "Gates/RivalsLine", metresBack = 200,
    bendFrom = {494, 770, 880}, bendSide = {-1, 1, -1}},
    show("LookbackButton", "LeftTop")},
  {"Win", read "Win"},
}
for _, step in ipairs(drifts) do begin[#begin + 1] = step end

local states = chain("TutourialRoot", begin, {TTStateMachine {enableTutourial = true, tutourialId = 1, entry = ref "TutourialRoot/Begin",
  LoadBankNames = {"Lesson"}, subMissions = {ref "TutourialRoot/Tips"}}})
states[#states + 1] = Object "Tips" (chain("TutourialRoot/Tips", onTheWay,
  {TTStateMachine_SubMission {entry = ref "TutourialRoot/Tips/ToBend"}}))

local function gate(name, along, racer)
  local at = placeOn("shell_beach", along)
  return Object(name) {pos = at.pos, rot = at.rot, BoxCollider {isTrigger = true, center = {0, 5, 0}, size = {34, 14, 2}},
    TTTrigger {playerIdx = racer}}
end
Template "TutorialPrefab" {
  Object "TutourialRoot" (states), Object "Gates" {gate("Bend", 92), gate("Parcels", 256), gate("Drift", 414), gate("Line", 1080),
    gate("RivalsLine", 1105, 1)}, Object "Hints" (hints),
}
