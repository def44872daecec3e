-- How Palm Bay looks: the seaside on a bright morning.
local function thing(name, model, x, y, z, yaw, scale) return Standing(name, model, {x, y, z}, yaw, scale) end

return {
  number = 0, stars = 2, music = "Play_BGM_PalmBay", sounds = {{"Play_Sea"}, {"Play_Gulls", 9}},
  paint = {
    asphalt = "#9da9b8", line = {"#ffffff", glow = 0.4}, chequers = {"#ffffff", "#22314f", glow = 0.4},
    rubber = "#848c98", dust = "#d6c2a4",
    kerb = {"#ff5f58", "#ffffff", glow = 0.3}, grass = {"#9bdb62", "#92d45c"}, sand = "#ffe2a6", wetsand = "#d9b67f", pavement = "#ecdac6",
    parapet = {"#ffffff", "#48c6d8", glow = 0.4}, coping = {"#ffffff", glow = 0.3}, wall = "#f2e2cc",
    turnmark = {"#ffd23f", glow = 0.4}, runoff = {"#3cc0c4", "#ffffff", glow = 0.1},
    tuft = {"#a5dc62", "#6fbf55"}, pebble = {"#ffffff", "#ff9f7a"}, blossom = {"#ff6fa8", "#ffffff", glow = 0.5},
    rail = {"#ffffff", "#38bccb", glow = 0.45}, post = "#ffffff",
    board = {"#ff6f61", glow = 0.4}, boardback = "#dfeaf2", arrow = {"#ffffff", glow = 0.8},
    sideroad = {"#f6cf8c", "#f1c884"}, sideverge = "#ffe2a6", siderail = {"#c98f5f", "#d8a470"},
    bank = {"#e6cda4", "#f2dcb4"},
    underside = {"#e8d7c4", "#d9c6b2"}, bridgeband = {"#38bccb", glow = 0.1}, pier = "#f2e2cc",
    meadow = "#94d65c", rock = "#deb899", shallows = "#9de6cf", lagoon = "#2fbcc6", deep = "#1a86c8", surf = {"#ffffff", glow = 0.8},
  },
  names = {22, 560},  -- where the game's name is on the road, in metres
  light = {from = {0.66, 0.6, -0.45}, sun = "#dcae6e", sky = "#7f8fb8", ground = "#a08e84"},
  rails = "both",
  land = {
    inside = {level = -5, over = 21}, outside = {level = -9, over = 54},
    cell = 10.5, beach = 4.4,
    -- The village hill, the lighthouse's rock, and what closes the view to the north and west.
    hills = {{-82, 84, 44, 14, 34}, {80, 48, 27, 19, 13}, {10, 294, 42, 27, 32}, {104, 296, 43, 47, 34}, {186, 282, 40, 30, 28},
      {-232, 168, 44, 36, 26},
      {-150, 222, 44, 32, 28}},
  },
  water = {level = 0, sea = true, material = "bay"},
  air = {rot = {37, -56, 0}, sunColor = color "#cfa468", skyAmbient = color "#9fb2d8", groundAmbient = color "#b09a88",
    skyTop = color "#1f78ee", skyHorizon = color "#dff3fb", fogColor = color "#cde9f7", fogStart = 90, fogEnd = 900},

  models = {palm = "baypalm", rock = "bayrock", umbrella = "parasol", stand = "baystand", flag = "pennant"},
  gate = "baygate", arch = "bayarch", flags = "bunting", landmarks = {"sundae", "duck", "pineapple", "bigboards"}, wheel = "bigwheel",
  birds = "gull", leaping = "dolphin", balloons = "balloon", clouds = 10, isles = 9,
  -- Groves on the hills.
  woods = {model = "farpalm", count = 390, from = {-260, -120}, to = {270, 345}, grows = function(x, z, ground)
    return ground > 2.8 and ground < 34 and math.sin(x * 0.07) * math.sin(z * 0.06 + 1) > -0.1 and (x + 82) ^ 2 + (z - 84) ^ 2 > 1000
  end},
  card = {eye = {1094.6, 6, 2.7}, to = {1080, 0.4, 1.5}, racers = {{0, 1088.4, 2.4, 12}, {1, 1082, -1.6, 6}, {6, 1074, 2}}},
  props = function()
    local list = {
      thing("Village", "village", 0, 0, 0),
      thing("Lighthouse", "lighthouse", 80, groundAt("palm_bay", 80, 48) or 14, 48, -60, 1.25),
      thing("Pier", "pier", -66, 0, 54, 172),
    }
    for i, at in ipairs {{"fisher", -71, 28, 160}, {"fisher", -58, 34, 20}, {"fisher", -54, 16, 80}, {"sailboat", -78, 8, 60},
        {"sailboat", 112, 178, 130}, {"fisher", 88, 172, 40}, {"sailboat", 64, -30, 30},
        {"sailboat", 120, 10, 110}, {"fisher", 46, 20, 200}, {"sailboat", -30, -150, 250}, {"sailboat", -230, 20, 200}} do
      list[#list + 1] = thing("Boat" .. i, at[1], at[2], -0.1, at[3], at[4], 1.3)
    end
    -- A regatta off the long bend, where there is nothing else but sand.
    for i, at in ipairs {{226, 246, 20}, {236, 224, 50}, {230, 203, 35}, {240, 184, 60}, {231, 165, 40}, {238, 143, 70}} do
      list[#list + 1] = thing("Sail" .. i, "sailboat", at[1], -0.1, at[2], at[3], 2.4)
    end
    for i, at in ipairs {{58, 9.5, 20}, {76, -9.5, 200}, {108, 9.5, 30}} do
      local foot = placeOn("palm_bay", at[1], at[2], 0, 1)
      local ground = groundAt("palm_bay", foot.pos.x, foot.pos.z)
      if ground then list[#list + 1] = thing("Boards" .. i, "surfboards", foot.pos.x, ground, foot.pos.z, foot.rot.y + at[3]) end
    end
    return list
  end,
}
