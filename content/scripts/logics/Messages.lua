-- Messages to and from the game server: an id of four bytes, the low one first, and a JSON text.
local json, Opcodes = require "cjson", GameNet.OpcodeMap
Messages = {
  SignIn = 1, SignedIn = 2, StillThere = 3,  -- the last one comes back as it was
  FindRace = 11, Room = 12, Ready = 13, Leave = 14, Begin = 15, Result = 16,
}

function Messages.Send(id, content)
  local bytes = {}
  for i = 1, 4 do bytes[i], id = id % 256, math.floor(id / 256) end
  NetWorkManager.SendLuaCmd(string.char(unpack(bytes)) .. json.encode(content))
end

-- The first handler of an id stays.
function Messages.On(id, handler)
  Opcodes.AddLuaCallback(id, function(text) handler(json.decode(text)) end)
end

NetWorkManager.SetNetPackLuaCallBack(function(message)
  local a, b, c, d = message:byte(1, 4)
  Opcodes.DispathLuaMessage(a + 256 * (b + 256 * (c + 256 * d)), message:sub(5))
end)
