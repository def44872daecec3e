/*
 * Moves values over time and calls back when they start and end. StartTween puts a tween on one
 * global list, and each StepTweens advances what is listed by the frame's time, then removes what
 * is done. A sequence is listed as a single entry and advances its own tweens, which Insert takes
 * off the list. Callbacks may start, kill or insert tweens at any point, so done flags are set
 * before completion callbacks, and loops go by index or over copies.
 */
#include "engine/Tween.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Time.h"

namespace engine {

namespace {
// One of the two is set. An entry with neither was taken over by a sequence and goes at the end of
// the step.
struct Running {
  Tween::Handle tween;
  std::shared_ptr<Sequence> sequence;
};
std::vector<Running>& All() {
  static auto* all = new std::vector<Running>;
  return *all;
}

// An exception is reported here and goes no further, so one bad callback does not keep the other
// tweens from advancing.
void Guarded(const std::function<void()>& call) {
  if (!call) return;
  try {
    call();
  } catch (...) {
    console::CaughtException("tween");
  }
}
}  // namespace

float ApplyEase(Ease ease, float t) {
  auto out = [](float v, int power) { return 1 - std::pow(1 - v, static_cast<float>(power)); };
  switch (ease) {
    case Ease::Linear: return t;
    case Ease::InQuad: return t * t;
    case Ease::Default:
    case Ease::OutQuad: return out(t, 2);
    case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    case Ease::InCubic: return t * t * t;
    case Ease::OutCubic: return out(t, 3);
    case Ease::InOutCubic: return t < 0.5f ? 4 * t * t * t : 1 - 4 * (1 - t) * (1 - t) * (1 - t);
    // Overshoots to about 1.1 near t = 0.58 before it settles at 1.
    case Ease::OutBack: {
      float u = t - 1;
      return 1 + 2.70158f * u * u * u + 1.70158f * u * u;
    }
    case Ease::OutElastic:
      return t <= 0 ? 0 : t >= 1 ? 1 : std::pow(2.0f, -10 * t) * std::sin((t * 10 - 0.75f) * 2 * kPi / 3) + 1;
    case Ease::InFlash: return t >= 1 ? 1 : t * (0.5f + 0.5f * std::cos(t * 4 * kPi));  // blinks while it rises
  }
  return t;
}

// True means the end is reached; the caller then calls Finish. If the target is gone, done_ is set
// here already, so Finish returns without calling onComplete.
bool Tween::Advance(float seconds) {
  if (hasTarget && !target) return done_ = true;
  elapsed_ += seconds;
  if (elapsed_ < delay) return false;
  if (!std::exchange(started_, true)) Guarded(onStart);
  float time = elapsed_ - delay;
  constexpr float kMostRounds = 1e9f;
  // The cap keeps the conversion to int in range. Without a duration all rounds are over at once,
  // while an endless tween stays in round 0 and applies its end value at every step.
  int rounds = duration > 0 ? static_cast<int>(std::min(time / duration, kMostRounds)) : loops < 0 ? 0 : loops;
  bool atEnd = loops >= 0 && rounds >= loops;
  round_ = atEnd ? loops - 1 : rounds;
  // With duration 2 and 3 loops, time 5 is round 2 at t = 0.5. At time 6 the last round is held at
  // t = 1 instead of a new one starting at 0. With pingPong an even number of loops ends at the
  // start value.
  float t = atEnd || duration <= 0 ? 1 : time / duration - static_cast<float>(round_);
  if (pingPong && round_ % 2 == 1) t = 1 - t;
  if (apply) Guarded([&] { apply(ApplyEase(ease, t)); });
  return atEnd;
}

void Tween::Finish() {
  if (std::exchange(done_, true)) return;
  Guarded(std::exchange(onComplete, nullptr));
}

void Tween::Kill(bool complete) {
  if (std::exchange(done_, true) || !complete || (hasTarget && !target)) return;
  loops = std::max(loops, 1);
  // One second more than the whole run, so that the end is reached despite rounding. Endless
  // tweens get one round.
  Advance(delay + duration * static_cast<float>(loops) + 1);
  Guarded(std::exchange(onComplete, nullptr));
}

Tween::Handle StartTween(Object* target, float duration, std::function<void()> onStart,
                         std::function<void(float)> apply) {
  auto tween = std::allocate_shared<Tween>(Recycler<Tween>());
  tween->duration = duration;
  tween->onStart = std::move(onStart);
  tween->apply = std::move(apply);
  tween->target = target;
  tween->hasTarget = target != nullptr;
  All().push_back({tween, nullptr});
  return tween;
}

// ---- sequences ----

std::shared_ptr<Sequence> Sequence::Create() { return std::allocate_shared<Sequence>(Recycler<Sequence>()); }

void Sequence::Queue() {
  // Adding to a finished sequence revives it. queued_ prevents a second entry, which would advance
  // it twice per frame.
  done_ = false;
  if (!std::exchange(queued_, true)) All().push_back({nullptr, shared_from_this()});
}

void Sequence::Insert(float at, Tween::Handle tween) {
  if (!tween) return;
  // The sequence moves the tween from now on, so it is taken off the list of running ones.
  for (Running& running : All())
    if (running.tween == tween) running.tween = nullptr;
  last_ = at;
  // A tween at 1 with delay 0.5, duration 2 and 3 loops ends at 7.5. An endless one counts as one
  // round.
  end_ = std::max(end_, at + tween->delay + tween->duration * static_cast<float>(std::max(tween->loops, 1)));
  steps_.push_back({at, std::move(tween)});
  Queue();
}
void Sequence::Append(Tween::Handle tween) { Insert(end_, std::move(tween)); }
void Sequence::Join(Tween::Handle tween) { Insert(last_, std::move(tween)); }
void Sequence::PrependInterval(float seconds) {
  for (Step& step : steps_) step.at += seconds;
  end_ += seconds;
  last_ += seconds;
  Queue();
}
void Sequence::Kill(bool complete) {
  if (std::exchange(done_, true) || !complete) return;
  // Goes over a copy, because callbacks may insert steps.
  for (const Step& step : std::vector(steps_)) step.tween->Kill(true);
  Guarded(std::exchange(onComplete_, nullptr));
}

bool Sequence::Advance(float seconds) {
  float before = elapsed_;
  elapsed_ += seconds;
  for (size_t i = 0; i < steps_.size(); ++i) {
    auto [at, tween] = steps_[i];
    if (tween->done_ || elapsed_ < at) continue;
    float end = at + tween->delay + tween->duration * static_cast<float>(std::max(tween->loops, 1));
    // In the frame that reaches a step, it gets only the time since its start: for a step at 1,
    // going from 0.9 to 1.15 gives 0.15.
    if (tween->Advance(before < at ? elapsed_ - at : seconds))
      tween->Finish();
    else if (tween->loops > 0 && elapsed_ >= end - 1e-5f)
      tween->Kill(true);  // it did not end by itself only because of a rounding error
  }
  if (elapsed_ < end_) return false;
  bool anyAlive = std::any_of(steps_.begin(), steps_.end(),
                              [](const Step& step) { return !step.tween->hasTarget || step.tween->target; });
  // loops_ counts the rounds left, and negative is endless. A sequence whose targets are all gone
  // ends instead of repeating.
  if (anyAlive && (loops_ > 1 || loops_ < 0)) {
    if (loops_ > 0) --loops_;
    elapsed_ = 0;
    // onStart will run again in the next round, but onComplete was used up by the first.
    for (Step& step : steps_) step.tween->done_ = step.tween->started_ = false, step.tween->elapsed_ = 0;
    return false;
  }
  return true;
}

struct TweenStep {
  static void Run() {
    auto& all = All();
    // Tweens that callbacks start during the loop take their first step in the next frame.
    for (size_t i = 0, count = all.size(); i < count; ++i) {
      // A copy, since callbacks can make the list grow and move its entries.
      Running running = all[i];
      if (Tween* tween = running.tween.get()) {
        if (!tween->done_ && tween->Advance(tween->realTime ? Time::unscaledDeltaTime : Time::deltaTime))
          tween->Finish();
      } else if (Sequence* sequence = running.sequence.get();
                 sequence && !sequence->done_ &&
                 sequence->Advance(sequence->realTime_ ? Time::unscaledDeltaTime : Time::deltaTime)) {
        // Set before the callback, so that a step appended in there can revive the sequence.
        sequence->done_ = true;
        Guarded(std::exchange(sequence->onComplete_, nullptr));
      }
    }
    std::erase_if(all, [](Running& running) {
      bool done = running.tween ? running.tween->done_ : !running.sequence || running.sequence->done_;
      if (done && running.sequence) running.sequence->queued_ = false;
      return done;
    });
  }
};

void StepTweens() { TweenStep::Run(); }

}  // namespace engine
