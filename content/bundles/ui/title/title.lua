-- The front of the game.
local ways = {
  {"Career", "Menu_Career", "orange", "star"},
  {"Race", "Menu_Play", "leaf", "flagicon"},
  {"Together", "Menu_Together", "pink", "headicon"},
  {"Garage", "Menu_Garage", "sky", "wheel"},
  {"Table", "Menu_Table", "red", "tableicon"},
  {"Online", "Menu_Online", "mint", "globe"},
  {"Settings", "Menu_Settings", "plum", "gear"},
  {"Quit", "Menu_Quit", "slate", "cross"},
}
-- Two columns of buttons for thumbs, a little narrower where the kart stands beside them. What one comes for is larger, and the
-- rest shares the room below.
local step = math.min(138, 520 / (math.ceil(#ways / 2) - 1))
local function place(i, width)
  local column, row = (i - 1) % 2, math.floor((i - 1) / 2)
  return {x = column * (width + 24), y = row == 0 and 0 or -188 - (row - 1) * step, w = width,
    h = row == 0 and 170 or step - 18, anchor = "topleft"}
end
local buttons = {}
for i, entry in ipairs(ways) do
  buttons[i] = MenuButton(entry[1], place(i, 400), entry[2], entry[3], entry[4], place(i, 470), i <= 2 and 58 or 44)
end
-- What the career has brought so far, in its button's corner.
table.insert(buttons[1].children, Label("Stars", "", {rect = {x = -22, y = -14, w = 160, h = 44, anchor = "topright"}, fontSize = 34,
  bold = true, color = paint "cream", outlineWidth = 2, outlineColor = paint("ink", 0.55), alignment = TextAlign.MiddleRight,
  [1] = LayoutElement {ignoreLayout = true}}))
Template "TitleView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  Object "Head" {
    rect = {x = 110, y = -70, w = 860, h = 250, anchor = "topleft"}, upright = {y = -130, w = 860, h = 250, anchor = "top"},
    Image "Wheel" {rect = {x = 95, w = 190, h = 190, anchor = "left", pivot = "center"}, sprite = ui "wheel", raycastTarget = false},
    LocalLabel("Name", "Title_Game", {rect = {x = 220, y = 24, w = 760, h = 170, anchor = "left"}, fontSize = 140, bold = true,
      color = paint "white", outlineWidth = 6, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
    LocalLabel("Line", "Title_Sub", {rect = {x = 228, y = -82, w = 760, h = 60, anchor = "left"}, fontSize = 48, bold = true,
      color = paint "sun", outlineWidth = 6, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
  },
  Object "Buttons" {rect = {x = 120, y = -370, w = 824, h = 590, anchor = "topleft"},
    upright = {y = 110, w = 964, h = 590, anchor = "bottom"}, buttons},
  Text "Version" {rect = {x = -30, y = 20, w = 600, h = 40, anchor = "bottomright"}, fontSize = 26, color = paint "white",
    alignment = TextAlign.MiddleRight, outlineWidth = 1.5, outlineColor = paint("ink", 0.7)},
}
