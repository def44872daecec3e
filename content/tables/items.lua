-- The race items. An item's place in this list is its kind in the program, which has a look, sounds and a HUD for most of
-- them: rename and tune, do not reorder.
local rows = require "tables.rows"
local numbered, map, spreadParts = rows.numbered, rows.map, rows.spreadParts
local parts = require "tables.parts"
local body, target, trigger, effect = parts.body, parts.target, parts.trigger, parts.effect

-- `dir`: 1 can be thrown both ways, forward first; -1 goes backward; 0 has no direction. `hintUINotice` 1 warns the target.
local items = {
  {name = "Sundae Slick", icon = "sundae", object = "Sundae", dir = -1, existTime = 30, physicSize = 0.7,  -- 0
    physicComp = {body.drop}, physicComp_back = {body.drop}, targetComp = {target.touched}, triggerComp = {trigger.touch},
    effects = {{effect.spin, 0.9}}},
  {name = "Ring Roller", icon = "ring", object = "Ring", dir = 1, existTime = 8, physicSize = 0.7,  -- 1
    physicComp = {body.roll, 52}, physicComp_back = {body.roll, 20}, targetComp = {target.touched}, triggerComp = {trigger.touch},
    effects = {{effect.spin, 1}}},
  {name = "Ring Seeker", icon = "ring_seeker", object = "RingSeeker", dir = 1, existTime = 10, physicSize = 0.7, hintUINotice = 1,  -- 2
    physicComp = {body.homing, 50}, physicComp_back = {body.drop}, targetComp = {target.ahead}, triggerComp = {trigger.touch},
    effects = {{effect.spin, 1}}},
  {name = "Nitro Flask", icon = "nitro", held = "Nitro",  -- 3
    effects = {{effect.speed, 1.8, 172}}},
  {name = "Tick-Tock Melon", icon = "melon", object = "Melon", dir = 1, existTime = 12, physicSize = 0.8, hintUINotice = 1,  -- 4
    physicComp = {body.throw, 30, 2}, physicComp_back = {body.drop}, targetComp = {target.around, 7}, triggerComp = {trigger.delay, 5},
    effects = {{effect.stop, 1.2}}},
  {name = "Paint Pop", icon = "paint", held = "PaintPop",  -- 5
    targetComp = {target.allAhead}, effects = {{effect.cover, 4}}},
  {name = "Rainbow Ring", icon = "ring_rainbow", object = "RingRainbow", existTime = 12, physicSize = 1, hintUINotice = 1,  -- 6
    physicComp = {body.homing, 75}, targetComp = {target.leader}, triggerComp = {trigger.delay, 3}, effects = {{effect.stop, 1.3}}},
  {name = "Oil Tin", icon = "oil", object = "Oil", dir = -1, existTime = 25, physicSize = 1.1,  -- 7
    physicComp = {body.drop}, physicComp_back = {body.drop}, targetComp = {target.touched}, triggerComp = {trigger.touch},
    effects = {{effect.slow, 1.4, 0.55}}},
  {name = "Glow Berry", icon = "berry", held = "Berry",  -- 8
    effects = {{effect.invincible, 5, 150}}},
  {name = "Siren Suit", icon = "siren", held = "Siren",  -- 9
    effects = {{effect.disguise, 5, 165}}},
  {name = "Frost Drone", icon = "drone", held = "Drone", hintUINotice = 1,  -- 10
    targetComp = {target.ahead}, triggerComp = {trigger.delay, 0.8}, effects = {{effect.freeze, 1.6}}},
  {name = "Giant Flask", icon = "nitro_giant", held = "NitroGiant",  -- 11
    triggerComp = {trigger.press, 0.6, 6}, effects = {{effect.speed, 0.7, 175}}},
  {name = "Crumb Rings", icon = "ring_crumbs", held = "RingCrumbs", object = "RingCrumb", dir = 1, existTime = 4, physicSize = 0.4,  -- 12
    physicComp = {body.roll, 62}, targetComp = {target.touched}, triggerComp = {trigger.press, 0.35, 5}, effects = {{effect.slow, 0.6, 0.7}}},
  {name = "Shock Fork", icon = "shock", held = "ShockFork",  -- 13
    targetComp = {target.around, 14}, triggerComp = {trigger.series, 0.5, 7}, effects = {{effect.slow, 0.5, 0.75}}},
  {name = "Big Horn", icon = "horn", held = "Horn",  -- 14
    targetComp = {target.around, 10}, effects = {{effect.spin, 0.8}}},
  {name = "Dizzy Bubble", icon = "bubble", held = "Bubble", hintUINotice = 1,  -- 15
    targetComp = {target.ahead}, effects = {{effect.confuse, 3}}},
  {name = "Coin Purse", icon = "purse", held = "Purse",  -- 16
    effects = {{effect.coins, 5}}},
  {name = "Triple Sundae", icon = "sundae_three", object = "Sundae", dir = -1, existTime = 30, physicSize = 0.7,  -- 17
    physicComp_hold = {body.carried, 3}, physicComp = {body.drop}, physicComp_back = {body.drop}, targetComp = {target.touched},
    triggerComp = {trigger.touch}, effects = {{effect.spin, 0.9}}},
  {name = "Triple Ring", icon = "ring_three", object = "Ring", dir = 1, existTime = 8, physicSize = 0.7,  -- 18
    physicComp_hold = {body.carried, 3}, physicComp = {body.roll, 52}, physicComp_back = {body.roll, 20}, targetComp = {target.touched},
    triggerComp = {trigger.touch}, effects = {{effect.spin, 1}}},
  {name = "Triple Seeker", icon = "ring_seeker_three", object = "RingSeeker", dir = 1, existTime = 10, physicSize = 0.7, hintUINotice = 1,  -- 19
    physicComp_hold = {body.carried, 3}, physicComp = {body.homing, 50}, physicComp_back = {body.drop}, targetComp = {target.ahead},
    triggerComp = {trigger.touch}, effects = {{effect.spin, 1}}},
  {name = "Feather Cloak", icon = "feather", held = "Feather",  -- 20
    effects = {{effect.ghost, 4}}},
  {name = "Soap Shield", icon = "shield", held = "Soap",  -- 21
    effects = {{effect.shield, 12, 1}}},
}

