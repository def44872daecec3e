/*
 * Moves, turns, scales and fades targets over time by means of coroutines. Most functions only
 * pack a duration, clock and curve together with a function that writes one state, and hand both
 * to Timed, which calls it with the current rate until time is up or the target is gone. Starting
 * values that depend on the target are read at the routine's first step, not when it is made.
 * Flashing, shaking and ScaleY have loops of their own. The value helpers at the end are no
 * routines: the caller repeats them until they return true.
 */
#include "ui/TweenUtils.h"

#include <cmath>

#include "core/Task.h"
#include "engine/Time.h"

using namespace engine;
using Curve = TweenUtils::Curve;

// The two clocks are not comparable, so a start time and the later readings must be taken with the
// same useRealTime.
float TweenUtils::GetTimeNow(bool useRealTime) {
  return useRealTime ? static_cast<float>(Time::RealtimeSinceStartup()) : Time::time;
}
float TweenUtils::GetRate(float time_start, bool useRealTime, float duration, const Curve& func) {
  return easing::EaseUtils::GetRate(GetTimeNow(useRealTime) - time_start, duration, func);
}

namespace {

// Travels by value into the routine, which outlives the call that made it and so cannot hold
// references to the caller's arguments.
struct Timing {
  float duration;
  bool realTime;
  Curve curve;

  float Rate(float passed) const { return easing::EaseUtils::GetRate(passed, duration, curve); }
  // Some curves never quite arrive.
  bool IsOver(float passed) const { return passed >= duration || Rate(passed) >= 1; }
};
using Write = std::function<void(float rate)>;

// `begin` looks at the target when the routine takes its first step, and tells how to change it.
Routine Timed(Timing timing, Ref<Object> target, std::function<Write()> begin) {
  float start = TweenUtils::GetTimeNow(timing.realTime);
  // Comes before begin, so that begin may use the target without a test of its own.
  if (!target) co_return;
  Write write = begin();
  // Tested again after every pause, because the target can be destroyed in between. The write
  // functions rely on this and follow their references unchecked.
  while (target) {
    float passed = TweenUtils::GetTimeNow(timing.realTime) - start;
    // Written before the test for the end, so the final state is reached too. With a duration of 1
    // and steps at 0, 0.6 and 1.1, the one at 1.1 is still written. A duration of 0 gives one
    // write and ends.
    write(timing.Rate(passed));
    if (timing.IsOver(passed)) co_return;
    co_yield nullptr;
  }
}

// For movements that do not depend on how the target looks when they begin.
Routine Timed(Timing timing, Ref<Object> target, Write write) {
  // Wraps the finished write function in a begin that merely returns it, so both forms share one
  // loop.
  return Timed(std::move(timing), target, [write] { return write; });
}

// The depth scale becomes 0, so (1, 1) gives (1, 1, 0). Callers that must keep z need the Vector3
// form of Scale.
Vector3 Flat(Vector2 scale) { return {scale.x, scale.y, 0}; }

// To be called from inside the running routine, as the two callers do in their begin. The
// transform may be gone by the time the task is left, hence the test.
void LeaveAtFullSize(Ref<Transform> t) {
  Task::SetLeave([t] {
    if (t) t->SetLocalScale({1, 1, 1});
  });
}

}  // namespace

// ---- looks ----

Routine TweenUtils::FlashCanvasRender(Looks cr, float duration) {
  float start = GetTimeNow(false);
  // The duration is tested here because the line below divides by it. The loop has no end of its
  // own and runs until the graphic is gone or the task is stopped.
  while (cr && duration > 0) {
    float part = std::fmod(GetTimeNow(false) - start, duration) / duration;
    // A triangle wave: parts of 0, 0.25, 0.5 and 0.75 give an alpha of 0, 0.5, 1 and 0.5.
    cr->rendererAlpha = part < 0.5f ? 2 * part : 2 - 2 * part;
    co_yield nullptr;
  }
}

Routine TweenUtils::ChangeAlpha(Looks cr, float alpha1, float alpha2, float duration, bool use_real_time, Curve func) {
  // The alpha goes to the renderer and leaves the graphic's colour alone. The first step already
  // jumps to alpha1, whatever the look was before.
  return Timed({duration, use_real_time, func}, cr.Get(),
               Write([=](float rate) { cr->rendererAlpha = Lerp(alpha1, alpha2, rate); }));
}

// ---- places ----

Routine TweenUtils::MovePos(Rectangle rt, Vector2 dst_pos, float duration, bool useRealTime, Curve func) {
  // The starting place is read at the first step, so a movement made early and run later sets out
  // from where the target then is.
  return Timed({duration, useRealTime, func}, rt.Get(), [=]() -> Write {
    return [=, from = rt->AnchoredPosition()](float rate) { rt->SetAnchoredPosition(Lerp(from, dst_pos, rate)); };
  });
}

