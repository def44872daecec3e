// Movements that time themselves, as routines for the game's scheduler: Task::Run(TweenUtils::MovePos(...)). A way
// without a curve is even. One ends when its time is up, or when its target is gone.
#pragma once

#include <functional>

#include "core/Easing.h"
#include "engine/Routine.h"
#include "engine/Ui.h"

struct TweenUtils {
  using Routine = engine::Routine;
  using Vector2 = engine::Vector2;
  using Vector3 = engine::Vector3;
  using Node = engine::Ref<engine::Transform>;
  using Rectangle = engine::Ref<engine::RectTransform>;
  using Looks = engine::Ref<engine::Graphic>;
  using Curve = easing::EaseFunc;
  using CheckHandler = std::function<bool()>;

  // ---- the shared clock and progress ----
  // Seconds, of the game or of the player's watch.
  static float GetTimeNow(bool useRealTime);
  static float GetRate(float time_start, bool useRealTime, float duration, const Curve& func);

  // ---- looks ----
  // Blinks for ever.
  static Routine FlashCanvasRender(Looks cr, float duration);
  static Routine ChangeAlpha(Looks cr, float alpha1, float alpha2, float duration, bool use_real_time, Curve func);

  // ---- places ----
  static Routine MovePos(Rectangle rt, Vector2 dst_pos, float duration, bool useRealTime, Curve func);
  static Routine EffectMovePos(Node transform, Vector3 start_pos, Vector3 dst_pos, float duration, bool use_real_time,
                               Curve func);
  static Routine MoveOffset(Node t, Vector3 offset, float duration, Curve func, bool use_real_time);

  // ---- turns, in degrees ----
  static Routine RotateX(Node t, float start, float to, float duration, bool useRealTime, Curve func);
  static Routine RotateY(Node t, float to, float duration, bool useRealTime, Curve func);
  static Routine RotateZ(Node t, float start, float to, float duration, bool useRealTime, Curve func);
  // To and fro as long as `check` says so; without it until the task is stopped. Ends upright.
  static Routine Shake(Node transform, float angle, float duration, CheckHandler check, bool use_real_time, Curve func);

  // ---- sizes ----
  // Both end at the object's full size, also when they are stopped.
  static Routine PlayScale(Node t, float from, float duration, Curve func);
  static Routine PlaySin(Node t, float value, float duration);
  static Routine Scale(Node target, Vector2 scalefrom, Vector2 scaleto, float duration, bool useRealTime, Curve func);
  static Routine Scale(Node t, Vector3 dst, float duration, Curve func, bool use_real_time);
  static Routine ScaleY(Node t, float dst, float speed);

  // ---- several at once ----
  static Routine ScaleAndMoveby(Rectangle target, Vector2 moveoffset, Vector2 scalefrom, float duration,
                                bool useRealTime, Curve func);
  // A value whose begin and end are equal is not changed.
  struct SameEffectClass {
    float start_alpha = 1, dest_alpha = 1;
    Vector2 start_scale{1, 1}, dest_scale{1, 1};
    Vector2 start_pos, dest_pos;
  };
  static Routine EffectInSameTime(Rectangle transform, SameEffectClass parma, float duration, bool use_real_time,
                                  Curve func);

  // ---- values moved on by one frame; true when they have arrived ----
  static bool AddRate(float& rate, bool bAdd, float speed);
  static bool AddRate(float& rate, float speed);
  static bool NearValue(float& value, float dst_value, float delta_time, float speed);

  // These have no effect.
  static void PlayPress(engine::Object*) {}
  static void Pingpong(engine::SceneObject*, float, float) {}
};
