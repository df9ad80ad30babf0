#pragma once

#include "analytics/purchase_analytics.h"

namespace metagame {
class TowerOfFortuneProvider;
}

namespace analytics {

// `option` is the number of golden clocks: 1 or 2.
PurchaseAnalyticsDTO FromPopABarrelGoldenClockOption(std::string_view sku, std::string_view priceText,
                                                     int32_t option, std::string_view location);
// A run up the tower, or its continuation.
PurchaseAnalyticsDTO FromTowerOfFortuneProvider(const metagame::TowerOfFortuneProvider& tower,
                                                std::string_view sku, std::string_view priceText);

}  // namespace analytics
