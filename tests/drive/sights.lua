-- What makes a course a place, each with and without it: rain in a bend, the mirror under a kart, nitro at its height, paint on
-- the lens, light on cards, and the evening water behind the winners.
open "launch"
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
waitGone "GameRootView/Main/LoadingRoot"
local interface = SceneObject.Find "GameRootView/Main/UIRoot"
interface:SetActive(false)
local quality = LuaSystem.LuaTransBase.GetSystemUIManager()
quality:SetGFXQualityLevel(2)

-- The same moment without something: `without` takes it away, `back` returns it.
local function both(name, without, back)
  picture("sights-" .. name)
  without()
  picture("sights-" .. name .. "-without")
  back()
end
local function hiding(object) return function() object:SetActive(false) end, function() object:SetActive(true) end end

openCourse "owl_pass"
put(SceneObject.Find "Eye", 522, 0, {up = 2.4})
both("glow", hiding(SceneObject.Find "Props/Glow"))
openScene "GameResult"
waitFor "Jetty" wait(0.5)
local mirror = SceneObject.Find "Sea":GetComponent "RzReflectionFx"
both("evening", function() mirror.enabled = false end, function() mirror.enabled = true end)

-- ---- the menu offers the rainy course, and it can be raced ----
interface:SetActive(true)
local menu = "GameRootView/Main/UIRoot/MainPanel/"
tap(menu .. "TitleView/Buttons/Race")
waitFor(menu .. "RaceView/Courses/Cells/Track2")
wait(0.6)
drag(menu .. "RaceView/Courses", 0.9, 0.5, 0.1, 0.5)
wait(0.6)
tap(menu .. "RaceView/Courses/Cells/Track2")
wait(0.3)
picture "sights-menu"
tap(menu .. "RaceView/Plan/Start")
local lens = waitFor("Intro", 30):GetComponent "ChromaticAberrationBlur"
wait(1.5)
both("lens", function() lens.enabled = false end, function() lens.enabled = true end)
waitGone "Intro"
letComputerDrive()
wait(13)

local rain = waitFor "Rain"
local before, light = rain.transform.position, SceneObject.Find "Light":GetComponent "SceneLight"
both("rain", hiding(rain))
wait(0.5)
local now = rain.transform.position
expect((now.x - before.x) ^ 2 + (now.z - before.z) ^ 2 > 25, "the rain follows the camera")
both("mirror", function() light.wetness = 0 end, function() light.wetness = 1 end)

-- ---- nitro ----
step "nitro"
local eye = SceneObject.Find "TrackRoot/CarCamera/Roll/Pivot/Eye"
local blur = eye:GetComponent "RadiusBlur"
waitUntil("a boost is at its height", function() return blur.blurAmount > 10 end, 60)
both("nitro", function() blur.enabled = false end, function() blur.enabled = true end)

-- ---- paint fades ----
step "paint"
throwPaint(1)
wait(2) picture "sights-paint"
wait(5.6) picture "sights-paint-fades"
wait(2) picture "sights-paint-gone"

-- ---- lower levels leave them out ----
step "levels"
for level = 0, 1 do
  quality:SetGFXQualityLevel(level)
  wait(0.3) picture("sights-level" .. level)
end
quality:SetGFXQualityLevel(2)

expectNoErrors()
