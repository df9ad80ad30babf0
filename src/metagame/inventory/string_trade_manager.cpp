/*
 * Watches the inventory and has the client prepare a string trade after a short wait. Each
 * inventory change runs through the checks in OnInventoryChanged; one that passes them starts a
 * wait and a detached coroutine that sends the request afterwards. The resync token is given to
 * both the wait and the request.
 */
#include "metagame/inventory/string_trade_manager.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "foundation/tasks/add_cancellation_token.h"
#include "metagame/inventory/card_trade_clients.h"
#include "metagame/inventory/player_inventory_cache.h"

namespace metagame {

// The observer is connected last, when the members its callback uses are set. Being declared last,
// the connection is also destroyed before them.
StringTradeManager::StringTradeManager(
    std::shared_ptr<PlayerInventoryCache> inventory, std::shared_ptr<MetagameStringsTradeCache> trade,
    std::shared_ptr<MetagameStringTradeClient> client, core::CancelToken resync,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
    : _trade(std::move(trade)),
      _client(std::move(client)),
      _resync(std::move(resync)),
      _configuration(std::move(configuration)),
      _inventoryChanged(inventory->AddCacheObserverCallback(
          [this](const IPlayerInventoryCacheReadonly&) { OnInventoryChanged(); })) {}

void StringTradeManager::OnInventoryChanged() {
  const auto& settings = _configuration->RemoteConfiguration().StringTradeConfiguration;
  if (!settings.Enabled) return;
  if (!_trade->HasEligibleString()) return _trade->OnNoEligibleStringToTrade();
  // With a wait of 5 seconds, changes after 1 and 4 seconds add nothing, while one after 6 seconds
  // can start a new wait if a trade is still wanted.
  if (!_trade->ShouldHaveTrade() || (_wait && !_wait.IsEnded())) return;
  _wait = core::RealDelay(settings.WaitCacheSeconds, _resync);
  // The coroutine is static and owns its arguments, so it can outlive this manager.
  UpdateStringTradeData(_client, _wait, _resync).Forget();
}

core::Task<> StringTradeManager::UpdateStringTradeData(std::shared_ptr<MetagameStringTradeClient> client,
                                                       core::Task<> wait, core::CancelToken resync) {
  try {
    co_await wait;
    co_await foundation::AddCancellationToken::WithCancellationToken(client->PreparePlayerStringTrade(),
                                                                     resync);
  } catch (const net::MetagameClientResponseException& error) {
    logging::Error("Failed on prepare string trade: {message}", {error.Response.Msg});
  }
}

}  // namespace metagame
