-- What stands beside Palm Bay.

-- Water with ripples; its own colours come with the course.
local ripples, chance = {size = {256, 256}, back = "#e9f3f6"}, chanceFrom(11)
for _ = 1, 46 do
  local x, y, wide, high = chance(256), chance(256), 9 + chance(16), 2 + chance(20) / 10
  for _, dx in ipairs {-256, 0, 256} do
    for _, dy in ipairs {-256, 0, 256} do
      if math.abs(x + dx - 128) < 180 and math.abs(y + dy - 128) < 180 then
        ripples[#ripples + 1] = {poly = {x + dx - wide, y + dy, x + dx - wide / 2, y + dy + high, x + dx + wide / 2, y + dy + high,
          x + dx + wide, y + dy, x + dx + wide / 2,
            y + dy - high / 3, x + dx - wide / 2, y + dy - high / 3},
          fill = "#ffffff", alpha = 0.9, soft = 2}
      end
    end
  end
end
Tile "ripples" (ripples)
Material "bay" {shader = "Water", texture = asset ":ripples", gloss = 0.4, queue = 2000}  -- one does not see through

-- Leaves are flat cones with three sides: an inner one that rises, an outer one that hangs.
local leaves = {}
for i = 1, 6 do
  local bend = 6 + i * 7 % 3 * 11
  local rise, reach = math.rad(12 - bend * 0.4), 1.5
  local begin = reach - 0.12  -- within the inner part: from above one would see a gap where the leaf bends
  leaves[i] = {group = {
    {lathe = {0.12, 0, 0.62, reach}, steps = 3, turn = {78 + bend * 0.4, 0, 0}, scale = {1, 1, 0.22}, color = "#7ccf55", dark = "#57b04c"},
    {lathe = {0.62, 0, 0, 2.1}, steps = 3, at = {0, math.sin(rise) * begin, math.cos(rise) * begin},
      turn = {112 + bend, 0, 0}, scale = {1, 1, 0.22},
      color = "#b4e866", dark = "#7ccf55"},
  }, turn = {0, i * 60, 0}}
end
Model "baypalm" {
  {tube = {0.25, 0, -0.6, 0, 0.3, 3.2, 0, 0.85, 5.9, 0}, steps = 4, color = "#d9ab74", dark = "#a0714a"},
  {group = leaves, at = {0.85, 5.85, 0}},
}
local crown = {}
for i = 1, 6 do
  crown[i] = {lathe = {0.75, 0, 0, 2.9}, steps = 3, turn = {100 + i % 2 * 16, i * 60, 0}, scale = {1, 1, 0.25},
    color = "#a5e05c", dark = "#6cc352"}
end
Model "farpalm" {{tube = {0.22, 0, -0.6, 0, 0.5, 5.4, 0}, steps = 3, color = "#d0a06c", dark = "#9a6d48"},
  {group = crown, at = {0.5, 5.5, 0}}}
Model "bayrock" {{ball = {1.4, 1, 1.1}, steps = 3, color = "#d8c3a5", dark = "#94806f"},
  {ball = {0.8, 0.6, 0.9}, steps = 3, at = {1.2, -0.1, 0.5}, color = "#cbb497", dark = "#8a7768"}}
Model "parasol" {
  {lathe = {0.07, 0, 0.05, 2.6}, steps = 4, color = "#ffffff"},
  {lathe = {1.9, 2.1, 1, 2.65}, steps = 8, color = "#ff6f61", dark = "#ff6f61", part = 2},
  {lathe = {1, 2.65, 0, 3.05}, steps = 8, color = "#ffffff", dark = "#ffe9e2", part = 2},
  {plane = {1, 2.2}, at = {1.5, 0.22, 0}, turn = {3, 8, 0}, color = "#ffd23f", dark = "#ffd23f", part = 2},
  {plane = {1, 2.2}, at = {-1.5, 0.22, 0.3}, turn = {-3, -14, 0}, color = "#2ec4c6", dark = "#2ec4c6", part = 2},
}
for i, driver in ipairs(kartDrivers) do
  Model("pennant" .. i - 1) {FlagPole {0.07, -0.5, 0.05, 4.6}, Flag(driver, {2, 1.2}, {at = {1.04, 3.9, 0}})}
