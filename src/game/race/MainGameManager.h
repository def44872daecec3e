// What the player chose for driving, the lap times of the race, and the races that start without a menu's choice.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Texture.h"
#include "engine/Widgets.h"
#include "setup/RzSingleGameData.h"

struct RzTrackUnitCfg;

class MainGameManager {
 public:
  static MainGameManager& Instance();

  // ---- settings; they are stored at once ----
  int GameCtrlSelect() const { return gameCtrlSelect; }  // layout of the touch controls
  void SetGameCtrlSelect(int layout);
  int DriverAssist() const { return driverAssist; }  // 1: on, 0: off
  void SetDriverAssist(int on);
  int ToolPos() const { return toolPos; }  // where the item button is
  void SetToolPos(int position);

  // ---- lap times in seconds, by racer; the last one is that of the lap being driven ----
  void RecordSingleLapScore(int idx, float useTime, int lap);
  void RecordSingleLapScore(int idx, float useTime) {}  // which lap is not known
  void UpdateAllLapTime(int idx, int cur_lap, float race_time);
  float GetPlayerFinishTime(int idx) const;
  void ResetLastGameScore();
  void RecordScore(int idx);
  void setIndexSeed(int index) { allIndex = std::max(allIndex, index); }
  const std::map<int, std::vector<float>>& LastGameScore() const { return lastGameScore; }
  float AllLapTime() const { return allLapTime; }    // of the local kart
  float BestLapTime() const { return bestLapTime; }  // of its finished laps; 0 before there is one
  float AllTime() const { return allTime; }          // milliseconds of the racer recorded last
  int AllIndex() const { return allIndex; }
  bool TrackFinish() const { return trackFinish; }

  // ---- races; all of them throw when their course is missing, and the game stays where it is ----
  // Clears the lap times.
  void StartGame();
  void ChangeToGameScene(int sceneId = 0);  // the set-up names the course
  void StartLicenceExam_SpeedNitro(const RzSectionUnitCfg& exam);
  void StartLicenceExam_UseTool(const RzSectionUnitCfg& exam);
  void StartNewPlayerScene(const RzTutorialOpponent& opponent);
  void StartNewPlayerScene_ToolMode(const RzTutorialOpponent& opponent);
  void StartRegisterTutorial(int kartId, int wheelId, int charId, const RzTutorialOpponent& opponent);
  // There are no such lessons.
  void StartSecondNewPlayerScene() {}
  void StartNewPlayerScene_V2() {}
  // Throws when there is none. To be called before a set-up changes, so that a race that runs can go on.
  static std::shared_ptr<RzTrackUnitCfg> KnownCourse(int16_t trackId);
  // The road to every race: settles who races, loads the course, and enters the race.
  static void LoadRace();
  // Loads the menu.
  void ChangeToStartScene();
  // Ends a race and loads the menu.
  void FinishInGameToMenu();

  // ---- for the menus ----
  // The sprite `name` at a path of the packaged resources, or below it. Each is looked for once, even if it's missing.
  engine::Sprite* GetSpriteByName(const std::string& resourceName, const std::string& name);
  void updateKart3DZPos(float z);
  void InuptChangeName(const engine::InputField& field) { playerName = field.GetText(); }
  void HideHighLight();
  std::string playerName = "player1";
  engine::Ref<engine::Component> highLightElement;  // the chosen line of a result list

  // Values that menus and HUD hand to each other.
  int lapCount = 0;
  int16_t trackId = 0;
  uint32_t sectionId = 0;
  bool isRepeatTutourial = false;
  int MapId = 0, ComCount = 1, PlayerId = 1, KartId = 0, GhostRoleId = 0, SelectGhostIndex = 0;
  int64_t GhostScore = 0;
  std::string MapName, GhostFileName;
  engine::Ref<engine::SceneObject> SelectPrefab;
  engine::Bytes GhostReplay;
  bool HasItems = false, OpenGhost = false, GameFinish = false, Stop3dRotate = false;
  float Kart3DRotateSpeed = 0;
  float kart3DZPos = 0;  // how far the showroom's kart is away

 private:
  MainGameManager();
  struct Lesson;
  RzSingleGameData& BeginLesson(const Lesson& lesson);
  void StartExam(const Lesson& lesson, const RzSectionUnitCfg& exam);

  int gameCtrlSelect = 1, driverAssist = 0, toolPos = 0;
  std::map<int, std::vector<float>> lastGameScore;
  float allLapTime = 0, bestLapTime = 0, allTime = 0;
  int allIndex = 0;
  bool trackFinish = false;
  std::map<std::string, engine::Ref<engine::Sprite>> alreadyLoadSprite;
};
