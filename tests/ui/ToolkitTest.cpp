// Parts of the interface that content, scripts and the race HUD put together.
#include "../CanvasTest.h"
#include "app/Types.h"
#include "core/Modules.h"
#include "engine/Preferences.h"
#include "engine/Text.h"
#include "race/LoadingPercent.h"
#include "race/SceneControl.h"
#include "setup/RzData.h"
#include "ui/Brightness.h"
#include "ui/ClickListener.h"
#include "ui/Localization.h"
#include "ui/MixAnimation.h"
#include "ui/ScreenFit.h"
#include "ui/SmallWidgets.h"
#include "ui/ToggleButton.h"
#include "ui/UIHelper.h"

using namespace engine;

namespace {

class ToolkitTest : public CanvasTest {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  // Without a parent the box goes on the canvas of the fixture, where boxes share the centre
  // unless moved. Later ones lie on top and get the touch.
  SceneObject* Box(const char* name, Transform* parent = nullptr) {
    auto* object = SceneObject::Create(name, parent ? parent : &canvas->GetTransform(), true);
    object->AddComponent<Image>();
    return object;
  }
  void Wait(float seconds) {
    // Rounded, as a product such as 0.3f * 100 need not be exactly 30 and cutting it off could
    // lose a frame.
    for (int i = 0; i < static_cast<int>(std::lround(seconds * 100)); ++i) frame::Run(0.01f);
  }
  // The place is counted from the middle of the screen, where boxes lie by default. One frame runs
  // so that the input is handled before the next change.
  void Finger(bool down, Vector2 place = {}) {
    Input::SetFinger(0, down, Screen::Size() * 0.5f + place);
    frame::Run(0.01f);
  }
};

TEST_F(ToolkitTest, AnyReferenceStandsForItsObject) {
  SceneObject* box = Box("box");
  for (Object* same : std::initializer_list<Object*>{box, box->GetComponent<Image>(), &box->GetTransform()}) {
    EXPECT_EQ(UIHelper::ToGameObject(same), box);
    EXPECT_EQ(UIHelper::ToTransform(same), &box->GetTransform());
  }
  EXPECT_EQ(UIHelper::ToGameObject(nullptr), nullptr);
  for (const char* name : {"a", "b", "c", "b"}) Box(name, &box->GetTransform());
  // Two children are called b. Both become active and c does not, and the later one is returned.
  EXPECT_EQ(UIHelper::ActiveSoleChild(box, true, "b"), box->GetTransform().Child(3));
  EXPECT_TRUE(box->GetTransform().Child(1)->Owner().ActiveSelf());
  EXPECT_FALSE(box->GetTransform().Child(2)->Owner().ActiveSelf());
  // No child is called 9 yet, so one is copied from the first child and becomes the fifth. The
  // next call has to find that one, not make another.
  EXPECT_EQ(UIHelper::FindWithCreateByIndex(box, 9, box->GetTransform().Child(0))->Name(), "9");
  EXPECT_EQ(UIHelper::FindWithCreate(box, "9", box), box->GetTransform().Child(4));
}

TEST_F(ToolkitTest, TextsAreCutByTheirWidth) {
  // Reaching the width is enough to be cut: "kar" at width 3 gets its dots though no letter is
  // dropped, and at width 4 it stays whole. Characters of several bytes are never split, even at
  // width 1.
  struct {
    const char* text;
    int width;
    const char* cut;
  } cases[] = {{"kart", 3, "kar.."},
               {"kar", 3, "kar.."},
               {"kar", 4, "kar"},
               {"\u8f66\u8f66", 1, "\u8f66.."},
               {"\U0001f3c1x", 1, "\U0001f3c1.."}};
  for (auto& [text, width, cut] : cases) EXPECT_EQ(UIHelper::GetChar(text, width, ".."), cut);
}

TEST_F(ToolkitTest, ATextIsWhatItWasLastToldToBe) {
  SceneObject* label = SceneObject::Create("label", &canvas->GetTransform(), true);
  auto* text = label->AddComponent<Text>();
  // The second round tells the label an id it has had before, with a format in between. It must
  // not be skipped as unchanged.
  for (int i = 0; i < 2; ++i) {
    UIHelper::SetTextId(label, "Ready");
    EXPECT_EQ(text->GetText(), "Ready");
    UIHelper::SetTextFormat(label, "Lap {0}", {"2"});
    EXPECT_EQ(text->GetText(), "Lap 2");
  }
  UIHelper::SetTextId(label, "Ready");
  UIHelper::SetText(label, "3");
  UIHelper::SetTextId(label, "Ready");
  EXPECT_EQ(text->GetText(), "Ready");
  // Whatever localizing components the calls have left on the label, refreshing them all must not
  // bring back an older text.
  for (auto* component : label->GetComponents<LocalizedComponent>()) component->Refresh();  // another language
  EXPECT_EQ(text->GetText(), "Ready");
}

TEST_F(ToolkitTest, APictureThatIsMissingLeavesNoWhiteBox) {
  auto* image = Box("box")->GetComponent<Image>();
  UIHelper::SetObjImgByResName(image, "", "");  // answered at once, with none
  EXPECT_TRUE(image->Enabled());
  std::vector<UiVertex> quads;
  // The image stays enabled, so having no picture must show in the mesh: it adds no vertices.
  image->OnPopulateMesh(quads);
  EXPECT_TRUE(quads.empty());
}

TEST_F(ToolkitTest, AButtonOfTheMenuClicksUnlessItIsHeldTooLong) {
  SceneObject* box = Box("box");
  int clicks = 0, releases = 0;
  ClickListener* listener = UIHelper::SetClick(box, [&](SceneObject* clicked) { clicks += clicked == box; });
  listener->OnPointUp = [&](SceneObject*) { ++releases; };
  Finger(true), Finger(false);
  EXPECT_EQ(clicks, 1);
  // Held for 1.2 seconds, the press no longer counts as a click when the finger lifts.
  Finger(true), Wait(1.2f), Finger(false);
  EXPECT_EQ(clicks, 1);
  // An effect may go, or its object, while it still runs.
  ButtonEffectMgr::Clear();
  // The effects are shared by all buttons under their number, 7 here, and outlive the test unless
  // cleared. These run on the press from 1 to 0.5 within a second, so half a second later they are
  // still moving.
  ButtonEffectMgr::Add(7, true, ButtonEffectType::Scale, 1, 0.5f, 1, 0);
  ButtonEffectMgr::Add(7, true, ButtonEffectType::Brightness, 1, 0.5f, 1, 0);
  SceneObject* shown = Box("shown");
  // Moved aside, or it would cover the button and take the touch itself.
  shown->GetRect()->SetAnchoredPosition({400, 0});
  listener->SetGradualEffect(7, true, shown);
  Finger(true), Wait(0.5f);
  EXPECT_LT(shown->GetTransform().LocalScale().x, 1);
  // Setting the effect anew while it runs first puts the object back to its full size. Otherwise
  // the half shrunken size would be taken for the normal one.
  listener->SetGradualEffect(7, true, shown);
  EXPECT_EQ(shown->GetTransform().LocalScale(), kOne) << "the size to come back to";
  Finger(false), Finger(true), Wait(0.5f);
  // The object goes while its effect is still running, and the effect is cleared afterwards. The
  // frames after both steps would touch the destroyed object if it were still being animated.
  DestroyNow(shown);
  Wait(0.1f);
  listener->ClearEffect();
  Wait(0.1f);
  Finger(false);
  ButtonEffectMgr::Clear();
}

TEST_F(ToolkitTest, AButtonThatIsTouchedWhileItAppearsIsWholeInTheEnd) {
  ButtonEffectMgr::Clear();
  for (bool down : {true, false})
    ButtonEffectMgr::Add(7, down, ButtonEffectType::Brightness, down ? 1 : 0.5f, down ? 0.5f : 1, 0.1f, 0);
  // Once with the plain button and its pressed scale, once with a listener and its effects.
  for (bool isPlain : {true, false}) {
    SceneObject* box = Box("box");
    auto* image = box->GetComponent<Image>();
    if (isPlain)
      box->AddComponent<Button>()->pressedScale = 0.9f;
    else
      ClickListener::LuaGet(box, 0)->SetGradualEffect(7, true, nullptr);
    // The box is pressed while half faded in and half grown, and the appearing ends under the
    // finger. The release must lead to the full look, not to the one found at the press.
    image->color.a = 0.5f;
    box->GetTransform().SetLocalScale(kOne * 0.5f);
    Finger(true);
    image->color.a = 1;
    box->GetTransform().SetLocalScale(kOne);
    Wait(0.2f), Finger(false), Wait(0.2f);
    EXPECT_EQ(image->color, Color()) << isPlain;
    EXPECT_EQ(box->GetTransform().LocalScale(), kOne) << isPlain;
    DestroyNow(box);
  }
  ButtonEffectMgr::Clear();
}

TEST_F(ToolkitTest, APressLeavesWhatScriptsHaveChangedSinceTheLastOne) {
  SceneObject* box = Box("box");
  auto* image = box->GetComponent<Image>();
  ButtonEffectMgr::Clear();
  for (bool down : {true, false})
    ButtonEffectMgr::Add(7, down, ButtonEffectType::Brightness, down ? 1 : 0.5f, down ? 0.5f : 1, 0.1f, 0);
  ClickListener* listener = ClickListener::LuaGet(box, 0)->SetGradualEffect(7, true, nullptr);
  Finger(true), Wait(0.2f);
  EXPECT_EQ(image->color, (Color{0.5f, 0.5f, 0.5f, 1}));
  Finger(false), Wait(0.2f);
  const Color chosen{1, 0.8f, 0, 1};
  image->color = chosen;
  // The finger lifts after one frame, while the darkening of 0.1 seconds still runs. Other presses
  // here wait 0.2 seconds first, so that both ways of ending are tried.
  Finger(true), Finger(false), Wait(0.3f);
  EXPECT_EQ(image->color, chosen);
  listener->SetGradualEffect(7, true, nullptr);
  EXPECT_EQ(image->color, chosen);
  // While it still moves, the look to come back to is the one before the press.
  Finger(true), Wait(0.05f), Finger(false);
  listener->ClearEffect();
  EXPECT_EQ(image->color, chosen);
  // A view that closes under the finger comes back with the button at rest.
  listener->SetGradualEffect(7, true, nullptr);
  Finger(true), Wait(0.2f);
  // The finger lifts while the box is inactive, so the look has to be restored without the usual
  // effect of the release.
  box->SetActive(false), Finger(false), box->SetActive(true);
  EXPECT_EQ(image->color, chosen);
  // A switch is on after the press, and off after the next one.
  ToggleButton* toggle = UIHelper::SetToggle(box, {});
  toggle->BrightnessWhenToggle = 0.25f;
  Finger(true), Finger(false), Wait(0.3f);
  // The toggle multiplies the colour and leaves alpha alone: 1 and 0.8 times 0.25 are 0.25 and
  // 0.2.
  EXPECT_EQ(image->color, (Color{0.25f, 0.2f, 0, 1}));
  Finger(true), Wait(0.2f), Finger(false), Wait(0.3f);
  EXPECT_EQ(image->color, chosen);
  // Removes the component alone. The box and its listener are used further on.
  DestroyNow(toggle);
  // So is a button that a click greys out, or a lock that it shows.
  UIHelper::SetClick(box, [&](SceneObject*) { UIHelper::SetBrightness(box, image->color.r < 0.4f ? 1 : 0.25f); });
  Finger(true), Finger(false), Wait(0.3f);
  EXPECT_EQ(image->color, (Color{0.25f, 0.2f, 0, 1}));
  Finger(true), Wait(0.2f), Finger(false), Wait(0.3f);
  EXPECT_EQ(image->color, chosen);
  SceneObject* lock = SceneObject::Create("lock", &box->GetTransform());
  lock->AddComponent<LockBrightness>()->Value = 0.25f;
  lock->SetActive(false);
  // Switching the lock on darkens the button that holds it, and switching it off brings the colour
  // back, both in the middle of a click.
  listener->OnClick = [=](SceneObject*) { lock->SetActive(!lock->ActiveSelf()); };
  Finger(true), Finger(false), Wait(0.3f);
  EXPECT_EQ(image->color, (Color{0.25f, 0.2f, 0, 1}));
  Finger(true), Wait(0.2f), Finger(false), Wait(0.3f);
  EXPECT_EQ(image->color, chosen);
  // A picture may come after its button has got the effect.
  Texture* texture = Texture::Create(1, 1, {0xffffffff});
  Sprite *own = Sprite::Create(texture, {0, 0, 1, 1}), *pressed = Sprite::Create(texture, {0, 0, 1, 1});
  listener->SetImgRepleaceEffect(pressed, nullptr);
  // The picture is set after the effect, so the one to return to must be read at the press and not
  // when the effect was set.
  image->SetSprite(own);
  Finger(true);
  EXPECT_EQ(image->sprite.Get(), pressed);
  Finger(false);
  EXPECT_EQ(image->sprite.Get(), own);
  // So may its size.
  ButtonEffectMgr::Add(7, false, ButtonEffectType::Scale, 0.9f, 1, 0.1f, 0);
  // At size zero when the effect is set and at full size when pressed. Keeping the first size
  // would make the button vanish after the release.
  box->GetTransform().SetLocalScale({0, 0, 1});
  listener->SetGradualEffect(7, true, nullptr);
  box->GetTransform().SetLocalScale(kOne);
  Finger(true), Finger(false), Wait(0.3f);
  EXPECT_EQ(box->GetTransform().LocalScale(), kOne);
  // With no target given, the effect works on the button's own object.
  listener->SetObjActiveEffect(false, nullptr);
  Finger(true), Finger(false);
  EXPECT_FALSE(box->ActiveSelf()) << "it hides itself";
  ButtonEffectMgr::Clear();
}

TEST_F(ToolkitTest, AListenerHearsOnlyWhatSomebodyHandles) {
  SceneObject *list = Box("list"), *row = Box("row", &list->GetTransform());
  int drags = 0, clicks = 0;
  // The list hears drags and the row does not, so a drag that begins on the row goes up to the
  // list. As it then belongs to another object than the press, the click is dropped.
  mygui::EventTriggerListener::Get(list)->onDrag = [&](SceneObject*) { ++drags; };
  auto* listener = mygui::EventTriggerListener::Get(row);
  listener->onClick.Add([&](SceneObject*) { ++clicks; });
  listener->onClick.Add([&](SceneObject*) { ++clicks; });
  Finger(true), Finger(true, {0, 30}), Finger(false, {0, 30});
  EXPECT_GT(drags, 0) << "a list scrolls also where a row answers to clicks";
  EXPECT_EQ(clicks, 0);
  Finger(true), Finger(false);
  EXPECT_EQ(clicks, 2);
  // Assigning null removes all handlers, and assigning a function replaces them. Add is what puts
  // one beside the others.
  listener->onClick = nullptr;
  Finger(true), Finger(false);
  EXPECT_EQ(clicks, 2);
  // Whoever wants one drag only leaves in the midst of it. Clicks are heard as before.
  listener->onClick = [&](SceneObject*) { ++clicks; };
  // The handler removes itself while it is being called, so the call has to outlast the change of
  // the field.
  listener->onDrag = [&](SceneObject*) { listener->onDrag = nullptr; };
  Finger(true), Finger(true, {0, 30}), Finger(false, {0, 30});
  Finger(true), Finger(false);
  // Two more than before: this time the row itself takes the drag, so the release on it still
  // counts as a click, and then comes the plain tap.
  EXPECT_EQ(clicks, 3);
}

TEST_F(ToolkitTest, AListenerNeedsNoHandlerOfThePressToHearWhatFollows) {
  auto* listener = mygui::EventTriggerListener::Get(Box("box"));
  int releases = 0, updates = 0;
  // There is no handler for the press, yet the listener must take it, or the release would go
  // elsewhere.
  listener->onUp = [&](SceneObject*) { ++releases; };
  Finger(true), Finger(false);
  EXPECT_EQ(releases, 1);
  listener->onUp = nullptr;
  listener->onUpdateSelect = [&](SceneObject*) { ++updates; };
  Finger(true), Finger(false);
  EXPECT_GT(updates, 0);
}

// A template binds what scripts have no handlers for.
TEST_F(ToolkitTest, AListenersTemplateHearsDropsAndWhereDragsBegin) {
  // The box is made last so that it lies over the other two and gets the touches.
  SceneObject *clicked = Box("clicked"), *dragged = Box("dragged"), *box = Box("box");
  auto* listener = mygui::EventTriggerListener::Get(box);
  // Each entry hides an object of its own, so its active state tells afterwards whether the entry
  // has run.
  for (auto [kind, hidden] : {std::pair(UiEventKind::Click, clicked), {UiEventKind::BeginDrag, dragged}}) {
    listener->entries.push_back({kind, {}});
    listener->entries.back().callback.callbacks = {{hidden, "SceneObject.SetActive", false}};
  }
  // A handler set in code takes the place of the template's entry for the same kind of event.
  // Dragging has none, so there the entry runs.
  listener->onClick = [](SceneObject*) {};
  Finger(true), Finger(false);
  EXPECT_TRUE(clicked->ActiveSelf()) << "clicks have handlers";
  Finger(true), Finger(true, {0, 30}), Finger(false, {0, 30});
  EXPECT_FALSE(dragged->ActiveSelf());
}

TEST_F(ToolkitTest, WhatIsDarkGetsItsColoursBack) {
  SceneObject *card = Box("card"), *picture = Box("picture", &card->GetTransform());
  SceneObject *lock = Box("lock", &card->GetTransform()), *gone = Box("gone", &card->GetTransform());
  Color sand{1, 0.8f, 0, 0.5f};
  picture->GetComponent<Image>()->color = sand;
  lock->SetActive(false);
  // Added while the object is inactive, so that the darkening comes with the activation that
  // follows.
  lock->AddComponent<LockBrightness>();
  lock->SetActive(true);
  // The colour is multiplied by 0.5 and alpha is kept: 1, 0.8, 0 become 0.5, 0.4, 0. The lock's
  // own image stays as it is.
  EXPECT_EQ(picture->GetComponent<Image>()->color, (Color{0.5f, 0.4f, 0, 0.5f}));
  EXPECT_EQ(lock->GetComponent<Image>()->color, Color{});
  // A copy is as dark, not darker, and knows the same colours.
  SceneObject* copy = Instantiate(*card);
  auto* copied = copy->GetTransform().Find("picture")->GetComponent<Image>();
  EXPECT_EQ(copied->color, (Color{0.5f, 0.4f, 0, 0.5f}));
  // The copy was made from darkened images, so it can find the sand colour again only if the
  // stored colours were copied too and belong to its own images.
  copy->GetTransform().Find("lock")->Owner().SetActive(false);
  EXPECT_EQ(copied->color, sand);
  // The lock alone, copied on to another card, darkens that one.
  SceneObject* other = Box("other");
  Instantiate(*lock, &other->GetTransform());
  EXPECT_EQ(other->GetComponent<Image>()->color, (Color{0.5f, 0.5f, 0.5f, 1}));
  // One of the darkened images disappears before the colours return, and restoring the rest has to
  // get past it.
  DestroyNow(gone);
  lock->SetActive(false);
  EXPECT_EQ(picture->GetComponent<Image>()->color, sand);
}

TEST_F(ToolkitTest, AnimationsRunStepByStepAndCanBeSkipped) {
  SceneObject *panel = Box("panel"), *words = SceneObject::Create("words", &panel->GetTransform(), true);
  auto* text = words->AddComponent<Text>();
  text->text = "0123456789";
  // Inactive while the steps are filled in, because activation is what starts them.
  panel->SetActive(false);
  auto* animation = panel->AddComponent<MixAnimation>();
  SceneObject *star = Box("star", &panel->GetTransform()), *bar = Box("bar", &panel->GetTransform());
  auto add = [&](MixAnimType type, Object* node, float time) {
    animation->AnimNodes.emplace_back();
    animation->AnimNodes.back().Type = type;
    animation->AnimNodes.back().Node = node;
    animation->AnimNodes.back().Time = time;
  };
  // The time is for one letter: ten letters at 0.05 take half a second. After 0.3 seconds about
  // six are there, hence the limits of 4 and 8, and after 0.6 all of them.
  add(MixAnimType::Text, text, 0.05f);
  add(MixAnimType::Enable, star, 0);
  add(MixAnimType::FillAmount, bar, 1);
  // Applies to the step added last, so it has to follow the one for the bar.
  animation->AnimNodes.back().Loop = true;
  panel->SetActive(true);
  EXPECT_TRUE(animation->Playing());
  EXPECT_FALSE(star->ActiveSelf());
  Wait(0.3f);
  EXPECT_GT(text->text.size(), 4u);
  EXPECT_LT(text->text.size(), 8u);
  Wait(0.3f);
  EXPECT_EQ(text->text, "0123456789");
  EXPECT_TRUE(star->ActiveSelf());
  EXPECT_FALSE(animation->Playing()) << "nobody waits for what goes on for ever";
  // Again, and to its end at once.
  panel->SetActive(false);
  // Going inactive leaves the bar full, not wherever the loop happened to be.
  EXPECT_EQ(bar->GetComponent<Image>()->fillAmount, 1);
  panel->SetActive(true);
  Wait(0.1f);
  animation->SkipAnim();
  EXPECT_EQ(text->text, "0123456789");
}

TEST_F(ToolkitTest, AnAnimatedColourShowsOnAnyImage) {
  SceneObject* box = Box("box");
  auto* animated = box->AddComponent<UIAnimCtrl>();
  animated->enableColor = true;
  animated->animColor = {1, 0, 0, 1};
  // One frame is enough for the control to give the image a material and put the colour on it.
  Wait(0.01f);
  const Material* look = box->GetComponent<Image>()->material;
  ASSERT_TRUE(look) << "most images have none of their own";
  EXPECT_EQ(look->color, animated->animColor);
}

TEST_F(ToolkitTest, OnlyVeryWideScreensKeepTheirEndsFree) {
  auto screen = [](int width, int height, float dpi = 400) {
    Screen::WindowResized(width, height);
    // Half the resolution must not change the answers, which go by the window. Init comes last,
    // after size and density are set.
    Screen::SetResolution(width / 2, height / 2);  // plainer pictures leave the screen as it is
    Screen::dpi = dpi;
    ScreenFit::Init();
  };
  // Fitting needs more than 2.2 to 1: 2400 by 1080 is 2.22, and 2200 by 1000 just misses. For pads
  // both size and shape count: 1920 by 1080 has a diagonal of 2203 pixels, 5.5 inches at 400 dpi
  // but 13.8 at 160. At 280 dpi 1280 by 800 measures just 5.4 inches, yet it counts for its
  // squarer shape.
  struct {
    int width, height;
    float dpi;
    bool fits, isPad;
  } cases[] = {{2400, 1080, 400, true, false},  {2200, 1000, 400, false, false}, {2340, 1320, 400, false, true},
               {1920, 1080, 400, false, false}, {1920, 1080, 160, false, true},  {1280, 800, 280, false, true},
               {1920, 1080, 0, false, true}};
  for (auto& [width, height, dpi, fits, isPad] : cases) {
    screen(width, height, dpi);
    EXPECT_EQ(ScreenFit::UseFit, fits) << width;
    EXPECT_EQ(PadScreenFit::IsPad(), isPad) << width << ' ' << dpi;
  }
  // The preference wins over a screen that would be fitted. It is deleted afterwards, and the
  // screen set back to an ordinary shape, since both outlive the test.
  Preferences::SetInt("NoScreenFit", 1);
  screen(2400, 1080);
  EXPECT_EQ(ScreenFit::GetOffsetMin(), Vector2{});
  Preferences::DeleteKey("NoScreenFit");
  screen(1280, 720);
  Screen::SetResolution(0, 0);
}

TEST_F(ToolkitTest, TheLoadingScreenOfANewStartFollowsTheKarts) {
  SceneControl& scene = *MM::Get().scene;
  auto& percent = RzData::Instance().loadingData.loadingPercent;
  // The second round shows that nothing of the first start, such as its full percentage, carries
  // over.
  for (int start = 0; start < 2; ++start) {
    SceneObject* view = Box("view");
    auto* loading = view->AddComponent<LoadingPercent>();
    loading->OnInit(true, {}, false);
    // The percentage lives in shared data, not in the view, so a new view does not reset it.
    percent = 0;
    // Four karts: so many are finished, so many are still to come.
    float expected[] = {0.25f, 0.5f, 0.75f, 1};
    for (int kart = 0; kart < 4; ++kart) {
      // The expected share is the finished karts plus one, over finished and remaining together: 0
      // and 4 give 1/4, 3 and 1 give 4/4. The call after the loop, with 4 and 0, would give 5/4
      // and stays at 1.
      scene.SendBatchFinishEvent(kart, 4 - kart);
      EXPECT_FLOAT_EQ(percent, expected[kart]) << "start " << start;
    }
    scene.SendBatchFinishEvent(4, 0);
    EXPECT_EQ(percent, 1);
    // A race that was loaded without this screen does not hold up the next loading.
    loading->percentSlider = view->AddComponent<Slider>();
    view->SetActive(false);
    // Sent while the view is inactive.
    scene.SendBatchFinishEvent(0, 1);
    view->SetActive(true);
    loading->OnInit(false, {}, true);
    loading->SetValue();
    EXPECT_EQ(loading->percentSlider->GetValue(), 1) << "start " << start;
    // Destroy waits for a frame, so one runs here to have the old view gone before the next start.
    Destroy(view);
    frame::Run(0.01f);
  }
}

}  // namespace
