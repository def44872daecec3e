-- An item with its picture; the flash lies over one that was just won.
Template "ItemCellItem" {
  rect = {w = 160, h = 160}, Image {sprite = ui "flat", color = paint "mist"},
  Image "icon" {rect = {fill = true, inset = 14}, waitsForSprite = true, raycastTarget = false},
  Object "Experience" {rect = {w = 90, h = 90}, active = false, Icon("Star", {fill = true}, "star", "sun")},
  Object "imgFlash" {rect = {fill = true}, active = false,
    Image "Image" {rect = {fill = true, inset = -8}, sprite = ui "frame", color = paint "sun", raycastTarget = false}},
  Text "Count" {rect = {x = -14, y = 8, w = 130, h = 44, anchor = "bottomright"}, fontSize = 32, bold = true, wrap = false, fits = true,
    alignment = TextAlign.MiddleRight, color = paint "white", outlineWidth = 2, outlineColor = paint "ink", raycastTarget = false},
}
