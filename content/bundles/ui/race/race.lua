-- Which course, what kind of race, how long and against whom.
local function choice(name, title, captions, y) return Choice(name, {y = y, w = 660, anchor = "top"}, title, captions) end

-- Only where there is something to watch.
local replay = MenuButton("Replay", {x = 540, y = -164, w = 560, h = 104}, "Race_Replay", "slate", "again",
  {y = 234, w = 560, h = 104, anchor = "bottom"})
replay.active = false

Template "RaceView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  ViewTitle "Menu_Play",
  -- What stands first is where the keys begin.
  Panel("Plan", {x = 540, y = -40, w = 720, h = 690}, "paper", {
    MenuButton("Start", {y = 34, w = 560, h = 124, anchor = "bottom"}, "Race_Start", "leaf", "flagicon"),
    choice("Kind", "Race_Kind", {"Race_Items", "Race_Speed", "Race_Trial"}, -24),
    choice("Laps", "Race_Laps", {"=1", "=3", "=5"}, -184),
    choice("Rivals", "Race_Rivals", {"Race_Weak", "Race_Middle", "Race_Strong"}, -344),
    LocalLabel("TrialInfo", "Race_TrialInfo", {rect = {y = -190, w = 640, h = 190, anchor = "top"}, active = false, fontSize = 36}),
  }, {y = 60, w = 720, h = 690, anchor = "bottom"}),
  -- Six are whole. Where there are more, the next ones peep out below, and a finger brings them. The room around the cards is for
  -- the frame of the chosen one.
  Object "Courses" {
    rect = {min = {0.5, 0}, max = {0.5, 0.5}, inset = {-920, 0, -160, -395}},
    upright = {min = {0.5, 0}, max = {0.5, 1}, inset = {-540, 790, -540, 160}},
    RectMask {}, TouchArea {}, ScrollRect {content = ref "Courses/Cells"},
    Object "Cells" {rect = {w = 1080, h = 870, anchor = "top"}, GridLayoutGroup {cellSize = {330, 410}, spacing = {20, 20},
      columns = 3, padding = {left = 25, right = 25, top = 12, bottom = 12}}, ContentSizeFitter {}},
  },
  replay,
  BackButton(),
}
