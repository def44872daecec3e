-- The first chapter of the career with the keys alone: through the menu, round the courses, and on from each result. The program
-- is killed as soon as the last one shows.
local main, result = "GameRootView/Main/UIRoot/MainPanel/", "TrackRoot/InGameUI/ResultView"
open("launch")
waitFor(main .. "TitleView", 30) wait(1)
press "return" press "return"
waitFor(main .. "CareerView") wait(1)
press "return"
for section = 0, 4 do
  waitUntil("the race begins", function()
    if SceneObject.Find "StoryRoot/Story_Common/Lines/Dialogs" then press "return" end
    return SceneObject.Find "TrackRoot/InGameUI/HUD/NomalPanel"
  end, 60)
  local race = LuaSystem.LuaTransBase.GetRzData().ingameData
  expectEqual(race.sectionId, section, "the next race")
  driveByHand(({[0] = "palm_bay", "owl_pass"})[race.trackId], function(turn) setKey("a", turn < 0) setKey("d", turn > 0) end,
    function() return SceneObject.Find(result) end)
  wait(2.5)
  picture("career-result-" .. section)
  if section < 4 then
    -- Where he has earned nothing, the keys begin at "Once more".
    if SceneObject.Find(result .. "/Next").transform:Child(0).name == "Again" then press "right" end
    press "return"
    waitGone(result)
  end
end
os.execute "kill -9 $PPID"
