/*
 * Connects to a game server in a coroutine, keeps the state of the connection behind a lock and
 * queues the messages that arrive. Run takes the state from Connect to RegisterOK and afterwards
 * only watches. OnPack puts each message at the end of the queue under _recv_lock, and Read takes
 * one from the front, so the order of arrival is kept. The NetState is shared by pointer and has a
 * lock of its own.
 */
#include "net/GameSocket.h"

#include "core/Log.h"
#include "engine/Time.h"

namespace GameNet {

using engine::Routine;

// 100 ticks of 10,000 a second make 0.01 seconds between two looks while connecting.
static constexpr int kTicksBetweenLooks = 100;  // of 10,000 a second
static constexpr double kWatchSeconds = 20;

NetConnState NetState::state() const {
  std::lock_guard guard(lock_);
  return state_;
}
std::optional<std::string> NetState::msg() const {
  std::lock_guard guard(lock_);
  return msg_;
}
// Both values change under one lock. Leaving out `msg` also clears the text of an earlier error.
void NetState::Set(NetConnState state, std::optional<std::string> msg) {
  std::lock_guard guard(lock_);
  state_ = state;
  msg_ = std::move(msg);
}
void NetState::Register() {
  std::lock_guard guard(lock_);
  if (state_ != NetConnState::Error) state_ = NetConnState::RegisterOK;
}
std::string NetState::ToString() const {
  std::lock_guard guard(lock_);
  // Reads the fields directly: state() and msg() would lock the same mutex a second time, which
  // std::mutex does not allow.
  return Format("NetState, state:{0}, msg:{1}, queueSize:{2}, closeTime:{3}", state_, msg_.value_or(""), QueueSize,
                CloseTime);
}

// The base class has to be named, because GameSocket's own Close() without arguments hides the one
// that takes a reason.
GameSocket::~GameSocket() { PackedSocket::Close("~PackedSocket()"); }

Routine GameSocket::ConnectAndRegister(std::string ip, int port, int aid, int pid, std::string key) {
  // The routine gets a weak pointer, so it does not keep the socket alive. For a socket that no
  // shared_ptr owns, this pointer is empty and Run ends without connecting.
  return Run(weak_from_this(), std::move(ip), port, aid, pid, std::move(key));
}

static bool Is(const std::weak_ptr<GameSocket>& socket, bool (*what)(const GameSocket&)) {
  // The shared pointer lives only for this one check, so the routine owns nothing while it is
  // suspended.
  auto alive = socket.lock();
  return alive && what(*alive);
}
static bool Connecting(const GameSocket& socket) { return !socket.IsClosed() && !socket.IsConnected(); }
static bool Connected(const GameSocket& socket) { return socket.IsConnected(); }

// Takes its arguments by value, because the coroutine outlives the call that started it and
// references could dangle after the first yield.
Routine GameSocket::Run(std::weak_ptr<GameSocket> socket, std::string ip, int port, int aid, int pid, std::string key) {
  Log::LogGameState("ConnectAndRegister, ip:{0}, port:{1}, aid:{2}, pid:{3}", ip, port, aid, pid);
  if (auto self = socket.lock()) {
    self->_ip = ip;
    self->_port = port;
    self->_aid = aid;
    self->_pid = pid;
    self->_key = key;
    self->PackedSocket::Close("Connect");  // first, because its last event may still change the state
    // Set before Connect, because OnConnect and OnError write to the same state and would
    // otherwise be overwritten.
    self->SetState(NetConnState::Connect);
    self->Connect(ip, port);
  }
  while (Is(socket, &Connecting)) co_yield kTicksBetweenLooks;
  // The wait also ends when the socket was closed or is gone, and then there is nothing to watch.
  if (!Is(socket, &Connected)) co_return;
  if (auto self = socket.lock()) self->_state->Register();
  while (Is(socket, &Connected)) {
    // The connection is looked at once in 20 seconds, so the line "Disconnected" may be logged up
    // to about that much later than the loss.
    double end = engine::Time::RealtimeSinceStartup() + kWatchSeconds;
    while (engine::Time::RealtimeSinceStartup() < end) co_yield nullptr;
  }
  Log::LogGameState("Disconnected");
}

void GameSocket::Send(SharedBytes frame) {
  if (!IsConnected()) return Error("Send: not connected");
  SendNow(std::move(frame));
}
void GameSocket::SendNow(SharedBytes frame) {
  PackedSocket::Send(std::move(frame));
  // NetworkControl measures its time-out from this moment.
  time_last_send = engine::Time::time;
}
void GameSocket::SendGetQueueSize() { Log::AddNetLog("SendGetQueueSize"); }

engine::ByteWriter GameSocket::WriteHead(uint32_t, int len) {
  engine::ByteWriter writer(engine::ByteOrder::Big);
  // The head holds nothing but the length, highest byte first: 4 is written as 0, 0, 0, 4.
  writer.Write(len);
  return writer;
}

void GameSocket::OnPack(SharedBytes data) {
  engine::ByteReader reader(*data);
  // The size includes the id: a message with 8 bytes after its id has a bsize of 12.
  NetPack pack{reader.Read<uint32_t>(), data, 0, static_cast<int>(data->size())};
  // A message of fewer than four bytes ends here and never reaches the queue.
  if (!reader.Ok()) throw std::out_of_range(Format("a message of {0} bytes has no id", data->size()));
  Log::AddNetLog("OnPack Added, code:{0}", pack.code);
  std::lock_guard guard(_recv_lock);
  _recv_list.push_back(std::move(pack));
}

std::optional<NetPack> GameSocket::Read() {
  if (block_recv_lua_code == kBlockAll) return {};
  std::optional<NetPack> pack;
  {
    std::lock_guard guard(_recv_lock);
    // Only the front is compared. With 7 blocked and 5, 7, 9 waiting, 5 is delivered, then
    // nothing, not even 9, until the block changes.
    if (_recv_list.empty() || (block_recv_lua_code != 0 && block_recv_lua_code == _recv_list.front().code)) return {};
    pack = std::move(_recv_list.front());
    _recv_list.pop_front();
  }
  // Called after the lock is released, so OnPack can add messages meanwhile.
  OnHandled(static_cast<size_t>(pack->bsize));
  return pack;
}

}  // namespace GameNet
