-- What stands beside Owl Pass.

Picture "softmist" {size = {64, 64}, {circle = {32, 32, 12}, fill = "#ffffff", soft = 36}}
Material "mist" {shader = "Transparent", texture = asset ":softmist", color = color("#a8c2ff", 0.6)}

Model "fir" {
  {lathe = {0.22, -1.8, 0.18, 1.2}, steps = 4, color = "#5a4652"},
  {lathe = {1.7, 0.9, 0.35, 3.1}, steps = 6, color = "#3a8a66", dark = "#1f5450"},
  {lathe = {1.3, 2.4, 0.2, 4.3}, steps = 6, color = "#459a70", dark = "#265f58"},
  {lathe = {0.9, 3.7, 0, 5.8}, steps = 6, color = "#5cb082", dark = "#2f7062"},
}
-- The same for slopes that nobody drives past.
Model "farfir" {{lathe = {1.7, 0, 0, 5.8}, steps = 4, color = "#479478", dark = "#1d4a4e"}}

local post = {-0.09, -0.09, -0.09, 0.09, 0.09, 0.09, 0.09, -0.09}
Model "lantern" {
  {prism = {4.3, unpack(post)}, at = {0, -0.4, 0}, color = "#5c6488", dark = "#39406a"},
  {tube = {0.07, 0, 3.8, 0, 0, 4.7, 1, 0, 4.9, 2.6}, steps = 4, color = "#5c6488"},
  {lathe = {0.62, 4.45, 0.12, 4.9}, steps = 6, at = {0, 0, 2.6}, color = "#5c6488"},
  {lathe = {0.26, 3.85, 0.42, 4.45}, steps = 6, at = {0, 0, 2.6}, color = "#fff3c0", dark = "#ffcf6a", part = 2},
  {plane = {6.4, 4.6}, at = {0, 2.1, 2.6}, turn = {-90, 90, 0}, color = "#ffffff", dark = "#ffffff", part = 3},
  {plane = {4, 4}, at = {0, 4.1, 2.6}, color = "#b0763a", dark = "#b0763a", part = 6},
}

-- A log hut with its windows lit; the door looks at the road.
local function pane(x, y, z, turn)
  return {plane = {0.95, 1}, at = {x, y + 0.5, z}, turn = {90, turn, 0}, color = "#ffdf86", dark = "#ffdf86", part = 2}
end
Model "hut" {
  {prism = {3.4, -2.6, -2, -2.6, 2, 2.6, 2, 2.6, -2}, at = {0, -0.8, 0}, color = "#a8744c", dark = "#6e4a44"},
  {prism = {5.9, -2.75, 0, 0, 2.1, 2.75, 0}, at = {0, 2.5, -2.95}, turn = {90, 0, 0}, scale = {1.2, 1, -1},
    color = "#c8d6f5", dark = "#8296c8"},
  -- Boards below the snow on its roof.
  {prism = {6.1, -2.75, 0, 0, 2.1, 2.75, 0}, at = {0, 2.3, -3.05}, turn = {90, 0, 0}, scale = {1.25, 1, -1},
    color = "#8a5434", dark = "#6a3f36"},
  {prism = {1.5, -0.3, -0.3, -0.3, 0.3, 0.3, 0.3, 0.3, -0.3}, at = {1.6, 3.3, -0.8}, color = "#8d93b0"},
  pane(-1.5, 0.9, 2.03, 0), pane(1.5, 0.9, 2.03, 0), pane(2.63, 0.9, 0, 90), pane(-2.63, 0.9, 0, -90), pane(-1.2, 0.9, -2.03, 180),
  pane(1.2, 0.9, -2.03, 180),
  {prism = {1.9, -0.5, 0, -0.5, 0.08, 0.5, 0.08, 0.5, 0}, at = {0, 0, 2}, color = "#6a3f36"},
}
Model "boulder" {{ball = {1.3, 1, 1.1}, steps = 3, color = "#a9b4d6", dark = "#5d678c"}}

