// The dialogue before a section: drivers talk over the race, which stands still until they are done.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Ui.h"

class StoryStateBase;
class StoryUIUnit;

// A row of the scripts' table "SectionStoryCfg".
struct StoryLine {
  int row = 0, id = 0, RoleID = 0;
  std::string PicName;
  std::optional<std::string> Sound;  // none: the voice before it goes on
  float Time = 0;                    // seconds until a click closes it
  bool isRight = false;
};

class StoryManager : public engine::Component {
 public:
  static inline std::string UserName;  // whom the drivers speak to
  float waitTime = 0;                  // seconds before the first line
  engine::Ref<StoryStateBase> entryState;
  engine::Ref<engine::RectTransform> DialogRoot;
  engine::Ref<engine::Transform> dialogParent;               // templates may name it; nothing is put there
  engine::Ref<engine::SceneObject> leftDialog, rightDialog;  // what lines are copied from
  engine::Ref<engine::SceneObject> SkipButton;

  // What is said before a section. Damaged rows are left out.
  static std::vector<StoryLine> LinesOf(int sectionId);
  // Whether its template shows something also where the table has no lines.
  bool HasOwnDialogues() const;
  // The preference that is 1 once this player has seen a section's story to its end.
  static std::string FinishedKey(int sectionId);

  void EnterStory(int sectionId) { EnterStory(sectionId, LinesOf(sectionId)); }
  void EnterStory(int sectionId, const std::vector<StoryLine>& lines);
  void EndStory(engine::SceneObject* btn = nullptr);
  // One voice speaks at a time. An empty name only silences it.
  void PlaySound(const std::string& soundName);

  void Update() override;

 private:
  StoryUIUnit* AddUnit(const StoryLine& line);
  void ShowLines(const std::vector<StoryLine>& lines);
  engine::Routine enterStoryWait();
  void GoTo(StoryStateBase* state);
  void OfferToSkip();

  int sectionId_ = 0;
  engine::Ref<StoryStateBase> curState_;
  bool isFinish_ = false;
  uint32_t curPlayingId_ = 0;
  engine::Connection skip_;
};
