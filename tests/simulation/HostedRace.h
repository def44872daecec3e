// A race as the game runs it: through the records in two shared buffers.
#pragma once

#include <gtest/gtest.h>

#include "record/VisualRecord.h"
#include "simrun/RaceSetup.h"
#include "simulation/Session.h"

// One buffer serves both directions: the setup goes in first, then key presses, and each record or
// result that comes out overwrites what was there. The session works on the memory of both
// vectors, so they must not be resized while it lives.
struct HostedRace {
  // A byte that was not written reads as 0xcc and not as a harmless zero.
  std::vector<uint8_t> buffer = std::vector<uint8_t>(4194304, 0xcc), net = std::vector<uint8_t>(1048576);
  std::unique_ptr<sim::Session> session;
  size_t karts;
  VisualRecord record;

  explicit HostedRace(const RaceSetup& setup) : karts(static_cast<size_t>(setup.karts)) {
    auto bytes = setup.Describe();
    std::copy(bytes.begin(), bytes.end(), buffer.begin());
    session = std::make_unique<sim::Session>(buffer.data(), buffer.size(), net.data(), net.size(), setup.kind);
  }
  sim::World& World() { return *session->GetWorld(); }
  void Press(uint32_t word, int kart = 0) {
    sim::Out out(buffer.data(), buffer.size());
    out.Put(uint8_t{1}).Put(static_cast<uint8_t>(kart)).Put(word).Put(uint8_t{0});
    session->SyncControl();
  }
  // Returns the one record kept here, which the next call decodes over; copy what must outlast it.
  const VisualRecord& Look() {
    session->Serialize();
    EXPECT_EQ(record.Decode(buffer, karts), "");
    return record;
  }
  RzResultData Result() {
    RzResultData data;
    EXPECT_TRUE(session->Result());
    engine::ByteReader in(buffer);
    EXPECT_TRUE(data.ParseResultData(in));
    return data;
  }
};

inline std::vector<uint8_t> RecordingOf(HostedRace& drive) {
  EXPECT_TRUE(drive.session->Replay());
  sim::In in(drive.buffer.data(), drive.buffer.size());
  // The recording follows 15 bytes and its own length: with a length of 100 it fills bytes 19 to
  // 118. It is copied out before the buffer goes away.
  in.TakeBytes(15);
  auto bytes = in.TakeBytes(static_cast<size_t>(in.Take<int32_t>()));
  return {bytes.begin(), bytes.end()};
}

// What a computer records that drives one lap alone.
inline std::vector<uint8_t> RecordedLap() {
  RaceSetup setup;
  setup.karts = setup.laps = 1;
  setup.recordMode = RzRecordMode::Own;
  setup.skipCountDown = true;
  // The session is updated directly in fixed steps. Nothing reads the events here, so the loop
  // empties them each time.
  HostedRace drive(setup);
  while (!drive.World().state.over) drive.session->Update(sim::kStep), drive.World().events.clear();
  return RecordingOf(drive);
}
