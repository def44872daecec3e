/*
 * Measures whole engine frames for two scenes: sixteen animators that mix looping clips, and eight
 * solid boxes among two hundred triggers. Each benchmark registers the engine's types, adds the
 * one step it measures and builds its scene. A shared loop then times the frames, counts their
 * allocations, and shuts down and clears the steps for the next benchmark.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/Animator.h"
#include "engine/Collider.h"
#include "engine/Frame.h"
#include "engine/Rooms.h"

using namespace engine;

namespace {

void CountFrames(benchmark::State& state) {
  // Two seconds of game time pass first, so that what is allocated only at the start stays out of
  // the count.
  for (int i = 0; i < 100; ++i) frame::Run(0.02f);
  uint64_t before = allocations;
  for (auto _ : state) frame::Run(0.02f);
  state.counters["allocations"] = static_cast<double>(allocations - before);
  frame::Shutdown();
  frame::ClearSteps();
}

// The drivers of two races. Each one mixes two clips that turn ten nodes.
void Frame16Animators(benchmark::State& state) {
  RegisterEngineTypes();
  frame::AddStep(frame::Step::Animators, &Animator::StepAll);
  auto* controller = new AnimatorController;
  controller->parameters = {{"turn", AnimatorParameter::Float, 0.5f}};
  // With turn at 0.5, halfway between the clips' 0 and 1, neither clip drops out of the mix.
  controller->states = {{"Drive", "turn", {{new Clip, 0}, {new Clip, 1}}}};
  for (auto& motion : controller->states[0].clips) {
    motion.clip->loop = true;
    for (int i = 0; i < 10; ++i) {
      Curve curve = Curve::EaseInOut(0, 0, 1, static_cast<float>(i) * 9);
      motion.clip->tracks.push_back({std::to_string(i), "Transform", "localEulerAngles", {curve, curve, curve}});
    }
  }
  for (int i = 0; i < 16; ++i) {
    auto* driver = SceneObject::Create("driver");
    for (int k = 0; k < 10; ++k) SceneObject::Create(std::to_string(k), &driver->GetTransform());
    driver->AddComponent<Animator>()->controller = controller;
  }
  CountFrames(state);
}
BENCHMARK(Frame16Animators)->Unit(benchmark::kMicrosecond);

// Karts that drive among a course's triggers, with a physics step in each frame.
void Frame8BodiesAmong200Triggers(benchmark::State& state) {
  RegisterEngineTypes();
  frame::AddStep(frame::Step::Physics, &Collider::StepAll);
  auto place = [](int i, bool isTrigger) {
    auto* collider = SceneObject::Create("box")->AddComponent<BoxCollider>();
    collider->isTrigger = isTrigger;
    // Twenty to a row and 3 apart: box 23 is in column 3 of row 1, at x 9 and z 3.
    collider->GetTransform().SetPosition({static_cast<float>(i % 20) * 3, 0, static_cast<float>(i / 20) * 3});
  };
  for (int i = 0; i < 200; ++i) place(i, true);
  // Places 0, 23, 46 up to 161 are taken already, so each solid box starts right inside a trigger.
  for (int i = 0; i < 8; ++i) place(i * 23, false);
  CountFrames(state);
}
BENCHMARK(Frame8BodiesAmong200Triggers)->Unit(benchmark::kMicrosecond);

}  // namespace
