-- After a race: who came when, which goals were reached, what is a record, and where to go next. It lies over the race, and
-- ends with it.
local bundle = "ui/result"
local facade = LuaSystem.LuaTransBase.GetSystemUIManager
local view, brought  -- the latter is what Result.Keep has found

local function object(path, from) return Component.ObjectOf((from or view):Find(path)) end
local function write(path, text, from) object(path, from):GetComponent("Text").text = text end
local function picture(path, name, from) UIHelper.SetObjImgByResName(from or view, "ui/ingameui", name, path) end
local clock = Records.Clock

-- What the race's starter says of it: `career`, under which its goals and its best are kept, how many coins a goal is `worth`, whether
-- it `hasMore` to give, and `cup`, what the podium says of the cup that the player has by now; `best`, under which the time to beat is
-- kept where it is not the course's; the `prizes` in coins for the first ones; how to begin it `again`, and `next`, as Career.After
-- gives it; `isShow` when nobody drives; `points` when they count in place of time: the `field` of the race's result that holds them,
-- and what can `say` them in words; `lost`, the word for who has not arrived, where time did not run out.
Result = {drivers = {"mika", "bram", "suki", "otis", "fern", "rook", "pipa", "gus"}, of = {}}
function Result.HeadOf(driver) return "head_" .. (Result.drivers[driver + 1] or Result.drivers[1]) end
function Result.HudOfRace() return SceneObject.Find "TrackRoot/InGameUI" end  -- none in the menu
local function raceData() return LuaSystem.LuaTransBase.GetRzData().ingameData end
local function earned() return math.floor(raceData().resultData.result[0][Result.of.points.field]) end

-- Races end here, and only a script leads out of them.
BattleHelper = {}
function BattleHelper.SetBattleEnd()
  if ARControl.isArRace then return ARControl.RaceOver() end
  if Match.IsRunning() then return Match.AwaitResult() end
  local race = Result.HudOfRace()
  StartRoutine(function()
    Yield(0)
    -- By themselves, so that an error there leaves the way out of the race open.
    StartRoutine(Result.Keep)
    StartRoutine(Guide.RaceOver)
    Yield(3)
    -- A script may have ended the race, and begun the next one.
    if race == Result.HudOfRace() then Result.Show() end
  end)
end

-- Everybody, the first one first; who is still on the way comes by his rank.
local function ranking()
  facade():GetGameResult()  -- reads what the race has to tell
  local race = raceData()
  local racers, results, single, trial = {}, race.resultData.result, race.singleGameData, race.ghostGameData
  local match = race.wangameData.allPlayers  -- when one is played back
  local alone = trial.player.playerName ~= ""
  for i = 0, #results - 1 do
    local result, racer = results[i]
    if alone then racer = i == 0 and trial.player or trial.ghost
    elseif #match > 0 then racer = match[i]
    else racer = i == 0 and single.player or single.ai_players[i - 1] end
    racers[i + 1] = {seat = i, name = alone and i == 1 and LocalizationMgr.GetTextById "Race_Ghost" or racer.playerName,
      driver = racer.charId, rank = result.kart_rank, done = result.is_finish_race,
      time = Records.Milliseconds(result.kart_race_time) / 1000}  -- as it is read, so that the gaps between times are right
  end
  table.sort(racers, function(a, b) return a.rank < b.rank end)
  return racers
end

local function showRow(row, place, racer, first, drives)
  write("Rank", tostring(place), row) write("Name", racer.name, row)
  write("Time", drives and LocalizationMgr.GetTextById("Result_Driving") or not racer.done and "–" or place == 1 and clock(racer.time)
    or string.format("+%.3f", racer.time - first.time), row)
  object("SelfBK", row):SetActive(racer.seat == 0)
  picture("Head", Result.HeadOf(racer.driver), row)
end
local function titleOf(place, isDone, count)
  if count == 1 then return brought.hasStar and "Result_Done" or "Result_Title" end
  return isDone and (place == 1 and "Result_Won" or count > 3 and place <= 3 and "Result_OnPodium") or "Result_Title"
