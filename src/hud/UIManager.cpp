#include "hud/UIManager.h"

#include "engine/Time.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"

void UIManager::OnRankConfirmClick(engine::SceneObject*) { MainGameManager::Instance().ChangeToStartScene(); }

void UIManager::OnQuit(bool) {
  engine::Time::timeScale = 1;
  LuaSystem::GhostBattle::OnQuit();
  MainGameManager::Instance().ChangeToStartScene();
}

static void DescribeHud() {
  engine::Describe<AnimatorManager>("AnimatorManager", "Component");
  engine::Describe<UIManager>("UIManager", "Component");
}
static const engine::Description hudTypes(&DescribeHud);
