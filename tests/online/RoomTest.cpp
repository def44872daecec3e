// A room on the local network. The other side is written here by hand, so that it can also do what no game does.
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <functional>
#include <random>
#include <set>
#include <thread>

#include "app/Types.h"
#include "core/App.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/LanLine.h"
#include "online/LuaLanControl.h"
#include "race/RzGame.h"
#include "scripting/LuaManager.h"
#include "setup/RzData.h"

using engine::Bytes;
using engine::LanLine;
using LuaSystem::LuaLanControl;
using enum LanPKG_ID;
using enum LanLine::Heard::Kind;

namespace {

// The script globals which the room reads and calls. SetUp runs this text before each test, so
// changes that a test makes to RzLuaData do not last. Its values come back in the checks:
// strUserName "Own" and int64UserID 7 in the name packet, and the 1 in currentEquip[2] as kartId
// 1.
constexpr char kScripts[] = R"lua(
told = {}
Game = {}
function Game.OnClientConnect() told[#told + 1] = "connect" end
function Game.NotfiyUpdChange(players) told[#told + 1] = "players " .. #players end
function Game.NotifyClientWaitingShow(room) told[#told + 1] = "course " .. room[1] end
RzLuaData = {strUserName = "Own", uintUserLev = 1, int64UserID = 7, currentEquip = {}}
for kind = 1, 13 do RzLuaData.currentEquip[kind] = {id = 0, roleLevel = 0, strenLev = 0} end
RzLuaData.currentEquip[2].id = 1
)lua";

// The other device: speaks packets, and keeps what it has heard.
struct Peer {
  // Owned here alone. Setting it to null drops the line, which is how the tests let a device
  // vanish without a goodbye packet.
  std::unique_ptr<LanLine> line;
  // A guest gets this number from Connect, a host from the Connected event. Each such event
  // overwrites it, so a host made by hand speaks to whoever came last.
  int connection = 0;
  // Neither flag is ever taken back. Somebody who was let in and then turned away has both set.
  bool isUp = false, hasEnded = false;
  std::vector<LanPKG> heard;

  // Takes all events that have gathered on the line. Nothing else reads it, so a test must call
  // this again and again, mostly inside the condition given to Until. What does not unpack as a
  // packet of that sender is dropped without a word.
  void Listen(LanPKG::Sender from) {
    for (const LanLine::Heard& event : line->Take()) {
      if (event.kind == Connected) isUp = true, connection = event.connection;
      if (event.kind == Disconnected) hasEnded = true;
      LanPKG packet;
      if (event.kind == Message && packet.unpack(event.bytes, from)) heard.push_back(packet);
    }
  }
  // Searches from the newest packet back, and returns null if there is none of that kind. The
  // pointer leads into heard, so a later Listen that adds a packet may leave it dangling.
  const LanPKG* Last(LanPKG_ID id) const {
    for (auto packet = heard.rbegin(); packet != heard.rend(); ++packet)
      if (packet->pkgId == id) return &*packet;
    return nullptr;
  }
  void Send(LanPKG_ID id, const std::function<void(LanPKG&)>& fill) {
    LanPKG packet;
    packet.pkgId = id;
    fill(packet);
    line->Send(connection, packet.pack(), true);
  }
};

// All tests share the one LuaLanControl, so what a test changes in it, such as a port, stays for
// the next one unless it is put back.
class RoomTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // The environment is set before gtest makes the first fixture, whose member is what first asks
    // for the LuaLanControl here.
    setenv("RONDEL_LAN", "127.0.8.1", 1);
    // Gives 10000 to 29999, by the process: process 45678 gets 10000 + 5678 = 15678.
    setenv("RONDEL_LAN_PORT", std::to_string(10'000 + getpid() % 20'000).c_str(), 1);  // other tests open rooms, too
    char path[] = "/tmp/room-XXXXXX";
    folder = mkdtemp(path);
    engine::files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
    app::RegisterAllTypes();
    RzGame::Instance();
  }
  static void TearDownTestSuite() {
    engine::frame::Shutdown();
    std::filesystem::remove_all(folder);
  }
  void SetUp() override {
    App::luaManager = &LuaSystem::LuaManager::Instance();
    App::luaManager->Lua()->Run(kScripts, "=test");
  }
  // The room outlives the test, so it has to be closed here. The pointer in App is cleared before
  // the manager behind it is destroyed.
  void TearDown() override {
    room.CloseUpd();
    App::luaManager = nullptr;
    LuaSystem::LuaManager::DoDestroy();
  }

  // Runs the room on this very thread: without a call of Update nothing moves on its side. The
  // condition is asked before the first Update and after each one, and the time only when the
  // condition has failed, so a success in the last round still counts.
  static bool Until(const std::function<bool()>& isSo, double seconds = 8) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!isSo()) {
      if (std::chrono::steady_clock::now() > end) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      LuaLanControl::Instance().Update();
    }
    return true;
  }
  // Comes back before the connection stands. The caller has to wait with Until for isUp, or for
  // the LPI_SC_INDEX packet that gives the guest his place.
  std::unique_ptr<Peer> Guest() {
    auto guest = std::make_unique<Peer>();
    guest->line = LanLine::OpenClient(room.client_port, 4096);
    guest->connection = guest->line->Connect("127.0.8.1", room.server_port);
    return guest;
  }
  void Open() {
    room.InitUIHost(true);
    // A failed ASSERT leaves only this helper, and the test that called it goes on. CreateRoom
    // tells failure by 0.
    ASSERT_NE(room.CreateRoom(), 0);
  }
  // The other device is the host, and this one comes into its room.
  Peer Join() {
    room.InitUIHost(false);
    Peer host;
    host.line = LanLine::OpenHost(room.server_port, 7, 4096);
    // The announcement is the room's number with the lowest byte first: 0xd2 + 4 * 256 = 210 +
    // 1024 = 1234.
    host.line->Announce({0xd2, 4, 0, 0}, 1000, room.client_port);
    // JoinGame throws for a room that has not been heard of, so the announcement must have arrived
    // first. EXPECT is used because ASSERT needs a function that returns nothing.
    EXPECT_TRUE(Until([&] { return room.RoomIsValid(1234); }));
    room.JoinGame(1234);
    // Once isUp is set, the host also knows its connection number, so the tests can send from it
    // right away.
    EXPECT_TRUE(Until([&] { return host.Listen(LanPKG::Sender::Client), host.isUp; }));
    return host;
  }

  static inline std::string folder;
  LuaLanControl& room = LuaLanControl::Instance();
};

