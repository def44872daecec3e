-- What a new player sees first: what it is like to race here, who drives, and what all of it is called.

-- A racer as seen from five metres away, and what else lies behind it.
local function racer(number, eye, ...)
  return {size = {560, 520}, {group = {...}, at = {0, 50}}, {photo = {OwnKart("Kart", number)}, eye = eye, to = {0, 0.62, 0}, view = 33.1}}
end
local ahead, behind, corner, side = {0, 1.3, 4.8}, {0, 1.7, -4.7}, {2.6, 1.2, 4.2}, {4.6, 1.2, 1.6}

-- Places on the road before the eye: metres away, and to the right.
local function on(road, away, right)
  local size = 4.8 / away
  return {640 + 175 * size * right, road.horizon - road.eye * size, size}
end
local function drives(road, picture, from, to, takes)
  return {picture = picture, from = on(road, from[1], from[2]), to = on(road, to[1], to[2]), takes = takes}
end

local function sparks()
  local shapes, chance = {}, chanceFrom(7)
  for i = 1, 70 do
    local away = chance(130)
    shapes[i] = {circle = {138 - away, 80 + chance(20 + math.floor(away / 2)), 7 - away / 26},
      fill = i % 3 == 0 and "#ffffff" or palette.sky, soft = 2}
  end
  return {group = shapes}
end

-- Between two shots.
local blink = {picture = {size = {64, 36}, back = "#ffffff"}, from = {640, 360, 21, 1}, to = {640, 360, 21, 0}, takes = 0.2}
local half = {640, 360}
local start = CourseMoment("palm_bay", {8, 0, 1.1}, {18, 0, 0.9}, {}, half)
local night = CourseMoment("owl_pass", {60, 2.4, 1.2}, {50, -0.8, 0.9}, {}, half)
local clouds = CourseMoment("kite_heights", {488, 0, 1.9}, {502, 0, 0.9}, {}, half)
local flat, high = {horizon = 377, eye = 84}, {horizon = 420, eye = 200}

local stage = {size = {640, 360}, back = palette.sun, backTo = palette.orange}
for i = 0, 11 do
  local a, b = math.rad(i * 30 + 8), math.rad(i * 30 + 23)
  stage[i + 1] = {poly = {320, 180, 320 + 500 * math.cos(a), 180 + 500 * math.sin(a), 320 + 500 * math.cos(b), 180 + 500 * math.sin(b)},
    fill = "#ffe69a", alpha = 0.5}
end

Film "intro" {
  size = {1280, 720}, rate = 30, sound = {"gameroot:Play_BGM_PalmBay", "PalmBay"},
  -- The field comes towards us, and the last one straight into the picture.
  {length = 1.6,
    {picture = start, from = {640, 360, 2}, to = {640, 360, 2.15}},
    drives(flat, racer(0, ahead), {45, 0.6}, {0.8, 0}),
    drives(flat, racer(3, ahead), {30, 2}, {1.2, 2.6}, 1.1),
    drives(flat, racer(2, ahead), {18, -2}, {1.2, -2.6}, 0.7)},
  {length = 1.4,
    {picture = night, from = {700, 360, 2.2}, to = {580, 360, 2.2}},
    {picture = racer(7, side), from = {-250, 300, 0.6}, to = {760, 290, 0.8}, start = 0.2, takes = 1.2},
    {picture = racer(1, side, sparks()), from = {-300, 260, 0.9}, to = {1500, 190, 1.5}, takes = 1.3}, blink},
  {length = 1.2,
    {picture = clouds, from = {640, 360, 2}, to = {640, 360, 2.7}},
    drives(high, racer(6, behind), {14, 1.6}, {2, 2.6}, 1.1),
    drives(high, racer(4, behind), {5.5, -0.8}, {6.5, -0.2}), blink},
  {length = 1.8,
    {picture = stage, from = {640, 360, 2.1}, to = {640, 360, 2.6}},
    {picture = racer(2, corner), from = {-400, 210, 0.8}, to = {250, 220, 0.9}, start = 0.05, takes = 0.5, eases = true},
    {picture = racer(5, corner), from = {1700, 210, 0.8}, to = {1030, 220, 0.9}, start = 0.15, takes = 0.5, eases = true},
    {picture = racer(0, corner), from = {640, -300, 1}, to = {640, 215, 1.25}, start = 0.25, takes = 0.5, eases = true},
    {words = "Rondel", size = 210, from = {640, 900}, to = {640, 555}, start = 0.45, takes = 0.45, eases = true}, blink},
}
