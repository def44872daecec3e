-- A game without its root, or with scripts that fail: the player reads it, tries again, reads it again, and gives up.
open("launch")
local modal = "Launch/Canvas/LaunchView/Modal"
for _, key in ipairs {"return", "escape"} do
  waitFor(modal, 60)
  expectEqual(SceneObject.Find(modal .. "/Card/Text"):GetComponent("Text").text, LocalizationMgr.GetTextById("Tip_ContentMissing"))
  press(key)
  waitGone(modal, 0.1)
end
