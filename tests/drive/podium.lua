-- After a race with others: eight racers at the places of the result scenes, as the race will put them there.
open("launch")
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
waitGone("GameRootView/Main/LoadingRoot")
SceneObject.Find("GameRootView/Main/UIRoot"):SetActive(false)

local function part(bundle, name, parent)
  local template
  LuaSystem.ResourceManager.LoadPrefab("res/prefab/" .. bundle .. ".ab", name, function(made) template = made end)
  local made = SceneObject.Instantiate(waitUntil(name .. " is loaded", function() return template end), nil)
  made.transform:SetParent(parent, false)
  return made
end
local wheels = {{"road", 0.28, 1}, {"slick", 0.27, 2}, {"balloon", 0.33, 3}, {"roller", 0.26, 1}}
local function kart(id, at)
  local wheel = wheels[id % 4 + 1]
  local frame = part("kartdisplayprefab", "suspension_" .. wheel[3], at)
  frame.transform.localPosition = Vector3(0, wheel[2], 0)
  for name, side in pairs {WheelLF = 1, WheelRF = -1, WheelLB = 1, WheelRB = -1} do
    local larger = name:find "B" and (wheel[2] + 0.05) / wheel[2] or 1
    part("kartdisplayprefab", "wheel_" .. wheel[1], frame.transform:Find(name)).transform.localScale = Vector3(side * larger, larger, larger)
  end
  part("autoprefab_kartdisplay", "Kart_" .. id .. "_0", frame.transform)
end

local people, names = {4, 0, 6, 2, 1, 7, 3, 5}, {"Fern", "Mika", "Pipa", "Suki", "Bram", "Gus", "Otis", "Rook"}
for _, scene in ipairs {"GameResult", "GameResult_team"} do
  local winners = scene == "GameResult" and 3 or 4
  openScene(scene)
  waitFor(winners == 3 and "Jetty/Steps/Step1" or "Jetty/Steps/Winners")
  local places = SceneObject.Find("Jetty/Exhibits").transform
  expectEqual(places.childCount, 8, "places")
  local heads = {}
  for i, id in ipairs(people) do
    local place = places:Child(i - 1)
    kart(id, place)
    local driver = part("autoprefab_roledisplay", "Role_" .. id .. "_0", place:Find "Driver")
    driver:GetComponent("Animator"):SetTrigger(i <= winners and "Triumph" or "Applaud")
    local feet = driver.transform.position
    heads[i] = Vector3(feet.x, feet.y + 1.5, feet.z)
  end
  wait(4.5)
  -- Names where the HUD puts them.
  local eye, hud = SceneObject.Find("Jetty/Eye"):GetComponent("Camera"), SceneObject.Find("ResultInGameUI/HUD").transform
  Component.ObjectOf(hud:Find "PlayerNameParent"):SetActive(true)
  for i, head in ipairs(heads) do
    local label = SceneObject.Instantiate(Component.ObjectOf(hud:Find "ResultNameItem"), hud:Find "PlayerNameParent")
    local look, at = label.transform:Find(i == 2 and "First" or "Other"), eye:WorldToScreenPoint(head)
    Component.ObjectOf(label.transform:Find(i == 2 and "Other" or "First")):SetActive(false)
    Component.ObjectOf(look:Find "Name"):GetComponent("Text").text = names[i]
    label.transform.anchoredPosition = Vector2((at.x - Screen.width / 2) * 1080 / Screen.height, (at.y - Screen.height / 2) * 1080 / Screen.height)
    label:SetActive(true)
  end
  picture("podium-" .. scene:lower())
  local cost = costOfPicture()
  expect(cost.triangles < 60000 and cost.calls < 160, scene .. " is cheap enough: " .. cost.triangles .. " triangles, " .. cost.calls .. " draw calls")
end
expectNoErrors()
