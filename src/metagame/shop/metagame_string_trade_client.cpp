/*
 * Runs a card trade against the back end and keeps the trade, inventory and player caches in step
 * with it. The requests pass through Apply, which first reports how a request ended and then
 * writes its answer to the trade cache. Confirming an option and buying a refresh also change the
 * caches as soon as the request is made, while preparing a trade and opening its bag leave them
 * alone until the answer.
 */
#include "metagame/shop/metagame_string_trade_client.h"

#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

namespace {

using TradeCache = std::shared_ptr<IMetagameCardTradeCache>;

void SetInTradeProcess(const TradeCache& trade, bool inTradeProcess) {
  trade->SetInTradeProcess(inTradeProcess);
  trade->NotifyObservers();
}

// Ends once the answer is in the cache. `answered` is called before that, however the request ended.
core::Task<json::Value> Apply(core::Task<json::Value> request, TradeCache trade,
                              std::function<void(bool succeeded)> answered) {
  // Waiting for the end rather than for the value lets `answered` run after a failure too. Get()
  // then passes the failure on, and the cache keeps its former trade. With the callback after
  // Get(), a failed preparation would leave the waiting flag set.
  co_await request.Ended();
  answered(!request.HasFailed() && !request.IsCancelled());
  const json::Value payload = request.Get();
  trade->UpdateCache(payload);
  co_return payload;
}

}  // namespace

core::Task<json::Value> MetagameStringTradeClient::PreparePlayerStringTrade() {
  *_waitingForRefresh = true;
  return Apply(_queue->RequestOffQueueAsync("metagame.stringTradeHandler.preparePlayerStringTrade"),
               _stringsTradeCache, [waiting = _waitingForRefresh](bool) { *waiting = false; });
}

core::Task<json::Value> MetagameStringTradeClient::OpenPlayerStringTradeBag() {
  return Apply(_queue->RequestAsync("metagame.stringTradeHandler.openPlayerStringTradeBag"),
               _stringsTradeCache,
               [trade = _stringsTradeCache](bool succeeded) { SetInTradeProcess(trade, succeeded); });
}

core::Task<> MetagameStringTradeClient::ConfirmPlayerStringTradeOption(const std::string& stringToLoseId,
                                                                       const std::string& tradeOptionId) {
  const auto confirmed =
      Apply(_queue->RequestAsync(
                "metagame.stringTradeHandler.confirmPlayerStringTradeOption",
                json::Object({{"tradeOptionID", tradeOptionId}, {"stringToLoseID", stringToLoseId}}),
                {.ErrorHandlingStrategy = net::MetagameErrorHandlingStrategy::None}),
            _stringsTradeCache, [trade = _stringsTradeCache](bool) { SetInTradeProcess(trade, false); });

  _stringsTradeCache->ClaimTrade();
  _stringsTradeCache->NotifyObservers();
  // The amount is added, hence the minus: a trade that takes 5 cards passes -5. The item comes
  // from the trade cache, while stringToLoseId is just sent along.
  _playerInventoryCache->AddItemAmount(_stringsTradeCache->PlayerItemId(),
                                       -_stringsTradeCache->PlayerItemQuantity());
  const std::vector<PlayerMaxedCardTradeOption> offered = _stringsTradeCache->TradeOptions();
  const auto option = std::ranges::find(offered, tradeOptionId, &PlayerMaxedCardTradeOption::Id);
  if (option != offered.end()) {
    _playerInventoryCache->EarnItem(option->ItemId, option->Quantity, 0);
    _playerInventoryCache->NotifyObservers();
  } else {
    // Recorded, not thrown: the request is already under way, and the caller still needs its task
    // to learn how it ended.
    platform::ObservabilityToolsWrapper::RecordException(
        core::OutOfRange("String trade option id not found"));
  }
  return confirmed.WithoutValue();
}

core::Task<json::Value> MetagameStringTradeClient::BuyRefreshPlayerStringTrade() {
  const auto bought = Apply(_queue->RequestAsync("metagame.stringTradeHandler.buyRefreshPlayerStringTrade"),
                            _stringsTradeCache, [](bool) {});
  // Both caches are changed before either notifies, so that observers see the paid price and the
  // unlocked trade together.
  _playerCache->RemoveHardCurrency(_stringsTradeCache->TradeCost());
  _stringsTradeCache->UnlockTrade();
  _playerCache->NotifyObservers();
  _stringsTradeCache->NotifyObservers();
  return bought;
}

}  // namespace metagame
