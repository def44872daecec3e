-- A race over the internet: who is in the same room, and what will be driven.
Template "FindView" {
  rect = {fill = true}, LocalizationRoot {},
  ViewTitle "Find_Race",
  Panel("Room", {x = -450, y = -65, w = 860, h = -250, high = true}, "paper", {
    Label("State", "", {rect = {y = -24, w = 780, h = 70, anchor = "top"}, fontSize = 52, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft}),
    Label("Info", "", {rect = {y = -94, w = 780, h = 84, anchor = "top"}, fontSize = 30, color = paint "slate", alignment = TextAlign.UpperLeft}),
    -- What stands first is where the keys begin.
    MenuButton("Find", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Find_Race", "leaf", "flagicon"),
    MenuButton("Ready", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Find_Ready", "leaf", "flagicon"),
    MenuButton("Wait", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Find_Wait", "slate", "cross"),
    SeatList("Room", {y = -8, w = 780, h = -360, high = true}),
  }, {y = 367, w = 860, h = -1065, high = true}),
  Panel("Next", {x = 450, y = -65, w = 860, h = -250, high = true}, "cream", {NextRace "Race"}, {y = 40, w = 860, h = 830, anchor = "bottom"}),
  BackButton(),
}