Routine TweenUtils::EffectMovePos(Node transform, Vector3 start_pos, Vector3 dst_pos, float duration,
                                  bool use_real_time, Curve func) {
  // Gives both ends the same depth, so the target stays in the plane of its destination all the
  // way.
  start_pos.z = dst_pos.z;
  return Timed({duration, use_real_time, func}, transform.Get(),
               Write([=](float rate) { transform->SetPosition(Lerp(start_pos, dst_pos, rate)); }));
}

Routine TweenUtils::MoveOffset(Node t, Vector3 offset, float duration, Curve func, bool use_real_time) {
  return Timed({duration, use_real_time, func}, t.Get(), [=]() -> Write {
    // The goal is relative to the place at the first step: from x = 10 with an offset of 5, a rate
    // of 0.5 gives 12.5.
    return [=, from = t->LocalPosition()](float rate) { t->SetLocalPosition(Lerp(from, from + offset, rate)); };
  });
}

// ---- turns ----

Routine TweenUtils::RotateX(Node t, float start, float to, float duration, bool useRealTime, Curve func) {
  // Sets the two other angles to 0 at each step, as RotateZ does. RotateY keeps them.
  return Timed({duration, useRealTime, func}, t.Get(), Write([=](float rate) {
                 t->SetLocalEulerAngles({Lerp(start, to, rate), 0, 0});
               }));
}
Routine TweenUtils::RotateZ(Node t, float start, float to, float duration, bool useRealTime, Curve func) {
  return Timed({duration, useRealTime, func}, t.Get(), Write([=](float rate) {
                 t->SetLocalEulerAngles({0, 0, Lerp(start, to, rate)});
               }));
}
Routine TweenUtils::RotateY(Node t, float to, float duration, bool useRealTime, Curve func) {
  return Timed({duration, useRealTime, func}, t.Get(), [=]() -> Write {
    // The start is read once, but the other angles at every step, so they may be changed
    // meanwhile. The way is a plain interpolation and not the shortest turn: from 350 to 10 it
    // passes 180 at a rate of 0.5.
    return [=, start = t->LocalEulerAngles().y](float rate) {
      Vector3 angles = t->LocalEulerAngles();
      t->SetLocalEulerAngles({angles.x, Lerp(start, to, rate), angles.z});
    };
  });
}

Routine TweenUtils::Shake(Node transform, float angle, float duration, CheckHandler check, bool use_real_time,
                          Curve func) {
  // Registered before the first swing, so that a task stopped in mid-swing also leaves the target
  // upright.
  Task::SetLeave([transform] {
    if (transform) transform->SetLocalEulerAngles({});
  });
  // Swings from side to side; `from` is the side where the present swing began.
  Timing timing{duration, use_real_time, func};
  // With an angle of 10 the first swing goes from -10 to 10 and the next from 10 to -10. Each
  // takes the full duration, and the first step jumps straight to -10.
  float from = -angle, start = GetTimeNow(use_real_time);
  // The check is asked before each step, so a refusal at the very start means no swing at all.
  while (duration > 0 && transform && (!check || check())) {
    float passed = GetTimeNow(use_real_time) - start;
    transform->SetLocalEulerAngles({0, 0, Lerp(from, -from, timing.Rate(passed))});
    if (timing.IsOver(passed)) {
      from = -from;
      // Every swing counts its time anew; what the last step ran over is dropped.
      start = GetTimeNow(use_real_time);
    }
    co_yield nullptr;
  }
}

// ---- sizes ----

Routine TweenUtils::PlayScale(Node t, float from, float duration, Curve func) {
  return Timed({duration, false, func}, t.Get(), [=]() -> Write {
    // Stands in begin so that it is registered when the routine runs, not when it is merely made.
    LeaveAtFullSize(t);
    return [=](float rate) { t->SetLocalScale(Vector3{1, 1, 1} * Lerp(from, 1, rate)); };
  });
}
Routine TweenUtils::PlaySin(Node t, float value, float duration) {
  return Timed({duration, false, nullptr}, t.Get(), [=]() -> Write {
    LeaveAtFullSize(t);
    // Half a sine wave: with a value of 1.2 the scale is 1 at the start, 1.2 at a rate of 0.5 and
    // 1 again at the end.
    return [=](float rate) { t->SetLocalScale(Vector3{1, 1, 1} * Lerp(1, value, std::sin(rate * kPi))); };
  });
}

