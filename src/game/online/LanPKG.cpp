/*
 * Turns the packets of a room into bytes and back. A Fields function for each body names its
 * members in the order in which they travel; Packer or Unpacker serves as its stream, and WithBody
 * picks the body that belongs to the kind. pack writes the kind and the body into buff. unpack
 * asks Sends whether this side may send the kind, reads into a new body, tests it with IsSound,
 * and only then replaces the old one; a packet that fails goes to Refuse.
 */
#include "online/LanPKG.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include "core/Log.h"
#include "engine/Font.h"
#include "online/LanNetwork.h"
#include "simulation/Contract.h"

using engine::ByteReader;
using engine::ByteWriter;
using enum LanPKG_ID;

LanPKG LanPKG::sendPkg, LanPKG::recvPkg;

namespace {

// ---- the layout of each body, once for both directions ----

template <class Stream>
void Fields(Stream& io, RzEquipment& worn) {
  // The order and the types here are the layout on the line, so both devices must agree on them.
  io(worn.kartId), io(worn.kartSkinId), io(worn.wheelId);
  io(worn.charId), io(worn.charSkinId), io(worn.charHatId), io(worn.aerialId);
  io(worn.paintFacadeId), io(worn.gasFacadeId), io(worn.treadFacadeId);
}
template <class Stream>
void Fields(Stream& io, RzPlayerData& player) {
  io(player.uid), io(player.playerName);
  // The cast picks the overload for the equipment; without it this function would call itself
  // without end.
  Fields(io, static_cast<RzEquipment&>(player));
  io(player.playerIdx), io(player.inGamePos);
  io(player.isAIPlayer), io(player.aiId), io(player.aiKartId);
  io.template List<int32_t>(player.aiTrackData, LanNetwork::kMostBytes);
}
template <class Stream>
void Fields(Stream& io, OwnerResultData& result) {
  io(result.idx), io(result.rank), io(result.time), io(result.isFinish);
}

template <class Stream>
void Fields(Stream& io, LanPKG_Body_StartLoad& body) {
  io(body.model), io(body.lapCount), io(body.trackId), io(body.local_playerIdx);
  io.template List<int32_t>(body.all_player_karts, MAX_KART_CNT);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Room_Setting& body) {
  io(body.roomId), io(body.trackId);
}
template <class Stream>
void Fields(Stream& io, LanPKG_JoinKartInfo& body) {
  // Only these three travel; on arrival the other members of kpd are as a new one has them.
  io(body.kpd.charId), io(body.kpd.kartId), io(body.kpd.wheelId);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_Look& body) {
  Fields(io, body.worn);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_Rules& body) {
  io(body.model), io(body.lapCount);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_Away& body) {
  io(body.isAway);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_KartList& body) {
  io.template List<int32_t>(body.all_player_karts, MAX_KART_CNT);
}
template <class Stream>
void Fields(Stream& io, LanPKG_S2C_Index& body) {
  io(body.local_PlayerIdx);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_Name& body) {
  io(body.idx), io(body.name), io(body.uid);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_GameResult& body) {
  io.template List<int32_t>(body.results, MAX_KART_CNT);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_Progress& body) {
  io(body.playerIdx), io(body.percent);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_StateUpdate& body) {
  io.template List<int32_t>(body.state_info, LanPKG_Body_StateUpdate::kMost);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_LanInput& body) {
  // The count takes one byte here, which is why kMost must not go above 255.
  io.template List<uint8_t>(body.buff, LanPKG_Body_LanInput::kMost);
}
template <class Stream>
void Fields(Stream& io, LanPKG_Body_Ping& body) {
  io(body.time_stamp);
}

// ---- the two directions ----

struct Packer {
  ByteWriter& out;

  template <class T>
  void operator()(const T& value) {
    if constexpr (std::is_same_v<T, std::string>)
      out.WriteText(value);
    else
      out.Write(value);
  }
  template <class Count, class Items>
  void List(Items& items, size_t most) {
    using T = typename Items::value_type;
    if (items.size() > most) throw std::length_error(std::to_string(items.size()) + " elements do not fit in a packet");
    out.Write(static_cast<Count>(items.size()));
    for (T& item : items) {
      if constexpr (std::is_arithmetic_v<T>)
        out.Write(item);
      else
        Fields(*this, item);
    }
  }
};

struct Unpacker {
  // A failed read does not stop Fields: the reader remembers it, and unpack asks Ok once at the
  // end.
  ByteReader& in;

