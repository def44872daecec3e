-- Karts and drivers turn in frames, and wear what the player chooses. A touched one becomes his own.
local view = Views.New "WardrobeView"
view.behind = "Garage"
local function object(transform) return Component.ObjectOf(transform) end
local driver, kart, wheels, aerial, flames, hat, kartSkin, driverSkin = 1, 2, 3, 7, 9, 11, 12, 13
local function worn(kind) return RzLuaData.currentEquip[kind].id end
local kinds = {{name = "Hat", item = hat}, {name = "Aerial", item = aerial}, {name = "Flames", item = flames}}
local frames, stage, set = {}, nil, nil  -- the set is the stage's place in the scene, and goes with that
local function isFilming() return set and object(set) end

local function dress(frame)
  if frame.isRole then frame.exhibit:UpdateRole(frame.id, 0, worn(hat)) return end
  frame.exhibit:UpdateAll(frame.id, frame.id, worn(wheels), worn(aerial), 0, worn(hat), 0, worn(flames))
  frame.exhibit:ActiveBoost(true)
end
local film
function view.Refresh()
  if not isFilming() then return film() end
  for _, frame in ipairs(frames) do
    dress(frame)
    object(frame.cell:Find "Chosen"):SetActive(frame.id == worn(frame.isRole and driver or kart))
  end
  for _, kind in ipairs(kinds) do view.Mark("Worn/" .. kind.name, worn(kind.item) + 1) end
end

local function take(frame)
  Wear(frame.isRole and driver or kart, frame.id)
  Wear(frame.isRole and driverSkin or kartSkin, 0)
  view.Refresh()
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
  LuaSystem.ResourceManager.LoadPrefab("ui/wardrobe", "Stage", function(template)
    if Views.current ~= "Wardrobe" or not frames[1] or isFilming() then return end
    local made = SceneObject.Instantiate(template, nil)
    stage, set = made:GetComponent "ModelExhibitGroup", made.transform
    for _, frame in ipairs(frames) do
      frame.exhibit = stage:Add(object(frame.cell:Find "Film"):GetComponent "RawImage", view.Find "Frames", frame.isRole)
      if frame.isRole then frame.exhibit:ShowType(false, true) end
    end
    view.Refresh()
  end)
end

function view.Awake()
  view.Click("Back", Views.Back)
  for _, kind in ipairs(kinds) do view.Choice("Worn/" .. kind.name, function(which) Wear(kind.item, which - 1) view.Refresh() end) end
  LuaSystem.ResourceManager.LoadPrefab("ui/wardrobe", "FrameCell", function(cell)
    local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
    for id = 0, math.huge do if not facade:GetDetailRzBodyCfg(id) then break end addFrame(cell, false, id) end
    for id = 0, math.huge do if not facade:GetDetailRoleCfg(id) then break end addFrame(cell, true, id) end
    film()
  end)
end
view.Show = film
function view.Hide()
  if isFilming() then SceneObject.Destroy(object(set)) end
  set = nil
  LuaSystem.LuaTransBase.GetMagicShow():ResetDefKartShow(false)
end
UpdateBeat:Add(function() if isFilming() then stage:UpdateShowState() end end)
