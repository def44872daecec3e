-- Items: on the course, round karts and in the hands of drivers. Names come from the table of items.

local white, ink = "#ffffff", "#22314f"
-- A donut that stands on its edge. Its icing has one colour, or four of them, from outside.
local function ring(tint, icing, size)
  local shapes = {{lathe = {0.13, 0, 0.2, -0.11, 0.36, -0.11, 0.43, 0, 0.36, 0.11, 0.2, 0.11, 0.13, 0}, steps = 12,
    color = tint, dark = tint}}
  local edges = {0.41, 0.05, 0.35, 0.125, 0.28, 0.125, 0.21, 0.125, 0.15, 0.06}
  for i, color in ipairs(type(icing) == "table" and icing or {icing}) do
    local band = color == icing and edges or {unpack(edges, i * 2 - 1, i * 2 + 2)}
    shapes[i + 1] = {lathe = band, steps = 12, color = color, dark = color}
  end
  for i, hex in ipairs {"#ffc93c", "#46b6f2", "#ffffff", "#58b947", "#ff8a3d"} do
    local angle = i * 1.2566
    shapes[#shapes + 1] = {box = {0.07, 0.03, 0.03}, at = {math.cos(angle) * 0.28, 0.135, math.sin(angle) * 0.28}, turn = {0, i * 50, 0},
      color = hex, dark = hex}
  end
  return {{group = shapes, turn = {0, 0, 90}, scale = size or 1}}
end
local function bottle(tint, size)
  return {{group = {{lathe = {0, -0.4, 0.17, -0.4, 0.19, -0.3, 0.19, 0.2, 0.08, 0.34, 0.08, 0.42, 0, 0.42}, steps = 10, color = tint},
    {lathe = {0.195, -0.14, 0.195, 0.06}, steps = 10, color = white, dark = white},
    {box = {0.14, 0.05, 0.14}, at = {0, 0.44, 0}, color = ink}}, scale = size or 1}}