  template <class T>
  void operator()(T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
      value = in.ReadText();
      // Text that changes on the way to UTF-16 and back is no valid UTF-8, and fails the packet.
      if (engine::ToUtf8(engine::ToUtf16(value)) != value) in.Fail();
    } else if constexpr (std::is_same_v<T, bool>) {
      // Any byte but 0 counts as true; a bool itself may hold no other values than 0 and 1.
      value = in.Read<uint8_t>() != 0;
    } else {
      value = in.Read<T>();
    }
  }
  template <class Count, class Items>
  void List(Items& items, size_t most) {
    using T = typename Items::value_type;
    auto count = in.Read<Count>();
    // Failing here stops the loop before its first element, so a count that is too large takes no
    // memory.
    if (count > static_cast<int64_t>(most)) in.Fail();
    for (Count i = 0; i < count && in.Ok(); ++i) {
      if constexpr (std::is_arithmetic_v<T>)
        items.push_back(in.Read<T>());
      else
        Fields(*this, items.emplace_back());
    }
  }
};

// ---- what a packet must keep to, beside its layout ----

bool IsIn(int value, int first, int last) { return first <= value && value <= last; }
bool IsLapCount(int laps) { return IsIn(laps, 1, MAX_LAP_NUM); }

// Bodies without an overload of their own below may hold any values.
template <class Body>
bool IsSound(const Body&) {
  return true;
}
// Everybody has a place on the grid of his own, and stands in the list where his index says.
bool IsSound(const LanPKG_Body_StartLoad& body) {
  int count = static_cast<int>(body.all_player_karts.size()), idx = 0;
  uint32_t taken = 0;
  for (const RzPlayerData& player : body.all_player_karts) {
    // inGamePos is tested before it shifts the 1. Places 2, 0, 1 set the bits 4, 1 and 2, together
    // 7 = (1 << 3) - 1; places 0, 0, 1 give only 3 and are refused. The shifts need MAX_KART_CNT
    // to be below 32.
    if (player.playerIdx != idx++ || !IsIn(player.inGamePos, 0, count - 1)) return false;
    taken |= 1u << player.inGamePos;
  }
  return count > 0 && taken == (1u << count) - 1 && IsIn(body.local_playerIdx, 0, count - 1) &&
         IsLapCount(body.lapCount);
}
bool IsSound(const LanPKG_Body_Rules& body) { return IsLapCount(body.lapCount); }
bool IsSound(const LanPKG_S2C_Index& body) { return IsIn(body.local_PlayerIdx, 1, 12); }
bool IsSound(const LanPKG_Body_GameResult& body) {
  return std::all_of(body.results.begin(), body.results.end(), [](const OwnerResultData& result) {
    return IsIn(result.idx, 0, MAX_KART_CNT - 1) && IsIn(result.rank, 0, MAX_KART_CNT - 1);
  });
}
bool IsSound(const LanPKG_Body_Progress& body) {
  return IsIn(body.playerIdx, 0, MAX_KART_CNT - 1) && IsIn(body.percent, 0, 100);
}

// Calls `use` with the body that this kind of packet has, if it has one.
template <class Use>
void WithBody(LanPKG& packet, LanPKG_ID id, Use use) {
  // A kind without a case travels as its one byte. A new kind with a body needs a line here and a
  // Fields of its own; without the line, pack would leave the body out.
  switch (id) {
    case LPI_SC_StartLoad: return use(packet.pkgBody_StartLoad);
    case LPI_SSC_RoomSetting: return use(packet.pkgRoom_Setting);
    case LPI_CS_EQUIP: return use(packet.pkgBody_JoinKartInfo);
    case LPI_CS_Look: return use(packet.pkgBody_Look);
    case LPI_SSC_Rules: return use(packet.pkgBody_Rules);
    case LPI_CS_Away: return use(packet.pkgBody_Away);
    case LPI_SSC_KartInfo: return use(packet.pdBody_AllKarts);
    case LPI_SC_INDEX: return use(packet.pk_s2c_index);
    case LPI_CS_Name: return use(packet.pdBody_Name);
    case LPI_CS_GameResult: return use(packet.pkgBody_GameResult);
    case LPI_CS_Progress:
    case LPI_SSC_Progress: return use(packet.pdBody_Progress);
    case LPI_SC_StateUpdate: return use(packet.pkgBody_StateUpdate);
    case LPI_CS_LanInput: return use(packet.pkgBody_LanInput);
    case LPI_CS_Ping: return use(packet.pkgBody_Ping);
    default: return;
  }
}

