-- Opens one view at a time. Each view is a table of the name of its object, which the program calls as things happen to it.
local panels = LuaSystem.LuaTransBase.GetPanelManager
local tween = LuaSystem.DTMgr

-- The view that was opened last.
Views = {current = nil}
local seen  -- the one that is to be seen: another one until the current view has been loaded

-- `shown` is called once the view is there.
function Views.Open(name, shown)
  local left = seen and _G[seen .. "View"]
  -- Whoever comes back finds the keys where he went from.
  if left and name ~= (left.behind or "Title") then left.keysAt = KeyFocus.Chosen() end
  Views.current = name
  Guide.Leave()  -- now: what is said from here on is about the new view
  panels():CreatePanel(name, "Main", function(view)
    if not view then
      if Views.current == name then Views.current = seen end
      Notice(LocalizationMgr.GetTextById "Tip_ContentMissing", "Notice_View")
      if shown then shown() end
      return
    end
    -- He has gone on while it was loaded.
    if Views.current ~= name then return panels():HidePanel(name, "Main") end
    local old = seen
    seen = name
    if old and old ~= name then
      panels():HidePanel(old, "Main")
      local hide = _G[old .. "View"].Hide
      if hide then hide() end
    end
    local table = _G[name .. "View"] or error("Game.lua requires no script of " .. name .. "View")
    KeyFocus.BeginAt(table.keysAt)
    if table.Show then table.Show(view) end
    Guide.Arrive(name, old ~= name and old or nil)
    if shown then shown() end
  end)
end

-- A race begins, and comes back to this view.
function Views.LeaveForRace()
  local view = Views.current and _G[Views.current .. "View"]
  if view then view.keysAt = KeyFocus.Chosen() or view.keysAt end
end
-- It may have changed what the view shows.
function Views.Refresh()
  local view = Views.current and _G[Views.current .. "View"]
  if not view then return end
  KeyFocus.BeginAt(view.keysAt)
  if view.Refresh then view.Refresh() end
end

-- All views lead back to the title, or to the one that they are `behind`.
function Views.Back()
  if Views.current and Views.current ~= "Title" then Views.Open(_G[Views.current .. "View"].behind or "Title") end
end
-- In a race the key is the race's. A notice over a view goes first.
UpdateBeat:Add(function() if Input.GetKeyDown "escape" and not NoticeView.Close() and Showroom.IsOpen() then Views.Back() end end)

