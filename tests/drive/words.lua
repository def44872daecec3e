-- The words of a drive script. Each one is a step: the last step is printed when the script fails.

function step(text) setStep(text) end

-- Lets n frames pass.
function frames(n) for _ = 1, n or 1 do coroutine.yield() end end

-- Lets this much game time pass.
function wait(seconds)
  step("wait " .. seconds)
  for _ = 1, math.ceil(seconds * 60) do coroutine.yield() end
end

-- Until the function answers something true; returns it.
function waitUntil(what, condition, limit)
  step("wait until " .. what)
  for _ = 1, math.ceil((limit or 20) * 60) do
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
-- A short touch of an object on a canvas.
function tap(path)
  step("tap " .. path)
  local point = pointOn(objectAt(path))
  setFinger(0, true, point) frames(2)
  setFinger(0, false, point) frames(2)
end
-- Moves a finger over an object, from one part of it to another (0 to 1 in both directions).
function drag(path, fromX, fromY, toX, toY, finger, count)
  step("drag " .. path)
  local object, n = objectAt(path), count or 12
  for i = 0, n do
    setFinger(finger or 0, true, pointOn(object, fromX + (toX - fromX) * i / n, fromY + (toY - fromY) * i / n)) frames(1)
  end
  setFinger(finger or 0, false, pointOn(object, toX, toY)) frames(2)
end
function press(key) step("press " .. key) setKey(key, true) frames(2) setKey(key, false) frames(1) end
