-- What comes out of the boxes, and what drivers can do. The numbers are those of the simulation:
local body = {none = 0, lies = 1, rolls = 2, seeks = 3, falls = 4, clings = 5}
local target = {self = 0, next = 1, leader = 2, ahead = 3, near = 4, toucher = 5, others = 6}
local trigger = {now = 0, touch = 1, after = 2, repeats = 3}
local kinds = {nitro = 1, slow = 2, spin = 3, stop = 4, shield = 5, invincible = 6, disguise = 7, cover = 8, confuse = 9, coins = 10, ghost = 11,
  ignoreSlow = 12, nightmare = 13, drone = 14, blink = 15, leap = 16}

local function effects(list)
  local made = {}
  for i, effect in ipairs(list) do
    made[i] = {effectComp = kinds[effect[1]] or error("no effect " .. tostring(effect[1])), effectCompParam1 = effect[2] or 0, effectCompParam2 = effect[3] or 0}
  end
  return made
end

-- count: how many one box gives. back: also dropped or thrown behind.
local function item(name, icon, o)
  local row = {
    name = name, iconName = icon, objectPrefabName = "item_" .. icon, itemPrefabName = "held_" .. icon, hitEffectName = "hit_" .. icon,
    action = o.count or 1, dir = o.back and 1 or 0, existTime = o.life or 20, physicSize = 1,
    physicComp = body[o.body or "none"], physicCompParam1 = o.speed or o.wait or 0, targetComp = target[o.target or "self"], targetCompParam1 = o.reach or 0,
    triggerComp = trigger[o.trigger or "now"], triggerCompParam1 = o.every or 0, triggerCompParam2 = o.times or 0,
    effects = effects(o.effects),
  }
  if o.back then row.physicComp_back, row.physicCompParam1_back = body[o.back], o.backSpeed or 0 end
  return row
end

Table "ToolCfg" {
  item("Ice cream", "icecream", {body = "lies", back = "lies", target = "toucher", life = 40, effects = {{"spin", 1.1}}}),
  item("Donut", "donut", {body = "rolls", speed = 42, back = "rolls", backSpeed = 26, target = "toucher", life = 6, effects = {{"spin", 1.1}}}),
  item("Homing donut", "homing", {body = "seeks", speed = 38, back = "rolls", backSpeed = 24, target = "next", life = 12, effects = {{"spin", 1.2}}}),
  item("Nitro", "nitro", {effects = {{"nitro", 2.2, 132}}}),
  item("Time bomb", "bomb", {body = "clings", wait = 5, target = "next", effects = {{"stop", 1.2}}}),
  item("Paint", "paint", {target = "ahead", effects = {{"cover", 4}}}),
  item("Colour donut", "rainbow", {body = "falls", wait = 2.5, target = "leader", effects = {{"stop", 1.4}}}),
  item("Oil can", "oil", {body = "lies", back = "lies", target = "toucher", life = 40, effects = {{"slow", 2, 0.6}}}),
  item("Star jam", "jam", {effects = {{"invincible", 5, 122}}}),
  item("Police siren", "siren", {effects = {{"disguise", 6}, {"shield", 6}}}),
  item("Ice drone", "drone", {target = "leader", effects = {{"drone", 4}}}),
  item("Big nitro", "bignitro", {trigger = "repeats", every = 6, times = 8, effects = {{"nitro", 1, 134}}}),
  item("Mini donut", "minidonut", {count = 2, body = "rolls", speed = 46, back = "rolls", backSpeed = 26, target = "toucher", life = 4, effects = {{"spin", 0.8}}}),
  item("Shock gun", "shock", {trigger = "repeats", every = 3, times = 4, target = "next", effects = {{"stop", 0.7}}}),
  item("Loudspeaker", "speaker", {target = "near", reach = 18, effects = {{"slow", 1.5, 0.55}}}),
  item("Chaos spray", "chaos", {target = "next", effects = {{"confuse", 3}}}),
  item("Coins", "coins", {effects = {{"coins", 3}}}),
  item("Three ice creams", "icecream3", {count = 3, body = "lies", back = "lies", target = "toucher", life = 40, effects = {{"spin", 1.1}}}),
  item("Three donuts", "donut3", {count = 3, body = "rolls", speed = 42, back = "rolls", backSpeed = 26, target = "toucher", life = 6, effects = {{"spin", 1.1}}}),
  item("Three homing donuts", "homing3", {count = 3, body = "seeks", speed = 38, back = "rolls", backSpeed = 24, target = "next", life = 12, effects = {{"spin", 1.2}}}),
  item("Spring", "spring", {effects = {{"leap", 8}, {"nitro", 0.8, 126}}}),
  item("Shield", "shield", {effects = {{"shield", 8}}}),
}

