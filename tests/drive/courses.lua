-- Once round every course with eight karts: what a driver sees, and what it costs.
local views = {  -- along the road, right of its middle, and where to look
  palm_bay = {Start = {1236, 1.5}, BeachBend = {364, 2, {yaw = 15}}, UnderTheBridge = {82, 0}, Village = {686, -3, {yaw = -22}}, ShortCut = {44, 0, {road = 1}},
    Bay = {663, -3.5, {yaw = -37}}, Lagoon = {560, 3, {yaw = 38}}},
  owl_pass = {Start = {1208, 1.5}, Hairpin = {254, 2}, Mouth = {515, 1}, Inside = {600, 0}, Descent = {704, 3, {yaw = 16}}, Valley = {757, 4.6, {yaw = 31}},
    ShortCut = {52, 0, {road = 1}}},
}
-- How far the others are ahead, and where.
local field = {{0, 0}, {9, -3}, {13, 2.5}, {20, -1}, {27, 3}, {36, -2.5}, {48, 1}, {62, -0.5}}

local above = {palm_bay = {Vector3(10, 438, -168), Vector3(61.4, 0, 0)}, owl_pass = {Vector3(112, 385, -128), Vector3(63, 0, 0)}}

for _, name in ipairs {"palm_bay", "owl_pass"} do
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

  local sum, most, worst, spent, calls, count = 0, 0, 0, 0, 0, 0
  for along = 0, 1240, 20 do
    stand(along, 0) frames(1)
    local cost = costOfPicture()
    if cost.triangles > most then most, worst = cost.triangles, along end
    sum, calls, spent, count = sum + cost.triangles, math.max(calls, cost.calls), spent + cost.milliseconds, count + 1
  end
  print(("%s: %d triangles on average, at most %d (at %d m); at most %d draw calls; %.0f pictures a second"):format(
    name, sum / count, most, worst, calls, 1000 * count / spent))
  expect(sum / count < 40000 and most < 60000 and calls < 200, name .. " is cheap enough")

  -- From above, without the haze.
  eye.transform:SetParent(nil)
  eye.transform.position, eye.transform.eulerAngles = unpack(above[name])
  eye:GetComponent("Camera").fieldOfView = 46
  SceneObject.Find("Light"):GetComponent("SceneLight").fogStart, SceneObject.Find("Light"):GetComponent("SceneLight").fogEnd = 900, 3000
  picture(name .. "-above")
end
expectNoErrors()
