// What all races have in common that one device runs alone: a world that is described once, stepped at a fixed rate,
// and shown after every batch of steps.
#pragma once

#include "race/RzGameState.h"
#include "race/RzWorldData.h"

class RzLocalGame : public RzInGame {
 public:
  void OnExit(RzGameStateEnum next) override;
  void OnUpdate(float dt) override;
  void OnInput(uint32_t input) override;
  void PauseGame() { isPauseGame = true; }
  void ResumeGame() { isPauseGame = false; }

 protected:
  static constexpr float kStep = 1.0f / 60;
  struct Seat {
    int playerIdx = 0, startPos = -1;
    bool isMain = false, isGhost = false, hasNameTag = true, isDecorated = true;
  };

  explicit RzLocalGame(const char* name) : name_(name) {}

  // In this order: the rules out of the set-up, each racer, the course and the world itself, its first picture.
  RzWorldData Begin();
  void AddKart(RzWorldData& world, const RzPlayerData& racer, const Seat& seat);
  void CreateWorld(RzWorldData& world);
  void ShowWorld();
  // Ahead of the race the course is shown, when there is time for it.
  void BeginIntro();
  // False while the introduction lasts, or the race is paused.
  bool IsRunning(float dt);
  void ShowControls(bool isStory = false);

  float trackIntroTime = 0;  // seconds left
  float update_timer = 0;    // seconds that the simulation owes
  bool isPauseGame = false;

 private:
  const char* name_;
};
