// What the game and the simulation have agreed on. Both include this header, and it includes nothing of either: a
// number with a meaning stands nowhere else.
#pragma once

#include <cstdint>
#include <span>

// ---- limits ----

constexpr int MAX_KART_CNT = 8, MAX_TOOLBOX_NUM = 80, MAX_COIN_NUM = 120, MAX_CHECKPOINT_NUM = 128,
              MAX_DYNAMICOBJECT_NUM = 16, MAX_SKILLOBJECT_NUM = 256, MAX_LAP_NUM = 1000;

// ---- memory, in bytes ----

// What both share for one world: its records, and what goes over a network.
constexpr int VISUAL_BUFF_SIZE = 4194304, STATE_INFO_BUFF_SIZE = 1048576;
constexpr int MAX_CS_PKG_SIZE = 512;      // what a player says to the battle server at once, at most
constexpr int MAX_LAN_STATE_SIZE = 4091;  // what the host of a room says to the others at once, at most

// ---- a new world ----

// The simulation may report what it thinks of a description. A report that begins so says why there is no world.
constexpr char kRefused[] = "race refused: ";
constexpr char kBadLevel[] = "level: ";  // comes next where another level may do

// ---- what a race is ----

enum class RzInGameMode : int16_t { IGM_Item, IGM_Speed };
enum class RzSingleGameMode : int16_t {
  SubMode_None = -1,
  SubMode_Item,
  SubMode_Speed,
  SubMode_Drift,
  SubMode_Duel,
  SubMode_Eliminate,
  SubMode_CheckPoint,
  SubMode_TimeLimit
};
// Which part of a race this world plays.
enum class RzMultiMode : uint8_t { MM_SIGNLE, MM_LAN_SERVER, MM_LAN_CLIENT, MM_NET_SERVER, MM_NET_CLIENT };
// What a client of a linked race sends has its length in the second byte. Several stand one behind the other before the
// host's simulation: with a wrong length, it would lose those that follow.
inline bool IsLinkedInput(std::span<const uint8_t> payload) {
  return payload.size() >= 2 && payload[1] == payload.size();
}

enum class RzDebugMode : uint8_t { DM_NONE, DM_LOG };
// What is played back: nothing, one ghost to race against, or everybody.
enum class RzReplayMode : uint8_t { RM_None, RM_Ghost, RM_Replay };
// Whose drive is kept: nobody's, that of the local kart, or everybody's.
enum class RzRecordMode : uint8_t { None, Own, All };
constexpr int16_t CUR_REPLAY_VERSION = 2;

enum RzWheelPos { WP_LF, WP_CF, WP_RF, WP_LC, WP_RC, WP_LB, WP_CB, WP_RB, WP_NUM };

// Kinds of road material. A row of the table has one.
enum class RzRoadMatType : int16_t { Road, BoostPad, Slow, Slippery, JumpPad, AntiGravity = 6 };

// ---- what the driver does ----

// The low byte of the control word is the steering wheel, from 0, which is left; the rest are these bits.
constexpr uint32_t kSteerMask = 0xff, kSteerStraight = 100, kSteerRight = 200;
enum RzCtrl : uint32_t {
  CTL_DRIFT_LEFT = 0x100,
  CTL_DRIFT_RIGHT = 0x200,
  CTL_BRAKE = 0x400,
  CTL_USE_DRIVE_FIXER = 0x800,
  CTL_GET_REPLAY = 0x1000,
  CTL_BACKWARD_USE_ITEM = 0x2000,
  CTL_FORWARD_USE_ITEM = 0x4000,
  CTL_JUMP = 0x8000,
  CTL_BEGIN = 0x10000,
  CTL_COLLAPSE = 0x20000,
  CTL_ROLE_SKILL = 0x40000,
  CTL_RESPAWN = 0x80000,
  CTL_SPECIAL_SKILL = 0x100000
};
// These count once for each press, however long it lasts.
constexpr uint32_t kItemUse = CTL_FORWARD_USE_ITEM | CTL_BACKWARD_USE_ITEM, kTaps = kItemUse | CTL_RESPAWN;

