-- How drivers move. Races ask for these states and parameters by name (also for those in Chinese: Jiasu is to go faster,
-- Jiansu to go slower); a parameter with "Play" in its name is a trick for a jump, and the state of that name plays it.

-- Poses are angles of the spine {forward, aside, over}, the neck and both arms {down, to the right}, which point forwards.
local nodes = {spine = "Spine", neck = "Spine/Neck", left = "Spine/ArmLeft", right = "Spine/ArmRight"}

-- A clip out of poses at their times. What a pose leaves out stays as it is at the wheel, `turn` being where that points, or as it
-- hangs while he `stands`.
local function atWheel(turn)
  return {spine = {0, 0, -7 * turn}, neck = {0, 16 * turn, 5 * turn}, left = {6 - 20 * turn, 10 + 7 * turn, 0},
    right = {6 + 20 * turn, -10 + 7 * turn, 0}}
end
local onFeet = {spine = {0, 0, 0}, neck = {0, 0, 0}, left = {78, -8, 0}, right = {78, 8, 0}}
local function move(length, poses, o)
  o = o or {}
  local clip, base = {length = length, loop = o.loop, nodes = {Legs = {["MeshRenderer.showTo"] = o.stands and 80 or 0.01}}},
    o.stands and onFeet or atWheel(o.turn or 0)
  for part, node in pairs(nodes) do
    local curves = {{}, {}, {}}
    for _, pose in ipairs(poses) do
      for axis = 1, 3 do
        local curve = curves[axis]
        curve[#curve + 1], curve[#curve + 2] = pose[1], (pose[part] or base[part])[axis]
      end
    end
    clip.nodes[node] = {turn = {x = smooth(curves[1]), y = smooth(curves[2]), z = smooth(curves[3])}}
  end
  clip.nodes.Spine.pos = {y = o.stands and 0.36 or smooth {0, 0, length / 2, 0.008, length, 0}}
  return clip
end
local function hold(pose) return {{0, spine = pose.spine, neck = pose.neck, left = pose.left, right = pose.right}} end

for name, turn in pairs {left = -1, ahead = 0, right = 1} do
  Clip("steer_" .. name)(move(1.6, hold {}, {turn = turn, loop = true}))
  -- One hand at the wheel, the other one shows what it has.
  Clip("carry_" .. name)(move(1.6, {{0, left = {-40, -52, 0}}, {0.8, left = {-46, -52, 0}}, {1.6, left = {-40, -52, 0}}},
    {turn = turn, loop = true}))
end

-- What they do once, or as long as it `lasts`: by state, with its seconds, and the parameter that leads there.
local cheer = {{0}, {0.2, right = {-64, 70, 0}, spine = {0, 0, 7}}, {0.4, right = {-30, 78, 0}},
  {0.6, right = {-66, 70, 0}, spine = {0, 0, 7}}, {0.8, right = {-30, 78, 0}}, {1, right = {-64, 70, 0}}, {1.3}}
local moves = {
  {"ThrowItem", 0.5, {{0, left = {-40, -52, 0}}, {0.16, left = {-48, -125, 0}, spine = {-10, -14, 0}},
    {0.3, left = {-14, 0, 0}, spine = {16, 12, 0}}, {0.5}}},
  {"ThrowItemBack", 0.6, {{0, left = {-40, -52, 0}}, {0.2, left = {-20, -30, 0}, spine = {0, -24, 0}, neck = {0, -70, 0}},
    {0.34, left = {-42, -140, 0}, spine = {-8, -30, 0}, neck = {0, -80, 0}}, {0.6}}},
  {"Hitted", 0.8, {{0}, {0.1, spine = {-24, 0, 14}, neck = {-18, 0, 12}, left = {-50, -72, 0}, right = {-50, 72, 0}},
    {0.3, spine = {18, 0, -12}, neck = {20, 0, -10}, left = {-30, -72, 0}, right = {-40, 72, 0}},
    {0.5, spine = {-6, 0, 6}, neck = {-6, 18, 0}}, {0.8}}},
  {"Skill01", 0.9, {{0}, {0.25, spine = {-8, 0, 0}, left = {-64, -62, 0}, right = {-64, 62, 0}},
    {0.6, spine = {6, 0, 0}, left = {-68, -66, 0}, right = {-68, 66, 0}}, {0.9}}},
  {"Jiasu", 1, {{0, spine = {15, 0, 0}, neck = {-12, 0, 0}}, {0.5, spine = {17, 0, 0}, neck = {-13, 0, 0}},
    {1, spine = {15, 0, 0}, neck = {-12, 0, 0}}}, lasts = true},
  {"Jiansu", 1, hold {spine = {-12, 0, 0}, neck = {8, 0, 0}}, lasts = true},
  {"Celebrate", 1.3, cheer, when = "celebrate"}, {"Select", 1.3, cheer},
  {"Win", 0.9, {{0, left = {-40, -78, 0}, right = {-66, 72, 0}, spine = {-4, 0, -6}},
    {0.45, left = {-66, -72, 0}, right = {-40, 78, 0}, spine = {-4, 0, 6}},
    {0.9, left = {-40, -78, 0}, right = {-66, 72, 0}, spine = {-4, 0, -6}}}, lasts = true},
  {"Lose", 2.4, {{0, spine = {14, 0, 0}, neck = {26, -14, 0}, left = {44, 6, 0}, right = {44, -6, 0}},
    {1.2, spine = {16, 0, 0}, neck = {28, 14, 0}, left = {44, 6, 0}, right = {44, -6, 0}},
    {2.4, spine = {14, 0, 0}, neck = {26, -14, 0}, left = {44, 6, 0}, right = {44, -6, 0}}}, lasts = true},
  {"PlayFly", 0.9, {{0}, {0.2, left = {-30, -70, 0}, right = {-30, 70, 0}, spine = {-10, 0, 0}},
    {0.6, left = {-20, -78, 0}, right = {-20, 78, 0}, spine = {-8, 0, 0}}, {0.9}}, when = "PlayFly"},
  {"PlaySalute", 0.9, {{0}, {0.25, right = {-52, 40, 0}, neck = {-8, 24, 0}}, {0.6, right = {-56, 38, 0}, neck = {-8, 26, 0}},
    {0.9}}, when = "PlaySalute"},
  -- While he waits in the menus.
  {"LookAround", 3, {{0}, {0.5, neck = {-4, -52, 0}, spine = {0, -12, 0}}, {1.2, neck = {-4, -52, 0}, spine = {0, -12, 0}},
    {1.8, neck = {-6, 48, 0}, spine = {0, 12, 0}}, {2.5, neck = {-6, 48, 0}, spine = {0, 12, 0}}, {3}}, when = "dospec_look"},
  {"Stretch", 2.6, {{0}, {0.7, left = {-46, -84, 0}, right = {-46, 84, 0}, spine = {-10, 0, 0}, neck = {-12, 0, 0}},
    {1.3, left = {-34, -92, 0}, right = {-56, 80, 0}, spine = {-10, 0, 9}, neck = {-12, 0, 0}},
    {1.9, left = {-56, -80, 0}, right = {-34, 92, 0}, spine = {-10, 0, -9}, neck = {-12, 0, 0}}, {2.6}}, when = "dospec_stretch"},
}

Clip "stand" (move(3, {{0, neck = {0, -14, 0}}, {1.5, left = {72, -8, 0}, right = {72, 8, 0}, neck = {0, 14, 0}},
  {3, neck = {0, -14, 0}}}, {loop = true, stands = true}))
-- On his feet after a race: he claps, or jumps for joy.
Clip "applaud" (move(0.42, {{0, left = {-14, 2, 0}, right = {-14, -2, 0}, neck = {-4, 0, 0}},
  {0.2, left = {-14, 30, 0}, right = {-14, -30, 0}, neck = {-4, 0, 0}},
  {0.42, left = {-14, 2, 0}, right = {-14, -2, 0}, neck = {-4, 0, 0}}}, {loop = true, stands = true}))
local jump = move(0.9, {{0, left = {-48, -56, 0}, right = {-72, 50, 0}, spine = {-3, 0, -5}, neck = {-8, 0, 0}},
  {0.45, left = {-72, -50, 0}, right = {-48, 56, 0}, spine = {-3, 0, 5}, neck = {-8, 0, 0}},
  {0.9, left = {-48, -56, 0}, right = {-72, 50, 0}, spine = {-3, 0, -5}, neck = {-8, 0, 0}}}, {loop = true, stands = true})
jump.nodes.Spine.pos, jump.nodes.Legs.pos = {y = smooth {0, 0.36, 0.22, 0.54, 0.45, 0.36, 0.67, 0.54, 0.9, 0.36}},
  {y = smooth {0, 0, 0.22, 0.18, 0.45, 0, 0.67, 0.18, 0.9, 0}}
Clip "triumph" (jump)

local function steered(name, kind)
  return {name, by = "turn", {-1, asset(":" .. kind .. "_left")}, {0, asset(":" .. kind .. "_ahead")}, {1, asset(":" .. kind .. "_right")}}
end
-- "Idle" is at the wheel, "Blend Tree" on his feet. He returns to where he belongs, which "Stand" says as long as it is set.
local driver = {
  parameters = {"float turn", "int remain", "bool Stand", "trigger Sit", "trigger celebrate", "trigger JiasuEnd", "trigger JiansuEnd",
    "trigger PlayFly", "trigger PlaySalute", "trigger dospec_look", "trigger dospec_stretch", "trigger Applaud", "trigger Triumph"},
  states = {steered("Idle", "steer"), steered("HoldItem", "carry"), {"Blend Tree", asset ":stand"}, {"Applaud", asset ":applaud"},
    {"Triumph", asset ":triumph"}, {"Interact", asset ":triumph"}},
  transitions = {
    {from = "Idle", to = "Blend Tree", when = "Stand"}, {to = "Idle", when = {"Sit", "not Stand"}, fade = 0.2},
    {to = "Applaud", when = "Applaud", fade = 0.2}, {to = "Triumph", when = "Triumph", fade = 0.2},
    {from = "Interact", to = "Blend Tree", after = 2, fade = 0.2},
    {from = "Idle", to = "HoldItem", when = "remain > 0", fade = 0.2}, {from = "HoldItem", to = "Idle", when = "remain < 1", fade = 0.2},
    {from = "Jiasu", to = "Idle", when = "JiasuEnd", fade = 0.25}, {from = "Jiansu", to = "Idle", when = "JiansuEnd", fade = 0.25},
  },
}
for _, it in ipairs(moves) do
  local name, ways = it[1], driver.transitions
  Clip(name .. "_seated")(move(it[2], it[3], {loop = it.lasts}))
  Clip(name .. "_standing")(move(it[2], it[3], {loop = it.lasts, stands = true}))
  driver.states[#driver.states + 1] = {name, by = "Stand", {0, asset(":" .. name .. "_seated")}, {1, asset(":" .. name .. "_standing")}}
  if it.when then ways[#ways + 1] = {to = name, when = it.when, fade = 0.1} end
  if not it.lasts then
    ways[#ways + 1] = {from = name, to = "Blend Tree", when = "Stand", after = 1, fade = 0.15}
    ways[#ways + 1] = {from = name, to = "Idle", fade = 0.15}
  end
end
AnimatorController "driver" (driver)

-- How whole karts answer, about their middle: bumps at each corner, spins, rolls in the air, growing and shrinking.
local function bump(x, z)
  return {length = 0.35,
    nodes = {[""] = {turn = {x = smooth {0, 0, 0.08, x, 0.2, -x / 3, 0.35, 0}, z = smooth {0, 0, 0.08, z, 0.2, -z / 3, 0.35, 0}}}}}
end
-- A kart that hovers leans into its drifts.
local leaning = 20
for name, angle in pairs {left = leaning, ahead = 0, right = -leaning} do
  Clip("body_" .. name) {length = 1, loop = true, nodes = {[""] = {turn = {x = 0, y = 0, z = angle}}}}
end
Clip "bump_lt" (bump(7, 6)) Clip "bump_lb" (bump(-7, 6)) Clip "bump_rt" (bump(7, -6)) Clip "bump_rb" (bump(-7, -6)) Clip "bump" (bump(8, 0))
Clip "spin_slow" {length = 1.1, nodes = {[""] = {turn = {y = smooth {0, 0, 0.5, 220, 1.1, 360}}}}}
Clip "spin_stop" {length = 0.8,
  nodes = {[""] = {turn = {y = smooth {0, 0, 0.3, 250, 0.8, 360}, z = smooth {0, 0, 0.2, 10, 0.5, -6, 0.8, 0}}}}}
Clip "roll" {length = 0.6, nodes = {[""] = {turn = {z = smooth {0, 0, 0.3, 190, 0.6, 360}}}}} -- a jump over a gap takes a little longer
Clip "turn" {length = 0.8, nodes = {[""] = {turn = {y = smooth {0, 0, 0.4, 190, 0.8, 360}}}}}
-- As many times its driver's own size.
Clip "grow" {length = 0.4, nodes = {[""] = {["KartInGame.kartScaleAnimValue"] = smooth {0, 1, 0.25, 1.7, 0.4, 1.5}}}}
Clip "shrink" {length = 0.4, nodes = {[""] = {["KartInGame.kartScaleAnimValue"] = smooth {0, 1.5, 0.25, 0.9, 0.4, 1}}}}
local reactions = {
  ControllerLT = "bump_lt", ControllerLB = "bump_lb", ControllerRT = "bump_rt", ControllerRB = "bump_rb", CollisionWall = "bump",
  SlowRotation = "spin_slow", StopRotation = "spin_stop",
  KartAnim_ControllerRotate01 = "roll", KartAnim_ControllerRotate02 = "turn", KartAnim_Smaill = "shrink",
}
local body = {parameters = {"float Idle_AG_Param"}, transitions = {}, states = {
  {"Idle", by = "Idle_AG_Param", {-1, asset ":body_left"}, {0, asset ":body_ahead"}, {1, asset ":body_right"}},
  {"KartAnim_Big", asset ":grow"},
}}
for name, clip in pairs(reactions) do
  body.states[#body.states + 1] = {name, asset(":" .. clip)}
  body.transitions[#body.transitions + 1] = {from = name, to = "Idle", fade = 0.1}
end
table.sort(body.states, function(a, b) return (a[1] == "Idle" and "" or a[1]) < (b[1] == "Idle" and "" or b[1]) end)
AnimatorController "kartbody" (body)

-- Wheels fold down to hover, and up again to roll. On the side to which their kart leans they keep level, and off the road.
for name, low in pairs {even = 0, low = 1} do
  local level, up = -leaning * low, 0.06 * low
  local function fold(turn, light, calls)
    return {length = 0.5, calls = calls, nodes = {Fold = {turn = {z = smooth(turn)}, pos = {y = up}},
      Light = {turn = {z = level}, pos = {y = up - 0.05}, scale = {x = smooth(light), y = smooth(light), z = smooth(light)}}}}
  end
  Clip("hover_open_" .. name)(fold({0, 90, 0.35, level, 0.5, level}, {0, 0, 0.3, 0, 0.5, 1},
    {{0, "OnAnimBegin"}, {0.5, "OnNormalWheelCallbackEnd"}}))
  Clip("hover_close_" .. name)(fold({0, level, 0.35, 90, 0.5, 90}, {0, 1, 0.2, 0, 0.5, 0},
    {{0, "OnAnimBegin"}, {0.5, "OnAntWheelCallbackEnd"}}))
end
Clip "hover_rest" {length = 1, nodes = {Fold = {turn = {z = 90}}, Light = {scale = {x = 0, y = 0, z = 0}}}}
local function folding(name, clip)
  return {name, by = "Idle_AG_Wheel_Param", {0, asset(":" .. clip .. "_even")}, {1, asset(":" .. clip .. "_low")}}
end
AnimatorController "hovering" {parameters = {"float Idle_AG_Wheel_Param"},
  states = {{"Rest", asset ":hover_rest"}, folding("FanZhongLi_Close", "hover_close"), folding("FanZhongLi_Open", "hover_open")}}

Clip "sails" {length = 3.2, loop = true, nodes = {[""] = {turn = {z = straight {0, 0, 3.2, -360}}}}}
AnimatorController "sails" {states = {{"Turn", asset ":sails"}}}
Clip "propeller" {length = 0.8, loop = true, nodes = {[""] = {turn = {y = straight {0, 0, 0.8, 360}}}}}
AnimatorController "propeller" {states = {{"Turn", asset ":propeller"}}}
