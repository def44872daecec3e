/*
 * Acts out joining and leaving for a voice service without sound; each outcome is posted to the
 * frame queue as a text event, and Init must come first because it creates the session that
 * joining, leaving and pending events need.
 */
#include "platform/LocalVoice.h"

#include <utility>

#include "core/TextFormat.h"
#include "engine/Frame.h"

void LocalVoice::Tell(Event event, int error, const std::string& channel, const std::string& user) {
  std::string text = Format("{0},{1},{2},{3}", static_cast<int>(event), error, channel, user);
  engine::frame::Post([this, session = std::weak_ptr(session_), text] {
    if (!session.expired() && onEvent) onEvent(text);
  });
}

ChatCode LocalVoice::Init(const std::string&, const std::string&) {
  if (!session_) session_ = std::make_shared<Session>();
  Tell(Ready, 0, "", "");
  return ChatCode::Success;
}

ChatCode LocalVoice::JoinChannel(const std::string& userId, const std::string& channelId) {
  if (!session_) return ChatCode::Failed;
  // Success only means that a session exists; the event tells whether the join worked.
  if (userId.empty() || channelId.empty()) {
    Tell(NotJoined, -1, channelId, "");
  } else {
    session_->channel = channelId;
    Tell(Joined, 0, channelId, userId);
  }
  return ChatCode::Success;
}

void LocalVoice::LeaveAllChannels() {
  if (!session_ || std::exchange(session_->channel, "").empty()) return;
  Tell(LeftAll, 0, "", "");
}
