// The light on a button, and movements that objects and routines bring along.
#include "../CanvasTest.h"
#include "app/Types.h"
#include "core/Task.h"
#include "engine/Time.h"
#include "engine/Widgets.h"
#include "ui/HollowMask.h"
#include "ui/TweenExtensions.h"
#include "ui/TweenUtils.h"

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
  // Steps frames of 10 ms and, after each, the routines. A test that uses only frame::Run would
  // leave every Task standing still.
  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(std::lround(seconds * 100)); ++i) {
      frame::Run(0.01f);
      Task::UpdateAll(clock_ += 100);
    }
  }
  // Static, so that the time given to the routines goes on growing from one test to the next and
  // never steps back.
  static inline int64_t clock_ = 0;
};

// Counts how often it wakes up, which shows whether the copy made for the light brings behaviour
// to life a second time.
struct Creation : Component {
  static inline int count = 0;
  void Awake() override { ++count; }
};

TEST_F(GuideAndTweensTest, TheLightFollowsItsTargetAndGivesItBack) {
  static const Description kTypes([] { Describe<Creation>("GuideTest.Creation", "Component"); });
  Description::MakeAll();
  SceneObject *first = Box("first", {-200, 0}), *second = Box("second", {200, 0});
  first->AddComponent<Creation>();
  Destroy(Box("badge", {}, &first->GetTransform()));  // there until the frame ends
  auto* tick = Box("tick", {}, &first->GetTransform())->GetComponent<Image>();
  tick->rendererAlpha = 0;  // of a switch that is off
  SceneObject* layer = SceneObject::Create("layer", &canvas->GetTransform(), true);
  layer->GetRect()->SetSizeDelta(Screen::Size());
  auto* dark = layer->AddComponent<RawImage>();
  auto* mask = layer->AddComponent<HollowMaskHelper>();
  SceneObject* catcher = Box("catcher", {}, &layer->GetTransform());
  // Taken after the original has woken, so only a copy of it could raise the count.
  int created = Creation::count;

  mask->SetHallow(first, catcher, false);
  EXPECT_EQ(dark->color, HollowMaskHelper::darkColor);
  // The original is hidden by an alpha below zero while its copy on the layer is seen in its
  // place.
  EXPECT_LT(first->GetComponent<Image>()->rendererAlpha, 0);
  // Place and colour change after the copy was made; the frames below have to carry both over to
  // it.
  first->GetRect()->SetAnchoredPosition({-200, 50});
  first->GetComponent<Image>()->color = {1, 0, 0, 1};
  Wait(0.02f);
  // The copy comes before the catcher among the children, so the catcher lies above it and
  // receives the click.
  Transform* copy = layer->GetTransform().Child(0);
  EXPECT_EQ(copy->Position(), first->GetTransform().Position());
  EXPECT_EQ(copy->Owner().GetComponent<Image>()->color, (Color{1, 0, 0, 1}));
  auto* copiedTick = copy->Find("tick")->Owner().GetComponent<Image>();
  EXPECT_EQ(copiedTick->rendererAlpha, 0);
  tick->rendererAlpha = 1;  // switched on
  Wait(0.01f);
  EXPECT_EQ(copiedTick->rendererAlpha, 1);
  tick->rendererAlpha = 0;
  EXPECT_EQ(Creation::count, created) << "a second life";
  // The target now stands 200 left of the middle and 50 above it. There the catcher is hit, while
  // in the middle, outside the light, the dark layer takes the click.
  Vector2 there = Screen::Size() * 0.5f + Vector2{-200, 50};
  EXPECT_EQ(&EventSystem::GraphicAt(there)->Owner(), catcher);
  EXPECT_EQ(EventSystem::GraphicAt(Screen::Size() * 0.5f), dark);

  // Another one in its place; then that is destroyed.
  mask->SetHallow(second, catcher, true);
  // Each graphic gets back the alpha that was its own: 1 for the box, but 0 for the tick that was
  // switched off.
  EXPECT_EQ(first->GetComponent<Image>()->rendererAlpha, 1);
  EXPECT_EQ(tick->rendererAlpha, 0);
  EXPECT_EQ(dark->color, HollowMaskHelper::transColor);
  DestroyNow(second);
  Wait(0.02f);
  EXPECT_EQ(layer->GetTransform().ChildCount(), 1) << "only what catches the clicks";
  EXPECT_THROW(mask->SetHallow(SceneObject::Create("no rectangle"), catcher, false), NullReference);
  EXPECT_THROW(mask->SetHallow(canvas, catcher, false), std::invalid_argument) << "it would light itself";
}

