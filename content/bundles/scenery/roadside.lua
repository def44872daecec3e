-- What stands close to the road on every course: people, bunting, stalls, flowers, and arches over it. All of it looks at
-- the road, towards +z, and has a foot that reaches down a bank.
local tints = {"#ff6f61", "#ffd23f", "#46b6f2", "#3fd0a4", "#8e5bd0", "#ffffff", "#ff8fb0"}
local function tint(i) return tints[i % #tints + 1] end

-- Whoever stands in the crowd is 1.2 metres wide: each jumps when he likes.
local function fan(i, x, z, high)
  local shirt, skin = tint(i * 3 + 1), ({"#ffd7b0", "#c98a5c", "#f2b98a"})[i % 3 + 1]
  local list = {{lathe = {0.3, 0, 0.34, 0.75, 0.16, 1.05}, steps = 5, at = {x, 0, z}, color = shirt, part = 5},
    {ball = 0.25, steps = 3, at = {x, 1.25, z}, color = skin, dark = skin, part = 5},
    {lathe = {0.28, 0, 0, 0.24}, steps = 5, at = {x, 1.32, z}, color = tint(i * 5), part = 5}}
  for _, side in ipairs {-1, 1} do
    if high or side > 0 then list[#list + 1] = {lathe = {0.09, 0, 0.08, 0.75}, steps = 3, at = {x + side * 0.26, 0.8, z}, turn = {0, 0, side * -28}, color = skin, part = 5} end
  end
  return {group = list}
end
for kind = 0, 1 do
  local crowd = {{prism = {2.4, -3.2, -1.5, -3.2, 0.9, 3.2, 0.9, 3.2, -1.5}, at = {0, -1.9, 0}, color = "#f2f4f8", dark = "#8f9bb5"}}
  for i = 0, 4 do
    local who = fan(i + kind * 4, -2.4 + i * 1.2, i % 2 * -0.7, (i + kind) % 2 == 0)
    who.at = {0, 0.5, 0}
    crowd[#crowd + 1] = who
  end
  for i = 0, 1 do
    local x = -2.1 + i * 3.6 + kind * 0.6
    crowd[#crowd + 1] = {lathe = {0.04, 0, 0.04, 2.1}, steps = 3, at = {x, 1, 0.2}, color = "#ffffff"}
    crowd[#crowd + 1] = {plane = {1.3, 0.8}, steps = 2, at = {x + 0.65, 2.7, 0.2}, turn = {-90, 0, 0}, color = tint(i + kind * 3), dark = tint(i + kind * 3), part = 4}
  end
  Model("fans" .. kind)(crowd)
end

-- Flags on a string, and the two poles that carry it.
local bunting, cord = {}, {0.035}
local function sag(x) return 2.5 + 0.9 * (x / 6) ^ 2 end
for i = -3, 3 do for _, n in ipairs {i * 2, sag(i * 2), 0} do cord[#cord + 1] = n end end
bunting[1] = {tube = cord, steps = 3, color = "#ffffff"}
bunting[2] = {lathe = {0.09, -1.6, 0.07, 3.5}, steps = 4, at = {-6, 0, 0}, color = "#ffffff"}
bunting[3] = {ball = 0.17, steps = 3, at = {-6, 3.55, 0}, color = "#ffd23f"}
for i = 0, 10 do
  local x = i * 1.08 - 5.4
  bunting[#bunting + 1] = {group = {{plane = {0.8, 0.7}, at = {0, -0.4, 0}, turn = {0, 0, -90}, color = tint(i), dark = tint(i), part = 4}}, at = {x, sag(x), 0}, turn = {0, 90, 0}}
end
Model "bunting" (bunting)

-- A stall with a striped roof and fruit.
local stall = {{prism = {2.6, -1.7, -0.6, -1.7, 0.5, 1.7, 0.5, 1.7, -0.6}, at = {0, -1.6, 0}, color = "#ffffff", dark = "#9fc9d8"},
  {plane = {3.4, 0.5}, at = {0, 0.62, 0.52}, turn = {90, 0, 0}, color = "#ff6f61", dark = "#ff6f61"}}
for i = 0, 5 do
  stall[#stall + 1] = {prism = {0.1, 0, -1, 0, 1.3, 0.7, 1.3, 0.7, -1}, at = {-2.1 + i * 0.7, 2.65, 0}, turn = {14, 0, 0}, color = i % 2 == 0 and "#ff6f61" or "#ffffff", dark = i % 2 == 0 and "#e0564c" or "#dfe8f0"}
  stall[#stall + 1] = {ball = 0.24, steps = 3, at = {-1.35 + i * 0.54, 1.15, 0.15}, color = ({"#ff9f1c", "#ffd23f", "#7ccf55"})[i % 3 + 1]}
end
for _, x in ipairs {-1.85, 1.85} do stall[#stall + 1] = {lathe = {0.07, -1.5, 0.07, 2.7}, steps = 4, at = {x, 0, 0.5}, color = "#ffffff"} end
stall[#stall + 1] = {group = {fan(2, 0, -0.9)}, at = {0, 0.5, 0}}
Model "stall" (stall)

-- Bushes in flower.
local bed = {}
for i, at in ipairs {{-1.2, 0, 0, 0.75}, {0, 0.1, 0.2, 0.95}, {1.25, -0.05, -0.1, 0.8}} do
  bed[#bed + 1] = {ball = {at[4] * 1.1, at[4] * 0.9, at[4]}, steps = 3, at = {at[1], at[2], at[3]}, color = "#7ccf55", dark = "#3f9a4f"}
  for k = 0, 2 do
    local a, hue = k * 2.1 + i, ({"#ff6fa8", "#ffd23f", "#ffffff"})[(i + k) % 3 + 1]
    bed[#bed + 1] = {lathe = {0.26, 0, 0, 0.16}, steps = 4, at = {at[1] + math.cos(a) * at[4] * 0.7, at[2] + at[4] * 0.62, at[3] + math.sin(a) * at[4] * 0.62}, color = hue, dark = hue, part = 2}
  end
end
Model "flowers" (bed)

-- Short posts right behind the wall: they rush by.
Model "marker" {{prism = {2.5, -0.1, -0.1, -0.1, 0.1, 0.1, 0.1, 0.1, -0.1}, at = {0, -1, 0}, color = "#ffffff", dark = "#c9d6e6"},
  {prism = {0.3, -0.12, -0.12, -0.12, 0.12, 0.12, 0.12, 0.12, -0.12}, at = {0, 1.1, 0}, color = "#ff5f58", dark = "#ff5f58", part = 2}}

-- An arch of air over the road, in stripes.
local function Arch(name, one, other, glow)
  local list, n = {}, 14
  for i = 0, n - 1 do
    local path = {0.75}
    for k = 0, 1 do
      local a = (i + k) / n * math.pi
      for _, v in ipairs {-math.cos(a) * 11.9, -1 + math.sin(a) ^ 0.7 * 9, 0} do path[#path + 1] = v end
    end
    list[i + 1] = {tube = path, steps = 7, color = i % 2 == 0 and one or other, part = glow and i % 2 == 0 and 2 or nil}
  end
  Model(name)(list)
end
Arch("bayarch", "#ff6f61", "#ffffff")
Arch("nightarch", "#ffc85a", "#6a5fb8", true)

-- ---- landmarks: as high as a house, each bend has its own ----

local scoops = {{lathe = {0, -1, 2.1, 6.2, 2.5, 6.2, 2.5, 6.8}, steps = 9, color = "#f0b56a", dark = "#c27f3f"}}
for i, ball in ipairs {{-1.1, 7.6, 0, "#ff8fb0"}, {1.1, 7.7, 0.2, "#fff1c9"}, {0, 9.4, 0, "#8fe0d6"}} do
  scoops[i + 1] = {ball = 1.9, steps = 6, at = {ball[1], ball[2], ball[3]}, color = ball[4]}
end
scoops[5] = {ball = 0.55, steps = 5, at = {0, 11.5, 0}, color = "#f2384a"}
Model "sundae" (scoops)
Model "duck" {{ball = {3.4, 2.4, 4}, steps = 7, at = {0, 1.6, 0}, color = "#ffd93f", dark = "#f0a92a"}, {ball = 2, steps = 7, at = {0, 5.2, 2}, color = "#ffe04f", dark = "#f5b833"},
  {ball = {0.9, 0.35, 1}, steps = 5, at = {0, 4.9, 4}, color = "#ff7a2f"}, {lathe = {1.5, 0, 0, 2.2}, steps = 6, at = {0, 2.4, -3}, turn = {-50, 0, 0}, color = "#ffd93f"},
  pairOf {{ball = 0.32, steps = 4, at = {0.85, 5.8, 3.6}, color = "#22314f", dark = "#22314f"}, {ball = {0.6, 1.1, 2}, steps = 5, at = {3.1, 2.2, -0.4}, color = "#ffe66b", dark = "#f0a92a"}}}
local pine = {{ball = {2.3, 3.3, 2.3}, steps = 8, at = {0, 3, 0}, color = "#ffb838", dark = "#d97f2a"}}
for i = 0, 6 do pine[#pine + 1] = {group = {{lathe = {0.6, 0, 0, 3.4}, steps = 3, turn = {i == 0 and 0 or 34, 0, 0}, scale = {1, 1, 0.4}, color = "#8ddb58", dark = "#3f9a4f"}}, at = {0, 5.8, 0}, turn = {0, i * 60, 0}} end
Model "pineapple" (pine)
local board = {}
for i, hue in ipairs {"#2ec4c6", "#ff6f61", "#ffd23f"} do
  board[i] = {group = {{ball = {1.3, 5, 0.3}, steps = 6, at = {0, 4.4, 0}, color = hue, dark = hue}, {ball = {0.3, 4.6, 0.36}, steps = 4, at = {0, 4.4, 0}, color = "#ffffff", dark = "#ffffff"}}, at = {i * 2.6 - 5.2, 0, -math.abs(i - 2) * 0.5}, turn = {0, 0, 14 - i * 7}}
end
Model "bigboards" (board)

-- At night they shine: mushrooms, lanterns of paper, and an owl.
local caps = {}
for i, m in ipairs {{0, 0, 1, "#ff7a6a"}, {3, 1, 0.62, "#ffb04f"}, {-2.7, 1.4, 0.5, "#c98cff"}} do
  caps[i] = {group = {{lathe = {0.9, -1, 0.6, 4.4}, steps = 7, color = "#fff1d6", dark = "#8f7fae"}, {lathe = {3, 4, 2.5, 5.4, 1.3, 6.5, 0, 6.9}, steps = 9, color = m[4], dark = "#a8486e", part = 2},
    {ball = {0.5, 0.2, 0.5}, steps = 4, at = {1.1, 6.35, 1.1}, color = "#fff6df", dark = "#fff6df", part = 2}, {ball = {0.45, 0.3, 0.45}, steps = 4, at = {-1.2, 5.9, 1.6}, color = "#fff6df", dark = "#fff6df", part = 2}}, at = {m[1], 0, m[2]}, scale = m[3]}
end
Model "mushrooms" (caps)
local paper = {{lathe = {0.16, -1, 0.12, 9}, steps = 5, color = "#6e4a44"}, {tube = {0.1, -3, 8.6, 0, 0, 9, 0, 3, 8.6, 0}, steps = 4, color = "#6e4a44"}}
for i, hue in ipairs {"#ff8f5a", "#ffd86b", "#ff6f8f"} do
  paper[#paper + 1] = {ball = {1.25, 1.6, 1.25}, steps = 6, at = {i * 2.9 - 5.8, i == 2 and 5.9 or 6.6, 0.4}, color = hue, dark = "#ffb04f", part = 2}
end
Model "paperlamps" (paper)
Model "bigowl" {{ball = {2.6, 3.6, 2.3}, steps = 8, at = {0, 3, 0}, color = "#b98a6a", dark = "#6a4a52"}, {ball = {1.8, 2.3, 0.8}, steps = 6, at = {0, 2.6, 1.75}, color = "#f0d2a4", dark = "#b98f7a"},
  {lathe = {0.4, 0, 0, 1}, steps = 5, at = {0, 4.6, 2.3}, turn = {130, 0, 0}, color = "#ffb648"},
  pairOf {{ball = {0.95, 0.95, 0.4}, steps = 6, at = {0.95, 5.1, 1.75}, color = "#ffe27a", dark = "#ffc04e", part = 2}, {ball = {0.42, 0.42, 0.2}, steps = 5, at = {0.85, 5.1, 2.1}, color = "#141c3a", dark = "#141c3a", part = 2},
    {lathe = {0.7, 0, 0, 1.7}, steps = 5, at = {1.5, 6, 0.4}, turn = {0, 0, -24}, color = "#8a6252"}, {ball = {0.6, 2.3, 1.5}, steps = 5, at = {2.5, 2.8, 0}, color = "#8a6252", dark = "#553a48"}}}
