-- How one drifts, in three parts that each wait until they have been understood.
local function kart(turn, ...)
  local behind = {-2.6 * math.sin(math.rad(turn)), 2.6, -5.6 * math.cos(math.rad(turn))}
  return {size = {300, 320}, {photo = {OwnKart("Kart", 0)}, eye = behind, to = {0, 0.5, 0}, view = 34.2}, {group = {...}, at = {0, 40}}}
end
local function sparks(tint)
  local shapes, chance = {}, chanceFrom(7)
  for i = 1, 26 do shapes[i] = {circle = {60 + chance(180), 14 + chance(50), 2 + chance(6)}, fill = tint, soft = 3} end
  return shapes
end
local road = {size = {640, 360}, back = "#7c8696", backTo = "#5d6675",
  {poly = {0, 250, 640, 330, 640, 360, 0, 360}, fill = palette.sand}, {poly = {0, 238, 640, 318, 640, 332, 0, 252}, fill = palette.red}}
for i = 0, 5 do
  road[#road + 1] = {poly = {i * 120, 90 + i * 15, i * 120 + 60, 98 + i * 15, i * 120 + 60, 108 + i * 15, i * 120, 100 + i * 15},
    fill = "#ffffff"}
end

-- The buttons of the race say what to do, in every language: which are under a finger.
local function part(steers, drifts, driven, from, to)
  local function button(name, pressed, x)
    local place = {x, 62, pressed and 0.44 or 0.38, pressed and 1 or 0.55}
    return {sprite = "ui/ingameui:" .. name .. (pressed and "_down" or ""), from = place, to = place}
  end
  return {length = 2, {picture = road, from = {340, 180, 1.15}, to = {300, 180, 1.15}}, {picture = driven, from = from, to = to},
    button("right", steers, 62), button("drift", drifts, 572)}
end

Film "lesson" {
  size = {640, 360}, rate = 25, sound = {"gameroot:Menu", "hall"},
  part(true, false, kart(0), {120, 190, 0.9}, {260, 200, 0.9}),
  part(true, true, kart(38, sparks "#46b6f2"), {260, 200, 0.9}, {380, 210, 0.9}),
  part(false, false, kart(10, sparks "#ff8a3d"), {380, 210, 0.9}, {760, 250, 0.7}),
}
