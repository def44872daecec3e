-- The developers' console in the workshop: what its commands ask for, and what they do.
open("workshop")
waitUntil("the console wakes", function() return GMCmdGroup.GM end)
frames(3)

local function tapAt(x, y)
  step("tap at " .. x .. ", " .. y)
  setFinger(0, true, Vector2(x, 720 - y)) frames(2)
  setFinger(0, false, Vector2(x, 720 - y)) frames(2)
end
-- Buttons of the four columns, counted from 0.
local function group(i) tapAt(75, 95 + i * 60) end
local function command(i) tapAt(227, 45 + i * 60) end
local function field(i) tapAt(490, 35 + i * 30) end
local function confirm(fields) tapAt(350, 45 + fields * 30) end
local function stage() return SceneObject.Find("Stage").transform end
local function answer() return SceneObject.Find("Canvas/Answer"):GetComponent("Text").text end

step "a model comes to the stage"
command(0)
confirm(1)
waitUntil("it is there", function() return stage().childCount == 1 end)
frames(2)
picture("workshop-model")

step "only numbers turn it"
command(1)
field(0)
typeText("x") frames(1)
confirm(1)
expectEqual(stage().localEulerAngles.y, 0)
picture("workshop-refused")
field(0)
press "backspace"
confirm(1)
expect(math.abs(stage().localEulerAngles.y - 30) < 0.01, "it has turned")

step "it goes"
command(2)
frames(2)
expectEqual(stage().childCount, 0)

step "the memory"
group(1)
command(0)
expect(answer():find "UsedHeapSize:%d", "figures")
command(1)
picture("workshop-memory")

step "closed, a tap goes to what lies below"
tapAt(75, 25)
expect(not GMCmdGroup.GM.enabled, "closed")
tap("Canvas/Console")
expect(GMCmdGroup.GM.enabled, "and open again")
expectNoErrors()
