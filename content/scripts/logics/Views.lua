-- Opens one view at a time. Each view is a table of the name of its object, which the program calls as things happen to it.
local panels = LuaSystem.LuaTransBase.GetPanelManager
local tween = LuaSystem.DTMgr

Views = {current = nil}

-- `shown` is called once the view is there.
function Views.Open(name, shown)
  local old = Views.current
  Views.current = name
  panels():CreatePanel(name, "Main", function(view)
    if not view then return LuaSystem.LuaUtil.LogError("no view " .. name) end
    if old and old ~= name then panels():HidePanel(old, "Main") end
    local table = _G[name .. "View"]
    if table.Show then table.Show(view) end
    if shown then shown() end
  end)
end

-- All views but the title lead back to it.
function Views.Back()
  if Views.current and Views.current ~= "Title" then Views.Open("Title") end
end
UpdateBeat:Add(function() if Input.GetKeyDown("escape") then Views.Back() end end)

-- The loading screen goes when there is something to be seen behind it.
function Views.LiftCover()
  local group = SceneObject.Find("LoadingRoot/LoadingView"):GetComponent("CanvasGroup")
  local function fade(seconds)
    group.alpha = group.alpha - seconds * 2.5
    if group.alpha > 0 then return end
    UpdateBeat:Remove(fade)
    LuaSystem.LuaTransBase.GetSystemUIManager():ShowLoading(false, false, nil, false)
    group.alpha = 1
  end
  UpdateBeat:Add(fade)
end

-- Children fly in one after the other.
function Views.PopIn(parent, pause)
  StartRoutine(function()
    for i = 0, parent.childCount - 1 do
      local child = parent:Child(i)
      tween.DoSinglePScale(child, Vector3(0, 0, 0), Vector3(1, 1, 1), 0.25, i * (pause or 0.06))
    end
    Yield(0.1)
  end)
end

-- The table of a view, with what its functions need.
function Views.New(name)
  local made = {}
  _G[name] = made
  function made.Find(path) return made.transform:Find(path) end
  function made.Text(path) return SceneObject.GetComponent(Component.ObjectOf(made.Find(path)), "Text") end
  function made.Click(path, action) made.luaBehaviour:AddClick(Component.ObjectOf(made.Find(path)), action, 0) end
  return made
end
local function object(transform) return Component.ObjectOf(transform) end
local function text(transform, path) return object(transform:Find(path)):GetComponent("Text") end

-- ---- title ----

local view = Views.New
local title = view "TitleView"
function title.Awake()
  for _, name in ipairs {"Race", "Garage", "Settings"} do title.Click("Buttons/" .. name, function() Views.Open(name) end) end
  title.Click("Buttons/Quit", function() LuaSystem.LuaTransBase.GetSystemUIManager():QuitApp() end)
  text(title.transform, "Version").text = mygui.UguiManager.GetVersionString()
end
function title.Show()
  Views.PopIn(title.Find("Buttons"))
  local wheel = title.Find("Head/Wheel")
  wheel.localScale = Vector3(1, 1, 1)
end

-- The wheel of the logo rolls as long as the title is to be seen.
UpdateBeat:Add(function(seconds)
  if Views.current ~= "Title" or not title.transform then return end
  local wheel = title.Find("Head/Wheel")
  wheel.localEulerAngles = Vector3(0, 0, wheel.localEulerAngles.z - 90 * seconds)
end)

-- ---- garage ----

Showroom = {kart = 0, models = {}}
function Showroom.Bind()
  local root = SceneObject.Find("Show/Karts")
  Showroom.models = {}
  for i = 0, root.transform.childCount - 1 do Showroom.models[i] = object(root.transform:Child(i)) end
  Showroom.Turntable = SceneObject.Find("Show").transform
  Showroom.Eye = SceneObject.Find("Eye").transform
  Showroom.Camera = SceneObject.Find("Eye"):GetComponent("Camera")
  Showroom.pitch, Showroom.yaw = Showroom.Eye.localEulerAngles.x, nil
  Showroom.Choose(Showroom.kart)
