-- Everything that a player can own, win or buy.
local rows = require "tables.rows"
local numbered, placeOf = rows.numbered, rows.placeOf
local karts, drivers, decorations = require "tables.karts", require "tables.drivers", require "tables.decorations"

-- kinds of items
local normal, role, kart, tyre, stren, money, exp, aerial, paint, boost, tread, hat, kartSkin, roleSkin, packed =
  0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14

local items = {}
-- `typeId`: the row in the table of its kind. `price` is in coins; one of 0 is not for sale.
local function add(kind, typeId, name, price, icon, description)
  items[#items + 1] = {
    itemType = kind, itemTypeId = typeId, itemName = name, goldPrice = price or 0, diamondPrice = math.ceil((price or 0) / 50),
    currencyTypeInMall = (price or 0) > 0 and "1_2" or "", saleType = 1, salePrice = math.floor((price or 0) / 4), oneGameSaleCount = 1,
    iconName = icon, describe = description or "", itemDesc = description or "",
  }
end

add(money, 0, "Coins", 0, "icon_coin", "Item_Coins")
add(money, 1, "Gems", 0, "icon_gem", "Item_Gems")
add(money, 2, "Tickets", 0, "icon_ticket", "Item_Tickets")
add(exp, 0, "Experience", 0, "icon_star", "Item_Experience")
add(normal, 0, "Name Plate", 500, "icon_plate", "Item_NamePlate")

local kartPrices = {Sparrow = 1800, Anvil = 2600, Skimmer = 3200, Thistle = 3200, Lantern = 4800}
for id, row in ipairs(karts.KartBodyCfg) do
  local name = karts.KartCfg[id].name
  add(kart, row.id, name, kartPrices[name], row._icon, row._info)
end
for id, row in ipairs(karts.KartWheelCfg) do
  add(tyre, row.id, karts.WheelParamCfg[id].name, id > 1 and 600 + 300 * id or 0, row._icon, row._info)
end
for id, row in ipairs(drivers.KartRoleCfg) do
  add(role, row.id, row._name, id > 3 and 1000 + 400 * id or 0, "icon_role_" .. row._icon, row._info)
end
for _, kind in ipairs {{aerial, "DecoAerialCfg", "Aerial"}, {paint, "DecoPaintCfg", "Paint"}, {boost, "DecoNitroCfg", "Flame"},
                       {tread, "DecoTyreCfg", "Tread"}} do
  for id, row in ipairs(decorations[kind[2]]) do
    if id > 1 then add(kind[1], row.id, kind[3] .. " " .. row.id, 400 * id, "icon_" .. kind[3]:lower() .. "_" .. row.id, row._info) end
  end
end
for id, row in ipairs(decorations.DecoRoleHatCfg) do
  if id > 1 then add(hat, row.id, row.prefab_name:gsub("Hat_", "") .. "", 500 * row.rarity, "icon_" .. row.prefab_name:lower()) end
end
for _, row in ipairs(decorations.DecoKartSkinCfg) do add(kartSkin, row._skin_id, row._prefabDisplay, 900 * row._rare, "icon_" .. row._prefabDisplay) end
for _, row in ipairs(drivers.DecoRoleSkinCfg) do add(roleSkin, row._skin_id, row._prefabDisplay, 900 * row._rare, "icon_" .. row._prefabDisplay) end

-- Strengthening parts: three places on a kart, each with parts in three sizes.
local places = {
  {posName = "Strength_Engine", count = 2, openLevel = "1:12", parts = {"Gear", "acc", 1.2}},
  {posName = "Strength_Frame", count = 2, openLevel = "4:16", parts = {"Bolt", "max_speed", 0.5}},
  {posName = "Strength_Tank", count = 1, openLevel = "8", parts = {"Valve", "first_boost_time", 0.04}},
}
local strengthening, bonuses = {}, {}
for place, position in ipairs(places) do
  for size = 1, 3 do
    local name, field, gain = unpack(position.parts)
    strengthening[#strengthening + 1] = {
      name = name .. " " .. size, lev = size, property = place - 1, equipPositionType = place - 1,
      composeCost = 3, composeGoldConsume = 100 * size, decomposeCost = 1, decomposeGoldConsume = 20 * size,
    }
    bonuses[#bonuses + 1] = {name = name .. " " .. size, [field] = gain * size}
    add(stren, #strengthening - 1, name .. " " .. size, 200 * size, "icon_" .. name:lower() .. "_" .. size, position.posName)
  end
  position.parts, position.tip = nil, position.posName .. "_Tip"
end

add(packed, 0, "Starter Pack", 1500, "icon_pack", "Item_StarterPack")
numbered(items, "itemId")

return {
  ItemDescCfg = items,
  StrengthPosCfg = numbered(places, "idType"),
  StrengthDescCfg = numbered(strengthening),
  StrengthDataCfg = numbered(bonuses),
}
