-- The race HUD. Objects have the names of the fields of the HUD that they stand in.
--
-- The screen is 1080 high and at least 1440 wide (4:3). The road lies in the middle: thumbs have the lower corners, news
-- the upper ones, and between them only the clock above and the speed below.

local function pic(name) return asset(":" .. name) end
-- A place by an object's middle, from a corner or an edge.
local function spot(anchor, x, y, w, h) return {anchor = anchor, pivot = "center", x = x, y = y, w = w, h = h or w} end

local function Pic(name, rect, look, parts, options)
  local body = {rect = rect, sprite = look and pic(look), raycastTarget = false}
  for key, value in pairs(options or {}) do body[key] = value end
  for i, part in ipairs(parts or {}) do body[i] = part end
  return Image(name)(body)
end
-- Light letters with a dark edge are read on any background.
local function Sign(name, text, rect, size, options)
  local o = {rect = rect, fontSize = size, bold = true, wrap = false, color = paint "white", outlineWidth = math.max(size / 14, 2), outlineColor = paint "ink"}
  for key, value in pairs(options or {}) do o[key] = value end
  return Label(name, text, o)
end
local function Words(name, id, rect, size, options)
  local o = {LocalizationText {TextID = id}}
  for key, value in pairs(options or {}) do o[key] = value end
  return Sign(name, "", rect, size, o)
end
-- A dark glass behind texts.
local function Glass(name, rect, parts, alpha)
  local body = {rect = rect, sprite = pic "flat", color = paint("ink", alpha or 0.55), raycastTarget = false}
  for key, part in pairs(parts) do body[key] = part end
  return Image(name)(body)
end

-- The key of a control that is drawn `size` times as large as it is shown.
local function KeyCap(key, size)
  return Image "Key" {rect = spot("bottomleft", 20 * size, 10 * size, 50 * size), sprite = pic "keycap", raycastTarget = false,
    Label("Text", key, {rect = {fill = true, inset = {0, 5 * size, 0, 0}}, fontSize = math.floor(32 * size), bold = true})}
