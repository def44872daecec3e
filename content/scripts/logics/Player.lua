-- What the program reads of the player. Kinds: 1 driver, 2 kart, 3 wheels, 7 aerial, 8 paint, 9 flames, 10 tread, 11 hat, 12 kart
-- skin, 13 driver skin.
RzLuaData = {
  strUserName = "Rookie", uintUserLev = 5, int64UserID = 1,
  CreatState = 2, -- no beginner: a picture and a tip on the way to a race
  currentEquip = {},
}
for _, kind in ipairs {1, 2, 3, 7, 8, 9, 10, 11, 12, 13} do RzLuaData.currentEquip[kind] = {id = 0} end
RzLuaData.currentEquip[1].roleLevel = 0
RzLuaData.currentEquip[2].strenLev = 0

-- What the player has chosen and the program itself does not keep, in a file of his.
local me = tostring(RzLuaData.int64UserID)
local isWhole, kept = pcall(require "cjson".decode, CacheDataHelper.ReadCacheData(me, "choices") or "{}")
if not isWhole or type(kept) ~= "table" then kept = {} end
local function keep(name, value)
  kept[name] = value
  -- On a full disk the choice holds until the end; the program itself tells why.
  pcall(CacheDataHelper.SaveCacheData, me, "choices", require "cjson".encode(kept))
end

for kind, equip in pairs(RzLuaData.currentEquip) do equip.id = tonumber((kept.worn or {})[tostring(kind)]) or 0 end
function Wear(kind, id)
  RzLuaData.currentEquip[kind].id = id
  local worn = {}
  for each, equip in pairs(RzLuaData.currentEquip) do worn[tostring(each)] = equip.id end
  keep("worn", worn)
end

-- Sixty pictures a second or thirty.
Smooth = {}
function Smooth.IsOn() return not kept.thirty end
function Smooth.Choose(on)
  LuaSystem.LuaTransBase.GetSystemUIManager():SetHighFpsOn(on)
  keep("thirty", not on)
end

-- A replay is shown with the first layout of the controls, and leaves it chosen. The player's own is kept meanwhile.
Controls = {}
function Controls.PutAside() keep("controls", kept.controls or LuaSystem.LuaTransBase.GetSystemUIManager():GetGameCtrlType()) end
function Controls.TakeBack()
  if not tonumber(kept.controls) then return end
  LuaSystem.LuaTransBase.GetSystemUIManager():SetGameCtrlType(tonumber(kept.controls))
  keep("controls", nil)
end

-- Races end here, and only a script leads out of them.
BattleHelper = {}
function BattleHelper.SetBattleEnd()
  StartRoutine(function()
    Yield(3)
    Result.Show()
  end)
end
