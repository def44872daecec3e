/*
 * Builds a course from its XML and loads a kart for each racer, in routines that run beside the
 * game. Build starts LoadSceneBase, which fills the model and passes its racers to
 * OnPreEnterScene; that starts one routine per kart and one that waits for all their batches and
 * raises SceneReady. Each routine carries the number of its build and stops when build_ has moved
 * on. OnExistScene raises that number and takes everything down, which is how a build is
 * cancelled, retried or ended.
 */
#include "race/SceneControl.h"

#include <algorithm>

#include "config/ConfigHelper.h"
#include "core/App.h"
#include "core/Folders.h"
#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/Task.h"
#include "engine/Files.h"
#include "kart/BatchManager.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"
#include "resource/PatchedCopies.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "ui/UguiManager.h"

using namespace engine;
using LuaSystem::LuaValue;

void SceneControl::OnAppInit() {
  isLoading_ = false;
  finishIndex_ = -1;
  if (trackRoot_) return;
  trackRoot_ = SceneObject::Create("TrackRoot");
  Persist(*trackRoot_);
}

// ---- building ----

void SceneControl::OnEnterScene() {
  // The flag stays true after SceneReady, until OnExistScene or OnAppInit clears it. So a second
  // call is ignored while a course is being built and also while it stands.
  if (isLoading_) return;
  isOpenBatch = LuaValue::Get<bool>("RzLuaData.isOpenBatch");
  isEnableProjectorShadow = LuaValue::Get<bool>("RzLuaData.isEnableProjectorShadow");
  if (App::uiManager) App::uiManager->HideMainUI();
  Guarded([] { LuaSystem::LuaUtil::CallMethod("Game", "OnEnterInGameScene"); });
  Build();
}

// The menu stays, and scripts are not told: the device's camera goes on showing what it sees.
void SceneControl::OnEnterARScene() { Build(); }

void SceneControl::Build() {
  OnAppInit();  // a script may have destroyed the root since
  // Has to follow OnAppInit, which clears the flag.
  isLoading_ = true;
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  if (!track) return Fail("there is no course " + std::to_string(Race().trackId));
  // The name becomes part of a path, so it is checked before the path is put together.
  if (!files::IsPlainRelative(track->trackLevelName)) return Fail("no course can be called " + track->trackLevelName);
  // A new number for each attempt: routines of an earlier build see the difference and end.
  Task::Run(LoadSceneBase(this, ++build_, "scenebase/" + track->trackLevelName + ".xml"));
}

// Takes down what has been built, and tells those who wait for the scene.
void SceneControl::Fail(const std::string& reason) {
  // Taken down before the event, so a subscriber finds the old scene cleared and may start another
  // build.
  OnExistScene();
  SceneFailed.Raise(reason);
}

Routine SceneControl::LoadSceneBase(SceneControl* scene, int build, std::string name) {
  // A patched copy is preferred to the packaged file.
  std::string path = (PatchedCopies::Has(name) ? Folders::DataPath() : Folders::AppContentPath()) + name;
  Log::LogInfo("LoadSceneBase path = {0}", path);
  auto text = files::ReadText(path);
  co_yield nullptr;
  // What stood here before may still be there until the end of its frame, and would be found by name.
  auto isGoing = [](const Transform* child) { return IsDying(&child->Owner()); };
  while (scene->trackRoot_ && std::ranges::any_of(scene->trackRoot_->GetTransform().Children(), isGoing))
    co_yield nullptr;
  // The waits above may have lasted several frames, in which the scene may have been left or built
  // anew.
  if (build != scene->build_) co_return;
  std::string problem;
  try {
    if (!text) throw std::runtime_error("there is no " + path);
    scene->LoadLevelData(*text);
    // Checked here because karts are later placed under the parent of the first slot.
    if (RzVWorld::Instance().allStartTransforms.empty()) throw std::runtime_error("no starting grid in " + path);
    scene->model->GenResNames();
  } catch (const std::exception& error) {
    problem = error.what();
  }
  if (!problem.empty()) {
    if (!PatchedCopies::Refuse(name, problem)) {
      scene->Fail(problem);
    } else {  // once more, with the packaged file
      // LoadLevelData may have built half a course before it failed. It is removed first, and the
      // new routine waits until those objects are gone.
      scene->OnExistScene();
      scene->Build();
    }
    co_return;
  }
  scene->OnPreEnterScene(scene->model->allLoadPlayers);
}

