/*
 * Decides whether the hub should introduce one of two shop trades, and shows the popup that does
 * so. Both trades go through ShowTrade and differ in their kind, the shop section that the popup
 * leads to, and the name of the lifetime event that keeps the popup from coming back.
 */
#include "ui/screens/mainhub/popups/trade_popups.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/model/player/lifetime_events.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/shop/trade_kind.h"
#include "ui/screens/shop/trade_popups.h"

namespace ui {

constexpr const char *kSeenCards = "maxedCardTradeAvailable", *kSeenStrings = "stringTradeAvailable",
                     *kBundle = "cardtradeassetbundle";

static core::Task<> ShowTrade(HubRef hub, const TradeKind& kind, ShopViewController::Section section,
                              const char* seen) {
  const auto popup = core::Make<CardTradeAvailablePopupViewController>(hub->Services, kind);
  popup->TView().Own(popup->GoesToStore.Add([hub, section] {
    if (hub) ShowShop(*hub->Hub, section);
  }));
  // Held apart from the hub, which may be gone by the time the popup closes.
  const auto events = hub->LifetimeEvents;
  const core::Task<> shown = PresentUntilClosed(hub->Hub, popup);
  co_await shown;
  // Comes after the wait, so a popup that ends with an exception isn't marked and stays due.
  events->MarkSeen(seen);
}

bool IsCardTradeDue(const HubContext& hub) {
  const metagame::CardTradeCache& trade = *hub.Services->Caches->MaxedCardTradeCache;
  return trade.PlayerHasTradeData() && trade.HasValidTrade() && !hub.LifetimeEvents->HasSeen(kSeenCards) &&
         IsBundleFetched(hub, kBundle);
}
core::Task<> ShowCardTrade(const HubContext& hub) {
  return ShowTrade(&hub, TradeKind::Cards, ShopViewController::Section::MaxedCards, kSeenCards);
}

bool IsStringTradeDue(const HubContext& hub) {
  // Unlike the popup for cards, this one asks only whether the shop shows the feature, not whether
  // a trade is possible now.
  return hub.Services->Caches->StringsTradeCache->IsFeatureVisibleOnStore() &&
         !hub.LifetimeEvents->HasSeen(kSeenStrings) && IsBundleFetched(hub, kBundle);
}
core::Task<> ShowStringTrade(const HubContext& hub) {
  return ShowTrade(&hub, TradeKind::Strings, ShopViewController::Section::StringsTrade, kSeenStrings);
}
void MarkStringTradeSeen(const HubContext& hub) { hub.LifetimeEvents->MarkSeen(kSeenStrings); }

}  // namespace ui
