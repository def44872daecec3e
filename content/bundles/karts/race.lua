-- The kart of a race: what stands around its model, and everything that flies, burns and glows there.

local white, back, up = "#ffffff", {0, 180, 0}, {-90, 0, 0}
local looks = {smoke = ":smoke", gas = ":gas", puff = ":puff", fire = ":fire", glint = ":glint", glow = ":glow", bubble = ":bubble"}

Picture "smoke" {size = {64, 64}, {circle = {32, 32, 19}, fill = "#ffffff", soft = 20}}
Material "smoke" {shader = "Unlit", queue = 2999, texture = asset ":smoke"}
Material "gas" {shader = "Unlit", queue = 2999, texture = asset ":smoke", color = color("#c9ced8", 0.55)}
Picture "bubble" {size = {64, 64}, {circle = {32, 32, 27}, fill = "#ffffff", alpha = 0.25}, {ring = {32, 32, 26, 4}, fill = "#ffffff"},
  {circle = {23, 23, 5}, fill = "#ffffff"}}
Material "bubble" {shader = "Unlit", queue = 3002, texture = asset ":bubble"}

-- Particles of one look. Those that are thrown at once have a `burst` and no rate.
local function P(look, o)
  return ParticleSystem(look:gsub("^%l", string.upper))(with({sharedMaterials = {asset(looks[look])}, loop = not o.burst,
    rate = o.burst and 0 or nil, duration = o.burst and 0.5 or nil}, o))
end
local function fade(hex, alpha) return color(hex, alpha or 0) end
local function sparkle(tint, count, speed, o)
  return P("glint", with({rot = up, burst = count, lifetime = {0.35, 0.7}, speed = {speed * 0.5, speed}, size = {0.16, 0.34},
    endSize = 0.2, spread = 75, gravity = {0, -7, 0}, startColor = color(white), endColor = color(tint)}, o))
end
local function flash(tint, size, o)
  return P("glow", with({worldSpace = false, burst = 1, lifetime = {0.16, 0.24}, speed = {0, 0}, size = {size, size * 1.2},
    endSize = 1.5, startColor = color(tint), endColor = fade(tint)}, o))
end
-- Puffs rise from as high as they are wide: the road would cut them off.
local function cloud(tint, count, speed, o)
  return P("smoke", with({pos = {0, 0.5, 0}, rot = up, burst = count, lifetime = {0.4, 0.8}, speed = {speed * 0.4, speed},
    size = {0.5, 0.95}, endSize = 1.9, spread = 80, radius = 0.3, startColor = color(tint, 0.9), endColor = fade(tint)}, o))
end

-- ---- what there is to see; `loop`: until it is stopped ----

-- The first part of an effect tells what happens. The others are for the player's own kart, and for machines with the power.
local function byPower(parts)
  local power = {}
  for i = 2, #parts do
    local list = i == 2 and "LowGFXList" or "HighGFXList"
    parts[i].name, power[list] = parts[i].name .. i, power[list] or {}
    table.insert(power[list], ref(parts[i].name))
  end
  return {RzGFXProcess(power), parts}
end

local effects, loops = {}, {}
local function once(name, parts) effects[name] = parts end
local function loop(name, parts) effects[name], loops[name] = parts, true end

-- Tyres. Smoke stays where it was made: it shows the way that the kart goes, wherever it points.
loop("skid", {P("smoke", {pos = {0, 0.34, 0}, rot = {-62, 180, 0}, rate = 95, lifetime = {0.3, 0.65}, speed = {0.6, 2}, size = {0.5, 0.8},
  endSize = 2.1, startColor = color(white, 0.6), endColor = fade "#dfe8f4", spread = 42, radius = 0.1, gravity = {0, 2, 0}})})
loop("dust", {P("smoke", {pos = {0, 0.34, 0}, rot = {-30, 180, 0}, rate = 16, lifetime = {0.5, 0.9}, speed = {0.4, 1.2}, size = {0.22, 0.4},
  endSize = 2.4, startColor = color("#e9dcc0", 0.5), endColor = fade "#e9dcc0", spread = 50, radius = 0.25, gravity = {0, 0.8, 0}})})
