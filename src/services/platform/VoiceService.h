// The interface of a service for voice channels. Requests answer at once; their results are reported later, on the main
// thread, as texts of four fields: event, error, channel, user.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "platform/ChatService.h"

class VoiceService {
 public:
  // The numbers are the service's own.
  enum Event { Ready = 0, Joined = 2, NotJoined = 3, LeftAll = 5, NotRecording = 12 };

  virtual ~VoiceService() = default;
  std::function<void(const std::string& text)> onEvent;

  virtual ChatCode Init(const std::string& key, const std::string& secret) = 0;
  virtual void Uninit() = 0;
  // Leaves the present channel first.
  virtual ChatCode JoinChannel(const std::string& userId, const std::string& channelId) = 0;
  virtual void LeaveAllChannels() = 0;

  virtual void SetSpeakerMute(bool mute) = 0;
  virtual bool GetSpeakerMute() const = 0;
  virtual void SetMicrophoneMute(bool mute) = 0;
  virtual bool GetMicrophoneMute() const = 0;
  virtual void SetVolume(uint32_t volume) = 0;
  virtual int GetVolume() const = 0;

  // Reports who is speaking.
  virtual void WatchSpeakers(bool on) = 0;
  // Releases the device's microphone for other programs, while it is muted or at once.
  virtual void ReleaseMicrophoneWhenMuted(bool on) = 0;
  virtual bool ReleaseMicrophone() = 0;
  virtual bool TakeMicrophone() = 0;
};
