-- Parts of round yellow faces, 64 pixels wide and high.
local ink = "#6b4300"

face = {}
function face.head(...) return {{circle = {32, 32, 29}, fill = "#ffa91f", to = "#ffe566"}, ...} end
function face.eyes(y) return {{circle = {22, y, 4.5}, fill = ink}, {circle = {42, y, 4.5}, fill = ink}} end
function face.mouth(points) return {pen = {points}, width = 5, fill = ink} end
function face.laugh()
  return {{poly = {16, 28, 48, 28, 42, 15, 32, 11, 22, 15}, round = 2, fill = ink},
    {poly = {22, 28, 42, 28, 41, 24, 23, 24}, fill = "#ffffff"}}
end
function face.heart(x, y, scale)
  return {group = {{circle = {-8, 6, 9}, fill = "#f2545b"}, {circle = {8, 6, 9}, fill = "#f2545b"},
    {poly = {-16, 2, 16, 2, 0, -17}, round = 1, fill = "#f2545b"}}, at = {x, y}, scale = scale}
end
