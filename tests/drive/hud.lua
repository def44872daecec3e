-- The race HUD and what follows it, on screens of four shapes: nothing overlaps, and nothing is cut. The race is made up.
local controls = "ui/ingameui.ab"
local course, track, eye

-- ---- one view at a time, written to as the program does ----

local view
local function object(path, from) return Component.ObjectOf((from or view.transform):Find(path) or error("no " .. path, 2)) end
local function show(path, on, from) object(path, from):SetActive(on ~= false) end
local function write(path, text, from)
  show(path, true, from)
  object(path, from):GetComponent("Text").text = text
end
local function sprite(path, bundle, name, from)
  local image = object(path, from):GetComponent("Image")
  LuaSystem.ResourceManager.LoadCommonSprite(bundle, name, function(found) image.sprite = found end)
end
local function fill(path, amount) object(path):GetComponent("Image").fillAmount = amount end
local function copy(item, parent, name)
  local made = Component.ObjectOf(UIHelper.FindWithCreate(object(parent), name, item))
  made:SetActive(true)
  return made.transform
end
local function place(bundle, name, parent)
  local template
  LuaSystem.ResourceManager.LoadPrefab(bundle, name, function(made) template = made end)
  waitUntil(name .. " is loaded", function() return template end)
  view = Component.ObjectOf(UIHelper.FindWithCreate(parent, name, template))
  view:SetActive(true)
end

-- ---- the race ----

-- In their order, with the karts they drive and their places: metres before Mika, and to the right.
local racers = {"Bram", "Fern", "Otis", "Mika", "Rook", "Pipa", "Gus", "Suki"}
local drives, places = {1, 4, 3, 0, 5, 6, 7, 2}, {{38, 1.4}, {14, -2.6}, {9, 4.1}, {0, 0.5}, {-18, -3}, {-102, 2}, {-190, 0}, {-420, 1}}
local karts = {}
local function race(name, along, right)
  if course ~= name then
    openCourse(name)
    course, view, track, eye = name, nil, SceneObject.Find("TrackRoot").transform, SceneObject.Find("Eye")
    for rank, kart in ipairs(drives) do karts[rank] = SceneObject.Find("Karts/Kart" .. kart) end
  end
  for rank, place in ipairs(places) do put(karts[rank], along + place[1], place[2]) pose(karts[rank], {}) end
  put(eye, along - 6, right or 0.1, {up = 2.6, pitch = 9})
end
local news, corner = "NomalPanel/", "NomalPanel/LeftTopPanel/inGameRankCtrl/"

local function hud(name)
  if view then SceneObject.Destroy(Component.ObjectOf(view.transform.parent)) frames(1) end
  place(controls, name, track)
  show("HUD")
  view = object "HUD"
  sprite(corner .. "InGameSelfRank", controls, "rank4") show(corner .. "thImg")
  for i, racer in ipairs(racers) do
    local row, own = copy(object(corner .. "scrollView/content/RankItem"), corner .. "scrollView/content", "Row" .. i), i == 4
    show(own and "BKSelf" or ({"BKRank1", "BKRnak2", "BKRank3"})[i] or "BKRankOther", true, row)
    write("RankText", tostring(i), row) write("PlayerName", racer, row)
    if own then object("PlayerName", row):GetComponent("Text").color = object("RankText", row):GetComponent("Text").color end
  end
  local lap = news .. "lapInfoObject/lapInfoPanelCtrl/"
  write(lap .. "curLap", "2") write(lap .. "totalLap", "/3") write(lap .. "totalCurTime", "00:52:418") write(lap .. "Best/singleBestTime", "00:34:106")
  local nitro = news .. "speedNitroPanelCtrl/"
  write(nitro .. "speedTextRoot/speedText", "118")
  fill(nitro .. "barGreen", 0.72) fill(nitro .. "barYellow", 0.6)
  object(nitro .. "rightBorderRT").transform.localEulerAngles = Vector3(0, 0, 2.4)
  local goals = news .. "RightTopPanel/starConditionPanelCtrl/"
  for i, goal in ipairs {{"Finish among the first 4", "", true}, {"Finish within 1:45", "", true}, {"Use the red fire", "1/3", false}} do
    write(goals .. "s" .. i .. "/txtDesc", goal[1]) write(goals .. "s" .. i .. "/txtProgress", goal[2]) show(goals .. "s" .. i .. "/starImageObj", goal[3])
  end
  local item = "hudRoot/useItemPanelCtrl/"
  sprite(item .. "itemBtn/SkillIconImg", "newskilliconatlas", "donut3") sprite(item .. "NextItem/Icon", "newskilliconatlas", "nitro")
  write(item .. "ItemBKCount/ItemCountText", "3")
  sprite("hudRoot/roleSkillPanel/roleSkillBtn/roleSkillIcon", "newskilliconatlas", "skill_3")
  sprite(news .. "RightTopPanel/minimapPanel/Map", "minimap", course)
