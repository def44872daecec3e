// The race itself. Everything that changes lies in one State without pointers: a copy of it is a snapshot. Units are
// metres, seconds and radians; the tables' km/h and degrees are turned into them where they are read.
#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <span>
#include <vector>

#include "simulation/Items.h"
#include "simulation/WorldDesc.h"

namespace sim {

constexpr float kStep = 1.0f / 60;
constexpr float kKmh = 1 / 3.6f;    // km/h into m/s
constexpr float kTopSpeed = 400;    // m/s, which nobody reaches
constexpr float kDriftGrip = 0.4f;  // in a drift, of what the tyres hold otherwise

using enum RzNitroType;
using enum VisEvtType;

inline bool IsDriftNitro(RzNitroType kind) { return kind == NT_BlueFire || kind == NT_RedFire; }

// What an item or skill does to a kart for a while. Effects of the tables are numbered from Nitro (1) on.
enum class Spell : uint8_t {
  Slow,
  Spin,
  Stop,
  Shield,
  Invincible,
  Disguise,
  Cover,
  Confuse,
  Ghost,
  IgnoreSlow,
  Nightmare,
  Drone,
  Count
};
constexpr int kSpells = static_cast<int>(Spell::Count);

struct Timed {
  float left = 0, value = 0;
  int16_t source = 0;
};

struct Counters {  // of the result
  int32_t pads = 0, slipstreams = 0, reds = 0, blues = 0, driftNitros = 0, jumpNitros = 0, faults = 0, nitros = 0,
          roadCoins = 0, itemCoins = 0, longestCombo = 0, attacks = 0, defences = 0, skillInDrift = 0,
          nitroPastSlow = 0, secondInDrift = 0;

  // How often the kart used an item or skill, met somebody with it, and was met by it.
  struct Tally {
    int32_t ability = -1, used = 0, done = 0, taken = 0;
  } tallies[32];
  Tally& Of(int ability);
};

// How the race stands for a kart. In a linked race the server alone decides it, and sends it whole.
struct Standing {
  float lapStart = 0, lastLap = 0, finishTime = 0;
  int16_t lap = 0, rank = 1;
  bool finished = false, gone = false;  // gone: disconnected, shut down or eliminated
  bool weak = false, lost = false;      // the player's connection
  int32_t checks = 0, gate = 0;         // gates that count, and the next one, through all laps
  float driftTotal = 0, driftSection = 0, driftBar = 0;
  uint8_t driftLevel = 1;
  // The item, the charge of speed races, and the driver's skill.
  int16_t item = -1, count = 0, pickUp = 0, coins = 0;
  bool robbed = false;  // somebody took the last item away
  float rolling = 0, charge = 0, secondStage = 0;
  int16_t charges = 0;
  float skillStart = 0, skillCharge = 0, skillInUse = 0, skillClick = 0;
};

struct Kart : Standing {
  // Where it is and how it moves. `heading` is where the nose points, `motion` where it goes; the angle between is the
  // slip.
  Place place;
  V3 pos, heading{0, 0, 1}, motion{0, 0, 1}, up{0, 1, 0}, velocity;
  float speed = 0, steer = 0;
  bool grounded = true;
  float airTime = 0, hop = -1, trick = 0;
  float flight = 0;  // seconds from take-off to landing, as far as one can tell
  int8_t drift = 0;  // -1 left, 1 right
  float driftAngle = 0, driftTime = 0, slideTime = 0, grip = 1, visualYaw = 0, spin = 0, wallTurn = 0, load = 0;
  bool blue = false, red = false;

  struct Push {
    RzNitroType kind = NT_Normal;
    float left = 0, speed = 0;
  } pushes[4];
  float windTime = 0, windPause = 0, padPause = 0, crashPause = 0, stall = 0;
  Timed spells[kSpells];

  // The race.
  float along = 0, distance = 0, raceTime = 0, wrongWay = 0, stuck = 0, respawn = 0;
  Place safe;
  float gauge = 0;
  int16_t combo = 0;
  float comboLeft = 0;

