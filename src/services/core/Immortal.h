// An object that outlives every scene and restart. It runs routines that belong to no scene.
#pragma once

#include "engine/Routine.h"
#include "engine/SceneObject.h"

struct Immortal {
  // Hosts routines only.
  class CoroutinesHelper : public engine::Component {};

  static engine::SceneObject& Instance();
  template <class T>
  static T& Add() {
    return Instance().GetOrAddComponent<T>();
  }
  template <class T>
  static void Remove() {
    engine::Destroy(Instance().GetComponent<T>());
  }

  static engine::RoutineHandle StartCoroutine(engine::Routine routine);
  static void StopCoroutine(const engine::RoutineHandle& handle);
  // Timers run on the same component as other routines here, so StopAllTimer also stops downloads.
  static engine::RoutineHandle StartTimerCoroutine(engine::Routine routine) {
    return StartCoroutine(std::move(routine));
  }
  static void StopTimerCoroutine(const engine::RoutineHandle& handle) { StopCoroutine(handle); }
  static void StopAllTimer();
};
