/*
 * Plays a messaging service inside the program, with one partner, "echo", who repeats what he
 * gets. Requests change the state at once and pass their results to Answer, which posts them to
 * the listener for later. The session holds the user, his rooms, a recording and what is playing,
 * and ends with Logout; messages, blocked users and user infos lie outside it and outlast it. Text
 * and voice share one path: Send checks and keeps the message, the status is posted, then Echo
 * posts the repeat.
 */
#include "platform/LocalChat.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/Bytes.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Time.h"

using namespace engine;

static constexpr char kPartner[] = "echo";
static constexpr size_t kMostMessages = 1000;
static constexpr int kVoiceSeconds = 1;

LocalChat& LocalChat::Instance() {
  static auto* chat = new LocalChat;  // never destroyed, because its listeners may live until the very end
  return *chat;
}

void LocalChat::Answer(std::function<void(ChatListener&)> call) {
  // The weak pointer ties an answer to the session it was asked in: after a logout it is dropped,
  // even if somebody has logged in again. A request without a session gets no answer at all, since
  // an empty pointer counts as expired. The listener is read only on delivery.
  frame::Post([this, session = std::weak_ptr(session_), call = std::move(call)] {
    if (!session.expired() && listener) call(*listener);
  });
}

// ---- being there ----

ChatCode LocalChat::Login(const std::string& userId, const std::string&, const std::string&) {
  if (session_) return ChatCode::AlreadyLoggedIn;
  session_ = std::make_shared<Session>();
  session_->user = userId;
  Answer([userId](ChatListener& to) { to.OnLogin(ChatCode::Success, userId); });
  return ChatCode::Success;
}

ChatCode LocalChat::Logout() {
  if (!session_) return ChatCode::Success;
  session_.reset();
  // Posted directly, because Answer would drop it now that the session is gone.
  frame::Post([this] {
    if (listener) listener->OnLogout();
  });
  return ChatCode::Success;
}

std::string LocalChat::AudioCacheFolder() { return files::PersistentFolder() + "/im_audio/"; }

ChatCode LocalChat::JoinRoom(const std::string& roomId) {
  if (!session_) return ChatCode::Failed;
  session_->rooms.insert(roomId);
  Answer([roomId](ChatListener& to) { to.OnJoinRoom(ChatCode::Success, roomId); });
  return ChatCode::Success;
}
void LocalChat::LeaveRoom(const std::string& roomId) {
  if (!session_) return;
  // erase returns how many it removed, so leaving a room that was not joined fails.
  ChatCode code = session_->rooms.erase(roomId) ? ChatCode::Success : ChatCode::Failed;
  Answer([=](ChatListener& to) { to.OnLeaveRoom(code, roomId); });
}

// ---- messages ----

ChatMessage& LocalChat::Keep(ChatMessage message) {
  auto now = std::chrono::system_clock::now().time_since_epoch();
  message.createTime = std::chrono::duration_cast<std::chrono::seconds>(now).count();
  message.requestId = ++lastId_;
  // Makes room before adding, so there are at most 1000 messages, the oldest first. The order
  // matters: QueryHistory and QueryContacts rely on it.
  if (messages_.size() == kMostMessages) messages_.erase(messages_.begin());
  return messages_.emplace_back(std::move(message));
}

bool LocalChat::Send(ChatMessage& message) {
  // The caller must have checked that there is a session. A refused message is not kept, and its
  // id stays 0.
  if (message.chatType == ChatType::Room && !session_->rooms.contains(message.receiver)) return false;
  message.sender = session_->user;
  // Hands the new id and time back to the caller, who needs them for the status.
  message = Keep(message);
  return true;
}

// The partner "echo" is in every room and repeats each message.
void LocalChat::Echo(ChatMessage message) {
  if (message.chatType == ChatType::Private) {
    if (message.receiver != kPartner) return;
    // In a private chat the repeat goes back to the sender; in a room the receiver stays the room.
    message.receiver = message.sender;
  }
  message.sender = kPartner;
  Answer([this, message](ChatListener& to) {
    // Checked on delivery, so a block also stops repeats that are already waiting. Only a
    // delivered repeat gets an id and enters the history.
    if (blocked_.contains(kPartner)) return;
    // A copy, because the listener may send or delete messages while it handles this one.
    ChatMessage received = Keep(message);
    to.OnRecvMessage(received);
  });
}

