/*
 * Builds a table of races, has simulated people drive each of them several times on all processor
 * threads, and prints one line for each row. The table is complete before the threads start, and a
 * thread takes whole rows, so no two threads write to the same outcomes. Printing begins after all
 * threads have ended and goes by the order of the rows, because the gain from drifting is worked
 * out against the row before.
 */
#include "simrun/Odds.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <string>
#include <thread>

#include "config/ConfigHelper.h"
#include "simrun/Person.h"
#include "simrun/RaceSetup.h"

using namespace sim;

namespace {

struct Row {
  std::string what;
  Skill skill;
  WorldDesc race;
  std::vector<PersonsRace> outcomes;
};

std::vector<Row> Rows() {
  const std::string kinds[] = {", items, ", ", speed, "};  // IGM_Item, IGM_Speed
  std::vector<Row> rows;
  // Reads the setup anew for each skill, so the caller may change it between calls. Steers comes
  // directly before Drifts, which PrintOdds needs for its comparison.
  auto add = [&](const std::string& what, const RaceSetup& setup) {
    for (Skill skill : {Skill::None, Skill::Steers, Skill::Drifts}) {
      if (setup.humans > 1 && skill != Skill::Steers) continue;  // the question is whether he gets home
      Row& row = rows.emplace_back(Row{what, skill, setup.Read(), {}});
      if (row.race.racers.size() == 1)
        row.race.odds.clear();  // without items the times show what drifting alone is worth
    }
  };
  RaceSetup setup;
  setup.humans = 1;
  // The section in the setup is itself the counter, so add() describes the race that the loop
  // stands at. The first missing section ends the loop.
  for (setup.section = 0; auto race = LuaSystem::ConfigHelper::GetSectionById(setup.section); ++setup.section) {
    std::string course = LuaSystem::ConfigHelper::GetTrackById(race->sectionTrackId)->trackArtName.substr(4);
    if (race->sectionInfo.starts_with("Section_"))
      add("career " + std::to_string(setup.section + 1) + ", " + course, setup);
    else if (race->lap == 3)  // what the race menu offers
      add(race->sectionInfo.substr(5) + kinds[race->mode] + course, setup);
  }
  // A negative section makes the setup use its own track, karts and laps again instead of a career
  // race.
  setup.section = -1;
  setup.karts = 1;
  setup.skipCountDown = true;  // and no boost at the start
  RaceSetup friends;
  friends.karts = friends.humans = 2, friends.laps = 5, friends.kind = MM_LAN_SERVER;
  for (int i = 0; auto track = LuaSystem::ConfigHelper::GetTrackById(i); ++i) {
    setup.track = friends.track = track->trackLevelName;
    add("alone on " + setup.track, setup);
    for (RzInGameMode mode : {IGM_Item, IGM_Speed}) {
      friends.mode = mode;
      add("friends" + kinds[static_cast<int>(mode)] + friends.track, friends);
    }
  }
  return rows;
}

// Answers the seconds that a lap took.
double Print(const Row& row) {
  double place = 0, lap = 0, faults = 0, field = 0, widest = 0;
  int wins = 0, home = 0, timed = 0;
  for (const PersonsRace& race : row.outcomes) {
    place += race.place, faults += race.faults;
    // A race without a full lap has lap 0 and is left out of the mean: 30, 0 and 32 seconds give
    // 62 / 2 = 31. If none has one, the divisor 1 keeps the result at 0.
    lap += static_cast<double>(race.lap), timed += race.lap > 0;
    field += static_cast<double>(race.field), widest = std::max(widest, static_cast<double>(race.field));
    wins += race.place == 1, home += race.isHome;
  }
  auto count = static_cast<double>(row.outcomes.size());
  lap /= std::max(timed, 1);
  constexpr const char* kSkills[] = {"nobody", "steers", "drifts"};
  std::printf("%-34s %s  %5.2f of %d  %4d  %4d  %13.2f  %5.1f  %9.1f  %4.1f", row.what.c_str(),
              kSkills[static_cast<int>(row.skill)], place / count, row.outcomes[0].karts, wins, home, lap,
              faults / count, field / count, widest);
  return lap;
}

}  // namespace

void PrintOdds(int races) {
  std::vector<Row> rows = Rows();
  std::atomic<size_t> next = 0;
  auto drive = [&] {
    // The atomic increment hands each row to one thread only. Long rows do not hold up the others,
    // since a free thread takes the next one.
    for (size_t i; (i = next++) < rows.size();)
      for (int number = 1; number <= races; ++number)
        rows[i].outcomes.push_back(RaceAPerson(rows[i].race, rows[i].skill, number));
  };
  {
    // The block ends the life of the threads, and a jthread joins when it is destroyed, so the
    // outcomes are complete below.
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i) threads.emplace_back(drive);
  }
  std::printf("%-34s         place      wins  home  seconds a lap  walls  first to sixth: mean, most\n", "");
  double before = 0;
  for (const Row& row : rows) {
    double lap = Print(row);
    // A lap of 38 seconds after one of 40 in the row before gives 100 * (1 - 38 / 40) = 5 %.
    if (row.race.racers.size() == 1 && row.skill == Skill::Drifts)
      std::printf("  drifting gains %.1f %%", 100 * (1 - lap / before));
    std::puts("");
    before = lap;
  }
}
