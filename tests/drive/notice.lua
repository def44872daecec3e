-- A race whose course is not there: back in the menu the player reads why.
local main = "GameRootView/Main/UIRoot/"
open("launch")
waitFor(main .. "MainPanel/TitleView", 30)
wait(0.5)
local course = LuaSystem.ConfigHelper.GetTrackById(0)
local art = course.trackArtName
course.trackArtName = "Art_nowhere"
LuaSystem.GhostBattle.StartInstanceGame(0)
waitFor(main .. "TopPanel/NoticeView", 20)
wait(0.5)
picture("notice")
tap(main .. "TopPanel/NoticeView/Card/Ok")
waitGone(main .. "TopPanel/NoticeView")
expect(SceneObject.Find(main .. "MainPanel/TitleView"), "the menu is there")
course.trackArtName = art

-- A view whose bundle is missing says so too.
LuaSystem.LuaManager.Instance:CallFunction("Views.Open", {"Nowhere"})
waitFor(main .. "TopPanel/NoticeView")
expectEqual(SceneObject.Find(main .. "TopPanel/NoticeView/Card/Reason"):GetComponent("Text").text, LocalizationMgr.GetTextById("Tip_ContentMissing"))
tap(main .. "TopPanel/NoticeView/Card/Ok")
expect(SceneObject.Find(main .. "MainPanel/TitleView"), "the menu is still there")