void SceneControl::OnPreEnterScene(const engine::Records<RzPlayerData>& racers) {
  players_.clear();
  isLoading_ = true;
  finishIndex_ = -1;
  // Uses the current build_ without raising it, as the karts belong to the same build as the
  // course. Each routine gets its own copy of the racer's data.
  for (size_t i = 0; i < racers.size(); ++i) Task::Run(LoadModalAndAsmb(this, build_, i, racers[i]));
  Task::Run(WaitBatchFinish(this, build_));
}

Routine SceneControl::LoadModalAndAsmb(SceneControl* scene, int build, size_t startPos, RzPlayerData data) {
  co_yield 0;
  const auto& grid = RzVWorld::Instance().allStartTransforms;
  // A racer beyond the last slot gets no kart: with 6 slots, startPos 6 ends here. On an empty
  // grid this test also keeps grid[0] from being read.
  if (build != scene->build_ || startPos >= grid.size()) co_return;
  SceneObject* source = InGameResManager::LoadPrefab("kart_InGame");
  if (!source) co_return;
  // The kart waits at the origin of the grid's parent. RzVWorld::TakeKart moves it to its slot
  // later.
  SceneObject* made = Instantiate(*source, grid[0]->Parent());
  made->GetTransform().SetLocalPosition({});
  made->GetTransform().SetLocalRotation({});
  auto* kart = made->GetComponent<Rondel>();
  if (!kart) co_return;
  kart->player_idx = data.playerIdx;
  scene->players_.emplace_back(kart);
  // False while the art is being put on, so that others can tell a half-made kart from a finished
  // one.
  kart->IsLoaded = false;
  kart->UpdateKartArt(data);
  kart->IsLoaded = true;
  if (scene->isOpenBatch) Task::Run(BatchSignle(scene, build, static_cast<int>(scene->players_.size()) - 1, kart));
}

// Searches by player_idx and not by position, because a racer whose kart could not be made leaves
// no gap in players_.
Rondel* SceneControl::GetPlayer(int idx) {
  for (const auto& kart : players_)
    if (kart && kart->player_idx == idx) return kart;
  return nullptr;
}

// ---- one mesh for each kart ----

// A kart that cannot be joined into one mesh counts as done, so that nobody waits for it.
Routine SceneControl::BatchSignle(SceneControl* scene, int build, int idx, Ref<Rondel> kart) {
  co_yield 0;
  if (build != scene->build_) co_return;
  BatchManager* batches = RzVWorld::Instance().BatchMgr;
  bool willReport = false;
  Guarded([&] {
    // Stays false without a batch manager, without a kart, when OnMakeOneBatch declines, or when
    // it throws. The kart is then counted below at once.
    willReport = batches && kart && batches->OnMakeOneBatch(idx, kart->GetTransform(), kart->player_idx, [=] {
      scene->HandleBatchFinishEvent(idx);
    });
  });
  if (!willReport) scene->HandleBatchFinishEvent(idx);
}

void SceneControl::HandleBatchFinishEvent(int) {
  // Starts at -1, so with 3 karts it runs 0, 1, 2, and WaitBatchFinish goes on when finishIndex_ +
  // 1 reaches 3.
  ++finishIndex_;
  SendBatchFinishEvent(finishIndex_, static_cast<int>(players_.size()) - finishIndex_);
}

Routine SceneControl::WaitBatchFinish(SceneControl* scene, int build) {
  co_yield 0;
  while (build == scene->build_ && scene->isOpenBatch &&
         scene->finishIndex_ + 1 < static_cast<int>(scene->players_.size()))
    co_yield 1;
  // The loop also ends when the build has been replaced, and then nobody may be told that the
  // scene is ready.
  if (build != scene->build_) co_return;
  // The originals may go only after every kart has been counted, since joining still reads them.
  if (BatchManager* batches = RzVWorld::Instance().BatchMgr; batches && scene->isOpenBatch)
    batches->UnloadOriginalResource();
  scene->SceneReady.Raise();
}

// ---- the race, and its end ----

void SceneControl::SendSceneAction() { EventSceneAction.Raise(); }

void SceneControl::OnExistScene() {
  isLoading_ = false;
  // Ends all routines of the build at their next check. Without it a late one would add karts to a
  // cleared scene.
  ++build_;
  finishIndex_ = -1;
  players_.clear();
  if (trackRoot_)
    for (Transform* child : trackRoot_->GetTransform().Children()) Destroy(&child->Owner());
  RzVWorld::Instance().BatchMgr = nullptr;
  LuaSystem::LuaUtil::ClearMemory();
}
