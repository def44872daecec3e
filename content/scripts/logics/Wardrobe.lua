-- Karts and drivers turn in frames, and wear what the player chooses. A touched one becomes his own, and stands on the road.
local view = Views.New "WardrobeView"
-- The way back leads to the page from which he came.
function view.OpenFrom(page)
  view.behind = page
  Views.Open "Wardrobe"
end
local object = Component.ObjectOf
local kinds = {{name = "Hat", item = Gear.hat, without = "None"}, {name = "Aerial", item = Gear.aerial, without = "None"},
  {name = "Flames", item = Gear.flames, without = "Wear_Plain"}}
local frames, stage, set = {}, nil, nil  -- the set is the stage's place in the scene, and goes with that
local function isFilming() return set and object(set) end

local function dress(frame)
  if frame.isRole then frame.exhibit:UpdateRole(frame.id, 0, Worn(Gear.hat)) return end
  frame.exhibit:UpdateAll(frame.id, frame.id, Worn(Gear.wheels), Worn(Gear.aerial), 0, Worn(Gear.hat), 0, Worn(Gear.flames))
  frame.exhibit:ActiveBoost(true)
end

-- ---- what it costs ----

local function nameOf(kind, id) return kind.name:lower() .. "_" .. id end
-- 0 for what is his.
local function priceOf(kind, id)
  local item = not Records.Owns(nameOf(kind, id)) and ItemHelper.Find(kind.item, id)
  return item and item.goldPrice or 0
end
local function buy(kind, id)
  local price = priceOf(kind, id)
  if price == 0 then return true end
  if not Records.Buy(nameOf(kind, id), price) then
    Notice(LocalizationMgr.Format("Wear_Costs", {tostring(price), tostring(Records.Coins())}), "Menu_Wardrobe")
    return false
  end
  LuaSystem.SoundManager.PlayUISound("Play_ui_GoldCoin", object(view.transform))
  return true
end
local function showChoices(kind)
  local chips, worn = "Worn/" .. kind.name, ItemHelper.Find(kind.item, Worn(kind.item))
  view.Mark(chips, Worn(kind.item) + 1)
  view.Text(chips .. "/Name").text = LocalizationMgr.GetTextById(worn and "Wear_" .. worn.itemName or kind.without)
  for which = 1, view.Find(chips .. "/Chips").childCount do
    local chip, price = chips .. "/Chips/" .. which, priceOf(kind, which - 1)
    object(view.Find(chip .. "/Coins")):SetActive(price > 0)
    object(view.Find(chip .. "/Own")):SetActive(price == 0)
    view.Text(chip .. "/Coins/Text").text = tostring(price)
    view.Find(chip .. "/Picture").anchoredPosition = Vector2(0, price > 0 and 14 or 0)
  end
end

-- ---- the view ----

local film
function view.Refresh()
  view.ShowCoins()
  for _, kind in ipairs(kinds) do showChoices(kind) end
  if not isFilming() then return film() end
  for _, frame in ipairs(frames) do
    dress(frame)
    object(frame.cell:Find "Chosen"):SetActive(frame.id == Worn(frame.isRole and Gear.driver or Gear.kart))
  end
end

local function magic() return LuaSystem.LuaTransBase.GetMagicShow() end
local function showWorn()
  magic():ResetDefKartShow(false)
  magic():SetBoostOn(Worn(Gear.flames), Views.current == "Wardrobe")
  view.Refresh()
end
local function choose(kind, id)
  if not buy(kind, id) then return end
  Wear(kind.item, id)
  showWorn()
end
local function take(frame)
  Wear(frame.isRole and Gear.driver or Gear.kart, frame.id)
  Wear(frame.isRole and Gear.driverSkin or Gear.kartSkin, 0)
  showWorn()
end
local function addFrame(cell, isRole, id)
  local made = SceneObject.Instantiate(cell, view.Find "Frames/Cells")
  local frame = {cell = made.transform, isRole = isRole, id = id}
  made.name = (isRole and "Driver" or "Kart") .. id
  view.luaBehaviour:AddClick(made, function() take(frame) end, 0)
  frames[#frames + 1] = frame
end

-- The exhibits stand in the scene: they are made whenever the page opens, or comes back after a race.
function film()
  for _, frame in ipairs(frames) do object(frame.cell:Find "Film"):SetActive(false) end  -- empty ones are white
  LuaSystem.ResourceManager.LoadPrefab("ui/wardrobe", "Stage", function(template)
    if Views.current ~= "Wardrobe" or not frames[1] or isFilming() then return end
    local made = SceneObject.Instantiate(template, nil)
    stage, set = made:GetComponent "ModelExhibitGroup", made.transform
    for _, frame in ipairs(frames) do
      local picture = object(frame.cell:Find "Film")
      frame.exhibit = stage:Add(picture:GetComponent "RawImage", view.Find "Frames", frame.isRole)
      picture:SetActive(true)
      if frame.isRole then frame.exhibit:ShowType(false, true) end
    end
    view.Refresh()
  end)
end

function view.Awake()
  view.Click("Back", Views.Back)
  for _, kind in ipairs(kinds) do view.Choice("Worn/" .. kind.name, function(which) choose(kind, which - 1) end) end
  LuaSystem.ResourceManager.LoadPrefab("ui/wardrobe", "FrameCell", function(cell)
    local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
    local id, isKart, isRole = 0, true, true
    while isKart or isRole do
      isKart, isRole = facade:GetDetailRzBodyCfg(id), facade:GetDetailRoleCfg(id)
      if isKart then addFrame(cell, false, id) end
      if isRole then addFrame(cell, true, id) end
      id = id + 1
    end
    film()
  end)
end
function view.Show()
  view.Refresh()
  magic():SetAutoRotateStatus(true)
  magic():SetBoostOn(Worn(Gear.flames), true)
end
function view.Hide()
  if isFilming() then SceneObject.Destroy(object(set)) end
  set = nil
  magic():SetAutoRotateStatus(false)
  magic():SetBoostOn(-1, false)  -- made anew the next time: Settings may have changed the quality
end
UpdateBeat:Add(function() if isFilming() then stage:UpdateShowState() end end)
