#include "launch/Launch.h"

#include "config/GameConfig.h"
#include "config/LocalizationMgr.h"
#include "core/App.h"
#include "core/Folders.h"
#include "core/TextFormat.h"
#include "engine/Console.h"
#include "engine/Frame.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/Types.h"
#include "platform/PellSDKManager.h"
#include "resource/PatchedCopies.h"
#include "resource/ResourceManager.h"
#include "resource/VersionHelper.h"
#include "scripting/DTMgr.h"
#include "scripting/LuaBehaviour.h"
#include "scripting/LuaManager.h"
#include "scripting/SoundManager.h"
#include "ui/ScreenFit.h"
#include "ui/SpriteReplace.h"
#include "ui/UIHelper.h"
#include "ui/UguiManager.h"

using namespace engine;
using LuaSystem::ResourceManager;

static constexpr auto TextId = &Patch::PatchManager::TextId;

// Loads a template. `found` stays none when the content lacks it or cannot be read; the routine always ends.
static Routine LoadTemplate(std::string bundle, std::string name, Ref<SceneObject>* found) {
  if (!ResourceManager::IsInitialized) co_yield ResourceManager::Init();
  if (!ResourceManager::IsInitialized || !ResourceManager::Exists(bundle)) co_return;
  co_yield ResourceManager::LoadAssetBundle(bundle, {});
  auto* loaded = ResourceManager::GetLoadedAssetBundle(*ResourceManager::GetRealAssetPath(bundle));
  if (loaded) *found = loaded->m_AssetBundle->TryLoad<SceneObject>(name);
}

// ---- Launch ----

void Launch::Start() {
  if (!App::EndsSecond(*this)) StartRoutine(Watch());
}

void Launch::ShowChild(const char* name, bool show) {
  UIHelper::Active(LoadingUI ? &LoadingUI->Owner() : nullptr, show, name);
}

// Runs the launch, and tells the player when any step fails.
Routine Launch::Watch() {
  RoutineHandle run = StartRoutine(Run());
  while (!run->done) co_yield nullptr;
  if (run->failed) co_yield GiveUp();
}

Routine Launch::Run() {
  LuaSystem::LuaBehaviour::Init();
  Sound::AddBasePath(Folders::DataPath());
  ScreenFit::Init();
  ShowChild("SplashScreen", !IsLaunched);
  Patch::VersionHelper::Init();
  if (GameConfig::Instance().Language == 0) console::Error("未能成功加载游戏配置文件");
  if (LocalizationMgr::Language() == LanguageType::None) LocalizationMgr::RestoreLanguage(LanguageType::CN);
  co_yield InitPlatform();
  if (!IsLaunched) co_yield ShowSplash();

  bool videoIsDue = Preferences::GetInt("CoverVideo") == 0;
  ShowChild("CoverVideo", videoIsDue);
  Ref<CoverVideo> video = videoIsDue ? PrepareVideo() : nullptr;
  LuaSystem::SoundManager::Init();
  instance = &Owner();
  PellSDKManager::GetVersionInfo();
  if (videoIsDue) co_yield PlayVideo(video);
  ShowChild("loading", true);
  co_yield PellSDKManager::GetAppleReview();
  co_yield ResourceManager::Init();
  Ref<SceneObject> view;
  co_yield LoadTemplate("Launch", "LaunchView", &view);
  if (!view && PatchedCopies::RefuseAll("the launch screen cannot be loaded")) {
    ResourceManager::Clear(true);
    co_yield LoadTemplate("Launch", "LaunchView", &view);
  }
  if (!view) throw std::runtime_error("the launch screen is missing from the game's content");
  IsLaunched = true;
  LocalizationMgr::ReLoad();
  PlaceView(*view);
}

// Waits for the platform's answer, but only for a limited time.
Routine Launch::InitPlatform() {
  auto answered = std::make_shared<bool>(false);
  PellSDKManager::Init([answered](int) { *answered = true; });
  float start = Time::unscaledTime;
  while (!*answered && Time::unscaledTime - start < 10) co_yield nullptr;
  if (!*answered) console::Warning("the platform has not answered within 10 seconds; the launch goes on");
}

Routine Launch::ShowSplash() {
  Transform* logo = LoadingUI ? LoadingUI->Find("SplashScreen/Logo") : nullptr;
  if (Image* image = logo ? logo->Owner().GetComponent<Image>() : nullptr)
    TweenTo<float>(
        image, [=] { return image->color.a; }, [=](float a) { image->color.a = a; }, 1, 2)
        ->SetEase(Ease::InFlash);
  co_yield Seconds(3);
  ShowChild("SplashScreen", false);
}

Ref<CoverVideo> Launch::PrepareVideo() {
  Transform* panel = LoadingUI ? LoadingUI->Find("CoverVideo") : nullptr;
  Ref<CoverVideo> video = panel ? panel->Owner().GetComponent<CoverVideo>() : nullptr;
  ShowChild("loading", false);
  mygui::UguiManager::SendMarkStep("OUT0", 0, 1, "Video");
  if (video) video->Prepare();
  return video;
}

