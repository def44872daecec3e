-- The race HUD. Objects have the names of the fields of the HUD that they stand in.
--
-- The screen is 1080 high and at least 1440 wide (4:3); in narrower windows everything is smaller. The road lies in the
-- middle: thumbs have the lower corners, news the upper ones, and between them only the clock above and the speed below.

local function pic(name) return asset(":" .. name) end
-- A place by an object's middle, from a corner or an edge.
local function spot(anchor, x, y, w, h) return {anchor = anchor, pivot = "center", x = x, y = y, w = w, h = h or w} end

local function Pic(name, rect, look, parts, options)
  local body = with({rect = rect, sprite = look and pic(look), raycastTarget = false}, options)
  for i, part in ipairs(parts or {}) do body[i] = part end
  return Image(name)(body)
end
-- Light letters with a dark edge are read on any background.
local function Sign(name, text, rect, size, options)
  return Label(name, text, with({rect = rect, fontSize = size, bold = true, wrap = false, color = paint "white",
    outlineWidth = math.max(size / 14, 2), outlineColor = paint "ink"}, options))
end
local function Words(name, id, rect, size, options)
  return Sign(name, "", rect, size, with({LocalizationText {TextID = id}}, options))
end
-- A dark glass behind texts.
local function Glass(name, rect, parts, alpha)
  return Image(name)(with({rect = rect, sprite = pic "flat", color = paint("ink", alpha or 0.55), raycastTarget = false}, parts))
end

-- The key of a control (as in src/game/hud/DrivingKeys.def) that is drawn `size` times as large as it is shown.
local function KeyCap(control, size, rect)
  return Image "Key" {rect = rect or spot("bottomleft", 20 * size, 10 * size, 50 * size), sprite = pic "keycap", raycastTarget = false,
    Label("Text", "", {DrivingKey {control = control}, rect = {fill = true, inset = {4 * size, 5 * size, 4 * size, 0}},
      fontSize = math.floor(32 * size), bold = true, wrap = false, fits = true})}
