#pragma once

#include "engine/core/enumeration.h"
#include "metagame/caches/premium_cache.h"

namespace configuration {
class IRuntimeConfiguration;
struct StringTradeConfiguration;
}  // namespace configuration
namespace foundation {
class IClock;
}
namespace json {
class Value;
}

namespace metagame {

class ItemConfig;
class ItemConfigCollection;
class PlayerInventoryCache;
struct MetagameMaxedCardTradeConfig;

ENUM(PlayerMaxedCardTradeOptionType, int32_t, TradeOptionItem, TradeOptionSoftCurrency,
     TradeOptionHardCurrency)

struct PlayerMaxedCardTradeOption {
  std::string Id, ItemId;
  int32_t Quantity = 0;
  PlayerMaxedCardTradeOptionType TradeOptionType = PlayerMaxedCardTradeOptionType::TradeOptionItem;
};

// The back end's offer for spare copies of a card, or for wildcards in their place.
struct PlayerMaxedCardTrade {
  std::string PlayerItemId;
  int32_t PlayerItemQuantity = 0;
  int32_t TradeCost = 0;                          // gems for the next trade
  int64_t ValidUntil = 0, ValidUntilPremium = 0;  // Unix seconds; subscribers wait less
  bool Locked = false;        // an option was taken; the next trade comes later or costs gems
  int32_t TradeClaims = 0;    // options taken so far
  bool HasMaxedCard = false;  // the player has what the trade asks for
  bool PaidWithWildcards = false;
  std::string WildcardBoosterId;
  bool Pending = false;  // only for string trades: the player can still trade
  std::vector<PlayerMaxedCardTradeOption> TradeOptions;
};

// The trade that the player is currently offered. After a claim it is locked until its time is over or the
// player buys the next one, which is called a refresh.
class CardTradeCache : public MetagameCache<CardTradeCache> {
 public:
  void UpdateCache(const json::Value& data);  // no-op for null; after an error nothing has changed

  bool PlayerHasTradeData() const { return _trade.has_value(); }
  const std::vector<PlayerMaxedCardTradeOption>& TradeOptions() const { return Trade().TradeOptions; }
  int32_t TradeCost() const { return Trade().TradeCost; }
  bool TradeLocked() const { return Trade().Locked; }
  bool FreeTrade() const { return Trade().TradeClaims == 0; }
  bool PlayerHasTradeAvailable() const { return Trade().HasMaxedCard; }
  bool PlayerClaimedAllRefreshes() const;
  bool PlayerHasToClaimRefresh() const { return Trade().Locked && !PlayerClaimedAllRefreshes(); }
  bool PlayerIsPremium() const { return _premium->IsActive(); }
  virtual bool HasValidTrade() const = 0;

  virtual const std::string& PlayerItemId() const { return Trade().PlayerItemId; }
  virtual int32_t PlayerItemQuantity() const { return Trade().PlayerItemQuantity; }
  virtual bool PaidWithWildcards() const { return false; }
  std::string WildcardBoosterId() const { return PaidWithWildcards() ? Trade().WildcardBoosterId : ""; }

  int64_t ExpirationTime() const;  // Unix seconds; 0 if there is none
  virtual bool TradeExpired() const;
  virtual int64_t TimeLeft() const;  // seconds

  // A trade stays valid a little longer while its bag is open.
  bool InTradeProcess() const { return _inTradeProcess; }
  void SetInTradeProcess(bool inTradeProcess);  // notifies observers

  // These apply what the back end will do with a request. They don't notify observers.
  virtual void ClaimTrade();
  void UnlockTrade();

 protected:
  CardTradeCache(std::shared_ptr<const foundation::IClock> clock,
                 std::shared_ptr<const IMetagamePremiumCacheReadonly> premium);

  const PlayerMaxedCardTrade& Trade() const;  // an empty one if there is none

 private:
  virtual const std::vector<int32_t>& ClaimCosts() const = 0;
  virtual int32_t Tolerance() const = 0;  // seconds by which an open bag prolongs the trade
  virtual bool DependsOnPremium() const { return true; }
  virtual void OnTradeUpdated() {}

  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<const IMetagamePremiumCacheReadonly> _premium;
  const core::Connection _premiumChanged;
  std::optional<PlayerMaxedCardTrade> _trade;
  bool _inTradeProcess = false;
};

// Trades spare copies of a fully upgraded card for other cards.
class MetagameMaxedCardTradeCache final : public CardTradeCache {
 public:
  MetagameMaxedCardTradeCache(std::shared_ptr<const foundation::IClock> clock,
                              std::shared_ptr<const MetagameMaxedCardTradeConfig> config,
                              std::shared_ptr<const IMetagamePremiumCacheReadonly> premium)
      : CardTradeCache(std::move(clock), std::move(premium)), _config(std::move(config)) {}

  bool HasValidTrade() const override;
  bool PaidWithWildcards() const override;
  int64_t TimeLeft() const override { return PlayerHasTradeAvailable() ? CardTradeCache::TimeLeft() : 0; }

 private:
  const std::vector<int32_t>& ClaimCosts() const override;
  int32_t Tolerance() const override;

  const std::shared_ptr<const MetagameMaxedCardTradeConfig> _config;
};

// Trades strings that the player has plenty of for other strings. The player chooses which string to give.
class MetagameStringsTradeCache final : public CardTradeCache {
 public:
  MetagameStringsTradeCache(std::shared_ptr<const foundation::IClock> clock,
                            std::shared_ptr<const IMetagamePremiumCacheReadonly> premium,
                            std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                            std::shared_ptr<const PlayerInventoryCache> inventory,
                            std::shared_ptr<const ItemConfigCollection> items);

  std::vector<const ItemConfig*> GetEligibleStrings() const;
  bool HasEligibleString() const { return !GetEligibleStrings().empty(); }
  bool ShouldHaveTrade() const;  // whether a trade should be requested
  bool IsFeatureVisibleOnStore() const;

  bool HasValidTrade() const override { return Trade().Pending; }
  bool TradeExpired() const override { return ExpirationTime() > 0 && CardTradeCache::TradeExpired(); }
  const std::string& PlayerItemId() const override { return _playerItemId; }
  void SetPlayerItemId(std::string itemId) { _playerItemId = std::move(itemId); }
  int32_t PlayerItemQuantity() const override;
  void ClaimTrade() override;

  // Hidden once the player has no strings to give, until there is a new trade.
  bool StringTradeHidden() const { return _isHidden; }
  void OnNoEligibleStringToTrade();  // notifies observers

 private:
  const configuration::StringTradeConfiguration& Settings() const;
  const std::vector<int32_t>& ClaimCosts() const override;
  int32_t Tolerance() const override;
  bool DependsOnPremium() const override;
  void OnTradeUpdated() override;

  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  const std::shared_ptr<const PlayerInventoryCache> _inventory;
  const std::shared_ptr<const ItemConfigCollection> _items;
  const core::Connection _inventoryChanged;
  std::string _playerItemId;
  bool _isHidden = false;
};

}  // namespace metagame
