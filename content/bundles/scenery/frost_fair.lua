-- What stands beside Frost Fair, and on its lake.

-- The ice: pale fields and deep ones, cracks that branch, and bubbles. Its own colours come with the course.
local ice, chance = {size = {512, 512}, back = "#bcdbe2"}, chanceFrom(19)
-- Pictures that lie side by side show what crosses an edge on both of them.
local function everywhere(make)
  for _, dx in ipairs {-512, 0, 512} do
    for _, dy in ipairs {-512, 0, 512} do make(dx, dy) end
  end
end
for i = 1, 22 do
  local x, y, radius = chance(512), chance(512), 24 + chance(46)
  everywhere(function(dx, dy)
    ice[#ice + 1] = {circle = {x + dx, y + dy, radius}, fill = i % 2 == 0 and "#9cc8d4" or "#d6ecf0", alpha = 0.55, soft = 44}
  end)
end
for i = 1, 8 do
  local x, y, way, crack = chance(512), chance(512), i * 0.8 + chance() * 0.5, {}
  for k = 1, 13 do
    crack[k * 2 - 1], crack[k * 2], way, x, y = x, y, way + chance() * 1.2 - 0.6, x + math.cos(way) * 24, y + math.sin(way) * 24
  end
  local branch = {crack[9], crack[10], crack[9] + 24, crack[10] - 15, crack[9] + 44, crack[10] - 36, crack[9] + 76, crack[10] - 40}
  everywhere(function(dx, dy)
    local function moved(line)
      local list = {}
      for k = 1, #line, 2 do list[k], list[k + 1] = line[k] + dx, line[k + 1] + dy end
      return list
    end
    ice[#ice + 1] = {pen = {moved(crack), moved(branch)}, width = 9, fill = "#ffffff", alpha = 0.3, soft = 8}
    ice[#ice + 1] = {pen = {moved(crack), moved(branch)}, width = 2.2, fill = "#ffffff", soft = 1.4}
  end)
end
for _ = 1, 80 do
  ice[#ice + 1] = {circle = {8 + chance(496), 8 + chance(496), 1 + chance(34) / 10}, fill = "#ffffff", alpha = 0.55, soft = 1.5}
end
Tile "ice" (ice)
Material "ice" {shader = "RainyGround", texture = asset ":ice", scale = {0.45, 0.45}, gloss = 0.65}
-- What is carved of it lets the light through.
Material "clearice" {shader = "Transparent", color = color("#ffffff", 0.84), gloss = 0.9}

-- Fish below the ice: dark, soft shapes, of which some still swim.
Picture "fish" {size = {128, 64},
  {poly = {14, 32, 30, 21, 56, 16, 80, 21, 99, 30, 114, 20, 110, 32, 114, 46, 99, 35, 80, 44, 56, 49, 30, 44}, fill = "#ffffff", soft = 13},
  {poly = {50, 17, 62, 9, 72, 19}, fill = "#ffffff", alpha = 0.7, soft = 9}}
Material "fish" {shader = "Decal", texture = asset ":fish", color = color("#0b4a72", 0.42)}
Model "fish" {{plane = {2.4, 1.2}, color = "#ffffff", dark = "#ffffff"}}
local school = {}
for i = 0, 6 do
  local a, far = i * 0.17 + i % 2 * 0.05, 10 + i * 5 % 4 * 1.1
  school[i + 1] = {plane = {1.9, 0.95}, at = {math.sin(a) * far, 0, math.cos(a) * far}, turn = {0, math.deg(a) + 180, 0},
    color = "#ffffff", dark = "#ffffff"}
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
  return {group = {{lathe = {0.24, 0, 0.3, 0.5, 0.12, 0.85}, steps = 6, color = coat},
    {ball = 0.26, steps = 3, at = {0, 1.02, 0}, color = "#ffd7b0", dark = "#ffd7b0"},
    {lathe = {0.3, 0, 0.22, 0.24, 0, 0.34}, steps = 6, at = {0, 1.08, 0}, color = hat, dark = coat},
    {ball = 0.1, steps = 3, at = {0, 1.46, 0}, color = "#ffffff"}}, at = {x, y, z}}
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
    parts[#parts + 1] = {prism = {0.1, 0, -1.7, 0, 1.5, 0.6, 1.5, 0.6, -1.7}, at = {-2.4 + i * 0.6, 3.05, 0}, turn = {16, 0, 0},
      color = hue, dark = hue}
    parts[#parts + 1] = {lathe = {0.3, 0, 0, -0.34}, steps = 4, at = {-2.1 + i * 0.6, 2.72, 1.42}, scale = {1, 1, 0.2},
      color = hue, dark = hue}
  end
  parts[#parts + 1] = {ball = {2.5, 0.3, 0.95}, steps = 3, at = {0, 3.42, -0.85}, turn = {16, 0, 0}, color = "#ffffff", dark = "#cfdcf6"}
  for i = 0, 3 do parts[#parts + 1] = {ball = 0.24 + i % 2 * 0.05, steps = 3, at = {-1.5 + i, 1.38, 0.3}, color = goods[i % #goods + 1]} end
  for _, x in ipairs {-2.05, 2.05} do
    parts[#parts + 1] = {lathe = {0.08, -1.5, 0.08, 2.9}, steps = 4, at = {x, 0, 0.7}, color = "#ffffff"}
  end
  parts[#parts + 1] = guest(0.3, 1.1, -0.4, #name)
  Model(name)(parts)
end
booth("redbooth", "#e8434a", {"#ff8a3d", "#ffd23f", "#c9552f"})
booth("greenbooth", "#2f9f6a", {"#e0434a", "#ffffff", "#ffc93c"})
booth("bluebooth", "#3a7fd8", {"#ff7eb6", "#8fe3ff", "#fff1c9"})

-- A snowman for each driver: one knows him by what he wears. And one as high as a house, who waves to all of them.
local function snow(radius, high, steps)
  return {ball = {radius, radius * 0.92, radius}, steps = steps or 5, at = {0, high, 0}, color = "#ffffff", dark = "#b9cdf2"}
end
local function coal(x, y, z, size) return {ball = size, steps = 3, at = {x, y, z}, color = palette.ink, dark = palette.ink} end
local function snowman(steps)
  return {snow(1.15, 0.75, steps), snow(0.84, 2.2, steps), snow(0.62, 3.35, steps), coal(-0.21, 3.48, 0.55, 0.085),
    coal(0.21, 3.48, 0.55, 0.085), coal(0, 2.5, 0.8, 0.09), coal(0, 2.1, 0.84, 0.09),
    {lathe = {0.11, 0, 0, 0.62}, steps = 5, at = {0, 3.32, 0.55}, turn = {86, 0, 0}, color = "#ff8a2f"}}
end
local function scarf(hue)
  return {group = {{lathe = {0.5, -0.13, 0.64, 0, 0.5, 0.14}, steps = 9, at = {0, 2.85, 0}, color = hue},
    {box = {0.26, 0.95, 0.1}, at = {0.32, 2.4, 0.76}, turn = {-8, 0, 8}, color = hue}}}
end
local arm = {group = {{tube = {0.05, 0.7, 2.35, 0, 1.35, 2.85, 0.1, 1.85, 3.3, 0.2}, steps = 3, color = "#7d5236"},
  {tube = {0.035, 1.4, 2.9, 0.1, 1.6, 2.8, 0.3}, steps = 3, color = "#7d5236"}}}
local scarves = complete(kartDrivers, {
  mika = palette.sea, bram = palette.red, suki = palette.leaf, otis = palette.deep, fern = palette.pink,
  rook = palette.orange, pipa = palette.mint, gus = "#4f74b8"})
for _, name in ipairs(kartDrivers) do
  local hat, man = {}, snowman()
  for i, shape in ipairs(kartShapes["top_" .. name]) do hat[i] = with({far = 6}, shape) end
  man[#man + 1] = {group = Simple(hat), at = {0, 3.35, 0}, scale = 2.05}
  man[#man + 1], man[#man + 2] = scarf(scarves[name]), pairOf {arm}
  Model("snowman_" .. name)(man)
end
local giant = snowman(7)
for _, shape in ipairs {scarf "#e0434a", {group = {arm}, scale = {-1, 1, 1}},
  {lathe = {0.66, 3.78, 0.68, 3.86, 0.42, 3.88, 0.44, 4.5, 0, 4.54}, steps = 12, color = "#33476b", dark = "#22314f"},
  {lathe = {0.43, 3.9, 0.45, 3.96, 0.45, 4.06, 0.43, 4.1}, steps = 12, color = "#e0434a"}} do giant[#giant + 1] = shape end
for i = -2, 2 do giant[#giant + 1] = coal(i * 0.1, 3.13 + i * i * 0.018, 0.57 - i * i * 0.012, 0.045) end
Model "giantsnowman" (giant)
-- Its other arm is held at the shoulder.
Model "wavingarm" {{group = {arm}, at = {-0.7, -2.35, 0}}}
Clip "waving" {length = 2.4, loop = true, nodes = {[""] = {turn = {z = smooth {0, -8, 0.6, 34, 1.2, -8, 1.8, 34, 2.4, -8}}}}}
AnimatorController "waving" {states = {{"Wave", asset ":waving"}}}

-- The fair's tree, as high as a house, and a train that goes round it.
local tree = {{lathe = {0.9, -1, 0.7, 3}, steps = 7, color = "#8a5a3c"},
  {lathe = {8.4, 0, 7.6, 0.5, 0, 0.7}, steps = 14, color = "#ffffff", dark = "#d5e2f8"}}
for i, ring in ipairs {{5.8, 2.2, 2, 7.6}, {4.7, 5.6, 1.4, 10.8}, {3.5, 8.8, 0.8, 13.8}, {2.2, 12, 0, 17}} do
  tree[#tree + 1] = {lathe = ring, steps = 11, color = "#e6f6ee", dark = "#156650"}
  for k = 0, 8 - i do
    local a, hue = k / (9 - i) * 6.283 + i * 0.4, ({"#ff5a4e", "#ffd23f", "#4ab4ff", "#ff7eb6", "#ffffff"})[(k + i) % 5 + 1]
    tree[#tree + 1] = {ball = 0.42, steps = 3, at = {math.sin(a) * ring[1] * 0.97, ring[2] + 0.1, math.cos(a) * ring[1] * 0.97},
      color = hue, dark = hue, part = 2}
  end
end
for k = 0, 4 do
  tree[#tree + 1] = {group = {{lathe = {0.36, 0, 0, 1.5}, steps = 4, color = "#ffd23f", dark = "#ffd23f", part = 2}},
    at = {0, 17.6, 0}, turn = {0, 0, k * 72}}
end
local round = 15  -- metres from the tree to the rails
for i = 0, 29 do
  tree[#tree + 1] = {group = {{plane = {2.2, 0.6}, at = {round, 0.06, 0}, color = "#8a5a3c", dark = "#8a5a3c"}}, turn = {0, i * 12, 0}}
end
for _, off in ipairs {-0.7, 0.7} do
  tree[#tree + 1] = {lathe = {round + off - 0.1, 0.16, round + off + 0.1, 0.16}, steps = 36, color = "#5d6c8c", dark = "#5d6c8c"}
end
Model "fairtree" (tree)
-- Its parts look along the rails, to where they turn.
local train = {}
local function onRails(place, shapes) train[#train + 1] = {group = {{group = shapes, at = {round, 0.5, 0}}}, turn = {0, place, 0}} end
local function wheels(hue)
  return {group = {pairOf {{lathe = {0, 0, 0.42, 0, 0.42, 0.14, 0, 0.14}, steps = 8, at = {0.66, 0, 0.8}, turn = {0, 0, -90}, color = hue},
    {lathe = {0, 0, 0.42, 0, 0.42, 0.14, 0, 0.14}, steps = 8, at = {0.66, 0, -0.8}, turn = {0, 0, -90}, color = hue}}}}
end
onRails(0, {
  {lathe = {0, -0.1, 0.72, 0, 0.72, 2.3, 0, 2.4}, steps = 10, at = {0, 1.1, -0.1}, turn = {90, 0, 0}, color = "#e0434a", dark = "#a52a38"},
  {box = {1.7, 0.3, 4}, at = {0, 0.3, 0}, color = "#33476b"},
  {box = {1.6, 1.7, 1.3}, round = 0.1, steps = 1, at = {0, 1.3, -1.1}, color = "#2f9f6a"},
  {box = {2, 0.18, 1.8}, at = {0, 2.25, -1.1}, color = "#ffffff"},
  {lathe = {0.2, 0, 0.2, 0.7, 0.38, 1.1, 0.3, 1.2}, steps = 8, at = {0, 1.7, 1.6}, color = "#33476b"},
  {ball = 0.3, steps = 4, at = {0, 1.85, 0.5}, color = "#ffd23f"},
  {lathe = {0.28, 0, 0.2, 0.12, 0, 0.14}, steps = 8, at = {0, 1.3, 2.3}, turn = {90, 0, 0}, color = "#fff3a0", dark = "#fff3a0"},
  wheels "#ffd23f"})
for i, hue in ipairs {"#ffc93c", "#3a9fe0", "#ff7eb6"} do
  local wagon = {{box = {1.7, 0.9, 3}, round = 0.12, steps = 1, at = {0, 0.8, 0}, color = hue},
    {box = {1.8, 0.14, 3.1}, at = {0, 1.28, 0}, color = "#ffffff"}, wheels "#ffffff"}
  for k = -1, 1 do wagon[#wagon + 1] = guest(k % 2 * 0.4 - 0.2, 1.1, k * 0.9, i * 4 + k) end
  onRails(i * -14.5, wagon)
end
Model "fairtrain" (train)

-- Skaters one behind the other, who lean into the bend.
local skaters = {}
for i = 0, 3 do
  local coat, hat = ({"#e0434a", "#3a7fd8", "#ffc93c", "#2f9f6a"})[i + 1], ({"#ffffff", "#ffd23f", "#e0434a", "#ff7eb6"})[i + 1]
  skaters[i + 1] = {group = {{group = {
    {lathe = {0.34, 0.75, 0.32, 1.2, 0.14, 1.75}, steps = 5, turn = {16, 0, 0}, color = coat},
    {ball = 0.26, steps = 3, at = {0, 1.9, 0.55}, color = "#ffd7b0"},
    {lathe = {0.3, 0, 0.24, 0.24, 0, 0.42}, steps = 5, at = {0, 1.96, 0.52}, color = hat},
    {tube = {0.1, 0.12, 0.95, 0.1, 0.14, 0.5, 0.3, 0.14, 0.06, 0.1}, steps = 4, color = "#33476b"},
    {tube = {0.1, -0.1, 0.95, 0, -0.14, 0.7, -0.5, -0.14, 0.45, -1}, steps = 4, color = "#33476b"},
    {tube = {0.08, 0.28, 1.6, 0.4, 0.7, 1.3, 0.2}, steps = 3, color = coat},
    {tube = {0.08, -0.28, 1.6, 0.4, -0.7, 1.4, 0.7}, steps = 3, color = coat},
    {box = {0.05, 0.08, 0.6}, at = {0.14, 0.04, 0.12}, color = "#dfe8f6"}}, at = {7 + i % 2 * 0.9, 0, 0}, turn = {0, 0, 14}}},
    turn = {0, i * -31, 0}}
end
Model "skaters" (skaters)

-- A sledge with a pony before it.
local pony = {{ball = {0.52, 0.58, 1.05}, steps = 6, at = {0, 1.35, 1.9}, color = "#a8683c", dark = "#7a4630"},
  {tube = {0.27, 0, 1.6, 2.7, 0, 2.35, 3.15}, steps = 6, color = "#a8683c"},
  {ball = {0.24, 0.26, 0.46}, steps = 5, at = {0, 2.4, 3.45}, turn = {24, 0, 0}, color = "#b8784a"},
  {ball = {0.1, 0.5, 0.34}, steps = 4, at = {0, 2.2, 2.82}, turn = {-30, 0, 0}, color = "#fff1c9"},
  {tube = {0.1, 0, 1.6, 0.95, 0, 1.3, 0.6, 0, 0.8, 0.6}, steps = 4, color = "#fff1c9"},
  {lathe = {0.55, 0, 0.6, 0.16, 0.55, 0.3}, steps = 9, at = {0, 1.35, 2.45}, turn = {70, 0, 0}, scale = {1, 1, 1.05}, color = "#e0434a"},
  {lathe = {0.1, 0, 0, 0.26}, steps = 4, at = {0.12, 2.6, 3.2}, color = "#a8683c"},
  {lathe = {0.1, 0, 0, 0.26}, steps = 4, at = {-0.12, 2.6, 3.2}, color = "#a8683c"},
  pairOf {{tube = {0.11, 0.3, 1.1, 2.6, 0.3, 0.6, 2.75, 0.3, 0, 2.65}, steps = 4, color = "#8a5434"},
    {tube = {0.11, 0.3, 1.1, 1.2, 0.3, 0.6, 1.05, 0.3, 0, 1.2}, steps = 4, color = "#8a5434"},
    {tube = {0.05, 0.62, 0.7, -0.6, 0.66, 1.2, 2.6}, steps = 3, color = "#7d5236"},
    {tube = {0.07, 0.55, 0.1, -2.6, 0.55, 0.1, -0.4, 0.55, 0.5, 0.1, 0.55, 0.9, -0.1}, steps = 4, color = "#ffd23f"}},
  {prism = {0.75, -0.6, -2.3, -0.6, -0.4, 0.6, -0.4, 0.6, -2.3}, at = {0, 0.35, 0}, color = "#e0434a"},
  {prism = {0.7, -0.65, -2.5, -0.65, -2.2, 0.65, -2.2, 0.65, -2.5}, at = {0, 1.05, 0}, color = "#c22f3c"}, guest(-0.25, 0.9, -1.3, 3),
  guest(0.28, 0.9, -1.8, 4)}
Model "sledge" {{group = pony, at = {11, 0, 0}}}

-- A run for sledges, down along z. They come out of a hut and end in a heap of snow, one behind the other without end.
local run, apart = 57, 19
local slide = {{box = {3.4, 7, run}, at = {0, -3.5, run / 2}, color = "#8fe0f4", dark = "#9fb8dc"},
  {ball = {4.4, 2.6, 3.6}, steps = 5, at = {0, -0.2, run + 2.2}, color = "#ffffff", dark = "#b9cdf2"},
  pairOf {{box = {0.9, 7.7, run}, at = {2, -3.2, run / 2}, color = "#ffffff", dark = "#a9bfe6"}},
  pairOf {{box = {0.4, 3.2, 4}, at = {2, 1.5, 0}, color = "#a86f48", dark = "#7a4c34"}},
  {lathe = {3.9, 2.9, 0, 5.2}, steps = 4, turn = {0, 45, 0}, color = "#ffffff", dark = "#e0434a"},
  {box = {4, 3.2, 0.4}, at = {0, 1.5, -1.9}, color = "#7a4c34"}}
for i = 0, 3 do
  slide[#slide + 1] = {group = {{lathe = {0.1, -1, 0.08, 3.4}, steps = 4, color = "#ffffff"},
    {prism = {0.08, 0, 2.3, 0, 3.3, 1.5, 2.8}, at = {0, 0, 0.04}, turn = {-90, 0, 0},
      color = ({"#e0434a", "#ffd23f", "#2f9f6a", "#3a7fd8"})[i + 1]}}, at = {i % 2 * 5 - 2.5, 0, 10 + i * 11}}
end
Model "sledrun" (slide)
local sledges = {}
for i = 0, 2 do
  sledges[i + 1] = {group = {{box = {0.9, 0.16, 2}, at = {0, 0.3, 0}, color = ({"#e0434a", "#ffd23f", "#3a7fd8"})[i + 1]},
    guest(0, 0.35, -0.4, i + 2), guest(0, 0.35, 0.35, i * 2 + 1)}, at = {0, 0, i * apart}}
end
Model "sledges" (sledges)
Clip "sledging" {length = 1.7, loop = true, nodes = {[""] = {pos = {z = straight {0, 0, 1.7, apart}}}}}
AnimatorController "sledging" {states = {{"Slide", asset ":sledging"}}}

-- Before thin ice, in a drift of snow where the ways part.
Model "thinice" {{ball = {2.5, 1.7, 4.6}, steps = 6, at = {0, -0.1, 0.6}, color = "#ffffff", dark = "#b9cdf2"},
  {lathe = {0.12, -1, 0.1, 3}, steps = 5, color = "#ffffff"}, {prism = {0.12, -1.7, 0, 0, 2.9, 1.7, 0}, at = {0, 2.3, -0.06},
    turn = {-90, 0, 0}, color = "#ffd23f", dark = "#ffd23f", part = 2},
  {tube = {0.1, 0, 2.5, 0.08, 0.3, 2.95, 0.08, -0.16, 3.35, 0.08, 0.16, 3.8, 0.08, 0, 4.3, 0.08}, steps = 4,
    color = palette.ink, dark = palette.ink}}

-- Where it has broken: open water between jagged edges, on which pieces float. Along z it is as long as the leap.
local wide, long = 9.2, 16
Material "openwater" {shader = "Water", texture = asset ":ripples", color = color "#16556f", gloss = 0.5, queue = 2000}
Model "openwater" {{plane = {wide, long}, steps = 4, color = "#ffffff", dark = "#ffffff"}}
-- What the camera sees that follows a kart into it.
local depth = 4
local function inner(size, x, y, z, turn) return {plane = size, at = {x, y, z}, turn = turn, color = "#2f86a8", dark = "#2f86a8"} end
Model "underwater" {inner({wide, long}, 0, -depth, 0, {0, 0, 0}),
  inner({wide, depth}, 0, -depth / 2, -long / 2, {90, 0, 0}),
  inner({wide, depth}, 0, -depth / 2, long / 2, {-90, 0, 0}),
  inner({depth, long}, -wide / 2, -depth / 2, 0, {0, 0, -90}),
  inner({depth, long}, wide / 2, -depth / 2, 0, {0, 0, 90})}
local edge, pieces = {}, chanceFrom(43)
local function plate(x, z, size, turn, tilt)
  return {group = {{prism = {0.22, -size, -size * 0.7, -size * 0.35, size * 0.5, size * 0.2, size, size * 0.95, size * 0.25, size * 0.45,
    -size * 0.85}, color = "#f2fcff", dark = "#7fd0ea"}}, at = {x, 0, z}, turn = {tilt, turn, 0}}
end
for _, side in ipairs {-1, 1} do
  for i = 0, 7 do
    edge[#edge + 1] = plate((i + pieces() * 0.6 - 3.8) * wide / 7.5, side * (long / 2 - pieces() * 0.5), 0.75 + pieces() * 0.5,
      pieces(360), side * -7)
  end
  for i = 0, 10 do
    edge[#edge + 1] = plate(side * (wide / 2 - 0.1 - pieces() * 0.5), (i - 5) * long / 11, 0.7 + pieces() * 0.55,
      pieces(360), 4 - pieces() * 8)
  end
end
Model "brokenedge" (edge)
local floes = {}
for i, at in ipairs {{-2.3, -3.6, 1}, {1.6, -1.8, 1.25}, {-0.9, 1.4, 0.9}, {2.5, 3.2, 0.8}, {-2.6, 4.4, 0.7}} do
  floes[i] = plate(at[1], at[2], at[3], i * 70, 2)
end
Model "floes" (floes)
Clip "bobbing" {length = 4, loop = true,
  nodes = {[""] = {pos = {y = smooth {0, -0.06, 2, 0.08, 4, -0.06}}, turn = {x = smooth {0, -1, 1, 1, 3, -1, 4, -1}}}}}
AnimatorController "bobbing" {states = {{"Bob", asset ":bobbing"}}}

-- What the ice of the tunnel has kept. All of it looks to the left.
local function kept(name, shapes)
  local list = {size = {256, 128}}
  for i, shape in ipairs(shapes) do shape.fill = shape.fill or "#ffffff" shape.soft = 5 list[i] = shape end
  Picture(name)(list)
  Material(name) {shader = "Decal", texture = asset(":" .. name), color = color("#0c3f74", 0.62)}
end
kept("mammoth", {
  {poly = {68, 122, 66, 88, 54, 80, 46, 90, 42, 106, 30, 114, 18, 110, 18, 102, 28, 102, 32, 86, 36, 60, 44, 36, 60, 26, 78, 32, 96, 22,
    126, 18, 164, 26, 196, 42, 212, 66, 216, 122, 192, 122, 188, 92, 150, 90, 112, 94, 94, 92, 92, 122}},
  {pen = {{44, 74, 30, 86, 14, 84, 6, 70}}, width = 6}, {pen = {{214, 60, 224, 78, 222, 92}}, width = 5},
  {circle = {56, 52, 4}, fill = "#000000"}})
kept("whale", {
  {poly = {10, 74, 20, 46, 58, 30, 110, 30, 160, 44, 200, 58, 222, 40, 246, 30, 236, 56, 246, 84, 222, 74, 196, 78, 150, 94, 92, 102,
    40, 98}},
  {poly = {90, 92, 112, 120, 130, 116, 118, 90}}, {circle = {42, 66, 4}, fill = "#000000"}})
kept("oldkart", {{poly = {28, 92, 34, 74, 84, 68, 104, 44, 132, 40, 142, 66, 212, 70, 228, 92}}, {circle = {66, 96, 22}},
  {circle = {188, 96, 22}}, {circle = {118, 30, 15}}, {pen = {{96, 66, 88, 50}}, width = 6}, {circle = {66, 96, 8}, fill = "#000000"},
  {circle = {188, 96, 8}, fill = "#000000"}})
Model "kept" {{plane = {8.4, 4.2}, at = {0, 1.85, 0.62}, turn = {108, 0, 0}, color = "#ffffff", dark = "#ffffff"}}

-- ---- of ice ----

-- Animals that somebody has carved. Clear ice is the seventh of the paints.
local function clear(shape) shape.part, shape.color, shape.dark = 7, shape.color or "#f2fdff", shape.dark or "#6fcfec" return shape end
local foot = {lathe = {2.3, -0.6, 2.1, 0.35, 1.6, 0.5, 0, 0.55}, steps = 10, color = "#ffffff", dark = "#c6d8f6", part = 7}
iceAnimals = {
  swan = {foot, clear {ball = {1.45, 1.05, 2.2}, steps = 5, at = {0, 1.6, -0.1}},
    clear {tube = {0.34, 0, 1.9, 1.5, 0, 3, 2.2, 0, 4.1, 1.9, 0, 4.9, 1.5, 0, 5.2, 1.9}, steps = 5},
    clear {ball = {0.44, 0.4, 0.6}, steps = 4, at = {0, 5.25, 2.05}},
    clear {lathe = {0.2, 0, 0, 0.6}, steps = 4, at = {0, 5.2, 2.5}, turn = {95, 0, 0}, color = "#ffd6a0", dark = "#ffb060"},
    pairOf {clear {ball = {0.3, 1.2, 1.9}, steps = 5, at = {1.35, 2.5, -0.5}, turn = {-22, 8, -16}},
      clear {lathe = {0.4, 0, 0, 1.4}, steps = 4, at = {0.2, 2, -1.8}, turn = {-50, 0, 0}}}},
  bear = {foot, clear {ball = {1.6, 1.9, 1.5}, steps = 5, at = {0, 2.2, -0.1}},
    clear {ball = {1.05, 0.98, 1}, steps = 5, at = {0, 4.5, 0.3}}, clear {ball = {0.46, 0.38, 0.55}, steps = 4, at = {0, 4.25, 1.2}},
    {ball = 0.15, steps = 3, at = {0, 4.4, 1.72}, color = palette.ink, dark = palette.ink, part = 7},
    pairOf {clear {ball = {0.36, 0.36, 0.2}, steps = 4, at = {0.78, 5.35, 0.2}},
      clear {ball = {0.55, 0.5, 0.95}, steps = 4, at = {0.95, 0.95, 1.3}},
      clear {tube = {0.42, 1.3, 3.2, 0.3, 1.55, 2.3, 1, 0.9, 1.9, 1.5}, steps = 5},
      {ball = 0.1, steps = 3, at = {0.36, 4.72, 1.18}, color = palette.ink, dark = palette.ink, part = 7}}},
  hare = {foot, clear {ball = {1.2, 1.5, 1.45}, steps = 5, at = {0, 1.8, -0.2}},
    clear {ball = {0.85, 0.85, 0.9}, steps = 5, at = {0, 3.7, 0.4}}, clear {ball = 0.45, steps = 4, at = {0, 1.3, -1.6}},
    {ball = 0.12, steps = 3, at = {0, 3.7, 1.3}, color = "#ff8fb0", dark = "#ff8fb0", part = 7},
    pairOf {clear {ball = {0.26, 1.25, 0.2}, steps = 5, at = {0.38, 5.2, 0.1}, turn = {-10, 0, -12}},
      clear {ball = {0.45, 0.35, 0.85}, steps = 4, at = {0.7, 0.75, 1.1}},
      {ball = 0.09, steps = 3, at = {0.36, 3.95, 1.16}, color = palette.ink, dark = palette.ink, part = 7}}},
}

-- Icicles under a roof.
local icicles = {}
for i = 0, 8 do
  icicles[i + 1] = {lathe = {0, -1.2 - i * 5 % 7 * 0.34, 0.2 + i % 3 * 0.06, 0.3}, steps = 5,
    at = {i * 0.7 - 2.8, math.abs(i - 4) * -0.22, i * 3 % 5 * 0.3 - 0.6}, color = "#bfeaf8", dark = "#ffffff", part = 2}
end
Model "icicles" (icicles)

-- Crystals that stand at a wall and lean into the road.
for kind = 0, 2 do
  local list = {}
  for i = 0, 4 do
    local high, hue = 1.3 + (i * 7 + kind * 5) % 6 * 0.42, ({"#7fe0fa", "#b8f2ff", "#5cc6f2"})[(i + kind) % 3 + 1]
    list[i + 1] = {lathe = {0.24, 0, 0.32, high * 0.75, 0, high}, steps = 5, at = {i * 0.5 - 1, 0, i % 2 * 0.22},
      turn = {6 + i * 5 % 14, i * 40, (2 - i) * 11}, color = hue, dark = "#2f8fd0", part = 2}
  end
  Model("crystals" .. kind)(list)
end

-- A waterfall, as the frost has caught it, with a tunnel's mouth in it. It looks towards +z and leans on a cliff.
local fall, more = {}, chanceFrom(31)
local from, to, high, open = -13, 26, 25, 12
local function isOpen(x) return math.abs(x) < open end
local function side(x) return math.abs(x * 2 - from - to) / (to - from) end
local function column(x, z, low, top, thick, dark)
  local ledge = low + (top - low) * (0.45 + more() * 0.15)
  fall[#fall + 1] = {lathe = {low > 1 and 0 or thick * 1.5, low, thick * (0.75 + more() * 0.3), low + 2.4, thick * 0.7, ledge - 1.2,
    thick * 1.15, ledge, thick * 0.75, ledge + 1.6, thick, top, 0, top + 0.8},
    steps = 5, at = {x, 0, z}, color = "#ffffff", dark = dark, part = 2}
end
-- Rock behind it, with snow on top.
for x = from + 2.4, to - 2, 4.2 do
  local top = high + 0.5 - side(x) ^ 2 * 4 + more() * 3
  fall[#fall + 1] = {lathe = {3.4, isOpen(x) and 13 or -3, 3.2, top * 0.72, 2.5, top, 0, top + 1.6}, steps = 5, at = {x, 0, -2.8},
    turn = {0, x * 31, 0}, color = "#ffffff", dark = "#6f82ae"}
end
for x = from, to, 1.25 do
  local top = high - side(x) ^ 2 * 5 + more() * 1.4
  column(x, 1 - side(x), isOpen(x) and 10.6 - (x / open) ^ 2 * 2 - more() * 3 or -1, top,
    0.8 + more() * 0.25, ({"#3fa8e0", "#62c4ee", "#8adcf6"})[math.floor(x * 3) % 3 + 1])
  if not isOpen(x) and more() < 0.6 then column(x + 0.5, 2.6 - side(x), -1, top * (0.3 + more() * 0.25), 0.95, "#56b8e6") end
end
for x = from, to, 2.3 do
  if not isOpen(x) then
    fall[#fall + 1] = {ball = {1.9, 0.9 + more() * 0.7, 1.6}, steps = 4, at = {x, 0, 4 - side(x) * 1.5},
      color = "#ffffff", dark = "#8fd4f0"}
  end
end
Model "icefall" (fall)

-- Behind the frozen waterfall: its columns, between which the sun shines into the tunnel.
local curtain = {}
for i = 0, 8 do
  local thick, z = 0.25 + i * 4 % 5 * 0.045, (i - 4) * 0.54
  curtain[#curtain + 1] = {lathe = {thick * 1.7, -0.3, thick * 1.1, 0.5, thick * 0.8, 1.6 + i % 3 * 0.5, thick * 1.15, 2.1 + i % 3 * 0.5,
    thick * 0.85, 4.8}, steps = 5, at = {i * 3 % 4 * 0.06, 0, z}, turn = {0, i * 25, 3}, color = "#a8d8f4",
    dark = ({"#3f9fd8", "#55b4e4", "#2f8ccc"})[i % 3 + 1]}
  if i % 2 == 1 then
    curtain[#curtain + 1] = {lathe = {0.05, 0.2, 0.08, 2.4, 0.03, 4.8}, steps = 3, at = {-0.08, 0, z + 0.27}, turn = {0, 0, 3},
      color = "#c4ecfc", dark = "#9ed6f4", part = 2}
  end
end
Model "curtain" (curtain)

-- A castle of ice. Its towers are blocks, each of which is turned a little further than the one below, like the horn of a
-- narwhal; in some there is light. The road leads through its gate, and what is to the right of it stands on the lake.
Material "carved" {shader = "Lit", gloss = 0.75}
local castle = {}
local function add(shape) castle[#castle + 1] = shape end
local function horn(x, z, wide, high, foot)
  local tall = 2.3
  local blocks, from = math.floor(high / tall), foot or -2
  for i = 0, blocks - 1 do
    local part = i / blocks
    local half, hue = wide * (1 - part * part * 0.78 - part * 0.12), ({"#e9fbff", "#c4effb", "#d8f5fd"})[i % 3 + 1]
    add {prism = {tall, -half, -half, -half, half, half, half, half, -half}, at = {x, from + i * tall, z}, turn = {0, i * 13, 0},
      color = hue, dark = "#74c4ea"}
    if i % 3 == 2 and i < blocks - 4 then
      for _, yaw in ipairs {0, 180} do
        add {group = {{lathe = {half * 0.22, 0.02, 0, 0.1}, steps = 6, at = {0, 1.15, half}, turn = {90, 0, 0}, scale = {1, 1, 1.7},
          color = "#ffe9a0", dark = "#ffc85a", part = 2}}, at = {x, from + i * tall, z}, turn = {0, i * 13 + yaw, 0}}
      end
    end
  end
  add {lathe = {0.14, 0, 0, 2.2}, steps = 5, at = {x, from + blocks * tall - 0.2, z}, color = "#ffffff", dark = "#c4effb"}
end
for _, side in ipairs {-1, 1} do horn(side * 12.9, 0, 2.8, 25) end
for i = 0, 11 do
  local a = 20 + i * 140 / 11
  -- Neighbours overlap, so every other block stands out a little.
  add {box = {2, 2.5, 3.4 + i % 2 * 0.1}, at = {math.cos(math.rad(a)) * 10.2, 1.4 + math.sin(math.rad(a)) * 9.4, 0}, turn = {0, 0, a},
    color = i % 2 == 0 and "#f4fdff" or "#c4effb", dark = "#8fd8f2"}
end
for i = -6, 6 do
  add {lathe = {0, -0.9 - i * i % 5 * 0.35, 0.24, 0.5}, steps = 5, at = {i * 1.2, 1.2 + math.sqrt(1 - (i / 9.4) ^ 2) * 8.4, 0.2},
    color = "#bfeaf8", dark = "#ffffff", part = 2}
end
for k = 0, 5 do  -- a crystal over the gate, seen from both sides
  add {group = {{box = {0.34, 2.1, 0.5}, at = {0, 1.05, 0}, color = "#ffffff", dark = "#ffffff", part = 2},
    pairOf {{box = {0.26, 0.95, 0.5}, at = {0.34, 1.5, 0}, turn = {0, 0, -45}, color = "#ffffff", dark = "#ffffff", part = 2}}},
    at = {0, 13.7, 0}, turn = {0, 0, k * 60}}
end
horn(27, 4, 4.6, 38, -6) horn(20, 13, 2.5, 22, -6) horn(36, -3, 2.8, 24, -6) horn(34, 13, 2.2, 17, -6)
-- Walls between them.
for _, wall in ipairs {{15, 0, 24, 3}, {31, 3, 36, -2}, {28, 8, 33, 13}, {21, 12, 25, 7}} do
  local dx, dz = wall[3] - wall[1], wall[4] - wall[2]
  local length, yaw = math.sqrt(dx * dx + dz * dz), math.deg(math.atan2(-dz, dx))
  add {box = {length, 12, 1.6}, at = {(wall[1] + wall[3]) / 2, 0, (wall[2] + wall[4]) / 2}, turn = {0, yaw, 0},
    color = "#e9fbff", dark = "#74c4ea"}
  for i = 0.5, length / 2 do
    add {group = {{box = {1.1, 1.2, 1.7}, at = {i * 2 - length / 2 - 0.2, 6.4, 0}, color = "#ffffff", dark = "#d8f5fd"}},
      at = {(wall[1] + wall[3]) / 2, 0, (wall[2] + wall[4]) / 2}, turn = {0, yaw, 0}}
  end
end
Model "castle" (castle)

-- What closes the view.
Model "snowpeak" {{lathe = {95, 0, 62, 46}, steps = 7, color = "#7f97d4", dark = "#9fb2e2"},
  {lathe = {62, 46, 30, 84}, steps = 7, color = "#c9d8f6", dark = "#7f97d4"},
  {lathe = {30, 84, 0, 112}, steps = 7, color = "#ffffff", dark = "#dfe8fb"}}
