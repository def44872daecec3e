// Ready-made animations for views. Some pair a tween without duration, which sets the start value, with one that moves
// it.
#pragma once

#include <memory>

#include "engine/Text.h"
#include "engine/Tween.h"
#include "engine/Value.h"

namespace LuaSystem {

struct DTMgr {
  using Handle = engine::Tween::Handle;

  // Fades every picture and text on the object and below it.
  static void DoFade(engine::Needed<engine::Transform> tr, float time);
  static Handle DoFade(engine::Needed<engine::Graphic> graphic, float from, float to, float time, float delay);
  // Fades the alpha of the object's CanvasGroup, which is added if missing.
  static Handle DoFadeValue(engine::Needed<engine::Transform> tr, float from, float to, float time, float delay);
  static void DoFadeValue(engine::Needed<engine::Transform> tr, float timeStart, float timeEnd, float start, float end,
                          engine::Function func);
  static Handle DoSingleFadeValue(engine::Needed<engine::Transform> tr, float from, float to, float time, float delay);
  static void DoSingleFade(engine::Needed<engine::Transform> tr, float time);
  // While another flash is under way, both call the functions of the later one.
  static void DoFadeFlash(engine::Needed<engine::Transform> tr, float from, float fromTime, float to, float toTime,
                          engine::Function func, engine::Function func2);

  static void DoSinglePScale(engine::Needed<engine::Transform> tr, engine::Vector3 from, engine::Vector3 to, float dur,
                             float delay);
  static Handle DoScale(engine::Needed<engine::Transform> tr, engine::Vector3 from, engine::Vector3 to,
                        engine::Vector3 to2, float dur, float dur2, float delay2);
  static void DoImageFill(engine::Needed<engine::Image> image, float end, float time);
  static void DoRTMove(engine::Needed<engine::RectTransform> rect, float x, float width, float time);
  static void DoMove(engine::Needed<engine::RectTransform> rect, float dest, float time, engine::Function func);
  static void DoPreAnimPos(engine::Needed<engine::RectTransform> rect, float prePos);
  static void DoTabAnimPos(engine::Needed<engine::RectTransform> rect, float dest, float time, engine::Function func);

  // A single sequence that all callers share: InitSequence starts it, DoFadeSeqSingle adds to it.
  static void InitSequence();
  static void DoFadeSeqSingle(engine::Needed<engine::Transform> trans, float duration, float interval, int idx);
  static void DoFadeSequence(const engine::Value& data, float duration, float interval);
  static void DoFill(engine::Transform*) {}

  static void TweenCallBack();
  static void TweenCallBack2();

 private:
  static std::shared_ptr<engine::Sequence> mySequence;
  static engine::Function funcOnce, funcOnce2;
};

}  // namespace LuaSystem