once("dirt", {cloud("#e3ded2", 9, 2.4, {pos = {0, 0.45, 0}, size = {0.25, 0.5}}), sparkle("#c9b48a", 5, 4, {size = {0.07, 0.13}})})
-- Aside and low: whoever waits for the start sees the kart.
for side, yaw in pairs {left = 248, right = 112} do
  loop("burnout_" .. side, {P("smoke", {rot = {-7, yaw, 0}, rate = 55, lifetime = {0.35, 0.75}, speed = {1.8, 3.6}, size = {0.18, 0.32},
    endSize = 2.6, startColor = color(white, 0.7), endColor = fade "#dfe8f4", spread = 16, radius = 0.06, gravity = {0, 0.5, 0}})})
end
local function driftFire(bright, deep, size)
  local function spray(o)
    return P("glint", with({pos = {0, 0.12, 0}, rot = {-30, 180, 0}, lifetime = {0.16, 0.4}, size = {0.13 * size, 0.3 * size},
      endSize = 0.3, startColor = color(bright), endColor = color(deep), gravity = {0, -9, 0}, spread = 34}, o))
  end
  return {
    -- A plume that keeps up with the wheel, and what it leaves on the road.
    P("fire", {pos = {0, 0.12, 0}, rot = {-26, 180, 0}, worldSpace = false, rate = 85, lifetime = {0.12, 0.3}, speed = {5, 10},
      size = {0.04 * size, 0.08 * size}, stretch = 0.035, startColor = color(bright),
      endColor = color(deep), gravity = {0, -11, 0}, spread = 30}),
    spray {rate = 60, speed = {2, 6}},
    P("glow", {pos = {0, 0.3, 0}, worldSpace = false, rate = 26, lifetime = {0.1, 0.15}, speed = {0, 0.3}, size = {0.8 * size, size},
      startColor = color(deep, 0.9), endColor = color(deep, 0.5)}),
    P("glow", {pos = {0, 0.3, -0.3}, rot = {-12, 180, 0}, worldSpace = false, rate = 40, lifetime = {0.12, 0.22}, speed = {3, 6},
      size = {0.3 * size, 0.5 * size}, endSize = 0.3, spread = 18, startColor = color(bright, 0.7), endColor = color(deep, 0.4)}),
  }
end
loop("blue", driftFire("#a8ecff", "#2f7dff", 1))
loop("red", driftFire("#ffe27a", "#ff4a2a", 1.25))
loop("dream", driftFire("#f0c8ff", "#8e3bd0", 1.1))
once("blue_once", {flash("#5fb0ff", 1.1, {pos = {0, 0.4, 0}}), sparkle("#2f7dff", 14, 8)})
once("red_once", {flash("#ff8a3d", 1.3, {pos = {0, 0.4, 0}}), sparkle("#ff4a2a", 20, 10)})

-- Exhausts, by the names that the garage gives them; all karts but the player's own have the plain one.
local function flame(bright, middle, deep)
  return {
    P("puff", {rot = {-4, 180, 0}, worldSpace = false, rate = 230, lifetime = {0.16, 0.25}, speed = {4.8, 6.4}, size = {0.32, 0.4},
      endSize = 0.2, spread = 5, startColor = color(middle), endColor = color(deep, 0.85), largest = 70}),
    P("fire", {rot = {-4, 180, 0}, worldSpace = false, rate = 210, lifetime = {0.1, 0.18}, speed = {4.4, 5.8}, size = {0.2, 0.26},
      endSize = 0.15, spread = 2, startColor = color(white), endColor = color(bright), largest = 50}),
    -- Not larger: the road would cut it off.
    P("glow", {rot = back, worldSpace = false, rate = 16, lifetime = {0.1, 0.16}, speed = {2, 3}, size = {0.7, 0.9},
      startColor = color(middle, 0.45), endColor = fade(deep)}),
  }
end
-- On a picture of the menu, which shows no particles.
Picture "flame" {size = {64, 96}, {poly = {32, 92, 44, 68, 58, 46, 56, 24, 44, 8, 32, 4, 20, 8, 8, 24, 6, 46, 20, 60, 24, 72}, round = 6,
  fill = white}}
