// Brings the scene with the result of a race to life: who took part stands there in the order of the ranks, each under
// his name, and after a moment the view for this kind of race opens.
#pragma once

#include <string>
#include <vector>

#include "engine/Camera.h"
#include "engine/Records.h"
#include "setup/RzPlayerData.h"

class KartExhibit;
class UIManager;

// A line of the ranking.
struct ResultRacer {
  std::string name;
  RzPlayerData data;
  int team = -1;   // -1: the race has no teams
  float time = 0;  // seconds; 0: not known
  bool isSelf = false;
  int Driver() const { return data.charId; }
  bool IsKnown() const { return isSelf || !name.empty(); }  // ranks of those who have left may be empty
};

class GameResultManager : public engine::Component {
 public:
  float delayTime = 1;  // seconds until the view opens; 0: there is none
  engine::Ref<engine::Camera> sceneCam;
  std::vector<engine::Ref<KartExhibit>> rankKartShow;  // the winner's place first
  engine::Records<ResultRacer> racers;                 // the winner first

  void Start() override;
  void Update() override;

 private:
  void ShowRacers();
  std::vector<engine::Vector3> HeadPositions() const;
  void OpenView();

  engine::Ref<UIManager> inGameUI_;
  float delayTimer_ = 0;
  bool hasNames_ = false;
};
