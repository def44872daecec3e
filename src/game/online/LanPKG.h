// The packets of a room on the local network, and of a race in it: one byte for the kind, then the body.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Records.h"
#include "setup/RankRows.h"
#include "setup/RzPlayerData.h"
#include "simulation/Contract.h"

// SC travels from the host to a client, SSC to all of them, CS from a client to the host. LPI_CS_GameResult and
// LPI_CS_FinishLoad are named wrongly: the first comes from the host, the second means "I have loaded".
enum class LanPKG_ID : uint8_t {
  LPI_SC_CreateGame,  // never sent
  LPI_CS_JoinGame,    // never sent
  LPI_SC_StartLoad,
  LPI_CS_FinishLoad,
  LPI_SSC_RoomSetting,
  LPI_CS_EQUIP,
  LPI_SSC_KartInfo,
  LPI_SC_INDEX,
  LPI_CS_Name,
  LPI_CS_GameResult,
  LPI_CS_Progress,
  LPI_SSC_Progress,
  LPI_SC_StateUpdate,
  LPI_SC_FinishGame,
  LPI_CS_LanInput,
  LPI_SC_StartCountDown,
  LPI_CS_Ping,
  // Older games know nothing of these, and pass over them.
  LPI_CS_Look,
  LPI_SSC_Rules,
  LPI_CS_Away
};

struct LanPKG_Body_StartLoad {
  int16_t model = 0;  // 0: with items, 1: without
  int32_t lapCount = 0;
  int16_t trackId = 0;
  int16_t local_playerIdx = 0;  // of the client that the packet is for
  engine::Records<RzPlayerData> all_player_karts;
};
struct LanPKG_Room_Setting {
  int32_t roomId = 0, trackId = 0;
};
struct LanPKG_JoinKartInfo {
  RzPlayerData kpd;  // character, kart and wheels
};
struct LanPKG_Body_Look {
  RzEquipment worn;  // and what he drives, too
};
struct LanPKG_Body_Rules {
  int16_t model = 0;  // as in LanPKG_Body_StartLoad
  int32_t lapCount = 0;
};
struct LanPKG_Body_Away {
  bool isAway = false;  // in a race that is not the room's
};
struct LanPKG_Body_KartList {
  engine::Records<RzPlayerData> all_player_karts;
};
struct LanPKG_S2C_Index {
  int32_t local_PlayerIdx = 0;
};
struct LanPKG_Body_Name {
  int32_t idx = 0;
  std::string name;
  uint64_t uid = 0;
};
struct LanPKG_Body_GameResult {
  std::vector<OwnerResultData> results;  // index, rank, time and whether he has finished
};
struct LanPKG_Body_Progress {
  int32_t playerIdx = 0, percent = 0;
};
// What the host's world says to those of the clients.
struct LanPKG_Body_StateUpdate {
  static constexpr size_t kMost = MAX_LAN_STATE_SIZE;
  engine::Bytes state_info;
};
// What a client's world says to that of the host.
struct LanPKG_Body_LanInput {
  static constexpr size_t kMost = 255;
  engine::Bytes buff;
};
struct LanPKG_Body_Ping {
  int64_t time_stamp = 0;
};

class LanPKG {
 public:
  // Everything that is sent or received goes through these two. So whoever has unpacked a packet reads it before he
  // lets others run, and whoever fills one sends it at once.
  static LanPKG sendPkg, recvPkg;

  LanPKG_ID pkgId{};
  LanPKG_Body_StateUpdate pkgBody_StateUpdate;
  LanPKG_Body_LanInput pkgBody_LanInput;
  LanPKG_Body_StartLoad pkgBody_StartLoad;
  LanPKG_Room_Setting pkgRoom_Setting;
  LanPKG_JoinKartInfo pkgBody_JoinKartInfo;
  LanPKG_Body_Look pkgBody_Look;
  LanPKG_Body_Rules pkgBody_Rules;
  LanPKG_Body_Away pkgBody_Away;
  LanPKG_S2C_Index pk_s2c_index;
  LanPKG_Body_KartList pdBody_AllKarts;
  LanPKG_Body_Name pdBody_Name;
  LanPKG_Body_Progress pdBody_Progress;
  LanPKG_Body_Ping pkgBody_Ping;
  LanPKG_Body_GameResult pkgBody_GameResult;

  // The bytes hold until the next call. Throws when they are more than fit into one packet.
  std::span<const uint8_t> pack();

  enum class Sender { Host, Client };
  // False for a packet that is damaged or does not come from this side: nothing has changed then, except for a line in
  // the log.
  bool unpack(std::span<const uint8_t> packet, Sender sender);

  // Writes why a packet was refused; of a flood of them, only now and then.
  static void Refuse(const std::string& reason);

 private:
  engine::Bytes buff;
};
