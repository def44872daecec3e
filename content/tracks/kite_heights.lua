-- How Kite Heights looks: islands above a sea of clouds, in the first light of the morning.
local name = "kite_heights"
local function moves(controller) return Animator {controller = asset("scenery:" .. controller)} end
local function inTheAir(more)
  more.castShadows = false
  return more
end

-- The last ground of an island beside its road, so many metres from the wall at most, and the way out from there.
local function Rim(along, side, most)
  local road, rim = placeOn(name, along)
  for away = 5, most or 50 do
    local at = placeOn(name, along, side * ((side < 0 and road.left or road.right) + away)).pos
    local ground = groundAt(name, at.x, at.z)
    if not ground then break end
    rim = {at.x, ground - 0.2, at.z}
  end
  return rim or error("no ground beside " .. along), road.rot.y + side * 90
end

local function Mill(id, pos, yaw, size, sails)
  return Object("Mill" .. id) {pos = pos, rot = {0, yaw, 0}, scale = size, Standing("Tower", "mill", {0, 0, 0}),
    Standing("Sails", sails, {0, 8.7, 2.75}, 0, nil, inTheAir {moves "milling"})}
end
-- A kite whose face looks along `yaw`, on a string from where somebody holds it.
local function Kite(kind, pos, yaw, size, hand)
  local x, y, z = pos[1] - hand[1], pos[2] - hand[2], pos[3] - hand[3]
  local level = math.sqrt(x * x + z * z)
  return Object("Kite" .. kind) {
    Object "Body" {pos = pos, rot = {0, yaw, 0}, scale = size, Object "Sway" {moves "kiting",
      Standing("Face", "kite" .. kind, {0, 0, 0}, 0, nil, inTheAir {}),
      Standing("Tail", "tail" .. kind, {0, -5.8, -0.1}, 0, nil, inTheAir {moves "trailing"})}},
    Standing("String", "string", hand, 0, {1, math.sqrt(level * level + y * y), 1},
      inTheAir {rot = {math.deg(math.atan2(level, y)), math.deg(math.atan2(x, z)), 0}}),
  }
end
-- Birds that circle below the road.
local function Birds(x, y, z)
  local flock = {moves "circling"}
  for i = 1, 6 do
    local far = 9 + i % 3 * 4
    flock[i + 1] = Standing("Bird" .. i, "gull", {math.cos(i) * far, i % 3 * 1.6, math.sin(i) * far}, -math.deg(i), 1.4, inTheAir {})
  end
  return Object("Birds" .. x) {pos = {x, y, z}, Object "Flock" (flock)}
end
-- Water that runs out of a spout over the rim of an island.
local function Fall(along, side, size)
  local rim, yaw = Rim(along, side)
  return Object("Fall" .. along) {pos = {rim[1], rim[2] + 1, rim[3]}, rot = {0, yaw, 0}, scale = size or 1.2,
    Standing("Spout", "spout", {0, 0, 0}),
    Standing("Water", "fall", {0, 0.05, 0}, 0, nil, inTheAir {sharedMaterials = {asset "scenery:falls"}})}
end
-- One that leaps out of the clouds and dives back into them.
local function Whale(x, z, yaw, size)
  return Object("Whale" .. x) {pos = {x, -14, z}, rot = {0, yaw, 0},
    Object "Turning" {moves "breaching", Standing("Body", "whale", {0, 46, 0}, 0, size, inTheAir {})}}
end

