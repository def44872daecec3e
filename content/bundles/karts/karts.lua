-- Karts with their drivers, as toys: round, fat-tyred, with big heads. One function makes them all.

Material "paint" {gloss = 0.55}
Material "rubber" {gloss = 0.1}

local tyre, rim, seat = "#2b2f3a", "#e8ecf2", "#39445a"

local function wheel(x, z, radius, width)
  return {group = {
    {lathe = {0, -width / 2, radius * 0.82, -width / 2, radius, -width / 4, radius, width / 4, radius * 0.82, width / 2, 0, width / 2}, color = tyre, dark = "#1c1f28", steps = 18, part = 2},
    {lathe = {0, -width / 2 - 0.015, radius * 0.5, -width / 2 - 0.015, radius * 0.5, width / 2 + 0.015, 0, width / 2 + 0.015}, color = rim, dark = rim, steps = 12, part = 2},
  }, at = {x, radius, z}, turn = {0, 0, 90}}
end

local function driver(suit, helmet, skin)
  return {group = {
    {ball = {0.25, 0.3, 0.22}, at = {0, 0.2, 0}, color = suit},
    {ball = {0.1, 0.1, 0.26}, at = {-0.25, 0.22, 0.2}, turn = {10, 20, 0}, color = suit},
    {ball = {0.1, 0.1, 0.26}, at = {0.25, 0.22, 0.2}, turn = {10, -20, 0}, color = suit},
    {ball = 0.09, at = {-0.17, 0.2, 0.42}, color = "#ffffff"}, {ball = 0.09, at = {0.17, 0.2, 0.42}, color = "#ffffff"},
    {ball = 0.33, at = {0, 0.68, 0}, color = skin, dark = skin, steps = 12},
    {ball = {0.37, 0.33, 0.37}, at = {0, 0.78, -0.05}, color = helmet, steps = 12},
    {box = {0.5, 0.07, 0.12}, round = 0.03, at = {0, 0.82, 0.3}, color = "#ffffff"},
    {ball = {0.045, 0.07, 0.03}, at = {-0.11, 0.66, 0.32}, color = "#22314f", dark = "#22314f"},
    {ball = {0.045, 0.07, 0.03}, at = {0.11, 0.66, 0.32}, color = "#22314f", dark = "#22314f"},
  }, at = {0, 0.42, -0.22}}
end

local function kart(name, o)
  local width, length = o.width or 1, o.length or 1
  local w, l = 0.42 * width, 0.95 * length
  local shapes = {
    {box = {w * 2, 0.24, l * 1.7}, round = 0.1, at = {0, 0.34, 0}, color = o.body},
    {ball = {w * (o.nose or 1), 0.2, 0.5}, at = {0, 0.4, l * 0.72}, color = o.body},
    {box = {w * 2.5, 0.16, 0.7}, round = 0.08, at = {0, 0.3, -0.05}, color = o.trim},
    {box = {0.5, 0.5, 0.14}, round = 0.06, at = {0, 0.68, -0.52}, turn = {-12, 0, 0}, color = seat},
    {box = {w * 2.3, 0.1, 0.16}, round = 0.05, at = {0, 0.26, l * 1.02}, color = o.trim},
    {tube = {0.03, 0, 0.5, 0.42, 0, 0.66, 0.22}, color = seat}, {lathe = {0.15, 0, 0.17, 0.02, 0.15, 0.04}, at = {0, 0.67, 0.2}, turn = {-55, 0, 0}, color = "#22262f"},
    {lathe = {0.07, 0, 0.09, 0.3}, at = {-0.22, 0.42, -l * 0.86}, turn = {-72, 0, 0}, color = "#c9d3e4"},
    {lathe = {0.07, 0, 0.09, 0.3}, at = {0.22, 0.42, -l * 0.86}, turn = {-72, 0, 0}, color = "#c9d3e4"},
    {ball = {0.08, 0.08, 0.05}, at = {-w * 0.6, 0.43, l * 1.1}, color = "#fff6c8", dark = "#ffe9a0"}, {ball = {0.08, 0.08, 0.05}, at = {w * 0.6, 0.43, l * 1.1}, color = "#fff6c8", dark = "#ffe9a0"},
    wheel(-0.62 * width, 0.66 * length, 0.27, 0.26), wheel(0.62 * width, 0.66 * length, 0.27, 0.26),
    wheel(-0.66 * width, -0.66 * length, 0.33, 0.34), wheel(0.66 * width, -0.66 * length, 0.33, 0.34),
    driver(o.suit, o.helmet, o.skin or "#ffd7b0"),
  }
  for _, extra in ipairs(o.extra or {}) do shapes[#shapes + 1] = extra end
  Model(name)(shapes)
  Template("show_" .. name) {
    MeshRenderer "Body" {mesh = asset(":" .. name), sharedMaterials = {asset ":paint", asset ":rubber"}},
  }
end

kart("pebble", {body = palette.sky, trim = "#ffffff", suit = palette.sea, helmet = palette.sun})
kart("comet", {body = palette.red, trim = palette.sun, suit = "#ffffff", helmet = palette.red, length = 1.12, nose = 0.8,
  extra = {{box = {1.2, 0.05, 0.28}, round = 0.02, at = {0, 1, -1}, color = palette.sun}, {box = {0.06, 0.4, 0.2}, at = {-0.4, 0.78, -0.98}, color = palette.red}, {box = {0.06, 0.4, 0.2}, at = {0.4, 0.78, -0.98}, color = palette.red}}})
kart("acorn", {body = palette.clay, trim = palette.leaf, suit = palette.leaf, helmet = palette.bark, length = 0.9, nose = 1.15,
  extra = {{lathe = {0, 0.12, 0.28, 0.06, 0.34, -0.04, 0.24, -0.1}, at = {0, 0.56, 0.62}, turn = {30, 0, 0}, color = palette.bark}}})
kart("tugboat", {body = "#ffffff", trim = palette.red, suit = palette.deep, helmet = "#ffffff", width = 1.12, length = 1.06, nose = 1.2, skin = "#c98a5a",
  extra = {{lathe = {0.13, 0, 0.13, 0.5, 0.16, 0.5, 0.16, 0.56}, at = {0, 0.6, -0.86}, color = palette.red, dark = "#a8323a"}, {ball = {0.14, 0.14, 0.14}, at = {0, 1.25, -0.9}, color = "#eef2f6", dark = "#dfe5ee"}}})
kart("swallow", {body = palette.plum, trim = palette.pink, suit = palette.pink, helmet = palette.plum, length = 1.05, nose = 0.7,
  extra = {{prism = {0.05, 0.2, 0, 0.75, -0.5, 0.2, -0.3}, at = {0.1, 0.5, -0.3}, color = palette.pink}, {prism = {0.05, -0.2, 0, -0.2, -0.3, -0.75, -0.5}, at = {-0.1, 0.5, -0.3}, color = palette.pink}}})
kart("cactus", {body = palette.leaf, trim = palette.moss, suit = palette.orange, helmet = palette.leaf, width = 1.06, skin = "#a86a42",
  extra = {{lathe = {0.12, 0, 0.14, 0.2, 0.14, 0.42, 0.02, 0.54}, at = {0, 0.5, 0.66}, color = "#6fd35e", dark = palette.moss}, {ball = 0.06, at = {0, 1.08, 0.66}, color = palette.pink}}})