// Sent beside the control word. The data of IE_TELEPORT are metres along the road, 0 for a little ahead; those of
// IE_SHUTDOWN are seconds, 0 for the rest of the race.
enum class RzInputEvt : int32_t { IE_TELEPORT = 1, IE_SHUTDOWN, IE_TOOL, IE_START_MANAGED, IE_END_MANAGED };

// ---- how a kart is ----

// The status word has its turn status in the low three bits, and those of KartStatus above.
constexpr uint32_t kTurnMask = 7;
enum KartTurnStatus : uint32_t {
  TS_NO_TURN,
  TS_DRIFT_LEFT,
  TS_DRIFT_RIGHT,
  TS_SLIDE_LEFT,
  TS_SLIDE_RIGHT,
  TS_TURN_LEFT,
  TS_TURN_RIGHT
};
enum KartStatus : uint32_t {
  KS_NITRO = 0x8,
  KS_JUMP = 0x10,
  KS_LONGJUMP = 0x20,
  KS_SLOW = 0x40,
  KS_DRIFT_BOOST_READY_1 = 0x80,
  KS_DRIFT_BOOST_READY_2 = 0x100,
  KS_DRIFT_NITRO = 0x200,
  KS_ANTI_GRAVITY = 0x400,
  KS_MIRROR_CAMERA = 0x800,
  KS_WIND_BREAK_CAST = 0x1000,
  KS_WIND_BREAK_NITRO = 0x2000,
  KS_TOOL_SLOW = 0x4000,
  KS_TOOL_STOP = 0x8000,
  KS_DRIVE_HELPER_WORKING = 0x10000,
  KS_ON_PERFECT_DRIFT = 0x20000,
  KS_ON_NORMAL_DRIFT = 0x40000,
  KS_DISCONNECT = 0x80000,
  KS_SLOW_STATE = 0x100000,
  KS_DISCONNECT_UDP = 0x200000
};
enum WheelFlag : uint8_t { WF_OnGround = 1, WF_OnJPN = 2, WF_OnIce = 4, WF_InWater = 8 };
enum class RzSvrPlayerState : int32_t { SPS_Normal, SPS_Disconnect, SPS_Quit };

// ---- kinds that events and things name ----

enum class RzNitroType : int16_t {
  NT_Normal,
  NT_BlueFire,
  NT_RedFire,
  NT_Jump,
  NT_WindBreak,
  NT_Skill,
  NT_SkillDebuff,
  NT_BeginEffectSmall,
  NT_BeginEffectBig,
  NT_SkillSpeedMode,
  NT_Combo,
  NT_Skill_NoCombo,
  NT_SkillSpeedModeSec,
  NT_MarlaJump,
  NT_Blink,
  NT_Count
};

enum class RzCrashType : int16_t { CT_WALL, CT_KART_WIN, CT_KART_LOSE, CT_DYNAMIC_PATH, CT_DYNAMIC_ROTATION };

// Why a combo has grown.
enum class RzComboType : int32_t {
  CT_Reset = -1,
  CT_Normal,
  CT_Jump,
  CT_WindBreak,
  CT_DriftBrakeBlueFire,
  CT_DriftBrakeRedFire,
  CT_Skill,
  CT_SkillSec,
  CT_MarlaJump,
  CT_ComboDonut,
  CT_NitroPassSlow,
  CT_SkillInDrift,
  CT_SkillSecInDrift
};

