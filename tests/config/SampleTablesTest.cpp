// The packed sample content, as a player gets it: what no schema can see.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "core/StringUtils.h"
#include "engine/Files.h"

using LuaSystem::ConfigHelper;

namespace {

// The tables are loaded once for the whole suite, after the types are registered. The data folder
// is one that no test here writes to, so a patched copy left by another test does not stand in for
// the packed content.
class SampleTables : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    app::RegisterAllTypes();
    engine::files::SetFolders("", testing::TempDir() + "no_patches", "");
    RzConfig::Instance().LoadAllEx();
  }
  // A reference to the shared instance, not a copy, so tests must leave the rows as they are.
  const RzConfig& tables = RzConfig::Instance();
};

// Tables find a row by its place and ignore the id inside it, so the two must agree: a row with id
// 5 in place 4 would be handed out for 4. An empty table fails separately, because the loop alone
// would pass it.
template <class Row>
void ExpectIds(const config::Rows<Row>& rows, int16_t Row::*id, const char* table) {
  EXPECT_FALSE(rows.empty()) << table;
  for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i].get()->*id, static_cast<int>(i)) << table;
}

}  // namespace

TEST_F(SampleTables, IdsArePlaces) {
  ExpectIds(tables.KartCfg.karts, &RzKartUnitCfg::id, "karts");
  ExpectIds(tables.KartRoleCfg.kart_roles, &RzKartRoleUnitCfg::id, "drivers");
  ExpectIds(tables.SectionCfg.sections, &RzSectionUnitCfg::sectionId, "sections");
  // This copies the list of row pointers, so dropping the lessons below leaves the shared table
  // whole.
  auto courses = tables.TrackCfg.tracks;
  std::erase_if(courses, [](const auto& course) { return course->isNew == 1; });  // the menu does not count lessons
  ExpectIds(courses, &RzTrackUnitCfg::trackId, "tracks");
  ExpectIds(tables.AIActionCfg.ai_actions, &RzAIActionUnitCfg::id, "behaviours");
  // Bodies, extended bodies and karts are tables of equal length, as are characters and drivers,
  // so that one number can be used in each of them.
  EXPECT_EQ(tables.KartBodyCfg.kart_bodies.size(), tables.KartCfg.karts.size());
  EXPECT_EQ(tables.KartBodyExCfg.kart_bodies_ex.size(), tables.KartCfg.karts.size());
  EXPECT_EQ(tables.CharParamCfg.chars.size(), tables.KartRoleCfg.kart_roles.size());
  EXPECT_EQ(tables.ToolCfg.tools.size(), 22u);
}

TEST_F(SampleTables, RewardsParseAndNameItems) {
  std::vector<std::string> texts;
  for (auto& row : tables.SectionCfg.sections)
    texts.insert(texts.end(), {row->oneStarRewardItem, row->twoStarRewardItem, row->threeStarRewardItem, row->rewards});
  for (auto& row : tables.ActivityCfg.activities) texts.push_back(row->rewards);
  for (auto& row : tables.RewardGroupCfg.rewardGroups) texts.push_back(row->rewardList);
  // Each reward text is parsed the way the game does it, and every item that comes out must find
  // its own configuration row.
  for (const std::string& text : texts)
    for (auto& item : ConfigHelper::StringToRewardItems(text)) EXPECT_TRUE(item->Cfg()) << text;
  // A unit lost on the way through the helper would make the first number smaller.
  EXPECT_EQ(ConfigHelper::SevenDayCheckInUnits().size(), tables.SevenDayCheckInCfg.units.size());
}

