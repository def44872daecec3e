-- After a race with others: who took part stands in the harbour of Palm Bay, in the order of the ranks, each before his kart.
-- The race puts in who they are.

local function thing(name, model, pos, o)
  return MeshRenderer(name)(with({pos = pos, mesh = asset("podium:" .. model),
    sharedMaterials = {asset "scenery:plain", asset "podium:bright"}}, o))
end

local place, yaw = {-40, 1.5, -4}, 152  -- of the jetty; so they look to the shore, and the camera to the village
-- Seen from the jetty's middle: degrees to the right of where the camera looks, and metres.
local function away(angle, far, up)
  local a = math.rad(yaw + 180 + angle)
  return {place[1] + math.sin(a) * far, up, place[3] + math.cos(a) * far}
end

-- What has its light baked in, in the light of the evening.
local evening = {Tile = {sharedMaterials = {asset "podium:ground", asset "podium:ground"}},
  Cloud = {sharedMaterials = {asset "podium:cloud"}}, Water = {sharedMaterials = {asset "podium:water", asset "scenery:surf"}}}
local function sunset()
  local aside = 20
  local turn = yaw + 180 + aside
  return Object "Sunset" {
    MeshRenderer "Sun" {pos = away(aside, 380, 62), rot = {0, turn, 0}, scale = 15, mesh = asset "podium:sun",
      sharedMaterials = {asset "podium:bright"}},
    MeshRenderer "Halo" {pos = away(aside, 300, 50), rot = {0, turn, 0}, scale = {190, 120, 1}, mesh = asset "podium:halo",
      sharedMaterials = {asset "podium:halo"}},
    MeshRenderer "Way" {pos = away(aside, 42, 0.12), rot = {0, turn, 0}, scale = {13, 1, 62}, mesh = asset "podium:sunway",
      sharedMaterials = {asset "podium:sunway"}},
  }
end

-- Paper that rains on the first ones, and shots of it from both sides.
local function confetti(wide)
  local list = {}
  for i, tint in ipairs {"#ff5a52", "#ffd23f", "#2ec4c6", "#ff7eb6", "#8be04e", "#ffffff"} do
    local look = {sharedMaterials = {asset "podium:flake"}, startColor = color(tint), endColor = color(tint),
      size = {0.1, 0.2}, worldSpace = false}
    local function flakes(name, o) return ParticleSystem(name)(with(look, o)) end
    list[#list + 1] = flakes("Rain" .. i, {pos = {0, 7.5, 0.5}, rot = {90, 0, 0}, rate = 13, lifetime = {4, 6}, speed = {0.9, 1.7},
      spread = 50, radius = wide, gravity = {0, -0.12, 0}, largest = 90})
    for _, side in ipairs {-1, 1} do
      list[#list + 1] = flakes("Shot" .. i .. (side < 0 and "L" or "R"), {pos = {side * (wide + 0.6), 0.6, 1.6}, rot = {-68, side * -60, 0},
        rate = 0, burst = 16, duration = 3.6, lifetime = {1.4, 2.4},
        speed = {7, 11}, spread = 16, gravity = {0, -7.5, 0}, largest = 40})
    end
  end
  return Object "Confetti" (list)
end

-- The still water of the evening mirrors the village and the lamps. It lies on a layer of its own, which the mirror leaves out,
-- and so it does karts and drivers: the jetty hides them from the water that one sees.
local seaLayer, kartLayer = 4, 10
local function harbour()
  local course, sea = changedCourse("palm_bay", evening), nil
  for i, part in ipairs(course) do
    if part.name == "Water" then sea = table.remove(course, i) end
  end
  sea.layer = seaLayer
  return {Object "Course" (course), Object "Sea" {RzReflectionFx {reflectiveMaterials = {asset "podium:water"},
    reflectionMask = 2 ^ 32 - 1 - 2 ^ seaLayer - 2 ^ kartLayer, clearColor = color "#ffb88c"}, sea}}
end

