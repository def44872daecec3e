// How hard computer drivers are to beat, for simulated people.
#include <gtest/gtest.h>

#include "config/ConfigHelper.h"
#include "simrun/Person.h"
#include "simrun/RaceSetup.h"

using namespace sim;

namespace {

// The mean place in such races of the menu, two on each course.
float MeanPlace(const std::string& rivals, int laps, Skill skill) {
  float places = 0, races = 0;
  RaceSetup setup;
  setup.humans = 1;
  for (setup.section = 0; auto race = LuaSystem::ConfigHelper::GetSectionById(setup.section); ++setup.section) {
    if (race->sectionInfo != rivals || race->lap != laps || race->mode != static_cast<int>(IGM_Item)) continue;
    for (int luck = 1; luck <= 2; ++luck) {
      PersonsRace outcome = RaceAPerson(setup.Read(), skill, luck);
      places += static_cast<float>(outcome.place), ++races;
      if (skill != Skill::None) {
        EXPECT_LT(outcome.field, 12) << "seconds from the first one home to the sixth, section " << setup.section;
      }
    }
  }
  return places / races;
}

}  // namespace

TEST(RivalsTest, WhoDrivesBetterComesFartherAhead) {
  RaceSetup::Open(CONTENT_DIR);
  const struct {
    const char* rivals;
    float from, to;  // the mean place of somebody who drifts
  } kStrengths[] = {{"Race_Weak", 1, 2.6f}, {"Race_Middle", 1.2f, 3.8f}, {"Race_Strong", 2, 5}};
  for (auto& strength : kStrengths) {
    SCOPED_TRACE(strength.rivals);
    float place = MeanPlace(strength.rivals, 3, Skill::Drifts);
    EXPECT_GE(place, strength.from);
    EXPECT_LE(place, strength.to);
    EXPECT_EQ(MeanPlace(strength.rivals, 1, Skill::None), 8) << "nobody lets a kart without a driver pass";
  }
  float place = MeanPlace("Race_Weak", 3, Skill::Steers);
  EXPECT_GE(place, 1.3f);
  EXPECT_LE(place, 4.8f);
}

// He loses more in five laps than friends wait in a short race.
TEST(RivalsTest, AFriendWhoOnlySteersGetsHome) {
  RaceSetup::Open(CONTENT_DIR);
  RaceSetup setup;
  setup.kind = MM_LAN_SERVER;
  setup.karts = setup.humans = 2, setup.laps = 5;
  for (int luck = 1; luck <= 3; ++luck) EXPECT_TRUE(RaceAPerson(setup.Read(), Skill::Steers, luck).isHome);
}
