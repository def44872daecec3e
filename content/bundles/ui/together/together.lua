-- Races with others on the same network: the rooms nearby or who is in one's own, and what its host has planned.
Template "TogetherCell" {
  rect = {w = 780, h = 116}, Image {sprite = ui "flat", color = paint "mist"}, Button {pressedScale = 0.97}, LayoutElement {preferredHeight = 116, preferredWidth = 780}, RectMask {},
  Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
  Image "Picture" {rect = {x = -20, w = 170, h = 110, anchor = "right"}, raycastTarget = false, active = false},
  Label("Name", "", {rect = {x = 32, y = 20, w = 540, h = 56, anchor = "left"}, fontSize = 40, bold = true, wrap = false, richText = false, alignment = TextAlign.MiddleLeft}),
  Label("Line", "", {rect = {x = 32, y = -28, w = 540, h = 44, anchor = "left"}, fontSize = 28, wrap = false, richText = false, color = paint "slate", alignment = TextAlign.MiddleLeft}),
}

local function choice(name, title, captions, y) return Choice(name, {y = y, w = 780, anchor = "top"}, title, captions) end
Template "TogetherView" {
  rect = {fill = true}, LocalizationRoot {},
  ViewTitle "Menu_Together",
  Panel("Room", {x = -450, y = -65, w = 860, h = -250, high = true}, "paper", {
    Label("State", "", {rect = {y = -30, w = 780, h = 80, anchor = "top"}, fontSize = 52, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft}),
    Label("Info", "", {rect = {y = -112, w = 780, h = 100, anchor = "top"}, fontSize = 34, color = paint "slate", alignment = TextAlign.UpperLeft}),
    Object "Seats" {
      rect = {y = -20, w = 780, h = -400, high = true}, RectMask {}, TouchArea {}, ScrollRect {content = ref "Room/Seats/Cells"},
      Object "Cells" {rect = {wide = true, anchor = "top", h = 100}, VerticalLayoutGroup {spacing = 14, controlWidth = true, expandWidth = true}, ContentSizeFitter {}},
    },
    MenuButton("Open", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Together_Open", "orange", "headicon"),
    MenuButton("Leave", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Together_Leave", "slate", "cross"),
  }, {y = 830, w = 860, h = -1040, high = true}),
  Panel("Plan", {x = 450, y = -65, w = 860, h = -250, high = true}, "cream", {
    Object "Choices" {
      rect = {fill = true},
      choice("Course", "Together_Course", {"Track_0", "Track_1"}, -24),
      choice("Kind", "Race_Kind", {"Race_Items", "Race_Speed"}, -180),
      choice("Laps", "Race_Laps", {"=1", "=3", "=5"}, -336),
      choice("Rivals", "Together_Computers", {"Together_None", "Race_Weak", "Race_Middle", "Race_Strong"}, -492),
      MenuButton("Start", {y = 30, w = 560, h = 124, anchor = "bottom"}, "Race_Start", "leaf", "flagicon"),
    },
    Object "Wait" {
      rect = {fill = true},
      Image "Map" {rect = {y = 120, w = 460, h = 460}, raycastTarget = false},
      Icon("Head", {y = 120, w = 190, h = 190}, "headicon", "sand"),
      Label("Text", "", {rect = {y = -200, w = 740, h = 260}, fontSize = 38, color = paint "slate"}),
    },
  }, {y = 40, w = 860, h = 830, anchor = "bottom"}),
  BackButton(),
}
