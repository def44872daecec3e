-- Who drives: looks, the karts they come with, and the little that they add to a kart. Their skills are in skills.lua.
local rows = require "tables.rows"
local numbered, with, map, placeOf = rows.numbered, rows.with, rows.map, rows.placeOf
local karts = require "tables.karts"

-- The number of a driver is tied to the skill: 0 horn, 1 leap, 2 ghost, 3 ring boost, 4 fire, 5 charge, 6 shield,
-- 7 steady, 8 nightmare, 9 tail wind for all, 10 blink, 11 rocket.
local drivers = {
  {name = "Tuffo", kart = "Pebble", wheel = "Button", head = 0.62, drive = {mass = 48, acc = 1}},                 -- badger
  {name = "Lirra", kart = "Sparrow", wheel = "Marble", head = 0.74, drive = {mass = 34, acc = 4, max_speed = -0.5}},  -- hare
  {name = "Vesk", kart = "Skimmer", wheel = "Ribbon", head = 0.66, drive = {mass = 40, drift_angle = 2}},         -- fox
  {name = "Bomble", kart = "Thistle", wheel = "Dune", head = 0.7, drive = {mass = 62, max_speed = 0.5, acc = -1}},    -- bear
  {name = "Oomba", kart = "Anvil", wheel = "Dune", head = 0.72, drive = {mass = 75, max_speed = 1, acc = -2}},    -- elephant
  {name = "Krummel", kart = "Anvil", wheel = "Button", head = 0.7, drive = {mass = 72, max_speed = 1, acc = -2}}, -- bull
  {name = "Sappo", kart = "Pebble", wheel = "Marble", head = 0.6, drive = {mass = 58, acc = 1, suv = 0.05}},      -- hog
  {name = "Mossop", kart = "Thistle", wheel = "Button", head = 0.58, drive = {mass = 55, suv = 0.1, traction = 0.3}},   -- tortoise
  {name = "Umbry", kart = "Lantern", wheel = "Ribbon", head = 0.66, drive = {mass = 38, max_speed_angle = 1}},    -- owl
  {name = "Wulla", kart = "Pebble", wheel = "Ribbon", head = 0.64, drive = {mass = 50, first_boost_time = 0.05}}, -- sheep
  {name = "Zippet", kart = "Sparrow", wheel = "Button", head = 0.56, drive = {mass = 28, acc = 5, max_speed = -1}},   -- mouse
  {name = "Tarko", kart = "Lantern", wheel = "Dune", head = 0.72, drive = {mass = 78, max_speed = 1.5, acc = -3}},    -- rhino
}

-- A second look for the first few. Skin 0 is how everybody looks without one.
local skins = {
  {role = "Tuffo", look = "Racer", rare = 2}, {role = "Lirra", look = "Pilot", rare = 2}, {role = "Vesk", look = "Night", rare = 3},
}

return {
  KartRoleCfg = numbered(map(drivers, function(driver, id)
    return {
      _name = driver.name, _prefabDisplay = "Role_" .. driver.name, _icon = driver.name, _kartScale = 1,
      _defaultKartId = placeOf(karts.KartCfg, driver.kart), _defaultWheelId = placeOf(karts.WheelParamCfg, driver.wheel),
      _weight = id, _headHeight = driver.head, _info = "Role_Info_" .. id,
    }
  end)),
  CharParamCfg = numbered(map(drivers, function(driver) return with(driver.drive, {name = driver.name}) end)),

  DecoRoleSkinCfg = numbered(map(skins, function(skin, id)
    return {
      _skin_id = id + 1, _role_id = placeOf(drivers, skin.role), _skin_sub_id = 1, _rare = skin.rare,
      _prefabDisplay = "Role_" .. skin.role .. "_" .. skin.look,
    }
  end)),
}
