-- A game without even its launch screen: the player reads it on the first picture.
open("launch")
waitUntil("the player is told", function()
  local line = SceneObject.Find("Launch/Canvas/LoadingUI/loading/Text")
  return line and line:GetComponent("Text").text == LocalizationMgr.GetTextById("Tip_ContentMissing")
end)
