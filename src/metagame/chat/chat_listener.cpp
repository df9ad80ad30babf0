/*
 * Picks the recent notices about members, roles and applications out of the chat's messages, and
 * calls back for each so that the club gets loaded again.
 */
#include "metagame/chat/chat_listener.h"

namespace metagame {

void ChatListener::OnAddMessage(const ChatMessage& message) {
  constexpr int64_t recent = 4;  // seconds; older notices came before the club was loaded
  // At 100 on the clock, a notice from 96 still counts and one from 95 doesn't.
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