// These name who sent the packets that are being read, not who reads them: a guest listens with
// kHost.
constexpr auto kHost = LanPKG::Sender::Host, kClient = LanPKG::Sender::Client;

}  // namespace

TEST_F(RoomTest, NobodySpeaksForAnother) {
  Open();
  auto first = Guest(), second = Guest();
  auto heardIndex = [](Peer& guest) { return guest.Listen(kHost), guest.Last(LPI_SC_INDEX) != nullptr; };
  ASSERT_TRUE(Until([&] { return heardIndex(*first) && heardIndex(*second); }));
  // The host has place 0. Which guest gets 1 and which gets 2 depends on who connects first, so
  // the test asks instead of assuming.
  int own = second->Last(LPI_SC_INDEX)->pk_s2c_index.local_PlayerIdx;

  // He names the host's place in the list, then one that there is not. Both times it is his own name that changes,
  // without the markup and cut to a sensible length.
  auto name = [&] { return room.all_players[static_cast<size_t>(own)].playerName; };
  // The first field is the place he claims. Without its opening bracket the text is no tag any
  // more, so the closing one may stay.
  second->Send(LPI_CS_Name, [](LanPKG& p) { p.pdBody_Name = {0, "<size=300>Ann", 5}; });
  EXPECT_TRUE(Until([&] { return name() == "size=300>Ann"; })) << name();
  second->Send(LPI_CS_Name, [](LanPKG& p) { p.pdBody_Name = {4000, std::string(3999, 'a'), 5}; });
  EXPECT_TRUE(Until([&] { return name() == std::string(64, 'a'); })) << name();
  EXPECT_EQ(room.all_players[0].playerName, "Own");

  // What no table knows is left off, and so is another kart's skin. The rest reaches everybody.
  second->Send(LPI_CS_EQUIP, [](LanPKG& p) { p.pkgBody_JoinKartInfo.kpd.kartId = 12345; });
  RzEquipment worn;
  // One value of each sort: the hat 3 must survive, while the skin 1 of another kart, the negative
  // aerial and the unknown 12345 must each become 0.
  worn.kartId = 2, worn.kartSkinId = 1, worn.charHatId = 3, worn.aerialId = -4, worn.gasFacadeId = 12345;
  second->Send(LPI_CS_Look, [&](LanPKG& p) { p.pkgBody_Look.worn = worn; });
  // He changes his driver, and keeps his hat on.
  second->Send(LPI_CS_EQUIP,
               [](LanPKG& p) { p.pkgBody_JoinKartInfo.kpd.kartId = 2, p.pkgBody_JoinKartInfo.kpd.charId = 1; });
  RzEquipment seen;
  // Waits for kart 2 and driver 1 together, as the last of the three packets names them. The
  // checks below then see what has become of all three, and not a state in between.
  auto seenByFirst = [&] {
    first->Listen(kHost);
    if (const LanPKG* last = first->Last(LPI_SSC_KartInfo))
      seen = last->pdBody_AllKarts.all_player_karts[static_cast<size_t>(own)];
    return seen.kartId == 2 && seen.charId == 1;
  };
  EXPECT_TRUE(Until(seenByFirst));
  EXPECT_EQ(seen.charHatId, 3);
  EXPECT_EQ(seen.kartSkinId, 0) << "of another kart";
  EXPECT_EQ(seen.aerialId, 0);
  EXPECT_EQ(seen.gasFacadeId, 0);
  // Goes through every packet heard so far and not just the last, so that an unknown kart which
  // was passed on only for a moment is found as well.
  for (const LanPKG& packet : first->heard)
    for (const RzPlayerData& player : packet.pdBody_AllKarts.all_player_karts) EXPECT_NE(player.kartId, 12345);

  // The others hear how far he has loaded the race, from himself alone.
  RzData::Instance().ingameData.lanGameData.allPlayers = room.all_players;
  // The guests have places 1 and 2, so 3 - 1 = 2 and 3 - 2 = 1.
  int other = 3 - own;
  // First he reports for the other guest, then for himself. Waiting for the second report to come
  // through means that the first had its chance to do harm: the other must still stand at 0
  // percent, and he himself at 100.
  second->Send(LPI_CS_Progress, [&](LanPKG& p) { p.pdBody_Progress = {other, 1}; });
  second->Send(LPI_CS_Progress, [&](LanPKG& p) { p.pdBody_Progress = {own, 1}; });
  EXPECT_TRUE(Until([&] { return first->Listen(kHost), first->Last(LPI_SSC_Progress); }));
  // A reference, so the check at the end of the test sees what the room has changed in the
  // meantime.
  const auto& racers = RzData::Instance().ingameData.lanGameData.allPlayers;
  EXPECT_EQ(racers[static_cast<size_t>(own)].loadPercent, 100);
  EXPECT_EQ(racers[static_cast<size_t>(other)].loadPercent, 0);

  // The others notice that one has left, even when the host's menu has closed and only the room is still open.
  room.CancelServerGame(true);
  second->line = nullptr;
  auto isAlone = [&] {
    first->Listen(kHost);
    // Two are left, the host and the first guest. Both the host's own list and the one that was
    // sent out must say so.
    return room.all_players.size() == 2 && first->Last(LPI_SSC_KartInfo)->pdBody_AllKarts.all_player_karts.size() == 2;
  };
  EXPECT_TRUE(Until(isAlone));
  EXPECT_TRUE(racers[static_cast<size_t>(own)].isLoaded) << "the race waits for him no more";
}

