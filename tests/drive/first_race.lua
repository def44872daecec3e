-- A stranger's first race: from the start of the program to the menu, three laps with the keys against seven rivals, to the
-- result and back.
local main = "GameRootView/Main/UIRoot/MainPanel/"
open("launch")
waitFor(main .. "TitleView", 30) wait(0.8)
tap(main .. "TitleView/Buttons/Race")
waitFor(main .. "RaceView/Courses/Cells/Track1") wait(0.8)
tap(main .. "RaceView/Plan/Start")

raceByHand("palm_bay", function(turn) setKey("a", turn < 0) setKey("d", turn > 0) end, 8)
picture "first-race-result"
tap "TrackRoot/InGameUI/ResultView/Next/Menu"
waitFor(main .. "RaceView", 30)
picture "first-race-menu"
expectNoErrors()
