#pragma once

#include "analytics/purchase_analytics.h"

namespace metagame {
class TowerOfFortuneProvider;
}

namespace analytics {

// These return what is reported about a purchase that lets the player go on with a minigame. `priceText` is
// the price as the player sees it.

// Golden clocks give more time in Pop a Barrel. `option` is how many of them the player buys: 1 or 2.
PurchaseAnalyticsDTO FromPopABarrelGoldenClockOption(std::string_view sku, std::string_view priceText,
                                                     int32_t option, std::string_view location);
// A run up the tower of fortune, or its continuation after a bomb.
PurchaseAnalyticsDTO FromTowerOfFortuneProvider(const metagame::TowerOfFortuneProvider& tower,
                                                std::string_view sku, std::string_view priceText);

}  // namespace analytics
