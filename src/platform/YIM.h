#pragma once

#include <cstdint>

// Chat and voice between players. Nobody is logged in without the service.
class YIM {
 public:
  void LogOut() {}
  void SetTalkVolume(uint32_t volume) {}
  void SetSpeakerStatus(bool on) {}
};
