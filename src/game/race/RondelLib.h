// The race simulation: a library that is loaded by name, and the memory that it shares with the game. There is one
// world at a time. Without a world the calls do nothing, and return 0 or false.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

struct RzWorldData;

class RondelLib {
 public:
  static constexpr char CPLUGINDLL[] = "CPlugin";
  static constexpr size_t VISUAL_BUFF_SIZE = 4194304, STATE_INFO_BUFF_SIZE = 1048576;

  // Makes a world of the kind that `description.multi_mode` names. Throws when the description is incomplete; then
  // there is no world.
  void init_world(const RzWorldData& description);
  // A world over a network returns how many bytes it has written into the network buffer.
  int32_t update_logic_world(float dt);
  void free_world();
  bool HasWorld() const { return buffer != nullptr; }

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
  std::span<uint8_t> Buffer() const { return {buffer.get(), buffer ? VISUAL_BUFF_SIZE : 0}; }
  std::span<uint8_t> NetBuffer() const { return {netBuff.get(), netBuff ? STATE_INFO_BUFF_SIZE : 0}; }
  int cur_frame = 0;  // steps of this world

 private:
  std::unique_ptr<uint8_t[]> buffer, netBuff;
  int32_t (*update_)(float dt) = nullptr;
};