// Items by their kind, skills by their driver. The id of an item in the hand is its kind times kItemIdStep, and more.
enum RzToolEventType : int16_t {
  TET_TOOL0_ICECREAM,
  TET_TOOL1_DONUT,
  TET_TOOL2_SEARCH_DONUT,
  TET_TOOL3_NITRO,
  TET_TOOL4_TIME_BOMB,
  TET_TOOL5_PAINT,
  TET_TOOL6_COLOR_DONUT,
  TET_TOOL7,
  TET_TOOL8_INVINCIBLE,
  TET_TOOL9_MISSILE,
  TET_TOOL10_SMALL_LIGHT,
  TET_TOOL11_BIG_NITRO,
  TET_TOOL12_MINI_DONUT,
  TET_TOOL13_SHOCK_GUN,
  TET_TOOL14_SPEAKER,
  TET_TOOL15_CHAOS,
  TET_TOOL16_COIN,
  TET_TOOL17_ICECREAM_X_3,
  TET_TOOL18_DONUT_X_3,
  TET_TOOL19_SEARCH_DONUT_X_3,
  TET_TOOL20,
  TET_TOOL21_SHIELD,
  TET_TOOL_COUNT,
  TET_ROLE101_WENDLE = 101,
  TET_ROLE201_MARLA = 201,
  TET_ROLE301_RASKO = 301,
  TET_ROLE401_BRUMBLY = 401,
  TET_ROLE501_ELEPHANT = 501,
  TET_ROLE601_BULL = 601,
  TET_ROLE701_PIG = 701,
  TET_ROLE801_DORMO = 801,
  TET_ROLE901_PELHAM = 901,
  TET_ROLE1001_QUILLON = 1001,
  TET_ROLE1101_LITTLEMARLA = 1101,
  TET_ROLE1201_RHINO = 1201,
  TET_TOUCH_TOOL = 10000
};
constexpr int kItemIdStep = 10000;
// Things on the course are named by their item, or by the skill that made them: (role + 1) * kSkillIdStep + level.
constexpr int kSkillIdStep = 100;

enum RzToolEventState : int16_t {
  TES_BEGIN = 1,
  TES_END,
  TES_USE,
  TES_APPLY_HIT,
  TES_APPLY_ENHANCE,
  TES_HIT,
  TES_ENHANCE,
  TES_STATE_ENTER,
  TES_STATE_EXIT,
  TES_SPEC_BOMB_COUNTDOWN,
  TES_SPEC_DEFENCE,
  TES_LOST_TOOL,
  TES_REMOTE_SKILL_GHOST,
  TES_REMOTE_DONUT_DEFENCE,
  TES_REMOTE_PIGSHIELD_DEFENCE,
  TES_PIGSHIELD_CHANGE
};

// Why the item in a driver's hand has changed: TRT_LOST when somebody took it from him.
enum RzToolResetType : int16_t { TRT_NORMAL, TRT_LOST };

// States of things on the course. Those up to a _MAX name a kart: its index is added.
enum RzSkillObjectSpecialState : int16_t {
  SKILLSS_BOMB_HOLD = 100,  // nobody; the first kart is one more
  SKILLSS_BOMB_HOLD_MAX = 120,
  SKILLSS_BOMB_EXPLODE = 200,
  SKILLSS_ROCKET_FLY = 100,
  SKILLSS_ROCKET_FLY_MAX = 120,
  SKILLSS_ROCKET_HIDE = 200,
  SKILLSS_ROCKET_HOLD = 300,
  SKILLSS_ROCKET_HOLD_MAX = 320,
  SKILLSS_ROCKET_DOWN = 400,
  SKILLSS_ROCKET_DOWN_MAX = 420,
  SKILLSS_DONUTSHILED_0 = 100,
  SKILLSS_DONUTSHILED_1 = 200,
  SKILLSS_DONUTSHILED_2 = 300,
  SKILLSS_DONUTSHILED_3 = 400
};

// Which way a jump pad throws a kart.
enum RzTrackFlag : int16_t { TF_JPN_TYPE_1 = 4, TF_JPN_TYPE_2 = 128, TF_JPN_TYPE_3 = 256 };

// ---- events ----