end

local boards = {}
for i, tint in ipairs {"#ffd23f", "#2ec4c6", "#ff8fb0"} do
  boards[i] = {group = {{ball = {0.42, 1.75, 0.1}, steps = 3, at = {0, 1.5, 0}, color = tint, dark = tint, part = 2},
    {ball = {0.1, 1.6, 0.12}, steps = 2, at = {0, 1.5, 0}, color = "#ffffff", dark = "#ffffff", part = 2}},
    at = {i * 1.05 - 2.1, -0.2, i % 2 * 0.3}, turn = {-8, i * 12 - 24, i * 7 - 14}}
end
Model "surfboards" (boards)

-- A shell as high as a house, with its pearl.
local shell = {{ball = 0.95, steps = 6, at = {0.3, 1.3, 1.2}, color = "#ffffff", dark = "#d9d2f2"}}
for i = -4, 4 do
  local high, tint, shade = 4.5 - math.abs(i) * 0.12, "#fff0e2", "#f2c9b8"
  if i % 2 == 0 then tint, shade = "#ff9db4", "#e8708f" end
  shell[#shell + 1] = {lathe = {0.1, 0, 0.92, high, 0.62, high + 0.8, 0, high + 1.1}, steps = 6, at = {0, 0.2, 0},
    turn = {-12, 0, i * -17}, scale = {1, 1, 0.5}, color = tint, dark = shade}
end
shell[#shell + 1] = pairOf {{ball = {0.9, 0.5, 0.4}, steps = 4, at = {0.85, 0.35, 0.1}, color = "#ff9db4", dark = "#e8708f"}}
Model "shell" (shell)

-- ---- the harbour ----

-- A house looks towards +z. `awning` is its second colour.
local function house(wall, roof, awning, floors)
  local high = 2.2 + floors * 2.2
  local parts = {
    {prism = {high + 3, -2.4, -2.2, -2.4, 2.2, 2.4, 2.2, 2.4, -2.2}, at = {0, -3, 0}, color = wall, dark = "#b9a596"},
    {prism = {5.2, -2.8, 0, 0, 1.7, 2.8, 0}, at = {0, high, -2.6}, turn = {90, 0, 0}, scale = {1, 1, -1}, color = roof, dark = "#ff8a60"},
    {plane = {1.1, 2}, at = {-1.2, 1, 2.23}, turn = {90, 0, 0}, color = "#3f6f8f", dark = "#3f6f8f"},
  }
  for floor = 0, floors do
    for _, x in ipairs(floor == 0 and {0.9} or {-1.2, 1.2}) do
      parts[#parts + 1] = {plane = {floor == 0 and 1.7 or 1, 1.1}, at = {x, 1.3 + floor * 2.2, 2.23}, turn = {90, 0, 0},
        color = "#5fa8c9", dark = "#5fa8c9"}
    end
    for _, side in ipairs {-1, 1} do
      parts[#parts + 1] = {plane = {1, 1.1}, at = {side * 2.43, 1.3 + floor * 2.2, 0}, turn = {90, side * 90, 0},
        color = "#5fa8c9", dark = "#5fa8c9"}
    end
  end
  for i = 0, 3 do
    parts[#parts + 1] = {plane = {1.15, 1.6}, at = {-1.72 + i * 1.15, 2.1, 2.9}, turn = {24, 0, 0},
      color = i % 2 == 0 and awning or "#ffffff",
      dark = i % 2 == 0 and awning or "#ffffff"}
  end
  return parts
end
local walls = {"#ffe0a3", "#ff9f8c", "#8fe0d6", "#ffffff", "#ffc2d1", "#a8d8ff", "#ffd27a"}
local village = {}
for row, place in ipairs {{27, -35, 125, 8}, {18, -25, 112, 6}, {7, 0, 100, 2}} do
  for i = 0, place[4] - 1 do
    local turn = math.rad(place[2] + (place[3] - place[2]) * i / math.max(place[4] - 1, 1))
    local x, z = -82 + math.cos(-turn) * place[1], 84 + math.sin(-turn) * place[1]
    local n = row * 3 + i
    village[#village + 1] = {group = house(walls[n % 7 + 1], n % 3 == 0 and "#ffa06e" or "#ff8a60",
        ({"#ff6f61", "#2ec4c6", "#ffc93c"})[n % 3 + 1], (n * 5 + row) % 3 == 0 and 1 or row > 1 and 1 or 0),
      at = {x, groundAt("palm_bay", x, z) or 2, z}, turn = {0, 90 + math.deg(turn), 0}, scale = 1.15}
  end
