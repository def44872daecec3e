Add(Object "main" {
  rect = {y = 120, w = 420, h = 130, anchor = "bottom"},
  Panel("Paper", {fill = true}, "paper", {Label("Text", "Made of one file", {fontSize = 40})}),
})