TEST_F(GuideAndTweensTest, ReadyMadeChainsPlayWhenTheyAreShown) {
  SceneObject* box = Box("box");
  box->SetActive(false);
  auto* fade = box->AddComponent<TweenMultFade>();
  // The second step waits 1 s before it begins. Alpha rises until 0.5 s, rests at 1 until 1.5 s
  // and is back at 0 after 2 s.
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
  // The waits add up: the looks are at 0.2, 0.6, 1.4, 1.7 and 2.2 s, which is in the rise, twice
  // at rest, in the fall and after it.
  for (auto [wait, low, high] : moments) {
    Wait(wait);
    EXPECT_GE(group->alpha, low);
    EXPECT_LE(group->alpha, high);
  }
  // More than two seconds have gone by since the box was shown, and the manual chain has not
  // begun. Play then puts the scale to From at once, before a frame has run.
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
  // With isSingle the second Play starts the fade over, and the run it replaces must not hide the
  // box. Counted from that Play, the looks are at 0.15 s, short of the 0.2 it takes, and at 0.25
  // s.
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

TEST_F(GuideAndTweensTest, AStoppedScalingStaysAtItsEnd) {
  SceneObject* box = Box("box");
  auto* scale = box->AddComponent<TweenExScale>();
  scale->to = {1.3f, 1.3f, 1}, scale->to2 = {1, 1, 1};
  scale->time = scale->delayTime = 0.3f, scale->time2 = 0.2f;
  scale->Play();
  Wait(0.1f);
  // A third of the way to 1.3 after 0.1 of 0.3 s. Stop then jumps to the second goal, 1, and not
  // to the first.
  EXPECT_NEAR(box->GetTransform().LocalScale().x, 0.43f, 0.1f);
  scale->Stop();
  Wait(0.5f);
  EXPECT_EQ(box->GetTransform().LocalScale().x, 1);
  scale->Play();
  scale->Stop();
  Wait(0.1f);
  EXPECT_EQ(box->GetTransform().LocalScale().x, 1) << "stopped before its first frame";
}

TEST_F(GuideAndTweensTest, RoutinesMoveThings) {
  SceneObject* box = Box("box");
  RectTransform* rect = box->GetRect();
  auto task = Task::Run(TweenUtils::MovePos(rect, {100, 100}, 1, false, nullptr));
  EXPECT_EQ(rect->AnchoredPosition(), Vector2{});
  Wait(0.5f);
  // Half the time is half the way, with two units of play for a frame or so.
  EXPECT_NEAR(rect->AnchoredPosition().x, 50, 2);
  Wait(0.6f);
  EXPECT_EQ(rect->AnchoredPosition(), (Vector2{100, 100}));
  EXPECT_TRUE(task->IsDone());
  // A curve that ends short of its end, and a way of no length.
  auto almost = [](float t, float, float, float) { return t * 0.999f; };
  task = Task::Run(TweenUtils::MoveOffset(rect, {10, 0, 0}, 0.1f, almost, false));
  Wait(0.2f);
  EXPECT_TRUE(task->IsDone());
  // A duration of zero is finished before Run returns, without a single frame.
  EXPECT_TRUE(Task::Run(TweenUtils::RotateZ(rect, 0, 90, 0, true, nullptr))->IsDone());
  EXPECT_NEAR(rect->LocalEulerAngles().z, 90, 0.01f);
  // Stopped bounces and swings leave the object as it was.
  task = Task::Run(TweenUtils::PlaySin(rect, 1.2f, 1));
  Wait(0.5f);
  // Half of the one second is the peak of the swing.
  EXPECT_NEAR(rect->LocalScale().x, 1.2f, 0.01f);
  task->Stop();
  EXPECT_EQ(rect->LocalScale(), (Vector3{1, 1, 1}));
  float widest = 0;
  task = Task::Run(TweenUtils::Shake(rect, 10, 0.1f, nullptr, false, nullptr));
  // Angles may be given as 0 to 360. The remainder turns 350 into -10, so that a swing to either
  // side is measured by its real width.
  for (int i = 0; i < 30; ++i)
    Wait(0.01f), widest = std::max(widest, std::abs(std::remainder(rect->LocalEulerAngles().z, 360.0f)));
  EXPECT_NEAR(widest, 10, 1);
  task->Stop();
  EXPECT_EQ(rect->LocalEulerAngles(), Vector3{});
  // What its target has left behind ends.
  task = Task::Run(TweenUtils::FlashCanvasRender(box->GetComponent<Image>(), 2));
  Wait(0.5f);
  EXPECT_NEAR(box->GetComponent<Image>()->rendererAlpha, 0.5f, 0.02f);
  // The routine still holds its target here; it has to notice that it is gone and end by itself.
  DestroyNow(box);
  Wait(0.02f);
  EXPECT_TRUE(task->IsDone());
}

TEST_F(GuideAndTweensTest, OnlyWhatDiffersChangesTogether) {
  SceneObject* box = Box("box", {30, 40});
  TweenUtils::SameEffectClass effect;
  effect.start_scale = {0, 0};
  Task::Run(TweenUtils::EffectInSameTime(box->GetRect(), effect, 0.1f, false, nullptr));
  Wait(0.2f);
  // Only the scale was given a start of its own, so the place stays and no CanvasGroup is added
  // for a fade that is not wanted. The start scale has two numbers, and z arrives at 0.
  EXPECT_EQ(box->GetRect()->AnchoredPosition(), (Vector2{30, 40}));
  EXPECT_EQ(box->GetTransform().LocalScale(), (Vector3{1, 1, 0}));
  EXPECT_FALSE(box->GetComponent<CanvasGroup>());
}

TEST_F(GuideAndTweensTest, ValuesArrive) {
  // No frame runs in this test, so the step is set by hand. 0.95 and 0.1 would make 1.05, which is
  // held at 1; from there -5 leaves 0.5, and -6 would pass 0 and is held there.
  Time::deltaTime = 0.1f;
  float rate = 0.95f;
  EXPECT_TRUE(TweenUtils::AddRate(rate, true, 1));
  EXPECT_EQ(rate, 1);
  EXPECT_FALSE(TweenUtils::AddRate(rate, -5));
  EXPECT_TRUE(TweenUtils::AddRate(rate, -6));
  EXPECT_EQ(rate, 0);
  float value = 3;
  EXPECT_FALSE(TweenUtils::NearValue(value, 1, 1, 1.5f));
  // The second call lands on the goal exactly and does not overshoot it.
  EXPECT_TRUE(TweenUtils::NearValue(value, 1, 1, 1.5f));
  EXPECT_EQ(value, 1);
}

}  // namespace
