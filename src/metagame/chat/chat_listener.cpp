#include "metagame/chat/chat_listener.h"

namespace metagame {

void ChatListener::AddMember(const ChatUser& user) {
  _clubCache->AddMember({user.publicId, user.name, user.profileImageUrl, ClubMemberRole::Member,
                         user.trophies, foundation::ToDateTime(*_clock)});
}

void ChatListener::OnAddMessage(const ChatMessage& message) {
  // The club was loaded after older ones.
  if (_clock->Now() - message.timestamp > 4) return;

  const ChatUser &requestor = message.requestor, &target = message.target;
  const bool isFull = _clubCache->HasFullClubInformation();
  const auto changeScore = [&](int32_t by) { _clubCache->SetClubScore(_clubCache->Trophies() + by); };
  switch (message.type) {
    case ChatMessageType::SystemApplicationApprovedMessage:
      if (isFull) {
        AddMember(target);
        _clubCache->RemoveApplication(target.publicId);
      }
      return changeScore(target.trophies);
    case ChatMessageType::SystemApplicationDeniedMessage:
      if (isFull) _clubCache->RemoveApplication(target.publicId);
      return;
    case ChatMessageType::SystemApplicationReceivedMessage:
      if (isFull)
        _clubCache->AddApplication({requestor.publicId, requestor.name, requestor.profileImageUrl,
                                    requestor.trophies, message.message});
      return;
    case ChatMessageType::SystemMemberJoinedMessage:
      if (isFull && requestor.publicId != _playerCache->PublicId()) AddMember(requestor);
      return changeScore(requestor.trophies);
    case ChatMessageType::SystemMemberLeftMessage:
      if (isFull) _clubCache->RemoveMember(requestor.publicId);
      return changeScore(-requestor.trophies);
    case ChatMessageType::SystemMemberRemovedMessage:
      if (isFull) _clubCache->RemoveMember(target.publicId);
      return changeScore(-target.trophies);
    case ChatMessageType::SystemOwnerChangedMessage: return _clubCache->SetClubOwner(target.publicId);
    case ChatMessageType::SystemMemberPromotedMessage:
      if (isFull) _clubCache->SetMemberRole(target.publicId, ClubMemberRole::SubLeader);
      return;
    case ChatMessageType::SystemMemberDemotedMessage:
      if (isFull) _clubCache->SetMemberRole(target.publicId, ClubMemberRole::Member);
      return;
    default: return;
  }
}

}  // namespace metagame
