/*
 * Checks the look-ups and text parsers of ConfigHelper against small tables built by hand. Each
 * test fills rows of the one shared RzConfig, mostly through Add, and then asks ConfigHelper,
 * which reads the same instance. The fixture empties tables and caches before each test, so ids
 * and places come from the test's own rows alone. Rows belong in place before the first look-up of
 * a derived table; after a later change ForgetCaches has to be called.
 */
#include <gtest/gtest.h>

#include "config/ConfigHelper.h"
#include "core/Folders.h"
#include "engine/Files.h"
#include "engine/Types.h"

using LuaSystem::ConfigHelper;

namespace {

RzConfig& Tables() { return RzConfig::Instance(); }

// Hands back the same row that the table holds, so a test can go on changing it after it was
// added.
template <class Row, class F>
std::shared_ptr<Row> Add(config::Rows<Row>& rows, F fill) {
  auto row = std::make_shared<Row>();
  fill(*row);
  rows.push_back(row);
  return row;
}

class ConfigHelperTest : public testing::Test {
 protected:
  void SetUp() override {
    Tables() = RzConfig();
    // Emptying the tables does not reach what was derived from them, so the caches are dropped as
    // well.
    ConfigHelper::ForgetCaches();
  }
};

void AddReward(int id, const char* list) {
  Add(Tables().RewardGroupCfg.rewardGroups, [=](auto& row) { row.rewardId = id, row.rewardList = list; });
}
void AddTip(const char* range, const char* text) {
  Add(Tables().LoadingTipsCfg.loading_tips,
      [=](auto& row) { row._levelRange = range, row._cnt = text, row._typeId = 2; });
}
void AddHat(int hat, const char* hide, const char* show) {
  Add(Tables().RoleHatCfg.role_hat_units,
      [=](auto& row) { row.hat_id = static_cast<int16_t>(hat), row.nodes_to_hide = hide, row.nodes_to_show = show; });
}

}  // namespace

// Ids and places differ on purpose: each look-up must use the one that is its own.
TEST_F(ConfigHelperTest, LooksUpByIdOrByPlace) {
  // Place 0 gets id 2, place 1 gets id 0 and place 2 gets id 1, so no id equals its place.
  for (int id : {2, 0, 1}) {
    auto number = static_cast<int16_t>(id);
    Add(Tables().SectionCfg.sections, [=](auto& row) { row.sectionId = number; });
    Add(Tables().DecoRoleHatCfg.deco_role_hats, [=](auto& row) { row.id = row._modelParamId = number; });
    Add(Tables().DecoKartSkinCfg.deco_kart_skins,
        [=](auto& row) { row._skin_id = row._modelParamId = number, row._kart_id = 5; });
    Add(Tables().ModelParamCfg.chars, [=](auto& row) { row.mass = static_cast<float>(id); });
  }
  // GetSectionCfg compares ids and finds id 2 at place 0. GetSectionById, despite its name, takes
  // the number as a place.
  EXPECT_EQ(ConfigHelper::GetSectionCfg(2), Tables().SectionCfg.sections[0]);
  EXPECT_EQ(ConfigHelper::GetSectionById(2), Tables().SectionCfg.sections[2]);
  EXPECT_EQ(ConfigHelper::GetOneHat(2), Tables().DecoRoleHatCfg.deco_role_hats[0]);
  // Hat 0 stands first and names bonus 2; skin 0 stands second and names bonus 0.
  EXPECT_EQ(ConfigHelper::GetKartUnitCfg(11, 0), Tables().ModelParamCfg.chars[2]);
  // Kind 11 takes its second argument as the hat's place, kind 12 as the skin's id. Both then use
  // _modelParamId as a place in chars. Another kind, such as 5, gives null.
  EXPECT_EQ(ConfigHelper::GetKartUnitCfg(12, 0), Tables().ModelParamCfg.chars[0]);
  EXPECT_EQ(ConfigHelper::GetKartUnitCfg(5, 0), nullptr);
  // Without the kart's own look, which is skin 0.
  EXPECT_EQ(ConfigHelper::GetAllKartSkinsCfg(5).size(), 2u);
}

