/*
 * Serves the menu's scripts as one object for many tasks: the interface roots, the loading screen,
 * lists and input fields, web views, kart tables and the word filter. Init finds the roots and the
 * camera and loads the word list; the other methods work with what it found, and many do nothing
 * where a root is absent. DescribeUguiManager at the end ties the methods to the names by which
 * they are called from outside.
 */
#include "ui/UguiManager.h"

#include "app/App.h"
#include "app/Modules.h"
#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "core/GameObjectUtils.h"
#include "core/JsonHelper.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "core/Vibration.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Frame.h"
#include "engine/Input.h"
#include "engine/RoutineValues.h"
#include "engine/SceneLoading.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "menu/UI3DControl.h"
#include "platform/PellSDKManager.h"
#include "race/RzData.h"
#include "resource/InGameResManager.h"
#include "resource/ResourceManager.h"
#include "resource/VersionHelper.h"
#include "scene/RzGFXQuality.h"
#include "scene/SceneAsyncLoader.h"
#include "scripting/LuaBehaviour.h"
#include "scripting/LuaUtil.h"
#include "scripting/SoundManager.h"
#include "ui/LoadingPercent.h"
#include "ui/ScreenFit.h"
#include "ui/UIHelper.h"

using namespace engine;
using LuaSystem::LuaUtil;