end
local shapes = {
  icecream = {{lathe = {0, 0, 0.2, 0.42}, steps = 9, at = {0, -0.42, 0}, color = "#d99a52", dark = "#b87438"},
    {ball = 0.24, steps = 4, at = {0, 0.06, 0}, color = "#ff9ec4"}, {ball = 0.18, steps = 4, at = {0, 0.3, 0}, color = white},
    {ball = 0.06, steps = 3, at = {0, 0.5, 0}, color = palette.red}},
  donut = ring("#d9a05a", "#f2a0c8"), homing = ring("#c9803f", "#45c79e"),
  rainbow = ring("#d9a05a", {palette.red, palette.sun, palette.leaf, palette.sky}),
  minidonut = ring("#d9a05a", "#58b0f0", 0.6),
  nitro = bottle(palette.sky), bignitro = bottle(palette.orange, 1.35),
  bomb = {{ball = 0.34, steps = 5, color = ink, dark = "#141c3a"}, {lathe = {0.1, 0.3, 0.1, 0.4, 0, 0.4}, steps = 8, color = "#aab4c4"},
    {tube = {0.025, 0, 0.4, 0, 0.05, 0.52, 0, 0.14, 0.56, 0}, steps = 4, color = palette.sand}},
  paint = {{lathe = {0, -0.25, 0.22, -0.25, 0.26, 0.2, 0, 0.17}, steps = 10, color = "#aab4c4"},
    {lathe = {0.24, 0.17, 0, 0.21}, steps = 10, color = palette.pink, dark = palette.pink}},
  oil = {{lathe = {0.62, 0, 0.5, 0.03, 0, 0.05}, steps = 12, color = "#2a2540", dark = "#2a2540"},
    {lathe = {0.2, 0.04, 0.14, 0.07, 0, 0.08}, steps = 8, at = {0.14, 0, 0.1}, color = "#6a5a90", dark = "#6a5a90"}},
  oilcan = {{box = {0.34, 0.36, 0.24}, round = 0.05, at = {0, -0.1, 0}, color = "#5a6f96"},
    {tube = {0.035, 0.1, 0.06, 0, 0.2, 0.2, 0, 0.36, 0.32, 0}, steps = 6, color = "#aab4c4"},
    {lathe = {0.1, 0, 0.02, 0.16}, steps = 6, at = {0, -0.18, 0.1}, turn = {8, 0, 0}, color = palette.sun, dark = palette.sun}},
  jam = {{lathe = {0, -0.28, 0.22, -0.28, 0.24, 0.12, 0.18, 0.18, 0, 0.18}, steps = 10, color = "#ffd94a"},
    {lathe = {0.2, 0.18, 0.2, 0.28, 0, 0.3}, steps = 10, color = palette.red}},
  siren = {{lathe = {0.24, -0.16, 0.22, -0.06, 0, -0.06}, steps = 10, color = ink},
    {lathe = {0.17, -0.06, 0.16, 0.12, 0, 0.24}, steps = 10, color = palette.sea, dark = palette.sky}},
  drone = {{ball = {0.24, 0.13, 0.24}, steps = 4, color = "#9fe8ff"},
    pairOf {{box = {0.3, 0.03, 0.05}, at = {0.28, 0.08, 0.16}, color = white},
      {box = {0.3, 0.03, 0.05}, at = {0.28, 0.08, -0.16}, color = white}}},
  shock = {{box = {0.12, 0.14, 0.5}, round = 0.04, color = palette.sun}, {box = {0.09, 0.24, 0.1}, at = {0, -0.14, -0.16}, color = ink},
    {ball = 0.09, steps = 3, at = {0, 0, 0.3}, color = palette.sky}},
  speaker = {{lathe = {0.06, -0.2, 0.1, 0, 0.3, 0.26, 0.2, 0.2, 0, 0.1}, steps = 10, turn = {90, 0, 0},
    color = palette.red, dark = "#b5323f"}},
  chaos = {{lathe = {0, -0.26, 0.13, -0.26, 0.13, 0.14, 0.06, 0.2, 0.06, 0.28, 0, 0.28}, steps = 9, color = palette.plum},
    {lathe = {0.135, -0.1, 0.135, 0.06}, steps = 9, color = "#7fe06a", dark = "#7fe06a"}},
  coins = {{group = {{lathe = {0, -0.04, 0.24, -0.04, 0.24, 0.04, 0, 0.04}, steps = 10, color = palette.sun}}, turn = {90, 0, 0}}},
  spring = {{tube = {0.03, 0.14, -0.2, 0, 0, -0.13, 0.14, -0.14, -0.06, 0, 0, 0.01, -0.14, 0.14, 0.08, 0, 0, 0.15, 0.14, -0.14, 0.22, 0},
    steps = 4, color = "#aab4c4"}, {box = {0.34, 0.05, 0.34}, at = {0, -0.23, 0}, color = palette.red}},
  shield = {{lathe = {0.3, 0, 0.26, 0.07, 0, 0.11}, steps = 9, turn = {90, 0, 0}, color = palette.sky},
    {box = {0.08, 0.34, 0.04}, at = {0, 0, 0.1}, color = white}},
  throw = {{ball = 0.28, steps = 4, color = palette.mint}, {ball = 0.16, steps = 3, at = {0, 0.22, 0}, color = white}},
}
for name, list in pairs(shapes) do Model("item_" .. name)(list) end

local function shape(name, o)
  return MeshRenderer "Shape" (with({mesh = asset(":item_" .. name), sharedMaterials = kartPaints()}, o))
end
Clip "item_roll" {length = 0.7, loop = true, nodes = {Turning = {turn = {x = straight {0, 0, 0.7, 360}}}}}
Clip "item_bob" {length = 3.2, loop = true,
  nodes = {Turning = {turn = {y = straight {0, 0, 3.2, 360}}, pos = {y = smooth {0, 0, 0.8, 0.08, 1.6, 0, 2.4, 0.08, 3.2, 0}}}}}
AnimatorController "item_roll" {states = {{"idle", asset ":item_roll"}}}
AnimatorController "item_bob" {states = {{"idle", asset ":item_bob"}, {"Ice_cream_02", asset ":item_bob"},
  {"holdBigNitro", asset ":item_bob"}}}

