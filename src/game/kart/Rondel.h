// A kart of a race as the player sees and hears it. It simulates nothing: its numbers come from the last visual record
// of the simulation. One file for each concern: Rondel.cpp puts the kart together, RondelRecord.cpp takes records in,
// RondelFrame.cpp updates it each frame, RondelEvents.cpp and RondelItemEvents.cpp show what happens to it,
// RondelSounds.cpp has looped sounds, the start and the finish. race/RondelInputs.cpp has what concerns the whole race:
// lap times, and what lessons tell the simulation of it.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "config/RzConfig.h"
#include "core/Containers.h"
#include "engine/Bytes.h"
#include "engine/Event.h"
#include "engine/Ribbons.h"
#include "engine/SceneObject.h"
#include "record/VisualRecord.h"
#include "setup/RzPlayerData.h"

class AnimatorManager;
class CarEffect;
class KartInGame;
class RaceCamera;
class RaceDisplay;

// The kart's state in the last record.
struct RondelStanding {
  uint32_t kart_status = 0;  // of KartStatus and KartTurnStatus
  uint32_t kart_ctrl = 0;    // of RzCtrl
  uint8_t kart_steer = kSteerStraight;
  float cur_speed_kmh = 0, jump_height = 0;
  engine::Vector3 real_speed_vec;
  int cur_lap = 0;  // laps completed
  int cur_wp = 0;
  int kartRank = -1;  // from 1 on
  float kartFloatLap = 0, kartFloatLapDistance = 0;
  float kartSpeedAccumDisplay = 0, beginEngineValue = 0;
  bool reverseRunFlag = false;  // drives the wrong way
  bool specialSkillFlag = false, isInPelhamNightmare = false;
  std::array<uint8_t, WP_NUM> wheels_flag{};
  std::array<engine::Vector3, WP_NUM> wheels_down_pos{}, wheels_down_normal{};
};

// The items that the kart holds. Values with _Prev are those that the player sees already.
struct RondelItems {
  int kartToolId = 0, kartToolId_Prev = 0;  // kind * kItemIdStep plus a smaller number; 0: none
  int kartToolNum = 0, kartToolNum_Prev = 0;
  int kartToolResetReason = 0;   // of RzToolResetType
  float kartToolRollTimer = 0;   // seconds for which the HUD rolls before it shows a new item
  bool needShowRandTool = true;  // the HUD rolls for new items
  int itemCoinNum = 0, roadCoinNum = 0;
};

// Scores of the drive, and how often things happened in it.
struct RondelScore {
  float kartDriftScore = 0, kartDriftScoreSection = 0;
  int kartSkerLevel = 1;
  float kartSkerNextValue = 0, kartSkeCurValue = 0;
  int kartCheckPointScore = 0, kartMaxCombo = 0;
  int kartSkillInDrift = 0, kartNitroPassSlow = 0, kartSkillSecInDrift = 0;
  int i_collisionNum = 0, i_blueNum = 0, i_redNum = 0, i_pofengNum = 0, i_respawnNum = 0, i_jumpDriftNum = 0,
      i_speedNitroNum = 0;
};

class Rondel : public engine::Component, public RondelStanding, public RondelItems, public RondelScore {
 public:
  using Transform = engine::Transform;

  // ---- who it is; the race sets it ----
  RzPlayerData player_data;
  RzKartUnitCfg player_cfg;  // the sum of the values of driver, kart, wheels and upgrades
  std::shared_ptr<RzRoleSkillUnitCfg> roleSkill;
  std::string kart_name;
  int player_idx = 0;
  uint8_t team_id = RzPlayerData::kNoTeam;
  bool IsAIPlayer = false, isGhostPlayer = false;
  engine::Ref<engine::SceneObject> rondel_parent;  // the kart's parent: its slot of the starting grid
  // Only the local kart has these.
  engine::Ref<Transform> real_transform, cam_hook;
  engine::Ref<RaceCamera> camMgr;
  engine::Ref<AnimatorManager> animMgr;

