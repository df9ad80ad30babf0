#include "ui/screens/wheel/wheel_reports.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "ui/screens/offers/offer_words.h"

namespace ui {

ReportedWheel::ReportedWheel(const Services& services, const liveops::WheelMetadata& wheel)
    : CooldownTime(services->Caches->WheelCache->GetRemainingTimeForNextSpinInSeconds()) {
  if (const auto& season = services->Caches->SeasonCache->CurrentSeason()) SeasonId = season->Id();
  Wheel.SeasonId = SeasonId;
  Wheel.WheelId = wheel.Id;
  Wheel.SegmentId = wheel.Group->SegmentId;
  Wheel.IsFree = wheel.IsFree();
  Wheel.JackpotSlots =
      int32_t(std::ranges::count(wheel.Wedges, liveops::WedgeType::Special, &liveops::WedgeMetadata::Type));
  if (!wheel.Monetization) return;
  SkuPrice = PriceOf(services, {.Sku = wheel.Monetization->Sku});
  Wheel.Currency = wheel.Monetization->Type;
  Wheel.Sku = wheel.Monetization->Sku;
  Wheel.SkuPrice = SkuPrice;
  Wheel.Price = wheel.Monetization->Price;
}

}  // namespace ui
