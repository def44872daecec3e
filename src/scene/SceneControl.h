// The module that loads and leaves race scenes.
#pragma once

#include <memory>

#include "app/Modules.h"
#include "engine/Event.h"

class Rondel;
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

  // Raised once for each scene that was asked for: it stands, or why it cannot be built.
  engine::Event<> SceneReady;
  engine::Event<const std::string&> SceneFailed;
  // The race takes over from the loading screen.
  engine::Event<> EventSceneAction;
  void SendSceneAction() { EventSceneAction.Raise(); }

  // Race scenes cannot be built yet.
  virtual void OnEnterScene();
  virtual void OnEnterARScene() { OnEnterScene(); }
  // The kart that was made for this racer.
  virtual Rondel* GetPlayer(int idx) { return nullptr; }
  // Takes the race scene down, if one stands.
  virtual void OnExistScene() {}

 private:
  bool isLoading_ = false;
  int finishIndex_ = -1;
  engine::Ref<engine::SceneObject> trackRoot_;
};
