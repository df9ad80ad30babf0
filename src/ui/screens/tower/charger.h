#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "ui/screens/common/gems_promotion.h"

namespace ui {

// Returns a function that takes the tower's costs from the coins and gems in the player's caches, as the back
// end does with its own. If the player has too few, its answer says how many are missing.
metagame::TowerOfFortuneProvider::Charger CreateTowerOfFortuneCharger(const Services& services);

// Returns the offer for the gems that the player lacks.
GemsPromotion OfferFor(const metagame::ChargerPaymentResponse& payment);

}  // namespace ui
