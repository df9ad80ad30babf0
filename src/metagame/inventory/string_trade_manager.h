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

// Has a string trade ready as soon as the player has strings to give.
class StringTradeManager {
 public:
  // The token ends waits and requests: the game loads anew.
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
  core::Task<> _wait;  // several changes in a row need one trade
  core::Connection _inventoryChanged;
};

}  // namespace metagame
