// Looking for a table with the local session, as scripts do it.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "core/App.h"
#include "engine/Frame.h"
#include "engine/Screen.h"
#include "platform/ARFunction.h"
#include "platform/LocalArSession.h"
#include "scripting/LuaManager.h"
#include "scripting/ScriptState.h"

using namespace engine;
using LuaSystem::LuaManager;

namespace {

// SetUp puts a fresh ARControl table into Lua, with the settings ARFunction works from and a
// script that counts what is found. A test then changes these settings, lets frames pass with
// Frames() and reads the count with Hits().
class ArTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  static void TearDownTestSuite() { frame::Shutdown(); }
  void SetUp() override {
    App::luaManager = &LuaManager::Instance();
    Run(R"lua(ARControl = {ARFPS = 60, NeedPause = true, NowHitType = 5, TouchX = -1, TouchY = -1, hits = 0}
      function ARControl.OnScanRdy(at, turn) ARControl.hits, ARControl.at = ARControl.hits + 1, at end)lua");
    camera = SceneObject::Create("Eye")->AddComponent<Camera>();
    LocalArSession::isSupported = true;
  }
  void TearDown() override {
    // NeedPause has to be true before OnCloseAR, or the session would run on into the next test.
    // Lua goes last, because closing still needs ARControl.
    Run("ARControl.NeedPause = true");
    while (!ArSession::Get().onFrame.Empty()) ARFunction::OnDelFrameEvent();
    ARFunction::OnCloseAR();
    App::luaManager = nullptr;
    LuaManager::DoDestroy();
    frame::Run(0.01f);
  }
  static Value Run(std::string_view source) { return App::luaManager->Lua()->Run(source, "=test"); }
  // The engine's frame comes first and ARFunction looks at its outcome afterwards. Each round is
  // 0.01 seconds long, so Frames(5) is 0.05 seconds.
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      frame::Run(0.01f);
      ARFunction::OnUpdate();
    }
  }
  static int Hits() { return Run("return ARControl.hits").To<int>(); }
  // Takes parts of the screen and hands the script whole pixels: 0.5 of a width of 1280 becomes
  // 640.
  static void Touch(float x, float y) {
    const Vector2 at = Screen::Size() * Vector2{x, y};
    Run("ARControl.TouchX, ARControl.TouchY = " + std::to_string(static_cast<int>(at.x)) + ", " +
        std::to_string(static_cast<int>(at.y)));
  }
  Ref<Camera> camera;
};

}  // namespace

TEST_F(ArTest, ATouchFindsTheFloorOnceItIsKnown) {
  ARFunction::OnInitAR(camera);
  Touch(0.5f, 0.5f);
  Frames(5);
  EXPECT_EQ(Hits(), 0) << "no points are known yet";
  EXPECT_NEAR(camera->GetTransform().LocalPosition().y, 1.2f * LocalArSession::kMetre, 0.1f);
  Frames(10);
  EXPECT_EQ(Hits(), 1) << "one touch, one place";
  EXPECT_NEAR(Run("return ARControl.at").To<Vector3>().Length(), 0, 0.1f) << "what lies in the middle of the picture";
  // The camera goes on following, and the next search finds the next place.
  ArViewer::Turn(90, 0);
  Frames(1);
  EXPECT_NEAR(camera->GetTransform().LocalEulerAngles().y, 90, 0.1f);
  Touch(0.5f, 0.99f);
  // The search had ended with the first hit, so it has to be asked for again. It then stays open
  // for as long as nothing is found, which is why the change of NowHitType below needs no new
  // call.
  ARFunction::OnAddFrameEvent();
  Frames(20);
  EXPECT_EQ(Hits(), 1) << "there the floor goes on beyond what was found";
  Run("ARControl.NowHitType = 4");
  Frames(2);
  EXPECT_EQ(Hits(), 2) << "the plane itself has no end";
  // The count goes up before the error, so a call that fails is counted too. Five frames may add
  // only one.
  Run("function ARControl.OnScanRdy() ARControl.hits = ARControl.hits + 1 error 'no course' end");
  ARFunction::OnAddFrameEvent();
  Frames(5);
  EXPECT_EQ(Hits(), 3) << "a script that fails is not called in every frame";
}

TEST_F(ArTest, ScriptsChooseWhatMayBeHit) {
  // The values 1 to 6 become single bits, 1 shifted by one less than the value: 3 gives 4 and 6
  // gives 32. What lies outside, here 0 and 7, is treated like 5 and gives 16.
  const int flags[][2] = {{1, 1}, {2, 2}, {3, 4}, {4, 8}, {5, 16}, {6, 32}, {0, 16}, {7, 16}};
  for (auto [wanted, flag] : flags) {
    Run("ARControl.NowHitType = " + std::to_string(wanted));
    EXPECT_EQ(ARFunction::GetHitResult(), flag) << wanted;
  }
}

TEST_F(ArTest, FramesComeForThoseWhoListenUntilTheSessionPauses) {
  ARFunction::OnInitAR(camera);
  ARFunction::OnAddFrameEvent();
  EXPECT_EQ(ArSession::Get().onFrame.Count(), 2u);
  ARFunction::OnDelFrameEvent();
  Frames(1);
  EXPECT_TRUE(ARFunction::sessionStarted);
  // Without NeedPause the session runs on, and is heard again at once.
  Run("ARControl.NeedPause = false");
  ARFunction::OnCloseAR();
  // The flag falls with the close even while the session runs on, and rises again with the next
  // frame that a listener hears.
  EXPECT_FALSE(ARFunction::sessionStarted);
  ARFunction::OnAddFrameEvent();
  Frames(1);
  EXPECT_TRUE(ARFunction::sessionStarted);
  Run("ARControl.NeedPause = true");
  ARFunction::StopAR();
  ARFunction::OnAddFrameEvent();
  Frames(1);
  EXPECT_FALSE(ARFunction::sessionStarted) << "a paused session has no frames";
}

TEST_F(ArTest, ADeviceWithoutTrackingShowsNothing) {
  // The flag is static and outlives this test. SetUp sets it back to true for the next one.
  LocalArSession::isSupported = false;
  EXPECT_FALSE(ARFunction::IsValid());
  ARFunction::OnInitAR(camera);
  Frames(20);
  EXPECT_FALSE(ARFunction::sessionStarted);
  EXPECT_EQ(ARFunction::GetARCamera(), camera.Get());
}
