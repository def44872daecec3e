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
