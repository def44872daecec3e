-- What stands before a race: drivers who talk, and a driving test's film. Both are gone through as a player would, and the race
-- begins after them.
local race, story = "TrackRoot/InGameUI/HUD", "StoryRoot/Story_Common/Lines/Dialogs/Dialog"
local function begin(start)
  start()
  waitFor("Intro", 30)
  if SceneObject.Find(race .. "/skipButton") then tap(race .. "/skipButton") end
end
local function leave()
  LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
  waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
end
-- Time runs, and all controls are there.
local function expectRace(what)
  waitFor(race .. "/hudRoot/DriftRoot", 20)
  waitFor(race .. "/NomalPanel/RightTopPanel/pauseButton")
  letComputerDrive()
  local kart = SceneObject.Find("TrackRoot/RealPlayer/Players/Player0").transform
  local x, z = kart.position.x, kart.position.z
  wait(7)  -- three of them count down
  expect(math.abs(kart.position.x - x) + math.abs(kart.position.z - z) > 10, what .. ", then the karts drive")
end

local function waitForMenu()
  waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30) waitGone("GameRootView/Main/LoadingRoot/LoadingView", 10)
end
open("launch")
local player = "No Name 7"
CacheDataHelper.SaveCacheData("1", "records", '{"goals":{"race_2":"100"},"driver":{"name":"' .. player .. '"}}')  -- a star in section 2
waitForMenu()
begin(function() LuaSystem.GhostBattle.StartInstanceGame(2) end)
for line = 1, 3 do
  waitFor(story .. line) wait(1)
  if line == 1 then
    local words = SceneObject.Find(story .. line .. "/Box/Words"):GetComponent("Text").text
    expectEqual(words, LocalizationMgr.Format("SectionStory_1", {player}), "what the player is called")
  end
  picture("story-" .. line)
  if line == 1 then press "return" else tap(story .. line .. "/Touch") end
end
waitGone "StoryRoot"
expectRace "the drivers have talked"
leave()

-- Whoever has won the section and knows its story may skip it.
begin(function() LuaSystem.GhostBattle.StartInstanceGame(2) end)
waitFor "StoryRoot/SkipRoot/Skip" wait(0.5)
picture "story-skip"
tap "StoryRoot/SkipRoot/Skip"
waitGone "StoryRoot"
expectRace "the story was skipped"
leave()

-- The game restarts in the middle of a story, whatever else is opened in the same frame. The next race has none, and
-- begins at once.
begin(function() LuaSystem.GhostBattle.StartInstanceGame(3) end)
waitFor(story .. "4") wait(1)
picture "story-duel"
LuaSystem.LuaTransBase.Destory()
openScene "Loading"
waitGone "StoryRoot"
waitForMenu()
begin(function() LuaSystem.GhostBattle.StartInstanceGame(1) end)
expectRace "no story is told"
expect(not SceneObject.Find "StoryRoot", "nobody talks before this race")
leave()

-- ---- the film ----

local film = race .. "/examVideoPanelCtrl"
local function seek() return SceneObject.Find(film .. "/Film/Seek"):GetComponent("Slider").value end
begin(function() LuaSystem.GhostBattle.StartExamGame(2) end)
waitFor(film .. "/Intro") frames(5)
picture "exam-intro"
tap(film .. "/Intro/Watch")
waitFor(film .. "/Film") wait(3)
picture "exam-film"
expect(seek() > 0.3, "the film runs while the race stands still")
tap(film .. "/Film/Pause")
local at = seek()
frames(60)
expectEqual(seek(), at, "the film's place while it is paused")
touch(film .. "/Film/Seek", 0, 0.2, 0.5) lift()
expect(math.abs(seek() - 0.2) < 0.1, "a finger on the bar seeks")
tap(film .. "/Film/Close")
expectRace "the film is closed"
tap(race .. "/NomalPanel/RightTopPanel/examVideoBtnObj")
waitFor(film .. "/Film") frames(60)
picture "exam-again"
for _, step in ipairs {{"left", "Close"}, {"left", "Seek"}, {"up", "Again"}, {"right", "Seek"}, {"down", "Close"}} do
  press(step[1]) expectEqual(KeyFocus.Chosen().name, step[2], "where the keys are after " .. step[1])
end
press "return"
expectRace "the film was opened during the test"
leave()
-- He leaves before he has answered whether he wants to see it.
begin(function() LuaSystem.GhostBattle.StartExamGame(2) end)
waitFor(film .. "/Intro") leave()

-- Tests without a film say what they want, too.
begin(function() LuaSystem.GhostBattle.StartExamGame(0) end)
expectRace "the test has no film"
local goal = SceneObject.Find(race .. "/NomalPanel/RightTopPanel/starConditionPanelCtrl/s1/txtDesc"):GetComponent("Text").text
expectEqual(goal, LocalizationMgr.GetTextById "LicenceExamStar1_0", "the test's goal")
leave()

local test = LuaSystem.ConfigHelper.GetLicenceExamById(2)
test.storyPrefab, test.enableCheckpoint = "lost", 1
begin(function() LuaSystem.GhostBattle.StartExamGame(2) end)
expectRace "the film isn't there"
expect(SceneObject.Find "CheckPointRoot/CP_1_1_1_1/cp", "the test has its gates")
expectNoErrors()
