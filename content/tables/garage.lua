-- Karts, wheels, drivers and what they wear, as the menus and the race show them. A row's place is its id.

local function titled(name) return name:sub(1, 1):upper() .. name:sub(2) end

local bodies, boxes = {}, {}
-- How heavy a kart is, how good, and how it sounds.
for i, it in ipairs(complete(kartBodies, {{1, 1, "Small"}, {1, 2, "Sport"}, {0, 1, "Small"}, {2, 3, "Big"}, {0, 4, "Sport"},
    {1, 3, "Big"}, {2, 2, "Small"}, {1, 4, "Big"}})) do
  local name = kartBodies[i]
  bodies[i] = {_prefabDisplay = "kart_" .. name, _susSmallId = 0, _susMidId = 1, _susBigId = 2, _icon = name, _isShow = 1,
    _weight = it[1], _lev = it[2],
    _info = "Kart_" .. titled(name), _engineSoundRes = "Engine_" .. it[3]}
  boxes[i] = {pos_Y = 0.5, size_X = 1.3, size_Y = 1, size_Z = 2}
end
Table "KartBodyCfg" (bodies)
Table "KartBodyExCfg" (boxes)

local wheels = {}
for i, wheel in ipairs(kartWheels) do
  wheels[i] = {_prefabDisplay = "wheel_" .. wheel.name, _radius = wheel.radius, _type = wheel.size, _icon = wheel.name,
    _info = "Wheel_" .. titled(wheel.name)}
end
Table "KartWheelCfg" (wheels)

local drivers = {}
for i, id in ipairs(kartDrivers) do
  local name = titled(id)
  drivers[i] = {_name = name, _prefabDisplay = "driver_" .. id, _kartScale = 1, _defaultKartId = i - 1, _icon = id, _weight = i % 3,
    _headHeight = 1.1, _info = "Driver_" .. name}
end
Table "KartRoleCfg" (drivers)

local suspensions, places = {}, {}
for i, wide in ipairs(kartSuspensions) do
  suspensions[i] = {_prefabDisplay = "suspension_" .. i, _wheelNum = 4, _wheelScale = 1}
  local row = {wheel_exist = 0xa5}
  for _, place in ipairs(wheelPlaces) do
    local name, at = place.name, place.at
    row[name .. "_pos_X"], row[name .. "_pos_Y"], row[name .. "_pos_Z"] = at[1] * wide, kartAxle + at[2], at[3]
    row[name .. "_Sus_Len"], row[name .. "_Sus_Jump_Speed"], row[name .. "_Sus_Acc"], row[name .. "_Sus_Damp"] = 0.1, 1.6, 200, 10
  end
  places[i] = row
end
Table "KartSuspensionCfg" (suspensions)
Table "KartSuspensionExCfg" (places)

-- Row 0 of each is "nothing on".
local aerials, flames = {{_info = "None"}}, {{_bluefirePrefab = "fire_blue", _info = "Wear_Plain"}}
for i, it in ipairs(kartAerials) do
  aerials[i + 1] = {_headPrefab = "aerial_" .. it.name:lower(), _rodPrefab = "aerial_rod", _info = "Wear_" .. it.name, _modelParamId = 1}
end
for i, it in ipairs(kartFlames) do
  flames[i + 1] = {_bluefirePrefab = "fire_" .. it.name:lower(), _info = "Wear_" .. it.name, _modelParamId = 2}
end
Table "DecoAerialCfg" (aerials)
Table "DecoNitroCfg" (flames)
-- Whoever has chosen no paint throws the plain one.
Table "DecoPaintCfg" {{_picName = "paint_plain", _picNameUI = "Paint/plain", _info = "Splash_0"},
  {_picName = "paint_stripes", _picNameUI = "Paint/stripes", _info = "Splash_1"}}
Table "DecoTyreCfg" {{_tyrePrintPrefab = "trace_plain", _tyreEffectPrefab = "dust_plain", _info = "Tread_0"},
  {_tyrePrintPrefab = "trace_hearts", _tyreEffectPrefab = "dust_hearts", _info = "Tread_1"}}
local hats, hair = {{}}, {}
for i, it in ipairs(kartHats) do
  hats[i + 1] = {rarity = 1, prefab_name = "hat_" .. it.name:lower()}
  hair[i] = {hat_id = i, pos = "0,1.3,0", rot = "0,0,0", scale = "1,1,1", nodes_to_hide = "hair", nodes_to_show = it.open and "short"}
