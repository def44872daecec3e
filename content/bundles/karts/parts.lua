-- The parts under all names that the game knows them by: races ask for them with "_G" or below "InGame", menus without. What a
-- turntable carries is seen from nearby.
local function Parts(paths, onTurntable, make, ...)
  Prefab(paths)(make(...))
  Prefab {onTurntable}(Closely(make, ...))
end

for i, name in ipairs(kartBodies) do
  local auto = "/Kart_" .. i - 1 .. "_0"
  Prefab {"AutoPrefab/KartInGame" .. auto}(BodyPart(name, "Kart", nil, true))
  Parts({"AutoPrefab/KartDisplay" .. auto, "KartInGamePrefab/kart_" .. name .. "_G"}, "KartDisplayPrefab/kart_" .. name,
    BodyPart, name, "Kart")
end
-- Where things hang on a driver.
local function Driver(driver, name, look)
  local made = DriverPart(driver, name, look, true)
  table.insert(made.components, RoleMountPoint {itemLeftHoldMount = ref "Spine/ArmLeft/ItemMount",
    hat_mount_point = ref "Spine/Neck/HatMount"})
  return made
end
for i, name in ipairs(kartDrivers) do
  local auto = "/Role_" .. i - 1 .. "_0"
  Parts({"AutoPrefab/RoleInGame" .. auto, "AutoPrefab/RoleDisplay" .. auto, "KartInGamePrefab/driver_" .. name .. "_G"},
    "KartDisplayPrefab/driver_" .. name, Driver, name, "Driver")
end
for _, wheel in ipairs(kartWheels) do
  Parts({"KartInGamePrefab/wheel_" .. wheel.name .. "_G"}, "KartDisplayPrefab/wheel_" .. wheel.name, WheelPart, wheel, "Wheel")
end
Prefab {"KartInGamePrefab/Wh_Ant"}(HoverPart "Hover")
Prefab {"KartInGamePrefab/Wh_Ant_Static"}(HoverPart("Hover", true))
for i, wide in ipairs(kartSuspensions) do
  Parts({"KartInGamePrefab/suspension_" .. i .. "_G"}, "KartDisplayPrefab/suspension_" .. i, SuspensionPart, wide, "Suspension")
end

for i, hat in ipairs(kartHats) do
  local name = hat.name:lower()
  Parts({"AutoPrefab/HatInGame/Hat_" .. i, "AutoPrefab/HatDisplay/Hat_" .. i, "KartInGamePrefab/hat_" .. name .. "_G"},
    "KartDisplayPrefab/hat_" .. name, HatPart, hat)
end

for _, aerial in ipairs {{name = "rod"}, unpack(kartAerials)} do
  local name = "aerial_" .. aerial.name:lower()
  Prefab {"Tianxian/" .. name}(AerialPart(name))
end

local function skins(names, kind, part, prefix, make)
  eachSkin(names, function(id, skin, place)
    local auto = ("/%s_%d_%d"):format(kind, place - 1, id)
    Prefab {"AutoPrefab/" .. kind .. "InGame" .. auto}(make(names[place], part, skin, true))
    Parts({"AutoPrefab/" .. kind .. "Display" .. auto, "KartInGamePrefab/" .. prefix .. skin .. "_G"},
      "KartDisplayPrefab/" .. prefix .. skin, make, names[place], part, skin)
  end)
end
skins(kartBodies, "Kart", "Kart", "kart_", BodyPart)
skins(kartDrivers, "Role", "Driver", "driver_", Driver)
