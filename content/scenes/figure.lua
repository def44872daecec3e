-- Small figures out of rigid parts, moved by clips: they stand, walk and wave. With gates that count who passes they are
-- a page of the gallery.

local paint = {asset ":ground"}
local function part(name, mesh, pos, more)
  return MeshRenderer(name) {pos = pos, mesh = asset(":figure_" .. mesh), sharedMaterials = paint, more}
end
Model "figure_body" {{lathe = {0.17, 0, 0.24, 0.12, 0.2, 0.42, 0.09, 0.52}, color = palette.sea}}
Model "figure_head" {
  {ball = {0.23, 0.22, 0.22}, at = {0, 0.2, 0}, color = "#ffd9b3", dark = "#ffd9b3"},
  {ball = {0.24, 0.16, 0.23}, at = {0, 0.3, -0.03}, color = palette.orange},
  {ball = 0.03, at = {-0.08, 0.2, 0.2}, color = palette.ink}, {ball = 0.03, at = {0.08, 0.2, 0.2}, color = palette.ink},
}
Model "figure_arm" {{lathe = {0.05, 0, 0.06, -0.3}, color = palette.sea},
  {ball = 0.08, at = {0, -0.34, 0}, color = "#ffd9b3", dark = "#ffd9b3"}}
Model "figure_leg" {{lathe = {0.07, 0, 0.08, -0.34}, color = palette.ink},
  {ball = {0.09, 0.07, 0.14}, at = {0, -0.36, 0.04}, color = palette.red}}

local function swing(degrees) return {turn = {x = smooth {0, -degrees, 0.4, degrees, 0.8, -degrees}}} end
local body = "Body"
Clip "stand" {length = 2, loop = true, nodes = {
  [body] = {pos = {y = smooth {0, 0.42, 1, 0.43, 2, 0.42}}},
  ["Body/Head"] = {turn = {y = smooth {0, -12, 1, 12, 2, -12}}},
}}
Clip "walk" {length = 0.8, loop = true, nodes = {
  [body] = {pos = {y = smooth {0, 0.4, 0.2, 0.45, 0.4, 0.4, 0.6, 0.45, 0.8, 0.4}}, turn = {z = smooth {0, 3, 0.4, -3, 0.8, 3}}},
  ["Body/LegLeft"] = swing(34), ["Body/LegRight"] = swing(-34), ["Body/ArmLeft"] = swing(-26), ["Body/ArmRight"] = swing(26),
}}
Clip "wave" {length = 1.6, nodes = {
  ["Body/ArmRight"] = {turn = {z = smooth {0, 0, 0.3, 150, 0.5, 120, 0.7, 155, 0.9, 120, 1.1, 155, 1.3, 140, 1.6, 0}}},
  ["Body/Head"] = {turn = {z = smooth {0, 0, 0.4, -10, 1.2, -10, 1.6, 0}}},
}}
AnimatorController "figure" {
  parameters = {"float speed = 1", "trigger wave"},
  states = {
    {"Move", by = "speed", {0, asset ":stand"}, {1, asset ":walk"}},
    {"Wave", asset ":wave"},
  },
  transitions = {{to = "Wave", when = "wave", fade = 0.2}, {from = "Wave", to = "Move", after = 0.85, fade = 0.25}},
}

AnimatorController "greeter" {
  parameters = {"trigger wave"},
  states = {{"Stand", asset ":stand"}, {"Wave", asset ":wave"}},
  transitions = {{to = "Wave", when = "wave", fade = 0.2}, {from = "Wave", to = "Stand", after = 0.85, fade = 0.25}},
}

local function figure(name, o)
  o[#o + 1] = part("Body", "body", {0, 0.42, 0}, {
    part("Head", "head", {0, 0.5, 0}), part("ArmLeft", "arm", {-0.25, 0.42, 0}), part("ArmRight", "arm", {0.25, 0.42, 0}),
    part("LegLeft", "leg", {-0.1, 0.02, 0}), part("LegRight", "leg", {0.1, 0.02, 0}),
  })
  o[#o + 1] = part("Shade", "shade", {0, 0, 0})
  return Object(name)(o)
end

-- Once round in eight seconds, and through the air at 100 metres a second.
Clip "round" {length = 8, loop = true, nodes = {[""] = {turn = {y = straight {0, 0, 8, 360}}}}}
Clip "shot" {length = 2, loop = true, nodes = {[""] = {pos = {
  x = straight {0, -7, 1, -7, 1.14, 7, 1.3, 7, 1.5, -7}, y = straight {0, 0.8, 1.2, 0.8, 1.3, 6, 1.5, 6, 1.6, 0.8}}}}}
AnimatorController "round" {states = {{"Round", asset ":round"}}}
AnimatorController "shot" {states = {{"Shot", asset ":shot"}}}

Model "paths" {
  {lathe = {3.1, 0.01, 1.7, 0.01}, steps = 40, color = "#f3dfae", dark = "#f3dfae"},
  {plane = {16, 1.3}, at = {0, 0.01, 5}, color = "#f3dfae", dark = "#f3dfae"},
}
Model "figure_shade" {{lathe = {0.3, 0.02, 0, 0.02}, steps = 16, color = "#4f9a45", dark = "#4f9a45"}}
Model "gate" {
  {box = {0.09, 1.7, 0.09}, at = {-0.7, 0.85, 0}, color = palette.red}, {box = {0.09, 1.7, 0.09}, at = {0.7, 0.85, 0}, color = palette.red},
  {box = {1.6, 0.22, 0.12}, at = {0, 1.75, 0}, round = 0.04, color = palette.white},
}
local function gate(name, pos, yaw, text)
  return MeshRenderer(name) {
    pos = pos, rot = {0, yaw, 0}, mesh = asset ":gate", sharedMaterials = paint,
    BoxCollider {isTrigger = true, center = {0, 0.85, 0}, size = {1.3, 1.7, 0.05}}, GateCounter {text = ref(text)},
  }
end

-- Far from the rest of the gallery, with a camera of its own.
function MotionWorld(texts)
  return Object "Motion" {
    pos = {200, 0, 0}, active = false,
    Camera "Eye" {pos = {0, 3.1, -7.5}, rot = {17, 0, 0}, depth = 1, fieldOfView = 45},
    MeshRenderer "Ground" {mesh = asset ":garden", sharedMaterials = paint},
    MeshRenderer "Paths" {mesh = asset ":paths", sharedMaterials = paint},
    figure("Greeter", {rot = {0, 180, 0}, Animator {controller = asset ":greeter"}}),
    Object "Round" {
      Animator {controller = asset ":round"},
      figure("Walker", {pos = {0, 0, 2.4}, rot = {0, 90, 0}, Animator {controller = asset ":figure"},
        BoxCollider {center = {0, 0.6, 0}, size = {0.5, 1.2, 0.4}}}),
    },
    gate("WalkGate", {2.4, 0, 0}, 0, texts .. "Walked"),
    Object "Shots" {
      pos = {0, 0, 5},
      MeshRenderer "Ball" {pos = {-7, 0.8, 0}, scale = 0.3, mesh = asset ":ball", sharedMaterials = {asset ":glossy"},
        Animator {controller = asset ":shot"}, BoxCollider {}},
      gate("ShotGate", {0, 0, 0}, 90, texts .. "Shot"),
    },
  }
end
