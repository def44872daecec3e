-- Through the menus, in three languages, and twice round the whole start.
local main = "GameRootView/Main/UIRoot/MainPanel/"
open("launch")
waitFor(main .. "TitleView", 30)
wait(1)
picture("menu-title")

step "two fingers on two buttons"
for _, view in ipairs {"Race", "Garage"} do LuaSystem.LuaManager.Instance:CallFunction("Views.Open", {view}) end
waitFor(main .. "GarageView/List/Cells/Kart3")
expect(not SceneObject.Find(main .. "TitleView") and not SceneObject.Find(main .. "RaceView"), "one page is open")
wait(0.6)
tap(main .. "GarageView/List/Cells/Kart3")
wait(0.6)
picture("menu-garage")
local cells = SceneObject.Find(main .. "GarageView/List/Cells").transform
local function praise() return Component.ObjectOf(cells:Find "Kart0/Line"):GetComponent("Text").text end
local said = praise()
for _, wheels in ipairs {"Wheel2", "Wheel0"} do
  tap(main .. "GarageView/Kinds/Wheel") tap(main .. "GarageView/List/Cells/" .. wheels)
  tap(main .. "GarageView/Kinds/Kart")
  expectEqual(praise(), said, "what a kart is good at, on other wheels")
end
wait(0.6)
step "a finger that rests before it lifts throws no list"
local from = pointOn(SceneObject.Find(main .. "GarageView/List/Cells/Kart3"))
for way = 0, 30, 10 do setFinger(0, true, Vector2(from.x, from.y + way)) frames(1) end
wait(0.3)
local at = cells.anchoredPosition.y
setFinger(0, false, Vector2(from.x, from.y + 30)) wait(0.5)
expect(math.abs(cells.anchoredPosition.y - at) < 1, "the list stays where the finger has left it")
step "a touch stops a gliding list, and chooses nothing"
for way = 0, 60, 20 do setFinger(0, true, Vector2(from.x, from.y + way)) frames(1) end
setFinger(0, false, Vector2(from.x, from.y + 60)) frames(4)
setFinger(0, true, from) frames(3)
at = cells.anchoredPosition.y
setFinger(0, false, from) wait(0.5)
expect(math.abs(cells.anchoredPosition.y - at) < 1, "the list stands")
expect(Component.ObjectOf(cells:Find "Kart3/Chosen").activeSelf, "the kart is the one that was chosen before")
tap(main .. "GarageView/Kinds/Paint") wait(0.3)
tap(main .. "GarageView/List/Cells/Paint10") wait(0.6)
expect(SceneObject.Find "kart_tugboat_gold", "the kart has another paint")
picture("menu-paint")
-- Whoever is chosen stands there alone, and then drives what the player has.
tap(main .. "GarageView/Kinds/Driver") wait(0.3)
tap(main .. "GarageView/List/Cells/Driver2") wait(0.6)
expect(SceneObject.Find "KartShow/UIShow" and not SceneObject.Find "kart_tugboat_gold", "the driver stands alone")
picture("menu-driver")
local magic = LuaSystem.LuaTransBase.GetMagicShow()
expect(not magic:IsAnimatorPlaying(), "he is glad that he was chosen")
waitUntil("he waits", function() return magic:IsAnimatorPlaying() end)
waitUntil("he does not only stand there", function() return not magic:IsAnimatorPlaying() end)
magic:SendEventChangeKart(999, false)
expect(SceneObject.Find "KartShow/UIShow", "he stays when there is no such kart")
magic:SendEventChangeKart(1, false)
expect(magic:IsAnimatorPlaying(), "he sits there")
local before = magic.GetKartShow.CarRoot
magic:SendEventChangeKart(2, false)
expect(not before.activeSelf, "no picture shows two karts")
magic:SetCurrentAniTrigger("dospec_look") frames(3)
expect(not magic:IsAnimatorPlaying(), "a driver who has just been seated hears what he should do")
tap(main .. "GarageView/Back")

