Template "main" {rect = {w = 300, h = 200}, Text "Title" {rect = {fill = true}, text = "card"}}
Template "row" {rect = {w = 300, h = 40}}
TextAsset "deps" {"atlas=dots"}
