-- Palm Bay in the rain, beside the same places on a dry day: what it looks like, and what it costs more.
local places = {Start = {1306, 1.5}, Fork = {152, 2, 12}, Village = {672, -3, -22}, Harbour = {1196, -2, -30}, Straight = {20, 0}}
local field = {{0, 0}, {9, -3}, {13, 2.5}, {20, -1}, {27, 3}, {36, -2.5}, {48, 1}, {62, -0.5}}
local spent, triangles = {}, {}
for _, scene in ipairs {"palm_bay", "palm_bay_rain"} do
  openCourse(scene)
  local eye, karts = SceneObject.Find("Eye"), {}
  for i = 1, 8 do karts[i] = SceneObject.Find("Karts/Kart" .. i - 1) end
  local function stand(along, right, yaw)
    put(eye, along, right, {up = 2.4, pitch = 7, yaw = yaw})
    for i, place in ipairs(field) do put(karts[i], along + 5.2 + place[1], i == 1 and right or place[2]) end
  end
  for name, at in pairs(places) do
    for frame = 40, 0, -1 do stand(at[1] - frame * 0.35, at[2], at[3]) frames(1) end
    picture(scene .. "-" .. name:lower())
  end
  local sum, drawn, count = 0, 0, 0
  for along = 0, 1280, 80 do
    stand(along, 0) frames(1)
    local cost, least = nil, 1e9
    for _ = 1, 3 do cost = costOfPicture() least = math.min(least, cost.milliseconds) end
    sum, drawn, count = sum + least, drawn + cost.triangles, count + 1
  end
  spent[#spent + 1], triangles[#triangles + 1] = sum / count, drawn / count
end
print(("dry %.1f ms and %d triangles a picture, in the rain %.1f ms and %d: %.2f times the time"):format(spent[1], triangles[1], spent[2],
  triangles[2], spent[2] / spent[1]))
expect(triangles[2] < 45000, "the course is cheap enough in the rain, too")
expectNoErrors()
