// What a player did in a lesson: counted while he drives, and kept in the preferences for the menu scripts.
#pragma once

#include <cstdint>
#include <limits>

struct TutourialStatistic {
  int64_t timeStamp = 0;  // local time of the start, in ticks of 100 ns since the year 1
  int tutourialId = 0;
  int startGame = 0, winGame = 0;
  int beginEffect1 = 0, beginEffect2 = 0, beginEffect3 = 0,
      beginEffect4 = 0;  // the grade of the start: one of them is 1
  int getCoin = 0;
  int driftPause = 0;  // how often he let go of a drift too early
  int finishBlueDriftTeach = 0, finishRedDriftTeach = 0;
  int jumpNitro = 0, bluefireNitro = 0, redfireNitro = 0, speedNitro = 0;
  int realTime = 0;                                    // seconds that the race took
  float startGameTimeStamp = 0, endGameTimeStamp = 0;  // game time

  static constexpr int kNoLimit = std::numeric_limits<int>::max();
  static void Add(int& counter, int maxValue);
  // Writes the record to the log, and keeps that of the first two lessons, unless they are repeated.
  void ToJsonString() const;
};
