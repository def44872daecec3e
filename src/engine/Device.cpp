/*
 * Asks Linux about the machine, opens addresses on the desktop and plays vibration patterns. The
 * vibration keeps state between frames: Vibrate() replaces the one shared pattern and starts it, a
 * step in the frame's input phase moves it on, and the pulses go out through `rumble`.
 * Identifier() keeps its result in a file, and the other queries ask the system anew at each call.
 */
#include "engine/Device.h"

#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <pwd.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>
#include <utility>

#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Recycling.h"

extern char** environ;

namespace engine {

std::function<void(float strength, int milliseconds)> Device::rumble;

namespace {

// The text after "name :" in a file such as /proc/cpuinfo.
std::string LineOf(const char* file, std::string_view name) {
  std::ifstream table(file);
  for (std::string line; std::getline(table, line);) {
    if (!line.starts_with(name)) continue;
    // Skips the padding and the colon: "cpu MHz : 2400.5" gives "2400.5". The first line that
    // begins with the name decides.
    size_t value = line.find_first_not_of(": \t", name.size());
    return value == line.npos ? "" : line.substr(value);
  }
  return {};
}

// The pattern being played; without steps, none is. `next` is the step that starts once Now()
// reaches `due`, in seconds.
struct Pattern {
  std::vector<Device::Pulse, Recycler<Device::Pulse>> steps;
  int repeat = -1;
  size_t next = 0;
  double due = 0;
} pattern;

// The steady clock never goes back, so setting the time of day cannot stretch or cut a pulse.
double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Starts at most one step per call, and does nothing while the present one lasts.
void PlayPattern() {
  if (pattern.steps.empty() || Now() < pattern.due) return;
  if (pattern.next == pattern.steps.size()) {
    // An index outside the steps ends the pattern just as -1 does: with 3 steps, 2 repeats the
    // last one and 3 stops.
    if (pattern.repeat < 0 || pattern.repeat >= static_cast<int>(pattern.steps.size())) return pattern.steps.clear();
    pattern.next = static_cast<size_t>(pattern.repeat);
  }
  const Device::Pulse& pulse = pattern.steps[pattern.next];
  // At least 1 millisecond, so that steps of length 0 still take time.
  const int64_t length = std::max<int64_t>(pulse.milliseconds, 1);
  if (pulse.strength > 0 && Device::rumble) Device::rumble(pulse.strength, static_cast<int>(length));
  // Counted from now and not from the last `due`: a late frame makes the pattern longer instead of
  // crowding its pulses.
  pattern.due = Now() + static_cast<double>(length) / 1000;
  ++pattern.next;
}

}  // namespace

std::string Device::Model() {
  auto product = files::ReadText("/sys/devices/virtual/dmi/id/product_name");
  if (!product || product->empty()) return "PC";
  while (!product->empty() && static_cast<unsigned char>(product->back()) <= ' ') product->pop_back();
  return *product;
}

std::string Device::UserName() {
  passwd* user = getpwuid(getuid());
  return user ? user->pw_name : "player";
}

std::string Device::HostName() {
  utsname names{};
  return uname(&names) == 0 ? names.nodename : "local";
}

std::string Device::Identifier() {
  std::string path = files::PersistentFolder() + "/device_id";
  // Text of any other length, such as a file cut short, is not accepted and gets replaced below.
  if (auto known = files::ReadText(path); known && known->size() == 32) return *known;
  // Where no file can be kept, the device has this one until the program ends.
  static const std::string made = [] {
    std::random_device random;
    return Md5Hex(std::to_string(random()) + std::to_string(random()) + std::to_string(Now()));
  }();
  files::Write(path, made);
  return made;
}

// 0 when the system cannot tell.
int Device::ProcessorCount() { return static_cast<int>(std::thread::hardware_concurrency()); }
int Device::ProcessorMegahertz() {
  // What it can reach. Idle processors are slow, and the other file tells only their present speed.
  if (auto kilohertz = files::ReadText("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"))
    return std::atoi(kilohertz->c_str()) / 1000;
  return std::atoi(LineOf("/proc/cpuinfo", "cpu MHz").c_str());
}
int Device::SystemMemoryMegabytes() {
  // Dividing both factors by 1024 gives megabytes: 4194304 pages of 4096 bytes are 4096 * 4 =
  // 16384.
  return static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
}

Device::Memory Device::ProgramMemory() {
  auto heap = mallinfo2();
  // Large blocks are mapped one by one outside the arena and are wholly in use, so they count in
  // both sums.
  return {heap.arena + heap.hblkhd, heap.uordblks + heap.hblkhd, heap.fordblks};
}

Reachability Device::NetworkReachability() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return Reachability::None;
  bool connected = false;
  // An interface may come without an address, and packet entries exist even where no network
  // address is assigned. Any other running link counts as Cable, wireless ones too.
  for (ifaddrs* at = all; at; at = at->ifa_next)
    connected |= at->ifa_addr && at->ifa_addr->sa_family != AF_PACKET && (at->ifa_flags & IFF_RUNNING) &&
                 !(at->ifa_flags & IFF_LOOPBACK);
  freeifaddrs(all);
  return connected ? Reachability::Cable : Reachability::None;
}

bool Device::OpenAddress(const std::string& url, const std::string& storeScheme) {
  // Without the first test, an empty scheme would let through addresses that begin with "://".
  bool isStore = !storeScheme.empty() && url.starts_with(storeScheme + "://");
  if (!isStore && !url.starts_with("http://") && !url.starts_with("https://")) return false;
  std::string program = "xdg-open", address = url;
  char* arguments[] = {program.data(), address.data(), nullptr};
  pid_t child = 0;
  // True means that the program was started, not that it could show the address.
  if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0) return false;
  // Waits for the program in a thread of its own, or it would stay as a zombie when it ends.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}

void Device::Vibrate(std::span<const Pulse> steps, int repeat) {
  static bool listed = false;
  if (!std::exchange(listed, true)) frame::AddStep(frame::Step::Input, &PlayPattern);
  pattern.steps.assign(steps.begin(), steps.end());
  pattern.repeat = repeat;
  pattern.next = 0;
  // Lies in the past, so the call below plays the first step without waiting for the next frame.
  pattern.due = 0;
  PlayPattern();
}
void Device::CancelVibration() {
  pattern.steps.clear();
  // Clearing the steps only prevents later pulses; this ends the one under way.
  if (rumble) rumble(0, 0);
}

}  // namespace engine
