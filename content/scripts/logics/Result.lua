-- After a race: who came when, which goals were reached, and where to go next. It lies over the race, and ends with it.
local bundle, icons = "ui/result.ab", "ui/ingameui.ab"
local facade = LuaSystem.LuaTransBase.GetSystemUIManager
local view

local function object(path, from) return Component.ObjectOf((from or view):Find(path)) end
local function write(path, text, from) object(path, from):GetComponent("Text").text = text end
local function picture(path, name, from)
  local image = object(path, from):GetComponent("Image")
  LuaSystem.ResourceManager.LoadCommonSprite(icons, name, function(found) image.sprite = found end)
end
local function clock(seconds) return string.format("%d:%06.3f", math.floor(seconds / 60), seconds % 60) end

-- Everybody, the first one first; who is still on the way comes by his rank.
local function ranking()
  facade():GetGameResult()  -- reads what the race has to tell
  local race = LuaSystem.LuaTransBase.GetRzData().ingameData
  local racers, results, single, trial = {}, race.resultData.result, race.singleGameData, race.ghostGameData
  local alone = trial.player.playerName ~= ""
  for i = 0, #results - 1 do
    local result, racer = results[i]
    if alone then racer = i == 0 and trial.player or trial.ghost else racer = i == 0 and single.player or single.ai_players[i - 1] end
    racers[i + 1] = {seat = i, name = racer.playerName, driver = racer.charId, rank = result.kart_rank, done = result.is_finish_race, time = result.kart_race_time}
  end
  table.sort(racers, function(a, b) return a.rank < b.rank end)
  return racers
end

local function showRow(row, place, racer, first, drives)
  write("Rank", tostring(place), row) write("Name", racer.name, row)
  write("Time", drives and LocalizationMgr.GetTextById("Result_Driving") or not racer.done and "–" or place == 1 and clock(racer.time) or string.format("+%.3f", racer.time - first.time), row)
  object("SelfBK", row):SetActive(racer.seat == 0)
  picture("Head", "head_" .. Result.drivers[racer.driver + 1], row)
end
local function showOwn(place, racer)
  write("Cards/Own/Time", racer.done and clock(racer.time) or LocalizationMgr.GetTextById("Hud_NotFinished"))
  object("Cards/Own/Medal"):SetActive(racer.done)
  picture("Cards/Own/Medal", (place <= 3 and "medal" or "rank") .. place)
end

-- The others drive on behind the cards: their times come in until nobody's clock runs any more.
local function showRanking(template)
  local rows, clocks = {}, {}
  local function update()
    local isRunning, racers = false, ranking()
    for place, racer in ipairs(racers) do
      rows[place] = rows[place] or SceneObject.Instantiate(template, view:Find("Cards/Ranks/Rows")).transform
      local drives = not racer.done and racer.time > (clocks[racer.seat] or 0)
      clocks[racer.seat], isRunning = racer.time, isRunning or drives
      showRow(rows[place], place, racer, racers[1], drives)
      if racer.seat == 0 then showOwn(place, racer) end
    end
    return isRunning
  end
  StartRoutine(function()
    while Component.ObjectOf(view) and update() do Yield(0.2) end
  end)
end

-- As the race has shown them.
local function showGoals()
  local goals = SceneObject.Find("TrackRoot/InGameUI").transform:Find("HUD/NomalPanel/RightTopPanel/starConditionPanelCtrl")
  for i = 1, 3 do
    local goal = goals:Find("s" .. i)
    local present = Component.ObjectOf(goals).activeSelf and Component.ObjectOf(goal).activeSelf
    object("Cards/Own/Goal" .. i):SetActive(present)
    write("Cards/Own/Goal" .. i .. "/Text", object("txtDesc", goal):GetComponent("Text").text)
    object("Cards/Own/Goal" .. i .. "/Got"):SetActive(object("starImageObj", goal).activeSelf)
  end
end

Result = {drivers = {"mika", "bram", "suki", "otis", "fern", "rook", "pipa", "gus"}}

function Result.Show()
  LuaSystem.ResourceManager.LoadPrefab(bundle, "ResultView", function(template)
    local canvas = SceneObject.Find("TrackRoot/InGameUI")
    if not canvas then return end
    view = SceneObject.Instantiate(template, canvas.transform).transform
    Component.ObjectOf(canvas.transform:Find("HUD/finishCountDownCtrl")):SetActive(false)
    LuaSystem.ResourceManager.LoadPrefab(bundle, "ResultRow", showRanking)
    showGoals()
    local section = LuaSystem.LuaTransBase.GetRzData().ingameData.sectionId
    local function button(name, call) object("Next/" .. name):GetComponent("Button").onClick.event:Add(call) end
    button("Menu", function() facade():FinishInGame() end)
    local function race(id) return function() LuaSystem.GhostBattle.StartInstanceGame(id) end end
    button("Again", function() Result.next = Result.again or race(section) facade():FinishInGame() end)
    button("NextRace", function() Result.next = race(section + 1) facade():FinishInGame() end)
    object("Next/NextRace"):SetActive(not Result.again and LuaSystem.ConfigHelper.GetSectionById(section + 1) ~= nil)
  end)
end

-- The way back to the menu is over: straight into the race that was chosen.
function Result.GoOn()
  local start = Result.next
  Result.next = nil
  if start then StartRoutine(function() Yield(0) start() end) end
end
