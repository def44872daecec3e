/*
 * Builds tweens for the alpha, scale, position, size and fill of view objects and offers them to
 * scripts. The small builders in the unnamed namespace join a getter, a setter, a target and a
 * time; the public methods combine them, often a tween of length 0 that sets the start with a
 * delayed one that makes the visible change. Where such a pair gives back a handle, it is the last
 * tween's, and the earlier ones are tied to it by Together. Sequenced fades share mySequence,
 * which InitSequence replaces, and flashes share two callback slots.
 */
#include "scripting/DTMgr.h"

#include <cmath>

#include "engine/Console.h"
#include "engine/Types.h"

using namespace engine;

namespace LuaSystem {

// Exists from the start, so that parts can be added before the first InitSequence.
std::shared_ptr<Sequence> DTMgr::mySequence = Sequence::Create();
Function DTMgr::funcOnce, DTMgr::funcOnce2;

namespace {

using Handle = Tween::Handle;

Handle Alpha(Graphic* graphic, float to, float time) {
  // The setter writes the alpha alone, so a colour that others set during the fade is kept.
  return TweenTo<float>(
      graphic, [=] { return graphic->color.a; }, [=](float a) { graphic->color.a = a; }, to, time);
}
Handle Scale(Transform* tr, Vector3 to, float time) {
  return TweenTo<Vector3>(
      tr, [=] { return tr->LocalScale(); }, [=](Vector3 v) { tr->SetLocalScale(v); }, to, time);
}
Handle AnchoredX(RectTransform* rect, float to, float time, bool snap = false) {
  return TweenTo<float>(
      rect, [=] { return rect->AnchoredPosition().x; },
      [=](float x) {
        // Y is read anew at each step, so a change made to it meanwhile survives. With snap, 10.4
        // is placed at 10 and 10.5 at 11.
        rect->SetAnchoredPosition({snap ? std::round(x) : x, rect->AnchoredPosition().y});
      },
      to, time);
}

// Who ends the last tween ends the earlier ones, too: one that has still to begin would undo the end. Gives the last.
Handle Together(std::initializer_list<Handle> earlier, Handle last) {
  // The old setter is moved into a wrapper that passes values on only while the last tween plays.
  // The weak pointer keeps the earlier tweens from prolonging the last one's life; once that is
  // gone, lock gives null and nothing is written.
  for (const Handle& tween : earlier)
    tween->apply = [apply = std::move(tween->apply), last = std::weak_ptr(last)](float t) {
      if (auto running = last.lock(); running && running->IsPlaying()) apply(t);
    };
  return last;
}

// Calls `call` for each picture, then for each text.
template <class F>
void ForEachPart(Transform* tr, F call) {
  for (Image* image : tr->Owner().GetComponentsInChildren<Image>(true)) call(image);
  for (Text* text : tr->Owner().GetComponentsInChildren<Text>(true)) call(text);
}

}  // namespace

// Each part ends at alpha 1, even one that was half transparent before. With a time of 0.3 the
// fade ends 0.5 after the call, as it waits 0.2 first.
void DTMgr::DoFade(Needed<Transform> tr, float time) {
  ForEachPart(tr, [&](Graphic* graphic) { DoFade(graphic, 0, 1, time, 0.2f); });
}
Handle DTMgr::DoFade(Needed<Graphic> graphic, float from, float to, float time, float delay) {
  Handle first = Alpha(graphic, from, 0);
  return Together({first}, Alpha(graphic, to, time)->Delay(delay));
}
Handle DTMgr::DoFadeValue(Needed<Transform> tr, float from, float to, float time, float delay) {
  CanvasGroup* group = &tr->Owner().GetOrAddComponent<CanvasGroup>();
  auto alpha = [=](float end, float length) {
    return TweenTo<float>(
        group, [=] { return group->alpha; }, [=](float a) { group->alpha = a; }, end, length);
  };
  Handle first = alpha(from, 0);
  return Together({first}, alpha(to, time)->Delay(delay));
}
// Here the times come before the alphas, unlike in the other overload. Both fades of a part are
// inserted at 0, so the parts run side by side: with timeStart 0.1 and timeEnd 0.5, the first runs
// from 0 to 0.1 and the second from 0.2 to 0.7.
void DTMgr::DoFadeValue(Needed<Transform> tr, float timeStart, float timeEnd, float start, float end, Function func) {
  InitSequence();
  ForEachPart(tr, [&](Graphic* graphic) {
    mySequence->Insert(0, Alpha(graphic, start, timeStart));
    mySequence->Insert(0, Alpha(graphic, end, timeEnd)->Delay(0.2f));
  });
  if (!func) return;
  mySequence->OnComplete([func] { func(); });
  mySequence->PrependInterval(0);  // ends, too, where there is nothing to fade
}
// Gives null when the object itself has no graphic, so a caller must check before using the
// handle.
Handle DTMgr::DoSingleFadeValue(Needed<Transform> tr, float from, float to, float time, float delay) {
  auto* graphic = tr->Owner().GetComponent<Graphic>();
  return graphic ? DoFade(graphic, from, to, time, delay) : nullptr;
}
void DTMgr::DoSingleFade(Needed<Transform> tr, float time) {
  if (auto* image = tr->Owner().GetComponent<Image>()) DoFade(image, 0, 1, time, 0);
}

void DTMgr::DoFadeFlash(Needed<Transform> tr, float from, float fromTime, float to, float toTime, Function func,
                        Function func2) {
  auto* image = tr->Owner().GetComponent<Image>();
  if (!image) return;
  // Filled before the tweens are made, because the two callbacks take no arguments and look here
  // when they run. An empty function overwrites its slot, too.
  funcOnce = func;
  funcOnce2 = func2;
  Alpha(image, from, fromTime)->SetEase(Ease::Linear)->OnComplete(&TweenCallBack);
  // The delay counts from the call, not from the end of the first tween: with fromTime 0.3 and
  // toTime 0.5 the second runs from 1 to 1.5.
  Alpha(image, to, toTime)->SetEase(Ease::Linear)->Delay(1)->OnComplete(&TweenCallBack2);
}
void DTMgr::TweenCallBack() {
  if (funcOnce) funcOnce();
}
void DTMgr::TweenCallBack2() {
  if (funcOnce2) funcOnce2();
}

void DTMgr::DoSinglePScale(Needed<Transform> tr, Vector3 from, Vector3 to, float dur, float delay) {
  Scale(tr, from, 0);
  Scale(tr, to, dur)->Delay(delay);
}
// The last stage waits delay2 from the call, not from the end of the middle one. For stages that
// follow each other delay2 must be at least dur. Ending the returned tween silences both earlier
// ones.
Handle DTMgr::DoScale(Needed<Transform> tr, Vector3 from, Vector3 to, Vector3 to2, float dur, float dur2,
                      float delay2) {
  Handle first = Scale(tr, from, 0), middle = Scale(tr, to, dur)->SetEase(Ease::Linear);
  return Together({first, middle}, Scale(tr, to2, dur2)->SetEase(Ease::Linear)->Delay(delay2));
}
void DTMgr::DoImageFill(Needed<Image> image, float end, float time) {
  TweenTo<float>(
      image, [=] { return image->fillAmount; }, [=](float v) { image->SetFillAmount(v); }, end, time)
      ->SetEase(Ease::Linear);
}

// Width and position share time and easing, so they stay in step. The sizes are rounded to whole
// numbers, and the target height is the one found at the call.
void DTMgr::DoRTMove(Needed<RectTransform> rect, float x, float width, float time) {
  auto set = [=](Vector2 size) { rect->SetSizeDelta({std::round(size.x), std::round(size.y)}); };
  TweenTo<Vector2>(
      rect, [=] { return rect->SizeDelta(); }, set, {width, rect->SizeDelta().y}, time)
      ->SetEase(Ease::Linear);
  AnchoredX(rect, x, time, true)->SetEase(Ease::Linear);
}
void DTMgr::DoMove(Needed<RectTransform> rect, float dest, float time, Function) { AnchoredX(rect, dest, time); }
void DTMgr::DoPreAnimPos(Needed<RectTransform> rect, float prePos) { AnchoredX(rect, prePos, 0); }
void DTMgr::DoTabAnimPos(Needed<RectTransform> rect, float, float time, Function) {
  // The slide goes from 0 to half of the width, so a width of 200 ends at x = 100, while the parts
  // fade in.
  AnchoredX(rect, 0, 0);
  DoFade(static_cast<Transform*>(rect), time);
  AnchoredX(rect, rect->SizeDelta().x / 2, time);
}

void DTMgr::InitSequence() { mySequence = Sequence::Create(); }
void DTMgr::DoFadeSeqSingle(Needed<Transform> trans, float duration, float interval, int) {
  if (!mySequence) return;
  trans->Owner().SetActive(true);
  if (auto* image = trans->Owner().GetComponent<Image>()) {
    mySequence->Insert(0, Alpha(image, 0, 0));
    mySequence->Insert(0, Alpha(image, 1, duration));
  }
  // Moves what is already in the sequence back by the interval, so the part added last begins
  // first: after three calls with 0.1 they begin at 0.3, 0.2 and 0.1. An object without a picture
  // still takes up its interval.
  mySequence->PrependInterval(interval);
}
void DTMgr::DoFadeSequence(const Value& data, float, float) {
  for (int i = 0; i < data.Count(); ++i)
    if (auto* trans = data[i].To<Transform*>()) console::Info(trans->Name());
}

static void DescribeDTMgr() {
  using D = DTMgr;
  // DoFade and DoFadeValue are entered twice under one name. The casts pick the overload, and the
  // overloads differ in their number of parameters.
  Describe<D>("LuaSystem.DTMgr")
      .Static("DoFade", static_cast<void (*)(Needed<Transform>, float)>(&D::DoFade))
      .Static("DoFade", static_cast<Handle (*)(Needed<Graphic>, float, float, float, float)>(&D::DoFade))
      .Static("DoFadeValue", static_cast<Handle (*)(Needed<Transform>, float, float, float, float)>(&D::DoFadeValue))
      .Static("DoFadeValue",
              static_cast<void (*)(Needed<Transform>, float, float, float, float, Function)>(&D::DoFadeValue))
      .Static("DoSingleFadeValue", &D::DoSingleFadeValue)
      .Static("DoSingleFade", &D::DoSingleFade)
      .Static("DoFadeFlash", &D::DoFadeFlash)
      .Static("DoSinglePScale", &D::DoSinglePScale)
      .Static("DoScale", &D::DoScale)
      .Static("DoImageFill", &D::DoImageFill)
      .Static("DoRTMove", &D::DoRTMove)
      .Static("DoMove", &D::DoMove)
      .Static("DoPreAnimPos", &D::DoPreAnimPos)
      .Static("DoTabAnimPos", &D::DoTabAnimPos)
      .Static("InitSequence", &D::InitSequence)
      .Static("DoFadeSeqSingle", &D::DoFadeSeqSingle)
      .Static("DoFadeSequence", &D::DoFadeSequence)
      .Static("DoFill", &D::DoFill)
      .Static("TweenCallBack", &D::TweenCallBack)
      .Static("TweenCallBack2", &D::TweenCallBack2);
}
static const engine::Description kDTMgrTypes(&DescribeDTMgr);

}  // namespace LuaSystem
