-- The way into a race: course, kind, laps and rivals are chosen, and the program finds the race that fits.
local view = Views.New "RaceView"
local object = Component.ObjectOf
local text = Views.TextIn

math.randomseed(os.time())
local laps, rivals = {1, 3, 5}, {"Race_Weak", "Race_Middle", "Race_Strong"}
local trial = 3  -- the kind that is driven against one's own ghost
local plan = {course = 0, Kind = 1, Laps = 2, Rivals = 1}

-- ---- the player's ghost, a file for each course, where updates leave it ----

local function ghostName() return "best_" .. plan.course end
local function ghostFile() return LuaSystem.LuaUtil.DataPath .. "own/" .. ghostName() .. ".bytes" end
local function hasGhost()
  local file = io.open(ghostFile(), "rb")
  if file then file:close() end
  return file ~= nil
end

local startTrial, watchReplay
function startTrial()
  Result.of = {again = startTrial, best = ghostName(), hasMore = function() return true end}  -- the ghost waits
  LuaSystem.GhostBattle.SetGameEndHandle(function(result)
    BattleHelper.SetBattleEnd()
    -- Only a faster drive becomes the new ghost.
    if not result or not result.is_finish_race or result.kart_rank ~= 1 then return end
    if pcall(LuaSystem.GhostBattle.SaveGhostFile, ghostFile()) then return Records.Note(ghostName(), result.kart_race_time) end
    Notice(LocalizationMgr.Format("Tip_CannotSave", {LuaSystem.LuaUtil.DataPath}), "Notice_Ghost")
  end)
  LuaSystem.GhostBattle.StartLoaclGhostGame(plan.course, ghostFile())
  local race = LuaSystem.LuaTransBase.GetRzData().ingameData
  race.replayData.record_max_time = 1200  -- a ghost arrives, however slow it was
  race.ghostGameData.ghost.playerName = LocalizationMgr.GetTextById "Race_Ghost"
  Result.Expect(hasGhost() and Records.Best(ghostName()))
end

function watchReplay()
  Result.of = {again = watchReplay, best = ghostName(), isShow = true}
  LuaSystem.GhostBattle.SetGameEndHandle(function() BattleHelper.SetBattleEnd() end)
  LuaSystem.GhostBattle.ReplayGhostGame(plan.course, "own/" .. ghostName())
end

-- ---- against rivals ----

-- The section that is like the plan.
local function findSection()
  local id = 0
  while true do
    local row = LuaSystem.ConfigHelper.GetSectionById(id)
    if not row then return end
    if row.sectionTrackId == plan.course and row.mode == plan.Kind - 1 and row.lap == laps[plan.Laps]
      and row.sectionInfo == rivals[plan.Rivals] then return id end
    id = id + 1
  end
end

-- The strong ones are others in each race: how they drive, and how fast, is dealt anew among the drivers.
function view.DealStrengths(section)
  local row, strengths, drivers = LuaSystem.ConfigHelper.GetSectionById(section), {}, {}
  for place = 1, 7 do
    local strength, driver = row["AIPosition" .. place]:match "^(%d+:%d+)(:.+)$"
    if not strength then break end
    table.insert(strengths, math.random(#strengths + 1), strength)
    drivers[place] = driver
  end
  for place, driver in ipairs(drivers) do
    row["AIPosition" .. place] = strengths[place] .. driver
    -- Other lines in the later laps: a race that is described like the last one would bring the same luck once more, and the
    -- only rival of a duel the same start.
    local lines = "AITrack" .. place
    row[lines] = row[lines]:match "^%d+" .. ":" .. math.random(4) .. ":" .. math.random(4)
  end
end

function view.StartRace()
  if plan.Kind == trial then return startTrial() end
  local section = findSection()
  if not section then return Notice(LocalizationMgr.GetTextById "Tip_ContentMissing") end
  Result.of = {again = view.StartRace, prizes = {30, 20, 10}}
  view.DealStrengths(section)
  LuaSystem.GhostBattle.StartInstanceGame(section)
  Result.Expect(Records.Best("time_" .. plan.course .. "_" .. laps[plan.Laps]))
end
-- What begins the same on the next course, and its name.
function view.After()
  local course = LuaSystem.ConfigHelper.GetTrackById(plan.course + 1) and plan.course + 1 or 0
  return function()
    plan.course = course
    view.StartRace()
  end, LocalizationMgr.GetTextById("Track_" .. course)
end

-- ---- the view ----

function view.Awake()
  view.Click("Back", Views.Back)
  view.Click("Plan/Start", view.StartRace)
  view.Click("Replay", watchReplay)
  LuaSystem.GhostBattle.OnGhostFileError = function()
    Notice(LocalizationMgr.GetTextById "Race_GhostDamaged", "Notice_View")
  end
  for _, name in ipairs {"Kind", "Laps", "Rivals"} do
    view.Choice("Plan/" .. name, function(which) plan[name] = which view.Refresh() end)
  end
  view.cells = {}
  LuaSystem.ResourceManager.LoadPrefab("ui/tracks", "TrackCell", function(cell)
    local id = 0
    while LuaSystem.ConfigHelper.GetTrackById(id) do
      local row, made, course = LuaSystem.ConfigHelper.GetTrackById(id), SceneObject.Instantiate(cell, view.Find("Courses/Cells")), id
      made.name = "Track" .. id
      view.cells[id] = made.transform
      view.luaBehaviour:AddClick(made, function() plan.course = course view.Refresh() end, 0)
      UIHelper.SetObjImgByResName(made, "ui/tracks", row.trackSpriteName, "Map")
      for star = 1, 5 do object(made.transform:Find("Stars/" .. star)):SetActive(star <= row.star) end
      id = id + 1
    end
    view.Refresh()
  end)
end

function view.Refresh()
  for id, cell in pairs(view.cells) do
    local row = LuaSystem.ConfigHelper.GetTrackById(id)
    text(cell, "Name").text = LocalizationMgr.GetTextById("Track_" .. id)
    text(cell, "Length").text = LocalizationMgr.Format("Track_Length", {string.format("%d", row.trackLength)})
    -- A ghost's time is the one to beat.
    local isTrial = plan.Kind == trial
    local best = Records.Best((isTrial and "best_" or "lap_") .. id)
    object(cell:Find("Best")):SetActive(best ~= nil)
    text(cell, "Best/Text").text = best and LocalizationMgr.Format(isTrial and "Race_Best" or "Race_BestLap", {Records.Clock(best)}) or ""
    object(cell:Find("Chosen")):SetActive(id == plan.course)
  end
  for _, name in ipairs {"Kind", "Laps", "Rivals"} do view.Mark("Plan/" .. name, plan[name]) end
  -- A drive against the own ghost has its laps, and no rivals.
  for _, name in ipairs {"Laps", "Rivals"} do object(view.Find("Plan/" .. name)):SetActive(plan.Kind ~= trial) end
  object(view.Find("Plan/TrialInfo")):SetActive(plan.Kind == trial)
  object(view.Find("Replay")):SetActive(plan.Kind == trial and hasGhost())
end

function view.Show()
  if next(view.cells) then view.Refresh() end
  Views.PopIn(view.Find("Courses/Cells"), 0.12)
end
