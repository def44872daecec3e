// Values that move over time. Tweens are stepped once a frame, in the order in which they were made: of two on one
// value the later one wins. One whose target is gone ends without a word.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/Recycling.h"

namespace engine {

enum class Ease {
  Default,
  Linear,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  OutBack,
  OutElastic,
  InFlash
};
float ApplyEase(Ease ease, float t);

class Tween : public std::enable_shared_from_this<Tween> {
 public:
  using Handle = std::shared_ptr<Tween>;

  // All give the tween back, so that settings can be strung together.
  Handle Delay(float seconds) { return delay = seconds, shared_from_this(); }
  Handle SetEase(Ease value) { return ease = value, shared_from_this(); }
  // -1: for ever.
  Handle Loops(int count, bool backAndForth = false) {
    return loops = count, pingPong = backAndForth, shared_from_this();
  }
  Handle OnComplete(std::function<void()> call) { return onComplete = std::move(call), shared_from_this(); }
  Handle RealTime() { return realTime = true, shared_from_this(); }

  bool IsPlaying() const { return !done_; }
  // In place, or with a jump to the end, which also completes it.
  void Kill(bool complete = false);

  float duration = 0, delay = 0;
  Ease ease = Ease::Default;
  int loops = 1;
  bool pingPong = false, realTime = false;
  std::function<void()> onStart, onComplete;
  std::function<void(float t)> apply;  // t is eased
  Ref<Object> target;
  bool hasTarget = false;

 private:
  friend class Sequence;
  friend struct TweenStep;
  // Uses up the time; true when it has come to its end.
  bool Advance(float seconds);
  void Finish();
  float elapsed_ = 0;
  int round_ = 0;
  bool started_ = false, done_ = false;
};

// From its value at the start to `end`. Target none: lives until it is done.
template <class T>
Tween::Handle TweenTo(Object* target, std::function<T()> get, std::function<void(T)> set, T end, float duration);
Tween::Handle StartTween(Object* target, float duration, std::function<void()> onStart,
                         std::function<void(float)> apply);

// Several tweens on one clock. Plays from the next step on; steps may be added while it runs, and after it has ended.
class Sequence : public std::enable_shared_from_this<Sequence> {
 public:
  static std::shared_ptr<Sequence> Create();
  void Append(Tween::Handle tween);            // after all that is there
  void Join(Tween::Handle tween);              // beside the last one
  void Insert(float at, Tween::Handle tween);  // seconds from the start
  void PrependInterval(float seconds);         // shifts everything
  void OnComplete(std::function<void()> call) { onComplete_ = std::move(call); }
  void Loops(int count) { loops_ = count; }
  void RealTime() { realTime_ = true; }
  // As with a tween.
  void Kill(bool complete = false);
  bool IsPlaying() const { return !done_; }

 private:
  friend struct TweenStep;
  struct Step {
    float at;
    Tween::Handle tween;
  };
  bool Advance(float seconds);
  std::vector<Step> steps_;
  float elapsed_ = 0, end_ = 0, last_ = 0;
  int loops_ = 1;
  bool done_ = false, queued_ = false, realTime_ = false;
  std::function<void()> onComplete_;
  void Queue();
};

void StepTweens();  // the frame's own step

template <class T>
Tween::Handle TweenTo(Object* target, std::function<T()> get, std::function<void(T)> set, T end, float duration) {
  auto from = std::allocate_shared<T>(Recycler<T>());
  return StartTween(
      target, duration, [from, get] { *from = get(); },
      [from, set, end](float t) {
        if constexpr (std::is_same_v<T, float>)
          set(*from + (end - *from) * t);
        else if constexpr (std::is_same_v<T, Color>)
          set(Color{from->r + (end.r - from->r) * t, from->g + (end.g - from->g) * t, from->b + (end.b - from->b) * t,
                    from->a + (end.a - from->a) * t});
        else
          set(*from + (end - *from) * t);
      });
}

}  // namespace engine
