-- A race on the player's table: a slice of a large tree in a living room, and Palm Bay let into it.

-- ---- the table ----

Material "top" {shader = "Lit", doubleSided = true}
local height = 6  -- of the table over the sea
local hole, lip, wide = 322, 350, 880  -- of the bay, of the rim around it, and of the table

-- Years of the tree, some good and some bad.
local function years(from, to)
  local list, chance, inner = {}, chanceFrom(from + 3), from
  while inner < to do
    local outer = math.min(to, inner + 9 + chance(34))
    local light, dark = ({"#eec48d", "#e8bb82", "#f1cb97"})[chance(3) + 1], "#d39d62"
    list[#list + 1] = {lathe = {outer - 4, 0, inner, 0}, steps = 72, color = light, dark = light}
    list[#list + 1] = {lathe = {outer, 0, outer - 4, 0}, steps = 72, color = dark, dark = dark}
    inner = outer
  end
  return list
end
Model "top" (years(0, lip))
local slice = years(lip, wide)
slice[#slice + 1] = {lathe = {wide + 6, -70, wide + 22, -58, wide + 22, -14, wide + 12, -3, wide, 0}, steps = 72,
  color = "#a8703f", dark = "#7d5030"}
Model "slice" (slice)
-- A round rim where the bay lies in it.
Model "bay" {{lathe = {lip, 0, hole + 16, 2, hole + 11, 6, hole + 4, 6, hole, 3, hole, -12}, steps = 96,
  color = "#dba66c", dark = "#b07c4a"}}

-- ---- what lies on it ----

Model "mug" {
  {lathe = {46, 0, 52, 8, 52, 30}, steps = 28, color = "#ffffff", dark = "#dfe6ee"},
  {lathe = {52, 30, 52, 92}, steps = 28, color = "#f2545b", dark = "#d8434c"},
  {lathe = {52, 92, 52, 116, 49, 120, 46, 116, 46, 20}, steps = 28, color = "#ffffff", dark = "#dfe6ee"},
  {lathe = {46, 102, 0, 102}, steps = 28, color = "#8a4b2a", dark = "#8a4b2a"},
  {tube = {8, 50, 96, 0, 78, 92, 0, 92, 70, 0, 88, 44, 0, 70, 26, 0, 50, 26, 0}, steps = 10, color = "#ffffff", dark = "#dfe6ee"},
}
local function pencil(tint, shade)
  return {{lathe = {9, 0, 9, 236}, steps = 6, color = tint, dark = shade},
    {lathe = {9, 236, 3, 262}, steps = 6, color = "#f3d3a4", dark = "#e6bd86"},
    {lathe = {3, 262, 0, 273}, steps = 6, color = palette.ink, dark = palette.ink},
    {lathe = {9.6, -18, 9.6, 0}, steps = 10, color = "#c7ced9", dark = "#9aa3b3"},
    {lathe = {0, -38, 8, -34, 9, -18}, steps = 10, color = "#ff8fb0", dark = "#e8708f"}}
end
Model "pencils" {{group = pencil("#ffc93c", "#e0a31f"), at = {-120, 9.5, -20}, turn = {90, 62, 0}},
  {group = pencil("#3f8fe0", "#2b6db5"), at = {-70, 9.5, 74}, turn = {90, 96, 0}}}
-- How the bay was planned.
local plan = courseMap("palm_bay", 300, 26, 5)
plan.size = nil
Picture "plan" {size = {512, 384}, back = "#fbfdff", {pen = {{14, 14, 14, 370, 498, 370, 498, 14, 14, 14}}, width = 3, fill = "#b9cde0"},
  {group = plan, at = {106, 42}}}
Material "plan" {shader = "Lit", texture = asset ":plan"}
Model "sheet" {{plane = {360, 270}, color = "#ffffff", dark = "#ffffff"}}

-- ---- the room, out of focus ----

local room = {size = {2048, 256}, back = "#c39a74", backTo = "#f4dfc4"}
local function blur(x, y, w, h, low, high, soft)
  room[#room + 1] = {box = {x, y, w, h, 8}, fill = low, to = high or low, soft = soft or 18}
end
-- The picture begins and ends before the one who sits there: with doors to the garden, bright as noon. Round them are a shelf, a
-- plant, a sofa and a lamp.
for _, x in ipairs {16, 1916, 900, 1020} do
  blur(x - 4, 34, 124, 206, "#fff8ea", "#ffffff", 12)
  blur(x + 6, 44, 48, 186, "#a9d67c", "#d3efff", 10)
  blur(x + 62, 44, 48, 186, "#a9d67c", "#d3efff", 10)
  for i = 0, 3 do blur(x + 8 + i * 26, 50 + i % 2 * 12, 24, 34, "#6fb257", "#8fcb69", 16) end
end
blur(164, 26, 150, 190, "#8a5a3c", "#9c6a48", 12)
for i = 0, 14 do
  local row, tints = math.floor(i / 5), {"#e2695c", "#f0c04e", "#4e9bc7", "#6bb58a", "#f3ead8"}
  blur(172 + i % 5 * 28, 34 + row * 60, 22, 44, tints[(i * 3 + row) % 5 + 1], nil, 8)
end
blur(1790, 40, 44, 44, "#c46a4a", "#d98260", 10)
for i = 0, 6 do blur(1764 + i * 13, 82 + i * 29 % 40, 26, 56, "#4f9a5b", "#7cc277", 14) end
blur(500, 24, 300, 74, "#5f8fb8", "#79a8cc", 18)
blur(520, 78, 260, 40, "#6f9fc6", "#8ab6d8", 18)
blur(1300, 30, 14, 130, "#7d5a42", nil, 10)
blur(1260, 146, 96, 56, "#ffe7a8", "#fff6dc", 24)
blur(1480, 50, 120, 90, "#e8b04a", "#f2c76a", 14)
Picture "room" (room)
Material "room" {shader = "Unlit", doubleSided = true, texture = asset ":room"}
local wall, foot, top, eye = 4200, -900, 1500, 190  -- metres; the eye over the table
Model "room" {{lathe = {wall, foot, wall, top}, steps = 32, color = "#ffffff", dark = "#ffffff"}}
-- Over the sea beyond the table's edge lies what one would see of the wall there.
local floor = {}
local rings = {700, 850, 1000, 1200, 1450, 1800, 2300, 3100, wall}
for i = 1, #rings - 1 do
  local near, far = rings[i], rings[i + 1]
  local function heightAt(away) return (eye - eye * wall / away - foot) / (top - foot) end
  floor[i] = {lathe = {far, 0, near, 0}, steps = 32, color = "#ffffff", dark = "#ffffff",
    uv = {0, heightAt(far), 1, heightAt(near) - heightAt(far)}}
end
Model "floor" (floor)

-- What the device has found: dots where the course can stand.
local dots = {}
for x = -7, 7, 2 do
  for z = -7, 7, 2 do
    dots[#dots + 1] = {lathe = {5, 0, 0, 0}, steps = 10, at = {x * 50, 1, z * 50}, color = "#ffffff", dark = "#ffffff"}
  end
end
Model "dots" (dots)
Material "dots" {shader = "Unlit", color = color("#ff8a3d", 0.9)}

-- The course without what stands on its horizon.
local isFar = {Sky = true, Isles = true}
local function island()
  local parts, near = {}, {}
  for _, sight in ipairs(SightsOf "palm_bay") do if not isFar[sight.name] then near[#near + 1] = sight end end
  for i, part in ipairs(courseObjects "palm_bay") do parts[i] = part.name == "Sights" and Object "Sights" (near) or part end
  return parts
end
local x, z = -14, 100  -- its middle

local function thing(name, model, pos, yaw, paint)
  return MeshRenderer(name) {pos = pos, rot = {0, yaw or 0, 0}, mesh = asset(":" .. model),
    sharedMaterials = {asset(":" .. (paint or "top"))}, castShadows = false}
end
local function shade(pos, wide, long, yaw)
  return MeshRenderer "Shade" {pos = pos, rot = {0, yaw or 0, 0}, scale = {wide, 1, long}, mesh = asset "scenery:shade",
    sharedMaterials = {asset "scenery:shade"}}
end

Template "TableRoom" {
  SceneLight "Light" {
    rot = {46, -42, 0}, sunColor = color "#b2966a", skyAmbient = color "#a8b8d4", groundAmbient = color "#b09e94",
    skyTop = color "#fbeedd", skyHorizon = color "#f4dfc4", fogColor = color "#f8e6d0", fogStart = 900, fogEnd = 12000,
  },
  -- The device moves the camera; this moves the device's room to where the course stands.
  Object "View" {
    pos = {x, height, z},
    Camera "Eye" {tag = "MainCamera", nearPlane = 4, farPlane = 6000, cullingMask = 0xffffffdf}, Object "Place" {},
    thing("Room", "room", {0, 0, 0}, 0, "room"), Object "Floor" {active = false, thing("Wall", "floor", {0, -3, 0}, 0, "room")},
    thing("Mug", "mug", {-262, 0, 640}, 30),
    thing("Sheet", "sheet", {330, 0.8, 590}, 14, "plan"), thing("Pencils", "pencils", {590, 0.8, 500}, 34), shade({-256, 0.6, 636}, 78, 78),
  },
  thing("Table", "slice", {x, height, z}), thing("Top", "top", {x, height + 0.2, z}),
  MeshRenderer "Dots" {active = false, pos = {x, height, z}, mesh = asset ":dots", sharedMaterials = {asset ":dots"}},
  Object "Course" {active = false, thing("Rim", "bay", {x, height, z}), island()},
}

-- ---- the page ----

Template "TableView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  Object "Hands" {rect = {fill = true}, TouchArea {}, ArHands {}},
  Object "Search" {
    rect = {fill = true},
    ViewTitle "Menu_Table",
    Panel("Words", {y = 40, w = 1240, h = 300, anchor = "bottom"}, "paper", {
      Label("State", "", {rect = {y = -26, w = 1160, h = 64, anchor = "top"}, fontSize = 46, bold = true, color = paint "sea"}),
      Label("How", "", {rect = {fill = true, inset = {40, 24, 450, 100}}, fontSize = 30, color = paint "slate",
        alignment = TextAlign.MiddleLeft}),
      MenuButton("Place", {x = -40, y = -36, w = 380, h = 120, anchor = "right"}, "Table_Place", "leaf"),
    }, {y = 40, w = 1000, h = 400, anchor = "bottom"}),
    BackButton(),
  },
  Panel("Result", {y = 40, w = 800, h = 480, anchor = "bottom"}, "paper", {
    LocalLabel("Title", "Result_Title",
      {rect = {y = -30, w = 720, h = 70, anchor = "top"}, fontSize = 52, bold = true, color = paint "sea"}),
    Label("Time", "", {rect = {y = -110, w = 720, h = 110, anchor = "top"}, fontSize = 92, bold = true}),
    Label("Best", "", {rect = {y = -224, w = 720, h = 50, anchor = "top"}, fontSize = 34, color = paint "slate"}),
    MenuButton("Again", {x = 40, y = 36, w = 350, h = 120, anchor = "bottomleft"}, "Table_Again", "leaf", "again"),
    MenuButton("Menu", {x = -40, y = 36, w = 350, h = 120, anchor = "bottomright"}, "Result_Menu", "slate", "home"),
  }),
  Panel("Told", {x = 40, y = -150, w = 700, h = 90, anchor = "topleft"}, "paper",
    {Label("Text", "", {rect = {fill = true, inset = {30, 4, 30, 4}}, fontSize = 36, wrap = false, fits = true})},
    {y = -300, w = 1000, h = 90, anchor = "top"}),
}
