// A component that switches objects on shortly before a piece of the road breaks, and a panel with a kart's values for
// developers.
#pragma once

#include <optional>

#include "engine/Text.h"

class Rondel;
struct RzPlayerData;

class DelayEnableSomething : public engine::Component {
 public:
  float timeDelay = 0;  // seconds before the road breaks
  engine::Ref<engine::Component> obj;
  void Start() override;
  void Update() override;

 private:
  std::optional<float> timer;  // none: the road never breaks
  float timerToHide = 0;
  bool isEnable = false;
};

class DebugPanel : public engine::Component {
 public:
  // Texts below it have the names of the values they show.
  void RefreshKartData(const RzPlayerData& player);
  void UpdateInGameData(const Rondel* kart);

 private:
  void Show(const char* name, const std::string& value);
};
