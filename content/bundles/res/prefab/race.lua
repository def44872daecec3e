-- What every race scene is made of; the course's own file says where it stands.

-- ---- the camera behind the kart ----

-- Air that rushes by: streaks from the middle of the picture to its edges, which jump round it.
local function streaks(name, from, hex)
  local list = {}
  for i = 1, 26 do
    local angle, far = (i + 0.5) / 26 * 6.283, from + i * 7 % 5 * 0.4
    list[i] = {plane = {0.05 + i % 3 * 0.025, 5 + i * 3 % 4}, at = {math.cos(angle) * far * 1.6, math.sin(angle) * far, 5 + i * 5 % 7},
      turn = {0, 0, math.deg(angle) + 90}, color = hex, dark = hex}
  end
  Model(name)(list)
end
streaks("lines", 3.4, "#ffffff")
streaks("skilllines", 3, "#ffe07a")
streaks("secondlines", 2.8, "#9fe6ff")
Clip "rush" {length = 0.32, loop = true,
  nodes = {[""] = {turn = {z = steps {0, 0, 0.04, 97, 0.08, 201, 0.12, 33, 0.16, 152, 0.2, 284, 0.24, 71, 0.28, 233}}}}}
AnimatorController "rush" {states = {{"Rush", asset ":rush"}}}
local function rush(mesh)
  return MeshRenderer(mesh) {active = false, mesh = asset(":" .. mesh), sharedMaterials = {asset "karts:wind"},
    Animator {controller = asset ":rush"}}
end