Routine Launch::PlayVideo(Ref<CoverVideo> video) {
  if (video) {
    if (Image* back = video->GetComponent<Image>()) back->color = {0, 0, 0, 1};
    auto ended = std::make_shared<bool>(false);
    video->Play([ended] { *ended = true; });
    while (!*ended && video) co_yield nullptr;
  }
  Preferences::SetInt("CoverVideo", 1);
  Preferences::Save();
  mygui::UguiManager::SendMarkStep("OUT0", 0, 3, "VideoEnd");
}

// Without a launch screen nothing can be asked, so the game shows what to do and ends.
Routine Launch::GiveUp() {
  ShowChild("SplashScreen", false);
  ShowChild("loading", true);
  Transform* line = LoadingUI ? LoadingUI->Find("loading/Text") : nullptr;
  if (Text* text = line ? line->Owner().GetComponent<Text>() : nullptr) text->SetText(TextId("Tip_ContentMissing"));
  co_yield Seconds(8);
  frame::Quit(1);
}

void Launch::PlaceView(SceneObject& view) {
  Transform* canvas = GetTransform().Find("Canvas");
  if (!canvas) throw std::runtime_error("the launch scene has no canvas");
  Transform* placed = UIHelper::FindWithCreate(canvas, "LaunchView", &view);
  if (RectTransform* rect = placed->AsRect()) {
    rect->SetOffsetMin({});
    rect->SetOffsetMax({});
  }
  placed->Owner().SetActive(true);
}

void Launch::Destory() {
  if (instance) DestroyNow(instance);
  instance = nullptr;
}

// ---- LaunchView ----

void LaunchView::Start() {
  if (App::EndsSecond(*this)) return;
  Patch::LaunchManager::SetHandler(this);
  ShowMessage("", {});
  ShowProgress(0);
  StartRoutine(ShowLate());
  StartTask(Patch::LaunchManager::Begin());
}

void LaunchView::Update() {
  if (Input::GetKeyDown("escape") && CancelBtn && CancelBtn->ActiveInHierarchy()) OnClickCancle();
}

// Shows the progress bar only after a moment, because it would just flash when nothing is fetched.
Routine LaunchView::ShowLate() {
  auto show = [this](bool visible) {
    if (MessageShow) MessageShow->Owner().SetActive(visible);
    if (progress) progress->Owner().SetActive(visible);
  };
  show(false);
  co_yield Seconds(1.5f);
  show(true);
}

Routine LaunchView::Watch(Routine task) {
  RoutineHandle run = StartRoutine(std::move(task));
  while (!run->done) co_yield nullptr;
  if (run->failed) Fail(TextId("Tip_ContentMissing"));
}

void LaunchView::ShowMessage(const std::string& fmt, const std::vector<Value>& param) {
  if (MessageShow) MessageShow->SetText(FormatText(fmt, param));
}
void LaunchView::ShowProgress(float fPercent) {
  if (progress) progress->SetValue(fPercent);
}
void LaunchView::MessageBox(const std::string& message, Action onOK, Action onCancle) {
  if (ModalText) ModalText->SetText(message);
  if (CancelBtn) CancelBtn->SetActive(onCancle != nullptr);
  if (ModalPanel) ModalPanel->SetActive(true);
  EventSystem::Select(OkBtn);  // so that the return key presses it
  okAction = std::move(onOK);
  canclAction = std::move(onCancle);
}
void LaunchView::Close(Action& chosen) {
  if (ModalPanel) ModalPanel->SetActive(false);
  if (Action action = std::exchange(chosen, nullptr)) action();
}
void LaunchView::OnFaile() { frame::Quit(1); }

void LaunchView::OnFinish() {
  ResourceManager::Clear(false);
  if (std::exchange(Launch::HasFailed, false)) return Fail(TextId("Tip_ContentMissing"));
  StartTask(EnterLogoScene());
}

void LaunchView::Fail(const std::string& problem) {
  console::Error(problem);
  MessageBox(
      problem,
      [this, problem] {
        LuaSystem::LuaManager::DoDestroy();
        if (PatchedCopies::RefuseAll(problem)) ResourceManager::Clear(true);
        StartTask(EnterLogoScene());
      },
      [] { frame::Quit(1); });
}

