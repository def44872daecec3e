#include "menu/UILogin.h"

#include "core/App.h"
#include "core/Log.h"
#include "engine/Preferences.h"
#include "engine/Types.h"
#include "race/RzData.h"
#include "scripting/SoundManager.h"
#include "ui/EventTriggerListener.h"
#include "ui/UguiManager.h"

using namespace engine;

static Transform* UiRoot() { return App::uiManager ? App::uiManager->UIRoot() : nullptr; }

void UILoginView::InitView() {
  Transform* root = UiRoot();
  auto onClick = [&](const char* path, void (UILoginView::*method)()) -> SceneObject* {
    Transform* button = root ? root->Find(path) : nullptr;
    if (!button) return nullptr;
    mygui::EventTriggerListener::Get(&button->Owner(), true)->onClick = [self = Ref(this), method](SceneObject*) {
      (self.Get()->*method)();
    };
    return &button->Owner();
  };
  onClick("UI_Start/CoverImage", &UILoginView::OnClickStartBtn);
  _loginBtn = onClick("UI_Login/LoginBtn", &UILoginView::OnClickLoginBtn);
  onClick("UI_Login/Button", &UILoginView::OnClickTest);
  auto field = [&](const char* path) {
    Transform* found = root ? root->Find(path) : nullptr;
    return found ? found->GetComponent<InputField>() : nullptr;
  };
  _userName = field("UI_Login/NamePanel/Input");
  _password = field("UI_Login/KeyPanel/Input");
  if (std::string name = Preferences::GetString("UserName"); _userName && !name.empty()) _userName->SetText(name);
}

void UILoginView::OnClickStartBtn() {
  Transform* root = UiRoot();
  if (Transform* cover = root ? root->Find("UI_Start") : nullptr) cover->Owner().SetActive(false);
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
