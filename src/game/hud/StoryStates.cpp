/*
 * Shows the lines of a story one at a time. StoryState_UI activates a unit, starts its voice if it
 * has one, and hides the unit once it reports that it is finished; then it enters the next. Past
 * the last unit it raises isFinish, which StoryManager waits for. A unit finishes when its time is
 * over or when a click comes late enough.
 */
#include "hud/StoryStates.h"

#include "engine/Time.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "hud/StoryManager.h"
#include "ui/MixAnimation.h"

using namespace engine;

// ---- a line ----

// Authors write "Name" where the player is spoken to. Where his own name stands already, it stays, whatever is in it.
static std::string CalledByName(std::string words, const std::string& player) {
  constexpr std::string_view kPlayer = "Name";
  const size_t inside = player.find(kPlayer);
  // For the player "MyName", "Hi MyName" has a match at 5; "Name" begins at 2 within his name, and
  // the text from 3 on is his name, so it stays and the search goes on at 9. For "Tom", "Hi Name"
  // becomes "Hi Tom". Going on behind the whole name keeps the "Name" inside it from being
  // replaced again and again.
  for (size_t at = 0; (at = words.find(kPlayer, at)) != std::string::npos; at += player.size()) {
    if (inside <= at && words.compare(at - inside, player.size(), player) == 0)
      at -= inside;
    else
      words.replace(at, kPlayer.size(), player);
  }
  return words;
}

void StoryUIUnit::Start() {
  for (Text* text : Owner().GetComponentsInChildren<Text>()) {
    std::string words = CalledByName(text->text, StoryManager::UserName);
    if (words != text->text) text->SetText(words);
  }
}

void StoryUIUnit::EnterUnit() {
  // Time and finish start anew, so that a unit can be shown again.
  lastTime_ = 0;
  isFinish_ = false;
  Owner().SetActive(true);
  Transform* first = GetTransform().Child(0);
  if (!first) return;
  click_ = first->Owner().GetOrAddComponent<Button>().onClick.event.Connect(this, [this] { OnClick(); });
  EventSystem::Select(&first->Owner());  // the return key presses it
}

void StoryUIUnit::Update() {
  if (isFinish_) return;
  lastTime_ += Time::deltaTime;
  isFinish_ = lastTime_ > timeToStay;
}

void StoryUIUnit::OnClick() {
  // A click that comes too early doesn't close the line; it only ends a running entrance.
  if (lastTime_ >= timeToClick)
    isFinish_ = true;
  else if (mixAnim && mixAnim->Playing())
    mixAnim->SkipAnim();
}

// ---- one line after the other ----

void StoryState_UI::EnterState() {
  StoryStateBase::EnterState();
  // Null entries go first, because the steps after this use each unit without a test.
  std::erase(uiToShow, nullptr);
  for (const auto& unit : uiToShow) unit->Owner().SetActive(false);
  EnterUnit(0);
}

void StoryState_UI::EnterUnit(size_t index) {
  curUIidx_ = index;
  // An index past the end finishes the state, so an empty list is finished as soon as it is
  // entered.
  isFinish = index >= uiToShow.size();
  if (isFinish) return;
  uiToShow[index]->EnterUnit();
  auto* story = Owner().GetComponentInParent<StoryManager>();
  if (story && index < soundToPlay.size() && soundToPlay[index]) story->PlaySound(*soundToPlay[index]);
}

void StoryState_UI::Update() {
  // isFinish has to be tested first: once it is set here, curUIidx_ lies past the last unit. It is
  // also true before EnterState, so a state that was not entered does nothing.
  if (isFinish || !uiToShow[curUIidx_]->IsFinish()) return;
  uiToShow[curUIidx_]->Owner().SetActive(false);
  EnterUnit(curUIidx_ + 1);
}

static void DescribeStoryStates() {
  Describe<StoryUIUnit>("StoryUIUnit", "Component")
      .Field("timeToStay", &StoryUIUnit::timeToStay)
      .Field("timeToClick", &StoryUIUnit::timeToClick)
      .Field("imgRole", &StoryUIUnit::imgRole)
      .Field("textRole", &StoryUIUnit::textRole)
      .Field("textDialog", &StoryUIUnit::textDialog)
      .Field("mixAnim", &StoryUIUnit::mixAnim);
  Describe<StoryStateBase>("StoryStateBase", "Component").Field("nextState", &StoryStateBase::nextState);
  Describe<StoryState_UI>("StoryState_UI", "StoryStateBase")
      .Field("uiToShow", &StoryState_UI::uiToShow)
      .Field("soundToPlay", &StoryState_UI::soundToPlay);
}
static const Description storyStateTypes(&DescribeStoryStates);
