// players BATTLES [AT_ONCE [LAPS]]: eight players a battle, all of them computers, find each other and race, AT_ONCE
// battles at a time. In simulated time, so as fast as the machine can; prints what memory the battles have left behind.
// players --live BATTLES [LAPS]: the same against a gameserver beside this program, all at once, over real lines;
// prints what it costs the server, and whether its states come in time.
#include <arpa/inet.h>
#include <malloc.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <thread>

#include "config/ConfigHelper.h"
#include "gameserver/Matches.h"
#include "net/Frames.h"
#include "simrun/RaceSetup.h"

using nlohmann::json;
using enum UdpPKG_ID;

namespace {

constexpr int kSeats = MAX_KART_CNT;

// The world in which a player of this seat reads states. All of them share it, because each one takes it whole.
sim::World& SightOf(int course, int seat) {
  // Entries are never removed and each world has its own allocation, so the pointers that players
  // keep stay valid until the program ends. Sharing also relies on all players running on one
  // thread.
  static std::map<std::pair<int, int>, std::unique_ptr<sim::World>> sights;
  auto& sight = sights[{course, seat}];
  if (sight) return *sight;
  RaceSetup setup;
  setup.track = LuaSystem::ConfigHelper::GetTrackById(course)->trackLevelName;
  setup.humans = kSeats, setup.kind = sim::MM_NET_CLIENT, setup.self = static_cast<uint8_t>(seat);
  sight = std::make_unique<sim::World>(setup.Read());
  // Puts this seat in the hands of the computer, which is where Take gets the player's next input
  // from.
  sight->Manage(seat, true);
  return *sight;
}

// A client without a screen. Hear takes the messages about rooms and results, Take the datagrams
// of a running battle, and Step is the clock that sends input. The owner must set tell and send
// before any of them is called.
struct Player {
  std::function<void(uint32_t id, const json& content)> tell;
  std::function<void(std::span<const uint8_t> datagram)> send;
  int races = 0, states = 0, late = 0;  // late: more than a tenth of a second after the one before
  bool goesOn = true;

  void Hear(uint32_t id, const json& content) {
    // Room messages can repeat while a room fills, so isReady_ lets only the first one with all
    // eight players be answered. The result of the race resets it for the next room.
    if (id == Matches::Room && content["players"].size() == kSeats && !isReady_)
      isReady_ = true, tell(Matches::Ready, {{"ready", true}});
    if (id == Matches::Result) {
      // Without a world, Take and Step do nothing until the next Begin.
      ++races, sight_ = nullptr, isReady_ = false;
      if (goesOn) tell(Matches::FindRace, {{"playerName", "Wren"}, {"kartBody", 1}});
    }
    if (id != Matches::Begin) return;
    packet_.player_uid = std::stoll(content["id"].get<std::string>());
    seat_ = content["seat"], number_ = content["world"];
    sight_ = &SightOf(content["room"]["mapId"], seat_);
    // Steps, states and events are numbered anew in each battle; old numbers would spoil the count
    // of late states and the input.
    isStarted_ = false, step_ = lastState_ = input_.newest = input_.lastEvent = 0, input_.words.clear();
  }
  void Take(std::span<const uint8_t> datagram) {
    // The number of the world keeps out datagrams that still arrive from an earlier battle.
    if (!sight_ || !heard_.unpack(datagram) || heard_.world_id != number_) return;
    if (heard_.pkgId == UPI_SC_StartCountDown) isStarted_ = true, Send(UPI_CS_StartCountDownRsp);
    if (heard_.pkgId != UPI_SC_StateUpdate) return;
    sim::In in(heard_.bodyStateUpdate.buff.data(), heard_.bodyStateUpdate.buff.size());
    auto state = sim::NetState::Read(in, *sight_);
    if (!state) std::fprintf(stderr, "a state that cannot be read\n"), std::exit(1);
    // Six steps are a tenth of a second. After a state at step 100, one at 106 is in time and one
    // at 107 is late. The first state of a battle has nothing before it and never counts as late.
    ++states, late += lastState_ > 0 && step_ - lastState_ > 6, lastState_ = step_;
    for (const sim::NumberedEvent& event : state->events) input_.lastEvent = std::max(input_.lastEvent, event.number);
    // What the computer would do there is what this player does until the next state.
    sight_->state = state->race;
    // The world moves one step on from the received state, with neutral input for everybody, and
    // the word applied to the managed seat becomes this player's input. It is copied out at once
    // because the next player may overwrite the shared world.
    std::array<uint32_t, MAX_KART_CNT> idle;
    idle.fill(kSteerStraight);
    sight_->Step(sim::kStep, idle);
    sight_->events.clear();
    word_ = sight_->state.karts[seat_].applied;
  }
  void Step() {  // 60 times a second
    if (!sight_) return;
    ++step_;
    if (!isStarted_) {
      // Asks at steps 1, 31, 61 and so on, twice a second, until the countdown starts, since a
      // datagram may get lost.
      if (step_ % 30 == 1) Send(UPI_CS_Connect);
      return;
    }
    // The newest word stands first, and 30 of them cover half a second. Input leaves on every
    // second step only, so a step without a datagram still has its word in the list for the next
    // one.
    input_.words.insert(input_.words.begin(), word_);
    if (input_.words.size() > 30) input_.words.pop_back();
    if (++input_.newest % 2 != 0) return;
    // The buffer gets its full size first because Out writes into it directly, and is then cut to
    // what was written.
    packet_.bodyInput.buff.resize(RzUdpProto_Input::kMost);
    sim::Out out(packet_.bodyInput.buff.data(), RzUdpProto_Input::kMost);
    input_.Write(16, out);
    packet_.bodyInput.buff.resize(out.Size());
    Send(UPI_CS_Input);
  }

