/*
 * Makes one object of the interface stand out on a mask by laying a copy of its looks over it and
 * hiding the original through its alpha. SetHallow undoes the last choice, notes the new target
 * and button, and has CopyTarget build the copy. UpdateCloneObject then keeps place, sprites and
 * colours in step, and RestoreCloneObjectAndClean gives the originals their alpha back. The
 * methods share clonedUI, whose lists of originals and copies belong together by index.
 */
#include "ui/HollowMask.h"

#include "engine/Routine.h"
#include "ui/UIHelper.h"

using namespace engine;

// In the middle of the other, and as large as it looks.
static void LayOver(RectTransform& rect, const RectTransform& target) {
  Vector3 corners[4];
  target.WorldCorners(corners);
  Vector3 wanted = target.LossyScale(), above = rect.Parent() ? rect.Parent()->LossyScale() : Vector3{1, 1, 1};
  // Local scale is the wanted scale divided by the parent's: 2 under a parent of 0.5 needs 4. A
  // parent scaled to 0 would divide by zero, so the wanted scale is used as it is.
  auto part = [](float whole, float by) { return by != 0 ? whole / by : whole; };
  rect.SetLocalScale({part(wanted.x, above.x), part(wanted.y, above.y), 1});
  rect.SetRotation(target.Rotation());
  rect.SetSize(target.Size());
  // Corners 0 and 2 lie opposite each other, so half their sum is the centre. That fits a
  // rectangle with its pivot in the middle, which CopyTarget sets up for the copy first.
  rect.SetPosition((corners[0] + corners[2]) * 0.5f);
}

// Only what is seen: scripts, marks and animations of the original must not begin a second life.
static SceneObject* CopyLooks(const SceneObject& original, Transform& parent) {
  // The copy is made under an inactive parent, so that its scripts do not start before they are
  // removed.
  SceneObject* asleep = SceneObject::Create("asleep", &parent, true);
  asleep->SetActive(false);
  SceneObject* copy = Instantiate(original, &asleep->GetTransform());
  for (Component* part : copy->GetComponentsInChildren<Component>(true)) {
    // Transforms stay as well, since every object needs its own.
    bool isSeen = part->uiRole == UiRole::Graphic || part->uiRole == UiRole::Group || part->uiRole == UiRole::Mask;
    if (!isSeen && part != &part->GetTransform()) DestroyNow(part);
  }
  copy->GetTransform().SetParent(&parent, false);
  // Only after the copy has moved out, or it would be destroyed along with its parent.
  DestroyNow(asleep);
  return copy;
}

void HollowMaskHelper::SetHallow(Object* target, Object* btnObj, bool transparent) {
  SceneObject *shown = UIHelper::ToGameObject(target), *catcher = UIHelper::ToGameObject(btnObj);
  if (!shown || !catcher) return;
  // Both rectangles are fetched before anything is changed.
  RectTransform* newTarget = Needed<RectTransform>(shown->GetRect());
  RectTransform* newCatcher = Needed<RectTransform>(catcher->GetRect());
  // Must come before CopyTarget. If the same target is chosen again, its alpha is still 0, and
  // CopyTarget would note that 0 as the value to give back.
  RestoreCloneObjectAndClean();
  rectTrans = newTarget;
  btnTrans = newCatcher;
  catcher->SetActive(false);  // until it has its place
  if (auto* layer = GetComponent<RawImage>()) layer->color = transparent ? transColor : darkColor;
  CopyTarget();
}

void HollowMaskHelper::CopyTarget() {
  SceneObject& target = rectTrans->Owner();
  SceneObject* copy = CopyLooks(target, GetTransform());
  clonedUI.cloneObject = copy;
  RectTransform& rect = *copy->GetRect();
  rect.SetAsFirstSibling();
  // With anchors and pivot all in the middle, size and position do not depend on how the original
  // was anchored.
  for (auto set : {&RectTransform::SetAnchorMin, &RectTransform::SetAnchorMax, &RectTransform::SetPivot})
    (rect.*set)({0.5f, 0.5f});
  // CopyLooks keeps the graphics, so both lists have the same order and can be walked with one
  // index.
  auto originals = target.GetComponentsInChildren<Graphic>(true), copies = copy->GetComponentsInChildren<Graphic>(true);
  for (size_t i = 0; i < originals.size(); ++i) {
    copies[i]->raycastTarget = false;
    // Before the next line, which sets the original's alpha to 0 and notes the old value for the
    // way back.
    copies[i]->rendererAlpha = originals[i]->rendererAlpha;
    clonedUI.targetParts.push_back({originals[i], std::exchange(originals[i]->rendererAlpha, 0.0f)});
    if (auto* image = dynamic_cast<Image*>(originals[i])) {
      clonedUI.targetImages.push_back(image);
      clonedUI.cloneImages.push_back(dynamic_cast<Image*>(copies[i]));
    }
  }
  LayOver(rect, *rectTrans);
}

void HollowMaskHelper::UpdateCloneObject() {
  if (!clonedUI.cloneObject) return;
  // Without a target there is nothing to follow, so the copy goes too.
  if (!rectTrans) return RestoreCloneObjectAndClean();
  LayOver(*clonedUI.cloneObject->GetRect(), *rectTrans);
  if (btnTrans) {
    // SetHallow switched the button off; here it comes back, at the target's place.
    btnTrans->Owner().SetActive(true);
    LayOver(*btnTrans, *rectTrans);
  }
  for (size_t i = 0; i < clonedUI.targetImages.size(); ++i) {
    Image *from = clonedUI.targetImages[i], *to = clonedUI.cloneImages[i];
    // Either side may be empty, and such a pair is passed over.
    if (!from || !to) continue;
    to->SetSprite(from->sprite);
    to->color = from->color;
    to->SetEnabled(from->Enabled());
  }
}

void HollowMaskHelper::RestoreCloneObjectAndClean() {
  for (auto& [graphic, alpha] : clonedUI.targetParts)
    if (graphic) graphic->rendererAlpha = alpha;
  if (clonedUI.cloneObject) DestroyNow(clonedUI.cloneObject);
  // Empties the lists, so a second call finds nothing to do. rectTrans and btnTrans keep their
  // values.
  clonedUI = {};
}

// Waits for one resumption, then switches the object on. It holds a Ref of its own across the
// wait.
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
