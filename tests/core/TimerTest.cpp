/*
 * Checks timers by playing engine frames by hand and comparing what a recording callback was
 * called with. A typical test starts a timer with Listener, lets game time go by with Pass, then
 * reads heard, which holds one word for each call. The time scale and the timers outlive a test
 * object, so TearDown puts them back.
 */
#include <gtest/gtest.h>

#include "core/Immortal.h"
#include "core/TimerHelper.h"
#include "engine/Frame.h"
#include "engine/Time.h"
#include "engine/Types.h"

using namespace engine;

namespace {

class TimerTest : public testing::Test {
 protected:
  void TearDown() override {
    Time::timeScale = 1;
    TimerHelper::StopAll();
    frame::Shutdown();
  }
  void Pass(float seconds) {
    // A quarter is exact in binary, so no rounding error adds a frame: Pass(0.75f) runs three
    // frames and Pass(5) twenty.
    for (; seconds > 0; seconds -= 0.25f) frame::Run(0.25f);
  }
  // Keeps what it is called with.
  Function Listener() {
    return Function::Of([this](Arguments arguments) {
      heard.push_back(arguments.empty() ? "called" : arguments[0].ToText());
      return Value();
    });
  }
  using Words = std::vector<std::string>;
  Words heard;
};

Routine Waits(float seconds, bool* done) {
  co_yield Seconds(seconds);
  *done = true;
}

}  // namespace

TEST_F(TimerTest, CallsAsOftenAsAsked) {
  auto three = TimerHelper::StartTimer(1, 3, Listener());
  Pass(0.75f);
  EXPECT_TRUE(heard.empty());
  Pass(5);
  EXPECT_EQ(heard, (Words{"1", "2", "3"}));
  EXPECT_TRUE(three->done);

  heard.clear();
  auto endless = TimerHelper::StartTimer(1, 0, Listener());
  Pass(5);
  TimerHelper::Stop(endless);
  Pass(5);
  // Four or five calls fit, depending on when the first second begins to count. If Stop had no
  // effect, the second Pass would bring them to about ten.
  EXPECT_GE(heard.size(), 4u);
  EXPECT_LE(heard.size(), 5u);
}

TEST_F(TimerTest, StandsStillWhileTheGameDoes) {
  Time::timeScale = 0;
  TimerHelper::WaiteSecond(0.5f, Listener());
  bool frameEnded = false;
  TimerHelper::CallFrameEnd([&] { frameEnded = true; });
  Pass(2);
  EXPECT_TRUE(heard.empty());
  EXPECT_TRUE(frameEnded);
  Time::timeScale = 1;
  Pass(1);
  EXPECT_EQ(heard, Words{"called"});
}

TEST_F(TimerTest, ADateInThePastIsReportedInsideTheCall) {
  auto handle = TimerHelper::WaiteDateTime(DateTime(2000, 1, 1), 0, Listener());
  // No frame has run yet, so the call must have come from within WaiteDateTime.
  EXPECT_EQ(heard, Words{"0"});
  EXPECT_TRUE(handle->done);
  heard.clear();
  TimerHelper::WaiteDateTime(DateTime::Now().AddDays(1), 1, Listener());
  Pass(1.25f);
  ASSERT_EQ(heard.size(), 1u);
  // A day is 24 * 60 * 60 * 1000 = 86,400,000 milliseconds, and a minute of tolerance covers the
  // time until the report.
  EXPECT_NEAR(std::stod(heard[0]), 86'400'000, 60'000) << "milliseconds left";
}

TEST_F(TimerTest, WithoutAFunctionNothingStarts) {
  EXPECT_EQ(TimerHelper::WaiteSecond(1, {}), nullptr);
  EXPECT_EQ(TimerHelper::WaiteDateTime({}, 1, {}), nullptr);
  EXPECT_EQ(TimerHelper::StartTimer(1, 1, {}), nullptr);
  TimerHelper::Stop(nullptr);
  TimerHelper::CallFrameEnd({});
}

TEST_F(TimerTest, StopAllEndsEverythingOnTheSharedHost) {
  bool downloaded = false;
  Immortal::StartCoroutine(Waits(1, &downloaded));
  TimerHelper::StopAll();
  Pass(2);
  EXPECT_FALSE(downloaded);
  // The host comes back after its end.
  DestroyNow(&Immortal::Instance());
  Immortal::StartCoroutine(Waits(1, &downloaded));
  Pass(2);
  EXPECT_TRUE(downloaded);
}
