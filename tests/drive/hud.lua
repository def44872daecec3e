-- The race HUD and what follows it, in races that the computer drives, on screens of four shapes: nothing overlaps, and
-- nothing is cut.
local hud = "TrackRoot/InGameUI/HUD"
local news, title = "NomalPanel/", "GameRootView/Main/UIRoot/MainPanel/TitleView"
local corner = news .. "LeftTopPanel/inGameRankCtrl/"
local view

local function object(path, from) return Component.ObjectOf((from or view.transform):Find(path) or error("no " .. path, 2)) end
local function show(path, on, from) object(path, from):SetActive(on ~= false) end
-- Races a section for so long.
local function race(section, touches, seconds)
  setTouchScreen(touches)
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor(hud, 40)
  local skip = hud .. "/skipButton"
  waitUntil("the introduction may be skipped, or is over", function()
    return SceneObject.Find(skip) or SceneObject.Find "StoryRoot" or SceneObject.Find(hud .. "/NomalPanel")
  end)
  expect(not SceneObject.Find(hud .. "/NomalPanel/speedTextRoot"), "the countdown begins without what belongs to the race")
  frames(3)
  if SceneObject.Find(skip) then tap(skip) end
  hearStory()
  view = SceneObject.Find(hud)
  waitFor(hud .. "/hudRoot/DriftRoot", 20)
  expect(not SceneObject.Find(hud .. "/hudRoot/roleSkillPanel/Tip"), "nobody is told to use a skill that still waits")
  letComputerDrive()
  waitFor(hud .. "/NomalPanel/RightTopPanel", 10)
  wait(seconds)
end
local function screen(width, height) setWindow(width, height) setScreen(width, height) frames(3) end
local function leave()
  screen(1280, 720)
  LuaSystem.LuaTransBase.GetSystemUIManager():QuitInGame()
  waitFor(title, 30)
end

-- ---- what must not touch ----

local round = {"hudRoot/DriftRoot/DriftButton", "hudRoot/BreakRoot/BreakBtn", "hudRoot/useItemPanelCtrl/itemBtn",
  "hudRoot/useItemPanelCtrl/UpDragBtn", "hudRoot/useItemPanelCtrl/DownDragBtn",
  "hudRoot/roleSkillPanel/roleSkillBtn", "hudRoot/LookBackRoot/lookbackBtn", "hudRoot/respawnButton",
  "hudRoot/SpecialSkillRoot/SpecialSkillBtn",
  "hudRoot/hudType0/hudCtrls0/leftButton", "hudRoot/hudType0/hudCtrls0/RightButton", "hudRoot/hudType0/hudCtrls3/Stick",
  news .. "RightTopPanel/pauseButton", "hudRoot/speakerBtn", "hudRoot/microphoneBtn"}
local square = {corner .. "InGameSelfRank", news .. "RightTopPanel/minimapPanel", news .. "RightTopPanel/starConditionPanelCtrl",
  news .. "lapInfoObject/lapInfoPanelCtrl/totalCurTime",
  news .. "lapInfoObject/lapInfoPanelCtrl/Best",
  news .. "speedTextRoot", news .. "remainTimePanel/normalPanel", news .. "LeftTopPanel/driftModePanelCtrl",
  news .. "LeftTopPanel/duelModePanelCtrl", news .. "Combos/comboPanelCtrl"}

-- Everything is a rectangle with a radius around it; a round control is a point with one.
local function check(width, height)
  local shapes = {{name = "the road ahead", left = width * 0.36, right = width * 0.64, low = height * 0.25, high = height * 0.7, reach = 0}}
  local function add(path, isRound)
    local found = type(path) == "string" and view.transform:Find(path) or type(path) ~= "string" and path
    if not found or not Component.ObjectOf(found).activeInHierarchy then return end
    local a, b = pointOn(Component.ObjectOf(found), 0, 0), pointOn(Component.ObjectOf(found), 1, 1)
    local shape = {name = Component.ObjectOf(found).name, left = math.min(a.x, b.x), right = math.max(a.x, b.x),
      low = a.y, high = b.y, reach = 0}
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
  local list = view.transform:Find(corner .. "scrollView/content")
  for i = 0, list.childCount - 1 do add(list:Child(i)) end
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

