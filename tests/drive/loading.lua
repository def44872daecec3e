-- The loading screen on the way to a race and back, on screens of all shapes. It shows each course.
open("launch")
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
wait(1)
local facade, view = LuaSystem.LuaTransBase.GetSystemUIManager(), "GameRootView/Main/LoadingRoot/LoadingView/"
local function text(path) return SceneObject.Find(view .. path):GetComponent("Text").text end

local chosen = 0
facade:ShowLoading(true, true, function() chosen = chosen + 1 end, false)
expectEqual(chosen, 1, "told of the picture")
expectEqual(text "Foot/Percent", "0%")
LuaSystem.LuaTransBase.GetRzData().loadingData.loadingPercent = 0.5
wait(0.25)
expect(tonumber(text("Foot/Percent"):match "%d+") < 40, "the bar moves smoothly")
wait(0.5)
expectEqual(text "Foot/Percent", "50%")
expect(#text "Foot/Tip" > 10, "there is a tip to read")
local data = LuaSystem.LuaTransBase.GetRzData()
data.loadingData.nextState = 3  -- a race
for course, size in ipairs {{1280, 720}, {1600, 720}, {1024, 768}, {720, 1280}, {2560, 1080}, {1280, 720}} do
  windowSize(size[1], size[2])
  data.ingameData.trackId = course - 1
  frames(2)
  expectEqual(text "Course", LocalizationMgr.GetTextById("Track_" .. course - 1))
  local shown = SceneObject.Find(view .. "NormalFullScreen"):GetComponent("Image").sprite.name
  expectEqual(shown, LuaSystem.ConfigHelper.GetTrackById(course - 1).trackSpriteName, "the picture")
  picture("loading-" .. shown)
end
windowSize(1280, 720)
local kept = SceneObject.Find(view .. "NormalFullScreen"):GetComponent("Image").sprite
facade:ShowLoading(false, false, nil, false)
expect(kept.texture, "its picture stays with a page that shows it, too")
facade:ShowLoading(true, false, nil, true)
waitFor(view .. "ToMenu")
facade:ShowLoading(false, false, nil, false)
-- Beginners see the first picture, and how far it is.
for _, beginner in ipairs {1, 3} do
  amongScripts("RzLuaData.CreatState = " .. beginner)
  facade:ShowLoading(true, true, nil, false)
  waitFor(view .. "First") expect(not SceneObject.Find(view .. "NormalFullScreen"), "no course's picture")
  facade:ShowLoading(false, false, nil, false)
end
expectNoErrors()