local function flicker(a, b, c) return {scale = {y = smooth {0, 1, 0.15, a, 0.3, b, 0.45, c, 0.6, 1}}} end
Clip "flicker" {length = 0.6, loop = true,
  nodes = {Deep = flicker(1.1, 0.92, 1.14), Middle = flicker(0.85, 1.15, 0.9), Bright = flicker(1.25, 0.8, 1.1)}}
AnimatorController "flicker" {states = {{"Flicker", asset ":flicker"}}}
local function smallFlame(name, bright, middle, deep)
  local function tongue(part, tint, width, height)
    return RawImage(part) {rect = {w = width, h = height, y = -24, pivot = "bottom"}, texture = asset ":flame", color = color(tint),
      raycastTarget = false}
  end
  return Object(name) {rect = {w = 36, h = 54}, Animator {controller = asset ":flicker"}, tongue("Deep", deep, 36, 54),
    tongue("Middle", middle, 27, 38), tongue("Bright", bright, 15, 22)}
end
-- Some leave something in the air, in place of the glow.
for name, it in pairs {
  Tail_normal = {"#ffe27a", "#ff9a2e", "#ff4a2a"},
  fire_blue = {"#c8f4ff", "#46b6f2", "#2f5dff"},
  fire_mint = {"#e0fff2", "#3fd0a4", "#1f9a8a"},
  fire_bubbles = {"#ffffff", "#a8e4ff", "#d9b8ff", leaves = "bubble", with = {gravity = {0, 1.6, 0}, size = {0.14, 0.34}, endSize = 1.3,
    startColor = color(white), endColor = color("#ffd0f0", 0.5)}},
  fire_frost = {"#ffffff", "#d4f4ff", "#7fb8f5", leaves = "glint", with = {gravity = {0, -1.4, 0}, startColor = color(white),
    endColor = color "#a8dcff"}},
  fire_fireworks = {"#fff6c8", "#ffc93c", "#f0428a", leaves = "glint", with = {rate = 70, speed = {2, 6}, spread = 60, gravity = {0, -3, 0},
    size = {0.16, 0.34}, startColor = color "#ffe27a", endColor = color "#ff5fa8"}},
} do
  local parts = flame(it[1], it[2], it[3])
  if it.leaves then
    parts[3] = P(it.leaves, with({rot = back, rate = 45, lifetime = {0.4, 0.9}, speed = {0.5, 3}, size = {0.12, 0.24}, spread = 40,
      radius = 0.08}, it.with))
  end
  Prefab {"Effects/Prefab/" .. name, "Effects/Prefab/" .. name .. "_ui"}(Object(name)(byPower(parts)))
  Prefab {"Effects/Prefab/" .. name .. "_s"}(smallFlame(name, it[1], it[2], it[3]))
end
loop("afterburn", {P("fire", {pos = {0, 0.45, -1.1}, rot = {-6, 180, 0}, worldSpace = false, rate = 90, lifetime = {0.16, 0.3},
  speed = {5, 9}, size = {0.3, 0.5}, endSize = 0.2, spread = 8, startColor = color("#fff3b0"), endColor = color("#ff6a2a", 0.5)})})
once("blast", {flash("#ffb85a", 0.8, {pos = {0, 0.6, -1.3}, startColor = color("#ffb85a", 0.6)}),
  cloud(white, 7, 5, {pos = {0, 0.5, -1.2}, rot = back, spread = 70, size = {0.2, 0.4}, startColor = color(white, 0.5)})})

-- Air that rushes past the kart: after a boost, behind another kart, and out of its wake.
local function streaks(rate, alpha, tint)
  return {P("fire", {pos = {0, 1, 3}, rot = back, worldSpace = false, rate = rate, lifetime = {0.32, 0.48}, speed = {13, 17},
    size = {0.08, 0.14}, stretch = 0.11, spread = 4, radius = 1.6,
    startColor = color(tint or white, alpha), endColor = fade(tint or white)})}
end
loop("rush", streaks(30, 0.7))
loop("swirl", streaks(60, 0.9, "#d4f0ff"))
loop("wake", streaks(75, 0.9, "#d4f0ff"))
loop("sprint", streaks(55, 0.85))

