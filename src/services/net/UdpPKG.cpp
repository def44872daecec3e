/*
 * Turns the packets between player and battle server into datagrams and back. Each starts with one
 * byte for the kind, then the player's id from the client or the battle's id from the server, both
 * big-endian, then the body if the kind has one. WithClientBody and WithServerBody pick the body
 * for both directions, so pack and unpack agree about it.
 */
#include "net/UdpPKG.h"

#include <stdexcept>
#include <string>

using engine::ByteReader;
using engine::Bytes;
using engine::ByteWriter;
using enum UdpPKG_ID;

UdpPKG_CS UdpPKG_CS::sendPkg;
UdpPKG_SC UdpPKG_SC::recvPkg;

// ---- the bodies ----

static void PackBytes(ByteWriter& out, const Bytes& bytes, size_t most) {
  // Checked before the cast, which would cut larger sizes to 16 bits. Three bytes take five in the
  // datagram: two for the size and three of content. UdpNetwork::Send catches the exception and
  // raises OnUdpError.
  if (bytes.size() > most) throw std::length_error(std::to_string(bytes.size()) + " bytes do not fit in a datagram");
  out.Write(static_cast<uint16_t>(bytes.size()));
  out.WriteBytes(bytes);
}
static void UnpackBytes(ByteReader& in, Bytes& bytes, size_t most) {
  size_t size = in.Read<uint16_t>();
  // Fail makes the final in.Ok() false, so the whole datagram is rejected; `bytes` keeps its old
  // content.
  if (size > most) return in.Fail();
  auto read = in.ReadBytes(size);
  bytes.assign(read.begin(), read.end());
}

void RzUdpProto_ConnectRsp::pack(ByteWriter& out) const { out.Write(serverTime), out.Write(rspCode); }
void RzUdpProto_ConnectRsp::unpack(ByteReader& in) { serverTime = in.Read<uint32_t>(), rspCode = in.Read<uint8_t>(); }
void RzUdpProto_StateUpdate::pack(ByteWriter& out) const { PackBytes(out, buff, kMost); }
void RzUdpProto_StateUpdate::unpack(ByteReader& in) { UnpackBytes(in, buff, kMost); }
void RzUdpProto_Input::pack(ByteWriter& out) const { PackBytes(out, buff, kMost); }
void RzUdpProto_Input::unpack(ByteReader& in) { UnpackBytes(in, buff, kMost); }

void RzUdpProto_NCtrl::pack(ByteWriter& out) const {
  // These numbers use the default byte order of a separate writer, whatever order `out` has;
  // unpack needs the same detour.
  ByteWriter numbers;
  numbers.Write(frame), numbers.Write(ctrl);
  out.WriteBytes(numbers.Written());
}
void RzUdpProto_NCtrl::unpack(ByteReader& in) {
  ByteReader numbers(in.ReadBytes(2 * sizeof(int32_t)));
  frame = numbers.Read<int32_t>(), ctrl = numbers.Read<int32_t>();
}

// ---- the datagrams ----

// Calls `use` with the body of this kind, if it has one. False when this side does not send the kind.

template <class Packet, class Use>
static bool WithClientBody(Packet& packet, UdpPKG_ID id, Use use) {
  if (id == UPI_CS_Input) use(packet.bodyInput);
  if (id == UPI_CS_Ping) use(packet.bodyPing);
  // True also for kinds without a body, such as UPI_CS_Connect, whose datagram is just the header
  // of 1 + 8 = 9 bytes.
  return id == UPI_CS_Connect || id == UPI_CS_StartCountDownRsp || id == UPI_CS_Input || id == UPI_CS_Ping;
}
template <class Packet, class Use>
static bool WithServerBody(Packet& packet, UdpPKG_ID id, Use use) {
  if (id == UPI_SC_ConnectRsp) use(packet.bodyConnectRsp);
  if (id == UPI_SC_StateUpdate) use(packet.bodyStateUpdate);
  if (id == UPI_SC_PingRsp) use(packet.bodyPingRsp);
  return id == UPI_SC_ConnectRsp || id == UPI_SC_StartCountDown || id == UPI_SC_StateUpdate || id == UPI_SC_PingRsp;
}

static ByteWriter Begin(Bytes& buffer) {
  // The writer fills the buffer in place, so what pack returns points into it and is overwritten
  // by the next pack of the same packet.
  buffer.resize(kLongestDatagram);
  return ByteWriter(std::span<uint8_t>(buffer), engine::ByteOrder::Big);
}

std::span<const uint8_t> UdpPKG_CS::pack() {
  ByteWriter out = Begin(buff);
  out.Write(static_cast<uint8_t>(pkgId)), out.Write(player_uid);
  WithClientBody(*this, pkgId, [&](const auto& body) { body.pack(out); });
  return out.Written();
}
bool UdpPKG_CS::unpack(std::span<const uint8_t> datagram) {
  ByteReader in(datagram, engine::ByteOrder::Big);
  pkgId = static_cast<UdpPKG_ID>(in.Read<uint8_t>()), player_uid = in.Read<int64_t>();
  // The fields may have changed even when this is false.
  return WithClientBody(*this, pkgId, [&](auto& body) { body.unpack(in); }) && in.Ok();
}

std::span<const uint8_t> UdpPKG_SC::pack() {
  ByteWriter out = Begin(buff);
  out.Write(static_cast<uint8_t>(pkgId)), out.Write(world_id);
  WithServerBody(*this, pkgId, [&](const auto& body) { body.pack(out); });
  return out.Written();
}
bool UdpPKG_SC::unpack(std::span<const uint8_t> datagram) {
  ByteReader in(datagram, engine::ByteOrder::Big);
  pkgId = static_cast<UdpPKG_ID>(in.Read<uint8_t>()), world_id = in.Read<uint32_t>();
  return WithServerBody(*this, pkgId, [&](auto& body) { body.unpack(in); }) && in.Ok();
}
