// The link between the menu scripts and the game servers: connects when asked to, sends the scripts' messages and
// brings them what comes back, once a frame. It never connects anew by itself.
#pragma once

#include "core/Modules.h"
#include "engine/Event.h"
#include "engine/Value.h"
#include "net/BandwidthStat.h"
#include "net/GameSocket.h"

struct ServerInfoProxy {
  int err_id = 0;
  std::string err_msg, account;
  int pid = 0, product_id = 0, zone = 0;
  std::string token, proxy_host;
  std::string proxy_ips;  // further addresses, with commas between them
  int port = 0;
  std::string version, data_path;
};

namespace GameNet {

// Sizes and places, in bytes, in the heads of messages.
struct NetConstant {
  static constexpr int HEAD_SIZE = 4, HEAD_OFFSET = 4, CONTENT_MSGID_SIZE = 4;
  static constexpr int BASE_HEAD_SIZE = 4, BASE_LEN_OFFSET = 2;
  static constexpr int PACK_HEAD_SIZE = 12, FLAG_SIZE = 4, SUB_HEAD_SIZE = 8;
  static constexpr int OPCODE_OFFSET = 4, DYNAMIC_LEN_OFFSET = 14, DATA_OFFSET = 12;
};

class NetworkControl : public Control {
 public:
  enum class NetStateEnum { None, ConnectFailed, Connect, Online, EnterScene };
  enum class CmdType {};
  static constexpr float SEND_TIMEOUT = 6;  // seconds
  using Socket = std::shared_ptr<GameSocket>;

  NetworkControl() : Control("GameNet.NetworkControl") {}

  // Raised with the last request's id when no packet has arrived within SEND_TIMEOUT of sending it.
  engine::Event<uint32_t> OnRecvPackTimeoutEvent;
  engine::Event<> OnRecvPackSucceedEvent;
  engine::Event<uint32_t> OnRecvPackEvent, OnSendPackEvent;

  void LuaConnectServer(const std::string& ip, int port, engine::Function fun);
  void ConnectServer(const ServerInfoProxy& server, std::function<void()> callback);
  // Stops waiting for the present attempt to connect; the attempt itself goes on.
  void DisconnectServer() { _disconnect = true; }
  void Reconnect() { _state = NetStateEnum::None; }
  void Close();
  void CloseSock() { Drop(_sock); }
  void CloseSock2() { Drop(_sock2); }
  void DebugClose();
  void SetMainSocket(Socket s);
  void SetGlobalPkSocket(Socket s);
  void PrepClearSocket(const Socket& s);
  bool CheckSocket(const Socket& s) const { return s == _sock; }

  // Sends one message; the frame around it is added here.
  void SendLuaCmd(const engine::Bytes& data);
  void Update();
  std::optional<NetPack> GetNextPacket();
  void HandleBinaryPacket(uint32_t code, const NetPack& pack);
  bool Handle(const std::string& stream);
  void SetBlockRecvLuaCode(uint32_t code);
  uint32_t GetBlockRecvLuaCode() const;

  bool IsConnected() const { return _sock && _sock->IsConnected(); }
  bool IsClosed() const { return _sock && _sock->IsClosed(); }
  std::shared_ptr<NetState> GetMainSockState() const;
  float GetLastSendTime() const;
  int64_t TotalSendSize() const { return Total(_prev_send_size, &PackedSocket::TotalSendSize); }
  int64_t TotalRecvSize() const { return Total(_prev_recv_size, &PackedSocket::TotalRecvSize); }
  BandwidthStat& GetBandwidthStat() { return _bw_stat; }
  std::optional<engine::Bytes> LastSendPack() const {
    return _last_send_pack ? std::optional(*_last_send_pack) : std::nullopt;
  }

  uint32_t _last_send_code = 0;  // set by the scripts
  uint32_t _last_recv_code = 0;
  static inline float time = 0;  // set by the scripts

  // Another way to send, beside the scripts' messages. No server uses it yet: the first two only send their heads, the
  // others do nothing.
  void SendCmd(int code, CmdType cmdType, const engine::Value& value);
  void SendCmd(const engine::Value& value);
  void SendCmd(int code, const engine::Value& value) {}
  void SendCmd(int code, const engine::Value& value, int id) {}
  void SendPacket(uint32_t code, engine::Arguments args) {}
  void SerializeHead(uint32_t cmdType, int code, const engine::Value& stream) {}

 private:
  static engine::Routine _LuaConnectSer(NetworkControl* self, ServerInfoProxy server, engine::Function callback);
  static engine::Routine _ConnectServer(NetworkControl* self, ServerInfoProxy server, std::function<void()> callback);
  Socket Begin(const ServerInfoProxy& server);
  void Drop(Socket& socket);
  void SendFrame(SharedBytes frame);
  int64_t Total(int64_t before, int64_t (PackedSocket::*size)() const) const;
  bool Drain();
  void CheckTimeout();

  NetStateEnum _state = NetStateEnum::None;
  float _time_last_recv = 0, _time_last_timeout = 0;
  BandwidthStat _bw_stat;
  bool _disconnect = false;
  static inline std::string currSocketName;  // of the latest connect by a script
  Socket _sock, _sock2;                      // the scripts' messages go to the first
  SharedBytes _last_send_pack;
  int64_t _prev_send_size = 0, _prev_recv_size = 0;  // of sockets that have been closed or replaced
};

}  // namespace GameNet
