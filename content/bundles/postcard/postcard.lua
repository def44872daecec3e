-- What the gallery's pictures are framed with.
Template "PostcardView" {
  rect = {fill = true},
  Image "Frame" {rect = {fill = true, inset = -6}, sprite = ui "frame", color = paint "paper"},
  Panel("Card", {y = 70, w = 980, h = 150, anchor = "bottom"}, "paper",
    {Label("Text", "Greetings from the garden", {fontSize = 64, bold = true, color = paint "sea"})}),
  Icon("Star", {x = -80, y = -80, w = 210, h = 210, anchor = "topright"}, "star"),
}
