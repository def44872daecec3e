/*
 * Loads the simulation library when it is first needed and passes calls on to its entry points.
 * init_world writes the description into a buffer, starts the kind of world asked for, and keeps
 * the matching update function, which update_logic_world calls for each step. Library and game
 * share the buffers while the world lives, so the library's free_world has to run before they are
 * released.
 */
#include "race/RondelLib.h"

#include <dlfcn.h>

#include <stdexcept>
#include <string>

#include "setup/RzWorldData.h"

namespace {

// The library is opened once and never closed. A failed load is remembered as null, so later
// lookups throw as well.
void* Find(const char* name) {
  static void* library = dlopen(("lib" + std::string(RondelLib::CPLUGINDLL) + ".so").c_str(), RTLD_NOW);
  void* found = library ? dlsym(library, name) : nullptr;
  if (!found) throw std::runtime_error("the race simulation has no entry point " + std::string(name));
  return found;
}

// A function of the library; it is looked up at its first call.
template <class R, class... A>
class Entry {
 public:
  constexpr Entry(const char* name) : name_(name) {}
  R operator()(A... arguments) { return Get()(arguments...); }
  R (*Get())(A...) {
    // Stored only when the lookup succeeds; after an exception the next call tries again.
    if (!function_) function_ = reinterpret_cast<R (*)(A...)>(Find(name_));
    return function_;
  }

 private:
  const char* name_;
  R (*function_)(A...) = nullptr;
};

struct NetworkedKind {
  Entry<void, void*, int32_t, void*, int32_t> init;
  Entry<int32_t, float> update;
};
NetworkedKind lanServer{"init_lan_server_world", "update_lan_server_world"},
    lanClient{"init_lan_client_world", "update_lan_client_world"},
    wanClient{"init_wan_client_world", "update_wan_client_world"};

NetworkedKind& KindOf(RzMultiMode mode) {
  using enum RzMultiMode;
  // Whatever is neither LAN server nor LAN client counts as a WAN client, so a single race must be
  // sorted out before, as init_world does.
  return mode == MM_LAN_SERVER ? lanServer : mode == MM_LAN_CLIENT ? lanClient : wanClient;
}

// Gives the single world's update, which returns nothing, the same signature as the networked
// ones, so that update_ can hold either. Its 0 means that no bytes are to be sent.
int32_t UpdateSingle(float dt) {
  static Entry<void, float> update("update_single_world");
  update(dt);
  return 0;
}

}  // namespace

void RondelLib::init_world(const RzWorldData& wd, RzMultiMode kind) {
  free_world();
  // The buffer is left uninitialised: it has 4 MB, and most of them are never used.
  std::unique_ptr<uint8_t[]> common(new uint8_t[buff_size]), net;
  wd.Export({common.get(), buff_size});
  if (kind == RzMultiMode::MM_SIGNLE) {
    static Entry<void, void*, int32_t> init("init_single_world");
    init(common.get(), buff_size);
    update_ = &UpdateSingle;
  } else {
    NetworkedKind& networked = KindOf(kind);
    net.reset(new uint8_t[net_buf_size]);
    networked.init(common.get(), buff_size, net.get(), net_buf_size);
    update_ = networked.update.Get();
  }
  // HasWorld tests this buffer, so it is set only after the start has succeeded. If something
  // above throws, there is no world, and the local pointers free the memory.
  buffer = std::move(common);
  netBuff = std::move(net);
  cur_frame = 0;
}

int32_t RondelLib::update_logic_world(float dt) {
  if (!HasWorld()) return 0;
  ++cur_frame;
  return update_(dt);
}

void RondelLib::free_world() {
  if (!HasWorld()) return;
  static Entry<void> entry("free_world");
  entry();
  buffer.reset();
  netBuff.reset();
}

void RondelLib::sync_logic_ctrl() {
  static Entry<void> entry("sync_ctrl");
  if (HasWorld()) entry();
}
void RondelLib::logic_serialize_data_to_buffer() {
  static Entry<void> entry("serialize_data_to_buffer");
  if (HasWorld()) entry();
}
void RondelLib::clear_logic_log() {
  static Entry<void> entry("clear_log");
  if (HasWorld()) entry();
}
bool RondelLib::get_logic_result() {
  static Entry<int32_t> entry("get_result");
  return HasWorld() && entry() != 0;
}
bool RondelLib::get_logic_replay() {
  static Entry<int32_t> entry("get_replay");
  return HasWorld() && entry() != 0;
}
void RondelLib::wan_logic_recv_pkgs() {
  static Entry<void> entry("recv_wan_pkgs");
  if (HasWorld()) entry();
}
int32_t RondelLib::wan_logic_send_pkgs() {
  static Entry<int32_t> entry("send_wan_pkgs");
  return HasWorld() ? entry() : 0;
}
