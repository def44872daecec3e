-- A small figure out of rigid parts, moved by clips: it stands, walks and waves. The gallery shows it.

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
Model "figure_arm" {{lathe = {0.05, 0, 0.06, -0.3}, color = palette.sea}, {ball = 0.08, at = {0, -0.34, 0}, color = "#ffd9b3", dark = "#ffd9b3"}}
Model "figure_leg" {{lathe = {0.07, 0, 0.08, -0.34}, color = palette.ink}, {ball = {0.09, 0.07, 0.14}, at = {0, -0.36, 0.04}, color = palette.red}}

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
  parameters = {"float speed", "trigger wave"},
  states = {
    {"Move", by = "speed", {0, asset ":stand"}, {1, asset ":walk"}},
    {"Wave", asset ":wave"},
  },
  transitions = {{to = "Wave", when = "wave", fade = 0.2}, {from = "Wave", to = "Move", after = 0.85, fade = 0.25}},
}

function Figure(name)
  return function(o)
    o[#o + 1] = Animator {controller = asset ":figure"}
    o[#o + 1] = part("Body", "body", {0, 0.42, 0}, {
      part("Head", "head", {0, 0.5, 0}), part("ArmLeft", "arm", {-0.25, 0.42, 0}), part("ArmRight", "arm", {0.25, 0.42, 0}),
      part("LegLeft", "leg", {-0.1, 0.02, 0}), part("LegRight", "leg", {0.1, 0.02, 0}),
    })
    return Object(name)(o)
  end
end