end
function Showroom.Choose(kart)
  Showroom.kart = kart
  for i, model in pairs(Showroom.models) do model:SetActive(i == kart) end
  if Showroom.Turntable then tween.DoSinglePScale(Showroom.Turntable, Vector3(1, 1, 1), Vector3(1.15, 1.15, 1.15), 0.25, 0) end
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

local garage = view "GarageView"
local grades = {[0] = "B", "B+", "A-", "A", "A+", "S-", "S", "S+", "SS-", "SS", "SS+"}
local function nameOf(row) return LocalizationMgr.GetTextById(row._info) end

function garage.Awake()
  garage.Click("Back", Views.Back)
  garage.cells = {}
  local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
  LuaSystem.ResourceManager.LoadPrefab("ui/garage", "KartCell", function(cell)
    local kart = 0
    while facade:GetDetailRzBodyCfg(kart) do
      local made, id = SceneObject.Instantiate(cell, garage.Find("List/Cells")), kart
      made.name = "Kart" .. id
      garage.luaBehaviour:AddClick(made, function() Showroom.Choose(id) garage.Refresh() end, 0)
      garage.cells[id] = made.transform
      LuaSystem.ResourceManager.LoadCommonSprite("ui/garage", facade:GetDetailRzBodyCfg(id)._icon, function(sprite)
        object(made.transform:Find("Picture")):GetComponent("Image").sprite = sprite
      end)
      kart = kart + 1
    end
    garage.Refresh()
  end)
end

local function bar(name, value, low, high)
  local fill = garage.Find("Card/" .. name .. "/Back/Fill")
  fill.anchorMax = Vector2(math.max(0.08, math.min(1, (value - low) / (high - low))), 1)
end
function garage.Refresh()
  local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
  for id, cell in pairs(garage.cells) do
    text(cell, "Name").text = nameOf(facade:GetDetailRzBodyCfg(id))
    text(cell, "Score").text = grades[LuaSystem.ConfigHelper.CalPowerLevel(0, id, 0)]
    object(cell:Find("Chosen")):SetActive(id == Showroom.kart)
  end
  local row, score = facade:GetPlanUnitCfg(0, Showroom.kart, 0), facade:GetPlanScore(0, Showroom.kart, 0)
  text(garage.transform, "Card/Name").text = nameOf(facade:GetDetailRzBodyCfg(Showroom.kart))
  text(garage.transform, "Card/Score").text = LocalizationMgr.Format("Garage_Score", {tostring(score), grades[LuaSystem.ConfigHelper.CalPowerLevelByScore(score)]})
  bar("Speed", row.max_speed, 92, 106)
  bar("Accel", row.acc, 7, 16)
  bar("Drift", row.drift_inner_angle + row.drift_angle, 92, 118)
  bar("Rough", row.suv, 0, 60)
end
function garage.Show()
  if next(garage.cells) then garage.Refresh() end
end

-- ---- settings ----

local settings = view "SettingsView"
local sound = LuaSystem.SoundManager
function settings.Awake()
  settings.Click("Back", Views.Back)
  settings.Click("Card/Restart", function() LuaSystem.LuaTransBase.Destory() end)
  for language = 1, 3 do
    settings.Click("Card/Languages/Language" .. language, function()
      LocalizationMgr.SetLanguage(language)
      settings.Refresh()
    end)
  end
  for name, channel in pairs {Music = "Volume_BGM", Effects = "Volume_SFX"} do
    local slider = object(settings.Find("Card/" .. name .. "Row/" .. name)):GetComponent("Slider")
    slider.value = sound.GetAkSoundVolumeVal(channel)
    slider.onValueChanged.event:Add(function(value) sound.SetAkSoundVolumeVal(channel, value) end)
  end
  settings.Refresh()
end
function settings.Refresh()
  for language = 1, 3 do
    object(settings.Find("Card/Languages/Language" .. language .. "/On")):SetActive(language == LocalizationMgr.GetLanguage())
  end
end
