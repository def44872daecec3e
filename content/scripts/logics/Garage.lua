-- The showroom behind the menus, and the garage where the player puts his kart together.
local object = Component.ObjectOf
local text = Views.TextIn
local facade = LuaSystem.LuaTransBase.GetSystemUIManager

-- ---- the showroom ----

Showroom = {}
local function magic() return LuaSystem.LuaTransBase.GetMagicShow() end
local kinds, moveEye

local function keepIfMade(item, rowOf) if not rowOf(Worn(item)) then Wear(item, 0) end end
function Showroom.Bind()
  local eye = SceneObject.Find("CameraGroup/Main")
  Showroom.Eye, Showroom.Camera = eye.transform, eye:GetComponent("Camera")
  Showroom.Turntable = SceneObject.Find("RotRoot").transform
  Showroom.ground, Showroom.pitch, Showroom.now = Showroom.Eye.position, Showroom.Eye.localEulerAngles.x, {}
  moveEye(0)  -- the first picture is taken in this frame
  for _, kind in ipairs(kinds) do keepIfMade(kind.item, kind.row) end
  keepIfMade(Gear.hat, LuaSystem.ConfigHelper.GetOneHat)
  keepIfMade(Gear.flames, function(id) return facade():GetNitroCfg(id) end)
  magic():SendEventChangeAll(Worn(Gear.driver), Worn(Gear.kart), Worn(Gear.wheels), Worn(Gear.aerial), Worn(Gear.driverSkin),
    Worn(Gear.hat), Worn(Gear.kartSkin))
end

function Showroom.IsOpen()
  local eye = object(Showroom.Eye)
  return eye ~= nil and eye.activeInHierarchy
end

-- Where the kart stands: `x` halves of the picture from its middle, and the eye tilted so far, other on an upright screen. While
-- one of the named cards is open, and on all other pages, there is no room for it: the eye rises and looks over the bay.
local beside = {"Plan", "Next", "Chat"}
local low = {x = 0.46, tilt = -5.5, upright = -9, below = 0.55}  -- lower by so many metres: one sees more of the crowd, and less road
local stands = {
  Title = {x = 0.4, tilt = -0.5, upright = 7}, Garage = {x = -0.06, tilt = 2, upright = 11}, Wardrobe = {x = -0.1, tilt = 2, upright = 11},
  Career = {upright = 11}, Together = low, Online = low, Find = low,
}
local function standOn(page, isUpright)
  local view = _G[page .. "View"]
  if page == "Career" and not isUpright then return end
  for _, card in ipairs(beside) do
    local part = view and view.transform and view.Find(card)
    if part and object(part).activeSelf then return end
  end
  return stands[page]
end

-- Where the eye is, how it is turned, and how wide it sees.
local function lookAtKart(stand, isUpright)
  local at, view, shape = Showroom.ground, isUpright and 50 or 35, Screen.width / Screen.height
  local to, half = Showroom.Turntable.position - at, math.tan(math.rad(view / 2)) * shape
  local tilt = isUpright and stand.upright or stand.tilt - (shape < 1.5 and 4 or 0)  -- a narrow picture shows more road
  return {x = at.x, y = at.y - (stand.below or 0), z = at.z, pitch = Showroom.pitch + tilt,
    yaw = math.deg(math.atan2(to.x, to.z) - math.atan((isUpright and 0 or stand.x) * half)), view = view}
end
local function lookOverBay(isUpright) return {x = -16, y = 10, z = 20, pitch = 4, yaw = -45, view = isUpright and 55 or 36} end
function moveEye(seconds)
  if not Showroom.IsOpen() then return end
  local isUpright = Screen.height > Screen.width
  local stand, now = standOn(Views.current or "Title", isUpright), Showroom.now
  -- It flies over the heads of the crowd: up before it leaves, and back before it comes down.
  local rise, leave = 14, 6
  if stand then rise, leave = leave, rise end
  local rates = {x = leave, y = rise, z = leave}
  for part, wanted in pairs(stand and lookAtKart(stand, isUpright) or lookOverBay(isUpright)) do
    now[part] = now[part] and now[part] + (wanted - now[part]) * math.min(1, seconds * (rates[part] or 8)) or wanted
  end
  Showroom.Eye.position = Vector3(now.x, now.y, now.z)
  Showroom.Eye.localEulerAngles = Vector3(now.pitch, now.yaw, 0)
  Showroom.Camera.fieldOfView = now.view
