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
local function stroke(points, thick, tint, out)
  local tube = {thick}
  for _, p in ipairs(points) do for _, v in ipairs(onHead(p[1], p[2], out or 1.01)) do tube[#tube + 1] = v end end
  -- With fewer sides, what glints on it makes stitches of a mouth.
  return {tube = tube, steps = 5, color = tint, dark = tint, small = true}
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
-- So far back that no brow lies on it.
local worn = 28
local function stripe(size, back) return with(cap(white, size, back), {scale = {0.1, high * size, deep * size}, dark = "#e4ebf4"}) end

local function moustache(tint)
  return pairOf {{ball = {0.12, 0.045, 0.05}, steps = 3, at = {0.08, -0.085, 0.29}, turn = {0, 15, -14}, color = tint, small = true}}
end

local drivers = complete(kartDrivers, {
  -- Curious about everything, with a woollen cap that somebody knitted for her.
  mika = {suit = palette.sea, glove = palette.sun, face = {skin = "#ffd9b3", hair = "#b8743a", smile = "broad"}, top = {
    cap(palette.sun, 1.07),
    {lathe = {1.04, -0.18, 1.17, 0.04, 1.06, 0.26}, steps = 12, scale = {wide, high, deep}, at = {0, 0.06, -0.03},
      turn = {-12, 0, 0}, color = white},
    {ball = 0.105, steps = 4, at = {0, 0.41, -0.08}, color = white}}},
  -- Has never been second, as he tells it.
  bram = {suit = white, glove = palette.red,
    face = {skin = "#f7c79a", hair = "#5a3420", smile = "half", brow = 4, brows = 0.022, open = 0.085}, top = {
    cap("#ff5f62", 1.08, worn), stripe(1.16, worn),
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
    {lathe = {0.352, 0, 0.335, 0.06}, steps = 11, scale = {0.95, 1, 1}, at = {0, 0.15, -0.03}, turn = {-14, 0, 0},
      color = palette.plum, small = true},
    pairOf {{lathe = {0.1, 0, 0.09, 0.05, 0, 0.075}, steps = 8, at = {0.105, 0.235, 0.22}, turn = {58, 18, 0}, color = "#c8f0ff",
      dark = "#8fd0f0", small = true}}}},
  -- Grumbles, waters his kart every morning, and lets nobody by.
  rook = {suit = palette.orange, glove = ink,
    face = {skin = "#8a5636", hair = "#2a2026", smile = "firm", brow = 8, brows = 0.026, cheek = "#9c6240", open = 0.07}, top = {
    cap("#6a4634", 1.05), {group = {
      {lathe = {0.1, 0, 0, 0.26}, steps = 5, at = {0, 0.25, 0.18}, turn = {34, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"},
      {lathe = {0.12, 0, 0, 0.36}, steps = 5, at = {0, 0.31, 0.03}, turn = {4, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"},
      {lathe = {0.12, 0, 0, 0.36}, steps = 5, at = {0, 0.28, -0.14}, turn = {-26, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"},
      {lathe = {0.11, 0, 0, 0.3}, steps = 5, at = {0, 0.16, -0.27}, turn = {-58, 0, 0}, scale = {0.7, 1, 1.2}, color = "#b4f05a"}}}}},
  -- Laughs before the others know why. Two buns, tied up for speed.
  pipa = {suit = palette.mint, glove = palette.pink, face = {skin = "#f6cfa6", hair = "#5b3a8c", smile = "broad", eye = "#3a2a5a"}, top = {
    cap("#6a45a8", 1.06, 34), pairOf {{ball = {0.17, 0.17, 0.15}, steps = 5, at = {0.25, 0.27, -0.06}, color = "#7d55c0", dark = "#5b3a8c"},
      {lathe = {0.1, -0.03, 0.12, 0, 0.1, 0.03}, steps = 7, at = {0.17, 0.2, -0.05}, turn = {0, 0, -45},
        color = palette.sun, small = true}}}},
  -- Gets up before the sun and is still never in a hurry. The hat has seen more harvests than he has.
  gus = {suit = "#4f74b8", glove = "#c98a52",
    face = {skin = "#f2bd92", hair = "#8a5a34", smile = "half", nose = "#e79a7a", beard = {moustache "#a06a3c"}}, top = {
    {lathe = {0.58, 0.01, 0.6, 0.05, 0.34, 0.09, 0.3, 0.28, 0.2, 0.33, 0, 0.34}, steps = 13, at = {0, 0.14, -0.03}, turn = {-9, 0, 0},
      color = "#ffdf8a", dark = "#d9a548"},
    {lathe = {0.345, 0.09, 0.325, 0.17}, steps = 13, at = {0, 0.14, -0.03}, turn = {-9, 0, 0}, color = palette.red, dark = palette.red},
    {lathe = {0.22, 0, 0.58, 0.01}, steps = 13, at = {0, 0.14, -0.03}, turn = {-9, 0, 0}, color = "#c98f3c",
      dark = "#c98f3c", small = true}}},
})

local function torso(o)
  return {{loft = {-0.17, 0, 0, 0.2, -0.15, 0.14, 0.17, 0.2, -0.04, 0.22, 0.24, 0.2, 0.07, 0.2, 0.22, 0.19, 0.16, 0, 0, 0.17},
    steps = 8, color = o.suit},
    {lathe = {0.13, 0.36, 0.11, 0.44}, steps = 7, small = true, at = {0, 0, -0.02}, color = o.glove}}
end
-- From the shoulder forwards.
local function arm(o)
  return {{tube = {0.075, 0, 0, -0.04, 0, -0.02, 0.16, 0, 0, 0.34}, steps = 5, color = o.suit},
    {ball = 0.075, steps = 3, at = {0, 0, -0.04}, color = o.suit, small = true},
    {ball = 0.085, steps = 3, at = {0, 0.005, 0.38}, color = o.glove}}
end

local function legs(o)
  return {pairOf {{tube = {0.085, 0.1, 0.46, 0, 0.11, 0.06, 0}, steps = 6, color = o.suit},
    {ball = {0.09, 0.07, 0.14}, steps = 3, at = {0.11, 0.06, 0.04}, color = o.glove}}}
end

-- Hats of the shop. They take the place of whatever a driver wears; below the open ones one sees short hair.
KartModel "hat_cap" {cap(palette.red, 1.1, worn), {loft = {0.16, 0.24, 0.025, 0.19, 0.36, 0.21, 0.025, 0.16, 0.46, 0, 0, 0.14},
  steps = 8, color = white, dark = "#dfe7f0"}, {ball = 0.04, steps = 3, at = {0, 0.35, -0.19}, color = white}}
-- From ear to ear.
local bow = {0.026}
for up = 0, 180, 15 do
  for _, v in ipairs(onHead(90, up, 1.27)) do bow[#bow + 1] = v end
end
KartModel "hat_phones" {{tube = bow, steps = 5, color = palette.ink},
  pairOf {{lathe = {0.09, 0, 0.13, 0.02, 0.13, 0.07, 0.09, 0.1, 0, 0.1}, steps = 11, at = {wide * 0.96, -0.01, 0}, turn = {0, 0, -90},
    color = palette.sun, dark = "#f2a52c"},
    {lathe = {0.07, 0, 0, 0.02}, steps = 9, at = {wide * 0.96 + 0.1, -0.01, 0}, turn = {0, 0, -90}, color = palette.red}},
}
local crown = {{lathe = {0.19, 0, 0.22, 0.14}, steps = 10, color = palette.sun, dark = "#f2a52c"},
  {lathe = {0.21, 0.14, 0.18, 0.02}, steps = 10, color = "#f2a52c"}}
for i = 0, 4 do
  crown[#crown + 1] = {group = {{lathe = {0.07, 0, 0, 0.14}, steps = 4, at = {0, 0.13, 0.2}, color = palette.sun},
    {ball = 0.032, steps = 3, at = {0, 0.28, 0.2}, color = palette.red}}, turn = {0, i * 72, 0}}
end
KartModel "hat_crown" {{group = crown, at = {0, 0.28, -0.05}, turn = {-6, 0, 0}, scale = 1.1}}

-- Has sailed round the whole bay, and now sees the rest.
KartModel "hat_boat" {{group = {
  {loft = {-0.5, 0, 0, 0.15, -0.36, 0.16, 0.1, 0.05, -0.18, 0.29, 0.14, 0, 0, 0.33, 0.15, 0, 0.18, 0.29, 0.14, 0, 0.36, 0.16, 0.1, 0.05,
    0.5, 0, 0, 0.15}, steps = 9, color = "#ff6a5f", dark = "#c23b46"},
  {loft = {-0.55, 0, 0, 0.17, -0.38, 0.185, 0.035, 0.14, -0.18, 0.305, 0.035, 0.13, 0, 0.34, 0.035, 0.13, 0.18, 0.305, 0.035, 0.13,
    0.38, 0.185, 0.035, 0.14, 0.55, 0, 0, 0.17}, steps = 7, color = white}},
    at = {0, 0.23, -0.05}, turn = {0, 90, 0}, scale = {1, 1, 0.85}},
  {tube = {0.014, 0, 0.36, -0.05, 0, 0.8, -0.05}, steps = 4, color = palette.bark},
  {prism = {0.014, 0.025, 0, 0.28, 0, 0.025, 0.35}, at = {0, 0.42, -0.05}, turn = {-90, 0, 0}, color = white, dark = white},
  {prism = {0.014, -0.025, 0, -0.23, 0, -0.025, 0.28}, at = {0, 0.42, -0.05}, turn = {-90, 0, 0}, color = palette.sun, dark = palette.sun}}

-- Kite Heights has too much wind for any other hat.
local function band(tint, ...) return with(cap(tint, 1.08, worn), {lathe = {...}}) end
KartModel "hat_propeller" {band(palette.red, 0.97, -0.2, 1, 0.06, 0.95, 0.3), band(palette.sun, 0.95, 0.3, 0.78, 0.62),
  band(palette.sky, 0.78, 0.62, 0.5, 0.86, 0, 1), {lathe = {0.03, 0, 0.02, 0.11}, steps = 5, at = {0, 0.33, -0.17}, turn = {-worn, 0, 0},
    color = palette.ink}}
local blade = {{ball = {0.18, 0.016, 0.075}, steps = 4, at = {0.19, 0, 0}, turn = {24, 0, 0}, color = palette.red, dark = "#b5323f"}}
KartModel "hat_propeller_turning" {{ball = 0.045, steps = 3, color = palette.sun}, {group = blade}, {group = blade, turn = {0, 180, 0}}}

-- It fell from the big wheel.
local ice = {cap("#ff9ec4", 1.12, worn), {ball = {0.24, 0.15, 0.24}, steps = 4, at = {0, 0.33, -0.05}, color = "#ffb6d2", dark = "#f58ab6"},
  {group = {{lathe = {0.19, 0, 0.2, 0.05, 0.02, 0.4, 0, 0.41}, steps = 9, color = "#f0b25c", dark = "#c98438"},
    {lathe = {0.2, 0.05, 0.215, 0.075, 0.185, 0.09}, steps = 9, color = "#d9923f"},
    {lathe = {0.136, 0.18, 0.142, 0.195, 0.122, 0.21}, steps = 8, color = "#d9923f", small = true},
    {lathe = {0.076, 0.3, 0.082, 0.31, 0.064, 0.325}, steps = 7, color = "#d9923f", small = true}},
    at = {0, 0.38, -0.06}, turn = {-6, 0, -14}}}
for i, drop in ipairs {{-150, 0.1}, {-122, 0.06}, {-56, 0.09}, {56, 0.06}, {122, 0.1}, {150, 0.05}, {180, 0.09}} do
  local aside, ahead = math.sin(math.rad(drop[1])), math.cos(math.rad(drop[1]))
  ice[#ice + 1] = {ball = {0.065, 0.06 + drop[2], 0.05}, steps = 3, at = {aside * 0.325, ahead * 0.11 + 0.02, ahead * 0.31 - 0.02},
    turn = {0, drop[1], 0}, color = "#ff9ec4"}
  ice[#ice + 1] = {box = {0.07, 0.028, 0.028}, at = {aside * 0.26, 0.235, ahead * 0.26 - 0.05}, turn = {0, drop[1] * 3, 20},
    color = ({palette.sun, palette.sky, white})[i % 3 + 1], small = true}
end
KartModel "hat_icecream" (ice)

-- It sleeps in front and looks back: whoever follows is seen, at night by two lights.
KartModel "hat_owl" {cap("#a9785a", 1.14, worn),
  {loft = {0.14, 0.16, 0.03, 0.21, 0.3, 0.2, 0.025, 0.2, 0.46, 0, 0, 0.17}, steps = 6, color = "#8a5c44", small = true},
  stroke({{-30, 52}, {-20, 45}, {-9, 51}}, 0.015, ink, 1.23), stroke({{30, 52}, {20, 45}, {9, 51}}, 0.015, ink, 1.23),
  {ball = {0.2, 0.14, 0.06}, steps = 4, at = {0, 0.02, -0.34}, color = "#f0d2a4", dark = "#d9b083"},
  {lathe = {0.05, 0, 0, 0.13}, steps = 4, at = {0, 0.15, -0.375}, turn = {-140, 0, 0}, color = palette.orange},
  pairOf {{lathe = {0.09, 0, 0, 0.2}, steps = 5, at = {0.19, 0.3, -0.1}, turn = {-10, 0, -28}, color = "#8a5c44"},
    {ball = {0.125, 0.125, 0.05}, steps = 4, at = {0.115, 0.2, -0.315}, turn = {24, 18, 0}, color = "#fff1d0"},
    {ball = {0.095, 0.095, 0.045}, steps = 4, at = {0.112, 0.202, -0.34}, turn = {24, 18, 0}, color = "#ffd23f", dark = "#ffd23f",
      part = 2},
    {ball = {0.045, 0.05, 0.03}, steps = 3, at = {0.1, 0.2, -0.378}, turn = {24, 18, 0}, color = ink, dark = ink},
    {ball = {0.05, 0.17, 0.19}, steps = 3, at = {0.335, -0.01, -0.07}, turn = {16, 0, 8}, color = "#8a5c44", dark = "#6a4434"}}}

-- The snowman beside the lake has lost it, and some of himself with it.
KartModel "hat_tophat" {{group = {
  {lathe = {0.27, -0.01, 0.43, 0, 0.44, 0.025, 0.27, 0.035}, steps = 14, color = "#3a4668", dark = ink},
  {lathe = {0.265, 0, 0.25, 0.16, 0.285, 0.38, 0, 0.39}, steps = 13, color = "#3a4668", dark = ink},
  {lathe = {0.275, 0.035, 0.262, 0.13}, steps = 13, color = palette.red, dark = "#b5323f"},
  {lathe = {0.305, 0.35, 0.28, 0.43, 0.14, 0.46, 0, 0.465}, steps = 13, color = white, dark = "#dcebf8"},
  {ball = {0.15, 0.045, 0.09}, steps = 4, at = {-0.24, 0.05, -0.24}, turn = {0, 45, 0}, color = white, dark = "#dcebf8"},
  {ball = {0.12, 0.04, 0.08}, steps = 4, at = {0.3, 0.045, 0.16}, turn = {0, 60, 0}, color = white, dark = "#dcebf8", small = true},
  {ball = 0.032, steps = 3, at = {0.1, 0.09, -0.265}, color = palette.sun},
  pairOf {{ball = {0.07, 0.035, 0.02}, steps = 3, at = {0.06, 0, 0}, turn = {0, 0, 24}, color = palette.leaf, small = true}}},
  at = {0, 0.23, -0.04}, turn = {-8, 0, -7}}}

-- A fair needs no more room than this.
KartModel "hat_wheel" {cap(palette.red, 1.08, worn), stripe(1.16, worn),
  {lathe = {0.12, 0, 0.15, 0.03, 0, 0.05}, steps = 8, at = {0, 0.31, -0.04}, color = palette.sun},
  {group = {pairOf {{tube = {0.014, 0.17, 0.3, 0.07, 0, 0.64, 0.05}, steps = 4, color = white},
    {tube = {0.014, 0.17, 0.3, -0.07, 0, 0.64, -0.05}, steps = 4, color = white}}}, at = {0, 0, -0.04}}}
local rim = {{group = {{lathe = {0.205, -0.014, 0.222, 0, 0.205, 0.014}, steps = 16, color = white},
  {lathe = {0, -0.07, 0.04, -0.07, 0.04, 0.07, 0, 0.07}, steps = 6, color = palette.sun}}, turn = {90, 0, 0}}}
for i, tint in ipairs {"red", "sun", "mint", "plum", "orange", "sky", "leaf", "pink"} do
  rim[#rim + 1] = {group = {{ball = 0.052, steps = 3, at = {0, 0.22, 0}, color = palette[tint]},
    {box = {0.014, 0.21, 0.014}, at = {0, 0.105, 0}, color = white}}, turn = {0, 0, i * 45}}
end
KartModel "hat_wheel_turning" (rim)

local heads = {}
for name, o in pairs(drivers) do
  heads[name] = face(o.face)
  KartModel("head_" .. name)(heads[name])
  KartModel("top_" .. name)(o.top)
  local short = {cap(o.face.hair, 1.05, worn)}
  KartModel("short_" .. name)(short)
  Model("fardriver_" .. name)(Simple {{group = torso(o)}, {group = {{group = heads[name]}, {group = o.top}}, at = driverPlaces.head}})
  Model("fartop_" .. name)(Simple(o.top))
  Model("farshort_" .. name)(Simple(short))
end
-- Skins wear another suit.
eachSkin(kartDrivers, function(_, skin, place, look)
  drivers[skin] = {suit = look.color, glove = white}
  heads[skin] = heads[kartDrivers[place]]
end)
for name, o in pairs(drivers) do
  KartModel("torso_" .. name)(torso(o))
  KartModel("arm_" .. name)(arm(o))
  KartModel("legs_" .. name)(legs(o))
  Model("farbare_" .. name)(Simple {{group = torso(o)}, {group = heads[name], at = driverPlaces.head}})
end
