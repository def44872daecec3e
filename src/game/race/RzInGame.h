// The steps that lead into a race and out of it, the same for every kind of race. A kind adds its own rules in
// AddRacers, and drives the race in OnUpdate.
#pragma once

#include "race/RzGameState.h"
#include "setup/RzWorldData.h"

class RzInGame : public RzGameState {
 public:
  void OnEnter(RzGameStateEnum prev) override;
  void OnExit(RzGameStateEnum next) override;
  // The introduction of the course ends, and the race begins.
  void OnSkipTrackIntro() override;
  virtual void LoadSoundBanks();
  virtual void UnloadSoundBanks();

 protected:
  static constexpr float kStep = 1.0f / 60;  // seconds of the race that the simulation takes at once
  struct Extras {
    bool hasNameTag = true, isDecorated = true;  // decorations change how a kart drives
  };

  explicit RzInGame(const char* name) : name_(name) { gs_ = RzGameStateEnum::GS_InGame; }

  // ---- the steps of OnEnter, in their order ----
  // The world as the set-up describes it, still without karts.
  RzWorldData Begin();
  // Rules that differ from the set-up's, and a kart for everybody in Racers().
  virtual void AddRacers(RzWorldData& world);
  void CreateWorld(RzWorldData& world);
  void ShowWorld();
  // Shows the course until OnSkipTrackIntro is called.
  virtual void IntroduceCourse();

  // His kart, in the simulation and on the screen.
  void AddPlayerData(RzWorldData& world, RzPlayerData& racer, const Extras& extras);
  virtual void ShowControls();
  // Called while the race runs: a ghost appears a little later than the karts.
  void CountDownToGhost(float seconds);

 private:
  const char* name_;  // for the log
  std::string music_;
  float ghost_show_timer_ = 0;
};