-- The face above the tunnel. It looks at whoever comes.
local face = {}
for _, side in ipairs {-1, 1} do
  local x = side * 4.1
  face[#face + 1] = {group = {
    {ball = {2.7, 2.7, 0.7}, steps = 8, at = {0, 0, 0}, color = "#a78a86", dark = "#d9a878", part = 2},
    {ball = {1.9, 1.9, 0.6}, steps = 8, at = {0, 0, 0.45}, color = "#ffe27a", dark = "#ffb52e", part = 2},
    {ball = {0.95, 0.95, 0.3}, steps = 6, at = {-side * 0.3, -0.15, 1.15}, color = "#141c3a", dark = "#141c3a", part = 2},
    {ball = {0.28, 0.28, 0.1}, steps = 4, at = {0.25, 0.5, 1.4}, color = "#ffffff", dark = "#ffffff", part = 2},
  }, at = {x, 11, 1}}
  face[#face + 1] = {ball = {4.3, 0.95, 0.9}, steps = 6, at = {side * 4.9, 13.7, 1.3}, turn = {0, 0, side * 24}, color = "#b08f84",
    dark = "#7a5a5c", part = 2}
end
face[#face + 1] = {lathe = {0, 8.3, 0.95, 10.2, 0, 11}, steps = 5, at = {0, 0, 1.2}, color = "#ffb648", dark = "#c9642a", part = 2}
Model "owlface" (face)

-- The sky: stars on a dome, and peaks on the horizon.
local stars, chance = {}, chanceFrom(5)
for i = 1, 260 do
  local high, around, size = 6 + 70 * chance() ^ 1.6, chance() * 360, 1.5 + 2.4 * chance() ^ 4
  local tint = ({"#ffffff", "#cfe0ff", "#ffe9c4"})[i % 3 + 1]
  stars[i] = {group = {{plane = {size, size}, at = {0, 0, 620}, turn = {-90, 45, 0}, color = tint, dark = tint}}, turn = {-high, around, 0}}
end
Model "stars" (stars)
Model "peak" {
  {lathe = {95, 0, 62, 46}, steps = 7, color = "#4560bc", dark = "#34499a"},
  {lathe = {62, 46, 30, 84}, steps = 7, color = "#5873cf", dark = "#3d55ab"},
  {lathe = {30, 84, 0, 112}, steps = 7, color = "#b9cbff", dark = "#7f97dc"},
}

Material "lake" {shader = "Water", color = Color(1, 1, 1, 1), gloss = 0.45}
Model "veil" {{plane = {2, 2}, color = "#ffffff", dark = "#ffffff"}}

-- In the tunnel: crystals, and somebody who watches from a hole in the wall.
for kind, tints in pairs {[0] = {"#ffe39a", "#ff8a4a"}, {"#b4ecff", "#5a7cff"}} do
  local crystals = {}
  for i, c in ipairs {{0, 0.42, 2.6, 4}, {0.7, 0.3, 1.7, 22}, {-0.7, 0.34, 2, -18}, {1.3, 0.2, 1, 38}, {-1.25, 0.22, 1.1, -36}} do
    crystals[i] = {lathe = {c[2] * 0.8, -0.3, c[2], c[3] * 0.7, 0, c[3]}, steps = 5, at = {c[1], 0, 0},
      turn = {8, i * 31, -c[4]}, scale = 0.8, color = tints[1], dark = tints[2]}
  end
  Model("gems" .. kind)(crystals)
end
Model "watcher" {
  {ball = {0.95, 0.75, 0.16}, steps = 6, color = "#1c1430", dark = "#1c1430", part = 2},
  pairOf {{ball = {0.27, 0.27, 0.08}, steps = 5, at = {0.34, 0.05, 0.14}, color = "#ffd75a", dark = "#ffb838", part = 2},
    {ball = {0.11, 0.13, 0.06}, steps = 4, at = {0.31, 0.03, 0.2}, color = "#141c3a", dark = "#141c3a", part = 2}},
}