open("launch")
waitFor(title, 30)

-- A plain race, with everything that may be there at once.
local voice = LuaSystem.LuaTransBase.GetYIMManager()
voice:InitYIM() voice:Login("1", "") voice:SetIsInChannel(true)
race(0, true, 4)
giveItem(2) wait(1)
expect(object(corner .. "scrollView/content").transform.childCount > 5, "everybody is in the list")
show "hudRoot/useItemPanelCtrl/UpDragBtn" show "hudRoot/useItemPanelCtrl/DownDragBtn"
local items = "hudRoot/useItemPanelCtrl/"
expect(pointOn(object(items .. "itemBtn"), 0, 0).x <= pointOn(object(items .. "DownDragBtn"), 1, 0).x,
  "a thumb slides from an item to where it is thrown, without throwing it on the way")
shown("hud", 1024, 768)
shown("hud", 1920, 1080)
view:SetActive(false) frames(1)
local calls = costOfPicture().calls
view:SetActive(true) frames(1)
calls = costOfPicture().calls - calls
expect(calls < 60, "the HUD is drawn in few pieces, not in " .. calls)
shown("hud", 720, 1280)
shown("hud", 1280, 720)
show("hudRoot/hudType0/hudCtrls0", false) show("hudRoot/hudType0/hudCtrls3")
shown("hud-stick", 1280, 720)
-- Who is heard may also speak. The speaker's button switches both.
for _, step in ipairs {{"microphone", false, false}, {"speaker", true, true}, {"microphone", true, false}, {"speaker", false, false}} do
  tap(hud .. "/hudRoot/" .. step[1] .. "Btn")
  expect(voice:SpeakerOn() == step[2] and voice:MicrophoneOn() == step[3], "the button for the " .. step[1])
end
voice:SetIsInChannel(false)
show(news .. "ReversePanel") picture "hud-wrong-way" show(news .. "ReversePanel", false)
local function sizeOfCombos() return object(news .. "Combos").transform.localScale.x end
show(news .. "lastLapObj") picture "hud-last-lap" expect(sizeOfCombos() < 0.01, "no combo shows behind the sign")
show(news .. "lastLapObj", false) expectEqual(sizeOfCombos(), 1, "size of combos after it")
leave()

-- The rounded ends of a phone stay free.
screen(2400, 1080) ScreenFit.Init()
race(0, true, 4)
shown("hud", 2400, 1080)
for _, path in ipairs {corner .. "InGameSelfRank", "hudRoot/hudType0/hudCtrls0/leftButton"} do
  expect(pointOn(object(path), 0, 0).x > 90, path .. " is away from the edge")
end
screen(1080, 2400)
for _, part in ipairs {"hudRoot", "NomalPanel"} do expectEqual(object(part).transform.offsetMin.x, 0, "what a turned phone leaves free") end
leave() ScreenFit.Init()

race(0, false, 4)
shown("hud-keys", 1024, 768)
shown("hud-keys", 1920, 1080)
shown("hud-keys", 720, 1280)
shown("hud-keys", 400, 300)
screen(1280, 720)
local pause = hud .. "/settingPanelCtrl"
show(news .. "ReversePanel")
press "escape" expect(SceneObject.Find(pause), "Escape pauses") picture "hud-keys-pause"
expectEqual(seenPart(object(news .. "ReversePanel")), 0, "what shows through the race's goals")
show(news .. "ReversePanel", false)
press "left" expectEqual(KeyFocus.Chosen().name, "Quit", "beside the button where the keys begin")
local music = pause .. "/Card/MusicRow/Switch"
for _, on in ipairs {false, true} do
  tap(music)
  expect(LuaSystem.SoundManager.IsAkSoundVolumeOpen "Volume_BGM" == on and (SceneObject.Find(music .. "/1/imgSelect") ~= nil) == on,
    "the music is switched, and its mark")
