-- The drivers, each known from behind by what is on the head.

local white, ink = "#ffffff", "#22314f"

-- Heads are balls of this size; what belongs to a face lies on them, at degrees to the right and up.
local wide, high, deep = 0.31, 0.29, 0.3
local function onHead(yaw, up, out)
  local a, b, k = math.rad(yaw), math.rad(up), out or 1
  return {math.sin(a) * math.cos(b) * wide * k, math.sin(b) * high * k, math.cos(a) * math.cos(b) * deep * k}
end
local function dab(yaw, up, w, h, tint, out, small)
  return {group = {{lathe = {1, 0, 0, 0.3}, steps = 9, scale = {w, 0.03, h}, color = tint, dark = tint}},
    at = onHead(yaw, up, out or 0.985), turn = {90 - up, yaw, 0}, small = small}
end
local function stroke(points, thick, tint)
  local tube = {thick}
  for _, p in ipairs(points) do for _, v in ipairs(onHead(p[1], p[2], 1.01)) do tube[#tube + 1] = v end end
  return {tube = tube, steps = 3, color = tint, dark = tint, small = true}
end
local function eyes(o)
  local list = {}
  for _, side in ipairs {-1, 1} do
    list[#list + 1] = dab(side * 21, 4, 0.074, o.open or 0.1, white)
    list[#list + 1] = dab(side * 18.5, 3, 0.046, math.min(o.open or 0.1, 0.068), o.eye or ink, 1.012)
    list[#list + 1] = dab(side * 18.5 + 3, 7, 0.016, 0.018, white, 1.035, true)
    local tilt = o.brow or 0
    if o.brows ~= 0 then
      list[#list + 1] = stroke({{side * 10, 27 - tilt}, {side * 22, 30}, {side * 33, 25 + tilt}}, o.brows or 0.016, o.hair)
    end
    list[#list + 1] = dab(side * 43, -14, 0.045, 0.032, o.cheek or "#ff9c8a", nil, true)
  end
  return {group = list}
end
local smiles = {
  broad = {{-22, -20}, {-11, -28}, {0, -31}, {11, -28}, {22, -20}}, half = {{-10, -26}, {4, -28}, {17, -21}},
  calm = {{-11, -25}, {0, -28}, {11, -25}}, firm = {{-12, -27}, {0, -25}, {12, -27}},
}
local function face(o)
  return {
    {ball = {wide, high, deep}, steps = 6, color = o.skin, dark = o.skin}, eyes(o), stroke(smiles[o.smile], 0.015, "#8a3b34"),
    {lathe = {0.04, 0, 0, 0.045}, steps = 6, at = onHead(0, -7, 0.98), turn = {90, 0, 0}, color = o.nose or o.skin, small = true},
    pairOf {{lathe = {0.07, 0, 0.05, 0.04, 0, 0.03}, steps = 6, at = {wide * 0.96, -0.02, 0}, turn = {0, 0, -90}, color = o.skin,
      small = true}}, {group = o.beard or {}},
  }
end
-- A dome a little larger than the head: hair, a cap, a helmet. `back` is how far it is pushed back, in degrees.
local function cap(tint, size, back)
  return {lathe = {0.97, -0.2, 1, 0.06, 0.86, 0.52, 0.5, 0.86, 0, 1}, steps = 12, scale = {wide * size, high * size, deep * size},
    at = {0, 0.06, -0.035}, turn = {-(back or 14), 0, 0}, color = tint}
end

local function moustache(tint)
  return pairOf {{ball = {0.12, 0.045, 0.05}, steps = 3, at = {0.08, -0.085, 0.29}, turn = {0, 15, -14}, color = tint, small = true}}
end

local drivers = {
  -- Curious about everything, with a woollen cap that somebody knitted for her.
  mika = {suit = palette.sea, glove = palette.sun, face = {skin = "#ffd9b3", hair = "#b8743a", smile = "broad"}, top = {
    cap(palette.sun, 1.07),
    {lathe = {1.04, -0.18, 1.17, 0.04, 1.06, 0.26}, steps = 12, scale = {wide, high, deep}, at = {0, 0.06, -0.03},
      turn = {-12, 0, 0}, color = white},
    {ball = 0.105, steps = 4, at = {0, 0.41, -0.08}, color = white}}},
  -- Has never been second, as he tells it.
  bram = {suit = white, glove = palette.red,
    face = {skin = "#f7c79a", hair = "#5a3420", smile = "half", brow = 4, brows = 0.022, open = 0.085}, top = {
    cap("#ff5f62", 1.12),
    {lathe = {0.97, -0.2, 1, 0.06, 0.86, 0.52, 0.5, 0.86, 0, 1}, steps = 12, scale = {0.13, high * 1.16, deep * 1.16},
      at = {0, 0.06, -0.035},
      turn = {-14, 0, 0}, color = white, dark = "#e4ebf4"},
    {loft = {0.1, 0.24, 0.02, 0.21, 0.32, 0.2, 0.02, 0.2, 0.36, 0, 0, 0.19}, steps = 6, color = ink, small = true},
    {lathe = {0.17, -0.05, 0.22, 0, 0.17, 0.06}, steps = 8, at = {0, -0.28, 0}, color = palette.sky, small = true}}},
  -- Speaks little, brakes late. Found her hat in the wood.
  suki = {suit = palette.leaf, glove = "#ffe9c2", face = {skin = "#ffe0bd", hair = "#3a2a2a", smile = "calm", open = 0.08}, top = {
    {lathe = {0.7, -0.72, 0.98, -0.3, 1, 0.3}, steps = 10, scale = {wide * 1.05, high, deep * 0.98}, at = {0, 0, -0.075},
      turn = {-6, 0, 0}, color = "#4a3434",
      dark = "#32242a"},
    {lathe = {0.3, 0, 0.45, 0.02, 0.42, 0.13, 0.26, 0.25, 0, 0.3}, steps = 12, at = {0, 0.1, -0.03}, turn = {-10, 0, 0},
      color = "#b87c46", dark = palette.bark},
    {tube = {0.03, 0, 0.38, -0.08, 0.02, 0.47, -0.1, 0.09, 0.53, -0.1}, steps = 4, color = palette.bark, small = true}}},
  -- Forty years at sea, and finds roads rather narrow.
  otis = {suit = palette.deep, glove = white,
    face = {skin = "#b5764a", hair = white, smile = "firm", brows = 0.028, cheek = "#cf8358", nose = "#c98458", beard = {
    {ball = {0.26, 0.19, 0.15}, steps = 5, at = {0, -0.21, 0.16}, color = white, dark = "#dfe7f0"}, moustache(white)}}, top = {
    {lathe = {0.3, 0, 0.315, 0.1}, steps = 11, at = {0, 0.13, -0.02}, turn = {-8, 0, 0}, color = palette.sea, dark = palette.deep},
    {lathe = {0.315, 0.09, 0.42, 0.18, 0.38, 0.24, 0, 0.27}, steps = 12, at = {0, 0.13, -0.02}, turn = {-8, 0, 0},
      color = white, dark = "#dfe7f0"},
    {loft = {0.2, 0.22, 0.02, 0.16, 0.36, 0.17, 0.02, 0.13, 0.4, 0, 0, 0.12}, steps = 6, color = ink, small = true},
    {lathe = {1, 0, 0, 0.4}, steps = 7, scale = 0.055, at = {0, 0.22, 0.285}, turn = {82, 0, 0}, color = palette.sun, small = true}}},
  -- Sings in the bends. Goggles for the wind, and hair that needs no comb and hides her brows.
  fern = {suit = palette.pink, glove = white,
    face = {skin = "#d9a06c", hair = "#e8662e", brows = 0, smile = "broad", cheek = "#ee8468", eye = "#2a5a3a"}, top = {
    cap("#ff8a3d", 1.09, 20),
    {loft = {-1.02, 0, 0, 0.2, -0.86, 0.1, 0.08, 0.24, -0.62, 0.17, 0.14, 0.3, -0.4, 0.12, 0.11, 0.31, -0.26, 0.06, 0.06, 0.24},
      steps = 8, color = "#ffa04e",
      dark = "#ee6f30"},
    {lathe = {0.08, -0.05, 0.1, 0, 0.08, 0.05}, steps = 8, at = {0, 0.25, -0.27}, turn = {-62, 0, 0}, color = palette.plum, small = true},
    {lathe = {0.338, 0, 0.338, 0.06}, steps = 11, at = {0, 0.15, -0.03}, turn = {-14, 0, 0}, color = palette.plum, small = true},
    pairOf {{lathe = {0.1, 0, 0.09, 0.05, 0, 0.075}, steps = 8, at = {0.105, 0.235, 0.22}, turn = {58, 18, 0}, color = "#c8f0ff",
      dark = "#8fd0f0", small = true}}}},
  -- Grumbles, waters his kart every morning, and lets nobody by.
  rook = {suit = palette.orange, glove = ink,
    face = {skin = "#8a5636", hair = "#2a2026", smile = "firm", brow = 8, brows = 0.026, cheek = "#9c6240", open = 0.07}, top = {
    cap("#6a4634", 1.03), {group = {
      {lathe = {0.1, 0, 0, 0.26}, steps = 5, at = {0, 0.25, 0.18}, turn = {34, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"},
      {lathe = {0.12, 0, 0, 0.36}, steps = 5, at = {0, 0.31, 0.03}, turn = {4, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"},
      {lathe = {0.12, 0, 0, 0.36}, steps = 5, at = {0, 0.28, -0.14}, turn = {-26, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"},
      {lathe = {0.11, 0, 0, 0.3}, steps = 5, at = {0, 0.16, -0.27}, turn = {-58, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"}}}}},
  -- Laughs before the others know why. Two buns, tied up for speed.
  pipa = {suit = palette.mint, glove = palette.pink, face = {skin = "#f6cfa6", hair = "#5b3a8c", smile = "broad", eye = "#3a2a5a"}, top = {
    cap("#6a45a8", 1.06, 18), pairOf {{ball = {0.17, 0.17, 0.15}, steps = 5, at = {0.25, 0.27, -0.06}, color = "#7d55c0", dark = "#5b3a8c"},
      {lathe = {0.1, -0.03, 0.12, 0, 0.1, 0.03}, steps = 7, at = {0.17, 0.2, -0.05}, turn = {0, 0, -45},
        color = palette.sun, small = true}}}},
  -- Gets up before the sun and is still never in a hurry. The hat has seen more harvests than he has.
  gus = {suit = "#4f74b8", glove = "#c98a52",
    face = {skin = "#f2bd92", hair = "#8a5a34", smile = "half", nose = "#e79a7a", beard = {moustache "#a06a3c"}}, top = {
    {lathe = {0.64, 0.01, 0.66, 0.05, 0.34, 0.09, 0.3, 0.28, 0.2, 0.33, 0, 0.34}, steps = 13, at = {0, 0.14, -0.03}, turn = {-9, 0, 0},
      color = "#ffdf8a", dark = "#d9a548"},
    {lathe = {0.345, 0.09, 0.325, 0.17}, steps = 13, at = {0, 0.14, -0.03}, turn = {-9, 0, 0}, color = palette.red, dark = palette.red},
    {lathe = {0.62, 0.01, 0.3, 0.0}, steps = 13, at = {0, 0.14, -0.03}, turn = {-9, 0, 0}, color = "#c98f3c",
      dark = "#c98f3c", small = true}}},
}

local function torso(o)
  return {{loft = {-0.17, 0, 0, 0.2, -0.15, 0.14, 0.17, 0.2, -0.04, 0.22, 0.24, 0.2, 0.07, 0.2, 0.22, 0.19, 0.16, 0, 0, 0.17},
    steps = 8, color = o.suit},
    {lathe = {0.13, 0.36, 0.11, 0.44}, steps = 7, small = true, at = {0, 0, -0.02}, color = o.glove}}
end
-- From the shoulder forwards.
local function arm(o)
  return {{tube = {0.075, 0, 0, -0.04, 0, -0.02, 0.16, 0, 0, 0.34}, steps = 5, color = o.suit},
    {ball = 0.085, steps = 3, at = {0, 0.005, 0.38}, color = o.glove}}
end

local function legs(o)
  return {pairOf {{tube = {0.085, 0.1, 0.46, 0, 0.11, 0.06, 0}, steps = 6, color = o.suit},
    {ball = {0.09, 0.07, 0.14}, steps = 3, at = {0.11, 0.06, 0.04}, color = o.glove}}}
end

-- Hats of the shop. They take the place of whatever a driver wears; below the open ones one sees short hair.
KartModel "hat_cap" {cap(palette.red, 1.1, 16), {loft = {0.16, 0.24, 0.025, 0.19, 0.36, 0.21, 0.025, 0.16, 0.46, 0, 0, 0.14}, steps = 8,
  color = white, dark = "#dfe7f0"}, {ball = 0.04, steps = 3, at = {0, 0.385, -0.12}, color = white}}
-- Hair is seen between them.
KartModel "hat_phones" {
  {group = {{lathe = {1.13, -0.07, 1.17, 0, 1.13, 0.07}, steps = 18, color = palette.ink}}, scale = {wide, 0.5, high},
    at = {0, 0.05, 0}, turn = {90, 0, 0}},
  pairOf {{lathe = {0.09, 0, 0.13, 0.02, 0.13, 0.07, 0.09, 0.1, 0, 0.1}, steps = 11, at = {wide * 0.96, -0.01, 0}, turn = {0, 0, -90},
    color = palette.sun, dark = "#f2a52c"},
    {lathe = {0.07, 0, 0, 0.02}, steps = 9, at = {wide * 0.96 + 0.1, -0.01, 0}, turn = {0, 0, -90}, color = palette.red}},
}
local crown = {{lathe = {0.19, 0, 0.22, 0.14}, steps = 10, at = {0, 0.33, -0.04}, color = palette.sun, dark = "#f2a52c"},
  {lathe = {0.21, 0.14, 0.18, 0.02}, steps = 10, at = {0, 0.33, -0.04}, color = "#f2a52c"}}
for i = 0, 4 do
  crown[#crown + 1] = {group = {{lathe = {0.07, 0, 0, 0.14}, steps = 4, at = {0, 0.13, 0.2}, color = palette.sun},
    {ball = 0.032, steps = 3, at = {0, 0.28, 0.2}, color = palette.red}}, at = {0, 0.33, -0.04}, turn = {0, i * 72, 0}}
end
KartModel "hat_crown" (crown)

local heads = {}
for name, o in pairs(drivers) do
  heads[name] = face(o.face)
  KartModel("head_" .. name)(heads[name])
  KartModel("top_" .. name)(o.top)
  KartModel("short_" .. name) {cap(o.face.hair, 1.05, 20)}
end
-- Skins wear another suit.
eachSkin(kartDrivers, function(_, skin, place, look)
  local plain = drivers[kartDrivers[place]]
  drivers[skin] = {suit = look.color, glove = white, top = plain.top}
  heads[skin] = heads[kartDrivers[place]]
end)
for name, o in pairs(drivers) do
  KartModel("torso_" .. name)(torso(o))
  KartModel("arm_" .. name)(arm(o))
  KartModel("legs_" .. name)(legs(o))
  Model("fardriver_" .. name)(Simple {{group = torso(o)}, {group = {{group = heads[name]}, {group = o.top}}, at = driverPlaces.head}})
end
