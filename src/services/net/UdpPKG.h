// The datagrams between a player and the battle server of an internet race: a small header, then the body that this
// kind has. All numbers are in network order. Inputs and states belong to the simulation; nobody on the way looks into
// them.
#pragma once

#include <cstdint>
#include <span>

#include "engine/Bytes.h"

// CS travels from a client to the server, SC the other way.
enum class UdpPKG_ID : uint8_t {
  UPI_CS_Connect,
  UPI_SC_ConnectRsp,
  UPI_SC_StartCountDown,
  UPI_CS_StartCountDownRsp,
  UPI_SC_StateUpdate,
  UPI_CS_Input,
  UPI_CS_Ping,
  UPI_SC_PingRsp
};

constexpr size_t kLongestDatagram = 4096;

// ---- the bodies: each reads and writes itself, behind the header ----

struct RzUdpProto_ConnectRsp {
  uint32_t serverTime = 0;
  uint8_t rspCode = 0;

  void pack(engine::ByteWriter& out) const;
  void unpack(engine::ByteReader& in);
};
// Throws when there are more bytes than fit. So does an input.
struct RzUdpProto_StateUpdate {
  static constexpr size_t kMost = kLongestDatagram - 5 - 2;
  engine::Bytes buff;

  void pack(engine::ByteWriter& out) const;
  void unpack(engine::ByteReader& in);
};
struct RzUdpProto_Input {
  static constexpr size_t kMost = 512;
  engine::Bytes buff;

  void pack(engine::ByteWriter& out) const;
  void unpack(engine::ByteReader& in);
};
struct RzUdpProto_Ping {
  int64_t time_stamp = 0;  // the sender's; it comes back as it was

  void pack(engine::ByteWriter& out) const { out.Write(time_stamp); }
  void unpack(engine::ByteReader& in) { time_stamp = in.Read<int64_t>(); }
};

// ---- two that no datagram carries at present ----

struct RzUdpProto_Connect {
  int64_t playerUid = 0;

  void pack(engine::ByteWriter& out) const { out.Write(playerUid); }
  void unpack(engine::ByteReader& in) { playerUid = in.Read<int64_t>(); }
};
// Its numbers have the low byte first.
struct RzUdpProto_NCtrl {
  int32_t frame = 0, ctrl = 0;

  void pack(engine::ByteWriter& out) const;
  void unpack(engine::ByteReader& in);
};

// ---- the datagrams ----
// The bytes that `pack` gives hold until its next call. `unpack` is false for a damaged packet, and for one that does
// not come from this side; its fields mean nothing then.

struct UdpPKG_CS {
  static UdpPKG_CS sendPkg;

  UdpPKG_ID pkgId{};
  int64_t player_uid = 0;
  RzUdpProto_Input bodyInput;
  RzUdpProto_Ping bodyPing;

  std::span<const uint8_t> pack();
  bool unpack(std::span<const uint8_t> datagram);

 private:
  engine::Bytes buff;
};

struct UdpPKG_SC {
  // Each datagram that arrives overwrites the one before.
  static UdpPKG_SC recvPkg;

  UdpPKG_ID pkgId{};
  uint32_t world_id = 0;
  RzUdpProto_ConnectRsp bodyConnectRsp;
  RzUdpProto_StateUpdate bodyStateUpdate;
  RzUdpProto_Ping bodyPingRsp;

  std::span<const uint8_t> pack();
  bool unpack(std::span<const uint8_t> datagram);

 private:
  engine::Bytes buff;
};