-- Hits. They are told of where the kart touches the road, and seen at the height of its wheels.
local hub = {0, 0.6, 0}
once("wall", {sparkle("#ffb13d", 16, 7, {pos = hub, rot = {0, 0, 0}, spread = 60}),
  cloud("#e6e2d8", 6, 2, {pos = hub, rot = {0, 0, 0}, size = {0.25, 0.5}}), flash("#fff0b8", 0.9, {pos = hub})})
once("bump", {sparkle("#ffd94a", 9, 5, {pos = hub, rot = {0, 0, 0}, size = {0.22, 0.4}, gravity = {0, -3, 0}}),
  flash(white, 0.9, {pos = hub})})
-- Seen for two seconds.
once("stars", {P("glint", {pos = {0, 1.75, -0.15}, rot = up, worldSpace = false, rate = 16, lifetime = {0.5, 0.8}, speed = {0.1, 0.5},
  size = {0.34, 0.52}, endSize = 0.5, radius = 0.5, startColor = color "#ffe25a", endColor = color "#ffb13d"})})
once("spun", {cloud("#e9eef6", 12, 3.2), sparkle("#ffd94a", 8, 5)})
local function crumbs(...)
  local parts = {cloud("#fff3e0", 7, 2.6)}
  for _, tint in ipairs {...} do
    parts[#parts + 1] = sparkle(tint, 10, 7, {pos = {0, 0.8, 0}, startColor = color(tint), size = {0.14, 0.26}})
  end
  return parts
end
once("donut", crumbs("#f2a0c8", "#c98a52"))
once("homing", crumbs("#45c79e", "#c98a52"))
once("rainbow", crumbs("#ff5f62", "#ffc93c", "#46b6f2", "#58b947"))
once("minidonut", crumbs "#58b0f0")
once("confused", {cloud("#b46ae8", 14, 3, {pos = {0, 0.9, 0}, worldSpace = false}),
  sparkle("#7fe06a", 8, 5, {pos = {0, 0.9, 0}, worldSpace = false})})
loop("dizzy", {P("glint", {pos = {0, 1.6, -0.15}, rot = up, worldSpace = false, rate = 12, lifetime = {0.5, 0.9}, speed = {0.1, 0.4},
  size = {0.22, 0.36}, radius = 0.6, startColor = color "#e9c8ff", endColor = color "#7fe06a"}),
  P("glow", {pos = {0, 1.55, -0.15}, rot = up, worldSpace = false, rate = 14, lifetime = {0.5, 0.9}, speed = {0.2, 0.7}, size = {0.3, 0.5},
    endSize = 0.4, radius = 0.5, startColor = color "#c88aff", endColor = fade "#7fe06a"})})
once("electric", {flash("#9fe8ff", 2), sparkle("#5fd0ff", 18, 8, {gravity = {0, 0, 0}, lifetime = {0.1, 0.3}, spread = 180})})
once("puffed", {cloud(white, 22, 3.4, {pos = {0, 0.6, 0}, size = {0.6, 1.1}, radius = 0.7})})

-- What is won, worn and awaited.
once("taken", {sparkle("#ffd94a", 14, 6, {pos = {0, 0.9, 0}}), flash("#fff0a8", 2.2, {pos = {0, 0.9, 0}})})
once("taken_more", {sparkle("#7fd0ff", 8, 4, {pos = {0, 1.1, 0}, gravity = {0, 1, 0}, lifetime = {0.5, 0.9}})})
once("coin", {sparkle("#ffc21f", 8, 5, {pos = {0, 0.9, 0}, startColor = color "#ffe98a"})})
once("coin_road", {sparkle("#ffc21f", 10, 4, {pos = {0, 0.6, 0.4}, startColor = color "#fff3b0"}),
  flash("#ffd94a", 1.2, {pos = {0, 0.6, 0.4}})})
once("pad", {flash("#8ff0c0", 1.8, {pos = {0, 1.1, 0}}), sparkle("#3fd0a4", 18, 8, {pos = {0, 0.2, 0}})})
once("reborn", {flash("#bfe6ff", 2.2, {pos = {0, 1.5, 0}}),
  sparkle("#46b6f2", 22, 6, {gravity = {0, 3, 0}, radius = 0.9, lifetime = {0.6, 1.1}, spread = 20})})
once("check", {sparkle("#58b947", 12, 5, {pos = {0, 1, 0}, gravity = {0, 0, 0}})})
loop("points", {sparkle("#ffd94a", 1, 3, {pos = {0, 1.2, -0.4}, loop = true, rate = 26, worldSpace = false, size = {0.26, 0.44}})})
loop("offline", {P("glow", {pos = {0, 1.9, 0}, worldSpace = false, rate = 3, lifetime = {0.5, 0.5}, speed = {0, 0}, size = {0.5, 0.5},
  startColor = color "#ff5f62", endColor = fade "#ff5f62"})})
once("morph", {flash("#9fe8ff", 2, {pos = {0, 1.4, 0}}), sparkle("#46b6f2", 12, 5)})
once("shout", {P("glow", {pos = {0, 0.9, 0.3}, rot = up, worldSpace = false, burst = 34, lifetime = {0.3, 0.5}, speed = {8, 13},
  spread = 90, size = {0.7, 1.1}, endSize = 1.5, startColor = color("#ffd98a", 0.7), endColor = fade "#ff8a3d"})})

-- A bubble that one sees through.
Model "bubble" {{ball = {1.15, 1, 1.45}, steps = 9, at = {0, 0.72, 0}, color = white, dark = white}}
local function bubble(tint)
  return MeshRenderer "Bubble" {mesh = asset ":bubble", sharedMaterials = {asset "scenery:bubble"}, tint = tint, castShadows = false}
end
loop("shield", {bubble(color(white)), P("glint", {pos = {0, 0.8, 0}, worldSpace = false, rate = 8, lifetime = {0.3, 0.6}, speed = {0, 0.2},
  size = {0.15, 0.3}, radius = 1.3, startColor = color(white), endColor = fade "#7fd8ff"})})
once("parry", {flash("#bff0ff", 2.2, {pos = {0, 1.5, 0}}), sparkle("#7fd8ff", 16, 7, {pos = {0, 0.8, 0}})})
loop("invincible", {P("glint", {pos = {0, 0.8, 0}, worldSpace = false, rate = 46, lifetime = {0.35, 0.8}, speed = {0.3, 1.6},
  size = {0.2, 0.45}, endSize = 0.3, radius = 1, spread = 180, startColor = color "#fff3a0", endColor = color "#ff7eb6"}),
  P("glow", {pos = {0, 0.7, 0}, worldSpace = false, rate = 14, lifetime = {0.2, 0.3}, speed = {0, 0}, size = {2.2, 2.8},
    startColor = color("#ffd94a", 0.4), endColor = fade "#ff7eb6"})})

-- Skills of drivers.
local function blaze(tint, size)
  return {P("fire", {pos = {0, 0.3, -0.3}, rot = up, worldSpace = false, rate = 55 * size, lifetime = {0.35, 0.6}, speed = {1.6, 3},
    size = {0.22 * size, 0.34 * size}, endSize = 0.25, radius = 1.05, startColor = color "#ffe27a", endColor = color(tint, 0.6)})}
end
loop("fury1", blaze("#ff9a2e", 1)) loop("fury2", blaze("#ff5a2a", 1.5)) loop("fury3", blaze("#e0284f", 2.1))
loop("ghost", {P("glow", {pos = {0, 0.5, 0}, rot = up, worldSpace = false, rate = 34, lifetime = {0.5, 0.9}, speed = {0.3, 0.9},
  size = {0.4, 0.7}, radius = 1.1, startColor = color("#8ffff0", 0.6), endColor = fade "#8ffff0"})})
loop("charge", {P("fire", {pos = {0, 0.6, 1.3}, rot = back, worldSpace = false, rate = 80, lifetime = {0.2, 0.35}, speed = {5, 8},
  size = {0.3, 0.5}, radius = 0.5, spread = 25, startColor = color "#ffd0a0", endColor = color("#ff2f2a", 0.3)})})
loop("trail_fire", {P("glow", {pos = {0, 0.3, 0}, rot = up, rate = 80, lifetime = {0.4, 0.8}, speed = {0.6, 1.8}, size = {0.5, 0.8},
  endSize = 0.3, radius = 0.15, startColor = color "#ffe27a", endColor = color("#ff4a2a", 0.4)})})
loop("terrain", {bubble(color("#a0ffb0")), P("puff", {pos = {0, 0.1, 0}, rate = 20, lifetime = {0.3, 0.5}, speed = {0.2, 0.8},
  size = {0.2, 0.4}, radius = 0.8, startColor = color("#8ee68a", 0.6), endColor = fade "#8ee68a"})})
once("sprinkles", crumbs("#ff7eb6", "#46b6f2", "#ffc93c"))

-- ---- the kart ----

for name, parts in pairs(effects) do Template("fx_" .. name)(byPower(parts)) end

-- Fields of CarEffect, with what they play; `place` is the path of the objects that play them.
local fields, places = {boostGroup = asset ":flames", sxdPrefab = asset ":frost"}, {}
local function players(place, list)
  local made = {}
  for field, name in pairs(list) do
    if not effects[name] then error("no effect " .. name) end
    made[#made + 1] = Object(field) {EffectPlayer {prefabObject = asset(":fx_" .. name), IsLoop = loops[name] or false,
      ctrlEmit = loops[name] or false}}
    fields[field] = ref(place .. "/" .. field)
  end
  table.sort(made, function(a, b) return a.name < b.name end)
  places[place] = made
  return made
