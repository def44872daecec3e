/*
 * Turns pointer events into script calls, a sound and a press effect. Press puts the effect to
 * rest, calls OnPointDown and then starts it; Release calls OnPointUp and plays the way back;
 * Click plays the sound and calls OnClick. Two flags, isPointerDown and isPointerUp, tell a press
 * still held from one lifted during a drag. A listener holds one effect at most.
 */
#include "ui/ClickListener.h"

#include "core/App.h"
#include "engine/Time.h"
#include "engine/Ui.h"
#include "scripting/SoundManager.h"
#include "ui/UIHelper.h"

using namespace engine;
using K = UiEventKind;

constexpr float kLongestClick = 1;  // seconds

ClickListener* ClickListener::LuaGet(Needed<SceneObject> go, int idx) {
  auto& listener = go->GetOrAddComponent<ClickListener>();
  auto* graphic = go->GetComponent<Graphic>();
  if (!graphic) {
    // Pointer hits need a graphic, so an object without one gets an image with alpha 0, which is
    // not seen.
    graphic = go->AddComponent<Image>();
    graphic->color = {1, 1, 1, 0};
  }
  graphic->raycastTarget = true;
  listener.SoundIdx = idx;
  return &listener;
}

// ---- effects ----

// Puts the button back to rest: it keeps that look, and a new effect takes it for the button's own.
void ClickListener::ClearEffect() {
  if (effect) effect->Reset();
  effect.reset();
}
// For code that is about to change the button's look. The press itself goes on: the flags stay,
// and OnPointUp still comes.
void ClickListener::EndPress(const SceneObject& button) {
  if (auto* press = button.GetComponent<ClickListener>(); press && press->effect) press->effect->Reset();
}

template <class T, class... A>
ClickListener* ClickListener::SetEffect(Object* obj, A... arguments) {
  // Has to come before the new effect is made, since the constructors store the scale, picture or
  // active state they find.
  ClearEffect();
  SceneObject* target = UIHelper::ToGameObject(obj);
  effect = std::make_unique<T>(target ? *target : Owner(), arguments...);
  return this;
}
ClickListener* ClickListener::SetGradualEffect(int typeId, bool effectChild, Object* obj) {
  return SetEffect<BtnGradualEffect>(obj, typeId, effectChild);
}
ClickListener* ClickListener::SetNormalEffect() {
  // A gradual effect that is there already stays, whatever its number; anything else gives way to
  // number 0 on the whole tree.
  return dynamic_cast<BtnGradualEffect*>(effect.get()) ? this : SetGradualEffect(0, true, nullptr);
}
ClickListener* ClickListener::SetObjActiveEffect(bool active, Object* obj) {
  return SetEffect<BtnObjActiveEffect>(obj, active);
}
ClickListener* ClickListener::SetImgRepleaceEffect(Sprite* sprite, Object* obj) {
  return SetEffect<BtnImgReplaceEffect>(obj, sprite);
}

// ---- the finger ----

UiEventMask ClickListener::ListensTo() const { return MaskOf(K::Down, K::Up, K::Click, K::Drop, K::Exit); }

void ClickListener::OnUiEvent(K kind, PointerEvent& event) {
  if (kind == K::Down) Press(event);
  if (kind == K::Click) Click();
  if (kind == K::Up) {
    isPointerUp = true;
    if (!event.dragging) Release();  // a dragged button is released when it is dropped
  }
  // Leaving the button ends a press that is still held. A drop counts only after the lift, when Up
  // has left the release to it.
  if ((kind == K::Exit && isPointerDown) || (kind == K::Drop && isPointerUp)) Release();
}

void ClickListener::Press(PointerEvent& event) {
  if (effect) effect->Reset();
  isPointerUp = false;
  // Set before the call, so that OnDisable can clear it if the call hides the button.
  isPointerDown = true;
  pressTime = Time::time;
  if (auto call = OnPointDown) call(&Owner(), event);
  if (effect && isPointerDown) effect->PlayDown();  // the call may have hidden the button
}

void ClickListener::Release() {
  isPointerUp = isPointerDown = false;
  if (auto call = OnPointUp) call(&Owner());
  // Looked at only after the call, which may have cleared or replaced the effect.
  if (effect) effect->PlayUp();
}

void ClickListener::PlaySound() {
  using LuaSystem::SoundManager;
  if (!App::soundManager) return;
  // SoundIdx picks a row, and the whole row is played: 5 gives "Play_ui_btn_back" and then
  // "Stop_VOCAL". An index outside the table, such as -1, is silent, and SoundEventName goes
  // before either.
  static const std::vector<const char*> kSounds[] = {{"Play_ui_click"},      {"Play_ui_switch"},
                                                     {"Play_ui_btn_locked"}, {"Play_ui_GoldCoin"},
                                                     {"Play_ui_btn_back"},   {"Play_ui_btn_back", "Stop_VOCAL"}};
  if (!SoundEventName.empty())
    SoundManager::PlayUISound(SoundEventName, &Owner());
  else if (SoundIdx >= 0 && SoundIdx < static_cast<int>(std::size(kSounds)))
    for (const char* name : kSounds[SoundIdx]) SoundManager::PlayUISound(name, &Owner());
}

void ClickListener::Click() {
  auto call = OnClick;  // it may bind another one
  // Without a handler there is no sound either. A press of exactly 1 second still counts.
  if (!call || Time::time - pressTime > kLongestClick) return;
  PlaySound();
  call(&Owner());
}

// Nobody tells a hidden button when the finger on it is lifted.
void ClickListener::OnDisable() {
  isPointerUp = false;
  // Reset and not PlayUp: the look is back at once, and OnPointUp is not called.
  if (std::exchange(isPointerDown, false) && effect) effect->Reset();
}

void ClickListener::OnDestroy() {
  OnClick = OnPointUp = {};
  OnPointDown = {};
  effect.reset();
}

static void DescribeClickListener() {
  using C = ClickListener;
  Describe<C>("ClickListener", "Component")
      .Static("LuaGet", &C::LuaGet)
      .Field("OnClick", &C::OnClick)
      .Field("OnPointDown", &C::OnPointDown)
      .Field("OnPointUp", &C::OnPointUp)
      .Field("SoundIdx", &C::SoundIdx)
      .Field("SoundEventName", &C::SoundEventName)
      .Operation("SetGradualEffect", &C::SetGradualEffect)
      .Operation("SetNormalEffect", &C::SetNormalEffect)
      .Operation("ClearEffect", &C::ClearEffect)
      .Operation("SetObjActiveEffect", &C::SetObjActiveEffect)
      .Operation("SetImgRepleaceEffect", &C::SetImgRepleaceEffect)
      .Operation("OnPointerDown", &TellListener<C, K::Down>)
      .Operation("OnPointerUp", &TellListener<C, K::Up>)
      .Operation("OnPointerClick", &TellListener<C, K::Click>)
      .Operation("OnDrop", &TellListener<C, K::Drop>)
      .Operation("OnPointerExit", &TellListener<C, K::Exit>);
}
static const Description kClickListenerTypes(&DescribeClickListener);
