/*
 * Creates one persistent object on first use, and again if the reference has become empty, and
 * passes routines to a helper component fetched on demand.
 */
#include "core/Immortal.h"

using namespace engine;

SceneObject& Immortal::Instance() {
  static Ref<SceneObject> instance;
  if (!instance) {
    instance = SceneObject::Create("_Immortal_");
    Persist(*instance);
  }
  return *instance;
}

RoutineHandle Immortal::StartCoroutine(Routine routine) {
  return Add<CoroutinesHelper>().StartRoutine(std::move(routine));
}
void Immortal::StopCoroutine(const RoutineHandle& handle) { Add<CoroutinesHelper>().StopRoutine(handle); }
void Immortal::StopAllTimer() { Add<CoroutinesHelper>().StopAllRoutines(); }
