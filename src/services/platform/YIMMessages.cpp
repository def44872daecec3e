// Written and voice messages: turns the service's answers into calls of the scripts. Failures only get a line in the
// log.
#include <cctype>

#include "core/DateTime.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Text.h"
#include "engine/Types.h"
#include "platform/YIM.h"
#include "scripting/LuaUtil.h"

using namespace engine;

template <class... Args>
static void Tell(std::string_view function, const Args&... args) {
  LuaSystem::LuaUtil::CallMethod("IMManager", function, args...);
}
template <class T>
static Value ListOf(const std::vector<T>& items) {
  return ValueTraits<std::vector<T>>::To(items);
}
static ChatType TypeFor(bool isPrivate) { return isPrivate ? ChatType::Private : ChatType::Room; }
// False after a failure, which it logs.
static bool Succeeded(ChatCode code, std::string_view failure) {
  if (code != ChatCode::Success) console::Error(std::string(failure) + NameOf(code));
  return code == ChatCode::Success;
}

// Year to second, without leading zeros or separators, as the scripts expect it.
static std::string TimeText(const DateTime& time) {
  return Format("{0}{1}{2}{3}{4}{5}", time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute(), time.Second());
}
static std::string TimeText(int64_t unixSeconds) { return TimeText(DateTime::FromUnixSeconds(unixSeconds)); }

// ---- rooms ----

void YIM::JoinChatRoom(const std::string& roomId) {
  console::Info("call join " + roomId + "chat room: " + NameOf(chat_.JoinRoom(roomId)));
}
void YIM::OnJoinRoom(ChatCode code, const std::string& roomId) {
  std::string line = "on join " + roomId + "chat room: " + NameOf(code);
  if (code != ChatCode::Success) return console::Error(line);
  console::Info(line);
  Tell("OnJoinRoomSuccess", roomId);
}
void YIM::OnLeaveRoom(ChatCode code, const std::string& roomId) {
  std::string line = "on leave " + roomId + " chat room: " + NameOf(code);
  if (code != ChatCode::Success) return console::Error(line);
  console::Info(line);
  Tell("OnLeaveRoomSuccess", roomId);
}
void YIM::OnUserJoinChatRoom(const std::string& roomId, const std::string& userId) {
  console::Info(userId + " join " + roomId + "chat room");
}
void YIM::OnUserLeaveChatRoom(const std::string& roomId, const std::string& userId) {
  console::Info(userId + " leave " + roomId + "chat room");
}
void YIM::OnGetForbiddenSpeakInfo(ChatCode code, const std::vector<ChatSilence>& silences) {
  console::Info(Format("OnGetForbiddenSpeakInfo:{0},{1}", NameOf(code), silences.size()));
  for (const ChatSilence& silence : silences)
    console::Info(Format("jinyan:{0},{1},{2},{3}", silence.room, silence.isWholeRoom, silence.reason, silence.endTime));
}

// ---- messages ----

void YIM::SendChatMsg(const std::string& receiverId, bool isPrivate, const std::string& text, bool) {
  chat_.SendText(receiverId, TypeFor(isPrivate), text);
}
void YIM::OnSendMessageStatus(uint64_t requestId, ChatCode code) {
  Succeeded(code, Format("OnSendMessageStatus request:{0}errorcode:", requestId));
}

void YIM::OnRecvMessage(const ChatMessage& message) {
  bool isPrivate = message.chatType == ChatType::Private;
  switch (message.body) {
    case ChatBody::Text:
      return Tell("OnRecvChatMessage", message.sender, TimeText(message.createTime), message.text, message.receiver,
                  isPrivate, message.requestId);
    case ChatBody::Custom:
      return console::Info("OnRecvMessage custom:" + StringUtils::ToBase64(message.text) + " send:" + message.sender +
                           "recv:" + message.receiver);
    case ChatBody::Voice: {
      std::string path = VoiceFileFor(message);
      console::Info("download ret:" + NameOf(chat_.Download(message.requestId, path)));
      return Tell("OnRecvAudioMessage", message.sender, TimeText(message.createTime), path, message.duration,
                  message.text, message.receiver, isPrivate, message.requestId, message.isRead);
    }
  }
}

void YIM::OnQueryHistoryMessage(ChatCode code, const std::string& targetId, const std::vector<ChatMessage>& messages) {
  if (Succeeded(code, "OnQueryHistoryMessage request fail:")) Tell("OnGetRecentHistory", targetId, ListOf(messages));
}
// Deletes all messages up to now.
void YIM::DeleteHistory() { chat_.DeleteHistory(static_cast<uint64_t>(DateTime::Now().ToUnixSeconds())); }

// ---- voice messages ----

// Removes everything from the sender's name that could lead to another folder, because senders choose their names.
std::string YIM::VoiceFileFor(const ChatMessage& message) {
  std::string name = message.sender;
  for (char& c : name)
    if (!std::isalnum(static_cast<unsigned char>(c)) && c != '-') c = '_';
  std::string path = saveDir_ + name + TimeText(DateTime::Now());
  // Without leading zeros, different times can have the same digits, so a number is added if the name was used.
  if (!voiceFiles_.insert(path).second) path += "_" + std::to_string(message.requestId);
  return path + ".wav";
}

