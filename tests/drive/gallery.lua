-- Everything that can be seen and touched, page by page.
open("gallery")
local pages = "Canvas/Pages/"
waitFor(pages .. "Widgets")
picture("gallery-widgets")

tap(pages .. "Widgets/Card/Push")
local answer = SceneObject.Find(pages .. "Widgets/Card/Answer"):GetComponent("Text")
expectEqual(answer.text, "Thank you!")

local volume = SceneObject.Find(pages .. "Widgets/Card/Volume"):GetComponent("Slider")
drag(pages .. "Widgets/Card/Volume", 0.7, 0.5, 1, 0.5)
expectEqual(volume.value, 1)
expectEqual(answer.text, "1")

local tick = SceneObject.Find(pages .. "Widgets/Card/Tick"):GetComponent("Toggle")
tap(pages .. "Widgets/Card/Tick")
expectEqual(tick.isOn, false)

tap(pages .. "Widgets/Card/Field")
typeText("赛车手 7") frames(1)
expectEqual(SceneObject.Find(pages .. "Widgets/Card/Field"):GetComponent("InputField").text, "赛车手 7")
picture("gallery-widgets-used")

tap("Canvas/Tabs/Texts")
expect(not SceneObject.Find(pages .. "Widgets"), "the first page is hidden")
picture("gallery-texts")

tap("Canvas/Tabs/World")
wait(1.5)
picture("gallery-world")

tap("Canvas/Tabs/Looks")
wait(1.2)
picture("gallery-looks")
local function callsWith(kart, field, value)
  for _, part in ipairs {"Body", "Driver", "LF", "RF", "LB", "RB"} do
    SceneObject.Find("Looks/Karts/" .. kart .. "/" .. part):GetComponent("MeshRenderer")[field] = value
  end
  return costOfPicture().calls
end
local calls = costOfPicture().calls
expectEqual(callsWith("Plain", "blend", Color(1, 0, 0, 0.5)), calls, "calls when another kart is hit")
-- It shows through the first one, so each of its six parts is drawn by itself: its depth, and then its colours.
expectEqual(callsWith("Tinted", "tint", Color(1, 1, 1, 0.5)), calls + 12, "calls when a second kart fades")

tap("Canvas/Tabs/Motion")
local function passed(gate) return SceneObject.Find(gate):GetComponent("GateCounter").passed end
local arm = SceneObject.Find("Motion/Greeter/Body/ArmRight").transform
tap(pages .. "Motion/Wave")
wait(0.7)
expect(arm.localEulerAngles.z > 90, "the figure waves")
picture("gallery-motion")
wait(1.6)
expectEqual(passed("Motion/Shots/ShotGate"), 1, "one ball at 100 m/s")
frameRate(20)
wait(8)
frameRate(60)
expectEqual(passed("Motion/Shots/ShotGate"), 5, "balls, also where few pictures are drawn")
expectEqual(passed("Motion/WalkGate"), 2, "rounds of the walker")
expect(arm.localEulerAngles.z < 1, "its arm has come to rest")
local helper = SceneObject.Find("Motion/Greeter"):AddComponent "AnimationEventHelper"
helper:PlayStateName "Wave" wait(0.5)
expect(arm.localEulerAngles.z > 90, "it waves for a script")
helper:ResetAnimator() frames(2)
expect(arm.localEulerAngles.z < 1, "and stands again as it did before")

tap("Canvas/Tabs/List")
local rows = SceneObject.Find(pages .. "List/Card/View/Rows").transform
local before = rows.anchoredPosition.y
drag(pages .. "List/Card/View", 0.5, 0.2, 0.5, 0.9)
expect(rows.anchoredPosition.y > before + 300, "the list has moved with the finger")
picture("gallery-list")

tap("Canvas/Tabs/Fingers")
local left, right = pages .. "Fingers/Card/Left", pages .. "Fingers/Card/Right"
local a, b = SceneObject.Find(left), SceneObject.Find(right)
for i = 0, 10 do
  touch(left, 1, 0.2 + i * 0.06, 0.5)
  touch(right, 2, 0.8 - i * 0.06, 0.5)
  frames(1)
end
picture("gallery-fingers")
lift(1) lift(2)
expect(a:GetComponent("Slider").value > 0.75 and b:GetComponent("Slider").value < 0.25, "both sliders followed their own finger")

-- Two fingers drag at once; `moves` has for each its object and where it goes, as for `drag`.
local function dragBoth(moves, count)
  for i = 0, count or 12 do
    for finger, m in ipairs(moves) do
      touch(m[1], finger, m[2] + (m[4] - m[2]) * i / (count or 12), m[3] + (m[5] - m[3]) * i / (count or 12))
    end
    frames(1)
  end
  for finger in ipairs(moves) do lift(finger) end
end
local function part(path, component) return SceneObject.Find(path):GetComponent(component) end