  // ---- what it is made of; its template sets the last four ----
  engine::Ref<CarEffect> carEffect;
  engine::Ref<KartInGame> kartArt;
  float camOffsetY = 0, camOffsetZ = 0, camRot = 0;
  engine::Ref<engine::SceneObject> tyrePrintPrefab;
  int penqiObjResId = 0;                            // the paint that its driver throws at others' screens
  std::string penqiObjResStr;                       // the picture of that paint
  engine::Ref<engine::SceneObject> policeKartRoot;  // follows the kart, and carries its police disguise
  std::string policeKartPrefabName;
  engine::Ref<Transform> HeadInfoTrans;  // where the HUD shows the racer's name
  std::string wendleFuryDistance = "50:100";

  // ---- its state ----
  RzKartResult ingame_result;
  int CurLap() const { return cur_lap; }
  int CurWp() const { return cur_wp; }
  bool IsReplayKart() const { return isReplayKart_; }
  bool IsSelf() const;
  bool IsInPolice() const { return policeKartState > 0; }
  bool CheckKartStatus(uint32_t bits) const { return (kart_status & bits) == bits; }
  bool CheckTurnStatus(KartTurnStatus turn) const { return (kart_status & kTurnMask) == turn; }
  bool IsDrifting() const { return CheckTurnStatus(TS_DRIFT_LEFT) || CheckTurnStatus(TS_DRIFT_RIGHT); }
  uint32_t GetKartStatus() const { return kart_status & ~kTurnMask; }
  uint32_t GetKartTurnStatus() const { return kart_status & kTurnMask; }
  bool CheckKartCtrl(uint32_t bits) const { return (kart_ctrl & bits) == bits; }
  uint32_t GetCtrl() const { return kart_ctrl; }
  int GetSteer() const { return kart_steer; }
  float GetCurSpeedKmh() const { return cur_speed_kmh; }
  float GetJumpHeight() const { return jump_height; }
  static RaceDisplay* CachedUIManager();
  float WheelWidth() const;
  int GetWheelState() const;  // 1: it rolls, -1: it hovers, 0: it is changing
  float KartTurn() const { return Turn(0.5f); }
  float KartTurnForUI() const { return Turn(0.75f); }
  bool IsWheelOnGround(RzWheelPos wheel) const { return wheel < WP_NUM && (wheels_flag[wheel] & WF_OnGround) != 0; }
  bool IsWheelOnIce(RzWheelPos wheel) const { return wheel < WP_NUM && (wheels_flag[wheel] & WF_OnIce) != 0; }
  bool IsInPuddle() const { return (wheels_flag[WP_LB] & WF_InWater) != 0; }
  bool CheckOnJumpMaterial() const;
  std::optional<engine::Vector3> GetBackWheelPos(RzWheelPos wheel) const;
  std::optional<engine::Vector3> GetBackWheelNormal(RzWheelPos wheel) const;
  bool CheckHasTool() const;
  bool CheckGetSpeedNitro() const;
  bool CheckUseSpeedNitro() const;
  bool IsShowHeadInfo() const;
  static int GetWheelPosByName(const std::string& name);

  static constexpr const char* kLightning = "Effects/Prefab/20_DJB";  // the template of the shock gun's beam
  bool canDoUpdate = false;
  bool isWeakNet = false;
  bool isInInvincible = false, isInRaskoGhost = false, nitroSecFlag = false;
  int isInBrumblyNitro = 0;  // how many of Brumbly's nitros are running
  int curNitroType = -1, nitroStartCount = 0;
  int policeKartState = 0;  // how many police disguises it wears, one over the other
  bool EnableSound = false;
  bool IsLoaded = false, IsBatched = false;
  float arScale = 1, arKartScale = 1;

  // ---- events for the HUD, lessons and others ----
  engine::Event<float, int> EventSpeedAccumDisplay, EventBeginEngineChange, EvenetPosChange;
  engine::Event<int, int, int> EventRankChange;  // old rank, new rank, index of the kart
  engine::Event<float> EventSteerChange;
  engine::Event<bool> EventOnFinishGame;     // whether the player has won
  engine::Event<int> EventOnBeginEffectUse;  // how good the start was, 0 to 3
  engine::Event<> EventOnGetCoin, EventJumpNitro, EventBlueFireNitro, EventRedFireNitro, EventSpeedNitro;

