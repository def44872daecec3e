// Values that move over time. Tweens are stepped once a frame, in the order in which they were made: when two move the
// same value, the later one wins. A tween whose target was destroyed ends silently.
#pragma once

#include <functional>
#include <memory>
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

  // These return the tween itself, so that calls can be chained.
  Handle Delay(float seconds) { return delay = seconds, shared_from_this(); }
  Handle SetEase(Ease value) { return ease = value, shared_from_this(); }
  // -1 repeats for ever.
  Handle Loops(int count, bool backAndForth = false) {
    return loops = count, pingPong = backAndForth, shared_from_this();
  }
  Handle OnComplete(std::function<void()> call) { return onComplete = std::move(call), shared_from_this(); }
  Handle RealTime() { return realTime = true, shared_from_this(); }

  bool IsPlaying() const { return !done_; }
  // Stops the tween where it is; with `complete` it first jumps to its end and calls onComplete.
  void Kill(bool complete = false);

  float duration = 0, delay = 0;
  Ease ease = Ease::Default;
  int loops = 1;
  bool pingPong = false, realTime = false;
  std::function<void()> onStart, onComplete;
  std::function<void(float t)> apply;  // t goes from 0 to 1, with the ease applied
  Ref<Object> target;
  bool hasTarget = false;

 private:
  friend class Sequence;
  friend struct TweenStep;
  // Moves on by so many seconds; true when the tween has ended.
  bool Advance(float seconds);
  void Finish();
  float elapsed_ = 0;
  int round_ = 0;
  bool started_ = false, done_ = false;
};

// Moves a value from what it is at the start to `end`. The tween ends early if the target is destroyed; without a
// target it always runs to its end.
template <class T>
Tween::Handle TweenTo(Object* target, std::function<T()> get, std::function<void(T)> set, T end, float duration);
Tween::Handle StartTween(Object* target, float duration, std::function<void()> onStart,
                         std::function<void(float)> apply);

// Several tweens on one clock. It starts in the next step. Tweens may be added while it runs, and even after it has
// ended.
class Sequence : public std::enable_shared_from_this<Sequence> {
 public:
  static std::shared_ptr<Sequence> Create();
  void Append(Tween::Handle tween);            // starts when all others have ended
  void Join(Tween::Handle tween);              // starts together with the one added last
  void Insert(float at, Tween::Handle tween);  // starts so many seconds after the sequence
  void PrependInterval(float seconds);         // delays all tweens added so far
  void OnComplete(std::function<void()> call) { onComplete_ = std::move(call); }
  void Loops(int count) { loops_ = count; }
  void RealTime() { realTime_ = true; }
  // See Tween::Kill.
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
