#include "platform/ChatService.h"

#include "engine/Types.h"

std::string NameOf(ChatCode code) {
  switch (code) {
    case ChatCode::Failed: return "Failed";
    case ChatCode::Success: return "Success";
    case ChatCode::AlreadyLoggedIn: return "AlreadyLoggedIn";
  }
  return std::to_string(static_cast<int>(code));
}

static void DescribeChatService() {
  using engine::Describe;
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
  // Scripts can play the service, too.
  Describe<L>("ChatListener")
      .Operation("OnLogin", &L::OnLogin)
      .Operation("OnLogout", &L::OnLogout)
      .Operation("OnSendMessageStatus", &L::OnSendMessageStatus)
      .Operation("OnRecvMessage", &L::OnRecvMessage)
      .Operation("OnStartSendAudioMessage", &L::OnStartSendAudioMessage)
      .Operation("OnSendAudioMessageStatus", &L::OnSendAudioMessageStatus)
      .Operation("OnStopAudioSpeechStatus", &L::OnStopAudioSpeechStatus)
      .Operation("OnQueryHistoryMessage", &L::OnQueryHistoryMessage)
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
      .Operation("OnUpdateLocation", &L::OnUpdateLocation)
      .Operation("OnGetNearbyObjects", &L::OnGetNearbyObjects)
      .Operation("OnRecvNewMessage", &L::OnRecvNewMessage)
      .Operation("OnQueryRoomHistoryMessageFromServer", &L::OnQueryRoomHistoryMessageFromServer)
      .Operation("OnQuerySessionHistoryMsgFromServer", &L::OnQuerySessionHistoryMsgFromServer)
      .Operation("OnTranslateTextComplete", &L::OnTranslateTextComplete)
      .Operation("OnGetRecognizeSpeechText", &L::OnGetRecognizeSpeechText)
      .Operation("OnRecordVolume", &L::OnRecordVolume)
      .Operation("OnAccusationResultNotify", &L::OnAccusationResultNotify)
      .Operation("OnUnBlockAllUser", &L::OnUnBlockAllUser)
      .Operation("OnGetRoomMemberCount", &L::OnGetRoomMemberCount)
      .Operation("OnGetMicrophoneStatus", &L::OnGetMicrophoneStatus)
      .Operation("OnGetDistance", &L::OnGetDistance)
      .Operation("OnDownloadByUrl", &L::OnDownloadByUrl);
}
static const engine::Description kChatServiceTypes(&DescribeChatService);
