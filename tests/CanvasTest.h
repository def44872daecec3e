// A canvas as large as the screen, with fingers on it.
#pragma once

#include <gtest/gtest.h>

#include "engine/Frame.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Tween.h"
#include "engine/Ui.h"

class CanvasTest : public testing::Test {
 protected:
  void SetUp() override {
    using namespace engine;
    // Steps left by an earlier test would otherwise run along with the four added below.
    frame::ClearSteps();
    frame::AddStep(frame::Step::Input, &Input::NextFrame);
    frame::AddStep(frame::Step::Pointer, &EventSystem::Process);
    frame::AddStep(frame::Step::Tweens, &StepTweens);
    frame::AddStep(frame::Step::Draw, &Canvas::UpdateAll);
    canvas = SceneObject::Create("canvas", nullptr, true);
    canvas->AddComponent<Canvas>()->referenceResolution = Screen::Size();
    // One frame runs the draw step, so the canvas has been updated once before the test body
    // starts.
    frame::Run(0.01f);
  }
  void TearDown() override {
    // The steps are still registered here, so one more frame carries the cancelled touches through
    // input and pointer handling before the shutdown.
    engine::Input::CancelTouches();
    engine::frame::Run(0.01f);
    engine::frame::Shutdown();
    engine::frame::ClearSteps();
  }

  engine::SceneObject* canvas = nullptr;
};
