-- The first thing that the player is told: the text that RONDEL_TEST_TOLD names.
local nap = require("socket.core").sleep
open("launch")
local modal = waitUntil("a question is asked", function()
  nap(0.002)  -- frames are faster than a network
  return SceneObject.Find("Launch/Canvas/LaunchView/Modal/Card/Text")
end, 60)
local told = LocalizationMgr.GetTextById(os.getenv("RONDEL_TEST_TOLD"))
expectEqual(modal:GetComponent("Text").text, (told:gsub("{0}", persistentFolder())))
