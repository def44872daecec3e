// Hosts the scene "screens": screens that no menu opens, each on a page of its own over the running menu.
#include "devtools/Screens.h"

#include <algorithm>
#include <cmath>

#include "core/App.h"
#include "devtools/Velkin.h"
#include "engine/Input.h"
#include "engine/SceneLoading.h"
#include "engine/Text.h"
#include "engine/Ui.h"
#include "race/RzGame.h"
#include "setup/RzData.h"
#include "ui/UguiManager.h"

using namespace engine;

namespace {

class Screens : public Component {
 public:
  Ref<SceneObject> list, bar;  // the way to the pages, and the way back from one
  Ref<SceneObject> samples;    // what can be put on a page
  Ref<Text> title;

  void Start() override {
    Persist(Owner());
    scenes::Load("launch");
    StartRoutine(AwaitMenu(this));
  }
  void Update() override {
    if (menu_.empty()) return;
    if (IsRacing()) {
      DropPage();  // what it has changed belongs to the race now
      return Leave();
    }
    if (Input::GetKeyDown("escape")) page_.parts.empty() ? Leave() : Close();
  }
  // Nothing but the kart is on its pictures.
  void LateUpdate() override {
    if (page_.parts.empty()) return;
    auto* studio = page_.Find<Velkin>();
    bar->SetActive(!studio || !studio->hideUI);
  }

  void Open(const std::string& page) {
    list->SetActive(false);
    bar->SetActive(true);
    title->SetText(page);
    const PageContents* contents = ContentsOf(page);
    samples->SetActive(contents && contents->fill);
    samples->ActiveSelf() ? Fill("Usual") : Show();
  }
  // Begins the page anew.
  void Fill(const std::string& name) {
    static constexpr std::string_view kNames[] = {"Usual", "Other", "Empty", "Huge", "Unknown"};
    auto sample = std::find(std::begin(kNames), std::end(kNames), name) - std::begin(kNames);
    Show();
    ContentsOf(title->GetText())->fill(page_, static_cast<Sample>(sample));
  }
  void Close() {
    Clear();
    list->SetActive(true);
    bar->SetActive(false);
  }
  // Back to the menu, for good.
  void Leave() {
    Clear();
    for (const auto& panel : menu_) panel->SetActive(true);
    Destroy(&Owner());
  }

 private:
  static bool IsRacing() {
    RzGameStateEnum state = RzGame::Instance()->GetCurGameState();
    bool isAway = state == RzGameStateEnum::GS_Loading || state == RzGameStateEnum::GS_InGame;
    return isAway && !Race().singleGameData.TestBatch;
  }
  static Routine AwaitMenu(Ref<Screens> self) {
    while (!scenes::FindObject("UIRoot/MainPanel/TitleView") || scenes::FindObject("GameRootView/Main/LoadingRoot"))
      co_yield nullptr;
    for (const char* panel : {"UIRoot/MainPanel", "UIRoot/TopPanel"}) {
      self->menu_.emplace_back(scenes::FindObject(panel));
      self->menu_.back()->SetActive(false);
    }
    // Drawn by the menu's camera, so that the frame around what the keys have chosen fits.
    for (const auto& part : {self->list, self->bar}) part->GetComponent<Canvas>()->camera = App::uiManager->UICamera();
    self->list->SetActive(true);
  }
  // On a narrow screen, too, the camera sees what a wide one shows.
  static void FitWidth(Camera& camera) {
    constexpr float kWide = 16.0f / 9;
    const float high = std::tan(camera.fieldOfView / 2 * kDegToRad) * std::max(kWide / camera.Aspect(), 1.0f);
    camera.fieldOfView = std::atan(high) * 2 / kDegToRad;
  }
  void Show() {
    Clear();
    SceneObject* made = Instantiate(*Needed(resources::Load<SceneObject>("screens/" + title->GetText())));
    for (Canvas* canvas : made->GetComponentsInChildren<Canvas>(true)) canvas->camera = App::uiManager->UICamera();
    for (Camera* eye : made->GetComponentsInChildren<Camera>(true))
      if (eye->Enabled()) FitWidth(*eye);
    while (made->GetTransform().ChildCount() > 0) {
      Transform* part = made->GetTransform().Child(0);
      page_.parts.push_back(&part->Owner());
      part->SetParent(App::uiManager->UIRoot(), false);
    }
    DestroyNow(made);
  }
  void Clear() {
    const PageContents* contents = page_.parts.empty() ? nullptr : ContentsOf(title->GetText());
    DropPage();
    if (contents && contents->end) contents->end();
  }
  void DropPage() {
    for (const auto& part : page_.parts) DestroyNow(part);
    page_.parts.clear();
  }

  OpenPage page_;
  std::vector<Ref<SceneObject>> menu_;  // what it hides meanwhile
};

const Description kScreensTypes([] {
  Describe<Screens>("Screens", "Component")
      .Field("list", &Screens::list)
      .Field("bar", &Screens::bar)
      .Field("samples", &Screens::samples)
      .Field("title", &Screens::title)
      .Operation("Open", &Screens::Open)
      .Operation("Fill", &Screens::Fill)
      .Operation("Close", &Screens::Close)
      .Operation("Leave", &Screens::Leave);
});

}  // namespace
