/*
 * Fills in and moves two kinds of signs. InGameHud does nothing on its own after Start: its caller
 * sets name, icon, team and direction, and calls Fade each frame while the tag comes or goes.
 * ToolTipUI needs InitToolTip first; its Update then empties a fill over the estimated flight time
 * and shifts the sign by an angle, until one of its two transforms is gone and the object is given
 * back.
 */
#include "hud/NameTags.h"

#include <cmath>

#include "core/MathUtils.h"
#include "effects/ItemPool.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"

using namespace engine;
using namespace hud;

void InGameHud::SetName(const std::string& name) {
  WriteName(nameRight, name);
  WriteName(nameLeft, name);
}
void InGameHud::SetIcon(int roleId) { SetSprite(headIcon, At(roleRes, roleId)); }

void InGameHud::SetTeam(uint8_t team) {
  auto* back = backPoint ? backPoint->GetComponent<Image>() : nullptr;
  if (!back || backRes.size() != 3) return;
  // Team 1 takes element 2, as the first is for no team. An unknown team gives null, which leaves
  // the old picture.
  SetSprite(back, team == RzPlayerData::kNoTeam ? backRes[0].Get() : team <= 1 ? backRes[team + 1u].Get() : nullptr);
}

void InGameHud::SetDir(float x, float y) {
  // An angle of 0 belongs to straight down: (0, -1) gives -90 + 90, and (1, 0) gives 90.
  if (backPoint) backPoint->SetLocalEulerAngles({0, 0, std::atan2(y, x) * kRadToDeg + 90});
}
void InGameHud::SetSide(bool isLeft) {
  Show(nameLeftObj, !isLeft);
  Show(nameRightObj, isLeft);
}
RectTransform* InGameHud::SelfTrans() const { return Owner().GetRect(); }

bool InGameHud::Fade(bool seen) {
  constexpr float kSpeed = 6;  // a second
  if (!group_) group_ = &Owner().GetOrAddComponent<CanvasGroup>();
  // At 6 a second a full fade takes a sixth of a second.
  group_->alpha = std::clamp(group_->alpha + (seen ? kSpeed : -kSpeed) * Time::deltaTime, 0.0f, 1.0f);
  return group_->alpha > 0;
}

void ToolTipUI::InitToolTip(int key, int tarId, Transform* trans) {
  constexpr float kSpeed = 24;
  _keyValue = key;
  _targetId = tarId;
  _toolTrans = trans;
  if (Rondel* kart = RzVWorld::Instance().GetKart(tarId)) _targetTrans = &kart->GetTransform();
  auto image = [this](const char* path) {
    Transform* child = GetTransform().Find(path);
    return child ? child->GetComponent<Image>() : nullptr;
  };
  _skillIcon = image("Skill");
  _fill = image("Back/Image");
  if (_fill) _fill->SetFillAmount(1);
  // Measured once: 48 away at speed 24 gives 2 seconds, however the two move later.
  if (_toolTrans && _targetTrans) time = MathUtils::Distance2D(trans->Position(), _targetTrans->Position()) / kSpeed;
}

void ToolTipUI::Update() {
  if (!_toolTrans || !_targetTrans) return items::Give(&Owner());
  if (_fill && _fill->fillAmount > 0)
    _fill->SetFillAmount(time > 0 ? std::max(_fill->fillAmount - Time::deltaTime / time, 0.0f) : 0);
  Vector3 at = GetTransform().LocalPosition();
  // Rounding can push the product just past 1, where acos gives NaN. The result runs from 0 to 180
  // degrees and becomes the x position, the same for a turn to either side.
  float cosine = std::clamp(Dot(_targetTrans->Forward(), _toolTrans->Forward()), -1.0f, 1.0f);
  GetTransform().SetLocalPosition({std::acos(cosine) * kRadToDeg, at.y, at.z});
}

static void DescribeNameTags() {
  using N = InGameHud;
  Describe<N>("InGameHud", "Component")
      .Field("headIcon", &N::headIcon)
      .Field("nameRight", &N::nameRight)
      .Field("nameLeft", &N::nameLeft)
      .Field("nameRightObj", &N::nameRightObj)
      .Field("nameLeftObj", &N::nameLeftObj)
      .Field("backPoint", &N::backPoint)
      .Field("backRes", &N::backRes)
      .Field("roleRes", &N::roleRes)
      .Operation("SetSide", &N::SetSide);
  Describe<ToolTipUI>("ToolTipUI", "Component");
}
static const engine::Description nameTags(&DescribeNameTags);