void LocalChat::SendText(const std::string& receiver, ChatType type, const std::string& text) {
  if (!session_) return;
  ChatMessage message{.receiver = receiver, .chatType = type, .text = text};
  bool sent = Send(message);
  Answer([id = message.requestId, sent](ChatListener& to) {
    to.OnSendMessageStatus(id, sent ? ChatCode::Success : ChatCode::Failed);
  });
  if (sent) Echo(message);
}

void LocalChat::QueryHistory(const std::string& userId, int count) {
  std::vector<ChatMessage> found;
  for (const ChatMessage& message : messages_)
    if (IsWith(message, userId)) found.push_back(message);
  // Drops from the front to keep the newest: of 5 found with a count of 2, the first 3 go.
  if (found.size() > static_cast<size_t>(count)) found.erase(found.begin(), found.end() - count);
  Answer([=](ChatListener& to) { to.OnQueryHistoryMessage(ChatCode::Success, userId, found); });
}

bool LocalChat::IsWith(const ChatMessage& message, const std::string& userId) const {
  // Messages outlast a session, so those of other users of this program must be told apart here.
  if (!session_ || message.chatType != ChatType::Private) return false;
  const std::string& me = session_->user;
  return (message.sender == me && message.receiver == userId) || (message.sender == userId && message.receiver == me);
}

void LocalChat::DeleteHistory(uint64_t before) {
  std::erase_if(messages_, [before](const ChatMessage& message) {
    return message.chatType == ChatType::Private && static_cast<uint64_t>(message.createTime) < before;
  });
}
void LocalChat::SetMessageRead(uint64_t messageId, bool isRead) {
  for (ChatMessage& message : messages_)
    if (message.requestId == messageId) message.isRead = isRead;
}

void LocalChat::QueryContacts() {
  std::vector<ChatContact> contacts;  // the last partner comes first
  // Going backwards, the first message met with a partner is the newest, so its time is the
  // contact's. With messages at 100 and 101, the contact gets 101.
  for (auto message = messages_.rbegin(); message != messages_.rend(); ++message) {
    const std::string& other = session_ && message->sender == session_->user ? message->receiver : message->sender;
    bool isKnown = std::ranges::find(contacts, other, &ChatContact::user) != contacts.end();
    if (!isKnown && IsWith(*message, other)) contacts.push_back({other, message->createTime});
  }
  Answer([contacts](ChatListener& to) { to.OnGetContact(contacts); });
}

// ---- voice messages: each one is a second of silence ----

static bool WriteSilence(const std::string& path) {
  constexpr uint32_t kRate = 8000, kBytes = kRate * kVoiceSeconds;
  ByteWriter file;
  file.WriteBytes(AsBytes("RIFF"));
  // Counts what follows this field: 36 bytes of header and 8000 samples. The whole file has 8044.
  file.Write<uint32_t>(36 + kBytes);
  file.WriteBytes(AsBytes("WAVEfmt "));
  file.Write<uint32_t>(16);     // bytes of this part
  file.Write<uint16_t>(1);      // plain samples
  file.Write<uint16_t>(1);      // of one channel
  file.Write<uint32_t>(kRate);  // samples, then bytes a second
  file.Write<uint32_t>(kRate);
  file.Write<uint16_t>(1);  // bytes, then bits of a sample
  file.Write<uint16_t>(8);
  file.WriteBytes(AsBytes("data"));
  file.Write<uint32_t>(kBytes);
  // Samples of 8 bits are unsigned, so silence is the middle value, 128, and not 0.
  file.WriteBytes(Bytes(kBytes, 128));
  return files::Write(path, file.Written());
}

ChatCode LocalChat::StartRecording(const std::string& receiver, ChatType type) {
  if (!session_) return ChatCode::Failed;
  session_->recording = {.receiver = receiver, .chatType = type, .body = ChatBody::Voice, .duration = kVoiceSeconds};
  return ChatCode::Success;
}
void LocalChat::CancelRecording() {
  if (session_) session_->recording.reset();
}

