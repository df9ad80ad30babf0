/*
 * Compares the player's balances with a price and calls back at once with the result. Coin prices
 * can fall back to gems: CalculateCurrencyValues converts the missing coins at the stock's rate,
 * and completeWithGems gets the result, so that the caller can offer the exchange. Nothing is
 * reserved here, so a balance may change before the caller pays.
 */
#include "metagame/shop/metagame_purchase_broker.h"

#include "metagame/model/shop/shop_prices.h"

namespace metagame {

// Clamps to 32 bits, as in prices: a player may have more coins.
static int32_t ToAmount(int64_t value) {
  return static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
}

MetagamePurchaseBroker::CurrencyValues MetagamePurchaseBroker::CalculateCurrencyValues(int32_t cost) const {
  // Subtracts in 64 bits. At a cost of 500, a balance of 200 gives 300 missing coins, and one of
  // 800 gives -300.
  const int64_t coins = _player->SoftCurrency(), missing = cost - coins;
  const int32_t gems = ConvertSoftCurrencyToHardCurrency(missing, _shop->Stock().CoinsPerGem);
  return {.Coins = ToAmount(coins),
          .GemsCost = gems,
          .MissingCoins = ToAmount(missing),
          .MissingGems = ToAmount(int64_t{gems} - _player->HardCurrency())};
}

bool MetagamePurchaseBroker::CanBuyOrCompleteWithHardCurrency(int32_t cost) const {
  // Enough coins decide alone; gems matter only for a shortfall.
  return HasSoftCurrency(cost) || CalculateCurrencyValues(cost).MissingGems <= 0;
}

void MetagamePurchaseBroker::ShopPurchaseWithSoftCurrency(
    int32_t cost, const std::function<void()>& success,
    const std::function<void(const CurrencyValues&)>& completeWithGems) const {
  if (HasSoftCurrency(cost))
    success();
  else
    completeWithGems(CalculateCurrencyValues(cost));
}

void MetagamePurchaseBroker::ValidateBalanceBeforePurchaseWithHardCurrency(
    int32_t cost, const std::function<void()>& success,
    const std::function<void(int32_t missing)>& shortfall) const {
  if (HasHardCurrency(cost))
    success();
  else
    shortfall(ToAmount(int64_t{cost} - _player->HardCurrency()));
}

void MetagamePurchaseBroker::ShopPurchaseWithCustomCurrency(
    std::string_view tokenId, int32_t cost, const std::function<void()>& success,
    const std::function<void(MetagamePurchaseBrokerFailureReason)>& failure) const {
  // Availability comes first, so an unavailable token is reported as such even if the balance is
  // too low as well.
  if (!_tokens->CheckTokenAvailability(tokenId))
    failure(MetagamePurchaseBrokerFailureReason::TicketUnavailable);
  else if (_tokens->GetAmountOf(tokenId) < cost)
    failure(MetagamePurchaseBrokerFailureReason::NotEnoughTickets);
  else
    success();
}

}  // namespace metagame
