#include "ui/HollowMask.h"

#include <stdexcept>

#include "engine/Routine.h"
#include "ui/UIHelper.h"

using namespace engine;

// Lays `rect` exactly over `target`, with the same size on the screen.
static void LayOver(RectTransform& rect, const RectTransform& target) {
  Vector3 corners[4];
  target.WorldCorners(corners);
  Vector3 wanted = target.LossyScale(), above = rect.Parent() ? rect.Parent()->LossyScale() : Vector3{1, 1, 1};
  auto part = [](float whole, float by) { return by != 0 ? whole / by : whole; };
  rect.SetLocalScale({part(wanted.x, above.x), part(wanted.y, above.y), 1});
  rect.SetRotation(target.Rotation());
  rect.SetSize(target.Size());
  rect.SetPosition((corners[0] + corners[2]) * 0.5f);
}

// Copies only what is drawn. Scripts, marks and animations of the original must not run a second time.
static SceneObject* CopyLooks(const SceneObject& original, Transform& parent) {
  SceneObject* asleep = SceneObject::Create("asleep", &parent, true);
  asleep->SetActive(false);
  SceneObject* copy = Instantiate(original, &asleep->GetTransform());
  for (Component* part : copy->GetComponentsInChildren<Component>(true)) {
    bool isSeen = part->uiRole == UiRole::Graphic || part->uiRole == UiRole::Group || part->uiRole == UiRole::Mask;
    if (!isSeen && part != &part->GetTransform()) DestroyNow(part);
  }
  copy->GetTransform().SetParent(&parent, false);
  DestroyNow(asleep);
  return copy;
}

void HollowMaskHelper::SetHallow(Object* target, Object* btnObj, bool transparent) {
  SceneObject *shown = UIHelper::ToGameObject(target), *catcher = UIHelper::ToGameObject(btnObj);
  if (!shown || !catcher) return;
  RectTransform* newTarget = Needed<RectTransform>(shown->GetRect());
  RectTransform* newCatcher = Needed<RectTransform>(catcher->GetRect());
  if (GetTransform().IsChildOf(newTarget)) throw std::invalid_argument("the dark lies inside of " + shown->name);
  RestoreCloneObjectAndClean();
  rectTrans = newTarget;
  btnTrans = newCatcher;
  catcher->SetActive(false);  // until it has its place
  if (auto* layer = GetComponent<RawImage>()) layer->color = transparent ? transColor : darkColor;
  CopyTarget();
}

// What is marked for the end of the frame, or lies in something that is, has no copy.
static std::vector<Graphic*> CopiedLooks(const SceneObject& target) {
  auto looks = target.GetComponentsInChildren<Graphic>(true);
  std::erase_if(looks, [&](const Graphic* part) {
    const SceneObject* at = &part->Owner();
    while (at != &target && !IsDying(at)) at = at->Parent();
    return at != &target;
  });
  return looks;
}

void HollowMaskHelper::CopyTarget() {
  SceneObject& target = rectTrans->Owner();
  SceneObject* copy = CopyLooks(target, GetTransform());
  clonedUI.cloneObject = copy;
  RectTransform& rect = *copy->GetRect();
  rect.SetAsFirstSibling();
  for (auto set : {&RectTransform::SetAnchorMin, &RectTransform::SetAnchorMax, &RectTransform::SetPivot})
    (rect.*set)({0.5f, 0.5f});
  auto originals = CopiedLooks(target), copies = copy->GetComponentsInChildren<Graphic>(true);
  for (size_t i = 0; i < originals.size(); ++i) {
    copies[i]->raycastTarget = false;
    clonedUI.parts.push_back({originals[i], copies[i]});
    clonedUI.parts.back().Mirror();
  }
  LayOver(rect, *rectTrans);
}

// The alpha of what this helper has hidden. Any other alpha was set by others meanwhile, as a switch does with its
// tick: then the copy takes it over.
static constexpr float kHidden = -1;

void HollowMaskHelper::HollowMaskCloneObject::Part::Mirror() const {
  if (!target || !clone) return;
  if (target->rendererAlpha != kHidden) clone->rendererAlpha = std::exchange(target->rendererAlpha, kHidden);
  auto *from = dynamic_cast<Image*>(target.Get()), *to = dynamic_cast<Image*>(clone.Get());
  if (!from || !to) return;
  to->SetSprite(from->sprite);
  to->color = from->color;
  to->SetEnabled(from->Enabled());
}

void HollowMaskHelper::UpdateCloneObject() {
  if (!clonedUI.cloneObject) return;
  if (!rectTrans) return RestoreCloneObjectAndClean();
  // Another page may have taken the place of its target.
  bool isThere = rectTrans->Owner().ActiveInHierarchy();
  clonedUI.cloneObject->SetActive(isThere);
  LayOver(*clonedUI.cloneObject->GetRect(), *rectTrans);
  if (btnTrans) {
    btnTrans->Owner().SetActive(isThere);
    LayOver(*btnTrans, *rectTrans);
  }
  for (const auto& part : clonedUI.parts) part.Mirror();
}

void HollowMaskHelper::RestoreCloneObjectAndClean() {
  for (auto& [target, clone] : clonedUI.parts)
    if (target && target->rendererAlpha == kHidden) target->rendererAlpha = clone ? clone->rendererAlpha : 1;
  if (clonedUI.cloneObject) DestroyNow(clonedUI.cloneObject);
  clonedUI = {};
}

Routine HollowMaskHelper::RestoreCloneObject(Ref<SceneObject> object) {
  co_yield nullptr;
  UIHelper::Active(object, true);
}

static void DescribeHollowMask() {
  Describe<HollowMaskHelper>("HollowMaskHelper", "Component")
      .Operation("SetHallow", &HollowMaskHelper::SetHallow)
      .Operation("RestoreCloneObjectAndClean", &HollowMaskHelper::RestoreCloneObjectAndClean);
}
static const Description kHollowMaskTypes(&DescribeHollowMask);
