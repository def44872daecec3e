#include "platform/ChatService.h"

std::string NameOf(ChatCode code) {
  switch (code) {
    case ChatCode::Failed: return "Failed";
    case ChatCode::Success: return "Success";
    case ChatCode::AlreadyLoggedIn: return "AlreadyLoggedIn";
  }
  return std::to_string(static_cast<int>(code));
}