  // ---- what the race asks of it ----
  void UpdateKartArt(const RzPlayerData& data);
  void UpdateKartArt(int roleId, int kartId, int wheelId, const std::string& name);
  void GeneratePlayerConfig();
  void GetRoleSkillData();
  void SetLevel(int level);  // drivers have their skill from some level on
  void StartUpdate();
  void OnUpdate();  // what it does each frame, from StartUpdate on
  void InitSelfKart();
  void InitStateEvent();
  void ProcessAllEffectPlayer();
  void ConfigCarEffect(const RzPlayerData& data);
  void GenerateShadow();
  void ParseVisData(const VisKart& record);
  void OnStartRace();
  void OnSelfFinishRace();
  void OnHandleGameFinish();
  bool ShowMood();  // the driver cheers or sulks; true when he is glad
  void OnGameExit();
  void PlayCelebrateAnim();
  static engine::Bytes GetGhost();  // the recorded drive that the simulation sent last
  void PlaySound(std::string_view eventName);
  // The race keeps ghosts and laps: these do nothing.
  void SaveGhost() {}
  void OnLapFinish(float lapTime) {}

  // ---- what the simulation tells of it ----
  void OnNitroStart(RzNitroType kind, float duration);
  void OnCrashWall(engine::Vector3 pos, engine::Vector3 normal);
  void OnCrashKart(engine::Vector3 pos, engine::Vector3 normal, bool win);
  void OnCrashDynamicObject(engine::Vector3 speed);
  void OnUseItem(int dir);  // 1: forwards, -1: backwards, 2: a skill
  void OnSlowRot();
  void OnStopRot();
  void OnEnterScreenCover(int cast_id);  // the index of who throws paint
  void OnNitroJumpStart(int jpn_type);   // of RzTrackFlag
  void OnCombo(RzComboType type);        // counts the combo
  void HandleToolEvent(RzToolEventType type, RzToolEventState state, int data1, int data2 = 0);
  void OnQuillonSpeedUp();
  void AddLightningEffect(Rondel* target);           // a shock gun's beam from this driver to another
  static float GetItemCDTime(RzToolEventType type);  // for how many seconds the item is in use
  // The device vibrates, if this is the local kart.
  void DoCollisionWallVB() { Vibrate(false); }
  void DoCollisionKartVB() { Vibrate(false); }
  void DoHitByToolVB() { Vibrate(true); }

  // ---- what HUD, lessons and items ask of it ----
  void StartEngineSound();
  void SetKartEngineHumState(bool on);
  void PlayBrakeSound(bool on);
  void PlayGetToolEffect();
  void DoTeleport(int metres = 0);   // along the road; 0 for a little ahead
  void DoShutdown(int seconds = 0);  // 0 for the rest of the race
  void AddTutorialTool(int toolid);
  void PutBomb(engine::SceneObject* bomb);
  void PutOffBomb() { PlaySound("Stop_item_bomb_hold_loop"); }
  void PlayPenqiSound() { PlaySound("Play_Item_SprayPaint"); }
  void PlayColorDonutAppearSound() { PlaySound("Play_Item_donut_appear"); }
  void SetTyreEffect(bool enable, bool left);
  void WheelRotAnimation(float angle, float rot);

  // ---- how it looks ----
  void ChangeToTransparent(float alpha);
  void ChangeToNormal() { ChangeToTransparent(1); }
  void SetGhostColor() { ChangeToTransparent(0.5f); }
  void ChangeColor(engine::Color color, float lerp);  // `lerp` of it is laid over the kart's own colours
  void DisableRealShadow();
  void RefreshWindBrokeRender();
  void DisableRecieveShadow() {}  // shadows fall on roads only

