// The datagrams of internet races, against bytes written by hand, and the line that carries them.
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <string>

#include "net/UdpNetwork.h"
#include "net/UdpPacketCache.h"

using namespace std::string_literals;
using engine::AsBytes;
using engine::AsText;
using enum UdpPKG_ID;

namespace {

// Compares packed datagrams with bytes spelled out by hand, then runs the line against real UDP
// sockets on the loopback interface, and ends with the packet cache. Each datagram opens with one
// byte for its kind, followed by an eight-byte player id from clients or a four-byte world id from
// servers, and then the body. The two constants are those ids, highest byte first, for 0x01020304
// and 0x0102. The s suffix is needed, since a plain literal would end at its first zero byte.
const std::string kPlayer = "\0\0\0\0\x01\x02\x03\x04"s, kWorld = "\0\0\x01\x02"s;

// A battle server, or somebody who would like to be one.
struct Server {
  int socket = ::socket(AF_INET, SOCK_DGRAM, 0), port = 0;
  // Holds the sender of the datagram heard last. It is empty until Hear has run, so a server must
  // hear its player before it can answer.
  sockaddr_in player{};
  Server() {
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(at);
    // The port in the address is still zero, which lets the system pick a free one; getsockname
    // then tells which it was.
    bind(socket, reinterpret_cast<sockaddr*>(&at), size);
    getsockname(socket, reinterpret_cast<sockaddr*>(&at), &size);
    port = ntohs(at.sin_port);
  }
  ~Server() { close(socket); }
  // Waits until a datagram arrives, so call it only after something has been sent. A failed read
  // gives -1, which is raised to 0 and returns an empty string.
  std::string Hear() {
    char bytes[5000];
    socklen_t size = sizeof(player);
    ssize_t got = recvfrom(socket, bytes, sizeof(bytes), 0, reinterpret_cast<sockaddr*>(&player), &size);
    return {bytes, bytes + std::max<ssize_t>(got, 0)};
  }
  // Takes the address as an argument so that a second socket can write to a player it has never
  // heard from.
  void Say(const std::string& bytes, const sockaddr_in& to) {
    sendto(socket, bytes.data(), bytes.size(), 0, reinterpret_cast<const sockaddr*>(&to), sizeof(to));
  }
};

}  // namespace

TEST(BattleDatagrams, GoOutAndComeInInNetworkOrder) {
  UdpPKG_CS sent, heard;
  sent.player_uid = 0x01020304;
  sent.bodyInput.buff.assign(300, 'i');
  sent.bodyPing.time_stamp = 0x0102;
  // One packet object serves for all kinds: pkgId decides which body is written. The input carries
  // its length in two bytes, 0x012C = 300.
  const std::pair<UdpPKG_ID, std::string> fromClient[] = {
      {UPI_CS_Connect, "\0"s + kPlayer},
      {UPI_CS_StartCountDownRsp, "\x03"s + kPlayer},
      {UPI_CS_Input, "\x05"s + kPlayer + "\x01\x2C"s + std::string(300, 'i')},
      {UPI_CS_Ping, "\x06"s + kPlayer + "\0\0\0\0\0\0\x01\x02"s}};
  for (auto& [id, bytes] : fromClient) {
    sent.pkgId = id;
    EXPECT_EQ(AsText(sent.pack()), bytes);
    EXPECT_TRUE(heard.unpack(AsBytes(bytes)) && heard.pkgId == id && heard.player_uid == 0x01020304);
  }
  // The input was read in the third round and the ping in the fourth, so reading one kind must
  // leave the bodies of the others as they were.
  EXPECT_EQ(heard.bodyInput.buff, sent.bodyInput.buff);
  EXPECT_EQ(heard.bodyPing.time_stamp, 0x0102);

  UdpPKG_SC answer, read;
  answer.world_id = 0x0102;
  answer.bodyConnectRsp = {7, 1};
  answer.bodyStateUpdate.buff = {8, 9};
  answer.bodyPingRsp.time_stamp = -2;
  const std::pair<UdpPKG_ID, std::string> fromServer[] = {
      {UPI_SC_ConnectRsp, "\x01"s + kWorld + "\0\0\0\x07\x01"s},
      {UPI_SC_StartCountDown, "\x02"s + kWorld},
      {UPI_SC_StateUpdate, "\x04"s + kWorld + "\0\x02\x08\x09"s},
      {UPI_SC_PingRsp, "\x07"s + kWorld + "\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFE"s}};
  for (auto& [id, bytes] : fromServer) {
    answer.pkgId = id;
    EXPECT_EQ(AsText(answer.pack()), bytes);
    EXPECT_TRUE(read.unpack(AsBytes(bytes)) && read.pkgId == id && read.world_id == 0x0102);
  }
  EXPECT_EQ(read.bodyStateUpdate.buff, answer.bodyStateUpdate.buff);
  EXPECT_EQ(read.bodyPingRsp.time_stamp, -2);
}

TEST(BattleDatagrams, HaveTwoBodiesInReserve) {
  engine::ByteWriter out(engine::ByteOrder::Big);
  RzUdpProto_Connect{0x01020304}.pack(out), RzUdpProto_NCtrl{0x0102, 0x0304}.pack(out);
  // The writer is set to big-endian and the player id follows it, but the second body stays
  // little-endian all the same: 0x0102 goes out as 02 01 00 00.
  EXPECT_EQ(AsText(out.Written()), kPlayer + "\x02\x01\0\0\x04\x03\0\0"s);
  engine::ByteReader in(out.Written(), engine::ByteOrder::Big);
  RzUdpProto_Connect connect;
  RzUdpProto_NCtrl control;
  connect.unpack(in), control.unpack(in);
  EXPECT_TRUE(in.Ok() && connect.playerUid == 0x01020304 && control.frame == 0x0102 && control.ctrl == 0x0304);
}

