-- A race on the player's table: the device looks for one, a touch puts the course there, and whoever holds the device walks
-- along with his kart.
local view = Views.New "TableView"
local facade, word = LuaSystem.LuaTransBase.GetSystemUIManager, LocalizationMgr.GetTextById
local object = Component.ObjectOf

-- What the program reads of it. No point is touched at -1.
ARControl = {isArRace = false, ScaleNum = 1, ScaleKart = 1, ARFPS = 60, NeedPause = true, NowHitType = 5, TouchX = -1, TouchY = -1}

local course, laps = 0, 1
local near = 36     -- metres of the course between the viewer and his kart
local room, hidden  -- the room, and what of the menu's scene has gone for it
local heading       -- the way that the viewer follows the kart, in degrees; none while there is no race
local leaning = 0   -- seconds for which he still comes nearer

-- ---- the room ----

local function part(path) return object(room:Find(path)) end
local function enter(template)
  if Views.current ~= "Table" or object(room) then return end
  hidden = UIHelper.GetGameSceneRootObjs()
  for i = 0, #hidden - 1 do hidden[i]:SetActive(false) end
  room = SceneObject.Instantiate(template).transform
  ARControl.ARFPS = Smooth.IsOn() and 60 or 30
  ARFunction.OnInitAR(part "View/Eye":GetComponent "Camera")
  ArViewer.pitch = 27  -- there is something of the room to be seen
  -- The device moves the eye from the next frame on.
  local eye, down = part "View/Eye".transform, math.rad(ArViewer.pitch)
  eye.localPosition = Vector3(0, math.sin(down), -math.cos(down)) * ArViewer.distance
  eye.localEulerAngles = Vector3(ArViewer.pitch, 0, 0)
end
-- While the arrows drive they choose no buttons.
local focus
local function letKeysChoose(on)
  focus = focus or SceneObject.Find "UIRoot/CoverPanel/KeyFocus"
  focus:SetActive(on)
end
local function leave()
  letKeysChoose(true)
  ARControl.isArRace, heading = false, nil
  ARFunction.OnCloseAR()
  if object(room) then
    SceneObject.Destroy(object(room))
    for i = 0, #hidden - 1 do hidden[i]:SetActive(true) end
  end
  room, hidden = nil, nil
end

-- ---- the page ----

local function show(name)
  letKeysChoose(name ~= nil)
  object(view.Find "Told"):SetActive(false)
  for _, part in ipairs {"Search", "Result"} do object(view.Find(part)):SetActive(part == name) end
end
function view.Awake()
  local function touch(x, y) ARControl.TouchX, ARControl.TouchY = math.floor(x), math.floor(y) end
  view.Click("Search/Back", Views.Back)
  view.Click("Search/Words/Place", function() touch(Screen.width / 2, Screen.height / 2) end)
  object(view.Find "Hands"):GetComponent("ArHands").onTap.event:Add(function(at) touch(at.x, at.y) end)
  view.Click("Result/Again", function() ARControl.Start() end)
  view.Click("Result/Menu", function() facade():QuitInGame() end)
end
function view.Show()
  show "Search"
  local canLook = ARFunction.IsValid()
  view.Text "Search/Words/State".text = word(canLook and "Table_Looking" or "Table_None")
  view.Text "Search/Words/How".text = word(Input.touchSupported and "Table_Fingers" or "Table_Keys") .. "\n" .. word "Table_Plain"
  object(view.Find "Search/Words/How"):SetActive(canLook)
  local button = object(view.Find "Search/Words/Place")
  button:SetActive(false)
  KeyFocus.BeginAt(button)
  LuaSystem.ResourceManager.LoadPrefab("ui/table", "TableRoom", enter)
end
function view.Hide() leave() end

-- ---- from a touch to a race ----

UpdateBeat:Add(function(seconds)
  if not room then return end
  if not object(room) then room = nil return end
  if Input.GetKeyDown "escape" then
    if not ARControl.isArRace then return Views.Back() end
    if object(view.Find "Result").activeSelf then return facade():QuitInGame() end
  end
  local isTouched = ARControl.TouchX >= 0
  ARFunction.OnUpdate()
  ARControl.TouchX = -1
  if ARControl.isArRace then return ARControl.Follow(seconds) end
  if not ARFunction.sessionStarted or #(ARFunction.PointCloudData or "") == 0 or part "Dots".activeSelf and not isTouched then return end
  part "Dots":SetActive(true)
  object(view.Find "Search/Words/Place"):SetActive(true)
  view.Text "Search/Words/State".text = word(isTouched and "Table_Outside" or "Table_Found")
end)

