-- With whom the player writes, what both have said, and whom he wants to hear no more. The program calls what begins with
-- On as things happen in the chat.
local service, me, most = LuaSystem.LuaTransBase.GetYIMManager, tostring(RzLuaData.int64UserID), 50

IMManager = {me = me, partner = "echo", isIn = false, lines = {}, blocked = {}}

function IMManager.LogIn()
  service():LogOut()  -- the player of an earlier start may still be there
  if service():InitYIM() then service():Login(me, "") end
end
function IMManager.LogOut() service():LogOut() end
function IMManager.OnLoginSuccess()
  IMManager.isIn = true
  service():SetUserInfo(RzLuaData.strUserName)
  service():GetAllBlockUsers()
  IMManager.Open(IMManager.partner)
end
function IMManager.OnLogOut()
  IMManager.isIn = false
  IMControl.ShowTalk()  -- a code may just be read
end

-- ---- messages ----

local function add(text, own)
  local lines = IMManager.lines
  lines[#lines + 1] = {text = text, own = own}
  if #lines > most then table.remove(lines, 1) end
end

function IMManager.Open(user)
  IMManager.partner, IMManager.lines = user, {}
  service():GetRecentHistory(user)
  IMControl.Refresh()
end
function IMManager.OnGetRecentHistory(user, messages)
  if user ~= IMManager.partner then return end
  IMManager.lines = {}
  for i = 0, #messages - 1 do add(messages[i].text, messages[i].sender == me) end
  IMControl.Refresh()
end

function IMManager.Send(text)
  if not text:find "%S" then return end
  text = LuaSystem.LuaTransBase.GetSystemUIManager():GetValidString(text)
  service():SendChatMsg(IMManager.partner, true, text, true)
  add(text, true)
  IMControl.ShowNewest()
end
function IMManager.OnRecvChatMessage(sender, time, text, receiver, isPrivate, id)
  if not isPrivate or sender ~= IMManager.partner then return end
  add(text, false)
  IMControl.ShowNewest()
end

-- ---- people ----

function IMManager.Block(user, block) service():BlockUser(user, block) end
function IMManager.OnBlockUser(user, block)
  IMManager.blocked[user] = block or nil
  IMControl.Refresh()
end
function IMManager.OnGetAllBlockUserList(users)
  IMManager.blocked = {}
  for i = 0, #users - 1 do IMManager.blocked[users[i]] = true end
  IMControl.Refresh()
end
