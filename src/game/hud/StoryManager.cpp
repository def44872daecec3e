/*
 * Plays the dialogue that comes before a race section. Lines read from the script table become
 * hidden copies of the left or right dialogue object, and the entry state gets them to show while
 * the race and the HUD are paused. After a short wait a routine enters that state, and Update then
 * follows nextState from one finished state to the next. The last state, the skip button and the
 * escape key lead to EndStory, which stores that the story was seen and lets the race go on.
 */
#include "hud/StoryManager.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Sound.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "hud/HudTools.h"
#include "hud/StoryStates.h"
#include "hud/UIManager.h"
#include "race/RzGame.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "ui/Localization.h"

using namespace engine;
using LuaSystem::LuaValue;

// ---- what is said ----

static StoryLine LineOf(const Value& entry, int row) {
  StoryLine line{row, LuaValue::To<int>(entry["id"]), LuaValue::To<int>(entry["RoleID"])};
  line.PicName = LuaValue::To<std::string>(entry["PicName"]);
  line.Sound = entry["Sound"].To<std::optional<std::string>>();
  line.Time = LuaValue::To<float>(entry["Time"]);
  // Any Dir but 0 puts the speaker on the right.
  line.isRight = LuaValue::To<int>(entry["Dir"]) != 0;
  return line;
}

std::vector<StoryLine> StoryManager::LinesOf(int sectionId) {
  std::vector<StoryLine> lines;
  Value table = LuaValue::GetTable("SectionStoryCfg");
  // Scripts count from 1, but the table may also have a row 0.
  for (int row = 0; row <= table.Count(); ++row) {
    // The index is one less than the script's row: row 1 is table[0] and the optional row 0 is
    // table[-1]. The loop includes its end, so a Count of 3 tries the rows 0 to 3.
    Value entry = table[row - 1];
    if (row == 0 && entry.IsNone()) continue;
    // The try lies inside the loop, so a damaged row costs only itself. LineOf runs only for rows
    // of the wanted section; in other rows nothing but SectionID is converted.
    try {
      if (!entry.Is(Value::Kind::List)) ThrowMismatch("row", entry);
      if (LuaValue::To<int>(entry["SectionID"]) == sectionId) lines.push_back(LineOf(entry, row));
    } catch (const ConversionError& error) {
      console::Warning("SectionStoryCfg: row " + std::to_string(row) + " is left out, " + error.what());
    }
  }
  return lines;
}

StoryUIUnit* StoryManager::AddUnit(const StoryLine& line) {
  SceneObject* source = line.isRight ? rightDialog : leftDialog;
  if (!source || !source->GetComponent<StoryUIUnit>()) {
    console::Warning("story: row " + std::to_string(line.row) + " is left out, there is no dialogue to show it in");
    return nullptr;
  }
  // The copy stays hidden until StoryUIUnit::EnterUnit activates it, so all lines can be made at
  // once.
  SceneObject* made = Instantiate(*source, DialogRoot);
  made->SetActive(false);
  made->name = "Dialog" + std::to_string(line.row);
  if (RectTransform* rect = made->GetRect()) {
    rect->SetOffsetMin({});
    rect->SetOffsetMax({});
    rect->SetLocalScale(kOne);
  }
  auto* unit = made->GetComponent<StoryUIUnit>();
  constexpr float kLongest = 60;
  // A line closes by itself after 60 seconds, while a click can close it from line.Time on.
  unit->timeToStay = kLongest;
  unit->timeToClick = line.Time;
  if (auto* role = unit->textRole ? unit->textRole->GetComponent<LocalizationText>() : nullptr)
    role->SetTextID("RoleName_" + std::to_string(line.RoleID));
  // The player's name goes in as the format's argument, so UserName must be set before units are
  // made.
  if (auto* words = unit->textDialog ? unit->textDialog->GetComponent<LocalizationFormat>() : nullptr)
    words->SetTextFormat("SectionStory_" + std::to_string(line.id), {UserName});
  Sprite* portrait = LuaSystem::ResourceManager::LoadSingleSpriteSync("RoleBigPic", line.PicName);
  if (!portrait && !line.PicName.empty())
    console::Warning("story: row " + std::to_string(line.row) + " has no portrait, there is none called " +
                     line.PicName);
  hud::SetSprite(unit->imgRole, portrait);
  // Without a portrait the image is switched off, and the line is still shown.
  if (unit->imgRole) unit->imgRole->SetEnabled(portrait != nullptr);
  return unit;
}

