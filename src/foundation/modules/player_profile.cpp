/*
 * Keeps the player's id in the stored preferences, with no copy in memory, and announces changes.
 */
#include "foundation/modules/player_profile.h"

#include "engine/core/preferences.h"

namespace foundation {

constexpr std::string_view kPlayerId = "Qel.Core.PlayerProfile.PlayerId";

std::string PlayerProfile::PlayerId() { return core::Preferences::GetText(kPlayerId); }

void PlayerProfile::SetPlayerId(const std::string& id) {
  // An unchanged id neither writes nor raises the event.
  if (id.empty() || id == PlayerId()) return;
  core::Preferences::SetText(kPlayerId, id);
  core::Preferences::Save();
  // Raised last, so listeners read the new id.
  PlayerIdChanged();
}

}  // namespace foundation
