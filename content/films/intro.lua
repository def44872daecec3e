-- What a new player sees first: the courses, who drives there, and what all of it is called.
local function racer(number, eye)
  return {size = {640, 420}, {photo = {OwnKart("Kart", number)}, eye = eye, to = {0, 0.62, 0}, view = 27}}
end
local fromFront, fromSide = {2.6, 1.2, 4.2}, {4.9, 1.1, 0.8}

-- Air that rushes by.
local streak = {size = {700, 10}, {box = {0, 1, 700, 8, 4}, fill = "#ffffff", alpha = 0.55, soft = 5}}
local function rush(shot, heights)
  for i, y in ipairs(heights) do
    shot[#shot + 1] = {picture = streak, from = {-400 - i * 90, y, 1 + i % 3 * 0.4}, to = {1700, y, 1 + i % 3 * 0.4}, start = i * 0.13 % 0.9, takes = 0.5}
  end
  return shot
end
-- Between two shots.
local blink = {picture = {size = {64, 36}, back = "#fff6e4"}, from = {640, 360, 21, 1}, to = {640, 360, 21, 0}, takes = 0.3}

local courses = {"ui/loadingatlas:tip_0", "ui/loadingatlas:tip_1", "ui/loadingatlas:tip_2"}

local stage = {size = {640, 360}, back = palette.sun, backTo = palette.orange}
for i = 0, 11 do
  local a, b = math.rad(i * 30 + 8), math.rad(i * 30 + 23)
  stage[i + 1] = {poly = {320, 180, 320 + 500 * math.cos(a), 180 + 500 * math.sin(a), 320 + 500 * math.cos(b), 180 + 500 * math.sin(b)}, fill = "#ffe69a", alpha = 0.5}
end

Film "intro" {
  size = {1280, 720}, rate = 25, sound = {"gameroot:BGM_Ingame", "palm_bay"},
  {length = 1.5, {sprite = courses[1], from = {640, 360, 1.25}, to = {640, 360, 1.02}}},
  {length = 1.5, {sprite = courses[2], from = {560, 360, 1.15}, to = {720, 360, 1.15}}, blink},
  rush({length = 1.5, {sprite = courses[3], from = {700, 360, 1.1}, to = {600, 340, 1.3}}, blink}, {560, 300, 430, 640, 220}),
  {length = 2.7,
    {picture = stage, from = {640, 360, 2.1}, to = {640, 360, 2.6}},
    {picture = racer(2, fromFront), from = {-400, 210, 0.8}, to = {250, 220, 0.9}, start = 0.15, takes = 0.6, eases = true},
    {picture = racer(5, fromFront), from = {1700, 210, 0.8}, to = {1030, 220, 0.9}, start = 0.3, takes = 0.6, eases = true},
    {picture = racer(0, fromFront), from = {640, -300, 1}, to = {640, 215, 1.25}, start = 0.45, takes = 0.6, eases = true},
    {words = "Rondel", size = 210, from = {640, 900}, to = {640, 555}, start = 0.7, takes = 0.5, eases = true}, blink},
}