// The lines take the place of the template's own dialogues. Those stay where no line can be shown.
void StoryManager::ShowLines(const std::vector<StoryLine>& lines) {
  auto* dialogues = dynamic_cast<StoryState_UI*>(entryState.Get());
  if (!dialogues) return;
  // Both lists share one index. A line without a unit is left out of both, or the later voices
  // would belong to the wrong lines.
  std::vector<Ref<StoryUIUnit>> units;
  std::vector<std::optional<std::string>> sounds;
  for (const StoryLine& line : lines) {
    StoryUIUnit* unit = AddUnit(line);
    if (!unit) continue;
    units.emplace_back(unit);
    sounds.push_back(line.Sound);
  }
  if (units.empty()) return;
  dialogues->uiToShow = std::move(units);
  dialogues->soundToPlay = std::move(sounds);
}

// ---- its course ----

std::string StoryManager::FinishedKey(int sectionId) {
  // The player's number makes the key his own: player 42 and section 7 give "42StoryFinish_7".
  uint64_t player = LuaValue::GetULongData("RzLuaData.int64UserID");
  return std::to_string(player) + "StoryFinish_" + std::to_string(sectionId);
}

bool StoryManager::HasOwnDialogues() const {
  return std::ranges::any_of(Owner().GetComponentsInChildren<StoryState_UI>(true),
                             [](const auto* dialogues) { return !dialogues->uiToShow.empty(); });
}

void StoryManager::EnterStory(int sectionId, const std::vector<StoryLine>& lines) {
  // EndStory builds its preference key from this number, and ShowLines needs the name set below.
  sectionId_ = sectionId;
  UserName = Race().singleGameData.player.playerName;
  ShowLines(lines);
  RzGame::Instance()->PauseGame();
  if (UIManager* hud = UIManager::Instance()) hud->Pause();
  Sound::PostEvent("Play_BGM_Preparing", &Owner());  // the course's introduction would end in the middle of it
  StartRoutine(enterStoryWait());
}

Routine StoryManager::enterStoryWait() {
  co_yield Seconds(waitTime);
  GoTo(entryState);
  // Without an entry state GoTo has already ended the story, and there is nothing left to skip.
  if (!isFinish_) OfferToSkip();
}

void StoryManager::GoTo(StoryStateBase* state) {
  curState_ = state;
  if (state)
    state->EnterState();
  else
    EndStory();
}

void StoryManager::Update() {
  // A state raises isFinish itself. It is left before its successor is entered, and a null
  // nextState makes GoTo end the story.
  if (!isFinish_ && curState_ && curState_->isFinish) {
    curState_->ExitState();
    GoTo(curState_->nextState);
  }
  if (hud::IsShown(SkipButton) && Input::GetKeyDown("escape")) EndStory();
}

// Whoever has won the section knows its story.
void StoryManager::OfferToSkip() {
  if (!SkipButton) return;
  if (auto* button = SkipButton->GetComponent<Button>())
    skip_ = button->onClick.event.Connect(this, [this] { EndStory(); });
  if (LuaValue::To<int>(LuaSystem::LuaUtil::CallMethod("InstanceModel", "GetCurSectionStar")) >= 1)
    SkipButton->SetActive(true);
}

void StoryManager::EndStory(SceneObject*) {
  // Only the first call has an effect. In one Update the last state may end the story and the
  // escape key ask for it again; without this the race and the HUD would be resumed twice.
  if (std::exchange(isFinish_, true)) return;
  PlaySound("");
  Preferences::SetInt(FinishedKey(sectionId_), 1);
  Preferences::Save();
  RzGame::Instance()->ResumeGame();
  UIManager* hud = UIManager::Instance();
  // The story is stored as seen and the race resumed even if there is no HUD.
  if (!hud) return;
  hud->Resume();
  hud->activeHudUI_StoryEnd();
  hud->DestroyStoryRoot();
}

void StoryManager::PlaySound(const std::string& soundName) {
  // An id of 0 means that no voice was started, so there is none to stop.
  if (curPlayingId_) Sound::StopPlaying(curPlayingId_);
  curPlayingId_ = soundName.empty() ? 0 : Sound::PostEvent(soundName, &Owner());
}

static void DescribeStoryManager() {
  Describe<StoryManager>("StoryManager", "Component")
      .Field("waitTime", &StoryManager::waitTime)
      .Field("entryState", &StoryManager::entryState)
      .Field("DialogRoot", &StoryManager::DialogRoot)
      .Field("dialogParent", &StoryManager::dialogParent)
      .Field("leftDialog", &StoryManager::leftDialog)
      .Field("rightDialog", &StoryManager::rightDialog)
      .Operation("EndStory", &StoryManager::EndStory);
}
static const Description storyManagerType(&DescribeStoryManager);
