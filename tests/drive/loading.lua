-- The loading screen on the way to a race and back, on screens of all shapes.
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
for _, size in ipairs {{1280, 720}, {1600, 720}, {1024, 768}, {720, 1280}} do
  windowSize(size[1], size[2])
  picture("loading-" .. size[1] .. "x" .. size[2])
end
windowSize(1280, 720)
facade:ShowLoading(false, false, nil, false)
facade:ShowLoading(true, false, nil, true)
waitFor(view .. "ToMenu")
expectNoErrors()
