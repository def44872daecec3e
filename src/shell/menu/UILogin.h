// The login of older menus: a cover, then a name and a key.
#pragma once

#include <string>

#include "core/Modules.h"
#include "engine/Widgets.h"

class UILoginView : public engine::Component {
 public:
  void InitView();
  void OnClickStartBtn();
  void OnClickLoginBtn();
  void OnClickTest();
  bool isTest() const { return _isTest; }

 private:
  engine::Ref<engine::SceneObject> _loginBtn;
  engine::Ref<engine::InputField> _userName, _password;
  bool _isTest = false;
};

class UILoginControl : public Control {
 public:
  UILoginControl() : Control("UILoginControl") {}
  // The key is kept in memory alone: this device has no secure store for it.
  struct UILoginModel : Model {
    explicit UILoginModel(UILoginControl* owner) : Model("UILoginModel"), control(owner) {}
    UILoginControl* control;
    std::string UserName, Key;
  } model{this};
  engine::Ref<UILoginView> loginView;
  void LoginServer(const std::string& userName, const std::string& key);
  void OnEnterMainUI();
  void OnConnectToLoginServer() {}
};

class UILoop : public engine::Component {};
