#pragma once

#include "platform/links/cross_promo_service.h"

namespace platform {

class PlayerJourneyManager;
class PopupOffers;

// These connect promotions with the journeys that trigger them and the popups that show them. If `journeys`
// or `popups` is null, no promotion is shown.
std::shared_ptr<ICrossPromoEventSource> MakeCrossPromoEventAdapter(
    std::shared_ptr<PlayerJourneyManager> journeys, std::shared_ptr<PopupOffers> popups,
    std::shared_ptr<IPlatformLogger> logger);
std::shared_ptr<ICrossPromoActionDelegate> MakeCrossPromoActionDelegate(
    std::shared_ptr<PlayerJourneyManager> journeys, std::shared_ptr<PopupOffers> popups,
    std::shared_ptr<IPlatformLogger> logger);

}  // namespace platform
