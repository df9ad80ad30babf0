/*
 * Declares the client that takes a card trade through its steps: prepare an offer, open its bag,
 * then confirm one of the options, or pay for a refresh. It shares its caches with the rest of the
 * game and holds no trade data itself, apart from a flag for an offer that is being loaded.
 */
#pragma once

#include "metagame/caches/card_trade_cache.h"
#include "metagame/caches/inventory_cache.h"
#include "metagame/caches/player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Trades surplus strings for other cards. What a trade changes shows at once, before the metagame has
// answered.
class MetagameStringTradeClient final {
 public:
  MetagameStringTradeClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                            std::shared_ptr<IPlayerInventoryCache> playerInventoryCache,
                            std::shared_ptr<IMetagamePlayerCache> playerCache,
                            std::shared_ptr<IMetagameCardTradeCache> stringsTradeCache)
      : _queue(std::move(queue)),
        _playerInventoryCache(std::move(playerInventoryCache)),
        _playerCache(std::move(playerCache)),
        _stringsTradeCache(std::move(stringsTradeCache)) {}

  bool WaitingForRefresh() const { return *_waitingForRefresh; }  // an offer is on its way
  core::Task<json::Value> PreparePlayerStringTrade();
  // The trade counts as in process once this has succeeded; a failure clears that mark.
  core::Task<json::Value> OpenPlayerStringTradeBag();
  core::Task<> ConfirmPlayerStringTradeOption(const std::string& stringToLoseId,
                                              const std::string& tradeOptionId);
  core::Task<json::Value> BuyRefreshPlayerStringTrade();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<IPlayerInventoryCache> _playerInventoryCache;
  const std::shared_ptr<IMetagamePlayerCache> _playerCache;
  const std::shared_ptr<IMetagameCardTradeCache> _stringsTradeCache;
  // Shared with the callback of the request, which can thus clear the flag even if the client is
  // gone by then.
  const std::shared_ptr<bool> _waitingForRefresh = std::make_shared<bool>(false);
};

}  // namespace metagame