end
-- The screen's shape moves nobody on the small map.
local heads = view.transform:Find(news .. "RightTopPanel/minimapPanel/headItemRoot")
local function mine() frames(2) return heads:Child(heads.childCount - 1).anchoredPosition end
local wide = mine()
screen(720, 1280)
expect(math.abs(mine().x - wide.x) < 1, "his head stays where it is on the map")
screen(1280, 720)
press "escape" expect(not SceneObject.Find(pause), "and ends the pause")
-- It also answers a message, and opens nothing behind it.
LuaSystem.LuaTransBase.GetSystemUIManager():OnHandleRaceErrorMsg "The race is over"
waitFor(hud .. "/tipViewCtrl")
press "escape" expect(not SceneObject.Find(pause), "no pause after the message")
waitFor(title, 30)

-- A race of eight: the list shows every overtaking in the frame in which it happens, and the own line stands out.
race(5, true, 0)
local lines = view.transform:Find(corner .. "scrollView/content")
local function inLine(rank, name) return lines:Child(rank):Find(name) end
-- Names and heads of racers: those that are not fading away have room of their own.
local function areApart()
  local seen = {}
  for _, parent in ipairs {"PlayerNameParent", "ScreenHeadRoot"} do
    local tags = view.transform:Find(parent)
    for i = 1, tags.childCount - 1 do
      local tag = Component.ObjectOf(tags:Child(i))
      local group = tag.activeInHierarchy and tag:GetComponent("CanvasGroup")
      if group and group.alpha == 1 then seen[#seen + 1] = {low = pointOn(tag, 0, 0), high = pointOn(tag, 1, 1)} end
    end
  end
  for i, a in ipairs(seen) do
    for k = i + 1, #seen do
      local b = seen[k]
      if a.low.x < b.high.x - 1 and b.low.x < a.high.x - 1 and a.low.y < b.high.y - 1 and b.low.y < a.high.y - 1 then return false end
    end
  end
  return true, #seen
end
-- The faces of those behind glide: who is seen in two frames has moved little between them.
local places = {}
local function expectCalm()
  local faces = view.transform:Find "ScreenHeadRoot"
  for i = 1, faces.childCount - 1 do
    local face = Component.ObjectOf(faces:Child(i))
    local now = face.activeInHierarchy and face:GetComponent("CanvasGroup").alpha > 0.3 and pointOn(face).x or nil
    if now and places[i] then expect(math.abs(now - places[i]) < 40, "no face jumps") end
    places[i] = now
  end
end
local before, overtakings, most, hits = {}, 0, 0, 0
giveItem(13)  -- the shock gun: it hits whoever is near
for _ = 1, 60 * 25 do
  frames(1)
  for rank = 1, 8 do
    local name = nameInRank(rank)
    expectEqual(Component.ObjectOf(inLine(rank, "PlayerName")):GetComponent("Text").text, name, "rank " .. rank)
    if before[rank] ~= name then before[rank], overtakings = name, overtakings + 1 end
  end
  local apart, count = areApart()
  expect(apart, "no name lies on another")
  expectCalm()
  expect(object(corner .. "InGameSelfRank").activeInHierarchy, "the own rank is told in large, whichever it is")
  most = math.max(most, count)
  local hit = SceneObject.Find(hud .. "/skillTipHudCtrl/toolIcon")
  if hit then hits = hits + 1 expect(hit:GetComponent("Image").sprite, "who hits whom is told with a picture from the first frame on") end
end
expect(hits > 0, "the player hits somebody")
expect(most > 2, "several racers are near")
expect(overtakings > 8, "somebody overtakes somebody")
local own = 0
for rank = 1, 8 do if Component.ObjectOf(inLine(rank, "BKSelf")).activeSelf then own = own + 1 end end
expectEqual(own, 1, "own lines")
shown("hud-eight", 1280, 720)
leave()

-- Races with rules of their own have their own numbers.
for _, kind in ipairs {{3, "duel", "duelModePanelCtrl"}, {4, "drift", "driftModePanelCtrl"}, {6, "gates", "checkPointPanelCtrl"}} do
  race(kind[1], true, 6)
  waitFor(hud .. "/NomalPanel/LeftTopPanel/" .. kind[3], 5)
  shown("hud-" .. kind[2], 1280, 720)
  leave()
end

expectNoErrors()
