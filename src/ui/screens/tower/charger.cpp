/*
 * Settles a price in the tower from the balances held in the player's caches. The provider
 * receives the function made here and calls it with a cost; a shortage comes back as an answer
 * listing what is missing, and that answer can then be turned into an offer of gems.
 */
#include "ui/screens/tower/charger.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_purchase_broker.h"

namespace ui {

using metagame::ChargerCurrency;
using metagame::ChargerPaymentResponse;

static ChargerPaymentResponse TryPaying(const Services& services, const ChargerCurrency& cost) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  metagame::MetagamePlayerCache& player = *caches.PlayerCache;
  const auto missing = [](std::string_view type, int32_t amount) {
    return ChargerCurrency{.Type = std::string(type), .Amount = amount};
  };
  if (cost.IsFree() || cost.Type == ChargerCurrency::kTicket) return {.Success = true};
  if (cost.Type == ChargerCurrency::kHardCurrency) {
    // With a cost of 50 and 30 gems held, the shortfall is 20 and nothing is removed; with 60 held
    // it is -10, so 50 are taken.
    const int32_t shortfall = cost.Amount - player.HardCurrency();
    if (shortfall > 0) return {.MissingFunds = {missing(ChargerCurrency::kHardCurrency, shortfall)}};
    player.RemoveHardCurrency(cost.Amount);
  } else if (cost.Type == ChargerCurrency::kSoftCurrency) {
    const metagame::MetagamePurchaseBroker broker(caches.PlayerCache, caches.PlayerShopCache,
                                                  caches.PlayerTokensCache);
    if (!broker.HasSoftCurrency(cost.Amount)) {
      const auto values = broker.CalculateCurrencyValues(cost.Amount);
      return {.MissingFunds = {missing(ChargerCurrency::kHardCurrency, values.MissingGems),
                               missing(ChargerCurrency::kSoftCurrency, values.MissingCoins)}};
    }
    player.RemoveSoftCurrency(cost.Amount);
  } else {
    // An unknown currency stops the payment instead of passing as free.
    throw metagame::InvalidCurrencyTypeException(cost);
  }
  return {.Success = true};
}

metagame::TowerOfFortuneProvider::Charger CreateTowerOfFortuneCharger(const Services& services) {
  // Captures the services by value, so the function can run after this call has returned.
  return [services](const ChargerCurrency& cost) {
    return core::Task<ChargerPaymentResponse>::Completed(TryPaying(services, cost));
  };
}

GemsPromotion OfferFor(const ChargerPaymentResponse& payment) {
  constexpr std::string_view place = "TowerOfFortuneContinue";
  // Coin entries are skipped: 20 gems and 300 coins missing give an offer for 20 gems.
  const auto gems =
      std::ranges::find(payment.MissingFunds, ChargerCurrency::kHardCurrency, &ChargerCurrency::Type);
  return {.MissingGems = gems == payment.MissingFunds.end() ? 0 : gems->Amount,
          .Location = place,
          .Reason = place};
}

}  // namespace ui
