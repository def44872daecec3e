-- A word to the player over whatever he sees.
Template "NoticeView" {
  rect = {fill = true}, LocalizationRoot {},
  Image "Shade" {rect = {fill = true}, color = paint("ink", 0.6)},
  Panel("Card", {w = 980, h = 500}, "paper", {
    Label("Title", "", {rect = {y = -32, w = 860, h = 110, anchor = "top"}, fontSize = 52, bold = true, color = paint "sea"}),
    Label("Reason", "", {rect = {y = 20, w = 860, h = 180}, fontSize = 32, color = paint "slate"}),
    MenuButton("Ok", {y = 44, w = 360, h = 110, anchor = "bottom"}, "Btn_OK", "orange"),
  }),
}
