-- Computer drivers. A strength decides how well one drives; a temper decides how: each has its own leash to the player, the
-- best the longest, so that the field neither waits in a clump nor runs away.
local rows = require "tables.rows"
local numbered, with, map = rows.numbered, rows.with, rows.map
local karts = require("tables.karts").KartCfg
local drivers = require("tables.drivers").KartRoleCfg

-- `pace` scales what the kart can do; `level` is shown beside the name. Start: out of 100 starts, how many are perfect, good
-- and stalled. `leash`: from how many metres behind the player on it hurries, and ahead of him it relaxes.
local strengths = {
  {name = "easy", pace = 0.935, level = 3, start = {5, 35, 12}, leash = {45, 25}, hurry = 0.05, relax = 0.09, tools = 9, nitro = 6,
    normal = 1, final = 1},
  {name = "middle", pace = 0.965, level = 14, start = {20, 55, 5}, leash = {70, 50}, hurry = 0.05, relax = 0.06, tools = 6, nitro = 4,
    normal = 2, final = 3},
  {name = "strong", pace = 0.995, level = 30, start = {50, 45, 1}, leash = {110, 90}, hurry = 0.04, relax = 0.03, tools = 4, nitro = 2.5,
    normal = 3, final = 4},
}
local tempers = {
  {name = "even", kart = 0, leash = 0, sprint = 1},
  {name = "nimble", kart = 1, leash = -8, sprint = 1},
  {name = "heavy", kart = 2, leash = 12, sprint = 0},
  {name = "drifter", kart = 3, leash = 6, sprint = 1},
}

-- Rows of both tables run alike: strength 0 with its four tempers, then strength 1, then 2.
local behaviours, aiKarts = {}, {}
for _, strength in ipairs(strengths) do
  for place, temper in ipairs(tempers) do
    local driver = (#behaviours * 5) % #drivers
    behaviours[#behaviours + 1] = {
      _name = drivers[driver + 1]._name, _kartId = temper.kart, _wheelId = 0, _roleId = driver, _aiId = #behaviours,
      _aiPlayerLevel = strength.level + place,
      _beginSprintLv2 = strength.start[1], _beginSprintLv1 = strength.start[2], _beginStop = strength.start[3],
      _isSpeedUp = 1, _speedUpDistance = strength.leash[1] + temper.leash, _speedUpValue = strength.hurry,
      _isSpeedDown = 1, _speedDownDistance = strength.leash[2] + temper.leash, _speedDownValue = strength.relax,
      _isDrift = 1, _isJumpSprint = temper.sprint, _isUseTool = 1, _useToolCD = strength.tools, _isUseSkill = 1,
      _useSkillCD = strength.tools * 3, _isUseN2O = 1, _useN2OCD = strength.nitro, _crazyProtectDelay = 2, _forkFlag = place % 2,
      -- from this metre of a lap on, that single action; the last pair holds for the last lap
      _normal_action_distance = "0", _normal_action_id = tostring(strength.normal),
      _final_action_distance = "0", _final_action_id = tostring(strength.final),
    }
    local kart = karts[temper.kart + 1]
    aiKarts[#aiKarts + 1] = with(kart, {
      name = strength.name .. " " .. temper.name,
      max_speed = kart.max_speed * strength.pace, acc = kart.acc * strength.pace,
      drift_nitro_speed = kart.drift_nitro_speed * strength.pace, speed_mode_nitro_speed = kart.speed_mode_nitro_speed * strength.pace,
    })
  end
end

-- How a driver behaves on a stretch. Mistakes: every so many seconds, for so long.
local actions = {
  {_driftFlag = 1, _speedUpFactor = 1, _speedDownFactor = 1, _nitroUse = 1, _nitroAccumFactor = 1},            -- 0 clean
  {_driftFlag = 0, _mistakeFlag = 1, _mistakePeriod = 9, _mistakeTime = 0.7, _speedUpFactor = 1, _speedDownFactor = 1, _nitroUse = 1,
    _nitroDelay = 1.5, _nitroAccumFactor = 0.6},                                                               -- 1 beginner
  {_driftFlag = 1, _mistakeFlag = 1, _mistakePeriod = 17, _mistakeTime = 0.5, _speedUpFactor = 1, _speedDownFactor = 1, _nitroUse = 1,
    _nitroDelay = 0.7, _nitroAccumFactor = 0.8},                                                               -- 2 solid
  {_driftFlag = 1, _mistakeFlag = 1, _mistakePeriod = 40, _mistakeTime = 0.4, _speedUpFactor = 1, _speedDownFactor = 1, _nitroUse = 1,
    _nitroDelay = 0.2, _nitroAccumFactor = 1},                                                                 -- 3 sharp
  {_driftFlag = 1, _speedUpFactor = 1.01, _speedDownFactor = 1, _nitroUse = 1, _nitroAccumFactor = 1.1},       -- 4 all or nothing
}

-- Ten to choose from for each difficulty of a room in the local network; fewer would give none at all.
local robots = {}
for difficulty = 0, #strengths - 1 do
  for number = 0, 9 do
    local behaviour = difficulty * #tempers + number % #tempers
    local driver = drivers[(number * 5 + difficulty) % #drivers + 1]
    robots[#robots + 1] = {
      playerName = driver._name, aiDifficultType = difficulty, aiId = behaviour, aiKartIdList = tostring(behaviour),
      kartIdList = ({"0_4", "1", "2", "3_5"})[number % #tempers + 1], roleIdList = tostring(driver.id), tyreIdlist = "0_1_2_3",
      roleHatList = "0", aerialList = "0", nitroList = "0", paintList = "0", tyrePrintList = "0", pathIdList = ({"1:2", "2:3", "3:4", "4:1"})[number % 4 + 1],
    }
  end
end

return {
  AIActionCfg = numbered(behaviours),
  AIKartCfg = numbered(aiKarts),
  AISingleActionCfg = numbered(actions),
  ActivityRobotDescCfg = numbered(robots, "index"),
}
