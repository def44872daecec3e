-- What the program reads of the player. Kinds: 1 driver, 2 kart, 3 wheels, 7 aerial, 8 paint, 9 flames, 10 tread, 11 hat, 12 kart
-- skin, 13 driver skin.
RzLuaData = {
  strUserName = "Rookie", uintUserLev = 5, int64UserID = 1,
  CreatState = 2, -- no beginner: a picture and a tip on the way to a race
  isEnableProjectorShadow = true, -- the player's kart has a shadow with its own outline
  currentEquip = {},
}
for _, kind in ipairs {1, 2, 3, 7, 8, 9, 10, 11, 12, 13} do RzLuaData.currentEquip[kind] = {id = 0} end
RzLuaData.currentEquip[1].roleLevel = 0
RzLuaData.currentEquip[2].strenLev = 0

-- What the player has chosen and the program itself does not keep, in a file of his. Files can be edited: whatever is no
-- number of a thing counts as none.
local me, json = tostring(RzLuaData.int64UserID), require "cjson"
local isWhole, read = pcall(json.decode, CacheDataHelper.ReadCacheData(me, "choices") or "{}")
if not isWhole or type(read) ~= "table" then read = {} end
local kept = {thirty = read.thirty == true, controls = tonumber(read.controls), worn = {}}
-- On a full disk the choice holds until the end; the program itself tells why.
local function keep() pcall(CacheDataHelper.SaveCacheData, me, "choices", json.encode(kept)) end

local function putOn(kind, id) RzLuaData.currentEquip[kind].id, kept.worn[tostring(kind)] = id, id end
for kind in pairs(RzLuaData.currentEquip) do
  local id = type(read.worn) == "table" and tonumber(read.worn[tostring(kind)]) or 0
  putOn(kind, id >= 0 and id < 1e6 and math.floor(id) or 0)
end
function Wear(kind, id)
  putOn(kind, id)
  keep()
end

-- The player as a match's list of drivers has him.
function DescribePlayer()
  local own, worn = RzLuaData, RzLuaData.currentEquip
  return {
    playerName = own.strUserName, playerLevel = own.uintUserLev,
    roleId = worn[1].id, roleLevel = worn[1].roleLevel, roleSkinId = worn[13].id, roleHatId = worn[11].id,
    kartBody = worn[2].id, strenLev = worn[2].strenLev, kartSkinId = worn[12].id, tyreId = worn[3].id,
    aerialId = worn[7].id, paintFacadeId = worn[8].id, gasFacadeId = worn[9].id, treadFacadeId = worn[10].id,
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
