/*
 * Shows a press by tweening scale and brightness, by swapping a picture, or by switching an object
 * on or off. The gradual kind looks its units up by number in a shared table at each press and
 * release, so scripts may fill the table after the effect was made. PlayDown starts a new sequence
 * and PlayUp adds the way back. Reset has to come before the next PlayDown, which takes the
 * colours it finds for the button's own.
 */
#include "ui/ButtonEffects.h"

#include "engine/Types.h"

using namespace engine;

static std::map<int, std::shared_ptr<ButtonEffect>>& Effects() {
  static auto* effects = new std::map<int, std::shared_ptr<ButtonEffect>>;
  return *effects;
}

void ButtonEffectMgr::Add(int id, bool isDown, ButtonEffectType type, float from, float to, float duration,
                          float delay) {
  auto& effect = Effects()[id];
  if (!effect) effect = std::make_shared<ButtonEffect>();
  (isDown ? effect->PointerDownEffect : effect->PointerUpEffect).push_back({type, from, to, duration, delay});
}
// The pointer is shared, so an effect in use outlasts a Clear.
std::shared_ptr<ButtonEffect> ButtonEffectMgr::Get(int id) {
  auto found = Effects().find(id);
  return found == Effects().end() ? nullptr : found->second;
}
void ButtonEffectMgr::Clear() { Effects().clear(); }

// ---- gradual ----

BtnGradualEffect::BtnGradualEffect(SceneObject& go, int id, bool effectChild)
    : effectObj(&go), effectTypeID(id), effectChild(effectChild), scaleCache(go.GetTransform().LocalScale()) {}

BtnGradualEffect::~BtnGradualEffect() {
  if (sequence) sequence->Kill();
}

void BtnGradualEffect::DoBrightness(Graphic& graphic, Color color, float brightness) {
  graphic.color = {color.r * brightness, color.g * brightness, color.b * brightness, color.a};
}

// The tweens' functions must not use `this`: the effect may be destroyed while they still run.
void BtnGradualEffect::Play(const engine::Records<ButtonEffect::Unit>& units, float start) {
  auto add = [&](const ButtonEffect::Unit& unit, Object* target, auto&& set) {
    // From 1 to 0.9, a t of 0.5 sets 0.95. The unit is captured by value, so the tween does not
    // depend on the table.
    sequence->Insert(start + unit.Delay, StartTween(target, unit.Duration, {}, [unit, set](float t) {
                       set(unit.From + (unit.To - unit.From) * t);
                     }));
    // The latest end counts: with start 0.1, delay 0.05 and duration 0.1 the length is at least
    // 0.25.
    length_ = std::max(length_, start + unit.Delay + unit.Duration);
  };
  for (const ButtonEffect::Unit& unit : units) {
    if (unit.EffectType == ButtonEffectType::Scale) {
      scale_ = unit.To;
      // Values are factors of the button's own scale: 0.9 on a scale of 2 gives 1.8.
      add(unit, effectObj, [object = effectObj, scale = scaleCache](float value) {
        if (object) object->GetTransform().SetLocalScale(scale * value);
      });
    }
    if (unit.EffectType == ButtonEffectType::Brightness) {
      brightness_ = unit.To;
      // PlayDown filled this list; PlayUp uses the same colours, so the way back leads to what was
      // there before the press.
      for (auto& [graphic, color] : colorCache.All())
        if (graphic)
          add(unit, graphic, [graphic = graphic, color = color](float value) {
            if (!graphic) return;
            // It may be fading in or out.
            DoBrightness(*graphic, {color.r, color.g, color.b, graphic->color.a}, value);
          });
    }
  }
}

void BtnGradualEffect::PlayDown() {
  if (!effectObj) return;
  isDown_ = true;
  // Scripts may have bound a button that was still to unfold. Nobody presses one without a size.
  if (scaleCache.x == 0) scaleCache = effectObj->GetTransform().LocalScale();
  // Collected anew at each press, because others may have recoloured the button since the last
  // one.
  colorCache.Clear();
  effectChild ? colorCache.AddTree(*effectObj) : colorCache.AddOwn(*effectObj);
  auto effect = ButtonEffectMgr::Get(effectTypeID);
  if (!effect) return;
  sequence = Sequence::Create();
  length_ = 0;
  Play(effect->PointerDownEffect, 0);
}

