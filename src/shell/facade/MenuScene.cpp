// Opens the menu's scene for scripts and races.
#include "core/App.h"
#include "core/Immortal.h"
#include "core/Modules.h"
#include "race/LoadingPercent.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "resource/SceneAsyncLoader.h"
#include "scripting/LuaUtil.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "showroom/UI3DControl.h"
#include "ui/UIHelper.h"
#include "ui/UguiManager.h"

using namespace engine;
using LuaSystem::LuaUtil;

namespace mygui {

void UguiManager::OnSet3DShowDefaultPos() {
  if (MM::Get().MagicShow) MM::Get().MagicShow->OnSet3DShowDefaultPos();
}

// Waits while the menu's scene is loading anyway. Does nothing if a race was asked for in the meantime.
static Routine AfterLoading(std::function<void()> onReady) {
  while (RzGame::Instance()->GetCurGameState() == RzGameStateEnum::GS_Loading) co_yield nullptr;
  if (RzGame::Instance()->GetCurGameState() == RzGameStateEnum::GS_Menu) onReady();
}

// Takes one of two ways. During a race or a loading it only asks for the change to the menu and
// returns, and AfterLoading calls onReady later. In other states it loads the scene "Game" itself
// and does the menu's setup in the callback.
void UguiManager::OpenGameScene(std::function<void()> onReady) {
  const RzGameStateEnum state = RzGame::Instance()->GetCurGameState();
  // A race would go on over the menu.
  if (state == RzGameStateEnum::GS_Loading || state == RzGameStateEnum::GS_InGame) {
    // If the loading under way already leads to the menu, asking again is needless.
    if (RzData::Instance().loadingData.nextState != RzGameStateEnum::GS_Menu)
      MainGameManager::Instance().ChangeToStartScene();
    // An empty onReady starts no coroutine, since nothing would be left to do after the wait.
    if (onReady) Immortal::StartCoroutine(AfterLoading(std::move(onReady)));
    return;
  }
  if (_root) UIHelper::Active(&_root->Owner(), true);
  UIHelper::Active(_commonBack, true, "UIBackCamera");
  // onReady is moved into the callback because the callback may run after this function has
  // returned.
  SceneAsyncLoader::LoadScene("Game", [onReady = std::move(onReady)] {
    // The order matters to callers: the 3D show is set up first, then the scripts hear of the
    // scene, and onReady comes last, when both are done.
    if (MM::Get().MagicShow) MM::Get().MagicShow->OnGameSceneInit();
    LuaUtil::CallMethod("Game", "OnGameSceneReady");
    App::soundManager->ChangeMusic("Play_BGM_Hall");
    if (onReady) onReady();
  });
}

void UguiManager::OnTestInit() {
  LuaUtil::CallMethod("Game", "OnInitMain");
  RzData::Instance().menuData.InitTestData();
  App::soundManager->PlayMenuMainMusic("Play_BGM_Hall");
}

// Without the loading root, its child "LoadingView" or the LoadingPercent on it, nothing happens
// and func is dropped.
void UguiManager::SetupLoading(bool isTrigger, Function func, bool isToMenu) {
  Transform* view = _loadingRoot ? _loadingRoot->Find("LoadingView") : nullptr;
  if (auto* percent = view ? view->Owner().GetComponent<LoadingPercent>() : nullptr)
    percent->OnInit(isTrigger, func, isToMenu);
}

}  // namespace mygui
