-- How Frost Fair looks: a frozen lake at noon, when the winter sun is low and golden.
local course = "frost_fair"
local function thing(name, model, x, y, z, yaw, scale, more) return Standing(name, model, {x, y, z}, yaw, scale, more) end
-- What goes round a point on the ice, as `clip` says.
local function going(name, model, x, z, yaw, clip, more)
  return Object(name) {pos = {x, 0, z}, rot = {0, yaw, 0}, Object "Turning" {Animator {controller = asset("scenery:" .. clip)},
    thing("Round", model, 0, 0, 0, 0, nil, {showTo = 115, castShadows = false}), more}}
end
local function smoke(x, y, z, rate)
  return ParticleSystem "Smoke" {pos = {x, y, z}, rot = {-90, 0, 0}, sharedMaterials = {asset "karts:puff"}, rate = rate,
    lifetime = {2.5, 4}, speed = {0.7, 1.3}, size = {0.5, 0.8}, endSize = 4, spread = 12,
    gravity = {0.35, 0.05, 0.1}, startColor = color("#ffffff", 0.75), endColor = color("#e6ecfa", 0), largest = 24}
end

-- Metres from a point to the nearest of these, so that the woods leave the road alone.
local beside = {}
for along = 0, lapOf(course) - 12, 12 do beside[#beside + 1] = placeOn(course, along).pos end
local function awayFromRoad(x, z)
  local nearest = 1e9
  for _, at in ipairs(beside) do nearest = math.min(nearest, (at.x - x) ^ 2 + (at.z - z) ^ 2) end
  return math.sqrt(nearest)
end

-- The height of the lowest ground within so many metres, on which something wide stands without a gap below it.
local function settled(x, z, reach)
  local low = 1e9
  for _, off in ipairs {{0, 0}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}} do
    low = math.min(low, groundAt(course, x + off[1] * reach, z + off[2] * reach) or 1e9)
  end
  return low
end

