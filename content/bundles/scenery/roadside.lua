-- What stands beside the road of any course, and over it. All of it looks at the road, towards +z, and has a foot that
-- reaches down a bank.
local tints = {"#ff6f61", "#ffd23f", "#46b6f2", "#3fd0a4", "#8e5bd0", "#ffffff", "#ff8fb0"}
local function tint(i) return tints[i % #tints + 1] end

-- People look along z and turn to whoever comes by, for which each stands on a whole metre; see the shader Crowd. Far away a
-- simple shape will do.
function Spectator(x, y, z, i, armsUp, isFar)
  local shirt, skin = tint(i * 3 + 1), ({"#ffd7b0", "#c98a5c", "#f2b98a"})[i % 3 + 1]
  local hair = i % 4 == 0 and tint(i * 5) or ({"#5a3a28", "#2b2a38", "#f0b44a", "#c9552f"})[i * 3 % 4 + 1]
  local function part(shape) shape.at, shape.part = {x + shape.at[1], y + shape.at[2], z + shape.at[3]}, 5 return shape end
  if isFar then
    return {group = {part {lathe = {0.28, 0, 0.16, 0.98}, steps = 4, at = {0, 0, 0}, color = shirt},
      part {lathe = {0.1, 0.95, 0.25, 1.2, 0, 1.5}, steps = 4, at = {0, 0, 0}, color = hair, dark = skin}}}
  end
  local list = {part {lathe = {0.2, 0, 0.29, 0.5, 0.13, 0.98}, steps = 5, at = {0, 0, 0}, color = shirt},
    part {ball = {0.23, 0.25, 0.23}, steps = 3, at = {0, 1.17, 0}, color = skin, dark = skin},
    part {ball = {0.26, 0.17, 0.26}, steps = 3, at = {0, 1.31, -0.03}, color = hair}}
  for _, side in ipairs {-1, 1} do
    list[#list + 1] = part {plane = {0.07, 0.1}, at = {side * 0.085, 1.2, 0.225}, turn = {90, 0, 0},
      color = palette.ink, dark = palette.ink}
  end
  for _, side in ipairs(armsUp and {-1, 1} or {}) do
    list[#list + 1] = part {lathe = {0.07, 0, 0.06, 0.62}, steps = 3, at = {side * 0.18, 0.82, 0.02}, turn = {0, 0, side * -22},
      color = skin, dark = shirt}
  end
  return {group = list}
end
for kind = 0, 1 do
  for form, isFar in pairs {fans = false, farfans = true} do
    local crowd = {{prism = {2.4, -2.7, -1.5, -2.7, 0.6, 2.7, 0.6, 2.7, -1.5}, at = {0, -1.9, 0}, color = "#f2f4f8", dark = "#8f9bb5"}}
    for i = 0, 4 do crowd[#crowd + 1] = Spectator(i - 2, 0.5, (i + kind) % 2 * -1, i + kind * 4, (i + kind) % 2 == 0, isFar) end
    local x = kind * 3.4 - 2.2
    crowd[#crowd + 1] = {lathe = {0.04, 0, 0.04, 2.1}, steps = 3, at = {x, 1, 0.3}, color = "#ffffff"}
    crowd[#crowd + 1] = Flag(kind == 0 and "mika" or "fern", {1.3, 0.8}, {steps = 2, at = {x + 0.65, 2.7, 0.3}})
    Model(form .. kind)(crowd)
  end
end

-- Seats that rise away from the road, under a striped roof.
for form, isFar in pairs {baystand = false, farstand = true} do
  local stand = {}
  for row = 0, 2 do
    stand[#stand + 1] = {prism = {1.5 + row * 0.6, -4.6, -row - 0.5, -4.6, 0.5 - row, 4.6, 0.5 - row, 4.6, -row - 0.5}, at = {0, -1.2, 0},
      color = "#ffffff", dark = "#c9d8e6"}
    for seat = -4, 4 do
      if (seat * 3 + row) % 7 ~= 0 then
        stand[#stand + 1] = Spectator(seat, 0.3 + row * 0.6, -row, seat * 5 + row * 3 + 30, (seat + row) % 3 == 0, isFar)
      end
    end
  end
  for i = 0, 7 do
    local hue = i % 2 == 0 and "#ff6f61" or "#ffffff"
    stand[#stand + 1] = {prism = {0.14, 0, -2.9, 0, 1.2, 1.25, 1.2, 1.25, -2.9}, at = {-5 + i * 1.25, 4.2, 0}, turn = {-10, 0, 0},
      color = hue, dark = hue, part = 2}
  end
  for _, x in ipairs {-4.8, 4.8} do stand[#stand + 1] = {lathe = {0.11, -1, 0.11, 4.6}, steps = 5, at = {x, 0, -2.7}, color = "#ffffff"} end
  Model(form)(stand)
end

-- Tall flags in groups, like sails, with the game's wheel.
local banners = {}
for i = 0, 2 do
  local x, flag = i * 1.5 - 1, "game" .. i + 1
  banners[#banners + 1] = FlagPole({0.06, -1.6, 0.04, 4.9}, {at = {x - 0.5, 0, 0}})
  banners[#banners + 1] = Flag(flag, {0.95, 0.95}, {at = {x, 4.325, 0}, steps = 2})
  banners[#banners + 1] = Flag(flag, {0.95, 2.65}, {at = {x, 2.525, 0}, steps = 2}, true)
end
Model "banners" (banners)

local bunch = {}
for i, hue in ipairs {"#ff5f58", "#ffd23f", "#2f9df0", "#ff7eb6", "#35cfa0"} do
  local a = i * 1.257
  local x, y, z = math.cos(a) * 0.5, 3.2 + i % 3 * 0.5, math.sin(a) * 0.5
  bunch[#bunch + 1] = {lathe = {0, -0.52, 0.33, -0.24, 0.42, 0.1, 0.26, 0.41, 0, 0.5}, steps = 7, at = {x, y, z}, color = hue}
  bunch[#bunch + 1] = {tube = {0.015, 0, -1, 0, x, y - 0.45, z}, steps = 3, color = "#ffffff"}
end
Model "balloons" (bunch)

-- Old tyres in the colours of the kerbs, where karts leave the road.
local stack = {}
for i = 0, 7 do
  stack[i + 1] = {lathe = {0.4, 0, 0.6, 0.12, 0.6, 0.38, 0.4, 0.5}, steps = 6, at = {math.floor(i / 2) * 1.2 - 1.8, i % 2 * 0.5, 0},
    color = (i + math.floor(i / 2)) % 2 == 0 and "#ff5f58" or "#ffffff"}
end
Model "tyres" (stack)

-- A stall with a striped roof and fruit.
local stall = {{prism = {2.6, -1.7, -0.6, -1.7, 0.5, 1.7, 0.5, 1.7, -0.6}, at = {0, -1.6, 0}, color = "#ffffff", dark = "#9fc9d8"},
  {plane = {3.4, 0.5}, at = {0, 0.62, 0.52}, turn = {90, 0, 0}, color = "#ff6f61", dark = "#ff6f61"}}
for i = 0, 5 do
  stall[#stall + 1] = {prism = {0.1, 0, -1, 0, 1.3, 0.7, 1.3, 0.7, -1}, at = {-2.1 + i * 0.7, 2.65, 0}, turn = {14, 0, 0},
    color = i % 2 == 0 and "#ff6f61" or "#ffffff", dark = i % 2 == 0 and "#e0564c" or "#dfe8f0"}
  stall[#stall + 1] = {ball = 0.24, steps = 3, at = {-1.35 + i * 0.54, 1.15, 0.15}, color = ({"#ff9f1c", "#ffd23f", "#7ccf55"})[i % 3 + 1]}
end
for _, x in ipairs {-1.85, 1.85} do
  stall[#stall + 1] = {lathe = {0.07, -1.5, 0.07, 2.7}, steps = 4, at = {x, 0, 0.5}, color = "#ffffff"}
end
stall[#stall + 1] = Spectator(0, 0.5, -1, 2, true)
Model "stall" (stall)

-- Bushes in flower.
local function bed(leaves, shade, blossoms)
  local parts = {}
  for i, at in ipairs {{-1.2, 0, 0, 0.75}, {0, 0.1, 0.2, 0.95}, {1.25, -0.05, -0.1, 0.8}} do
    parts[#parts + 1] = {ball = {at[4] * 1.1, at[4] * 0.9, at[4]}, steps = 3, at = {at[1], at[2], at[3]}, color = leaves, dark = shade}
    for k = 0, 2 do
      local a, hue = k * 2.1 + i, blossoms[(i + k) % 3 + 1]
      parts[#parts + 1] = {lathe = {0.26, 0, 0, 0.16}, steps = 4, at = {at[1] + math.cos(a) * at[4] * 0.7, at[2] + at[4] * 0.62,
        at[3] + math.sin(a) * at[4] * 0.62}, color = hue, dark = hue, part = 2}
    end
  end
  return parts
end
Model "flowers" (bed("#7ccf55", "#3f9a4f", {"#ff6fa8", "#ffd23f", "#ffffff"}))
-- Leaves that lamps do not turn into lamps.
Model "nightflowers" (bed("#2f6a4c", "#1d4a42", {"#c98ad8", "#ffe27a", "#9fe6ff"}))

-- Short posts right behind the wall: they rush by.
Model "marker" {{prism = {2.5, -0.1, -0.1, -0.1, 0.1, 0.1, 0.1, 0.1, -0.1}, at = {0, -1, 0}, color = "#ffffff", dark = "#c9d6e6"},
  {prism = {0.3, -0.12, -0.12, -0.12, 0.12, 0.12, 0.12, 0.12, -0.12}, at = {0, 1.1, 0}, color = "#ff5f58", dark = "#ff5f58", part = 2}}

-- ---- over the road, which is 22 metres wide from wall to wall ----

-- An arch of air, in stripes. Every other one is a little thicker, so that no two flicker where they meet.
local function Arch(name, one, other, glow)
  local list, n = {}, 14
  for i = 0, n - 1 do
    local path = {i % 2 == 0 and 0.78 or 0.73}
    for k = 0, 1 do
      local a = (i + k) / n * math.pi
      for _, v in ipairs {-math.cos(a) * 12.3, -2 + math.sin(a) ^ 0.7 * 10, 0} do path[#path + 1] = v end
    end
    list[i + 1] = {tube = path, steps = 7, color = i % 2 == 0 and one or other, part = glow and i % 2 == 0 and 2 or nil}
  end
  Model(name)(list)
end
Arch("bayarch", "#ff6f61", "#ffffff")
Arch("nightarch", "#ffc85a", "#6a5fb8", true)
Arch("frostarch", "#e0434a", "#ffffff")
Arch("skyarch", "#ff9db0", "#fff6ea")

-- A string from post to post: with little flags by day, with lamps at night.
local function OnAString(name, hang)
  local line, cord = {}, {0.035}
  local function sag(x) return 7.2 - 1.5 * (1 - (x / 11.7) ^ 2) end
  for i = -3, 3 do for _, n in ipairs {i * 3.9, sag(i * 3.9), 0} do cord[#cord + 1] = n end end
  line[1] = {tube = cord, steps = 3, color = "#ffffff"}
  for i = 0, 20 do line[#line + 1] = {group = {hang(i)}, at = {i * 1.1 - 11, sag(i * 1.1 - 11), 0}} end
  for _, side in ipairs {-1, 1} do
    line[#line + 1] = {lathe = {0.16, -2, 0.1, 7.4}, steps = 5, at = {side * 11.7, 0, 0}, color = "#ffffff"}
    line[#line + 1] = {lathe = {0, 0, 0.3, 0.25, 0, 0.5}, steps = 5, at = {side * 11.7, 7.3, 0}, color = "#ffd23f"}
  end
  Model(name)(line)
end
OnAString("bunting", function(i)
  local hue = ({"#ff5f58", "#ffd23f", "#2ec4c6", "#ffffff", "#ff8a3d"})[i % 5 + 1]
  return {lathe = {0.42, 0, 0, 0.95}, steps = 3, turn = {180, 0, 0}, scale = {1.15, 1, 0.08}, color = hue, dark = hue}
end)
OnAString("littlekites", function(i)
  local hue = ({"#ff8fa6", "#ffd27a", "#8fdcc0", "#a99cf5", "#fffaf2"})[i % 5 + 1]
  return {lathe = {0, -1.25, 0.42, -0.35, 0, 0.05}, steps = 4, scale = {1, 1, 0.12}, color = hue, dark = hue}
end)
OnAString("bulbs", function(i)
  local hue = ({"#ffe27a", "#ff8f6b", "#8fe3ff"})[i % 3 + 1]
  return {lathe = {0, -0.62, 0.26, -0.3, 0, 0}, steps = 5, at = {0, 0, 0}, color = hue, dark = hue, part = 2}
end)

OnAString("fairlamps", function(i)
  local hue = ({"#ff5a4e", "#ffc93c", "#46d08a", "#4aa8ff", "#ff7eb6"})[i % 5 + 1]
  return {lathe = {0, -0.72, 0.3, -0.34, 0, 0}, steps = 3, color = hue, dark = hue, part = 2}
end)

-- The names of the courses, on boards over their starts. In the rain Palm Bay has another one.
for _, name in ipairs {"rainy_bay", unpack(courses)} do
  local function sheet(width, height, z, hue)
    return {plane = {width, height}, at = {0, 0, z}, turn = {-90, 0, 0}, color = hue, dark = hue, part = 2}
  end
  Model("board_" .. name) {sheet(11.6, 1.9, 0.04, "#ffffff"), sheet(11.35, 1.65, 0.02, "#f0503f"),
    Lettering((name:upper():gsub("_", " ")), 9.6, 1.05, "#ffffff")}
end

-- ---- seen from afar ----

-- A big wheel; its axle is the origin. By night it shines.
for name, part in pairs {bigwheel = 1, nightwheel = 2} do
  local wheel = {{lathe = {0.9, -1, 0.9, 1}, steps = 8, turn = {90, 0, 0}, color = "#ffd23f"}}
  for i = 0, 11 do
    local a, b = math.rad(i * 30), math.rad(i * 30 + 30)
    local x, y = math.cos(a) * 15, math.sin(a) * 15
    local hue = ({"#ff5f58", "#ffd23f", "#2ec4c6", "#ff7eb6", "#58b947", "#9a5fe0"})[i % 6 + 1]
    for _, z in ipairs {-1, 1} do
      wheel[#wheel + 1] = {tube = {0.16, x, y, z, math.cos(b) * 15, math.sin(b) * 15, z}, steps = 3,
        color = part == 2 and "#ffdf86" or "#ffffff", dark = part == 2 and "#ffdf86" or "#e6eef6", part = part}
      if i % 2 == 0 then wheel[#wheel + 1] = {tube = {0.12, 0, 0, z, x, y, z}, steps = 3, color = "#ffffff", dark = "#e6eef6"} end
    end
    wheel[#wheel + 1] = {ball = {1.5, 1.5, 1.3}, steps = 4, at = {x * 1.06, y * 1.06, 0}, color = hue,
      dark = part == 2 and hue or nil, part = part}
  end
  Model(name)(wheel)
end
local frame = {{box = {16, 7, 8}, at = {0, -3, 0}, color = "#ffffff", dark = "#c9b8a8"}}
for _, z in ipairs {-2, 2} do
  for _, x in ipairs {-7, 7} do frame[#frame + 1] = {tube = {0.4, x, 0, z, 0, 18, z}, steps = 4, color = "#ff5f58", dark = "#d8443f"} end
end
Model "bigwheelframe" (frame)
-- A paper lantern that rises in the night.
Model "skylantern" {{lathe = {0.42, -0.7, 0.62, 0.3, 0, 0.8}, steps = 5, color = "#ffe2a0", dark = "#ff8a3d", part = 2}}

Model "dolphin" {
  {lathe = {0, -1.9, 0.55, -0.1, 0.4, 0.95, 0.12, 1.45, 0, 2}, steps = 6, turn = {90, 0, 0}, color = "#5f9fd8", dark = "#dbeefa"},
  {lathe = {0.3, 0, 0, 0.75}, steps = 3, at = {0, 0.45, -0.1}, turn = {-35, 0, 0}, scale = {0.3, 1, 1}, color = "#4f8fca"},
  pairOf {{lathe = {0.28, 0, 0, 0.9}, steps = 3, at = {0.3, -0.15, 0.5}, turn = {-50, 0, -100}, scale = {1, 1, 0.3}, color = "#4f8fca"},
    {lathe = {0.25, 0, 0, 0.8}, steps = 3, at = {0, 0, -1.75}, turn = {-90, 40, 0}, scale = {1, 1, 0.3}, color = "#4f8fca"}},
}

-- How they turn: the wheel, birds in the air, what drifts with the wind, and what leaps out of the water and back into it.
for name, turn in pairs {leaping = {"x", 4.5, 360}, rolling = {"z", 40, -360}, circling = {"y", 24, 360}, skating = {"y", 17, -360},
    drifting = {"y", 400, 360}} do
  Clip(name) {length = turn[2], loop = true, nodes = {[""] = {turn = {[turn[1]] = straight {0, 0, turn[2], turn[3]}}}}}
  AnimatorController(name) {states = {{"Turn", asset(":" .. name)}}}
end

-- ---- landmarks: as high as a house, each bend has its own ----

local scoops = {{lathe = {0, -1, 2.1, 6.2, 2.5, 6.2, 2.5, 6.8}, steps = 9, color = "#f0b56a", dark = "#c27f3f"}}
for i, ball in ipairs {{-1.1, 7.6, 0, "#ff8fb0"}, {1.1, 7.7, 0.2, "#fff1c9"}, {0, 9.4, 0, "#8fe0d6"}} do
  scoops[i + 1] = {ball = 1.9, steps = 6, at = {ball[1], ball[2], ball[3]}, color = ball[4]}
end
scoops[5] = {ball = 0.55, steps = 5, at = {0, 11.5, 0}, color = "#f2384a"}
Model "sundae" (scoops)
Model "duck" {{ball = {3.4, 2.4, 4}, steps = 7, at = {0, 1.6, 0}, color = "#ffd93f", dark = "#f0a92a"},
  {ball = 2, steps = 7, at = {0, 5.2, 2}, color = "#ffe04f", dark = "#f5b833"},
  {ball = {0.9, 0.35, 1}, steps = 5, at = {0, 4.9, 4}, color = "#ff7a2f"},
  {lathe = {1.5, 0, 0, 2.2}, steps = 6, at = {0, 2.4, -3}, turn = {-50, 0, 0}, color = "#ffd93f"},
  pairOf {{ball = 0.32, steps = 4, at = {0.85, 5.8, 3.6}, color = "#22314f", dark = "#22314f"},
    {ball = {0.6, 1.1, 2}, steps = 5, at = {3.1, 2.2, -0.4}, color = "#ffe66b", dark = "#f0a92a"}}}
local pine = {{ball = {2.3, 3.3, 2.3}, steps = 8, at = {0, 3, 0}, color = "#ffb838", dark = "#d97f2a"}}
for i = 0, 6 do
  pine[#pine + 1] = {group = {{lathe = {0.6, 0, 0, 3.4}, steps = 3, turn = {i == 0 and 0 or 34, 0, 0}, scale = {1, 1, 0.4},
    color = "#8ddb58", dark = "#3f9a4f"}}, at = {0, 5.8, 0}, turn = {0, i * 60, 0}}
end
Model "pineapple" (pine)
local board = {}
for i, hue in ipairs {"#2ec4c6", "#ff6f61", "#ffd23f"} do
  board[i] = {group = {{ball = {1.3, 5, 0.3}, steps = 6, at = {0, 4.4, 0}, color = hue, dark = hue},
    {ball = {0.3, 4.6, 0.36}, steps = 4, at = {0, 4.4, 0}, color = "#ffffff", dark = "#ffffff"}},
    at = {i * 2.6 - 5.2, 0, -math.abs(i - 2) * 0.5}, turn = {0, 0, 14 - i * 7}}
end
Model "bigboards" (board)

-- At night they shine: mushrooms, lanterns of paper, and an owl.
local caps = {}
for i, m in ipairs {{0, 0, 1, "#ff7a6a"}, {3, 1, 0.62, "#ffb04f"}, {-2.7, 1.4, 0.5, "#c98cff"}} do
  caps[i] = {group = {{lathe = {0.9, -1, 0.6, 4.4}, steps = 7, color = "#fff1d6", dark = "#8f7fae"},
    {lathe = {3, 4, 2.5, 5.4, 1.3, 6.5, 0, 6.9}, steps = 9, color = m[4], dark = "#a8486e", part = 2},
    {ball = {0.5, 0.2, 0.5}, steps = 4, at = {1.1, 6.35, 1.1}, color = "#fff6df", dark = "#fff6df", part = 2},
    {ball = {0.45, 0.3, 0.45}, steps = 4, at = {-1.2, 5.9, 1.6}, color = "#fff6df", dark = "#fff6df", part = 2}},
    at = {m[1], 0, m[2]}, scale = m[3]}
end
Model "mushrooms" (caps)
local paper = {{lathe = {0.16, -1, 0.12, 9}, steps = 5, color = "#6e4a44"},
  {tube = {0.1, -3, 8.6, 0, 0, 9, 0, 3, 8.6, 0}, steps = 4, color = "#6e4a44"}}
for i, hue in ipairs {"#ff8f5a", "#ffd86b", "#ff6f8f"} do
  paper[#paper + 1] = {ball = {1.25, 1.6, 1.25}, steps = 6, at = {i * 2.9 - 5.8, i == 2 and 5.9 or 6.6, 0.4}, color = hue,
    dark = "#ffb04f", part = 2}
end
Model "paperlamps" (paper)
Model "bigowl" {{ball = {2.6, 3.6, 2.3}, steps = 8, at = {0, 3, 0}, color = "#b98a6a", dark = "#6a4a52"},
  {ball = {1.8, 2.3, 0.8}, steps = 6, at = {0, 2.6, 1.75}, color = "#f0d2a4", dark = "#b98f7a"},
  {lathe = {0.4, 0, 0, 1}, steps = 5, at = {0, 4.6, 2.3}, turn = {130, 0, 0}, color = "#ffb648"},
  pairOf {{ball = {0.95, 0.95, 0.4}, steps = 6, at = {0.95, 5.1, 1.75}, color = "#ffe27a", dark = "#ffc04e", part = 2},
    {ball = {0.42, 0.42, 0.2}, steps = 5, at = {0.85, 5.1, 2.1}, color = "#141c3a", dark = "#141c3a", part = 2},
    {lathe = {0.7, 0, 0, 1.7}, steps = 5, at = {1.5, 6, 0.4}, turn = {0, 0, -24}, color = "#8a6252"},
    {ball = {0.6, 2.3, 1.5}, steps = 5, at = {2.5, 2.8, 0}, color = "#8a6252", dark = "#553a48"}}}