-- Odds by how many metres the leader is ahead. Whoever leads gets what protects; whoever is last gets what helps.
local names = {icecream = 0, donut = 1, homing = 2, nitro = 3, bomb = 4, paint = 5, rainbow = 6, oil = 7, jam = 8, siren = 9, drone = 10, bignitro = 11,
  minidonut = 12, shock = 13, speaker = 14, chaos = 15, coins = 16, icecream3 = 17, donut3 = 18, homing3 = 19, spring = 20, shield = 21}
local odds = {}
local function row(table, distance, weights)
  local made, total = {idx = #odds, table = table, distance = distance}, 0
  for name, weight in pairs(weights) do
    made["tool_" .. (names[name] or error("no item " .. name))] = weight
    total = total + weight
  end
  made.total = total
  odds[#odds + 1] = made
end
for _, table in ipairs {0, 1, 2, 3, 4} do
  row(table, 0, {icecream = 26, oil = 18, shield = 20, coins = 14, minidonut = 10, siren = 6, icecream3 = 4, spring = 2})
  row(table, 8, {donut = 20, icecream = 10, nitro = 16, homing = 10, shield = 12, minidonut = 10, speaker = 6, chaos = 6, oil = 6, spring = 4})
  row(table, 40, {nitro = 20, homing = 18, donut3 = 8, bomb = 8, paint = 8, chaos = 8, shock = 6, speaker = 6, spring = 8, siren = 5, drone = 3})
  row(table, 110, {nitro = 16, homing3 = 12, bignitro = 14, jam = 14, rainbow = 10, drone = 10, paint = 8, shock = 8, bomb = 6, spring = 2})
  row(table, 240, {bignitro = 30, jam = 30, rainbow = 16, homing3 = 12, drone = 8, nitro = 4})
end
Table "ToolProbabilityVersusCfg" (odds)

-- One row for each driver and level; higher levels last longer and come back sooner.
local skills = {}
local function skill(role, name, o)
  for level = 1, 3 do
    local strength = 1 + (level - 1) * 0.15
    local list = {}
    for i, effect in ipairs(o.effects) do list[i] = {effect[1], effect[2] * (effect[1] == "blink" and 1 or strength), effect[3]} end
    skills[#skills + 1] = {
      id = #skills, role_id = role, skill_level = level, name = name, req_level_min = 0, req_level_max = 99, start_cd = 6, max_skill_num = 1, init_skill_num = 1,
      click_cd = 1, recharge_cd = (o.pause or 18) / strength, is_active = o.passive and 1 or 0, passive_cond = o.passive and 1 or 0, skill_time = (o.time or 0) * strength,
      existTime = 10, physicComp = body[o.body or "none"], physicCompParam1 = o.speed or 0, physicSize = 1,
      targetComp = target[o.target or "self"], targetCompParam1 = o.reach or 0, iconName = "skill_" .. role, objectPrefabName = "skill_" .. role, itemPrefabName = "skill_" .. role,
      effects = effects(list),
    }
  end
end
skill(0, "Fury", {time = 3, effects = {{"invincible", 3, 118}}})
skill(1, "High jump", {time = 1, effects = {{"leap", 8}, {"nitro", 1, 128}}})
skill(2, "Ghost", {time = 4, effects = {{"ghost", 4}, {"ignoreSlow", 4}}})
skill(3, "Sugar rush", {time = 2, effects = {{"nitro", 2, 130}}})
skill(4, "Trail of fire", {time = 3, effects = {{"nitro", 1.5, 126}, {"shield", 3}}})
skill(5, "Charge", {time = 2.5, effects = {{"invincible", 2.5, 124}}})
skill(6, "Piggy bank", {time = 1, effects = {{"coins", 4}}, passive = true, pause = 25})
skill(7, "All terrain", {time = 6, effects = {{"ignoreSlow", 6}}})
skill(8, "Bad dream", {time = 3, target = "near", reach = 30, effects = {{"nightmare", 3}}})
skill(9, "Long throw", {time = 1, body = "rolls", speed = 50, target = "toucher", effects = {{"spin", 1}}})
skill(10, "Blink", {time = 1, effects = {{"blink", 16}}})
skill(11, "Rocket", {time = 2, effects = {{"nitro", 2, 140}, {"shield", 2}}})
Table "RoleSkillCfg" (skills)
