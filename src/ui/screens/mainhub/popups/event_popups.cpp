#include "ui/screens/mainhub/popups/event_popups.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/date_time.h"
#include "engine/core/delay.h"
#include "engine/device/address_opener.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/external_store_link.h"
#include "ui/framework/present_until_closed.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/bullseye/intro_popup.h"
#include "ui/screens/events/featured_string_popup.h"
#include "ui/screens/events/sale_popup.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/shop/shop.h"

namespace ui {

static const configuration::RemoteConfiguration& RemoteOf(const HubContext& hub) {
  return hub.Services->Configuration->RemoteConfiguration();
}

// The bullseye

static const metagame::MetagameBullseyeCache& BullseyeOf(const HubContext& hub) {
  return *hub.Services->Caches->EventsCache->BullseyeCache();
}
static std::string BullseyeIntroKey(const HubContext& hub) {
  return "bullseyePopupDisplayed_" + BullseyeOf(hub).CurrentBullseye()->Id;
}

bool IsBullseyeIntroDue(const HubContext& hub) {
  const metagame::MetagameBullseyeCache& bullseye = BullseyeOf(hub);
  return hub.Services->Caches->PlayerCache->HighestUnlockedTour().TourNumber >=
             RemoteOf(hub).TournamentEventPopupMinTour &&
         bullseye.ShouldSeeFreeTicket() && bullseye.CanStart() &&
         !hub.LifetimeEvents->HasSeen(BullseyeIntroKey(hub));
}

void MarkBullseyeIntroSeen(const HubContext& hub) { hub.LifetimeEvents->MarkSeen(BullseyeIntroKey(hub)); }

core::Task<> ShowBullseyeIntro(const HubContext& hub) {
  MarkBullseyeIntroSeen(hub);
  const auto popup = core::Make<BullseyeIntroPopupViewController>(hub.Services);
  popup->TView().Own(popup->GoToEventRequested.Add([hub = hub.Hub] {
    if (hub) hub->Show(MainHubTab::Events);
  }));
  return PresentUntilClosed(core::Ref<ViewController>(hub.Hub), popup);
}

// Strings

static bool ShouldShow(const HubContext& hub, const metagame::FeaturedString& string) {
  return string.ShouldShow(*hub.LifetimeEvents, hub.Services->Caches->PlayerCache->IsShopUnlocked(),
                           RemoteOf(hub).FeaturedStringsConfiguration, *hub.Services->Clock);
}

static std::optional<metagame::FeaturedString> FindFeaturedString(const HubContext& hub) {
  auto strings = hub.Services->Caches->FeaturedStringsCache->FeaturedStrings;
  std::ranges::stable_sort(strings, std::ranges::greater(), &metagame::FeaturedString::Priority);
  const auto found = std::ranges::find_if(strings, [&](const metagame::FeaturedString& string) {
    return ShouldShow(hub, string) && IsBundleReady(hub, string.CustomizationBundleName);
  });
  return found == strings.end() ? std::nullopt : std::optional(*found);
}

bool IsFeaturedStringDue(const HubContext& hub) { return FindFeaturedString(hub).has_value(); }

void MarkFeaturedStringSeen(const HubContext& hub) {
  for (const metagame::FeaturedString& string : hub.Services->Caches->FeaturedStringsCache->FeaturedStrings)
    if (ShouldShow(hub, string)) hub.LifetimeEvents->MarkSeen(string.Id);
}

core::Task<> ShowFeaturedString(const HubContext& hub) {
  const metagame::FeaturedString string = *FindFeaturedString(hub);
  hub.LifetimeEvents->MarkSeen(string.Id);
  const auto popup = CreateFeaturedStringPopupViewController(hub.Services, string);
  popup->TView().Own(popup->GoesToShop.Add([hub = hub.Hub] {
    if (hub) ShowShop(*hub, ShopViewController::Section::Consumables);
  }));
  return PresentUntilClosed(hub.Hub, popup);
}

// The prize wheels

bool IsWheelDue(const HubContext& hub) {
  const metagame::MetagameWheelCache& wheels = *hub.Services->Caches->WheelCache;
  if (!hub.Services->Configuration->IsWheelEnabled()) return false;
  if (!wheels.IsFreeSpinAvailable() && !wheels.IsPremiumSpinAvailable()) return false;
  const bool isWheelReady = IsBundleFetched(hub, "wheelassetbundle");  // no short circuit: requests both
  return IsBundleFetched(hub, "wheelsceneassetbundle") && isWheelReady;
}

// The wheels' popups open over the current screen, so this waits until that is the hub.
core::Task<> ShowWheels(const HubContext& hub) {
  const auto wireframe = hub.Services->Wireframe;
  while (wireframe->CurrentNonLoadingViewController() != hub.Hub.Get()) co_await core::Delay(0, hub.Token);
  const metagame::MetagameWheelCache& wheels = *hub.Services->Caches->WheelCache;
  const auto wheel = wheels.IsFreeSpinAvailable() ? wheels.GetFreeWheel() : wheels.GetPremiumWheel();
  if (!wheel) co_return;  // the wheels have changed meanwhile
  const core::Task<> shown = wheels.WheelModule()->ShowPassiveWheel(wheel->Group->Id);
  co_await shown;
}

// Sales

constexpr const char* kSaleLastShown = "blackFridayPopupLastShown";

static std::string StoreLink(const HubContext& hub) {
  return metagame::ExternalStoreLink(RemoteOf(hub).ExternalStoreConfiguration,
                                     hub.Services->Caches->PlayerCache->PublicId());
}

bool IsSaleDue(const HubContext& hub) {
  const auto dayOf = [](int64_t seconds) {
    return core::DateTime::FromUnixSeconds(seconds).ToLocal().Date();
  };
  return RemoteOf(hub).BlackFridayPopupConfiguration.Enabled && !StoreLink(hub).empty() &&
         dayOf(hub.LifetimeEvents->GetLongData(kSaleLastShown)) != dayOf(hub.Services->Clock->Now());
}

void MarkSaleSeen(const HubContext& hub) {
  hub.LifetimeEvents->SetLongData(kSaleLastShown, hub.Services->Clock->Now());
}

core::Task<> ShowSale(const HubContext& hub) {
  MarkSaleSeen(hub);
  const auto analytics = hub.Services->Analytics;
  const auto popup =
      CreateBlackFridayPopupViewController(RemoteOf(hub).BlackFridayPopupConfiguration.MaxDiscountPercent);
  popup->TView().Own(popup->GoesToStore.Add([analytics, link = StoreLink(hub)] {
    analytics->BlackFridayPopupClickedGoToExternalStoreButton();
    device::MakeAddressOpener()->Open(link);
  }));
  popup->TView().Own(popup->Declined.Add([analytics] { analytics->BlackFridayPopupClickedExit(); }));
  analytics->BlackFridayPopupShown();
  return PresentUntilClosed(hub.Hub, popup);
}

}  // namespace ui
