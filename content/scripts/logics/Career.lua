-- The career: chapters of races and the driving tests, each a road with a card for every race. Stars open the next ones.
local view, config = Views.New "CareerView", LuaSystem.ConfigHelper
local object = Component.ObjectOf
local function write(transform, path, text) Views.TextIn(transform, path).text = text end
local word = LocalizationMgr.GetTextById

-- The pictures of content/bundles/ui/career and the words for them, by the table's gameSubMode.
local kinds = {[2] = {"drift", "Career_Drift"}, [3] = {"duel", "Career_Duel"}, [4] = {"last", "Career_Last"},
  [5] = {"gates", "Career_Gates"}, [6] = {"clock", "Career_Clock"}}
local function kindOf(row) return kinds[row.gameSubMode] or row.mode == 0 and {"items", "Race_Items"} or {"speed", "Race_Speed"} end

-- ---- the races ----

local races, roads = {}, {}
local road = 1  -- the one on the page: at first that of the next race, then that of the last one
local function add(on, race)
  races[#races + 1] = race
  race.place, race.road = #races, on
  roads[on] = roads[on] or {}
  roads[on][#roads[on] + 1] = race
end
-- The stars that open them. Two lead through the first chapter, and its cup into the second one. The third is open before that:
-- there is more to see.
local needs = {{0, 1, 1, 2, 2}, {5, 7, 9, 11, 13}, {3, 5, 7, 9, 11}}
local function counted(many, one)
  return function(count) return count == 1 and word(one) or LocalizationMgr.Format(many, {tostring(count)}) end
end
-- What counts in place of time, by gameSubMode.
local points = {[2] = {field = "kart_drift_total_score", say = counted("Result_Points", "Result_OnePoint")},
  [5] = {field = "checkpoint_num", say = counted("Result_Gates", "Result_OneGate")}}
local lost = {[3] = "Result_Beaten", [4] = "Result_Out"}
-- Once there are tables.
local function load()
  if races[1] then return end
  for chapter = 0, #needs - 1 do
    local sections = config.GetChapSectionList(chapter)
    for i = 0, #sections - 1 do
      local id = sections[i]
      add(chapter + 1, {key = "race_" .. id, row = config.GetSectionById(id), name = "Section_" .. id, goals = "SectionStar%d_" .. id,
        needs = needs[chapter + 1][i + 1] or error("`needs` has no stars for race " .. id),
        start = function() RaceView.DealStrengths(id) LuaSystem.GhostBattle.StartInstanceGame(id) end})
    end
  end
  for id = 0, 2 do
    local row = config.GetLicenceExamById(id)
    add(#needs + 1, {key = "test_" .. id, row = row, name = "Exam_" .. id, goals = "LicenceExamStar%d_" .. id, needs = 0,
      start = function() LuaSystem.GhostBattle.StartExamGame(id) end})
  end
  Career.MoveOn()
end
local function goalsOf(race)
  local list = {}
  for i, condition in ipairs {race.row.oneStarCondition, race.row.twoStarCondition, race.row.threeStarCondition} do
    if condition ~= "-1" and condition ~= "" then list[i] = word(race.goals:format(i)) end
  end
  return list
end
-- What a star brings when it is new.
local rewards = {"oneStarRewardItem", "twoStarRewardItem", "threeStarRewardItem"}
local function worthOf(race, goal) return config.StringToRewardItems(race.row[rewards[goal]])[0].Count end
local function starsOf(race) return select(2, Records.Goals(race.key):gsub("1", "")) end
local function isOpen(race) return Records.Stars() >= race.needs end
local function hasMore(race) return starsOf(race) < #goalsOf(race) end
-- What the podium says of the best that the player has: all stars, or the chapter's cup, for a star in each of its races.
local function cupOf(chapter)
  local mine, all = Career.Stars()
  if mine == all then return word "Podium_All" end
  if chapter == #roads then return end  -- the tests have none
  for _, race in ipairs(roads[chapter]) do if starsOf(race) == 0 then return end end
  return LocalizationMgr.Format("Podium_Cup", {word("Chapter_" .. chapter - 1)})
end

Career = {}
function Career.Start(race)
  road = race.road
  Result.of = {career = race.key, worth = function(goal) return worthOf(race, goal) end,
    again = function() Career.Start(race) end, next = Career.After(race), hasMore = function() return hasMore(race) end,
    cup = function() return cupOf(race.road) end,
    points = points[race.row.gameSubMode], lost = lost[race.row.gameSubMode]}
  race.start()
  Result.Expect(not Result.of.points and Records.Best(race.key))
end
-- The next race that is good for it: along the same road, or else the one on another road that wants the fewest stars. From the
-- chapters nobody gets into a driving test unawares.
local function nearest(race, isGood)
  local found, least
  for _, other in ipairs(races) do
    local way = other.road == race.road and (other.place - race.place) % #races or #races + other.needs
    local isThere = other ~= race and (other.road < #roads or race.road == #roads)
    if isThere and isGood(other) and (not least or way < least) then found, least = other, way end
  end
  return found
end
local function isNew(race) return starsOf(race) == 0 end
local function isUnseen(race) return isOpen(race) and not Records.HasDriven(race.key) end
-- Gives what finds the way on: what begins the next race, which has no star yet or else more to give, and its name; and which new
-- one wants more stars, if all of them do.
function Career.After(race)
  return function()
    -- Who got no star here goes on to what he has not tried yet: between two races too hard for him he would go to and fro for ever.
    local found = isNew(race) and nearest(race, isUnseen) or nearest(race, function(other) return isOpen(other) and isNew(other) end)
    local closed = not found and nearest(race, isNew)
    found = found or nearest(race, function(other) return isOpen(other) and hasMore(other) end)
    return found and function() Career.Start(found) end, found and word(found.name),
      closed and LocalizationMgr.Format("Result_Closed", {word(closed.name), tostring(Records.Stars()), tostring(closed.needs)})
  end
end
-- The game has begun, or a cup is won: from now on the page shows where to go on.
function Career.MoveOn()
  local found = nearest({road = road, place = 0}, function(race) return isOpen(race) and isNew(race) end)
  if found then road = found.road end
end
-- The stars that the player has, and all there are.
function Career.Stars()
  load()
  local all = 0
  for _, race in ipairs(races) do all = all + #goalsOf(race) end
  return Records.Stars(), all
end

-- ---- the view ----

function Career.Turn(chapter)
  road = chapter
  view.Refresh()
end
Career.Laps = counted("Career_Laps", "Career_OneLap")

-- One that is closed shows by what it is opened: its stars jump, and so do those that the player has.
local function touchCard(race)
  if isOpen(race) then return Career.Start(race) end
  for _, part in ipairs {race.cell:Find "Card/Locked", race.cell:Find "Card/Veil/Lock", view.Find "Stars"} do
    LuaSystem.DTMgr.DoSinglePScale(part, Vector3(1.15, 1.15, 1), Vector3(1, 1, 1), 0.4, 0)
  end
end

function view.Awake()
  load()
  view.Click("Back", Views.Back)
  view.Click("Lesson", Lesson.Start)
  view.Click("Purse", function() WardrobeView.OpenFrom "Career" end)
  view.Choice("Chapters", Career.Turn)
  view.AskName()
  for _, race in ipairs(races) do
    race.cell = view.Find("Road/Cells/Race" .. race.place) or error "ui/career has fewer pictures than there are races"
    view.Click("Road/Cells/Race" .. race.place .. "/Card", function() touchCard(race) end)
    UIHelper.SetObjImgByResName(race.cell, "ui/career", race.key, "Card/Picture")
    UIHelper.SetObjImgByResName(race.cell, "ui/career", kindOf(race.row)[1], "Card/Kind/Icon")
  end
end

local function showRace(race, number, isNext)
  local cell, goals, reached, open = race.cell, goalsOf(race), Records.Goals(race.key), isOpen(race)
  local function show(path, on) object(cell:Find(path)):SetActive(on) end
  write(cell, "Card/Name", word(race.name))
  write(cell, "Card/Line", word(kindOf(race.row)[2]) .. " · " .. Career.Laps(race.row.lap))
  for i = 1, 3 do
    show("Card/Goal" .. i, goals[i] ~= nil)
    write(cell, "Card/Goal" .. i .. "/Text", goals[i] or "")
    show("Card/Goal" .. i .. "/Got", reached:sub(i, i) == "1")
  end
  local scored, time = points[race.row.gameSubMode], Records.Best(race.key)
  local most = scored and Records.MostPoints(race.key)
  local best = most and scored.say(most) or not scored and time and Records.Clock(time)
  write(cell, "Card/Best", best and LocalizationMgr.Format("Race_Best", {best}) or "")
  show("Card/Go", open) show("Card/Locked", not open) show("Card/Veil", not open)
  write(cell, "Card/Locked/Text", tostring(race.needs))
  write(cell, "Stone/Text", tostring(number))
  show("Stone/Done", starsOf(race) == #goals)
  show("Here", isNext)
  if isNext then UIHelper.SetObjImgByResName(cell, "ui/ingameui", Result.HeadOf(Worn(Gear.driver)), "Here") end
end

-- Brings a stop of the road into the picture, and again when the screen was turned and all has found its place there.
local seen, shape
local function bringIn(number)
  seen, shape = number, Screen.width / Screen.height
  -- Roads differ in length, and only the end of this frame would tell the page of it.
  local way, cells = view.Find "Road", view.Find "Road/Cells"
  cells.sizeDelta = Vector2(#roads[road] * roads[road][1].cell.sizeDelta.x, cells.sizeDelta.y)
  -- Up to the edges, also where the page keeps clear of them.
  way.sizeDelta = Vector2(-view.transform.sizeDelta.x, way.sizeDelta.y)
  object(way):GetComponent("ScrollRect").normalizedPosition = Vector2((number - 1) / (#roads[road] - 1), 0)
end
UpdateBeat:Add(function()
  if Views.current ~= "Career" or not seen or Screen.width / Screen.height == shape then return end
  shape = Screen.width / Screen.height
  StartRoutine(function() Yield(0) bringIn(seen) end)
end)

function view.Refresh()
  if not view.transform then return end
  view.Mark("Chapters", road)
  local mine, all = Career.Stars()
  view.Text("Stars/Text").text = mine .. " / " .. all
  view.ShowCoins()
  view.ShowName()
  for chapter, list in ipairs(roads) do
    local got, most, next = 0, 0, nil
    for number, race in ipairs(list) do
      got, most = got + starsOf(race), most + #goalsOf(race)
      if not next and isOpen(race) and starsOf(race) == 0 then next = number end
    end
    for number, race in ipairs(list) do
      object(race.cell):SetActive(chapter == road)
      if chapter == road then showRace(race, number, number == next) end
    end
    if chapter == road then
      if next then KeyFocus.BeginAt(object(list[next].cell:Find "Card")) end
      bringIn(next or 1)
    end
    write(view.Find("Chapters/Chips/" .. chapter), "Stars", got .. " / " .. most)
  end
end
function view.Show()
  view.Refresh()
  for number, race in ipairs(roads[road]) do
    LuaSystem.DTMgr.DoSinglePScale(race.cell, Vector3(0.8, 0.8, 1), Vector3(1, 1, 1), 0.25, number * 0.05)
  end
end
