-- Keeps a folder of content up to date, from the package and then from the server, until the bundles can be used.
local nap = require("socket.core").sleep
open("gallery")
waitFor("Eye"):AddComponent("resource.DownloadManager"):CheckExtractResource()
waitUntil("the bundles can be used", function()
  nap(0.001)  -- frames are faster than a network
  return LuaSystem.ResourceManager.IsInitialized
end, 120)
