#pragma once

#include "platform/links/cross_promo_service.h"

namespace platform {

class PlayerJourneyManager;
class PopupOffers;

// Promotions that journeys bring, in the platform's popups. Any of them may be null: then there are none.
std::shared_ptr<ICrossPromoEventSource> MakeCrossPromoEventAdapter(
    std::shared_ptr<PlayerJourneyManager> journeys, std::shared_ptr<PopupOffers> popups,
    std::shared_ptr<IPlatformLogger> logger);
std::shared_ptr<ICrossPromoActionDelegate> MakeCrossPromoActionDelegate(
    std::shared_ptr<PlayerJourneyManager> journeys, std::shared_ptr<PopupOffers> popups,
    std::shared_ptr<IPlatformLogger> logger);

}  // namespace platform
