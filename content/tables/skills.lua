-- What each driver can do that no other can, in three levels: a shorter wait, then more of it.
local rows = require "tables.rows"
local numbered, spreadParts, with = rows.numbered, rows.spreadParts, rows.with
local parts = require "tables.parts"
local body, target, trigger, effect = parts.body, parts.target, parts.trigger, parts.effect

-- In the order of the drivers. `grows` says which number of the effect the third level raises, and by how much.
local skills = {
  {name = "Road Fury", recharge_cd = 24, skill_time = 4, targetComp = {target.around, 9}, triggerComp = {trigger.series, 0.8, 5},
    effects = {{effect.slow, 0.7, 0.7}}, grows = {2, 0.2}},
  {name = "Long Leap", recharge_cd = 18, skill_time = 1.2, effects = {{effect.leap, 3.2, 158}}, grows = {3, 8}},
  {name = "Fade Out", recharge_cd = 24, skill_time = 4, effects = {{effect.ghost, 4}}, grows = {2, 1}},
  {name = "Ring Boost", recharge_cd = 20, skill_time = 1.4, effects = {{effect.speed, 1.4, 170}}, grows = {2, 0.4}},
  {name = "Hot Trunk", recharge_cd = 24, skill_time = 3.5, effects = {{effect.speed, 3.5, 160}}, grows = {2, 0.6}},
  {name = "Bull Rush", recharge_cd = 24, skill_time = 3, effects = {{effect.charge, 3, 162}}, grows = {2, 0.6}},
  {name = "Mud Coat", recharge_cd = 26, skill_time = 10, effects = {{effect.shield, 10, 1}}, grows = {3, 1}},
  {name = "Steady On", recharge_cd = 18, skill_time = 5, effects = {{effect.steady, 5}}, grows = {2, 2}},
  {name = "Bad Dream", recharge_cd = 28, skill_time = 3.5, targetComp = {target.ahead}, effects = {{effect.nightmare, 3.5}}, grows = {2, 1}},
  {name = "Tail Wind", recharge_cd = 26, skill_time = 1.5, targetComp = {target.team}, effects = {{effect.speed, 1.5, 160}}, grows = {2, 0.5}},
  {name = "Blink", recharge_cd = 20, skill_time = 0.6, effects = {{effect.blink, 16}}, grows = {2, 4}},
  {name = "Rocket Horn", recharge_cd = 28, skill_time = 2.2, effects = {{effect.charge, 2.2, 182}}, grows = {2, 0.4}},
}

local levels = {}
for place, skill in ipairs(skills) do
  for level = 1, 3 do
    local row = spreadParts(with(skill, {
      role_id = place - 1, skill_level = level, req_level_min = level * 5 - 4, req_level_max = 60,
      start_cd = 6, max_skill_num = 1, init_skill_num = 0, click_cd = 1, is_active = 0,
      recharge_cd = skill.recharge_cd - (level >= 2 and 3 or 0), iconName = "skill_" .. place - 1,
    }))
    row.grows = nil
    if level == 3 then
      local number = ({"", "effectCompParam1", "effectCompParam2"})[skill.grows[1]]
      row.effects[1][number] = row.effects[1][number] + skill.grows[2]
    end
    levels[#levels + 1] = row
  end
end

return {RoleSkillCfg = numbered(levels)}
