-- Rewards are written by name: reward("Coins", 200, "Anvil", 1).
local placeOf = require("tables.rows").placeOf
local items = require("tables.belongings").ItemDescCfg

return function(...)
  local words, list = {...}, {}
  for i = 1, #words, 2 do list[#list + 1] = placeOf(items, words[i], "itemName") .. "_" .. words[i + 1] end
  return table.concat(list, ":")
end