TEST_F(ConfigHelperTest, MaterialTextsAreAllOrNothing) {
  auto skin = Add(Tables().DecoKartSkinCfg.deco_kart_skins, [](auto& row) { row._skin_id = 4; });
  struct Case {
    const char* text;
    std::optional<ConfigHelper::MaterialMap> map;
  } cases[] = {{"body|red:hood|blue", {{{"body", "red"}, {"hood", "blue"}}}}, {"body|red:hood", {}}, {"", {}}};
  // The text changes between calls without ForgetCaches, so each call has to read the row anew. In
  // the second case "hood" has no partner, and the good pair before it is dropped too: the result
  // is an empty optional, not a shorter map.
  for (auto& [text, map] : cases) {
    skin->_matReplace_ingame = text;
    EXPECT_EQ(ConfigHelper::GetKartSkinReplaceMat(4, true), map) << text;
  }
  EXPECT_FALSE(ConfigHelper::GetKartSkinReplaceMat(5, true));
}

TEST_F(ConfigHelperTest, PowerScoreCutsTowardsZero) {
  auto row = std::make_shared<RzKartUnitCfg>();
  struct Case {
    float speed;
    int score;
  };
  // Without weights the plain values are summed and divided by 15.
  for (auto [speed, score] : {Case{29.9f, 1}, {-29.9f, -1}, {3e38f, 2147483647}}) {
    // 29.9 / 15 is about 1.99 and gives 1; the negative gives -1, where rounding down would give
    // -2. 3e38 / 15 is far beyond an int and is held at the largest one.
    row->max_speed = speed;
    EXPECT_EQ(ConfigHelper::CalPowerScore(row), score) << speed;
  }
  EXPECT_EQ(ConfigHelper::CalPowerScore(nullptr), 0);

  // Rated from 10 to 20 with weight 3: 15 is half, so 150. A range without an extent counts nothing.
  Add(Tables().ScoreWeightCfg.ScoreCfg, [](auto& weight) { weight.weight = 1; });
  Add(Tables().ScoreWeightCfg.ScoreCfg,
      [](auto& weight) { weight.weight = 3, weight.min_value = 10, weight.max_value = 20; });
  // The second weight is the one that rates max_speed. Its 150 is again divided by 15, which gives
  // 10.
  row->max_speed = 15;
  EXPECT_EQ(ConfigHelper::CalPowerScore(row), 10);
}

TEST_F(ConfigHelperTest, GradesBeginAtTheirFloors) {
  auto& floors = Tables().ScoreSectionCfg;
  // The floors run from 10 for B_Plus to 100 for SS_Plus in steps of 10. A score equal to a floor
  // already has that grade, so 99 is still SS and 100 is SS_Plus. Below the lowest floor the grade
  // is B, whatever b_floor says.
  int next = 10;
  for (auto* floor :
       {&floors.b_plus_floor, &floors.a_minus_floor, &floors.a_floor, &floors.a_plus_floor, &floors.s_minus_floor,
        &floors.s_floor, &floors.s_plus_floor, &floors.ss_minus_floor, &floors.ss_floor, &floors.ss_plus_floor})
    *floor = next, next += 10;
  floors.b_floor = 99;  // no part of it
  struct Case {
    int score;
    PowerLevel level;
  };
  for (auto [score, level] : {Case{9, PowerLevel::B},
                              {10, PowerLevel::B_Plus},
                              {30, PowerLevel::A},
                              {99, PowerLevel::SS},
                              {100, PowerLevel::SS_Plus}})
    EXPECT_EQ(ConfigHelper::CalPowerLevelByScore(score), level) << score;
}

TEST_F(ConfigHelperTest, RewardTextsTakeBothSeparators) {
  // Either sign may stand in either position; the numbers are simply taken in pairs of id and
  // count.
  for (const char* text : {"3_10:4_20", "3:10_4:20"}) {
    auto items = ConfigHelper::StringToRewardItems(text);
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[1]->ItemId, 4);
    EXPECT_EQ(items[1]->Count, 20);
  }
  // A missing count, a trailing separator, a count that is no number and an empty text all throw,
  // so no partly read list comes back.
  for (const char* text : {"3", "3_10:", "3_x", ""})
    EXPECT_THROW(ConfigHelper::StringToRewardItems(text), std::invalid_argument) << text;
}

TEST_F(ConfigHelperTest, DerivedTablesFollowAReload) {
  AddReward(1, "3_10");
  EXPECT_EQ(ConfigHelper::GetRewardGroup(1)->at(0)->Count, 10);
  EXPECT_FALSE(ConfigHelper::GetRewardGroup(2));
  // The look-up above may have kept its parsed list, so the new text is sure to count only after
  // ForgetCaches.
  Tables().RewardGroupCfg.rewardGroups[0]->rewardList = "3_11";
  ConfigHelper::ForgetCaches();
  EXPECT_EQ(ConfigHelper::GetRewardGroup(1)->at(0)->Count, 11);
}

