-- The developers' console in the workshop: its commands fetch content file by file from a server, show it, park it and
-- drop it, until nothing of it is left in memory.
local server = assert(require("socket.core").tcp())
assert(server:bind("127.0.0.1", 0))
assert(server:listen(8))
server:settimeout(0)
local _, port = server:getsockname()

local function serve()
  local peer = server:accept()
  if not peer then return end
  peer:settimeout(2)
  local path = peer:receive("*l"):match "^GET /([^ ?]*)":gsub("%.%d+%.VERSION$", "")
  while (peer:receive("*l") or "") ~= "" do end
  local file = io.open(contentFolder() .. "/" .. path, "rb")
  local body = file and file:read "*a" or ""
  if file then file:close() end
  local answer, sent = "HTTP/1.1 " .. (file and "200 OK" or "404 Not Found") .. "\r\nConnection: close\r\nContent-Length: " .. #body
    .. "\r\n\r\n" .. body, 0
  while sent and sent < #answer do sent = peer:send(answer, sent + 1) end
  peer:close()
end
local function served(what, condition)
  return waitUntil(what, function() serve() return condition() end, 600)
end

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
local function choice(i) tapAt(680, 45 + i * 60) end
local function field(i, text)
  tapAt(490, 35 + i * 30)
  typeText(("\b"):rep(80) .. text) frames(1)
end
local function confirm(fields) tapAt(350, 45 + fields * 30) end
local function child(path) return SceneObject.Find(path).transform:Child(0) end
local function answer() return SceneObject.Find("Canvas/Answer"):GetComponent("Text").text end

step "without a list there is nothing to show, and it says so"
command(1) confirm(2)
expect(answer():find "Use a list first", answer())

step "the list comes from the server"
local address = "http://127.0.0.1:" .. port .. "/"
local function useList(folder)
  command(0)
  SceneObject.Find("Canvas/Answer"):GetComponent("Text").text = ""
  field(0, address .. folder)
  confirm(1)
  served("an answer", function() return answer() ~= "" end)
  expectEqual(answer(), "Files come from\n" .. address)
end
useList ""

local function showEachKind()
  group(0) command(1)
  -- In the order of the console's list.
  for i, sample in ipairs {{"hop"}, {"toy/cup/dots", "Stage"}, {"ac_1"}, {"yard_tree", "Stage"}, {"yard"}, {"yard-sun.lm", "Canvas/Shown"},
    {"ui_card", "Canvas/Shown"}} do
    tapAt(490, 35)
    choice(i - 1)
    field(1, sample[1])
    confirm(2)
    served(sample[1] .. " is shown", function() return answer() == sample[1] or answer():find "There is no" end)
    expectEqual(answer(), sample[1])
    if sample[2] then expect(child(sample[2]), sample[1] .. " has its place") end
    picture("workshop-" .. i)
  end
end

local function parkOne()
  group(0) command(1)
  tapAt(490, 35) choice(3)
  field(1, "yard_crate") confirm(2)
  served("a crate is shown", function() return answer() == "yard_crate" end)
  frames(2)
  local thing = Component.ObjectOf(child "Stage")
  group(1) command(1)
  expect(not thing.activeInHierarchy, "what is parked is out of sight")
  command(2)
  expect(thing.activeInHierarchy, "and comes back to the stage")
end

-- How many objects there are once all is dropped.
local function drop()
  group(0) command(2)
  group(2)
  for _ = 1, 3 do command(2) wait(0.2) collectgarbage() end
  return MemoryProfile.GetMemoryInfo().count
end

step "each kind is shown, and nothing of it stays"
local left = {}
for round = 1, 2 do
  showEachKind()
  useList "nowhere/"
  expectEqual(SceneObject.Find("yard").transform.position.y, 0, "without another list all stays: the yard is at")
  parkOne()
  left[round] = drop()
end
expectEqual(left[2], left[1], "objects in memory")
command(1)
picture("workshop-dropped")

step "only numbers turn the stage"
group(1) command(0)
field(0, "30x")
confirm(1)
expectEqual(SceneObject.Find("Stage").transform.localEulerAngles.y, 0)
picture("workshop-refused")
field(0, "30")
confirm(1)
expect(math.abs(SceneObject.Find("Stage").transform.localEulerAngles.y - 30) < 0.01, "it has turned")

step "where the console was, a tap goes to what lies below"
tapAt(75, 25)
expect(not GMCmdGroup.GM.enabled, "closed")
tap("Canvas/Console")
expect(GMCmdGroup.GM.enabled, "and open again")
expectNoErrors()
