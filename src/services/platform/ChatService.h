// What the chat needs of a messaging service. Requests answer at once with a code; what comes of them the listener
// hears later, on the main thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Services have more codes of their own.
enum class ChatCode { Failed = -1, Success = 0, AlreadyLoggedIn = 7 };
std::string NameOf(ChatCode code);

enum class ChatType { Private = 1, Room = 2 };
enum class ChatBody { Text = 1, Custom = 2, Voice = 5 };

struct ChatMessage {
  uint64_t requestId = 0;
  std::string sender, receiver;  // the receiver is a user or a room
  ChatType chatType = ChatType::Private;
  ChatBody body = ChatBody::Text;
  std::string text;        // what a voice message says, if that is known; any bytes in a custom one
  int64_t createTime = 0;  // seconds since 1970
  int duration = 0;        // seconds of a voice message
  bool isRead = false;
};
struct ChatContact {
  std::string user;
  int64_t createTime = 0;  // of the last message
};
struct ChatUserInfo {
  std::string name;
};
struct ChatNeighbour {
  std::string user;
  float distance = 0;  // kilometres
};
// Until when somebody may not speak in a room, or nobody may.
struct ChatSilence {
  std::string room;
  bool isWholeRoom = false;
  int reason = 0;
  int64_t endTime = 0;
};

struct ChatListener {
  virtual ~ChatListener() = default;
  virtual void OnLogin(ChatCode code, const std::string& userId) = 0;
  virtual void OnLogout() = 0;

  virtual void OnSendMessageStatus(uint64_t requestId, ChatCode code) = 0;
  virtual void OnRecvMessage(const ChatMessage& message) = 0;
  // Recorded, and on its way.
  virtual void OnStartSendAudioMessage(uint64_t requestId, ChatCode code, const std::string& path, int duration) = 0;
  virtual void OnSendAudioMessageStatus(uint64_t requestId, ChatCode code) = 0;
  virtual void OnStopAudioSpeechStatus(ChatCode code, uint64_t requestId) = 0;
  virtual void OnQueryHistoryMessage(ChatCode code, const std::string& targetId,
                                     const std::vector<ChatMessage>& messages) = 0;
  virtual void OnGetForbiddenSpeakInfo(ChatCode code, const std::vector<ChatSilence>& silences) = 0;
  virtual void OnBlockUser(ChatCode code, const std::string& userId, bool block) = 0;
  virtual void OnGetBlockUsers(ChatCode code, const std::vector<std::string>& userIds) = 0;

  virtual void OnJoinRoom(ChatCode code, const std::string& roomId) = 0;
  virtual void OnLeaveRoom(ChatCode code, const std::string& roomId) = 0;
  virtual void OnUserJoinChatRoom(const std::string& roomId, const std::string& userId) = 0;
  virtual void OnUserLeaveChatRoom(const std::string& roomId, const std::string& userId) = 0;

  virtual void OnPlayCompletion(ChatCode code, const std::string& path) = 0;
  virtual void OnDownload(ChatCode code, const ChatMessage& message, const std::string& savePath) = 0;

  virtual void OnGetContact(const std::vector<ChatContact>& contacts) = 0;
  virtual void OnGetUserInfo(ChatCode code, const std::string& userId, const std::optional<ChatUserInfo>& info) = 0;
  virtual void OnQueryUserStatus(ChatCode code, const std::string& userId, bool isOnline) = 0;
  virtual void OnUpdateLocation(ChatCode code) = 0;
  virtual void OnGetNearbyObjects(ChatCode code, const std::vector<ChatNeighbour>& neighbours) = 0;
};

class ChatService {
 public:
  virtual ~ChatService() = default;
  ChatListener* listener = nullptr;

  virtual ChatCode Init(const std::string& key, const std::string& secret) = 0;
  virtual ChatCode Login(const std::string& userId, const std::string& password, const std::string& token) = 0;
  virtual ChatCode Logout() = 0;
  // The whole application, not a race.
  virtual void Pause(bool pause) = 0;
  virtual std::string AudioCacheFolder() = 0;

  virtual ChatCode JoinRoom(const std::string& roomId) = 0;
  virtual void LeaveRoom(const std::string& roomId) = 0;
  virtual void SendText(const std::string& receiver, ChatType type, const std::string& text) = 0;

  virtual ChatCode StartRecording(const std::string& receiver, ChatType type) = 0;
  virtual ChatCode SendRecording() = 0;
  virtual void CancelRecording() = 0;
  virtual ChatCode Download(uint64_t requestId, const std::string& savePath) = 0;
  virtual void Play(const std::string& path) = 0;
  virtual ChatCode StopPlaying() = 0;

  // Private messages: the newest ones with a user; with anybody, those from before a time in seconds since 1970.
  virtual void QueryHistory(const std::string& userId, int count) = 0;
  virtual void DeleteHistory(uint64_t before) = 0;
  virtual void SetMessageRead(uint64_t messageId, bool isRead) = 0;
  virtual void QueryContacts() = 0;

  virtual void SetUserInfo(const ChatUserInfo& info) = 0;
  virtual void GetUserInfo(const std::string& userId) = 0;
  virtual void BlockUser(const std::string& userId, bool block) = 0;
  virtual void GetBlockUsers() = 0;
  virtual void GetLocation() = 0;
  virtual void GetNearbyObjects(int count) = 0;
};
