-- What answers the player's kart in a drift race: signs in its bends, and the shadow that lies below it, on slopes, too.
open("launch")
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
startRace(4)
local kart = playersKart().transform
local signs = waitFor("TrackRoot/Art_palm_bay_PYRoot/Signs").transform
local function faceOf(sign) return Component.ObjectOf(sign:Find "A1/Part"):GetComponent("MeshRenderer").sharedMaterials[0] end
local dark = faceOf(signs:Child(0))
-- The first sign that shines, and how many do.
local function lit()
  local first, count = nil, 0
  for i = 0, signs.childCount - 1 do
    local sign = signs:Child(i)
    if faceOf(sign) ~= dark then first, count = first or sign, count + 1 end
  end
  return first, count
end

step "a drift"
waitUntil("a sign lights up", lit, 60)
local sign, count = lit()
expect(count <= 3, "only the signs that the kart comes to shine, not " .. count)
wait(0.3)
picture "sign-lit"
waitUntil("it is dark again", function() return faceOf(sign) == dark end)

-- Beside the kart, a little above it.
step "a shadow"
local eye = SceneObject.Instantiate(SceneObject.Find "TrackRoot/CarCamera/Roll/Pivot/Eye", kart)
eye.transform.localPosition, eye.transform.localEulerAngles = Vector3(-4.6, 3.4, -1.4), Vector3(33, 74, 0)
eye:GetComponent("Camera").depth = 1
local outline = Component.ObjectOf(kart:Find "ShadowGroup/Outline")
local function both(name)
  picture(name)
  outline:SetActive(false) picture(name .. "-without") outline:SetActive(true)
end
local function tilt() return (kart.eulerAngles.x + 180) % 360 - 180 end
waitUntil("the kart drives up to the bridge", function() return tilt() < -2 end, 60)
both "shadow-slope"
waitUntil("it takes off", function() return tilt() < -7 end, 60)
waitUntil("it is about to land", function() return tilt() > -3 end)
both "shadow-landing"
expectNoErrors()
