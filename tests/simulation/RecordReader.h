// Reads the records of the simulation as the game does, from their description alone: it shares no code with the
// writer.
#pragma once

#include <cstdint>
#include <cstring>
#include <map>
#include <stdexcept>
#include <vector>

// Decodes a whole record in its constructor, walking the bytes once from front to back. Take
// copies a value out and Skip passes over what is not kept; both move the shared cursor `at`, so a
// field is found only if everything before it was consumed at exactly its size. Each kart goes
// through ReadKart, which calls ReadResultBlock when its flag is 1. The bytes are borrowed, and
// bad input throws out of the constructor, so no half-read object remains.
struct RecordReader {
  const uint8_t* data;
  size_t size, at = 0;

  template <class T>
  T Take() {
    if (at + sizeof(T) > size) throw std::runtime_error("the record ends too early");
    T value;
    // Copied instead of cast, because fields follow each other without padding and may lie at
    // unaligned addresses.
    std::memcpy(&value, data + at, sizeof(T));
    at += sizeof(T);
    return value;
  }
  void Skip(size_t bytes) {
    if (at + bytes > size) throw std::runtime_error("the record ends too early");
    at += bytes;
  }

  struct KartBlock {
    uint32_t status;
    float pos[3], speed, raceTime, lapTime, distance;
    int lap, rank, item, count;
    std::vector<int32_t> events;
    std::vector<std::pair<int, int>> itemEvents;  // type and phase
  };
  std::vector<KartBlock> karts;
  std::vector<int32_t> raceEvents;
  size_t boxes = 0, things = 0;

  void ReadResultBlock() {
    Skip(86);
    Skip(static_cast<size_t>(Take<int32_t>()) * 12);
    Skip(static_cast<size_t>(Take<int32_t>()) * 8);
  }

  void ReadKart() {
    // Bytes that follow the type of a kart event. The entry for 14 is not reached below, where its
    // own branch consumes the same 12 bytes as 2 + 2 + 8.
    static const std::map<int32_t, size_t> payload = {{6, 6},  {7, 26},  {8, 0},  {9, 0},  {10, 0}, {11, 0}, {12, 1},
                                                      {13, 2}, {14, 12}, {15, 2}, {16, 0}, {17, 6}, {18, 0}};
    KartBlock kart{};
    size_t start = at;
    kart.status = Take<uint32_t>();
    Skip(6);
    for (float& part : kart.pos) part = Take<float>();
    Skip(16 + 28 + 4);
    kart.speed = Take<float>();
    Skip(12 + 4);
    kart.lap = Take<uint8_t>();
    Skip(4);
    kart.lapTime = Take<float>(), kart.raceTime = Take<float>();
    Skip(2);
    kart.rank = Take<uint8_t>();
    Skip(4);
    kart.distance = Take<float>();
    Skip(2);
    kart.item = Take<int32_t>(), kart.count = Take<int32_t>();
    // The fixed part of a kart is 180 bytes from its start. The reads above use 124, so this
    // passes the last 56; they must never use more than 180, or the unsigned difference wraps.
    Skip(start + 180 - at);
    if (Take<int16_t>() == 1) ReadResultBlock();
    Skip(8 * 37);
    for (int count = Take<int16_t>(); count > 0; --count) {
      auto type = Take<int32_t>();
      kart.events.push_back(type);
      if (type == 14) {
        int item = Take<int16_t>(), phase = Take<int16_t>();
        kart.itemEvents.emplace_back(item, phase);
        Skip(8);
      } else if (auto found = payload.find(type); found != payload.end()) {
        Skip(found->second);
      } else if (type < 0 || type > 5) {
        throw std::runtime_error("unknown kart event");
      }
    }
    karts.push_back(std::move(kart));
  }

  RecordReader(const uint8_t* bytes, size_t length, int kartCount) : data(bytes), size(length) {
    float factor = Take<float>();
    // Asked as a negation so that NaN, which fails both comparisons, is refused too.
    if (!(factor > 0.5f && factor < 1.5f)) throw std::runtime_error("a clock factor that makes no sense");
    for (int i = 0; i < kartCount; ++i) ReadKart();
    Skip(static_cast<size_t>(Take<uint8_t>()) * 40);
    for (int count = Take<int16_t>(); count > 0; --count) {
      auto type = Take<int32_t>();
      raceEvents.push_back(type);
      // Type 3 carries 3 bytes, type 5 carries 8 and then a counted list of 2-byte entries. Other
      // types are taken to carry nothing.
      if (type == 3) Skip(3);
      if (type == 5) {
        Skip(8);
        Skip(static_cast<size_t>(Take<int16_t>()) * 2);
      }
    }
    // Most slots allowed in each of the three sections, at one byte a slot. Only the count of the
    // first section is kept.
    const size_t limits[] = {80, 120, 128};
    for (int section = 0; section < 3; ++section) {
      size_t count = Take<uint8_t>();
      if (count > limits[section]) throw std::runtime_error("too many slots");
      if (section == 0) boxes = count;
      Skip(count);
    }
    for (int count = Take<uint8_t>(); count > 0; --count) {
      Skip(4);
      Skip(static_cast<size_t>(Take<uint8_t>()) * 28);
    }
    Skip(static_cast<size_t>(Take<uint8_t>()) * 32);
    things = static_cast<size_t>(Take<int16_t>());
    Skip(things * 44);
  }
};
