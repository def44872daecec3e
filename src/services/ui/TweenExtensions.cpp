/*
 * Plays fades and scalings whose settings are stored in the components themselves. Playing goes
 * through the base class, which stops whatever still runs and then lets the subclass build a new
 * tween from its present fields. The handle of the running tween is the state that these steps
 * share, so it has to be ended before it is replaced. The chains turn their list of units into one
 * sequence, each step starting at the value where the one before ended. At the end the types and
 * fields are registered under their names.
 */
#include "ui/TweenExtensions.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Text.h"
#include "scripting/DTMgr.h"
#include "ui/EventTriggerListener.h"
#include "ui/UIHelper.h"

using namespace engine;
using LuaSystem::DTMgr;

// Stop has to come before Begin: Begin overwrites the handle, and a tween still running would then
// go on with nobody able to end it.
void ReadyTween::Play() {
  Stop();
  Begin();
}
// Plays again at each enabling, whereas WhenCreate waits for Start. Manual matches neither test,
// so such a tween waits for a call to Play.
void ReadyTween::OnEnable() {
  if (mode == TweenPlayMode::WhenShow) Play();
}
void ReadyTween::Start() {
  if (mode == TweenPlayMode::WhenCreate) Play();
}

// ---- single ones ----

static void End(Tween::Handle& tween) {
  // The member is emptied before the kill, so a completion callback that comes back to Stop finds
  // nothing left to end.
  if (tween) std::exchange(tween, nullptr)->Kill(true);
}

void TweenExFade::Play() {
  // Otherwise the end of the old fade would hide the object while the new one runs.
  if (tweener) tweener->onComplete = nullptr;
  ReadyTween::Play();
}
// Called on its own, this leaves onComplete in place, so stopping a fade with isAutoHide also
// hides the object. Only Play takes the callback off first.
void TweenExFade::Stop() { End(tweener); }
void TweenExFade::Begin() {
  tweener = isSingle ? DTMgr::DoSingleFadeValue(&GetTransform(), from, to, time, delayTime)
                     : DTMgr::DoFadeValue(&GetTransform(), from, to, time, delayTime);
  // The callback holds a reference to the object and not to this component, so it does not rely on
  // the component's fields when the fade ends.
  if (tweener && isAutoHide)
    tweener->OnComplete([object = Ref<SceneObject>(&Owner())] { UIHelper::Active(object, false); });
}

void TweenExScale::Stop() { End(tweener); }
void TweenExScale::Begin() { tweener = DTMgr::DoScale(&GetTransform(), from, to, to2, time, time2, delayTime); }

// ---- chains ----

void TweenChain::Stop() {
  // The same order as in End, for a handle of another type.
  if (tweener) std::exchange(tweener, nullptr)->Kill(true);
}

template <class Unit, class Value, class MakeStep>
void TweenChain::Chain(const Records<Unit>& units, Value from, MakeStep makeStep) {
  tweener = Sequence::Create();
  // A step of no length that sets the starting value, so a chain that loops begins each round from
  // there.
  tweener->Append(makeStep(from, from, 0.0f));
  // With a start of 0 and units going to 1 and then 0.5, the steps run 0 to 1 and 1 to 0.5.
  for (const Unit& unit : units) {
    // A unit's Loop of 0 or less counts as one run, so a single step cannot go on for ever and
    // hold up those after it.
    if (Tween::Handle step = makeStep(from, unit.To, unit.Time))
      tweener->Append(step->Delay(unit.DelayTime)->Loops(std::max(unit.Loop, 1)));
    from = unit.To;
  }
  // Zero, the default, means one round; other values, such as -1, are passed on.
  tweener->Loops(Loop == 0 ? 1 : Loop);
}

// Chooses once what will be faded, and fills just one of the two references. The later methods go
// by these references, so changing IsSingle after this has no effect.
void TweenMultFade::Awake() {
  if (!IsSingle) {
    canvasGroup = &Owner().GetOrAddComponent<CanvasGroup>();
    return;
  }
  graphic = GetComponent<Image>();
  if (!graphic) graphic = GetComponent<Text>();
}

Tween::Handle TweenMultFade::MakeStep(float from, float to, float time) const {
  if (CanvasGroup* group = canvasGroup)
    return StartTween(group, time, nullptr, [=](float t) { group->alpha = from + (to - from) * t; });
  Graphic* own = graphic;
  if (!own) return nullptr;
  // The colour is read while the chain is built. Each step writes this red, green and blue back,
  // so a tint set by others during the fade is lost.
  Color color = own->color;
  return StartTween(own, time, nullptr, [=](float t) {
    own->color = {color.r, color.g, color.b, from + (to - from) * t};
  });
}

