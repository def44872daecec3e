-- From the first picture to the menu, and what the loading screen covers. A new player sees the intro once.
forgetIntro()
open("launch")
waitFor("Launch/Canvas/LoadingUI/SplashScreen")
wait(1.8)
picture("start-splash")
local intro = "Launch/Canvas/LoadingUI/CoverVideo"
waitFor(intro .. "/Video", 5)
wait(5)
picture("start-intro")
expect(not SceneObject.Find(intro .. "/ClickPanel/btnSkip"), "nothing lies over the film")
press "escape"
waitFor(intro .. "/ClickPanel/btnSkip", 0.1):SetActive(false)  -- a key shows it too
tap(intro .. "/ClickPanel")
picture("start-intro-touched")
tap(intro .. "/ClickPanel/btnSkip")
expect(not SceneObject.Find(intro), "the film is skipped")
expectEqual(Preferences.GetInt("CoverVideo"), 1)
waitFor("Launch/Canvas/LaunchView", 10)
picture("start-view")
waitFor("GameRootView/Main", 20)
expect(not SceneObject.Find("Launch"), "the launch scene is gone")

-- The loading screen stays until there is a menu.
local root, loading = "GameRootView/Main/UIRoot", "GameRootView/Main/LoadingRoot"
expect(SceneObject.Find(loading), "the loading screen shows while the menu comes")
picture("start-loading")
waitFor(root .. "/MainPanel/TitleView", 30)
waitGone(loading, 1)

-- On the way to a race the menu goes once the loading screen covers it, and not before.
local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
LuaSystem.LuaManager.Instance:CallFunction("StartRoutine", {facade:HideMainAfterLoading()})
wait(0.5)
expect(SceneObject.Find(root), "the menu is still to be seen")
facade:ShowLoading(true, true, nil, false)
expect(SceneObject.Find(loading), "the loading screen shows")
waitGone(root, 1)
facade:ShowLoading(false, false, nil, false)
expect(not SceneObject.Find(loading), "the loading screen is gone")

-- A new start reads the tables once the updates are there.
local function course() return LuaSystem.ConfigHelper.GetTrackById(1) end
local name = course().trackLevelName
LuaSystem.LuaTransBase.Destory()
waitFor("Launch/Canvas/LaunchView", 10)
course().trackLevelName = "before the update"
waitFor(root .. "/MainPanel/TitleView", 30)
expectEqual(course().trackLevelName, name)
expectNoErrors()