end
for _, side in ipairs {{"L", "EffectGroup/WheelLeft"}, {"R", "EffectGroup/WheelRight"}} do
  local list = {}
  for field, name in pairs {boostSkid = "skid", boostSkid_D = "skid", boostTail = "dust", boostBlueFire = "blue", boostRedFire = "red",
      boostBlueFireOnce = "blue_once", boostRedFireOnce = "red_once",
      boostBlueFire_D = "dream", boostRedFire_D = "dream", elephantFire = "trail_fire"} do
    list[field:match "_D$" and field:sub(1, -3) .. side[1] .. "_D" or field .. side[1]] = name
  end
  players(side[2], list)
end
for _, side in ipairs {{"L", "EffectGroup/AntWheelLeft"}, {"R", "EffectGroup/AntWheelRight"}} do
  players(side[2], {["boostAntBlueFire" .. side[1]] = "blue", ["boostAntRedFire" .. side[1]] = "red"})
end
players("Effects", {
  boostOnKart = "afterburn", speedUpL = "burnout_left", speedUpR = "burnout_right", windBreakFollow = "wake", windBreakSprint = "sprint",
  antiGravityEffect = "morph", slowEffect = "spun", starEffect = "stars",
  nitroJumpEffect = "pad", boostSwirlEffect = "swirl", landDirtEffect = "dirt", speedExplodeEffect = "blast", speedUpEffect = "rush",
  collisionWallEffect = "wall", collisionKartEffect = "bump",
  rebornEffect = "reborn", piaoyiPointEffect = "points", checkpointEffect = "check", offlineEffect = "offline", getTool01Effect = "taken",
  getTool02Effect = "taken_more", invincibleEffect = "invincible",
  shieldEffect = "shield", shieldDefenceEffect = "parry", hitByTTQEffect = "donut", hitBySearchTTQEffect = "homing",
  hitByColorTTQEffect = "rainbow", hitByMiniTTQEffect = "minidonut",
  chaosEffect = "dizzy", hitByChaosEffect = "confused", coinEffect = "coin", coinFlyEffect = "coin", coinRoadEffect = "coin_road",
  kyqEffect = "shout", hitByLightningEffect = "electric",
  policeEffect = "puffed", wendleFury1 = "fury1", wendleFury2 = "fury2", wendleFury3 = "fury3", marlaJump1 = "pad", marlaJump2 = "dirt",
  raskoGhost = "ghost", brumblyDonut = "sprinkles",
  dormoIgnoreSlow = "terrain", dormoIgnoreSlowDeng = "check", bullCharge = "charge", quillonThrow = "sprinkles",
  littleMarlaBlink = "electric", rhinoInvincible = "invincible",
})

