#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "ui/screens/common/gems_promotion.h"

namespace ui {

// Returns a function that pays for the tower with the coins and gems in the player's caches. The back end
// deducts the same amounts from the player's document. If the player has too few, the function's answer says
// how many are missing.
metagame::TowerOfFortuneProvider::Charger CreateTowerOfFortuneCharger(const Services& services);

// Returns the offer for the gems that the player lacks.
GemsPromotion OfferFor(const metagame::ChargerPaymentResponse& payment);

}  // namespace ui
