-- What menu scripts build of marks, cells, switches and pictures.
open("launch")
waitFor("GameRootView/Main/UIRoot/MainPanel/TitleView", 30)
wait(1)
-- Also on a button that places its parts in a row, a mark keeps to its corner.
RedPointManager.Add("garage", SceneObject.Find("GameRootView/Main/UIRoot/MainPanel/TitleView/Buttons/Garage"), 1) frames(2)
expectEqual(RedPointManager.Has("garage") and SceneObject.Find("Buttons/Garage/redPoint").transform.anchoredPosition.x, 24)
SceneObject.Find("GameRootView/Main/UIRoot/MainPanel/TitleView"):SetActive(false)
local panel = SceneObject.Find("GameRootView/Main/UIRoot/TopPanel")
local function object(node) return node and Component.ObjectOf(node) end
local function cell(name, x, y)
  local made = ItemCellHelper.FindWithCreate(panel, name, 1.2)
  made.anchoredPosition = Vector2(x, y)
  UIHelper.SetObjImgByFullName(made, "newskilliconatlas/" .. name, "icon")
  UIHelper.SetText(made, "x3", "Count")
  return made
end
local donut, bomb, nitro, cone = cell("donut", -420, 120), cell("bomb", -140, 120), cell("nitro", 140, 120), cell("icecream", 420, 120)

-- ---- marks ----
step "marks"
RedPointManager.Add("new.donut", donut, 1)
RedPointManager.Add("mail", bomb, 3)
RedPointManager.SetType("mail", 2)
RedPointManager.SetCount("mail", 128)
local mark = bomb:Find("redPoint")
expectEqual(object(mark:Find("Number/Count")):GetComponent("Text").text, "99+")
expect(not object(mark:Find("Plain")).activeSelf, "one look at a time")
-- Under another key the same mark answers to that one.
RedPointManager.Add("letters", bomb)
expect(RedPointManager.Has("letters") and not RedPointManager.Has("mail"), "one mark, one key")
SceneObject.Destroy(object(mark))
RedPointManager.Add("letters", bomb, 3)
RedPointManager.SetCount("letters", 5)
frames(2)
expect(RedPointManager.Has("letters"), "a mark in place of one that ends")
NewTagManager.Add("fresh", nitro)
expect(NewTagManager.IsNewTagExist(nitro), "a tag")
-- The key moves on; the end of the old tag does not end it.
NewTagManager.ReplaceObj("fresh", cone)
SceneObject.Destroy(object(nitro:Find("fresh")))
frames(2)
expect(NewTagManager.IsNewTagExist(cone), "the tag has moved")
local flames = object(nitro:Find "icon")
LuaSystem.LuaTransBase.GetSystemUIManager():OnSetItemParticle(1, flames:GetComponent "Image")
expect(seenPart(object(flames.transform:Child(0))) > 0, "small flames burn on the picture")
local code = SceneObject.Instantiate(object(nitro), panel.transform)
SceneObject.Destroy(code:GetComponent("Image"))
for i = 0, code.transform.childCount - 1 do SceneObject.Destroy(object(code.transform:Child(i))) end
frames(2)
code:AddComponent("RawImage").texture = UIHelper.GenQRCode("https://rondel.example/share?kart=3", 240, 240)
code.transform.anchoredPosition, code.transform.sizeDelta = Vector2(0, -220), Vector2(240, 240)
frames(10)
picture("toolkit-marks")