// He sends his name without end. The others hear of it once a frame at most, and the host's frames go on.
TEST_F(RoomTest, AFloodHoldsUpNobody) {
  Open();
  auto honest = Guest(), flooding = Guest();
  auto isIn = [](Peer& guest) { return guest.Listen(kHost), guest.Last(LPI_SC_INDEX) != nullptr; };
  ASSERT_TRUE(Until([&] { return isIn(*honest) && isIn(*flooding); }));
  // Shared between two threads, hence atomic.
  std::atomic<bool> ends = false;
  std::thread flood([&] {
    LanPKG packet;
    packet.pkgId = LPI_CS_Name;
    packet.pdBody_Name = {0, "Ann", 5};
    auto bytes = packet.pack();
    while (!ends) flooding->line->Send(flooding->connection, bytes, false);
  });
  using Clock = std::chrono::steady_clock;
  int frames = 0;
  double longest = 0;
  // Calls Update directly instead of through Until, so that each frame can be counted and timed.
  for (auto end = Clock::now() + std::chrono::seconds(2); Clock::now() < end; ++frames) {
    auto begin = Clock::now();
    room.Update();
    longest = std::max(longest, std::chrono::duration<double>(Clock::now() - begin).count());
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  // The thread sends through the guest's line, so it must have ended before the guests are
  // destroyed at the end of the test.
  ends = true;
  flood.join();
  EXPECT_LT(longest, 1);
  honest->Listen(kHost);
  EXPECT_FALSE(honest->hasEnded);
  auto lists = std::count_if(honest->heard.begin(), honest->heard.end(),
                             [](const LanPKG& packet) { return packet.pkgId == LPI_SSC_KartInfo; });
  EXPECT_GT(lists, 0);
  // At 5 milliseconds or more a frame, two seconds hold about 400 frames, so about 410 lists are
  // allowed. The 10 leave room for those sent while the guests came in, which are counted too.
  EXPECT_LE(lists, frames + 10);
}

TEST_F(RoomTest, TheNinthPlayerIsTurnedAway) {
  Open();
  std::vector<std::unique_ptr<Peer>> guests;
  // The host is the first player, so guests[6] is the eighth and guests[7] the ninth. Each must be
  // connected before the next one comes, or it would be open who is the last.
  for (int i = 0; i < 8; ++i) {
    guests.push_back(Guest());
    ASSERT_TRUE(Until([&] { return guests.back()->Listen(kHost), guests.back()->isUp; }));
  }
  EXPECT_TRUE(Until([&] { return guests[7]->Listen(kHost), guests[7]->hasEnded; }));
  EXPECT_EQ(room.all_players.size(), 8u);
  for (int i = 0; i < 7; ++i)
    EXPECT_TRUE(Until([&] { return guests[i]->Listen(kHost), guests[i]->Last(LPI_SC_INDEX); })) << i;
  EXPECT_FALSE(guests[7]->Last(LPI_SC_INDEX));

  // Somebody leaves, and who comes for him gets a number that nobody else has.
  guests[2]->line = nullptr;
  // The host must have noticed the empty place before the next guest knocks, or he would be turned
  // away as a ninth.
  ASSERT_TRUE(Until([&] { return room.all_players.size() == 7; }));
  guests.push_back(Guest());
  ASSERT_TRUE(Until([&] { return guests.back()->Listen(kHost), guests.back()->Last(LPI_SC_INDEX); }));
  std::set<int> numbers;
  // A set keeps equal numbers once, so 8 means eight players with eight different numbers.
  // Numbering the newcomer by the length of the list, 7, could give him a number that somebody
  // already has.
  for (const RzPlayerData& player : room.all_players) numbers.insert(player.playerIdx);
  EXPECT_EQ(numbers.size(), 8u);
}

TEST_F(RoomTest, WhatCannotBeginBeginsForNobody) {
  // Holds the port, so that CreateRoom must fail. It is given up again before Open, which needs
  // the same port.
  auto other = LanLine::OpenHost(room.server_port, 7, 4096);
  room.InitUIHost(true);
  EXPECT_EQ(room.CreateRoom(), 0) << "the port is taken";
  room.SendKartInfo(1, 1, 1, 0, 0, 0, 0);  // there is no list yet that it could change
  other = nullptr;

  Open();
  auto guest = Guest();
  ASSERT_TRUE(Until([&] { return guest->Listen(kHost), guest->Last(LPI_SC_INDEX); }));
  room.SetLanServerData(99, 1, 0, 0);
  EXPECT_THROW(room.StartServerGame(), std::exception);
  // Sent after the failed start. Waiting for a room setting gives a start packet the time to
  // arrive, so that its absence below means something.
  room.SendRoomInfoToC(room.roomId, 0);
  ASSERT_TRUE(Until([&] { return guest->Listen(kHost), guest->Last(LPI_SSC_RoomSetting); }));
  EXPECT_FALSE(guest->Last(LPI_SC_StartLoad)) << "an unknown course";
}

TEST_F(RoomTest, AGuestFindsTheRoomAndTellsWhatHeDrives) {
  EXPECT_THROW(room.JoinGame(1234), std::exception);
  room.InitUIHost(false);
  Peer host;
  host.line = LanLine::OpenHost(room.server_port, 7, 4096);
  // Other things are announced on the network as well.
  Bytes real = {0xd2, 4, 0, 0};
  // One byte is too short, four times 0xff is no sensible number, and 1235 with a fifth byte is
  // too long. The real one comes last, so the others have had their turn when it is found, and
  // GetRooms must hold 1234 alone.
  for (const Bytes& announced : {Bytes{1}, Bytes{0xff, 0xff, 0xff, 0xff}, Bytes{0xd3, 4, 0, 0, 0}, real}) {
    host.line->Announce(announced, 1000, room.client_port);
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  ASSERT_TRUE(Until([&] { return room.RoomIsValid(1234); }));
  EXPECT_EQ(room.GetRooms(), std::vector{1234});

  // His own room is still open when he joins the other one.
  ++room.server_port;
  Open();
  --room.server_port;
  room.CancelServerGame(true);

  App::luaManager->Lua()->Run("RzLuaData.currentEquip[8] = nil", "=older menus know no paint");
  room.info = {1111, 1, 5, 1};  // of a room where he was before
  room.JoinGame(1234);
  EXPECT_TRUE(room.IsJoining());
  EXPECT_EQ(room.info.laps, 0) << "an older host tells no rules";
  ASSERT_TRUE(Until([&] { return host.Listen(kClient), host.isUp; }));
  // The place he is given makes the guest introduce himself. Only the name is waited for below, so
  // his equipment must have come by then, too.
  host.Send(LPI_SC_INDEX, [](LanPKG& p) { p.pk_s2c_index.local_PlayerIdx = 3; });
  ASSERT_TRUE(Until([&] { return host.Listen(kClient), host.Last(LPI_CS_Name) != nullptr; }));
  EXPECT_EQ(host.Last(LPI_CS_Name)->pdBody_Name.name, "Own");
  EXPECT_EQ(host.Last(LPI_CS_Name)->pdBody_Name.uid, 7u);
  EXPECT_EQ(host.Last(LPI_CS_EQUIP)->pkgBody_JoinKartInfo.kpd.kartId, 1);
  EXPECT_EQ(room.LocalIdx(), 3);
  EXPECT_TRUE(room.IsInRoom());

  host.line = nullptr;
  // Two seconds instead of the usual eight.
  EXPECT_TRUE(Until([&] { return !room.IsInRoom(); }, 2)) << "he hears at once that the host has gone";
  EXPECT_EQ(room.WhyOut(), "HostGone");
  EXPECT_FALSE(room.IsJoining());
}

TEST_F(RoomTest, WhoseRaceCannotBeginLeavesTheRoom) {
  Peer host = Join();
  // The third value is the course; the next test sends the same packet with 0 there. The guest
  // must hang up by himself, which the host sees as hasEnded.
  host.Send(LPI_SC_StartLoad, [](LanPKG& p) { p.pkgBody_StartLoad = {0, 1, 99, 0, {RzPlayerData()}}; });
  EXPECT_TRUE(Until([&] { return host.Listen(kClient), host.hasEnded; })) << "an unknown course";
  EXPECT_TRUE(Until([&] { return !room.IsJoining(); }));
}

// In one and the same frame a guest hears that the race begins, and that its host has gone.
TEST_F(RoomTest, NobodyIsLeftWaitingForAHostWhoHasGone) {
  Peer host = Join();
  host.Send(LPI_SC_StartLoad, [](LanPKG& p) { p.pkgBody_StartLoad = {0, 1, 0, 0, {RzPlayerData()}}; });
  // Nobody calls Update during the two pauses, so the start and the end of the connection both
  // wait for the first Update inside Until.
  std::this_thread::sleep_for(std::chrono::milliseconds(200));
  host.line = nullptr;
  std::this_thread::sleep_for(std::chrono::milliseconds(200));
  EXPECT_TRUE(Until([&] { return !room.IsJoining(); }));
  EXPECT_NE(RzGame::Instance()->GetCurGameState(), RzGameStateEnum::GS_Loading);
}

TEST_F(RoomTest, TheSameRoomGetsTheSameComputerRacers) {
  // Puts what makes up the racers into one text, so that two line-ups can be compared at once.
  auto names = [&] {
    std::string all;
    for (const RzPlayerData& racer : room.tempAIPlayers)
      all +=
          std::to_string(racer.aiId) + racer.playerName + std::to_string(racer.kartId) + std::to_string(racer.wheelId);
    return all;
  };
  room.GenerateTempAIPlayer(1234, 1);
  ASSERT_EQ(room.tempAIPlayers.size(), 8u);
  std::string first = names();
  room.GenerateTempAIPlayer(1235, 1);
  EXPECT_NE(names(), first);
  // Another room's racers were made in between, so equal names show that the room's number decides
  // and not what was made before.
  room.GenerateTempAIPlayer(1234, 1);
  EXPECT_EQ(names(), first);
  // They take the places that are left.
  room.all_players.assign(3, {});
  room.CopyAIPlayer();
  EXPECT_EQ(room.all_players.size(), 8u);
  EXPECT_EQ(room.all_players[3].playerIdx, 3);
  room.RemoveAIPlayer();
  EXPECT_EQ(room.all_players.size(), 3u);
  room.GenerateTempAIPlayer(1234, -1);
  EXPECT_TRUE(room.tempAIPlayers.empty());
}

// Between a guest and the host stands somebody who also sends damaged copies of all that he hears, in both directions.
TEST_F(RoomTest, ADamagedLineHarmsNobodyElse) {
  Open();
  auto honest = Guest();
  ASSERT_TRUE(Until([&] { return honest->Listen(kHost), honest->isUp; }));

  // Non-blocking, so that recvfrom fails when nothing waits. That ends the loop in pass, which
  // runs on the same thread as the host and both guests.
  int middle = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
  auto at = [](const char* ip, int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET, address.sin_port = htons(static_cast<uint16_t>(port));
    inet_pton(AF_INET, ip, &address.sin_addr);
    return address;
  };
  // The same port as the host's but another loopback address, so both can be bound at once.
  sockaddr_in own = at("127.0.8.2", room.server_port), host = at("127.0.8.1", room.server_port), guest{};
  ASSERT_EQ(bind(middle, reinterpret_cast<sockaddr*>(&own), sizeof own), 0);

  // A fixed seed gives the same row of random numbers in each run, though not the same packets to
  // use them on.
  std::mt19937 random(1);
  int passed = 0, connected = 0;
  auto pass = [&] {
    uint8_t bytes[2048];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    for (ssize_t got;
         (got = recvfrom(middle, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &size)) > 0;) {
      bool isFromHost = from.sin_port == host.sin_port && from.sin_addr.s_addr == host.sin_addr.s_addr;
      // Whoever is not the host must be the guest of the moment. The next one, with a new line,
      // takes his place here with his first packet.
      if (!isFromHost) guest = from;
      const sockaddr_in& to = isFromHost ? guest : host;
      // The first copy goes out whole, so a connection can still come about. After each copy one
      // more byte is overwritten, and about one time in eight the rest is shortened to between 1
      // and its present length, so the damage grows up to the twentieth.
      for (int copy = 0; copy < 20; ++copy, ++passed) {
        sendto(middle, bytes, static_cast<size_t>(got), 0, reinterpret_cast<const sockaddr*>(&to), sizeof to);
        bytes[random() % static_cast<size_t>(got)] = static_cast<uint8_t>(random());
        if (random() % 8 == 0) got = 1 + static_cast<ssize_t>(random() % static_cast<size_t>(got));
      }
    }
  };
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(4);
  while (std::chrono::steady_clock::now() < end) {
    Peer victim;
    victim.line = LanLine::OpenClient(room.client_port, 4096);
    victim.connection = victim.line->Connect("127.0.8.2", room.server_port);
    // Until would not do here, because the one in the middle has to pass things on in every round
    // as well.
    for (int i = 0; i < 40; ++i) {
      pass();
      room.Update();
      victim.Listen(kHost);
      if (victim.isUp)
        victim.Send(LPI_CS_Name, [&](LanPKG& p) { p.pdBody_Name = {0, std::string(random() % 3000, 'x'), 1}; });
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    connected += victim.isUp;
  }
  close(middle);
  // Each copy counts, so this asks for more than 100 packets from either side.
  EXPECT_GT(passed, 2000);
  EXPECT_GT(connected, 0) << "the damage must not end with the greeting";

  honest->Send(LPI_CS_Name, [](LanPKG& p) { p.pdBody_Name = {1, "Still here", 5}; });
  // The honest guest came first and so has place 1. The size is asked first, as the list must
  // reach that far before it is read.
  EXPECT_TRUE(Until([&] { return room.all_players.size() > 1 && room.all_players[1].playerName == "Still here"; }));
  EXPECT_FALSE(honest->hasEnded);
}

TEST_F(RoomTest, WhoIsInAnotherRaceMissesThisOneAndKeepsHisSeat) {
  Open();
  auto away = Guest(), ready = Guest();
  auto isIn = [](Peer& guest) { return guest.Listen(kHost), guest.Last(LPI_SC_INDEX) != nullptr; };
  ASSERT_TRUE(Until([&] { return isIn(*away) && isIn(*ready); }));
  away->Send(LPI_CS_Away, [](LanPKG& p) { p.pkgBody_Away.isAway = true; });
  auto isTold = [&] {
    ready->Listen(kHost);
    const LanPKG* last = ready->Last(LPI_SSC_KartInfo);
    // An inGamePos of -2 in the list marks who is away. Exactly one player may have it.
    return last && std::ranges::count(last->pdBody_AllKarts.all_player_karts, -2, &RzPlayerData::inGamePos) == 1;
  };
  ASSERT_TRUE(Until(isTold));
  room.SetLanServerData(0, 1, 0, 0);
  room.StartServerGame();
  ASSERT_TRUE(Until([&] { return ready->Listen(kHost), ready->Last(LPI_SC_StartLoad); }));
  // The host and the guest who is ready.
  EXPECT_EQ(ready->Last(LPI_SC_StartLoad)->pkgBody_StartLoad.all_player_karts.size(), 2u);
  // Those who race take places 0 and 1, so the one who is away must end up with 2, whichever place
  // he had before.
  EXPECT_TRUE(Until([&] { return away->Listen(kHost), away->Last(LPI_SC_INDEX)->pk_s2c_index.local_PlayerIdx == 2; }));
  EXPECT_FALSE(away->Last(LPI_SC_StartLoad));
  EXPECT_EQ(room.all_players.size(), 3u);
}
