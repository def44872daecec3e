-- Races with others on the same network: the rooms nearby or who is in one's own, and what its host has planned.
Template "TogetherCell" {
  rect = {w = 386, h = 118}, Image {sprite = ui "flat", color = paint "mist"}, Button {pressedScale = 0.97}, RectMask {},
  Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
  Image "Picture" {rect = {x = 4, y = -2, w = 155, h = 100, anchor = "right"}, raycastTarget = false, active = false},
  Object "Who" {
    rect = {x = 22, w = 236, high = true, anchor = "left"}, RectMask {},
    Label("Name", "", {rect = {y = 18, w = 236, h = 50, anchor = "left"}, fontSize = 34, bold = true, wrap = false, richText = false, alignment = TextAlign.MiddleLeft}),
    Label("Line", "", {rect = {y = -26, w = 236, h = 40, anchor = "left"}, fontSize = 24, wrap = false, richText = false, color = paint "slate", alignment = TextAlign.MiddleLeft}),
  },
}

local function choice(name, title, captions, y) return Choice(name, {y = y, w = 780, anchor = "top"}, title, captions) end
Template "TogetherView" {
  rect = {fill = true}, LocalizationRoot {},
  ViewTitle "Menu_Together",
  Panel("Room", {x = -450, y = -65, w = 860, h = -250, high = true}, "paper", {
    Label("State", "", {rect = {y = -24, w = 780, h = 70, anchor = "top"}, fontSize = 52, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft}),
    Label("Info", "", {rect = {y = -94, w = 780, h = 50, anchor = "top"}, fontSize = 30, color = paint "slate", alignment = TextAlign.MiddleLeft}),
    SeatList("Room", {y = 7, w = 780, h = -326, high = true}),
    MenuButton("Open", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Together_Open", "orange", "headicon"),
    MenuButton("Leave", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Together_Leave", "slate", "cross"),
  }, {y = 367, w = 860, h = -1065, high = true}),
  Panel("Plan", {x = 450, y = -65, w = 860, h = -250, high = true}, "cream", {
    Object "Choices" {
      rect = {fill = true},
      choice("Course", "Together_Course", {"Track_0", "Track_1", "Track_2"}, -24),
      choice("Kind", "Race_Kind", {"Race_Items", "Race_Speed"}, -180),
      choice("Laps", "Race_Laps", {"=1", "=3", "=5"}, -336),
      choice("Rivals", "Together_Computers", {"Together_None", "Race_Weak", "Race_Middle", "Race_Strong"}, -492),
      MenuButton("Start", {y = 30, w = 560, h = 124, anchor = "bottom"}, "Race_Start", "leaf", "flagicon"),
    },
    NextRace "Wait",
  }, {y = 40, w = 860, h = 830, anchor = "bottom"}),
  BackButton(),
}
