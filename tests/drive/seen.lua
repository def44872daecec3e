-- What plays is also seen: effects on the player's kart, on the lens, and what moves on the courses.
local hud, title = "TrackRoot/InGameUI/HUD", "GameRootView/Main/UIRoot/MainPanel/TitleView"
open("launch") waitFor(title, 30)
setTouchScreen(false) setScreen(640, 360)

local function race(section)
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitUntil("the introduction may be skipped, or there is none",
    function() return SceneObject.Find(hud .. "/skipButton") or SceneObject.Find(hud .. "/NomalPanel") end, 40)
  frames(3) press "return"
  hearStory()
  waitFor(hud .. "/hudRoot/DriftRoot", 20)
  letComputerDrive()
end
local function leave() LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame() waitFor(title, 30) end
-- Within the next moments it covers so many of a thousand pixels.
local function isSeen(what, object, part)
  waitUntil(what .. " is seen", function() return object.activeInHierarchy and seenPart(object) >= part end, 0.6)
  picture("seen-" .. what)
end

race(0) wait(3)
for _, name in ipairs {"chaosEffect", "hitByChaosEffect", "starEffect", "wendleFury1", "wendleFury2", "wendleFury3", "raskoGhost",
  "bullCharge", "dormoIgnoreSlow", "elephantFireL",
  "rhinoInvincible", "shieldEffect", "hitByTTQEffect", "hitByLightningEffect", "collisionWallEffect",
  "piaoyiPointEffect", "checkpointEffect"} do
  isSeen(name, playEffect(name, true), 1) playEffect(name, false) wait(0.3)
end
for name, number in pairs {Frost = 2, Pig = 7, Dream = 8, Rhino = 9} do
  setLens(number, true)
  isSeen(name, SceneObject.Find(hud .. "/Lens/" .. name), 200)
  setLens(number, false)
end

-- Obstacles, as the kart comes to them.
local function comesTo(what, place, part)
  local kart = SceneObject.Find("TrackRoot/CarCamera").transform  -- it follows
  waitUntil("the kart comes to " .. what, function()
    local x, z, yaw = place.position.x - kart.position.x, place.position.z - kart.position.z, math.rad(kart.localEulerAngles.y)
    local ahead, beside = x * math.sin(yaw) + z * math.cos(yaw), x * math.cos(yaw) - z * math.sin(yaw)
    return ahead > 8 and ahead < 20 and math.abs(beside) < ahead / 2 and math.abs(place.position.y - kart.position.y) < 4
  end, 90)
  isSeen(what, Component.ObjectOf(place), part)
end
local function obstacle(i) return SceneObject.Find("TrackRoot/DynamicObjectRoot").transform:Child(i) end
comesTo("palm_bay-top", obstacle(0), 2)
leave()

race(5)
local slipstream = 0
waitUntil("the player follows in a slipstream", function()
  if math.floor(kartStatus() / 0x1000) % 2 == 1 then slipstream = slipstream + 1 end
  return slipstream > 20
end, 60)
isSeen("slipstream", playEffect("windBreakFollow", true), 1)
leave()

race(2)
comesTo("owl_pass-owl", obstacle(0), 4)
leave()

race(6)
comesTo("gate", SceneObject.Find("TrackRoot/CheckPointRoot").transform:Child(0), 30)
leave()
expectNoErrors()
