-- Results that no race shows, for the scene "screens".

local function words(name, rect, size, o)
  o = o or {}
  o.rect, o.fontSize, o.fits = rect, size, o.wrap == false
  return Label(name, o.text or "", o)
end
local function head(name, rect, tint)
  return Image(name) {rect = rect, sprite = ui "dot", color = paint(tint or "mist"), raycastTarget = false,
    Image "Head" {rect = {fill = true, inset = 8}, raycastTarget = false}}
end
local function pill(name, rect, tint, parts)
  return Image(name) {rect = rect, sprite = ui "pill", color = paint(tint), raycastTarget = false, parts}
end
local left, right = TextAlign.MiddleLeft, TextAlign.MiddleRight
local function continue() return MenuButton("Continue", {y = 34, w = 420, h = 112, anchor = "bottom"}, "Btn_OK") end
local function headline(name, text, tint)
  return pill(name, {y = 44, w = 720, h = 104, anchor = "top"}, tint,
    {words("Text", {fill = true, inset = {20, 0, 20, 4}}, 54,
      {text = text, bold = true, color = paint "white", outlineWidth = 3, outlineColor = paint("ink", 0.5)})})
end

-- Over a menu that is hardly to be seen.
local function onVeil(name, parts)
  table.insert(parts, 1, Image "Veil" {rect = {fill = true}, color = paint("ink", 0.5)})
  return PageCanvas(name, parts)
end

-- ---- the world's list ----

-- The card drops in. The player stands below his rival; where he has passed him, their rows change places.
local function pop(rows)
  local size = smooth {0, 0.6, 0.22, 1.05, 0.34, 1}
  rows[""] = {scale = {x = size, y = size}}
  return {length = 0.9, nodes = rows}
end
local function moves(from, to) return {pos = {y = smooth {0, from, 0.4, from, 0.8, to, 0.9, to}}} end
Clip "challenge_won" (pop {["New/Me"] = moves(-170, -170), ["New/Other"] = moves(-20, -20)})
Clip "challenge_passed" (pop {["New/Me"] = moves(-170, -20), ["New/Other"] = moves(-20, -170)})
Clip "challenge_lost" {length = 0.5, nodes = {[""] = {turn = {z = smooth {0, 0, 0.1, 3, 0.25, -3, 0.4, 1, 0.5, 0}}}}}
AnimatorController "challenge" {states = {{"Still", asset ":challenge_still"}, {"WorldChallenge_chenggong", asset ":challenge_won"},
  {"WorldChallenge_chenggongjiaohuan", asset ":challenge_passed"}, {"WorldChallen_shibai", asset ":challenge_lost"}}}
Clip "challenge_still" {length = 1, nodes = {}}

local function racer(name, y, tint, more)
  return Image(name) {rect = {y = y, w = 880, h = 132}, sprite = ui "flat", color = paint(tint), raycastTarget = false,
    head("Face", {x = 16, w = 104, h = 104, anchor = "left"}, "white"),
    words("Name", {x = 140, w = 380, h = 70, anchor = "left"}, 44, {bold = true, alignment = left, wrap = false}),
    words("Time", {x = -24, w = 330, h = 70, anchor = "right"}, 44, {bold = true, color = paint "sea", alignment = right, wrap = false}),
    more}
