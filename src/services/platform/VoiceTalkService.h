// The voice channel in which the player talks. The service itself stores the state of speaker, microphone and volume.
#pragma once

#include <memory>
#include <string>

#include "engine/SceneObject.h"
#include "platform/VoiceService.h"

class VoiceTalkService : public engine::Component {
 public:
  // Made on an object that outlives all scenes.
  static VoiceTalkService& Instance();
  VoiceTalkService();

  void Init(const std::string& appKey, const std::string& appSecret);
  void Uninit() { voice_->Uninit(); }
  // "event,error,channel,user"
  void OnEvent(const std::string& text);

  void JoinChannel(const std::string& channelId);
  void LeaveAllChannel() { voice_->LeaveAllChannels(); }
  void PauseChannel();
  void ResumeChannel();

  void SetSpeakerStatus(bool isOn) { voice_->SetSpeakerMute(!isOn); }
  void SetMicrophoneStatus(bool isOn) { voice_->SetMicrophoneMute(!isOn); }
  bool SpeakerOn() const { return !voice_->GetSpeakerMute(); }
  bool MicrophoneOn() const { return !voice_->GetMicrophoneMute(); }
  void SetVolume(uint32_t volume) { voice_->SetVolume(volume); }
  int GetVolume() const { return voice_->GetVolume(); }

 private:
  void ApplySettings();
  std::unique_ptr<VoiceService> voice_;
};