  // Items and the driver's skill.
  int32_t circling = 0;  // the thing that goes round the kart as long as it holds this item
  float clickPause = 0;
  // An item or skill that goes on working after its begin.
  struct Use {
    bool running = false;
    uint8_t met = 0;  // a bit for each kart that it has hit, since each one counts once
    int16_t ability = 0, timesLeft = 0;
    float left = 0, next = 0;
  } itemUse, skillUse;
  float grace = 0;  // seconds in which nothing makes the kart lose control again
  bool skillHeld = false;
  bool secondHeld = false;  // the button for the second stage

  uint32_t applied = kSteerStraight;  // the control word of the last step
  Counters counters;

  float Under(Spell spell) const { return spells[static_cast<int>(spell)].left; }
  const Push* Running() const;  // the fastest push, none without one
  uint32_t Status() const;
  V3 Side() const { return Cross(up, heading); }
  void SpinWheels(float dt);
};

// What lies, rolls or flies on the course.
struct Thing {
  bool alive = false;
  int16_t skill = 0;  // the item's kind, or (role + 1) * 100 + level
  int16_t owner = -1, target = -1, state = 1, data = 0;
  int32_t key = 0;
  uint8_t body = 0;
  Place place;
  V3 pos, forward{0, 0, 1}, up{0, 1, 0};
  float speed = 0, age = 0, life = 0, fuse = 0;
};
constexpr int kMostThings = 48;

struct Driver {  // of a computer kart
  float item = 0, skill = 0, nitro = 0, mistake = 0, untilMistake = 0, wobble = 0, drifting = 0;
  float aside = 0;  // metres beside the line, to keep clear of what is in the way
  int8_t begin = 1;
  float form = 0;             // -1 is bad, 1 good
  float boost = 1, tank = 1;  // factors of the top speed, and of how fast drifting fills the tank
};

struct RaceState {
  uint32_t step = 0;
  float clock = 0, time = 0;  // stepped time; race time since the start
  bool started = false, over = false;
  bool decided = false;            // the ranks are final: whoever has not finished never will
  int16_t finishers = 0, lap = 0;  // `lap` is the leader's
  float countdown = -1, overIn = -1;
  Pcg chance;
  int32_t nextKey = 1;
  Kart karts[MAX_KART_CNT];
  Driver drivers[MAX_KART_CNT];
  Thing things[kMostThings];
  float boxes[MAX_TOOLBOX_NUM] = {};  // seconds until it is back; 0: there
  uint8_t coins[MAX_COIN_NUM] = {};
  float movers[MAX_DYNAMICOBJECT_NUM * 2] = {};
};
static_assert(std::is_trivially_copyable_v<RaceState>);

// Something that happened. The next record for the program tells it, once.
struct Event {
  int8_t kart = -1;  // none: of the race
  VisEvtType type{};
  uint8_t size = 0;
  uint8_t data[30] = {};  // as the contract lays it out

  Event() = default;
  Event(int of, VisEvtType what) : kart(static_cast<int8_t>(of)), type(what) {}
  template <class What>
  Event(int of, What what) : Event(of, What::kType) {
    what.Each([&](auto value) {
      std::memcpy(data + size, &value, sizeof value);
      size = static_cast<uint8_t>(size + sizeof value);
    });
  }
  // What it tells; only to be asked for the type that it has.
  template <class What>
  What As() const {
    What what;
    const uint8_t* from = data;
    what.Each([&](auto& value) {
      std::memcpy(&value, from, sizeof value);
      from += sizeof value;
    });
    return what;
  }
  // Whether its size and numbers can be those of its type. To be asked of every event that others have sent.
  bool IsWhole() const;
};

// Where the wheel of a control word stands, from -1 to 1.
inline float SteerOf(uint32_t word) {
  float straight = kSteerStraight;
  return Clamp((static_cast<float>(word & kSteerMask) - straight) / straight, -1.0f, 1.0f);
}

class World {
 public:
  explicit World(WorldDesc description);

