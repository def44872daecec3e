-- After a race with others: the ranking below the podium, and the way to the menu.
local facade = LuaSystem.LuaTransBase.GetSystemUIManager
local view

local function object(path, from) return Component.ObjectOf((from or view):Find(path)) end
local function write(path, text, from) Views.TextIn(from or view, path).text = text end

-- The child of this name, however deep it lies.
local function below(transform, name)
  for i = 0, transform.childCount - 1 do
    local child = transform:Child(i)
    local found = Component.ObjectOf(child).name == name and child or below(child, name)
    if found then return found end
  end
end
-- The winner takes his cup in his hand.
local function holdCup()
  local hand, held = below(SceneObject.Find "Jetty/Exhibits/Rank0".transform, "ItemMount"), SceneObject.Find "Jetty/Steps/Cup1".transform
  if not hand then return end
  held.localScale = Vector3(0.85, 0.85, 0.85)
  local function follow()
    if not Component.ObjectOf(hand) or not Component.ObjectOf(held) then return UpdateBeat:Remove(follow) end
    held.position = hand.position
    held.localPosition = held.localPosition + Vector3(-0.27, -0.4, 0.02)  -- by its handle, and below the name over his head
  end
  UpdateBeat:Add(follow)
end

local cup  -- the words for the career's cup that is celebrated, in place of a race
local isLeaving
local function leave()
  if isLeaving then return end
  isLeaving = true
  Result.GoOn()
end
local function showRow(row, place, racer)
  Component.ObjectOf(row):SetActive(racer.isKnown)
  write("Rank", tostring(place), row)
  if racer.time == 0 then row:Find "Name".offsetMin = Vector2(122, 2) end
  GameResultManager.WriteName(Views.TextIn(row, "Name"), racer.name)
  write("Time", racer.time > 0 and Records.Clock(racer.time) or "", row)
  object("Self", row):SetActive(racer.isSelf)
  UIHelper.SetObjImgByResName(row, "ui/ingameui", Result.HeadOf(racer.driver), "Head")
end
local function show()
  local canvas = SceneObject.Find "ResultInGameUI"
  if not canvas or view and Component.ObjectOf(view) then return end
  local racers = SceneObject.Find("Result"):GetComponent("GameResultManager").racers
  local function load(name, made)
    LuaSystem.ResourceManager.LoadPrefab("podium", name,
      function(template) if Component.ObjectOf(canvas.transform) then made(template) end end)
  end
  load("PodiumView", function(template)
    if view and Component.ObjectOf(view) then return end
    view, isLeaving = SceneObject.Instantiate(template, canvas.transform).transform, false
    LuaSystem.SoundManager.PlayUISound("Play_BGM_WinRace", Component.ObjectOf(view))
    for name, isShown in pairs {Menu = not cup, GoOn = cup ~= nil} do
      Views.Bind(object(name), leave)
      object(name):SetActive(isShown)
    end
    if Together.LeadsBack() then UIHelper.SetTextId(view, "Podium_Room", "Menu/Text") end  -- where it leads then
    local first
    for i = #racers - 1, 0, -1 do if racers[i].isKnown then first = racers[i] end end
    if not first then return end
    write("Title", cup or LocalizationMgr.Format(first.team < 0 and "Podium_Wins" or "Podium_Team" .. first.team, {first.name}))
    LuaSystem.DTMgr.DoSinglePScale(view:Find "Title", Vector3(0, 0, 0), Vector3(1, 1, 1), 0.3, 0)
    if cup then
      cup = nil
      return holdCup()
    end
    object "Purse":SetActive(Podium.coins > 0)
    write("Purse/Coins/Text", tostring(Podium.coins))
    load("PodiumRow", function(cell)
      for i = 0, #racers - 1 do showRow(SceneObject.Instantiate(cell, view:Find "Rows").transform, i + 1, racers[i]) end
      Views.PopIn(view:Find "Rows")
    end)
  end)
end

-- ---- who stands where ----

-- The scene has four places for the winners of teams, then four for the others; without teams, three steps and five places.
local scene  -- as it was made
local function remember(exhibits, steps)
  scene = {places = {}, steps = {}}
  for i = 0, steps.childCount - 1 do scene.steps[i] = steps:Child(i).localPosition end
  for i = 0, exhibits.childCount - 1 do
    local at = exhibits:Child(i)
    local driver = at:Find "Driver"
    scene.places[i] = {pos = at.localPosition, turn = at.localEulerAngles, driver = driver.localPosition, look = driver.localEulerAngles,
      move = Component.ObjectOf(at):GetComponent("KartExhibit").DriverMove}
  end
