// Voice channels without sound. They can be joined and left, but nobody else is in them.
#pragma once

#include <memory>

#include "platform/VoiceService.h"

class LocalVoice : public VoiceService {
 public:
  ChatCode Init(const std::string& key, const std::string& secret) override;
  void Uninit() override { session_.reset(); }
  ChatCode JoinChannel(const std::string& userId, const std::string& channelId) override;
  void LeaveAllChannels() override;

  void SetSpeakerMute(bool mute) override { speakerMute_ = mute; }
  bool GetSpeakerMute() const override { return speakerMute_; }
  void SetMicrophoneMute(bool mute) override { microphoneMute_ = mute; }
  bool GetMicrophoneMute() const override { return microphoneMute_; }
  void SetVolume(uint32_t volume) override { volume_ = volume; }
  int GetVolume() const override { return static_cast<int>(volume_); }

  void WatchSpeakers(bool) override {}
  void ReleaseMicrophoneWhenMuted(bool) override {}
  bool ReleaseMicrophone() override { return true; }
  bool TakeMicrophone() override { return true; }

 private:
  struct Session {
    std::string channel;
  };
  // Reports the event in the next frame, unless the service has ended by then.
  void Tell(Event event, int error, const std::string& channel, const std::string& user);

  std::shared_ptr<Session> session_;
  bool speakerMute_ = false, microphoneMute_ = false;
  uint32_t volume_ = 100;
};