end

-- The rounded ends of a phone stay free. Where the karts are on the map, and whose names float over them.
local function screen(width, height)
  setScreen(width, height)
  local margin = width / height > 2 and 80 or 0
  view.transform.offsetMin, view.transform.offsetMax = Vector2(margin, 0), Vector2(-margin, 0)
  frames(2)
  local sight, above = eye:GetComponent("Camera"), SceneObject.Find("TrackRoot/MiniMapCamera"):GetComponent("Camera")
  local map = news .. "RightTopPanel/minimapPanel/headItemRoot"
  for _, i in ipairs {8, 7, 6, 5, 1, 2, 3, 4} do
    local kart, icon = karts[i].transform.position, "head_" .. racers[i]:lower()
    local head, at = copy(object(map .. "/headItem"), map, racers[i]), above:WorldToScreenPoint(kart)
    sprite("headIcon", controls, icon, head) show("myBack", i == 4, head)
    head.anchoredPosition = Vector2((at.x - width / 2) / height * 256, (at.y / height - 0.5) * 256)
    if i == 2 or i == 3 then
      local tag, scale = copy(object "PlayerNameParent/HudNameItem", "PlayerNameParent", racers[i]), 1 / view.transform.parent.localScale.x
      at = sight:WorldToScreenPoint(kart + Vector3(0, 1.75, 0))
      write("nameRightObj/nameRight", racers[i], tag) sprite("headIcon", controls, icon, tag)
      tag.anchoredPosition = Vector2((at.x - width / 2) * scale, (at.y - height / 2) * scale)
    end
  end
  frames(3)
end
local function combo(count, trick)
  local panel = news .. "comboPanelCtrl/"
  show(panel .. "comboObj", count > 0) show(panel .. "numObj1", count > 0) show(panel .. "numObj2", count > 9) show(panel .. "skillNameObj", count > 0)
  if count == 0 then return end
  sprite(panel .. "numObj1/numImg1", controls, "combo" .. (count > 9 and math.floor(count / 10) or count)) sprite(panel .. "numObj2/numImg2", controls, "combo" .. count % 10)
  sprite(panel .. "skillNameObj/skillNameImg", controls, "trick" .. trick)
end

-- ---- what must not touch ----

local round = {"hudRoot/DriftRoot/DriftButton", "hudRoot/BreakRoot/BreakBtn", "hudRoot/useItemPanelCtrl/itemBtn", "hudRoot/useItemPanelCtrl/NextItem",
  "hudRoot/roleSkillPanel/roleSkillBtn", "hudRoot/lookbackBtn", "hudRoot/respawnButton",
  "hudRoot/hudType0/hudCtrls0/leftButton", "hudRoot/hudType0/hudCtrls0/RightButton", "hudRoot/hudType0/hudCtrls3/Stick", news .. "RightTopPanel/pauseButton"}
local square = {corner .. "InGameSelfRank", corner .. "scrollView", news .. "RightTopPanel/minimapPanel", news .. "RightTopPanel/starConditionPanelCtrl", news .. "lapInfoObject/lapInfoPanelCtrl",
  news .. "lapInfoObject/lapInfoPanelCtrl/Best",
  news .. "speedNitroPanelCtrl", news .. "comboPanelCtrl"}

