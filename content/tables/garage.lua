-- Karts, wheels, drivers and what they wear, as the menus and the race show them. A row's place is its id.

Table "KartBodyCfg" {
  {_prefabDisplay = "kart_pebble", _susSmallId = 0, _susMidId = 1, _susBigId = 2, _icon = "pebble", _isShow = 1, _weight = 1, _lev = 1, _info = "Kart_Pebble", _engineSoundRes = "Engine_Small"},
  {_prefabDisplay = "kart_comet", _susSmallId = 0, _susMidId = 1, _susBigId = 2, _icon = "comet", _isShow = 1, _weight = 1, _lev = 2, _info = "Kart_Comet", _engineSoundRes = "Engine_Sport"},
  {_prefabDisplay = "kart_acorn", _susSmallId = 0, _susMidId = 1, _susBigId = 2, _icon = "acorn", _isShow = 1, _weight = 0, _lev = 1, _info = "Kart_Acorn", _engineSoundRes = "Engine_Small"},
  {_prefabDisplay = "kart_tugboat", _susSmallId = 0, _susMidId = 1, _susBigId = 2, _icon = "tugboat", _isShow = 1, _weight = 2, _lev = 3, _info = "Kart_Tugboat", _engineSoundRes = "Engine_Big"},
  {_prefabDisplay = "kart_swallow", _susSmallId = 0, _susMidId = 1, _susBigId = 2, _icon = "swallow", _isShow = 1, _weight = 0, _lev = 4, _info = "Kart_Swallow", _engineSoundRes = "Engine_Sport"},
  {_prefabDisplay = "kart_cactus", _susSmallId = 0, _susMidId = 1, _susBigId = 2, _icon = "cactus", _isShow = 1, _weight = 1, _lev = 3, _info = "Kart_Cactus", _engineSoundRes = "Engine_Big"},
}
local boxes = {}
for i = 1, 6 do boxes[i] = {pos_Y = 0.5, size_X = 1.3, size_Y = 1, size_Z = 2} end
Table "KartBodyExCfg" (boxes)

Table "KartWheelCfg" {
  {_prefabDisplay = "wheel_road", _radius = 0.3, _type = 0, _icon = "road", _info = "Wheel_Road"},
  {_prefabDisplay = "wheel_slick", _radius = 0.28, _type = 1, _icon = "slick", _info = "Wheel_Slick"},
  {_prefabDisplay = "wheel_balloon", _radius = 0.4, _type = 2, _icon = "balloon", _info = "Wheel_Balloon"},
  {_prefabDisplay = "wheel_roller", _radius = 0.26, _type = 0, _icon = "roller", _info = "Wheel_Roller"},
}

local drivers = {}
for i, name in ipairs {"Mika", "Bram", "Suki", "Otis", "Fern", "Rook", "Pipa", "Gus"} do
  drivers[i] = {_name = name, _prefabDisplay = "driver_" .. name:lower(), _kartScale = 1, _defaultKartId = (i - 1) % 6, _icon = name:lower(), _weight = i % 3,
    _headHeight = 1.3, _info = "Driver_" .. name}
end
Table "KartRoleCfg" (drivers)

-- Four wheels: left and right, front and back.
local suspensions, places = {}, {}
for i, size in ipairs {0.9, 1, 1.15} do
  suspensions[i] = {_prefabDisplay = "suspension_" .. i, _wheelNum = 4, _wheelScale = size}
  local row = {wheel_exist = 0xa5}
  for name, at in pairs {LF = {-0.55, 0.7}, RF = {0.55, 0.7}, LB = {-0.58, -0.65}, RB = {0.58, -0.65}} do
    row[name .. "_pos_X"], row[name .. "_pos_Y"], row[name .. "_pos_Z"] = at[1] * size, 0.3, at[2] * size
    row[name .. "_Sus_Len"], row[name .. "_Sus_Jump_Speed"], row[name .. "_Sus_Acc"], row[name .. "_Sus_Damp"] = 0.16, 1.2, 40, 6
  end
  places[i] = row
end
Table "KartSuspensionCfg" (suspensions)
Table "KartSuspensionExCfg" (places)

