-- The career with the keys alone: into its first race, on to the next one, and what it has brought is still there after a
-- restart.
local main, result = "GameRootView/Main/UIRoot/MainPanel/", "TrackRoot/InGameUI/ResultView"
local function starsOn(path) return SceneObject.Find(main .. path):GetComponent("Text").text end
open("launch")
waitFor(main .. "TitleView", 30) wait(1)
press "return" press "return"
waitFor(main .. "CareerView") wait(1)
picture "career"
expectEqual(starsOn "CareerView/Stars/Text", "0 / 34")
expect(SceneObject.Find(main .. "CareerView/Road/Cells/Race2/Card/Locked"), "the second race waits for a star")
press "return"
waitFor("Intro", 30) waitGone("Intro") wait(1)
letComputerDrive()
waitFor(result, 400) wait(2.5)
picture "career-result"
expect(SceneObject.Find(result .. "/Cards/Own/Record"), "the first time is a record")
press "return"
waitGone(result)
waitFor("TrackRoot/InGameUI/HUD/NomalPanel", 60)
expectEqual(LuaSystem.LuaTransBase.GetRzData().ingameData.sectionId, 1, "the next race")
LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()

waitFor(main .. "CareerView", 30) wait(1)
picture "career-after"
local earned = starsOn "CareerView/Stars/Text"
expect(earned ~= "0 / 34" and SceneObject.Find(main .. "CareerView/Road/Cells/Race2/Card/Go"), "stars open the second race")
LuaSystem.LuaTransBase.Destory()
waitGone(main .. "CareerView")
waitFor(main .. "TitleView", 30) wait(1)
picture "career-restarted"
expectEqual(starsOn "TitleView/Buttons/Stars", earned, "the stars after a restart")
expectNoErrors()
