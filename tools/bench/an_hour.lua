-- build/release/bin/drive tools/bench/an_hour.lua: an hour of races of eight, as fast as the machine goes: on all courses, with items
-- and without, twice. Tells what each one takes, and fails when the second round takes more than the first.
local main, result = "GameRootView/Main/UIRoot/MainPanel/", "TrackRoot/InGameUI/ResultView"
open("launch")
waitFor(main .. "TitleView", 30)
drawWithoutDriver()

local first, round, threeLaps = 15, 12, 3  -- the race menu's sections: nine for each course and kind, those of three laps by threes
local races = {}
for number = 0, round * 2 - 1 do
  local section = first + number % round * 9 + threeLaps + number % 3
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor("Intro", 30) waitGone("Intro")
  letComputerDrive()
  local before, count = spent(), 0
  waitUntil("the race is over", function() count = count + 1 return SceneObject.Find(result) end, 600)
  local after = spent()
  local race = {milliseconds = (after.thread - before.thread) / count * 1000, megabytes = after.megabytes}
  races[number + 1] = race
  print(("race %2d  section %2d  %4.0f s  %.3f ms a frame  %.0f MB"):format(number + 1, section, count / 60,
    race.milliseconds, race.megabytes))
  tap(result .. "/Next/Menu")
  waitFor(main .. "TitleView", 30)
end

local function most(from, field)
  local value = 0
  for i = from, from + round - 1 do value = math.max(value, races[i][field]) end
  return value
end
expect(most(round + 1, "megabytes") < most(1, "megabytes") * 1.05, "the second round takes no more memory than the first")
expect(most(round + 1, "milliseconds") < most(1, "milliseconds") * 1.25, "the second round takes no more time than the first")
expectNoErrors()
