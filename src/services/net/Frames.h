// Messages on a stream, to and from the game servers: each is a length in network order and so many bytes.
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/Bytes.h"

// Shared, so that threads can hand bytes on without a copy.
using SharedBytes = std::shared_ptr<const engine::Bytes>;

constexpr size_t kLongestMessage = 65535;
// Bytes of memory that a waiting message takes besides its content.
constexpr size_t kRoomOfMessage = 128;
// What is delivered in one frame, so that a server that sends without end cannot stop the game.
class FrameShare {
 public:
  // Counts a message of this size; false after the last one of the frame.
  bool GoesOnAfter(size_t size) { return ++messages_ < 500 && (bytes_ += size) < 256 << 10; }

 private:
  int messages_ = 0;
  size_t bytes_ = 0;
};

// None for a message that is too long.
inline SharedBytes MakeFrame(std::span<const uint8_t> message) {
  if (message.size() > kLongestMessage) return nullptr;
  engine::ByteWriter frame(engine::ByteOrder::Big);
  frame.Write(static_cast<uint16_t>(message.size()));
  frame.WriteBytes(message);
  return std::make_shared<const engine::Bytes>(frame.Take());
}

// Joins and cuts the received pieces into messages.
class FrameReader {
 public:
  // Removes the next whole message, which may be empty, from the front of `arrived`. Gives none when more bytes are
  // needed; those in `arrived` are kept here. Throws when the length makes no sense.
  std::optional<engine::Bytes> Next(std::span<const uint8_t>& arrived, size_t headSize = 2) {
    if (isHead_) {
      if (unit_.empty()) size_ = headSize;
      if (!Fill(arrived)) return {};
      size_ = 0;
      for (uint8_t byte : unit_) size_ = size_ << 8 | byte;
      unit_.clear();
      isHead_ = false;
      if (size_ > kMostBytes) throw std::length_error("a message of " + std::to_string(size_) + " bytes");
    }
    if (!Fill(arrived)) return {};
    isHead_ = true;
    return std::exchange(unit_, {});
  }

 private:
  static constexpr size_t kMostBytes = 32 << 20;  // only longer heads than usual can say more

  bool Fill(std::span<const uint8_t>& arrived) {
    size_t count = std::min(size_ - unit_.size(), arrived.size());
    unit_.insert(unit_.end(), arrived.begin(), arrived.begin() + static_cast<ptrdiff_t>(count));
    arrived = arrived.subspan(count);
    return unit_.size() == size_;
  }

  bool isHead_ = true;
  size_t size_ = 0;  // of the head or the message that is being read
  engine::Bytes unit_;
};
