// The module that loads and leaves race scenes.
#pragma once

#include <memory>

#include "app/Modules.h"

class SceneControl;

class SceneModel : public Model {
 public:
  explicit SceneModel(SceneControl* control) : Model("SceneModel"), control(control) {}
  SceneControl* control;
};

class SceneControl : public Control {
 public:
  SceneControl() : Control("SceneControl"), model(std::make_unique<SceneModel>(this)) {}
  void OnAppInit() override;

  std::unique_ptr<SceneModel> model;
  // Unscaled seconds at which the last race began and ended to load; 0 before there was one.
  static inline float loadingStartTimeStamp = 0, loadingEndTimeStamp = 0;

 private:
  bool isLoading_ = false;
  int finishIndex_ = -1;
  engine::Ref<engine::SceneObject> trackRoot_;
};
