-- Once round every course with eight karts: what a driver sees, and what it costs.
local views = {  -- along the road, right of its middle, and where to look
  palm_bay = {Start = {1306, 1.5}, UnderTheBridge = {82, 0}, Fork = {152, 2, {yaw = 12}}, ShortCut = {58, 0, {road = 1}},
    BeachBend = {330, 2, {yaw = 15}}, Lagoon = {540, 3, {yaw = 38}},
    Bay = {628, -3.5, {yaw = -37}}, Village = {672, -3, {yaw = -22}}, Hairpin = {806, 2}, Jump = {984, 0},
    Harbour = {1196, -2, {yaw = -30}}},
  owl_pass = {Start = {1208, 1.5}, Hairpin = {254, 2}, SecondHairpin = {440, -2}, Mouth = {515, 1}, Inside = {600, 0},
    Descent = {704, 3, {yaw = 16}}, Valley = {757, 4.6, {yaw = 31}}, Fork = {790, 2, {yaw = 8}},
    ShortCut = {52, 0, {road = 1}}, Junction = {985, 0}, Jump = {1030, 1}},
  shell_beach = {Start = {1128, 1.5}, FirstBend = {118, 0}, Lagoon = {300, 3, {yaw = -38}}},
  frost_fair = {Start = {1322, 1.5}, Street = {36, -2, {yaw = 30}}, Wood = {190, 2}, Jump = {500, 0}, Lake = {620, 0, {yaw = -14}},
    Waterfall = {742, 3}, Tunnel = {838, -1}, ThinIce = {14, 0, {road = 1}}, Castle = {1046, 2}, Shore = {1160, 2, {yaw = 18}}},
  kite_heights = {Start = {1450, 1.5}, Bridge = {234, 0}, Ribbon = {482, 0}, OverHead = {598, 0}, Mill = {676, -2}, Wall = {790, 0},
    Fork = {974, -2}, ShortCut = {44, 0, {road = 1}}, Hairpin = {1038, 2}, Jump = {1160, 0}, Home = {1284, 2}},
}
-- How far the others are ahead, and where.
local field = {{0, 0}, {9, -3}, {13, 2.5}, {20, -1}, {27, 3}, {36, -2.5}, {48, 1}, {62, -0.5}}

local above = {palm_bay = {Vector3(0, 440, -166), Vector3(61.4, 0, 0)}, owl_pass = {Vector3(112, 385, -128), Vector3(63, 0, 0)},
  shell_beach = {Vector3(-95, 430, -225), Vector3(63, 0, 0)},
  frost_fair = {Vector3(12, 430, -250), Vector3(63, 0, 0)}, kite_heights = {Vector3(128, 480, -190), Vector3(68, 0, 0)}}

for _, name in ipairs {"palm_bay", "owl_pass", "shell_beach", "frost_fair", "kite_heights"} do
  openCourse(name)
  local eye, karts = SceneObject.Find("Eye"), {}
  for i = 1, 8 do karts[i] = SceneObject.Find("Karts/Kart" .. i - 1) end
  -- The camera goes five metres behind the first kart.
  local function stand(along, right, o)
    o = o or {}
    put(eye, along, right, {up = 2.4, pitch = 7, yaw = o.yaw, road = o.road})
    for i, place in ipairs(field) do put(karts[i], along + 5.2 + place[1], i == 1 and right or place[2], {road = o.road}) end
  end

  for view, at in pairs(views[name]) do
    stand(unpack(at))
    picture(name .. "-" .. view:lower())
  end

  -- Along the lap, and along the short cut.
  local places = {}
  for road, points in ipairs {SceneObject.Find("Way/Road0"), SceneObject.Find("Way/Road1")} do
    for along = 0, points.transform.childCount * 4 - 20, 20 do places[#places + 1] = {along, road - 1} end
  end
  local sum, most, worst, spent, calls, count = 0, 0, 0, 0, 0, 0
  for _, place in ipairs(places) do
    stand(place[1], 0, {road = place[2]}) frames(1)
    local cost = costOfPicture()
    if cost.triangles > most then most, worst = cost.triangles, place[1] end
    sum, calls, spent, count = sum + cost.triangles, math.max(calls, cost.calls), spent + cost.milliseconds, count + 1
  end
  print(("%s: %d triangles on average, at most %d (at %d m); at most %d draw calls; %.0f pictures a second"):format(
    name, sum / count, most, worst, calls, 1000 * count / spent))
  expect(sum / count < 34000 and most < 56000 and calls < 150, name .. " is cheap enough")

  -- From above, without the haze.
  eye.transform:SetParent(nil)
  eye.transform.position, eye.transform.eulerAngles = unpack(above[name])
  eye:GetComponent("Camera").fieldOfView = 46
  SceneObject.Find("Light"):GetComponent("SceneLight").fogStart, SceneObject.Find("Light"):GetComponent("SceneLight").fogEnd = 900, 3000
  picture(name .. "-above")
end
expectNoErrors()
