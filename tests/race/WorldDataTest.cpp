// What the race simulation is told about a race, byte for byte.
#include <gtest/gtest.h>

#include <map>

#include "config/RzConfig.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"
#include "setup/RzWorldData.h"

using namespace engine;

namespace {

// Runs one export into an empty writer and hands back its bytes, so that each expectation starts
// at offset 0.
Bytes Written(const auto& write) {
  ByteWriter out;
  write(out);
  return out.Take();
}
// Appends a fresh row and returns a pointer that shares it with the table, so the caller fills it
// in where it stands. Rows are found by their order here: the first added is number 0.
template <class Row>
std::shared_ptr<Row> Add(config::Rows<Row>& rows) {
  return rows.emplace_back(std::make_shared<Row>());
}

// One kart with wheels at the corners, the back ones higher.
struct WorldDataTest : testing::Test {
  // The game's one set of tables. It is emptied before and after each test, so that a test sees no
  // rows but its own.
  RzConfig& tables = RzConfig::Instance();
  void SetUp() override {
    tables = {};
    // Sends big wheels to suspension row 1. The second wheel below, of _type 2, is such a one, and
    // row 1 differs from row 0 in its scale and length, 3 against 1.5.
    Add(tables.KartBodyCfg.kart_bodies)->_susBigId = 1;
    Add(tables.KartBodyExCfg.kart_bodies_ex)->size_Z = 2;
    Add(tables.KartRoleCfg.kart_roles)->_kartScale = 2;
    auto wheel = Add(tables.KartWheelCfg.kart_wheels);
    wheel->_radius = 0.25f;
    Add(tables.KartWheelCfg.kart_wheels)->_type = 2;
    for (float scale : {1.5f, 3.0f}) {
      Add(tables.KartSuspensionCfg.kart_suspensions)->_wheelScale = scale;
      auto places = Add(tables.KartSuspensionExCfg.kart_suspensions_ex);
      // Four bits are set, for the four corner wheels; WP_CF has to come out as not valid.
      places->wheel_exist = 0xa5;
      places->LF_pos_Y = places->RF_pos_Y = 0.3f;
      places->LB_pos_Y = places->RB_pos_Y = 0.35f;
      places->RB_Sus_Len = scale;
    }
    // The weights are chosen to add up to something recognisable: kart 0 with 100, a wheel set
    // with 10 and a driver with 1 give the 111 that OtherPhysicsKeepTheWeight expects.
    for (float mass : {100.0f, 7.0f}) Add(tables.KartCfg.karts)->mass = mass;
    for (int i = 0; i < 2; ++i) Add(tables.WheelParamCfg.wheels)->mass = 10;
    Add(tables.CharParamCfg.chars)->mass = 1;
  }
  void TearDown() override { tables = {}; }
  // Makes a kart from a racer's choice of parts and works out its physics, which needs the rows
  // from SetUp.
  static RzWorldKartData Made(int wheels = 0) {
    RzPlayerData racer;
    racer.wheelId = wheels;
    RzWorldKartData kart = RzWorldKartData::Of(racer, -1);
    // Fills wheel_phys_cfg, which KartsStandOnTheirWheels reads directly.
    kart.GenKartPhys();
    return kart;
  }
};

}  // namespace

TEST(Buffers, ValuesArePackedLittleEndian) {
  struct {
    // A plain function pointer, which is enough because the lambdas capture nothing. The cases
    // include 70000, which is cut to its lower 16 bits, 0x1170, and a text whose length counts
    // bytes and not letters.
    void (*write)(ByteWriter&);
    Bytes bytes;
  } const cases[] = {
      {[](ByteWriter& out) { RzUtility::ExportInt16(-2, out); }, {0xfe, 0xff}},
      {[](ByteWriter& out) { RzUtility::ExportInt16(70000, out); }, {0x70, 0x11}},
      {[](ByteWriter& out) { RzUtility::ExportFloat(1, out); }, {0, 0, 0x80, 0x3f}},
      {[](ByteWriter& out) { RzUtility::ExportString("", out); }, {0}},
      {[](ByteWriter& out) { RzUtility::ExportString("é", out); }, {2, 0xc3, 0xa9}},
      {[](ByteWriter& out) {
         RzUtility::ExportVector3({0, 1, 0}, out);
       },
       {0, 0, 0, 0, 0, 0, 0x80, 0x3f, 0, 0, 0, 0}},
      {[](ByteWriter& out) { RzReplayData().Export(out); }, {2, 0, 0, 0, 0x96, 0x43, 0, 0, 0, 0x3f, 0, 2, 0, 0, 0}},
  };
  for (auto& [write, bytes] : cases) EXPECT_EQ(Written(write), bytes);
  // The length goes out in groups of seven bits, lowest first, with the top bit set while more
  // follow: 200 = 128 + 72 becomes 0xc8 and 1. With the 200 letters that is 202 bytes.
  Bytes longText = Written([](ByteWriter& out) { RzUtility::ExportString(std::string(200, 'x'), out); });
  EXPECT_EQ(longText.size(), 202u);
  EXPECT_EQ(longText[0], 0xc8);
  EXPECT_EQ(longText[1], 1);
}

