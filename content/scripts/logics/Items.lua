-- Pictures of what players own, win or buy, for panels that the program fills by itself.
local load = LuaSystem.ResourceManager.LoadCommonSprite
local worn = {[Gear.splash] = "splash_", [Gear.flames] = "flames_", [Gear.tread] = "tread_", [Gear.hat] = "hat_"}  -- named after their ids

-- Nothing is shown of what no table has.
local function show(image, bundle, name)
  image.enabled = false
  if name then
    load(bundle, name, function(sprite) if Component.ObjectOf(image) and sprite then image.sprite, image.enabled = sprite, true end end)
  end
end
local function row(item) return LuaSystem.ConfigHelper.StringToRewardItems(item .. "_1")[0].Cfg end

-- Of kind -1 are items, whatever they are.
local function showIcon(kind, id, image)
  image.preserveAspect = true
  if kind == Gear.driver then
    return show(image, "ui/ingameui", Result.drivers[id + 1] and Result.HeadOf(id))
  end
  local item = kind == -1 and row(id) or ItemHelper.Find(kind, id)
  show(image, "ui/garage", item and (worn[item.itemType] and worn[item.itemType] .. item.itemTypeId or item.iconName))
end

ItemHelper = {}
-- One of a kind in ItemDescCfg; nothing for what everybody has.
function ItemHelper.Find(kind, id)
  local item, found = 0, row(0)
  while found and (found.itemType ~= kind or found.itemTypeId ~= id) do item, found = item + 1, row(item + 1) end
  return found
end
function ItemHelper.Begin() LuaSystem.LuaTransBase.GetSystemUIManager():ItemSpritSetFunc(showIcon) end
function ItemHelper.AddItem(node, scale, item, count)
  local cell = ItemCellHelper.AddCellItem(node, scale)
  if not cell then return end
  LuaSystem.LuaTransBase.GetSystemUIManager():SetItemSpirt(-1, item, Component.ObjectOf(cell.transform:Find "icon"):GetComponent "Image")
  UIHelper.SetText(cell, tostring(count), "Count")
end
