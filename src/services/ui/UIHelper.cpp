/*
 * Gives the user interface short calls that work on a component or a scene object alike. A call
 * first resolves what it was given, often together with a child's name, to the object or part it
 * means, and does nothing or returns null if there is none. Pictures arrive later through a
 * callback, so a list shared by all picture calls records which request is the newest for each
 * image. Localized texts, brightness, click listeners and toggles are components that are looked
 * up and added when needed, so repeated calls reuse them.
 */
#include "ui/UIHelper.h"

#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Text.h"
#include "resource/ResourceManager.h"
#include "scripting/DTMgr.h"
#include "ui/Brightness.h"
#include "ui/ClickListener.h"
#include "ui/Localization.h"
#include "ui/ToggleButton.h"

using namespace engine;

// A null pointer passes through both casts and comes out as null, so callers need not test first.
// Objects that are neither kind also give null.
SceneObject* UIHelper::ToGameObject(Object* obj) {
  if (auto* component = dynamic_cast<Component*>(obj)) return &component->Owner();
  return dynamic_cast<SceneObject*>(obj);
}

Transform* UIHelper::ToTransform(Object* obj) {
  SceneObject* object = ToGameObject(obj);
  return object ? &object->GetTransform() : nullptr;
}

static SceneObject* Target(Object* obj, const std::string& childName) {
  Transform* found = UIHelper::Find(obj, childName);
  return found ? &found->Owner() : nullptr;
}

// Returns a copy of the list, because switching a child on or off can run code that changes the
// parent's children during the loop.
static std::vector<Transform*> ChildrenOf(Object* obj) {
  Transform* node = UIHelper::ToTransform(obj);
  return node ? std::vector(node->Children().begin(), node->Children().end()) : std::vector<Transform*>();
}

// ---- showing and hiding ----

void UIHelper::Active(Object* obj, bool bActive, const Text& childName) {
  if (SceneObject* target = Target(obj, childName)) target->SetActive(bActive);
}

// Children with the name get bActive and the others get the opposite. For A, B and C with the name
// B, true shows only B, while false hides B and shows A and C. With an empty name nothing matches:
// true hides all, false shows all, and the result is null. If several share the name, the last one
// is returned.
Transform* UIHelper::ActiveSoleChild(Object* obj, bool bActive, const Text& childName) {
  Transform* found = nullptr;
  for (Transform* child : ChildrenOf(obj)) {
    bool isIt = !childName.empty() && child->Name() == childName;
    if (isIt) found = child;
    child->Owner().SetActive(isIt == bActive);
  }
  return found;
}

// The result is the last child, or null if there are none.
SceneObject* UIHelper::HideAllChild(Object* obj) {
  SceneObject* last = nullptr;
  for (Transform* child : ChildrenOf(obj)) {
    last = &child->Owner();
    last->SetActive(false);
  }
  return last;
}

void UIHelper::OperWithName(Object* obj, const Text& name, bool oper) {
  SceneObject* object = ToGameObject(obj);
  if (!object) return;
  // Compares only the beginning of the name: "item" also takes in "item1" and "items", and an
  // empty name matches every node found.
  for (Transform* node : object->GetComponentsInChildren<Transform>(true))
    if (node->Name().starts_with(name)) node->Owner().SetActive(oper);
}

void UIHelper::Translucence(Object* obj, float val, const Text& childName) {
  // The group is added on first use and stays, so later calls only change its alpha.
  if (SceneObject* target = Target(obj, childName)) target->GetOrAddComponent<CanvasGroup>().alpha = val;
}

void UIHelper::DoFade(Object* obj, float from, float to, float time, bool isSingle, const Function& func) {
  Transform* node = ToTransform(obj);
  if (!node) return;
  // The object is shown before the fade starts, and nothing here hides it afterwards, even when
  // the fade ends at 0.
  node->Owner().SetActive(true);
  auto tween = isSingle ? LuaSystem::DTMgr::DoSingleFadeValue(node, from, to, time, 0)
                        : LuaSystem::DTMgr::DoFadeValue(node, from, to, time, 0);
  // If no tween was made, func is not called at all, so callers cannot count on it for clean-up.
  if (tween && func) tween->OnComplete([func] { func(); });
}

// ---- children ----

Transform* UIHelper::Find(Object* obj, const std::optional<Text>& childName) {
  // Without a name the result is null, not the object itself.
  Transform* node = ToTransform(obj);
  return node && childName ? node->Find(*childName) : nullptr;
}

Transform* UIHelper::FindByIndex(Object* obj, int index) {
  Transform* node = ToTransform(obj);
  return node ? node->Child(index) : nullptr;
}

static Transform* CopyInto(Transform& parent, const std::string& name, Object* instObj) {
  SceneObject* source = UIHelper::ToGameObject(instObj);
  if (!source) return nullptr;
  SceneObject* made = Instantiate(*source, &parent);
  // The name is what lets the next FindWithCreate discover this copy; without it every call would
  // add another one.
  made->name = name;
  // Scale and position are reset so that the copy does not keep those of its source.
  made->GetTransform().SetLocalScale(kOne);
  made->GetTransform().SetLocalPosition({});
  return &made->GetTransform();
}

