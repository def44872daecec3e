-- What the career brings stays: a chapter is driven with the keys alone, the program killed, its file damaged, and all is there
-- after a new start. A course's record gives way only to a better one.
local main, result = "GameRootView/Main/UIRoot/MainPanel/", "TrackRoot/InGameUI/ResultView"
local race = main .. "RaceView/"
local function text(path) return SceneObject.Find(path):GetComponent("Text").text end

step "the chapter, until it is killed"
local here, data = debug.getinfo(1, "S").source:match "^@(.*)/", persistentFolder():match "^(.*)/data"
local killed = 256 * (128 + 9)
expectEqual(os.execute(("/proc/$PPID/exe '%s/parts/chapter.lua' --data '%s'"):format(here, data)), killed, "the chapter's end")

-- One of its files is damaged, too, and the other one holds a time that no clock shows. Every race of the chapter has a star there.
local function cache(name, mode) return io.open(data .. "/data/player_data_cache/1/" .. name .. ".txt", mode) end
local file = cache("records", "r+")
file:seek("set", 9) file:write "?" file:close()
file = cache "records_copy"
local endless, found = file:read "*a":gsub('"times":{', '%0"endless":1e999,')
file:close()
expectEqual(found, 1, "the copy's times")
file = cache("records_copy", "w")
file:write((endless:gsub('"000"', '"100"'))) file:close()

open "launch"
waitFor(main .. "TitleView", 30) wait(1)
local stars = text(main .. "TitleView/Buttons/Career/Stars")
expect(tonumber(stars:match "^%d+") >= 2, "stars that open the chapter, not " .. stars)
press "return" press "return"
waitFor(main .. "CareerView") wait(1)
picture "career"
expectEqual(text(main .. "CareerView/Stars/Text"), stars, "the stars on the road")
expect(not SceneObject.Find(main .. "CareerView/Road/Cells/Race1"), "it opens where the next race is")
tap(main .. "CareerView/Chapters/Chips/1")
expect(SceneObject.Find(main .. "CareerView/Road/Cells/Race1/Card/Goal1/Got"), "the first race has its star")
expect(tonumber(text(main .. "CareerView/Purse/Coins/Text")) >= 50 * stars:match "^%d+", "each star has brought coins")
press "escape"
waitFor(main .. "TitleView") wait(1)

-- One lap, begun some seconds late; answers what the menu calls the best one afterwards.
local function lap(late)
  tap(race .. "Plan/Start")
  waitFor("TrackRoot/InGameUI/HUD/NomalPanel", 60)
  wait(5 + late)
  letComputerDrive()
  waitFor(result, 120) wait(1)
  local isRecord = SceneObject.Find(result .. "/Cards/Own/Record") ~= nil
  tap(result .. "/Next/Menu")
  waitFor(race .. "Plan/Start", 30) wait(1)
  return text(race .. "Courses/Cells/Track0/Best/Text"), isRecord
end
tap(main .. "TitleView/Buttons/Race")
waitFor(race .. "Courses/Cells/Track0") wait(1)
tap(race .. "Plan/Kind/Chips/2")  -- items could cost the fast lap more than the late start costs the others
tap(race .. "Plan/Laps/Chips/1") tap(race .. "Plan/Rivals/Chips/1")
lap(20)
local best, isRecord = lap(0)
expect(isRecord, "the better time is a record")
local still, isAnother = lap(20)
expectEqual(still, best, "the record after a slow lap")
expect(not isAnother, "a slow lap is no record")
expectNoErrors()
