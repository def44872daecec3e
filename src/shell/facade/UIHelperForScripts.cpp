// Functions of UIHelper that only scripts use.
#include "camera/RzCameraPath.h"
#include "core/StringUtils.h"
#include "engine/Animator.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Font.h"
#include "engine/QrCode.h"
#include "engine/Screen.h"
#include "engine/Texture.h"
#include "engine/Tween.h"
#include "engine/Widgets.h"
#include "ui/ClickListener.h"
#include "ui/ToggleButton.h"
#include "ui/UIHelper.h"

using namespace engine;

// ---- sliders, switches, lists ----

static void SetProgress(Object* obj, float percent, const std::string& childName) {
  if (auto* slider = UIHelper::Part<Slider>(obj, childName)) slider->SetValue(percent);
}

static void SetProgressAnim(Object* obj, float percent, float frome, float time, const std::string& childName) {
  Ref<Slider> slider = UIHelper::Part<Slider>(obj, childName);
  if (!slider) return;
  slider->SetValue(frome);
  TweenTo<float>(
      slider, [slider] { return slider->GetValue(); }, [slider](float value) { slider->SetValue(value); }, percent,
      time);
}

static void SetOnSliderChange(Object* obj, const Function& luaFunc, const std::string& childName) {
  auto* slider = UIHelper::Part<Slider>(obj, childName);
  if (slider && luaFunc) slider->onValueChanged.event.Add([luaFunc](float value) { luaFunc(value); });
}

static ToggleButton* SetToggleState(Object* obj, bool toggle, bool ntf) {
  auto* button = UIHelper::Part<ToggleButton>(obj);
  if (button) button->SetToggleState(toggle, ntf);
  return button;
}

static void AddScrollRectEvent(Object* obj, const Function& func) {
  if (auto* scroll = UIHelper::Part<ScrollRect>(obj))
    scroll->onValueChanged.event.Add([func](Vector2 position) { func(position); });
}

// ---- layout ----

static RectTransform* RectOf(Object* obj) {
  Transform* node = UIHelper::ToTransform(obj);
  return node ? node->AsRect() : nullptr;
}

static void ResetRectOffSet(Object* obj) {
  RectTransform* rect = RectOf(obj);
  if (!rect) return;
  rect->SetOffsetMin({});
  rect->SetOffsetMax({});
}

static void ResetPanel(Object* obj) {
  RectTransform* rect = RectOf(obj);
  if (!rect) return;
  ResetRectOffSet(rect);
  rect->SetLocalPosition({});
  rect->SetLocalRotation({});
  rect->SetLocalScale(kOne);
}

// Places a tip where there is room: on the side of the screen away from the finger.
static bool SetToolTipPos(Object* pressObj, const PointerEvent& ped, Object* tipObj) {
  RectTransform *pressed = RectOf(pressObj), *tip = RectOf(tipObj);
  if (!pressed || !tip) return false;
  enum Corner { BottomLeft, TopLeft, TopRight };
  float x = ped.position.x / Screen::Size().x, y = ped.position.y / Screen::Size().y;
  Vector2 pivot{1, 0};
  Corner corner = TopLeft;
  if (x <= 0.4f) {
    pivot = {0, y <= 0.4f ? 0.0f : 1.0f};
    corner = TopRight;
  } else if (x >= 0.6f) {
    pivot.y = y <= 0.4f ? 0 : 1;
    corner = y <= 0.4f ? TopLeft : BottomLeft;
  } else if (y >= 0.5f) {
    corner = BottomLeft;
  }
  Vector3 corners[4];
  pressed->WorldCorners(corners);
  tip->SetPivot(pivot);
  tip->SetPosition(corners[corner]);
  return true;
}

// ---- the rest ----

static void PlayAnimation(Object* obj, const std::string& name) {
  if (auto* animator = UIHelper::Part<Animator>(obj)) animator->Play(name, 0.0f);
}

static void SetLayer(Object* obj, const std::string& layer, bool withChild) {
  SceneObject* object = UIHelper::ToGameObject(obj);
  int number = LayerByName(layer);
  if (!object || number < 0) return;
  object->layer = number;
  if (!withChild) return;
  for (Transform* node : object->GetComponentsInChildren<Transform>()) node->Owner().layer = number;
}

static int GetMask(const std::vector<std::string>& maskNames) {
  uint32_t mask = 0;
  for (const std::string& name : maskNames)
    if (int layer = LayerByName(name); layer >= 0) mask |= 1u << layer;
  return static_cast<int>(mask);
}

static std::vector<SceneObject*> GetGameSceneRootObjs() {
  Scene* scene = scenes::Find("Game");
  return scene ? scene->roots : std::vector<SceneObject*>();
}

static std::string RichTextSpace(const std::string& val, int count) {
  std::string text;
  for (int i = 0; i < std::min(count, 1000); ++i) text += "\u3000";
  return text + val;
}