local function besideWheels()
  local list = {}
  for i, name in ipairs {"WheelLeft", "WheelRight", "AntWheelLeft", "AntWheelRight"} do
    list[i] = Object(name) {places["EffectGroup/" .. name]}
  end
  return list
end

Template "flames" {
  BoostEffectPlayer {boostBigBase = ref "Big", boostSmallBase = ref "Small"},
  Object "Big" {EffectPlayer {prefabFolder = "Effects/Prefab/", prefabName = "Tail_normal", IsLoop = true, ctrlEmit = true}},
  Object "Small" {EffectPlayer {prefabFolder = "Effects/Prefab/", prefabName = "Tail_normal", IsLoop = true, ctrlEmit = true}},
}

-- What the engine breathes out, until the kart is fast. The kart moves it to its exhausts.
local function gas()
  return P("gas", {rot = back, rate = 16, lifetime = {0.35, 0.7}, speed = {0.7, 1.5}, size = {0.14, 0.22}, endSize = 2.6, spread = 14,
    gravity = {0, 0.7, 0}, endColor = fade(white)})
end
Prefab {"kart_InGame"}(Object "kart_InGame" {
  DetailGroup {},  -- what flies round a kart fades with it, too
  Rondel {policeKartRoot = ref "PoliceKart", policeKartPrefabName = "Items/police", HeadInfoTrans = ref "HeadInfo"},
  CarEffect(with(fields, {tailGasLeft = ref "TailGas/Left/Gas", tailGasRight = ref "TailGas/Right/Gas"})),
  LineRenderer {enabled = false, worldSpace = false, sharedMaterials = {asset ":ribbon"}},
  Object "TailGas" {Object "Left" {gas()}, Object "Right" {gas()}},
  Object "body" {Object "kartInGame" {
    KartInGame {ShadowGroup = ref "ShadowGroup", kartFakeShadow = ref "ShadowGroup/Shadow",
      kartProjectorShadowHigh = ref "ShadowGroup/Outline",
      antWheelMatBlue = asset ":hoverblue", antWheelMatRed = asset ":hoverred"}, Animator {controller = asset ":kartbody"},
  }},
  Object "EffectGroup" (besideWheels()),
  Object "Effects" {places.Effects},
  Object "phys" {Object "box_collider" {tag = "Player", pos = {0, 0.5, 0}, BoxCollider {size = {1.3, 1, 2}}}},
  Object "PoliceKart" {}, Object "HeadInfo" {pos = {0, 1.95, -0.2}}, WheelSpray(),
  Object "ShadowGroup" {
    Object "Shadow" {scale = {1.3, 1, 1.75}, MeshRenderer {enabled = false, mesh = asset "scenery:shade",
      sharedMaterials = {asset "scenery:shade"}}, HeadlightBeam {scale = {1 / 1.3, 1, 1 / 1.75}, Headlight {}}},
    -- As wide and long as what the camera below sees.
    Projector "Outline" {active = false, pos = {0, 0.7, 0}, scale = {4, 6, 4}, sharedMaterials = {asset "scenery:shade"}},
  },
})

