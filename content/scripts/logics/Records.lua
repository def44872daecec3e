-- What the player has earned, in a file of his: his name, the goals he has reached in each race of the career, and his best
-- times. Files can be edited: whatever is no record counts as none.
local me, json = tostring(RzLuaData.int64UserID), require "cjson"
local isWhole, read = pcall(json.decode, CacheDataHelper.ReadCacheData(me, "records") or "{}")
local function part(name) return isWhole and type(read) == "table" and type(read[name]) == "table" and read[name] or {} end

local kept = {goals = {}, times = {}, driver = {}}
for race, goals in pairs(part "goals") do if type(goals) == "string" and goals:find "^[01][01][01]$" then kept.goals[race] = goals end end
for what, time in pairs(part "times") do if type(time) == "number" and time > 0 then kept.times[what] = time end end
-- On a full disk they hold until the end; the program itself tells why.
local function keep() pcall(CacheDataHelper.SaveCacheData, me, "records", json.encode(kept)) end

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

-- ---- times in seconds ----

function Records.Best(what) return kept.times[what] end
-- Whether it is the best one now.
function Records.Beat(what, time)
  if time <= 0 or time >= (kept.times[what] or math.huge) then return false end
  kept.times[what] = time
  keep()
  return true
end
function Records.Clock(seconds) return string.format("%d:%06.3f", math.floor(seconds / 60), seconds % 60) end

-- ---- the driver's name ----

function Records.Rename(name)
  name = name:gsub("[%c<>]", ""):match "^%s*(.-)%s*$"
  if name == "" then return end
  RzLuaData.strUserName, kept.driver.name = name, name
  keep()
end
if type(part("driver").name) == "string" then Records.Rename(part("driver").name) end
