#include "platform/VoiceTalkService.h"

#include <algorithm>

#include "core/App.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Types.h"
#include "platform/LocalVoice.h"
#include "platform/YIM.h"
#include "scripting/SoundManager.h"

using namespace engine;
using LuaSystem::SoundManager;

VoiceTalkService& VoiceTalkService::Instance() {
  static Ref<VoiceTalkService> _instance;
  if (!_instance) {
    SceneObject* object = SceneObject::Create("_VoiceTalkService_");
    _instance = object->AddComponent<VoiceTalkService>();
    Persist(*object);
  }
  return *_instance;
}

VoiceTalkService::VoiceTalkService() : voice_(std::make_unique<LocalVoice>()) {
  voice_->onEvent = [this](const std::string& text) { OnEvent(text); };
}

void VoiceTalkService::Init(const std::string& appKey, const std::string& appSecret) {
  console::Info("语音初始化：" + NameOf(voice_->Init(appKey, appSecret)));
}

void VoiceTalkService::OnEvent(const std::string& text) {
  auto fields = StringUtils::Split(text, ',');
  if (fields.size() < 4) return;
  auto event = StringUtils::ParseInt(fields[0]), error = StringUtils::ParseInt(fields[1]);
  if (!event || !error) return;
  switch (*event) {
    case VoiceService::Ready: return ApplySettings();
    case VoiceService::Joined: voice_->WatchSpeakers(true); return App::yimManager->SetIsInChannel(true);
    case VoiceService::NotJoined: return console::Error("加入频道失败");
    case VoiceService::LeftAll:
      App::yimManager->SetIsInChannel(false);
      return App::yimManager->CheckIfNeedEnterTalkChannel();
    case VoiceService::NotRecording: return console::Error("录音启动失败");
  }
}

void VoiceTalkService::ApplySettings() {
  bool isOn = SoundManager::IsYIMVolumeOpen();
  SetSpeakerStatus(isOn);
  SetMicrophoneStatus(isOn);
  SetVolume(static_cast<uint32_t>(std::min(std::max(0.0f, SoundManager::GetYIMVolumeVal()), 1e9f)));
  voice_->ReleaseMicrophoneWhenMuted(true);
}

void VoiceTalkService::JoinChannel(const std::string& channelId) {
  ChatCode code = voice_->JoinChannel(App::yimManager->GetUserName(), channelId);
  console::Info("join channel:" + NameOf(code));
}
void VoiceTalkService::PauseChannel() { console::Info("pause channel:" + Value(voice_->ReleaseMicrophone()).ToText()); }
void VoiceTalkService::ResumeChannel() { console::Info("Resume channel:" + Value(voice_->TakeMicrophone()).ToText()); }

static const Description kVoiceTalkServiceTypes([] {
  Describe<VoiceTalkService>("VoiceTalkService", "Component").Operation("OnEvent", &VoiceTalkService::OnEvent);
});
