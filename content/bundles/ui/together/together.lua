-- Races with others on the same network: the rooms nearby or who is in one's own, and what its host has planned.
Template "TogetherCell" {
  rect = {w = 386, h = 126}, Image {sprite = ui "flat", color = paint "mist"}, Button {pressedScale = 0.97}, RectMask {},
  Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
  Image "Picture" {rect = {x = 4, y = -2, w = 155, h = 100, anchor = "right"}, waitsForSprite = true,
    raycastTarget = false, active = false},
  Icon("Badge", {x = -6, y = -6, w = 58, h = 58, anchor = "topright"}, "dot", "white",
    {Image "Picture" {rect = {w = 48, h = 48}, waitsForSprite = true, raycastTarget = false}}),
  Object "Who" {
    rect = {x = 22, w = 236, high = true, anchor = "left"}, RectMask {},
    Label("Name", "", {rect = {y = 18, w = 236, h = 50, anchor = "left"}, fontSize = 34, bold = true, wrap = false, richText = false,
      alignment = TextAlign.MiddleLeft}),
    Label("Line", "", {rect = {y = -26, w = 236, h = 40, anchor = "left"}, fontSize = 28, wrap = false, richText = false,
      color = paint "slate", alignment = TextAlign.MiddleLeft}),
  },
}

local function choice(name, title, captions) return Choice(name, {w = 780}, title, captions) end
Template "TogetherView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  ViewTitle "Menu_Together",
  Stack("Room", {x = -450, y = -36, w = 860, h = 500}, "paper", {
    Label("State", "", {rect = {w = 780, h = 70}, fontSize = 52, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft,
      wrap = false, fits = true, richText = false}),
    Lines("Info", 780, 32), SeatList("Room", {w = 780, h = 100}),
    MenuButton("Open", {w = 560, h = 110}, "Together_Open", "orange", "headicon"),
    MenuButton("Leave", {w = 560, h = 110}, "Together_Leave", "slate", "cross"),
  }, {y = -160, w = 860, h = 500, anchor = "top"}),
  Stack("Plan", {x = 450, y = -36, w = 860, h = 800}, "cream", {
    Object "Choices" {
      rect = {w = 780, h = 740}, VerticalLayoutGroup {spacing = 8, alignment = TextAlign.UpperCenter}, ContentSizeFitter {},
      choice("Course", "Together_Course", courseNames),
      choice("Kind", "Race_Kind", {"Race_Items", "Race_Speed"}),
      choice("Laps", "Race_Laps", {"=1", "=3", "=5"}),
      choice("Rivals", "Together_Computers", {"Together_None", "Race_Weak", "Race_Middle", "Race_Strong"}),
      MenuButton("Start", {w = 560, h = 110}, "Race_Start", "leaf", "flagicon"),
    },
  }, {y = -1030, w = 860, h = 800, anchor = "top"}),
  NextRace("Next", {x = 450, y = -36, w = 860, h = 700}, {y = -1030, w = 860, h = 700, anchor = "top"}),
  BackButton(),
  DriverName {anchor = "topright", x = -40, y = -44, w = 400, h = 84},
}
