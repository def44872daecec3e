#pragma once

#include <cstdint>
#include <string>

// Chat and voice between players. Nobody is logged in without the service.
class YIM {
 public:
  void LogOut() {}
  void SetTalkVolume(uint32_t volume) {}
  void SetSpeakerStatus(bool on) {}
  void SetMicrophoneStatus(bool on) {}
  bool SpeakerOn() const { return false; }
  bool MicrophoneOn() const { return false; }
  bool IsInTalkChannel() const { return false; }
  std::string GetUserName() const { return {}; }
  void Pause(bool pause) {}
};
