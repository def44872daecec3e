-- A race on the player's table: a room without walls, whose floor is the table, and Palm Bay let into it.

-- ---- the room ----

Material "top" {shader = "Lit", doubleSided = true}
local wood = "#c9c6d6"
local height = 6  -- of the table over the sea

-- Rings from the horizon inwards, so that fog has corners to lie on.
local function rings(from)
  local profile = {}
  for _, radius in ipairs {5200, 3600, 2600, 1900, 1400, 1000, 700, 520, 400} do if radius > from + 40 then profile[#profile + 1], profile[#profile + 2] = radius, 0 end end
  return profile
end
local plain = rings(0)
plain[#plain + 1], plain[#plain + 2] = 0, 0
Model "top" {{lathe = plain, steps = 48, color = wood, dark = wood}}
-- With a round rim where the bay lies in it.
local hole, edge = 322, rings(322)
for _, point in ipairs {{hole + 16, 0}, {hole + 12, 5}, {hole + 4, 6}, {hole, 3}, {hole, -12}} do edge[#edge + 1], edge[#edge + 2] = point[1], point[2] end
Model "bay" {{lathe = edge, steps = 96, color = wood, dark = "#9a96b8"}}

-- What the device has found: dots where the course can stand.
local dots = {}
for x = -9, 9, 2 do
  for z = -9, 9, 2 do dots[#dots + 1] = {lathe = {5, 0, 0, 0}, steps = 10, at = {x * 50, 1, z * 50}, color = "#ffffff", dark = "#ffffff"} end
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

Template "TableRoom" {
  SceneLight "Light" {
    rot = {46, -42, 0}, sunColor = color "#b2966a", skyAmbient = color "#a8b8d4", groundAmbient = color "#b09e94",
    skyTop = color "#8fb6ee", skyHorizon = color "#fdeef0", fogColor = color "#fdeef0", fogStart = 700, fogEnd = 3600,
  },
  -- The device moves the camera; this moves the device's room to where the course stands.
  Object "View" {
    pos = {x, height, z},
    Camera "Eye" {tag = "MainCamera", nearPlane = 4, farPlane = 6000, cullingMask = 0xffffffdf}, Object "Place" {},
  },
  MeshRenderer "Top" {pos = {x, height + 0.7, z}, mesh = asset ":top", sharedMaterials = {asset ":top"}},
  MeshRenderer "Dots" {active = false, pos = {x, height, z}, mesh = asset ":dots", sharedMaterials = {asset ":dots"}},
  Object "Course" {active = false, MeshRenderer "Rim" {pos = {x, height, z}, mesh = asset ":bay", sharedMaterials = {asset ":top"}}, island()},
}

-- ---- the page ----

Template "TableView" {
  rect = {fill = true}, LocalizationRoot {},
  Object "Hands" {rect = {fill = true}, TouchArea {}, ArHands {}},
  Object "Search" {
    rect = {fill = true},
    ViewTitle "Menu_Table",
    Panel("Words", {y = 40, w = 1240, h = 300, anchor = "bottom"}, "paper", {
      Label("State", "", {rect = {y = -26, w = 1160, h = 64, anchor = "top"}, fontSize = 46, bold = true, color = paint "sea"}),
      Label("How", "", {rect = {fill = true, inset = {40, 24, 450, 100}}, fontSize = 30, color = paint "slate", alignment = TextAlign.MiddleLeft}),
      MenuButton("Place", {x = -40, y = 54, w = 380, h = 120, anchor = "bottomright"}, "Table_Place", "leaf"),
    }, {y = 40, w = 1000, h = 400, anchor = "bottom"}),
    BackButton(),
  },
  Panel("Result", {y = 40, w = 800, h = 480, anchor = "bottom"}, "paper", {
    LocalLabel("Title", "Result_Title", {rect = {y = -30, w = 720, h = 70, anchor = "top"}, fontSize = 52, bold = true, color = paint "sea"}),
    Label("Time", "", {rect = {y = -110, w = 720, h = 110, anchor = "top"}, fontSize = 92, bold = true}),
    Label("Best", "", {rect = {y = -224, w = 720, h = 50, anchor = "top"}, fontSize = 34, color = paint "slate"}),
    MenuButton("Again", {x = 40, y = 36, w = 350, h = 120, anchor = "bottomleft"}, "Table_Again", "leaf", "again"),
    MenuButton("Menu", {x = -40, y = 36, w = 350, h = 120, anchor = "bottomright"}, "Result_Menu", "slate", "home"),
  }),
  Panel("Told", {y = -150, w = 700, h = 90, anchor = "top"}, "paper", {LocalLabel("Text", "Table_Saved", {fontSize = 36})}),
}