  const WorldDesc desc;
  const Track& track;
  RaceState state;
  std::vector<Event> events;
  // A client's world: others decide on items, hits, ranks and the end.
  bool guided = false;

  // One control word for each kart. Those of computer karts, and of finished ones, are worked out here; in a guided
  // world only that of the local kart.
  void Step(float dt, std::span<const uint32_t, MAX_KART_CNT> words);
  // In place of a step where recordings move all karts: what they meet on the road moves and vanishes as it did then.
  void StepRoad(float dt);
  // In place of a recording that has ended.
  void DriveOn(int kart, float dt) { Drive(kart, FollowRoad(kart, dt), dt); }

  int Count() const { return static_cast<int>(desc.racers.size()); }
  float LapLength() const { return track.LapLength(); }
  bool IsDriven(int kart) const;  // by the computer
  // Nothing changes its result any more.
  bool IsDone(int kart) const { return state.karts[kart].finished || state.decided; }
  // For the local kart, in this lap.
  bool IsCheckpointAhead(size_t checkpoint) const;
  // Drives as it once did, touches nobody, and nobody waits for it.
  bool IsGhost(int kart) const { return desc.playMode == RzReplayMode::RM_Ghost && kart == 1; }
  // A control word that keeps the kart on the road, and does nothing else.
  uint32_t FollowRoad(int kart, float dt);
  void Manage(int kart, bool on) { managed_[static_cast<size_t>(kart)] = on; }
  uint64_t Hash() const;
  // By the race's clock, which runs through the countdown.
  float StartTime() const { return desc.skipCountDown ? 0.5f : desc.global.race_begin_count_time; }

  // ---- for the parts of the race ----
  const KartRow& Row(int kart) const { return rows_[static_cast<size_t>(kart)]; }
  const SurfaceRow& SurfaceAt(const Kart& kart) const;
  // Whether an anti-gravity road holds the kart, also on the pads that lie on it.
  bool IsHeld(const Kart& kart) const;
  // Things fall the other way. An anti-gravity road has an up of its own, wherever it turns.
  V3 UpAt(const Kart& kart) const;
  float Gravity() const { return Max(desc.global.gravity, 1); }  // m/s²
  float TopSpeed(int kart) const;
  float TurnRate(int kart, float speed) const;
  // How far body and front wheels are seen to turn, in degrees, and how fast the body does.
  struct Swing {
    float body, wheels, speed;
  };
  Swing SwingOf(int kart) const;
  void Push(int kart, RzNitroType kind, float seconds, float kmh);
  void Begin(int kart, Spell spell, float seconds, float value, int source);
  void End(int kart, Spell spell);
  void GiveItem(int kart, int kind, bool rolls);
  // The harmful part of an ability meets these karts, unless something protects them. Answers how many it has met.
  int Strike(const Ability& ability, int owner, const KartList& victims, uint8_t* metBefore = nullptr);
  void Rank();
  void Put(int kart, Place place);  // on the ground, looking along the road
  void Respawn(int kart, float delay);
  void Teleport(int kart, int metres);
  void ShutDown(int kart);
  // Its engine is off for so long, whatever has held it up before.
  void HoldUp(int kart, int seconds) { state.karts[kart].stall = static_cast<float>(seconds); }
  void Crash(int kart, RzCrashType kind, V3 at, V3 normal, float speed);
  // Where a mover will be in so many seconds.
  Pose MoverPose(const Mover& mover, size_t index, float seconds = 0) const;
  V3 MoverAt(const Mover& mover, size_t index, float seconds = 0) const {
    return mover.turns ? mover.path[0].pos : MoverPose(mover, index, seconds).pos;
  }