TEST(BattleDatagrams, WhatIsCutOrSaysTooMuchIsRefused) {
  UdpPKG_SC packet;
  const std::string state = "\x04"s + kWorld + "\0\x02\x08\x09"s;
  // The whole datagram has 1 + 4 + 2 + 2 = 9 bytes, and every shorter beginning of it, from 0 to 8
  // bytes, must be refused.
  for (size_t size = 0; size < state.size(); ++size) EXPECT_FALSE(packet.unpack(AsBytes(state.substr(0, size))));
  EXPECT_FALSE(packet.unpack(AsBytes("\x04"s + kWorld + "\xFF\xFF\x08\x09"s))) << "a negative size";
  EXPECT_FALSE(packet.unpack(AsBytes("\x06"s + kWorld + std::string(8, 'x')))) << "only clients send this kind";
  EXPECT_TRUE(packet.unpack(AsBytes("\x04"s + kWorld + "\0\0"s)) && packet.bodyStateUpdate.buff.empty());

  UdpPKG_CS input;
  // The length 0x0201 = 513 agrees with the bytes that follow, so it is refused for being too
  // large and not for being cut. Packing the same size below throws instead of sending a shortened
  // input.
  EXPECT_FALSE(input.unpack(AsBytes("\x05"s + kPlayer + "\x02\x01"s + std::string(513, 'i'))));
  input.pkgId = UPI_CS_Input;
  input.bodyInput.buff.resize(513);
  EXPECT_THROW(input.pack(), std::length_error);
}

TEST(BattleLine, HandsOnWhatItsServerSaysOfItsBattle) {
  UdpNetwork line;
  std::string heard;
  int failures = 0;
  auto data = line.OnRecvServerData.Connect([&](const UdpPKG_SC& packet) {
    heard += packet.pkgId == UPI_SC_StateUpdate ? std::string(AsText(packet.bodyStateUpdate.buff)) : "?";
  });
  auto error = line.OnUdpError.Connect([&] { ++failures; });
  line.ConnectToServer();
  EXPECT_EQ(failures, 0) << "nothing is open, so nothing can fail";

  Server server, stranger;
  line.InitClientHost("127.0.0.1", server.port, 0x01020304, 0x0102);
  line.ConnectToServer();
  // Besides checking the greeting, this gives the server the player's address, which every Say
  // below needs.
  EXPECT_EQ(server.Hear(), "\0"s + kPlayer);
  // Only the kind is set here. The shared packet must still carry the player id that the line put
  // into it when connecting.
  UdpPKG_CS::sendPkg.pkgId = UPI_CS_StartCountDownRsp;
  line.SendToServer(UdpPKG_CS::sendPkg);
  EXPECT_EQ(server.Hear(), "\x03"s + kPlayer) << "with the id from before";

  auto state = [](const std::string& world, char letter) { return "\x04"s + world + "\0\x01"s + letter; };
  server.Say(state(kWorld, 'a'), server.player);
  // Of the five datagrams only a and d may get through: b names world 0x0103, c comes from another
  // socket, and the fourth ends after its first byte.
  server.Say(state("\0\0\x01\x03"s, 'b'), server.player);
  stranger.Say(state(kWorld, 'c'), server.player);
  server.Say("\x04"s, server.player);  // shorter than its header: the datagram before must not shine through
  server.Say(state(kWorld, 'd'), server.player);
  line.Update();
  EXPECT_EQ(heard, "ad");

  // This one is already waiting when the line closes, and must not be handed on afterwards.
  server.Say(state(kWorld, 'e'), server.player);
  line.CloseHost();
  line.Update();
  EXPECT_EQ(heard, "ad");
  // Names under .example are reserved and do not resolve, so this must fail at once, without an
  // Update. It is the only failure of the whole test.
  line.InitClientHost("battle.example", 9000, 1, 1);
  EXPECT_EQ(failures, 1);
}

TEST(BattleLine, HoldsUpNoFrameWhenItsServerNeverStops) {
  UdpNetwork line;
  Server server;
  line.InitClientHost("127.0.0.1", server.port, 1, 0x0102);
  line.ConnectToServer();
  server.Hear();
  // A ceiling for the test itself: if Update went on for as long as datagrams came, the replies
  // would stop here and the check would fail instead of hanging.
  constexpr int kEndless = 1'000'000;
  int heard = 0;
  auto sayMore = [&] { server.Say("\x02"s + kWorld, server.player); };
  auto data = line.OnRecvServerData.Connect([&](const UdpPKG_SC&) {
    // Each datagram heard sends the next one, so the socket never runs dry while Update is
    // reading. Update has to stop by a limit of its own.
    if (++heard < kEndless) sayMore();
  });
  sayMore();
  line.Update();
  EXPECT_TRUE(heard > 0 && heard < kEndless) << heard;
}

TEST(UdpPacketCache, KeepsPacketsUntilTheNextReliableOne) {
  UdpPacketCache cache;
  const std::string longOne(5000, 'x');
  cache.cache_pkg(1, AsBytes(longOne), true);
  cache.cache_pkg(2, AsBytes("b"), false);
  cache.cache_pkg(3, AsBytes("c"), true);
  EXPECT_EQ(AsText(cache.get_all_cache()), longOne + "bc");
  // Takes away packet 1 at the top, though it is reliable, and then the unreliable 2, and stops at
  // the reliable 3.
  cache.del_top_and_unreliable_cache();
  EXPECT_TRUE(cache.get_cache_cnt() == 1 && cache.get_top_cache()->uid == 3);
  cache.ClearAllCache();
  EXPECT_EQ(cache.get_top_cache(), nullptr);
}
