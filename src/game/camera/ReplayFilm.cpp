#include "camera/ReplayFilm.h"

#include "camera/CameraManager.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "setup/RzData.h"

using namespace engine;

namespace {

struct Shot {
  float seconds;
  bool isFromFront;
  float turn;  // degrees beside the kart's nose
};
constexpr Shot kShots[] = {{8, false, 0}, {5, true, 24}, {7, false, 0}, {4, true, -100}, {7, false, 0}, {4, true, 112}};

}  // namespace

void ReplayFilm::Update() {
  auto* rig = GetComponent<CameraManager>();
  if (!rig || Race().inGameType != RzInGameType::IGT_Replay) return SetEnabled(false);
  if (finishTurn_ == 0) finishTurn_ = rig->CameraFinishLookBackRot;
  if (Race().isMainRoleFinished || Race().inGameState == RzInGameState::IGS_Finished) {
    rig->CameraFinishLookBackRot = finishTurn_;
    rig->FinishLookBack(true);
    return SetEnabled(false);
  }
  left_ -= Time::deltaTime;
  if (left_ > 0) return;
  const Shot& shot = kShots[shot_++ % std::size(kShots)];
  left_ = shot.seconds;
  rig->CameraFinishLookBackRot = shot.turn;
  rig->FinishLookBack(shot.isFromFront);
}

static const Description replayFilmType([] { Describe<ReplayFilm>("ReplayFilm", "Component"); });