-- What ends on the course bursts into crumbs. It stands `up` metres over the road, or turns about a point there; without a
-- move it lies still.
local function thing(name, move, up, size)
  local rolls = move == "roll"
  return Object("item_" .. name) {
    SkillObjectCtrl {destroyDelayTime = 0.6, hideWhenDestroy = true, finishEffect = ref "Crumbs", animRoot = ref ""},
    Animator {controller = move and asset(":item_" .. move)},
    Object "Turning" {pos = {0, rolls and up or 0, 0}, shape(name, {pos = {0, rolls and 0 or up, 0}, scale = size or 1})},
    Object "Crumbs" {pos = {0, 0.4, 0}, EffectPlayer {prefabObject = asset ":fx_bump"}},
  }
end
Prefab {"Items/item_icecream"}(thing("icecream", "bob", 0.62, 1.35)) Prefab {"Items/item_oil"}(thing("oil", nil, 0.02, 1.4))
Prefab {"Items/item_donut"}(thing("donut", "roll", 0.5, 1.15))
Prefab {"Items/item_homing"}(thing("homing", "roll", 0.5, 1.15))
Prefab {"Items/item_minidonut"}(thing("minidonut", "roll", 0.28, 1.1))
Prefab {"Items/skill_9"}(thing("throw", "roll", 0.4, 1.3))

-- Three that go round a kart; one after the other leaves.
Clip "orbit" {length = 1.6, loop = true, nodes = {["animRoot/RotRoot"] = {turn = {y = straight {0, 0, 1.6, 360}}}}}
AnimatorController "orbit" {states = {{"idle", asset ":orbit"}}}
for _, name in ipairs {"icecream", "donut", "homing"} do
  local three = {}
  for i = 0, 2 do
    local angle = i * 2.0944
    three[i + 1] = Object("Item" .. i) {pos = {math.sin(angle) * 1.35, 0.6, math.cos(angle) * 1.35}, shape(name, {scale = 0.8})}
  end
  Prefab {"Items/item_" .. name .. "_shield"}(Object("item_" .. name .. "_shield") {Animator {controller = asset ":orbit"},
    Object "animRoot" {Object "RotRoot" (three)}})
end

-- It flies up, waits over the first kart and falls on it.
local function fall(curve)
  return {length = 0.8, nodes = {["Donut"] = {pos = {y = smooth(curve)}, turn = {y = straight {0, 0, 0.8, 360}}}}}
end
Clip "rainbow_up" (fall {0, 1, 0.8, 14})
Clip "rainbow_hide" (fall {0, 60, 0.8, 60})
Clip "rainbow_hold" (fall {0, 14, 0.8, 3.6})
Clip "rainbow_down" (fall {0, 3.6, 0.25, 0.4, 0.8, 0.4})
AnimatorController "rainbow" {states = {{"idle", asset ":rainbow_up"}, {"item_release_ColorTTQUp", asset ":rainbow_up"},
  {"item_release_ColorTTQHide", asset ":rainbow_hide"},
  {"item_release_ColorTTQHold", asset ":rainbow_hold"}, {"item_release_ColorTTQDown", asset ":rainbow_down"}}}
Prefab {"Items/item_rainbow"}(Object "item_rainbow" {Object "animRoot" {Animator {controller = asset ":rainbow"},
  Object "Donut" {shape("rainbow", {rot = {0, 0, 90}, scale = 1.7})}}})

-- On the road it shows how far it reaches; on a kart it ticks.
Model "reach" {{plane = {7, 7}, at = {0, 0.08, 0}, color = white, dark = white}}
Material "reach" {shader = "Beam", texture = asset ":glow", color = color("#ff5a3c", 0.6)}
Template "fx_reach" {MeshRenderer "Glow" {mesh = asset ":reach", sharedMaterials = {asset ":reach"}, castShadows = false}}
Template "fx_fuse" {ParticleSystem "Sparks" {pos = {0.14, 0.56, 0}, rot = {-90, 0, 0}, sharedMaterials = {asset ":glint"}, rate = 40,
  lifetime = {0.12, 0.3}, speed = {1, 2.6}, size = {0.1, 0.2}, spread = 60, worldSpace = false, startColor = color "#fff3a0",
  endColor = color "#ff6a2a"}}