TEST_F(WorldDataTest, TheDescriptionBeginsWithTheRules) {
  RzWorldData world;
  Bytes buffer(4096);
  EXPECT_ANY_THROW(world.Export(buffer)) << "no course";
  world.lvData.levelBytes = {0xaa, 0xbb};
  // Returns how many bytes were written; the rest of the larger buffer isn't part of the
  // description.
  size_t size = world.Export(buffer);
  const Bytes header = {0,    0xe8, 3, 0,    0,    0xff, 0xff, 0, 0, 0, 0, 0,    0,   0x80,
                        0x3f, 0,    0, 0x80, 0xbf, 0,    0,    0, 0, 0, 0, 0x80, 0xbf};
  EXPECT_EQ(Bytes(buffer.begin(), buffer.begin() + 27), header);
  // One row of common rules and seven empty tables; the course; the replay settings; no karts.
  ASSERT_EQ(size, 27u + 340 + 7 * 4 + 2 + 15 + 2);
  // 395 = 27 + 340 + 7 * 4, the end of the tables. The two bytes of the course stand there as
  // given, and the replay settings begin right behind them.
  EXPECT_EQ(Bytes(buffer.begin() + 395, buffer.begin() + 399), (Bytes{0xaa, 0xbb, 2, 0}));
  // One byte too few has to be an error, not a description that is cut off.
  EXPECT_ANY_THROW(world.Export(std::span(buffer).first(size - 1))) << "it must fit";
}

TEST_F(WorldDataTest, KartsStandOnTheirWheels) {
  RzWorldKartData kart = Made();
  // Kart scale 2 times radius 0.25 times wheel scale 1.5 gives 0.75.
  for (int slot : {WP_LF, WP_RF}) EXPECT_FLOAT_EQ(kart.wheel_phys_cfg[slot].wheel_radius, 2 * 0.25f * 1.5f);
  // The back wheels sit 0.35 - 0.3 = 0.05 higher and grow by that much before the kart is scaled:
  // 2 * 0.425 = 0.85. So both pairs touch the same ground, 0.3 - 0.375 = 0.35 - 0.425.
  for (int slot : {WP_LB, WP_RB}) EXPECT_FLOAT_EQ(kart.wheel_phys_cfg[slot].wheel_radius, 2 * (0.05f + 0.25f * 1.5f));
  EXPECT_EQ(kart.wheel_phys_cfg[WP_CF].is_valid, 0);
  EXPECT_EQ(kart.wheel_phys_cfg[WP_RB].suspension.length, 1.5f);
  EXPECT_EQ(Made(1).wheel_phys_cfg[WP_RB].suspension.length, 3.0f) << "big wheels stand on the big suspension";
}

TEST_F(WorldDataTest, AKartRecordHasEightWheelsAndItsRoads) {
  RzWorldKartData kart = Made();
  size_t plain = Written([&](ByteWriter& out) { kart.Export(out); }).size();
  EXPECT_EQ(plain, 477u);
  // Two roads of two bytes each make the record four bytes longer. Their number is at offset 23
  // and they follow it; 70000 is cut to 16 bits here as well.
  kart.CopyTrackData({70000, 1});
  Bytes bytes = Written([&](ByteWriter& out) { kart.Export(out); });
  EXPECT_EQ(bytes.size(), 481u);
  EXPECT_EQ(Bytes(bytes.begin() + 23, bytes.begin() + 29), (Bytes{2, 0, 0x70, 0x11, 1, 0}));
  // The tables hold karts 0 and 1, so there is no row for this one and the export has to throw.
  kart.kartId = 2;
  EXPECT_ANY_THROW(Written([&](ByteWriter& out) { kart.Export(out); })) << "a kart without physics";
}