end
function WorldChallengePage()
  local card = "World/Card"
  return onVeil("World", {Panel("Card", {y = 40, w = 1000, h = 860}, "paper", {
    WorldChallengePanelCtrl(fieldsOf(card, {
      titleNewRecord = "Better", titleSame = "Same", panelNewRecord = "New", panelSame = "Old", nrNewRank = "New/Rank",
      nrUpRankObj = "New/Up", nrUpRank = "New/Up/Text", nrMyName = "New/Me/Name", nrMyTime = "New/Me/Time",
      newRecordObj = "New/Me/Record", nrUpTime = "New/Me/Record/Text", nrMyIcon = "New/Me/Face/Head", nrOtherName = "New/Other/Name",
      nrOtherTime = "New/Other/Time", nrOtherIcon = "New/Other/Face/Head",
      sMyRank = "Old/Rank", sMyIcon = "Old/Me/Face/Head", sMyName = "Old/Me/Name", sMyTime = "Old/Me/Time", sMyBestTime = "Old/Best/Time",
      btnContinue = "Continue"})),
    Animator {controller = asset ":challenge"},
    headline("Better", "Up the world's list!", "leaf"), headline("Same", "Not this time", "slate"),
    Object "New" {rect = {fill = true},
      words("Rank", {y = 182, w = 700, h = 170}, 140, {bold = true, color = paint "sea", wrap = false}),
      pill("Up", {x = 300, y = 182, w = 220, h = 76}, "mint",
        {Image "Arrow" {rect = {x = 40, w = 40, h = 40, anchor = "left", pivot = "center"}, rot = {0, 0, 90}, sprite = ui "arrow",
          raycastTarget = false},
          words("Text", {fill = true, inset = {60, 0, 16, 0}}, 40, {bold = true, color = paint "white", wrap = false})}),
      racer("Other", -170, "mist"),
      racer("Me", -20, "sun", {pill("Record", {x = -20, y = 22, w = 230, h = 50, anchor = "topright"}, "orange",
        {words("Text", {fill = true}, 28, {bold = true, color = paint "white", wrap = false})})}),
    },
    Object "Old" {rect = {fill = true}, active = false,
      words("Rank", {y = 182, w = 700, h = 170}, 140, {bold = true, color = paint "slate", wrap = false}), racer("Me", -20, "sun"),
      Object "Best" {rect = {y = -160, w = 880, h = 90}, words("Text", {x = 140, w = 380, h = 70, anchor = "left"}, 36,
        {text = "Your best", color = paint "slate", alignment = left}), words("Time", {x = -24, w = 330, h = 70, anchor = "right"}, 40,
          {bold = true, color = paint "slate", alignment = right, wrap = false})},
    },
    continue(),
  })})
end

-- ---- what was won ----

local function gain(name, x, y, icon) return pill(name, {x = x, y = y, w = 320, h = 70, anchor = "top"}, "mist", {
  Icon("Icon", {x = 12, w = 52, h = 52, anchor = "left"}, icon),
  words("Got", {x = 72, w = 110, h = 60, anchor = "left"}, 36, {bold = true, alignment = right, wrap = false}),
  words("All", {x = 188, w = 120, h = 60, anchor = "left"}, 30, {color = paint "slate", alignment = left, wrap = false})}) end
-- Items in a row that can be scrolled; the scripts draw them into copies of the cell.
local function awards(path, rect)
  local list = {rect = {anchor = "left", w = 100, h = 92}, scale = 1.35, HorizontalLayoutGroup {spacing = 10, alignment = left},
    ContentSizeFitter {fitWidth = true, fitHeight = false}}
  return Object(path:match "[^/]+$") {rect = rect, RectMask {}, TouchArea {},
    ScrollRect {content = ref(path .. "/List"), horizontal = true, vertical = false},
    Object "Item" {rect = {w = 92, h = 92}, active = false}, Object "List" (list)}
end