Prefab {"Items/item_bomb"}(Object "item_bomb" {Object "root" {
  Object "effectRange" {EffectPlayer {prefabObject = asset ":fx_reach", IsLoop = true}},
  Object "effectFire" {pos = {0, 0.5, -0.75}, EffectPlayer {prefabObject = asset ":fx_fuse", IsLoop = true}},
  Object "ZDground" {shape("bomb", {pos = {0, 0.4, 0}, scale = 1.2})}, Object "ZDback" {pos = {0, 0.1, -0.75}, active = false,
    shape("bomb", {pos = {0, 0.4, 0}, scale = 1.2}), Object "ZDnum" {active = false}},
}})
-- High enough above the road, which would cut it off.
Template "fx_explosion" {
  ParticleSystem "Flash" {pos = {0, 1.7, 0}, sharedMaterials = {asset ":glow"}, loop = false, rate = 0, burst = 2, duration = 0.4,
    lifetime = {0.2, 0.35}, speed = {0, 0}, size = {3.4, 4.2}, endSize = 1.2, startColor = color "#ffd98a", endColor = color("#ff6a2a", 0)},
  ParticleSystem "Fire" {pos = {0, 0.8, 0}, rot = {-90, 0, 0}, sharedMaterials = {asset ":puff"}, loop = false, rate = 0, burst = 24,
    duration = 0.4, lifetime = {0.3, 0.7}, speed = {3, 9}, size = {0.8, 1.6}, endSize = 0.3, spread = 90, startColor = color "#ff8a2e",
    endColor = color("#e0343a", 0.3)},
  ParticleSystem "Core" {pos = {0, 0.9, 0}, rot = {-90, 0, 0}, sharedMaterials = {asset ":fire"}, loop = false, rate = 0, burst = 16,
    duration = 0.4, lifetime = {0.2, 0.5}, speed = {2, 8}, size = {0.4, 0.9}, endSize = 0.3, spread = 90, startColor = color "#fff6c8",
    endColor = color "#ffc93c"},
  ParticleSystem "Smoke" {pos = {0, 0.9, 0}, rot = {-90, 0, 0}, sharedMaterials = {asset ":puff"}, loop = false, rate = 0, burst = 22,
    duration = 0.4, lifetime = {0.7, 1.3}, speed = {1, 4}, size = {1, 1.8}, endSize = 1.8, spread = 85, gravity = {0, 0.8, 0},
    startColor = color("#5a6472", 0.8), endColor = color("#dfe5ee", 0)},
}
Template "Explosion" {EffectPlayer {prefabObject = asset ":fx_explosion", AutoDestroy = true}}

-- In the left hand.
local held = {icecream = "icecream", donut = "donut", homing = "homing", nitro = "nitro", bomb = "bomb", paint = "paint", rainbow = "rainbow",
  oil = "oilcan", jam = "jam", siren = "siren", drone = "drone",
  bignitro = "bignitro", minidonut = "minidonut", shock = "shock", speaker = "speaker", chaos = "chaos", coins = "coins",
  spring = "spring", shield = "shield"}
for name, look in pairs(held) do
  Prefab {"Items/held_" .. name}(Object("held_" .. name) {
    SkillObjectCtrl {useEffect = ref "Use"}, Animator {controller = asset ":item_bob"},
    Object "Turning" {shape(look, {pos = {0, 0.2, 0}, scale = 0.62})}, Object "Use" {EffectPlayer {prefabObject = asset ":fx_electric"}},
  })
end

-- Under this a kart drives when it plays the police.
Model "police" {
  {loft = {-1, 0, 0, 0.5, -0.96, 0.5, 0.26, 0.5, 0.4, 0.52, 0.26, 0.48, 1, 0.44, 0.18, 0.42, 1.1, 0, 0, 0.4}, square = 3.2, steps = 12,
    color = white, dark = palette.mist},
  {loft = {-0.6, 0, 0, 0.9, -0.5, 0.42, 0.26, 0.88, 0.3, 0.4, 0.24, 0.86, 0.56, 0, 0, 0.7}, square = 3, steps = 10, color = palette.deep},
  {box = {1.06, 0.12, 1.5}, at = {0, 0.5, 0}, color = palette.sea},
  {box = {0.3, 0.14, 0.16}, at = {-0.16, 1.2, 0}, color = palette.red, part = 2},
  {box = {0.3, 0.14, 0.16}, at = {0.16, 1.2, 0}, color = palette.sky, part = 2},
  pairOf {{lathe = {0, -0.12, 0.29, -0.12, 0.29, 0.12, 0, 0.14}, steps = 10, at = {0.54, 0.29, 0.66}, turn = {0, 0, -90}, color = ink},
    {lathe = {0, -0.12, 0.29, -0.12, 0.29, 0.12, 0, 0.14}, steps = 10, at = {0.54, 0.29, -0.66}, turn = {0, 0, -90}, color = ink}},
}
Prefab {"Items/police"}(MeshRenderer "police" {mesh = asset ":police", sharedMaterials = kartPaints()})

