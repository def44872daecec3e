// When an internet race calls its line weak, and when lost.
#include <gtest/gtest.h>

#include "online/RzWanGame.h"

// Steps through a silence: a line goes from Good to Weak first, however long the gap was, and a
// word heard brings it back from either state.
TEST(BattleLine, IsWeakBeforeItIsLost) {
  using enum RzWanGame::Line;
  RzWanGame::Line line = Good;
  float silent = 0;
  const struct {
    float passed;
    bool isHeard;
    RzWanGame::Line then;
    const char* why;
  } steps[] = {{2.9f, false, Good, "so much is allowed"},
               {0.2f, false, Weak, "three seconds without a word"},
               {0.1f, true, Good, "it speaks again"},
               {60, false, Weak, "the program was asleep, and could not hear"},
               {6.9f, false, Weak, "it listens for a while"},
               {0.2f, false, Lost, "ten seconds in all"},
               {5, false, Lost, "it stays so"},
               {0.1f, true, Good, "unless the server is back"}};
  for (const auto& step : steps) {
    silent = (step.isHeard ? 0 : silent) + step.passed;
    // The rows after the sleep need the silence to count from 3 again: 3 + 6.9 = 9.9 is still
    // Weak, and 0.2 more makes 10.1, which is Lost.
    line = RzWanGame::Judge(line, silent, 3, 10);
    EXPECT_EQ(line, step.then) << step.why;
  }
}
