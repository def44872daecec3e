// The module that builds the scene of a race, and takes it down again.
#pragma once

#include <memory>
#include <optional>
#include <set>

#include "core/Modules.h"
#include "engine/Event.h"
#include "race/RzPlayerData.h"

class Rondel;
class SceneControl;

class SceneModel : public Model {
 public:
  explicit SceneModel(SceneControl* control) : Model("SceneModel"), control(control) {}
  SceneControl* control;

  // Who gets a kart before the race begins, in the order of the grid, and the templates those karts need.
  std::vector<RzPlayerData> allLoadPlayers;
  std::set<std::string> prefabNames;
  void GenResNames();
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
  // How many karts have become one mesh each, and how many are still to come. A handler ends with its connection.
  engine::Event<int, int> EventBatchFinish;
  // The race takes over from the loading screen.
  engine::Event<> EventSceneAction;
  void SendSceneAction();

  // What the scripts wanted when the scene was asked for.
  bool isOpenBatch = false, isEnableProjectorShadow = false;

  // Asked for in every frame of loading; builds once.
  virtual void OnEnterScene();
  virtual void OnEnterARScene();
  // The kart that was made for this racer.
  virtual Rondel* GetPlayer(int idx);
  const std::vector<engine::Ref<Rondel>>& LoadedPlayers() const { return players_; }
  // Takes the race scene down, if one stands.
  virtual void OnExistScene();

  void HandleBatchFinishEvent(int idx);
  void SendBatchFinishEvent(int cur, int amount) { EventBatchFinish.Raise(cur, amount); }

 private:
  void Build();
  static engine::Routine LoadSceneBase(SceneControl* scene, int build, std::string path);
  static engine::Routine LoadModalAndAsmb(SceneControl* scene, int build, size_t startPos, RzPlayerData data);
  static engine::Routine WaitBatchFinish(SceneControl* scene, int build);
  static engine::Routine BatchSignle(SceneControl* scene, int build, int idx, engine::Ref<Rondel> kart);
  void Fail(const std::string& reason);

  bool isLoading_ = false;  // a scene is being built, or stands
  int build_ = 0;           // steps of an earlier scene that are still under way do nothing
  int finishIndex_ = -1;    // of the last kart that became one mesh
  std::vector<engine::Ref<Rondel>> players_;
  engine::Ref<engine::SceneObject> trackRoot_;
};