end
UpdateBeat:Add(moveEye)

-- ---- the garage ----

local garage = Views.New "GarageView"
local word = LocalizationMgr.GetTextById

local function localName(row) return word(row._info) end
local function driverName(id) return word("RoleName_" .. id) end
local function kartName(id) return localName(facade():GetDetailRzBodyCfg(id)) end
local function lookName(row) return word("Look_" .. row._skin_sub_id) end
-- The shadow on the ground is as large as what stands there.
local function shade(width, length) Showroom.Turntable:Find("Board").localScale = Vector3(width, 1, length) end
local function showWorn()
  shade(1.3, 1.75)
  magic():ResetDefKartShow(false)
end
-- From the front, turning or not, whatever a finger did to it.
local function pose(turns)
  magic().RotateRoot:HandleDrag(0)
  magic():SetAutoRotateStatus(turns)
end

-- He stands without a kart while he is chosen.
local function showDriver()
  shade(0.6, 0.6)
  magic().ShowRoleId, magic().ShowRoleSkinId = Worn(Gear.driver), Worn(Gear.driverSkin)
  magic():LoadModelType(Gear.driver)
end

-- What is thrown and left behind: neither the kart nor the driver changes with it. `called` begins the names of texts and
-- pictures.
local function extra(item, called, row)
  return {tab = "Extras", item = item, called = called, row = row, name = function(_, id)
    return word(called .. "_" .. id)
  end, show = function() end}
end

-- What there is of each kind, and how a change of it is shown. A skin is one of the kart's or the driver's own; without one
-- they look as in their pictures.
kinds = {
  {tab = "Driver", item = Gear.driver, skin = Gear.driverSkin, row = function(id) return facade():GetDetailRoleCfg(id) end,
    name = function(_, id) return driverName(id) end,
    show = function() showDriver() magic():PlaySaveSound() end},
  {tab = "Kart", item = Gear.kart, skin = Gear.kartSkin, row = function(id) return facade():GetDetailRzBodyCfg(id) end, name = localName,
    show = function(id) magic():SendEventChangeKart(id, false) end},
  {tab = "Wheel", item = Gear.wheels, row = function(id) return facade():GetDetailRzWheelCfg(id) end, name = localName,
    show = function(id) magic():SendEventChangeWheel(id, false) end},
  {tab = "Paint", item = Gear.kartSkin, of = Gear.kart, owner = "_kart_id", row = LuaSystem.ConfigHelper.GetKartSkinCfgBySkinId,
    name = lookName, line = kartName, show = showWorn},
  {tab = "Paint", item = Gear.driverSkin, of = Gear.driver, owner = "_role_id", row = LuaSystem.ConfigHelper.GetRoleSkinCfgBySkinId,
    name = lookName, line = driverName, show = showWorn},
  extra(Gear.tread, "Tread", function(id) return facade():GetTreadCfg(id) end),
  extra(Gear.splash, "Splash", function(id) return facade():GetPaintCfg(id) end),
}
local current = "Kart"

-- ---- what it is good at ----

-- The bars of the card, each from its lowest value to its highest.
local abilities = {
  {"Speed", 92, 106, function(row) return row.max_speed end}, {"Accel", 7, 16, function(row) return row.acc end},
  {"Drift", 92, 118, function(row) return row.drift_inner_angle + row.drift_angle end}, {"Rough", 0, 60, function(row) return row.suv end},
}
-- 0 to 1 for each ability.
local function measure(driver, kart, wheels)
  local row, list = facade():GetPlanUnitCfg(driver, kart, wheels), {}
  for i, it in ipairs(abilities) do list[i] = (it[4](row) - it[2]) / (it[3] - it[2]) end
  return list
end
-- With the first of the other kinds: whatever the player wears, a part stays as good as it is.
local function measurePart(kind, id)
  local plan = {0, 0, 0}
  plan[kind.item] = id
  return measure(unpack(plan))
end
-- What most of its kind reach, or the one in the middle.
local function usual(kind)
  local all, id = {{}, {}, {}, {}}, 0
  while kind.row(id) do
    for i, value in ipairs(measurePart(kind, id)) do all[i][id + 1] = value end
    id = id + 1
  end
  for i, values in ipairs(all) do
    table.sort(values)
    all[i] = values[math.floor(id / 2) + 1]
  end
  return all
