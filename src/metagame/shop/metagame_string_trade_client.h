#pragma once

#include "metagame/caches/card_trade_cache.h"
#include "metagame/caches/inventory_cache.h"
#include "metagame/caches/player_cache.h"
#include "net/metagame/metagame_async_client.h"

namespace metagame {

class StringTradeClientException final : public core::Error {
 public:
  StringTradeClientException(const std::string& message, std::string errorCode, json::Value payload)
      : Error(message), errorCode(std::move(errorCode)), payload(std::move(payload)) {}
  std::string errorCode;
  json::Value payload;
};

// Trades surplus strings for other cards. What a trade changes shows at once, before the metagame has
// answered. All requests fail with a StringTradeClientException; cancelling ends the wait only.
class MetagameStringTradeClient final {
 public:
  MetagameStringTradeClient(std::shared_ptr<net::IMetagameClient> client,
                            std::shared_ptr<net::IMetagameClientQueue> clientQueue,
                            std::shared_ptr<IPlayerInventoryCache> playerInventoryCache,
                            std::shared_ptr<IMetagamePlayerCache> playerCache,
                            std::shared_ptr<IMetagameCardTradeCache> stringsTradeCache)
      : _client(std::move(client)),
        _clientQueue(std::move(clientQueue)),
        _playerInventoryCache(std::move(playerInventoryCache)),
        _playerCache(std::move(playerCache)),
        _stringsTradeCache(std::move(stringsTradeCache)) {}

  bool WaitingForRefresh() const { return *_waitingForRefresh; }  // an offer is on its way
  core::Task<json::Value> PreparePlayerStringTrade(const core::CancelToken& cancellationToken);
  core::Task<json::Value> OpenPlayerStringTradeBag(const core::CancelToken& cancellationToken);
  core::Task<> ConfirmPlayerStringTradeOption(const std::string& stringToLoseId,
                                              const std::string& tradeOptionId,
                                              const core::CancelToken& cancellationToken);
  core::Task<json::Value> BuyRefreshPlayerStringTrade(const core::CancelToken& cancellationToken);

 private:
  const std::shared_ptr<net::IMetagameClient> _client;
  const std::shared_ptr<net::IMetagameClientQueue> _clientQueue;
  const std::shared_ptr<IPlayerInventoryCache> _playerInventoryCache;
  const std::shared_ptr<IMetagamePlayerCache> _playerCache;
  const std::shared_ptr<IMetagameCardTradeCache> _stringsTradeCache;
  const std::shared_ptr<bool> _waitingForRefresh = std::make_shared<bool>(false);
};

}  // namespace metagame
