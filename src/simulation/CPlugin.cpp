// The functions that the game finds in the library by their names. One world at a time, on one thread. Nothing thrown
// may leave through here.
#include <cstdio>
#include <exception>

#include "simulation/Session.h"

// The plain C name stays visible even when the library is built with hidden visibility.
#define EXPORT extern "C" [[gnu::visibility("default")]]

static std::unique_ptr<sim::Session> session;

// Runs a call on the open session and turns a std::exception into a line on stderr. Without a
// session, or after such an exception, the caller gets a value-initialized result: 0 for the
// int32_t functions.
template <class F>
static auto Guarded(F call) -> decltype(call()) {
  try {
    if (session) return call();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "race simulation: %s\n", error.what());
  }
  return decltype(call())();
}

static void Open(void* buffer, int32_t size, void* net, int32_t netSize, RzMultiMode kind) {
  // Dropped before the arguments are checked, so a refused call or a throwing constructor leaves
  // no session rather than the previous one.
  session.reset();
  // Sizes are checked while still signed: cast to size_t, -1 would become a huge length. Only a
  // single world may come without a net buffer.
  if (!buffer || size <= 0 || (kind != sim::MM_SIGNLE && (!net || netSize <= 0))) return;
  try {
    session = std::make_unique<sim::Session>(static_cast<uint8_t*>(buffer), static_cast<size_t>(size),
                                             static_cast<uint8_t*>(net), static_cast<size_t>(netSize), kind);
    // The session is kept even without a world, so later calls still pass the check in Guarded and
    // reach it.
    if (!session->GetWorld()) std::fprintf(stderr, "%s\n", session->Log().c_str());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "race simulation: %s\n", error.what());
  }
}

EXPORT void init_single_world(void* buffer, int32_t size) { Open(buffer, size, nullptr, 0, sim::MM_SIGNLE); }
EXPORT void init_lan_server_world(void* buffer, int32_t size, void* net, int32_t netSize) {
  Open(buffer, size, net, netSize, sim::MM_LAN_SERVER);
}
EXPORT void init_lan_client_world(void* buffer, int32_t size, void* net, int32_t netSize) {
  Open(buffer, size, net, netSize, sim::MM_LAN_CLIENT);
}
EXPORT void init_wan_client_world(void* buffer, int32_t size, void* net, int32_t netSize) {
  Open(buffer, size, net, netSize, sim::MM_NET_CLIENT);
}

EXPORT void update_single_world(float dt) {
  Guarded([&] { return session->Update(dt); });
}
EXPORT int32_t update_lan_server_world(float dt) {
  return Guarded([&] { return session->Update(dt); });
}
EXPORT int32_t update_lan_client_world(float dt) {
  return Guarded([&] { return session->Update(dt); });
}
EXPORT int32_t update_wan_client_world(float dt) {
  return Guarded([&] { return session->Update(dt); });
}
EXPORT void serialize_data_to_buffer() {
  Guarded([] { session->Serialize(); });
}
EXPORT void recv_wan_pkgs() {
  Guarded([] { session->ReceiveFromServer(); });
}
EXPORT int32_t send_wan_pkgs() {
  return Guarded([] { return session->SendToServer(); });
}
EXPORT void clear_log() {
  Guarded([] { session->ClearLog(); });
}
EXPORT void sync_ctrl() {
  Guarded([] { session->SyncControl(); });
}
EXPORT int32_t get_result() {
  return Guarded([] { return session->Result(); });
}
EXPORT int32_t get_replay() {
  return Guarded([] { return session->Replay(); });
}
// Until the next init, the guarded functions do nothing and return 0. A second call changes
// nothing.
EXPORT void free_world() { session.reset(); }
