-- The front of the game.
local buttons = {}
for i, entry in ipairs {{"Race", "Menu_Play", "orange", "flagicon"}, {"Online", "Menu_Online", "leaf", "globe"}, {"Garage", "Menu_Garage", "sky", "wheel"}, {"Settings", "Menu_Settings", "plum", "gear"}, {"Quit", "Menu_Quit", "slate", "cross"}} do
  buttons[i] = MenuButton(entry[1], {x = 0, y = -(i - 1) * 130, w = 470, h = 112, anchor = "topleft"}, entry[2], entry[3], entry[4])
end
Template "TitleView" {
  rect = {fill = true}, LocalizationRoot {},
  Object "Head" {
    rect = {x = 110, y = -70, w = 860, h = 250, anchor = "topleft"}, upright = {y = -130, w = 860, h = 250, anchor = "top"},
    Image "Wheel" {rect = {x = 95, w = 190, h = 190, anchor = "left", pivot = "center"}, sprite = ui "wheel", raycastTarget = false},
    LocalLabel("Name", "Title_Game", {rect = {x = 220, y = 24, w = 760, h = 170, anchor = "left"}, fontSize = 140, bold = true, color = paint "white", outlineWidth = 6, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
    LocalLabel("Line", "Title_Sub", {rect = {x = 228, y = -82, w = 760, h = 60, anchor = "left"}, fontSize = 48, bold = true, color = paint "sun", outlineWidth = 6, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
  },
  Object "Buttons" {rect = {x = 120, y = -360, w = 470, h = 632, anchor = "topleft"}, upright = {y = 110, w = 470, h = 632, anchor = "bottom"}, buttons},
  Text "Version" {rect = {x = -30, y = 20, w = 600, h = 40, anchor = "bottomright"}, fontSize = 26, color = paint "white", alignment = TextAlign.MiddleRight, outlineWidth = 1.5, outlineColor = paint("ink", 0.7)},
}
