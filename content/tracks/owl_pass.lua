-- How Owl Pass looks: a mountain road at night.
local shining = asset "scenery:shining"

return {
  number = 1, stars = 4, music = "Play_BGM_OwlPass", sounds = {{"Play_Crickets"}, {"Play_Owls", 11}},
  paint = {
    asphalt = "#b8b0ae", line = {"#f4f0dc", glow = 0.5}, chequers = {"#ffffff", "#22314f", glow = 0.6},
    kerb = {"#ff5f58", "#ffffff", glow = 0.42}, grass = {"#6fae62", "#68a55d"}, sand = "#6fae62", pavement = "#8a8fa6",
    parapet = {"#9aa5c2", "#8691b0"}, coping = {"#b9c4e2", glow = 0.12}, wall = "#5f6a88",
    turnmark = {"#ffc23f", glow = 0.5}, runoff = {"#6f7fc0", "#d8dcf0", glow = 0.15},
    tuft = {"#8fd07a", "#5fa868"}, pebble = {"#a9b4d6", "#8d98bd"}, blossom = {"#ffe27a", "#9fe6ff", glow = 1},
    rail = {"#e8e2dc", "#d0574e", glow = 0.38}, post = "#9aa5c2",
    reflector = {"#fff4cf", "#ff5a4a", glow = 1},
    board = {"#16204a", glow = 0.8}, boardback = {"#5f6a88", glow = 0.45}, arrow = {"#ffd23f", glow = 1},
    sideverge = "#c08e60", siderail = "#d79c66",
    planks = "#da9f6c", beams = "#3a2a30", trestle = {"#7d5236", "#8a5d3c"},
    brook = {"#5f8fd0", glow = 0.2}, bank = {"#7c8298", "#9096ac"},
    tunnel = {"#857d9c", "#c9b8b0"}, tunnelfoot = "#8f88a8", lamp = {"#fff0b8", "#c4f4ff", glow = 1}, lamplight = {"#ffab52", "#3fa8ff"},
    portal = {"#98a3c2", "#8c97b8"}, portalring = {"#d9c9b4", "#b9a890", glow = 0.1}, portalback = "#7a86a8",
    meadow = "#5c9a68", rock = "#868ca0", shallows = "#4c6398", lagoon = "#34497a", deep = "#2c4068",
  },
  names = {22, 1130},
  intro = {Vector3(17, 25, 71), Vector3(16, 198, 0)},  -- so high that it passes over the string of lamps
  -- The moon stands lower in the sky than `from` says, so that the ground has some of its light.
  light = {from = {-0.42, 0.5, 0.76}, sun = "#2e3d57", sky = "#5c6fa7", ground = "#2f3956", indoors = "#4d405c"},
  lamps = {
    lantern = {at = {0, 4.4, 4.2}, color = "#ff9f40", reach = 15},
    hut = {at = {0, 2.8, 4.4}, color = "#ff9440", reach = 20},
  },
  rails = "inside", trestles = true,
  land = {
    inside = {level = -12, over = 36, rough = 1}, outside = {rise = 28, over = 95, rough = 15},
    hills = {{115, 320, 260, 14, 120}, {125, 20, 66, -7, 26}}, snow = 40, mist = "#465f9e",
  },
  water = {level = -15.4, material = "lake"},
  air = {rot = {16, 168, 0}, sunColor = color "#a2a2c6", skyAmbient = color "#95a4dc", groundAmbient = color "#6b70a6",
    skyTop = color "#0a1038", skyHorizon = color "#3f62b8", fogColor = color "#324a90", fogStart = 60, fogEnd = 900},

  models = {pine = "fir", rock = "boulder", flowers = "nightflowers"},
  gate = "nightgate", arch = "nightarch", flags = "bulbs", landmarks = {"mushrooms", "paperlamps", "bigowl"}, wheel = "nightwheel",
  skylanterns = "skylantern",
  -- Woods on the slopes; towards the valley only its floor has trees, for the view.
  woods = {model = "farfir", count = 410, from = {-80, -180}, to = {325, 320}, grows = function(x, z, ground)
    local valley = x > 20 and x < 236 and z > -75 and z < 118 or x > 180 and x < 240 and z > 110 and z < 205
    return ground < 44 and (not valley or ground < -5 and ground > -15)
  end},
  card = {eye = {324, 2.6, 2}, to = {312, 3.2, 1.9}, racers = {{1, 317.6, 1.6, 8}, {4, 311, 5.6}}},
  props = function()
    local list, mouth = {}, placeOn("owl_pass", 560, 0)
    list[1] = MeshRenderer "Face" {pos = mouth.pos, rot = {0, mouth.rot.y + 180, 0}, mesh = asset "scenery:owlface",
      sharedMaterials = sceneryPaints()}
    list[2] = MeshRenderer "Stars" {pos = {115, 0, 75}, tint = Color(2, 2, 2, 1), mesh = asset "scenery:stars", sharedMaterials = {shining}}
    -- Its eyes glow at whoever comes, and at nobody beside it. The cards stand behind the pupils, which stay dark.
    local glow = {pos = mouth.pos, rot = {0, mouth.rot.y + 180, 0}}
    for _, side in ipairs {-1, 1} do
      glow[#glow + 1] = MeshRenderer("Eye" .. side) {pos = {side * 4.1, 11, 2.22}, rot = {90, 0, 0}, scale = 5.4,
        mesh = asset "scenery:shade",
        RzBloomNormal {BloomTex = asset "karts:glow", TintColor = color("#ffa63c", 0.75), Adjust_Cam = true}}
    end
    list[#list + 1] = Object "Glow" (glow)
    -- Something to see on the long way through the tunnel, whose vault stands two metres behind what stops the karts.
    local function onWall(name, model, along, side, up)
      local road = placeOn("owl_pass", along)
      local at = placeOn("owl_pass", along, side * ((side > 0 and road.right or road.left) + 2), up)
      list[#list + 1] = Standing(name, model, at.pos, road.rot.y - side * 90, nil, {showTo = 120})
    end
    for i = 0, 7 do
      local along, side = 572 + i * 15, i % 2 == 0 and 1 or -1
      onWall("Gems" .. i, "gems" .. i % 2, along, side, 0.35)
      onWall("Watcher" .. i, "watcher", along + 7, -side, 1.6)
    end
    for i = 1, 11 do
      local a = i / 11 * math.pi * 2 + math.sin(i * 5) * 0.2
      list[#list + 1] = MeshRenderer("Peak" .. i) {
        pos = {115 + math.cos(a) * 420, -6, 75 + math.sin(a) * 440}, rot = {0, i * 77, 0},
        scale = {1 + i % 3 * 0.3, 0.75 + i * 7 % 5 * 0.13, 1},
        mesh = asset "scenery:peak", sharedMaterials = {shining}
      }
    end
    for i, at in ipairs {{70, -9, 20, 50}, {130, -9.5, -30, 55}, {112, -8, 78, 52}, {180, -8.5, 45, 42},
        {90, -6.5, 55, 44}, {150, -6, 5, 50}} do
      list[#list + 1] = MeshRenderer("Mist" .. i) {
        pos = {at[1], at[2], at[3]}, scale = {at[4], 1, at[4]}, mesh = asset "scenery:veil", sharedMaterials = {asset "scenery:mist"}
      }
    end
    return list
  end,
}
