-- What comes out of the boxes, and what drivers can do. An item's place in its list is its kind in the program, which has a
-- look, sounds and a HUD for most of them: rename and tune, do not reorder.
--
-- Both are put together from parts, each a word with a few numbers. The order of the words is that of the simulation.
local function words(text)
  local places, place = {}, 0
  for word in text:gmatch("%S+") do places[word], place = place, place + 1 end
  return places
end
local parts = {
  -- drops and thrown things: rolls, seeks: m/s; falls: seconds on the way; clings: metres ahead; circles: how many
  body = words "none lies rolls seeks falls clings circles",
  -- near: metres
  target = words "self next leader ahead near toucher team",
  -- after: seconds; series: seconds apart, how many; press: seconds apart at least, seconds in all
  trigger = words "now touch after series press",
  -- Seconds first, but for coins (how many), blink (metres) and leap (m/s upwards). Then nitro: km/h and its kind; slow: the
  -- part of the speed that is left; shield: hits. What harms goes to the target, the rest to the user.
  effect = words "none nitro slow spin stop shield invincible disguise cover confuse coins ghost ignoreSlow nightmare drone blink leap",
}
-- The third number of a nitro where it is not the common item nitro: 11 counts for no combo.
local plainNitro, jumpNitro, blinkNitro = 11, 13, 14

-- Writes a part's three fields, such as physicComp_hold, physicCompParam1_hold and physicCompParam2_hold.
local function put(row, kind, field, part, ending)
  if not part then return end
  ending = ending or ""
  row[field .. ending] = parts[kind][part[1]] or error("no " .. kind .. " " .. tostring(part[1]))
  row[field .. "Param1" .. ending] = part[2]
  row[field .. "Param2" .. ending] = part[3]
end

local function rowOf(o)
  local row = {existTime = o.life or 20, physicSize = o.size or 0.6, hintUINotice = o.warns and 1 or 0, effects = {}}
  put(row, "body", "physicComp", o.hold, "_hold")
  put(row, "body", "physicComp", o.body)
  put(row, "target", "targetComp", o.target)
  put(row, "trigger", "triggerComp", o.trigger)
  for i, effect in ipairs(o.effects) do
    row.effects[i] = {
      effectComp = parts.effect[effect[1]] or error("no effect " .. tostring(effect[1])),
      effectCompParam1 = effect[2], effectCompParam2 = effect[3], effectCompParam3 = effect[4],
    }
  end
  return row
end

-- dir: -1 goes behind, 1 forward, or behind on request; 0 has no direction. shape: of the thing on the road, where it is
-- not the item's own.
local function item(name, icon, o)
  local row = rowOf(o)
  put(row, "body", "physicComp", o.back, "_back")
  row.name, row.iconName, row.dir = name, icon, o.dir or 0
  row.objectPrefabName, row.itemPrefabName = "item_" .. (o.shape or icon), "held_" .. icon
  return row
end

local iceCream = {dir = -1, life = 40, body = {"lies"}, target = {"toucher"}, trigger = {"touch"}, effects = {{"spin", 1}}}
local donut = {dir = 1, life = 6, body = {"rolls", 42}, back = {"rolls", 18}, target = {"toucher"}, trigger = {"touch"},
  effects = {{"spin", 1}}}
local homing = {dir = 1, life = 12, body = {"seeks", 38}, back = {"rolls", 18}, target = {"next"}, trigger = {"touch"}, warns = true,
  effects = {{"spin", 1.1}}}
local function three(shape, single)
  return with({shape = shape, hold = {"circles", 3}}, single)
end

Table "ToolCfg" {
  item("Ice cream", "icecream", iceCream),  -- 0
  item("Donut", "donut", donut),
  item("Homing donut", "homing", homing),
  item("Nitro", "nitro", {effects = {{"nitro", 2.2, 132}}}),
  item("Time bomb", "bomb", {dir = 1, life = 40, size = 0.8, body = {"clings", 16}, back = {"clings"}, target = {"near", 6},
    trigger = {"after", 5}, effects = {{"stop", 1.2}}}),
  item("Paint", "paint", {target = {"ahead"}, effects = {{"cover", 4}}}),  -- 5
  item("Colour donut", "rainbow", {body = {"falls", 1.5}, target = {"leader"}, trigger = {"after", 2}, warns = true,
    effects = {{"stop", 1.3}}}),
  item("Oil can", "oil", {dir = -1, life = 40, size = 1, body = {"lies"}, target = {"toucher"}, trigger = {"touch"},
    effects = {{"spin", 0.5}, {"slow", 2, 0.6}}}),
  item("Star jam", "jam", {target = {"toucher"}, effects = {{"invincible", 5}, {"nitro", 5, 120, plainNitro}, {"spin", 0.9}}}),
  item("Police siren", "siren", {target = {"toucher"}, effects = {{"disguise", 6}, {"nitro", 6, 124, plainNitro}, {"spin", 0.7}}}),
  item("Ice drone", "drone", {target = {"next"}, trigger = {"after", 0.8}, effects = {{"drone", 2}, {"slow", 2, 0.5}}}),  -- 10
  item("Big nitro", "bignitro", {trigger = {"press", 0.6, 6}, effects = {{"nitro", 0.8, 134, plainNitro}}}),
  item("Mini donut", "minidonut", {dir = 1, life = 4, size = 0.3, body = {"rolls", 46}, back = {"rolls", 20}, target = {"toucher"},
    trigger = {"press", 0.7, 4}, effects = {{"slow", 0.8, 0.6}}}),
  item("Shock gun", "shock", {target = {"near", 16}, trigger = {"series", 0.5, 7}, effects = {{"slow", 0.6, 0.7}}}),
  item("Loudspeaker", "speaker", {target = {"near", 14}, effects = {{"spin", 0.8}}}),
  item("Chaos spray", "chaos", {target = {"next"}, effects = {{"confuse", 3}}}),  -- 15
  item("Coins", "coins", {effects = {{"coins", 3}}}),
  item("Three ice creams", "icecream3", three("icecream", iceCream)),
  item("Three donuts", "donut3", three("donut", donut)),
  item("Three homing donuts", "homing3", three("homing", homing)),
  item("Spring", "spring", {effects = {{"leap", 8}, {"nitro", 0.8, 126, plainNitro}}}),  -- 20
  item("Shield", "shield", {effects = {{"shield", 10, 1}}}),
}

