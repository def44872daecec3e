-- What stands beside Frost Fair, and on its lake.

-- The ice: pale fields and deep ones, cracks that branch, and bubbles. Its own colours come with the course.
local ice, chance = {size = {512, 512}, back = "#bcdbe2"}, chanceFrom(19)
-- Pictures that lie side by side show what crosses an edge on both of them.
local function everywhere(make) for _, dx in ipairs {-512, 0, 512} do for _, dy in ipairs {-512, 0, 512} do make(dx, dy) end end end
for i = 1, 22 do
  local x, y, radius = chance(512), chance(512), 24 + chance(46)
  everywhere(function(dx, dy) ice[#ice + 1] = {circle = {x + dx, y + dy, radius}, fill = i % 2 == 0 and "#9cc8d4" or "#d6ecf0", alpha = 0.55, soft = 44} end)
end
for i = 1, 8 do
  local x, y, way, crack = chance(512), chance(512), i * 0.8 + chance() * 0.5, {}
  for k = 1, 13 do crack[k * 2 - 1], crack[k * 2], way, x, y = x, y, way + chance() * 1.2 - 0.6, x + math.cos(way) * 24, y + math.sin(way) * 24 end
  local branch = {crack[9], crack[10], crack[9] + 24, crack[10] - 15, crack[9] + 44, crack[10] - 36, crack[9] + 76, crack[10] - 40}
  everywhere(function(dx, dy)
    local function moved(line) local list = {} for k = 1, #line, 2 do list[k], list[k + 1] = line[k] + dx, line[k + 1] + dy end return list end
    ice[#ice + 1] = {pen = {moved(crack), moved(branch)}, width = 9, fill = "#ffffff", alpha = 0.3, soft = 8}
    ice[#ice + 1] = {pen = {moved(crack), moved(branch)}, width = 2.2, fill = "#ffffff", soft = 1.4}
  end)
end
for _ = 1, 80 do ice[#ice + 1] = {circle = {8 + chance(496), 8 + chance(496), 1 + chance(34) / 10}, fill = "#ffffff", alpha = 0.55, soft = 1.5} end
Tile "ice" (ice)
Material "ice" {shader = "RainyGround", texture = asset ":ice", scale = {0.45, 0.45}, gloss = 0.65}
-- What is carved of it lets the light through.
Material "clearice" {shader = "Transparent", color = color("#ffffff", 0.84), gloss = 0.9}

-- Fish that were caught by the frost, and others that still swim, all seen through the ice.
Picture "fish" {size = {128, 64}, {poly = {8, 32, 26, 18, 54, 12, 82, 18, 102, 29, 122, 14, 117, 32, 122, 50, 102, 35, 82, 46, 54, 52, 26, 46}, fill = "#ffffff", soft = 3},
  {poly = {48, 14, 62, 3, 74, 16}, fill = "#ffffff", soft = 3}, {circle = {24, 29, 3}, fill = "#000000", soft = 2}, {pen = {{38, 20, 43, 32, 38, 44}}, width = 2.5, fill = "#000000", alpha = 0.35, soft = 2}}
Material "fish" {shader = "Decal", texture = asset ":fish", color = color("#ff9a4d", 0.55)}
Material "darkfish" {shader = "Decal", texture = asset ":fish", color = color("#0f4f70", 0.5)}
Model "fish" {{plane = {2, 1}, color = "#ffffff", dark = "#ffffff"}}
local school = {}
for i = 0, 6 do
  local a, far = i * 0.17 + i % 2 * 0.05, 10 + i * 5 % 4 * 1.1
  school[i + 1] = {plane = {1.7, 0.8}, at = {math.sin(a) * far, 0, math.cos(a) * far}, turn = {0, math.deg(a) + 180, 0}, color = "#ffffff", dark = "#ffffff"}
end
Model "school" (school)

-- Firs bear snow where they look up.
Model "snowfir" {
  {lathe = {0.24, -1.8, 0.2, 1.2}, steps = 4, color = "#6a4a40"},
  {lathe = {1.8, 0.9, 0.35, 3.1}, steps = 6, color = "#ffffff", dark = "#0a4a42"},
  {lathe = {1.4, 2.4, 0.2, 4.3}, steps = 6, color = "#ffffff", dark = "#10564c"},
  {lathe = {0.95, 3.7, 0, 5.8}, steps = 6, color = "#ffffff", dark = "#1a685a"},
}
Model "farsnowfir" {{lathe = {1.7, 0, 0, 5.8}, steps = 4, color = "#ffffff", dark = "#145c50"}}

-- ---- the fair ----

-- Somebody wrapped up warm, from the waist up.
local function guest(x, y, z, i)
  local coat, hat = ({"#e0434a", "#2f9f6a", "#8e5bd0", "#ff8a3d", "#3a7fd8"})[i % 5 + 1], ({"#ffd23f", "#ffffff", "#ff7eb6"})[i % 3 + 1]
  return {group = {{lathe = {0.24, 0, 0.3, 0.5, 0.12, 0.85}, steps = 6, color = coat}, {ball = 0.26, steps = 4, at = {0, 1.02, 0}, color = "#ffd7b0", dark = "#ffd7b0"},
    {lathe = {0.3, 0, 0.22, 0.24, 0, 0.34}, steps = 6, at = {0, 1.08, 0}, color = hat, dark = coat}, {ball = 0.1, steps = 3, at = {0, 1.46, 0}, color = "#ffffff"}}, at = {x, y, z}}
end

-- Booths with striped roofs, on which snow lies. They look at the road.
local function booth(name, one, goods)
  local parts = {
    {prism = {2.7, -2, -1.2, -2, 0.5, 2, 0.5, 2, -1.2}, at = {0, -1.6, 0}, color = "#c98f5c", dark = "#8a5a3c"},
    {prism = {0.14, -2.2, -0.3, -2.2, 0.8, 2.2, 0.8, 2.2, -0.3}, at = {0, 1.06, 0}, color = "#e8b883"},
    {prism = {2.1, -2, -1.2, -2, -1.1, 2, -1.1, 2, -1.2}, at = {0, 1, 0}, color = "#a86f48", dark = "#7a4c34"},
    {lathe = {0.1, 0.1, 0.24, -0.1, 0.2, -0.4, 0, -0.5}, steps = 6, at = {0, 2.75, 0.5}, color = "#ffe9a0", dark = "#ffcf6a"},
  }
  for i = 0, 7 do
    local hue = i % 2 == 0 and one or "#ffffff"
    parts[#parts + 1] = {prism = {0.1, 0, -1.7, 0, 1.5, 0.6, 1.5, 0.6, -1.7}, at = {-2.4 + i * 0.6, 3.05, 0}, turn = {16, 0, 0}, color = hue, dark = hue}
    parts[#parts + 1] = {lathe = {0.3, 0, 0, -0.34}, steps = 4, at = {-2.1 + i * 0.6, 2.72, 1.42}, scale = {1, 1, 0.2}, color = hue, dark = hue}
  end
  parts[#parts + 1] = {ball = {2.5, 0.3, 0.95}, steps = 4, at = {0, 3.42, -0.85}, turn = {16, 0, 0}, color = "#ffffff", dark = "#cfdcf6"}
  for i = 0, 3 do parts[#parts + 1] = {ball = 0.24 + i % 2 * 0.05, steps = 3, at = {-1.5 + i, 1.38, 0.3}, color = goods[i % #goods + 1]} end
  for _, x in ipairs {-2.05, 2.05} do parts[#parts + 1] = {lathe = {0.08, -1.5, 0.08, 2.9}, steps = 4, at = {x, 0, 0.7}, color = "#ffffff"} end
  parts[#parts + 1] = guest(0.3, 1.1, -0.4, #name)
  Model(name)(parts)
end
booth("redbooth", "#e8434a", {"#ff8a3d", "#ffd23f", "#c9552f"})
booth("greenbooth", "#2f9f6a", {"#e0434a", "#ffffff", "#ffc93c"})
booth("bluebooth", "#3a7fd8", {"#ff7eb6", "#8fe3ff", "#fff1c9"})

-- A snowman for each driver: one knows him by what he wears.
local scarves = {mika = palette.sea, bram = palette.red, suki = palette.leaf, otis = palette.deep, fern = palette.pink, rook = palette.orange, pipa = palette.mint, gus = "#4f74b8"}
for _, name in ipairs(kartDrivers) do
  local hat, scarf = {}, scarves[name]
  for i, shape in ipairs(kartShapes["top_" .. name]) do
    hat[i] = {far = 6}
    for key, value in pairs(shape) do hat[i][key] = value end
  end
  local function snow(radius, high) return {ball = {radius, radius * 0.92, radius}, steps = 5, at = {0, high, 0}, color = "#ffffff", dark = "#b9cdf2"} end
  local function coal(x, y, z, size) return {ball = size, steps = 3, at = {x, y, z}, color = palette.ink, dark = palette.ink} end
  Model("snowman_" .. name) {
    snow(1.15, 0.75), snow(0.84, 2.2), snow(0.62, 3.35), {group = Simple(hat), at = {0, 3.35, 0}, scale = 2.05},
    coal(-0.21, 3.48, 0.55, 0.085), coal(0.21, 3.48, 0.55, 0.085), coal(0, 2.5, 0.8, 0.09), coal(0, 2.1, 0.84, 0.09),
    {lathe = {0.11, 0, 0, 0.62}, steps = 5, at = {0, 3.32, 0.55}, turn = {86, 0, 0}, color = "#ff8a2f"},
    {lathe = {0.5, -0.13, 0.64, 0, 0.5, 0.14}, steps = 9, at = {0, 2.85, 0}, color = scarf}, {box = {0.26, 0.95, 0.1}, at = {0.32, 2.4, 0.76}, turn = {-8, 0, 8}, color = scarf},
    pairOf {{tube = {0.05, 0.7, 2.35, 0, 1.35, 2.85, 0.1, 1.85, 3.3, 0.2}, steps = 3, color = "#7d5236"}, {tube = {0.035, 1.4, 2.9, 0.1, 1.6, 2.8, 0.3}, steps = 3, color = "#7d5236"}},
  }
end

-- The fair's tree, as high as a house, and a train that goes round it.
local tree = {{lathe = {0.9, -1, 0.7, 3}, steps = 7, color = "#8a5a3c"}, {lathe = {8.4, 0, 7.6, 0.5, 0, 0.7}, steps = 14, color = "#ffffff", dark = "#d5e2f8"}}
for i, ring in ipairs {{5.8, 2.2, 2, 7.6}, {4.7, 5.6, 1.4, 10.8}, {3.5, 8.8, 0.8, 13.8}, {2.2, 12, 0, 17}} do
  tree[#tree + 1] = {lathe = ring, steps = 11, color = "#e6f6ee", dark = "#156650"}
  for k = 0, 8 - i do
    local a, hue = k / (9 - i) * 6.283 + i * 0.4, ({"#ff5a4e", "#ffd23f", "#4ab4ff", "#ff7eb6", "#ffffff"})[(k + i) % 5 + 1]
    tree[#tree + 1] = {ball = 0.42, steps = 4, at = {math.sin(a) * ring[1] * 0.97, ring[2] + 0.1, math.cos(a) * ring[1] * 0.97}, color = hue, dark = hue, part = 2}
  end
end
for k = 0, 4 do tree[#tree + 1] = {group = {{lathe = {0.36, 0, 0, 1.5}, steps = 4, color = "#ffd23f", dark = "#ffd23f", part = 2}}, at = {0, 17.6, 0}, turn = {0, 0, k * 72}} end
local round = 15  -- metres from the tree to the rails
for i = 0, 29 do tree[#tree + 1] = {group = {{plane = {2.2, 0.6}, at = {round, 0.06, 0}, color = "#8a5a3c", dark = "#8a5a3c"}}, turn = {0, i * 12, 0}} end
for _, off in ipairs {-0.7, 0.7} do tree[#tree + 1] = {lathe = {round + off - 0.1, 0.16, round + off + 0.1, 0.16}, steps = 36, color = "#5d6c8c", dark = "#5d6c8c"} end
Model "fairtree" (tree)
-- Its parts look along the rails, to where they turn.
local train = {}
local function onRails(place, shapes) train[#train + 1] = {group = {{group = shapes, at = {round, 0.5, 0}}}, turn = {0, place, 0}} end
local function wheels(hue) return {group = {pairOf {{lathe = {0, 0, 0.42, 0, 0.42, 0.14, 0, 0.14}, steps = 8, at = {0.66, 0, 0.8}, turn = {0, 0, -90}, color = hue}, {lathe = {0, 0, 0.42, 0, 0.42, 0.14, 0, 0.14}, steps = 8, at = {0.66, 0, -0.8}, turn = {0, 0, -90}, color = hue}}}} end
onRails(0, {
  {lathe = {0, -0.1, 0.72, 0, 0.72, 2.3, 0, 2.4}, steps = 10, at = {0, 1.1, -0.1}, turn = {90, 0, 0}, color = "#e0434a", dark = "#a52a38"}, {box = {1.7, 0.3, 4}, at = {0, 0.3, 0}, color = "#33476b"},
  {box = {1.6, 1.7, 1.3}, round = 0.1, steps = 1, at = {0, 1.3, -1.1}, color = "#2f9f6a"}, {box = {2, 0.18, 1.8}, at = {0, 2.25, -1.1}, color = "#ffffff"},
  {lathe = {0.2, 0, 0.2, 0.7, 0.38, 1.1, 0.3, 1.2}, steps = 8, at = {0, 1.7, 1.6}, color = "#33476b"}, {ball = 0.3, steps = 4, at = {0, 1.85, 0.5}, color = "#ffd23f"},
  {lathe = {0.28, 0, 0.2, 0.12, 0, 0.14}, steps = 8, at = {0, 1.3, 2.3}, turn = {90, 0, 0}, color = "#fff3a0", dark = "#fff3a0"}, wheels "#ffd23f"})
for i, hue in ipairs {"#ffc93c", "#3a9fe0", "#ff7eb6"} do
  local wagon = {{box = {1.7, 0.9, 3}, round = 0.12, steps = 1, at = {0, 0.8, 0}, color = hue}, {box = {1.8, 0.14, 3.1}, at = {0, 1.28, 0}, color = "#ffffff"}, wheels "#ffffff"}
  for k = -1, 1 do wagon[#wagon + 1] = guest(k % 2 * 0.4 - 0.2, 1.1, k * 0.9, i * 4 + k) end
  onRails(i * -14.5, wagon)
end
Model "fairtrain" (train)

-- Skaters one behind the other, who lean into the bend.
local skaters = {}
for i = 0, 3 do
  local coat, hat = ({"#e0434a", "#3a7fd8", "#ffc93c", "#2f9f6a"})[i + 1], ({"#ffffff", "#ffd23f", "#e0434a", "#ff7eb6"})[i + 1]
  skaters[i + 1] = {group = {{group = {
    {lathe = {0.34, 0.75, 0.32, 1.2, 0.14, 1.75}, steps = 5, turn = {16, 0, 0}, color = coat}, {ball = 0.26, steps = 3, at = {0, 1.9, 0.55}, color = "#ffd7b0"},
    {lathe = {0.3, 0, 0.24, 0.24, 0, 0.42}, steps = 5, at = {0, 1.96, 0.52}, color = hat},
    {tube = {0.1, 0.12, 0.95, 0.1, 0.14, 0.5, 0.3, 0.14, 0.06, 0.1}, steps = 4, color = "#33476b"}, {tube = {0.1, -0.1, 0.95, 0, -0.14, 0.7, -0.5, -0.14, 0.45, -1}, steps = 4, color = "#33476b"},
    {tube = {0.08, 0.28, 1.6, 0.4, 0.7, 1.3, 0.2}, steps = 3, color = coat}, {tube = {0.08, -0.28, 1.6, 0.4, -0.7, 1.4, 0.7}, steps = 3, color = coat},
    {box = {0.05, 0.08, 0.6}, at = {0.14, 0.04, 0.12}, color = "#dfe8f6"}}, at = {7 + i % 2 * 0.9, 0, 0}, turn = {0, 0, 14}}}, turn = {0, i * -31, 0}}
end
Model "skaters" (skaters)

-- A sledge with a pony before it.
local pony = {{ball = {0.52, 0.58, 1.05}, steps = 6, at = {0, 1.35, 1.9}, color = "#a8683c", dark = "#7a4630"}, {tube = {0.27, 0, 1.6, 2.7, 0, 2.35, 3.15}, steps = 6, color = "#a8683c"},
  {ball = {0.24, 0.26, 0.46}, steps = 5, at = {0, 2.4, 3.45}, turn = {24, 0, 0}, color = "#b8784a"}, {ball = {0.1, 0.5, 0.34}, steps = 4, at = {0, 2.2, 2.82}, turn = {-30, 0, 0}, color = "#fff1c9"}, {tube = {0.1, 0, 1.6, 0.95, 0, 1.3, 0.6, 0, 0.8, 0.6}, steps = 4, color = "#fff1c9"},
  {lathe = {0.55, 0, 0.6, 0.16, 0.55, 0.3}, steps = 9, at = {0, 1.35, 2.45}, turn = {70, 0, 0}, scale = {1, 1, 1.05}, color = "#e0434a"}, {lathe = {0.1, 0, 0, 0.26}, steps = 4, at = {0.12, 2.6, 3.2}, color = "#a8683c"}, {lathe = {0.1, 0, 0, 0.26}, steps = 4, at = {-0.12, 2.6, 3.2}, color = "#a8683c"},
  pairOf {{tube = {0.11, 0.3, 1.1, 2.6, 0.3, 0.6, 2.75, 0.3, 0, 2.65}, steps = 4, color = "#8a5434"}, {tube = {0.11, 0.3, 1.1, 1.2, 0.3, 0.6, 1.05, 0.3, 0, 1.2}, steps = 4, color = "#8a5434"}, {tube = {0.05, 0.62, 0.7, -0.6, 0.66, 1.2, 2.6}, steps = 3, color = "#7d5236"},
    {tube = {0.07, 0.55, 0.1, -2.6, 0.55, 0.1, -0.4, 0.55, 0.5, 0.1, 0.55, 0.9, -0.1}, steps = 4, color = "#ffd23f"}},
  {prism = {0.75, -0.6, -2.3, -0.6, -0.4, 0.6, -0.4, 0.6, -2.3}, at = {0, 0.35, 0}, color = "#e0434a"}, {prism = {0.7, -0.65, -2.5, -0.65, -2.2, 0.65, -2.2, 0.65, -2.5}, at = {0, 1.05, 0}, color = "#c22f3c"}, guest(-0.25, 0.9, -1.3, 3), guest(0.28, 0.9, -1.8, 4)}
Model "sledge" {{group = pony, at = {11, 0, 0}}}

-- Before thin ice.
Model "thinice" {{lathe = {0.12, -1, 0.1, 3}, steps = 5, color = "#ffffff"}, {prism = {0.12, -1.7, 0, 0, 2.9, 1.7, 0}, at = {0, 2.3, -0.06}, turn = {-90, 0, 0}, color = "#ffd23f", dark = "#ffd23f", part = 2},
  {tube = {0.1, 0, 2.5, 0.08, 0.3, 2.95, 0.08, -0.16, 3.35, 0.08, 0.16, 3.8, 0.08, 0, 4.3, 0.08}, steps = 4, color = palette.ink, dark = palette.ink}}

-- Where it has broken: teeth at both edges of a hole, and pieces that float in it.
local broken = {}
for i = 0, 9 do
  local x, edge = (i - 4.5) * 0.85, i % 2 * 2 - 1
  broken[i + 1] = {prism = {0.08, x - 0.9, edge * 4.1, x + 0.9, edge * 4.1, x + 0.2, edge * (2.4 + i * 7 % 5 * 0.2)}, color = "#d9f4fa", dark = "#9fdcec"}
end
for i, at in ipairs {{-2.4, 0.2, 0.6}, {0.3, -0.4, 0.8}, {2.6, 0.5, 0.5}} do
  broken[#broken + 1] = {group = {{prism = {0.1, -at[3], -at[3] * 0.6, at[3] * 0.3, -at[3], at[3], at[3] * 0.2, 0, at[3]}, color = "#ffffff", dark = "#bfe6f2"}}, at = {at[1], 0.02, at[2]}, turn = {3, i * 50, 4}}
end
Model "broken" (broken)

-- What the ice of the tunnel has kept. All of it looks to the left.
local function kept(name, shapes)
  local list = {size = {256, 128}}
  for i, shape in ipairs(shapes) do shape.fill = shape.fill or "#ffffff" shape.soft = 5 list[i] = shape end
  Picture(name)(list)
  Material(name) {shader = "Decal", texture = asset(":" .. name), color = color("#155a96", 0.6)}
end
kept("mammoth", {{poly = {68, 122, 66, 88, 54, 80, 46, 90, 42, 106, 30, 114, 18, 110, 18, 102, 28, 102, 32, 86, 36, 60, 44, 36, 60, 26, 78, 32, 96, 22, 126, 18, 164, 26, 196, 42, 212, 66, 216, 122, 192, 122, 188, 92, 150, 90, 112, 94, 94, 92, 92, 122}},
  {pen = {{44, 74, 30, 86, 14, 84, 6, 70}}, width = 6}, {pen = {{214, 60, 224, 78, 222, 92}}, width = 5}, {circle = {56, 52, 4}, fill = "#000000"}})
kept("whale", {{poly = {10, 74, 20, 46, 58, 30, 110, 30, 160, 44, 200, 58, 222, 40, 246, 30, 236, 56, 246, 84, 222, 74, 196, 78, 150, 94, 92, 102, 40, 98}}, {poly = {90, 92, 112, 120, 130, 116, 118, 90}}, {circle = {42, 66, 4}, fill = "#000000"}})
kept("oldkart", {{poly = {28, 92, 34, 74, 84, 68, 104, 44, 132, 40, 142, 66, 212, 70, 228, 92}}, {circle = {66, 96, 22}}, {circle = {188, 96, 22}}, {circle = {118, 30, 15}}, {pen = {{96, 66, 88, 50}}, width = 6}, {circle = {66, 96, 8}, fill = "#000000"}, {circle = {188, 96, 8}, fill = "#000000"}})
Model "kept" {{plane = {8.4, 4.2}, at = {0, 2.15, 0.42}, turn = {102, 0, 0}, color = "#ffffff", dark = "#ffffff"}}

-- ---- of ice ----

-- Animals that somebody has carved. Clear ice is the seventh of the paints.
local function clear(shape) shape.part, shape.color, shape.dark = 7, shape.color or "#f2fdff", shape.dark or "#6fcfec" return shape end
local foot = {lathe = {2.3, -0.6, 2.1, 0.35, 1.6, 0.5, 0, 0.55}, steps = 10, color = "#ffffff", dark = "#c6d8f6", part = 7}
iceAnimals = {
  swan = {foot, clear {ball = {1.45, 1.05, 2.2}, steps = 7, at = {0, 1.6, -0.1}}, clear {tube = {0.34, 0, 1.9, 1.5, 0, 3, 2.2, 0, 4.1, 1.9, 0, 4.9, 1.5, 0, 5.2, 1.9}, steps = 7}, clear {ball = {0.44, 0.4, 0.6}, steps = 5, at = {0, 5.25, 2.05}},
    clear {lathe = {0.2, 0, 0, 0.6}, steps = 5, at = {0, 5.2, 2.5}, turn = {95, 0, 0}, color = "#ffd6a0", dark = "#ffb060"},
    pairOf {clear {ball = {0.3, 1.2, 1.9}, steps = 6, at = {1.35, 2.5, -0.5}, turn = {-22, 8, -16}}, clear {lathe = {0.4, 0, 0, 1.4}, steps = 5, at = {0.2, 2, -1.8}, turn = {-50, 0, 0}}}},
  bear = {foot, clear {ball = {1.6, 1.9, 1.5}, steps = 7, at = {0, 2.2, -0.1}}, clear {ball = {1.05, 0.98, 1}, steps = 7, at = {0, 4.5, 0.3}}, clear {ball = {0.46, 0.38, 0.55}, steps = 5, at = {0, 4.25, 1.2}},
    {ball = 0.15, steps = 3, at = {0, 4.4, 1.72}, color = palette.ink, dark = palette.ink, part = 7},
    pairOf {clear {ball = {0.36, 0.36, 0.2}, steps = 5, at = {0.78, 5.35, 0.2}}, clear {ball = {0.55, 0.5, 0.95}, steps = 5, at = {0.95, 0.95, 1.3}}, clear {tube = {0.42, 1.3, 3.2, 0.3, 1.55, 2.3, 1, 0.9, 1.9, 1.5}, steps = 6},
      {ball = 0.1, steps = 3, at = {0.36, 4.72, 1.18}, color = palette.ink, dark = palette.ink, part = 7}}},
  hare = {foot, clear {ball = {1.2, 1.5, 1.45}, steps = 7, at = {0, 1.8, -0.2}}, clear {ball = {0.85, 0.85, 0.9}, steps = 7, at = {0, 3.7, 0.4}}, clear {ball = 0.45, steps = 5, at = {0, 1.3, -1.6}},
    {ball = 0.12, steps = 3, at = {0, 3.7, 1.3}, color = "#ff8fb0", dark = "#ff8fb0", part = 7},
    pairOf {clear {ball = {0.26, 1.25, 0.2}, steps = 6, at = {0.38, 5.2, 0.1}, turn = {-10, 0, -12}}, clear {ball = {0.45, 0.35, 0.85}, steps = 5, at = {0.7, 0.75, 1.1}}, {ball = 0.09, steps = 3, at = {0.36, 3.95, 1.16}, color = palette.ink, dark = palette.ink, part = 7}}},
}
for name, shapes in pairs(iceAnimals) do Model("ice" .. name)(shapes) end

-- Icicles under a roof.
local icicles = {}
for i = 0, 8 do icicles[i + 1] = {lathe = {0, -1.2 - i * 5 % 7 * 0.34, 0.2 + i % 3 * 0.06, 0.3}, steps = 5, at = {i * 0.7 - 2.8, math.abs(i - 4) * -0.22, i * 3 % 5 * 0.3 - 0.6}, color = "#bfeaf8", dark = "#ffffff", part = 2} end
Model "icicles" (icicles)

-- Crystals that stand at a wall and lean into the road.
for kind = 0, 2 do
  local list = {}
  for i = 0, 4 do
    local high, hue = 1.3 + (i * 7 + kind * 5) % 6 * 0.42, ({"#7fe0fa", "#b8f2ff", "#5cc6f2"})[(i + kind) % 3 + 1]
    list[i + 1] = {lathe = {0.24, 0, 0.32, high * 0.75, 0, high}, steps = 5, at = {i * 0.5 - 1, 0, i % 2 * 0.22}, turn = {6 + i * 5 % 14, i * 40, (2 - i) * 11}, color = hue, dark = "#2f8fd0", part = 2}
  end
  Model("crystals" .. kind)(list)
end

-- A waterfall, as the frost has caught it: `wide` to both sides, and `open` in the middle for a tunnel's mouth, if it has one. It
-- looks towards +z and leans on a cliff.
local function fall(name, wide, high, open)
  local list, more = {}, chanceFrom(31)
  local function isOpen(x) return open and math.abs(x) < open end
  local function column(x, z, low, top, thick, dark)
    local ledge = low + (top - low) * (0.45 + more() * 0.15)
    list[#list + 1] = {lathe = {low > 1 and 0 or thick * 1.5, low, thick * (0.75 + more() * 0.3), low + 2.4, thick * 0.7, ledge - 1.2, thick * 1.15, ledge, thick * 0.75, ledge + 1.6, thick * 0.7, top - 1.4, thick, top, 0, top + 0.8},
      steps = 6, at = {x, 0, z}, color = "#ffffff", dark = dark, part = 2}
  end
  -- Rock behind it, with snow on top.
  for x = -wide - 3, wide + 3, 4.4 do
    local top = high + 0.5 - (x / wide) ^ 2 * 4 + more() * 3
    list[#list + 1] = {lathe = {3.4, isOpen(x) and 13 or -3, 3.2, top * 0.72, 2.5, top, 0, top + 1.6}, steps = 5, at = {x, 0, -2.8}, turn = {0, x * 31, 0}, color = "#ffffff", dark = "#6f82ae"}
  end
  for x = -wide, wide, 1.25 do
    local side = math.abs(x) / wide
    local top = high - side ^ 2 * 5 + more() * 1.4
    column(x, 1 - side, isOpen(x) and 10.6 - (x / open) ^ 2 * 2 - more() * 3 or -1, top, 0.8 + more() * 0.25, ({"#3fa8e0", "#62c4ee", "#8adcf6"})[math.floor(x * 3) % 3 + 1])
    if not isOpen(x) and more() < 0.6 then column(x + 0.5, 2.6 - side, -1, top * (0.3 + more() * 0.25), 0.95, "#56b8e6") end
  end
  for x = -wide, wide, 2.3 do
    if not isOpen(x) then list[#list + 1] = {ball = {1.9, 0.9 + more() * 0.7, 1.6}, steps = 4, at = {x, 0, 4 - math.abs(x) / wide * 1.5}, color = "#ffffff", dark = "#8fd4f0"} end
  end
  Model(name)(list)
end
fall("icefall", 21, 25, 12.5)
fall("lowerfall", 13, 19)

-- A castle of ice, on the hill that one drives towards.
local castle = {}
local function tower(x, z, wide, high, roof)
  castle[#castle + 1] = {lathe = {wide * 1.2, -8, wide, high, wide * 1.3, high + 0.8, wide * 1.3, high + 2.6, wide * 0.9, high + 2.6}, steps = 8, at = {x, 0, z}, color = "#ffffff", dark = "#66b8ea", part = 2}
  castle[#castle + 1] = {lathe = {wide * 1.25, high + 2.6, 0, high + 2.6 + roof}, steps = 8, at = {x, 0, z}, color = "#5fc8f4", dark = "#2f7fd0", part = 2}
  castle[#castle + 1] = {plane = {2.6, 1.3}, steps = 2, at = {x + 1.4, high + 3.4 + roof, z}, turn = {-90, 0, 0}, color = "#f0474b", dark = "#f0474b", part = 4}
end
tower(0, -3, 3.4, 20, 9) tower(-9, 0, 2.4, 12, 6) tower(9, 0, 2.4, 12, 6) tower(-16, -4, 2, 8, 5) tower(16, -4, 2, 8, 5)
for i = -6, 6 do castle[#castle + 1] = {prism = {9 - math.abs(i) % 2 * 1.4 + 8, -1.25, -1, -1.25, 1, 1.25, 1, 1.25, -1}, at = {i * 2.5, -8, -0.6 - math.abs(i) * 0.45}, color = "#f4fcff", dark = "#7cc6ee", part = 2} end
castle[#castle + 1] = {ball = {2.2, 4.6, 0.5}, steps = 6, at = {0, 0.6, 0.6}, color = "#2f7fd0", dark = "#2f7fd0", part = 2}
for _, x in ipairs {-9, 0, 9} do castle[#castle + 1] = {ball = {0.6, 1.3, 0.3}, steps = 4, at = {x, x == 0 and 15 or 8, x == 0 and 0.4 or 2.3}, color = "#ffe08a", dark = "#ffe08a", part = 2} end
Model "castle" (castle)

-- What closes the view.
Model "snowpeak" {{lathe = {95, 0, 62, 46}, steps = 7, color = "#7f97d4", dark = "#9fb2e2"}, {lathe = {62, 46, 30, 84}, steps = 7, color = "#c9d8f6", dark = "#7f97d4"}, {lathe = {30, 84, 0, 112}, steps = 7, color = "#ffffff", dark = "#dfe8fb"}}