end
local function hudCall(operation, argument) return on("HUD", "UIManager." .. operation, argument) end
-- A control; its picture with "_down" is the one under a finger. On a desktop it is a small reminder of its key. `calls` are
-- the operations of its press and its release.
local faces = {slot = true, skill = true}  -- these only darken
local function Control(name, rect, look, form, control, parts, calls)
  local touch
  if type(calls) == "string" then
    touch = Button {pressedScale = 1.08, sound = "Play_ui_click", onClick = hudCall(calls)}
  else
    touch = BrixTouchButton {
      normalSprite = pic(look), pressedSprite = pic(faces[look] and look or look .. "_down"),
      pressedColor = paint(faces[look] and "mist" or "white"),
      onDown = calls[3] and on(calls[3], calls[1]) or hudCall(calls[1]),
      onUp = calls[3] and on(calls[3], calls[2]) or calls[2] and hudCall(calls[2]) or nil,
      allowEnter = calls.slide, isSwipeIn = calls.slide,
    }
  end
  local body = {rect = rect, scale = form.scale, active = form.active, sprite = pic(look), preserveAspect = true, touch}
  for _, part in ipairs(parts or {}) do body[#body + 1] = part end
  if form.keys and control then
    body.scale = form.small / rect.w
    body[#body + 1] = KeyCap(control, rect.w / form.small)
  end
  return Image(name)(body)
end

-- ---- the hands ----

local layouts = "HUD/hudRoot/hudType0/"
local function steering()
  return {
    -- Two buttons.
    Object "hudCtrls0" {
      rect = {fill = true},
      Control("leftButton", spot("bottomleft", 144, 150, 212), "right", {scale = {-1, 1, 1}}, nil, nil,
        {"onLeftDown", "onLeftUp", slide = true}),
      Control("RightButton", spot("bottomleft", 376, 150, 212), "right", {}, nil, nil, {"onRightDown", "onRightUp", slide = true}),
    },
    Object "hudCtrls1" {rect = {fill = true}, active = false},
    -- The two halves of the screen, less what lies on them.
    Object "hudCtrls2" {
      rect = {fill = true}, active = false, HUD_Type_3 {mgr = ref "HUD", rectTrans = {
        ref "HUD/hudRoot/useItemPanelCtrl/itemBtn", ref "HUD/hudRoot/roleSkillPanel/roleSkillBtn", ref "HUD/hudRoot/BreakRoot/BreakBtn",
        ref "HUD/hudRoot/LookBackRoot/lookbackBtn",
        ref "HUD/hudRoot/respawnButton", ref "HUD/NomalPanel/RightTopPanel/pauseButton", ref "HUD/hudRoot/DriftRoot/DriftButton",
        ref "HUD/hudRoot/useItemPanelCtrl/UpDragBtn", ref "HUD/hudRoot/useItemPanelCtrl/DownDragBtn",
        ref "HUD/hudRoot/SpecialSkillRoot/SpecialSkillBtn",
        ref "HUD/hudRoot/BeginEffectRoot/BeginEffectButton", ref "HUD/hudRoot/speakerBtn", ref "HUD/hudRoot/microphoneBtn",
      }},
      -- Between the kart and the buttons, on narrow screens as well.
      Pic("Left", {anchor = {0.2, 0}, pivot = "center", x = 222, y = 495, w = 90, h = 90}, "right", nil,
        {scale = {-1, 1, 1}, color = paint("white", 0.35)}),
      Pic("Right", {anchor = {0.8, 0}, pivot = "center", x = -222, y = 495, w = 90, h = 90}, "right", nil,
        {color = paint("white", 0.35)}),
    },
    -- A stick.
    Object "hudCtrls3" {
      rect = {fill = true}, active = false,
      Pic("Stick", spot("bottomleft", 200, 190, 316), "base", {
        Pic("Thumb", spot("center", 0, 0, 164), "thumb"),
        BrixTouchJoystick {thumb = ref(layouts .. "hudCtrls3/Stick/Thumb"), thumbImage = ref(layouts .. "hudCtrls3/Stick/Thumb"),
          backGroundImage = ref(layouts .. "hudCtrls3/Stick"), isNoOffsetThumb = true, onMove = hudCall "onTouchMove",
          onMoveEnd = hudCall "onTouchMoveEnd"},
      }, {raycastTarget = true}),
    },
  }
end

-- Two arrows, one under each thumb: who holds one and presses the other drifts. They lie over the buttons of other layouts.
local function twoPads()
  local function pad(side, x, turned)
    return Pic(side .. "CtrlPad", spot(turned and "bottomleft" or "bottomright", x, 170, 264), "right", nil,
      {active = false, raycastTarget = true, scale = {turned and -1 or 1, 1, 1},
      Pic("Rim", {fill = true}, "gauge"),  -- turns red under a thumb
      BrixTouchTouchPad {isSwipeOut = true, onTouchStart = hudCall("On" .. side .. "Ctrl_TouchDown"),
        onTouchUp = hudCall("On" .. side .. "Ctrl_TouchUp")}})
  end
  return {pad("Left", 170, true), pad("Right", -170)}
end

-- Lies over the buttons of the right thumb, and presses those that it slides over. What is drifting goes on until the thumb is
-- lifted, wherever it is by then; a ring shows it.
local function slidingThumb(form)
  local x, y = form.item[1], form.item[2]
  local aside = x + (form.aside - 0.5) * 212
  local areas = {}
  for i, place in ipairs {{form.drift[1], form.drift[2], 264}, {-396, 110, 164}, {x, y, 212}, {aside, y + 106, 92}, {aside, y, 92},
      {form.second[1], form.second[2], 120}} do
    areas[i] = Object("Area" .. i) {rect = spot("bottomright", unpack(place)), TouchArea {}}
  end
  return {
    Object "driftTrailPanel" {rect = {anchor = "bottomright", w = 700, h = 760}},
    Object "specialCtrlPad" {rect = {fill = true}, BrixTouchTouchPad {isSwipeOut = true, onTouchStart = hudCall "OnSpecialCtrl_TouchDown",
      onTouchUp = hudCall "OnSpecialCtrl_TouchUp"}, areas},
  }
end

-- A clip in which an object swells: seconds and sizes in turn.
local function swelling(sizes, loop)
  return {length = sizes[#sizes - 1], loop = loop, nodes = {[""] = {scale = {x = smooth(sizes), y = smooth(sizes)}}}}
end
Clip "still" {length = 1, nodes = {}}
-- An animator's controller that rests in the state "Default", and plays the clip once for each call of the trigger.
local function OnTrigger(name, trigger, clip)
  Clip(name)(clip)
  AnimatorController(name) {parameters = {"trigger " .. trigger}, states = {{"Default", asset ":still"}, {"Called", asset(":" .. name)}},
    transitions = {{to = "Called", when = trigger}, {from = "Called", to = "Default"}}}
end

-- A ring that flickers round a button.
Clip "burning" (swelling({0, 1, 0.12, 1.07, 0.25, 1, 0.38, 1.1, 0.5, 1}, true))
AnimatorController "burning" {states = {{"Burning", asset ":burning"}}}
local function burning(name, tint, rect)
  return Pic(name, rect or {fill = true, inset = -20}, "blaze", nil,
    {color = paint(tint), active = false, Animator {controller = asset ":burning"}})
end

-- At a button that throws an item: where to. It swells while the item is held.
Clip "pointer_rest" (swelling({0, 1, 0.45, 1.15, 0.9, 1}, true))
Clip "pointer_held" (swelling({0, 1.25, 0.45, 1.4, 0.9, 1.25}, true))
AnimatorController "pointer" {parameters = {"bool press"}, states = {{"Rest", asset ":pointer_rest"}, {"Held", asset ":pointer_held"}},
  transitions = {{from = "Rest", to = "Held", when = "press", fade = 0.1}, {from = "Held", to = "Rest", when = "not press", fade = 0.1}}}

local items = "HUD/hudRoot/useItemPanelCtrl/"
local function itemPanel(form)
  local function pointer(name, x, y, beyond, turn)
    return Pic(name, {anchor = {x, y}, pivot = "center", y = beyond, w = 48, h = 32}, "arrow", {Animator {controller = asset ":pointer"}},
      {active = false, rot = {0, 0, turn or 0}})
  end
  -- They are as high as they are apart: a thumb slides from one to the other, without throwing the item on the way.
  local arrow = {pivot = "center", w = 92, h = form.keys and 92 or 106}
  return Object "useItemPanelCtrl" {
    rect = spot("bottomright", form.item[1], form.item[2], 212), scale = form.itemScale,
    UseItemPanelCtrl {
      itemBtn = ref(items .. "itemBtn"), emptyLook = ref(items .. "itemBtn/emptyLook"), SkillIconImg = ref(items .. "itemBtn/SkillIconImg"),
      itemCD = ref(items .. "itemBtn/itemCD"), itemCDProgressBar = ref(items .. "itemBtn/itemCD/itemCDProgressBar"),
      UpDragBtn = ref(items .. "UpDragBtn"), DownDragBtn = ref(items .. "DownDragBtn"), itemUpBtn = ref(items .. "UpDragBtn"),
      itemDownBtn = ref(items .. "DownDragBtn"),
      ItemBKMulti = ref(items .. "ItemBKMulti"),
      ItemBKCount = ref(items .. "ItemBKCount"), ItemCountText = ref(items .. "ItemBKCount/ItemCountText"),
      speedModeEffect = ref(items .. "speedModeEffect"), PelhamEffect = ref(items .. "itemBtn/PelhamEffect"),
      SpeedNitroIcon = asset "ui/newskilliconatlas:nitro", NpSpeedNitroIcon = pic "nonitro", NoNitroPelham = pic "nonitro",
      ToolTipObj = ref(items .. "ToolTip"), UpItemPointerAni = ref(items .. "Forwards"), DownItemPointerAni = ref(items .. "Backwards"),
      upDownItemInitHeight = arrow.h, upDownItemPressHeight = arrow.h, upDownItemInitPosY = 0, upDownItemPressPosY = 0,
    },
    Pic("speedModeEffect", {fill = true, inset = -16}, "gauge", nil, {color = paint "orange", active = false}),
    -- Several of them lie on each other.
    Pic("ItemBKMulti", {fill = true, inset = {12, -12, -12, 12}}, "slot", nil, {color = paint "mist", active = false}),
    Control("itemBtn", {fill = true}, "slot", {}, nil, {
      Pic("emptyLook", spot("center", 0, 0, 176), "noitem"),
      Pic("SkillIconImg", spot("center", 0, 0, 118), nil, nil, {color = paint("white", 0)}),
      burning("PelhamEffect", "plum", {fill = true, inset = 14}),  -- a nitro that a bad dream forbids
      Pic("itemCD", spot("center", 0, 0, 182), "veil", {
        Pic("itemCDProgressBar", {fill = true, inset = -14}, "gauge", nil, {fillMethod = FillMethod.Radial, color = paint "sun"})},
        {color = paint("ink", 0.5), active = false}),
    }, {"UseItemPanelCtrl.OnItemButtonDown", "UseItemPanelCtrl.OnItemButtonUp", "HUD/hudRoot/useItemPanelCtrl"}),
    -- Only for items that go both ways.
    pointer("Forwards", form.aside, 1, 52, 180), pointer("Backwards", form.aside, 0.5, -52),
    Control("UpDragBtn", with(arrow, {anchor = {form.aside, 1}}), "throw", {active = false}, nil,
      {form.keys and KeyCap("ItemForwards", 0.9)},
      {"UseItemPanelCtrl.OnItemUpButtonDown", "UseItemPanelCtrl.OnItemUpButtonUp", "HUD/hudRoot/useItemPanelCtrl"}),
    Control("DownDragBtn", with(arrow, {anchor = {form.aside, 0.5}}), "throwback", {active = false}, nil,
      {form.keys and KeyCap("ItemBackwards", 0.9)},
      {"UseItemPanelCtrl.OnItemDownButtonDown", "UseItemPanelCtrl.OnItemDownButtonUp", "HUD/hudRoot/useItemPanelCtrl"}),
    Image "ItemBKCount" {
      rect = spot("center", 76, -70, 66), active = false, sprite = pic "dot", color = paint "red", raycastTarget = false,
      Sign("ItemCountText", "", {fill = true}, 42)
    },
    Glass("ToolTip", {anchor = {1, 1}, pivot = {1, 0}, x = 16, y = 12, w = 252, h = 56},
      {active = false, Words("Text", "Hud_AgainAndAgain", {fill = true}, 30)}, 0.7),
    form.keys and KeyCap("Item", 1 / form.itemScale) or nil,
  }
end

local skill = "HUD/hudRoot/roleSkillPanel/"
local function skillPanel(form)
  local icons = {}
  for i = 0, 11 do icons[i + 1] = asset("ui/newskilliconatlas:skill_" .. i) end
  local button = skill .. "Face/"
  return Object "roleSkillPanel" {
    rect = spot("bottomright", form.skill[1], form.skill[2], 172), active = false, scale = form.keys and form.small / 172 or nil,
    RoleSkillPanelCtrl {
      bkPassive = ref(skill .. "bkPassive"), roleSkillBtnObject = ref(skill .. "roleSkillBtn"), wendleEffect = ref(skill .. "Fury"),
      brumblyEffect = ref(skill .. "Sugar"), bkActive = form.keys and ref(skill .. "Key") or nil,
      roleSkillIcon = ref(button .. "roleSkillIcon"), roleSkillIcons = icons,
      panelClick = ref(button .. "panelClick"),  -- also before the start, where the skill waits as well
      panelRecharge = ref(button .. "panelRecharge"), imgRecharge = ref(button .. "panelRecharge/imgRecharge"),
      textRecharge = ref(button .. "panelRecharge/textRecharge"),
      panelUse = ref(button .. "panelUse"), imgUse = ref(button .. "panelUse/imgUse"), textUse = ref(button .. "panelUse/textUse"),
      numBK = ref(skill .. "numBK"), textNum = ref(skill .. "numBK/textNum"), skillReadyEffect = ref(skill .. "ready"),
      TipObj = ref(skill .. "Tip"), TipText = ref(skill .. "Tip/TipText"), cdReadyEffect = ref(skill .. "Charged"),
    },
    burning("Charged", "sun", {fill = true, inset = -40}),  -- for a moment, when it can be used again
    Pic("ready", {fill = true, inset = -12}, "gauge", nil, {color = paint "sun", active = false}),
    -- Their fires burn round the button as long as they work.
    burning("Fury", "red"), burning("Sugar", "pink"),
    -- A skill that works by itself is no button.
    Pic("bkPassive", spot("center", 0, 0, 146), "veil", nil, {color = paint("ink", 0.6), active = false}),
    Control("roleSkillBtn", spot("center", 0, 0, 172), "skill", {}, nil, {}, {"OnRoleSkillBtnDown", "onRoleSkillBtnUp"}),
    Object "Face" {
      rect = spot("center", 0, 0, 172),
      Pic("roleSkillIcon", spot("center", 0, 0, 96)),
      Pic("panelClick", spot("center", 0, 0, 146), "veil", nil, {color = paint("ink", 0.55), active = false}),
      Pic("panelRecharge", spot("center", 0, 0, 146), nil, {
        Pic("imgRecharge", {fill = true}, "veil", nil, {fillMethod = FillMethod.Radial}), Sign("textRecharge", "", {fill = true}, 64)},
        {color = paint("ink", 0), active = false}),
      Pic("panelUse", spot("center", 0, 0, 146), nil, {
        Pic("imgUse", {fill = true, inset = -11}, "gauge", nil, {fillMethod = FillMethod.Radial, color = paint "mint"}),
        Sign("textUse", "", {fill = true}, 64)}, {color = paint("ink", 0), active = false}),
    },
    Image "numBK" {rect = spot("center", 62, -56, 54), active = false, sprite = pic "dot", color = paint "red", raycastTarget = false,
      Sign("textNum", "", {fill = true}, 36)},
    -- Between the kart and the arrows beside the item, on narrow screens as well.
    Glass("Tip", {anchor = {0.5, 1}, pivot = {1, 0}, x = form.keys and 98 or 2, y = 12, w = form.keys and 256 or 224, h = 56},
      {active = false, Sign("TipText", "", {fill = true, inset = {10, 0, 10, 0}}, 28, {fits = true})}, 0.7),
    form.keys and KeyCap("RoleSkill", 172 / form.small) or nil,  -- not on the button: the face above it darkens
  }
end

local function secondStage(form)
  local button = {normalColor = paint("white", 0), speicalSprite = pic "second", pressedSprite = pic "second_down",
    onDown = hudCall "onSpecialSkillDown", onUp = hudCall "onSpecialSkillUp"}
  return Object "SpecialSkillRoot" {rect = {fill = true},
    Image "SpecialSkillBtn" {rect = spot("bottomright", form.second[1], form.second[2], 120), color = paint("white", 0),
      BrixTouchButton(button),
      Object "SpecialSkillBtnEffect" {rect = {fill = true}, active = false,
        form.keys and KeyCap("SecondStage", 1) or burning("Fire", "plum")}}}
end

-- Only before the start: whoever drives knows them.
local function steeringKeys(form)
  local list = {}
  for i, look in ipairs {{"Left", "right", {-1, 1, 1}}, {"Right", "right"}, {"Brake", "brake"}} do
    list[i] = Object("Key" .. look[1]) {
      rect = spot("bottomleft", i * 150 + 80, 90, form.small),
      Pic("Look", {fill = true}, look[2], nil, {scale = look[3]}), KeyCap(look[1], 1)
    }
  end
  return list
end

-- Only for who is in a voice channel.
local function voice(form)
  local function button(name, look, place)
    return Image(name) {rect = spot("bottomleft", form.voice[1] + place * 108, form.voice[2], 104), active = false,
      sprite = pic(look .. "_off"), Button {pressedScale = 1.08, sound = "Play_ui_switch"}}
  end
  return {button("speakerBtn", "speaker", 0), button("microphoneBtn", "microphone", 1)}
end

local function hands(form)
  local list = {
    rect = {fill = true}, active = false, ScreenFitSelf {},
    Object "DriftRoot" {rect = {fill = true}, burning("driftAni", "orange",
      spot("bottomright", form.drift[1], form.drift[2], form.keys and form.small + 24 or 310)),
      Control("DriftButton", spot("bottomright", form.drift[1], form.drift[2], 264), "drift", form, "Drift", nil,
        {"onDriftDown", "onDriftUp"})},
    itemPanel(form), secondStage(form),
  }
  -- Nobody sees these. Keys press them, and lessons wait for that.
  if form.keys then
    for _, name in ipairs {"leftButton", "RightButton"} do list[#list + 1] = Object(name) {rect = {w = 0, h = 0}, BrixTouchButton {}} end
  end
  if not form.keys then
    list[#list + 1] = Object "BreakRoot" {rect = {fill = true},
      Control("BreakBtn", spot("bottomright", -396, 110, 164), "brake", form, nil, nil, {"onBrakeDown", "onBrakeUp"})}
    list[#list + 1] = Object "LookBackRoot" {rect = {fill = true},
      Control("lookbackBtn", spot("bottomleft", 82, 412, 124), "lookback", form, nil, nil, {"OnClickLookBack", "OnClickLookUp"})}
    list[#list + 1] = Control("respawnButton", spot("bottomleft", 214, 412, 124), "respawn", form, nil, nil, "OnReset")
    list[#list + 1] = Object "hudType0" {
      rect = {fill = true}, HUD_Type_0 {left_steer = ref(layouts .. "hudCtrls0/leftButton"),
        right_steer = ref(layouts .. "hudCtrls0/RightButton"), drift_btn = ref "HUD/hudRoot/DriftRoot/DriftButton",
        special_skill_btn = ref "HUD/hudRoot/SpecialSkillRoot/SpecialSkillBtn",
        break_btn = ref "HUD/hudRoot/BreakRoot/BreakBtn"}, steering(),
    }
    list[#list + 1] = slidingThumb(form)
    list[#list + 1] = twoPads()
    list[#list + 1] = Pic("driftTrailEffect", spot("bottomright", 0, 0, 170), "gauge", nil, {color = paint("orange", 0.8), active = false})
  end
  if form.keys then
    list[#list + 1] = Control("respawnButton", spot("bottomleft", 80, 90, 212), "respawn", {keys = true, small = 96},
      "Respawn", nil, "OnReset")
  end
  list[#list + 1] = skillPanel(form)
  list[#list + 1] = voice(form)
  list[#list + 1] = Object "BeginEffectRoot" {rect = {fill = true}, active = false,
    Control("BeginEffectButton", spot("bottomright", form.drift[1], form.drift[2], 264), "rev", form, "Start", nil,
      {"onBeginEffectDown", "onBeginEffectUp"}), form.keys and steeringKeys(form) or nil}
  return Object "hudRoot" (list)
end

-- ---- the news ----

-- Upright screens have less room beside each other, and more below: all that is to be read is larger there, and what comes
-- and goes stands below the ranks and the map.
local large = 1.35

-- Beside the player's own line in races over a network: red bars blink while answers take long.
Clip "line_good" {length = 1, loop = true, nodes = {Good = {["CanvasGroup.alpha"] = 1}, Weak = {["CanvasGroup.alpha"] = 0}}}
Clip "line_weak" {length = 0.8, loop = true,
  nodes = {Good = {["CanvasGroup.alpha"] = 0}, Weak = {["CanvasGroup.alpha"] = steps {0, 1, 0.5, 0.4}}}}
AnimatorController "line" {parameters = {"bool wifiWeak"}, states = {{"Good", asset ":line_good"}, {"Weak", asset ":line_weak"}},
  transitions = {{from = "Good", to = "Weak", when = "wifiWeak"}, {from = "Weak", to = "Good", when = "not wifiWeak"}}}
local function lineSign()
  local function bars(name, tint, alpha)
    return Pic(name, {fill = true, inset = 6}, "line", {CanvasGroup {alpha = alpha}}, {color = paint(tint)})
  end
  return Pic("wifiImg", spot("right", 28, 0, 45), "dot",
    {Animator {controller = asset ":line"}, bars("Good", "mint", 1), bars("Weak", "red", 0)}, {color = paint("ink", 0.62), active = false})
end

local rankList = "HUD/NomalPanel/LeftTopPanel/inGameRankCtrl/scrollView/content/"
-- Copied for each kart. The program shows the one background that fits.
local function rankRow()
  local fields = {RankText = ref(rankList .. "RankItem/RankText"), PlayerName = ref(rankList .. "RankItem/PlayerName"),
    wifiImg = ref(rankList .. "RankItem/wifiImg"),
    normalColor = paint "white", selfColor = paint "ink", rankOutline = 2, playerOutline = 2}
  local row = {rect = {w = 256, h = 45}, active = false, LayoutElement {preferredWidth = 256, preferredHeight = 45}}
  for _, look in ipairs {{"BKSelf", "sun", 1, "white"}, {"BKRank1", "ink", 0.62, "sun"}, {"BKRnak2", "ink", 0.62, "white"},
      {"BKRank3", "ink", 0.62, "#e59a5c"},
      {"BKRankOther", "ink", 0.62, "#a9b9d2"},
      {"BKTeamBlueSelf", "sky", 1, "white"}, {"BKTeamRedSelf", "red", 1, "white"}, {"BKTeamBlue", "sea", 0.7, "mist"},
      {"BKTeamRed", "red", 0.6, "mist"}} do
    fields[look[1]] = ref(rankList .. "RankItem/" .. look[1])
    row[#row + 1] = Image(look[1]) {rect = {fill = true}, active = false, sprite = pic "pill",
      color = paint(look[2], look[3]), raycastTarget = false,
      Image "Disc" {rect = spot("left", 23, 0, 39), sprite = pic "dot", color = paint(look[4]), raycastTarget = false}}
  end
  row[#row + 1] = RankPanelItemCtrl(fields)
  row[#row + 1] = Label("RankText", "",
    {rect = spot("left", 24, 1, 50, 45), fontSize = 29, bold = true, wrap = false, outlineColor = paint "white"})
  row[#row + 1] = Label("PlayerName", "", {
    rect = {fill = true, inset = {56, 0, 12, 0}}, fontSize = 33, bold = true, wrap = false, fits = true, color = paint "white",
    outlineColor = paint "white", alignment = TextAlign.MiddleLeft
  })
  row[#row + 1] = lineSign()
  return Object "RankItem" (row)
end

-- How far the opponent of a duel is behind or ahead.
local function distance(panel, text, tint, turn)
  return Image(panel) {rect = {fill = true}, active = false, sprite = pic "flat", color = paint(tint, 0.85), raycastTarget = false,
    Pic("Way", spot("left", 44, 0, 56, 38), "pointer", nil, {rot = {0, 0, turn}}),
    Sign(text, "", {fill = true, inset = {80, 0, 14, 0}}, 54, {fits = true})}
end

-- Pictures of one kind, from a first number on.
local function series(name, from, to)
  local list = {}
  for i = from, to do list[#list + 1] = pic(name .. i) end
  return list
end
local heads = {}
for i, name in ipairs(kartDrivers) do heads[i] = pic("head_" .. name) end

-- The points of a drift that has ended fly up to the sum, which swells as it takes them.
OnTrigger("points_fly", "fly", {length = 0.5, nodes = {[""] = {
  ["RectTransform.anchoredPosition"] = {x = smooth {0, -40, 0.5, 0}, y = smooth {0, -98, 0.5, -26}}}}})
OnTrigger("points_blink", "blink", swelling {0, 1, 0.1, 1.25, 0.4, 1})

local corner = "HUD/NomalPanel/LeftTopPanel/"
local function leftTop(form)
  return Object "LeftTopPanel" {
    rect = {anchor = "topleft", x = 20, y = -14, w = 256, h = 546}, scale = form.news, uprightScale = large,
    Object "inGameRankCtrl" {
      rect = {fill = true},
      -- There is room for the list beside the map: it is never hidden.
      RankPanelCtrl(fieldsOf(corner .. "inGameRankCtrl", {"InGameSelfRank", "thImg", content = "scrollView/content",
        RankItem = "scrollView/content/RankItem"}, {rankNum = series("rank", 1, 8)})),
      Pic("InGameSelfRank", {anchor = "topleft", w = 192, h = 152}, "rank1"),
      Pic("thImg", {anchor = "topleft", x = 104, y = -8, w = 90, h = 84}, "th", nil, {active = false}),
      Object "scrollView" {rect = {anchor = "topleft", y = -158, w = 256, h = 388},
        Object "content" {rect = {fill = true}, VerticalLayoutGroup {spacing = 4}, rankRow()}},
    },
    -- Races without a list of ranks have their own numbers in its place.
    Glass("driftModePanelCtrl", {anchor = "topleft", y = -4, w = 300, h = 216}, {
      active = false,
      DriftModePanelCtrl(fieldsOf(corner .. "driftModePanelCtrl",
        {"DrfitScoreText", "DrfitScoreSectionText", "DrfitLevelText", "DriftHightlight", DrfitSkerImg = "Way/DrfitSkerImg"})),
      Sign("DrfitScoreText", "", {anchor = "top", y = -8, w = 290, h = 84}, 78,
        {color = paint "sun", Animator {controller = asset ":points_blink"}}),
      Sign("DrfitScoreSectionText", "", {anchor = "top", x = -40, y = -98, w = 190, h = 50}, 46,
        {Animator {controller = asset ":points_fly"}}),
      -- Flares up with each new level.
      Pic("DriftHightlight", spot("top", 96, -122, 190), "rays", nil,
        {color = paint "sun", active = false, Animator {controller = asset ":burning"}}),
      Sign("DrfitLevelText", "", {anchor = "top", x = 96, y = -98, w = 90, h = 50}, 50, {color = paint "orange"}),
      Image "Way" {rect = {anchor = "bottom", y = 22, w = 260, h = 32}, sprite = pic "pill",
        color = paint("ink", 0.8), raycastTarget = false,
        Pic("DrfitSkerImg", {fill = true, inset = 5}, "bar", nil, {color = paint "orange", fillMethod = FillMethod.Horizontal})},
    }),
    Glass("checkPointPanelCtrl", {anchor = "topleft", y = -4, w = 190, h = 84}, {active = false,
      CheckPointPanelCtrl {numText = ref(corner .. "checkPointPanelCtrl/numText")},
      Pic("Flag", spot("left", 46, 0, 60), "flag"),
      Sign("numText", "x0", {anchor = "right", x = -20, w = 96, h = 84}, 66, {color = paint "sun"})}),
    Object "duelModePanelCtrl" {rect = {anchor = "topleft", y = -268, w = 256, h = 84}, active = false,
      DuelModePanelCtrl(fieldsOf(corner .. "duelModePanelCtrl",
        {"upPanel", "downPanel", upDistance = "upPanel/upDistance", downDistance = "downPanel/downDistance"})),
      distance("upPanel", "upDistance", "leaf", 180), distance("downPanel", "downDistance", "red", 0)},
  }
end

local edge = "HUD/NomalPanel/RightTopPanel/"
-- `look`: its third of the card, which glows while the goal is met.
local function goal(name, look, turned)
  return Object(name) {
    rect = {w = 416, h = 50},
    StarConditionItem(fieldsOf(edge .. "starConditionPanelCtrl/" .. name, {"starImageObj", "txtDesc", "txtProgress"})),
    Pic("Met", {fill = true, inset = look and 0 or {2, 0, 2, 0}}, look, nil,
      {color = paint("mint", 0.35), active = false, scale = {1, turned and -1 or 1, 1}}),
    Pic("Socket", spot("left", 28, 0, 44), "socket"),
    Image "starImageObj" {rect = spot("left", 28, 0, 44), active = false, sprite = pic "star", raycastTarget = false},
    Label("txtDesc", "", {rect = {fill = true, inset = {54, 0, 72, 0}}, fontSize = 27, bold = true, wrap = false, fits = true,
      color = paint "white", alignment = TextAlign.MiddleLeft}),
    Label("txtProgress", "", {rect = {fill = true, inset = {54, 0, 14, 0}}, fontSize = 29, bold = true, color = paint "sun",
      alignment = TextAlign.MiddleRight}),
  }
end

-- In races over a network: lights that run in a ring while no answer comes.
local function silence()
  local ring = {rect = spot("left", 44, 0, 10), active = false}
  for i = 0, 7 do
    local angle = math.pi / 4 * i
    ring[#ring + 1] = Pic("Light" .. i, spot("center", math.sin(angle) * 24, math.cos(angle) * 24, 15), "dot")
  end
  return Object "wifiAnimeCtrl" {rect = {anchor = "topright", y = -268, w = 392, h = 84},
    WifiAnimeCtrl(fieldsOf(edge .. "wifiAnimeCtrl", {"weakWifi", "wifiPanel"})),
    Image "wifiPanel" {rect = {fill = true}, sprite = pic "flat", color = paint("red", 0.85), raycastTarget = false, active = false,
      Words("Text", "Hud_WeakLine", {fill = true, inset = {84, 4, 14, 4}}, 38, {alignment = TextAlign.MiddleLeft})},
    Object "weakWifi" (ring)}
end

local function rightTop(form)
  return Object "RightTopPanel" {
    rect = {anchor = "topright", x = -20, y = -16, w = 400, h = 440}, scale = form.news, uprightScale = large,
    Control("pauseButton", spot("topright", -62, -62, 124), "pause", {}, nil, nil, "OnPause"),
    ExamFilmButton(spot("topright", -62, -196, 124)),
    Object "minimapPanel" {
      rect = {anchor = "topright", w = 256, h = 256},
      MiniMapCtrl(fieldsOf(edge .. "minimapPanel", {"mapImg", "headItemRoot", headItem = "headItemRoot/headItem"},
        {mapOffset = {-136, 0}})),
      RawImage "mapImg" {rect = {fill = true}, active = false, raycastTarget = false},
      Object "headItemRoot" {rect = {w = smallMap, h = smallMap},
        Object "headItem" {rect = spot("center", 0, 0, 38), active = false,
          MiniMapHeadItem(fieldsOf(edge .. "minimapPanel/headItemRoot/headItem", {"myBack", "headIcon"},
            {blueRoleRes = heads, redRoleRes = heads})),
          Pic("Rim", spot("center", 0, 0, 48), "dot", nil, {color = paint "ink"}),  -- heads are as light as the road
          Image "myBack" {rect = spot("center", 0, 0, 52), sprite = pic "dot", color = paint "sun", raycastTarget = false},
          Pic("headIcon", {fill = true}),
          Pic("WeakNet", spot("bottomright", 0, 4, 26), "hazard", nil, {active = false})}},  -- who is hardly heard
    },
    Glass("starConditionPanelCtrl", {anchor = "topright", y = -268, w = 416, h = 150}, {
      VerticalLayoutGroup {}, ContentSizeFitter {},
      StarConditionPanelCtrl(fieldsOf(edge .. "starConditionPanelCtrl",
        {"s1", "s2", "s3", s1Effect = "s1/Met", s2Effect = "s2/Met", s3Effect = "s3/Met"})), goal("s1", "flat_top"),
      goal("s2"), goal("s3", "flat_top", true)}),
    silence(),
  }
end

-- Against the clock; the last seconds look different.
local function remaining(panel, text, tint, active)
  return Image(panel) {rect = {fill = true}, active = active, sprite = pic "flat", color = tint, raycastTarget = false,
    Pic("Watch", spot("left", 36, 2, 48), "watch"),
    Sign(text, "00:00:000", {anchor = "right", x = -4, y = 2, w = 250, h = 80}, 50, {alignment = TextAlign.MiddleLeft})}
end
local lap = "HUD/NomalPanel/lapInfoObject/lapInfoPanelCtrl"
local function clock(form)
  return {
    Object "lapInfoObject" {
      rect = {anchor = "top", y = -16, w = 500, h = 128}, scale = form.news,
      upright = {anchor = "top", x = -92, y = -16, w = 500, h = 128}, uprightScale = 1,
      Object "lapInfoPanelCtrl" {rect = {anchor = "top", w = 500, h = 84},
        -- Some races have no clock, and others one that runs backwards in its place.
        Glass("Laps", {anchor = "left", w = 174, h = 84}, {}, 0.62),
        LapInfoPanelCtrl(fieldsOf(lap, {"curLap", "totalLap", bestPanel = "Best", singleBestTime = "Best/singleBestTime"})),
        Pic("Flag", spot("left", 48, 0, 56), "flag"), Sign("Stroke", "/", spot("left", 132, -2, 30, 70), 44),
        Sign("curLap", "", spot("left", 102, 2, 60, 80), 68, {color = paint "sun"}),
        Sign("totalLap", "", spot("left", 152, -4, 60, 70), 44),
        Glass("Total", {anchor = "right", w = 318, h = 84}, {
          Sign("totalCurTime", "00:00:000", {anchor = "right", x = -4, y = 2, w = 290, h = 80}, 58,
            {alignment = TextAlign.MiddleLeft, TotalTimePanelCtrl {totalTime = ref(lap .. "/Total/totalCurTime")}})}, 0.62),
        Glass("Best", {anchor = "bottom", y = -42, w = 262, h = 40}, {active = false,
          LocalLabel("Text", "Hud_Best", {
            rect = {anchor = "left", x = 16, w = 80, h = 40}, fontSize = 28, bold = true, wrap = false, color = paint "sun",
            alignment = TextAlign.MiddleLeft
          }),
          Label("singleBestTime", "", {
            rect = {anchor = "right", x = -14, w = 150, h = 40}, fontSize = 30, bold = true, wrap = false, color = paint "white",
            alignment = TextAlign.MiddleRight
          })}),
      },
    },
    Object "remainTimePanel" {rect = {anchor = "top", x = 91 * form.news, y = -16, w = 318, h = 84}, scale = form.news, active = false,
      upright = {anchor = "top", x = -1, y = -16, w = 318, h = 84}, uprightScale = 1,
      RemainTimePanelCtrl(fieldsOf("HUD/NomalPanel/remainTimePanel",
        {"normalPanel", "finalPanel", normalTime = "normalPanel/normalTime", finalTime = "finalPanel/finalTime"})),
      remaining("normalPanel", "normalTime", paint("ink", 0.62), true), remaining("finalPanel", "finalTime", paint("red", 0.9), false)},
  }
end

OnTrigger("gauge", "shine", {length = 0.4, nodes = {[""] = {
  scale = {x = smooth {0, 1, 0.1, 1.06, 0.4, 1}, y = smooth {0, 1, 0.1, 1.35, 0.4, 1}}}}})
-- The flame at its end jumps when a nitro takes from the charge.
OnTrigger("flame", "shine", swelling {0, 1, 0.12, 1.6, 0.5, 1})

local function speed(form)
  return {Object "speedTextRoot" {rect = {anchor = "bottom", y = 10, w = 460, h = 160}, scale = form.news,
    Pic("OnSlowMat", spot("bottom", -196, 106, 72), "slow", nil, {active = false}),
    Sign("speedText", "0", {anchor = "bottom", x = -44, y = 54, w = 220, h = 104}, 104, {alignment = TextAlign.MiddleRight}),
    Sign("Unit", "km/h", {anchor = "bottom", x = 128, y = 62, w = 110, h = 40}, 36, {alignment = TextAlign.MiddleLeft})},
  Object "speedNitroPanelCtrl" {
    rect = {anchor = "bottom", y = 10, w = 460, h = 160}, scale = form.news,
    SpeedNitroPanelCtrl(fieldsOf("HUD/NomalPanel/speedNitroPanelCtrl",
      {"barGreen", "barYellow", "rightBorderRT", "imgN2O", "comboPos", tmpPos = "imgN2O", effectObj = "Spark", bgAni = "Back"},
      {shineN2O = pic "flame", flyTime = 0.7})),
    Pic("Back", {anchor = "bottom", w = 460, h = 72}, "nitro_back", nil, {Animator {controller = asset ":gauge"}}),
    -- Combos fill the gauge faster: from each a flame falls into it.
    Object "comboPos" {rect = spot("bottom", 0, 760, 10)}, Pic("Spark", spot("bottom", 0, 760, 110), "flame", nil, {active = false}),
    Pic("barGreen", {anchor = "bottom", w = 460, h = 72}, "nitro_fill", nil,
      {fillMethod = FillMethod.Horizontal, fillAmount = 0, color = paint "mint"}),
    Pic("barYellow", {anchor = "bottom", w = 460, h = 72}, "nitro_fill", nil,
      {fillMethod = FillMethod.Horizontal, fillAmount = 0, color = paint "sun"}),
    -- Turns round a point far above, as the gauge does.
    Object "rightBorderRT" {rect = {anchor = "bottom", pivot = {0.5, 0.5}, y = 1044, w = 10, h = 10},
      Pic("Needle", spot("center", 0, -1018, 24, 66), "nitro_needle")},
    Pic("imgN2O", spot("bottom", 222, 62, 84), "unlit", {Animator {controller = asset ":flame"}}),
  }}
end

-- A combo's number and its reason jump in.
local function jumpIn(parts)
  local nodes = {}
  for _, part in ipairs(parts) do
    nodes[part] = {scale = {x = smooth {0, 1.9, 0.12, 0.9, 0.22, 1}, y = smooth {0, 1.9, 0.12, 0.9, 0.22, 1}}}
  end
  return {length = 0.25, nodes = nodes}
end
local combo = jumpIn {"comboObj/Fire/Flame", "comboObj/comboImg", "numObj1/numImg1", "numObj2/numImg2", "numObj3/numImg3"}
-- The program fades the number and the "times" in their last second; the fire goes with them.
combo.length, combo.nodes["comboObj/Fire"] = 3, {["CanvasGroup.alpha"] = smooth {0, 1, 2, 1, 3, 0}}
Clip "combo_show" (combo)
Clip "trick_show" (jumpIn {"skillNameImg"})
AnimatorController "combo" {states = {{"End", asset ":still"}, {"Show", asset ":combo_show"}}}
AnimatorController "trick" {states = {{"Still", asset ":still"}, {"Show", asset ":trick_show"}}}

local function slots()
  local list = {}
  for i = 1, 3 do
    list[i] = Object("numObj" .. i) {rect = {w = 90, h = 152}, active = false, Pic("numImg" .. i, spot("center", 0, 0, 112, 152), "combo0")}
  end
  return list
end

local function medal(rank) return Pic("rank" .. rank .. "Obj", {w = 280, h = 340, y = 54}, "medal" .. rank, nil, {active = false}) end
local function rating(name, id, tint) return Words(name, id, spot("bottom", 0, 30, 290, 56), 44, {color = paint(tint), active = false}) end

-- Behind the needle of the start's dial.
local function light(name, tint)
  return Pic(name, spot("bottom", 0, 128, 118), "dot", nil, {color = paint(tint, 0.8), active = false})
end

-- On what stands where the combos are: they shrink to nothing as long as it is shown, and have their size again when it goes.
local function combosGiveWay()
  return MixAnimation {AnimNodes = {
    {Type = MixAnimType.VectorScale, Node = ref "HUD/NomalPanel/Combos", Time = 1000, FromVector = {0, 0, 0}}}}
end
local function lapSign(name, text, tint)
  return Object(name) {rect = {anchor = "top", y = -176, w = 560, h = 120},
    upright = {anchor = "top", y = -600, w = 560, h = 120}, active = false, combosGiveWay(),
    Image "Band" {rect = {fill = true}, sprite = ui "button", color = paint(tint), raycastTarget = false},
    Words("Text", text, {fill = true}, 76)}
end

local combos = "HUD/NomalPanel/Combos/comboPanelCtrl"
local function middle(form)
  return {
    Object "Combos" {rect = {fill = true}, Object "comboPanelCtrl" {
      rect = {anchor = "top", y = -156, w = 560, h = 152}, scale = form.news,
      upright = {anchor = "top", y = -600, w = 560, h = 152}, uprightScale = 1,
      HorizontalLayoutGroup {alignment = TextAlign.MiddleCenter},
      ComboPanelCtrl(fieldsOf(combos, {"comboObj", "numObj1", "numObj2", "numObj3", "skillNameObj",
        skillAnim = "skillNameObj", smallComboEffect = "comboObj/Fire/Few", bigComboEffect = "comboObj/Fire/Many",
        comboImg = "comboObj/comboImg", skillNameImg = "skillNameObj/skillNameImg",
        numImg1 = "numObj1/numImg1", numImg2 = "numObj2/numImg2", numImg3 = "numObj3/numImg3"},
        {comboAnim = ref(combos), numSprite = series("combo", 0, 9), skillSprite = series("trick", 0, 8)})),
      Animator {controller = asset ":combo"},
      Object "comboObj" {rect = {w = 150, h = 152}, active = false,
        Object "Fire" {rect = spot("center", -24, 4, 110), CanvasGroup {},
          Pic("Few", spot("center", 0, 0, 170), "rays", nil,
            {color = paint("orange", 0.6), active = false, Animator {controller = asset ":burning"}}),
          Pic("Many", spot("center", 0, 0, 230), "rays", nil,
            {color = paint "sun", active = false, Animator {controller = asset ":burning"}}),
          Pic("Flame", {fill = true}, "flame")},
        Pic("comboImg", spot("center", 42, -16, 72), "times")}, slots(),
      Object "skillNameObj" {rect = {w = 150, h = 152}, active = false, Animator {controller = asset ":trick"},
        Pic("skillNameImg", spot("center", 14, 0, 132), "trick0")}}},
    lapSign("secLapObj", "Hud_SecondLap", "sea"), lapSign("lastLapObj", "Hud_LastLap", "red"),
    -- Above what tells of hits, and above the kart that is to turn.
    Object "ReversePanel" {rect = {anchor = "top", y = -106, w = 560, h = 206}, upright = {y = 150, w = 560, h = 206}, active = false,
      combosGiveWay(), Pic("Sign", {anchor = "top", w = 132, h = 132}, "uturn"),
      Words("Text", "Hud_WrongWay", {anchor = "bottom", w = 560, h = 84}, 76)},
    -- Beside the number that counts down: there the player looks, and his kart is in sight.
    Pic("beginAccumBarCtrl", {x = 330, y = 120, w = 300, h = 236}, "dial", {
      BeginAccumBarCtrl(fieldsOf("HUD/NomalPanel/beginAccumBarCtrl",
        {"AccPointRoot", "TxtNormal", "TxtGood", "TxtPerfect", "TxtBad", "YellowLight", "GreenLight", "RedLight"})),
      light("YellowLight", "sun"), light("GreenLight", "leaf"), light("RedLight", "red"),
      Object "AccPointRoot" {rect = spot("bottom", 0, 128, 10), rot = {0, 0, 117},
        Pic("Needle", {pivot = {0.5, 0.18}, w = 40, h = 112}, "dial_needle")},
      rating("TxtNormal", "Hud_StartLow", "white"), rating("TxtGood", "Hud_StartGood", "sun"),
      rating("TxtPerfect", "Hud_StartPerfect", "#8cf08a"), rating("TxtBad", "Hud_StartHigh", "#ff9a8a"),
    }, {active = false}),
  }
end

local function finish()
  local path = "HUD/finishCountDownCtrl"
  return Object "finishCountDownCtrl" {rect = {y = 150, w = 600, h = 460},
    FinishCountDownCtrl(fieldsOf(path, {"countdownRoot", "rankRoot", countDownText = "countdownRoot/countDownText",
      rank123Root = "rankRoot/rank123Root", rank1Obj = "rankRoot/rank123Root/rank1Obj",
      rank2Obj = "rankRoot/rank123Root/rank2Obj", rank3Obj = "rankRoot/rank123Root/rank3Obj", rankFinishObj = "rankRoot/rankFinishObj",
      rankNotFinishObj = "rankRoot/rankNotFinishObj"})),
    -- Beside the combos, and on upright screens below the map: whoever still drives needs to see the road, and who hits him.
    Object "countdownRoot" {rect = {x = -365, y = 158, w = 160, h = 200}, upright = {x = 420, y = 130, w = 160, h = 200}, active = false,
      Sign("countDownText", "", {fill = true}, 180, {color = paint "sun"})},
    Object "rankRoot" {rect = {fill = true}, active = false,
      Object "rank123Root" {rect = {fill = true}, active = false, medal(1), medal(2), medal(3)},
      Words("rankFinishObj", "Hud_Finish", {anchor = "bottom", y = 74, w = 600, h = 130}, 120, {color = paint "sun", active = false}),
      Words("rankNotFinishObj", "Result_Title", {anchor = "bottom", y = 74, w = 600, h = 130}, 84, {active = false})},
  }
end

-- A name over a kart.
local function nameTag()
  return Object "HudNameItem" {rect = {w = 190, h = 62, pivot = {0.5, 0}}, active = false,
    InGameHud(fieldsOf("HUD/PlayerNameParent/HudNameItem",
      {"headIcon", "nameRightObj", nameRight = "nameRightObj/nameRight", backPoint = "nameRightObj"},
      {roleRes = heads, backRes = {pic "plate", pic "plate_red", pic "plate_blue"}})),
    Image "nameRightObj" {rect = {fill = true, inset = {14, 14, 0, 6}}, sprite = pic "plate",
      color = paint("white", 0.6), raycastTarget = false,
      Label("nameRight", "", {
        rect = {fill = true, inset = {48, 0, 6, 0}}, fontSize = 28, bold = true, wrap = false, fits = true, color = paint "white",
        alignment = TextAlign.MiddleLeft
      })},
    Pic("headIcon", spot("left", 28, 4, 56)), Pic("Point", spot("bottom", 0, 4, 30, 20), "pointer", nil, {color = paint("ink", 0.6)})}
end

-- Below the kart, for one that is near and out of sight.
local function edgeTag()
  return Object "ScreenNameItem" {rect = {w = 76, h = 76}, active = false,
    InGameHud(fieldsOf("HUD/ScreenHeadRoot/ScreenNameItem", {"headIcon", "backPoint"},
      {roleRes = heads, backRes = {pic "dot", pic "dot_red", pic "dot_blue"}})),
    Pic("backPoint", {fill = true}, "dot"), Pic("headIcon", spot("center", 0, 0, 66))}
end

-- A hit: two names, and the item between them.
local function hitTip()
  local path = "HUD/skillTipHudCtrl"
  local function back(name, tint)
    return Image(name) {rect = {fill = true}, active = false, sprite = pic "pill", color = paint(tint, 0.85), raycastTarget = false}
  end
  return Object "skillTipHudCtrl" {rect = {anchor = "top", y = -310, w = 520, h = 64},
    upright = {anchor = "top", x = -108, y = -510, w = 480, h = 64}, active = false,
    SkillTipHudCtrl(fieldsOf(path, {"AtkBK", "DefBK", "attackName", "hitedName", "toolIcon"},
      {SkillQuillon = asset "ui/newskilliconatlas:skill_9"})),
    back("AtkBK", "leaf"), back("DefBK", "red"),
    Sign("attackName", "", {min = {0, 0}, max = {0.5, 1}, inset = {16, 0, 44, 0}}, 32, {alignment = TextAlign.MiddleRight, fits = true}),
    Sign("hitedName", "", {min = {0.5, 0}, max = {1, 1}, inset = {44, 0, 16, 0}}, 32, {alignment = TextAlign.MiddleLeft, fits = true}),
    Pic("toolIcon", spot("center", 0, 0, 76))}
end

-- Something flies at the player; the ring runs out as it comes.
local function warning()
  return Object "ToolTipParent" {rect = spot("bottom", 0, 240, 10),
    Object "ToolTipItem" {rect = {w = 132, h = 132}, active = false,
      Pic("Back", {fill = true}, "veil", {Pic("Image", {fill = true, inset = -8}, "gauge", nil,
        {fillMethod = FillMethod.Radial, color = paint "red"})}, {color = paint("ink", 0.6)}),
      Pic("Skill", spot("center", 0, 5, 84), "hazard")}}
end

-- Beyond the finish, above the medal.
local function record()
  return Glass("BestTimePanel", {anchor = "top", y = -30, w = 620, h = 92},
    {active = false, Words("Text", "Hud_Record", {anchor = "left", x = 34, w = 290, h = 92}, 44,
      {alignment = TextAlign.MiddleLeft, color = paint "sun"}),
    Sign("BestTimeText", "", {anchor = "right", x = -30, w = 290, h = 92}, 54, {alignment = TextAlign.MiddleRight})}, 0.62)
end

-- While the course is introduced.
OnTrigger("banner", "Show", {length = 0.4, nodes = {[""] = {scale = {x = smooth {0, 0.3, 0.25, 1.06, 0.4, 1}}}}})
local function intro(form)
  return Image "sceneNameRoot" {rect = {anchor = "top", y = -90, w = 760, h = 130}, active = false, sprite = pic "pill",
    color = paint("ink", 0.6), raycastTarget = false, Animator {controller = asset ":banner"},
    Sign("sceneName", "", {fill = true}, 84, {color = paint "sun"})},
    Image "skipButton" {rect = {anchor = "bottomright", x = -50, y = 50, w = 260, h = 96}, uprightScale = large, sprite = ui "button",
      color = paint "slate", Button {pressedScale = 0.95, sound = "Play_ui_click", onClick = hudCall "OnSkipTrackIntro"},
      LocalLabel("Text", "Hud_Skip", {fontSize = 40, bold = true, color = paint "white"}),
      form.keys and KeyCap("Skip", 1, spot("topleft", 14, -6, 76, 58)) or nil}
end

-- ---- while the race stands still ----

local pausePath = "HUD/settingPanelCtrl/Card/"
local function pauseMenu(form)
  local card = {UprightPlace {uprightScale = large}}
  local function add(part) card[#card + 1] = part end
  add(LocalLabel("Title", "Hud_Paused",
    {rect = {y = -26, w = 800, h = 90, anchor = "top"}, fontSize = 64, bold = true, color = paint "sea"}))
  -- How one drives. Keys have one layout: nothing to choose, and no gap in its place.
  local marks, driving = {}, {rect = {y = -124, w = 920, h = form.keys and 102 or 252, anchor = "top"}}
  if not form.keys then
    local row = {rect = {w = 920, h = 100, anchor = "top"}, HorizontalLayoutGroup {spacing = 14, alignment = TextAlign.MiddleCenter}}
    for i, layout in ipairs {1, 2, 3, 4} do
      local name = "Layout" .. layout
      row[#row + 1] = Image(name) {rect = {w = 218, h = 92}, sprite = ui "flat", color = paint "mist",
        Button {pressedScale = 0.96, sound = "Play_ui_click", onClick = hudCall("OnCtrl" .. layout .. "Change", true)},
        Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
        LocalLabel("Text", "Hud_Layout" .. layout, {rect = {fill = true}, fontSize = 30, bold = true})}
      marks[#marks + 1] = ref(pausePath .. "Driving/Layouts/" .. name .. "/On")
    end
    driving[1], driving[2] = Object "Layouts" (row),
      Label("ctrlDesc", "", {rect = {y = -98, w = 920, h = 46, anchor = "top"}, fontSize = 28})
  end
  driving[#driving + 1] = Object "Assist" {rect = {y = 12, w = 860, h = 80, anchor = "bottom"},
    LocalLabel("Name", "Hud_Assist", {rect = {w = 640, high = true, anchor = "left"}, fontSize = 40, alignment = TextAlign.MiddleLeft}),
    Image "Switch" {rect = {w = 76, h = 76, anchor = "right"}, sprite = ui "slot",
      Button {pressedScale = 0.95, sound = "Play_ui_switch", onClick = on("HUD/settingPanelCtrl", "SettingPanelCtrl.OnAssistClick")},
      Icon("Tick", {fill = true, inset = 8}, "tick", "leaf")}}
  add(Object "Driving" (driving))
  local function volume(name, id, y, changed, switched)
    add(Object(name .. "Row") {rect = {y = y, w = 860, h = 80, anchor = "bottom"},
      LocalLabel("Name", id, {rect = {w = 260, high = true, anchor = "left"}, fontSize = 40, alignment = TextAlign.MiddleLeft}),
      SlideBar(pausePath .. name .. "Row/" .. name, {x = -100, w = 480, h = 64, anchor = "right"},
        {max = 100, value = 100, tint = "sky", changed = on("HUD/settingPanelCtrl", "SettingPanelCtrl." .. changed)}),
      Image "Switch" {rect = {w = 76, h = 76, anchor = "right"}, sprite = ui "slot",
        Button {pressedScale = 0.95, sound = "Play_ui_switch", onClick = on("HUD/settingPanelCtrl", "SettingPanelCtrl." .. switched)},
        Object "1" {rect = {fill = true, inset = 8}, Icon("imgSelect", {fill = true}, "tick", "leaf")},
        Object "0" {Object "imgSelect" {}}}})
  end
  volume("Music", "Settings_Music", 284, "OnBGMChanged", "OnClickBGMButton")
  volume("Effects", "Settings_Effects", 192, "OnSFXChanged", "OnClickSFXButton")
  local function button(name, id, tint, x, call)
    return CardButton(name, {x = x, y = 34, w = 420, h = 116, anchor = "bottom"}, id, tint, call)
  end
  add(button("Quit", "Hud_Quit", "slate", -230, hudCall("OnQuit", true)))
  table.insert(card, 1, button("Resume", "Hud_Resume", "orange", 230, hudCall "OnResume"))  -- where the keys begin
  -- The race's goals come here from their corner, 268 below its top, and stand above the card.
  add(Object "Goals" {rect = {anchor = "top", y = 434, w = 416, h = 10}})
  return Image "settingPanelCtrl" {rect = {fill = true}, active = false, color = paint("night", 0.5),
    SettingPanelCtrl {selectObj = #marks > 0 and marks or nil, ctrlDesc = not form.keys and ref(pausePath .. "Driving/ctrlDesc") or nil,
      assistEnable = ref(pausePath .. "Driving/Assist/Switch/Tick"),
      bgmSlider = ref(pausePath .. "MusicRow/Music"), sfxSlider = ref(pausePath .. "EffectsRow/Effects"),
      bgmButton = ref(pausePath .. "MusicRow/Switch"), sfxButton = ref(pausePath .. "EffectsRow/Switch")},
    Panel("Card", {y = -104, w = 1000, h = 488 + driving.rect.h}, "paper", card),
    Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}}}
end

local function message()
  local path = "HUD/tipViewCtrl/"
  local function modal(name, parts)
    return Panel(name, {w = 900, h = 420}, "paper", {UprightPlace {uprightScale = large},
      Label("Text", "", {rect = {fill = true, inset = {50, 150, 50, 40}}, fontSize = 40}), parts})
  end
  return Image "tipViewCtrl" {rect = {fill = true}, active = false, color = paint("night", 0.4),
    TipViewCtrl {modal1 = ref(path .. "modal1"), modal2 = ref(path .. "modal2"), modal3 = ref(path .. "modal3"),
      modal1Text = ref(path .. "modal1/Text"), modal2Text = ref(path .. "modal2/Text"),
      modal3Text = ref(path .. "modal3/Text"), btnOk = ref(path .. "modal1/btnOk"), modal3Back = ref(path .. "modal3")},
    modal("modal1", {Image "btnOk" {rect = {y = 30, w = 320, h = 100, anchor = "bottom"}, sprite = ui "button", color = paint "orange",
      Button {pressedScale = 0.95, sound = "Play_ui_click"},
      Label("Caption", "OK", {fontSize = 44, bold = true, color = paint "white"})},
      Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}}}),
    modal("modal2", {}), modal("modal3", {})}
end

-- For whoever waits for the others. The line stands at the bottom, where the road before the start and the driver's face after
-- the finish are in sight.
local function waiting()
  local path = "HUD/WaitingPanel/"
  return Object "WaitingPanel" {rect = {anchor = "bottom", y = 36, w = 1000, h = 240},
    WaitingPanel {home = ref(path .. "Home"), others = ref(path .. "Others"), place = ref(path .. "Home/Place"),
      th = ref(path .. "Home/Place/Th"), time = ref(path .. "Home/Time"), names = ref(path .. "Others/Text"),
      places = series("rank", 1, 8)},
    Object "Home" {rect = {anchor = "top", w = 600, h = 130}, active = false,
      Pic("Place", {anchor = "left", x = 20, w = 164, h = 130}, "rank1",
        {Pic("Th", {anchor = "topleft", x = 89, y = -7, w = 77, h = 72}, "th")}),
      Sign("Time", "", {fill = true, inset = {200, 0, 0, 0}}, 84, {alignment = TextAlign.MiddleLeft})},
    Glass("Others", {anchor = "bottom", w = 1000, h = 84}, {active = false,
      Label("Text", "", {rect = {fill = true, inset = {30, 0, 30, 0}}, fontSize = 42, bold = true, wrap = false, fits = true,
        richText = false, color = paint "white"})}),
  }
end

-- A race with others has lost its host.
local function hostGone()
  return Image "disconnectPannel" {rect = {fill = true}, active = false, color = paint("night", 0.5),
    Panel("Card", {w = 900, h = 420}, "paper", {UprightPlace {uprightScale = large},
      LocalLabel("Text", "Together_HostGone", {rect = {fill = true, inset = {50, 160, 50, 40}}, fontSize = 40}),
      CardButton("Quit", {y = 34, w = 420, h = 116, anchor = "bottom"}, "Hud_Quit", "orange", hudCall("OnQuit", true))}),
    Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}}}
end

-- A race on a table has these in place of the pause button.
local function onTable()
  local function button(name, x, icon, tint)
    return Image(name) {rect = spot("topright", x, -74, 104), sprite = ui "button", color = paint(tint),
      Icon("Icon", {w = 56, h = 56}, icon)}
  end
  return Object "objArPanel" {rect = {fill = true}, active = false, ScreenFitSelf {}, button("objArShare", -196, "camera", "sky"),
    button("objArQuit", -76, "cross", "slate")}
end

-- When a lesson looks through another camera, or a kart was put back on the road.
local function cut()
  return Object "objFullScreenFade" {rect = {fill = true}, active = false,
    MixAnimation {AnimNodes = {
      {Type = MixAnimType.Alpha, Node = ref "HUD/objFullScreenFade/Dark", Time = 0.5, FromFloat = 1, ToFloat = 0}}},
    Image "Dark" {rect = {fill = true}, color = paint "ink", raycastTarget = false}}
end

-- ---- all of it ----

-- Heads of karts out of sight stand in a row behind the player's own kart, where no road is hidden.
local markers, uprightMarkers = {min = {0, 0}, max = {1, 0}, inset = {526, 188, 526, -236}},
  {min = {0, 0}, max = {1, 0}, inset = {540, 330, 540, -378}}

-- What lies on the lens, by the numbers of the camera's effects. Those that have a depth hang before the camera itself.
local function lens()
  local list = {rect = {fill = true}, Object "None" {active = false}}
  for name, look in pairs {Frost = {"frost", "#e4f8ff", 0.95}, Pig = {"edges", "#ff9ecb", 0.6}, Dream = {"edges", "#5b2a9a", 0.85},
      Rhino = {"edges", "#ff9a3d", 0.55}} do
    list[#list + 1] = Pic(name, {fill = true}, look[1], nil, {color = color(look[2], look[3]), active = false})
  end
  table.sort(list, function(a, b) return a.name < b.name end)
  return Object "Lens" (list)
end

-- Paint hits the view 1.25 seconds after it was thrown, covers it for two, runs down and thins out.
Clip "paint" {length = 8, nodes = {[""] = {["CanvasGroup.alpha"] = smooth {0, 1, 3.2, 1, 5, 0.55, 8, 0.2},
  pos = {y = smooth {0, 0, 3, 0, 8, -480}},
  scale = {x = smooth {1.25, 1.3, 1.4, 1}, y = smooth {1.25, 1.3, 1.4, 1, 3, 1, 8, 1.5}}}}}
AnimatorController "paint" {states = {{"Run", asset ":paint"}}}

local function hud(name, form)
  local fields = fieldsOf("HUD", {
    "hudRoot", "NomalPanel", "elephantSkillEffect", "PlayerNameParent", "ScreenHeadRoot", "objArPanel", "objFullScreenFade",
    objArShare = "objArPanel/objArShare", objArQuit = "objArPanel/objArQuit", "settingPanelCtrl", "finishCountDownCtrl", "tipViewCtrl",
    "skillTipHudCtrl", "ToolTipParent", ToolTipItem = "ToolTipParent/ToolTipItem", "BestTimePanel",
    BestTimeText = "BestTimePanel/BestTimeText", "skipButton", "sceneNameRoot", sceneName = "sceneNameRoot/sceneName", "paintRoot",
    paintUIUnit = "paintRoot/Paint",
    HudNameItem = "PlayerNameParent/HudNameItem", ScreenNameItem = "ScreenHeadRoot/ScreenNameItem",
    SpecialSkillRoot = "hudRoot/SpecialSkillRoot", SpecialSkillBtn = "hudRoot/SpecialSkillRoot/SpecialSkillBtn",
    DriftRoot = "hudRoot/DriftRoot", DriftButton = "hudRoot/DriftRoot/DriftButton", driftAni = "hudRoot/DriftRoot/driftAni",
    respawnButton = "hudRoot/respawnButton",
    SpecialSkillBtnEffect = "hudRoot/SpecialSkillRoot/SpecialSkillBtn/SpecialSkillBtnEffect", BeginEffectRoot = "hudRoot/BeginEffectRoot",
    BeginEffectButton = "hudRoot/BeginEffectRoot/BeginEffectButton",
    useItemPanelCtrl = "hudRoot/useItemPanelCtrl", roleSkillPanel = "hudRoot/roleSkillPanel", roleSkillPanelCtrl = "hudRoot/roleSkillPanel",
    roleSkillBtn = "hudRoot/roleSkillPanel/roleSkillBtn", speakerBtn = "hudRoot/speakerBtn", microphoneBtn = "hudRoot/microphoneBtn",
  })
  local function more(path, names) fieldsOf("HUD/" .. path, names, fields) end
  if not form.keys then
    more("hudRoot", {"specialCtrlPad", "driftTrailPanel", "driftTrailEffect", leftCtrlPad = "LeftCtrlPad", leftImage = "LeftCtrlPad/Rim",
      rightCtrlPad = "RightCtrlPad", rightImage = "RightCtrlPad/Rim",
      "hudType0", "BreakRoot", BreakBtn = "BreakRoot/BreakBtn", lookbackBtn = "LookBackRoot/lookbackBtn",
      leftButton = "hudType0/hudCtrls0/leftButton", RightButton = "hudType0/hudCtrls0/RightButton"})
    fields.hudCtrls = {ref(layouts .. "hudCtrls0"), ref(layouts .. "hudCtrls1"), ref(layouts .. "hudCtrls2"), ref(layouts .. "hudCtrls3")}
  end
  more("NomalPanel", {
    "LeftTopPanel", "RightTopPanel", "speedTextRoot", "speedNitroPanelCtrl", "beginAccumBarCtrl", "secLapObj", "lastLapObj",
    "ReversePanel", "lapInfoObject", "remainTimePanel", comboPanelCtrl = "Combos/comboPanelCtrl",
    speedText = "speedTextRoot/speedText", OnSlowMat = "speedTextRoot/OnSlowMat", remainTimePanelCtrl = "remainTimePanel",
    lapInfoPanelCtrl = "lapInfoObject/lapInfoPanelCtrl",
    totalTimePanel = "lapInfoObject/lapInfoPanelCtrl/Total", totalTimePanelCtrl = "lapInfoObject/lapInfoPanelCtrl/Total/totalCurTime",
  })
  more("NomalPanel/LeftTopPanel", {"inGameRankCtrl", "driftModePanelCtrl", "checkPointPanelCtrl", "duelModePanelCtrl",
    duelModePanel = "duelModePanelCtrl"})
  more("NomalPanel/RightTopPanel", {"pauseButton", "minimapPanel", "starConditionPanelCtrl", "wifiAnimeCtrl"})
  fields.speOnImg, fields.speOffImg = pic "speaker_on", pic "speaker_off"
  fields.micOnImg, fields.micOffImg = pic "microphone_on", pic "microphone_off"
  fields.examVideoPanelCtrl, fields.examVideoBtnObj = ref "HUD/examVideoPanelCtrl", ref "HUD/NomalPanel/RightTopPanel/examVideoBtnObj"
  fields.disconnectPannel = ref "HUD/disconnectPannel"
  fields.keepFree = {}
  for _, path in ipairs {"LeftTopPanel/inGameRankCtrl/scrollView", "LeftTopPanel/inGameRankCtrl/InGameSelfRank",
    "LeftTopPanel/driftModePanelCtrl", "RightTopPanel/minimapPanel", "RightTopPanel/pauseButton",
    "RightTopPanel/starConditionPanelCtrl",
    "lapInfoObject/lapInfoPanelCtrl", "remainTimePanel",
    "speedTextRoot"} do fields.keepFree[#fields.keepFree + 1] = ref("HUD/NomalPanel/" .. path) end
  for _, name in ipairs {"DriftButton", "useItemPanelCtrl", "roleSkillPanel", "BreakBtn", "lookbackBtn", "respawnButton", "leftButton",
    "RightButton", "skillTipHudCtrl", "speakerBtn", "microphoneBtn"} do fields.keepFree[#fields.keepFree + 1] = fields[name] end
  for _, tip in ipairs {"roleSkillPanel/Tip", "useItemPanelCtrl/ToolTip"} do
    fields.keepFree[#fields.keepFree + 1] = ref("HUD/hudRoot/" .. tip)
  end
  fields.screenEffects = {}
  for i, name in ipairs {"None", "None", "Frost", "None", "None", "None", "None", "Pig", "Dream", "Rhino"} do
    fields.screenEffects[i] = ref("HUD/Lens/" .. name)
  end
  if form.keys then fields.leftButton, fields.RightButton = ref "HUD/hudRoot/leftButton", ref "HUD/hudRoot/RightButton" end
  fields.rankTexture, fields.rankSelfTexture = series("rank", 1, 8), series("rank", 1, 8)
  -- As large under a finger as they are drawn; the small ones of a desktop stay small.
  local size = form.keys and form.small / 264 or 1
  fields.btnDriftPressScaler, fields.btnDriftNoPressScaler, fields.btnDriftShrinkScaler = size * 1.08, size, size * 0.8
  fields.btnCtrlPressScaler, fields.btnCtrlNoPressScaler = 1.08, 1
  Template(name) {
    rect = {fill = true}, Canvas {sortOrder = 10, leastWidth = 1440},
    Object "HUD" {
      rect = {fill = true}, active = false, UIManager(fields), AnimatorManager {}, LocalizationRoot {},
      Camera "UICamera" {enabled = false, orthographic = true},
      lens(), Pic("elephantSkillEffect", {fill = true}, "edges", nil, {color = paint("orange", 0.75), active = false}),
      Object "paintRoot" {rect = {fill = true}, RawImage "Paint" {rect = {w = 1520, h = 1140}, active = false, raycastTarget = false,
        color = paint("white", 0), PaintInGame {}, CanvasGroup {}, Animator {controller = asset ":paint"}}},
      Object "PlayerNameParent" {rect = {fill = true}, uprightScale = 1.6, active = false, nameTag()},
      Object "ScreenHeadRoot" {rect = markers, upright = uprightMarkers, uprightScale = large, active = false, edgeTag()}, hands(form),
      Object "NomalPanel" {rect = {fill = true}, active = false, ScreenFitSelf {}, leftTop(form), rightTop(form), clock(form),
        speed(form), middle(form),
        Glass("Replay", {anchor = "topleft", x = 30, y = -30, w = 232, h = 84},
          {active = false, Pic("Dot", spot("left", 44, 0, 36), "dot", nil, {color = paint "red"}),
          Words("Text", "Hud_Replay", {fill = true, inset = {74, 0, 16, 0}}, 46, {alignment = TextAlign.MiddleLeft})})},
      {intro(form)}, onTable(), warning(), hitTip(), finish(), waiting(), record(), cut(), ExamFilm(), pauseMenu(form), message(),
      hostGone(),
    },
  }
end

-- The buttons aside begin where the item's ends: a thumb that is on none of them on its way throws the item.
hud("InGameUI", {news = 1, drift = {-170, 170}, item = {-158, 446}, aside = -0.21, second = {-82, 582}, skill = {-376, 304},
  voice = {338, 412}})
hud("InGameUI_Keys", {news = 0.78, keys = true, small = 124, itemScale = 0.72, drift = {-450, 90}, item = {-94, 110}, aside = -0.22,
  second = {-94, 260}, skill = {-314, 90}, voice = {72, 220}})

-- Shown over the start, under the panels of the HUD: a picture for each second, and "Go" as the race begins.
local count = {rect = {fill = true}, active = false, Canvas {sortOrder = 9, leastWidth = 1440}, Animator {controller = asset ":countdown"}}
local seconds, go, first = {}, {}, countdownTime - 3
for i = 3, 0, -1 do
  -- On the other side of the number than the dial. Above it is the name of the course, on its gate.
  local lamps = {}
  for lamp = 1, 3 do
    lamps[lamp] = Pic("Lamp" .. lamp, {y = (2 - lamp) * 82, w = 84, h = 84}, "lamp", nil,
      {color = paint(i == 0 and "leaf" or lamp <= 4 - i and "red" or "slate")})
  end
  count[#count + 1] = Object("Count" .. i) {rect = {fill = true}, CanvasGroup {alpha = 0, blocksRaycasts = false},
    Glass("Lamps", {x = -310, y = 130, w = 104, h = 266}, lamps, 0.72),
    i > 0 and Pic("Number", {y = 130, w = 190, h = 258}, "combo" .. i) or Sign("Number", "GO!", {y = 130, w = 700, h = 260}, 230,
      {color = paint "sun"})}
  local clip, at = i > 0 and seconds or go, i > 0 and first + 3 - i or 0
  local gone = i == 1 and 60 or at + 1  -- the last second stays until the race begins
  clip["Count" .. i] = {["CanvasGroup.alpha"] = steps {-1, 0, at, 1, gone, 0}}
  clip["Count" .. i .. "/Number"] = {scale = {x = smooth {at, 1.3, at + 0.18, 1}, y = smooth {at, 1.3, at + 0.18, 1}}}
end
Clip "countdown" {length = first + 3, nodes = seconds}
Clip "go" {length = 1.2, nodes = go}
AnimatorController "countdown" {states = {{"Count", asset ":countdown"}, {"Go", asset ":go"}}}
Template "CountDown" (count)