tap("Canvas/Tabs/Chat")
wait(0.2)
local chat = pages .. "Chat/"
picture("gallery-chat")
local lines = SceneObject.Find(chat .. "Card/View/Lines").transform
expect(lines:Child(3).sizeDelta.x > lines:Child(0).sizeDelta.x, "bubbles are as wide as what they say")
drag(chat .. "Card/View", 0.5, 0.2, 0.5, 0.8)
expect(lines.anchoredPosition.y > 200, "the chat has moved with the finger")
tap(chat .. "Field")
typeText("加油！🏁🏆 👍") frames(4)
expect(SceneObject.Find(chat .. "Bubble").transform.sizeDelta.x > 250, "the bubble grows with what is typed")
local before = lines.anchoredPosition.y
dragBoth {{chat .. "Card/View", 0.3, 0.2, 0.3, 0.5}, {chat .. "Card/View", 0.7, 0.2, 0.7, 0.5}}
expect(lines.anchoredPosition.y > before + 150, "two fingers move it too")
picture("gallery-chat-used")

tap("Canvas/Tabs/Guide")
local guide = pages .. "Guide/"
local last = part(guide .. "Last", "Text")
tap(guide .. "Begin")
frames(2)
local garage = SceneObject.Find(guide .. "Garage")
local plain = garage.transform.localScale.x
touch(guide .. "Garage") frames(3)
expect(garage.transform.localScale.x < plain, "the lit button gives way to the finger")
picture("gallery-guide")
touch(guide .. "Friends", 1) frames(2)
lift(1)
expectEqual(last.text, "", "what lies in the dark")
lift()
expectEqual(last.text, "Garage")
tap(guide .. "Courses") tap(guide .. "Friends")
expectEqual(last.text, "Friends")
expect(not SceneObject.Find(guide .. "Dark"), "the tour is over")
picture("gallery-guide-over")

tap("Canvas/Tabs/Pages")
wait(0.3)
local snap = pages .. "Pages/"
local view, turner = part(snap .. "View", "ScrollRect"), part(snap .. "View", "ScrollPage")
drag(snap .. "View", 0.7, 0.5, 0.4, 0.5) wait(1.5)
expectEqual(turner.CurrentPageIndex, 1)
dragBoth {{snap .. "View", 0.8, 0.3, 0.5, 0.3}, {snap .. "View", 0.9, 0.7, 0.6, 0.7}} wait(1.5)
expectEqual(turner.CurrentPageIndex, 2)
expect(math.abs(view.normalizedPosition.x - 0.5) < 0.005, "no page rests between two")
expectEqual(SceneObject.Find(snap .. "Dots").transform.childCount, 6, "a dot for each page beside the hidden one")
local star = SceneObject.Find(snap .. "Pinch/Star").transform
dragBoth {{snap .. "Pinch", 0.45, 0.5, 0.3, 0.5}, {snap .. "Pinch", 0.55, 0.5, 0.7, 0.5}}
expect(star.localScale.x > 1.3, "two fingers make the star larger")
local size = star.localScale.x
drag(snap .. "Pinch", 0.3, 0.5, 0.7, 0.5)
expectEqual(star.localScale.x, size, "one does not")
picture("gallery-pages")

tap("Canvas/Tabs/Cards")
wait(0.5)
local cards = part(pages .. "Cards/View", "CScaleScrollView")
picture("gallery-cards")
drag(pages .. "Cards/View", 0.8, 0.5, 0.3, 0.5) wait(1)
expectEqual(cards.currentIdx, 11, "the card in front at the end of the row")
local front = cards.currentIdx
dragBoth {{pages .. "Cards/View", 0.08, 0.6, 0.4, 0.6}, {pages .. "Cards/View", 0.15, 0.4, 0.47, 0.4}} wait(1)
expect(cards.currentIdx < front, "and one before it again")
picture("gallery-cards-moved")

tap("Canvas/Tabs/Grid")
wait(0.2)
local rows = SceneObject.Find(pages .. "Grid/Card/View/Rows").transform
drag(pages .. "Grid/Card/View", 0.5, 0.1, 0.5, 0.9) wait(1)
expect(rows.anchoredPosition.y > 400, "the grid has moved with the finger")
dragBoth {{pages .. "Grid/Card/View", 0.3, 0.1, 0.3, 0.5}, {pages .. "Grid/Card/View", 0.7, 0.1, 0.7, 0.5}}
wait(3)  -- a touch only stops a gliding list
expect(rows.childCount <= 10, "no more than the window and two rows are alive")
tap(pages .. "Grid/Card/View")
expect(part(pages .. "Grid/Chosen", "Text").text ~= "Driver 1", "a row is chosen")
picture("gallery-grid")

