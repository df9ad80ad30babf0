#pragma once

#include "match/assembly/data/player_gameplay_profile.h"

namespace metagame {
class ItemConfigCollection;
}

namespace match {

class BullseyeMatchSetup;
class GameEntity;

// The setup of a bullseye game's player, which client and server must share.
inline constexpr const char* kBullseyeTour = "Tour1";

// Gives the player the stats of the minigame's own cards, but the playing hand (left or right) of their own
// character. The profile keeps its cards, except the string, because they decide the player's looks.
void SetupBullseyeProfile(PlayerGameplayProfile& profile, const BullseyeMatchSetup& setup,
                          const metagame::ItemConfigCollection& items);
void SetupBullseyePlayer(GameEntity& player);

}  // namespace match