// Computer drivers and races through the camera have physics of their own, but weigh what they are seen in.
TEST_F(WorldDataTest, OtherPhysicsKeepTheWeight) {
  // Offsets in the exported record of a kart without roads; roads come earlier in the record and
  // would push both back.
  constexpr size_t kMass = 37, kMaxSpeed = 41;
  // Exports anew at each call, so a change to the kart or to the race shows in the next value.
  auto value = [](const RzWorldKartData& kart, size_t at) {
    Bytes bytes = Written([&](ByteWriter& out) { kart.Export(out); });
    return ByteReader(std::span(bytes).subspan(at)).Read<float>();
  };
  // Each row's speed is its own number, so the speed read back names the row that was used.
  for (int i = 0; i < 38; ++i) Add(tables.AIKartCfg.ai_karts)->max_speed = static_cast<float>(i);
  Add(tables.AIActionCfg.ai_actions);
  RzWorldKartData kart = Made();
  EXPECT_EQ(value(kart, kMass), 111);
  EXPECT_EQ(value(kart, kMaxSpeed), 0);
  // The speed now comes from row 5 of the computers' karts, while the weight is still that of the
  // parts: 100 + 10 + 1.
  kart.ai_player = 1, kart.ai_id = 0, kart.ai_kart_id = 5;
  EXPECT_EQ(value(kart, kMass), 111);
  EXPECT_EQ(value(kart, kMaxSpeed), 5);
  // The kind of race wins over the driver's own ai_kart_id: row 37 is used although 5 is still
  // set.
  RzData::Instance().ingameData.iGameSubType = RzInGameSubType::IGST_AR;
  EXPECT_EQ(value(kart, kMaxSpeed), 37);
  RzData::Instance().ingameData.Reset();
}

// The simulation reads by position what the tables write: both must name the same fields in the same order.
TEST(WorldData, TheSimulationNamesTheFieldsAlike) {
  // The names that Schema.def gives as share. Fields marked SIM are compared; the others stay with
  // the game.
  enum { OWN, SIM };
  std::map<std::string, std::string> written, read;
  std::string row;
  // Adds one line to the table that ROW named last, such as "F mass". The underscore in front of
  // some names is dropped, as the simulation's names do without it.
  auto add = [&](char kind, std::string name, int share) {
    if (name[0] == '_') name.erase(0, 1);
    // The brackets matter: without them the char would be added to the literal's address instead
    // of being joined to the text.
    if (share == SIM) written[row] += kind + (" " + name + "\n");
  };
// These macros turn each entry of Schema.def into a statement that runs here, in the order of the
// file. TEXT expands to nothing, so texts don't take part in the comparison.
#define ROW(name) row = #name;
#define SHORT(name, share) add('H', #name, share);
#define INT(name, share) add('I', #name, share);
#define FLOAT(name, share) add('F', #name, share);
#define TEXT(name, share)
#include "config/Schema.def"
// On the simulation's side a field becomes a literal, and neighbouring literals join into one
// text. That is why Rules.def can be included in the middle of an assignment.
#define F(name) "F " #name "\n"
#define H(name) "H " #name "\n"
#define GLOBAL_FIELDS
  // The macro defined just before picks one section of Rules.def. It has to be undefined again
  // before the next include, or that one would bring this section along.
  read["RzWorldGlobalCfg"] =
#include "simulation/Rules.def"
      ;
#undef GLOBAL_FIELDS
#define KART_FIELDS
  read["RzKartUnitCfg"] =
#include "simulation/Rules.def"
      ;
#undef KART_FIELDS
#define ITEM_FIELDS
  read["RzToolUnitCfg"] =
#include "simulation/Rules.def"
      ;
#undef ITEM_FIELDS
#define SURFACE_FIELDS
  read["RzRoadMatUnitCfg"] =
#include "simulation/Rules.def"
      ;
#undef SURFACE_FIELDS
#define AI_FIELDS
  read["RzAIActionUnitCfg"] =
#include "simulation/Rules.def"
      ;
#undef AI_FIELDS
#define AI_ACTION_FIELDS
  read["RzAISingleActionUnitCfg"] =
#include "simulation/Rules.def"
      ;
#undef AI_ACTION_FIELDS
#define SKILL_FIELDS
  read["RzRoleSkillUnitCfg"] =
#include "simulation/Rules.def"
      ;
  // Compares text with text, so a missing field, another type and a changed order all show. A
  // table that Schema.def doesn't name gives an empty text here and fails too.
  for (const auto& [name, fields] : read) EXPECT_EQ(written[name], fields) << name;
}
