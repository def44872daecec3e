// The canvas on which scripts lay out what only pictures show. Each of its views is the template "<name>View" of the
// bundle "<name>.ab".
#pragma once

#include <functional>
#include <string>

#include "engine/Camera.h"

class ScreenShotRoot : public engine::Component {
 public:
  static inline engine::Ref<ScreenShotRoot> Instance;
  static inline engine::Ref<engine::Camera> ScreenShotCamera;  // of its canvas

  static void ActiveCamera(bool active);
  // `onCreate` gets the view, which may be there already. It is not called when there is no such view.
  static void CreatView(const std::string& name, std::function<void(engine::SceneObject*)> onCreate);
  static void DestroyView(const std::string& name);
  static void ClearChild();

  void Awake() override;
  void OnDestroy() override;

 private:
  static engine::SceneObject* FindView(const std::string& name);
};
