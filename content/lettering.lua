-- Letters for boards, drawn with a broad pen: strokes on a grid, 4 wide and 6 high.
local round = {1.2, 0, 0, 1.4, 0, 4.6, 1.2, 6, 2.8, 6, 4, 4.6, 4, 1.4, 2.8, 0, 1.2, 0}
local bow = {0, 0, 0, 6, 2.7, 6, 4, 5.1, 4, 3.7, 2.7, 2.8, 0, 2.8}
local letters = {
  A = {{0, 0, 2, 6, 4, 0}, {0.8, 2, 3.2, 2}}, B = {bow, {2.7, 2.8, 4, 2, 4, 0.9, 2.8, 0, 0, 0}},
  C = {{4, 5, 2.8, 6, 1.2, 6, 0, 4.6, 0, 1.4, 1.2, 0, 2.8, 0, 4, 1}},
  D = {{0, 0, 0, 6, 2.2, 6, 4, 4.4, 4, 1.6, 2.2, 0, 0, 0}}, E = {{4, 0, 0, 0, 0, 6, 4, 6}, {0, 3.1, 3.2, 3.1}},
  F = {{0, 0, 0, 6, 4, 6}, {0, 3.1, 3.2, 3.1}},
  G = {{4, 5, 2.8, 6, 1.2, 6, 0, 4.6, 0, 1.4, 1.2, 0, 2.8, 0, 4, 1.2, 4, 2.8, 2.4, 2.8}},
  H = {{0, 0, 0, 6}, {4, 0, 4, 6}, {0, 3, 4, 3}}, I = {{2, 0, 2, 6}},
  J = {{3.6, 6, 3.6, 1.2, 2.4, 0, 1.2, 0, 0.2, 1.2}}, K = {{0, 0, 0, 6}, {4, 6, 0, 2.6}, {1.4, 3.7, 4, 0}}, L = {{0, 6, 0, 0, 4, 0}},
  M = {{0, 0, 0, 6, 2, 2.6, 4, 6, 4, 0}},
  N = {{0, 0, 0, 6, 4, 0, 4, 6}}, O = {round}, P = {bow}, Q = {round, {2.6, 1.6, 4.2, -0.3}}, R = {bow, {2, 2.8, 4, 0}},
  S = {{3.8, 5.1, 2.7, 6, 1.2, 6, 0.1, 5, 0.1, 4, 1.1, 3.2, 2.9, 2.8, 3.9, 2, 3.9, 1, 2.8, 0, 1.2, 0, 0.1, 0.9}},
  T = {{2, 0, 2, 6}, {0, 6, 4, 6}},
  U = {{0, 6, 0, 1.4, 1.2, 0, 2.8, 0, 4, 1.4, 4, 6}}, V = {{0, 6, 2, 0, 4, 6}}, W = {{0, 6, 0.9, 0, 2, 3.8, 3.1, 0, 4, 6}},
  X = {{0, 0, 4, 6}, {0, 6, 4, 0}},
  Y = {{2, 0, 2, 3, 0, 6}, {2, 3, 4, 6}}, Z = {{0, 6, 4, 6, 0, 0, 4, 0}},
}

-- A word as flat shapes for models, in the middle of a field of this size that looks along -z.
function Lettering(text, width, height, ink)
  local wide, shapes, left = #text * 5.6 - 1.6, {}, 0
  local unit, pen = math.min(width / wide, height / 6), 1.1
  for letter in text:gmatch "." do
    for _, stroke in ipairs(letters[letter] or {}) do
      for i = 1, #stroke - 3, 2 do
        local x, y, dx, dy = stroke[i] + left - wide / 2, stroke[i + 1] - 3, stroke[i + 2] - stroke[i], stroke[i + 3] - stroke[i + 1]
        shapes[#shapes + 1] = {group = {{plane = {math.sqrt(dx ^ 2 + dy ^ 2) * unit, pen * unit}, turn = {-90, 0, 0}, color = ink,
          dark = ink, part = 2}}, at = {(x + dx / 2) * unit, (y + dy / 2) * unit, 0}, turn = {0, 0, math.deg(math.atan2(dy, dx))}}
        for _, joint in ipairs(i == 1 and {0, 1} or {1}) do
          shapes[#shapes + 1] = {lathe = {pen / 2 * unit, 0, 0, 0.002}, steps = 7,
            at = {(x + dx * joint) * unit, (y + dy * joint) * unit, 0}, turn = {-90, 0, 0}, color = ink, dark = ink, part = 2}
        end
      end
    end
    left = left + 5.6
  end
  return {group = shapes}
end
