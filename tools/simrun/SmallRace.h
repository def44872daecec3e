// A race scene and a HUD as small as they can be, for tests and benchmarks of races.
#pragma once

#include <array>

#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "race/SceneControl.h"
#include "setup/RzData.h"

// Lets the computer drive the player's kart, and notes what it is told.
class SmallHud : public UIManager {
 public:
  static inline int starts = 0, finishes = 0, nameTags = 0, controls = 0;
  void Start() override { RzGame::Instance()->AddInputEvent(static_cast<int>(RzInputEvt::IE_START_MANAGED), 0, 0); }
  void Update() override {
    UIManager::Update();
    RzGame::Instance()->OnInput(100, 0);
  }
  void OnCreateNameUI(int) override { ++nameTags; }
  void activeHudUI(bool isStoryMode) override {
    ++controls;
    UIManager::activeHudUI(isStoryMode);
  }
  void OnStartRace() override { ++starts; }
  void OnHandleFinishCountDown(int, int) override { ++finishes; }
};

// A grid, a HUD and eight karts.
class SmallScene : public SceneControl {
 public:
  // Replaces the game's own scene module by this one, until the program ends.
  static SmallScene& Install() {
    SceneControl* old = MM::Get().scene;
    for (const char* name : {"SceneControl", "SceneModel"}) {
      std::erase(ModuleBase::ModuleList, ModuleBase::ModuleMap.at(name));
      ModuleBase::ModuleMap.erase(name);
    }
    delete old;
    auto* scene = new SmallScene;
    MM::Get().scene = scene;
    return *scene;
  }

  bool fails = false;
  int builds = 0;
  void OnEnterScene() override {
    if (root_) return;
    if (fails) return SceneFailed.Raise("no grid");
    ++builds;
    root_ = engine::SceneObject::Create("Race");
    engine::Persist(*root_);
    RzVWorld& shown = RzVWorld::Instance();
    for (int i = 0; i < 8; ++i) {
      engine::SceneObject* slot = engine::SceneObject::Create("Slot", &root_->GetTransform());
      shown.allStartTransforms.push_back(&slot->GetTransform());
      Rondel* kart = engine::SceneObject::Create("Kart", &root_->GetTransform())->AddComponent<Rondel>();
      if (RzPlayerData* racer = RzData::Instance().ingameData.GetPlayerData(i)) kart->UpdateKartArt(*racer);
      karts_[static_cast<size_t>(i)] = kart;
    }
    shown.InGameUIManager = engine::SceneObject::Create("HUD", &root_->GetTransform())->AddComponent<SmallHud>();
    SceneReady.Raise();
  }
  Rondel* GetPlayer(int idx) override { return karts_.at(static_cast<size_t>(idx)); }
  void OnExistScene() override {
    engine::Destroy(root_);
    root_ = nullptr;
  }

 private:
  engine::Ref<engine::SceneObject> root_;
  std::array<engine::Ref<Rondel>, 8> karts_;
};
