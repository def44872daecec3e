-- A game without its root, or with scripts that fail: the player reads it, tries again, and reads it again.
open("launch")
local modal = "Launch/Canvas/LaunchView/Modal"
for _ = 1, 2 do
  waitFor(modal, 60)
  expectEqual(SceneObject.Find(modal .. "/Card/Text"):GetComponent("Text").text, LocalizationMgr.GetTextById("Tip_ContentMissing"))
  press "return"
end
