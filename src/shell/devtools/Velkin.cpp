/*
 * Shows a kart with its driver in a studio and saves pictures of it as PNG files, one for each
 * camera. Start loads the tables, connects the buttons and puts on the first kart. A numbered
 * button selects the camera of that index, hides the panel and starts a capture; the button for
 * all pictures goes through the numbers in turn. Captures can overlap, so they share a count, and
 * hideUI stays true until the last one ends, which keeps Update from bringing the panel back.
 */
#include "devtools/Velkin.h"

#include "config/RzConfig.h"
#include "core/App.h"
#include "core/CameraUtils.h"
#include "core/StringUtils.h"
#include "engine/Animator.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "menu/UIFactoryView.h"
#include "ui/EventTriggerListener.h"

using namespace engine;

// The buttons are named "0" to "4", and each name is also an index into Cameras.
static constexpr int kPictures = 5;

SceneObject* Velkin::Button(const std::string& name) const {
  Transform* found = _view ? _view->GetTransform().Find(name) : nullptr;
  return found ? &found->Owner() : nullptr;
}

void Velkin::Start() {
  RzConfig::Instance().LoadAllEx();
  if (_view) {
    _view->InitView();
    _view->OnInitDetailView();
  }
  auto onClick = [this](const std::string& name, void (Velkin::*method)(SceneObject*)) {
    if (SceneObject* button = Button(name))
      mygui::EventTriggerListener::Get(button)->onClick = [self = Ref(this), method](SceneObject* clicked) {
        (*self.*method)(clicked);
      };
  };
  onClick("Button", &Velkin::ClickSaveScreen);
  for (int i = 0; i < kPictures; ++i) onClick(std::to_string(i), &Velkin::ClickSaveSingleScreen);
  // The choice is set before PerformanceChange, which updates the kart.
  roleId = 0, kartId = 2, wheelId = 0;
  PerformanceChange();
  picPath = App::GetLocalSavePath("ScreenShot") + "/";
}

void Velkin::PerformanceChange() {
  TryUpdateKart(true);
  // Gathered after the update, so that the layer also reaches the parts the kart has from then on.
  std::vector<SceneObject*> parts;
  for (Transform* part : Owner().GetComponentsInChildren<Transform>()) parts.push_back(&part->Owner());
  for (SceneObject* part : parts) {
    if (part->name.find("Effect") != std::string::npos) part->SetActive(false);
    part->layer = kLayerMainPlayer;
  }
}

// The driver holds still, and the panel comes back after a picture.
void Velkin::Update() {
  auto* animator = Role ? Role->GetComponent<Animator>() : nullptr;
  // Starting Idle from 0 again in each frame holds its first pose. States shorter than half a
  // second are left to play.
  if (animator && animator->CurrentState().length >= 0.5f) animator->Play("Idle", 0.0f);
  if (!hideUI && _view && !_view->Owner().ActiveSelf()) _view->Owner().SetActive(true);
}

// ---- pictures ----

void Velkin::ClickSaveScreen(SceneObject*) {
  if (_view) _view->Owner().SetActive(false);
  StartRoutine(CaptureContinuseCameraSwitch());
  if (!Cameras.empty() && Cameras[0]) Cameras[0]->Owner().SetActive(true);
}

Routine Velkin::CaptureContinuseCameraSwitch() {
  for (int i = 0; i < kPictures; ++i) {
    if (SceneObject* button = Button(std::to_string(i))) ClickSaveSingleScreen(button);
    // Gives each picture a second before the next camera takes over the screen.
    co_yield Seconds(1);
  }
  co_yield nullptr;
}

void Velkin::ClickSaveSingleScreen(SceneObject* obj) {
  // A name that is no number becomes -1 and is turned down below, as is an index without a camera.
  int index = StringUtils::ParseInt(obj->name).value_or(-1);
  if (index < 0 || index >= static_cast<int>(Cameras.size()) || !Cameras[static_cast<size_t>(index)]) return;
  for (int i = 0; i < static_cast<int>(Cameras.size()); ++i)
    if (Camera* camera = Cameras[static_cast<size_t>(i)]) camera->Owner().SetActive(i == index);
  if (_view) _view->Owner().SetActive(false);
  Camera* camera = Cameras[static_cast<size_t>(index)];
  StartRoutine(CaptureByEngine(camera, picPath + camera->Name() + ".png"));
}

// A picture has smooth edges, however plainly the game is drawn.
struct FinePicture {
  FinePicture() {
    // Only the first of several overlapping pictures saves the settings, and only the last
    // restores them. If the second saved them too, it would take the raised values 4 and 6 for the
    // original ones.
    if (open++ == 0) samples = std::exchange(Screen::samples, 4), level = std::exchange(Screen::qualityLevel, 6);
  }
  ~FinePicture() {
    if (--open == 0) Screen::samples = samples, Screen::qualityLevel = level;
  }
  static inline int open = 0, samples = 0, level = 0;  // several pictures may be taken at once
};

// The name is taken by value, because the routine runs on after the caller's temporary string is
// gone.
Routine Velkin::CaptureByEngine(Ref<Camera>, std::string mFileName) {
  hideUI = ++pictures_ > 0;
  console::Info(mFileName);
  {
    // The inner block ends before the wait, so the finer drawing lasts only until the picture is
    // taken.
    FinePicture fine;
    co_yield EndOfFrame();
    if (!Screen::Capture(mFileName)) console::Error("the picture is not saved: " + mFileName);
  }
  co_yield Seconds(1);
  hideUI = --pictures_ > 0;  // the next one may have begun
}

Routine Velkin::CaptureByCamera(Ref<Camera> mCamera, Rect mRect, std::string mFileName) {
  co_yield Seconds(1.5f);
  // The camera may have been destroyed during the wait.
  if (!mCamera) co_return;
  mCamera->Owner().SetActive(true);
  const int width = static_cast<int>(mRect.width), height = static_cast<int>(mRect.height);
  const std::vector<uint32_t> pixels = CameraUtils::TakePicture(*mCamera, width, height);
  // A picture without pixels is reported like a failed write, and the camera is switched off in
  // either case.
  if (pixels.empty() || !files::Write(mFileName, EncodePng(width, height, pixels)))
    console::Error("the picture is not saved: " + mFileName);
  mCamera->Owner().SetActive(false);
}

static void DescribeVelkin() {
  Describe<Velkin>("Velkin", "KartDynamicBase")
      .Field("_view", &Velkin::_view)
      .Field("Cameras", &Velkin::Cameras)
      .ReadOnly("picPath", &Velkin::picPath)
      .ReadOnly("hideUI", &Velkin::hideUI)
      .Operation("HandleChangeRole", &Velkin::HandleChangeRole)
      .Operation("HandleChangeKart", &Velkin::HandleChangeKart)
      .Operation("HandleChangeWheel", &Velkin::HandleChangeWheel);
}
static const engine::Description velkin(&DescribeVelkin);