ChatCode LocalChat::SendRecording() {
  if (!session_ || !session_->recording) return ChatCode::Failed;
  ChatMessage message = std::move(*session_->recording);
  // Moving the message out leaves the optional filled; without the reset, a second call would send
  // an emptied recording.
  session_->recording.reset();
  bool sent = Send(message);
  std::string path = AudioCacheFolder() + "sent" + std::to_string(message.requestId) + ".wav";
  // The file is written only for a message that was sent. The return value just says that there
  // was a recording; other failures reach the listener.
  ChatCode code = sent && WriteSilence(path) ? ChatCode::Success : ChatCode::Failed;
  Answer([=, id = message.requestId](ChatListener& to) {
    to.OnStartSendAudioMessage(id, code, path, kVoiceSeconds);
    to.OnSendAudioMessageStatus(id, code);
  });
  if (sent) Echo(message);
  return ChatCode::Success;
}

ChatCode LocalChat::Download(uint64_t requestId, const std::string& savePath) {
  auto message = std::ranges::find(messages_, requestId, &ChatMessage::requestId);
  if (message == messages_.end() || message->body != ChatBody::Voice) return ChatCode::Failed;
  ChatCode code = WriteSilence(savePath) ? ChatCode::Success : ChatCode::Failed;
  // Takes a copy of the message, which may have left the history by the time of the answer.
  Answer([code, message = *message, savePath](ChatListener& to) { to.OnDownload(code, message, savePath); });
  return ChatCode::Success;
}

void LocalChat::Play(const std::string& path) {
  if (!session_) return;
  // A new pointer each time, even for the same path: the old one expires, and the earlier playback
  // ends without a completion. StopPlaying and Logout work the same way.
  session_->playing = std::make_shared<std::string>(path);
  if (files::Exists(path)) return PlayOn(session_->playing, Time::unscaledTime + kVoiceSeconds);
  Answer([path](ChatListener& to) { to.OnPlayCompletion(ChatCode::Failed, path); });
}
void LocalChat::PlayOn(std::weak_ptr<std::string> path, float end) {
  Answer([=, this](ChatListener& to) {
    if (path.expired()) return;
    // Posts itself again until the time is reached, on the unscaled clock, so a changed game speed
    // does not matter.
    if (Time::unscaledTime < end) return PlayOn(path, end);
    // The locked pointer keeps the path alive during the call, even if the listener starts to play
    // something else.
    to.OnPlayCompletion(ChatCode::Success, *path.lock());
  });
}
ChatCode LocalChat::StopPlaying() {
  if (session_) session_->playing.reset();
  return ChatCode::Success;
}

// ---- people ----

void LocalChat::SetUserInfo(const ChatUserInfo& info) {
  if (session_) people_[session_->user] = info;
}
void LocalChat::GetUserInfo(const std::string& userId) {
  auto found = people_.find(userId);
  std::optional<ChatUserInfo> info;
  if (found != people_.end()) info = found->second;
  // An unknown user is no failure: the code is Success and the info is empty.
  Answer([=](ChatListener& to) { to.OnGetUserInfo(ChatCode::Success, userId, info); });
}

void LocalChat::BlockUser(const std::string& userId, bool block) {
  if (block)
    blocked_.insert(userId);
  else
    blocked_.erase(userId);
  Answer([=](ChatListener& to) { to.OnBlockUser(ChatCode::Success, userId, block); });
}
void LocalChat::GetBlockUsers() {
  Answer([users = std::vector(blocked_.begin(), blocked_.end())](ChatListener& to) {
    to.OnGetBlockUsers(ChatCode::Success, users);
  });
}

void LocalChat::GetLocation() {
  Answer([](ChatListener& to) { to.OnUpdateLocation(ChatCode::Success); });
}
void LocalChat::GetNearbyObjects(int) {
  Answer([](ChatListener& to) { to.OnGetNearbyObjects(ChatCode::Success, {{kPartner, 0}}); });
}