-- The room is moved so that the touched place lies below the course, whose near side turns to the viewer. But the course stays
-- near the table's middle.
function ARControl.OnScanRdy(position, rotation)
  local away, most = math.sqrt(position.x ^ 2 + position.z ^ 2), 100
  if away > most then position = position * (most / away) end
  local rig, place = room:Find "View", room:Find "View/Place"
  local middle = rig.position
  place.localRotation = rotation
  rig.localEulerAngles = Vector3(0, 180 - place.localEulerAngles.y, 0)
  place.localPosition = position
  rig.position = rig.position + middle - place.position
  ARFunction.scanPos = Vector3(0, 0, 0)  -- the karts stay where the course has its road
  part "Dots":SetActive(false)
  part "Course":SetActive(true)
  part "View/Floor":SetActive(true)  -- over the course's sea
  local top, left = part "Top":GetComponent "MeshRenderer", 1
  local function fade(passed)
    if not object(room) then return UpdateBeat:Remove(fade) end
    left = left - passed * 1.4
    top.tint = Color(1, 1, 1, math.max(left, 0))
    if left <= 0 then UpdateBeat:Remove(fade) end
  end
  UpdateBeat:Add(fade)
  ARControl.Start()
end

function ARControl.Start()
  show()
  ARControl.isArRace, heading = true, nil
  LuaSystem.GhostBattle.StartARGame(course, laps)
end

function ARControl.OnPreArRaceStart()
  heading, leaning = ArViewer.yaw, 2
  facade():ActiveInGameUI_AR()
  -- Without its own camera the race shows no countdown. The camera still ends it when the race begins.
  LuaSystem.ResourceManager.LoadPrefab("ui/ingameui", "CountDown", function(template)
    local track = SceneObject.Find "TrackRoot".transform
    local count = SceneObject.Instantiate(template, track)
    count:SetActive(true)
    object(track:Find "CarCamera"):GetComponent "CameraManager".CountDownObject = count
  end)
end

-- ---- the viewer ----

-- He bends over the table, keeps his eyes on the kart and walks round behind it. His hands move him from there.
function ARControl.Follow(seconds)
  local kart, place = SceneObject.Find "TrackRoot/RealPlayer/RealTransform", room:Find "View/Place"
  if not kart or not heading then return end
  local way = math.rad(kart.transform.eulerAngles.y)
  place.position, place.rotation = kart.transform.position + Vector3(math.sin(way), 0, math.cos(way)) * 13, kart.transform.rotation
  ArViewer.lookAt = ArViewer.lookAt + (place.localPosition - ArViewer.lookAt) * math.min(1, seconds * 5)
  local turn = ((place.localEulerAngles.y - heading + 540) % 360 - 180) * math.min(1, seconds * 1.3)
  heading = heading + turn
  ArViewer.Turn(turn, 0)
  if leaning <= 0 then return end
  leaning = leaning - seconds
  ArViewer.Approach(1 + (near / ArViewer.distance - 1) * math.min(1, seconds * 3))
end

-- ---- the end of it ----

-- Gives his time.
function ARControl.Keep()
  facade():GetGameResult()
  local own = LuaSystem.LuaTransBase.GetRzData().ingameData.resultData.result[0]
  Records.Earn(own.race_gold_num + own.item_gold_num)
  Records.Beat("table", own.kart_race_time)
  return own.kart_race_time
end
function ARControl.RaceOver()
  local time = ARControl.Keep()
  StartRoutine(function()
    Yield(1)
    if not object(room) then return end
    view.Text "Result/Time".text = Records.Clock(time)
    view.Text "Result/Best".text = LocalizationMgr.Format("Race_Best", {Records.Clock(Records.Best "table")})
    show "Result"
  end)
end
function ARControl.OnQuitArRace() facade():QuitInGame() end
local photos = 0
function ARControl.OnShareArRace()
  ScreenShot.Destory()  -- the window may have had another shape when the last picture was taken
  local shot = ScreenShot.Instance
  shot:RenderByCameras {ARFunction.GetARCamera()}
  local isSaved = pcall(function()
    shot:SaveToFile(ScreenShot.SAVEDIR .. "/Rondel_" .. DateTime.Now():ToString "yyyy_MM_dd_HH_mm_ss_ffff" .. ".png")
    ScreenShot.SaveFileToPhotoAlbum(shot.SavePath)
  end)
  view.Text "Told/Text".text = LocalizationMgr.Format(isSaved and "Tip_Saved" or "Tip_NotSaved", {PhotoAlbum.Folder})
  object(view.Find "Told"):SetActive(true)
  photos = photos + 1
  local last = photos
  StartRoutine(function()
    Yield(4)
    if last == photos and object(room) then object(view.Find "Told"):SetActive(false) end
  end)
end