-- Odds by how many metres the leader is ahead. Whoever leads gets what protects; whoever is last gets what helps.
local names = {icecream = 0, donut = 1, homing = 2, nitro = 3, bomb = 4, paint = 5, rainbow = 6, oil = 7, jam = 8, siren = 9,
  drone = 10, bignitro = 11,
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
  row(table, 0, {icecream = 24, oil = 16, shield = 20, coins = 14, minidonut = 8, speaker = 8, icecream3 = 6, spring = 4})
  row(table, 8, {donut = 20, icecream = 10, nitro = 16, homing = 10, shield = 10, minidonut = 10, speaker = 6,
    chaos = 8, oil = 6, spring = 4})
  row(table, 40, {nitro = 20, homing = 16, donut3 = 8, bomb = 8, paint = 8, chaos = 8, shock = 8, drone = 8, speaker = 4,
    spring = 6, siren = 6})
  row(table, 110, {nitro = 14, homing3 = 12, bignitro = 16, jam = 14, siren = 10, rainbow = 8, drone = 8, paint = 6, shock = 6, bomb = 6})
  row(table, 240, {bignitro = 30, jam = 26, siren = 18, rainbow = 10, homing3 = 12, nitro = 4})
end
Table "ToolProbabilityVersusCfg" (odds)

-- One row for each driver and level; higher levels last longer and come back sooner. Only the time of an effect grows, and
-- only where it is one.
local fixed = {coins = true, blink = true, leap = true}
local skills = {}
local function skill(role, name, o)
  for level = 1, 3 do
    local strength = 1 + (level - 1) * 0.15
    local effects = {}
    for i, effect in ipairs(o.effects) do
      effects[i] = {effect[1], effect[2] * (fixed[effect[1]] and 1 or strength), effect[3], effect[4]}
    end
    local made = rowOf({body = o.body, target = o.target, trigger = o.trigger, life = 10, effects = effects})
    made.id, made.role_id, made.skill_level, made.name = #skills, role, level, name
    made.req_level_min, made.req_level_max = 0, 99
    made.start_cd, made.max_skill_num, made.init_skill_num, made.click_cd = 6, 1, 1, 1
    made.recharge_cd, made.skill_time = (o.pause or 18) / strength, o.time * strength
    made.is_active, made.passive_cond = o.passive and 1 or 0, o.passive and 1 or 0
    made.objectPrefabName = o.body and "skill_" .. role
    skills[#skills + 1] = made
  end
end
skill(0, "Fury", {time = 3, target = {"near", 9}, trigger = {"series", 0.75, 5}, effects = {{"slow", 0.7, 0.7}}})
skill(1, "High jump", {time = 2, effects = {{"leap", 8}, {"nitro", 1, 128, jumpNitro}}})
skill(2, "Ghost", {time = 4, effects = {{"ghost", 4}, {"ignoreSlow", 4}}})
skill(3, "Sugar rush", {time = 2, effects = {{"nitro", 2, 130}}})
skill(4, "Trail of fire", {time = 3, effects = {{"nitro", 3, 122, plainNitro}, {"ignoreSlow", 3}}})
skill(5, "Charge", {time = 2.5, target = {"toucher"}, effects = {{"invincible", 2.5}, {"nitro", 2.5, 124, plainNitro}, {"spin", 0.8}}})
skill(6, "Piggy bank", {time = 8, passive = true, pause = 25, effects = {{"coins", 4}, {"shield", 8, 1}}})
skill(7, "All terrain", {time = 6, effects = {{"ignoreSlow", 6}}})
skill(8, "Bad dream", {time = 3, target = {"near", 30}, effects = {{"nightmare", 3}}})
skill(9, "Long throw", {time = 1, body = {"seeks", 44}, target = {"next"}, trigger = {"touch"},
  effects = {{"spin", 1}, {"nitro", 1.2, 126, plainNitro}}})
skill(10, "Blink", {time = 0.6, effects = {{"blink", 16}, {"ghost", 0.6}, {"nitro", 0.6, 126, blinkNitro}}})
skill(11, "Rocket", {time = 2, target = {"toucher"}, effects = {{"invincible", 2}, {"nitro", 2, 140, plainNitro}, {"spin", 1}}})
Table "RoleSkillCfg" (skills)
