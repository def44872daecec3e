-- What a player chooses, by the numbers that the program has for it.
Gear = {driver = 1, kart = 2, wheels = 3, aerial = 7, splash = 8, flames = 9, tread = 10, hat = 11, kartSkin = 12, driverSkin = 13}

-- What the program reads of the player.
RzLuaData = {
  uintUserLev = 5, int64UserID = 1,
  CreatState = 2, -- no beginner: a picture and a tip on the way to a race
  isEnableProjectorShadow = true, -- the player's kart has a shadow with its own outline
  currentEquip = {},
}
-- What he is called until he chooses a name.
function NameRookie() RzLuaData.strUserName = LocalizationMgr.GetTextById "Player_Rookie" end
NameRookie()
for _, kind in pairs(Gear) do RzLuaData.currentEquip[kind] = {id = 0} end
RzLuaData.currentEquip[Gear.driver].roleLevel = 0
RzLuaData.currentEquip[Gear.kart].strenLev = 0

-- What the player has chosen and the program itself does not keep, in a file of his. Files can be edited: whatever is no
-- number of a thing counts as none.
local me, json = tostring(RzLuaData.int64UserID), require "cjson"
local function numberOf(value)
  value = tonumber(value)
  return value and value >= 0 and value < 1e6 and math.floor(value) or nil
end
local function open()
  local isWhole, read = pcall(json.decode, CacheDataHelper.ReadCacheData(me, "choices") or "{}")
  if not isWhole or type(read) ~= "table" then read = {} end
  local saved = {thirty = read.thirty == true, worn = {}}
  for kind, id in pairs(type(read.worn) == "table" and read.worn or {}) do saved.worn[tostring(kind)] = numberOf(id) end
  return saved
end
local kept, unsaved = open(), {}
-- Another game may run beside this one: what was chosen there stays in the file. On a full disk a choice is saved with the next one;
-- the program itself tells why.
local function keep(change)
  change(kept)
  unsaved[#unsaved + 1] = change
  local saved = open()
  for _, made in ipairs(unsaved) do made(saved) end
  if pcall(CacheDataHelper.SaveCacheData, me, "choices", json.encode(saved)) then unsaved = {} end
end

for kind, part in pairs(RzLuaData.currentEquip) do part.id = kept.worn[tostring(kind)] or 0 end
function Worn(kind) return RzLuaData.currentEquip[kind].id end
local ownerOf = {[Gear.kartSkin] = Gear.kart, [Gear.driverSkin] = Gear.driver}  -- no other one can have the skin
function Wear(kind, id)
  RzLuaData.currentEquip[kind].id = id
  local owner = ownerOf[kind]
  local whose = owner and Worn(owner)
  keep(function(all)
    all.worn[tostring(kind)] = id
    if owner then all.worn[tostring(owner)] = whose end
  end)
  Together.TellSelf()
end

-- The player as a match's list of drivers has him.
function DescribePlayer()
  local equip = RzLuaData.currentEquip
  return {
    playerName = RzLuaData.strUserName, playerLevel = RzLuaData.uintUserLev,
    roleId = Worn(Gear.driver), roleLevel = equip[Gear.driver].roleLevel, roleSkinId = Worn(Gear.driverSkin), roleHatId = Worn(Gear.hat),
    kartBody = Worn(Gear.kart), strenLev = equip[Gear.kart].strenLev, kartSkinId = Worn(Gear.kartSkin), tyreId = Worn(Gear.wheels),
    aerialId = Worn(Gear.aerial), paintFacadeId = Worn(Gear.splash), gasFacadeId = Worn(Gear.flames), treadFacadeId = Worn(Gear.tread),
  }
end

-- Sixty pictures a second or thirty.
Smooth = {}
function Smooth.IsOn() return not kept.thirty end
function Smooth.Choose(on)
  LuaSystem.LuaTransBase.GetSystemUIManager():SetHighFpsOn(on)
  keep(function(all) all.thirty = not on end)
end
