// Scenes that are no races, and the module that knows how each kind behaves.
#include <gtest/gtest.h>

#include "core/Modules.h"
#include "race/ISceneBehavior.h"
#include "race/SceneControl.h"

namespace {

// Only the two ways of leaving write into told, so the string shows their order.
struct Behavior : ISceneBehavior {
  std::string told;
  void EnterBehavior() override {}
  void LeaveBehavior() override { told += "left "; }
  void InitScene() override {}
  void EnterScene() override {}
  void Update() override {}
  void LeaveScene() override { told += "scene "; }
  void CollectDepends(SceneResPack&) override {}
  int GetDefaultChatChannel() override { return 0; }
  bool CanPlayOffline() override { return true; }
  void ScenarioEndGame(bool) override {}
  void ScenarioShowRewards() override {}
  void ScenarioOnGameEvent(const std::string&) override {}
};

// _LeaveBehaviour is given the behaviour that comes next. With no current one it tells nobody. If
// the next is the same, only the scene is left, hence the first "scene". If it differs, the scene
// is left, then the behaviour, and then the event is raised, which gives "scene left told".
TEST(SceneKindsTest, ABehaviourStaysForTheNextSceneOfItsKind) {
  SceneControl& scenes = *MM::Get().scene;
  auto usual = std::make_shared<Behavior>(), town = std::make_shared<Behavior>();
  scenes.SetDefaultBehavior(usual);
  scenes.RegisterBehavior(3, town);
  // A kind that is taken keeps its behaviour, as the next line checks. Kinds without one get the
  // default.
  EXPECT_ANY_THROW(scenes.RegisterBehavior(3, usual));
  EXPECT_EQ(scenes.GetBehaviour(3), town.get());
  EXPECT_EQ(scenes.GetBehaviour(4), usual.get());

  auto watch = scenes.LeaveBehvaiourEvent.Connect(
      [&](ISceneBehavior& left) { town->told += &left == town.get() ? "told" : "?"; });
  scenes._LeaveBehaviour(town.get());  // nobody is there yet
  scenes._cur_behavior = town;
  scenes._LeaveBehaviour(town.get());
  EXPECT_EQ(scenes.CurrentBehavior(), town.get());
  scenes._LeaveBehaviour(usual.get());
  EXPECT_EQ(town->told, "scene scene left told");
  EXPECT_EQ(scenes.CurrentBehavior(), usual.get());
}

}  // namespace
