// Messages over the race, and the state of the network.
#pragma once

#include <array>

#include "engine/Text.h"
#include "hud/UIManager.h"

// A message with a button, without one, or one that a touch on its background closes.
class TipViewCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> modal1, modal2, modal3, btnOk, modal3Back;
  engine::Ref<engine::Text> modal1Text, modal2Text, modal3Text;
  void ShowTipView(int type, const std::string& msg, UIManager::VoidDelegate onOk);
  void SetMsg(const std::string& msg);
  // What a player expects of the escape key: as if he had pressed its button. A message without one stays.
  void Answer();
  void MessageBox(const std::string& msg, std::function<void()> onOK);
  void OnClick();              // the button
  void CommonClickCallback();  // the background
  void Awake() override;

 private:
  engine::Connection ok_, back_;
  std::function<void()> onOkAct;
};

class WifiPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> WifiLevel1, WifiLevel2, WifiLevel3;  // good to poor
  void SetEnable(bool enable);
  void SetPing(int64_t p);

 private:
  bool isShow = true;
};

// A ring of lights that runs while the network is weak.
class WifiAnimeCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> normalWifi, weakWifi, wifiPanel;
  float highlightTime = 0.3f, minAlpha = 0.2f;
  void SetWifiStatus(bool isWeak);
  void Start() override;
  void Update() override;

 private:
  std::array<engine::Ref<engine::Image>, 8> weakWifiCell;
  bool isWeak = false;
  size_t highlightIdx = 0;
  float timer = 0, alphaGap = 0.05f;
};

// The needle of a speedometer.
class QevHUD : public engine::Component {
 public:
  engine::Ref<engine::Transform> pointer;
  float topSpeed = 50, min_rot = 92.98f, max_rot = -94.55f;
};
