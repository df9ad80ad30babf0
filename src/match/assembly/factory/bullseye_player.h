#pragma once

#include "match/assembly/data/player_gameplay_profile.h"

namespace metagame {
class ItemConfigCollection;
}

namespace match {

class BullseyeMatchSetup;
class GameEntity;

// What client and server must know alike of who plays a bullseye game.
inline constexpr const char* kBullseyeTour = "Tour1";

// Everybody plays with the game's own cards, and with their own character's hand. Of the profile's other members only his
// cards stay, but for the string: they are how he looks.
void SetupBullseyeProfile(PlayerGameplayProfile& profile, const BullseyeMatchSetup& setup,
                          const metagame::ItemConfigCollection& items);
void SetupBullseyePlayer(GameEntity& player);

}  // namespace match