end
-- On an upright screen the others stand in a row before the winners.
local function standUpright(steps, places, winners, others)
  if not steps:Find "Winners" then
    for i = 0, others - 1 do
      places[3 + i] = {pos = Vector3((i - (others - 1) / 2) * 1.46, 0, 4.5), turn = places[0].turn, driver = places[0].driver,
        look = places[0].look, move = places[3].move}
    end
    return
  end
  for name, by in pairs {Winners = {-3.98, 0}, Carpet = {-3.98, 0}, Others = {3.98, 4.6}, Column = {4.3, -1.4}, Cup = {4.3, -1.4}} do
    local it = steps:Find(name)
    it.localPosition = it.localPosition + Vector3(by[1], 0, by[2])
  end
  local function free(count) return math.max(4 - count, 0) * 0.88 end  -- a small team stands in the middle
  for i = 0, 7 do places[i].pos = places[i].pos + (i < 4 and Vector3(free(winners) - 3.98, 0, 0) or Vector3(3.98 - free(others), 0, 4.6)) end
end
local function arrange(racers)
  local exhibits, steps, places = SceneObject.Find "Jetty/Exhibits".transform, SceneObject.Find "Jetty/Steps".transform, {}
  if not scene then remember(exhibits, steps) end
  for i = 0, steps.childCount - 1 do steps:Child(i).localPosition = scene.steps[i] end
  for i, place in pairs(scene.places) do
    places[i] = {}
    for key, value in pairs(place) do places[i][key] = value end
  end
  local count = math.min(#racers, exhibits.childCount)
  local first, high, low = count > 0 and racers[0].team, 3, 3
  if steps:Find "Winners" then
    high, low = 0, 4
    while high < math.min(count, 4) and racers[high].team == first do high = high + 1 end
  elseif count > 0 and racers[0].time > 0 then
    high = math.max(count - 5, 1)  -- who has not arrived stands beside the steps, where there are five places
    while high < math.min(count, 3) and racers[high].time > 0 do high = high + 1 end
  end
  if Screen.height > Screen.width then standUpright(steps, places, high, count - high) end
  for i = high, count - 1 do
    local at, place = exhibits:Child(i), places[low + i - high]
    if not place then break end
    at.localPosition, at.localEulerAngles = place.pos, place.turn
    at:Find "Driver".localPosition, at:Find "Driver".localEulerAngles = place.driver, place.look
    Component.ObjectOf(at):GetComponent("KartExhibit").DriverMove = place.move
  end
  for i = 0, high - 1 do exhibits:Child(i).localPosition = places[i].pos end
end

-- Everybody is in the picture, however narrow it is, and no name covers another one.
local function fit()
  local eye, narrow, canvas = SceneObject.Find "Jetty/Eye", Screen.height / Screen.width, SceneObject.Find "ResultInGameUI"
  local half, widest, least, pos, tilt = math.tan(math.rad(18.5)) * math.max(1, 16 / 9 * narrow), 0.1015 * math.max(1440, 1080 / narrow),
    1440, Vector3(0.42, 2.9, 15.4), 1.4
  if narrow > 1 then
    -- As near as it can be: farther than 22 metres away, drivers are drawn as simple forms. Their feet are above the ranking.
    half, widest, least, pos, tilt = 0.285 * narrow, 150, 1000, Vector3(0, 8.6, 19.2), 34 - math.deg(math.atan(0.285 * (narrow - 0.856)))
  end
  eye.transform.localPosition, eye.transform.localEulerAngles = pos, Vector3(tilt, 180, 0)
  canvas:GetComponent("Canvas").leastWidth = least
  eye:GetComponent("Camera").fieldOfView = math.deg(2 * math.atan(half))
  local size, names = Vector2(math.min(176, widest), 46), canvas.transform:Find "HUD/PlayerNameParent"
  canvas.transform:Find "HUD/ResultNameItem".sizeDelta = size
  for i = 0, names.childCount - 1 do names:Child(i).sizeDelta = size end
end

local shape
local function place()
  local result = SceneObject.Find "Result"
  local manager = result and result:GetComponent "GameResultManager"
  if manager then arrange(manager.racers) fit() end
  shape = Screen.width / Screen.height
end
UpdateBeat:Add(function()
  if not view or not Component.ObjectOf(view) then return end
  if Screen.width / Screen.height ~= shape then place() end
  if Input.GetKeyDown "escape" then leave() end
end)

-- Matches say when their ranking is to open; after all other races it comes by itself.
Podium = {coins = 0}  -- that the player has brought from his race
function Podium.Open()
  scene = nil
  place()
  StartRoutine(function() Yield(1.5) show() end)
end
GotAwardView, RankResView = {Show = show}, {Show = show}

-- The player has won a cup of the career: all drivers come to celebrate him.
function Podium.Celebrate(words)
  local drivers, list = {DescribePlayer()}, {}
  for role in ipairs(Result.drivers) do
    if role - 1 ~= drivers[1].roleId then
      drivers[#drivers + 1] = {playerName = LocalizationMgr.GetTextById("RoleName_" .. role - 1), roleId = role - 1,
        kartBody = role - 1, tyreId = role % 4}
    end
  end
  for i, driver in ipairs(drivers) do
    driver.uid, driver.robotId = tostring(i), 0
    list[i] = {index = i, playerUid = driver.uid, robotId = 0}
  end
  cup, RzLuaData.WanPlayerData, RzLuaData.MatchPlayersResult = words, drivers, {infoList = list}
  facade():OpenPodium()
end
