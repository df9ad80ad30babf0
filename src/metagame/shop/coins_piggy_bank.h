#pragma once

#include "engine/core/task.h"
#include "metagame/model/shop/piggy_bank_contents.h"
#include "metagame/shop/metagame_player_shop_cache.h"

namespace net {
class IMetagameClientQueue;
}

namespace metagame {

struct CoinsPiggyBankDTO {
  int32_t SoftCurrency = 0, TimesBought = 0;
  int32_t CoinsEarnedOnLastPlayedMatch = 0;  // counted only on this device
};

// A bank that collects coins with each match. Players can buy it a few times.
class CoinsPiggyBankCache final : public MetagameCache<CoinsPiggyBankCache>, public core::Object {
 public:
  struct Services {
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<const MetagameCoinsPiggyBankConfiguration> config;
    std::shared_ptr<const MetagamePlayerShopCache> shop;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
    std::shared_ptr<net::IMetagameClientQueue> queue = nullptr;  // null if there is no back end
  };

  explicit CoinsPiggyBankCache(Services services) : _services(std::move(services)) {}

  void UpdateCache(const json::Value& data);
  const std::optional<CoinsPiggyBankDTO>& Value() const { return _value; }
  // Returns the known value, or asks the back end. Nullopt if that fails or if operators have switched the
  // bank off.
  core::Task<std::optional<CoinsPiggyBankDTO>> Get();

  bool IsAvailable() const;  // false until the back end has answered
  bool IsMaxedOut() const { return _value && _value->TimesBought >= _services.config->MaxPurchases; }
  int32_t GetMultiplier() const;  // the coins in the bank as a multiple of the initial ones

  const std::string& PurchasePackID() const { return _services.config->PurchasePackUUID; }
  std::string ProductSKU() const { return _services.shop->GetSku(PurchasePackID()); }

  // Adds coins for the match's points. Doesn't notify observers.
  void UpdateAfterMatch(std::string_view tourId, int32_t playerScore);
  void UpdateAfterClaim();  // after the player has bought it

 private:
  const Services _services;
  std::optional<CoinsPiggyBankDTO> _value;
  core::Task<json::Value> _request;  // the last one
};

}  // namespace metagame
