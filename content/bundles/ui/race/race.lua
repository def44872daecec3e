-- Which course, what kind of race, how long and against whom.
local function choice(name, title, captions, y) return Choice(name, {y = y, w = 660, anchor = "top"}, title, captions) end

Template "RaceView" {
  rect = {fill = true}, LocalizationRoot {},
  ViewTitle "Menu_Play",
  -- What stands first is where the keys begin.
  Panel("Plan", {x = -60, y = 5, w = 720, h = 690, anchor = "right"}, "paper", {
    MenuButton("Start", {y = 34, w = 560, h = 124, anchor = "bottom"}, "Race_Start", "leaf", "flagicon"),
    choice("Kind", "Race_Kind", {"Race_Items", "Race_Speed", "Race_Trial"}, -24),
    choice("Laps", "Race_Laps", {"=1", "=3", "=5"}, -184),
    choice("Rivals", "Race_Rivals", {"Race_Weak", "Race_Middle", "Race_Strong"}, -344),
    LocalLabel("TrialInfo", "Race_TrialInfo", {rect = {y = -220, w = 600, h = 220, anchor = "top"}, fontSize = 36}),
  }, {y = -900, w = 720, h = 690, anchor = "top"}),
  -- Three are in sight; a finger brings more. The room around the cards is for the frame of the chosen one.
  Object "Courses" {
    rect = {x = 40, y = 5, w = 1080, h = 730, anchor = "left"}, upright = {y = -150, w = 1080, h = 730, anchor = "top"},
    RectMask {}, TouchArea {}, ScrollRect {content = ref "Courses/Cells", horizontal = true, vertical = false},
    Object "Cells" {rect = {w = 1080, h = 730, anchor = "topleft"}, HorizontalLayoutGroup {spacing = 25, padding = {left = 20, right = 20, top = 75}},
      ContentSizeFitter {fitWidth = true, fitHeight = false}},
  },
  MenuButton("Replay", {x = 60, y = 50, w = 560, h = 104, anchor = "bottomleft"}, "Race_Replay", "slate", "again"),
  BackButton(),
}