namespace mygui {

// The stack of ForeachTransform, kept between calls so that its memory is used again. As there is
// just one, a visitor must not start another ForeachTransform: that would overwrite the walk in
// progress.
std::vector<Transform*> UguiManager::s_tbuf;

// ---- roots, loading screen, menu scene ----

void UguiManager::Init() {
  auto at = [](const char* path) {
    SceneObject* found = scenes::FindObject(path);
    return found ? &found->GetTransform() : nullptr;
  };
  _root = at("GameRootView/Main/UIRoot");
  _loadingRoot = at("GameRootView/Main/LoadingRoot");
  // UIBack lies beside the root, not below it, hence the way through the parent.
  if (_root && _root->Parent())
    if (Transform* back = _root->Parent()->Find("UIBack")) _commonBack = &back->Owner();
  if (Transform* eye = _root ? _root->Find("UICamera") : nullptr) _uiCamera = eye->Owner().GetComponent<Camera>();
  auto words = LuaSystem::ResourceManager::ReadString("sentiword.txt");
  // Without words SentiWords stays unset, which the two checking methods take as "no filter".
  if (!words || words->empty()) return;
  SentiWords.emplace();
  std::u16string text = ToUtf16(*words);
  // Splits at the ideographic comma, U+3001. For the last word `comma` is npos, and substr cuts
  // the oversized length at the end of the text. Two commas in a row, or one at the end, leave an
  // empty word, which the users of the list skip.
  for (size_t at = 0;;) {
    size_t comma = text.find(u'\u3001', at);
    SentiWords->push_back(text.substr(at, comma - at));
    if (comma == text.npos) break;
    at = comma + 1;
  }
}

void UguiManager::AddRootLua() {
  if (_root) _root->Owner().GetOrAddComponent<LuaSystem::LuaBehaviour>();
}

void UguiManager::OperateCommonBack(bool ret) {
  if (!_commonBack) return;
  _commonBack->SetActive(ret);
  // Hiding the back also returns the 3D show to its usual place; showing it leaves the place
  // alone.
  if (!ret) OnSet3DShowDefaultPos();
}

void UguiManager::OnSet3DShowDefaultPos() {
  if (MM::Get().MagicShow) MM::Get().MagicShow->OnSet3DShowDefaultPos();
}

void UguiManager::HideMainUI() {
  if (_root) UIHelper::Active(&_root->Owner(), false);
  // Only the camera below the back is switched off; the back itself keeps its state.
  UIHelper::Active(_commonBack, false, "UIBackCamera");
}

// Takes back what HideMainUI did before the load begins. Once the scene is there, the order is:
// the 3D show, the scripts, the music, and the caller's onReady last, so the caller finds the rest
// already told.
void UguiManager::OpenGameScene(std::function<void()> onReady) {
  if (_root) UIHelper::Active(&_root->Owner(), true);
  UIHelper::Active(_commonBack, true, "UIBackCamera");
  // onReady is moved into the callback, which owns it from then on.
  SceneAsyncLoader::LoadScene("Game", [onReady = std::move(onReady)] {
    if (MM::Get().MagicShow) MM::Get().MagicShow->OnGameSceneInit();
    LuaUtil::CallMethod("Game", "OnGameSceneReady");
    App::soundManager->ChangeMusic("Play_BGM_Hall");
    if (onReady) onReady();
  });
}

void UguiManager::OnTestInit() {
  LuaUtil::CallMethod("Game", "OnInitMain");
  RzData::Instance().menuData.InitTestData();
  App::soundManager->PlayMenuMainMusic("Play_BGM_Hall");
}

void UguiManager::ActiveSdk(bool ret) {
  if (_root) UIHelper::Active(&_root->Owner(), ret, "SdkUI");
}

void UguiManager::QuitApp() {
  Log::LogInfo("--------->quit app:");
  frame::Quit();
}

void UguiManager::ShowLoading(bool ret, bool isTrigger, Function func, bool isToMenu) {
  // Asking for the state it already has does nothing, so a second "show" neither clears memory nor
  // sets up the view again.
  if (!_loadingRoot || _loadingRoot->Owner().ActiveSelf() == ret) return;
  _loadingRoot->Owner().SetActive(ret);
  if (!ret) return;
  // Clears memory when the loading screen is switched on, and not when it is switched off.
  LuaUtil::ClearMemory();
  SetupLoading(isTrigger, std::move(func), isToMenu);
}

// Also callable by itself, to set up the view without switching the screen. A view without
// LoadingPercent is left as it is.
void UguiManager::SetupLoading(bool isTrigger, Function func, bool isToMenu) {
  Transform* view = _loadingRoot ? _loadingRoot->Find("LoadingView") : nullptr;
  if (auto* percent = view ? view->Owner().GetComponent<LoadingPercent>() : nullptr)
    percent->OnInit(isTrigger, func, isToMenu);
}

// Hides the main interface once the loading screen is on. It lets one step pass, then waits for as
// long as the loading root exists and is off.
Routine UguiManager::HideMainAfterLoading() {
  auto root = _root, loading = _loadingRoot;  // the routine may outlive this object
  co_yield nullptr;
  while (loading && !loading->Owner().ActiveSelf()) co_yield nullptr;
  // Asked again, since either object may have gone during the wait. If the loading root has gone,
  // the main interface stays visible.
  if (root && loading) root->Owner().SetActive(false);
}

// ---- objects of the interface ----

void UguiManager::ShowPanels(const std::string& uiName, bool ret) {
  Transform* panel = _root ? _root->Find(UIPath + uiName) : nullptr;
  if (!panel) return;
  // Hiding does not deactivate the panel: it stays active and is only moved away to (1000, 1000).
  // Showing activates it and brings it back to the origin.
  if (ret) UIHelper::Active(&panel->Owner(), true);
  panel->SetPosition(ret ? Vector3() : Vector3{1000, 1000, 0});
}

void UguiManager::SetLayerStringRecursively(SceneObject* obj, const std::string& layer) {
  int number = LayerByName(layer);
  // A negative number stands for a layer name that is not known; nothing is changed then.
  if (!obj || number < 0) return;
  ForeachTransform(&obj->GetTransform(), [number](Transform* at) {
    at->Owner().layer = number;
    // False means go on, so the walk reaches the whole tree.
    return false;
  });
}

// Walks the tree with a stack of its own instead of recursion. The last child comes first: a root
// with children A and B is visited as root, B, all below B, then A. When the visitor returns true,
// the whole walk ends, not just that branch. `root` must not be null, as it is handed to the
// visitor unchecked.
void UguiManager::ForeachTransform(Transform* root, const std::function<bool(Transform*)>& visitor) {
  s_tbuf.assign(1, root);
  while (!s_tbuf.empty()) {
    Transform* top = s_tbuf.back();
    // The visitor runs before the children are read, so children it adds are visited too, but it
    // must not destroy the object it was given.
    if (visitor(top)) break;
    s_tbuf.pop_back();
    s_tbuf.insert(s_tbuf.end(), top->Children().begin(), top->Children().end());
  }
  s_tbuf.clear();
}

void UguiManager::DeleteChildren(Needed<SceneObject> obj) { GameObjectUtils::DestroyChildren(*obj); }

Font* UguiManager::GetFontByName(const std::string& name) { return resources::Load<Font>(name); }
SceneObject* UguiManager::GetResLoadGO(const std::string& resName) { return InGameResManager::LoadPrefab(resName); }

void UguiManager::SetLoopListLength(Needed<SceneObject> list, int len,
                                    std::function<void(SceneObject*, int)> createdFunc) {
  auto& loop = list->GetOrAddComponent<LoopScrollRect>();
  // The old cells go before the function that fills them is replaced; only then do the new length
  // and the refresh follow.
  loop.ClearCells();
  loop.cellItemCreatedFunc = std::move(createdFunc);
  loop.totalCount = len;
  loop.RefreshCells();
}

void UguiManager::OnEditEnd(Needed<InputField> field, Function f) {
  // The listener keeps the field as a Ref rather than a bare pointer and passes it on after the
  // text. Each call adds one more listener; those from before are not removed.
  field->onEndEdit.event.Add([field = Ref<InputField>(field), f](const std::string& text) { f(text, field.Get()); });
}
void UguiManager::OnValueChange(Needed<InputField> field, Function f) {
  field->onValueChanged.event.Add(
      [field = Ref<InputField>(field), f](const std::string& text) { f(text, field.Get()); });
}
void UguiManager::OnScrollValueChange(Needed<ScrollRect> scroll, Function f) {
  scroll->onValueChanged.event.Add([f](Vector2 position) { f(position); });
}
void UguiManager::OnChangePadding(Needed<SceneObject> obj, int value) {
  // Only the top padding is changed, and only for objects with a grid layout.
  if (auto* grid = obj->GetComponent<GridLayoutGroup>()) grid->padding.top = value;
}

// Gives the rectangle of the parent, or null after writing an error that names the object, so
// callers only need to test for null.
static RectTransform* ParentRect(Transform* of) {
  RectTransform* rect = of && of->Parent() ? of->Parent()->AsRect() : nullptr;
  if (!rect) console::Error("no interface rectangle above " + (of ? of->Name() : "none"));
  return rect;
}

// Goes from the world to the screen through `cam`, then from the screen into the parent's
// rectangle through the interface camera. The two cameras must not be swapped: the first sees the
// object in the world, the second the interface.
void UguiManager::SetPosWorldToRectTrans(Needed<RectTransform> rt, Vector3 realPos, Camera* cam) {
  RectTransform* parent = ParentRect(rt);
  if (!parent || !cam) return;
  Vector2 local;
  ui::ScreenPointToLocal(*parent, cam->WorldToScreenPoint(realPos).XY(), _uiCamera, local);
  rt->SetAnchoredPosition(local);
}

// Measures the pointer's position, not that of `trans`, which only serves to find the parent
// rectangle. Without such a parent, a default Vector2 comes back.
Vector2 UguiManager::GetUiPosFromTrans(Transform* trans, Camera* cam) {
  Vector2 local;
  if (RectTransform* parent = ParentRect(trans)) ui::ScreenPointToLocal(*parent, Input::MousePosition(), cam, local);
  return local;
}

// ---- device and settings ----

std::string UguiManager::GetSystemDeviceName() { return Device::Model(); }
std::string UguiManager::GetSystemDeviceNameJson() {
  auto json = std::make_shared<Map>();
  json->Set("modelPhone", GetSystemDeviceName());
  return JsonHelper::Write(json, -1);
}
std::string UguiManager::GetSystemUID() { return PellSDKManager::GetUUID(); }

bool UguiManager::IsAndroidLevelOk() {
  constexpr int kDesktopLevel = 30;  // a desktop counts as a phone of today
  Log::LogInfo("--------->check android sdk level:");
  auto* text = resources::Load<TextAsset>("AndroidRequest");
  // No asset, or text that is not a number, counts as 0, so the check passes.
  int required = text ? StringUtils::ParseInt(text->text).value_or(0) : 0;
  Log::LogInfo("--------->require android sdk level:" + std::to_string(required));
  // The level has to be above the required one: 29 passes, 30 does not.
  bool ok = kDesktopLevel > required;
  Log::LogInfo((ok ? "--------->android sdk level is ok:" : "--------->android sdk level too low:") +
               std::to_string(kDesktopLevel));
  return ok;
}

void UguiManager::ShowWebView(SceneObject* go, const std::string& strUrl) {
  RectTransform* rect = go ? go->GetRect() : nullptr;
  if (!rect) return;
  Vector3 corners[4];
  rect->WorldCorners(corners);
  // Opposite corners give the lower and the upper end of the rectangle on the screen; their
  // difference is its size.
  Vector2 low = ui::WorldToScreen(_uiCamera, corners[0]), high = ui::WorldToScreen(_uiCamera, corners[2]);
  RzData& data = RzData::Instance();
  // The web view is given pixels of the initial screen size, while the corners are in those of the
  // present one. With 1920 at first and 960 now, the factor is 2, and a width of 300 becomes 600.
  Vector2 scale{static_cast<float>(data.InitScreenWidth) / Screen::Size().x,
                static_cast<float>(data.InitScreenHeight) / Screen::Size().y};
  // Fractions are cut off, not rounded. The 108 is added after scaling, so it does not change with
  // the screen size.
  PellSDKManager::OpenWebView(strUrl, static_cast<int>(scale.x * (high.x - low.x)),
                              static_cast<int>(scale.y * (high.y - low.y)), static_cast<int>(scale.x * low.x),
                              static_cast<int>(scale.y * low.y) + 108, false, false);
}
void UguiManager::ShowWebViewFullScreen(const std::string& strUrl) {
  // Relies on ScreenFit::Init having run; until then both sizes are 0.
  PellSDKManager::OpenWebView(strUrl, ScreenFit::ScreenWidth, ScreenFit::ScreenHeight, 0, 0, true, true);
}

std::string UguiManager::GetVersionString() { return Patch::VersionHelper::GetVersionString(); }
std::string UguiManager::GetMainVersion() {
  auto* data = resources::Load<TextAsset>("BuildData");
  auto lines = StringUtils::Split(data ? data->text : "", '\n');
  // The version is the third line of the text. With fewer lines, or no asset at all, it is
  // "1.0.0".
  return lines.size() > 2 ? lines[2] : "1.0.0";
}

// ---- tables ----

// Ids without a row leave zeros.
static void Copy(const UguiManager::KartCfg& row, RzKartUnitCfg& to) {
  if (row) row->CopyTo(to);
}
// Adds to what is already there, so a Copy or a cleared target has to come first. An id without a
// row adds nothing.
static void AddUp(const UguiManager::KartCfg& row, RzKartUnitCfg& to) {
  if (row) row->AddTo(to);
}

// Fills and returns the shared `cfg`, which GetPlanUnitCfg uses as well. The next call of either
// one changes the object an earlier caller still holds.
UguiManager::KartCfg UguiManager::GetDetailUnitCfg(int type, int typeid_, int wheelId) {
  RzConfig& tables = RzConfig::Instance();
  *cfg = {};
  // Any type other than Role is treated as a kart, with its wheels added on top.
  if (type == static_cast<int>(ItemType::Role)) {
    Copy(config::RowAt(tables.CharParamCfg.chars, typeid_), *cfg);
  } else {
    Copy(config::RowAt(tables.KartCfg.karts, typeid_), *cfg);
    AddUp(config::RowAt(tables.WheelParamCfg.wheels, wheelId), *cfg);
  }
  return cfg;
}

// Makes a new row on each call, unlike its two neighbours, so several results can be held side by
// side. Here a tyre is a type of its own, and an unknown type gives a fresh row with nothing
// copied in.
UguiManager::KartCfg UguiManager::GetUnitCfgByType(int type, int typeId) {
  RzConfig& tables = RzConfig::Instance();
  auto row = std::make_shared<RzKartUnitCfg>();
  switch (static_cast<ItemType>(type)) {
    case ItemType::Role: Copy(config::RowAt(tables.CharParamCfg.chars, typeId), *row); break;
    case ItemType::Kart: Copy(config::RowAt(tables.KartCfg.karts, typeId), *row); break;
    case ItemType::Tyre: Copy(config::RowAt(tables.WheelParamCfg.wheels, typeId), *row); break;
    default: break;
  }
  return row;
}

UguiManager::KartCfg UguiManager::GetPlanUnitCfg(int charId, int kartId, int wheelId) {
  RzConfig& tables = RzConfig::Instance();
  *cfg = {};
  // The kart has to be first: Copy writes over the target, while the wheels and the character are
  // added to it.
  Copy(config::RowAt(tables.KartCfg.karts, kartId), *cfg);
  AddUp(config::RowAt(tables.WheelParamCfg.wheels, wheelId), *cfg);
  AddUp(config::RowAt(tables.CharParamCfg.chars, charId), *cfg);
  return cfg;
}

// ---- words and reports ----

// One unit for one unit, so that places stay the same.
static std::u16string LowerUnits(std::u16string text) {
  // Covers A to Z and U+00C0 to U+00DE without the multiplication sign U+00D7. In both ranges the
  // small letter lies 32 higher: U+00C9 becomes U+00E9. Other scripts pass unchanged.
  for (char16_t& unit : text)
    if ((unit >= u'A' && unit <= u'Z') || (unit >= 0xC0 && unit <= 0xDE && unit != 0xD7)) unit += 32;
  return text;
}

bool UguiManager::IsWordValid(const std::string& wordToCheck) {
  if (!SentiWords) return true;
  // Spaces and these marks are refused outright, but only when a word list was loaded, as the line
  // above returns first.
  if (wordToCheck.find_first_of(" ,./\\?") != wordToCheck.npos) return false;
  std::u16string lower = LowerUnits(ToUtf16(wordToCheck));
  // A listed word counts anywhere, even inside a longer one: "bad" refuses "Badge". Empty entries
  // are skipped, because an empty word is found in every text.
  for (const std::u16string& word : *SentiWords)
    if (!word.empty() && lower.find(word) != lower.npos) return false;
  return true;
}

std::string UguiManager::GetValidString(const std::string& wordToCheck) {
  if (!SentiWords) return wordToCheck;
  // The search runs on the small-letter copy, and the result keeps the original capitals. This
  // works because both have the same length, unit for unit.
  std::u16string text = ToUtf16(wordToCheck), masked = LowerUnits(text);
  // With "bad" on the list, "My Badge" becomes "My ***ge". Stars stay in `masked` for the words
  // that follow. Moving on by the word's length ends the loop even for a word made of stars, and
  // an empty word would never move on, hence the test.
  for (const std::u16string& word : *SentiWords)
    for (size_t at = 0; !word.empty() && (at = masked.find(word, at)) != masked.npos; at += word.size())
      masked.replace(at, word.size(), word.size(), u'*');
  for (size_t i = 0; i < text.size(); ++i)
    if (masked[i] == u'*') text[i] = u'*';
  return ToUtf8(text);
}

// Puts the parts into the message as they are, without escaping, so a comma or brace in `tag` or
// `ext` reads like part of the format.
void UguiManager::SendMarkStep(const std::string& tag, int mainId, int subId, const std::string& ext) {
  PellSDKManager::Retention("guide|{Tag:" + tag + ",MainID:" + std::to_string(mainId) +
                            ",SubId:" + std::to_string(subId) + ",Extend:" + ext + "}");
}

}  // namespace mygui

