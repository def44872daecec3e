-- The chat's card on the page "Online": the bubbles, the field to write in, and the square codes by which players find each
-- other.
local service = LuaSystem.LuaTransBase.GetYIMManager
local view, templates, page, reads = nil, {}, "Talk", false
IMControl, ChatView = {}, {}

local function object(path) return Component.ObjectOf(view.Find("Chat/" .. path)) end
local function part(path, kind) return object(path):GetComponent(kind) end
local function say(path, id, what)
  part(path, "Text").text = LocalizationMgr.GetTextById(id):gsub("{0}", function() return what end)
end
local function isOpen() return view and Component.ObjectOf(view.transform).activeInHierarchy end

-- ---- bubbles ----

-- Nobody writes markup: what looks like it is shown as letters.
local function plain(text) return (text:gsub("<(/?%a)", "＜%1")) end

local function showLine(line)
  local row = SceneObject.Instantiate(templates[line.own and "ChatLineOwn" or "ChatLineOther"], view.Find "Chat/Talk/View/Lines")
  Component.ObjectOf(row.transform:Find "Bubble/Text"):GetComponent("Text").text = plain(line.text)
end

-- The newest line stays in sight until the player goes back to older ones.
local follows, place = true, 0
local function goToEnd()
  follows = true
  part("Talk/View", "ScrollRect").normalizedPosition = Vector2(0, 0)
end
local function showEnd()
  StartRoutine(function()
    Yield()
    if isOpen() and follows then goToEnd() end
  end)
end
-- Lines that come move the end, and only the player moves away from it.
UpdateBeat:Add(function()
  if not isOpen() then return end
  local lines, before = view.Find "Chat/Talk/View/Lines", place
  place = lines.anchoredPosition.y
  local left = lines.size.y - lines.parent.size.y - place
  if left < 30 then follows = true elseif place < before then follows = false end
end)
-- The program has sized a bubble: its line follows.
function ChatView.ShowMsgLayout(text, height)
  local row = text.parent.parent
  row.sizeDelta = Vector2(row.sizeDelta.x, height)
  showEnd()
end
-- Also in a window of another shape.
local width, height = Screen.width, Screen.height
UpdateBeat:Add(function()
  if Screen.width == width and Screen.height == height then return end
  width, height = Screen.width, Screen.height
  showEnd()
end)

function IMControl.ShowNewest()
  if not isOpen() then return end
  local lines, rows = IMManager.lines, view.Find "Chat/Talk/View/Lines"
  if lines[#lines].own then goToEnd() end
  showLine(lines[#lines])
  if rows.childCount > #lines then SceneObject.Destroy(Component.ObjectOf(rows:Child(0))) end
end

-- ---- the card ----

function IMControl.Refresh()
  if not isOpen() or not templates.ChatLineOther then return end
  local partner, isIn = IMManager.partner, IMManager.isIn
  -- The code is the player's own, not the partner's.
  part("Partner", "Text").text = page == "Codes" and RzLuaData.strUserName or partner
  say("Talk/Field/Window/Hint", IMManager.blocked[partner] and "Chat_Blocked" or "Chat_Hint", partner)
  part("Block", "Image").color = IMManager.blocked[partner] and Color(0.95, 0.33, 0.36, 1) or Color(0.36, 0.45, 0.58, 1)
  part("Code", "Image").color = page == "Codes" and Color(1, 0.54, 0.24, 1) or Color(0.27, 0.71, 0.95, 1)
  Component.ObjectOf(view.Find "Chat"):SetActive(isIn)
  object "Block":SetActive(page == "Talk")
  for _, name in ipairs {"Talk", "Codes"} do object(name):SetActive(page == name) end
  LuaSystem.LuaUtil.ClearChild(view.Find "Chat/Talk/View/Lines")
  for _, line in ipairs(IMManager.lines) do showLine(line) end
  goToEnd()
end

local function send()
  local field = part("Talk/Field", "InputField")
  IMManager.Send(field.text)
  field.text = ""
end

function IMControl.Awake(of)
  view = of
  for _, name in ipairs {"ChatLineOwn", "ChatLineOther"} do
    LuaSystem.ResourceManager.LoadPrefab("ui/online", name, function(template) templates[name] = template IMControl.Refresh() end)
  end
  view.Click("Chat/Talk/Send", send)
  view.Click("Chat/Block", function() IMManager.Block(IMManager.partner, not IMManager.blocked[IMManager.partner]) end)
  view.Click("Chat/Code", function() if page == "Talk" then IMControl.ShowCode() else IMControl.ShowTalk() end end)
  view.Click("Chat/Codes/Save", IMControl.SaveCode)
  view.Click("Chat/Codes/Read", IMControl.ReadCode)
  local field = part("Talk/Field", "InputField")
  field.onEndEdit.event:Add(function() if Input.GetKeyDown "return" then send() end end)
  -- Of a text that is too long the end is seen, where it grows.
  field.onValueChanged.event:Add(function()
    local text = part("Talk/Field/Window/Text", "InlineText")
    text.richText = false  -- here, too, markup is letters
    text.alignment = text.preferredWidth > text.transform.size.x and TextAlign.MiddleRight or TextAlign.MiddleLeft
  end)
end

-- ---- square codes ----

local folder, side, drawn = PhotoAlbum.Folder .. "/codes", 460, nil  -- where players can give and take them
local useless  -- the code that was read last, if it opened no chat

local function closeCamera()
  if reads then service():CloseScanCam() end
  reads = false
end
local function showOwnCode(id, what)
  closeCamera()
  drawn = drawn or Texture.Create(side, side, service():GenQRCodeFromID(IMManager.me, side, side))
  local picture = part("Codes/Picture", "RawImage")
  picture.texture, picture.transform.size = drawn, Vector2(side, side)
  say("Codes/Said", id, what)
end

function IMControl.ShowTalk()
  closeCamera()
  page = "Talk"
  IMControl.Refresh()
end
function IMControl.ShowCode()
  page = "Codes"
  IMControl.Refresh()
  showOwnCode "Chat_MyCode"
end
function IMControl.SaveCode()
  showOwnCode "Chat_MyCode"
  say("Codes/Said", drawn:SaveAsPng(folder .. "/" .. IMManager.me .. ".png") and "Tip_Saved" or "Tip_NotSaved", folder)
end

-- There is no camera: the pictures of a folder are held before the reader, usually of the one above. It was in the cache once.
function IMControl.ReadCode()
  local told = Preferences.GetString("ScanPictures", "")
  if told == "" or told == CacheDataHelper.CachePath .. "codes" then Preferences.SetString("ScanPictures", folder) end
  closeCamera()
  say("Codes/Said", "Chat_Reading", Preferences.GetString "ScanPictures")
  service():InitScanCamera(part("Codes/Picture", "RawImage"))
  reads, useless = true, nil
end
UpdateBeat:Add(function() if reads then service():StartScanner() end end)

-- Anything can stand in a code; only what can be another player's name opens a chat. A friend's code may lie beside the
-- player's own one, so the search goes on until the same code comes again.
function IMControl.OnQRCodeReadable(text)
  local isOwn = text == IMManager.me
  if isOwn or #text > 40 or not text:find "^[%w_-]+$" then
    local fault = isOwn and "Chat_OwnCode" or "Chat_NoDriver"
    if text == useless then return showOwnCode(fault) end
    useless = text
    return say("Codes/Said", fault)
  end
  IMControl.ShowTalk()
  IMManager.Open(text)
end