function DevChallengePage()
  local card = "Rivals/Card"
  local fields = fieldsOf(card, {timeText = "Time", playerNameText = "Win/Name", playerPortrait = "Win/Face/Head",
    awardItem = "Awards/Item", awardList = "Awards/List", moneyTip = "Gold", expTip = "Experience",
    failPanel = "Fail", winPanel = "Win", robotItem = "Win/Robot", robotList = "Win/View/List", btnContinue = "Continue"})
  fields.listSepLine = {ref(card .. "/Win/Line0"), ref(card .. "/Win/Line1")}
  local function line(name, x)
    return Image(name) {rect = {x = x, y = -28, w = 4, h = 120}, color = paint("slate", 0.3), raycastTarget = false}
  end
  return onVeil("Rivals", {Panel("Card", {y = 40, w = 1000, h = 860}, "paper", {
    DevChallengePanelCtrl(fields),
    words("Time", {y = -34, w = 800, h = 100, anchor = "top"}, 76, {bold = true, color = paint "sea", wrap = false}),
    gain("Gold", -170, -146, "coin"), gain("Experience", 170, -146, "star"),
    Object "Win" {rect = {y = 28, w = 900, h = 300},
      head("Face", {x = 20, w = 150, h = 150, anchor = "left"}, "sun"),
      words("Name", {x = 0, y = 20, w = 190, h = 50, anchor = "bottomleft"}, 34, {bold = true, wrap = false}),
      words("Text", {x = 220, y = -10, w = 640, h = 50, anchor = "topleft"}, 34,
        {text = "Faster than", color = paint "slate", alignment = left}),
      Object "Robot" {rect = {w = 190, h = 200}, LayoutElement {preferredWidth = 190, preferredHeight = 200},
        Image "Mask" {rect = {y = 20, w = 120, h = 120}, sprite = ui "dot", color = paint "mist", raycastTarget = false,
          Image "Image" {rect = {fill = true, inset = 8}, raycastTarget = false}},
        words("Text", {y = 0, w = 180, h = 46, anchor = "bottom"}, 32, {wrap = false})},
      Object "View" {rect = {x = 210, y = -30, w = 680, h = 210, anchor = "left"}, RectMask {}, TouchArea {},
        ScrollRect {content = ref(card .. "/Win/View/List"), horizontal = true, vertical = false},
        Object "List" {rect = {anchor = "left", w = 100, h = 200}, HorizontalLayoutGroup {spacing = 26},
          ContentSizeFitter {fitWidth = true, fitHeight = false}}},
      line("Line0", -28), line("Line1", 188),
    },
    Object "Fail" {rect = {y = 28, w = 900, h = 300}, active = false,
      words("Text", {fill = true}, 52, {text = "Everybody was faster.\nOnce more?", bold = true, color = paint "slate"})},
    awards(card .. "/Awards", {y = -205, w = 900, h = 130}), continue(),
  })})
end

-- ---- two teams ----

function TeamsPage()
  local card = "Teams/Card"
  local function team(name, x, tint)
    local at = card .. "/" .. name
    return Image(name) {rect = {x = x, y = 46, w = 450, h = 620}, sprite = ui "flat", color = paint(tint), raycastTarget = false,
      words("Total", {y = -12, w = 200, h = 130, anchor = "top"}, 104,
        {bold = true, color = paint "white", outlineWidth = 4, outlineColor = paint "ink", wrap = false}),
      Icon("Win", {x = -10, y = -10, w = 110, h = 110, anchor = "topright"}, "star"),
      Image "Row" {rect = {w = 410, h = 76}, active = false, sprite = ui "flat", color = paint "white", raycastTarget = false,
        LayoutElement {preferredWidth = 410, preferredHeight = 76},
        TeamScoreItemCtrl(fieldsOf(at .. "/Row", {txtName = "Name", txtScore = "Score"})),
        words("Name", {x = 20, w = 250, h = 60, anchor = "left"}, 38, {bold = true, alignment = left, wrap = false}),
        words("Score", {x = -20, w = 110, h = 60, anchor = "right"}, 40,
          {bold = true, color = paint "sea", alignment = right, wrap = false})},
      Object "View" {rect = {y = 20, w = 410, h = 450, anchor = "bottom"}, RectMask {}, TouchArea {},
        ScrollRect {content = ref(at .. "/View/List")},
        Object "List" {rect = {anchor = "top", w = 410, h = 100}, VerticalLayoutGroup {spacing = 12}, ContentSizeFitter {}}},
    }
  end
  local function both(path) return {ref(card .. "/Red/" .. path), ref(card .. "/Blue/" .. path)} end
  return onVeil("Teams", {Panel("Card", {y = 40, w = 1000, h = 860}, "paper", {
    TeamScorePanelCtrl {TotalScore = both "Total", WinImg = both "Win", ListItem = both "Row", ListParent = both "View/List",
      ConfirmButton = ref(card .. "/Continue")},
    team("Red", 240, "red"), team("Blue", -240, "sky"), continue(),
  })})
