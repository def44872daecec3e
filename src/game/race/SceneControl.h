// The module that builds the scene of a race, and takes it down again.
#pragma once

#include <memory>
#include <set>

#include "core/Modules.h"
#include "engine/Event.h"
#include "engine/Math.h"
#include "engine/Records.h"
#include "race/ISceneBehavior.h"
#include "setup/RzPlayerData.h"

namespace pugi {
class xml_node;
}

class Rondel;
class SceneControl;

class SceneModel : public Model {
 public:
  explicit SceneModel(SceneControl* control) : Model("SceneModel"), control(control) {}
  SceneControl* control;

  // Racers whose karts are loaded with the course, and the templates that those karts need.
  engine::Records<RzPlayerData> allLoadPlayers;
  std::set<std::string> prefabNames;
  void GenResNames();
};

class SceneControl : public Control, public SceneBehaviors {
 public:
  SceneControl() : Control("SceneControl"), model(std::make_unique<SceneModel>(this)) {}
  void OnAppInit() override;

  std::unique_ptr<SceneModel> model;
  // Unscaled seconds at which the last race began and ended to load; 0 before there was one.
  static inline float loadingStartTimeStamp = 0, loadingEndTimeStamp = 0;

  // One of them is raised for each scene that was asked for: when it is complete, or with the reason why it cannot be
  // built.
  engine::Event<> SceneReady;
  engine::Event<const std::string&> SceneFailed;
  // Raised when a kart has been joined into one mesh: how many are done, and how many are still to come.
  engine::Event<int, int> EventBatchFinish;
  // Raised when the loading screen has gone and the race has begun.
  engine::Event<> EventSceneAction;
  void SendSceneAction();

  // Settings of the scripts, read when the scene is asked for.
  bool isOpenBatch = false, isEnableProjectorShadow = false;

  // Loading calls it in every frame; the scene is built once.
  virtual void OnEnterScene();
  virtual void OnEnterARScene();
  // Loads the karts of these racers, once the course stands.
  void OnPreEnterScene(const engine::Records<RzPlayerData>& racers);
  // The kart that was made for this racer.
  virtual Rondel* GetPlayer(int idx);
  const std::vector<engine::Ref<Rondel>>& LoadedPlayers() const { return players_; }
  // Takes the race scene down, if one stands.
  virtual void OnExistScene();

  void HandleBatchFinishEvent(int idx);
  void SendBatchFinishEvent(int cur, int amount) { EventBatchFinish.Raise(cur, amount); }

  // ---- the course's track-base file; RaceObjects.cpp has these, and they throw when something is missing ----
  // Makes what every race scene has and what the file lists. Hands camera, grid and HUD to RzVWorld.
  void LoadLevelData(const std::string& trackBase);
  // The x, y and z of the element's child of this name, or the number that it holds.
  static engine::Vector3 GetValueByXml(const pugi::xml_node& element, const char* name);
  static float GetFloatValueByXml(const pugi::xml_node& element, const char* name);
  // Gives an object the bank and the event of the element's children "SoundBank" and "SoundEvent". It sounds when the
  // component is switched on.
  static void SetAkEventIdByXml(engine::SceneObject& object, const pugi::xml_node& element);

 private:
  void Build();
  static engine::Routine LoadSceneBase(SceneControl* scene, int build, std::string name);
  static engine::Routine LoadModalAndAsmb(SceneControl* scene, int build, size_t startPos, RzPlayerData data);
  static engine::Routine WaitBatchFinish(SceneControl* scene, int build);
  static engine::Routine BatchSignle(SceneControl* scene, int build, int idx, engine::Ref<Rondel> kart);
  void Fail(const std::string& reason);

  bool isLoading_ = false;  // a scene is being built, or stands
  int build_ = 0;           // number of this scene: routines of an earlier one see it, and end
  int finishIndex_ = -1;    // of the last kart that became one mesh
  std::vector<engine::Ref<Rondel>> players_;
  engine::Ref<engine::SceneObject> trackRoot_;
};
