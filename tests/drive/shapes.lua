-- The menus on screens of every shape and in every language, and with the keyboard alone.
local main = "GameRootView/Main/UIRoot/MainPanel/"
open("launch")
waitFor(main .. "TitleView", 30) wait(1)

local function expectOnScreen(path)
  local object = SceneObject.Find(path)
  for _, corner in ipairs {{0, 0}, {1, 1}} do
    local point = pointOn(object, corner[1], corner[2])
    expect(point.x >= 0 and point.y >= 0 and point.x <= Screen.width and point.y <= Screen.height, path .. " lies on the screen")
  end
end
local parts = {
  Title = {"Head", "Buttons/Career", "Buttons/Quit"}, Career = {"Back", "Driver", "Stars", "Chapters", "Road/Cells/Race1"},
  Garage = {"Back", "List/Cells/Kart0", "Card"},
  Race = {"Back", "Courses/Cells/Track0", "Courses/Cells/Track1", "Plan"}, Settings = {"Back", "Sound", "Play"},
}
local function show(view, language)
  waitFor(main .. view .. "View") wait(0.8)
  for _, part in ipairs(parts[view]) do expectOnScreen(main .. view .. "View/" .. part) end
  picture("shape-" .. view:lower() .. "-" .. Screen.width .. "x" .. Screen.height .. "-" .. LocalizationMgr.GetLanguage())
end
for language, shape in ipairs {{1024, 768}, {720, 1280}, {2400, 1080}} do
  setScreen(shape[1], shape[2])
  LocalizationMgr.SetLanguage(language)
  show("Title")
  for _, view in ipairs {"Career", "Garage", "Race", "Settings"} do
    tap(main .. "TitleView/Buttons/" .. view)
    show(view)
    if view == "Career" then
      for _, road in ipairs {4, 1} do tap(main .. "CareerView/Chapters/Chips/" .. road) end
      frames(2) expectOnScreen(main .. "CareerView/Road/Cells/Race1")  -- also after the short road of the tests
    end
    tap(main .. view .. "View/Back")
    waitFor(main .. "TitleView") wait(0.6)
  end
end

-- Arrows walk, return presses, escape leads back to where one was. The first return after a finger shows where the keys are.
setScreen(1280, 720)
local function expectKeysOn(path)
  local frame, button = pointOn(SceneObject.Find "GameRootView/Main/UIRoot/CoverPanel/KeyFocus"), pointOn(SceneObject.Find(main .. path))
  expect(math.abs(frame.x - button.x) + math.abs(frame.y - button.y) < 2, "the keys are on " .. path)
end
press "return" expectKeysOn "TitleView/Buttons/Settings"
press "up" press "up" press "right" wait(0.2) picture("keys-title")
press "return"
waitFor(main .. "GarageView") wait(0.3)
for _ = 1, 4 do press "down" end
press "return" wait(0.3) picture("keys-garage")
expect(SceneObject.Find(main .. "GarageView/List/Cells/Kart3/Chosen"), "the keys have chosen the fourth kart")
-- Along the row of the way back, and not aside to the kinds below it.
for _ = 1, 5 do press "up" end
press "right" expectKeysOn "GarageView/Wardrobe"
-- A list is walked to its end, also where "Back" is nearer than the row that is scrolled out of sight; what is chosen is whole.
press "return"
waitFor(main .. "WardrobeView/Frames/Cells/Kart7") wait(0.3)
press "left" press "left"
for _, way in ipairs {"down", "up"} do for _ = 1, 7 do press(way) end end
expectKeysOn "WardrobeView/Frames/Cells/Kart0"
press "escape"
waitFor(main .. "GarageView/List/Cells/Kart7") wait(0.3)
press "left" press "down"
for _ = 1, 8 do press "down" end
for _ = 1, 5 do press "up" end
expectKeysOn "GarageView/List/Cells/Kart2"
local function top(path) return pointOn(SceneObject.Find(main .. path), 0.5, 1).y end
expect(top "GarageView/List/Cells/Kart2" < top "GarageView/List" + 1, "the kart is not cut off")
press "escape"
waitFor(main .. "TitleView") wait(0.6)
expectKeysOn "TitleView/Buttons/Garage"
press "up" press "return"
waitFor(main .. "RaceView") wait(0.6)
expectKeysOn "RaceView/Plan/Start"
picture("keys-race")
-- What a finger has chosen, the return key presses again, and shows it.
tap(main .. "RaceView/Plan/Laps/Chips/1") press "return" frames(2) expectKeysOn "RaceView/Plan/Laps/Chips/1"
-- So do a gamepad's stick and its B.
press "pad b"
waitFor(main .. "TitleView") wait(0.6)
setStick(-1) frames(30) setStick(0) frames(2)
expectKeysOn "TitleView/Buttons/Career"
expectNoErrors()