local function lights()
  local list = {}
  for i, x in ipairs {-12, -5.6, 5.6, 12} do list[i] = thing("Mast" .. i, "mast", {x, 0, -5.8}) end
  list[5] = thing("Festoon1", "festoon", {0, 5.95, -5.8})
  for i, side in ipairs {-1, 1} do
    list[5 + i] = thing("Festoon" .. i + 1, "festoon", {side * 8.8, 5.95, -5.8}, {scale = {0.57, 0.6, 1}})
  end
  for i, at in ipairs {{-9.6, 6.4}, {9.6, 6.4}, {-9, -5.4}, {9, -5.4}} do
    list[#list + 1] = thing("Lantern" .. i, "lantern", {at[1], 0, at[2]})
    list[#list + 1] = MeshRenderer("Glow" .. i) {pos = {at[1], 2.85, at[2] + 0.3}, scale = 1.5, mesh = asset "podium:halo",
      sharedMaterials = {asset "podium:lampglow"}}
  end
  return Object "Lights" (list)
end

-- A rank's place: {x, y, z, which way the kart looks, where the driver stands before it: x, z, and which way he looks}.
local function exhibits(places, winners)
  local list = {}
  for i, at in ipairs(places) do
    local turn, x, z = math.rad(at[4]), at[5], at[6]
    list[i] = Object("Rank" .. i - 1) {
      pos = {at[1], at[2], at[3]}, rot = {0, at[4], 0}, DetailGroup {},
      KartExhibit {DriverPlace = ref("Jetty/Exhibits/Rank" .. i - 1 .. "/Driver"), DriverMove = i <= winners and "Triumph" or "Applaud"},
      Object "Driver" {pos = {x * math.cos(turn) - z * math.sin(turn), 0, x * math.sin(turn) + z * math.cos(turn)},
        rot = {0, at[7] - at[4], 0}},
    }
  end
  return Object "Exhibits" (list)
end

-- The names over their heads, as the race's HUD hangs them there.
local function names()
  local function tag(name, back, ink, size)
    return Image(name) {rect = {fill = true}, sprite = ui "pill", color = paint(back, 0.85), raycastTarget = false,
      Label("Name", "", {rect = {fill = true, inset = {14, 4, 14, 4}}, fontSize = size, bold = true, wrap = false, fits = true,
        color = paint(ink)})}
  end
  return Object "ResultInGameUI" {
    rect = true, Canvas {sortOrder = 10, leastWidth = 1440},
    Object "HUD" {
      rect = {fill = true}, UIManager {PlayerNameParent = ref "ResultInGameUI/HUD/PlayerNameParent",
        ResultNameItem = ref "ResultInGameUI/HUD/ResultNameItem"},
      Camera "UICamera" {enabled = false, orthographic = true},
      Object "PlayerNameParent" {rect = {fill = true}, active = false},
      Object "ResultNameItem" {rect = {w = 176, h = 46, pivot = {0.5, -1.35}}, active = false, tag("First", "sun", "ink", 28),
        tag("Other", "ink", "white", 26)},
    },
    -- Karts and drivers come a moment after the scene.
    Image "Curtain" {rect = {fill = true}, color = paint "ink", raycastTarget = false, MixAnimation {AnimNodes = {
      {Type = MixAnimType.Delay, Time = 0.05},
      {Type = MixAnimType.Alpha, Node = ref "ResultInGameUI/Curtain", Time = 0.3, FromFloat = 1, ToFloat = 0},
    }}},
  }
end

local function result(name, steps, places, wide, winners)
  local ranks = {}
  for i in ipairs(places) do ranks[i] = ref("Jetty/Exhibits/Rank" .. i - 1) end
  Scene(name) {
    Object "Result" {GameResultManager {sceneCam = ref "Jetty/Eye", rankKartShow = ranks}},
    SceneLight "Light" {
      rot = {24, yaw + 118, 0}, sunColor = color "#f0a468", skyAmbient = color "#a292c0", groundAmbient = color "#a87c7c",
      skyTop = color "#4a5cb4", skyHorizon = color "#ffb88c", fogColor = color "#f7a98c", fogStart = 50, fogEnd = 620,
    },
    harbour(), sunset(), Object "Around" {pos = place, CubemapNode {cubemap = asset "podium:around"}},
    Object "Jetty" {
      pos = place, rot = {0, yaw, 0},
      Camera "Eye" {pos = {0.42, 2.9, 15.4}, rot = {1.4, 180, 0}, tag = "MainCamera", fieldOfView = 37, farPlane = 1500},
      thing("Floor", "jetty", {0, 0, 0}), lights(), Object "Steps" (steps), exhibits(places, winners), confetti(wide),
    },
    SoundSource "Guests" {event = "Play_Applause", pause = 2},
    names(),
  }
end

local steps, places = {thing("Carpet", "carpet", {0, 0.03, 5.9}, {scale = {2.2, 1, 8.2}})}, {}
for i, at in ipairs {{0, 1.05}, {2.24, 0.7}, {-2.24, 0.42}} do
  steps[#steps + 1] = thing("Step" .. i, "step" .. i, {at[1], 0, 0},
    {sharedMaterials = {asset "scenery:plain", asset("podium:number" .. i)}})
  steps[#steps + 1] = thing("Cup" .. i, "cup" .. i, {at[1] - 0.72, at[2], 1.35},
    {scale = 1.1 - i * 0.1, sharedMaterials = {asset("podium:metal" .. i)}, CubemapUser {startupSwap = true}})
  places[i] = {at[1] + 0.1, at[2], -0.42, -24, 0.06, 1.55, 0}
end
-- The others stand to both sides and look at them.
for i = 4, 8 do
  local side, row = i % 2 == 0 and 1 or -1, math.floor(i / 2) - 1
  places[i] = {side * (2.95 + row * 1.4), 0, row * 0.95 - 1.2, side * -26, side * -0.25, 1.6, side * -32}
end
result("GameResult", steps, places, 3.4, 3)

-- The winners stand on the high stage with the first four places, the other team beside it.
local stages, teams = {
  thing("Winners", "stage", {3.98, 0, 0}), thing("Others", "floor", {-3.98, 0, 0}),
  thing("Carpet", "carpet", {3.98, 0.03, 5.9}, {scale = {2.2, 1, 8.2}}), thing("Column", "column", {0, 0, 2.5}),
  thing("Cup", "cup1", {0, 1.38, 2.5}, {scale = 1.5, sharedMaterials = {asset "podium:metal1"}, CubemapUser {startupSwap = true}}),
}, {}
for i = 1, 8 do
  local first = i <= 4
  local k = (i - 1) % 4
  teams[i] = {(first and 1 or -1) * (1.3 + k * 1.76), first and 0.95 or 0.34, -0.42, first and -20 or 20, first and -0.1 or 0.1,
    1.5, first and 0 or 24}
end
result("GameResult_team", stages, teams, 4, 4)