-- Shakes are angles that die away; `way` moves the camera as the kart feels it.
local function shake(name, length, strength, way)
  local x, z = {0, 0}, {0, 0}
  for i = 1, 7 do
    local left = (1 - i / 8) ^ 1.5 * strength
    x[#x + 1], x[#x + 2] = length * i / 8, (i % 2 == 0 and 1 or -1) * left
    z[#z + 1], z[#z + 2] = length * i / 8, (i % 4 < 2 and 1 or -1) * left * 0.7
  end
  x[#x + 1], x[#x + 2], z[#z + 1], z[#z + 2] = length, 0, length, 0
  Clip(name) {length = length, nodes = {[""] = {["CameraManager.PivotXRotAnimValue"] = smooth(x),
    ["CameraManager.PivotZRotAnimValue"] = smooth(z), ["CameraManager.PosAnimValue"] = way}}}
end
-- It lags behind a kart that takes off, and sinks in when that lands; a hit throws it forwards.
shake("shake", 0.6, 1.1, {y = smooth {0, 0, 0.15, -0.55, 0.42, 0.1, 0.6, 0}})
shake("strong12", 0.7, 2.6, {z = smooth {0, 0, 0.09, 0.75, 0.4, 0.12, 0.7, 0}, y = smooth {0, 0, 0.09, -0.18, 0.4, 0.04, 0.7, 0}})
shake("strong3", 0.6, 3.6, {y = smooth {0, 0, 0.1, -0.4, 0.35, 0.1, 0.6, 0}})
Clip "still" {length = 1, loop = true, nodes = {}}
Clip "up" {length = 0.8, nodes = {[""] = {["CameraManager.PivotXRotAnimValue"] = smooth {0, 0, 0.8, 9}}}}
AnimatorController "camera" {
  states = {{"Idle", asset ":still"}, {"CameraShake", asset ":shake"}, {"Strong12", asset ":strong12"}, {"Strong3", asset ":strong3"},
    {"CameraUp", asset ":up"}},
  transitions = {{"CameraShake", "Idle", after = 1, fade = 0.1}, {"Strong12", "Idle", after = 1, fade = 0.1},
    {"Strong3", "Idle", after = 1, fade = 0.1}},
}

-- Before the lens: what falls, falls past it, also when the kart is fast. What lies on it is in the HUD.
local function falling(name, o)
  return ParticleSystem(name)(with({active = false, worldSpace = false, pos = {0, 7, 9}, rot = {90, 0, 0},
    sharedMaterials = {asset "karts:puff"}, radius = 9, spread = 8}, o))
end

local eye = "Roll/Pivot/Eye/"
Template "CarCamera" {
  CameraManager {
    followStep = CameraFollowStep.Frame, m_TurnSpeed = 6.5, m_RollSpeed = 6, m_RollSpeedFast = 12, m_SpinTurnLimit = 230,
    m_CameraDriftAngMax = 5, m_CameraTurnAngMax = 1.5,
    m_CameraDriftAngSpeed = 16, m_CameraTurnAngSpeed = 8, m_CameraRotZScale = 0.5, startPathTime = 1.6,
    RadiusBlurAmount = 12, CameraFinishLookBackRot = 24, CameraFinishLookBackDis = -0.9, CountDownObject = asset "ui/ingameui:CountDown",
    screenCoverObj = asset ":PaintCover",
    screenEffects = {ref(eye .. "lines"), ref(eye .. "skilllines"), ref(eye .. "None"), ref(eye .. "Rain"), ref(eye .. "Snow"),
      ref(eye .. "Sand"), ref(eye .. "secondlines")},
  },
  Animator {controller = asset ":camera"}, ReplayFilm {},
  SpecialCameraController {priority = 1, distance = 5.4, height = 2.5, fov = 60, rotationX = 10, smoothTime = 0.4},
  PoliceCameraController {priority = 2, distance = 6, height = 2.8, fov = 60, rotationX = 10, smoothTime = 0.4},
  -- The first moments of a boost leave the camera behind; then it comes closer, and sees wider.
  No2CarmeraController {priority = 3, distance = 5.5, height = 2.3, fov = 69, rotationX = 8, smoothTime = 0.35, TimeS2 = 0.5,
    distanceS2 = 6.6, heightS2 = 2.2, fovS2 = 75, rotationXS2 = 7, smoothTimeS2 = 0.16},
  DriftCarmerController {priority = 4, distance = 5.5, height = 2.05, fov = 57, fastFov = 10, rotationX = 7.5, smoothTime = 0.3},
  NormalCameraController {priority = 5, distance = 5.2, height = 2.1, fov = 56, fastFov = 9, rotationX = 7.5, smoothTime = 0.45},
  Object "Roll" {Object "Pivot" {
    Camera "Eye" {
      tag = "MainCamera", fieldOfView = 58, farPlane = 1500, fadesWithin = 4.9, -- the own kart is always farther away
      RadiusBlur {shader = "Hidden/Blur/RadiusBlur"}, AudioListener {},
      rush "lines", rush "skilllines", rush "secondlines",
      falling("Rain", {rate = 260, lifetime = {0.5, 0.6}, speed = {17, 20}, size = {0.03, 0.05}, stretch = 0.05,
        startColor = color("#e4f1fb", 0.8), endColor = color("#e4f1fb", 0.6)}),
      falling("Snow", {rate = 60, lifetime = {2.4, 3.4}, speed = {2.4, 3.6}, size = {0.06, 0.13}, spread = 25,
        startColor = color("#ffffff", 0.9), endColor = color("#ffffff", 0.7)}),
      falling("Sand", {pos = {-9, 1, 8}, rot = {0, 90, 0}, rate = 120, lifetime = {0.9, 1.2}, speed = {15, 19}, size = {0.05, 0.12},
        stretch = 0.07, startColor = color("#f0cf95", 0.7), endColor = color("#e0b878", 0)}),
      Object "None" {active = false},
    },
  }},
}
-- Its picture is on the HUD.
Template "PaintCover" {PenqiCtrl {}}

-- ---- the grid ----

local players = {}
for i = 1, 8 do players[i] = ref("Players/Player" .. i - 1) end
local slots = {}
for i = 1, 8 do slots[i] = Object("Player" .. i - 1) {} end
Template "RealPlayer" {
  RealPlayer {RealTransform = ref "RealTransform", CameraHook = ref "RealTransform/CameraHook",
    GhostPlayer = ref "GhostPlayer", allPlayers = players},
  Object "RealTransform" {Object "CameraHook" {}}, Object "Players" (slots), Object "GhostPlayer" {},
}

-- ---- what lies on the course ----

Clip "turn" {length = 2.6, loop = true, nodes = {Turning = {turn = {y = straight {0, 0, 2.6, 360}}}}}
AnimatorController "turn" {states = {{"Turn", asset ":turn"}}}
-- A box floats and turns; its shown part is gone while somebody has taken it.
Clip "float" {length = 2.4, loop = true,
  nodes = {BOX = {turn = {y = straight {0, 0, 2.4, 180}}, pos = {y = smooth {0, 0, 1.2, 0.16, 2.4, 0}}}}}
AnimatorController "float" {states = {{"Float", asset ":float"}}}
Template "Box" {
  Object "Brackel_ani" {Animator {controller = asset ":float"}, MeshRenderer "BOX" {scale = 1.67, mesh = asset "scenery:parcel",
    sharedMaterials = {asset "karts:paint", asset "scenery:bubble"}, showTo = 130}},
}
local bits = {}
for i, hex in ipairs {"#ff6b6b", "#ffd84a", "#9fe8ff"} do
  bits[i] = ParticleSystem("Bits" .. i) {sharedMaterials = {asset "karts:glint"}, duration = 0.4, loop = false, rate = 0, burst = 9,
    lifetime = {0.3, 0.55}, speed = {3, 7}, size = {0.16, 0.34},
    endSize = 0.3, startColor = color(hex), endColor = color(hex, 0), spread = 180, radius = 0.3, gravity = {0, -8, 0}}
end
Template "BoxBits" (bits)
Template "BoxBreak" {EffectPlayer {prefabObject = asset ":BoxBits"}}
Template "ToolBoxes" {ToolBoxRoot {toolboxObj = asset ":Box", toolboxBreakObj = asset ":BoxBreak"}}

Template "Coin" {Animator {controller = asset ":turn"},
  MeshRenderer "Turning" {scale = 1.3, mesh = asset "scenery:coin", sharedMaterials = {asset "karts:paint"}, showTo = 110}}
Template "CoinsRoot" {CoinRoot {coinObj = asset ":Coin"}}

Template "Checkpoint" {
  Animator {controller = asset ":turn"},
  MeshRenderer "Arch" {mesh = asset "scenery:checkpoint", sharedMaterials = kartPaints(), castShadows = false},
  MeshRenderer "Turning" {pos = {0, 5, 0}, mesh = asset "scenery:checkpoint_star", sharedMaterials = kartPaints(), castShadows = false},
}
Template "CheckPointRoot" {CheckpointRoot {checkpointObj = asset ":Checkpoint"}}

-- ---- the rest ----

-- A place for each kart that is to become one mesh.
local batches = {BatchManager {allBatches = {}, commonFakeMat = asset "karts:paint"}}
for i = 1, 8 do
  batches[1].fields.allBatches[i] = ref("Kart" .. i)
  batches[i + 1] = Object("Kart" .. i) {TextureCombiner {}, Object "Mesh" {MeshCombiner {}}}
end
Template "BatchRoot" {ShadowManager {}, batches}
Template "DynamicObjectRoot" {DynamicObjectRoot {PrefabNames = {"top", "owl", "carvedswan", "carvedbear", "carvedhare",
  "snowball", "stone", "sheep"}}}
Template "TyrePrintRoot" {TyrePrintRoot {}}
Template "SkillObject" {SkillObjectRoot {explodeObj = asset "karts:Explosion"}}
