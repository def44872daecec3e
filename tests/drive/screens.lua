-- Screens that no menu opens: each takes whatever it is told, and leaves nothing behind.
local root, list, bar = "GameRootView/Main/UIRoot", "Screens/List", "Screens/Bar/Foot/"
open("screens")
waitFor(list, 40)
picture "screens-list"
local way, shown = SceneObject.Find(list .. "/Ways").transform, SceneObject.Find(root).transform
local before, pages = shown.childCount, {}
for i = 0, way.childCount - 1 do pages[#pages + 1] = Component.ObjectOf(way:Child(i)).name end
local function show(page) tap(list .. "/Ways/" .. page) wait(0.8) end
local function leave(page)
  tap(bar .. "Back")
  expectEqual(shown.childCount, before, "what stands below the interface after " .. page)
  if page == "Race kart" then wait(1) end  -- the menu's scene opens again
end
-- Without what only waits to be used again.
local function objects()
  for _ = 1, 3 do LuaSystem.LuaUtil.ClearMemory() wait(0.2) collectgarbage() end
  return MemoryProfile.GetMemoryInfo().count
end

-- What can be pressed on a page, and what must be there then.
local presses = {
  ["World challenge"] = function()
    tap(root .. "/World/Card/Continue")
    expect(not SceneObject.Find(root .. "/World/Card"), "the result is closed")
  end,
  Assembly = function()
    tap(root .. "/UI_Factory/MainObjects/AssembleBtn")
    expect(SceneObject.Find(root .. "/UI_Factory/AssemblePanel/Places/Viewport/Content/0"), "places for parts")
    tap(root .. "/UI_Factory/AssemblePanel/Plans/2")
    expectEqual(SceneObject.Find(root .. "/UI_Factory/AssemblePanel/Plans/Save/Text"):GetComponent("Text").text:match "%d", "3", "the plan")
  end,
  Login = function() tap(root .. "/UI_Start/CoverImage") expect(SceneObject.Find(root .. "/UI_Login/LoginBtn"), "the way in") end,
  Wheels = function()
    local wheels = root .. "/Wheels/Batch/"
    tap(root .. "/Buttons/Join")
    expect(SceneObject.Find(wheels .. "batchWheels"), "one mesh")
    expect(SceneObject.Find(wheels .. "Ring") and not SceneObject.Find(wheels .. "Ring/Wheel1"), "no single wheels")
  end,
  Morph = function() drag(root .. "/Buttons/Amount", 0.3, 0.5, 1, 0.5) end,
  Collection = function()
    tap(root .. "/Buttons/Save") wait(0.2)
    expect(SceneObject.Find(root .. "/Buttons/Saved"), "the picture is saved")
    tap(root .. "/Buttons/Next") expect(SceneObject.Find(root .. "/Collection/Things/hat_crown"), "the next thing")
  end,
  Studio = function()
    local folder = SceneObject.Find(root .. "/Studio/Kart"):GetComponent("Velkin").picPath
    frameRate(10) drawFrames(true)
    tap(root .. "/UI_Factory/Button") wait(2.5)
    expect(not SceneObject.Find(root .. "/UI_Factory") and not SceneObject.Find "Screens/Bar", "nothing but the kart is on its pictures")
    wait(3)
    frameRate(60) drawFrames(false)
    for _, name in ipairs {"Hero", "Front", "Side", "Back", "Driver"} do
      local file = io.open(folder .. name .. ".png", "rb")
      expect(file and file:seek "end" > 10000, "a picture " .. name)
      file:close()
    end
    waitFor(root .. "/UI_Factory")
  end,
}
for _, page in ipairs(pages) do
  show(page)
  picture("screens-" .. page)
  if presses[page] then presses[page]() picture("screens-" .. page .. "-used") end
  if SceneObject.Find(bar .. "Samples") then
    for _, sample in ipairs {"Other", "Empty", "Huge", "Unknown"} do
      tap(bar .. "Samples/" .. sample) wait(0.5)
      picture("screens-" .. page .. "-" .. sample)
    end
  end
  leave(page)
end

step "nothing stays in memory"
local left = objects()
for _, page in ipairs(pages) do show(page) leave(page) end
expectEqual(objects(), left, "objects in memory")

step "whatever can be won has a picture"
local image, item = SceneObject.Find(list .. "/Veil"):GetComponent "Image", 0
while LuaSystem.ConfigHelper.StringToRewardItems(item .. "_1")[0].Cfg do
  LuaSystem.LuaTransBase.GetSystemUIManager():SetItemSpirt(-1, item, image)
  waitUntil("there is one of item " .. item, function() return image.enabled end, 2)
  item = item + 1
end
expect(item > 30, "there are items")
LuaSystem.LuaTransBase.GetSystemUIManager():SetItemSpirt(2, 0, image)
waitUntil("the first kart has its own picture", function() return image.enabled and image.sprite.name == "pebble" end, 2)

step "a race that a screen starts puts the screens away"
local modes = root .. "/UI_ModelSelect/"
show "Modes"
tap(modes .. "BackImage/Scroll View/Viewport/Content/Cell")
tap(modes .. "ChapterPanel/Chapters/Chapter0")
tap(modes .. "ChapterTrackPanel/Content/Cell")
picture "screens-section"
tap(modes .. "ChapterTrackDetailPanel/Button")
waitGone "Screens"
waitFor("TrackRoot/InGameUI/HUD", 60)
expectEqual(LuaSystem.LuaTransBase.GetRzData().ingameData.inGameType, 0, "a single race, the kind that ends with a result")
LuaSystem.LuaTransBase.GetSystemUIManager():FinishInGameToMenu()
waitFor(root .. "/MainPanel/TitleView", 60)
expectEqual(shown.childCount, before, "what stands below the interface after the race")
expectNoErrors()
