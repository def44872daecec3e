/*
 * Runs a race on two buffers that it shares with its caller: one for the description, controls and
 * picture, one for the net. SyncControl collects input, Update uses it up in one step, and
 * Serialize writes the picture. Update takes one of three ways: as a client, as a replay, or as a
 * world that it steps itself, with or without a server. Results and replays go into the same
 * buffer as the picture, so each has to be read before the next call writes there. Without a world
 * these calls do no work or answer with nothing.
 */
#include "simulation/Session.h"

#include <algorithm>
#include <utility>

namespace sim {

// Buttons that count while they are held. One that is let go before the next step still counts in it.
constexpr uint32_t kButtons = CTL_ROLE_SKILL | CTL_SPECIAL_SKILL;

Session::Session(uint8_t* buffer, size_t size, uint8_t* net, size_t netSize, RzMultiMode kind)
    : buffer_(buffer), net_(net), size_(size), netSize_(netSize) {
  std::string problem;
  auto desc = WorldDesc::Read(buffer, size, problem);
  if (desc && desc->kind != kind) problem = "the description is meant for another kind of world", desc.reset();
  // The replay is read last because its places are checked against the track of the description.
  // Any refusal leaves `desc` empty and its reason in `problem`.
  if (desc && desc->playMode != RzReplayMode::RM_None && !played_.Read(desc->replay, desc->track, problem))
    desc.reset();
  if (desc) {
    world_ = std::make_unique<World>(std::move(*desc));
    // Karts that are played back stand where their drives begin.
    if (world_->desc.playMode == RzReplayMode::RM_Replay)
      for (int i = 0; i < world_->Count(); ++i) played_.Play(*world_, i, static_cast<size_t>(i), 0, 0);
    // Before the start the ghost is placed with an empty time window, so none of its events are
    // told yet. Rank follows once the karts stand in their places.
    PlayGhost(0);
    world_->Rank();
    if (kind == MM_LAN_SERVER) server_ = std::make_unique<NetServer>(*world_);
    if (kind == MM_LAN_CLIENT || kind == MM_NET_CLIENT) client_ = std::make_unique<NetClient>(*world_, visual_);
  } else {
    log_ = kRefused + problem;
  }
  // This overwrites the description, so it has to come after everything that reads it. A length of
  // 0 means that the world was made.
  Out(buffer_, size_).Put(static_cast<int32_t>(log_.size())).PutBytes(log_.data(), log_.size());
}

void Session::SyncControl() {
  In in(buffer_, size_);
  if (!world_ || in.Take<uint8_t>() != 1) return;
  int kart = in.Take<uint8_t>();
  uint32_t word = in.Take<uint32_t>();
  // A steering value beyond the known ones becomes straight; the other bits of the word stay.
  if ((word & kSteerMask) > kSteerRight) word = (word & ~kSteerMask) | kSteerStraight;
  if (kart == world_->desc.self) {
    // A tap counts once, however many steps the next frame makes.
    taps_ |= word & ~before_ & (kTaps | kButtons);
    // Has to follow the line above, which takes as new the bits that are set now and were clear in
    // the record before. A button held through two records thus adds one tap.
    before_ = word;
    held_ = word & ~kTaps;
  }
  for (int count = in.Take<uint8_t>(); count > 0 && in.Ok(); --count) {
    auto event = in.Take<RzInputEvt>();
    // Both values are read before anything is skipped, so the next event starts at the right byte.
    // For IE_TOOL, data 0x203 means item 3 for kart 2.
    auto target = in.Take<int32_t>(), data = in.Take<int32_t>();
    // IE_TOOL has the item in the low byte of `data`, and the kart above it.
    int who = event == RzInputEvt::IE_TOOL ? data >> 8 : target;
    // These two events apply to kart 0, whatever their target says.
    if (event == RzInputEvt::IE_START_MANAGED || event == RzInputEvt::IE_END_MANAGED) who = 0;
    if (who < 0 || who >= world_->Count()) continue;
    switch (event) {
      case RzInputEvt::IE_TELEPORT: world_->Teleport(who, data); break;
      case RzInputEvt::IE_SHUTDOWN: data > 0 ? world_->HoldUp(who, data) : world_->ShutDown(who); break;
      case RzInputEvt::IE_TOOL: world_->GiveItem(who, data & 0xff, false); break;
      case RzInputEvt::IE_START_MANAGED: world_->Manage(who, true); break;
      case RzInputEvt::IE_END_MANAGED: world_->Manage(who, false); break;
    }
  }
}

int Session::Update(float dt) {
  // Written as !(dt > 0) so that NaN is refused too. The answer is the number of bytes to send
  // from the net buffer, 0 for none.
  if (!world_ || !(dt > 0) || dt > 0.1f) return 0;
  World& world = *world_;
  const WorldDesc& desc = world.desc;
  // Has to happen before the step adds events. With a mark of 5 on a list that has since been
  // emptied, a step that adds 6 events would otherwise have just the last one recorded.
  recorded_ = std::min(recorded_, world.events.size());
  uint32_t word = held_ | taps_;
  // When both were tapped since the last step, using the item forward wins.
  if ((taps_ & CTL_FORWARD_USE_ITEM) && (taps_ & CTL_BACKWARD_USE_ITEM)) word &= ~CTL_BACKWARD_USE_ITEM;
  taps_ = 0;
  if (client_) {
    // The program puts the latest state into a LAN client's buffer before the step.
    if (desc.kind == MM_LAN_CLIENT) {
      In in(net_, netSize_);
      client_->Receive(in);
    }
    // Read before the step moves the clock; the ghost's events are told from this time on.
    float before = TimeBefore();
    client_->Step(dt, word);
    PlayGhost(before);
    Record();
    // Allows SendToServer one more package.
    sent_ = false;
    if (desc.kind != MM_LAN_CLIENT) return 0;
    Out out(net_, netSize_);
    // Holds the place of the length, which is known only once the input has been written. The
    // length does not count these 4 bytes.
    out.Put(int32_t{0});
    client_->WriteInput(out);
    auto length = static_cast<int32_t>(out.Size()) - 4;
    out.Patch(0, std::min<int32_t>(length, 255));
    return length > 0 ? static_cast<int>(out.Size()) : 0;
  }
  // Behind the end of their recordings the karts drive on, as after any race.
  if (desc.playMode == RzReplayMode::RM_Replay && !world.state.over) return UpdateReplay(dt), 0;

  std::array<uint32_t, MAX_KART_CNT> words;
  words.fill(kSteerStraight);
  if (server_) {
    ReadClients();
    server_->Words(words, word);
  } else if (desc.self < world.Count()) {
    words[desc.self] = word;
  }
  float before = TimeBefore();
  world.Step(dt, words);
  PlayGhost(before);
  Record();
  if (!server_) return 0;
  // Runs after each step of the server, also when no state is due to be sent.
  server_->Collect();
  if (!server_->IsDue()) return 0;
  const size_t room = std::min<size_t>(netSize_, MAX_LAN_STATE_SIZE);
  Out out(net_, room);
  out.Put(int32_t{0});
  server_->WriteState(out, room - out.Size());
  // A state that did not fit is not sent at all.
  return out.Ok() ? static_cast<int>(out.Size()) : 0;
}

// Keeps the step that was just made, with the events since the one before it.
void Session::Record() {
  const WorldDesc& desc = world_->desc;
  if (desc.recordMode == RzRecordMode::None) return;
  std::span<const Event> events = world_->events;
  // Only the events behind the mark are passed on, as the list may still hold those of earlier
  // steps. A distance of 0.05 s or less is replaced by 0.5 s, and a missing time limit by 300 s.
  recording_.Keep(*world_, events.subspan(std::min(recorded_, events.size())), desc.recordMode == RzRecordMode::All,
                  desc.recordDt > 0.05f ? desc.recordDt : 0.5f, desc.recordMaxTime > 0 ? desc.recordMaxTime : 300);
  recorded_ = events.size();
}

// Kart 1 is the champion's ghost.
void Session::PlayGhost(float before) {
  World& world = *world_;
  if (world.desc.playMode != RzReplayMode::RM_Ghost || world.Count() < 2) return;
  // Without a drive of the champion's number, the first drive is used.
  size_t champion = 0;
  for (size_t i = 0; i < played_.drives.size(); ++i)
    if (played_.drives[i].kart == world.desc.champion) champion = i;
  const float time = world.state.time;
  // Behind the end of its recording it drives on, as after any race.
  if (!world.guided && world.state.karts[1].finished && before >= played_.drives[champion].samples.back().time)
    return world.DriveOn(1, time - before);
  // TimeBefore gives -1 until the race has started. Passing `time` instead keeps the window empty
  // while waiting, and the step that starts the race then tells the events of time 0 once.
  played_.Play(world, 1, champion, world.state.started ? before : time, time);
}

void Session::UpdateReplay(float dt) {
  World& world = *world_;
  RaceState& state = world.state;
  state.step++;
  // Taken before `started` changes, so the starting step plays from -1 to the unchanged time and
  // includes the events at 0.
  float before = TimeBefore();
  if (!state.started) {
    state.clock += dt;
    if (state.clock < world.StartTime()) return;
    state.started = true;
    world.Tell(-1, VWE_RACE_START);
  } else {
    state.time += dt;
  }
  bool running = false;
  for (int i = 0; i < world.Count(); ++i) {
    const bool wasFinished = state.karts[i].finished;
    // The |= calls Play for every kart, even when an earlier one is still running; || would leave
    // the others standing.
    running |= played_.Play(world, i, static_cast<size_t>(i), before, state.time);
    if (state.karts[i].finished && !wasFinished) world.Tell(-1, VisKartFinish{0, static_cast<uint8_t>(i)});
  }
  world.StepRoad(dt);
  world.Rank();
  if (running) return;
  // From the next Update on, `over` sends the race through the ordinary step.
  state.over = state.decided = true;
  world.Tell(-1, VWE_RACE_FINISH);
}

// The buffer has a big-endian count, then for each payload a 1, its kart, and the payload itself.
void Session::ReadClients() {
  In in(net_, netSize_);
  // The high byte comes first: 1 and 2 make 258.
  int count = in.Take<uint8_t>() << 8;
  count |= in.Take<uint8_t>();
  for (; count > 0 && in.Ok(); --count) {
    if (in.Take<uint8_t>() != 1) return;
    int kart = in.Take<uint8_t>();
    // The next entry is read from where Receive stops, so it has to take exactly its own payload.
    server_->Receive(kart, in);
  }
}

void Session::ReceiveFromServer() {
  if (!client_) return;
  In in(net_, netSize_);
  client_->Receive(in);
}

int Session::SendToServer() {
  // The flag is set even if the input does not fit below; the next try comes after another step.
  if (!client_ || std::exchange(sent_, true)) return 0;
  Out out(net_, std::min<size_t>(netSize_, MAX_CS_PKG_SIZE));
  client_->WriteInput(out);
  return out.Ok() ? static_cast<int>(out.Size()) : 0;
}

void Session::Serialize() {
  Out out(buffer_, size_);
  if (world_)
    visual_.Write(*world_, out, client_ ? client_->ClockFactor() : 1);
  else
    VisualWriter::WriteNothing(out);
  // The next Record starts again at the first event of the list.
  recorded_ = 0;
}

bool Session::Result() {
  if (!world_) return false;
  Out out(buffer_, size_);
  VisualWriter::WriteResult(*world_, out);
  return out.Ok();
}

bool Session::Replay() {
  if (!world_ || world_->desc.recordMode == RzRecordMode::None || recording_.drives.empty()) return false;
  const WorldDesc& desc = world_->desc;
  std::vector<uint8_t> bytes = recording_.Write();
  // A recording of one's own kart has just that drive, so it is the champion. With all karts
  // recorded, it is the one ranked first.
  int champion = desc.self;
  if (desc.recordMode == RzRecordMode::All)
    for (int i = 0; i < world_->Count(); ++i)
      if (world_->state.karts[i].rank == 1) champion = i;
  Out out(buffer_, size_);
  out.Put(CUR_REPLAY_VERSION)
      .Put(desc.recordMaxTime)
      .Put(desc.recordDt)
      .Put(desc.recordMode)
      .Put(CUR_REPLAY_VERSION)
      .Put(RzReplayMode::RM_Ghost)
      .Put(static_cast<uint8_t>(champion));
  // The size goes before the recording, whose bytes are those that Recording::Read takes.
  out.Put(static_cast<int32_t>(bytes.size())).PutBytes(bytes.data(), bytes.size());
  return out.Ok();
}

}  // namespace sim