end
-- A player who drives alone, or has not arrived, sees himself where others have a medal.
local function showOwn(place, racer, count)
  local points = Result.of.points
  write("Title", LocalizationMgr.GetTextById(titleOf(place, racer.done, count)))
  -- Points and their word are longer than a time.
  local reached = points and "<size=46>" .. points.say(earned()) .. "</size>"
  write("Cards/Own/Time", reached or racer.done and clock(racer.time) or LocalizationMgr.GetTextById(Result.of.lost or "Hud_NotFinished"))
  local isPlaced = racer.done and count > 1
  picture("Cards/Own/Medal", not isPlaced and Result.HeadOf(racer.driver) or (place <= 3 and "medal" or "rank") .. place)
  object "Cards/Own/Medal/Th":SetActive(isPlaced and place > 3)
end

-- The others drive on behind the cards: their times come in until nobody's clock runs any more.
local function showRanking(template)
  local rows, clocks = {}, {}
  local function update()
    local isRunning, racers = false, ranking()
    object("Cards/Ranks").transform.sizeDelta = Vector2(1000, 38 + #racers * 64)
    object("Cards/Ranks"):SetActive(#racers > 1)
    for place, racer in ipairs(racers) do
      rows[place] = rows[place] or SceneObject.Instantiate(template, view:Find("Cards/Ranks/Rows")).transform
      local drives = not racer.done and racer.time > (clocks[racer.seat] or 0)
      clocks[racer.seat], isRunning = racer.time, isRunning or drives
      showRow(rows[place], place, racer, racers[1], drives)
      if racer.seat == 0 then showOwn(place, racer, #racers) end
    end
    return isRunning
  end
  StartRoutine(function()
    while Component.ObjectOf(view) and update() do Yield(0.2) end
  end)
end

-- ---- what it has brought ----

-- As the race has shown them.
local function goals()
  local list = {}
  for i = 1, 3 do
    local goal = facade():GetGoal(i)
    if goal then list[i] = {text = LocalizationMgr.GetTextById(goal[0]), got = goal[1]} end
  end
  return list
end

local function courseBest() return "time_" .. raceData().trackId .. "_" .. raceData().totalLap end
-- The fastest lap, also of a race that he has not finished, and the race's time, if there is one. Answers whether that is a record.
local function keepTimes(time)
  Records.Beat("lap_" .. raceData().trackId, facade():GetBestLap())
  return Records.Beat(courseBest(), time)
end

local function earn(coins)
  brought.coins = brought.coins + coins
  Records.Earn(coins)
end

-- Kept at once: who leaves before the result keeps it too.
function Result.Keep()
  brought = {goals = {}, coins = 0}
  if not Result.HudOfRace() then return end
  facade():GetGameResult()
  local race, of = raceData(), Result.of
  local own = race.resultData.result[0]
  local isDone = own.is_finish_race or race.isMainRoleFinished
  brought.goals = goals()
  if of.isShow then return end
  earn(own.race_gold_num + own.item_gold_num + (isDone and of.prizes and of.prizes[own.kart_rank] or 0))
  local time = isDone and not of.points and own.kart_race_time
  local isCourseRecord = keepTimes(time)
  if of.points then
    brought.isRecord = Records.BeatPoints(of.career, earned())
  elseif time then
    if of.career then Records.Beat(of.career, time) end
    brought.isRecord = isCourseRecord or race.lastBestScore > time  -- what the HUD has told at the finish
  end
  brought.isLate = not (isDone or of.lost or of.points)
  if not of.career then return end
  local reached = ""
  for i = 1, 3 do reached = reached .. (brought.goals[i] and brought.goals[i].got and 1 or 0) end
  local hadCup = of.cup()
  brought.hasStar = reached ~= "000"
  local new = Records.Reach(of.career, reached)
  brought.isNew = new ~= "000"
  for i = 1, 3 do if new:sub(i, i) == "1" then earn(of.worth(i)) end end
  local cup = of.cup()
  brought.cup = cup ~= hadCup and cup
  if brought.cup then Career.MoveOn() end
end

local nextRace  -- begins when the player has seen the podium
-- What a race with others is about; none for other races.
function Result.WithOthers()
  local race, lan, wan = raceData(), 6, 7  -- by inGameType
  return race.inGameType == lan and race.lanGameData or race.inGameType == wan and race.wangameData or nil
end
local kept  -- the HUD of the race with others that was kept last
-- Races with others end on the podium. Their times and coins count, too; gives how many coins there are.
function Result.KeepWithOthers()
  kept = Result.HudOfRace()
  facade():GetGameResult()
  local others = Result.WithOthers()
  if others then nextRace = nil end  -- the host has begun while this player stood on the podium of a cup
  local own = others and raceData().resultData.result[others.localPlayerIdx]
  if own then keepTimes(own.is_finish_race and own.kart_race_time) end
  local coins = own and own.race_gold_num + own.item_gold_num or 0
  Records.Earn(coins)
  return coins
end
-- Who has crossed the line keeps them also when no podium comes: he closes the window, or the host or the server has gone.
function Result.KeepWithoutPodium()
  local hud = Result.HudOfRace()
  if hud and hud ~= kept and Result.WithOthers() and raceData().isMainRoleFinished then Result.KeepWithOthers() end
end

-- ---- the view ----

-- Stars fly in one after the other. Where there are none to earn, the player sees his best times.
local function showGoals()
  local bests = {}
  for i, best in ipairs {{"Race_Best", Result.of.best or courseBest()}, {"Race_BestLap", "lap_" .. raceData().trackId}} do
    bests[i] = Records.Best(best[2]) and LocalizationMgr.Format(best[1], {clock(Records.Best(best[2]))}) or ""
  end
  write("Cards/Own/Bests", brought.goals[1] and "" or table.concat(bests, "\n"))
  local flown = 0
  for i = 1, 3 do
    local goal, path = brought.goals[i], "Cards/Own/Goal" .. i
    object(path):SetActive(goal ~= nil)
    if goal then
      write(path .. "/Text", goal.text)
      object(path .. "/Got"):SetActive(goal.got)
      if goal.got then
        flown = flown + 1
        LuaSystem.DTMgr.DoSinglePScale(view:Find(path .. "/Got"), Vector3(0, 0, 0), Vector3(1, 1, 1), 0.3, 0.3 + flown * 0.35)
      end
    end
  end
  StartRoutine(function()
    Yield(0.5)
    for _ = 1, flown do
      if not Component.ObjectOf(view) then return end
      LuaSystem.SoundManager.PlayUISound("Play_ui_GoldCoin", Component.ObjectOf(view))
      Yield(0.35)
    end
  end)
end

-- They count up, a few at a time if there are many.
local function showCoins()
  object "Cards/Own/Coins":SetActive(brought.coins > 0)
  StartRoutine(function()
    Yield(0.4)
    local steps = math.min(brought.coins, 16)
    for step = 1, steps do
      if not Component.ObjectOf(view) then return end
      write("Cards/Own/Coins/Text", tostring(math.floor(brought.coins * step / steps)))
      LuaSystem.SoundManager.PlayUISound("Play_ui_coins", Component.ObjectOf(view))
      Yield(0.1)
    end
  end)
end

-- The cards come from the side, and the camera makes room for them: the driver stays in the picture, beside the cards or above,
-- also when the screen is turned.
local function enter()
  local cards, rig = view:Find "Cards", SceneObject.Find("TrackRoot/CarCamera"):GetComponent "CameraManager"
  local place, turn, near, pitch, left, shape = cards.anchoredPosition, rig.CameraFinishLookBackRot, rig.CameraFinishLookBackDis,
    rig.PivotXRotAnimValue, 1
  Component.ObjectOf(rig.transform):GetComponent("Animator").enabled = false  -- it would hold the camera's pitch
  rig.RadiusBlurAmount = 0  -- only the picture's middle stays sharp, and he is beside it
  local function move(seconds)
    if not Component.ObjectOf(view) then return UpdateBeat:Remove(move) end
    local now = Screen.width / Screen.height
    if left == 0 and now == shape then return end
    if shape and (now < 1) ~= (shape < 1) then place, left = nil, 0 end  -- a turned screen has put them elsewhere
    shape, left = now, math.max(0, left - seconds * 1.6)
    local upright, isNarrow, far = shape < 1, shape < 1.5, left ^ 3
    local there, tight = 1 - far, math.max(16 / 9 - shape, 0)
    local size = upright and math.min(1.32, 1 / shape - 0.2) or isNarrow and 0.86 or 1
    cards.localScale = Vector3(size, size, 1)
    if place then cards.anchoredPosition = Vector2(place.x + far * 1400, place.y) end
    rig.PivotXRotAnimValue = upright and 24 * there or pitch
    -- Between the title and the cards is room for the tallest hat; beside them, for the whole kart.
    rig.CameraFinishLookBackDis = near + (upright and 3 * shape - 0.4 or 3 * tight - 1.5) * there
    if upright then there = 0 end
    rig.CameraFinishLookBackOffset = Vector3((-2.5 - 1.3 * tight) * there, -0.5 * there, 0)
    rig.CameraFinishLookBackRot = turn - 18 * there
  end
  UpdateBeat:Add(move)
  move(0)
end

-- Who has run out of time reads once that there is help.
local knowsHelp
local function offerHelp()
  if knowsHelp or not brought.isLate or facade():IsDriverAssistEnable() then return end
  knowsHelp = true
  return LocalizationMgr.GetTextById "LoadingTip_8"
end

local isShown, canLeave
-- Straight into the race that was chosen. To the menu if there is none, or if it does not begin.
function Result.GoOn()
  local start, hud = nextRace, facade():GetInGameHUD().transform
  nextRace = nil
  if not start then return facade():FinishInGame() end
  StartRoutine(function()
    Yield(0)
    StartRoutine(start)  -- by itself, so that an error there leaves the way to the menu open
    Yield(0.1)
    if Component.ObjectOf(hud) then facade():FinishInGame() end  -- nothing has taken its place
  end)
end
local function leave(start)
  if not canLeave then return end
  canLeave, nextRace = false, start
  if brought.cup then return Podium.Celebrate(brought.cup) end
  Result.GoOn()
end
-- "Once more" stands first, and is orange.
local function lightAgain()
  local next, again = object "Next/NextRace":GetComponent "Image", object "Next/Again":GetComponent "Image"
  next.color, again.color = again.color, next.color
  again.transform:SetAsFirstSibling()
end

-- Who has lost hears a short tune, and then that of the menu.
local function playOn()
  local shown = view
  StartRoutine(function()
    Yield(3)
    local object = Component.ObjectOf(shown)
    if object and canLeave then LuaSystem.SoundManager.PlayUISound("Play_BGM_ScoreBoard", object) end
  end)
end

function Result.Show()
  local canvas = Result.HudOfRace()
  if not canvas then return end
  isShown = false
  local race = canvas.transform
  StartRoutine(function()  -- whatever fails here, he gets out of the race
    Yield(8)
    if Component.ObjectOf(race) and not isShown then facade():FinishInGame() end
  end)
  LuaSystem.ResourceManager.LoadPrefab(bundle, "ResultView", function(template)
    if not Component.ObjectOf(race) then return end
    view, canLeave = SceneObject.Instantiate(template, race).transform, false
    -- Who still presses what he has driven with would be gone before he has read anything.
    StartRoutine(function() Yield(0.7) canLeave = true end)
    for _, part in ipairs {"finishCountDownCtrl", "NomalPanel", "hudRoot", "BestTimePanel"} do
      Component.ObjectOf(canvas.transform:Find("HUD/" .. part)):SetActive(false)
    end
    -- A drive against the own ghost leaves its engine and the fireworks on, and so does a replay.
    LuaSystem.SoundManager.PlayUISound("Stop_All_exept_bgm", Component.ObjectOf(view))
    LuaSystem.ResourceManager.LoadPrefab(bundle, "ResultRow", showRanking)
    if not Result.of.isShow and not facade():ShowMood() then playOn() end  -- still
    showGoals()
    showCoins()
    object("Cards/Own/Record"):SetActive(brought.isRecord == true)
    enter()
    local of, section = Result.of, raceData().sectionId
    local function button(name, call) Views.Bind(object("Next/" .. name), call) end
    button("Menu", function() leave() end)
    button("Again", function() leave(of.again or function() LuaSystem.GhostBattle.StartInstanceGame(section) end) end)
    local start, name, closed = (of.next or RaceView.After)()
    button("NextRace", function() leave(start) end)
    local hasNext = start and not of.isShow
    object("Next/NextRace"):SetActive(hasNext or false)
    if hasNext then write("Next/NextRace/Text", LocalizationMgr.GetTextById "Result_Next" .. "\n<size=30>" .. name .. "</size>") end
    write("Ahead", offerHelp() or closed or "")
    if not hasNext or of.hasMore and of.hasMore() and not brought.isNew then lightAgain() end
    isShown = true
  end)
end
UpdateBeat:Add(function() if view and Component.ObjectOf(view) and Input.GetKeyDown "escape" then leave() end end)

-- The HUD tells at the finish when this time was beaten.
function Result.Expect(best) raceData().lastBestScore = best or -1 end
