-- The words of a drive script. Each one is a step: the last step is printed when the script fails.

function step(text) setStep(text) end

-- Lets n frames pass.
function frames(n) for _ = 1, n or 1 do coroutine.yield() end end

local rate = 60
-- From now on so many frames are a second of game time.
function frameRate(framesPerSecond) rate = framesPerSecond setFrameTime(1 / rate) end
-- As if somebody had pulled at the window's corner.
function windowSize(width, height) step("window " .. width .. " x " .. height) setWindow(width, height) frames(2) end

-- Lets this much game time pass.
function wait(seconds)
  step("wait " .. seconds)
  for _ = 1, math.ceil(seconds * rate) do coroutine.yield() end
end

-- Until the function answers something true; returns it.
function waitUntil(what, condition, limit)
  step("wait until " .. what)
  for _ = 1, math.ceil((limit or 20) * rate) do
    local result = condition()
    if result then return result end
    coroutine.yield()
  end
  error("never happened: " .. what, 0)
end

-- Until an active object of this path exists; returns it.
function waitFor(path, limit) return waitUntil(path .. " shows", function() return SceneObject.Find(path) end, limit) end
function waitGone(path, limit) return waitUntil(path .. " is gone", function() return not SceneObject.Find(path) end, limit) end

function expect(condition, text) if not condition then error("expected: " .. text, 2) end end
function expectEqual(actual, expected, text)
  if actual ~= expected then error((text or "value") .. ": expected " .. tostring(expected) .. ", got " .. tostring(actual), 2) end
end
-- Errors and exceptions that the program has reported so far.
function expectNoErrors() local all = reportedErrors() if all ~= "" then error("the program reported:\n" .. all, 2) end end

-- The present picture, beside those of the other tests.
function picture(name) step("picture " .. name) frames(1) savePicture(name) end

local function objectAt(path)
  return SceneObject.Find(path) or error("nothing at " .. path, 3)
end
-- Puts a finger on an object of a canvas, or moves it there, and leaves it: on its middle, or on another part of it (0 to
-- 1 in both directions). Several fingers (0, 1, ...) can lie at once.
local places = {}
function touch(path, finger, x, y)
  local object = objectAt(path)
  places[finger or 0] = x and pointOn(object, x, y) or pointOn(object)
  setFinger(finger or 0, true, places[finger or 0])
end
function lift(finger) setFinger(finger or 0, false, places[finger or 0]) frames(2) end
-- A short touch.
function tap(path, finger)
  step("tap " .. path)
  touch(path, finger) frames(2)
  lift(finger)
end
-- Moves a finger from one part of an object to another.
function drag(path, fromX, fromY, toX, toY, finger, count)
  step("drag " .. path)
  local n = count or 12
  for i = 0, n do touch(path, finger, fromX + (toX - fromX) * i / n, fromY + (toY - fromY) * i / n) frames(1) end
  lift(finger)
end
function press(key) step("press " .. key) setKey(key, true) frames(2) setKey(key, false) frames(1) end

-- ---- races ----

-- Starts the program where it does not run yet, and opens a course in place of its menu.
function openCourse(name)
  if not (SceneObject and SceneObject.Find("GameRootView")) then
    open("launch")
    waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
    waitGone("GameRootView/Main/LoadingRoot")
    SceneObject.Find("GameRootView/Main/UIRoot"):SetActive(false)
  end
  openScene(name)
  waitFor(name)
end

-- Puts something on the course: metres from the start and to the right of the middle, or what else `o` says: metres `up`,
-- degrees of `yaw` and `pitch`, and the `road`, where it is not the lap.
function put(object, along, right, o)
  o = o or {}
  local points, it = SceneObject.Find("Way/Road" .. (o.road or 0)).transform, object.transform
  it:SetParent(points:Child(math.floor(along / 4) % points.childCount), false)
  it.localPosition, it.localEulerAngles = Vector3(right, o.up or 0, along % 4), Vector3(o.pitch or 0, o.yaw or 0, 0)
end

