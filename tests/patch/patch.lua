-- Starts a game that has to be patched first, and tries again whenever it is asked to.
local nap = require("socket.core").sleep
open("launch")
waitFor("Launch/Canvas/LaunchView", 10)
asked = 0
local offered = 0  -- a new program
waitUntil("the menu shows", function()
  nap(0.002)  -- frames are faster than a network
  if SceneObject.Find("Launch/Canvas/LaunchView/Modal") then
    local buttons = "Launch/Canvas/LaunchView/Modal/Card/Buttons/"
    if SceneObject.Find(buttons .. "Cancel") then
      offered = offered + 1
      tap(buttons .. "Cancel")
    else
      asked = asked + 1
      tap(buttons .. "OK")
    end
  end
  return SceneObject.Find("GameRootView/Main/UIRoot/MainPanel/TitleView")
end, 120)
expect(asked < 4, "no question is asked for ever")
expect(offered < 2, "who declines a new program is not asked again")
expectEqual(SceneObject.Find("GameRootView/Main/UIRoot/MainPanel/TitleView/Version"):GetComponent("Text").text, "v 1.2.0.7 res 9")
