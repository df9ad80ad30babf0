/*
 * Compares players and describes them in text.
 */
#include "platform/api/platform_player.h"

namespace platform {

// Name and PrivatePlayerId don't count, so a renamed player is still equal.
bool PlatformPlayer::IsEqualTo(const PlatformPlayer& other) const {
  return AccountId == other.AccountId && AuthenticationToken == other.AuthenticationToken &&
         BannedUntil.UnixSeconds() == other.BannedUntil.UnixSeconds() && BanReason == other.BanReason;
}

// Leaves out AuthenticationToken, because this text also becomes part of the installation and
// identification texts.
std::string PlatformPlayer::ToString() const {
  return "PlatformPlayer: AccountId=" + AccountId + ", Name=" + Name +
         ", BannedUntil=" + BannedUntil.Format() + ", BanReason=" + BanReason;
}

}  // namespace platform
