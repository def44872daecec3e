-- One kart in many looks, and what is drawn anew in every picture: a page of the gallery.

Model "toy_body" {
  {ball = {0.42, 0.26, 0.95}, at = {0, 0.42, 0}, color = palette.white, dark = palette.mist},
  {box = {0.9, 0.08, 0.3}, at = {0, 0.85, -0.8}, round = 0.04, color = palette.sea},
  {box = {0.08, 0.4, 0.2}, at = {0, 0.65, -0.78}, color = palette.ink},
  {box = {0.16, 0.02, 1.3}, at = {0, 0.69, 0.25}, turn = {9, 0, 0}, color = palette.sea},
}
Model "toy_driver" {{ball = {0.24, 0.3, 0.2}, at = {0, 0.72, -0.2}, color = palette.leaf},
  {ball = 0.3, at = {0, 1.18, -0.2}, color = palette.sun}, {ball = {0.25, 0.14, 0.1}, at = {0, 1.17, 0.03}, color = palette.ink}}
Model "toy_wheel" {{lathe = {0, -0.13, 0.26, -0.13, 0.3, 0, 0.26, 0.13, 0, 0.13}, turn = {0, 0, 90}, color = palette.ink,
  dark = palette.ink}, {ball = {0.17, 0.12, 0.12}, color = palette.mist}}

-- All that wear the same material; only the fields of their renderers differ.
local function kart(name, x, look)
  local function part(called, mesh, pos)
    local fields = {pos = pos, mesh = asset(":toy_" .. mesh), sharedMaterials = {asset ":enamel"}}
    for field, value in pairs(look) do fields[field] = value end
    return MeshRenderer(called)(fields)
  end
  return Object(name) {
    pos = {x, 0, 0}, rot = {0, 150, 0}, part("Body", "body"), part("Driver", "driver"),
    part("LF", "wheel", {-0.5, 0.3, 0.6}), part("RF", "wheel", {0.5, 0.3, 0.6}), part("LB", "wheel", {-0.5, 0.3, -0.6}),
    part("RB", "wheel", {0.5, 0.3, -0.6}),
  }
end
local looks = {
  {"Plain", {}},
  {"Hit", {blend = paint("red", 0.55)}},
  {"Charged", {blend = paint("sun", 0.45)}},
  {"Frozen", {blend = Color(0.75, 0.95, 1, 0.7)}},
  {"Ghost", {blend = Color(0, 1, 1, 0.4), tint = Color(1, 1, 1, 0.35)}},
  {"Tinted", {tint = Color(0.45, 0.5, 0.75, 1)}},
}

Material "enamel" {gloss = 0.5}
Material "trail" {shader = "Unlit", queue = 3000, texture = asset ":ember"}
Picture "ember" {size = {16, 64}, {box = {-8, 14, 32, 36, 0}, fill = "#ffffff", soft = 14}}
Material "chalk" {shader = "Decal"}
Material "rush" {color = palette.orange, scale = {5, 1}}
Material "calm" {color = palette.sky, scale = {3, 1}, offset = {0.3, 0}}
Material "shine" {shader = "Additive"}
Tile "stripes" {size = {64, 64}, {box = {-2, -2, 68, 68, 0}, fill = "#d8d8d8"}, {poly = {0, 0, 32, 0, 64, 64, 32, 64}, fill = "#ffffff"}}
Clip "flight" {length = 3, loop = true,
  nodes = {[""] = {turn = {y = straight {0, 0, 3, 360}}, pos = {y = smooth {0, 1, 0.75, 2.6, 1.5, 1, 2.25, 2.6, 3, 1}}}}}
AnimatorController "flight" {states = {{"Flight", asset ":flight"}}}

local oval = {}
for i = 1, 48 do oval[i] = {math.sin(i / 24 * math.pi) * 7.2, 0, math.cos(i / 24 * math.pi) * 3} end

function LooksWorld()
  local karts = {}
  for i, look in ipairs(looks) do karts[i] = kart(look[1], (i - 3.5) * 2.05, look[2]) end
  return Object "Looks" {
    pos = {-200, 0, 0}, active = false,
    Camera "Eye" {pos = {0, 3.4, -10.5}, rot = {13, 0, 0}, depth = 1, fieldOfView = 45},
    MeshRenderer "Ground" {mesh = asset ":garden", sharedMaterials = {asset ":ground"}},
    Object "Karts" (karts),
    Object "Flight" {
      Animator {controller = asset ":flight"},
      TrailRenderer "Comet" {pos = {5.5, 0, 0}, sharedMaterials = {asset ":trail"}, time = 0.9, startWidth = 0.4, endWidth = 0.1,
        startColor = paint "sun", endColor = paint("red", 0)},
    },
    LineRenderer "Oval" {sharedMaterials = {asset ":chalk"}, worldSpace = false, loop = true, positions = oval, startWidth = 0.12,
      endWidth = 0.12, flat = true},
  }
end

-- Above each kart its name, and at the bottom pictures that share a texture.
function LooksPage()
  local page = {}
  for i, look in ipairs(looks) do
    page[i] = Label(look[1], look[1], {rect = {x = (i - 3.5) * 262, y = -190, w = 260, h = 60}, bold = true, color = paint "white",
      outlineWidth = 3, outlineColor = paint "ink"})
  end
  local function bar(name, x, material)
    return RawImage(name) {rect = {x = x, y = 70, w = 460, h = 56, anchor = "bottom"}, texture = asset ":stripes",
      material = asset(":" .. material)}
  end
  page[#page + 1] = bar("Rush", -520, "rush")
  page[#page + 1] = bar("Calm", 0, "calm")
  page[#page + 1] = Image "Dark" {
    rect = {x = 520, y = 50, w = 460, h = 96, anchor = "bottom"}, sprite = ui "flat", color = paint "night",
    Image "Shine" {rect = {w = 420, h = 150}, sprite = ui "glow", color = paint "orange", material = asset ":shine"},
    Icon("Star", {w = 70, h = 70}, "star"),
  }
  return page
end
