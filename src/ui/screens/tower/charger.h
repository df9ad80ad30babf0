#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "ui/screens/common/gems_promotion.h"

namespace ui {

// Takes what the tower costs from the player's coins and gems, which his screens show: the back end does the same. What
// he lacks is in the answer.
metagame::TowerOfFortuneProvider::Charger CreateTowerOfFortuneCharger(const Services& services);

// The gems that he lacks, to be offered.
GemsPromotion OfferFor(const metagame::ChargerPaymentResponse& payment);

}  // namespace ui
