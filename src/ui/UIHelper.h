// Short ways to common steps on interface objects. A child path may be empty: the object itself.
#pragma once

#include <functional>
#include <string>

#include "engine/PointerEvents.h"
#include "engine/Ui.h"

struct UIHelper {
  static void Active(engine::SceneObject* object, bool show, const std::string& child = {});
  static engine::Transform* Find(engine::SceneObject* object, const std::string& child);
  // Without a child of that name, a copy of the template becomes it.
  static engine::SceneObject* FindWithCreate(engine::Needed<engine::Transform> parent, const std::string& child,
                                             engine::Needed<engine::SceneObject> source);
  static engine::Image* GetImg(engine::SceneObject* object, const std::string& child = {});
  static void SetClick(engine::SceneObject* object, std::function<void(engine::SceneObject*)> action,
                       const std::string& child = {});
};

namespace mygui {

// Makes any touchable object answer to clicks.
class EventTriggerListener : public engine::Component, public engine::UiListener {
 public:
  std::function<void(engine::SceneObject*)> onClick;
  bool isBaseSound = false;  // the usual click sound

  static EventTriggerListener* Get(engine::Needed<engine::SceneObject> object, bool isBaseSound = false);
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
};

}  // namespace mygui