end
Table "DecoRoleHatCfg" (hats)
Table "RoleHatCfg" (hair)
-- Skin 0 is the look without one.
local function skins(names, owner, prefix)
  local rows = {{_skin_id = 0, [owner] = -1}}
  eachSkin(names, function(id, skin, place) rows[id + 1] = {_skin_id = id, [owner] = place - 1, _skin_sub_id = (id - 1) % #kartLooks + 1,
    _rare = 1, _prefabDisplay = prefix .. skin} end)
  return rows
end
Table "DecoKartSkinCfg" (skins(kartBodies, "_kart_id", "kart_"))
Table "DecoRoleSkinCfg" (skins(kartDrivers, "_role_id", "driver_"))

-- What the power score is made of: steering, speeds, boosts.
Table "ScoreWeightCfg" {
  {weight = 1, min_value = 60, max_value = 140}, {weight = 1.5, min_value = 85, max_value = 115},
  {weight = 1, min_value = 110, max_value = 140},
  {weight = 1.2, min_value = 6, max_value = 20}, {weight = 0.5, min_value = 0, max_value = 90},
  {weight = 0.8, min_value = 4, max_value = 11},
  {weight = 1, min_value = 0.4, max_value = 1.4}, {weight = 1, min_value = 0.8, max_value = 2.2},
  {weight = 1, min_value = 90, max_value = 30},
  {weight = 1, min_value = 180, max_value = 90}, {weight = 1, min_value = 0.1, max_value = 0.4},
  {weight = 1, min_value = 0.2, max_value = 0.7},
  {weight = 1, min_value = 1, max_value = 4},
}
Record "ScoreSectionCfg" {b_floor = 0, b_plus_floor = 32, a_minus_floor = 36, a_floor = 39, a_plus_floor = 42, s_minus_floor = 45,
  s_floor = 48, s_plus_floor = 52, ss_minus_floor = 56, ss_floor = 60, ss_plus_floor = 66}

-- Everything that players own, win or buy. Types: 1 driver, 2 kart, 3 wheels, 4 strengthening, 5 money, 6 experience, 7 aerial,
-- 8 paint, 9 flames, 10 tread, 11 hat, 12 kart skin, 13 driver skin.
local items = {
  {itemType = 5, itemName = "Coins", iconName = "coin", describe = "Item_Coins"},
  {itemType = 6, itemName = "Experience", iconName = "star", describe = "Item_Experience"},
}
local function add(type, id, name, price, text)
  items[#items + 1] = {itemType = type, itemTypeId = id, itemName = name, iconName = name:lower(), goldPrice = price, saleType = 1,
    describe = text}
end
local function sell(type, price, things, first)
  for i, thing in ipairs(things) do
    local id = (first or 0) + i - 1
    add(type, id, titled(thing.name or thing), price * id)
  end
end
local function sellWorn(type, things) for id, it in ipairs(things) do add(type, id, it.name, it.price, "Wear_" .. it.name) end end
sell(2, 500, kartBodies)
sell(3, 200, kartWheels)
sell(1, 800, kartDrivers)
sell(4, 150, {"Engine", "Tank"}, 1)
sellWorn(7, kartAerials)
sell(8, 300, {"Stripes"}, 1)
sellWorn(9, kartFlames)
sell(10, 400, {"Hearts"}, 1)
sellWorn(11, kartHats)
eachSkin(kartBodies, function(id, skin) add(12, id, skin, 900 * id) end)
eachSkin(kartDrivers, function(id, skin) add(13, id, skin, 900 * id) end)
Table "ItemDescCfg" (items)

-- Strengthening parts raise the values that StrengthDataCfg lists; each belongs into one place of a kart.
Table "StrengthPosCfg" {
  {count = 2, openLevel = "1:12", posName = "Part_Engine", tip = "Part_Engine"},
  {count = 1, openLevel = "6", posName = "Part_Tank", tip = "Part_Tank"},
}
Table "StrengthDescCfg" {
  {name = "None"},
  {name = "Part_Engine", lev = 1, equipPositionType = 0, composeCost = 3, composeGoldConsume = 100, decomposeCost = 1,
    decomposeGoldConsume = 20},
  {name = "Part_Tank", lev = 1, property = 1, equipPositionType = 1, composeCost = 3, composeGoldConsume = 100, decomposeCost = 1,
    decomposeGoldConsume = 20},
}

local onSale = {}
for i, item in ipairs(items) do
  if (item.goldPrice or 0) > 0 then onSale[#onSale + 1] = {itemId = i - 1, canBuy = 1, viewTo = item.itemType, btnText = "Btn_Buy"} end
end
Table "MallCfg" (onSale)
Table "MallPackCfg" {{itemList = "4_1:9_1:0_500", kartId = 2, tyreId = 1}}
Table "EquipPlanCfg" {{}, {coin = 200}, {diamond = 20}}
