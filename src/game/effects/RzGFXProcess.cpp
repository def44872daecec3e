/*
 * Thins out an effect for weaker machines by destroying the objects in its tier lists. Process
 * does this once for the current tier, and ReprocessForLowerLevel does it as if the tier were one
 * lower. What is removed is gone for good, so a higher tier chosen later brings nothing back.
 */
#include "effects/RzGFXProcess.h"

#include "effects/RzGFXQuality.h"

using namespace engine;

void RzGFXProcess::HideGOList(Objects& list) {
  // The list is emptied first, so a second call with it does nothing.
  for (const auto& object : Objects(std::exchange(list, {}))) {
    if (!object || object == &Owner()) continue;
    // Taken out of the tree at once, so that a search of the children right afterwards, as
    // EffectPlayer makes for its parts, no longer finds it.
    object->GetTransform().SetParent(nullptr);
    Destroy(object);
  }
}

void RzGFXProcess::RemoveChildren() {
  // Collected first, because removing a child changes the list being walked.
  Objects children;
  for (Transform* child : GetTransform().Children()) children.push_back(&child->Owner());
  HideGOList(children);
}

void RzGFXProcess::Process() {
  // ReprocessForLowerLevel sets this too, so a later Process leaves its result alone.
  if (std::exchange(Processed, true)) return;
  const RzGFXQuality& quality = RzGFXQuality::Instance();
  if (quality.gfx_debug) {
    LowGFXList = MiddleGFXList = HighGFXList = {};
    return RemoveChildren();
  }
  int level = quality.cur_gfx_level();
  // Higher tiers keep everything. LowGFXList survives from QL_Middle up.
  if (level != QL_Low && level != QL_Middle) return;
  HideGOList(HighGFXList);
  HideGOList(MiddleGFXList);
  if (level == QL_Low) HideGOList(LowGFXList);
}

void RzGFXProcess::ReprocessForLowerLevel() {
  int level = RzGFXQuality::Instance().cur_gfx_level();
  if (level >= QL_Low && level <= QL_High) {
    HideGOList(HighGFXList);
    HideGOList(MiddleGFXList);
    // At QL_High this removes what Process removes at QL_Middle; at QL_Middle it removes all three
    // lists, as Process does at QL_Low.
    if (level != QL_High) HideGOList(LowGFXList);
  }
  // Applies at whatever tier: objects with "_SELF" in their name lose all their children here.
  RemoveSelfEffect();
  Processed = true;
}

void RzGFXProcess::RemoveSelfEffect() {
  if (Owner().name.find("_SELF") != std::string::npos) RemoveChildren();
}

namespace {

// Tells authoring tools which tier to show. The game does not read it.
class RzGFXEditorSelect : public Component {
 public:
  enum DisplayGFXQualityLevel { GFX_Low = 1, GFX_Middle = 2, GFX_High = 2 };
  DisplayGFXQualityLevel Current_GFX_Level = GFX_Middle;
};

}  // namespace

static void DescribeProcess() {
  DescribeEnum("DisplayGFXQualityLevel")
      .Constant("GFX_Low", RzGFXEditorSelect::GFX_Low)
      .Constant("GFX_Middle", RzGFXEditorSelect::GFX_Middle)
      .Constant("GFX_High", RzGFXEditorSelect::GFX_High);
  Describe<RzGFXEditorSelect>("RzGFXEditorSelect", "Component")
      .Field("Current_GFX_Level", &RzGFXEditorSelect::Current_GFX_Level);
  Describe<RzGFXProcess>("RzGFXProcess", "Component")
      .Field("LowGFXList", &RzGFXProcess::LowGFXList)
      .Field("MiddleGFXList", &RzGFXProcess::MiddleGFXList)
      .Field("HighGFXList", &RzGFXProcess::HighGFXList);
}
static const Description kProcessTypes(&DescribeProcess);
