/*
 * Keeps a single invitation under one preferences key, so it outlasts the process.
 */
#include "metagame/requests/friend_invite_request_handler.h"

#include "engine/core/preferences.h"

namespace metagame {

static constexpr std::string_view kInviter = "FriendInvite";

void FriendInviteRequestHandler::ReceiveInvite(const std::string& friendPublicId) {
  // Written before the event, so that listeners already find it with GetPendingInvite.
  core::Preferences::SetText(kInviter, friendPublicId);
  InviteReceived();
}
std::string FriendInviteRequestHandler::GetPendingInvite() const {
  return core::Preferences::GetText(kInviter);
}
void FriendInviteRequestHandler::ClearPendingInvite() { core::Preferences::Delete(kInviter); }

}  // namespace metagame