// The source is used only when no such child exists; an existing one is returned as it is.
Transform* UIHelper::FindWithCreate(Object* obj, const Text& childName, Object* instObj) {
  Transform* parent = ToTransform(obj);
  if (!parent) return nullptr;
  Transform* found = parent->Find(childName);
  return found ? found : CopyInto(*parent, childName, instObj);
}

Transform* UIHelper::FindWithCreateByIndex(Object* obj, int index, Object* instObj) {
  Transform* parent = ToTransform(obj);
  if (!parent) return nullptr;
  // Adds one copy at most, however far the index lies beyond the end. With 3 children and an index
  // of 5, a single child named "5" is made, so lists should be filled in order.
  return index < parent->ChildCount() ? parent->Child(index) : CopyInto(*parent, std::to_string(index), instObj);
}

void UIHelper::ForeachChild(Object* obj, const std::function<void(Transform*, int)>& func) {
  // Walks the living list, unlike ChildrenOf: func may add children or destroy the node, as both
  // are looked at again before each round. If func removes the current child, the next one moves
  // into its place and is skipped.
  Ref<Transform> node = ToTransform(obj);
  for (int i = 0; node && i < node->ChildCount(); ++i) func(node->Child(i), i);
}

// ---- texts ----

void UIHelper::SetText(Object* obj, const Text& strText, const Text& childName) {
  if (auto* text = Part<engine::Text>(obj, childName)) text->SetText(strText);
}

// Finds the component of the wanted kind, or adds it where the object has a text to write to.
// Without either the result is null and the callers do nothing.
template <class T>
static T* LocalizedOn(Object* obj, const std::string& childName) {
  SceneObject* target = Target(obj, childName);
  if (!target) return nullptr;
  T* found = target->GetComponent<T>();
  if (!found && target->GetComponent<Text>()) found = target->AddComponent<T>();
  // One of the other kind lets go of the text. This one writes it anew, also where SetText has changed it since.
  if (found)
    for (LocalizedText* text : target->GetComponents<LocalizedText>()) text->TextID.clear();
  return found;
}
void UIHelper::SetTextId(Object* obj, const Text& strId, const Text& childName) {
  // The ID is set after LocalizedOn has cleared it everywhere on the object, so exactly this
  // component owns the text again.
  if (auto* text = LocalizedOn<LocalizationText>(obj, childName)) text->SetTextID(strId);
}
void UIHelper::SetTextFormat(Object* obj, const Text& strId, const std::vector<Text>& args, const Text& childName) {
  if (auto* text = LocalizedOn<LocalizationFormat>(obj, childName)) text->SetTextFormat(strId, args);
}

// Shortens a text by width: units from 128 upwards count 2, others 1. "abcdef" with a len of 3
// gives "abc" plus repleace. A text that just reaches len gets repleace too. A wide letter at the
// edge is kept whole, so the result may be one wider than len. At least one letter remains, and an
// empty text comes back as it is.
std::string UIHelper::GetChar(const Text& str, int len, const Text& repleace) {
  std::u16string units = ToUtf16(str);
  for (size_t i = 0; i < units.size(); ++i) {
    len -= units[i] >= 128 ? 2 : 1;
    if (len > 0) continue;
    // Both halves of a letter that has two units.
    if (units[i] >= 0xd800 && units[i] < 0xdc00) ++i;
    // The index may point past the last unit after the step above; substr then simply stops at the
    // end.
    return ToUtf8(std::u16string_view(units).substr(0, i + 1)) + repleace;
  }
  return str;
}

// ---- pictures ----

Image* UIHelper::GetImg(Object* obj, const Text& childName) { return Part<Image>(obj, childName); }