tap("Canvas/Tabs/Fades")
wait(0.4)
picture("gallery-fades")
wait(1)
local fades = pages .. "Fades/"
expect(not SceneObject.Find(fades .. "Leaving"), "what has faded away is hidden")
local gear = SceneObject.Find(fades .. "Arriving").transform
expectEqual(gear.localScale.x, 1)
tap(fades .. "PlayArriving")
expect(gear.localScale.x < 0.5, "it arrives anew")
wait(1)
touch(fades .. "PlayLeaving", 1) touch(fades .. "PlayArriving", 2) frames(2) lift(1) lift(2)
expect(SceneObject.Find(fades .. "Leaving") and gear.localScale.x < 0.5, "both buttons play")

tap("Canvas/Tabs/Moves")
local moves = pages .. "Moves/"
local moving = SceneObject.Find(moves .. "Star").transform
local function play(way, seconds, check)
  tap(moves .. way) wait(seconds)
  expect(check(), way)
end
play("Move", 1, function() return moving.anchoredPosition.x > 400 end)
play("Turn", 0.4, function() return math.abs(moving.localEulerAngles.z - 180) < 60 end)
picture("gallery-moves")
play("Bounce", 0.25, function() return moving.localScale.x > 1.2 end)
touch(moves .. "Shake", 1) touch(moves .. "Move", 2) frames(2) lift(1) wait(0.05)
expect(moving.localScale.x == 1 and moving.localEulerAngles.z ~= 0, "the next way begins from where it was")
lift(2) wait(1)
expect(moving.anchoredPosition.x < -400, "the last one wins")

tap("Canvas/Tabs/Photo")
wait(0.5)
local photo = pages .. "Photo/"
-- What a PNG file says of its size.
local function sizeOf(path)
  local file = assert(io.open(path, "rb"), "no picture " .. path)
  local head = file:read(24)
  file:close()
  expectEqual(head:sub(2, 4), "PNG")
  local function number(at) return head:byte(at) * 256 + head:byte(at + 1) end
  return number(19) .. " x " .. number(23)
end
touch(photo .. "Keep", 1) touch(photo .. "Take", 2) frames(2) lift(1) lift(2)
expectEqual(part(photo .. "Told", "Text").text, "There is no picture yet.")
waitFor(photo .. "Card/Photo")
local saved = ScreenShot.Instance.SavePath
expectEqual(sizeOf(saved), "1280 x 720")
picture("gallery-photo")
tap(photo .. "Keep")
expectEqual(sizeOf(os.getenv "XDG_PICTURES_DIR" .. "/Rondel/" .. saved:match "[^/]+$"), "1280 x 720")
-- Without the card.
ScreenShot.Instance:RenderByCameras {part("Eye", "Camera")}
picture("gallery-photo-plain")

tap("Canvas/Tabs/Atlas")
waitFor(pages .. "Atlas/Shown/Bubble1")
frames(1)
local rolling = part(pages .. "Atlas/Shown/Bubble2/Face", "Image")
local first = rolling.sprite
expect(first, "a face out of the atlas")
picture("gallery-atlas")
wait(0.25)
expect(rolling.sprite ~= first, "it moves")

tap("Canvas/Tabs/Panel")
wait(0.5)
tap(pages .. "Panel/Open")
local shown = "WelcomePanel/welcome/Paper"
waitFor(shown)
picture("gallery-panel")
touch(shown .. "/Text", 1) touch(shown .. "/Close", 2) frames(2) lift(1) lift(2)
expect(not SceneObject.Find "WelcomePanel", "the panel is closed")

-- Films run on real time: the game stands still meanwhile.
tap("Canvas/Tabs/Films")
Time.timeScale = 0
local films = pages .. "Films/"
local film, lesson = part(films .. "Intro", "FilmPlayer"), part(films .. "Lesson", "FilmPlayer")
waitUntil("both films can play", function() return film.canPlay and lesson.canPlay end, 2)
touch(films .. "Play", 1) touch(films .. "GoOn", 2) frames(2) lift(1) lift(2)
wait(3)
expect(math.abs(film.currentTimeMs - 3000) < 100, "the film keeps time")
picture("gallery-films")
expectEqual(part(films .. "Told", "Text").text, "Steered")
expect(math.abs(lesson.currentTimeMs - 1900) < 40 and not lesson.isPlaying, "the lesson waits at its first stop")
tap(films .. "Pause")
local paused = film.currentTimeMs
tap(films .. "GoOn")
wait(2.5)
expectEqual(film.currentTimeMs, paused)
expectEqual(part(films .. "Told", "Text").text, "Drifted")
tap(films .. "GoOn")
wait(1.9) expect(lesson.isPlaying, "the lesson goes on to its end")
wait(0.3) expectEqual(part(films .. "Told", "Text").text, "end")
tap(films .. "Rewind")
expectEqual(film.currentTimeMs, 0)
picture("gallery-films-end")
Time.timeScale = 1
expectNoErrors()