// Follows references from row to row: chapter to section, section to track, and opponent text to
// five tables. Each lookup that fails names the id or text to mend.
TEST_F(SampleTables, OpponentsAndChaptersNameRowsThatExist) {
  for (auto& chapter : ConfigHelper::GetAllChapCfg())
    for (int id : ConfigHelper::GetChapSectionList(chapter->chapId)) {
      auto section = ConfigHelper::GetSectionById(id);
      // Stops the test here, because the next line reads through the section pointer.
      ASSERT_TRUE(section) << id;
      EXPECT_TRUE(ConfigHelper::GetTrackById(section->sectionTrackId)) << id;
    }
  for (auto& section : tables.SectionCfg.sections)
    for (const std::string& text : {section->AIPosition1, section->AIPosition4, section->AIPosition7}) {
      // A section may leave a position without an opponent.
      if (text.empty()) continue;
      // The five numbers are, in order, behaviour, kart, body, driver and wheel. For example,
      // "2:1:1:0:3" asks for behaviour 2, kart 1, body 1, driver 0 and wheel 3.
      auto parts = StringUtils::Split(text, ':');
      ASSERT_EQ(parts.size(), 5u) << text;
      auto id = [&](size_t i) { return *StringUtils::ParseInt(parts[i]); };
      EXPECT_TRUE(tables.AIActionCfg.GetRzAIActionUnitCfg(id(0)) && tables.AIKartCfg.GetRzKartUnitCfg(id(1)) &&
                  tables.KartBodyCfg.GetRzKartBodyUnitCfg(id(2)) && tables.KartRoleCfg.GetRzKartRoleUnitCfg(id(3)) &&
                  tables.KartWheelCfg.GetRzKartWheelUnitCfg(id(4)))
          << text;
    }
}

// Ids that the program puts together from a name and a number, and those that the tables write out.
TEST_F(SampleTables, ThingsHaveTextsInEveryLanguage) {
  std::vector<std::string> ids;
  // Counts from zero, so a count of 3 gives RoleName_0 to RoleName_2. That fits the rows only
  // while ids equal places, which IdsArePlaces checks for drivers and sections.
  auto number = [&](const char* name, size_t count) {
    for (size_t i = 0; i < count; ++i) ids.push_back(name + std::to_string(i));
  };
  // Tracks use their own id instead of a count, since the table also holds lessons, which the
  // check of places leaves out.
  for (auto& row : tables.TrackCfg.tracks) ids.push_back("Track_" + std::to_string(row->trackId));
  number("RoleName_", tables.KartRoleCfg.kart_roles.size());
  number("RoleSkill_", tables.KartRoleCfg.kart_roles.size());
  number("SectionAI_", tables.SectionCfg.sections.size());
  number("LicenceExamAI_", tables.LicenceExamCfg.licenceExam.size());
  number("LicenceExam_InGame_", tables.LicenceExamCfg.licenceExam.size());
  for (auto& row : tables.SectionCfg.sections) {
    std::string id = std::to_string(row->sectionId);
    // A condition of "-1" means the star has none, so no text is asked for.
    if (row->oneStarCondition != "-1") ids.push_back("SectionStar1_" + id);
    if (row->twoStarCondition != "-1") ids.push_back("SectionStar2_" + id);
    if (row->threeStarCondition != "-1") ids.push_back("SectionStar3_" + id);
  }
  // From here on the columns hold text ids themselves, written out in the tables.
  for (auto& row : tables.ItemDescCfg.itemDecs) ids.push_back(row->describe);
  for (auto& row : tables.ModuleUnlockCfg.module_unlock_list) ids.insert(ids.end(), {row->_desc, row->_unlockTxt});
  for (auto& row : tables.PlayerLevCfg.playerLevs) ids.push_back(row->unlockShowText);
  for (auto& row : tables.LoadingTipsCfg.loading_tips) ids.push_back(row->_cnt);
  for (auto& row : tables.KartBodyCfg.kart_bodies) ids.push_back(row->_info);
  for (auto& row : tables.KartRoleCfg.kart_roles) ids.push_back(row->_info);
  for (auto& row : tables.ChapterCfg.chaps) ids.insert(ids.end(), {row->chapName, row->info});

  for (auto language : {LanguageType::CN, LanguageType::EN, LanguageType::TW}) {
    LocalizationMgr::SetLanguage(language);
    // Choosing the language that is already set does nothing, so the explicit reload makes sure
    // that the table is read in each round.
    LocalizationMgr::ReLoad();
    for (const std::string& id : ids) {
      if (id.empty()) continue;
      // A text that is missing answers with its own id, so equality is the sign of a gap. A text
      // that reads exactly like its id would fail too.
      EXPECT_NE(LocalizationMgr::GetTextById(id), id);
    }
  }
}