  // A payload of the contract, or the type of an event that has none.
  template <class What>
  void Tell(int kart, What what) {
    bool isTheServersBusiness = guided && kart >= 0 && kart != desc.self;
    if (!silent_ && !isTheServersBusiness) events.emplace_back(kart, what);
  }
  void TellItem(int kart, RzToolEventType type, RzToolEventState state, int data = 0) {
    if (!guided) Tell(kart, VisToolEvent{type, state, data, 0});  // a client hears of it from the server
  }
  void TellCombo(int kart, RzComboType reason);
  void TellHit(const Ability& ability, int owner, const KartList& met);
  void SetSilent(bool silent) { silent_ = silent; }

 private:
  // Motion.cpp
  void Drive(int kart, uint32_t word, float dt);
  void Turn(int kart, uint32_t word, float dt);
  float WheelOf(int kart, uint32_t word) const;
  void HopAndDrift(int kart, uint32_t word, bool helpless, float dt);
  float DriftRate(int kart, float wheel, float dt);
  float SteerRate(int kart, float dt);
  void FollowNose(int kart, float dt);
  void Accelerate(int kart, uint32_t word, float dt);
  void Travel(int kart, float dt);
  void KeepToRoad(int kart, const Track::Ground& ground, bool gap);
  void Fly(int kart, const Track::Ground& ground, bool gap, float dt);
  void Land(int kart);
  void MeetPad(int kart);
  void EndDrift(int kart, bool paid);
  // Collisions.cpp
  void MeetWall(int kart, const Track::Ground& ground);
  void MeetKarts();
  void MoveMovers(float dt);
  void MeetMovers();
  // Driver.cpp
  uint32_t Think(int kart, float dt);
  // Race.cpp
  Driver DrawDriver(const AiRow& row, float shared);
  void Start();
  void Count(int kart, float dt);
  void Lead(int lap);
  void Eliminate(int leader);
  void VisitCheckpoint(Kart& kart) const;
  void Judge(float dt);
  void Slipstream(float dt);
  void ScoreDrift(int kart, float dt);
  // Items.cpp
  void PickUp(int kart);
  void DrawItem(int kart);
  void SpendItem(int kart);
  void UseItem(int kart, uint32_t word, float dt);
  void UseSecondStage(int kart, uint32_t word);
  bool CanAct(int kart) const;
  void BeginUse(int kart, const Ability& ability, Kart::Use& use, bool back);
  bool StepUse(int kart, Kart::Use& use, bool pressed, bool back, float dt);
  void Release(int kart, const Ability& ability, bool back, uint8_t* met);
  void FillTank(int kart, float dt);
  // RoleSkills.cpp
  void UseSkill(int kart, uint32_t word, float dt);
  // ItemEffects.cpp
  void RunSpells(int kart, float dt);
  bool AreFriends(int kart, int other) const;
  KartList Targets(const Part<Target>& target, int user) const;
  bool Defend(int kart);
  void Harm(int kart, const Ability& ability, const Part<EffectKind>& effect, int owner);
  void Help(int kart, const Ability& ability);
  void Blink(int kart, float metres);
  void Leap(int kart, float speed);
  void Touch(int kart, int other);
  // Things.cpp
  int32_t Launch(int user, const Ability& ability, const Part<Body>& body, bool back);
  void MoveThings(float dt);
  void CarryThings(float dt);
  void MoveThing(Thing& thing, const Ability& ability, float dt);
  void Roll(Thing& thing, float dt);
  void Sink(Thing& thing, float dt);
  void Fall(Thing& thing, const Ability& ability);
  void Cling(Thing& thing, const Ability& ability, float dt);
  void Circle(Thing& thing);
  int Toucher(const Thing& thing, float reach) const;

  AbilityBook abilities_{desc};
  std::array<KartRow, MAX_KART_CNT> rows_;
  std::array<bool, MAX_KART_CNT> managed_{};
  struct Gate {
    size_t checkpoint;
    float along;
  };
  std::vector<Gate> gates_;  // those of this race, in their order
  bool silent_ = false;
};

}  // namespace sim