return {
  number = 4, stars = 5, music = "Play_BGM_KiteHeights", sounds = {{"Play_Heights"}, {"Play_Gulls", 16}},
  free = {1400, 1416},  -- for the second sheep
  intro = {Vector3(20, 64, 70), Vector3(9, 122, 0)},
  paint = {
    asphalt = {"#c2cdec", "#b5c1e4"}, line = {"#ffffff", glow = 0.8}, chequers = {"#ffffff", "#5a4a8c", glow = 0.4}, dust = "#e0dcc8",
    kerb = {"#ff7f98", "#ffffff", glow = 0.35}, grass = {"#a8f0b4", "#98e6a8"}, pavement = "#f3dcc8",
    turnmark = {"#ffb84a", glow = 0.5}, runoff = {"#ffa3b2", "#fff3e4", glow = 0.15},
    tuft = {"#b9f0bd", "#7fcf9c"}, pebble = {"#fff3ea", "#f0c4bc"}, blossom = {"#ff8fb4", "#ffffff", glow = 0.6},
    rail = {"#fffaf2", "#ff8fa6", glow = 0.45}, post = "#fff3e4",
    board = {"#ff7f98", glow = 0.5}, boardback = "#f3dcd8", arrow = {"#ffffff", glow = 0.9},
    sideverge = "#e8b892", siderail = "#fff0d8", planks = "#e8b892", beams = "#8a6470", trestle = {"#d9a488", "#ff8fa6", glow = 0.3},
    rope = {"#fff0d8", glow = 0.5}, bank = {"#f0c0b0", "#f8d0c0"},
    meadow = "#a4eeb2", rock = "#ffcfba", islet = "#f2c6c2", shallows = "#a9b6ea", deep = "#fff4ea",
    ribbon = {"#b4bcff", "#ea7fd6", glow = 1}, ribbonrim = {"#ffd766", "#fffdf0", glow = 1},
  },
  names = {22},
  light = {from = {0.35, 0.42, -0.84}, sun = "#f0b080", sky = "#a4aad0", ground = "#d6b6c4"},
  rails = "both", trestles = true,
  land = {inside = {rise = -8, over = 15, rough = 1.4}, outside = {rise = -9, over = 16, rough = 1.6}, cell = 11.2, floats = {14, 1.2}},
  water = {level = -8, clouds = true, material = "cloudsea"},
  air = {rot = {24.8, -22.6, 0}, sunColor = color "#eab088", skyAmbient = color "#bbb6dc", groundAmbient = color "#d8b6c2",
    skyTop = color "#6c9cff", skyHorizon = color "#ffd6cc", fogColor = color "#fcd8d2", fogStart = 230, fogEnd = 1500},

  models = {flag = "windsock", stand = "baystand"},
  gate = "skygate", arch = "skyarch", flags = "littlekites", landmarks = {"carps", "pinwheel"},
  birds = "gull", balloons = "balloon", clouds = 4,
  card = {eye = {596, 2.8, 2.2}, to = {587, -1, 1.2}, racers = {{7, 590, 0.6, 6}, {0, 581, -3}}},

  props = function()
    local list, chance = {
      Standing("MillRock", "islet1", {195, 12, -118}, 40, 3.4), Mill("Big", {195, 15.5, -118}, 18, 3.1, "bigsails"),
      Mill(1, Rim(136, -1, 9), 130, 1.5, "sails"), Mill(2, Rim(336, -1, 9), 200, 1.4, "sails"), Mill(3, Rim(1074, 1, 9), 200, 1.3, "sails"),
      Kite(1, {-8, 72, 270}, 180, 3.2, Rim(230, -1, 9)), Kite(2, {-54, 54, 108}, 140, 2.4, Rim(100, -1, 9)),
      Kite(3, {318, 66, 226}, -96, 3, Rim(454, -1, 9)),
      Kite(4, {262, 78, -300}, -6, 2.8, {240, 30, -250}), Kite(5, {112, 66, 90}, 180, 2.4, Rim(1040, 1, 9)),
      Kite(6, {74, 58, -270}, 0, 2.8, Rim(1306, -1, 9)),
      Birds(214, 17, 20), Birds(284, 20, -30),
      Fall(60, 1), Fall(356, 1, 1.4), Fall(984, 1), Fall(1059, 1), Fall(1306, -1),
      Whale(150, 140, 60, 1.3), Whale(330, 0, 160, 1.5),
    }, chanceFrom(61)
    for i, along in ipairs {72, 356, 974, 1246, 1388} do
      local at = placeOn(name, along, 0, 0.02)
      list[#list + 1] = Standing("Painted" .. i, "paintedkite", at.pos, 0, nil, inTheAir {rot = at.rot})
    end
    -- Rings of light to fly through.
    for along = 524, 929, 45 do
      local at = placeOn(name, along)
      list[#list + 1] = Standing("Ring" .. along, "lightring", at.pos, 0, nil, inTheAir {rot = at.rot})
    end
    -- Round the big mill, the road is a wall: islands are on the right of whoever drives there, and kites on the left.
    for i, along in ipairs {804, 828, 852, 876, 898} do
      local at, hasMill = placeOn(name, along, 32 - i * 2).pos, i % 2 == 1
      list[#list + 1] = Standing("Below" .. i, hasMill and "islet1" or "islet" .. i / 2 + 2, at, i * 71, 0.9, inTheAir {})
      if hasMill then list[#list + 1] = Mill("Below" .. i, {at.x, at.y + 0.8, at.z}, i * 71, 0.8, "sails") end
    end
    for i, along in ipairs {816, 842, 868, 894} do
      local road, at, outside = placeOn(name, along), placeOn(name, along, -17, -6).pos, placeOn(name, along, 0, -24).pos
      list[#list + 1] = Kite(7 - i, {at.x, at.y, at.z}, road.rot.y + 180, 1.6, {outside.x, 0, outside.z})
    end
    -- Clouds as high as mountains, in the light of the morning.
    for i = 1, 7 do
      local a, far = (i + chance() * 0.6) / 7 * 6.283, 470 + chance() * 120
      list[#list + 1] = Standing("Cumulus" .. i, "cumulus", {120 + math.cos(a) * far, -12, math.sin(a) * far}, 90 - math.deg(a),
        {1.5 + chance() * 0.9, 1.1 + chance() * 0.9, 1.2}, inTheAir {})
    end
    -- Small islands near the road and all around.
    for i, at in ipairs {{60, 16, 106, 1.2}, {96, 24, 150, 0.8}, {178, 18, 128, 1.4}, {196, 14, 60, 1}, {300, 22, 120, 1.5},
        {318, 30, -60, 1.2}, {240, 28, -250, 1.3}, {196, 20, -20, 1.1}, {-64, 18, 20, 1.2}, {-80, 30, -90, 1.4}, {38, 14, 30, 0.8},
        {-58, 24, 216, 1.3}, {110, 20, -240, 1.5}} do
      list[#list + 1] = Standing("Islet" .. i, "islet" .. i % 4 + 1, {at[1], at[2], at[3]}, i * 71, at[4], inTheAir {})
    end
    for i = 1, 12 do
      local a, far = (i + chance() * 0.7) / 12 * 6.283, 330 + chance() * 260
      list[#list + 1] = Standing("Far" .. i, "islet" .. i % 4 + 1, {120 + math.cos(a) * far, 14 + chance() * 60, math.sin(a) * far},
        chance() * 360, 1.6 + chance() * 2.6, inTheAir {})
    end
    return list
  end,
}
