#include "menu/UILogin.h"

#include "core/App.h"
#include "core/Log.h"
#include "engine/Preferences.h"
#include "engine/Types.h"
#include "scripting/LuaUtil.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "ui/EventTriggerListener.h"
#include "ui/UguiManager.h"

using namespace engine;
using LuaSystem::LuaUtil;

static SceneObject* UiRoot() {
  Transform* root = App::uiManager ? App::uiManager->UIRoot() : nullptr;
  return root ? &root->Owner() : nullptr;
}

void UILoginView::InitView() {
  SceneObject* root = UiRoot();
  auto onClick = [&](const char* path, void (UILoginView::*method)()) -> SceneObject* {
    SceneObject* button = LuaUtil::Child(root, path);
    if (!button) return nullptr;
    mygui::EventTriggerListener::Get(button, true)->onClick = [self = Ref(this), method](SceneObject*) {
      (*self.*method)();
    };
    return button;
  };
  onClick("UI_Start/CoverImage", &UILoginView::OnClickStartBtn);
  _loginBtn = onClick("UI_Login/LoginBtn", &UILoginView::OnClickLoginBtn);
  onClick("UI_Login/Button", &UILoginView::OnClickTest);
  _userName = LuaUtil::Get<InputField>(root, "UI_Login/NamePanel/Input");
  _password = LuaUtil::Get<InputField>(root, "UI_Login/KeyPanel/Input");
  if (std::string name = Preferences::GetString("UserName"); _userName && !name.empty()) _userName->SetText(name);
}

void UILoginView::OnClickStartBtn() {
  if (SceneObject* cover = LuaUtil::Child(UiRoot(), "UI_Start")) cover->SetActive(false);
  if (App::uiManager) App::uiManager->ShowPanels("Login", true);
}

void UILoginView::OnClickTest() {
  _isTest = true;
  RzData::Instance().menuData.InitTestData();
  if (App::soundManager) App::soundManager->PlayMenuMainMusic("Play_BGM_Hall");
}

void UILoginView::OnClickLoginBtn() {
  bool isMissing =
      (_userName && _userName->GetText() == "请输入用户名") || (_password && _password->GetText() == "Please");
  if (!_isTest && isMissing) Log::LogInfo("没有输入用户名或者密码");
}

void UILoginControl::LoginServer(const std::string& userName, const std::string& key) {
  model.UserName = userName, model.Key = key;
}

void UILoginControl::OnEnterMainUI() {
  Preferences::SetString("UserName", model.UserName);
  Preferences::Save();
  Log::LogInfo("创建角色成功");
}

static void DescribeLogin() {
  Describe<UILoginView>("UILoginView", "Component");
  Describe<UILoop>("UILoop", "Component");
}
static const engine::Description login(&DescribeLogin);