end

-- ---- a training run, and the runs that are kept ----

function TrainingPage()
  local card = "Training/Card"
  local function time(name, text, y, tint, size)
    return Object(name) {rect = {y = y, w = 880, h = 120, anchor = "top"},
      words("Text", {x = 20, w = 330, h = 80, anchor = "left"}, 40, {text = text, color = paint "slate", alignment = left}),
      words("Time", {x = -20, w = 520, h = 110, anchor = "right"}, size,
        {bold = true, color = paint(tint), alignment = right, wrap = false})}
  end
  local runs = {rect = {y = 180, w = 880, h = 330, anchor = "bottom"}, VerticalLayoutGroup {spacing = 6}}
  for i = 1, 5 do
    runs[i + 1] = Label("Run" .. i, "", {rect = {w = 480, h = 60}, fontSize = 36, alignment = left, wrap = false,
      LayoutElement {preferredWidth = 480, preferredHeight = 60}, words("Time", {x = 380, w = 400, h = 60, anchor = "right"}, 36,
        {bold = true, color = paint "sea", alignment = right, wrap = false})})
  end
  return onVeil("Training", {Panel("Card", {y = 40, w = 1000, h = 860}, "paper", {
    TrainingResPanelCtrl(fieldsOf(card, {myScoreRoot = "Mine", myScore = "Mine/Time", oldScoreRoot = "Old", oldScore = "Old/Time",
      newRecObj = "Record", btnContinue = "Continue"})),
    time("Mine", "This run", -50, "sea", 92), time("Old", "Your best so far", -170, "slate", 60),
    pill("Record", {x = -60, y = 40, w = 330, h = 80, anchor = "topright"}, "orange",
      {LocalLabel("Text", "Hud_Record", {fontSize = 42, bold = true, color = paint "white"})}),
    Object "Runs" (runs), continue(),
  })})
end

-- ---- a section of the career, or a driving test ----

function AwardPage()
  local card, names = "Award/Card", {timeText = "Time", cellItem = "Awards/Item", awardList = "Awards/List", moneyTip = "Tip/Gold",
    expTip = "Tip/Experience", awardText = "AwardText", tipPanel = "Tip", winImg = "Win", failImg = "Fail", starRootTrans = "Stars"}
  local stars = {rect = {y = -133, w = 900, h = 250, anchor = "top"}}
  for i = 1, 3 do
    names["cond" .. i], names["star" .. i], names["desc" .. i] = "Stars/Goal" .. i, "Stars/Goal" .. i .. "/Star",
      "Stars/Goal" .. i .. "/Text"
    stars[i] = Object("Goal" .. i) {rect = {y = 82 - i * 84, w = 860, h = 80, anchor = "top"},
      Image "Socket" {rect = {x = 10, w = 76, h = 76, anchor = "left"}, sprite = asset "ui/career:socket", raycastTarget = false},
      Image "Star" {rect = {x = 10, w = 76, h = 76, anchor = "left"}, active = false, sprite = ui "star", raycastTarget = false},
      words("Text", {x = 110, w = 740, h = 80, anchor = "left"}, 38, {alignment = left})}
  end
  return onVeil("Award", {Panel("Card", {y = 40, w = 1000, h = 860}, "paper", {
    SectionAwardPanelCtrl(fieldsOf(card, names)),
    headline("Win", "Well driven!", "leaf"), headline("Fail", "Not yet", "slate"),
    words("Time", {y = -62, w = 800, h = 80, anchor = "top"}, 60, {bold = true, color = paint "sea", wrap = false}),
    Object "Stars" (stars),
    Object "Tip" {rect = {y = -404, w = 900, h = 80, anchor = "top"}, gain("Gold", -170, 0, "coin"), gain("Experience", 170, 0, "star")},
    words("AwardText", {y = -496, w = 900, h = 44, anchor = "top"}, 32, {text = "You get", color = paint "slate"}),
    awards(card .. "/Awards", {y = -215, w = 900, h = 130}), continue(),
  })})
end