-- Everything is a rectangle with a radius around it; a round control is a point with one.
local function check(width, height)
  local shapes = {{name = "the road ahead", left = width * 0.36, right = width * 0.64, low = height * 0.25, high = height * 0.7, reach = 0}}
  local function add(path, isRound)
    local found = view.transform:Find(path)
    if not found or not Component.ObjectOf(found).activeInHierarchy then return end
    local a, b = pointOn(Component.ObjectOf(found), 0, 0), pointOn(Component.ObjectOf(found), 1, 1)
    local shape = {name = path:match("[^/]+$"), left = math.min(a.x, b.x), right = math.max(a.x, b.x), low = a.y, high = b.y, reach = 0}
    expect(shape.left >= 0 and shape.right <= width and shape.low >= 0 and shape.high <= height, shape.name .. " lies on the screen")
    if isRound then
      shape.reach = (shape.right - shape.left) * 0.46
      shape.left, shape.low = (shape.left + shape.right) / 2, (shape.low + shape.high) / 2
      shape.right, shape.high = shape.left, shape.low
    end
    shapes[#shapes + 1] = shape
  end
  for _, path in ipairs(round) do add(path, true) end
  for _, path in ipairs(square) do add(path) end
  for i, a in ipairs(shapes) do
    for k = i + 1, #shapes do
      local b = shapes[k]
      local x, y = math.max(a.left - b.right, b.left - a.right, 0), math.max(a.low - b.high, b.low - a.high, 0)
      expect(x > 0 or y > 0, a.name .. " and " .. b.name .. " do not overlap")
      expect(math.sqrt(x * x + y * y) >= a.reach + b.reach, a.name .. " and " .. b.name .. " do not touch at " .. width .. " x " .. height)
    end
  end
end
local function shown(name, width, height)
  screen(width, height)
  check(width, height)
  picture(name .. "-" .. width .. "x" .. height)
end

race("palm_bay", 122)
hud("InGameUI")
shown("hud", 1024, 768)
-- Tablets may fit the width instead of the height.
local canvas = Component.ObjectOf(view.transform.parent):GetComponent("Canvas")
canvas.match = 0
shown("hud-tablet", 1024, 768)
canvas.match = 1
shown("hud", 1920, 1080)
local calls = costOfPicture().calls
view:SetActive(false) frames(1)
calls = calls - costOfPicture().calls
expect(calls < 50, "the HUD is drawn in few pieces, not in " .. calls)
view:SetActive(true)
combo(12, 7)
shown("hud", 1280, 720)
combo(0)
show("hudRoot/hudType0/hudCtrls0", false) show("hudRoot/hudType0/hudCtrls3")
object("hudRoot/hudType0/hudCtrls3/Stick/Thumb").transform.anchoredPosition = Vector2(62, 8)
shown("hud", 2400, 1080)

hud("InGameUI_Keys")
shown("hud-keys", 1024, 768)
shown("hud-keys", 1920, 1080)

-- ---- moments ----

hud("InGameUI")

show(news .. "ReversePanel")
shown("hud-wrong-way", 1280, 720)
show(news .. "ReversePanel", false)
show(news .. "lastLapObj")
shown("hud-last-lap", 1280, 720)

-- Drifting for points, against the clock.
hud("InGameUI")
show(corner:sub(1, -2), false) show(news .. "lapInfoObject", false) show(news .. "remainTimePanel") write(news .. "remainTimePanel/normalPanel/normalTime", "00:37:582")
local drift = news .. "LeftTopPanel/driftModePanelCtrl/"
show(drift:sub(1, -2)) write(drift .. "DrfitScoreText", "12480") write(drift .. "DrfitScoreSectionText", "+860") write(drift .. "DrfitLevelText", "x3") fill(drift .. "Way/DrfitSkerImg", 0.64)
combo(5, 3)
local skill = "hudRoot/roleSkillPanel/roleSkillBtn/panelRecharge"
show(skill) write(skill .. "/textRecharge", "7") fill(skill .. "/imgRecharge", 0.6)
put(karts[4], 122, 0.5, {yaw = 30}) pose(karts[4], {steer = -22, roll = 4, "Smoke", "RedSparks"}) wait(1)
sprite("hudRoot/DriftRoot/DriftButton", controls, "drift_down") sprite("hudRoot/hudType0/hudCtrls0/RightButton", controls, "right_down")
shown("hud-drift", 1280, 720)

-- The end, under the gate.
race("palm_bay", -4)
for i = 1, 3 do put(karts[i], -20 * i, 0) end
hud("InGameUI")
sprite(corner .. "InGameSelfRank", controls, "rank1") show(corner .. "thImg", false) show(corner .. "scrollView", false)
write(news .. "lapInfoObject/lapInfoPanelCtrl/curLap", "3") write(news .. "lapInfoObject/lapInfoPanelCtrl/totalCurTime", "01:41:264")
for _, path in ipairs {"", "/rankRoot", "/rankRoot/rank123Root", "/rankRoot/rank123Root/rank1Obj", "/rankRoot/rankFinishObj"} do show(news .. "finishCountDownCtrl" .. path) end
show("hudRoot", false) show(news .. "speedNitroPanelCtrl", false)
screen(1280, 720)
show("PlayerNameParent", false)
picture("hud-finish")

-- The start: nothing but the lamps and the engine.
for i, kart in ipairs(karts) do put(kart, -3 - i * 3.5, i % 2 == 0 and -2.3 or 2.3) end
put(eye, -23, -2.6, {up = 2.6, pitch = 9})
local function start(name)
  hud(name)
  screen(1280, 720)
  for _, path in ipairs {news .. "LeftTopPanel", news .. "RightTopPanel", news .. "lapInfoObject", news .. "speedNitroPanelCtrl", "hudRoot/DriftRoot",
    "hudRoot/useItemPanelCtrl/NextItem", "hudRoot/useItemPanelCtrl/itemBtn/SkillIconImg", "hudRoot/useItemPanelCtrl/ItemBKCount", "PlayerNameParent"} do show(path, false) end
  show("hudRoot/BeginEffectRoot") show(news .. "beginAccumBarCtrl") show(news .. "beginAccumBarCtrl/TxtPerfect")
  object(news .. "beginAccumBarCtrl/AccPointRoot").transform.localEulerAngles = Vector3(0, 0, -34)
end
start "InGameUI"
local raceView = view
place(controls, "CountDown", track)
local count = view
show "Count1" frames(2)
picture("hud-start")
show("Count1", false) show "Count0"
view = raceView
start "InGameUI_Keys"
picture("hud-keys-start")
count:SetActive(false)

-- ---- afterwards ----

show("hudRoot", false) show("NomalPanel", false)
place("ui/result.ab", "ResultView", view.transform.parent)
write("Cards/Own/Time", "1:41.264") write("Cards/Own/Record", "New record!")
for i, goal in ipairs {"Finish among the first 4", "Finish within 1:45", "Use the red fire 3 times"} do write("Cards/Own/Goal" .. i .. "/Text", goal) end
show("Cards/Own/Goal3/Got", false)
write("Cards/Ranks/Rewards/Coins/Num", "+240") write("Cards/Ranks/Rewards/Experience/Num", "+85") write("Cards/Ranks/Rewards/LevelText", "Level 7")
local row
LuaSystem.ResourceManager.LoadPrefab("ui/result.ab", "ResultRow", function(made) row = made end)
waitUntil("a row is loaded", function() return row end)
for i, racer in ipairs {"Mika", "Bram", "Fern", "Otis", "Rook", "Pipa", "Gus", "Suki"} do
  local made = copy(row, "Cards/Ranks/Rows", "Row" .. i)
  write("Rank", tostring(i), made) write("Name", racer, made) write("Time", i == 1 and "1:41.264" or string.format("+%.3f", i * i * 0.417 + 0.2), made)
  sprite("Head", controls, "head_" .. racer:lower(), made) show("SelfBK", i == 1, made)
end
for _, size in ipairs {{1920, 1080}, {1024, 768}} do
  setScreen(size[1], size[2])
  frames(5)
  picture("result-" .. size[1] .. "x" .. size[2])
end

-- ---- all that belongs to a race, on each course ----

for name, along in pairs {palm_bay = 1226, owl_pass = 522} do
  race(name, along)
  put(karts[1], along + 10, -3.2, {yaw = 22}) pose(karts[1], {steer = -18, roll = 4, "Smoke", "BlueSparks"})
  put(karts[2], along + 9, 4.1) pose(karts[2], {})
  put(karts[3], along + 1.6, -3.1, {yaw = 3}) pose(karts[3], {steer = 6})
  put(karts[4], along, 0.5, {yaw = -4}) pose(karts[4], {steer = -4, tip = -2, "Nitro"})
  put(karts[5], along - 0.1, 3.3, {yaw = -3}) pose(karts[5], {steer = -6})
  put(karts[8], along + 20, 0.6)  -- a lap behind
  hud("InGameUI")
  wait(1)
  shown("together-" .. name, 1280, 720)
end
expectNoErrors()
