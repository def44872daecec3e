-- What developers try out, for the scene "screens": each on a stage of its own.

local paint_, rubber = {asset "karts:paint", asset "karts:lamp"}, {asset "karts:rubber"}
local function turning(name, speed, parts)
  parts[#parts + 1] = AutoMoveAndRotate {rotateDegreesPerSecond = {value = {0, speed, 0}}}
  return Object(name)(parts)
end
local function wheelMesh(name, kind, pos, size, turn)
  return MeshRenderer(name) {pos = pos, rot = {0, turn or 0, 0}, scale = size or 0.3, mesh = asset("karts:wheel_" .. kind),
    sharedMaterials = rubber}
end

-- Sixteen wheels on a ring that turns: as one mesh, once the button is pressed.
function WheelsPage()
  local ring, items = {}, {ref "Wheels/Batch/Ring"}  -- the ring has no mesh: it stays as it is
  for i = 1, 16 do
    local angle = i * math.pi / 8
    ring[i] = wheelMesh("Wheel" .. i, kartWheels[i % 4 + 1].name, {math.cos(angle) * 2.2, 0.45 + i % 2 * 0.75, math.sin(angle) * 2.2},
      0.42, -math.deg(angle))
    items[i + 1] = ref("Wheels/Batch/Ring/Wheel" .. i)
  end
  return {
    Stage("Wheels", {Shade {2.6, 1, 2.6}, LookFrom("Eye", {0, 3, 9}, {0, 0.7, 0}, 30),
      Object "Batch" {WheelBatch {btnBatch = ref "Buttons/Join", isDraw = false, batchItems = items}, turning("Ring", 24, ring)}}),
    PageCanvas("Buttons", {PushButton("Join", {y = 150, w = 460, h = 110, anchor = "bottom"}, "Make one mesh", nil, "sea")}),
  }
end

-- A camera that turns, and the part of the floor that it sees.
function ViewPage()
  return Stage("View", {
    LookFrom("Eye", {0, 11.5, 10.5}, {0, 0, 0.8}, 52), Object "Floor" {pos = {0, 0.03, 0}, BoxCollider {size = {30, 0.1, 30}}},
    turning("Arm", 20, {MeshRenderer "Body" {pos = {0, 3.2, -2.4}, rot = {40, 0, 0}, scale = 0.7, mesh = asset ":crate",
      sharedMaterials = {asset ":matte"}},
      Object "Probe" {pos = {0, 3.2, -2}, rot = {46, 0, 0}, Camera {enabled = false, fieldOfView = 34}, TestCameraObject {}}}),
  })
end

function RaceKartPage()
  return Stage("RaceKart", {Shade(), LookFrom("Eye", {4.3, 1.6, 6.6}, {0, 0.7, 0}, 20),
    Object "Kart" {TestDynamicBatch {testRoleId = 4, testKartId = 4, testWheelID = 3}}})
end

-- At the left as menus show it, at the right as one mesh.
function ShowKartPage()
  local parts = {pos = {1.5, 0.28, 0}, rot = {0, -20, 0}, MeshRenderer "body" {pos = {0, -0.28, 0}, mesh = asset "karts:body_cactus",
    sharedMaterials = paint_}, MeshRenderer "axles" {pos = {0, -0.28, 0}, mesh = asset "karts:suspension", sharedMaterials = paint_}}
  for _, place in ipairs(wheelPlaces) do
    parts[#parts + 1] = MeshRenderer "wheel" {pos = place.at, rot = {0, place.at[1] < 0 and 180 or 0, 0}, scale = 0.28,
      mesh = asset "karts:wheel_road", sharedMaterials = rubber}
  end
  return Stage("ShowKart", {LookFrom("Eye", {0, 2.2, 9}, {0, 0.6, 0}, 26),
    Object "Test" {TestKartBatch {KartId = 5, RoleId = 5, TyreId = 0, modelShow = ref "ShowKart/Shown", objOriginal = ref "ShowKart/One"}},
    Object "Shown" {pos = {-1.5, 0, 0}, rot = {0, 20, 0}, KartExhibit {}}, Object "One" (parts)})
end

function TwoPartsPage()
  return Stage("TwoParts", {Shade(), LookFrom("Eye", {2.6, 1.8, 6}, {0, 0.6, 0}, 24),
    Object "Test" {TestBatcing {Kart = ref "TwoParts/Kart", Marla = ref "TwoParts/Marla"}},
    Object "Kart" {active = false, MeshRenderer "Body" {mesh = asset "karts:body_pebble", sharedMaterials = paint_}},
    Object "Marla" {active = false, Animator {controller = asset "karts:driver"},
      Object "Spine" {MeshRenderer "Head" {pos = {0, 1.1, -0.2}, mesh = asset "karts:head_mika", sharedMaterials = paint_}}}})
end

-- A ball that a slider makes a top.
Model "morph_ball" {{ball = 0.9, steps = 20, color = palette.sky, dark = palette.deep}}
Model "morph_top" {{ball = {1.7, 0.45, 1.7}, steps = 20, color = palette.sun, dark = palette.orange}}
function MorphPage()
  return {
    Stage("Morph", {Shade {1.6, 1, 1.6}, LookFrom("Eye", {0, 2.4, 8}, {0, 0.8, 0}, 30),
      MorphRenderer "Shape" {pos = {0, 1.1, 0}, mesh = asset ":morph_ball", shapes = {asset ":morph_top"},
        sharedMaterials = {asset ":glossy"}, TestMorph {value = 30}}}),
    PageCanvas("Buttons", {SlideBar("Buttons/Amount", {y = 160, w = 900, h = 60, anchor = "bottom"},
      {max = 100, value = 30, whole = true, changed = on("Morph/Shape", "TestMorph.SetValue")})}),
  }
end

function TablesPage()
  return PageCanvas("Tables", {TestCfgBin {}, Panel("Card", {w = 900, h = 300}, "paper",
    {Label("Text", "All tables have been read again.", {fontSize = 52, bold = true, color = paint "sea"})})})
end

-- One thing after the other, each with a picture of its own.
function CollectionPage()
  local things = {rot = {0, 30, 0}}
  for i, hat in ipairs(kartHats) do
    things[i] = Object("hat_" .. hat.name:lower()) {active = i == 1, pos = {0, -0.82, 0}, HatPart(hat)}
  end
  for _, wheel in ipairs(kartWheels) do
    things[#things + 1] = Object("wheel_" .. wheel.name) {active = false, pos = {0, 0.42, 0}, rot = {0, -90, 0},
      wheelMesh("Wheel", wheel.name, {0, 0, 0}, 0.42)}
  end
  return {
    Stage("Collection", {Shade {0.7, 1, 0.7}, LookFrom("Eye", {0, 1.2, 3.6}, {0, 0.32, 0}, 28), Object "Things" (things)}),
    PageCanvas("Buttons", {
      ForCol {objRoot = ref "Collection/Things", objClick = ref "Buttons/Save", objNext = ref "Buttons/Next", objSave = ref "Buttons/Saved",
        mainCam = ref "Collection/Eye"},
      PushButton("Save", {x = -230, y = 150, w = 420, h = 110, anchor = "bottom"}, "Take a picture", nil, "orange"),
      PushButton("Next", {x = 230, y = 150, w = 420, h = 110, anchor = "bottom"}, "Next", nil, "sea"),
      Image "Saved" {rect = {y = -60, w = 520, h = 100, anchor = "top"}, active = false, sprite = ui "flat", color = paint "leaf",
        Label("Text", "Saved", {fontSize = 48, bold = true, color = paint "white"})},
    }),
  }
end
