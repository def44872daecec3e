-- Levels, what opens at them, gifts, the shop, and what the loading screen has to say.
local rows = require "tables.rows"
local numbered, map = rows.numbered, rows.map
local reward = require "tables.reward"
local belongings = require "tables.belongings"

local levels, total = {}, 0
for level = 0, 30 do
  levels[#levels + 1] = {allExp = total, unlockShowText = (level == 3 or level == 5 or level == 6) and "Level_Opens_" .. level or ""}
  total = total + 60 + 40 * level
end

-- A module's place is its number in the menus.
local modules = {
  {name = "Story", level = 0}, {name = "Garage", level = 0}, {name = "Licence", level = 1}, {name = "Shop", level = 2},
  {name = "Workshop", level = 3, mask = 1}, {name = "LanRoom", level = 4}, {name = "Ghost", level = 5, hidden = 1}, {name = "Cup", level = 6, mask = 1},
}

local tips = {
  {"0_4", {"Hold the drift until the sparks turn red.", "Rev up when the countdown says 1, not before.",
    "Whoever leads gets what defends. Hold on to it.", "Behind another kart the air carries you."}},
  {"5_60", {"A perfect start needs the needle just before the red.", "Throw a ring backwards: nobody expects it.",
    "Let go of the drift where the road is straight.", "Two boosts in a row are a combo. So are nine."}},
}
local tipRows = {}
for _, range in ipairs(tips) do
  for number, text in ipairs(range[2]) do
    tipRows[#tipRows + 1] = {_levelRange = range[1], _cntId = number - 1, _cnt = text, _typeId = 1, _showImgs = "loading_seaside:loading_mountain"}
  end
end

local function checkIn(year, month, first, last)
  local row = {startYear = year, startMonth = month, startDay = first, endYear = year, endMonth = month, endDay = last}
  for day = 1, 7 do row["day" .. day .. "Reward"] = day == 7 and reward("Coins", 500, "Gems", 10) or reward("Coins", 50 * day) end
  return row
end
local periods = {}
for year = 2026, 2030 do
  for month = 1, 12 do
    for _, first in ipairs {1, 15} do periods[#periods + 1] = checkIn(year, month, first, first + 6) end
  end
end

local onSale = {}
for _, item in ipairs(belongings.ItemDescCfg) do
  if item.goldPrice > 0 then onSale[#onSale + 1] = {itemId = item.itemId, canBuy = 1, viewTo = item.itemType, btnText = "Button_Buy"} end
end

return {
  PlayerLevCfg = numbered(levels),
  ModuleUnlockCfg = numbered(map(modules, function(module)
    return {
      _unlockRequire = "level_" .. module.level, _initHide = module.hidden or 0, _maskHasImg = module.mask or 0,
      _desc = "Module_" .. module.name, _unlockTxt = "Module_" .. module.name .. "_Open",
    }
  end)),
  LoadingTipsCfg = numbered(tipRows),
  SevenDayCheckInCfg = periods,
  RewardGroupCfg = numbered({
    {rewardList = reward("Coins", 100), desc = "Reward_Small"},
    {rewardList = reward("Coins", 300, "Gems", 3), desc = "Reward_Good"},
    {rewardList = reward("Coins", 800, "Gems", 10, "Tickets", 2), desc = "Reward_Great"},
  }, "rewardId"),
  EquipPlanCfg = numbered {{}, {coin = 1000}, {coin = 3000, diamond = 30}},
  MallCfg = numbered(onSale),
  MallPackCfg = numbered {{itemList = reward("Anvil", 1, "Dune", 1, "Coins", 500), kartId = 2, tyreId = 2}},
}
