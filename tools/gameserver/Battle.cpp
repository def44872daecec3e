/*
 * Referees one race: it waits until the players are connected, then steps the world with their
 * inputs and sends each of them the state. Receive binds a player to his address and passes his
 * input to the server part, and Step takes one word per kart from there. All answers go out
 * through one shared packet, so its body has to be filled before Tell sets the id and sends it.
 */
#include "gameserver/Battle.h"

#include <algorithm>

using enum UdpPKG_ID;

namespace {

// In steps.
constexpr int kLongestWait = 60 * 60;  // for players who still load the race
constexpr uint32_t kAskAgain = 15;     // who has not answered that he drives
constexpr int kAfterwards = 60;        // so long everybody hears how it ended

constexpr size_t kMostState = 1200 - 7;  // bytes: what no router cuts up, without what stands before it

}  // namespace

Battle::Battle(uint32_t number, sim::WorldDesc desc, Send send) : world_(std::move(desc)), send_(std::move(send)) {
  packet_.world_id = number;
  // The computer's karts count as having left from the start, so nobody waits for them or sends to
  // them, and the race can end when the last player goes.
  for (const sim::Racer& racer : world_.desc.racers) lines_.push_back({.hasLeft = racer.ai});
}

void Battle::Tell(const Line& line, UdpPKG_ID id) {
  packet_.pkgId = id;
  send_(line.end, packet_.pack());
}

void Battle::Receive(int kart, const End& from, const UdpPKG_CS& packet) {
  Line& line = lines_[static_cast<size_t>(kart)];
  if (line.hasLeft) return;
  if (packet.pkgId == UPI_CS_Connect && !line.isConnected) line.end = from, line.isConnected = true;
  if (!line.isConnected || from != line.end) return;
  switch (packet.pkgId) {
    case UPI_CS_Connect: return Tell(line, UPI_SC_ConnectRsp);
    // An answer counts only once the race runs; an earlier one leaves him among those who are
    // asked.
    case UPI_CS_StartCountDownRsp: line.isStarted = isRunning_; return;
    case UPI_CS_Ping: packet_.bodyPingRsp = packet.bodyPing; return Tell(line, UPI_SC_PingRsp);
    case UPI_CS_Input: {
      sim::In in(packet.bodyInput.buff.data(), packet.bodyInput.buff.size());
      if (isRunning_) server_.Receive(kart, in);
      return;
    }
    default: return;
  }
}

void Battle::Leave(int kart) {
  lines_[static_cast<size_t>(kart)].hasLeft = true;
  if (!world_.IsDone(kart)) world_.ShutDown(kart);
}

void Battle::Step() {
  isRunning_ = isRunning_ || ++waited_ > kLongestWait ||
               std::ranges::all_of(lines_, [](const Line& line) { return line.isConnected || line.hasLeft; });
  if (!isRunning_) return;
  // Asks at steps 0, 15, 30 and so on, since a datagram can get lost in either direction.
  if (world_.state.step % kAskAgain == 0)
    for (const Line& line : lines_)
      if (line.isConnected && !line.isStarted && !line.hasLeft) Tell(line, UPI_SC_StartCountDown);

  std::array<uint32_t, MAX_KART_CNT> words{};
  server_.Words(words, kSteerStraight);
  world_.Step(sim::kStep, words);
  server_.Collect();
  world_.events.clear();
  // Adds 1 for each step after the end, so IsOver turns true at the 61st.
  after_ += world_.state.over;
  if (!server_.IsDue()) return;
  for (size_t kart = 0; kart < lines_.size(); ++kart) {
    if (!lines_[kart].isConnected || lines_[kart].hasLeft) continue;
    engine::Bytes& state = packet_.bodyStateUpdate.buff;
    // The buffer is opened to its full size for writing, then cut to what was written, so that no
    // stale bytes are sent.
    state.resize(kMostState);
    sim::Out out(state.data(), state.size());
    server_.WriteState(out, kMostState, static_cast<uint8_t>(kart));
    state.resize(out.Size());
    Tell(lines_[kart], UPI_SC_StateUpdate);
  }
}

bool Battle::IsOver() const {
  return after_ > kAfterwards || std::ranges::all_of(lines_, [](const Line& line) { return line.hasLeft; });
}