Routine LaunchView::EnterLogoScene() {
  SpriteReplaceMgr::Reset();
  ShowMessage(TextId("Tip_NormalLaunch"), {});
  ShowProgress(0);
  co_yield ResourceManager::Init();
  if (Patch::LaunchManager::IsFristLaunch) ShowMessage(TextId("Tip_FirstTimeLaunch"), {});
  Ref<LaunchView> self = this;
  // A variable, because GCC 12 destroys a closure twice if it is made within co_yield.
  auto showBar = [self](float fraction, bool) {
    if (self) self->ShowProgress(fraction * 0.8f);
  };
  co_yield ResourceManager::PreLoadAllAssertBundle(showBar);
  co_yield LuaSystem::LuaManager::Instance().AsynInitStart(false);
  Ref<SceneObject> source;
  co_yield LoadTemplate("gameroot", "GameRootView", &source);
  if (!source) throw std::runtime_error("the game's root is missing from its content");
  DestroyNow(EventSysObj);
  // Destroys this screen too.
  Launch::Destory();
  SceneObject* root = Instantiate(*source);
  root->name = "GameRootView";
  UIHelper::Active(root, false, "Main/UIRoot/MainBackImage");
}

// ---- CoverVideo ----

void CoverVideo::Awake() {
  Transform* screen = GetTransform().Find(PadScreenFit::IsPad() ? "VideoPad" : "Video");
  video = screen ? screen->Owner().GetComponent<VideoUI>() : nullptr;
  Ref<CoverVideo> self = this;
  if (video)
    video->RegistEvent(
        [self](VideoUI*) {
          if (self) self->OnVideoPrepare();
        },
        [self](VideoUI*) {
          if (self) self->OnVideoEnd();
        },
        {});
  UIHelper::SetClick(
      &Owner(),
      [self](SceneObject* panel) {
        if (self) self->OnClickPanel(panel);
      },
      "ClickPanel");
  UIHelper::SetClick(
      &Owner(),
      [self](SceneObject* button) {
        if (self) self->OnClickSkip(button);
      },
      "ClickPanel/btnSkip");
}

// Keys act like touches: the first one shows the button, the next one presses it.
void CoverVideo::Update() {
  if (ended || !(Input::GetKeyDown("return") || Input::GetKeyDown("escape"))) return;
  Transform* button = GetTransform().Find("ClickPanel/btnSkip");
  if (!button) return;
  if (button->Owner().ActiveSelf())
    OnClickSkip(&button->Owner());
  else
    OnClickPanel(&button->Parent()->Owner());
}

void CoverVideo::Prepare() {
  if (video) video->Owner().SetActive(true);
}

void CoverVideo::Play(std::function<void()> end) {
  play = true;
  onEnd = std::move(end);
  Prepare();
  if (video) {
    video->Play();
    if (auto* picture = video->GetComponent<Graphic>()) LuaSystem::DTMgr::DoFade(picture, 1, 0, 1, 29);
  }
  StartRoutine(WatchForFailure());
}

// Ends a video that cannot be played, or that lasts too long.
Routine CoverVideo::WatchForFailure() {
  float start = Time::unscaledTime;
  auto goesOn = [](VideoUI* video) { return video && video->MediaControl() && !video->MediaControl()->HasFailed(); };
  while (goesOn(video) && Time::unscaledTime - start < 60) co_yield nullptr;
  if (!ended) DoEnd();
}

void CoverVideo::OnVideoPrepare() {
  if (play && video) video->Play();
}
void CoverVideo::OnClickPanel(SceneObject* panel) { UIHelper::Active(panel, true, "btnSkip"); }
void CoverVideo::OnClickSkip(SceneObject*) {
  mygui::UguiManager::SendMarkStep("OUT0", 0, 2, "Skip");
  DoEnd();
}
void CoverVideo::DoEnd() {
  ended = true;
  if (auto end = std::exchange(onEnd, nullptr)) end();
  engine::Destroy(&Owner());
}
Routine CoverVideo::DOFade() {
  ended = true;
  if (auto* back = GetComponent<Graphic>()) LuaSystem::DTMgr::DoFade(back, 1, 0, 1.5f, 0);
  if (auto* picture = video->GetComponent<Graphic>()) LuaSystem::DTMgr::DoFade(picture, picture->color.a, 0, 1.5f, 0);
  if (auto end = std::exchange(onEnd, nullptr)) end();
  co_yield Seconds(1.5f);
  engine::Destroy(&Owner());
}

static void DescribeLaunch() {
  using V = LaunchView;
  Describe<Launch>("Launch", "Component").Field("LoadingUI", &Launch::LoadingUI).Static("Destory", &Launch::Destory);
  Describe<V>("LaunchView", "Component")
      .Field("MessageShow", &V::MessageShow)
      .Field("ModalPanel", &V::ModalPanel)
      .Field("ModalText", &V::ModalText)
      .Field("OkBtn", &V::OkBtn)
      .Field("CancelBtn", &V::CancelBtn)
      .Field("progress", &V::progress)
      .Field("EventSysObj", &V::EventSysObj)
      .Operation("OnClickOk", &V::OnClickOk)
      .Operation("OnClickCancle", &V::OnClickCancle);
  Describe<CoverVideo>("CoverVideo", "Component");
}
static const engine::Description kLaunchTypes(&DescribeLaunch);
