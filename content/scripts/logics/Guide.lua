-- Guides through the menus. The program leads them (content/tables/guide.lua); here it hears what the player does, and shows
-- what it says.
local view = Views.New "GuideView"
local panels = LuaSystem.LuaTransBase.GetPanelManager
local function object(path) return Component.ObjectOf(view.Find(path)) end

-- ---- what is finished, in a file of the player's ----

local me = tostring(RzLuaData.int64UserID)
LoginControl = {}
function LoginControl.SendSaveGuideReq(record) pcall(CacheDataHelper.SaveCacheData, me, "guides", record) end

Guide = {}
-- Whoever has raced needs no way to his first race.
local function hasRaced() return Records.Best "lap_0" or Records.Best "lap_1" end
function Guide.Begin()
  local isWhole, record = pcall(CacheDataHelper.ReadCacheData, me, "guides")
  -- Files can be edited.
  if not isWhole or not record or (record .. ","):gsub("%d+,", "") ~= "" or not record:find "^0" then record = "0" end
  if record == "0" and hasRaced() then record = "0,1" end
  TutorialManager.OnTutorialInit(record, "Normal")
end

-- ---- what the player does ----

-- Whether something else has the word: a race, the loading screen, a notice, the offer of a lesson.
local function isCovered()
  if not Showroom.IsOpen() or Lesson.IsComing() then return true end
  local top = SceneObject.Find "GameRootView/Main/UIRoot/TopPanel"
  if not top or SceneObject.Find "LoadingRoot/LoadingView" then return true end
  for i = 0, top.transform.childCount - 1 do
    local panel = Component.ObjectOf(top.transform:Child(i))
    if panel.activeSelf and panel.name ~= "GuideView" then return true end
  end
end
local arrived  -- the view, the one before it, and the seconds that nothing has moved there
local function settle(seconds)
  arrived.quiet = isCovered() and 0 or arrived.quiet + seconds
  if arrived.quiet < 0.4 then return end
  UpdateBeat:Remove(settle)
  if hasRaced() and not TutorialManager.IsTutorialFinish(1) then Guide.Begin() end
  local name, from = arrived.name, arrived.from
  if from then TutorialManager.OnViewDisable(from .. "View") end
  TutorialManager.OnViewEnable(name .. "View")
  -- Where a race is chosen. The program leads back here after a lost one.
  if name == "Career" then TutorialManager.OnViewEnable("InstanceView.SelectPanel") end
  if from and name == "Title" then TutorialManager.OnReturnToView(name) end
  TutorialManager.OnPlayerLevel(RzLuaData.uintUserLev)
end
-- He has come to a view, from another one or out of a race.
function Guide.Arrive(name, from)
  UpdateBeat:Remove(settle)
  arrived = {name = name, from = from, quiet = 0}
  UpdateBeat:Add(settle)
end
function Guide.Leave()
  UpdateBeat:Remove(settle)
  ViewManager.HideTutorialDialog()
end

-- His race is over. What it has brought is known by now.
function Guide.RaceOver()
  local race = LuaSystem.LuaTransBase.GetRzData().ingameData
  local kind, id = (Result.of.career or ""):match "^(%a+)_(%d+)$"
  local tell = ({race = TutorialManager.OnInstanceGameFinish, test = TutorialManager.OnLicenceExamFinish})[kind]
  if tell then tell(tonumber(id), race.isMainRoleFinished or race.resultData.result[0].is_finish_race) end
end

-- ---- what he sees ----

local shown  -- the card that has the words, the words, their picture, and what the light is on
local function light(seconds)
  if not shown then return end  -- his card has gone in this very frame
  shown.time = shown.time + seconds
  -- The dark goes as soon as he does something, and after a while.
  if Input.touchCount > 0 then shown.time = math.max(shown.time, 3) end
  object "Dark":GetComponent "RawImage".color = Color(0.08, 0.1, 0.2, 0.6 * math.max(0, math.min(1, shown.time * 3, 4 - shown.time)))
  object "Dark/Light/Ring":GetComponent "Image".color = Color(1, 0.79, 0.24, 0.65 + 0.35 * math.sin(shown.time * 6))
  -- Its words are about what it shines on, and go with it.
  if shown.card then object(shown.card):SetActive(object "Dark/Light".activeSelf) end
end
local function followed() TutorialManager.OnHollowBtnClick() end
local function show()
  panels():CreatePanel("Guide", "Top", function(made)
    if not made or not shown then return ViewManager.HideTutorialDialog() end
    for _, card in ipairs {"Says", "Waits"} do
      object(card):SetActive(card == shown.card)
      if card == shown.card then
        view.Text(card .. "/Text").text = shown.text
        object(card .. "/Moving"):GetComponent "TutorialGifPlayer":SetClipsAndPlay(tonumber(shown.picture))
      end
    end
    local page = _G[Views.current .. "View"]
    local target = shown.target and page.transform and page.Find(shown.target)  -- a page may still load
    if not target or shown.isLit then return end
    shown.isLit = true
    KeyFocus.BeginAt(Component.ObjectOf(target))
    object "Dark":GetComponent "HollowMaskHelper":SetHallow(target, object "Dark/Light", true)
    local button = Component.ObjectOf(target):GetComponent "Button"
    if button then
      button.onClick.event:Remove(followed)  -- of the last time
      button.onClick.event:Add(followed)
    end
    UpdateBeat:Add(light)
  end)
end
function view.Awake()
  view.Click("Waits/Ok", function()
    ViewManager.HideTutorialDialog()
    TutorialManager.OnDialogClick()
  end)
end

ViewManager = {}
local function open(card, picture, text)
  ViewManager.HideTutorialDialog()
  shown = {card = card, picture = picture, text = text, time = 0}
  show()
end
function ViewManager.OpenTutorialDialog(picture, text) open("Says", picture, text) end
function ViewManager.OpenTutorialDialogClick(picture, text) open("Waits", picture, text) end
function ViewManager.HideTutorialDialog()
  UpdateBeat:Remove(light)
  shown = nil
  if not view.transform then return end
  object "Dark":GetComponent "HollowMaskHelper":RestoreCloneObjectAndClean()
  object "Dark":GetComponent "RawImage".color = Color(0, 0, 0, 0)
  object "Dark/Light":SetActive(false)
  panels():HidePanel("Guide", "Top")
end
-- Puts the light on something of the present view.
function Guide.HighLight(path)
  if Views.current == "Career" then Career.Turn(1) end  -- of which it speaks
  if not shown then shown = {time = 0} end
  shown.target = path
  show()
end
