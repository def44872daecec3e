-- What lies on a course to be taken.

-- A coin with a raised rim and a lozenge on both sides.
local side = {group = {
  {lathe = {0.46, 0.05, 0.36, 0.06, 0.33, 0.02, 0, 0.02}, steps = 12, color = "#ffc93c", dark = "#ffb52e"},
  {plane = {0.24, 0.24}, at = {0, 0.03, 0}, turn = {0, 45, 0}, color = "#fff0a8", dark = "#fff0a8"}}}
Model "coin" {{group = {
  {lathe = {0.46, -0.05, 0.46, 0.05}, steps = 12, color = "#f6a92c", dark = "#f09a24"}, side,
  {group = {side}, turn = {180, 0, 0}}}, turn = {90, 0, 0}}}

-- Whoever drives into it gets what is in the parcel. It floats in a bubble.
Model "parcel" {
  {box = {0.72, 0.62, 0.72}, round = 0.07, steps = 1, color = "#ff6b6b", dark = "#e8485c"},
  {box = {0.18, 0.65, 0.75}, color = "#ffd84a", dark = "#ffc93c"},
  {box = {0.75, 0.65, 0.18}, color = "#ffd84a", dark = "#ffc93c"},
  {group = {pairOf {{ball = {0.2, 0.07, 0.1}, steps = 3, at = {0.17, 0, 0}, turn = {0, 0, 24}, color = "#ffd84a"}}}, at = {0, 0.37, 0}},
  {ball = 0.78, steps = 5, at = {0, 0.06, 0}, color = "#ffffff", dark = "#ffffff", part = 2},
}
Material "bubble" {shader = "Transparent", color = color("#9fe8ff", 0.22), gloss = 1}
