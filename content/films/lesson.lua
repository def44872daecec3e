-- How one drifts, in three parts that each wait until they have been understood: into a bend, through it, and out of it.
local size = {1280, 720}
-- Comes nearer, as for who drives along it.
local function road(metres)
  return {picture = CourseMoment("palm_bay", {metres, 0, 3.4}, {metres + 25, 0, 1.2}, {}, size),
    from = {640, 360, 1}, to = {640, 360, 1.3}}
end

-- The player's kart from behind, turned to the right by so many degrees. What flies behind it lies over the picture.
local function kart(turn, ...)
  local angle = math.rad(turn)
  return {size = {560, 560},
    {photo = {OwnKart("Kart", 0)}, eye = {5.6 * math.sin(angle), 2.4, -5.6 * math.cos(angle)}, to = {0, 0.6, 0}, view = 34},
    {group = {...}}}
end
-- From a wheel towards the eye: smoke, and the sparks that say how good the drift is.
local function trail(x, y, tint)
  local shapes, chance = {}, chanceFrom(x)
  for i = 0, 5 do
    shapes[#shapes + 1] = {circle = {x - i * 9, y - i * 14, 18 + i * 7}, fill = "#ffffff", alpha = 0.5 - i * 0.07, soft = 14}
  end
  for i = 1, 14 do
    shapes[#shapes + 1] = {circle = {x - 50 + chance(90), y - 44 + chance(70), 3 + chance(5)}, soft = 2,
      fill = i % 3 == 0 and "#ffffff" or tint}
  end
  return {group = shapes}
end
local function drifting(tint) return kart(35, trail(134, 181, tint), trail(294, 129, tint)) end
local function flame(x, y)
  return {group = {{circle = {x, y - 14, 42}, fill = "#ff6a2f", alpha = 0.5, soft = 24},
    {circle = {x, y - 8, 24}, fill = "#ffa53f", soft = 8}, {circle = {x, y, 13}, fill = "#fff6d8", soft = 5}}}
end

-- The buttons of the race say what to do, in every language: which are under a finger.
local function part(steers, drifts, metres, ...)
  local function button(name, pressed, x)
    local place = {x, 124, pressed and 0.88 or 0.76, pressed and 1 or 0.55}
    return {sprite = "ui/ingameui:" .. name .. (pressed and "_down" or ""), from = place, to = place}
  end
  return {length = 2, road(metres), button("right", steers, 124), button("drift", drifts, 1144), ...}
end

local there = {640, 260, 0.8}
Film "lesson" {
  size = size, rate = 25, sound = {"gameroot:Menu", "hall"},
  part(true, false, 200, {picture = kart(10), from = {600, 260, 0.8}, to = there}),
  -- Who holds it longer has red sparks in place of blue ones: they cover them.
  part(true, true, 235, {picture = drifting "#2f9dff", from = there, to = there},
    {picture = drifting "#ff4a2f", from = there, to = there, start = 1}),
  part(false, false, 600, {picture = kart(0, flame(245, 172), flame(315, 172)), from = there, to = {640, 350, 0.35}}),
}
