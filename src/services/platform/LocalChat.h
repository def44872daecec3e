// A chat on this machine with a single partner: "echo" repeats what it is told. All is forgotten when the program ends.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>

#include "platform/ChatService.h"

class LocalChat : public ChatService {
 public:
  static LocalChat& Instance();

  ChatCode Init(const std::string&, const std::string&) override { return ChatCode::Success; }
  ChatCode Login(const std::string& userId, const std::string& password, const std::string& token) override;
  ChatCode Logout() override;
  void Pause(bool) override {}
  std::string AudioCacheFolder() override;

  ChatCode JoinRoom(const std::string& roomId) override;
  void LeaveRoom(const std::string& roomId) override;
  void SendText(const std::string& receiver, ChatType type, const std::string& text) override;

  ChatCode StartRecording(const std::string& receiver, ChatType type) override;
  ChatCode SendRecording() override;
  void CancelRecording() override;
  ChatCode Download(uint64_t requestId, const std::string& savePath) override;
  void Play(const std::string& path) override;
  ChatCode StopPlaying() override;

  void QueryHistory(const std::string& userId, int count) override;
  void DeleteHistory(uint64_t before) override;
  void SetMessageRead(uint64_t messageId, bool isRead) override;
  void QueryContacts() override;

  void SetUserInfo(const ChatUserInfo& info) override;
  void GetUserInfo(const std::string& userId) override;
  void BlockUser(const std::string& userId, bool block) override;
  void GetBlockUsers() override;
  void GetLocation() override;
  void GetNearbyObjects(int count) override;

 private:
  struct Session {
    std::string user;
    std::set<std::string> rooms;
    std::optional<ChatMessage> recording;
    std::shared_ptr<std::string> playing;  // the file
  };
  // Calls the listener in the next frame, unless the player has logged out by then.
  void Answer(std::function<void(ChatListener&)> call);
  // False when the player is not in the room.
  bool Send(ChatMessage& message);
  void Echo(ChatMessage message);
  // Gives the message its number and time, and stores it.
  ChatMessage& Keep(ChatMessage message);
  // Whether the message was exchanged between the player and this user.
  bool IsWith(const ChatMessage& message, const std::string& userId) const;

  void PlayOn(std::weak_ptr<std::string> path, float end);

  std::shared_ptr<Session> session_;
  std::vector<ChatMessage> messages_;
  std::set<std::string> blocked_;
  std::map<std::string, ChatUserInfo> people_;
  uint64_t lastId_ = 0;
};
