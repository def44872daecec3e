// The datagrams of internet races, against bytes written by hand.
#include <gtest/gtest.h>

#include <string>

#include "net/UdpPKG.h"

using namespace std::string_literals;
using engine::AsBytes;
using engine::AsText;
using enum UdpPKG_ID;

namespace {

const std::string kPlayer = "\0\0\0\0\x01\x02\x03\x04"s, kWorld = "\0\0\x01\x02"s;

}  // namespace

TEST(BattleDatagrams, GoOutAndComeInInNetworkOrder) {
  UdpPKG_CS sent, heard;
  sent.player_uid = 0x01020304;
  sent.bodyInput.buff.assign(300, 'i');
  sent.bodyPing.time_stamp = 0x0102;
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

TEST(BattleDatagrams, WhatIsCutOrSaysTooMuchIsRefused) {
  UdpPKG_SC packet;
  const std::string state = "\x04"s + kWorld + "\0\x02\x08\x09"s;
  for (size_t size = 0; size < state.size(); ++size) EXPECT_FALSE(packet.unpack(AsBytes(state.substr(0, size))));
  EXPECT_FALSE(packet.unpack(AsBytes("\x04"s + kWorld + "\xFF\xFF\x08\x09"s))) << "a negative size";
  EXPECT_FALSE(packet.unpack(AsBytes("\x06"s + kWorld + std::string(8, 'x')))) << "only clients send this kind";
  EXPECT_TRUE(packet.unpack(AsBytes("\x04"s + kWorld + "\0\0"s)) && packet.bodyStateUpdate.buff.empty());

  UdpPKG_CS input;
  EXPECT_FALSE(input.unpack(AsBytes("\x05"s + kPlayer + "\x02\x01"s + std::string(513, 'i'))));
  input.pkgId = UPI_CS_Input;
  input.bodyInput.buff.resize(513);
  EXPECT_THROW(input.pack(), std::length_error);
}