waitFor(main .. "TitleView") wait(0.6)
magic.GetKartShow:ReCover()
magic:SendEventChangeKart(2, false) frames(3)
expect(SceneObject.Find "kart_tugboat_gold", "a show that is made anew has what the player has chosen since the start")
expectEqual(magic.ObjKartShow.transform.childCount, 1, "karts there")
tap(main .. "TitleView/Buttons/Career")
waitFor(main .. "CareerView") wait(0.6)
tap(main .. "CareerView/Driver")
typeText "Zo" frames(2)
press "left"
typeText "ë" frames(2)
press "return"
expectEqual(SceneObject.Find(main .. "CareerView/Driver"):GetComponent("InputField").text, "Zoë", "nothing of the first name is left")
press "escape"

waitFor(main .. "TitleView") wait(0.6)
tap(main .. "TitleView/Buttons/Race")
waitFor(main .. "RaceView/Courses/Cells/Track1")
wait(1)
picture("menu-race")
tap(main .. "RaceView/Back")

waitFor(main .. "TitleView") wait(0.6)
tap(main .. "TitleView/Buttons/Settings")
waitFor(main .. "SettingsView") wait(0.3)
tap(main .. "SettingsView/Sound/Languages/Chips/1")
drag(main .. "SettingsView/Sound/MusicRow/Music", 0.95, 0.5, 0.4, 0.5)
expect(LuaSystem.SoundManager.GetAkSoundVolumeVal("Volume_BGM") < 60, "the music is softer")
tap(main .. "SettingsView/Sound/EffectsRow/On")
expect(not LuaSystem.SoundManager.IsAkSoundVolumeOpen "Volume_SFX", "the effects are off")
tap(main .. "SettingsView/Back") waitFor(main .. "TitleView") wait(0.6)
expect(io.open(persistentFolder() .. "/preferences.json"):read "*a":find '"Volume_SFX_State": 0', "they stay so if the program is killed now")
tap(main .. "TitleView/Buttons/Settings") waitFor(main .. "SettingsView") wait(0.3)
tap(main .. "SettingsView/Sound/RumbleRow/Rumble")
expect(not LuaSystem.LuaTransBase.GetVibrationMgr():GetVibrationState(), "game pads keep still")
wait(0.3)
picture("menu-settings")

for round = 1, 2 do
  tap(main .. "SettingsView/Sound/Restart")
  waitGone(main .. "SettingsView")
  waitFor(main .. "TitleView", 30)
  wait(0.8)
  if round == 1 then tap(main .. "TitleView/Buttons/Settings") waitFor(main .. "SettingsView") wait(0.3) end
end
expectEqual(LocalizationMgr.GetLanguage(), 1, "the language survives")
expect(SceneObject.Find "kart_tugboat_gold" and SceneObject.Find "driver_suki" and not SceneObject.Find "KartShow/UIShow",
  "the player still wears what he chose")
picture("menu-restarted")
-- The rounded ends of a phone are at the sides only until it is turned.
for _, shape in ipairs {{2400, 1080, 90}, {1080, 2400, 0}, {1280, 720, 0}} do
  windowSize(shape[1], shape[2])
  expectEqual(SceneObject.Find(main .. "TitleView").transform.offsetMin.x, shape[3], "what the page leaves free")
end
-- Scripts may also put the kart together themselves.
local show = SceneObject.Find "KartShow":GetComponent "KartShow"
show:SetData(1, 2, 0)
show:TryUpdateKart(true)
expectEqual(show.bodyName, "kart_acorn", "the kart that a script has built")
local rest = show.CarRoot.transform.localPosition.y
for _ = 1, 3 do show:StartKartBodyAnim() wait(0.1) end
wait(1.5)
expect(math.abs(show.CarRoot.transform.localPosition.y - rest) < 0.001, "it stands on the ground, however often it was dropped")
show.ShowKartSkinId, show.ShowRoleSkinId = 1, 1
show:PerformanceChange(true)
expect(show.CarRoot, "a painted kart as races show it")
show:LoadModelType(1)
expect(show.SingleRole, "its driver alone")
expectNoErrors()
