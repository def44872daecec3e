-- The driving lesson: offered once at the first start, and always there on the page "Career".
local facade, panels = LuaSystem.LuaTransBase.GetSystemUIManager, LuaSystem.LuaTransBase.GetPanelManager
local me = tostring(RzLuaData.int64UserID)
LessonView = {}

Lesson = {}
-- Against Gus, who is in no hurry. Afterwards the career waits with its first race.
function Lesson.Start()
  Result.of = {again = Lesson.Start, next = Career.After {road = 1, place = 0}}
  LuaSystem.GhostBattle.SetGameEndHandle(function() BattleHelper.SetBattleEnd() end)
  TutorialManager.OnInstanceGameFinish(0, false)  -- the guide shows his first race once more when he comes back
  local learner, slowKart, gus = 9, 3, 7
  facade():StartRegisterTutorial(Worn(Gear.kart), Worn(Gear.wheels), Worn(Gear.driver), learner, slowKart, 1, 0, gus, "1", false)
end

local leave  -- every frame, while it is offered
local function close()
  UpdateBeat:Remove(leave)
  panels():HidePanel("Lesson", "Top")
end
function leave() if Input.GetKeyDown "escape" then close() end end
function LessonView.Awake()
  local function click(name, action)
    LessonView.luaBehaviour:AddClick(Component.ObjectOf(LessonView.transform:Find("Card/" .. name)), action, 0)
  end
  click("Start", function() close() Lesson.Start() end)
  click("Later", close)
  KeyFocus.Choose(Component.ObjectOf(LessonView.transform:Find "Card/Start"))  -- so that the return key presses it
end

-- As soon as the player sees the title. Until then nothing else is to speak to him there.
local isComing = not CacheDataHelper.ReadCacheData(me, "lesson")
function Lesson.IsComing() return isComing end
local function offer()
  if Views.current ~= "Title" or SceneObject.Find "LoadingRoot/LoadingView" then return end
  UpdateBeat:Remove(offer)
  isComing = facade():IsFinishedTutourial() ~= 1
  if not isComing then return end
  pcall(CacheDataHelper.SaveCacheData, me, "lesson", "offered")
  panels():CreatePanel("Lesson", "Top", function()
    isComing = false
    UpdateBeat:Add(leave)
  end)
end
if isComing then UpdateBeat:Add(offer) end
