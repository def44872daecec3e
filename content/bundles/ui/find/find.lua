-- A race over the internet: who is in the same room, and what will be driven.
Template "FindView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  ViewTitle "Find_Race",
  Stack("Room", {x = -450, y = -56, w = 860, h = 500}, "paper", {
    Label("State", "", {rect = {w = 780, h = 70}, fontSize = 52, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft}),
    Lines("Info", 780, 32),
    -- What stands first is where the keys begin.
    MenuButton("Find", {w = 560, h = 110}, "Find_Race", "leaf", "flagicon"),
    MenuButton("Ready", {w = 560, h = 110}, "Find_Ready", "leaf", "flagicon"),
    MenuButton("Wait", {w = 560, h = 110}, "Find_Wait", "slate", "cross"),
    SeatList("Room", {w = 780, h = 100}),
  }, {y = -160, w = 860, h = 500, anchor = "top"}),
  NextRace("Next", {x = 450, y = -56, w = 860, h = 700}, {y = -1070, w = 860, h = 700, anchor = "top"}),
  BackButton(),
}
