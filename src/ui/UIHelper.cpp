/*
 * Small helpers that look up a child by path and then switch it, read its image or make it
 * clickable. Most go through Find, which answers null for a missing object, so that they quietly
 * do nothing then. Clicks run through EventTriggerListener, which SetClick puts on the object
 * found.
 */
#include "ui/UIHelper.h"

#include "engine/Types.h"
#include "scripting/SoundManager.h"

using namespace engine;

Transform* UIHelper::Find(SceneObject* object, const std::string& child) {
  if (!object) return nullptr;
  return child.empty() ? &object->GetTransform() : object->GetTransform().Find(child);
}

void UIHelper::Active(SceneObject* object, bool show, const std::string& child) {
  // Compares with the object's own switch, not with whether its parents are on, and skips the call
  // when nothing would change.
  if (Transform* found = Find(object, child); found && found->Owner().ActiveSelf() != show)
    found->Owner().SetActive(show);
}

SceneObject* UIHelper::FindWithCreate(Needed<Transform> parent, const std::string& child, Needed<SceneObject> source) {
  // Calling again with the same name finds the child made before, so no second copy appears.
  if (Transform* found = parent->Find(child)) return &found->Owner();
  SceneObject* made = Instantiate(*source, parent);
  made->name = child;
  // The copy may bring scale and position from its template; both are reset relative to the new
  // parent.
  made->GetTransform().SetLocalScale(kOne);
  made->GetTransform().SetLocalPosition({});
  return made;
}

Image* UIHelper::GetImg(SceneObject* object, const std::string& child) {
  Transform* found = Find(object, child);
  return found ? found->Owner().GetComponent<Image>() : nullptr;
}

void UIHelper::SetClick(SceneObject* object, std::function<void(SceneObject*)> action, const std::string& child) {
  // One action per object: a later call replaces the earlier one, and Get sets isBaseSound back to
  // false.
  if (Transform* found = Find(object, child))
    mygui::EventTriggerListener::Get(&found->Owner())->onClick = std::move(action);
}

namespace mygui {

EventTriggerListener* EventTriggerListener::Get(Needed<SceneObject> object, bool isBaseSound) {
  auto& listener = object->GetOrAddComponent<EventTriggerListener>();
  listener.isBaseSound = isBaseSound;
  return &listener;
}

UiEventMask EventTriggerListener::ListensTo() const { return MaskOf(UiEventKind::Click); }

void EventTriggerListener::OnUiEvent(UiEventKind, PointerEvent&) {
  // The sound comes first and does not depend on an action being set.
  if (isBaseSound) LuaSystem::SoundManager::PlayUISound("Play_ui_click", &Owner());
  if (onClick) onClick(&Owner());
}

}  // namespace mygui

static void DescribeUIHelper() {
  Describe<UIHelper>("UIHelper")
      .Static("Active", &UIHelper::Active)
      .Static("Find", &UIHelper::Find)
      .Static("FindWithCreate", &UIHelper::FindWithCreate)
      .Static("GetImg", &UIHelper::GetImg)
      .Static("SetClick", &UIHelper::SetClick);
  Describe<mygui::EventTriggerListener>("mygui.EventTriggerListener", "Component")
      .Static("Get", &mygui::EventTriggerListener::Get)
      .Field("onClick", &mygui::EventTriggerListener::onClick);
}
static const engine::Description kUIHelperTypes(&DescribeUIHelper);
