// Opens and closes the scripts' views. "<name>View" lies under "<type>Panel" of the UI root.
#pragma once

#include <functional>
#include <string>

#include "engine/SceneObject.h"

namespace LuaSystem {

class PanelManager {
 public:
  using Created = std::function<void(engine::SceneObject*)>;

  // The object tagged "UIRoot"; none while there is none.
  engine::Transform* Parent();
  // Shows the view; it is loaded and made first when it does not exist. `func` gets the view, or none when its bundle
  // lacks it or cannot be read.
  void CreatePanel(const std::string& name, const std::string& type, Created func = {});
  void HidePanel(const std::string& name, const std::string& type);
  void ClosePanel(const std::string& name);
  void NewItemByParent(const std::string& name, engine::Needed<engine::Transform> parent,
                       std::function<void(engine::Transform*)> func);

  // The view "<name>View" that lies on `layer`. One that was closed in this frame is still there, and does not count.
  static engine::SceneObject* ViewOn(const engine::Transform& layer, const std::string& name);
  // A view as large as what it lies on, but for these margins.
  static void Stretch(engine::SceneObject& view, engine::Vector2 offsetMin = {}, engine::Vector2 offsetMax = {});

 private:
  engine::Ref<engine::Transform> parent;
};

}  // namespace LuaSystem
