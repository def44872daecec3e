-- The courses, each with its map.
Sprites "maps" {palm_bay = courseMap("palm_bay", 360, 26, 16), owl_pass = courseMap("owl_pass", 360, 26, 16)}

Template "TrackCell" {
  rect = {w = 560, h = 700}, Image {sprite = ui "panel", color = paint "paper"},
  Image "Map" {rect = {y = -50, w = 400, h = 400, anchor = "top"}, raycastTarget = false},
  Label("Name", "", {rect = {y = 150, w = 500, h = 80, anchor = "bottom"}, fontSize = 56, bold = true, color = paint "sea"}),
  Label("Length", "", {rect = {y = 106, w = 500, h = 50, anchor = "bottom"}, fontSize = 32, color = paint "slate"}),
  Object "Stars" {rect = {y = 34, w = 300, h = 56, anchor = "bottom"}, HorizontalLayoutGroup {spacing = 8, alignment = TextAlign.MiddleCenter},
    Icon("1", {w = 52, h = 52}, "star"), Icon("2", {w = 52, h = 52}, "star"), Icon("3", {w = 52, h = 52}, "star"), Icon("4", {w = 52, h = 52}, "star"), Icon("5", {w = 52, h = 52}, "star")},
}
Template "TracksView" {
  rect = {fill = true}, LocalizationRoot {}, BackButton(),
  LocalLabel("Title", "Menu_Tracks", {rect = {x = 180, y = -42, w = 700, h = 92, anchor = "topleft"}, fontSize = 72, bold = true, color = paint "white", outlineWidth = 4, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
  Object "Cells" {rect = {y = -60, w = 1600, h = 720}, HorizontalLayoutGroup {spacing = 60, alignment = TextAlign.MiddleCenter}},
}
