-- build/release/bin/drive tools/bench/waiting.lua: how long a player waits by the clock, for the menu after the splash and for
-- the first picture of a race.
local main = "GameRootView/Main/UIRoot/MainPanel/"
local function clock() return spent().clock end
-- Lets the game's time pass as fast as the clock's, until the condition holds; returns how long it took.
local function live(what, condition)
  local start = clock()
  local last = start
  waitUntil(what, function()
    local now = clock()
    setFrameTime(math.max(now - last, 0.001))
    last = now
    return condition()
  end, 600)
  return clock() - start
end
local function isThere(path) return function() return SceneObject.Find(path) end end
local function isGone(path) return function() return not SceneObject.Find(path) end end

open("launch")
drawWithoutDriver()
live("the splash", isThere "Launch/Canvas/LoadingUI/SplashScreen")
live("no splash", isGone "Launch/Canvas/LoadingUI/SplashScreen")
print(("menu after the splash: %.2f s"):format(live("the menu", isThere(main .. "TitleView"))))
live("no cover", isGone "GameRootView/Main/LoadingRoot")
for _, section in ipairs {10, 28, 10} do
  LuaSystem.GhostBattle.StartInstanceGame(section)
  print(("race %d after its choice: %.2f s"):format(section,
    live("the course", function() return SceneObject.Find "Intro" and not SceneObject.Find "GameRootView/Main/LoadingRoot" end)))
  LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
  live("the menu", isThere(main .. "TitleView"))
end