return {
  number = 3, stars = 3, music = "Play_BGM_FrostFair", sounds = {{"Play_Fair"}}, free = {760, 830},
  paint = {
    asphalt = "#626f8a", line = {"#ffffff", glow = 0.5}, chequers = {"#ffffff", "#22314f", glow = 0.5},
    rubber = "#505b74", dust = "#eef4ff",
    kerb = {"#f0474b", "#ffffff", glow = 0.4}, grass = {"#f2f6ff", "#eaf0fc"}, sand = "#f2f6ff", pavement = "#cfe2f4",
    heap = {"#ffffff", "#eef4ff"}, wall = "#c3d6ee",
    turnmark = {"#ffd23f", glow = 0.5}, runoff = {"#5fb6e8", "#ffffff", glow = 0.1},
    board = {"#2f6fc4", glow = 0.5}, boardback = "#dfeaf8", arrow = {"#ffffff", glow = 0.9},
    sideroad = "#4db0cd", sideverge = "#f4f9ff", bank = {"#dbe7f8", "#c9daf2"}, trench = "#dfe9fb",
    tunnel = {"#3f8fd0", "#7cc8ee", glow = 0.4}, tunnelfoot = {"#5aaee0", glow = 0.4}, lamp = {"#fff0b8", "#ff9fb8", glow = 1},
    lamplight = {"#ffab52", "#ff7a9a"},
    portal = {"#bfe4f6", "#a8d6f0"}, portalring = {"#eefaff", "#d2effb", glow = 0.2}, portalback = "#dbe9f8",
    meadow = "#f4f8ff", rock = "#a3b1cf", shallows = "#e6fbfa", lagoon = "#8fe6ea", deep = "#58cad8",
  },
  names = {22},
  -- Snow throws light into every shade.
  light = {from = {0.45, 0.5, -0.84}, sun = "#d4a062", sky = "#9cbaf0", ground = "#8fa6d8", indoors = "#a8c4f4", bounced = 0.85},
  land = {
    fade = 14, inside = {level = -5, over = 26}, outside = {rise = 20, over = 90, rough = 9}, cell = 8.4,
    hills = {{82, -70, 62, -36, 30}, {150, -182, 60, 14, 30}, {-136, 206, 38, 8, 24}},
  },
  water = {level = -0.02, frozen = true},
  air = {rot = {20, -28, 0}, sunColor = color "#e0a058", skyAmbient = color "#a6bff0", groundAmbient = color "#93a8dc",
    skyTop = color "#0f62ee", skyHorizon = color "#fff0e4", fogColor = color "#e6e9f8", fogStart = 140, fogEnd = 1150,
    wetness = 0.7, frozen = true},

  models = {pine = "snowfir"},
  gate = "frostgate", arch = "frostarch", flags = "fairlamps", landmarks = {"carvedswan", "carvedbear"}, wheel = "bigwheel",
  birds = "gull", balloons = "balloon",
  clouds = 5,
  woods = {model = "farsnowfir", count = 800, from = {-215, -305}, to = {240, 236}, grows = function(x, z, ground)
    return ground > 1.5 and ground < 40 and awayFromRoad(x, z) > 27 and (x + 136) ^ 2 + (z - 204) ^ 2 > 700
      and not (z > 168 and math.abs(x - 117 - (z - 208) / 3) < 8)
      and math.sin(x * 0.045 + 1) * math.sin(z * 0.05) + 0.3 * math.sin(x * 0.13 + z * 0.1) > 0.05
  end},
  card = {eye = {1136, -1, 2.4}, to = {1108, 6.4, 6}, racers = {{4, 1125, 2.6, -14}, {2, 1117, -1, -8}}},
  props = function()
    local mouth, castle, top = placeOn(course, 817), placeOn(course, 1096), groundAt(course, 126, 236) + 4
    local list = {
      thing("Tree", "fairtree", -62, 0, -14), thing("Icefall", "icefall", mouth.pos.x, mouth.pos.y, mouth.pos.z, mouth.rot.y + 180),
      thing("Castle", "castle", castle.pos.x, castle.pos.y, castle.pos.z, castle.rot.y, nil,
        {sharedMaterials = {asset "scenery:carved", asset "scenery:shining"}}),
      Object "Giant" {pos = {-136, settled(-136, 200, 6), 200}, rot = {0, 178, 0}, scale = 6.5, thing("Snow", "giantsnowman", 0, 0, 0),
        Object "Shoulder" {pos = {0.7, 2.35, 0}, scale = {-1, 1, 1},
          Object "Waving" {Animator {controller = asset "scenery:waving"}, thing("Arm", "wavingarm", 0, 0, 0)}}},
      going("Sledge", "sledge", -92, 26, 40, "circling"),
      going("Train", "fairtrain", -62, -14, 0, "circling", smoke(15, 4, 1.6, 9)),
      Object "SledRun" {pos = {126, top, 236}, rot = {math.deg(math.atan2(top - 1.5 - groundAt(course, 108, 180), 57)), 198, 0},
        thing("Slide", "sledrun", 0, 0, 0, 0, nil, {showTo = 330}),
        Object "Sledging" {Animator {controller = asset "scenery:sledging"},
          thing("Sledges", "sledges", 0, 0, 0, 0, nil, {showTo = 160, castShadows = false})}},
      -- Flakes, always around who looks.
      Object "Snow" {RzRain {rain_grid_width = 0, rain_grid_len = 0},
        ParticleSystem "Flakes" {pos = {0, 3, 17}, rot = {90, 0, 0}, sharedMaterials = {asset "karts:glow"}, rate = 190, lifetime = {2, 4},
          speed = {0.8, 1.8}, size = {0.12, 0.3}, endSize = 1, radius = 20, spread = 40,
          startColor = color "#ffffff", endColor = color("#ffffff", 0.6), largest = 360}},
    }
    for i, at in ipairs {{-88, 62, 0}, {-40, 60, 70}, {-70, -78, 140}, {-30, -120, 210}, {10, 60, 30}, {62, -70, 100},
        {-24, -46, 60}, {-20, -100, 250}} do
      list[#list + 1] = going("Skaters" .. i, "skaters", at[1], at[2], at[3], i % 2 == 0 and "circling" or "skating")
    end
    -- Each driver has a snowman at the wall, who looks at whoever comes.
    for i, at in ipairs {{52, 1}, {124, -1}, {232, 1}, {318, -1}, {470, -1}, {986, -1}, {1044, 1}, {1216, -1}} do
      local road = placeOn(course, at[1])
      local foot = placeOn(course, at[1], at[2] * ((at[2] > 0 and road.right or road.left) + 3.6))
      list[#list + 1] = thing("Snowman" .. i, "snowman_" .. kartDrivers[i], foot.pos.x, foot.pos.y - 0.2, foot.pos.z,
        road.rot.y + 180 + at[2] * 30, 1.1, {showTo = 120})
    end
    for i, at in ipairs {{-158, -8, 70}, {-166, 18, 100}, {-156, 44, 84}, {-170, -34, 95}, {-158, -64, 80}, {-164, 74, 100}} do
      list[#list + 1] = Object("Hut" .. i) {pos = {at[1], settled(at[1], at[2], 5), at[2]}, rot = {0, at[3], 0}, scale = 1.5,
        thing("House", "hut", 0, 0, 0), i % 2 == 0 and smoke(1.6, 4.9, -0.8, 5) or {}}
    end
    for i = 0, 17 do
      local at = placeOn(course, 622 + i * 9.5, i * 7 % 5 * 6.5 - 13)
      list[#list + 1] = MeshRenderer("Fish" .. i) {pos = {at.pos.x, 0.02, at.pos.z}, rot = {0, i * 77, 0}, scale = 1.1 + i % 4 * 0.35,
        mesh = asset "scenery:fish", sharedMaterials = {asset "scenery:fish"}, showTo = 90, castShadows = false}
    end
    for i, at in ipairs {{20, -60}, {34, -100}} do
      list[#list + 1] = Object("School" .. i) {pos = {at[1], 0.03, at[2]}, Animator {controller = asset "scenery:circling"},
        MeshRenderer "Fish" {mesh = asset "scenery:school", sharedMaterials = {asset "scenery:fish"}, castShadows = false}}
    end
    for i = 0, 7 do
      local at = placeOn(course, 836 + i * 8.8, i % 3 * 3 - 3, 6.6)
      list[#list + 1] = thing("Icicles" .. i, "icicles", at.pos.x, at.pos.y, at.pos.z, at.rot.y, nil, {showTo = 90})
    end
    -- The tunnel's inner wall is the back of the waterfall; the outer one has kept something since long ago.
    for i = 0, 14 do
      local at = placeOn(course, 833 + i * 4.85, 8.4)
      list[#list + 1] = thing("Curtain" .. i, "curtain", at.pos.x, at.pos.y, at.pos.z, at.rot.y, nil,
        {sharedMaterials = {asset "scenery:carved", asset "scenery:shining"}, showTo = 50, castShadows = false})
    end
    for i, at in ipairs {{846, "mammoth"}, {866, "whale"}, {886, "oldkart"}} do
      local wall = placeOn(course, at[1], -7.9, 0.2)
      list[#list + 1] = MeshRenderer("Kept" .. i) {pos = wall.pos, rot = {0, wall.rot.y + 90, 0}, mesh = asset "scenery:kept",
        sharedMaterials = {asset("scenery:" .. at[2])}, showTo = 120, castShadows = false}
    end
    local hole = placeOn(course, 40, 0, 0, 1)
    list[#list + 1] = Object "Hole" {pos = {hole.pos.x, 0.06, hole.pos.z}, rot = {0, hole.rot.y, 0},
      MeshRenderer "Water" {mesh = asset "scenery:openwater", sharedMaterials = {asset "scenery:openwater"},
        showTo = 120, castShadows = false},
      thing("Below", "underwater", 0, -0.1, 0, 0, nil, {showTo = 60, castShadows = false}),
      thing("Edge", "brokenedge", 0, 0, 0, 0, nil, {showTo = 120}),
      Object "Floating" {Animator {controller = asset "scenery:bobbing"}, thing("Floes", "floes", 0, 0, 0, 0, nil, {showTo = 90})}}
    local fork = placeOn(course, 810, 12.1)
    list[#list + 1] = thing("ThinIce", "thinice", fork.pos.x, fork.pos.y, fork.pos.z, fork.rot.y + 180, 0.85)
    -- Crystals along the outer wall of the tunnel; on the inner one they would hide the road. The first stands before a piece of the
    -- mountain that looks through the wall.
    for i = 0, 13 do
      local at = placeOn(course, 829.4 + i * 5.4, i == 0 and -5.9 or -7.5, 0.35)
      list[#list + 1] = thing("Crystals" .. i, "crystals" .. i % 3, at.pos.x, at.pos.y - 0.1, at.pos.z, at.rot.y + 90,
        0.55 + (i + 1) * 3 % 4 * 0.1, {showTo = 110})
    end
    for i = 1, 12 do
      local a = i / 12 * 6.283 + math.sin(i * 5) * 0.2
      list[#list + 1] = thing("Peak" .. i, "snowpeak", 10 + math.cos(a) * 460, -8, -36 + math.sin(a) * 480, i * 77,
        {1 + i % 3 * 0.3, 0.6 + i * 7 % 5 * 0.1, 1}, {sharedMaterials = {asset "scenery:shining"}})
    end
    return list
  end,
}
