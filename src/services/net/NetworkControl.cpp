/*
 * Owns up to two game sockets and moves messages between them and the scripts. A connect routine
 * replaces the main socket through Begin, polls its state until it is registered or closed, and
 * then sets _state. Update has to run regularly: it drains the queues into OpcodeMap, checks for a
 * time-out and reports a lost link. While _state is None it leaves the sockets alone, so packets
 * wait in their queues.
 */
#include "net/NetworkControl.h"

#include "core/Log.h"
#include "core/ScriptCall.h"
#include "core/Task.h"
#include "engine/RoutineValues.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "net/NetWorkManager.h"
#include "net/NetworkUtils.h"
#include "net/OpcodeMap.h"
#include "resource/VersionHelper.h"

namespace GameNet {

using engine::Bytes;
using engine::Function;
using engine::Routine;
using engine::Time;
using engine::Value;

// ---- connecting ----

void NetworkControl::LuaConnectServer(const std::string& ip, int port, Function fun) {
  ServerInfoProxy server;
  // Both fields are filled so that Begin goes through GetBestIp, which gives a numeric address
  // back unchanged.
  server.proxy_host = server.proxy_ips = ip;
  server.port = port;
  server.version = BuilderConfig::local_version;
  Log::LogInfo("LuaConnectServer !!!!!!!!!!!!!!!!");
  Log::LogInfo("ip = " + ip + " port = " + std::to_string(port));
  // The routine holds a plain pointer to this object, which therefore has to outlive it.
  Task::Run(_LuaConnectSer(this, std::move(server), std::move(fun)));
}

void NetworkControl::ConnectServer(const ServerInfoProxy& server, std::function<void()> callback) {
  Task::Run(_ConnectServer(this, server, std::move(callback)));
}

NetworkControl::Socket NetworkControl::Begin(const ServerInfoProxy& server) {
  // Otherwise a DisconnectServer meant for an earlier attempt would end the new one at its first
  // look.
  _disconnect = false;
  // With nothing to choose from, the socket looks the name up and nobody waits for it.
  std::string ip =
      server.proxy_ips.empty() ? server.proxy_host : NetworkUtils::GetBestIp(server.proxy_host, server.proxy_ips);
  auto socket = std::make_shared<GameSocket>();
  // From here on _sock owns the socket as well. ConnectAndRegister itself holds only a weak
  // pointer, so without an owner the attempt would end.
  SetMainSocket(socket);
  Task::Run(socket->ConnectAndRegister(ip, server.port, server.zone, server.pid, server.token));
  return socket;
}

Routine NetworkControl::_LuaConnectSer(NetworkControl* self, ServerInfoProxy server, Function callback) {
  // This shared pointer keeps the socket valid for the loop below, even when another one becomes
  // the main socket meanwhile.
  Socket socket = self->Begin(server);
  // The name is shared by all attempts of the scripts, so a later attempt overwrites it.
  currSocketName = socket->Name();
  while (socket->State()->state() != NetConnState::RegisterOK) {
    // After DisconnectServer the routine ends silently: the callback is not called and _state
    // stays as it was.
    if (self->_disconnect) co_return;
    if (socket->IsClosed()) {
      Log::LogInfo("Network closed!");
      engine::console::Info("Network closed!");
      self->_state = NetStateEnum::ConnectFailed;
      // Only the latest attempt reports its failure. If a newer one has set another name, this
      // callback stays silent.
      if (socket->Name() == currSocketName) CallScript(callback, false);
      co_return;
    }
    co_yield nullptr;
  }
  // Another socket may have taken the main place while this one was connecting; its success then
  // concerns nobody.
  if (!self->CheckSocket(socket)) co_return;
  // From now on Update reads the queue. Messages that came earlier have waited there and are not
  // lost.
  self->_state = NetStateEnum::Connect;
  CallScript(callback, true);
  NetWorkManager::OnConnected();
}

// Polls like _LuaConnectSer, but a failure reaches only the log and _state, not the callback. It
// does not set the flag in NetWorkManager either.
Routine NetworkControl::_ConnectServer(NetworkControl* self, ServerInfoProxy server, std::function<void()> callback) {
  Socket socket = self->Begin(server);
  while (socket->State()->state() != NetConnState::RegisterOK) {
    if (self->_disconnect) co_return;
    if (socket->IsClosed()) {
      Log::LogError("Network closed!");
      self->_state = NetStateEnum::ConnectFailed;
      co_return;
    }
    co_yield nullptr;
  }
  self->_state = NetStateEnum::Connect;
  if (callback) callback();
}

void NetworkControl::Close() {
  CloseSock();
  CloseSock2();
}
void NetworkControl::Drop(Socket& socket) {
  if (!socket) return;
  // The byte counts have to be taken while the pointer still leads to the socket.
  PrepClearSocket(socket);
  // The member is emptied before Close runs, so whatever Close sets off already finds no socket
  // here. The temporary pointer keeps the object alive until the call returns.
  std::exchange(socket, nullptr)->Close();
}
void NetworkControl::DebugClose() {
  // The pointer stays, unlike in Drop, so Update goes on with the closed socket and can see its
  // state Error.
  if (_sock) _sock->Close();
  Log::LogInfo("DebugClose");
}

// Replaces both sockets, because the second belongs to the session of the first. The old ones are
// only released here, not closed by a call.
void NetworkControl::SetMainSocket(Socket s) {
  PrepClearSocket(_sock);
  PrepClearSocket(_sock2);
  _sock = std::move(s);
  _sock2 = nullptr;
}
void NetworkControl::SetGlobalPkSocket(Socket s) {
  if (!_sock) throw std::logic_error("there is no main socket");
  PrepClearSocket(_sock2);
  _sock2 = std::move(s);
  // Takes over the block, so that packets held back on the main socket do not slip through on the
  // second. A null `s` just removes the second socket.
  if (_sock2) _sock2->block_recv_lua_code = _sock->block_recv_lua_code;
}
void NetworkControl::PrepClearSocket(const Socket& s) {
  if (!s) return;
  // Keeps the totals from falling when a socket goes: with 100 from before and 300 from this one,
  // the sum is 400 before and after. Call it once for each socket that is given up, or its bytes
  // count twice.
  _prev_send_size += s->TotalSendSize();
  _prev_recv_size += s->TotalRecvSize();
}

// ---- sending ----

void NetworkControl::SendLuaCmd(const Bytes& data) {
  if (!_sock) return;
  SharedBytes frame = MakeFrame(data);
  // MakeFrame gives no frame for a message that is too long; SendFrame needs one, since it reads
  // the size at once.
  if (!frame) return Log::LogError("a message of {0} bytes is too long and was not sent", data.size());
  SendFrame(std::move(frame));
}

void NetworkControl::SendFrame(SharedBytes frame) {
  Log::LogInfo(" send br Length = {0}", frame->size());
  // The frame is shared with the socket, not copied, and LastSendPack can still show it after
  // sending. The caller has made sure that _sock is set.
  _last_send_pack = frame;
  _sock->Send(std::move(frame));
}

void NetworkControl::SendCmd(int code, CmdType, const Value&) {
  if (!_sock) return;
  OnSendPackEvent(static_cast<uint32_t>(code));
  // CheckTimeout passes this id on when no answer comes.
  _last_send_code = static_cast<uint32_t>(code);
  // The length in the head is 4, the size of a message id alone.
  auto head = GameSocket::WriteHead(_last_send_code, NetConstant::CONTENT_MSGID_SIZE);
  _last_send_pack = std::make_shared<const Bytes>(head.Take());
  _sock->Send(_last_send_pack);
}
void NetworkControl::SendCmd(const Value&) {
  if (_sock) SendFrame(MakeFrame({}));
}

// ---- receiving ----

void NetworkControl::Update() {
  // Comes before the early returns, so the figures also go on while there is no connection.
  _bw_stat.Update(TotalSendSize(), TotalRecvSize());
  if (_state == NetStateEnum::None) return;
  if (!_sock) {
    // Also after ConnectFailed, which may be that of an earlier attempt.
    NetWorkManager::OnDisconnect();
    // With None, the next call returns early and the loss is handled once.
    _state = NetStateEnum::None;
    return;
  }
  if (Drain()) {
    _time_last_recv = Time::time;
    Guarded([&] { OnRecvPackSucceedEvent(); });
  }
  // Comes after Drain, so a packet handled in this very frame still counts as an answer.
  CheckTimeout();
  // _sock is tested again because a script called by Drain may have closed it. The state stays
  // Error and this runs in every frame, which OnDisconnect allows for.
  if (_sock && _sock->State()->state() == NetConnState::Error) NetWorkManager::OnDisconnect();
}

// True when there was a packet.
bool NetworkControl::Drain() {
  bool any = false;
  FrameShare share;
  while (auto pack = GetNextPacket()) {
    any = true;
    // Goes on reading without a look at the frame's share, so the queue is emptied in one go.
    if (_state == NetStateEnum::None) continue;  // a script has asked to start anew, so the rest is dropped
    HandleBinaryPacket(pack->code, *pack);
    // Tested after the packet is handled, so at least one gets through in each frame, however
    // little time is left.
    if (!share.GoesOnAfter(static_cast<size_t>(pack->bsize)) || FrameTime::IsFrameTimeout()) break;
  }
  return any;
}

// Reports a time-out only once for each message that was sent.
void NetworkControl::CheckTimeout() {
  // Sent at 10 with the last packet at 9, the event comes at 16, since 16 - 10 is no longer below
  // 6. Then _time_last_timeout is 10 and the first test stops repeats until something new is sent.
  // Before the first message both are 0, which also ends here.
  float sent = GetLastSendTime();
  if (sent == _time_last_timeout || sent <= _time_last_recv || Time::time - sent < SEND_TIMEOUT) return;
  _time_last_timeout = sent;
  Guarded([&] { OnRecvPackTimeoutEvent(_last_send_code); });
}

std::optional<NetPack> NetworkControl::GetNextPacket() {
  if (!_sock) return {};
  auto pack = _sock->Read();
  // The second socket gets its turn only when the main one has nothing to give, be it empty or
  // blocked. Without a main socket the second is not read at all.
  return pack || !_sock2 ? pack : _sock2->Read();
}

void NetworkControl::HandleBinaryPacket(uint32_t code, const NetPack& pack) {
  // Scripts can call this too, with a pack that has no data.
  if (!pack.bdata) throw std::invalid_argument("there is no packet to handle");
  _last_recv_code = code;
  auto bytes = engine::AsText(*pack.bdata);
  // For packs from OnPack this is the whole message, with the four bytes of the id, as bpos is 0
  // and bsize the full length.
  Handle(std::string(bytes.substr(static_cast<size_t>(pack.bpos), static_cast<size_t>(pack.bsize))));
}

bool NetworkControl::Handle(const std::string& stream) {
  Log::LogInfo("Handle msg rec ");
  // The answer of DispatchLuaPack is not passed on, so the result is true even when no callback is
  // set.
  Guarded([&] { OpcodeMap::DispatchLuaPack(stream); });
  return true;
}

void NetworkControl::SetBlockRecvLuaCode(uint32_t code) {
  // Applies to the present sockets only; one that Begin makes later starts with 0 and delivers
  // everything.
  if (_sock) _sock->block_recv_lua_code = code;
  if (_sock2) _sock2->block_recv_lua_code = code;
}
uint32_t NetworkControl::GetBlockRecvLuaCode() const {
  if (!_sock) throw std::logic_error("there is no main socket");
  return GameSocket::kBlockAll;
}

// ---- state and figures ----

std::shared_ptr<NetState> NetworkControl::GetMainSockState() const { return _sock ? _sock->State() : nullptr; }
float NetworkControl::GetLastSendTime() const {
  // The later of the two times, so a message on either socket starts the time-out anew. Without
  // sockets it is 0.
  return std::max(_sock ? _sock->time_last_send : 0, _sock2 ? _sock2->time_last_send : 0);
}
int64_t NetworkControl::Total(int64_t before, int64_t (PackedSocket::*size)() const) const {
  // With 400 from earlier sockets, 50 from the first and 25 from the second, the result is 475.
  // The member pointer chooses between sent and received bytes.
  return before + (_sock ? (*_sock.*size)() : 0) + (_sock2 ? (*_sock2.*size)() : 0);
}

static void DescribeNetworkControl() {
  using N = NetworkControl;
  engine::Describe<NetState>("GameNet.NetState")
      .Property("state", &NetState::state)
      .Property("msg", &NetState::msg)
      .Field("QueueSize", &NetState::QueueSize)
      .Field("CloseTime", &NetState::CloseTime)
      .Operation("ToString", &NetState::ToString);
  engine::DescribeEnum("GameNet.NetConnState")
      .Constant("None", NetConnState::None)
      .Constant("Connect", NetConnState::Connect)
      .Constant("InWaitingList", NetConnState::InWaitingList)
      .Constant("RegisterOK", NetConnState::RegisterOK)
      .Constant("Error", NetConnState::Error)
      .Constant("Maintain", NetConnState::Maintain);
  // Scripts can read a pack but not change it, and `bdata` goes through Data() to give them the
  // bytes in place of the shared pointer.
  engine::Describe<NetPack>("GameNet.NetPack")
      .ReadOnly("code", &NetPack::code)
      .Property("bdata", &NetPack::Data)
      .ReadOnly("bpos", &NetPack::bpos)
      .ReadOnly("bsize", &NetPack::bsize);
  engine::Describe<BandwidthStat>("GameNet.BandwidthStat")
      .Operation("Update", &BandwidthStat::Update)
      .Property("RecSendSize", &BandwidthStat::RecSendSize)
      .Property("RecRecvSize", &BandwidthStat::RecRecvSize);
  engine::Describe<ServerInfoProxy>("ServerInfoProxy")
      .Constructor<>()
      .Field("err_id", &ServerInfoProxy::err_id)
      .Field("err_msg", &ServerInfoProxy::err_msg)
      .Field("account", &ServerInfoProxy::account)
      .Field("pid", &ServerInfoProxy::pid)
      .Field("product_id", &ServerInfoProxy::product_id)
      .Field("zone", &ServerInfoProxy::zone)
      .Field("token", &ServerInfoProxy::token)
      .Field("proxy_host", &ServerInfoProxy::proxy_host)
      .Field("proxy_ips", &ServerInfoProxy::proxy_ips)
      .Field("port", &ServerInfoProxy::port)
      .Field("version", &ServerInfoProxy::version)
      .Field("data_path", &ServerInfoProxy::data_path);
  engine::Describe<GameSocket>("GameNet.GameSocket")
      .Constructor<>()
      .Operation("ConnectAndRegister", &GameSocket::ConnectAndRegister)
      .Field("block_recv_lua_code", &GameSocket::block_recv_lua_code)
      .Field("time_last_send", &GameSocket::time_last_send)
      .Property("IsConnected", &GameSocket::IsConnected)
      .Property("IsClosed", &GameSocket::IsClosed)
      .Property("Name", &GameSocket::Name)
      .Property("State", &GameSocket::State)
      .Operation("Close", &GameSocket::Close);
  // The overloads of SendCmd need the casts below, because the name alone does not say which
  // function is meant.
  engine::Describe<N>("GameNet.NetworkControl", "Control")
      .Constant("SEND_TIMEOUT", N::SEND_TIMEOUT)
      .Event("OnRecvPackTimeoutEvent", &N::OnRecvPackTimeoutEvent)
      .Event("OnRecvPackSucceedEvent", &N::OnRecvPackSucceedEvent)
      .Event("OnRecvPackEvent", &N::OnRecvPackEvent)
      .Event("OnSendPackEvent", &N::OnSendPackEvent)
      .Operation("LuaConnectServer", &N::LuaConnectServer)
      .Operation("ConnectServer", &N::ConnectServer)
      .Operation("DisconnectServer", &N::DisconnectServer)
      .Operation("Reconnect", &N::Reconnect)
      .Operation("Close", &N::Close)
      .Operation("CloseSock", &N::CloseSock)
      .Operation("CloseSock2", &N::CloseSock2)
      .Operation("DebugClose", &N::DebugClose)
      .Operation("SetMainSocket", &N::SetMainSocket)
      .Operation("SetGlobalPkSocket", &N::SetGlobalPkSocket)
      .Operation("PrepClearSocket", &N::PrepClearSocket)
      .Operation("CheckSocket", &N::CheckSocket)
      .Operation("SendLuaCmd", &N::SendLuaCmd)
      .Operation("SendCmd", static_cast<void (N::*)(int, N::CmdType, const Value&)>(&N::SendCmd))
      .Operation("SendCmd", static_cast<void (N::*)(const Value&)>(&N::SendCmd))
      .Operation("SendCmd", static_cast<void (N::*)(int, const Value&)>(&N::SendCmd))
      .Operation("SendCmd", static_cast<void (N::*)(int, const Value&, int)>(&N::SendCmd))
      .Operation("SendPacket", &N::SendPacket)
      .Operation("SerializeHead", &N::SerializeHead)
      .Operation("Update", &N::Update)
      .Operation("GetNextPacket", &N::GetNextPacket)
      .Operation("HandleBinaryPacket", &N::HandleBinaryPacket)
      .Operation("Handle", &N::Handle)
      .Property("BlockRecvLuaCode", &N::GetBlockRecvLuaCode, &N::SetBlockRecvLuaCode)
      .Property("IsConnected", &N::IsConnected)
      .Property("IsClosed", &N::IsClosed)
      .Operation("GetMainSockState", &N::GetMainSockState)
      .Operation("GetLastSendTime", &N::GetLastSendTime)
      .Property("TotalSendSize", &N::TotalSendSize)
      .Property("TotalRecvSize", &N::TotalRecvSize)
      .Operation("GetBandwidthStat", &N::GetBandwidthStat)
      .Field("lastSendCode", &N::_last_send_code)
      .Field("lastRecvCode", &N::_last_recv_code)
      .Property("lastSendPack", &N::LastSendPack)
      .StaticField("time", &N::time);
}
static const engine::Description kNetworkControlTypes(&DescribeNetworkControl);

}  // namespace GameNet
