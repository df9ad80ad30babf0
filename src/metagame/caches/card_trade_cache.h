#pragma once

#include "metagame/caches/metagame_cache.h"

namespace json {
class Value;
}

namespace metagame {

struct PlayerMaxedCardTradeOption {
  std::string Id, ItemId;
  int32_t Quantity = 0;
};

// The trade that the player is offered: some of his cards for one of the options.
class IMetagameCardTradeCache : public MetagameCache<IMetagameCardTradeCache> {
 public:
  virtual std::vector<PlayerMaxedCardTradeOption> TradeOptions() const = 0;
  virtual int32_t TradeCost() const = 0;  // gems for the next trade
  virtual const std::string& PlayerItemId() const = 0;
  virtual int32_t PlayerItemQuantity() const = 0;

  virtual void SetInTradeProcess(bool inTradeProcess) = 0;
  virtual void UpdateCache(const json::Value& data) = 0;
  virtual void UnlockTrade() = 0;
  virtual void ClaimTrade() = 0;
};

}  // namespace metagame
