// The light on a button, and movements that objects and routines bring along.
#include "../CanvasTest.h"
#include "app/Types.h"
#include "core/Task.h"
#include "engine/Time.h"
#include "engine/Widgets.h"
#include "ui/HollowMask.h"
#include "ui/TweenExtensions.h"

using namespace engine;

namespace {

class GuideAndTweensTest : public CanvasTest {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  SceneObject* Box(const char* name, Vector2 place = {}, Transform* parent = nullptr) {
    auto* object = SceneObject::Create(name, parent ? parent : &canvas->GetTransform(), true);
    object->AddComponent<Image>();
    object->GetRect()->SetAnchoredPosition(place);
    return object;
  }
  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(std::lround(seconds * 100)); ++i) {
      frame::Run(0.01f);
      Task::UpdateAll(clock_ += 100);
    }
  }
  static inline int64_t clock_ = 0;
};

struct Creation : Component {
  static inline int count = 0;
  void Awake() override { ++count; }
};

TEST_F(GuideAndTweensTest, TheLightFollowsItsTargetAndGivesItBack) {
  static const Description kTypes([] { Describe<Creation>("GuideTest.Creation", "Component"); });
  Description::MakeAll();
  SceneObject *first = Box("first", {-200, 0}), *second = Box("second", {200, 0});
  first->AddComponent<Creation>();
  auto* tick = Box("tick", {}, &first->GetTransform())->GetComponent<Image>();
  tick->rendererAlpha = 0;  // of a switch that is off
  SceneObject* layer = SceneObject::Create("layer", &canvas->GetTransform(), true);
  layer->GetRect()->SetSizeDelta(Screen::Size());
  auto* dark = layer->AddComponent<RawImage>();
  auto* mask = layer->AddComponent<HollowMaskHelper>();
  SceneObject* catcher = Box("catcher", {}, &layer->GetTransform());
  int created = Creation::count;

  mask->SetHallow(first, catcher, false);
  EXPECT_EQ(dark->color, HollowMaskHelper::darkColor);
  EXPECT_EQ(first->GetComponent<Image>()->rendererAlpha, 0);
  first->GetRect()->SetAnchoredPosition({-200, 50});
  first->GetComponent<Image>()->color = {1, 0, 0, 1};
  Wait(0.02f);
  Transform* copy = layer->GetTransform().Child(0);
  EXPECT_EQ(copy->Position(), first->GetTransform().Position());
  EXPECT_EQ(copy->Owner().GetComponent<Image>()->color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(copy->Find("tick")->Owner().GetComponent<Image>()->rendererAlpha, 0);
  EXPECT_EQ(Creation::count, created) << "a second life";
  Vector2 there = Screen::Size() * 0.5f + Vector2{-200, 50};
  EXPECT_EQ(&EventSystem::GraphicAt(there)->Owner(), catcher);
  EXPECT_EQ(EventSystem::GraphicAt(Screen::Size() * 0.5f), dark);

  // Another one in its place; then that is destroyed.
  mask->SetHallow(second, catcher, true);
  EXPECT_EQ(first->GetComponent<Image>()->rendererAlpha, 1);
  EXPECT_EQ(tick->rendererAlpha, 0);
  EXPECT_EQ(dark->color, HollowMaskHelper::transColor);
  DestroyNow(second);
  Wait(0.02f);
  EXPECT_EQ(layer->GetTransform().ChildCount(), 1) << "only what catches the clicks";
  EXPECT_THROW(mask->SetHallow(SceneObject::Create("no rectangle"), catcher, false), NullReference);
}

TEST_F(GuideAndTweensTest, ReadyMadeChainsPlayWhenTheyAreShown) {
  SceneObject* box = Box("box");
  box->SetActive(false);
  auto* fade = box->AddComponent<TweenMultFade>();
  fade->Fades = {{1, 0.5f}, {0, 0.5f, Ease::Linear, 1}};
  auto* scale = box->AddComponent<TweenMultScale>();
  scale->mode = TweenPlayMode::Manual;
  scale->From = {2, 2, 1};
  scale->Sacales = {{{1, 1, 1}, 0.2f}, {{3, 3, 1}, 0.2f}};
  box->SetActive(true);
  auto* group = box->GetComponent<CanvasGroup>();
  EXPECT_EQ(group->alpha, 0);
  struct {
    float wait, low, high;
  } moments[] = {{0.2f, 0.2f, 0.9f}, {0.4f, 1, 1}, {0.8f, 1, 1}, {0.3f, 0.05f, 0.9f}, {0.5f, 0, 0}};
  for (auto [wait, low, high] : moments) {
    Wait(wait);
    EXPECT_GE(group->alpha, low);
    EXPECT_LE(group->alpha, high);
  }
  EXPECT_EQ(box->GetTransform().LocalScale().x, 1);
  scale->Play();
  EXPECT_EQ(box->GetTransform().LocalScale().x, 2);
  Wait(0.1f);
  box->SetActive(false);
  EXPECT_EQ(box->GetTransform().LocalScale().x, 3) << "hidden, it is at its end";
}

TEST_F(GuideAndTweensTest, AFadeMayHideItsObject) {
  SceneObject* box = Box("box");
  auto* fade = box->AddComponent<TweenExFade>();
  fade->mode = TweenPlayMode::Manual;
  fade->from = 1, fade->to = 0, fade->time = 0.2f;
  fade->isSingle = fade->isAutoHide = true;
  fade->Play();
  Wait(0.1f);
  fade->Play();
  EXPECT_TRUE(box->ActiveSelf()) << "it has only begun again";
  Wait(0.15f);
  EXPECT_TRUE(box->ActiveSelf());
  Wait(0.1f);
  EXPECT_FALSE(box->ActiveSelf());
}

}  // namespace
