#include "platform/YIM.h"

#include <algorithm>
#include <cstdlib>

#include "core/Task.h"
#include "engine/Console.h"
#include "engine/Types.h"
#include "platform/LocalChat.h"
#include "platform/VoiceTalkService.h"
#include "scripting/LuaUtil.h"

using namespace engine;
using LuaSystem::LuaUtil;

static constexpr int kMostLogins = 3;
static constexpr int kTicksBetweenLogins = 2 * 10'000;

static VoiceTalkService& Voice() { return VoiceTalkService::Instance(); }

// The keys of the game's account come from the environment and are never logged.
static std::string Secret(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

YIM::YIM() : YIM(LocalChat::Instance()) {}
YIM::~YIM() {
  if (chat_.listener == this) chat_.listener = nullptr;
}

// ---- coming and going ----

bool YIM::InitYIM() {
  chat_.listener = this;
  std::string appKey = Secret("RONDEL_CHAT_KEY"), appSecret = Secret("RONDEL_CHAT_SECRET");
  ChatCode code = chat_.Init(appKey, appSecret);
  Voice().Init(appKey, appSecret);
  bool isReady = code == ChatCode::Success;
  if (isReady)
    console::Info("YIM init succeeded");
  else
    console::Error("YIM init failed:" + NameOf(code));
  return isReady;
}

void YIM::Login(const std::string& userId, const std::string& token) {
  login_ = std::make_shared<LoginSeries>(LoginSeries{token});
  TryLogin(userId);
}

void YIM::TryLogin(const std::string& userId) {
  ChatCode code = chat_.Login(userId, Secret("RONDEL_CHAT_PASSWORD"), login_->token);
  if (code == ChatCode::Success) return console::Info("YIM call Login succeeded");
  console::Error("YIM call Login failed:" + NameOf(code));
  if (code == ChatCode::AlreadyLoggedIn) return OnLoggedIn(userId);
  TryLoginLater(userId);
}

void YIM::TryLoginLater(const std::string& userId) {
  if (login_ && ++login_->failed < kMostLogins) Task::Run(LoginAfterPause(login_, userId));
}
Routine YIM::LoginAfterPause(std::weak_ptr<LoginSeries> series, std::string userId) {
  co_yield kTicksBetweenLogins;
  if (!series.expired()) TryLogin(userId);  // if it has expired, `this` may be gone too
}

void YIM::OnLogin(ChatCode code, const std::string& userId) {
  if (code == ChatCode::Success) return OnLoggedIn(userId);
  console::Error("OnLogin: errorcode" + NameOf(code) + " contact:" + userId);
  TryLoginLater(userId);
}

void YIM::OnLoggedIn(const std::string& userId) {
  // Starts a new count of attempts, in case the service loses the login later.
  if (login_) login_ = std::make_shared<LoginSeries>(LoginSeries{login_->token});
  yimID_ = userId;
  saveDir_ = chat_.AudioCacheFolder();
  std::ranges::replace(saveDir_, '\\', '/');
  LuaUtil::CallMethod("IMManager", "OnLoginSuccess");
}

void YIM::LogOut() {
  login_.reset();
  getUserInfoCallFunc_.clear();
  Voice().LeaveAllChannel();
  console::Info("Call log out ret:" + NameOf(chat_.Logout()));
  Voice().Uninit();
  isInTalkChannel_ = false;  // after a logout the service reports nothing more
}
void YIM::OnLogout() {
  console::Info("OnLogout");
  LuaUtil::CallMethod("IMManager", "OnLogOut");
}

// ---- talking ----

void YIM::EnterTalkChannel(const std::string& channelId) { Voice().JoinChannel(channelId); }
void YIM::LeaveAllChannel() { Voice().LeaveAllChannel(); }
void YIM::PauseChannel() { Voice().PauseChannel(); }
void YIM::ResumeChannel() { Voice().ResumeChannel(); }
bool YIM::SpeakerOn() const { return Voice().SpeakerOn(); }
bool YIM::MicrophoneOn() const { return Voice().MicrophoneOn(); }

void YIM::SetSpeakerStatus(bool isOn) {
  Voice().SetSpeakerStatus(isOn);
  Voice().SetMicrophoneStatus(isOn);
}
void YIM::SetMicrophoneStatus(bool isOn) {
  if (SpeakerOn()) Voice().SetMicrophoneStatus(isOn);
}
void YIM::SetTalkVolume(uint32_t volume) { Voice().SetVolume(volume); }
int YIM::GetTalkVolume() const { return Voice().GetVolume(); }

void YIM::CheckIfNeedEnterTalkChannel() { LuaUtil::CallMethod("IMManager", "CheckIfReEnterTalkChannel"); }

static const Description kYimTypes([] {
  Describe<YIM>("YIM", "ChatListener")
      .Constructor<>()
      .Operation("InitYIM", &YIM::InitYIM)
      .Operation("Login", &YIM::Login)
      .Operation("LogOut", &YIM::LogOut)
      .Operation("GetUserName", &YIM::GetUserName)
      .Operation("Pause", &YIM::Pause)
      .Operation("EnterTalkChannel", &YIM::EnterTalkChannel)
      .Operation("LeaveAllChannel", &YIM::LeaveAllChannel)
      .Operation("PauseChannel", &YIM::PauseChannel)
      .Operation("ResumeChannel", &YIM::ResumeChannel)
      .Operation("SpeakerOn", &YIM::SpeakerOn)
      .Operation("MicrophoneOn", &YIM::MicrophoneOn)
      .Operation("SetSpeakerStatus", &YIM::SetSpeakerStatus)
      .Operation("SetMicrophoneStatus", &YIM::SetMicrophoneStatus)
      .Operation("SetTalkVolume", &YIM::SetTalkVolume)
      .Operation("GetTalkVolume", &YIM::GetTalkVolume)
      .Operation("IsInTalkChannel", &YIM::IsInTalkChannel)
      .Operation("SetIsInChannel", &YIM::SetIsInChannel)
      .Operation("CheckIfNeedEnterTalkChannel", &YIM::CheckIfNeedEnterTalkChannel)
      .Operation("SetRealtimeVoiceOn", &YIM::SetRealtimeVoiceOn);
});