-- From one driver to another: as long as it is scaled.
Model "beam" {{tube = {0.05, 0, 0, 0, 0.14, 0.08, 0.2, -0.1, -0.06, 0.4, 0.12, 0.1, 0.6, -0.12, 0, 0.8, 0, 0, 1}, steps = 4,
  color = "#c8f4ff", dark = "#5fd0ff"}}
Prefab {"Effects/Prefab/20_DJB"}(MeshRenderer "20_DJB" {mesh = asset ":beam", sharedMaterials = {asset ":lamp"}, castShadows = false})

-- Cold that holds a kart: a block with edges, so that nobody takes it for a shield.
Model "ice" {{box = {2.3, 1.9, 3}, round = 0.22, at = {0, 0.9, 0}, turn = {0, 0, 3}, color = white, dark = "#a8d4ff"}}
Material "ice" {shader = "Transparent", color = color("#6cc0ff", 0.45), gloss = 1}
Template "frost" {
  SkillObjectCtrl {destroyDelayTime = 1.8, finishObject = ref "Ice"}, ItemRobotCtrl {itemRoot = ref "Ice/Lost"},
  Object "Ice" {active = false, Object "Lost" {pos = {0, 1.85, 0}, scale = 1.5},
    MeshRenderer "Block" {mesh = asset ":ice", sharedMaterials = {asset ":ice"}, castShadows = false},
    ParticleSystem "Flakes" {sharedMaterials = {asset ":glint"}, pos = {0, 0.8, 0}, rate = 24, lifetime = {0.4, 0.8}, speed = {0.2, 0.9},
      size = {0.12, 0.28}, radius = 1.1, spread = 180, startColor = color(white), endColor = color("#9fe8ff", 0)}},
}

-- ---- what tyres leave on the road ----

Picture "tread" {size = {32, 64}, {box = {3, -4, 26, 72, 0}, fill = "#ffffff", soft = 5},
  {box = {-2, 20, 36, 5, 0}, fill = "#ffffff", alpha = 0}}
Tile "hearts" {size = {64, 64}, {circle = {19, 18, 16}, fill = "#ffffff"}, {circle = {45, 18, 16}, fill = "#ffffff"},
  {poly = {5, 26, 59, 26, 32, 62}, fill = "#ffffff"}}
Material "tread" {shader = "Decal", texture = asset ":tread", color = color("#2a2c36", 0.5), doubleSided = true}
Material "hearts" {shader = "Decal", texture = asset ":hearts", color = color("#ff5a9a", 0.8), scale = {1, -4}, doubleSided = true}
Material "ribbon" {shader = "Unlit", queue = 3000, color = color(white, 0.5), doubleSided = true}
for name, look in pairs {plain = "tread", hearts = "hearts"} do
  Prefab {"TyrePrint/trace_" .. name}(MeshRenderer("trace_" .. name) {sharedMaterials = {asset(":" .. look)},
    castShadows = false, TyrePrintObject {}})
  Prefab {"TyreEffect/dust_" .. name}(MeshRenderer("dust_" .. name) {sharedMaterials = {asset ":ribbon"}, castShadows = false,
    TyreTrail {TrailTime = 0.35, TrailSize = 0.09,
      -- Short, because bright ribbons beside dark marks look like rails.
      colorGradient = {times = {0, 0.12}, colors = {color(name == "plain" and white or "#ff7eb6", 0.7), color(white, 0)}}}})
end
