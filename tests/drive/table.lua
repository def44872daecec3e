-- The race on the player's table, from the menu and back: the floor is found, a touch puts the course there, and a lap is
-- driven with the keys while the viewer walks round it.
local main = "GameRootView/Main/UIRoot/MainPanel/"
local page, hud = main .. "TableView/", "TrackRoot/InGameUI/HUD/"
open("launch")
waitFor(main .. "TitleView", 30) wait(0.8)
local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
facade:SetGameCtrlType(2)
tap(main .. "TitleView/Buttons/Table")
waitFor(page .. "Search/Words/Place")
drag(page .. "Hands", 0.3, 0.6, 0.45, 0.62)
expect(not SceneObject.Find(hud), "whoever walks round touches nothing")
picture "table-found"
step "far beyond what was found"
touch(page .. "Hands", 0, 0.5, 0.99) frames(2) lift()
expect(not SceneObject.Find(hud), "no course in the air")
step "on the table"
touch(page .. "Hands", 0, 0.5, 0.55) frames(2) lift()
waitFor(hud .. "objArPanel", 30)
expect(SceneObject.Find "TableRoom/Course/Water", "the bay has its sea")
picture "table-placed"
wait(3)
picture "table-start"
expect(not SceneObject.Find(hud .. "hudRoot/roleSkillPanel"), "no button for a skill that drivers have not got here")

-- However the kart turns, the viewer has it before him, and stands behind it.
local ways, frame = {}, 0
driveByHand("palm_bay", function(turn) setKey("left", turn < 0) setKey("right", turn > 0) end, function()
  frame = frame + 1
  if frame % 120 == 0 and not SceneObject.Find(page .. "Result") then
    local seen = Camera.Main():WorldToScreenPoint(playersKart().transform.position)
    expect(seen.z > 0 and seen.x > Screen.width * 0.15 and seen.x < Screen.width * 0.85 and seen.y > Screen.height * 0.1
      and seen.y < Screen.height * 0.8, "the kart is in sight")
    ways[math.floor(ArViewer.yaw / 90)] = true
  end
  expect(SceneObject.Find(page .. "Result") or not SceneObject.Find "UIRoot/CoverPanel/KeyFocus", "the arrows only steer")
  if frame == 900 then
    expectEqual(SceneObject.Find("TrackRoot/CountDown/Count1"):GetComponent("CanvasGroup").alpha, 0, "the countdown, once he drives")
    picture "table-race"
  end
  return SceneObject.Find(page .. "Result")
end, 120)
expect(ways[0] and ways[1] and ways[2] and ways[3], "the viewer has been on all sides")
picture "table-result"

tap(page .. "Result/Again")
waitGone(page .. "Result")
waitFor(hud .. "objArPanel", 30) wait(1)
tap(hud .. "objArPanel/objArShare")
local album = os.getenv "XDG_PICTURES_DIR" .. "/Rondel"
expect(io.popen("ls " .. album):read "*a":find "^Rondel_.*png", "a picture in the album, with the game's name")
expect(SceneObject.Find(page .. "Told/Text"):GetComponent("Text").text:find(album, 1, true), "the player reads where it is")
picture "table-saved"
touch(hud .. "objArPanel/objArQuit") frames(2) lift()
waitFor(main .. "TitleView", 30) wait(1)
picture "table-back"
-- Ordinary races are as they were.
expectEqual(facade:GetGameCtrlType(), 2, "the player's controls")
startRace(0)
expect(not SceneObject.Find(hud .. "objArPanel") and SceneObject.Find "TrackRoot/CarCamera", "a race with its own camera")
expectNoErrors()
