#pragma once

#include "engine/core/cancel.h"
#include "engine/core/event.h"
#include "engine/core/task.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

class MetagameStringsTradeCache;
class MetagameStringTradeClient;
class PlayerInventoryCache;

// Requests a string trade as soon as the player has strings to give.
class StringTradeManager {
 public:
  // `resync` cancels waits and requests when the game reloads.
  StringTradeManager(std::shared_ptr<PlayerInventoryCache> inventory,
                     std::shared_ptr<MetagameStringsTradeCache> trade,
                     std::shared_ptr<MetagameStringTradeClient> client, core::CancelToken resync,
                     std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

 private:
  void OnInventoryChanged();
  static core::Task<> UpdateStringTradeData(std::shared_ptr<MetagameStringTradeClient> client,
                                            core::Task<> wait, core::CancelToken resync);

  const std::shared_ptr<MetagameStringsTradeCache> _trade;
  const std::shared_ptr<MetagameStringTradeClient> _client;
  const core::CancelToken _resync;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  core::Task<> _wait;  // several changes in a row cause only one request
  core::Connection _inventoryChanged;
};

}  // namespace metagame