end
-- A control; its picture with "_down" is the one under a finger. On a desktop it is a small reminder of its key.
local function Control(name, rect, look, form, key, parts)
  local body = {rect = rect, scale = form.scale, sprite = pic(look), Button {pressedScale = 1.08, pressedTint = paint "white"}}
  for _, part in ipairs(parts or {}) do body[#body + 1] = part end
  if form.keys and key then
    body.scale = form.small / rect.w
    body[#body + 1] = KeyCap(key, rect.w / form.small)
  end
  return Image(name)(body)
end

-- ---- the hands ----

local function steering()
  return {
    Object "hudCtrls0" {
      rect = {fill = true},
      Control("leftButton", spot("bottomleft", 144, 150, 212), "right", {scale = {-1, 1, 1}}), Control("RightButton", spot("bottomleft", 376, 150, 212), "right", {}),
    },
    Object "hudCtrls3" {
      rect = {fill = true}, active = false,
      Pic("Stick", spot("bottomleft", 200, 190, 316), "base", {Pic("Thumb", spot("center", 0, 0, 164), "thumb")}, {raycastTarget = true}),
    },
  }
end

local function itemPanel(form)
  return Object "useItemPanelCtrl" {
    rect = spot("bottomright", form.item[1], form.item[2], 212), scale = form.itemScale,
    Pic("NextItem", spot("center", -164, 54, 120), "slot", {Pic("Icon", spot("center", 0, 0, 68))}),
    Control("itemBtn", {fill = true}, "slot", {}, nil, {
      Pic("SkillIconImg", spot("center", 0, 0, 118)),
      Pic("itemCD", spot("center", 0, 0, 182), "veil", {
        Pic("itemCDProgressBar", {fill = true, inset = -14}, "gauge", nil, {fillMethod = FillMethod.Radial, color = paint "sun"})}, {color = paint("ink", 0.5), active = false}),
      Pic("UpDragBtn", spot("center", 0, 76, 58, 32), "throw"), Pic("DownDragBtn", spot("center", 0, -76, 58, 32), "throw", nil, {rot = {0, 0, 180}}),
    }),
    Image "ItemBKCount" {
      rect = spot("center", 76, -70, 66), sprite = pic "dot", color = paint "red", raycastTarget = false, Sign("ItemCountText", "", {fill = true}, 42)
    },
    form.keys and KeyCap("H", 1 / form.itemScale) or nil,
  }
end

local function skillPanel(form)
  return Object "roleSkillPanel" {
    rect = spot("bottomright", form.skill[1], form.skill[2], 172),
    Control("roleSkillBtn", spot("center", 0, 0, 172), "skill", form, "I", {
      Pic("roleSkillIcon", spot("center", 0, 0, 96)),
      Pic("panelRecharge", spot("center", 0, 0, 146), "veil", {
        Pic("imgRecharge", {fill = true, inset = -11}, "gauge", nil, {fillMethod = FillMethod.Radial, color = paint "mint"}), Sign("textRecharge", "", {fill = true}, 64)},
        {color = paint("ink", 0.55), active = false}),
    }),
  }
end

-- Only before the start: whoever drives knows them.
local function steeringKeys(form)
  local list = {}
  for i, look in ipairs {{"A", "right", {-1, 1, 1}}, {"D", "right"}, {"S", "brake"}} do
    list[i] = Object("Key" .. look[1]) {
      rect = spot("bottomleft", i * 150 - 60, 90, form.small), Pic("Look", {fill = true}, look[2], nil, {scale = look[3]}), KeyCap(look[1], 1)
    }
  end
  return list
end

local function hands(form)
  local list = {
    rect = {fill = true},
    Object "DriftRoot" {rect = {fill = true}, Control("DriftButton", spot("bottomright", form.drift[1], form.drift[2], 264), "drift", form, "J")},
    Object "BeginEffectRoot" {rect = {fill = true}, active = false,
      Control("BeginEffectButton", spot("bottomright", form.drift[1], form.drift[2], 264), "rev", form, "F"), form.keys and steeringKeys(form) or nil},
    itemPanel(form), skillPanel(form),
  }
  if not form.keys then
    list[#list + 1] = Object "BreakRoot" {rect = {fill = true}, Control("BreakBtn", spot("bottomright", -396, 110, 164), "brake", form)}
    list[#list + 1] = Control("lookbackBtn", spot("bottomleft", 82, 412, 124), "lookback", form)
    list[#list + 1] = Control("respawnButton", spot("bottomleft", 214, 412, 124), "respawn", form)
    list[#list + 1] = Object "hudType0" {rect = {fill = true}, steering()}
  end
  return Object "hudRoot" (list)
end

-- ---- the news ----

-- Copied for each kart. The program shows the one background that fits.
local function rankRow()
  local row = {rect = {w = 256, h = 45}, active = false, LayoutElement {preferredWidth = 256, preferredHeight = 45}}
  for _, look in ipairs {{"BKSelf", "sun", 1, "white"}, {"BKRank1", "ink", 0.62, "sun"}, {"BKRnak2", "ink", 0.62, "white"}, {"BKRank3", "ink", 0.62, "#e59a5c"},
    {"BKRankOther", "ink", 0.62, "#a9b9d2"},
    {"BKTeamBlueSelf", "sky", 1, "white"}, {"BKTeamRedSelf", "red", 1, "white"}, {"BKTeamBlue", "sea", 0.7, "mist"}, {"BKTeamRed", "red", 0.6, "mist"}} do
    row[#row + 1] = Image(look[1]) {rect = {fill = true}, active = false, sprite = pic "pill", color = paint(look[2], look[3]), raycastTarget = false,
      Image "Disc" {rect = spot("left", 23, 0, 39), sprite = pic "dot", color = paint(look[4]), raycastTarget = false}}
  end
  row[#row + 1] = Label("RankText", "", {rect = spot("left", 23, 1, 45), fontSize = 33, bold = true, wrap = false})
  row[#row + 1] = Label("PlayerName", "", {
    rect = {fill = true, inset = {56, 0, 12, 0}}, fontSize = 33, bold = true, wrap = false, color = paint "white", alignment = TextAlign.MiddleLeft
  })
  return Object "RankItem" (row)
end

-- How far the opponent of a duel is behind or ahead.
local function distance(panel, text, tint, turn)
  return Image(panel) {rect = {fill = true}, active = false, sprite = pic "flat", color = paint(tint, 0.85), raycastTarget = false,
    Pic("Way", spot("left", 44, 0, 56, 38), "pointer", nil, {rot = {0, 0, turn}}), Sign(text, "", {fill = true, inset = {76, 0, 12, 0}}, 54)}
end

local function leftTop(form)
  return Object "LeftTopPanel" {
    rect = {anchor = "topleft", x = 20, y = -14, w = 256, h = 546}, scale = form.news,
    Object "inGameRankCtrl" {
      rect = {fill = true},
      Pic("InGameSelfRank", {anchor = "topleft", w = 192, h = 152}, "rank1"), Pic("thImg", {anchor = "topleft", x = 104, y = -8, w = 90, h = 84}, "th", nil, {active = false}),
      Object "scrollView" {rect = {anchor = "topleft", y = -158, w = 256, h = 388},
        Object "content" {rect = {fill = true}, VerticalLayoutGroup {spacing = 4}, rankRow()}},
    },
    -- Races without a list of ranks have their own numbers in its place.
    Glass("driftModePanelCtrl", {anchor = "topleft", y = -4, w = 300, h = 216}, {
      active = false,
      Sign("DrfitScoreText", "", {anchor = "top", y = -8, w = 290, h = 84}, 78, {color = paint "sun"}),
      Sign("DrfitScoreSectionText", "", {anchor = "top", x = -40, y = -98, w = 190, h = 50}, 46),
      Sign("DrfitLevelText", "", {anchor = "top", x = 96, y = -98, w = 90, h = 50}, 50, {color = paint "orange"}),
      Image "Way" {rect = {anchor = "bottom", y = 22, w = 260, h = 32}, sprite = pic "pill", color = paint("ink", 0.8), raycastTarget = false,
        Pic("DrfitSkerImg", {fill = true, inset = 5}, "bar", nil, {color = paint "orange", fillMethod = FillMethod.Horizontal})},
    }),
    Glass("checkPointPanelCtrl", {anchor = "topleft", y = -160, w = 190, h = 84}, {active = false,
      Pic("Flag", spot("left", 46, 0, 60), "flag"), Sign("numText", "0", {anchor = "right", x = -20, w = 96, h = 84}, 66, {color = paint "sun"})}),
    Object "duelModePanelCtrl" {rect = {anchor = "topleft", y = -160, w = 256, h = 84}, active = false,
      distance("upPanel", "upDistance", "leaf", 180), distance("downPanel", "downDistance", "red", 0)},
  }
end

local function goal(name, y)
  return Object(name) {
    rect = {anchor = "top", y = y, w = 400, h = 44},
    Pic("Socket", spot("left", 28, 0, 44), "socket"), Image "starImageObj" {rect = spot("left", 28, 0, 44), active = false, sprite = pic "star", raycastTarget = false},
    Label("txtDesc", "", {rect = {fill = true, inset = {58, 0, 14, 0}}, fontSize = 27, bold = true, color = paint "white", alignment = TextAlign.MiddleLeft}),
    Label("txtProgress", "", {rect = {fill = true, inset = {58, 0, 18, 0}}, fontSize = 29, bold = true, color = paint "sun", alignment = TextAlign.MiddleRight}),
  }
end

local function rightTop(form)
  return Object "RightTopPanel" {
    rect = {anchor = "topright", x = -20, y = -16, w = 400, h = 440}, scale = form.news,
    Control("pauseButton", spot("topright", -62, -62, 124), "pause", {}),
    Object "minimapPanel" {
      rect = {anchor = "topright", x = -136, w = 256, h = 256},
      RawImage "mapImg" {rect = {fill = true}, active = false}, Image "Map" {rect = {fill = true}, raycastTarget = false},
      Object "headItemRoot" {rect = {fill = true},
        Object "headItem" {rect = spot("center", 0, 0, 38), active = false,
          Image "myBack" {rect = spot("center", 0, 0, 52), sprite = pic "dot", color = paint "sun", raycastTarget = false}, Pic("headIcon", {fill = true})}},
    },
    Glass("starConditionPanelCtrl", {anchor = "topright", y = -268, w = 400, h = 150}, {goal("s1", -6), goal("s2", -53), goal("s3", -100)}),
  }
end

-- Against the clock; the last seconds look different.
local function remaining(panel, text, tint, active)
  return Image(panel) {rect = {fill = true}, active = active, sprite = pic "flat", color = tint, raycastTarget = false,
    Pic("Watch", spot("left", 56, 2, 62), "watch"), Sign(text, "00:00:000", {anchor = "right", x = -20, y = 2, w = 290, h = 80}, 58, {alignment = TextAlign.MiddleLeft})}
end
local function clock(form)
  return {
    Object "remainTimePanel" {rect = {anchor = "top", y = -16, w = 420, h = 84}, scale = form.news, active = false,
      remaining("normalPanel", "normalTime", paint("ink", 0.62), true), remaining("finalPanel", "finalTime", paint("red", 0.9), false)},
    Object "lapInfoObject" {
      rect = {anchor = "top", y = -16, w = 500, h = 128}, scale = form.news,
      Glass("lapInfoPanelCtrl", {anchor = "top", w = 500, h = 84}, {
        Pic("Flag", spot("left", 48, 0, 56), "flag"),
        Sign("curLap", "", spot("left", 102, 2, 60, 80), 68, {color = paint "sun"}), Sign("totalLap", "", spot("left", 152, -4, 60, 70), 44),
        Sign("totalCurTime", "00:00:000", {anchor = "right", x = -24, y = 2, w = 290, h = 80}, 58, {alignment = TextAlign.MiddleLeft}),
        Glass("Best", {anchor = "bottom", y = -42, w = 262, h = 40}, {
          LocalLabel("Text", "Hud_Best", {
            rect = {anchor = "left", x = 16, w = 80, h = 40}, fontSize = 28, bold = true, wrap = false, color = paint "sun", alignment = TextAlign.MiddleLeft
          }),
          Label("singleBestTime", "", {
            rect = {anchor = "right", x = -14, w = 150, h = 40}, fontSize = 30, bold = true, wrap = false, color = paint "white", alignment = TextAlign.MiddleRight
          })}),
      }, 0.62),
    },
  }
end

local function speed(form)
  return Object "speedNitroPanelCtrl" {
    rect = {anchor = "bottom", y = 10, w = 460, h = 160}, scale = form.news,
    Object "speedTextRoot" {rect = {fill = true},
      Sign("speedText", "0", {anchor = "bottom", x = -44, y = 54, w = 220, h = 104}, 104, {alignment = TextAlign.MiddleRight}),
      Sign("Unit", "km/h", {anchor = "bottom", x = 128, y = 62, w = 110, h = 40}, 36, {alignment = TextAlign.MiddleLeft})},
    Pic("Back", {anchor = "bottom", w = 460, h = 72}, "nitro_back"),
    Pic("barGreen", {anchor = "bottom", w = 460, h = 72}, "nitro_fill", nil, {fillMethod = FillMethod.Horizontal, fillAmount = 0, color = paint "mint"}),
    Pic("barYellow", {anchor = "bottom", w = 460, h = 72}, "nitro_fill", nil, {fillMethod = FillMethod.Horizontal, fillAmount = 0, color = paint "sun"}),
    -- Turns round a point far above, as the gauge does.
    Object "rightBorderRT" {rect = {anchor = "bottom", pivot = {0.5, 0.5}, y = 1044, w = 10, h = 10}, Pic("Needle", spot("center", 0, -1018, 24, 66), "nitro_needle")},
    Pic("imgN2O", spot("bottom", 222, 62, 84), "flame"),
  }
end

local function slots()
  local list = {}
  for i = 1, 3 do list[i] = Object("numObj" .. i) {rect = {w = 90, h = 152}, active = false, Pic("numImg" .. i, spot("center", 0, 0, 112, 152), "combo0")} end
  return list
end

local function medal(rank) return Pic("rank" .. rank .. "Obj", {w = 280, h = 340, y = 54}, "medal" .. rank, nil, {active = false}) end
local function rating(name, id, tint) return Words(name, id, spot("bottom", 0, 30, 290, 56), 44, {color = paint(tint), active = false}) end

local function middle(form)
  return {
    Object "comboPanelCtrl" {rect = {anchor = "top", y = -156, w = 560, h = 152}, scale = form.news,
      HorizontalLayoutGroup {alignment = TextAlign.MiddleCenter},
      Object "comboObj" {rect = {w = 150, h = 152}, active = false, Pic("Flame", spot("center", -24, 4, 110), "flame"), Pic("comboImg", spot("center", 42, -16, 72), "times")}, slots(),
      Object "skillNameObj" {rect = {w = 150, h = 152}, active = false, Pic("skillNameImg", spot("center", 14, 0, 132), "trick0")}},
    Object "lastLapObj" {rect = {anchor = "top", y = -176, w = 560, h = 120}, active = false,
      Image "Band" {rect = {fill = true}, sprite = ui "button", color = paint "red", raycastTarget = false}, Words("Text", "Hud_LastLap", {fill = true}, 76)},
    Object "ReversePanel" {rect = {y = 150, w = 560, h = 330}, active = false, Pic("Sign", {anchor = "top", w = 240, h = 240}, "uturn"),
      Words("Text", "Hud_WrongWay", {anchor = "bottom", w = 560, h = 84}, 76)},
    Object "finishCountDownCtrl" {rect = {y = 150, w = 600, h = 460},
      Object "countdownRoot" {rect = {fill = true}, active = false, Sign("countDownText", "", {fill = true}, 260, {color = paint "sun"})},
      Object "rankRoot" {rect = {fill = true}, active = false,
        Object "rank123Root" {rect = {fill = true}, active = false, medal(1), medal(2), medal(3)},
        Words("rankFinishObj", "Hud_Finish", {anchor = "bottom", y = 74, w = 600, h = 130}, 120, {color = paint "sun", active = false}),
        Words("rankNotFinishObj", "Hud_NotFinished", {anchor = "bottom", w = 600, h = 110}, 84, {active = false})},
    },
    Pic("beginAccumBarCtrl", {anchor = "bottom", y = 14, w = 300, h = 236}, "dial", {
      Object "AccPointRoot" {rect = spot("bottom", 0, 128, 10), rot = {0, 0, 117}, Pic("Needle", {pivot = {0.5, 0.18}, w = 40, h = 112}, "dial_needle")},
      rating("TxtNormal", "Hud_StartLow", "white"), rating("TxtGood", "Hud_StartGood", "sun"), rating("TxtPerfect", "Hud_StartPerfect", "#8cf08a"), rating("TxtBad", "Hud_StartHigh", "#ff9a8a"),
    }, {active = false}),
  }
end

-- A name over a kart.
local function nameTag()
  return Object "HudNameItem" {rect = {w = 150, h = 62, pivot = {0.5, 0}}, active = false,
    Image "nameRightObj" {rect = {fill = true, inset = {14, 14, 0, 6}}, sprite = pic "pill", color = paint("ink", 0.6), raycastTarget = false,
      Label("nameRight", "", {
        rect = {fill = true, inset = {48, 0, 6, 0}}, fontSize = 28, bold = true, wrap = false, color = paint "white", alignment = TextAlign.MiddleLeft
      })},
    Pic("headIcon", spot("left", 28, 4, 56)), Pic("backPoint", spot("bottom", 0, 4, 30, 20), "pointer", nil, {color = paint("ink", 0.6)})}
end

local function hud(name, form)
  Template(name) {
    rect = {fill = true}, Canvas {sortOrder = 10},
    Object "HUD" {
      rect = {fill = true}, active = false, UIManager {}, AnimatorManager {},
      Object "PlayerNameParent" {rect = {fill = true}, nameTag()}, hands(form),
      Object "NomalPanel" {rect = {fill = true}, leftTop(form), rightTop(form), clock(form), speed(form), middle(form)},
    },
  }
end

hud("InGameUI", {news = 1, drift = {-170, 170}, item = {-158, 446}, skill = {-376, 304}})
hud("InGameUI_Keys", {news = 0.78, keys = true, small = 124, itemScale = 0.72, drift = {-444, 90}, item = {-100, 110}, skill = {-306, 90}})

-- Shown over the start; an object for each second.
local count = {rect = {fill = true}, Canvas {sortOrder = 11}}
for i = 3, 0, -1 do
  local lamps = {rect = {y = 415, w = 420, h = 120}, HorizontalLayoutGroup {spacing = 16, alignment = TextAlign.MiddleCenter}}
  for lamp = 1, 3 do
    lamps[#lamps + 1] = Pic("Lamp" .. lamp, {w = 112, h = 112}, "lamp", nil, {color = paint(i == 0 and "leaf" or lamp <= 4 - i and "red" or "slate")})
  end
  count[#count + 1] = Object("Count" .. i) {rect = {fill = true}, active = false, Object "Lamps" (lamps),
    i > 0 and Pic("Number", {y = 200, w = 190, h = 258}, "combo" .. i) or Sign("Number", "GO!", {y = 196, w = 700, h = 260}, 230, {color = paint "sun"})}
end
Template "CountDown" (count)