 private:
  void Send(UdpPKG_ID id) { packet_.pkgId = id, send(packet_.pack()); }

  sim::World* sight_ = nullptr;
  UdpPKG_CS packet_;
  UdpPKG_SC heard_;
  sim::NetInput input_;
  uint32_t number_ = 0, word_ = kSteerStraight;
  int seat_ = 0, step_ = 0, lastState_ = 0;
  bool isReady_ = false, isStarted_ = false;
};

// ---- in simulated time ----

void PlayHere(int battles, int atOnce, int laps) {
  // Never resized afterwards: the index of a player is also its number in Matches and the port of
  // its made-up address, by which datagrams find their way back.
  std::vector<Player> players(static_cast<size_t>(atOnce * kSeats));
  std::deque<std::function<void()>> told;  // nobody answers in the middle of a step
  Matches matches(
      1, laps, [&](const Battle::End& to, std::span<const uint8_t> datagram) { players[to.port].Take(datagram); },
      [&](int player, uint32_t id, const json& content) {
        // Content is copied because the message is delivered only after the call that brought it
        // has returned.
        told.push_back([&players, player, id, content] { players[static_cast<size_t>(player)].Hear(id, content); });
      });
  for (size_t i = 0; i < players.size(); ++i) {
    players[i].tell = [&, i](uint32_t id, const json& content) { matches.Hear(static_cast<int>(i), id, content); };
    players[i].send = [&, i](std::span<const uint8_t> datagram) {
      matches.Receive({1, static_cast<uint16_t>(i)}, datagram);
    };
    matches.Hear(static_cast<int>(i), Matches::FindRace, json::object());
  }
  for (int done = 0, shown = 0; done < battles;) {
    // Hearing a message may add further ones. A deque keeps its elements in place when it grows at
    // the end, so the function that is running stays intact.
    for (; !told.empty(); told.pop_front()) told.front()();
    matches.Step();
    for (Player& player : players) player.Step();
    done = 0;
    for (const Player& player : players) done += player.races;
    // Each battle brings one result to each of its eight players, so 160 results are 20 battles.
    done /= kSeats;
    // Prints once for each full round of battles, at 10, 20, 30 with ten at once, so that the
    // readings can be compared with each other.
    if (done / atOnce == shown) continue;
    shown = done / atOnce;
    std::printf("%5d battles, %.0f KB in use\n", done, static_cast<double>(mallinfo2().uordblks) / 1024);
  }
}

// ---- over real lines ----

struct Line {
  int tcp, udp;
  // Keeps the beginning of a message whose rest has not arrived yet.
  FrameReader frames;
};

sockaddr_in At(int port) {
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(static_cast<uint16_t>(port));
  at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return at;
}

struct Cost {
  double seconds = 0;  // of a processor
  long kilobytes = 0;
  static Cost Of(int process) {
    std::string folder = "/proc/" + std::to_string(process), word;
    std::ifstream times(folder + "/stat"), status(folder + "/status");
    Cost cost;
    // Fields 14 and 15 of the stat file are the time spent in the program and in the kernel, in
    // clock ticks.
    for (int i = 1; times >> word; ++i)
      if (i == 14 || i == 15) cost.seconds += std::stod(word) / static_cast<double>(sysconf(_SC_CLK_TCK));
    while (status >> word)
      if (word == "VmRSS:") status >> cost.kilobytes;
    return cost;
  }
};

void PlayThere(int battles, int laps, const std::string& bin) {
  // The shell prints its own process number and is then replaced by the server, which keeps that
  // number. With port 0 the system picks a free one, and the server's first line tells which.
  FILE* output = popen(("echo $$; exec '" + bin + "/gameserver' --port 0 --laps " + std::to_string(laps)).c_str(), "r");
  int process = 0, port = 0;
  if (std::fscanf(output, "%d listening on 127.0.0.1:%d", &process, &port) != 2) std::exit(1);
  const Cost idle = Cost::Of(process);
  std::vector<Player> players(static_cast<size_t>(battles * kSeats));
  // A deque, because the functions below keep references to their lines while more are added.
  std::deque<Line> lines;
  sockaddr_in server = At(port);
  for (Player& player : players) {
    Line& line = lines.emplace_back(socket(AF_INET, SOCK_STREAM, 0), socket(AF_INET, SOCK_DGRAM, 0));
    // For the datagram socket, connect only fixes the other end, so that send and recv need no
    // address.
    for (int line : {line.tcp, line.udp})
      if (connect(line, reinterpret_cast<sockaddr*>(&server), sizeof server) != 0) std::perror("players"), std::exit(1);
    player.goesOn = false;
    player.send = [&](std::span<const uint8_t> datagram) { send(line.udp, datagram.data(), datagram.size(), 0); };
    player.tell = [&](uint32_t id, const json& content) {
      engine::ByteWriter message;
      message.Write(id), message.WriteBytes(engine::AsBytes(content.dump()));
      SharedBytes frame = MakeFrame(message.Written());
      send(line.tcp, frame->data(), frame->size(), 0);
    };
    player.tell(1, {{"account", "Wren"}});
    player.tell(Matches::FindRace, json::object());
  }
  auto begin = std::chrono::steady_clock::now(), next = begin;
  auto isRacing = [](const Player& player) { return player.races == 0; };
  Cost most = idle;
  for (int step = 0; std::ranges::any_of(players, isRacing); ++step) {
    for (size_t i = 0; i < players.size(); ++i) {
      uint8_t bytes[65536];
      ssize_t got;
      // With MSG_DONTWAIT, recv returns -1 once nothing is waiting, which ends the loop without
      // holding up the other players.
      while ((got = recv(lines[i].udp, bytes, sizeof bytes, MSG_DONTWAIT)) > 0)
        players[i].Take({bytes, static_cast<size_t>(got)});
      while ((got = recv(lines[i].tcp, bytes, sizeof bytes, MSG_DONTWAIT)) > 0) {
        std::span<const uint8_t> arrived(bytes, static_cast<size_t>(got));
        // One read may hold several messages or only a part of one.
        while (auto message = lines[i].frames.Next(arrived)) {
          uint32_t id;
          std::memcpy(&id, message->data(), sizeof id);
          players[i].Hear(id, json::parse(message->begin() + sizeof id, message->end()));
        }
      }
      players[i].Step();
    }
    if (step % 60 == 0) most.kilobytes = std::max(most.kilobytes, Cost::Of(process).kilobytes);
    // Counted from the planned time and not from now, so a step that took too long is caught up
    // and the average stays at 60 a second.
    next += std::chrono::microseconds(16667);
    std::this_thread::sleep_until(next);
  }
  std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
  int states = 0, late = 0;
  for (const Player& player : players) states += player.states, late += player.late;
  // What the server used before the first player came is taken off. Two seconds of a processor
  // over 100 s with 100 battles give 2 * 1000 / 100 / 100 = 0.2 ms.
  double cost = Cost::Of(process).seconds - idle.seconds;
  std::printf(
      "%d battles at once, %.0f s: %.2f ms of a processor for each second of a battle, %ld KB for each; %d states, "
      "%.2f %% late\n",
      battles, seconds.count(), cost * 1000 / seconds.count() / battles, (most.kilobytes - idle.kilobytes) / battles,
      states, 100.0 * late / states);
  // Has to come first, because pclose waits until the process has ended.
  kill(process, SIGTERM);
  pclose(output);
}

}  // namespace

int main(int argc, char** argv) {
  bool isLive = argc > 1 && std::strcmp(argv[1], "--live") == 0;
  // Anything below 1, including text that is no number, becomes 1, so the divisions by the number
  // of battles never meet a zero.
  auto number = [&](int i, int otherwise) { return i < argc ? std::max(std::atoi(argv[i]), 1) : otherwise; };
  std::string bin = std::filesystem::canonical("/proc/self/exe").parent_path();
  // Must come before the first battle, whose worlds are read from this folder.
  RaceSetup::Open(bin + "/../content");
  if (isLive)
    PlayThere(number(2, 100), number(3, 3), bin);
  else
    PlayHere(number(1, 20), number(2, 10), number(3, 1));
}