void BtnGradualEffect::PlayUp() {
  // A finger that slid off the button has released it already when it is lifted.
  if (!std::exchange(isDown_, false)) return;
  auto effect = ButtonEffectMgr::Get(effectTypeID);
  if (!effect || !effectObj) return;
  // The way back begins when the movement of the press has ended.
  if (!sequence || !sequence->IsPlaying()) {
    sequence = Sequence::Create();
    length_ = 0;
  }
  // If the press is still moving, length_ is its end, and the units wait for it: 0.1 plus their
  // own delay. In a new sequence they start from 0.
  Play(effect->PointerUpEffect, length_);
}

// Standing still is not enough: a button held at a scale of 0.9 has finished moving but is not at
// rest.
bool BtnGradualEffect::IsAtRest() const {
  return !(sequence && sequence->IsPlaying()) && scale_ == 1 && brightness_ == 1;
}

void BtnGradualEffect::Reset() {
  isDown_ = false;
  if (IsAtRest()) return;
  scale_ = brightness_ = 1;
  // The tweens are stopped before scale and colours are written back, or they could write over
  // them.
  if (auto running = std::exchange(sequence, nullptr)) running->Kill();
  if (effectObj) effectObj->GetTransform().SetLocalScale(scaleCache);
  colorCache.Restore();
}

// ---- another picture, another object ----

BtnImgReplaceEffect::BtnImgReplaceEffect(SceneObject& go, Sprite* sprite)
    : image(go.GetComponent<Image>()), spriteReplace(sprite), spriteCache(image ? image->sprite : nullptr) {}
void BtnImgReplaceEffect::PlayDown() {
  if (!image) return;
  spriteCache = image->sprite;  // it may have come since the effect was made
  image->SetSprite(spriteReplace);
}
void BtnImgReplaceEffect::PlayUp() {
  // Only its own replacement is taken back. A picture that someone else set during the press
  // stays.
  if (image && image->sprite.Get() == spriteReplace.Get()) image->SetSprite(spriteCache);
}

BtnObjActiveEffect::BtnObjActiveEffect(SceneObject& go, bool active)
    : obj(&go), isActiveOnDown(active), activeCache(go.ActiveSelf()) {}
// Hiding the button runs ClickListener::OnDisable, which calls Reset in the middle of SetActive.
// With isDown_ still false, that Reset does nothing.
void BtnObjActiveEffect::PlayDown() {
  if (obj) obj->SetActive(isActiveOnDown);
  isDown_ = true;  // only now: a button that hides itself stays hidden
}
void BtnObjActiveEffect::PlayUp() {
  isDown_ = false;
  if (obj) obj->SetActive(!isActiveOnDown);
}
// Goes back to the state found when the effect was made, and only after a press that had no
// PlayUp. PlayUp itself sets the opposite of isActiveOnDown, whatever the state was before.
void BtnObjActiveEffect::Reset() {
  if (std::exchange(isDown_, false) && obj) obj->SetActive(activeCache);
}

static void DescribeButtonEffects() {
  using Unit = ButtonEffect::Unit;
  Describe<Unit>("ButtonEffect.Unit")
      .Field("EffectType", &Unit::EffectType)
      .Field("From", &Unit::From)
      .Field("To", &Unit::To)
      .Field("Duration", &Unit::Duration)
      .Field("Delay", &Unit::Delay);
  Describe<ButtonEffect>("ButtonEffect")
      .Field("PointerDownEffect", &ButtonEffect::PointerDownEffect)
      .Field("PointerUpEffect", &ButtonEffect::PointerUpEffect);
  DescribeEnum("ButtonEffectType")
      .Constant("Scale", ButtonEffectType::Scale)
      .Constant("Brightness", ButtonEffectType::Brightness);
  Describe<ButtonEffectMgr>("ButtonEffectMgr")
      .Static("Add", &ButtonEffectMgr::Add)
      .Static("Get", &ButtonEffectMgr::Get)
      .Static("Clear", &ButtonEffectMgr::Clear);
}
static const Description kButtonEffectTypes(&DescribeButtonEffects);
