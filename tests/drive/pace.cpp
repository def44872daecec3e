// A library to start a program with: LD_PRELOAD=libpace.so PACE=4 PROGRAM. The clocks of the program, and its naps, are
// so many times as fast, and so are those of all programs that it starts.
#include <dlfcn.h>
#include <poll.h>
#include <sys/time.h>

#include <cstdint>
#include <cstdlib>
#include <ctime>

namespace {

constexpr int64_t kSecond = 1'000'000'000;
int64_t Nanoseconds(const timespec& time) { return time.tv_sec * kSecond + time.tv_nsec; }
timespec Of(int64_t nanoseconds) { return {nanoseconds / kSecond, nanoseconds % kSecond}; }

double Pace() {
  static const char* told = std::getenv("PACE");
  static const double pace = told ? std::atof(told) : 1;
  return pace;
}

// The system's own function, which one here stands in front of.
template <class Function>
Function* Real(Function*, const char* name) {
  return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

}  // namespace

extern "C" {

int clock_gettime(clockid_t clock, timespec* time) noexcept {
  static const auto real = Real(&clock_gettime, "clock_gettime");
  auto now = [] {
    timespec time{};
    real(CLOCK_MONOTONIC, &time);
    return Nanoseconds(time);
  };
  static const int64_t start = now();
  int result = real(clock, time);
  bool isOfProcessor = clock == CLOCK_PROCESS_CPUTIME_ID || clock == CLOCK_THREAD_CPUTIME_ID;
  if (result == 0 && !isOfProcessor)
    *time = Of(Nanoseconds(*time) + static_cast<int64_t>(static_cast<double>(now() - start) * (Pace() - 1)));
  return result;
}

int gettimeofday(timeval* time, void*) noexcept {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  *time = {now.tv_sec, now.tv_nsec / 1000};
  return 0;
}

int nanosleep(const timespec* wanted, timespec* left) {
  static const auto real = Real(&nanosleep, "nanosleep");
  timespec shorter = Of(static_cast<int64_t>(static_cast<double>(Nanoseconds(*wanted)) / Pace()));
  return real(&shorter, left);
}

int poll(pollfd* sockets, nfds_t count, int milliseconds) {
  timespec shorter = Of(static_cast<int64_t>(milliseconds * 1e6 / Pace()));
  return ppoll(sockets, count, milliseconds < 0 ? nullptr : &shorter, nullptr);
}

}  // extern "C"
