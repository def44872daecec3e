/*
 * Turns the flat byte description of a race into a WorldDesc, or gives nothing and a reason. Read
 * goes strictly front to back: opening values, rule tables, the level, recording settings, then
 * the racers. One Take overload per row type does the reading, and all of them move the same In
 * cursor, so the order of the calls is the format itself. After the bytes are read, the seed is
 * mixed from their raw form; only then are values checked, repaired and completed with each
 * racer's skill.
 */
#include "simulation/WorldDesc.h"

#include <algorithm>
#include <cstdlib>

#include "simulation/Packed.h"

namespace sim {

namespace {

// Upper bounds handed to TakeCount, so that a count read from the data cannot ask for a vector of
// any size.
constexpr int kMostRows = 4096, kMostEffects = 16;

// Rules.def lists the fields; here each entry becomes a read into `row`, while in WorldDesc.h the
// same entry declares the member. The order of entries in Rules.def is therefore also the order of
// the bytes.
#define F(name) row.name = in.Take<float>();
#define H(name) row.name = in.Take<int16_t>();
#define SKIP_F in.Take<float>();
#define SKIP_H in.Take<int16_t>();
// A value that is present in the bytes but has no member: UNREAD(H, x) turns into SKIP_H, which
// reads two bytes and drops them. Without that read, every later field would be taken from the
// wrong place.
#define UNREAD(kind, name) SKIP_##kind
void Take(In& in, GlobalRules& row) {
#define GLOBAL_FIELDS
#include "simulation/Rules.def"
#undef GLOBAL_FIELDS
}
void Take(In& in, KartRow& row) {
#define KART_FIELDS
#include "simulation/Rules.def"
#undef KART_FIELDS
}
void TakeEffects(In& in, std::vector<Effect>& effects) {
  // An effect takes 14 bytes: 2 for comp and 4 for each of its three floats.
  effects.resize(in.TakeCount<int32_t>(14, kMostEffects));
  for (Effect& effect : effects)
    effect.comp = in.Take<int16_t>(), effect.param1 = in.Take<float>(), effect.param2 = in.Take<float>(),
    effect.param3 = in.Take<float>();
}
void Take(In& in, ItemRow& row) {
#define ITEM_FIELDS
#include "simulation/Rules.def"
#undef ITEM_FIELDS
  // The effects follow the fixed fields, with their own count in front.
  TakeEffects(in, row.effects);
}
void Take(In& in, SurfaceRow& row) {
#define SURFACE_FIELDS
#include "simulation/Rules.def"
#undef SURFACE_FIELDS
}
void Take(In& in, OddsRow& row) {
  in.Take<int16_t>();  // its number
  // The comma operator runs from left to right, so the table is read before the distance. Function
  // arguments would not promise that order.
  row.table = in.Take<int16_t>(), row.distance = in.Take<int32_t>();
  in.Take<int16_t>();  // the sum of the weights
  for (int16_t& weight : row.weight) weight = in.Take<int16_t>();
}

// Splits at colons: "10:20.5" gives 10 from places 0 to 2, then 20.5 from 3 to 7, and stops at 8.
// Empty text gives no numbers, a colon at the end adds none, and an empty piece between two colons
// counts as 0.
std::vector<float> Numbers(const std::string& text) {
  std::vector<float> numbers;
  for (size_t at = 0; at < text.size();) {
    size_t end = std::min(text.find(':', at), text.size());
    numbers.push_back(std::strtof(text.substr(at, end - at).c_str(), nullptr));
    at = end + 1;
  }
  return numbers;
}
// Pairs the two lists by place; the shorter one decides the length. Distances "0:120:300" with ids
// "5:7" give (0, 5) and (120, 7), and 300 is dropped.
std::vector<std::pair<float, int>> Actions(const std::string& distances, const std::string& ids) {
  auto places = Numbers(distances), actions = Numbers(ids);
  std::vector<std::pair<float, int>> list;
  for (size_t i = 0; i < places.size() && i < actions.size(); ++i)
    list.emplace_back(places[i], static_cast<int>(actions[i]));
  return list;
}
void Take(In& in, AiRow& row) {
#define AI_FIELDS
#include "simulation/Rules.def"
#undef AI_FIELDS
  // Four texts in fixed order: distances and ids for the normal laps, then distances and ids for
  // the last one.
  std::string texts[4];
  for (std::string& text : texts) text = in.TakeText();
  row.normal = Actions(texts[0], texts[1]);
  row.final = Actions(texts[2], texts[3]);
}
void Take(In& in, AiActionRow& row) {
#define AI_ACTION_FIELDS
#include "simulation/Rules.def"
#undef AI_ACTION_FIELDS
}
void Take(In& in, SkillRow& row) {
#define SKILL_FIELDS
#include "simulation/Rules.def"
#undef SKILL_FIELDS
  TakeEffects(in, row.effects);
}
#undef F
#undef H
#undef UNREAD

// `least` is the smallest number of bytes one row takes up, as 14 is for an effect. The type of
// the row picks the Take overload, so a new table needs only its own overload and a call at the
// right place in Read.
template <class Row>
void TakeRows(In& in, std::vector<Row>& rows, size_t least) {
  rows.resize(in.TakeCount<int32_t>(least, kMostRows));
  for (Row& row : rows) Take(in, row);
}

void Take(In& in, Racer& racer) {
  racer.startPos = in.Take<uint8_t>();
  racer.size = in.TakeV3();
  if (racer.size.x <= 0) racer.size = {1, 1, 2};  // the program did not know its model
  racer.team = in.Take<uint8_t>();
  racer.ai = in.Take<uint8_t>() != 0;
  racer.aiId = in.Take<int32_t>();
  in.Take<int32_t>();  // the kart of a computer driver: `row` has what it can do
  // Two bytes for each path, and at most 64 of them.
  racer.paths.resize(in.TakeCount<int16_t>(2, 64));
  for (int16_t& path : racer.paths) path = in.Take<int16_t>();
  in.Take<int16_t>(), in.Take<int16_t>();  // kart and tyres, likewise
  racer.role = in.Take<int16_t>();
  racer.playerLevel = in.Take<int16_t>(), racer.roleLevel = in.Take<int16_t>();
  Take(in, racer.row);
  for (Wheel& wheel : racer.wheels) {
    in.Take<uint8_t>(), in.Take<uint8_t>();  // whether there is one, and its place
    wheel.pos = in.TakeV3();
    in.Take<float>();  // its radius
    wheel.length = in.Take<float>(), wheel.jumpSpeed = in.Take<float>(), wheel.acc = in.Take<float>(),
    wheel.damp = in.Take<float>();
  }
}

// The 64-bit FNV-1a step: xor the byte in, then multiply. The running hash goes in and comes out,
// so mixing several pieces one after another equals mixing them joined together.
uint64_t Mix(uint64_t hash, const uint8_t* data, size_t size) {
  for (size_t i = 0; i < size; ++i) hash = (hash ^ data[i]) * 0x100000001b3ull;
  return hash;
}

// Numbers that a race cannot do without get sensible ones, so that no table can divide by zero.
void Sane(KartRow& row) {
  // A row of zeros leaves here with mass 1, max_speed 5, acc 1 and jump_up_time 0.05, while
  // jump_height may stay 0.
  row.mass = Clamp(row.mass, 1.0f, 100000.0f);
  row.max_speed = Clamp(row.max_speed, 5.0f, 1000.0f);
  row.acc = Clamp(row.acc, 1.0f, 1000.0f);
  row.traction = Clamp(row.traction, 0.5f, 60.0f);
  row.jump_up_time = Clamp(row.jump_up_time, 0.05f, 2.0f);
  row.jump_height = Clamp(row.jump_height, 0.0f, 5.0f);
  for (float* degrees : {&row.turn_chassis_vis_angle, &row.turn_wheel_vis_angle, &row.slide_chassis_vis_angle,
                         &row.slide_wheel_vis_angle, &row.drift_chassis_vis_angle, &row.drift_wheel_vis_angle,
                         &row.turn_tilt, &row.slide_tilt, &row.drift_tilt})
    *degrees = Clamp(*degrees, -90.0f, 90.0f);
  row.drift_wheel_vis_max_angle = Clamp(row.drift_wheel_vis_max_angle, 0.0f, 90.0f);
  for (float* speed : {&row.turn_vis_angle_speed, &row.slide_vis_angle_speed, &row.drift_vis_angle_speed})
    *speed = Clamp(*speed, 0.0f, 3600.0f);
}

}  // namespace

std::optional<WorldDesc> WorldDesc::Read(const uint8_t* data, size_t size, std::string& problem) {
  // Stores the reason and yields nullopt in one expression, so each check below is a single
  // return. What has been read so far is dropped with `desc`.
  auto fail = [&](std::string text) { return problem = std::move(text), std::nullopt; };
  In in(data, size);
  WorldDesc desc;
  desc.self = in.Take<uint8_t>();
  desc.laps = in.Take<int16_t>();
  desc.mode = in.Take<RzInGameMode>();
  desc.subMode = in.Take<RzSingleGameMode>();
  desc.kind = in.Take<RzMultiMode>();
  // Set before the check of the local kart further down, which lets a server pass without one.
  if (desc.kind == MM_NET_SERVER) desc.self = kNobody;
  in.Take<uint8_t>();  // whether somebody looks for faults
  desc.oddsTable = in.Take<int16_t>();
  desc.nitroAngle = in.Take<float>();
  desc.timeLimit = in.Take<float>();
  desc.checkpointGroup = in.Take<int16_t>();
  in.Take<uint8_t>();  // the lesson: the program leads through it
  desc.skipCountDown = in.Take<uint8_t>() != 0;
  desc.collapseTime = in.Take<float>();
  Take(in, desc.global);
  TakeRows(in, desc.items, 88);
  TakeRows(in, desc.surfaces, 68);
  TakeRows(in, desc.odds, 54);
  TakeRows(in, desc.ais, 70);
  std::vector<KartRow> unread;  // karts of computer drivers: each racer brings his own row
  // Their bytes must still be passed over, or the tables after them would be read from the wrong
  // place.
  TakeRows(in, unread, 170);
  TakeRows(in, desc.aiActions, 36);
  TakeRows(in, desc.skills, 106);
  // One question covers all reads up to here. It comes before the cursor's position is used to
  // find the level.
  if (!in.Ok()) return fail("the tables do not fit into the description");

  // The level's own header says how long it is.
  const uint8_t* level = data + (size - in.Left());
  size_t levelSize = 0;
  if (in.Left() >= 16) {
    In head(level, 16);
    head.Take<uint32_t>(), head.Take<uint32_t>();
    // The third number of the header counts the bytes after the 16 of the header itself: 1000
    // there means a level of 1016 bytes.
    levelSize = 16 + static_cast<size_t>(head.Take<uint32_t>());
  }
  // Zero is left when not even 16 bytes remained for the header.
  if (levelSize == 0 || levelSize > in.Left())
    return fail(std::string(kBadLevel) + "it does not fit into the description");
  auto track = Track::Read(level, levelSize, problem);
  if (!track) return fail(kBadLevel + problem);
  desc.track = std::move(*track);
  // Track::Read worked on the pointer, so the cursor still stands at the start of the level and
  // has to be moved past it.
  in.TakeBytes(levelSize);
  // The end of the level, kept for the seed. It must be noted before the recording settings are
  // read, as those stay out of it.
  size_t shaping = size - in.Left();

  in.Take<int16_t>();  // the version of recordings, which are known by their first bytes; so below
  desc.recordMaxTime = in.Take<float>(), desc.recordDt = in.Take<float>(), desc.recordMode = in.Take<RzRecordMode>();
  in.Take<int16_t>();
  desc.playMode = in.Take<RzReplayMode>(), desc.champion = in.Take<uint8_t>();
  // Only with a play mode set do a length and the bytes of a replay follow, one mebibyte at most.
  if (desc.playMode != RzReplayMode::RM_None) {
    size_t length = in.TakeCount<int32_t>(1, 1 << 20);
    auto bytes = in.TakeBytes(length);
    desc.replay.assign(bytes.begin(), bytes.end());
  }
  // Noted before the count is read, so that the number of racers is part of the seed too.
  size_t racersAt = size - in.Left();
  desc.racers.resize(in.TakeCount<int16_t>(477, MAX_KART_CNT));
  for (Racer& racer : desc.racers) Take(in, racer);
  if (!in.Ok()) return fail("the list of karts does not fit into the description");

  // The seed leaves out who looks on and what is recorded: every side of a linked race draws the same chances.
  desc.seed = Mix(0xcbf29ce484222325ull, data + 1, 6);
  // Byte 0, which is `self`, and bytes 7 and 8 are left out. These offsets are fixed numbers:
  // whoever adds, removes or widens one of the opening reads must move them as well.
  desc.seed = Mix(desc.seed, data + 9, shaping - 9);
  desc.seed = Mix(desc.seed, data + racersAt, size - in.Left() - racersAt);

  if (desc.laps < 1 || desc.laps > MAX_LAP_NUM) return fail("a race has 1 to 1000 laps");
  if (desc.kind > MM_NET_CLIENT || desc.mode < IGM_Item || desc.mode > IGM_Speed) return fail("unknown kind of race");
  if (desc.subMode < SubMode_None || desc.subMode > SubMode_TimeLimit) return fail("unknown kind of single race");
  // With four racers, `self` may be 0 to 3. An empty list of racers is let through, as is a
  // server, whose `self` is kNobody.
  if (!desc.racers.empty() && desc.self >= desc.racers.size() && desc.kind != MM_NET_SERVER)
    return fail("the local kart does not exist");
  if (desc.surfaces.size() < kPuddle) return fail("the road-material table lacks rows");
  if (desc.surfaces.size() < kSurfaces) desc.surfaces.resize(kSurfaces);  // older tables know no puddles
  // Written so that NaN, which fails every comparison, also ends up as 1.
  desc.nitroAngle = desc.nitroAngle > 0.05f ? desc.nitroAngle : 1;
  for (Racer& racer : desc.racers) {
    Sane(racer.row);
    // Sides of 0.1 or less, and NaN, get a usual size; large ones are cut. {0.05, 9, 2} becomes
    // {1.3, 4, 2}.
    racer.size = {racer.size.x > 0.1f ? Min(racer.size.x, 4) : 1.3f, racer.size.y > 0.1f ? Min(racer.size.y, 4) : 1,
                  racer.size.z > 0.1f ? Min(racer.size.z, 6) : 2};
    // Takes the first row of the racer's role that is one level above roleLevel: level 0 looks for
    // skill_level 1. Without a match `skill` stays -1. The result is an index, so desc.skills must
    // keep its order from here on.
    if (racer.playerLevel > desc.global.role_skill_min_level)
      for (size_t i = 0; i < desc.skills.size() && racer.skill < 0; ++i)
        if (desc.skills[i].role_id == racer.role && desc.skills[i].skill_level == racer.roleLevel + 1)
          racer.skill = static_cast<int>(i);
  }
  return desc;
}

}  // namespace sim