// Lists what can be called by name from outside. The strings are the contract: a method may be
// renamed here, but a string, odd spelling included, has to stay as its callers write it. The plus
// sign before a lambda turns it into a plain function pointer, and such an operation takes the
// object as its first parameter even if it does not use it.
static void DescribeUguiManager() {
  using U = mygui::UguiManager;
  using LuaSystem::ConfigHelper;
  // Rows by their place in the list.
#define ROW_AT(name, table, list) \
  .Operation(                     \
      name, +[](U&, int id) { return config::RowAt(RzConfig::Instance().table.list, id); })
  Describe<LoadingPercent>("LoadingPercent", "Component");
  Describe<U>("mygui.UguiManager")
      .Field("isTutorial", &U::isTutorial)
      .Property("UIRoot", &U::UIRoot)
      .Property("UICamera", &U::UICamera)
      .Operation("AddRootLua", &U::AddRootLua)
      .Operation(
          "OnMainViewShow", +[](U&) {})
      .Operation(
          "OnGameSceneReady", +[](U&) {})
      .Operation("OperateCommonBack", &U::OperateCommonBack)
      .Operation("OnSet3DShowDefaultPos", &U::OnSet3DShowDefaultPos)
      .Operation("HideMainUI", &U::HideMainUI)
      .Operation("OpenGameScene", &U::OpenGameScene)
      .Operation("OnTestInit", &U::OnTestInit)
      .Operation("ActiveSdk", &U::ActiveSdk)
      .Operation("QuitApp", &U::QuitApp)
      .Operation("ShowLoading", &U::ShowLoading)
      .Operation("SetupLoading", &U::SetupLoading)
      .Operation("HideMainAfterLoading", &U::HideMainAfterLoading)
      .Operation("ShowPanels", &U::ShowPanels)
      .Operation("SetLayerStringRecursively", &U::SetLayerStringRecursively)
      .Operation("DeleteChildren", &U::DeleteChildren)
      .Operation("GetFontByName", &U::GetFontByName)
      .Operation("GetResLoadGO", &U::GetResLoadGO)
      .Operation("SetLoopListLength", &U::SetLoopListLength)
      .Operation("OnEditEnd", &U::OnEditEnd)
      .Operation("OnValueChange", &U::OnValueChange)
      .Operation("OnScrollValueChange", &U::OnScrollValueChange)
      .Operation("OnSetLayoutLeft", &U::OnSetLayoutLeft)
      .Operation("OnChangePadding", &U::OnChangePadding)
      .Operation("SetPosWorldToRectTrans", &U::SetPosWorldToRectTrans)
      .Operation("GetUiPosFromTrans", &U::GetUiPosFromTrans)
      .Operation("GetSystemDeviceName", &U::GetSystemDeviceName)
      .Operation("GetSystemDeviceNameJson", &U::GetSystemDeviceNameJson)
      .Operation("GetSystemUID", &U::GetSystemUID)
      .Operation(
          "GetHashPid", +[](U&) { return SDKConfig::HashPid; })
      .Operation(
          "GetHashValue", +[](U&) { return SDKConfig::HashValue; })
      .Operation(
          "IsGyroSupport", +[](U&) { return false; })
      .Operation("IsAndroidLevelOk", &U::IsAndroidLevelOk)
      .Operation("ShowWebView", &U::ShowWebView)
      .Operation("ShowWebViewFullScreen", &U::ShowWebViewFullScreen)
      .Operation("GetMainVersion", &U::GetMainVersion)
      .Operation(
          "SetVibrationOn", +[](U&, bool on) { Vibration::Instance().SetVibrationOn(on); })
      .Operation(
          "GetVibrationState", +[](U&) { return Vibration::Instance().GetVibrationState(); })
      .Operation(
          "SetHighResOn", +[](U&, bool on) { RzGFXQuality::Instance().SetHighResOn(on); })
      .Operation(
          "GetHighResState", +[](U&) { return RzGFXQuality::Instance().HighRes(); })
      .Operation(
          "SetHighFpsOn", +[](U&, bool on) { RzGFXQuality::Instance().SetHighFpsOn(on); })
      .Operation(
          "GetHighFpsState", +[](U&) { return RzGFXQuality::Instance().HighFps(); })
      .Operation(
          "GetGFXQualityLevel", +[](U&) { return RzGFXQuality::Instance().Level(); })
      .Operation(
          "GetDefautlGFXQualityLevel", +[](U&) { return RzGFXQuality::Instance().DefaultLevel(); })
      .Operation(
          "SetGFXQualityLevel", +[](U&, int level) { RzGFXQuality::Instance().Apply(level); })
      .Operation(
          "EnableGfxDebug", +[](U&) { RzGFXQuality::Instance().gfx_debug = true; })
      .Operation(
          "DisableGfxDebug", +[](U&) { RzGFXQuality::Instance().gfx_debug = false; })
      .Operation("GetDetailUnitCfg", &U::GetDetailUnitCfg)
      .Operation("GetUnitCfgByType", &U::GetUnitCfgByType)
      .Operation("GetPlanUnitCfg", &U::GetPlanUnitCfg) ROW_AT("GetDetailRoleCfg", KartRoleCfg, kart_roles)
          ROW_AT("GetDetailRzBodyCfg", KartBodyCfg, kart_bodies)
              ROW_AT("GetDetailRzWheelCfg", KartWheelCfg, kart_wheels)
                  ROW_AT("GetAerialCfg", DecoAerialCfg, deco_aerials) ROW_AT("GetNitroCfg", DecoNitroCfg, deco_nitros)
                      ROW_AT("GetPaintCfg", DecoPaintCfg, deco_paints) ROW_AT("GetMallPackCfg", MallPackCfg, mallPacks)
                          ROW_AT("GetTreadCfg", DecoTyreCfg, deco_tyres)
      .Operation(
          "GetPlanScore",
          +[](U&, int role, int kart, int wheel) { return ConfigHelper::CalPowerScore(role, kart, wheel); })
      .Operation(
          "GetLanguageString", +[](U&, const std::string& key) { return LocalizationMgr::GetTextById(key); })
      .Operation("IsWordValid", &U::IsWordValid)
      .Operation("GetValidString", &U::GetValidString)
      // Class-wide, and callable through the object.
      .Static("GetVersionString", &U::GetVersionString)
      .Static("SendMarkStep", &U::SendMarkStep)
      // Panels of an older kind: nothing is left of them but their names.
      .Static(
          "UpdateAlpha", +[](const Value&) {})
      .Static(
          "UpdateOrder", +[](const Value&) {})
      .Static(
          "HidePanel", +[](const Value&, bool) {})
      .Static(
          "CreatePanelInfo", +[](const std::string&, const Value&) { return Value(); });
#undef ROW_AT
}
// Constructed during static initialization, which hands over the function above without anyone
// having to call it by name.
static const engine::Description kUguiManagerTypes(&DescribeUguiManager);
