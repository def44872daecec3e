-- Screens that no menu opens: each takes whatever it is told, and leaves nothing behind.
local root, list, bar = "GameRootView/Main/UIRoot", "Screens/List", "Screens/Bar/Foot/"
open("screens")
waitFor(list, 40)
picture "screens-list"
local way = SceneObject.Find(list .. "/Ways").transform
local before = SceneObject.Find(root).transform.childCount

for i = 0, way.childCount - 1 do
  local page = Component.ObjectOf(way:Child(i)).name
  tap(list .. "/Ways/" .. page)
  wait(1.2)
  picture("screens-" .. page)
  if SceneObject.Find(bar .. "Samples") then
    for _, sample in ipairs {"Other", "Empty", "Huge", "Unknown"} do
      tap(bar .. "Samples/" .. sample)
      wait(1.2)
      picture("screens-" .. page .. "-" .. sample)
    end
  end
  tap(bar .. "Back")
  expectEqual(SceneObject.Find(root).transform.childCount, before, "what stands below the interface after " .. page)
end
tap(list .. "/Head/Back")
waitGone "Screens"
waitFor(root .. "/MainPanel/TitleView")
expectNoErrors()
