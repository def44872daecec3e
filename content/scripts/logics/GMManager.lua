-- The commands of the developers' console. It calls Awake when it wakes.
GMManager = {}

local function param(name, desc, kind, value, choices)
  local made = CmdParam()
  made.Name, made.Desc, made.Type, made.Value, made.ParamEx = name, desc, kind, value or "", choices or {}
  return made
end
-- `run` is called with the values of the parameters, by their names.
local function command(desc, run, ...)
  local made = GMCmd()
  made.Name, made.Desc, made.Func = desc, desc, function(_, values) run(values) end
  for _, each in ipairs {...} do made.Params:Add(each) end
  return made
end
local function group(name, ...)
  local made = GMCmdGroup()
  made.Name = name
  for _, each in ipairs {...} do made.Cmds:Add(each) end
  GMCmdGroup.Groups:Add(made)
end

local function answer(text) SceneObject.Find("Canvas/Answer"):GetComponent("Text").text = text end

local function find(path) return SceneObject.Find(path) end
local function stage() return find "Stage".transform end
local function host() return find "Host":GetComponent "Workshop" end

-- ---- content by file list: each kind of bundle, and how what it builds is shown ----

local function onStage(made)
  made.transform:SetParent(stage(), false)
  made:SetActive(true)
end
local function onCanvas(made) made.transform:SetParent(find "Canvas/Shown".transform, false) end
local function unseen() end  -- its name is all there is to show
local scene
local kinds = {
  PrefabBundle = onStage, UIBundle = onCanvas, AnimClipBundle = unseen, AudioBundle = unseen,
  AnimatBundle = function(made)
    resource.AnimatBundle.SetMaterial(made, 1)
    onStage(made)
  end,
  SingleBundle = function(made) SceneObject.Instantiate(find "Canvas/Picture",
    find "Canvas/Shown".transform):AddComponent "RawImage".texture = made end,
  SceneBundle = function(_, bundle)
    if scene then scene.Visible = false end
    scene = bundle
    find "Bench":GetComponent "MeshRenderer".enabled = false
    bundle.Visible = true
  end,
}
local function clear()
  for _, place in ipairs {stage(), find "Canvas/Shown".transform} do
    for i = 0, place.childCount - 1 do SceneObject.Destroy(Component.ObjectOf(place:Child(i))) end
  end
end
local function drop()
  clear()
  if scene then scene.Visible, scene = false, nil end
  find "Bench":GetComponent "MeshRenderer".enabled = true
  resource.BundleManager.ClearCache(true)
  answer "All is dropped."
end
local function useList(values)
  StartRoutine(function()
    Yield(resource.FileManager.LoadFilelist(values.address))
    resource.BundleManager.ClearCache(true)
    local address = host().ListAddress
    answer(address == "" and "There is no list." or "Files come from\n" .. address)
  end)
end
local function show(values)
  if host().ListAddress == "" then return answer "Use a list first: files come from there." end
  answer("Loading " .. values.name .. " ...")
  StartRoutine(function()
    local bundle = resource.BundleManager.GetBundle(values.name, false, values.kind)
    while not bundle:IsDone() do Yield() end
    local made = bundle:Build()
    if not made then return answer("There is no " .. values.name .. ".") end
    answer(values.name)
    clear()
    kinds[values.kind](made, bundle)
  end)
end

-- ---- one thing on the stage ----
local parked
local function park()
  local thing = stage():Child(0)
  if not thing then return answer "Nothing is on the stage." end
  parked = Component.ObjectOf(thing).name
  host():Park(Component.ObjectOf(thing))
  answer(parked .. " is parked.")
end
local function takeBack()
  local thing = parked and host():TakeBack(parked)
  if not thing then return answer "Nothing is parked." end
  onStage(thing)
  answer(parked .. " is back.")
end

local function inLog() answer("It is in the log:\n" .. host().LogFolder .. "/log000.txt") end
local function memory() answer((MySystemInfo.GetMemoryInfo():gsub("MemoryInfo\n", "", 1))) end

function GMManager.Awake()
  if GMCmdGroup.Groups.Count > 0 then return end
  resource.ShaderManager.Init()
  resource.BundleManager.Init()
  local choices = {}
  for kind in pairs(kinds) do choices[kind] = kind end
  group("Content",
    command("Use list", useList, param("address", "Folder", ParamType.PT_String, "file:///" .. LuaSystem.LuaUtil.AppContentPath())),
    command("Show", show, param("kind", "Kind", ParamType.PT_Select, "PrefabBundle", choices),
      param("name", "Name", ParamType.PT_String, "yard_crate")),
    command("Drop", drop))
  group("Stage",
    command("Turn", function(values) stage().localEulerAngles = Vector3(0, tonumber(values.degrees), 0) end,
      param("degrees", "Degrees", ParamType.PT_Float, "30")),
    command("Park", park),
    command("Take back", takeBack))
  group("Memory",
    command("Figures", memory),
    command("Write report", function() MemoryProfile.Dump() MySystemInfo.DumpLeakMemory() inLog() end),
    command("Free", function() StartRoutine(function() Yield(MySystemInfo.UnloadAndGC()) memory() end) end))
  group("Device",
    command("Figures", function() answer(MySystemInfo.GetSystemInfo "\n") end),
    command("Write report", function() MySystemInfo.DumpAllInfo() inLog() end))
  GMCmdGroup.SelectGroup(0)
end
