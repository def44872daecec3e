-- What the player has earned, in a file of his: his name, the goals he has reached in each race of the career, and his best
-- times and points. Files can be edited: whatever is no record counts as none. A second file holds the same, for the day when
-- the first one is damaged.
local me, json, files = tostring(RzLuaData.int64UserID), require "cjson", {"records", "records_copy"}
local function open(file)
  local isWhole, read = pcall(json.decode, CacheDataHelper.ReadCacheData(me, file) or "")
  return isWhole and type(read) == "table" and read or nil
end
local read = open(files[1]) or open(files[2]) or {}
local function part(name) return type(read[name]) == "table" and read[name] or {} end

local kept = {goals = {}, times = {}, points = {}, driver = {}}
local function take(kind, isGood)
  for what, value in pairs(part(kind)) do if type(what) == "string" and isGood(value) then kept[kind][what] = value end end
end
local function isCount(value) return type(value) == "number" and value > 0 and value < math.huge end
take("goals", function(goals) return type(goals) == "string" and goals:find "^[01][01][01]$" end)
take("times", isCount)
take("points", isCount)
local function save()
  local text, isSaved = json.encode(kept), false
  for _, file in ipairs(files) do isSaved = pcall(CacheDataHelper.SaveCacheData, me, file, text) or isSaved end
  return isSaved
end
-- On a full disk the player is told, and they are saved as soon as there is room.
local waits = false
local function keep()
  if save() or waits then return end
  waits = true
  StartRoutine(function()
    while not Views.current do Yield(1) end  -- the menu is still to come
    Notice(LocalizationMgr.Format("Tip_CannotSave", {CacheDataHelper.CachePath}), "Notice_Records")
    repeat Yield(5) until save()
    waits = false
  end)
end

Records = {}

-- ---- goals, each worth a star ----

-- Three digits, 1 for a goal that was reached once.
function Records.Goals(race) return kept.goals[race] or "000" end
function Records.Reach(race, goals)
  local old = Records.Goals(race)
  kept.goals[race] = (goals:gsub("()%d", function(place) return old:sub(place, place) == "1" and "1" or nil end))
  keep()
end
function Records.Stars()
  local count = 0
  for _, goals in pairs(kept.goals) do count = count + select(2, goals:gsub("1", "")) end
  return count
end

-- ---- times in seconds, and points ----

function Records.Best(what) return kept.times[what] end
function Records.MostPoints(what) return kept.points[what] end
-- Keeps what is better than before. Whether there was something to beat: a first time is no record yet.
local function beat(list, what, value, isBetter)
  local old = list[what]
  if not isCount(value) or old and not isBetter(value, old) then return false end
  list[what] = value
  keep()
  return old ~= nil
end
function Records.Beat(what, time) return beat(kept.times, what, time, function(new, old) return new < old end) end
function Records.BeatPoints(what, points) return beat(kept.points, what, points, function(new, old) return new > old end) end
-- The time of something that is kept elsewhere.
function Records.Note(what, time)
  kept.times[what] = time
  keep()
end
function Records.Clock(seconds) return string.format("%d:%06.3f", math.floor(seconds / 60), seconds % 60) end

-- ---- the driver's name ----

function Records.Rename(name)
  local letters = 0
  name = name:gsub("[%c<>]", ""):match "^%s*(.-)%s*$":gsub("[^\128-\191][\128-\191]*", function()
    letters = letters + 1
    return letters > 14 and "" or nil  -- as many as its field takes
  end)
  if name == "" or name == kept.driver.name then return end
  RzLuaData.strUserName, kept.driver.name = name, name
  keep()
end
if type(part("driver").name) == "string" then Records.Rename(part("driver").name) end
