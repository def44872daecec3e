-- Its children are its looks: a dot, a number, a picture, a picture with a number, a text.
local function look(name, parts, first)
  return Object(name) {rect = {fill = true}, active = first or false, parts}
end
local function dot() return Image "Dot" {rect = {fill = true}, sprite = ui "dot", color = paint "red", raycastTarget = false} end
local function number()
  return Text "Count" {rect = {fill = true, inset = 4}, fontSize = 28, bold = true, wrap = false, fits = true, color = paint "white",
    raycastTarget = false}
end
local function icon(w) return Image "Icon" {rect = {w = w, h = w}, raycastTarget = false} end

Template "RedPointItem" {
  rect = {w = 48, h = 48}, LayoutElement {ignoreLayout = true},
  RedPoint {TxtCount = ref "Number/Count", ImgIcon = ref "Picture/Icon", ImgIcon2 = ref "Both/Icon", TxtCount2 = ref "Both/Badge/Count",
    TxtText = ref "Words/Text"},
  look("Plain", {dot()}, true), look("Number", {dot(), number()}), look("Picture", {icon(48)}),
  look("Both", {icon(48), Object "Badge" {rect = {x = 16, y = -14, w = 34, h = 34}, dot(), number()}}),
  look("Words", {Image "Back" {rect = {w = 130, h = 44}, sprite = ui "pill", color = paint "red", raycastTarget = false},
    Text "Text" {rect = {w = 114, h = 40}, fontSize = 26, bold = true, wrap = false, fits = true, color = paint "white",
      raycastTarget = false}}),
}
