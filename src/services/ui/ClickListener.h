// The button of the menus that scripts build. A press of more than a second is no click.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/PointerEvents.h"
#include "engine/Texture.h"
#include "ui/ButtonEffects.h"

class ClickListener : public engine::Component, public engine::UiListener {
 public:
  std::function<void(engine::SceneObject*)> OnClick, OnPointUp;
  std::function<void(engine::SceneObject*, const engine::PointerEvent&)> OnPointDown;
  int SoundIdx = 0;
  std::string SoundEventName;  // in place of the numbered sounds

  // On the object; what it needs to be touched is added.
  static ClickListener* LuaGet(engine::Needed<engine::SceneObject> go, int idx);

  // On another object, or on its own. Each replaces the effect before it.
  ClickListener* SetGradualEffect(int typeId, bool effectChild, engine::Object* obj);
  ClickListener* SetNormalEffect();
  ClickListener* SetObjActiveEffect(bool active, engine::Object* obj);
  ClickListener* SetImgRepleaceEffect(engine::Sprite* sprite, engine::Object* obj);
  void ClearEffect();
  // Whoever gives a button a look of its own ends the press first, at once: its effect would bring the old look back.
  static void EndPress(const engine::SceneObject& button);

  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Press(engine::PointerEvent& event);
  void Release();
  void Click();
  void PlaySound();
  template <class T, class... A>
  ClickListener* SetEffect(engine::Object* obj, A... arguments);

  std::unique_ptr<IBtnEffect> effect;
  float pressTime = 0;
  bool isPointerUp = false, isPointerDown = false;
};
