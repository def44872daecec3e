// The machine the program runs on.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

#include "engine/Math.h"

namespace engine {

enum class Reachability { None, Carrier, Cable };

struct Device {
  static std::string Model();
  static std::string UserName();
  static std::string HostName();
  // A random name for this device, made once and kept with the player's data.
  static std::string Identifier();
  static int ProcessorCount();
  static int ProcessorMegahertz();
  static int SystemMemoryMegabytes();
  // Bytes that the program has taken from the system, those in use, and those it keeps for later.
  struct Memory {
    size_t reserved, used, unused;
  };
  static Memory ProgramMemory();
  // The graphics driver's description of itself; empty when nothing is drawn.
  static inline std::string graphicsName, graphicsVendor, graphicsVersion, graphicsShaders;
  static inline bool drawsByProcessor = false;  // without a graphics card
  static inline int graphicsMegabytes = 0;      // of its own memory; 0 where the driver does not tell
  static Reachability NetworkReachability();
  static inline bool hasTouchScreen = false;
  // How the device lies in the hand. None without a gyroscope, as on desktops.
  static inline std::function<Quaternion()> attitude;
  // Opens http and https addresses, and those of one store, with the desktop's own program; never through a shell.
  static bool OpenAddress(const std::string& url, const std::string& storeScheme = {});

  struct Pulse {
    int64_t milliseconds;
    float strength;  // 0 to 1; 0 is a pause
  };
  // `repeat` is the index at which the pattern starts over, -1 plays it once. Does nothing without a game pad that can
  // rumble.
  static void Vibrate(std::span<const Pulse> pattern, int repeat);
  static void CancelVibration();
  // Set by Window when a game pad is connected.
  static std::function<void(float strength, int milliseconds)> rumble;
};

}  // namespace engine
