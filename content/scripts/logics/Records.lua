-- What the player has earned, in a file of his: his name, his coins and what they have bought, the goals he has reached in each race
-- of the career, and his best times and points. Files can be edited: whatever is no record counts as none. A second file holds the
-- same, for the day when one of them is damaged.
local me, json, files = tostring(RzLuaData.int64UserID), require "cjson", {"records", "records_copy"}
local function open(file)
  local isWhole, read = pcall(json.decode, CacheDataHelper.ReadCacheData(me, file) or "")
  return isWhole and type(read) == "table" and read or {}
end

local kept = {goals = {}, times = {}, points = {}, driver = {}, coins = 0, bought = {}}
local function isCount(value) return type(value) == "number" and value > 0 and value < math.huge end
local function isGoals(value) return type(value) == "string" and value:find "^[01][01][01]$" end
local function eitherOf(goals, others)
  return (goals:gsub("()%d", function(place) return others:sub(place, place) == "1" and "1" or nil end))
end
local name, isRenamed  -- the name that is saved, and whether another one was chosen in this game
local function take(read)
  local function each(kind, isGood, better)
    for what, value in pairs(type(read[kind]) == "table" and read[kind] or {}) do
      if type(what) == "string" and isGood(value) then kept[kind][what] = better(value, kept[kind][what] or value) end
    end
  end
  each("goals", isGoals, eitherOf)
  each("times", isCount, math.min)
  each("points", isCount, math.max)
  each("bought", isCount, math.max)
  if isCount(read.coins) then kept.coins = math.max(kept.coins, read.coins) end
  -- Players who raced before anything had a price keep it all.
  kept.hasAll = kept.hasAll or read.hasAll == true or type(read.goals) == "table" and read.bought == nil
  name = name or type(read.driver) == "table" and type(read.driver.name) == "string" and read.driver.name
end
local function refresh()
  name = nil
  for _, file in ipairs(files) do take(open(file)) end
  if name and not isRenamed then kept.driver.name = name end
end
refresh()

local function save()
  local text, isSaved = json.encode(kept), false
  for _, file in ipairs(files) do isSaved = pcall(CacheDataHelper.SaveCacheData, me, file, text) or isSaved end
  return isSaved
end
-- Two games may run on this machine, and even end a race together. Each change begins with what the other has saved, and the
-- other waits until it is saved.
local function change(act)
  return CacheDataHelper.Alone(function()
    refresh()
    return act()
  end)
end
-- On a full disk the player is told, and they are saved as soon as there is room.
local waits = false
local function keep()
  if save() or waits then return end
  waits = true
  StartRoutine(function()
    while not (Views and Views.current) do Yield(1) end  -- the menu is still to come
    Notice(LocalizationMgr.Format("Tip_CannotSave", {CacheDataHelper.CachePath}), "Notice_Records")
    repeat Yield(5) until change(save)
    waits = false
  end)
end

Records = {}

-- ---- goals, each worth a star ----

-- Three digits, 1 for a goal that was reached once.
function Records.Goals(race) return kept.goals[race] or "000" end
function Records.HasDriven(race) return kept.goals[race] ~= nil end
-- Answers which of them are new.
function Records.Reach(race, goals)
  local before
  change(function()
    before = Records.Goals(race)
    kept.goals[race] = eitherOf(goals, before)
    keep()
  end)
  return (goals:gsub("()%d", function(place) return before:sub(place, place) == "1" and "0" or nil end))
end
function Records.Stars()
  local count = 0
  for _, goals in pairs(kept.goals) do count = count + select(2, goals:gsub("1", "")) end
  return count
end

-- ---- coins ----

-- All that were earned and all that were spent are kept: neither grows less, so that two games can put them together.
function Records.Coins()
  local coins = kept.coins
  for _, price in pairs(kept.bought) do coins = coins - price end
  return math.max(coins, 0)
end
function Records.Earn(coins)
  if not isCount(coins) then return end
  change(function()
    kept.coins = kept.coins + coins
    keep()
  end)
end
function Records.Owns(what) return kept.hasAll or kept.bought[what] ~= nil end
-- Answers whether it is his now.
function Records.Buy(what, price)
  return change(function()
    if Records.Owns(what) then return true end  -- bought in the other game
    if Records.Coins() < price then return false end
    kept.bought[what] = price
    keep()
    return true
  end)
end

-- ---- times in seconds, and points ----

function Records.Best(what) return kept.times[what] end
function Records.MostPoints(what) return kept.points[what] end
-- Keeps what is better than before. Whether there was something to beat: a first time is no record yet.
local function beat(list, what, value, isBetter)
  return change(function()
    local old = list[what]
    if not isCount(value) or old and not isBetter(value, old) then return false end
    list[what] = value
    keep()
    return old ~= nil
  end)
end
function Records.Beat(what, time) return beat(kept.times, what, time, function(new, old) return new < old end) end
function Records.BeatPoints(what, points) return beat(kept.points, what, points, function(new, old) return new > old end) end
-- The time of something that is kept elsewhere.
function Records.Note(what, time)
  change(function()
    kept.times[what] = time
    keep()
  end)
end
-- As the race shows them: it cuts off what is less than a millisecond, and its seconds are of single precision.
function Records.Milliseconds(seconds) return math.floor(seconds * 1000 * (1 + 2 ^ -24)) end
function Records.Clock(seconds)
  local milliseconds = Records.Milliseconds(seconds)
  return string.format("%d:%06.3f", math.floor(milliseconds / 60000), milliseconds % 60000 / 1000)
end

-- ---- the driver's name ----

function Records.Rename(name)
  local letters = 0
  name = name:gsub("[%c<>]", ""):match "^%s*(.-)%s*$":gsub("[^\128-\191][\128-\191]*", function()
    letters = letters + 1
    return letters > 14 and "" or nil  -- as many as its field takes
  end)
  if name == "" or kept.driver.name and name == RzLuaData.strUserName then return end
  isRenamed = true
  change(function()
    RzLuaData.strUserName, kept.driver.name = name, name
    keep()
  end)
end
if name then
  Records.Rename(name)
  isRenamed = false
end
function Records.HasName() return kept.driver.name ~= nil end
