// Chat and voice between players, for the game and its scripts. Answers of both services go to the script module
// "IMManager".
#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/Value.h"
#include "platform/ChatService.h"

namespace engine {
class RawImage;
class Text;
}  // namespace engine
class CodeScanner;

class YIM : public ChatListener {
 public:
  YIM();  // uses the local chat
  explicit YIM(ChatService& chat) : chat_(chat) {}
  ~YIM() override;

  bool InitYIM();
  // Tries three times, with pauses.
  void Login(const std::string& userId, const std::string& token);
  void LogOut();
  // Empty until the first login. A logout does not clear it.
  const std::string& GetUserName() const { return yimID_; }
  void Pause(bool isPause) { chat_.Pause(isPause); }

  // ---- talking ----
  void EnterTalkChannel(const std::string& channelId);
  void LeaveAllChannel();
  void PauseChannel();
  void ResumeChannel();
  bool SpeakerOn() const;
  bool MicrophoneOn() const;
  // The microphone can only be on together with the speaker, and is switched with it.
  void SetSpeakerStatus(bool isOn);
  void SetMicrophoneStatus(bool isOn);
  void SetTalkVolume(uint32_t volume);
  int GetTalkVolume() const;
  bool IsInTalkChannel() const { return isInTalkChannel_; }
  void SetIsInChannel(bool value) { isInTalkChannel_ = value; }
  void CheckIfNeedEnterTalkChannel();
  void SetRealtimeVoiceOn(bool) {}

  // ---- writing ----
  void JoinChatRoom(const std::string& roomId);
  void LeaveChatRoom(const std::string& roomId) { chat_.LeaveRoom(roomId); }
  void SendChatMsg(const std::string& receiverId, bool isPrivate, const std::string& text, bool hasEmoji);
  void StartRecordVoice(const std::string& receiverId, bool isPrivate);
  void SendVoiceMsg();
  void CancelVoiceMsg() { chat_.CancelRecording(); }
  void StartPlayAudio(const std::string& path) { chat_.Play(path); }
  void StopPlayAudio();
  void GetRecentHistory(const std::string& targetId) { chat_.QueryHistory(targetId, 50); }
  void DeleteHistory();
  void SetMessageRead(uint64_t messageId, bool isRead) { chat_.SetMessageRead(messageId, isRead); }
  void GetRecentContact() { chat_.QueryContacts(); }
  void SetUserInfo(const std::string& displayName) { chat_.SetUserInfo({displayName}); }
  // Nothing ever calls this function; it is only kept until the answer.
  void GetUserInfo(const std::string& userId, engine::Function callback);
  void GetAllBlockUsers() { chat_.GetBlockUsers(); }
  void BlockUser(const std::string& userId, bool block) { chat_.BlockUser(userId, block); }
  void GetNearbyUser() { chat_.GetLocation(); }
  void GetNearbyList() {}
  // For testing long messages: in mode 0 they run on beyond the label, in all others they wrap.
  void OnSetTestTmp(engine::Text* label, int mode);

  // ---- square codes ----
  // Pixels for a texture of that size; empty when the text is too long.
  std::shared_ptr<engine::List> GenQRCodeFromID(const std::string& text, int width, int height) const;
  void InitScanCamera(engine::RawImage* image);
  // Call it every frame while the camera is open.
  void StartScanner();
  void CloseScanCam();

  // ---- what the chat answers ----
  void OnLogin(ChatCode code, const std::string& userId) override;
  void OnLogout() override;
  void OnSendMessageStatus(uint64_t requestId, ChatCode code) override;
  void OnRecvMessage(const ChatMessage& message) override;
  void OnStartSendAudioMessage(uint64_t requestId, ChatCode code, const std::string& path, int duration) override;
  void OnSendAudioMessageStatus(uint64_t requestId, ChatCode code) override;
  void OnStopAudioSpeechStatus(ChatCode code, uint64_t requestId) override;
  void OnQueryHistoryMessage(ChatCode code, const std::string& targetId,
                             const std::vector<ChatMessage>& messages) override;
  void OnGetForbiddenSpeakInfo(ChatCode code, const std::vector<ChatSilence>& silences) override;
  void OnBlockUser(ChatCode code, const std::string& userId, bool block) override;
  void OnGetBlockUsers(ChatCode code, const std::vector<std::string>& userIds) override;
  void OnJoinRoom(ChatCode code, const std::string& roomId) override;
  void OnLeaveRoom(ChatCode code, const std::string& roomId) override;
  void OnUserJoinChatRoom(const std::string& roomId, const std::string& userId) override;
  void OnUserLeaveChatRoom(const std::string& roomId, const std::string& userId) override;
  void OnPlayCompletion(ChatCode code, const std::string& path) override;
  void OnDownload(ChatCode code, const ChatMessage& message, const std::string& savePath) override;
  void OnGetContact(const std::vector<ChatContact>& contacts) override;
  void OnGetUserInfo(ChatCode code, const std::string& userId, const std::optional<ChatUserInfo>& info) override;
  void OnQueryUserStatus(ChatCode code, const std::string& userId, bool isOnline) override;
  void OnUpdateLocation(ChatCode code) override;
  void OnGetNearbyObjects(ChatCode code, const std::vector<ChatNeighbour>& neighbours) override;

 private:
  // One call of Login, with all its attempts.
  struct LoginSeries {
    std::string token;
    int failed = 0;
  };
  void TryLogin(const std::string& userId);
  void TryLoginLater(const std::string& userId);
  engine::Routine LoginAfterPause(std::weak_ptr<LoginSeries> series, std::string userId);
  void OnLoggedIn(const std::string& userId);
  std::string VoiceFileFor(const ChatMessage& message);
  void OnCodeRead(const std::string& text);

  ChatService& chat_;
  std::string yimID_, saveDir_;
  std::shared_ptr<LoginSeries> login_;
  std::vector<engine::Function> getUserInfoCallFunc_;
  bool isInTalkChannel_ = false;
  std::set<std::string> voiceFiles_;  // names that messages have used so far

  std::shared_ptr<CodeScanner> scanner_;
  engine::Ref<engine::RawImage> scanImage_;
  double restartTime_ = 0;  // time of the next scan; 0: none is planned
};