Routine TweenUtils::Scale(Node target, Vector2 scalefrom, Vector2 scaleto, float duration, bool useRealTime,
                          Curve func) {
  return Timed({duration, useRealTime, func}, target.Get(),
               Write([=](float rate) { target->SetLocalScale(Flat(Lerp(scalefrom, scaleto, rate))); }));
}
Routine TweenUtils::Scale(Node t, Vector3 dst, float duration, Curve func, bool use_real_time) {
  return Timed({duration, use_real_time, func}, t.Get(), [=]() -> Write {
    return [=, from = t->LocalScale()](float rate) { t->SetLocalScale(Lerp(from, dst, rate)); };
  });
}

Routine TweenUtils::ScaleY(Node t, float dst, float speed) {
  if (!t) co_return;
  // Read once and written whole at each step, so changes that others make to the scale meanwhile
  // are overwritten.
  Vector3 scale = t->LocalScale();
  while (t) {
    scale.y += Time::deltaTime * speed;
    // The sign of speed decides which side counts as arrived. From 1 to 2 at speed 4 with frames
    // of 0.1 s, y is 1.4, 1.8 and then 2, cut back from 2.2. If speed points away from dst, the
    // first step jumps there.
    bool isThere = speed > 0 ? scale.y >= dst : scale.y <= dst;
    if (isThere) scale.y = dst;
    t->SetLocalScale(scale);
    if (isThere) co_return;
    co_yield nullptr;
  }
}

// ---- several at once ----

Routine TweenUtils::ScaleAndMoveby(Rectangle target, Vector2 moveoffset, Vector2 scalefrom, float duration,
                                   bool useRealTime, Curve func) {
  return Timed({duration, useRealTime, func}, target.Get(), [=]() -> Write {
    // The present place is the goal, not the start. At (100, 0) with an offset of (0, -50), the
    // target jumps to (100, -50) and comes home.
    return [=, to = target->AnchoredPosition()](float rate) {
      // Without an offset the position is not written, so another movement may run beside this
      // one.
      if (moveoffset != Vector2{}) target->SetAnchoredPosition(Lerp(to + moveoffset, to, rate));
      target->SetLocalScale(Flat(Lerp(scalefrom, {1, 1}, rate)));
    };
  });
}

Routine TweenUtils::EffectInSameTime(Rectangle transform, SameEffectClass parma, float duration, bool use_real_time,
                                     Curve func) {
  return Timed({duration, use_real_time, func}, transform.Get(), [=]() -> Write {
    SameEffectClass way = parma;
    // Equal ends mean that the value stays. Both are set to what the target has now, so the writes
    // below need no special case. They still take place at each step and override other changes.
    if (way.start_scale == way.dest_scale) way.start_scale = way.dest_scale = transform->LocalScale().XY();
    if (way.start_pos == way.dest_pos) way.start_pos = way.dest_pos = transform->AnchoredPosition();
    Ref<CanvasGroup> group;
    // A group is added only when alpha really changes; otherwise the reference stays empty and the
    // write below is skipped.
    if (way.start_alpha != way.dest_alpha) group = &transform->Owner().GetOrAddComponent<CanvasGroup>();
    return [=](float rate) {
      transform->SetAnchoredPosition(Lerp(way.start_pos, way.dest_pos, rate));
      transform->SetLocalScale(Flat(Lerp(way.start_scale, way.dest_scale, rate)));
      if (group) group->alpha = Lerp(way.start_alpha, way.dest_alpha, rate);
    };
  });
}

// ---- values ----

bool TweenUtils::AddRate(float& rate, bool bAdd, float speed) {
  float step = Time::deltaTime * speed;
  rate += bAdd ? step : -step;
  // Reaching the limit exactly counts as arrived, and overshoot is cut off: 0.95 plus a step of
  // 0.1 becomes 1 and returns true.
  if (bAdd ? rate < 1 : rate > 0) return false;
  rate = bAdd ? 1.0f : 0.0f;
  return true;
}
// The sign becomes the direction; a speed of 0 counts as downwards.
bool TweenUtils::AddRate(float& rate, float speed) { return AddRate(rate, speed > 0, std::abs(speed)); }

bool TweenUtils::NearValue(float& value, float dst_value, float delta_time, float speed) {
  // The caller supplies the frame time, so either clock will do. Speed must not be negative, or
  // the value moves away from its goal. From 3 to 5 with steps of 1.5 it goes to 4.5, then to 5
  // instead of 6.
  float step = delta_time * speed;
  if (value == dst_value) return true;
  bool grows = dst_value > value;
  value += grows ? step : -step;
  if (grows ? value < dst_value : value > dst_value) return false;
  value = dst_value;
  return true;
}