void TweenMultFade::Begin() {
  // Without units no sequence is made, and Play only ends the old one.
  if (Fades.empty()) return;
  if (canvasGroup) canvasGroup->alpha = From;
  if (graphic) graphic->color.a *= From;
  Chain(Fades, From, [this](float from, float to, float time) { return MakeStep(from, to, time); });
}

void TweenMultScale::OnEnable() {
  console::Info("enable => " + Owner().name);
  // The base call is what starts the chain in the WhenShow mode.
  TweenChain::OnEnable();
}

void TweenMultScale::Begin() {
  if (Sacales.empty()) return;
  GetTransform().SetLocalScale(From);
  // Captures the transform and not this component, since the steps need nothing else.
  Chain(Sacales, From, [tr = &GetTransform()](Vector3 from, Vector3 to, float time) {
    return StartTween(tr, time, nullptr, [=](float t) { tr->SetLocalScale(from + (to - from) * t); });
  });
}

// ---- a developer's panel ----

void TweenTool::Start() {
  auto bind = [](SceneObject* button, Ref<SceneObject> shown) {
    // The target is tested at the click, as it may be gone by then. A button bound to nullptr
    // accepts clicks and does nothing.
    if (button)
      mygui::EventTriggerListener::Get(button)->onClick.Add([shown](SceneObject*) {
        if (shown) shown->SetActive(!shown->ActiveSelf());
      });
  };
  bind(saveBtn, nullptr);
  bind(backImg, imgBackObj);
  bind(backBtm, btnBackObj);
}

static void DescribeTweenExtensions() {
  DescribeEnum("TweenPlayMode")
      .Constant("WhenShow", TweenPlayMode::WhenShow)
      .Constant("WhenCreate", TweenPlayMode::WhenCreate)
      .Constant("Manual", TweenPlayMode::Manual);
  Describe<ReadyTween>("ReadyTween", "Component")
      .Operation("Play", &ReadyTween::Play)
      .Operation("Stop", &ReadyTween::Stop);
  using F = TweenExFade;
  Describe<F>("TweenExFade", "ReadyTween")
      .Field("from", &F::from)
      .Field("to", &F::to)
      .Field("time", &F::time)
      .Field("delayTime", &F::delayTime)
      .Field("isSingle", &F::isSingle)
      .Field("mode", &F::mode)
      .Field("isAutoHide", &F::isAutoHide);
  using S = TweenExScale;
  Describe<S>("TweenExScale", "ReadyTween")
      .Field("from", &S::from)
      .Field("to", &S::to)
      .Field("time", &S::time)
      .Field("to2", &S::to2)
      .Field("time2", &S::time2)
      .Field("delayTime", &S::delayTime)
      .Field("mode", &S::mode);
  // The sample pointer only carries the unit's type. It is null and is never followed.
  auto unit = [](auto described, auto* sample) {
    using U = std::remove_pointer_t<decltype(sample)>;
    described.Field("To", &U::To)
        .Field("Time", &U::Time)
        .Field("EaseMode", &U::EaseMode)
        .Field("DelayTime", &U::DelayTime)
        .Field("Loop", &U::Loop);
  };
  unit(Describe<FadeUnit>("FadeUnit"), static_cast<FadeUnit*>(nullptr));
  unit(Describe<ScaleUnit>("ScaleUnit"), static_cast<ScaleUnit*>(nullptr));
  Describe<TweenMultFade>("TweenMultFade", "ReadyTween")
      .Field("Mode", &TweenMultFade::mode)
      .Field("IsSingle", &TweenMultFade::IsSingle)
      .Field("Loop", &TweenMultFade::Loop)
      .Field("From", &TweenMultFade::From)
      .Field("Fades", &TweenMultFade::Fades);
  Describe<TweenMultScale>("TweenMultScale", "ReadyTween")
      .Field("Mode", &TweenMultScale::mode)
      .Field("Loop", &TweenMultScale::Loop)
      .Field("From", &TweenMultScale::From)
      .Field("Sacales", &TweenMultScale::Sacales);
  Describe<TweenTool>("TweenTool", "Component")
      .Field("RootPath", &TweenTool::RootPath)
      .Field("saveBtn", &TweenTool::saveBtn)
      .Field("backImg", &TweenTool::backImg)
      .Field("backBtm", &TweenTool::backBtm)
      .Field("imgBackObj", &TweenTool::imgBackObj)
      .Field("btnBackObj", &TweenTool::btnBackObj);
}
// Built during static initialisation, which hands over the describing function without a call from
// elsewhere.
static const Description kTweenExtensionTypes(&DescribeTweenExtensions);
