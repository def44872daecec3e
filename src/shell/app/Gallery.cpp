// Components that only the gallery uses.
#include <algorithm>

#include "core/Task.h"
#include "engine/Collider.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "ui/DataGrid.h"
#include "ui/HollowMask.h"
#include "ui/MulitTouchScale.h"
#include "ui/ScaleScrollView.h"
#include "ui/TweenUtils.h"
#include "ui/VideoSectionUI.h"

namespace {

using namespace engine;

// Shows how many bodies have entered the trigger beside it.
struct GateCounter : Component {
  Ref<Text> text;
  int passed = 0;
  void OnTriggerEnter(Collider&) override { text->SetText(std::to_string(++passed)); }
};

// Leads from one button to the next. It lies on top of the lit button and passes the touches that it gets on to it.
struct GuideTour : Component, UiListener {
  Ref<HollowMaskHelper> mask;
  std::vector<Ref<SceneObject>> stops;
  size_t lit = 0;  // number of the lit button from 1; 0: none

  void Next() {
    bool isOver = lit == stops.size();
    lit = isOver ? 0 : lit + 1;
    mask->Owner().SetActive(!isOver);
    if (isOver)
      mask->RestoreCloneObjectAndClean();
    else
      mask->SetHallow(stops[lit - 1], &Owner(), false);
  }
  UiEventMask ListensTo() const override {
    return MaskOf(UiEventKind::Down, UiEventKind::Up, UiEventKind::Exit, UiEventKind::Click);
  }
  void OnUiEvent(UiEventKind kind, PointerEvent& event) override {
    if (lit > 0) EventSystem::Send(stops[lit - 1], kind, event);
    if (kind == UiEventKind::Click) Next();
  }
};

// Lets two fingers scale an object.
struct PinchShow : Component {
  Ref<Transform> shown;
  void Start() override {
    Ref(GetComponent<MulitTouchScale>())->OnScale = [shown = shown](float scale) {
      float size = std::clamp(shown->LocalScale().x * scale, 0.4f, 2.5f);
      shown->SetLocalScale({size, size, 1});
    };
  }
};

// Fills a row of cards, and makes them follow the row when it moves.
struct CardShow : Component {
  Ref<CScaleScrollView> cards;
  Connection scrolled;
  void Start() override {
    cards->Test();
    StartRoutine(Run(this));
  }
  static Routine Run(Ref<CardShow> self) {
    co_yield nullptr;
    // The cards are in place. From now on their order only decides which one is on top.
    self->cards->layoutGroup->SetEnabled(false);
    co_yield Seconds(0.2f);
    self->scrolled = self->cards->ScrollRectObj->onValueChanged.event.Connect(
        self, [self](Vector2) { self->cards->Move(self->cards->ScrollViewContent->GetTransform().LocalPosition().x); });
  }
};

struct GridShow : Component {
  Ref<SceneObject> row;
  Ref<Text> chosen;
  int count = 0;
  void Start() override {
    Ref grid = GetComponent<TarnEngine::UISystem::DataGrid>();
    grid->SetItemRender(row, "TarnEngine.UISystem.DGItemRender");
    grid->onItemSelected = [chosen = chosen](const Value& datum) { chosen->SetText(datum.ToText()); };
    std::vector<Value> data;
    for (int i = 1; i <= count; ++i) data.push_back("Driver " + std::to_string(i));
    grid->SetData(std::move(data));
  }
};

// Moves the object in each of the ways that routines offer.
struct MoveShow : Component {
  void Update() override { Task::UpdateAll(static_cast<int64_t>(Time::time * 10000)); }
  void Play(const std::string& name) {
    using T = TweenUtils;
    RectTransform* rect = GetTransform().AsRect();
    auto out = easing::EaseUtils::GetEaseFunc(easing::EaseType::Bounce, easing::InOutType::Out);
    task->Stop();
    const std::pair<const char*, std::function<Routine()>> ways[] = {
        {"Move",
         [=] {
           return T::MovePos(rect, {-rect->AnchoredPosition().x, 0}, 0.8f, false, out);
         }},
        {"Shake", [=] { return T::Shake(rect, 12, 0.12f, nullptr, false, nullptr); }},
        {"Turn", [=] { return T::RotateZ(rect, 0, 360, 0.8f, false, nullptr); }},
        {"Bounce", [=] { return T::PlaySin(rect, 1.4f, 0.5f); }},
        {"Grow", [=] { return T::PlayScale(rect, 0.2f, 0.7f, out); }},
        {"Blink", [=, this] { return T::FlashCanvasRender(GetComponent<Graphic>(), 0.8f); }},
        {"Appear", [=, this] { return T::ChangeAlpha(GetComponent<Graphic>(), 0, 1, 0.8f, false, nullptr); }},
    };
    for (auto& [known, begin] : ways)
      if (name == known) task->Start(begin());
  }
  std::shared_ptr<Task> task = Task::Create();
};

// Pauses a film after each part, and writes the part's number.
struct LessonShow : Component {
  Ref<Text> told;
  void Start() override {
    Ref lesson = GetComponent<VideoSectionUI>();
    const std::pair<const char*, float> stops[] = {{"Steered", 1.9f}, {"Drifted", 3.9f}};
    for (auto [name, time] : stops)
      lesson->PlaySection.push_back(std::make_shared<VideoSectionEvent>(VideoSectionEvent{name, time}));
    lesson->OnPlayEvent = [told = told](const std::string& name, float) { told->SetText(name); };
  }
};

const Description kGalleryTypes([] {
  Describe<GateCounter>("GateCounter", "Component")
      .Field("text", &GateCounter::text)
      .ReadOnly("passed", &GateCounter::passed);
  Describe<GuideTour>("GuideTour", "Component")
      .Field("mask", &GuideTour::mask)
      .Field("stops", &GuideTour::stops)
      .Operation("Next", &GuideTour::Next);
  Describe<PinchShow>("PinchShow", "Component").Field("shown", &PinchShow::shown);
  Describe<CardShow>("CardShow", "Component").Field("cards", &CardShow::cards);
  Describe<GridShow>("GridShow", "Component")
      .Field("row", &GridShow::row)
      .Field("chosen", &GridShow::chosen)
      .Field("count", &GridShow::count);
  Describe<LessonShow>("LessonShow", "Component").Field("told", &LessonShow::told);
  Describe<MoveShow>("MoveShow", "Component").Operation("Play", &MoveShow::Play);
});

}  // namespace
