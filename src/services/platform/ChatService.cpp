/*
 * Makes the chat types known to scripts and lets a script call the handlers of a ChatListener as a
 * chat service would. The data types get constructors and fields, so a script can build the
 * messages, contacts and other records that it passes in. The handlers are then bound in three
 * ways: directly, through a small function that drops what the listener does not take, or to a
 * function that does nothing.
 */
#include "platform/ChatService.h"

#include "engine/Types.h"

using namespace engine;

std::string NameOf(ChatCode code) {
  switch (code) {
    case ChatCode::Failed: return "Failed";
    case ChatCode::Success: return "Success";
    case ChatCode::AlreadyLoggedIn: return "AlreadyLoggedIn";
  }
  // A code that has no case above still gets a readable name: its decimal number. There is no
  // default label, so a compiler can warn when a new enumerator is left out.
  return std::to_string(static_cast<int>(code));
}

static void DescribeChatService() {
  using L = ChatListener;
  Describe<ChatMessage>("ChatMessage")
      .Constructor<>()
      .Field("requestId", &ChatMessage::requestId)
      .Field("sender", &ChatMessage::sender)
      .Field("receiver", &ChatMessage::receiver)
      .Field("chatType", &ChatMessage::chatType)
      .Field("body", &ChatMessage::body)
      .Field("text", &ChatMessage::text)
      .Field("createTime", &ChatMessage::createTime)
      .Field("duration", &ChatMessage::duration)
      .Field("isRead", &ChatMessage::isRead);
  Describe<ChatContact>("ChatContact")
      .Constructor<>()
      .Field("user", &ChatContact::user)
      .Field("createTime", &ChatContact::createTime);
  Describe<ChatUserInfo>("ChatUserInfo").Constructor<>().Field("name", &ChatUserInfo::name);
  Describe<ChatNeighbour>("ChatNeighbour")
      .Constructor<>()
      .Field("user", &ChatNeighbour::user)
      .Field("distance", &ChatNeighbour::distance);
  Describe<ChatSilence>("ChatSilence")
      .Constructor<>()
      .Field("room", &ChatSilence::room)
      .Field("isWholeRoom", &ChatSilence::isWholeRoom)
      .Field("reason", &ChatSilence::reason)
      .Field("endTime", &ChatSilence::endTime);
  // Scripts can play the service, too. It tells more than the game wants to know.
  Describe<L> listener("ChatListener");
  // A handler is bound directly where the script's arguments match its own. Elsewhere a trailing
  // Arguments parameter takes up the extra ones, and an unnamed Value stands for one in the middle
  // that is not passed on. The plus sign turns each lambda into a plain function pointer, so none
  // of them may capture anything. Mind the order: OnSendMessageStatus has the request id before
  // the code, OnStopAudioSpeechStatus the code before the request id.
  listener.Operation("OnLogin", &L::OnLogin)
      .Operation("OnLogout", &L::OnLogout)
      .Operation(
          "OnSendMessageStatus",
          +[](L& to, uint64_t requestId, ChatCode code, Arguments) { to.OnSendMessageStatus(requestId, code); })
      .Operation("OnRecvMessage", &L::OnRecvMessage)
      .Operation(
          "OnStartSendAudioMessage",
          +[](L& to, uint64_t requestId, ChatCode code, const Value& /*text*/, const std::string& path, int duration) {
            // The text is dropped here; the path and the duration behind it still reach the right
            // parameters.
            to.OnStartSendAudioMessage(requestId, code, path, duration);
          })
      .Operation(
          "OnSendAudioMessageStatus",
          +[](L& to, uint64_t requestId, ChatCode code, Arguments) { to.OnSendAudioMessageStatus(requestId, code); })
      .Operation(
          "OnStopAudioSpeechStatus",
          +[](L& to, ChatCode code, uint64_t requestId, Arguments) { to.OnStopAudioSpeechStatus(code, requestId); })
      .Operation(
          "OnQueryHistoryMessage",
          +[](L& to, ChatCode code, const std::string& targetId, const Value& /*remain*/,
              const std::vector<ChatMessage>& messages) { to.OnQueryHistoryMessage(code, targetId, messages); })
      .Operation("OnGetForbiddenSpeakInfo", &L::OnGetForbiddenSpeakInfo)
      .Operation("OnBlockUser", &L::OnBlockUser)
      .Operation("OnGetBlockUsers", &L::OnGetBlockUsers)
      .Operation("OnJoinRoom", &L::OnJoinRoom)
      .Operation("OnLeaveRoom", &L::OnLeaveRoom)
      .Operation("OnUserJoinChatRoom", &L::OnUserJoinChatRoom)
      .Operation("OnUserLeaveChatRoom", &L::OnUserLeaveChatRoom)
      .Operation("OnPlayCompletion", &L::OnPlayCompletion)
      .Operation("OnDownload", &L::OnDownload)
      .Operation("OnGetContact", &L::OnGetContact)
      .Operation("OnGetUserInfo", &L::OnGetUserInfo)
      .Operation("OnQueryUserStatus", &L::OnQueryUserStatus)
      .Operation(
          "OnUpdateLocation", +[](L& to, ChatCode code, Arguments) { to.OnUpdateLocation(code); })
      .Operation(
          "OnGetNearbyObjects", +[](L& to, ChatCode code, const std::vector<ChatNeighbour>& neighbours, Arguments) {
            to.OnGetNearbyObjects(code, neighbours);
          });
  // These names exist so that a script can call them with whatever arguments it has; nothing
  // reaches the listener. To make use of one, take it off this list and bind it above, so that the
  // name is not registered twice.
  for (const char* unused :
       {"OnRecvNewMessage", "OnQueryRoomHistoryMessageFromServer", "OnQuerySessionHistoryMsgFromServer",
        "OnTranslateTextComplete", "OnGetRecognizeSpeechText", "OnRecordVolume", "OnAccusationResultNotify",
        "OnUnBlockAllUser", "OnGetRoomMemberCount", "OnGetMicrophoneStatus", "OnGetDistance", "OnDownloadByUrl"})
    listener.Operation(
        unused, +[](L&, Arguments) {});
}
// Built when the program starts, before main or at the latest before this file's code is first
// used, so no other code has to call DescribeChatService.
static const Description kChatServiceTypes(&DescribeChatService);