end
-- In which ability it is furthest above the usual, and in which furthest below.
local function character(kind, id)
  kind.usual = kind.usual or usual(kind)
  local best, worst, most, least = nil, nil, 0.02, -0.02
  for i, value in ipairs(measurePart(kind, id)) do
    local above = value - kind.usual[i]
    if above > most then best, most = abilities[i][1], above end
    if above < least then worst, least = abilities[i][1], above end
  end
  return best, worst
end
local function strength(kind, id) return word("Good_" .. (character(kind, id) or "All")) end

local function openTab(tab)
  if (current == "Driver") ~= (tab == "Driver") then
    if tab == "Driver" then showDriver() else showWorn() end
    pose(true)
  end
  current = tab
  object(garage.Find "List"):GetComponent("ScrollRect").normalizedPosition = Vector2(0, 1)
  garage.Refresh()
end

local function choose(kind, id)
  Wear(kind.item, id)
  if kind.skin then Wear(kind.skin, 0) end
  kind.show(id)
  garage.Refresh()
end

function garage.Awake()
  garage.Click("Back", Views.Back)
  garage.Click("Wardrobe", function() WardrobeView.OpenFrom "Garage" end)
  for _, tab in ipairs {"Driver", "Kart", "Wheel", "Paint", "Extras"} do garage.Click("Kinds/" .. tab, function() openTab(tab) end) end
  mygui.EventTriggerListener.Get(object(garage.Find("Stage"))).onDragWithData = function(_, event) magic():HandleRot(event, false) end
  garage.cells = {}
  LuaSystem.ResourceManager.LoadPrefab("ui/garage", "KartCell", function(template)
    for _, kind in ipairs(kinds) do
      local id = 0
      while kind.row(id) do
        local made, mine = SceneObject.Instantiate(template, garage.Find("List/Cells")), id
        made.name = kind.tab .. id
        garage.luaBehaviour:AddClick(made, function() choose(kind, mine) end, 0)
        garage.cells[#garage.cells + 1] = {kind = kind, id = id, transform = made.transform}
        id = id + 1
      end
    end
    garage.Refresh()
  end)
end

-- Without a skin: that of the kart, or of the driver.
local function pictureOf(kind, row, id)
  if kind.called then return kind.called:lower() .. "_" .. id end
  if not kind.of then return row._icon end
  if id > 0 then return (row._prefabDisplay:gsub("^%a+_", "")) end
  for _, owner in ipairs(kinds) do if owner.item == kind.of then return owner.row(Worn(kind.of))._icon end end
end
local function refreshCell(cell)
  local kind, row = cell.kind, cell.kind.row(cell.id)
  local isHere = kind.tab == current and (not kind.of or cell.id == 0 or row[kind.owner] == Worn(kind.of))
    and (kind.item ~= Gear.kart or row._isShow == 1)
  object(cell.transform):SetActive(isHere)
  if not isHere then return end
  text(cell.transform, "Name").text = kind.name(row, cell.id)
  text(cell.transform, "Line").text = kind.called and word("Garage_" .. kind.called) or kind.of and kind.line(Worn(kind.of))
    or strength(kind, cell.id)
  UIHelper.SetObjImgByResName(cell.transform, "ui/garage", pictureOf(kind, row, cell.id), "Picture")
  object(cell.transform:Find("Chosen")):SetActive(cell.id == Worn(kind.item))
end

function garage.Refresh()
  for _, cell in ipairs(garage.cells) do refreshCell(cell) end
  for i = 0, garage.Find("Kinds").childCount - 1 do
    local tab = garage.Find("Kinds"):Child(i)
    object(tab:Find("On")):SetActive(object(tab).name == current)
  end
  local shown = kinds[current == "Driver" and 1 or 2]
  local best, worst = character(shown, Worn(shown.item))
  text(garage.transform, "Card/Name").text = current == "Driver" and driverName(Worn(Gear.driver)) or kartName(Worn(Gear.kart))
  text(garage.transform, "Card/Line").text = word("Good_" .. (best or "All")) .. (best and worst and "\n" .. word("Bad_" .. worst) or "")
  for i, value in ipairs(measure(Worn(Gear.driver), Worn(Gear.kart), Worn(Gear.wheels))) do
    garage.Find("Card/" .. abilities[i][1] .. "/Back/Fill").anchorMax = Vector2(math.max(0.08, math.min(1, value)), 1)
  end
end
function garage.Show()
  pose(true)
  if current == "Driver" then showDriver() end
  garage.Refresh()
end
function garage.Hide()
  pose(false)
  if current == "Driver" then showWorn() end
end