static Texture* LoadTexture2DFromFile(const std::string& fileName) {
  auto bytes = fileName.empty() ? std::nullopt : files::Read(fileName);
  if (!bytes) return nullptr;
  try {
    return Texture::FromFile(*bytes);
  } catch (const std::exception&) {
    return nullptr;  // no picture, or one that is too large
  }
}
static Sprite* LoadSpriteFromFile(const std::string& fileName) {
  Texture* texture = LoadTexture2DFromFile(fileName);
  if (!texture) return nullptr;
  return Sprite::Create(texture, {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())});
}

// Draws over the texture, whose own size is used.
static void WriteQRCode(const std::string& contents, Needed<Texture> tex) {
  tex->SetPixels(QrCodePixels(contents, tex->Width(), tex->Height()));
}
static Texture* GenQRCode(const std::string& contents, int width, int height) {
  constexpr int kLargest = 2048;
  width = std::clamp(width, 1, kLargest);
  height = std::clamp(height, 1, kLargest);
  return Texture::Create(width, height, QrCodePixels(contents, width, height));
}

// The camera paths below `pathRoot` by the child's number; none for children that are no path.
static std::optional<std::map<int, RzCameraPath*>> GetCameraPathTrans(Transform* pathRoot) {
  if (!pathRoot) return {};
  std::map<int, RzCameraPath*> paths;
  for (int i = 0; i < pathRoot->ChildCount(); ++i) paths[i] = pathRoot->Child(i)->Owner().GetComponent<RzCameraPath>();
  return paths;
}

static std::string GetHostUserName() {
  std::string name = Device::UserName(), lower = name;
  for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  // Skips names that many machines share.
  if (lower != "administrator" && lower != "root" && name != "Unknown") return name;
  uint32_t hash = 2166136261u;
  for (char c : Device::HostName()) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  char text[16];
  std::snprintf(text, sizeof text, "%x-%x", hash >> 16, hash & 0xffff);
  return text;
}

// Without this function and the one that it asks.
static std::string GetStackTrace() {
  std::string stack = console::CallStack();
  return stack.substr(stack.find('\n', stack.find('\n') + 1) + 1);
}

static void DescribeUIHelper() {
  using U = UIHelper;
  Describe<U>("UIHelper")
      .Static("ToGameObject", &U::ToGameObject)
      .Static("ToTransform", &U::ToTransform)
      .Static("IsValid", &U::IsValid)
      .Static("Active", &U::Active)
      .Static("ActiveSoleChild", &U::ActiveSoleChild)
      .Static("HideAllChild", &U::HideAllChild)
      .Static("OperWithName", &U::OperWithName)
      .Static("Translucence", &U::Translucence)
      .Static("DoFade", &U::DoFade)
      .Static("Find", &U::Find)
      .Static("FindByIndex", &U::FindByIndex)
      .Static("FindWithCreate", &U::FindWithCreate)
      .Static("FindWithCreateByIndex", &U::FindWithCreateByIndex)
      .Static("ForeachChild", &U::ForeachChild)
      .Static("GetGameSceneRootObjs", &GetGameSceneRootObjs)
      .Static("GetCameraPathTrans", &GetCameraPathTrans)
      .Static("SetText", &U::SetText)
      .Static("SetTextId", &U::SetTextId)
      .Static("SetTextFormat", &U::SetTextFormat)
      .Static("RichTextSpace", &RichTextSpace)
      .Static("GetChar", &U::GetChar)
      .Static("GetImg", &U::GetImg)
      .Static("SetObjImgByFullName", &U::SetObjImgByFullName)
      .Static("SetObjImgByResName", &U::SetObjImgByResName)
      .Static("SetImgByFullName", &U::SetImgByFullName)
      .Static("SetImgByResName", &U::SetImgByResName)
      .Static("SetImgByResNameFunc", &U::SetImgByResNameFunc)
      .Static("SetColor", &U::SetColor)
      .Static("SetBrightness", &U::SetBrightness)
      .Static("LoadTexture2DFromFile", &LoadTexture2DFromFile)
      .Static("LoadSpriteFromFile", &LoadSpriteFromFile)
      .Static("SetProgress", &SetProgress)
      .Static("SetProgressAnim", &SetProgressAnim)
      .Static("SetOnSliderChange", &SetOnSliderChange)
      .Static("SetClick", &U::SetClick)
      .Static("SetToggle", &U::SetToggle)
      .Static("SetToggleState", &SetToggleState)
      .Static("AddScrollRectEvent", &AddScrollRectEvent)
      .Static("SetToolTipPos", &SetToolTipPos)
      .Static("ResetRectOffSet", &ResetRectOffSet)
      .Static("ResetPanel", &ResetPanel)
      .Static("PlayAnimation", &PlayAnimation)
      .Static("SetLayer", &SetLayer)
      .Static("GetMask", &GetMask)
      .Static("GenQRCode", &GenQRCode)
      .Static("WriteQRCode", &WriteQRCode)
      .Static("ToBase64", &StringUtils::ToBase64)
      .Static("FromeBase64", &StringUtils::FromBase64)
      .Static("GetStackTrace", &GetStackTrace)
      .Static("GetHostUserName", &GetHostUserName);
}
static const Description kUIHelperTypes(&DescribeUIHelper);
