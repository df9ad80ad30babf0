/*
 * Collects in one constructor what analytics receive about a wheel: where it belongs, its
 * jackpots, and its price if it is for sale.
 */
#include "ui/screens/wheel/wheel_reports.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "ui/screens/offers/offer_words.h"

namespace ui {

ReportedWheel::ReportedWheel(const Services& services, const liveops::WheelMetadata& wheel)
    : CooldownTime(services->Caches->WheelCache->GetRemainingTimeForNextSpinInSeconds()) {
  Wheel.SeasonId = wheel.Group->Id;
  Wheel.IsAfterMatch = services->Caches->NavigationCache->DidPastTroughView("GameplayView");
  Wheel.WheelId = wheel.Id;
  Wheel.SegmentId = wheel.Group->SegmentId;
  Wheel.IsFree = wheel.IsFree();
  Wheel.JackpotSlots =
      int32_t(std::ranges::count(wheel.Wedges, liveops::WedgeType::Special, &liveops::WedgeMetadata::Type));
  // A wheel that isn't for sale keeps the defaults of the fields below.
  if (!wheel.Monetization) return;
  // Stored in the member first, because Wheel.SkuPrice refers to it and a temporary string would
  // be gone after the statement.
  SkuPrice = PriceOf(services, {.Sku = wheel.Monetization->Sku});
  Wheel.Currency = wheel.Monetization->Type;
  Wheel.Sku = wheel.Monetization->Sku;
  Wheel.SkuPrice = SkuPrice;
  Wheel.Price = wheel.Monetization->Price;
}

}  // namespace ui
