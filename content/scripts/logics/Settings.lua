-- Language, sound, rumble, controls and pictures. All of them are kept until the player changes them.
local view = Views.New "SettingsView"
local facade, sound = LuaSystem.LuaTransBase.GetSystemUIManager, LuaSystem.SoundManager

local function speak(language)
  LocalizationMgr.SetLanguage(language)
  if not Records.HasName() then NameRookie() end
end
local choices = {
  ["Sound/Languages"] = {now = LocalizationMgr.GetLanguage, choose = speak},
  ["Play/Controls"] = {now = function() return facade():GetGameCtrlType() end,
    choose = function(layout) facade():SetGameCtrlType(layout) end},
  ["Play/Pictures"] = {now = function() return facade():GetGFXQualityLevel() + 1 end,
    choose = function(place) facade():SetGFXQualityLevel(place - 1) end},
}
local switches = {
  ["Sound/Rumble"] = {now = function() return facade():GetVibrationState() end, choose = function(on) facade():SetVibrationOn(on) end},
  ["Play/Help"] = {now = function() return facade():IsDriverAssistEnable() end, choose = function(on) facade():DriverAssistEnable(on) end},
  ["Play/Smooth"] = {now = Smooth.IsOn, choose = Smooth.Choose},
  ["Play/Sharp"] = {now = function() return facade():GetHighResState() end, choose = function(on) facade():SetHighResOn(on) end},
}
local volumes = {Music = "Volume_BGM", Effects = "Volume_SFX"}

local function control(path, kind) return Component.ObjectOf(view.Find(path)):GetComponent(kind) end
local function switch(path) return control(path .. "Row/" .. path:match "%w+$", "Toggle") end
local function soundSwitch(name) return control("Sound/" .. name .. "Row/On", "Toggle") end
local function slider(name) return control("Sound/" .. name .. "Row/" .. name, "Slider") end

function view.Awake()
  view.Click("Back", Views.Back)
  view.Click("Sound/Restart", function() LuaSystem.LuaTransBase.Destory() end)
  for path, choice in pairs(choices) do view.Choice(path, function(place) choice.choose(place) view.Refresh() end) end
  for name, channel in pairs(volumes) do
    slider(name).onValueChanged.event:Add(function(value) sound.SetAkSoundVolumeVal(channel, value) end)
    soundSwitch(name).onValueChanged.event:Add(function(on) sound.AkSoundVolumeOpen(channel, on) end)
  end
  for path, setting in pairs(switches) do switch(path).onValueChanged.event:Add(setting.choose) end
  -- Only fingers have layouts to choose from.
  for name, isForFingers in pairs {Controls = true, Info = true, Keys = false} do
    Component.ObjectOf(view.Find("Play/" .. name)):SetActive(isForFingers == Input.touchSupported)
  end
end

-- Races have settings of their own: what was changed there shows here too.
function view.Refresh()
  for path, choice in pairs(choices) do view.Mark(path, choice.now()) end
  view.Text "Play/Info".text = LocalizationMgr.GetTextById("CtrlInfo_" .. facade():GetGameCtrlType())
  for name, channel in pairs(volumes) do
    slider(name).value, soundSwitch(name).isOn = sound.GetAkSoundVolumeVal(channel), sound.IsAkSoundVolumeOpen(channel)
  end
  for path, setting in pairs(switches) do switch(path).isOn = setting.now() end
end
function view.Show() view.Refresh() end
function view.Hide() Preferences.Save() end  -- language and volumes are else kept only when the game ends
