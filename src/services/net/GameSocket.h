// A connection to a game server: its state, and the packets that wait for the main thread.
#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "engine/Routine.h"
#include "net/PackedSocket.h"

namespace GameNet {

enum class NetConnState { None, Connect, InWaitingList, RegisterOK, Error, Maintain };

// How a connection stands now. Any thread may ask.
class NetState {
 public:
  NetConnState state() const;
  std::optional<std::string> msg() const;  // what went wrong, in the state Error
  int QueueSize = 0, CloseTime = 0;
  std::string ToString() const;

  void Set(NetConnState state, std::optional<std::string> msg = {});
  // Does nothing after an error, because the connection may already be lost again.
  void Register();

 private:
  mutable std::mutex lock_;
  NetConnState state_ = NetConnState::None;
  std::optional<std::string> msg_;
};

struct NetPack {
  uint32_t code = 0;  // the first four bytes of the message
  SharedBytes bdata;  // all of it
  int bpos = 0;
  int bsize = 0;
  const engine::Bytes& Data() const { return *bdata; }
};

class GameSocket : public PackedSocket, public std::enable_shared_from_this<GameSocket> {
 public:
  ~GameSocket() override;

  // 0: all packets are delivered. kBlockAll: none. Any other id: packets wait as long as the first of them has this id.
  static constexpr uint32_t kBlockAll = 0xFFFFFFFF;
  uint32_t block_recv_lua_code = 0;
  float time_last_send = 0;  // game time

  // Runs on the task scheduler: connects, then watches the connection as long as somebody holds the socket.
  engine::Routine ConnectAndRegister(std::string ip, int port, int aid, int pid, std::string key);

  // Sends a frame made by MakeFrame. Without a connection this is an error and closes the socket.
  void Send(SharedBytes frame);
  void SendNow(SharedBytes frame);
  void SendGetQueueSize();
  static engine::ByteWriter WriteHead(uint32_t code, int len);
  std::optional<NetPack> Read();

  // The same for as long as the socket lives.
  const std::shared_ptr<NetState>& State() const { return _state; }
  void SetState(NetConnState state, std::optional<std::string> msg = {}) { _state->Set(state, std::move(msg)); }
  void Close() { Error("Close"); }

 protected:
  void OnError(const std::string& msg) override { SetState(NetConnState::Error, msg); }
  void OnConnect() override { _state->Register(); }
  void OnPack(SharedBytes data) override;

 private:
  static engine::Routine Run(std::weak_ptr<GameSocket> socket, std::string ip, int port, int aid, int pid,
                             std::string key);

  // Arguments of the last connect; nothing reads them.
  std::string _ip, _key;
  int _port = 0, _aid = 0, _pid = 0;

  std::mutex _recv_lock;
  std::deque<NetPack> _recv_list;
  const std::shared_ptr<NetState> _state = std::make_shared<NetState>();
};

}  // namespace GameNet
