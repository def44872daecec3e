// The race as the simulation runs it: what the race states tell it, and what they ask of it.
#pragma once

#include <vector>

#include "race/RondelLib.h"
#include "simulation/Contract.h"

struct RzInputEventData {
  int32_t id = 0;      // of RzInputEvt
  int32_t target = 0;  // a kart
  int32_t data = 0;
};

class RzLWorld {
 public:
  static RzLWorld& Instance();

  // ---- one world at a time ----
  // Events that were queued after the end of the last race are not meant for this one.
  void CreateWorld(const RzWorldData& wd, RzMultiMode kind) {
    ClearInputEvent();
    lib.init_world(wd, kind);
  }
  // A world over a network returns how many bytes it has written into the network buffer.
  int32_t UpdateWorld(float dt) { return lib.update_logic_world(dt); }
  // Reads the result for the last time, then frees the world.
  void FreeWorld();

  // ---- the same for each kind ----
  void CreateSingleWorld(const RzWorldData& wd) { CreateWorld(wd, RzMultiMode::MM_SIGNLE); }
  void CreateLanServerWorld(const RzWorldData& wd) { CreateWorld(wd, RzMultiMode::MM_LAN_SERVER); }
  void CreateLanClientWorld(const RzWorldData& wd) { CreateWorld(wd, RzMultiMode::MM_LAN_CLIENT); }
  void CreateWanClientWorld(const RzWorldData& wd) { CreateWorld(wd, RzMultiMode::MM_NET_CLIENT); }
  void UpdateSingleWorld(float dt) { UpdateWorld(dt); }
  int32_t UpdateLanServerWorld(float dt) { return UpdateWorld(dt); }
  int32_t UpdateLanClientWorld(float dt) { return UpdateWorld(dt); }
  int32_t UpdateWanClientWorld(float dt) { return UpdateWorld(dt); }
  void FreeSingleWorld() { FreeWorld(); }
  void FreeLanServerWorld() { FreeWorld(); }
  void FreeLanClientWorld() { FreeWorld(); }
  void FreeWanClientWorld() { FreeWorld(); }

  // ---- the driver ----
  // Queues an event, which goes with the next control word of a race without a network.
  void AddInputEvent(int ievtId, int ievtTarget, int ievtData) { IEvtData.push_back({ievtId, ievtTarget, ievtData}); }
  void ClearInputEvent() { IEvtData.clear(); }
  void SyncSingleCtrl_Single(int playerIdx, uint32_t ctrl);
  void SyncSingleCtrl(int playerIdx, uint32_t ctrl);

  // ---- what has come of it ----
  void SerializeDataToBuffer() { lib.logic_serialize_data_to_buffer(); }
  void ClearLogicLog() { lib.clear_logic_log(); }
  std::span<uint8_t> GetCommBuffer() const { return lib.Buffer(); }
  std::span<uint8_t> GetNetBuffer() const { return lib.NetBuffer(); }
  // Take the battle server's packets from the network buffer, and write those for it there; see RondelLib.
  void RecvWanClientWorld() { lib.wan_logic_recv_pkgs(); }
  int32_t SendWanClientWorld() { return lib.wan_logic_send_pkgs(); }
  // Read result and recording into Race(). What is there stays when the simulation has none.
  void GetLogicResult();
  void GetLogicReplay();

  RondelLib lib;

 private:
  void WriteControl(int playerIdx, uint32_t ctrl, size_t events);
  std::vector<RzInputEventData> IEvtData;
};