-- ---- fingers ----
step "fingers"
ButtonEffectMgr.Clear()
ButtonEffectMgr.Add(0, true, ButtonEffectType.Scale, 1, 0.8, 0.1, 0)
ButtonEffectMgr.Add(0, true, ButtonEffectType.Brightness, 1, 0.5, 0.1, 0)
ButtonEffectMgr.Add(0, false, ButtonEffectType.Scale, 0.8, 1, 0.1, 0)
ButtonEffectMgr.Add(0, false, ButtonEffectType.Brightness, 0.5, 1, 0.1, 0)
local path, clicks = "GameRootView/Main/UIRoot/TopPanel/", 0
UIHelper.SetClick(donut, function() clicks = clicks + 1 end, nil, true, "")
touch(path .. "donut") wait(0.3)
expect(math.abs(donut.localScale.x - 0.8) < 0.01, "it shrinks under the finger")
picture("toolkit-pressed")
lift() wait(0.3)
expect(math.abs(donut.localScale.x - 1) < 0.01, "and grows back")
expectEqual(clicks, 1)
touch(path .. "donut") wait(0.3) touch(path .. "donut", 0, 0.5, 2) wait(0.3) lift()
expectEqual(donut.localScale.x, 1, "its size when a finger that slid off is lifted")
touch(path .. "donut") wait(1.2) lift()
expectEqual(clicks, 1, "a long press is no click")
tap(path .. "donut")
object(donut):GetComponent("ClickListener"):OnPointerClick()
expectEqual(clicks, 3, "scripts click, too")
local states = {}
UIHelper.SetToggle(cone, function(_, on) states[#states + 1] = on end)
tap(path .. "icecream") tap(path .. "icecream")
expect(#states == 2 and states[1] and not states[2], "a switch goes on and off")
local pinched = 0
object(bomb):AddComponent("MulitTouchScale").OnScale = function() pinched = pinched + 1 end
touch(path .. "bomb", 1, 0.6, 0.6) touch(path .. "bomb", 2, 0.9, 0.9) frames(3) lift(1) lift(2)
expect(pinched > 0, "two fingers on a menu's picture")
-- A script may still read an effect that the buttons have lost.
local effect = ButtonEffectMgr.Get(0)
ButtonEffectMgr.Clear()
expect(math.abs(effect.PointerDownEffect[0].To - 0.8) < 0.01, "the effect of a press")
expect(not ButtonEffectMgr.Get(0), "no effects")

-- ---- pictures of hidden views are given back ----
step "swapping"
local image = object(bomb:Find("icon")):GetComponent("Image")
local root = panel:AddComponent("SpriteReplaceRoot")
root:Replace()
expect(image.sprite == SpriteReplaceMgr.ReplaceSprite, "a placeholder")
local copy = SceneObject.Instantiate(object(bomb), panel.transform)
root:RevertSprite(false)
expect(image.sprite.name == "bomb", "its own again")
expectEqual(object(copy.transform:Find "icon"):GetComponent("Image").sprite.name, "bomb", "the picture of a copy made meanwhile")
SceneObject.Destroy(copy)
-- A picture that scripts have chosen meanwhile stays, also in their table.
amongScripts "Named = {}"
local names = panel:AddComponent("NameMapToLua")
names.LuaTableName, names.NameSprite = "Named", {{Name = "mark", sprite = image.sprite}}
root:Replace()
expect(amongScripts "return Named.mark" == SpriteReplaceMgr.ReplaceSprite, "a placeholder")
names.NameSprite[0].sprite = object(donut:Find("icon")):GetComponent("Image").sprite
root:RevertSprite(false)
expect(amongScripts "return Named.mark" == names.NameSprite[0].sprite, "the chosen one")
-- A bundle may be away when everything comes back, and return later.
root:Replace()
LuaSystem.ResourceManager.UnloadAssetBundle("newskilliconatlas", false)
SpriteReplaceMgr.RevertAll()
expect(image.sprite == SpriteReplaceMgr.ReplaceSprite, "a placeholder while its bundle is away")
UIHelper.SetObjImgByFullName(donut, "newskilliconatlas/donut", "icon") wait(0.5)
root:RevertSprite(false)
expect(image.sprite and image.sprite.name == "bomb", "its own, with its bundle")
-- Frames that are hidden before the first one has come play when they are shown again.
local icon = object(bomb:Find("icon"))
local film = icon:AddComponent("SequenceFrame")
film.AssetBundleName, film.PicName, film.Frames, film.Interval, film.ClearOnStop = "newskilliconatlas", "donut", 1, 0.1, true
icon:SetActive(false)
icon:SetActive(true) frames(1)
icon:SetActive(false)
icon:SetActive(true) wait(0.3)
expect(image.enabled and image.sprite and image.sprite.name == "donut", "the first frame")
local late = object(cone:Find "icon"):AddComponent "SequenceFrame"
late.AssetBundleName, late.PicName, late.Frames, late.Interval = "newskilliconatlas", "donut", 1, 0.1
late:Play() wait(0.3)
expectEqual(object(cone:Find "icon"):GetComponent("Image").sprite.name, "donut", "what a script has it play")
expectNoErrors()
