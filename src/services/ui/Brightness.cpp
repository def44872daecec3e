/*
 * Dims objects by collecting their colours once and writing darker ones over them, until a
 * brightness of exactly 1 restores them. Brightness works on one object and its tree,
 * LockBrightness on its parent and siblings from OnEnable to OnDisable. Both first end a press
 * effect on the button, since it changes the same colours.
 */
#include "ui/Brightness.h"

#include "ui/ClickListener.h"

using namespace engine;

void Brightness::Awake() {
  if (Value >= 0) SetBrightness(Value);
}

void Brightness::Recover() {
  ClickListener::EndPress(Owner());
  colorCache.Restore();
}

void Brightness::SetBrightness(float val) {
  if (val == 1) return Recover();
  ClickListener::EndPress(Owner());
  if (!EffectObj) EffectObj = &Owner();
  // Collected only while empty: going from 0.5 to 0.3 must not take the dimmed colours for the
  // original ones.
  if (colorCache.Empty()) colorCache.AddTree(*EffectObj);
  colorCache.Dim(val);
}

void LockBrightness::Recover() {
  if (Transform* parent = GetTransform().Parent()) ClickListener::EndPress(parent->Owner());
  colorCache.Restore();
}

void LockBrightness::SetBrightness(float val) {
  if (val == 1) return Recover();
  Transform* parent = GetTransform().Parent();
  if (parent) ClickListener::EndPress(parent->Owner());
  if (parent && colorCache.Empty()) {
    colorCache.AddOwn(parent->Owner());
    // The lock is skipped with everything below it, so it keeps its own look.
    for (Transform* child : parent->Children())
      if (child != &GetTransform()) colorCache.AddTree(child->Owner());
  }
  Transparency ? colorCache.SetAlpha(val) : colorCache.Dim(val);
}

static void DescribeBrightness() {
  Describe<Brightness>("Brightness", "Component")
      .Field("EffectObj", &Brightness::EffectObj)
      .Field("Value", &Brightness::Value)
      .Field("colorCache", &Brightness::colorCache)
      .Operation("SetEffectObj", &Brightness::SetEffectObj)
      .Operation("SetBrightness", &Brightness::SetBrightness)
      .Operation("Recover", &Brightness::Recover);
  Describe<LockBrightness>("LockBrightness", "Component")
      .Field("Value", &LockBrightness::Value)
      .Field("Transparency", &LockBrightness::Transparency)
      .Field("colorCache", &LockBrightness::colorCache);
}
static const Description kBrightnessTypes(&DescribeBrightness);