// Those of the race (VWE), and those of one kart (VKE).
enum class VisEvtType : int32_t {
  VWE_RACE_START = 2,
  VWE_KART_FINISH,
  VWE_RACE_FINISH,
  VWE_TOOL_HIT,
  VKE_START_NITRO,
  VKE_CRASH_WALL,
  VKE_USE_ITEM,
  VKE_USE_ITEM_BACK,
  VKE_SLOW_ROT,
  VKE_STOP_ROT,
  VKE_SCREEN_COVER,
  VKE_NITRO_JUMP,
  VKE_TOOL_EVENT,
  VKE_RESPAWN_EVENT,
  VKE_GET_COIN,
  VKE_COMBO,
  VKE_USE_ROLE_SKILL
};

// What follows the type of an event, without gaps and in the order in which Each visits it; events that have no struct
// here are a type and nothing else.
struct VisKartFinish {
  static constexpr auto kType = VisEvtType::VWE_KART_FINISH;
  int16_t countdown = -1;  // seconds that the others have left; -1: tells of the local kart, 0: no countdown
  uint8_t kart = 0;
  void Each(auto&& visit) { visit(countdown), visit(kart); }
};

struct VisToolHit {
  static constexpr auto kType = VisEvtType::VWE_TOOL_HIT;
  RzToolEventType skill{};
  int16_t flag = 0, owner = 0, reserved = 0, count = 0, targets[MAX_KART_CNT] = {};
  void Each(auto&& visit) {
    visit(skill), visit(flag), visit(owner), visit(reserved), visit(count);
    for (int16_t i = 0; i < count && i < MAX_KART_CNT; ++i) visit(targets[i]);
  }
};

struct VisStartNitro {
  static constexpr auto kType = VisEvtType::VKE_START_NITRO;
  RzNitroType kind{};
  float seconds = 0;
  void Each(auto&& visit) { visit(kind), visit(seconds); }
};

struct VisCrash {
  static constexpr auto kType = VisEvtType::VKE_CRASH_WALL;
  RzCrashType kind{};
  float position[3] = {}, normal[3] = {};  // the speed in place of the normal where the track's things hit
  void Each(auto&& visit) {
    visit(kind);
    for (float& value : position) visit(value);
    for (float& value : normal) visit(value);
  }
};

struct VisScreenCover {
  static constexpr auto kType = VisEvtType::VKE_SCREEN_COVER;
  uint8_t caster = 0;
  void Each(auto&& visit) { visit(caster); }
};

struct VisNitroJump {
  static constexpr auto kType = VisEvtType::VKE_NITRO_JUMP;
  int16_t flags = 0;  // of RzTrackFlag
  void Each(auto&& visit) { visit(flags); }
};

struct VisToolEvent {
  static constexpr auto kType = VisEvtType::VKE_TOOL_EVENT;
  RzToolEventType type{};
  RzToolEventState state{};
  int32_t data1 = 0, data2 = 0;
  void Each(auto&& visit) { visit(type), visit(state), visit(data1), visit(data2); }
};

struct VisRespawn {
  static constexpr auto kType = VisEvtType::VKE_RESPAWN_EVENT;
  enum Phase : int16_t { Gone, Back } phase = Gone;
  void Each(auto&& visit) { visit(phase); }
};

struct VisCombo {
  static constexpr auto kType = VisEvtType::VKE_COMBO;
  int16_t count = 0;
  RzComboType reason{};
  void Each(auto&& visit) { visit(count), visit(reason); }
};

// Calls `use` with an empty struct of the kind that follows this type, if any does.
template <class... Payloads>
struct VisPayloadList {
  static void With(VisEvtType type, auto&& use) { (void)((type == Payloads::kType && (use(Payloads()), true)) || ...); }
};
using VisPayloads = VisPayloadList<VisKartFinish, VisToolHit, VisStartNitro, VisCrash, VisScreenCover, VisNitroJump,
                                   VisToolEvent, VisRespawn, VisCombo>;
