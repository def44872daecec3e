-- After a race with others: the ranking below the podium, and the way to the menu.
local facade = LuaSystem.LuaTransBase.GetSystemUIManager
local view

local function show()
  local canvas = SceneObject.Find "ResultInGameUI"
  if not canvas or view and Component.ObjectOf(view) then return end
  local racers = SceneObject.Find("Result"):GetComponent("GameResultManager").racers
  local function load(name, made) LuaSystem.ResourceManager.LoadPrefab("podium.ab", name, function(template) if Component.ObjectOf(canvas.transform) then made(template) end end) end
  local function object(path, from) return Component.ObjectOf((from or view):Find(path)) end
  local function write(path, text, from) GameResultManager.WriteName(object(path, from):GetComponent "Text", text) end
  load("PodiumView", function(template)
    if view and Component.ObjectOf(view) then return end
    view = SceneObject.Instantiate(template, canvas.transform).transform
    object "Menu":GetComponent("Button").onClick.event:Add(function() facade():FinishInGame() end)
    if #racers == 0 then return end
    write("Title", LocalizationMgr.Format(racers[0].team < 0 and "Podium_Wins" or "Podium_Team" .. racers[0].team, {racers[0].name}))
    LuaSystem.DTMgr.DoSinglePScale(view:Find "Title", Vector3(0, 0, 0), Vector3(1, 1, 1), 0.3, 0)
    load("PodiumRow", function(cell)
      for i = 0, #racers - 1 do
        local racer, row = racers[i], SceneObject.Instantiate(cell, view:Find "Rows").transform
        write("Rank", tostring(i + 1), row)
        if racer.time == 0 then row:Find "Name".offsetMax = Vector2(-16, 0) end
        write("Name", racer.name, row)
        write("Time", racer.time > 0 and Records.Clock(racer.time) or "", row)
        object("Self", row):SetActive(racer.isSelf)
        local head = object("Head", row):GetComponent "Image"
        LuaSystem.ResourceManager.LoadCommonSprite("ui/ingameui.ab", "head_" .. (Result.drivers[racer.driver + 1] or Result.drivers[1]), function(found) head.sprite = found end)
      end
      Views.PopIn(view:Find "Rows")
    end)
  end)
end
-- Everybody is in the picture, however narrow it is.
local function fit()
  local eye, narrow = SceneObject.Find "Jetty/Eye", math.max(1, 16 / 9 * Screen.height / Screen.width)
  if not eye then return end
  eye:GetComponent("Camera").fieldOfView = math.deg(2 * math.atan(math.tan(math.rad(18.5)) * narrow))
  eye.transform.localEulerAngles = Vector3(Screen.height > Screen.width and -9 or 1.4, 180, 0)
end
UpdateBeat:Add(function() if view and Component.ObjectOf(view) and Input.GetKeyDown "escape" then facade():FinishInGame() end end)

-- Matches say when their ranking is to open; after all other races it comes by itself.
Podium = {}
function Podium.Open()
  fit()
  StartRoutine(function() Yield(1.5) show() end)
end
GotAwardView, RankResView = {Show = show}, {Show = show}
