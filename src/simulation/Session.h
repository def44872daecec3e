// One race from its description to its end, as the program sees it through the common buffer.
#pragma once

#include <memory>
#include <string>

#include "simulation/Net.h"
#include "simulation/Recorder.h"
#include "simulation/Visual.h"
#include "simulation/World.h"

namespace sim {

class Session {
 public:
  // The description lies in the buffer. When it is refused, the session lives on without a world, answers nothing and
  // shows nothing; the reason stands in the log.
  Session(uint8_t* buffer, size_t size, uint8_t* net, size_t netSize, RzMultiMode kind);

  void SyncControl();
  int Update(float dt);
  void Serialize();
  void ClearLog() { log_.clear(); }
  void ReceiveFromServer();
  int SendToServer();
  bool Result();
  bool Replay();

  World* GetWorld() { return world_.get(); }
  const std::string& Log() const { return log_; }

 private:
  void UpdateReplay(float dt);
  // The race's time before a step, as Recording::Play wants it: -1 before the start.
  float TimeBefore() const { return world_->state.started ? world_->state.time : -1; }
  void PlayGhost(float before);
  void Record();
  void ReadClients();
  uint8_t *buffer_, *net_;
  size_t size_, netSize_;
  std::string log_;
  std::unique_ptr<World> world_;
  VisualWriter visual_;
  Recording recording_, played_;
  std::unique_ptr<NetServer> server_;
  std::unique_ptr<NetClient> client_;
  // The last control record, and taps that no step has used yet.
  uint32_t held_ = kSteerStraight, before_ = 0, taps_ = 0;
  size_t recorded_ = 0;  // events of the world that the recording has already
  bool sent_ = false;
};

}  // namespace sim
