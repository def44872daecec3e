/*
 * Shows the hints of a step one at a time, with the voice and film that stand at the same place in
 * their lists. Init hides the clips and shows the first; Update moves on when a condition of the
 * present hint is met; past the last one, isFinish lets the chain leave the step. Pausing and
 * resuming are separate settings, so a race stopped by one step can stay stopped through several
 * until a step with resumeGame ends.
 */
#include "tutorial/TTState_UIDisplay.h"

#include "core/Log.h"
#include "engine/Device.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "setup/RzData.h"
#include "ui/Localization.h"
#include "ui/MixAnimation.h"
#include "ui/VideoSectionUI.h"

using namespace engine;
using hud::Show;

void TTUIDisplayCondition::Init() {
  isFinish = false;
  mixAnim = GetComponent<MixAnimation>();
  actions_.Begin(Owner());
}
void TTUIDisplayCondition::Finish() {
  // A second call does nothing, so the end actions run once for each Init.
  if (!std::exchange(isFinish, true)) actions_.End();
}

void TTVideoPlayController::StartPlay() {
  Show(this, true);
  if (videoPlay) videoPlay->Play();
}
void TTVideoPlayController::Hide() { Show(this, false); }

// The sound and film lists may be shorter than UIClips or have gaps; both cases give null.
static SceneObject* At(const TTState_UIDisplay::Objects& list, size_t place) {
  return place < list.size() ? list[place].Get() : nullptr;
}

void TTState_UIDisplay::Init() {
  TTStateBase::Init();
  for (size_t i = 0; i < UIClips.size(); ++i) {
    Show(UIClips[i], false);
    // A missing clip is only logged here; ShowNext steps over it.
    if (!UIClips[i]) Log::LogError("{0}:UIClip[{1}] = null", Name(), i);
  }
  index_ = 0;
  ShowNext();
  // With no clip to show, ShowNext has already finished the step, and the race is not stopped for
  // nothing.
  if (pauseGame && !isFinish) lesson::PauseRace();
}

// The hint at `index_`, or the first one behind it that is there.
void TTState_UIDisplay::ShowNext() {
  while (index_ < UIClips.size() && !UIClips[index_]) ++index_;
  curUICondition.clear();
  if (index_ >= UIClips.size()) {
    isFinish = true;
    return;
  }
  SceneObject* clip = UIClips[index_];
  // Done while the clip is still hidden, so the name is in place when the text appears.
  ReplaceName(index_);
  Show(clip, true);
  // Only conditions on the clip's own object count. If it has none, Update never moves past this
  // hint.
  for (auto* condition : clip->GetComponents<TTUIDisplayCondition>()) curUICondition.emplace_back(condition);
  PlaySoundAndVideo(index_);
}

// Texts may speak to the player by his name.
void TTState_UIDisplay::ReplaceName(size_t clip) {
  for (auto* text : UIClips[clip]->GetComponentsInChildren<LocalizationFormat>(true))
    text->SetParamsOnly({Race().singleGameData.player.playerName});
}

void TTState_UIDisplay::PlaySoundAndVideo(size_t clip) {
  const SceneObject* sound = At(SoundClips, clip);
  // A hint without a voice of its own lets the last one speak on, whereas a missing film hides the
  // one before.
  if (const auto* voice = sound ? sound->GetComponent<TTSoundEvent>() : nullptr; voice && !voice->evt.empty())
    PlayTutourialSound(voice->evt);
  if (const SceneObject* video = At(VideoClips, clip)) {
    if (auto* film = video->GetComponent<TTVideoPlayController>()) {
      film->StartPlay();
      curVideo = film;
    }
  } else if (curVideo) {
    curVideo->Hide();
  }
}

void TTState_UIDisplay::Update() {
  auto isMet = [](const auto& condition) { return condition && condition->isFinish; };
  // One met condition is enough. An empty list also returns here, which keeps a finished step from
  // advancing again.
  if (std::none_of(curUICondition.begin(), curUICondition.end(), isMet)) return;
  Show(At(UIClips, index_), false);
  // ShowNext may go further: with clips A, null, C the index goes from 0 to 1 here and to 2 there.
  ++index_;
  ShowNext();
}

void TTState_UIDisplay::Finish() {
  if (resumeGame) lesson::ResumeRace();
  if (UIManager* hud = lesson::Hud())
    controlCountDown ? hud->StartCountDownForTutourial() : hud->activeLeftRightTopPanel();
  // The end actions come last, so they can still change what the HUD has just been told to show.
  TTStateBase::Finish();
}

void TTState_UIDisplay::ResetState() {
  TTStateBase::ResetState();
  for (const auto& clip : UIClips) Show(clip, false);
  curUICondition.clear();
  // No later step will resume the race once the chain is broken off, so it is done here.
  if (pauseGame) lesson::ResumeRace();
}

namespace {

// Says it in one of two ways: for fingers, or for keys.
class TTHands : public Component {
 public:
  Ref<SceneObject> touch, keys;
  void Awake() override {
    // Chosen once, as the object wakes; exactly one of the two is shown.
    Show(touch, Device::hasTouchScreen);
    Show(keys, !Device::hasTouchScreen);
  }
};

}  // namespace

static const Description displayTypes([] {
  using S = TTState_UIDisplay;
  DescribeEnum("UIDisplayConditionType")
      .Constant("None", UIDisplayConditionType::None)
      .Constant("WaitTime", UIDisplayConditionType::WaitTime)
      .Constant("WaitTouch", UIDisplayConditionType::WaitTouch);
  // The content knows the flag as "IsFinish", with a capital, unlike the field. Finish can be
  // called from there, which is how the plain kind gets done.
  Describe<TTUIDisplayCondition>("TTUIDisplayCondition", "Component")
      .Field("type", &TTUIDisplayCondition::type)
      .Field("IsFinish", &TTUIDisplayCondition::isFinish)
      .Operation("Finish", &TTUIDisplayCondition::Finish);
  Describe<TTVideoPlayController>("TTVideoPlayController", "Component")
      .Field("videoPlay", &TTVideoPlayController::videoPlay)
      .Operation("StartPlay", &TTVideoPlayController::StartPlay)
      .Operation("Hide", &TTVideoPlayController::Hide);
  Describe<TTHands>("TTHands", "Component").Field("touch", &TTHands::touch).Field("keys", &TTHands::keys);
  Describe<TTSoundEvent>("TTSoundEvent", "Component").Field("evt", &TTSoundEvent::evt);
  Describe<S>("TTState_UIDisplay", "TTStateBase")
      .Field("UIClips", &S::UIClips)
      .Field("SoundClips", &S::SoundClips)
      .Field("VideoClips", &S::VideoClips)
      .Field("pauseGame", &S::pauseGame)
      .Field("resumeGame", &S::resumeGame)
      .Field("controlCountDown", &S::controlCountDown);
});