void YIM::OnDownload(ChatCode code, const ChatMessage&, const std::string& savePath) {
  if (!Succeeded(code, "download audio failed :")) return;
  console::Info("download success :" + savePath);
  Tell("OnAudioMessageAvailable", savePath);
}

void YIM::StartRecordVoice(const std::string& receiverId, bool isPrivate) {
  console::Info("SendOnlyAudioMessage:" + NameOf(chat_.StartRecording(receiverId, TypeFor(isPrivate))));
}
void YIM::SendVoiceMsg() { console::Info("StopAudioMessage:" + NameOf(chat_.SendRecording())); }
void YIM::OnStartSendAudioMessage(uint64_t, ChatCode code, const std::string& path, int duration) {
  if (!Succeeded(code, "OnStartSendAudioMessage errorcode:")) return;
  Tell("OnShowMyAudioMessage", path, duration);
  console::Info("OnStartSendAudioMessage path:" + path);
}
void YIM::OnSendAudioMessageStatus(uint64_t requestId, ChatCode code) {
  Succeeded(code, Format("OnSendAudioMessageStatus request:{0}errorcode:", requestId));
}
void YIM::OnStopAudioSpeechStatus(ChatCode code, uint64_t requestId) {
  console::Info(Format("OnStopAudioSpeechStatus request:{0}errorcode:{1}", requestId, NameOf(code)));
}

void YIM::StopPlayAudio() { console::Info("stop play:" + NameOf(chat_.StopPlaying())); }
void YIM::OnPlayCompletion(ChatCode code, const std::string& path) {
  if (code != ChatCode::Success) return;
  Tell("OnFinishAudioPlay");
  console::Info("play audio done errorcode:" + NameOf(code) + " path:" + path);
}

// ---- people ----

void YIM::OnGetContact(const std::vector<ChatContact>& contacts) {
  console::Info(Format("contactLists.Count：{0}", contacts.size()));
  std::vector<std::string> times;
  for (const ChatContact& contact : contacts) times.push_back(TimeText(contact.createTime));
  Tell("OnGetRecentContact", ListOf(contacts), ListOf(times));
}

void YIM::OnBlockUser(ChatCode code, const std::string& userId, bool block) {
  if (Succeeded(code, "OnBlockUser failed :")) Tell("OnBlockUser", userId, block);
}
void YIM::OnGetBlockUsers(ChatCode code, const std::vector<std::string>& userIds) {
  if (Succeeded(code, "OnGetBlockUsers failed :")) Tell("OnGetAllBlockUserList", ListOf(userIds));
}

void YIM::GetUserInfo(const std::string& userId, Function callback) {
  chat_.GetUserInfo(userId);
  if (callback) getUserInfoCallFunc_.push_back(std::move(callback));
}
void YIM::OnGetUserInfo(ChatCode, const std::string& userId, const std::optional<ChatUserInfo>& info) {
  console::Info("OnGetUserInfo userID" + userId + ", serverAreaID:" + Value(!info).ToText());
  getUserInfoCallFunc_.clear();
}
void YIM::OnQueryUserStatus(ChatCode code, const std::string& userId, bool isOnline) {
  console::Info("OnQueryUserStatus code:" + NameOf(code) + " userID: " + userId +
                " status:" + (isOnline ? "online" : "offline"));
}

// The player's position is not logged.
void YIM::OnUpdateLocation(ChatCode code) {
  Log::LogInfo("----------------->OnUpdateLocation {0}", NameOf(code));
  chat_.GetNearbyObjects(50);
}
void YIM::OnGetNearbyObjects(ChatCode, const std::vector<ChatNeighbour>& neighbours) {
  Log::LogInfo("----------------->OnGetNearbyObjects{0}", neighbours.size());
  Tell("OnGetNearbyObjects", ListOf(neighbours));
}

void YIM::OnSetTestTmp(Text* label, int mode) {
  if (label) label->wrap = mode != 0;
}

static const Description kChatTypes(
    [] {
      Describe<YIM>()
          .Operation("JoinChatRoom", &YIM::JoinChatRoom)
          .Operation("LeaveChatRoom", &YIM::LeaveChatRoom)
          .Operation("SendChatMsg", &YIM::SendChatMsg)
          .Operation("StartRecordVoice", &YIM::StartRecordVoice)
          .Operation("SendVoiceMsg", &YIM::SendVoiceMsg)
          .Operation("CancelVoiceMsg", &YIM::CancelVoiceMsg)
          .Operation("StartPlayAudio", &YIM::StartPlayAudio)
          .Operation("StopPlayAudio", &YIM::StopPlayAudio)
          .Operation("GetRecentHistory", &YIM::GetRecentHistory)
          .Operation("DeleteHistory", &YIM::DeleteHistory)
          .Operation("SetMessageRead", &YIM::SetMessageRead)
          .Operation("GetRecentContact", &YIM::GetRecentContact)
          .Operation("SetUserInfo", &YIM::SetUserInfo)
          .Operation("GetUserInfo", &YIM::GetUserInfo)
          .Operation("GetAllBlockUsers", &YIM::GetAllBlockUsers)
          .Operation("BlockUser", &YIM::BlockUser)
          .Operation("GetNearbyUser", &YIM::GetNearbyUser)
          .Operation("GetNearbyList", &YIM::GetNearbyList)
          .Operation("OnSetTestTmp", &YIM::OnSetTestTmp);
    },
    true);