bool Sends(LanPKG::Sender sender, LanPKG_ID id) {
  switch (id) {
    case LPI_CS_FinishLoad:
    case LPI_CS_EQUIP:
    case LPI_CS_Look:
    case LPI_CS_Away:
    case LPI_CS_Name:
    case LPI_CS_Progress:
    case LPI_CS_LanInput: return sender == LanPKG::Sender::Client;
    case LPI_CS_Ping: return true;  // the host sends it back
    case LPI_SSC_Rules: return sender == LanPKG::Sender::Host;
    // The rest of the host's kinds lie from LPI_SC_StartLoad, which is 2, up to 15, just before
    // the ping. 0, 1 and unknown bytes such as 200 are refused, and a kind added after the ping
    // needs a case of its own.
    default: return sender == LanPKG::Sender::Host && id >= LPI_SC_StartLoad && id < LPI_CS_Ping;
  }
}

void TellKart(const char* step, const RzPlayerData& player) {
  Log::LogInfo(" {0} : charId =  {1} kartId =  {2} wheelId = {3}", step, player.charId, player.kartId, player.wheelId);
}

}  // namespace

std::span<const uint8_t> LanPKG::pack() {
  if (pkgId == LPI_CS_EQUIP) TellKart("pack", pkgBody_JoinKartInfo.kpd);
  // The writer gets a span, which cannot grow, so the buffer has its full size from the start.
  buff.resize(LanNetwork::kMostBytes);
  ByteWriter out{std::span<uint8_t>(buff)};
  out.Write(static_cast<uint8_t>(pkgId));
  WithBody(*this, pkgId, [&](auto& body) {
    Packer packer{out};
    Fields(packer, body);
  });
  // Running out of room shows in Ok, so one test after the whole body is enough.
  if (!out.Ok())
    throw std::length_error("a packet of kind " + std::to_string(static_cast<int>(pkgId)) + " is too long");
  return out.Written();
}

bool LanPKG::unpack(std::span<const uint8_t> packet, Sender sender) {
  ByteReader in(packet);
  auto id = static_cast<LanPKG_ID>(in.Read<uint8_t>());
  bool isSound = in.Ok() && Sends(sender, id);
  if (isSound) {
    WithBody(*this, id, [&](auto& body) {
      // A new body, because List appends to what is there, and because a damaged packet must leave
      // the old one as it was.
      std::remove_reference_t<decltype(body)> read;
      Unpacker unpacker{in};
      Fields(unpacker, read);
      isSound = in.Ok() && IsSound(read);
      if (isSound && in.AtEnd()) body = std::move(read);
    });
    // Needed for the kinds without a body, where the lambda does not run: a LPI_CS_FinishLoad of
    // two bytes is refused.
    isSound = isSound && in.AtEnd();
  }
  if (!isSound) {
    Refuse("kind " + std::to_string(static_cast<int>(id)) + ", " + std::to_string(packet.size()) + " bytes");
    return false;
  }
  pkgId = id;
  if (id == LPI_CS_EQUIP) TellKart("unpack", pkgBody_JoinKartInfo.kpd);
  return true;
}

void LanPKG::Refuse(const std::string& reason) {
  using Clock = std::chrono::steady_clock;
  static Clock::time_point next;
  static int unsaid = 0;
  ++unsaid;
  // Suppose one refusal is written and 39 more follow within five seconds: those are only counted,
  // and the next one after that is written with the number 40.
  if (Clock::now() < next) return;
  next = Clock::now() + std::chrono::seconds(5);
  Log::LogWarning("{0} packets of the local network are refused, the last one: {1}", std::exchange(unsaid, 0), reason);
}