namespace {

// Cells of lists are used again: only the last request for a picture may still change it.
struct SpriteRequest {
  // Does not keep to a raw pointer, since the image can be destroyed while its picture is loading.
  Ref<Image> image;
  uint32_t number;
};
// Allocated once and never freed, so a callback that arrives late during shutdown still finds the
// list.
std::vector<SpriteRequest>& Requests() {
  static auto* requests = new std::vector<SpriteRequest>;
  return *requests;
}

// Gives each request its own number and lets the list hold at most one for an image. If a cell
// asks for A as number 1 and then for B as number 2, number 1 is struck out. When A arrives it
// finds no entry and counts as outdated; B finds its own and is the newest.
void RequestSprite(Image& image, const std::string& bundle, const std::string& name,
                   std::function<void(Image&, Sprite*, bool newest)> done) {
  static uint32_t last = 0;
  uint32_t number = ++last;
  image.waitsForSprite = true;  // no plain white while it comes, or where there is none
  image.SetAllDirty();
  // Also clears out requests whose image is gone. It must run before the new entry is added, or it
  // would remove that one as well.
  std::erase_if(Requests(), [&](auto& request) { return !request.image || request.image.Get() == &image; });
  // Entered before the load starts, so that even an answer given during the call finds its entry.
  Requests().push_back({&image, number});
  LuaSystem::ResourceManager::LoadCommonSprite(bundle, name, [=, image = Ref<Image>(&image)](Sprite* sprite) {
    // The number of erased entries is the answer: 1 for the newest request, 0 for one that was
    // replaced.
    size_t pending = std::erase_if(Requests(), [&](auto& request) { return request.number == number; });
    // Runs for outdated requests too, so done has to look at newest itself. It is left out when
    // the image is gone.
    if (image) done(*image, sprite, pending > 0);
  });
}

void ShowSprite(Image& image, Sprite* sprite, bool newest) {
  if (!newest) return;
  image.SetSprite(sprite);
  image.SetEnabled(true);
}

// "bundle/sprite", and nothing else.
std::optional<std::pair<std::string, std::string>> SplitName(const std::string& resName) {
  // "icons/sword" gives the pair icons and sword; "sword" or "a/b/c" gives nothing.
  auto parts = StringUtils::Split(resName, '/');
  if (parts.size() != 2) return {};
  return std::pair(parts[0], parts[1]);
}

}  // namespace

void UIHelper::SetObjImgByResName(Object* obj, const Text& abName, const Text& picName, const Text& childName) {
  Image* image = GetImg(obj, childName);
  if (!image) return;
  // An image that already has a picture goes on showing it until the new one comes; one without
  // stays hidden.
  image->SetEnabled(image->sprite);
  RequestSprite(*image, abName, picName, &ShowSprite);
}

void UIHelper::SetObjImgByFullName(Object* obj, const Text& resName, const Text& childName) {
  if (auto name = SplitName(resName)) return SetObjImgByResName(obj, name->first, name->second, childName);
  // With an unusable name no request is made, so the old picture stays and an earlier request may
  // still arrive and replace it.
  if (Image* image = GetImg(obj, childName)) image->SetEnabled(image->sprite);
}

void UIHelper::SetImgByFullName(Image* img, const Text& resName) {
  auto name = SplitName(resName);
  if (!img || !name) return;
  // Leaves the enabled state alone, before and after loading, so a hidden image stays hidden,
  // unlike with ShowSprite.
  RequestSprite(*img, name->first, name->second, [](Image& image, Sprite* sprite, bool newest) {
    if (newest) image.SetSprite(sprite);
  });
}

void UIHelper::SetImgByResNameFunc(Image* img, const Text& abName, const Text& picName, const Function& func) {
  if (!img) return;
  img->SetEnabled(img->sprite);
  RequestSprite(*img, abName, picName, [=](Image& image, Sprite* sprite, bool newest) {
    if (!sprite) console::Info("none  pic  ab = " + abName + ",  picName =" + picName);
    ShowSprite(image, sprite, newest);
    // Called for outdated and failed requests as well, so it tells that loading has ended, not
    // that this picture is shown. If the image is gone it is not called.
    if (func) func();
  });
}
void UIHelper::SetImgByResName(Image* img, const Text& abName, const Text& picName) {
  SetImgByResNameFunc(img, abName, picName, {});
}

void UIHelper::SetColor(Object* obj, Color color, const Text& childName) {
  // Replaces the whole colour, alpha included.
  if (auto* graphic = Part<Graphic>(obj, childName)) graphic->color = color;
}

void UIHelper::SetBrightness(Object* obj, float val) {
  SceneObject* object = ToGameObject(obj);
  if (!object) return;
  auto* brightness = object->GetComponent<Brightness>();
  // A value of 1 adds no component, but an existing one is still given it, which undoes an earlier
  // change.
  if (!brightness && val != 1) brightness = object->AddComponent<Brightness>();
  if (brightness) brightness->SetBrightness(val);
}

// ---- input ----

ClickListener* UIHelper::SetClick(Object* obj, Clicked func, const Text& childName, bool useNormalEffect,
                                  const Text& soundName) {
  SceneObject* target = Target(obj, childName);
  if (!target) return nullptr;
  ClickListener* listener = ClickListener::LuaGet(target, 0);
  // Replaces the earlier handler instead of adding to it. Sound and effect are set at every call
  // too, so a reused cell keeps nothing from its last use.
  listener->OnClick = std::move(func);
  listener->SoundEventName = soundName;
  if (useNormalEffect)
    listener->SetNormalEffect();
  else
    listener->ClearEffect();
  return listener;
}

ToggleButton* UIHelper::SetToggle(Object* obj, std::function<void(SceneObject*, bool)> func, const Text& childName) {
  SceneObject* target = Target(obj, childName);
  if (!target) return nullptr;
  // An existing toggle keeps its present state and settings; only its callback is exchanged.
  auto& toggle = target->GetOrAddComponent<ToggleButton>();
  toggle.OnToggle = std::move(func);
  return &toggle;
}
