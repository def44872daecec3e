-- Letters drawn with a round pen, for what is painted on roads and boards: strokes on a grid, 4 wide and 6 high.
local round = {1.2, 0, 0, 1.4, 0, 4.6, 1.2, 6, 2.8, 6, 4, 4.6, 4, 1.4, 2.8, 0, 1.2, 0}
local bow = {0, 0, 0, 6, 2.7, 6, 4, 5.1, 4, 3.7, 2.7, 2.8, 0, 2.8}
local letters = {
  A = {{0, 0, 2, 6, 4, 0}, {0.8, 2, 3.2, 2}}, B = {bow, {2.7, 2.8, 4, 2, 4, 0.9, 2.8, 0, 0, 0}}, C = {{4, 5, 2.8, 6, 1.2, 6, 0, 4.6, 0, 1.4, 1.2, 0, 2.8, 0, 4, 1}},
  D = {{0, 0, 0, 6, 2.2, 6, 4, 4.4, 4, 1.6, 2.2, 0, 0, 0}}, E = {{4, 0, 0, 0, 0, 6, 4, 6}, {0, 3.1, 3.2, 3.1}}, F = {{0, 0, 0, 6, 4, 6}, {0, 3.1, 3.2, 3.1}},
  G = {{4, 5, 2.8, 6, 1.2, 6, 0, 4.6, 0, 1.4, 1.2, 0, 2.8, 0, 4, 1.2, 4, 2.8, 2.4, 2.8}}, H = {{0, 0, 0, 6}, {4, 0, 4, 6}, {0, 3, 4, 3}}, I = {{2, 0, 2, 6}},
  J = {{3.6, 6, 3.6, 1.2, 2.4, 0, 1.2, 0, 0.2, 1.2}}, K = {{0, 0, 0, 6}, {4, 6, 0, 2.6}, {1.4, 3.7, 4, 0}}, L = {{0, 6, 0, 0, 4, 0}}, M = {{0, 0, 0, 6, 2, 2.6, 4, 6, 4, 0}},
  N = {{0, 0, 0, 6, 4, 0, 4, 6}}, O = {round}, P = {bow}, Q = {round, {2.6, 1.6, 4.2, -0.3}}, R = {bow, {2, 2.8, 4, 0}},
  S = {{3.8, 5.1, 2.7, 6, 1.2, 6, 0.1, 5, 0.1, 4, 1.1, 3.2, 2.9, 2.8, 3.9, 2, 3.9, 1, 2.8, 0, 1.2, 0, 0.1, 0.9}}, T = {{2, 0, 2, 6}, {0, 6, 4, 6}},
  U = {{0, 6, 0, 1.4, 1.2, 0, 2.8, 0, 4, 1.4, 4, 6}}, V = {{0, 6, 2, 0, 4, 6}}, W = {{0, 6, 0.9, 0, 2, 3.8, 3.1, 0, 4, 6}}, X = {{0, 0, 4, 6}, {0, 6, 4, 0}},
  Y = {{2, 0, 2, 3, 0, 6}, {2, 3, 4, 6}}, Z = {{0, 6, 4, 6, 0, 0, 4, 0}},
}

-- A word as a shape for pictures, in the middle of a field {x, y, width, height}; `o` has its fill and the like.
function Lettering(text, field, o)
  local wide, strokes, x = #text * 5.6 - 1.6, {}, 0
  local unit = math.min(field[3] / (wide + 1.2), field[4] / 7.2)
  local left, low = field[1] + (field[3] - wide * unit) / 2, field[2] + (field[4] - 6 * unit) / 2
  for letter in text:gmatch "." do
    for _, stroke in ipairs(letters[letter] or {}) do
      local line = {}
      for i = 1, #stroke, 2 do line[i], line[i + 1] = left + (x + stroke[i]) * unit, low + stroke[i + 1] * unit end
      strokes[#strokes + 1] = line
    end
    x = x + 5.6
  end
  local shape = {pen = strokes, width = unit * 1.15}
  for key, value in pairs(o) do shape[key] = value end
  return shape
end
