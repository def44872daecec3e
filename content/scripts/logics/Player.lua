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

-- Sixty pictures a second or thirty. The program forgets it with every start; a file remembers who wants thirty.
Smooth = {}
local thirty = LuaSystem.LuaUtil.DataPath .. "thirty.txt"
function Smooth.IsOn()
  local file = io.open(thirty, "r")
  if file then file:close() end
  return file == nil
end
function Smooth.Choose(on)
  if on then os.remove(thirty) else
    local file = io.open(thirty, "w")
    if file then file:close() end
  end
  LuaSystem.LuaTransBase.GetSystemUIManager():SetHighFpsOn(on)
end

-- Races end here, and only a script leads out of them.
BattleHelper = {}
function BattleHelper.SetBattleEnd()
  StartRoutine(function()
    Yield(3)
    Result.Show()
  end)
end
