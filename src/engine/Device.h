// The machine the program runs on.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace engine {

enum class Reachability { None, Carrier, Cable };

struct Device {
  static std::string Model();
  static std::string UserName();
  static std::string HostName();
  // Made once and kept with the player's data.
  static std::string Identifier();
  static int ProcessorCount();
  static int ProcessorMegahertz();
  static int SystemMemoryMegabytes();
  // What this program has taken from the system, how much of it is in use, and how much is kept for later; in bytes.
  struct Memory {
    size_t reserved, used, unused;
  };
  static Memory ProgramMemory();
  // What draws the pictures; empty where nothing does.
  static inline std::string graphicsName, graphicsVendor, graphicsVersion, graphicsShaders;
  static Reachability NetworkReachability();
  static inline bool hasTouchScreen = false;
  // With what the system opens it with, and never through a shell: http, https, and the scheme of one store.
  static bool OpenAddress(const std::string& url, const std::string& storeScheme = {});

  // Alternating pauses and pulses in milliseconds. `repeat` is where the pattern starts over, -1 plays it once.
  // Strength 0 to 1. Without a pad that can rumble nothing happens.
  static void Vibrate(std::span<const int64_t> pattern, float strength, int repeat);
  static void CancelVibration();
  // The window's room connects the game pad here.
  static std::function<void(float strength, int milliseconds)> rumble;
};

}  // namespace engine