-- How often a box gives which item, by the metres to the leader: whoever leads gets what defends, whoever is far behind gets
-- what brings the race back. Names are the items' icons.
local brackets = {
  {0, {sundae = 18, oil = 14, ring = 12, shield = 16, purse = 18, nitro = 8, horn = 8, feather = 6}},
  {30, {sundae = 8, ring = 16, ring_seeker = 12, nitro = 16, shield = 8, paint = 8, bubble = 8, sundae_three = 6, ring_three = 6, shock = 6,
    horn = 6}},
  {90, {ring_seeker = 14, nitro = 20, drone = 10, melon = 9, paint = 8, ring_crumbs = 7, ring_three = 8, ring_seeker_three = 8, shock = 8,
    bubble = 8}},
  {180, {nitro = 16, nitro_giant = 20, berry = 16, siren = 16, ring_rainbow = 8, ring_seeker_three = 12, drone = 12}},
}

-- Tables by number: 0 everywhere, 1 for beginners without the nasty ones, 2 with a good deal more of them, 3 and 4 for races
-- over the internet, alone and in teams.
local gentle = {melon = 0, ring_rainbow = 0, drone = 0, bubble = 0, shock = 0}
local wild = {melon = 3, ring_rainbow = 3, ring_three = 2, ring_seeker_three = 2}
local odds = {}
for number, change in ipairs {{}, gentle, wild, {}, {ring_rainbow = 0}} do
  for _, bracket in ipairs(brackets) do
    local row = {table = number - 1, distance = bracket[1], total = 0}
    for place, item in ipairs(items) do
      local weight = (bracket[2][item.icon] or 0) * (change[item.icon] or 1)
      row["tool_" .. place - 1] = weight
      row.total = row.total + weight
    end
    odds[#odds + 1] = row
  end
end

return {
  ToolCfg = numbered(map(items, function(item)
    local row = spreadParts(item)
    row.icon, row.object, row.held = nil, nil, nil
    row.iconName, row.objectPrefabName, row.itemPrefabName = "item_" .. item.icon, item.object, item.held or item.object
    return row
  end)),
  ToolProbabilityVersusCfg = numbered(odds, "idx"),
}