-- Moves a kart as a race does: degrees of `steer`, `roll` and `tip`, the name of a state that its driver is to `play`, and
-- the effects that are to wake: pose(kart, {steer = 20, play = "Win", "Nitro"}).
function pose(kart, o)
  local steer = o.steer or 0
  local function at(path) return kart.transform:Find(path) end
  local function turn(path, x, y, z) at("Chassis/Suspension/" .. path).localEulerAngles = Vector3(x, y, z) end
  turn("WheelLF", 0, steer, 0) turn("WheelRF", 0, steer, 0)
  turn("Body", o.tip or 0, 0, o.roll or 0) turn("Body/RotSteerRoot/RotSteerWheel", 0, 0, steer * 2)
  local driver = Component.ObjectOf(at "Chassis/Suspension/Body/RoleMount/Driver"):GetComponent("Animator")
  driver:SetFloat("turn", math.max(-1, math.min(1, steer / 22)))
  driver:SetInteger("remain", o.play == "HoldItem" and 1 or 0)
  driver:Play(o.play or "Idle")
  for _, name in ipairs {"Nitro", "Smoke", "BlueSparks", "RedSparks"} do Component.ObjectOf(at(name)):SetActive(false) end
  for _, name in ipairs(o) do Component.ObjectOf(at(name)):SetActive(true) end
end

-- As soon as a race has been introduced: touches away what drivers say before some of them.
function hearStory()
  local words = "StoryRoot/Story_Common/Lines/Dialogs"
  waitUntil("drivers talk, or the race begins", function()
    return SceneObject.Find(words) or SceneObject.Find "TrackRoot/InGameUI/HUD/NomalPanel"
  end)
  while SceneObject.Find(words) do
    wait(0.7)
    local lines = SceneObject.Find(words).transform
    for i = 0, lines.childCount - 1 do
      local line = Component.ObjectOf(lines:Child(i))
      if line.activeSelf then tap(words .. "/" .. line.name .. "/Touch") break end
    end
  end
end

-- From the menu into a race, until its introduction is over; the computer drives for the player.
function startRace(section)
  LuaSystem.GhostBattle.StartInstanceGame(section)
  waitFor("Intro", 30) waitGone("Intro")
  hearStory()
  wait(1)
  letComputerDrive()
end

-- ---- a driver who has eyes and hands, and nothing else ----

-- The middle of a course's road, every few metres. It is the same in the rain.
local folder = debug.getinfo(1, "S").source:match "^@(.*)/"
local function middleOf(course)
  local bends, road = {}, {}
  for line in io.lines(folder .. "/../../content/tracks/" .. course:gsub("_rain$", "") .. ".track") do
    local x, z = line:match "^at%s+(%S+)%s+(%S+)"
    if x then bends[#bends + 1] = {x = tonumber(x), z = tonumber(z)} end
  end
  local function bend(i) return bends[(i - 1) % #bends + 1] end
  for i = 1, #bends do
    local a, b, c, d = bend(i - 1), bend(i), bend(i + 1), bend(i + 2)
    for step = 0, 11 do
      local t = step / 12
      local function between(axis)
        local a, b, c, d = a[axis], b[axis], c[axis], d[axis]
        return b + t / 2 * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))
      end
      road[#road + 1] = {x = between "x", z = between "z"}
    end
  end
  return road
end

-- Drives the player's kart round a course until `isDone`. `steer` hears which way the hands want to go: -1, 0 or 1.
function driveByHand(course, steer, isDone, limit)
  local road, kart, at, last = middleOf(course), playersKart().transform.parent, 1, 0
  waitUntil("the race by hand is over", function()
    if isDone() then return true end
    local here, yaw = kart.position, kart.localEulerAngles.y
    local function away(i) local point = road[(i - 1) % #road + 1] return point.x - here.x, point.z - here.z end
    local function distance(i) local x, z = away(i) return x * x + z * z end
    while distance(at + 1) < distance(at) or distance(at) < 16 ^ 2 do at = at + 1 end
    local x, z = away(at)
    local turn = (math.deg(math.atan2(x, z)) - yaw + 540) % 360 - 180
    local want = turn > 3 and 1 or turn < -3 and -1 or 0
    if want ~= last then steer(want) end
    last = want
  end, limit or 400)
  steer(0)
end

local result = "TrackRoot/InGameUI/ResultView"
-- A whole race by hand, until its result shows everybody's time.
function raceByHand(course, steer, racers)
  waitFor("Intro", 30) waitGone("Intro")
  driveByHand(course, steer, function() return SceneObject.Find(result) end)
  waitUntil("everybody is home", function()
    local rows = SceneObject.Find(result .. "/Cards/Ranks/Rows").transform
    if rows.childCount < racers then return false end
    for i = 0, racers - 1 do
      if not Component.ObjectOf(rows:Child(i):Find("Time")):GetComponent("Text").text:find "%d" then return false end
    end
    return true
  end, 60)
  wait(0.8)  -- before that the result takes no touch
end
