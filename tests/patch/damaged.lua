-- Starts a game whose patched files are damaged, and tries again whenever it is asked to.
open("launch")
local modal, asked = "Launch/Canvas/LaunchView/Modal", 0
waitUntil("the menu shows", function()
  if SceneObject.Find(modal) then
    asked = asked + 1
    tap(modal .. "/Card/Buttons/OK")
  end
  return SceneObject.Find("GameRootView/Main/UIRoot/MainPanel/TitleView")
end, 30)
expect(asked < 2, "trying again once is enough")
expectEqual(LocalizationMgr.GetTextById("Menu_Play") ~= "Menu_Play", true, "there are texts")