TEST_F(ConfigHelperTest, CheckInPeriodsReachToTheirLastSecond) {
  Add(Tables().SevenDayCheckInCfg.units, [](auto& row) {
    row.startYear = row.endYear = 2018, row.startMonth = row.endMonth = 2, row.startDay = 1, row.endDay = 7;
    row.day1Reward = "3_10:4_20";
    // The other days get a short valid text because StringToRewardItems throws on an empty one.
    for (auto* day :
         {&row.day2Reward, &row.day3Reward, &row.day4Reward, &row.day5Reward, &row.day6Reward, &row.day7Reward})
      *day = "3_1";
  });
  auto unit = ConfigHelper::SevenDayCheckInUnits().at(0);
  // Argument 0 is the start of the first day, argument 1 the last second of the end day.
  EXPECT_EQ(unit->FormatDateString("{0:yyyy-MM-dd HH:mm:ss} {1:MM/dd HH:mm:ss}"), "2018-02-01 00:00:00 02/07 23:59:59");
  // Days and items both count from 1: item 2 of day 1 is "4_20". One past the end gives null.
  EXPECT_EQ(unit->GetItem(1, 2)->Count, 20);
  EXPECT_EQ(unit->GetItem(1, 3), nullptr);
  EXPECT_EQ(ConfigHelper::GetCurrSevenDayCheckInUnit(), nullptr);
}

TEST_F(ConfigHelperTest, ModulesOpenAtTheLevelOfTheirFirstRequirement) {
  for (const char* require : {"level_12:coins_5", "level_x", "level_12"})
    Add(Tables().ModuleUnlockCfg.module_unlock_list, [=](auto& row) { row._unlockRequire = require; });
  // Levels must match exactly, so 5 finds nothing although it lies between 0 and 12. The
  // unreadable "level_x" counts as level 0, and "coins_5" plays no part.
  EXPECT_EQ(ConfigHelper::GetUnlockModuleByLevel(12)->size(), 2u);
  EXPECT_EQ(ConfigHelper::GetUnlockModuleByLevel(0)->size(), 1u);
  EXPECT_FALSE(ConfigHelper::GetUnlockModuleByLevel(5));
  EXPECT_EQ(ConfigHelper::GetModuleUnlockLevel(0), 12);
}

TEST_F(ConfigHelperTest, TheFirstLevelRangeThatFitsGivesTheTip) {
  // A tip that is no text id stands for itself, also where no text is known.
  engine::files::SetFolders("", testing::TempDir() + "tips", "");
  ASSERT_TRUE(engine::files::Write(Folders::DataPath() + "config/language.bytes", engine::Bytes(4)));
  AddTip("1_10", "a");
  AddTip("5_20", "b");
  AddTip("1_10", "c");
  // Level 7 fits both ranges, but 1_10 comes first and alone supplies the tips: "a" and "c", with
  // "c" at place 1. Level 11 leaves only 5_20, whose single tip is "b". Level 21 fits no range, so
  // there is no tip and the type is 0.
  EXPECT_EQ(ConfigHelper::GetTipFromLevel(7, 1), "c");
  EXPECT_EQ(ConfigHelper::GetTipFromLevel(11, -1), "b");
  EXPECT_EQ(ConfigHelper::GetTipFromLevel(21, 0), std::nullopt);
  EXPECT_EQ(ConfigHelper::GetTypeByLev(7), 2);
  EXPECT_EQ(ConfigHelper::GetTypeByLev(21), 0);
}

// A hat that is placed twice is a fault of the tables, not a reason to end the start of the game.
TEST_F(ConfigHelperTest, HatsHideNodesByTheEndOfTheirNames) {
  AddHat(0, "Hair", "0");
  AddHat(1, " Hair|Ears ", "0");
  AddHat(2, "Hair", "");
  AddHat(2, "0", "Cap");
  // Builds the hide and show sets from the rows, so it has to follow the last AddHat. Names are
  // split at "|", trimmed and given a leading "_"; "0" and an empty text add no node. The two rows
  // of hat 2 are merged, while hat 0 gets no entry even though its row names a node.
  ConfigHelper::InitHatHideShowInfo();
  using Nodes = std::set<std::string>;
  EXPECT_EQ(ConfigHelper::GetHatHideShowInfo(0), nullptr);
  EXPECT_EQ(ConfigHelper::GetHatHideShowInfo(1)->HideNode, (Nodes{"_Hair", "_Ears"}));
  EXPECT_EQ(ConfigHelper::GetHatHideShowInfo(2)->HideNode, Nodes{"_Hair"});
  EXPECT_EQ(ConfigHelper::GetHatHideShowInfo(2)->ShowNode, Nodes{"_Cap"});
}
