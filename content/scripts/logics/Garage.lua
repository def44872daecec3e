-- The showroom behind the menus, and the garage where the player puts his kart together.
local function object(transform) return Component.ObjectOf(transform) end
local function text(transform, path) return object(transform:Find(path)):GetComponent("Text") end
local facade = LuaSystem.LuaTransBase.GetSystemUIManager

-- ---- the showroom ----

Showroom = {}
local function magic() return LuaSystem.LuaTransBase.GetMagicShow() end
local function worn(kind) return RzLuaData.currentEquip[kind].id end
local driver, kart, wheels, aerial, hat, kartSkin, driverSkin = 1, 2, 3, 7, 11, 12, 13

function Showroom.Bind()
  local eye = SceneObject.Find("CameraGroup/Main")
  Showroom.Eye, Showroom.Camera = eye.transform, eye:GetComponent("Camera")
  Showroom.Turntable = SceneObject.Find("RotRoot").transform
  Showroom.pitch, Showroom.yaw = Showroom.Eye.localEulerAngles.x, nil
  magic():SendEventChangeAll(worn(driver), worn(kart), worn(wheels), worn(aerial), worn(driverSkin), worn(hat), worn(kartSkin))
end

-- How far from the middle the kart stands, in halves of the picture: right of the buttons, and in the garage between the
-- list and its card. On an upright screen it stands above them.
local places = {Garage = -0.06}
UpdateBeat:Add(function(seconds)
  if not object(Showroom.Eye) then return end
  local upright = Screen.height > Screen.width
  local place, fieldOfView = upright and 0 or places[Views.current] or 0.4, upright and 50 or 35
  Showroom.Camera.fieldOfView = fieldOfView
  local to = Showroom.Turntable.position - Showroom.Eye.position
  local half = math.tan(math.rad(fieldOfView / 2)) * Screen.width / Screen.height
  local wanted = math.deg(math.atan2(to.x, to.z) - math.atan(place * half))
  Showroom.yaw = Showroom.yaw and Showroom.yaw + (wanted - Showroom.yaw) * math.min(1, seconds * 9) or wanted
  Showroom.Eye.localEulerAngles = Vector3(Showroom.pitch + (upright and 7 or 2), Showroom.yaw, 0)
end)

-- ---- the garage ----

local garage = Views.New "GarageView"
local grades = {[0] = "B", "B+", "A-", "A", "A+", "S-", "S", "S+", "SS-", "SS", "SS+"}

-- What there is of each kind, and how a change of it is shown.
local kinds = {
  Driver = {item = driver, rows = function(id) return facade():GetDetailRoleCfg(id) end, name = function(row, id) return LocalizationMgr.GetTextById("RoleName_" .. id) end,
    show = function(id) magic():SendEventChangeRole(id, 0) end},
  Kart = {item = kart, rows = function(id) return facade():GetDetailRzBodyCfg(id) end, name = function(row) return LocalizationMgr.GetTextById(row._info) end,
    show = function(id) magic():SendEventChangeKart(id, false) end},
  Wheel = {item = wheels, rows = function(id) return facade():GetDetailRzWheelCfg(id) end, name = function(row) return LocalizationMgr.GetTextById(row._info) end,
    show = function(id) magic():SendEventChangeWheel(id, false) end},
}
local current = "Kart"

function garage.Awake()
  garage.Click("Back", Views.Back)
  garage.cells = {}
  LuaSystem.ResourceManager.LoadPrefab("ui/garage", "KartCell", function(cell)
    for name, kind in pairs(kinds) do
      garage.Click("Kinds/" .. name, function() current = name garage.Refresh() end)
      local id = 0
      while kind.rows(id) do
        local made, row, mine = SceneObject.Instantiate(cell, garage.Find("List/Cells")), kind.rows(id), id
        made.name = name .. id
        garage.luaBehaviour:AddClick(made, function()
          Wear(kind.item, mine)
          kind.show(mine)
          garage.Refresh()
        end, 0)
        garage.cells[#garage.cells + 1] = {kind = name, id = id, transform = made.transform}
        LuaSystem.ResourceManager.LoadCommonSprite("ui/garage", row._icon, function(sprite)
          object(made.transform:Find("Picture")):GetComponent("Image").sprite = sprite
        end)
        id = id + 1
      end
    end
    garage.Refresh()
  end)
end

local function bar(name, value, low, high)
  garage.Find("Card/" .. name .. "/Back/Fill").anchorMax = Vector2(math.max(0.08, math.min(1, (value - low) / (high - low))), 1)
end
function garage.Refresh()
  local mine = {worn(driver), worn(kart), worn(wheels)}
  for _, cell in ipairs(garage.cells) do
    local kind = kinds[cell.kind]
    object(cell.transform):SetActive(cell.kind == current)
    text(cell.transform, "Name").text = kind.name(kind.rows(cell.id), cell.id)
    local with = {mine[1], mine[2], mine[3]}
    with[kind.item] = cell.id
    text(cell.transform, "Score").text = grades[LuaSystem.ConfigHelper.CalPowerLevel(with[1], with[2], with[3])]
    object(cell.transform:Find("Chosen")):SetActive(cell.id == worn(kind.item))
  end
  for name in pairs(kinds) do object(garage.Find("Kinds/" .. name .. "/On")):SetActive(name == current) end
  local row, score = facade():GetPlanUnitCfg(mine[1], mine[2], mine[3]), facade():GetPlanScore(mine[1], mine[2], mine[3])
  text(garage.transform, "Card/Name").text = kinds.Kart.name(kinds.Kart.rows(mine[2]))
  text(garage.transform, "Card/Score").text = LocalizationMgr.Format("Garage_Score", {tostring(score), grades[LuaSystem.ConfigHelper.CalPowerLevelByScore(score)]})
  bar("Speed", row.max_speed, 92, 106)
  bar("Accel", row.acc, 7, 16)
  bar("Drift", row.drift_inner_angle + row.drift_angle, 92, 118)
  bar("Rough", row.suv, 0, 60)
end
function garage.Show()
  if next(garage.cells) then garage.Refresh() end
end
