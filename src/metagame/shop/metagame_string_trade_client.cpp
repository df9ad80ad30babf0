#include "metagame/shop/metagame_string_trade_client.h"

#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

namespace {

using TradeCache = std::shared_ptr<IMetagameCardTradeCache>;

void SetInTradeProcess(const TradeCache& trade, bool inTradeProcess) {
  trade->SetInTradeProcess(inTradeProcess);
  trade->NotifyObservers();
}

// A task and the two callbacks that end it. Each does its own work first.
struct Pending {
  core::CompletionSource<json::Value> source;
  net::SuccessCallback success;
  net::FailureCallback failure;

  Pending(const core::CancelToken& token, std::string failedOn, TradeCache trade,
          std::function<void()> onSuccess, std::function<void()> onFailure) {
    source.CancelWith(token);
    success = [source = source, trade, onSuccess = std::move(onSuccess)](const json::Value& payload) {
      if (onSuccess) onSuccess();
      trade->UpdateCache(payload);
      source.Complete(payload);
    };
    failure = [source = source, failedOn = std::move(failedOn),
               onFailure = std::move(onFailure)](const net::MetagameClientErrorResponse& error) {
      if (onFailure) onFailure();
      source.Fail(StringTradeClientException("Failed on " + failedOn + ": " + error.Msg, error.Code,
                                             error.Payload()));
    };
  }
};

}  // namespace

core::Task<json::Value> MetagameStringTradeClient::PreparePlayerStringTrade(
    const core::CancelToken& cancellationToken) {
  *_waitingForRefresh = true;
  const auto arrived = [waiting = _waitingForRefresh] { *waiting = false; };
  const Pending pending(cancellationToken, "prepare string trade", _stringsTradeCache, arrived, arrived);
  _client->Request("metagame.stringTradeHandler.preparePlayerStringTrade", json::Object(), pending.success,
                   pending.failure);
  return pending.source.GetTask();
}

core::Task<json::Value> MetagameStringTradeClient::OpenPlayerStringTradeBag(
    const core::CancelToken& cancellationToken) {
  const Pending pending(
      cancellationToken, "open string trade bag", _stringsTradeCache,
      [trade = _stringsTradeCache] { SetInTradeProcess(trade, true); },
      [trade = _stringsTradeCache] { SetInTradeProcess(trade, false); });
  _clientQueue->Request("metagame.stringTradeHandler.openPlayerStringTradeBag", json::Object(),
                        pending.success, pending.failure);
  return pending.source.GetTask();
}

core::Task<> MetagameStringTradeClient::ConfirmPlayerStringTradeOption(
    const std::string& stringToLoseId, const std::string& tradeOptionId,
    const core::CancelToken& cancellationToken) {
  const auto ended = [trade = _stringsTradeCache] { SetInTradeProcess(trade, false); };
  const Pending pending(cancellationToken, "confirm string trade option", _stringsTradeCache, ended, ended);
  net::MetagameClientQueueRequestOptions options;
  options.ErrorHandlingStrategy = net::MetagameErrorHandlingStrategy::None;
  _clientQueue->Request("metagame.stringTradeHandler.confirmPlayerStringTradeOption", options,
                        json::Object({{"tradeOptionID", tradeOptionId}, {"stringToLoseID", stringToLoseId}}),
                        pending.success, pending.failure);

  _stringsTradeCache->ClaimTrade();
  _stringsTradeCache->NotifyObservers();
  _playerInventoryCache->AddQuantity(_stringsTradeCache->PlayerItemId(),
                                     -_stringsTradeCache->PlayerItemQuantity());
  const std::vector<PlayerMaxedCardTradeOption> offered = _stringsTradeCache->TradeOptions();
  const auto option = std::ranges::find(offered, tradeOptionId, &PlayerMaxedCardTradeOption::Id);
  if (option != offered.end()) {
    _playerInventoryCache->EarnItem(option->ItemId, option->Quantity, 0);
    _playerInventoryCache->NotifyObservers();
  } else {
    platform::ObservabilityToolsWrapper::RecordException(
        core::OutOfRange("String trade option id not found"));
  }
  return pending.source.GetTask().WithoutValue();
}

core::Task<json::Value> MetagameStringTradeClient::BuyRefreshPlayerStringTrade(
    const core::CancelToken& cancellationToken) {
  const Pending pending(cancellationToken, "buy refresh string trade", _stringsTradeCache, nullptr, nullptr);
  _clientQueue->Request("metagame.stringTradeHandler.buyRefreshPlayerStringTrade", json::Object(),
                        pending.success, pending.failure);
  _playerCache->RemoveHardCurrency(_stringsTradeCache->TradeCost());
  _stringsTradeCache->UnlockTrade();
  _playerCache->NotifyObservers();
  _stringsTradeCache->NotifyObservers();
  return pending.source.GetTask();
}

}  // namespace metagame
