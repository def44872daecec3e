-- Wheels: fat tyres, and rims that tell the kinds apart. Of radius 1, with the hub towards +x.

local tyre, dark = "#3a4050", "#272b37"
local function wheel(rim, spoke)
  local shapes = {
    {lathe = {0, -0.36, 0.8, -0.43, 0.94, -0.35, 1, -0.14, 1, 0.14, 0.94, 0.35, 0.8, 0.43, 0.64, 0.4}, steps = 18,
      color = tyre, dark = dark},
    {lathe = {0.67, 0.42, 0.58, 0.45, 0.5, 0.3}, steps = 13, color = rim, dark = rim},
    {lathe = {0.52, 0.31, 0, 0.26}, steps = 7, color = "#4a5468", dark = "#4a5468"},
    {lathe = {0.2, 0.26, 0.17, 0.44, 0, 0.5}, steps = 6, color = rim, dark = rim},
  }
  for i = 1, 5 do
    shapes[#shapes + 1] = {group = {{plane = {0.17, 0.42}, at = {0, 0.36, 0.34}, color = spoke, dark = spoke}}, turn = {0, i * 72, 0}}
  end
  return {{group = shapes, turn = {0, 0, -90}}}
end

for name, look in pairs {road = {"#eef2f8", palette.red}, slick = {palette.red, "#ffffff"}, balloon = {palette.sun, "#ffffff"},
    roller = {palette.mint, palette.ink}} do
  KartModel("wheel_" .. name)(wheel(look[1], look[2]))
end
-- What is left of all of them far away.
Model "disc" {{group = {{lathe = {0, -0.4, 1, -0.36, 1, 0.36, 0.62, 0.42}, steps = 7, color = tyre, dark = dark},
  {lathe = {0.62, 0.42, 0, 0.42}, steps = 7, color = "#dfe5ee", dark = "#dfe5ee"}},
  turn = {0, 0, -90}}}

-- A wheel that hovers; it lies flat. What shines on it turns red when the greater boost is ready.
Model "hoverring" {
  {lathe = {0.19, -0.05, 0.3, -0.06, 0.34, 0, 0.3, 0.06, 0.19, 0.05}, steps = 12, color = "#4a4f7a", dark = dark},
  {lathe = {0.1, -0.03, 0.08, 0.05, 0, 0.07}, steps = 6, color = "#eef2f8"},
  {box = {0.36, 0.03, 0.05}, at = {0, 0, 0}, color = "#eef2f8"}, {box = {0.05, 0.03, 0.36}, at = {0, 0, 0}, color = "#eef2f8"},
}
Model "hoverglow" {{lathe = {0.27, 0.062, 0.2, 0.058, 0.15, 0, 0.19, -0.05}, steps = 12, color = "#ffffff", dark = "#ffffff"},
  {lathe = {0.31, -0.065, 0.25, -0.075}, steps = 12, color = "#ffffff", dark = "#ffffff"}}
for name, hue in pairs {hoverblue = "#8ff0ff", hoverred = "#ff5038"} do Material(name) {shader = "Unlit", color = color(hue)} end
