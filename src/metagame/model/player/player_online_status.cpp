/*
 * Translates statuses to words and back through one table, whose positions serve as the enum's
 * values.
 */
#include "metagame/model/player/player_online_status.h"

namespace metagame {

// Must keep the order of PlayerOnlineStatus: "playing" is at position 2, the value of Playing.
static constexpr std::string_view texts[] = {"online", "offline", "playing", "finding"};

PlayerOnlineStatus PlayerOnlineStatusUtils::Convert(std::string_view text) {
  const auto found = std::ranges::find(texts, text);
  // The comparison is exact, so "Online" with a capital is unknown and becomes Offline.
  return found == std::end(texts) ? PlayerOnlineStatus::Offline
                                  : static_cast<PlayerOnlineStatus>(found - std::begin(texts));
}

std::string_view PlayerOnlineStatusUtils::Convert(PlayerOnlineStatus status) {
  const auto index = static_cast<size_t>(status);
  return index < std::size(texts) ? texts[index] : "offline";
}

}  // namespace metagame
