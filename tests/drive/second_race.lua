-- Another player: in another language, with his thumbs on the halves of the screen and simple pictures. All of it is still so
-- after a restart from the settings.
local main = "GameRootView/Main/UIRoot/MainPanel/"
local settings, plan = main .. "SettingsView/", main .. "RaceView/Plan/"

-- One thumb after the other, as the road wants.
local function steer(turn)
  local screen = SceneObject.Find("TrackRoot/InGameUI/HUD")
  for finger, side in ipairs {-1, 1} do setFinger(finger, turn == side, pointOn(screen, 0.5 + side * 0.2, 0.55)) end
end
local function race()
  tap(main .. "TitleView/Buttons/Race")
  waitFor(main .. "RaceView/Courses/Cells/Track1") wait(0.8)
  tap(main .. "RaceView/Courses/Cells/Track1")
  tap(plan .. "Laps/Chips/1")
  tap(plan .. "Start")
  raceByHand("owl_pass", steer, 8)
  picture "second-race-result"
  tap "TrackRoot/InGameUI/ResultView/Next/Menu"
  waitFor(main .. "RaceView", 30) wait(0.5)
  tap(main .. "RaceView/Back")
  waitFor(main .. "TitleView") wait(0.6)
end

open("launch")
waitFor(main .. "TitleView", 30) wait(0.8)
setTouchScreen(true)
tap(main .. "TitleView/Buttons/Settings")
waitFor(settings .. "Back") wait(0.3)
local chosen = {"Sound/Languages/Chips/3", "Play/Controls/Chips/2", "Play/Pictures/Chips/1"}
for _, choice in ipairs(chosen) do tap(settings .. choice) end
tap(settings .. "Play/SharpRow/Sharp")
tap(settings .. "Back")
waitFor(main .. "TitleView") wait(0.6)
race()

tap(main .. "TitleView/Buttons/Settings")
waitFor(settings .. "Back") wait(0.3)
tap(settings .. "Sound/Restart")
waitGone(settings .. "Back")
waitFor(main .. "TitleView", 30) wait(0.8)
tap(main .. "TitleView/Buttons/Settings")
waitFor(settings .. "Back") wait(0.3)
picture "second-race-settings"
for _, choice in ipairs(chosen) do expect(SceneObject.Find(settings .. choice .. "/On"), choice .. " is still chosen") end
press "return"
expectEqual(KeyFocus.Chosen().name, "3", "the keys begin at the chosen language")
press "right"
local passed = ""
for _ = 1, 4 do press "down" passed = passed .. KeyFocus.Chosen().name .. " " end
expectEqual(passed, "Help 2 Smooth Sharp ", "what keys meet on their way down the card")
expect(not SceneObject.Find(settings .. "Play/SharpRow/Sharp"):GetComponent("Toggle").isOn, "fewer points in the picture, still")
tap(settings .. "Back")
waitFor(main .. "TitleView") wait(0.6)
race()
expectNoErrors()
