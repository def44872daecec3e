// The race simulation: a library that is loaded by name, and the memory that it shares with the game. There is one
// world at a time. Without a world the calls do nothing, and return 0 or false.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "simulation/Contract.h"

struct RzWorldData;

class RondelLib {
 public:
  static constexpr char CPLUGINDLL[] = "CPlugin";
  static constexpr size_t buff_size = VISUAL_BUFF_SIZE, net_buf_size = STATE_INFO_BUFF_SIZE;

  // ---- a world of any kind ----
  // Throws when the description is incomplete; then there is no world.
  void init_world(const RzWorldData& wd, RzMultiMode kind);
  // A world over a network returns how many bytes it has written into the network buffer.
  int32_t update_logic_world(float dt);
  void free_world();
  bool HasWorld() const { return buffer != nullptr; }

  // ---- the same for each kind ----
  void init_single_world(const RzWorldData& wd) { init_world(wd, RzMultiMode::MM_SIGNLE); }
  void init_lan_server_world(const RzWorldData& wd) { init_world(wd, RzMultiMode::MM_LAN_SERVER); }
  void init_lan_client_world(const RzWorldData& wd) { init_world(wd, RzMultiMode::MM_LAN_CLIENT); }
  void init_wan_client_world(const RzWorldData& wd) { init_world(wd, RzMultiMode::MM_NET_CLIENT); }
  void update_single_logic_world(float dt) { update_logic_world(dt); }
  int32_t update_lan_logic_server_world(float dt) { return update_logic_world(dt); }
  int32_t update_lan_logic_client_world(float dt) { return update_logic_world(dt); }
  int32_t update_wan_logic_client_world(float dt) { return update_logic_world(dt); }
  void free_single_world() { free_world(); }
  void free_lan_server_world() { free_world(); }
  void free_lan_client_world() { free_world(); }
  void free_wan_client_world() { free_world(); }

  void sync_logic_ctrl();
  void logic_serialize_data_to_buffer();
  void clear_logic_log();
  // Both write their record into Buffer(), and return false when there is none.
  bool get_logic_result();
  bool get_logic_replay();
  // `recv` reads what the battle server has sent from NetBuffer(). `send` writes the next packet for the server there
  // and returns its size, or 0 when there is no more.
  void wan_logic_recv_pkgs();
  int32_t wan_logic_send_pkgs();

  // The simulation writes every record to the front of the buffer, over the last one.
  std::span<uint8_t> Buffer() const { return {buffer.get(), buffer ? buff_size : 0}; }
  std::span<uint8_t> NetBuffer() const { return {netBuff.get(), netBuff ? net_buf_size : 0}; }
  int cur_frame = 0;  // steps of this world

 private:
  std::unique_ptr<uint8_t[]> buffer, netBuff;
  int32_t (*update_)(float dt) = nullptr;
};
