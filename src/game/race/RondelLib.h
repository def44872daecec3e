// The race simulation: a library that is loaded by name, and the memory that it shares with the game. There is one
// world at a time; without one every call does nothing and answers none.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

struct RzWorldData;

class RondelLib {
 public:
  static constexpr char CPLUGINDLL[] = "CPlugin";
  static constexpr size_t VISUAL_BUFF_SIZE = 4194304, STATE_INFO_BUFF_SIZE = 1048576;

  // The description says what kind of world it is. Throws, and makes none, when the race cannot be described.
  void init_world(const RzWorldData& description);
  // Answers how many bytes a networked world has left in the network buffer.
  int32_t update_logic_world(float dt);
  void free_world();
  bool HasWorld() const { return buffer != nullptr; }

  void sync_logic_ctrl();
  void logic_serialize_data_to_buffer();
  void clear_logic_log();
  // True when the record has been written into the common buffer.
  bool get_logic_result();
  bool get_logic_replay();
  // What the battle server has sent lies in the network buffer; what goes there is found in it, while the answer is
  // more than 0.
  void wan_logic_recv_pkgs();
  int32_t wan_logic_send_pkgs();

  // Every record begins at the front and overwrites the last one.
  std::span<uint8_t> Buffer() const { return {buffer.get(), buffer ? VISUAL_BUFF_SIZE : 0}; }
  std::span<uint8_t> NetBuffer() const { return {netBuff.get(), netBuff ? STATE_INFO_BUFF_SIZE : 0}; }
  int cur_frame = 0;  // steps of this world

 private:
  std::unique_ptr<uint8_t[]> buffer, netBuff;
  int32_t (*update_)(float dt) = nullptr;
};
