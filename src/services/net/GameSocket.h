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

struct NetState {
  NetConnState state = NetConnState::None;
  std::string msg;  // what went wrong, in the state Error
  int QueueSize = 0;
  int CloseTime = 0;
  std::string ToString() const;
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

  NetState State() const;
  void SetState(NetConnState state, const std::string& msg = {});
  void Close() { Error("Close"); }

 protected:
  void OnError(const std::string& msg) override { SetState(NetConnState::Error, msg); }
  void OnConnect() override { Register(); }
  void OnPack(SharedBytes data) override;

 private:
  static engine::Routine Run(std::weak_ptr<GameSocket> socket, std::string ip, int port, int aid, int pid,
                             std::string key);
  void Register();

  // Arguments of the last connect; nothing reads them.
  std::string _ip, _key;
  int _port = 0, _aid = 0, _pid = 0;

  std::mutex _recv_lock;
  std::deque<NetPack> _recv_list;
  mutable std::mutex _state_lock;
  NetState _state;
};

}  // namespace GameNet
