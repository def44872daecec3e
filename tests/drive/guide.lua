-- A new player follows Mika's light to the first race; if he looks elsewhere, he isn't held up. What was not finished
-- begins again after a restart, and what was doesn't come back.
local main, guide = "GameRootView/Main/UIRoot/MainPanel/", "GameRootView/Main/UIRoot/TopPanel/GuideView"
local light = guide .. "/Dark/Light"
local function call(name, ...) LuaSystem.LuaManager.Instance:CallFunction(name, {...}) end
local function restart()
  LuaSystem.LuaTransBase.Destory()
  waitGone(main .. "TitleView")
  waitFor(main .. "TitleView", 30)
  waitGone("GameRootView/Main/LoadingRoot/LoadingView", 10)
end

-- A new player is first asked whether he wants a lesson.
showGuides() forgetLesson()
open("launch")
waitFor("LessonView", 30) wait(1)
expect(not SceneObject.Find(guide), "one thing after the other")
press "escape" waitGone "LessonView"
waitFor(light, 30) wait(1.5)
picture "guide-title"
-- Any other button answers as ever.
tap(main .. "TitleView/Buttons/Settings")
waitFor(main .. "SettingsView") wait(0.5)
expect(not SceneObject.Find(guide), "the guide goes when the player does")
press "escape" waitFor(main .. "TitleView")

restart()
waitFor(light) wait(1)
tap(light)
waitFor(main .. "CareerView")
waitFor(light) wait(1)
picture "guide-career"
tap(light)
waitFor("Intro", 30)
expectEqual(LuaSystem.LuaTransBase.GetRzData().ingameData.sectionId, 0, "the race that the light leads to")
waitGone("Intro") wait(1)
-- A player who gives up is led there again.
LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
waitFor(light, 30) wait(1)
-- So is one who takes the lesson first.
tap(main .. "CareerView/Lesson")
waitFor("TrackRoot/TutorialPrefab/TutourialRoot/Steer", 40) wait(1)
LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
waitFor(light, 30) wait(1)
-- It is not on other chapters, whose races are closed yet.
tap(main .. "CareerView/Chapters/Chips/3") waitGone(light, 1)
tap(main .. "CareerView/Road") wait(0.5)
tap(main .. "CareerView/Chapters/Chips/1") waitFor(light, 1)
tap(light)
waitFor("Intro", 30) waitGone("Intro") wait(1)
-- The pause menu shows what the race asks for, and gives it back.
local hud, goals = "TrackRoot/InGameUI/HUD/", "/starConditionPanelCtrl"
press "escape" waitFor(hud .. "settingPanelCtrl/Card/Goals" .. goals, 1)
press "escape" waitFor(hud .. "NomalPanel/RightTopPanel" .. goals, 10)
letComputerDrive()
local result = "TrackRoot/InGameUI/ResultView"
waitFor(result, 400) wait(2)
call("ViewManager.OpenTutorialDialog", "1", "Well driven")
tap(result .. "/Next/Menu")
waitFor(main .. "CareerView", 30) wait(2)
expect(SceneObject.Find(guide .. "/Says"), "what was said at the race's end is read here")
expect(not SceneObject.Find(light), "the first mission is over")

-- The garage is the next thing; it is new until the player has been there.
press "escape" waitFor(light) wait(1)
picture "guide-garage-light"
restart()
waitFor(light) wait(1)
tap(light)
waitFor(main .. "GarageView")
waitFor(guide .. "/Waits/Ok") wait(1)
picture "guide-garage"
tap(guide .. "/Waits/Ok")
waitGone(guide)
restart() wait(2)
expect(not SceneObject.Find(guide), "all is shown")

-- What is said as the player follows a light stays until the next view has been loaded, and there.
call("Views.Open", "Garage")
call("ViewManager.OpenTutorialDialog", "1", "Here we are")
waitFor(main .. "GarageView") wait(1)
expect(SceneObject.Find(guide .. "/Says"), "the words about the new view")
press "escape" waitGone(guide)
expectNoErrors()
