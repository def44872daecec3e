// The launch of the game: splash, platform, intro video, patch, scripts.
#pragma once

#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Widgets.h"
#include "launch/PatchManager.h"
#include "ui/VideoUI.h"

class CoverVideo;

// The component on the root of the launch scene.
class Launch : public engine::Component {
 public:
  static inline engine::Ref<engine::SceneObject> instance;
  static inline bool IsLaunched = false;  // the splash was shown; it comes only once in a process
  static inline bool HasFailed = false;   // the last launch did not reach the menu, so ask before the next one
  engine::Ref<engine::Transform> LoadingUI;

  void Start() override;
  static void Destory();

 private:
  engine::Routine Watch();
  engine::Routine Run();
  engine::Routine InitPlatform();
  engine::Routine ShowSplash();
  engine::Ref<CoverVideo> PrepareVideo();
  engine::Routine PlayVideo(engine::Ref<CoverVideo> video);
  engine::Routine GiveUp();
  void PlaceView(engine::SceneObject& view);
  void ShowChild(const char* name, bool show);
};

// The launch screen, with the patch's messages, progress and questions.
class LaunchView : public engine::Component, public Patch::ILaunchHandler {
 public:
  engine::Ref<engine::Text> MessageShow, ModalText;
  engine::Ref<engine::SceneObject> ModalPanel, OkBtn, CancelBtn, EventSysObj;
  engine::Ref<engine::Slider> progress;

  void Start() override;
  void Update() override;
  void OnDestroy() override { Destory(); }
  static void Destory() { Patch::LaunchManager::SetHandler(nullptr); }

  void ShowMessage(const std::string& fmt, const std::vector<engine::Value>& param) override;
  void ShowProgress(float fPercent) override;
  void MessageBox(const std::string& message, Action onOK, Action onCancle) override;
  void OnFaile() override;
  void OnFinish() override;
  void StartTask(engine::Routine task) override { StartRoutine(Watch(std::move(task))); }
  void OnClickOk() { Close(okAction); }
  void OnClickCancle() { Close(canclAction); }
  // Loads the content and the scripts, then puts the game in place of this screen.
  engine::Routine EnterLogoScene();

 private:
  // Runs a step. An exception is reported like a missing file.
  engine::Routine Watch(engine::Routine task);
  engine::Routine ShowLate();
  void Close(Action& chosen);
  // Asks the player to try again, this time without patched files, or to quit.
  void Fail(const std::string& problem);
  Action okAction, canclAction;
};

// The intro video for new players.
class CoverVideo : public engine::Component {
 public:
  void Awake() override;
  void Update() override;
  void Prepare();
  void Play(std::function<void()> end);
  void DoEnd();
  void OnClickPanel(engine::SceneObject* panel);
  void OnClickSkip(engine::SceneObject*);
  void OnVideoPrepare();
  void OnVideoEnd() { StartRoutine(DOFade()); }
  engine::Routine DOFade();

 private:
  engine::Routine WatchForFailure();
  engine::Ref<VideoUI> video;
  std::function<void()> onEnd;
  bool play = false, ended = false;
};
