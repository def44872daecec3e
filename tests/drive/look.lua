open("launch")
local done = false
LuaSystem.ResourceManager.PreLoadAllByLua(function(f, ok) done = ok end)
waitUntil("loaded", function() return done end)
open("Game") frames(5)
picture("look")