-- Row 0 of each is "nothing on".
Table "DecoAerialCfg" {{_info = "None"}, {_headPrefab = "aerial_star", _rodPrefab = "aerial_rod", _info = "Aerial_Star", _modelParamId = 1}}
Table "DecoNitroCfg" {{_bluefirePrefab = "fire_blue", _redfirePrefab = "fire_red", _info = "Nitro_Plain"}, {_bluefirePrefab = "fire_mint", _redfirePrefab = "fire_pink", _info = "Nitro_Candy", _modelParamId = 2}}
Table "DecoPaintCfg" {{_info = "None"}, {_picName = "paint_stripes", _picNameUI = "stripes", _info = "Paint_Stripes"}}
Table "DecoTyreCfg" {{_tyrePrintPrefab = "trace_plain", _tyreEffectPrefab = "dust_plain", _info = "Tread_Plain"}, {_tyrePrintPrefab = "trace_hearts", _tyreEffectPrefab = "dust_hearts", _info = "Tread_Hearts"}}
Table "DecoRoleHatCfg" {{}, {rarity = 1, prefab_name = "hat_cap"}, {rarity = 2, prefab_name = "hat_crown"}}
Table "RoleHatCfg" {{id = 0, role_id = 0, hat_id = 1, pos = "0,1.3,0", rot = "0,0,0", scale = "1,1,1", nodes_to_hide = "hair"}, {id = 1, role_id = 0, hat_id = 2, pos = "0,1.35,0", rot = "0,0,0", scale = "1,1,1"}}
Table "DecoKartSkinCfg" {{_skin_id = 0, _kart_id = 0}, {_skin_id = 1, _kart_id = 0, _skin_sub_id = 1, _rare = 1, _matReplace = "body:paint_gold"}}
Table "DecoRoleSkinCfg" {{_skin_id = 0, _role_id = 0}, {_skin_id = 1, _role_id = 0, _skin_sub_id = 1, _rare = 1, _matReplace = "suit:suit_red"}}

-- What the power score is made of: steering, speeds, boosts.
Table "ScoreWeightCfg" {
  {weight = 1, min_value = 60, max_value = 140}, {weight = 1.5, min_value = 85, max_value = 115}, {weight = 1, min_value = 110, max_value = 140},
  {weight = 1.2, min_value = 6, max_value = 20}, {weight = 0.5, min_value = 0, max_value = 90}, {weight = 0.8, min_value = 4, max_value = 11},
  {weight = 1, min_value = 0.4, max_value = 1.4}, {weight = 1, min_value = 0.8, max_value = 2.2}, {weight = 1, min_value = 90, max_value = 30},
  {weight = 1, min_value = 180, max_value = 90}, {weight = 1, min_value = 0.1, max_value = 0.4}, {weight = 1, min_value = 0.2, max_value = 0.7},
  {weight = 1, min_value = 1, max_value = 4},
}
Record "ScoreSectionCfg" {b_floor = 0, b_plus_floor = 32, a_minus_floor = 36, a_floor = 39, a_plus_floor = 42, s_minus_floor = 45, s_floor = 48, s_plus_floor = 52, ss_minus_floor = 56, ss_floor = 60, ss_plus_floor = 66}

-- What is in the shop and in rewards. Types: 1 driver, 2 kart, 3 wheels, 5 money, 6 experience.
local items = {{itemType = 5, itemName = "Item_Coins", iconName = "coin"}, {itemType = 6, itemName = "Item_Experience", iconName = "star"}}
for i = 0, 5 do items[#items + 1] = {itemType = 2, itemTypeId = i, itemName = "Kart", iconName = "kart", goldPrice = 500 * i, saleType = 1} end
for i = 0, 3 do items[#items + 1] = {itemType = 3, itemTypeId = i, itemName = "Wheels", iconName = "wheel", goldPrice = 200 * i, saleType = 1} end
for i = 0, 7 do items[#items + 1] = {itemType = 1, itemTypeId = i, itemName = "Driver", iconName = "driver", goldPrice = 800 * i, saleType = 1} end
for i, row in ipairs(items) do row.itemId = i - 1 end
Table "ItemDescCfg" (items)
Table "EquipPlanCfg" {{}, {id = 1, coin = 200}, {id = 2, diamond = 20}}
