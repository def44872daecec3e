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

-- ---- what stands on the stage ----

local function stage() return SceneObject.Find("Stage").transform end
local function drop()
  for i = 0, stage().childCount - 1 do SceneObject.Destroy(Component.ObjectOf(stage():Child(i))) end
end
local function show(template)
  if not template then return answer "There is no such thing." end
  drop()
  SceneObject.Instantiate(template, stage())
  answer(template.name)
end

local function memory() answer((MySystemInfo.GetMemoryInfo():gsub("MemoryInfo\n", "", 1))) end

function GMManager.Awake()
  if GMCmdGroup.Groups.Count > 0 then return end
  group("Models",
    command("Show", function(values) InGameResManager.LoadPrefab(values.path, show) end, param("path", "Path", ParamType.PT_String, "Items/item_bomb")),
    command("Turn", function(values) stage().localEulerAngles = Vector3(0, tonumber(values.degrees), 0) end, param("degrees", "Degrees", ParamType.PT_Float, "30")),
    command("Drop", function() drop() answer "" end))
  group("Memory",
    command("Figures", memory),
    command("Write report", function() MemoryProfile.Dump() MySystemInfo.DumpLeakMemory() answer "It is in the log." end),
    command("Free", function() StartRoutine(function() Yield(MySystemInfo.UnloadAndGC()) memory() end) end))
  group("Device",
    command("Figures", function() answer(MySystemInfo.GetSystemInfo "\n") end),
    command("Write report", function() MySystemInfo.DumpAllInfo() answer "It is in the log." end))
  GMCmdGroup.SelectGroup(0)
end
