-- Lists of drivers, or of rooms with drivers in them.
Seats = {}
local object = Component.ObjectOf
local word = LocalizationMgr.GetTextById

-- What a list tells of a driver. Pictures of karts have somebody else at the wheel: a badge shows his hat, or his head without one.
function Seats.Driver(name, kart, driver, hat)
  local row = LuaSystem.LuaTransBase.GetSystemUIManager():GetDetailRzBodyCfg(kart)
  return {name = name, line = word(row._info) .. " · " .. word("RoleName_" .. driver), picture = row._icon,
    badge = hat and hat > 0 and {"ui/garage", "hat_" .. hat} or {"ui/ingameui", Result.HeadOf(driver)}}
end

-- Gives the function that shows a list of entries (SeatList): a `name`, a `line` below it, and perhaps a `picture` and a
-- `badge`; one that `isMine` is marked. `touched` hears of the entry that a player touches.
function Seats.New(view, path, touched)
  local cells, entries, template = {}, {}, nil
  local function show(i, entry)
    if entry and not cells[i] then
      local made = SceneObject.Instantiate(template, view.Find(path .. "/Cells"))
      cells[i] = made.transform
      view.luaBehaviour:AddClick(made, function() if touched and entries[i] then touched(entries[i]) end end, 0)
    end
    object(cells[i]):SetActive(entry ~= nil)
    if not entry then return end
    local function part(name) return object(cells[i]:Find(name)) end
    GameResultManager.WriteName(part "Who/Name":GetComponent "Text", entry.name)
    part "Who/Line":GetComponent("Text").text = entry.line
    part "On":SetActive(entry.isMine == true)
    part "Picture":SetActive(entry.picture ~= nil)
    part "Badge":SetActive(entry.badge ~= nil)
    if entry.picture then UIHelper.SetObjImgByResName(cells[i], "ui/garage", entry.picture, "Picture") end
    if entry.badge then UIHelper.SetObjImgByResName(cells[i], entry.badge[1], entry.badge[2], "Badge/Picture") end
  end
  local function refresh()
    local list, hasDrivers = view.Find(path), entries[1] and entries[1].picture ~= nil
    local rows = hasDrivers and 4 or math.min(4, math.ceil(#entries / 2))
    object(list:Find "Free"):SetActive(hasDrivers or false)
    list.sizeDelta = Vector2(list.size.x, rows > 0 and rows * 134 - 8 or -16)  -- without rows, no gap either
    for i = 1, template and math.max(#entries, #cells) or 0 do show(i, entries[i]) end
  end
  LuaSystem.ResourceManager.LoadPrefab("ui/together", "TogetherCell", function(loaded) template = loaded refresh() end)
  return function(list) entries = list refresh() end
end

-- The course of the next race (NextRace), as long as there is one, and its rules: `mode` 0 is a race with items.
function Seats.ShowCourse(view, path, course, mode, laps)
  local row = course and LuaSystem.ConfigHelper.GetTrackById(course)
  object(view.Find(path)):SetActive(row and true or false)
  if not row then return end
  local rules = laps and "\n" .. word(mode == 0 and "Race_Items" or "Race_Speed") .. " · " .. Career.Laps(laps) or ""
  view.Text(path .. "/Text").text = LocalizationMgr.Format("Together_Next", {word("Track_" .. course)}) .. rules
  UIHelper.SetObjImgByResName(view.transform, "ui/tracks", row.trackSpriteName, path .. "/Map")
end