end
Model "village" (village)

local tower = {
  {lathe = {3.4, -2, 3.1, 1.2}, steps = 9, color = "#e9d8bf", dark = "#a8937f"},
}
for i = 0, 4 do
  tower[#tower + 1] = {lathe = {2.3 - i * 0.22, 1.2 + i * 2.6, 2.08 - i * 0.22, 3.8 + i * 2.6}, steps = 9,
    color = i % 2 == 0 and "#ffffff" or "#ff5a52",
    dark = i % 2 == 0 and "#dbe7f2" or "#e04a44"}
end
for _, part in ipairs {
  {lathe = {1.2, 14.2, 1.8, 14.2, 1.8, 14.6, 1, 14.6}, steps = 9, color = "#33476b"},
  {lathe = {0.95, 14.6, 0.95, 16.3}, steps = 9, color = "#fff1b0", dark = "#ffe27a"},
  {lathe = {1.5, 16.3, 0, 17.8}, steps = 9, color = "#ff5a52", dark = "#d9443f"},
  {plane = {1.2, 2}, at = {0, 2.3, 2.3}, turn = {85, 0, 0}, color = "#33476b", dark = "#33476b"},
} do tower[#tower + 1] = part end
Model "lighthouse" (tower)

-- A pier leads along +z from the shore.
local pier = {}
for i = 0, 9 do
  pier[#pier + 1] = {
    prism = {0.18, -1.6, 0, -1.6, 3.6, 1.6, 3.6, 1.6, 0}, at = {0, 1.1, i * 3.8},
    color = ({"#e8b883", "#d8a470", "#e0ae7a"})[i % 3 + 1], dark = "#a97a52"
  }
end
for i = 0, 6 do
  for _, x in ipairs {-1.5, 1.5} do
    pier[#pier + 1] = {lathe = {0.2, -3, 0.2, 2.1}, steps = 5, at = {x, 0, 1 + i * 6}, color = "#c98f5f", dark = "#7d5236"}
  end
end
pier[#pier + 1] = {prism = {0.18, -4.5, 0, -4.5, 4, 4.5, 4, 4.5, 0}, at = {0, 1.1, 38}, color = "#e8b883", dark = "#a97a52"}
Model "pier" (pier)

local function boat(hull, trim, sail)
  local parts = {
    {ball = {1.15, 0.95, 3}, steps = 3, at = {0, 0.35, 0}, color = hull, dark = trim},
    {prism = {0.12, -0.8, -1.9, -0.95, 0, -0.55, 1.7, 0, 2.6, 0.55, 1.7, 0.95, 0, 0.8, -1.9}, at = {0, 1.1, 0}, color = "#f0cfa0"},
  }
  if sail then
    parts[#parts + 1] = {lathe = {0.08, 1, 0.05, 7.4}, steps = 4, at = {0, 0, 0.4}, color = "#d9ab74"}
    parts[#parts + 1] = {prism = {0.05, 0, 0, 0, 5.4, -2.6, 0}, at = {0.03, 1.8, 0.2}, turn = {-90, -90, 0},
      color = sail, dark = sail, part = 2}
    parts[#parts + 1] = {prism = {0.05, 0, 0, 0, 4.4, 1.9, 0}, at = {0.03, 1.8, 0.6}, turn = {-90, -90, 0}, color = "#ffffff",
      dark = "#ffffff", part = 2}
  else
    -- A cabin with windows all round, a roof and a funnel.
    parts[#parts + 1] = {box = {1.3, 1.25, 1.7}, at = {0, 1.75, -0.3}, color = "#fff1d8", dark = "#d8b890"}
    parts[#parts + 1] = {box = {1.34, 0.4, 1.2}, at = {0, 1.95, -0.3}, color = "#2f6f96", dark = "#24506e"}
    parts[#parts + 1] = {box = {0.9, 0.4, 1.74}, at = {0, 1.95, -0.3}, color = "#2f6f96", dark = "#24506e"}
    parts[#parts + 1] = {box = {1.6, 0.14, 2}, at = {0, 2.42, -0.3}, color = "#2ec4c6", dark = "#1f8f96"}
    parts[#parts + 1] = {lathe = {0.16, 2.4, 0.16, 3.1, 0, 3.1}, steps = 6, at = {0, 0, -0.9}, color = "#ffffff", dark = "#f2545b"}
  end
  return parts
end
Model "sailboat" (boat("#ffffff", "#2ec4c6", "#ff6f61"))
Model "fisher" (boat("#ff6f61", "#ffffff"))

-- ---- in the air and far away ----

local gull = {}
for _, side in ipairs {-1, 1} do
  gull[#gull + 1] = {prism = {0.05, 0, -0.3, 0, 0.3, side * 1.1, 0.1}, turn = {0, 0, side * 24}, color = "#ffffff",
    dark = "#ffffff", part = 2}
  gull[#gull + 1] = {
    prism = {0.05, 0, -0.2, 0, 0.2, side * 1, -0.3}, at = {side * 0.75, 0.33, 0.05}, turn = {0, 0, side * -12}, color = "#dfe8f2",
    dark = "#dfe8f2", part = 2
  }
end
Model "gull" (gull)
local balloon = {{prism = {1.5, -1, -1, -1, 1, 1, 1, 1, -1}, at = {0, -7.6, 0}, color = "#c98f5f"}}
for i, ring in ipairs {
  {1, -5.2, 3.6, -2.6, "#ffffff"}, {3.6, -2.6, 5, 0.6, "#ff6f61"}, {5, 0.6, 4.7, 3.2, "#ffd23f"}, {4.7, 3.2, 2.9, 5.4, "#2ec4c6"},
  {2.9, 5.4, 0, 6.3, "#ffffff"}
} do
  balloon[i + 1] = {lathe = {ring[1], ring[2], ring[3], ring[4]}, steps = 10, color = ring[5], dark = ring[5]}
end
Model "balloon" (balloon)

for k = 0, 1 do
  local puffs = {}
  for i, p in ipairs(k == 0 and {{-26, 0, 13}, {-10, 5, 18}, {8, 8, 20}, {25, 2, 14}, {38, -1, 8}} or {{-18, 0, 11},
      {0, 4, 16}, {17, 0, 12}}) do
    puffs[i] = {ball = {p[3], p[3] * 0.62, p[3] * 0.7}, steps = 4, at = {p[1], p[2], 0}, color = "#ffffff", dark = "#cfe2f5"}
  end
  Model("cloud" .. k)(puffs)
end
Model "isle" {
  {lathe = {62, 0, 46, 12, 26, 30, 8, 40, 0, 42}, steps = 8, color = "#7fc27a", dark = "#4d9a72"},
  {lathe = {40, 0, 30, 9, 14, 19, 0, 23}, steps = 7, at = {52, 0, 14}, color = "#8ccb7c", dark = "#55a176"},
  {lathe = {70, 0, 60, 2.6}, steps = 8, color = "#f3d9a0", dark = "#e8c98a"},
}
