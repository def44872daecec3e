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
local function backInMenu()
  tap(main .. "TopPanel/NoticeView/Card/Ok")
  waitGone(main .. "TopPanel/NoticeView")
  expect(SceneObject.Find(main .. "MainPanel/TitleView"), "the menu is there")
end
backInMenu()
course.trackArtName = art

-- Neither does anybody wait for a scene whose file is damaged, where none came with the game.
local level = course.trackLevelName
course.trackLevelName = "elsewhere"
local folder = persistentFolder() .. "/rondel/scenebase/"
os.execute("mkdir -p '" .. folder .. "'")
local slot = "<Slot><Pos x='0' y='0' z='0'/><Rot x='0' y='%s' z='0'/><Scale x='1' y='1' z='1'/></Slot>"
for what, text in pairs {
  ["no markup"] = "<SceneBaseCell><CarCamera>", ["no grid"] = "<SceneBaseCell/>",
  ["no number"] = "<SceneBaseCell><RealPlayer><Children>" .. slot:format "north" .. "</Children></RealPlayer></SceneBaseCell>",
} do
  step(what)
  local file = assert(io.open(folder .. "elsewhere.xml", "w"))
  file:write(text)
  file:close()
  LuaSystem.GhostBattle.StartInstanceGame(0)
  waitFor(main .. "TopPanel/NoticeView", 20)
  expectEqual(SceneObject.Find("TrackRoot").transform.childCount, 0, "what stood already")
  backInMenu()
end
course.trackLevelName = level
-- Else that one is used.
os.rename(folder .. "elsewhere.xml.damaged", folder .. level .. ".xml")
LuaSystem.GhostBattle.StartInstanceGame(0)
waitFor("TrackRoot/InGameUI/HUD/NomalPanel", 60)
-- What happens meanwhile is read in the menu, where the return key presses its button.
amongScripts "Notice 'The server has gone.'"
local hud = "TrackRoot/InGameUI/HUD/"
waitFor(hud .. "NomalPanel/RightTopPanel/pauseButton")
tap(hud .. "NomalPanel/RightTopPanel/pauseButton") wait(0.3)
tap(hud .. "settingPanelCtrl/Card/Quit")
waitFor(main .. "TopPanel/NoticeView", 30)
wait(1)
press "return"
waitGone(main .. "TopPanel/NoticeView")

-- A view whose bundle is missing says so too.
KeyFocus.Choose(SceneObject.Find(main .. "MainPanel/TitleView/Buttons/Race"))
LuaSystem.LuaManager.Instance:CallFunction("Views.Open", {"Nowhere"})
waitFor(main .. "TopPanel/NoticeView")
expectEqual(SceneObject.Find(main .. "TopPanel/NoticeView/Card/Reason"):GetComponent("Text").text,
  LocalizationMgr.GetTextById("Tip_ContentMissing"))
-- The return key presses nothing behind it, whatever a finger has touched last.
wait(0.5)
press "return"
waitGone(main .. "TopPanel/NoticeView")
wait(1)
expect(SceneObject.Find(main .. "MainPanel/TitleView"), "the menu is still there")

-- A disk that is full when the game starts: who has a name reads that nothing is kept.
local records = persistentFolder() .. "/player_data_cache/1/records"
os.execute("mkdir -p '" .. records:match "^(.*)/" .. "'")
local file = assert(io.open(records .. ".txt", "w"))
file:write '{"driver": {"name": "Anna"}}'
file:close()
-- A folder lies where the program writes before it replaces a file.
local number = io.open "/proc/self/stat":read "*n"
for _, name in ipairs {records, records .. "_copy"} do os.execute("mkdir -p '" .. name .. ".txt.new" .. number .. "/full'") end
LuaSystem.LuaTransBase.Destory()
waitGone "GameRootView"
waitFor(main .. "TopPanel/NoticeView", 30)
expectEqual(SceneObject.Find(main .. "TopPanel/NoticeView/Card/Title"):GetComponent("Text").text,
  LocalizationMgr.GetTextById("Notice_Records"))
