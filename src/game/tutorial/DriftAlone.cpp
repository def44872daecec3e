// The drift at the end of a lesson.
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "input/BrixTouchButton.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "tutorial/DriftFaults.h"
#include "tutorial/TTState_UIDisplay.h"

using namespace engine;
using hud::At;
using hud::Show;

namespace {

// The first drift that nobody helps with. It cannot be left out: at `line` the player is put back before the last bend,
// and whoever else comes there waits until a boost was driven.
class TTState_DriftAlone : public TTStateBase {
 public:
  std::vector<Ref<SceneObject>> UIClips;  // the task, what to do after being put back, and one for each DriftFault
  std::vector<int> bendFrom, bendSide;    // metres of the lap, and -1 left or 1 right
  Ref<TTTrigger> line, rivalsLine;
  int metresBack = 0;

  void Init() override {
    TTStateBase::Init();
    kart = RzVWorld::Instance().main_player;
    tries_ = {};
    Say(kTask);
    Arm(line);
    Arm(rivalsLine);
  }
  void ResetState() override {
    TTStateBase::ResetState();
    End();
  }
  void Finish() override {
    End();
    TTStateBase::Finish();
  }
  void Update() override {
    if (!kart || isFinish) return;
    isFinish = kart->CheckKartStatus(KS_DRIFT_NITRO);
    if (auto fault = tries_.Follow(Now(), BendHere())) Say(kFaults + static_cast<int>(*fault));
    HoldRival();
    if (!line || !line->isTriggered) return;
    kart->DoTeleport(-metresBack);
    Arm(line);
    if (said_ == kTask) Say(kOnceMore);  // otherwise he reads what was wrong
  }

 private:
  static constexpr int kNothing = -1, kTask = 0, kOnceMore = 1, kFaults = 2;

  static void Arm(TTTrigger* trigger) {
    if (!trigger) return;
    trigger->isTriggered = false;
    Show(trigger, true);
  }
  void Say(int which) {
    if (which == said_) return;
    Show(At(UIClips, said_), false);
    said_ = which;
    SceneObject* clip = At(UIClips, said_);
    Show(clip, true);
    if (const auto* voice = clip ? clip->GetComponent<TTSoundEvent>() : nullptr)
      TTStateMachine::PlayInScene(voice->evt);
  }
  void End() {
    Say(kNothing);
    if (waiting_) waiting_->DoShutdown(1);
    waiting_ = nullptr;
  }

  DriftMoment Now() const {
    const UIManager* hud = lesson::Hud();
    const BrixTouchButton* button = hud ? hud->GetTutorialButton(TutorialKey::Key_DriftButton) : nullptr;
    int side = kart->CheckTurnStatus(TS_DRIFT_LEFT) ? -1 : kart->CheckTurnStatus(TS_DRIFT_RIGHT) ? 1 : 0;
    return {button && button->IsOnTouch(), kart->GetSteer() != kSteerStraight,
            kart->CheckKartStatus(KS_DRIFT_BOOST_READY_1), side};
  }
  int BendHere() const {
    int side = 0;
    for (size_t i = 0; i < std::min(bendFrom.size(), bendSide.size()); ++i)
      if (kart->kartFloatLapDistance >= static_cast<float>(bendFrom[i])) side = bendSide[i];
    return side;
  }
  void HoldRival() {
    constexpr int kLongEnough = 3600;  // seconds
    if (waiting_ || !rivalsLine || !rivalsLine->isTriggered || !rivalsLine->triggeredObj) return;
    waiting_ = rivalsLine->triggeredObj->GetComponentInParent<Rondel>();
    waiting_->DoShutdown(kLongEnough);
  }

  Ref<Rondel> kart, waiting_;  // the player's, and the one that stands at its line
  DriftTries tries_;
  int said_ = kNothing;
};

const Description kDriftAloneTypes([] {
  using A = TTState_DriftAlone;
  Describe<A>("TTState_DriftAlone", "TTStateBase")
      .Field("UIClips", &A::UIClips)
      .Field("bendFrom", &A::bendFrom)
      .Field("bendSide", &A::bendSide)
      .Field("line", &A::line)
      .Field("rivalsLine", &A::rivalsLine)
      .Field("metresBack", &A::metresBack);
});

}  // namespace
