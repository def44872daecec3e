-- What lies on a course to be taken.

local face = {}
for i = 0, 2 do face[i + 1] = {box = {0.62, 0.035, 0.1}, turn = {0, i * 60, 0}, color = "#fff0a8", dark = "#ffe07a"} end
Model "coin" {{group = {
  {lathe = {0.4, -0.06, 0.46, -0.03, 0.46, 0.03, 0.4, 0.06, 0.33, 0.02, 0, 0.02}, steps = 16, color = "#ffc93c", dark = "#f09a24"},
  {lathe = {0, -0.02, 0.33, -0.02, 0.4, -0.06}, steps = 16, color = "#ffc93c", dark = "#f09a24"}, {group = face}}, turn = {90, 0, 0}}}

-- Whoever drives into it gets what is in the parcel. It floats in a bubble.
Model "parcel" {
  {box = {0.72, 0.62, 0.72}, round = 0.07, steps = 1, color = "#ff6b6b", dark = "#e8485c"}, {box = {0.18, 0.65, 0.75}, color = "#ffd84a", dark = "#ffc93c"},
  {box = {0.75, 0.65, 0.18}, color = "#ffd84a", dark = "#ffc93c"},
  {group = {pairOf {{ball = {0.2, 0.07, 0.1}, steps = 4, at = {0.17, 0, 0}, turn = {0, 0, 24}, color = "#ffd84a"}}}, at = {0, 0.37, 0}},
  {ball = 0.78, steps = 8, at = {0, 0.06, 0}, color = "#ffffff", dark = "#ffffff", part = 2},
}
Material "bubble" {shader = "Transparent", color = color("#9fe8ff", 0.22), gloss = 1}
