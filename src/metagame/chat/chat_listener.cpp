#include "metagame/chat/chat_listener.h"

namespace metagame {

void ChatListener::OnAddMessage(const ChatMessage& message) {
  constexpr int64_t recent = 4;  // seconds; the club was loaded after older ones
  if (_clock->Now() - message.timestamp > recent) return;
  switch (message.type) {
    case ChatMessageType::SystemApplicationApprovedMessage:
    case ChatMessageType::SystemApplicationDeniedMessage:
    case ChatMessageType::SystemApplicationReceivedMessage:
    case ChatMessageType::SystemMemberJoinedMessage:
    case ChatMessageType::SystemMemberLeftMessage:
    case ChatMessageType::SystemMemberRemovedMessage:
    case ChatMessageType::SystemOwnerChangedMessage:
    case ChatMessageType::SystemMemberPromotedMessage:
    case ChatMessageType::SystemMemberDemotedMessage: return _onClubChanged();
    default: return;
  }
}

}  // namespace metagame