-- The loading screen goes when there is something to be seen behind it.
function Views.LiftCover()
  local view = SceneObject.Find("LoadingRoot/LoadingView")
  local group, ground, hidden = view:GetComponent("CanvasGroup"), view:GetComponent("Image"), {}
  -- What lies under its picture would shine through as that fades.
  for i = 0, view.transform.childCount - 1 do
    local part = Component.ObjectOf(view.transform:Child(i))
    if part.name ~= "ToMenu" and part.activeSelf then hidden[#hidden + 1] = part end
  end
  local function showRest(shown)
    ground.enabled = shown
    for _, part in ipairs(hidden) do part:SetActive(shown) end
  end
  if Component.ObjectOf(view.transform:Find("ToMenu")).activeSelf then showRest(false) end
  local function fade(seconds)
    group.alpha = group.alpha - seconds * 2.5
    if group.alpha > 0 then return end
    UpdateBeat:Remove(fade)
    LuaSystem.LuaTransBase.GetSystemUIManager():ShowLoading(false, false, nil, false)
    group.alpha = 1
    showRest(true)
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

-- Pages keep clear of the rounded ends of a very wide screen, and only as long as it is one. So do the HUD, the result and the
-- podium, which look at the screen by themselves only once.
local all, width, height = {}, Screen.width, Screen.height
local function keepClear(page, marker)
  if not Component.ObjectOf(page):GetComponent(marker) then return end
  page.offsetMin, page.offsetMax = ScreenFit.GetOffsetMin(), ScreenFit.GetOffsetMax()
end
UpdateBeat:Add(function()
  if Screen.width == width and Screen.height == height then return end
  width, height = Screen.width, Screen.height
  ScreenFit.Init()
  for _, view in ipairs(all) do
    if view.transform then keepClear(view.transform, "ScreenFit") end
  end
  for _, path in ipairs {"TrackRoot/InGameUI", "TrackRoot/InGameUI/HUD", "ResultInGameUI"} do
    local parent = SceneObject.Find(path)
    for i = 0, parent and parent.transform.childCount - 1 or -1 do keepClear(parent.transform:Child(i), "ScreenFitSelf") end
  end
end)

-- The text of a part of a row, a cell or a card.
function Views.TextIn(transform, path) return Component.ObjectOf(transform:Find(path)):GetComponent "Text" end

-- For a button outside the menu's pages, which have `Click`.
function Views.Bind(object, action)
  local button = object:GetComponent "Button"
  button.sound = "Play_ui_click"
  button.onClick.event:Add(action)
end

-- The table of a view, with what its functions need.
function Views.New(name)
  local made = {}
  _G[name] = made
  all[#all + 1] = made
  function made.Find(path) return made.transform:Find(path) end
  function made.Text(path) return SceneObject.GetComponent(Component.ObjectOf(made.Find(path)), "Text") end
  function made.Click(path, action)
    local button = Component.ObjectOf(made.Find(path)) or error(name .. " has no " .. path, 2)
    made.luaBehaviour:AddClick(button, action or error("no action for " .. path, 2), 0)
  end
  -- The field for the driver's name (DriverName). `changed` hears of a new one.
  local function nameField() return Component.ObjectOf(made.Find "Driver"):GetComponent "InputField" end
  function made.ShowName()
    nameField().text = Records.HasName() and RzLuaData.strUserName or ""
    made.Text("Driver/Window/Hint").text = RzLuaData.strUserName
  end
  function made.AskName(changed)
    nameField().onEndEdit.event:Add(function()
      local before = RzLuaData.strUserName
      Records.Rename(LuaSystem.LuaTransBase.GetSystemUIManager():GetValidString(nameField().text))
      made.ShowName()
      if changed and RzLuaData.strUserName ~= before then changed() end
    end)
  end
  -- What the player has (Purse).
  function made.ShowCoins() made.Text("Purse/Coins/Text").text = tostring(Records.Coins()) end
  -- A row of buttons (Choice): `choose` hears which one was touched, Mark shows which one is on.
  function made.Choice(path, choose)
    for i = 1, made.Find(path .. "/Chips").childCount do made.Click(path .. "/Chips/" .. i, function() choose(i) end) end
  end
  function made.Mark(path, which)
    for i = 1, made.Find(path .. "/Chips").childCount do
      Component.ObjectOf(made.Find(path .. "/Chips/" .. i .. "/On")):SetActive(i == which)
    end
  end
  return made
end

-- ---- title ----

local title = Views.New "TitleView"
function title.Awake()
  -- Each button but the last one opens the view of its name.
  local buttons = title.Find "Buttons"
  for i = 0, buttons.childCount - 1 do
    local button = Component.ObjectOf(buttons:Child(i))
    local name = button.name
    if button:GetComponent "Button" and name ~= "Quit" then title.Click("Buttons/" .. name, function() Views.Open(name) end) end
  end
  title.Click("Buttons/Quit", function() LuaSystem.LuaTransBase.GetSystemUIManager():QuitApp() end)
  title.Text("Version").text = mygui.UguiManager.GetVersionString()
end
function title.Show()
  Views.PopIn(title.Find("Buttons"))
  title.Refresh()
end
function title.Refresh()
  title.Text("Buttons/Career/Stars").text = ("%d / %d"):format(Career.Stars())
end

-- The wheel of the logo rolls as long as the title is to be seen.
UpdateBeat:Add(function(seconds)
  if Views.current ~= "Title" or not title.transform then return end
  local wheel = title.Find("Head/Wheel")
  wheel.localEulerAngles = Vector3(0, 0, wheel.localEulerAngles.z - 90 * seconds)
end)
