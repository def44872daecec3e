-- build/release/bin/drive tools/bench/an_hour.lua: an hour of races of eight, as fast as the machine goes. Tells what each one
-- takes, and fails when the last ones take more than the first.
local main, result = "GameRootView/Main/UIRoot/MainPanel/", "TrackRoot/InGameUI/ResultView"
open("launch")
waitFor(main .. "TitleView", 30)
drawWithoutDriver()

local firstOffered, offered, threeLaps = 10, 36, 3  -- sections of the race menu; those of three laps come by threes
local played, races = 0, {}
while played < 3600 do
  local number = #races
  local section = firstOffered + (number * 9 + threeLaps + number % 3) % offered
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor("Intro", 30) waitGone("Intro")
  letComputerDrive()
  local before, count = spent(), 0
  waitUntil("the race is over", function() count = count + 1 return SceneObject.Find(result) end, 600)
  local after = spent()
  local race = {section = section, milliseconds = (after.thread - before.thread) / count * 1000, megabytes = after.megabytes}
  races[number + 1], played = race, played + count / 60
  print(("race %2d  section %2d  %4.0f s  %.3f ms a frame  %.0f MB"):format(number + 1, section, count / 60, race.milliseconds, race.megabytes))
  tap(result .. "/Next/Menu")
  waitFor(main .. "TitleView", 30)
end

-- Both courses and both kinds of race have been seen by then.
local function most(from, field)
  local value = 0
  for i = from, from + 3 do value = math.max(value, races[i][field]) end
  return value
end
local last = #races - 3
expect(most(last, "megabytes") < most(1, "megabytes") * 1.05, "the last races take no more memory than the first")
expect(most(last, "milliseconds") < most(1, "milliseconds") * 1.25, "the last races take no more time than the first")
expectNoErrors()
