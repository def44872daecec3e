#pragma once

#include <array>
#include <cstdint>

namespace GameNet {

// Bytes sent and received over the last MAX_FRAME updates, from totals that only grow.
class BandwidthStat {
 public:
  static constexpr size_t MAX_FRAME = 150;

  void Update(int64_t total_send, int64_t total_recv) {
    _send.Add(total_send, _next);
    _recv.Add(total_recv, _next);
    _next = (_next + 1) % MAX_FRAME;
  }
  int64_t RecSendSize() const { return _send.sum; }
  int64_t RecRecvSize() const { return _recv.sum; }

 private:
  struct Window {
    int64_t previous = 0, sum = 0;
    std::array<int64_t, MAX_FRAME> steps{};
    void Add(int64_t total, size_t at) {
      int64_t step = total - previous;
      previous = total;
      sum += step - steps[at];
      steps[at] = step;
    }
  } _send, _recv;
  size_t _next = 0;
};

}  // namespace GameNet