-- A ghost as older races have it.
Prefab {"ghost_InGame"}(Object "ghost_InGame" {
  CGhost {kartArt = ref "body/kartInGame"}, CarEffect(fields),
  Object "body" {Object "kartInGame" {KartInGame {}, Animator {controller = asset ":kartbody"}, DetailGroup {}}},
  Object "EffectGroup" (besideWheels()),
  Object "Effects" {places.Effects}, Object "phys" {Object "box_collider" {pos = {0, 0.5, 0}, BoxCollider {size = {1.3, 1, 2}}}},
})

-- Looks at a copy of a kart from above, to make a shadow of it.
Prefab {"kartShadowRenderCamera"}(Object "kartShadowRenderCamera" {
  Object "Camera" {pos = {0, 5, 0}, rot = {90, 0, 0}, Camera {enabled = false, orthographic = true, orthographicSize = 2, farPlane = 10,
    clear = ClearKind.Color, backgroundColor = Color(0, 0, 0, 0),
    cullingMask = 2 ^ 10}, ShadowGenerate {shadowColor = color("#16203a", 0.78), iterations = 2}},
  Object "Kart" {KartShadow {}},
})

-- The same effects without a kart: all of them play once, out of sight, while a race begins.
Prefab {"EffectWarmUp"}(Object "EffectWarmUp" {
  EffectWarmUp {}, CarEffect(fields), Object "EffectGroup" (besideWheels()), Object "Effects" {places.Effects},
})
