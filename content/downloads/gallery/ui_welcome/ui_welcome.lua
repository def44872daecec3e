Add(Object "main" {
  rect = {w = 1000, h = 560}, PanelButtons {},
  Panel("Paper", {fill = true}, "paper", {
    Icon("Flag", {y = -50, w = 140, h = 140, anchor = "top"}, "flagicon", "sea"),
    Label("Text", "A panel out of a file of its own", {rect = {y = 10, w = 900, h = 80}, fontSize = 50, bold = true}),
    PushButton("Close", {y = 50, w = 360, h = 110, anchor = "bottom"}, "Close", on("", "PanelButtons.Close")),
  }),
})
