-- A chat with the partner who is always there: what is said comes back, also after a while away, until he is blocked. Then a
-- square code is drawn, saved and read.
local menu = "GameRootView/Main/UIRoot/MainPanel/"
local chat = menu .. "OnlineView/Chat/"
open("launch")
waitFor(menu .. "TitleView", 30) wait(1)
tap(menu .. "TitleView/Buttons/Online")
waitFor(menu .. "OnlineView/Line/SignIn") wait(0.5)
expect(not SceneObject.Find(chat), "nobody to write to yet")
tap(menu .. "OnlineView/Line/SignIn")
waitFor(chat .. "Talk", 10)

local function text(path) return SceneObject.Find(path):GetComponent("Text").text end
local function lines() return SceneObject.Find(chat .. "Talk/View/Lines").transform end
local function line(i) return Component.ObjectOf(lines():Child(i):Find "Bubble/Text"):GetComponent("Text").text end
local function lineCount(count) waitUntil(count .. " lines", function() return lines().childCount == count end, 3) end

tap(chat .. "Talk/Field")
typeText("Ready? 🏁") frames(1)
tap(chat .. "Talk/Send")
lineCount(2)
expectEqual(line(1), "Ready? 🏁")
-- By keys: return sends, and the next line can be written at once. What looks like markup is none.
tap(chat .. "Talk/Field")
typeText("<size=99>BIG</size> <3 " .. ("long "):rep(30)) frames(1)
press("return")
lineCount(4)
typeText("Again, 王八蛋") frames(1)
press("return")
lineCount(6)
expectEqual(line(5), "Again, ***", "what nobody wants to read")
expect(line(3):find("＜size=99>BIG＜/size> <3", 1, true), "tags are letters")
wait(0.3)
picture("chat")

-- What was said is still there when the player comes back.
tap(menu .. "OnlineView/Back")
waitFor(menu .. "TitleView") wait(0.8)
tap(menu .. "TitleView/Buttons/Online")
waitFor(chat .. "Talk") wait(0.3)
expectEqual(lines().childCount, 6)

tap(chat .. "Block") wait(0.2)
tap(chat .. "Talk/Field")
typeText("Hello?") frames(1)
press("return") wait(0.5)
expectEqual(lines().childCount, 7, "lines without an answer")
picture("chat-blocked")
tap(chat .. "Block") wait(0.2)

-- Whoever reads older lines goes on reading them when another comes; his own takes him back to the end.
drag(chat .. "Talk/View", 0.5, 0.6, 0.5, 0.3) wait(2)
local reading = lines().anchoredPosition.y
LuaSystem.LuaManager.Instance:CallFunction("IMManager.OnRecvChatMessage", {"echo", 0, "Still there?", "", true, 0}) wait(0.3)
expectEqual(lines().anchoredPosition.y, reading)
KeyFocus.BeginAt(SceneObject.Find(menu .. "OnlineView/Line/Do/SignOut"))  -- as when he comes back from another page
tap(chat .. "Talk/Field")
typeText("Yes") frames(1)
press("return") wait(0.3)
expect(lines().anchoredPosition.y > reading + 200, "the end is in sight")
expectEqual(KeyFocus.Chosen().name, "Field", "where he writes on")

tap(chat .. "Code") wait(0.2)
picture("chat-code")
local own = text(chat .. "Codes/Said")
tap(chat .. "Codes/Save") frames(1)
expect(text(chat .. "Codes/Said") ~= own, "it tells where the code is kept")
tap(chat .. "Codes/Read")
waitUntil("the code is read", function() return text(chat .. "Codes/Said") == LocalizationMgr.GetTextById "Chat_OwnCode" end, 5)

-- In windows of all shapes.
tap(chat .. "Code") wait(0.2)
for _, shape in ipairs {{"wide", 1600, 720}, {"square", 1000, 900}, {"upright", 720, 1280}} do
  windowSize(shape[2], shape[3]) wait(0.2)
  picture("chat-" .. shape[1])
end
-- Above his code stands his name, also a new one.
tap(chat .. "Code")
tap(menu .. "OnlineView/Driver") typeText "Zoe" frames(1) press "return"
expectEqual(text(chat .. "Partner"), "Zoe")
-- Who signs out while a code is read finds the lines again.
tap(chat .. "Codes/Read")
tap(menu .. "OnlineView/Line/Do/SignOut")
waitGone(menu .. "OnlineView/Chat")
tap(menu .. "OnlineView/Line/SignIn")
waitFor(chat .. "Talk", 10)
-- A friend's code is found behind the player's own one, which is newer.
local pixels = LuaSystem.LuaTransBase.GetYIMManager():GenQRCodeFromID("friend", 460, 460)
Texture.Create(460, 460, pixels):SaveAsPng(PhotoAlbum.Folder .. "/codes/friend.png")
tap(chat .. "Code")
tap(chat .. "Codes/Save")
tap(chat .. "Codes/Read")
waitUntil("the friend's chat opens", function() return SceneObject.Find(chat .. "Talk") end, 60)
expectEqual(text(chat .. "Partner"), "friend")
expectNoErrors()
