#pragma once

#include "metagame/shop/metagame_player_shop_cache.h"

namespace metagame {

ENUM(MetagamePurchaseBrokerFailureReason, int32_t, None, TicketUnavailable, NotEnoughTickets)

// Checks whether the player can pay: with tokens, or with gems for missing coins. It doesn't take any
// payment.
class MetagamePurchaseBroker final {
 public:
  MetagamePurchaseBroker(std::shared_ptr<const MetagamePlayerCache> player,
                         std::shared_ptr<const MetagamePlayerShopCache> shop,
                         std::shared_ptr<const IPlayerTokensCache> tokens)
      : _player(std::move(player)), _shop(std::move(shop)), _tokens(std::move(tokens)) {}

  // How gems replace missing coins. Negative amounts are a surplus.
  struct CurrencyValues {
    int32_t Coins = 0;     // the player's balance, which is spent completely
    int32_t GemsCost = 0;  // for the missing coins
    int32_t MissingCoins = 0;
    int32_t MissingGems = 0;

    bool operator==(const CurrencyValues&) const = default;
  };
  CurrencyValues CalculateCurrencyValues(int32_t cost) const;

  bool HasSoftCurrency(int32_t cost) const { return _player->SoftCurrency() >= cost; }
  bool HasHardCurrency(int32_t cost) const { return _player->HardCurrency() >= cost; }
  bool CanBuyOrCompleteWithHardCurrency(int32_t cost) const;

  void ShopPurchaseWithSoftCurrency(int32_t cost, const std::function<void()>& success,
                                    const std::function<void(const CurrencyValues&)>& completeWithGems) const;
  void ValidateBalanceBeforePurchaseWithHardCurrency(
      int32_t cost, const std::function<void()>& success,
      const std::function<void(int32_t missing)>& shortfall) const;
  // For prices in an event's tokens.
  void ShopPurchaseWithCustomCurrency(
      std::string_view tokenId, int32_t cost, const std::function<void()>& success,
      const std::function<void(MetagamePurchaseBrokerFailureReason)>& failure) const;

 private:
  const std::shared_ptr<const MetagamePlayerCache> _player;
  const std::shared_ptr<const MetagamePlayerShopCache> _shop;
  const std::shared_ptr<const IPlayerTokensCache> _tokens;
};

}  // namespace metagame
