-- What players put on their karts and drivers. The first of each kind is the plain look that everybody starts with. Some
-- bring a little extra, named here and written out in ModelParamCfg.
local rows = require "tables.rows"
local numbered, map, placeOf = rows.numbered, rows.map, rows.placeOf
local karts = require "tables.karts"

local extras = {
  {name = "none"},
  {name = "grip", traction = 0.2},
  {name = "kick", acc = 0.8},
  {name = "glide", max_speed = 0.4},
  {name = "spark", first_boost_time = 0.03, second_boost_time = 0.05},
  {name = "charge", speed_mode_accum_blue = 0.006, speed_mode_accum_red = 0.01},
}
local function extra(name) return placeOf(extras, name) end

local kartSkins = {
  {kart = "Pebble", look = "Ladybird", rare = 2}, {kart = "Sparrow", look = "Stripes", rare = 2}, {kart = "Anvil", look = "Copper", rare = 3},
}

-- Hats hide what they would stick through.
local hats = {
  {name = "", hide = "0"},
  {name = "Hat_Cap", rarity = 1, extra = "grip", hide = "Hair"},
  {name = "Hat_Helmet", rarity = 2, extra = "glide", hide = "Hair|Ears"},
  {name = "Hat_Flower", rarity = 1, extra = "kick", hide = "0"},
  {name = "Hat_Crown", rarity = 4, extra = "charge", hide = "0"},
}

return {
  ModelParamCfg = numbered(extras),

  DecoAerialCfg = numbered {
    {_info = "Aerial_Info_0"},
    {_headPrefab = "Aerial_Ball", _rodPrefab = "Aerial_Rod", _info = "Aerial_Info_1", _modelParamId = extra "grip"},
    {_headPrefab = "Aerial_Star", _rodPrefab = "Aerial_Rod", _info = "Aerial_Info_2", _modelParamId = extra "kick"},
    {_headPrefab = "Aerial_Flag", _rodPrefab = "Aerial_Rod", _info = "Aerial_Info_3", _modelParamId = extra "glide"},
  },
  DecoNitroCfg = numbered {
    {_bluefirePrefab = "Flame_Blue", _redfirePrefab = "Flame_Red", _info = "Flame_Info_0"},
    {_bluefirePrefab = "Flame_Mint", _redfirePrefab = "Flame_Gold", _info = "Flame_Info_1", _modelParamId = extra "spark"},
  },
  DecoPaintCfg = numbered {
    {_info = "Paint_Info_0"},
    {_picName = "Paint_Splash", _picNameUI = "Icon_Paint_Splash", _info = "Paint_Info_1"},
    {_picName = "Paint_Paws", _picNameUI = "Icon_Paint_Paws", _info = "Paint_Info_2"},
  },
  DecoTyreCfg = numbered {
    {_tyrePrintPrefab = "Print_Plain", _info = "Tread_Info_0"},
    {_tyrePrintPrefab = "Print_Leaves", _tyreEffectPrefab = "Tread_Leaves", _info = "Tread_Info_1", _modelParamId = extra "grip"},
  },

  DecoRoleHatCfg = numbered(map(hats, function(hat)
    return {prefab_name = hat.name, rarity = hat.rarity, _modelParamId = extra(hat.extra or "none")}
  end)),
  RoleHatCfg = numbered(map(hats, function(hat, id)
    return {role_id = 0, hat_id = id, pos = "0,0,0", rot = "0,0,0", scale = "1,1,1", nodes_to_hide = hat.hide, nodes_to_show = "0"}
  end)),

  DecoKartSkinCfg = numbered(map(kartSkins, function(skin, id)
    return {
      _skin_id = id + 1, _kart_id = placeOf(karts.KartCfg, skin.kart), _skin_sub_id = 1, _rare = skin.rare,
      _prefabDisplay = "Kart_" .. skin.kart .. "_" .. skin.look,
    }
  end)),
}
