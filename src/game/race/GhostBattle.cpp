/*
 * Fills the set-up that Race() returns for stages, exams, AR races, ghosts and replays, and starts
 * the loading. `type` and `mapId` are shared by the starts and must be set before StartGame,
 * because it and SetUpFromFile choose their way by them. StartCovered puts the loading screen over
 * a start and undoes the set-up when it throws. When a race is over, OnBattleEnd gives its first
 * result to the handler a script has left, and DescribeGhostBattle makes the functions known to
 * scripts.
 */
#include "race/GhostBattle.h"

#include "config/ConfigHelper.h"
#include "core/App.h"
#include "core/Log.h"
#include "core/ScriptCall.h"
#include "engine/Files.h"
#include "engine/Types.h"
#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzLWorld.h"
#include "race/SceneControl.h"
#include "resource/FileDownload.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"
#include "ui/UguiManager.h"

using engine::Function;
using engine::Value;
using enum RzInGameType;

namespace LuaSystem {

namespace {

RzPlayerData LocalPlayer() {
  RzPlayerData player;
  // In RzLanGame::AddRacers the same -1 stands for the last slot.
  player.inGamePos = -1;
  player.LoadSelfFromLua();
  return player;
}

void ShowLoading(bool show) {
  constexpr bool kEntersRace = true;  // which the request does not say yet
  // Without a UI manager nothing is shown, and the start goes on all the same.
  if (App::uiManager) App::uiManager->ShowLoading(show, kEntersRace, nullptr, false);
}

}  // namespace

// Recordings from elsewhere are copied to this file, and races are started from it.
const std::string& GhostBattle::ghost_save_file_name() {
  // Put together once, on the first call, which is why a reference can be returned.
  static const std::string path = engine::files::PersistentFolder() + "/ghost.bytes";
  return path;
}

// ---- what all starts have in common ----

// Who waits for the end of a race that did not begin must not be told of the next one's. One that runs keeps its own.
void GhostBattle::OnNoRace() {
  const RzGameStateEnum state = RzGame::Instance()->GetCurGameState();
  if (state != RzGameStateEnum::GS_Loading && state != RzGameStateEnum::GS_InGame) OnQuit();
}

// When no race comes of `start`, the loading screen is taken away again. When it throws, the set-up is restored as
// well, so that a race that runs goes on.
void GhostBattle::StartCovered(const std::function<void()>& start) {
  // A full copy and not a reference, because `start` usually resets the set-up in place.
  RzInGameData running = Race();
  ShowLoading(true);
  try {
    start();
  } catch (...) {
    // Put back before OnNoRace and the rethrow, so that whoever is told of the failure already
    // finds the old race.
    Race() = std::move(running);
    ShowLoading(false);
    OnNoRace();
    throw;
  }
  // GS_Loading means the loading has begun and the screen is still needed. A start that merely
  // returned, as for a replay without a usable file, ends up here as well.
  if (RzGame::Instance()->GetCurGameState() != RzGameStateEnum::GS_Loading) ShowLoading(false);
}

void GhostBattle::StartGame(const std::string& file, const std::string& ghostName) {
  MainGameManager::Instance().ResetLastGameScore();
  // For a single race the caller has already filled in the rest. Neither `file` nor `ghostName` is
  // read then.
  if (type == IGT_Single)
    Race().singleGameData.player = LocalPlayer();
  else if (!SetUpFromFile(file, ghostName))
    return;
  MainGameManager::LoadRace();
}

// False when a replay was asked for, and the file holds none.
bool GhostBattle::SetUpFromFile(const std::string& file, const std::string& ghostName) {
  RzInGameData& race = Race();
  RzReplayData& recording = race.replayData;
  // Copied before the reset, for the replay that has to be refused further down. StartCovered
  // restores its own copy only after an exception, and a refusal is none.
  RzInGameData running = race;
  race.Reset();
  try {
    RzUtility::LoadReplayFile(file, race, ghostName);
  } catch (const std::exception& problem) {
    Log::LogError("{0} counts as missing: {1}", file, problem.what());
    // An unreadable file is no reason to throw: -1 marks it, and the checks below decide by `type`
    // what that means.
    recording.play_version = -1;
  }
  // A recording of another version counts as not loaded, too. A ghost race then simply starts
  // without its ghost, while a replay is refused.
  bool isLoaded = recording.play_version == CUR_REPLAY_VERSION;
  // The first drive on a course has no ghost yet.
  bool isExpected = type != IGT_Ghost || engine::files::Exists(file);
  if (recording.play_version == -1 && isExpected) Log::LogError("Ghost文件:{0} 存在问题", file);
  // A replay is nothing without its recording. The old set-up returns, the screen is cleared, and
  // those who wait are told before the script's error handler runs. The false keeps StartGame from
  // loading.
  if (type == IGT_Replay && !isLoaded) {
    race = std::move(running);
    ShowLoading(false);
    OnNoRace();
    if (OnGhostFileError) OnGhostFileError();
    return false;
  }
  // When the set-up names no known course, for instance because there is no ghost yet, the one the
  // caller asked for is taken.
  if (!ConfigHelper::GetTrackById(race.trackId)) race.trackId = mapId;
  if (type == IGT_Replay) {
    // The recorded kind of race is saved before the next line overwrites it with IGT_Replay.
    race.replayGameData.inGameType = race.inGameType;
    race.inGameType = IGT_Replay;
    race.singleGameData.AIOnly = false;
    recording.play_mode = RzReplayMode::RM_Replay;
    return true;
  }

  // PrepareGhostData runs only for a recording of the current version, as && stops at the first
  // false.
  bool hasGhost = isLoaded && RzUtility::PrepareGhostData(race);
  recording.play_mode = hasGhost ? RzReplayMode::RM_Ghost : RzReplayMode::RM_None;
  race.inGameType = type;
  if (type == IGT_Ghost) {
    race.ghostGameData.player = LocalPlayer();
    race.inGameMode = RzInGameMode::IGM_Speed;
    recording.record_mode = RzRecordMode::Own;
    return true;
  }
  // Replays and ghost races have returned by now, and StartGame sends no single race here. What is
  // left is driven on a battle server, with or without a ghost, and needs its address and the
  // player's id.
  RzWanGameData& match = race.wangameData;
  if (hasGhost)
    race.ghostGameData.player = LocalPlayer();
  else
    match.allPlayers.push_back(LocalPlayer());
  match.localPlayerIdx = 0;
  match.server_ip = server_ip;
  match.port = server_port;
  match.target_battle_id = server_battle_id;
  match.local_player_uid = LuaValue::GetULongData("RzLuaData.int64UserID");
  return true;
}

// ---- against a recording, or the recording itself ----

void GhostBattle::DownloadGhostFile(const std::string& ghostFileName, Downloaded callback) {
  auto download = FileDownload::MakeKS3DownloadNoneCDN(ghostFileName, ghost_save_file_name());
  download->SetEvent({}, std::move(callback));
  download->Do();
}

void GhostBattle::StartDownloaded(RzInGameType kind, const Value& baseInfor, const std::string& ghostName,
                                  Function func) {
  // While a download runs, a further request is dropped without a call of its `func`, since both
  // would write to the same file.
  if (is_download_file) return;
  // Read now, because the callback runs later and works on its own copies.
  const auto course = LuaValue::To<int16_t>(baseInfor["tackId"]);
  const auto file = LuaValue::To<std::string>(baseInfor["ghostFileName"]);
  // Set before the download starts. If it finished at once and the flag were set afterwards, the
  // flag would stay true and block later requests.
  is_download_file = true;
  DownloadGhostFile(file, [=, func = std::move(func)](FileDownload::Handle download) {
    is_download_file = false;
    if (!download->IsSuccess) OnNoRace();
    // True says that the file has arrived, not that the race begins: the start comes after this
    // call and may still fail.
    CallScript(func, download->IsSuccess);
    if (!download->IsSuccess) return;
    type = kind;  // another race may have begun meanwhile
    mapId = course;
    StartCovered([&] { StartGame(ghost_save_file_name(), ghostName); });
  });
}

void GhostBattle::StartLoaclGhostGame(const Value& baseInfor, const Value&, Function func) {
  StartDownloaded(IGT_Ghost, baseInfor, "", std::move(func));
}
void GhostBattle::StartReplayGhostGame(const Value& baseInfor, const Value& ghostEquipData, Function func) {
  StartDownloaded(IGT_Replay, baseInfor, LuaValue::To<std::string>(ghostEquipData["playerName"]), std::move(func));
}

void GhostBattle::StartLoaclGhostGame(int16_t trackId, const std::string& ghostFileName) {
  type = IGT_Ghost;
  mapId = trackId;
  StartCovered([&] { StartGame(ghostFileName, ""); });
}

void GhostBattle::ReplayGhostGame(int16_t trackId, const std::string& ghostSrcFile) {
  std::string name = ghostSrcFile + ".bytes";
  // Tested before `type` and `mapId` change, so a bad name leaves both as they were.
  if (!engine::files::IsPlainRelative(name)) throw std::runtime_error("no name of a recording: " + ghostSrcFile);
  type = IGT_Replay;
  mapId = trackId;
  // Without the recording an older file must not stay: it would start another race.
  auto bytes = ResourceManager::ReadBytes(name);
  // The copy in the save file is what gets played, so it has to be written before the start below.
  if (!bytes || !RzUtility::SaveFileByte(ghost_save_file_name(), *bytes, bytes->size()))
    engine::files::Remove(ghost_save_file_name());
  StartCovered([] { StartGame(ghost_save_file_name(), ""); });
}

// ---- against the simulation's drivers ----

void GhostBattle::StartStage(RzInGameSubType subType, int id, const RzSectionUnitCfg* stage) {
  // Comes before the reset, so an unknown stage leaves the present set-up untouched.
  if (!stage) throw std::runtime_error("there is no stage " + std::to_string(id));
  MainGameManager::KnownCourse(static_cast<int16_t>(stage->sectionTrackId));
  RzInGameData& race = Race();
  race.Reset();
  // Two readers need it: `type` leads StartGame past the file, and inGameType describes the race
  // itself.
  type = race.inGameType = IGT_Single;
  race.iGameSubType = subType;
  race.inGameMode = static_cast<RzInGameMode>(stage->mode);
  race.singleGameMode = static_cast<RzSingleGameMode>(stage->gameSubMode);
  race.sectionId = id;
  race.totalLap = stage->lap;
  race.trackId = stage->sectionTrackId;
  race.singleGameData.AIOnly = false;
  // The file name is only a filler here, as StartGame opens no file for IGT_Single.
  StartGame(ghost_save_file_name(), "");
}

void GhostBattle::StartInstanceGame(int section) {
  // The temporary that owns the section lives until the whole statement ends, so the bare pointer
  // holds while StartStage runs.
  StartStage(RzInGameSubType::IGST_Normal, section, ConfigHelper::GetSectionById(section).get());
}

void GhostBattle::StartExamGame(int id) {
  StartCovered([id] {
    // Exams 0 and 1 have starts of their own. An id without an exam goes to StartStage as a null
    // pointer; it throws there, and StartCovered restores the set-up and passes the exception on.
    auto exam = ConfigHelper::GetLicenceExamById(id);
    if (exam && id == 0)
      MainGameManager::Instance().StartLicenceExam_SpeedNitro(*exam);
    else if (exam && id == 1)
      MainGameManager::Instance().StartLicenceExam_UseTool(*exam);
    else
      StartStage(RzInGameSubType::IGST_Exam, id, exam.get());
  });
}

void GhostBattle::StartARGame(int trackId, int lap, Function callback) {
  RzInGameData& race = Race();
  race.Reset();
  type = race.inGameType = IGT_Single;
  race.iGameSubType = RzInGameSubType::IGST_AR;
  race.inGameMode = RzInGameMode::IGM_Speed;
  race.singleGameMode = RzSingleGameMode::SubMode_Speed;
  race.totalLap = lap;
  race.trackId = static_cast<int16_t>(trackId);
  race.singleGameData.AIOnly = false;
  race.singleGameData.player = LocalPlayer();
  // Unlike StartStage, this start does not go through StartGame. It sets up the racers and writes
  // the loading request itself, so the fields above must be filled by now.
  race.SetUpRacers();
  RzLoadingData& request = RzData::Instance().loadingData;
  // Cleared first, so that nothing of an earlier request is left beside the new target.
  request.Reset();
  request.nextState = RzGameStateEnum::GS_InGame;
  RzGame::Instance()->gsMgr.BeginLoading();
  CallScript(callback);
  MM::Get().scene->OnEnterARScene();
}

void GhostBattle::OnTempStartGame(int16_t trackId, int lapCount, int kind, int) {
  MainGameManager::KnownCourse(trackId);
  RzInGameData& race = Race();
  race.Reset();
  race.inGameType = IGT_Single;
  // Only 1 asks for an item race; every other number gives a speed race.
  race.inGameMode = kind == 1 ? RzInGameMode::IGM_Item : RzInGameMode::IGM_Speed;
  race.totalLap = lapCount;
  race.trackId = trackId;
  MainGameManager::Instance().ChangeToGameScene();
}

// ---- the end ----

void GhostBattle::SaveGhostFile(const std::string& path) {
  // The file is written from Race(), so the result and the recording have to be fetched from the
  // simulation before it is saved.
  RzLWorld::Instance().GetLogicResult();
  RzLWorld::Instance().GetLogicReplay();
  Race().replayData.play_champion_idx = 0;
  RzUtility::SaveReplayFile(path, Race());
}

Value GhostBattle::FirstResult() {
  RzLWorld::Instance().GetLogicResult();
  const auto& results = Race().resultData.result.Pointers();
  // An empty Value stands for a race without results; OnBattleEnd then calls its handler without
  // an argument.
  return results.empty() ? Value() : engine::ValueTraits<std::shared_ptr<RzKartResult>>::To(results.front());
}

// Tells whether a handler was waiting. The script's BattleHelper is informed apart from that, but
// not in tutorials, ghost races and replays, nor without a HUD.
bool GhostBattle::OnBattleEnd() {
  const RaceDisplay* hud = ShownRace().InGameUIManager;
  if (hud && hud->TutourialId == 0 && Race().inGameType != IGT_Ghost && Race().inGameType != IGT_Replay)
    Guarded([] { LuaUtil::CallMethod("BattleHelper", "SetBattleEnd"); });
  if (!onBattleEnd) return false;
  // A copy, because the script may replace onBattleEnd during the call. The copy keeps the running
  // function alive and is compared with the field afterwards.
  Function handler = onBattleEnd;
  if (Value result = FirstResult(); result.IsNone())
    CallScript(handler);
  else
    CallScript(handler, result);
  // The handler may have set another one, for the next race.
  if (onBattleEnd == handler) onBattleEnd = nullptr;
  return true;
}

// StartLoaclGhostGame exists twice, for a table and for a plain course with a file. The casts are
// needed to pick one, since its bare address would be ambiguous to the compiler.
static void DescribeGhostBattle() {
  using G = GhostBattle;
  engine::Describe<G>("LuaSystem.GhostBattle")
      .StaticField("OnGhostFileError", &G::OnGhostFileError)
      .Static("StartLoaclGhostGame",
              static_cast<void (*)(const Value&, const Value&, Function)>(&G::StartLoaclGhostGame))
      .Static("StartLoaclGhostGame", static_cast<void (*)(int16_t, const std::string&)>(&G::StartLoaclGhostGame))
      .Static("StartReplayGhostGame", &G::StartReplayGhostGame)
      .Static("ReplayGhostGame", &G::ReplayGhostGame)
      .Static("StartNetGhostGame", &G::StartNetGhostGame)
      .Static("StartClientGame", &G::StartClientGame)
      .Static("ConnectBattleServer", &G::ConnectBattleServer)
      .Static("StartInstanceGame", &G::StartInstanceGame)
      .Static("StartExamGame", &G::StartExamGame)
      .Static("StartARGame", &G::StartARGame)
      .Static("OnTempStartGame", &G::OnTempStartGame)
      .Static("SaveGhostFile", &G::SaveGhostFile)
      .Static("DownloadGhostFile", &G::DownloadGhostFile)
      .Static("SetGameEndHandle", &G::SetGameEndHandle)
      .Static("OnBattleEnd", &G::OnBattleEnd)
      .Static("OnQuit", &G::OnQuit);
}
static const engine::Description ghostBattleType(&DescribeGhostBattle);

}  // namespace LuaSystem
