-- A studio for pictures of karts, for the scene "screens": a round stage without corners, and a camera for each picture.

Material "backdrop" {shader = "Unlit", color = "#ffffff"}
Model "backdrop" {{lathe = {14, 9, 14, 3.4, 13.6, 2, 12.6, 0.9, 11.2, 0.25, 9.6, 0, 0, 0}, steps = 48, color = "#f6faff", dark = "#b4cdea"}}

-- Metres from the middle of the kart's shadow, which looks along z; a long lens keeps its shape.
local shots = {
  {"Hero", {4.3, 1.5, 6.6}, {0, 0.82, 0}, 16.5}, {"Front", {0.9, 0.75, 7.8}, {0, 0.9, 0}, 16.5},
  {"Side", {8.4, 0.95, 0.5}, {0, 0.88, 0}, 16},
  {"Back", {-4, 2.4, -6.8}, {0, 0.82, 0}, 17}, {"Driver", {1.9, 1.45, 3.4}, {0, 1.16, 0}, 21},
}
-- Before the menu's camera, and behind its interface.
function LookFrom(name, eye, to, view, sleeps)
  local x, y, z = to[1] - eye[1], to[2] - eye[2], to[3] - eye[3]
  return Camera(name) {pos = eye, rot = {-math.deg(math.atan2(y, math.sqrt(x * x + z * z))), math.deg(math.atan2(x, z)), 0},
    fieldOfView = view, depth = 5, farPlane = 60, cullingMask = 0xffffffdf, active = not sleeps}
end

-- A stage of its own, far above the menu's course. It has a canvas beside it where it needs one.
function Stage(name, parts)
  local body = {pos = {0, 300, 0},
    SceneLight "Light" {rot = {42, -128, 0}, sunColor = color "#a8916e", skyAmbient = color "#a3a9c0", groundAmbient = color "#8a7a74",
      skyTop = color "#fff3dc", skyHorizon = color "#fff3dc", fogStart = 100, fogEnd = 200},
    MeshRenderer "Backdrop" {mesh = asset ":backdrop", sharedMaterials = {asset ":backdrop"}, castShadows = false},
  }
  for i, part in ipairs(parts) do body[i + 2] = part end
  return Object(name)(body)
end
function Shade(size)
  return MeshRenderer "Shade" {pos = {0, 0.01, 0}, scale = size or {1.3, 1, 1.75}, mesh = asset "scenery:shade",
    sharedMaterials = {asset "scenery:shade"}}
end

function StudioPage()
  local eyes, body = {}, {Shade()}
  for i, shot in ipairs(shots) do
    body[#body + 1] = LookFrom(shot[1], shot[2], shot[3], shot[4], i > 1)
    eyes[i] = ref("Studio/" .. shot[1])
  end
  body[#body + 1] = Object "Kart" {Velkin {_view = ref "UI_Factory", Cameras = eyes}}
  -- The program looks for them right below the panel.
  local buttons = {PushButton("Button", {x = 176, y = -246, w = 200, h = 76}, "All five", nil, "orange", {fontSize = 30})}
  for i, shot in ipairs(shots) do
    buttons[i + 1] = PushButton(tostring(i - 1), {x = -560 + i * 112, y = -246, w = 104, h = 76}, shot[1], nil, "sky", {fontSize = 24})
  end
  return {Stage("Studio", body), AssemblyPanel(buttons)}
end
