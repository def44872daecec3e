-- What a player chooses, by the numbers that the program has for it.
Gear = {driver = 1, kart = 2, wheels = 3, aerial = 7, splash = 8, flames = 9, tread = 10, hat = 11, kartSkin = 12, driverSkin = 13}

-- What the program reads of the player.
RzLuaData = {
  strUserName = "Rookie", uintUserLev = 5, int64UserID = 1,
  CreatState = 2, -- no beginner: a picture and a tip on the way to a race
  isEnableProjectorShadow = true, -- the player's kart has a shadow with its own outline
  currentEquip = {},
}
for _, kind in pairs(Gear) do RzLuaData.currentEquip[kind] = {id = 0} end
RzLuaData.currentEquip[Gear.driver].roleLevel = 0
RzLuaData.currentEquip[Gear.kart].strenLev = 0

-- What the player has chosen and the program itself does not keep, in a file of his. Files can be edited: whatever is no
-- number of a thing counts as none.
local me, json = tostring(RzLuaData.int64UserID), require "cjson"
local isWhole, read = pcall(json.decode, CacheDataHelper.ReadCacheData(me, "choices") or "{}")
if not isWhole or type(read) ~= "table" then read = {} end
local function numberOf(value)
  value = tonumber(value)
  return value and value >= 0 and value < 1e6 and math.floor(value) or nil
end
local kept = {thirty = read.thirty == true, controls = numberOf(read.controls), worn = {}}
-- On a full disk the choice holds until the end; the program itself tells why.
local function keep() pcall(CacheDataHelper.SaveCacheData, me, "choices", json.encode(kept)) end

local function putOn(kind, id) RzLuaData.currentEquip[kind].id, kept.worn[tostring(kind)] = id, id end
for kind in pairs(RzLuaData.currentEquip) do
  putOn(kind, type(read.worn) == "table" and numberOf(read.worn[tostring(kind)]) or 0)
end
function Worn(kind) return RzLuaData.currentEquip[kind].id end
function Wear(kind, id)
  putOn(kind, id)
  keep()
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
  kept.thirty = not on
  keep()
end

-- A replay is shown with the first layout of the controls, and leaves it chosen. The player's own is kept meanwhile.
Controls = {}
function Controls.PutAside()
  kept.controls = kept.controls or LuaSystem.LuaTransBase.GetSystemUIManager():GetGameCtrlType()
  keep()
end
function Controls.TakeBack()
  if not kept.controls then return end
  LuaSystem.LuaTransBase.GetSystemUIManager():SetGameCtrlType(kept.controls)
  kept.controls = nil
  keep()
end

-- Races end here, and only a script leads out of them.
BattleHelper = {}
function BattleHelper.SetBattleEnd()
  if ARControl.isArRace then return ARControl.RaceOver() end
  if Match.IsRunning() then return Match.AwaitResult() end
  StartRoutine(function()
    Yield(0)
    -- By themselves, so that an error there leaves the way out of the race open.
    StartRoutine(Result.Keep)
    StartRoutine(Guide.RaceOver)
    Yield(3)
    Result.Show()
  end)
end
