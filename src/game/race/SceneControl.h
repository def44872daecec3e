// The module that builds the scene of a race, and takes it down again.
#pragma once

#include <map>
#include <memory>
#include <set>

#include "core/Modules.h"
#include "engine/Event.h"
#include "engine/Math.h"
#include "engine/Records.h"
#include "setup/RzPlayerData.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

class ISceneBehavior;
class Rondel;
class SceneControl;
struct SceneBase;

class SceneModel : public Model {
 public:
  explicit SceneModel(SceneControl* control) : Model("SceneModel"), control(control) {}
  SceneControl* control;

  // Racers whose karts are loaded with the course, and the templates that those karts need.
  engine::Records<RzPlayerData> allLoadPlayers;
  std::set<std::string> prefabNames, matNames;
  void GenResNames();

  // ---- what a server tells of a scene that it runs; no race is one ----
  engine::Event<> RecvEnterSceneEvent;
  bool is_ready = false, is_local_ai = false, is_enter_error = false, is_local_scene = false;
  int scene_id = 0, scene_ins_id = 0;
  int64_t server_time = 0;
  std::shared_ptr<SceneBase> prev_scene_base, scene_base;
};

class SceneControl : public Control {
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
  void LoadLevelData(const pugi::xml_document& document);
  // The x, y and z of the element's child of this name, or the number that it holds.
  static engine::Vector3 GetValueByXml(const pugi::xml_node& element, const char* name);
  static float GetFloatValueByXml(const pugi::xml_node& element, const char* name);
  // Gives an object the bank and the event of the element's children "SoundBank" and "SoundEvent". It sounds when the
  // component is switched on.
  static void SetAkEventIdByXml(engine::SceneObject& object, const pugi::xml_node& element);

  // ---- scenes that are no races, by the number of their kind ----
  // Throws when the kind has a behaviour already.
  void RegisterBehavior(int scene_sort_id, std::shared_ptr<ISceneBehavior> behavior);
  void SetDefaultBehavior(std::shared_ptr<ISceneBehavior> behavior) { _def_behavior = std::move(behavior); }
  ISceneBehavior* GetBehaviour(int scene_sort_id) const;  // the default one for a kind without its own
  ISceneBehavior* CurrentBehavior() const { return (_cur_behavior ? _cur_behavior : _def_behavior).get(); }
  // Leaves the current scene, and its behaviour unless the new scene has the same.
  void _LeaveBehaviour(const ISceneBehavior* new_behaviour);
  engine::Event<ISceneBehavior&> LeaveBehvaiourEvent;
  engine::Event<> NickPrefixsChangeEvent;
  // Whoever enters a scene sets these.
  std::shared_ptr<ISceneBehavior> _cur_behavior;
  std::vector<std::string> _role_nick_prefixs, _monster_nick_prefixs;

 private:
  void Build();
  static engine::Routine LoadSceneBase(SceneControl* scene, int build, std::string path);
  static engine::Routine LoadModalAndAsmb(SceneControl* scene, int build, size_t startPos, RzPlayerData data);
  static engine::Routine WaitBatchFinish(SceneControl* scene, int build);
  static engine::Routine BatchSignle(SceneControl* scene, int build, int idx, engine::Ref<Rondel> kart);
  void Fail(const std::string& reason);

  bool isLoading_ = false;  // a scene is being built, or stands
  int build_ = 0;           // number of this scene: routines of an earlier one see it, and end
  int finishIndex_ = -1;    // of the last kart that became one mesh
  std::vector<engine::Ref<Rondel>> players_;
  engine::Ref<engine::SceneObject> trackRoot_;
  std::map<int, std::shared_ptr<ISceneBehavior>> _behaviors;
  std::shared_ptr<ISceneBehavior> _def_behavior;
};