  void Awake() override;
  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  struct RondelLightingData {  // a shock gun's beam
    engine::Ref<Rondel> targetKart;
    float timer;  // seconds left
    engine::Ref<engine::SceneObject> lightningObj;
  };
  // Wendle's skill: the kart blows its horn, and burns the more the farther it is behind the first one.
  struct Fury {
    float near = 50, far = 100;  // metres
    float untilHorn = 0;         // seconds
    int level = 0;
  };
  struct Disconnect {
    std::optional<engine::Vector3> place;  // where the connection was lost
    float timer = 0;
    bool isAway = false;
  };
  enum class Loop { Engine, Hum, Slide, BlueSparks, RedSparks, Wind, Ice, IceSlide, Hover, Brake, Count };
  struct SoundLoop {
    std::string play, stop;
    bool on = false;
  };
  struct ItemReaction;

  // Putting it together.
  RzKartUnitCfg SumOfParts() const;
  void BindModel();
  void UseSmallFires();
  float Turn(float straight) const;

  RaceDisplay* OwnHud() const;  // none for others than the local kart
  static bool HasProjectorShadows();

  // Records.
  void RecordLapTime(const VisKart& record) const;
  void UpdateRaceTime(const VisKart& record) const;
  void TakePoses(const VisKart& record);
  void TakeLapAndRank(const VisKart& record);
  void TakeItemsAndScores(const VisKart& record);
  void TakeWheels(const VisKart& record);
  void TellHud(const VisKart& record);

  // The frame.
  void Update_CamHook();
  void UpdateHeadInfo();
  void FeedModel();
  void UpdateLightingEffect();
  void UpdateDriftModeEffect();
  void UpdateWendleBB();
  void TryPlayBB();
  void PlayBB() { PlaySound("Play_CarHorn"); }
  void UpdateSelf();
  void WarnOfWrongWay();
  void SetSlowVB(bool enable);
  void ShowSlipstream();
  void ShowItem();
  void HoldItem();
  static engine::Routine DoOnHoldItem(engine::Ref<Rondel> kart, float seconds, int reason);
  static engine::Routine DoOnSkillNumChange(engine::Ref<Rondel> kart, float seconds);
  void FollowLaps();
  void FollowConnection();
  void Blink();

  // Events.
  void HandleEvent(const VisEvent& event);
  void HandleCrash(const VisCrash& crash);
  void CountNitro(RzNitroType kind, float seconds);
  void ShowCombo(const VisCombo& combo);
  void OnRespawn(int phase);
  void Vibrate(bool isLong);
  void SayIfSelf(int roleSound);  // of RoleSoundType
  static std::span<const ItemReaction> ItemReactions();
  void ShowCoolDown(RzToolEventType type);
  void EnterPolice();
  void LeavePolice();
  void ShowAgain();
  void StartWendleBB();
  void StopWendleBB();
  void TellElephant(bool on);
  static engine::Routine ClearBrumblyNitro(engine::Ref<Rondel> kart, float seconds);

  // Sounds.
  void InitSoundComp();
  void SetLoop(Loop which, bool on);
  void StopKartSound();
  void CleanAllSound();
  void ShowResult(bool isGlad);
  bool HasPassed() const;
  bool IsGlad() const;

  engine::Ref<engine::LineRenderer> windBrokeRangeRenderer;
  engine::Ref<engine::SceneObject> policeKartObject;
  std::vector<RondelLightingData> lightningList;
  engine::RoutineHandle itemRoll_;
  Fury fury_;
  Disconnect disconnect_;
  std::array<SoundLoop, static_cast<size_t>(Loop::Count)> loops_;
  ValueChangeAction<int> checkPointNumState;
  int prev_lap = 0;
  float reverseTimer = 0;  // seconds that it has driven the wrong way
  float inAir_ = 0;        // seconds
  bool isReplayKart_ = false, isHidden_ = false, isInLongJump_ = false, resultHeard_ = false;
  bool antiWheelShow = false, piaoyiEffectState = false, reverseFlag = false, wendleBBFlag = false;
  bool mainplayer_race_start = false, isBrakeSound = false, enterSlowVB = false;
};
