/*
 * Sends the trade requests and shows their expected effect before the answer comes. Each request
 * goes through Apply, which hands the answer to the trade cache, so the back end's state replaces
 * the local guess. Confirm and BuyRefresh first issue the request, then change the caches, then
 * notify observers. The two public clients add their routes and the way a trade is paid for; the
 * string client also puts back its string counts if the request fails.
 */
#include "metagame/inventory/card_trade_clients.h"

#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/refresh_pause.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {
namespace {

using TradeCache = std::shared_ptr<CardTradeCache>;

// Ends once the answer is in the cache. `answered` is called before that, even if the request failed.
core::Task<> Apply(core::Task<json::Value> request, TradeCache trade,
                   std::function<void(bool succeeded)> answered) {
  // Ended waits without passing on a failure, so `answered` still runs. Get then throws for a
  // failed request, which skips the cache update and fails this task.
  co_await request.Ended();
  answered(request.HasSucceeded());
  trade->UpdateCache(request.Get());
}

}  // namespace

core::Task<> CardTradeClient::Prepare(std::string route) {
  *_waitingForRefresh = true;
  const core::Task<> refresh = Apply(_queue->RequestOffQueueAsync(route), _trade, [](bool) {});
  EndWaiting(refresh, _waitingForRefresh).Forget();
  return refresh;
}

core::Task<> CardTradeClient::OpenBag(std::string route, const json::Value& wish) {
  // The bag counts as open only if the request succeeded, and this is set before the new trade is
  // stored and its observers are told.
  return Apply(_queue->RequestAsync(route, wish, net::kRetryOrRestart), _trade,
               [trade = _trade](bool succeeded) { trade->SetInTradeProcess(succeeded); });
}

core::Task<> CardTradeClient::Confirm(const std::string& kind, std::string route, json::Value wish,
                                      const std::string& tradeOptionId,
                                      const net::MetagameClientQueueRequestOptions& options,
                                      const std::function<void()>& pay) {
  wish.Set("tradeOptionID", tradeOptionId);
  const auto confirmed = Apply(_queue->RequestAsync(route, wish, options), _trade,
                               [trade = _trade](bool) { trade->SetInTradeProcess(false); });
  const auto& offered = _trade->TradeOptions();
  // `option` points into the cached trade, so that trade must not be replaced before the last use
  // below.
  const auto option = std::ranges::find(offered, tradeOptionId, &PlayerMaxedCardTradeOption::Id);
  if (option == offered.end()) {  // the player pays nothing, as the back end refuses the trade
    platform::ObservabilityToolsWrapper::RecordException(core::OutOfRange(kind + " option id not found"));
    return confirmed;
  }
  // Payment comes before ClaimTrade, because the string cache checks there whether enough copies
  // remain.
  pay();
  switch (option->TradeOptionType) {
    case PlayerMaxedCardTradeOptionType::TradeOptionItem:
      _inventory->EarnItem(option->ItemId, option->Quantity);
      break;
    case PlayerMaxedCardTradeOptionType::TradeOptionSoftCurrency:
      _player->AddSoftCurrency(option->Quantity);
      break;
    case PlayerMaxedCardTradeOptionType::TradeOptionHardCurrency:
      _player->AddHardCurrency(option->Quantity);
      break;
  }
  _trade->ClaimTrade();
  // These calls come after payment, prize and lock are all in place, so the observers they reach
  // don't see a half-done trade.
  _player->NotifyObservers();
  _inventory->NotifyObservers();
  _trade->NotifyObservers();
  return confirmed;
}

core::Task<> CardTradeClient::BuyRefresh(std::string route) {
  const auto bought =
      Apply(_queue->RequestAsync(route, json::Object(), net::kRetryOrRestart), _trade, [](bool) {});
  // The cost is read before the answer can replace the trade with one that has another cost.
  _player->RemoveHardCurrency(_trade->TradeCost());
  _trade->UnlockTrade();
  _player->NotifyObservers();
  _trade->NotifyObservers();
  return bought;
}

core::Task<> MetagameMaxedCardTradeClient::PreparePlayerMaxedCardTrade() {
  return Prepare("metagame.maxedCardsTradeHandler.preparePlayerMaxedCardTrade");
}
core::Task<> MetagameMaxedCardTradeClient::OpenPlayerMaxedCardTradeBag() {
  return OpenBag("metagame.maxedCardsTradeHandler.openPlayerMaxedCardTradeBag");
}
core::Task<> MetagameMaxedCardTradeClient::ConfirmPlayerMaxedCardTradeOption(
    const std::string& tradeOptionId) {
  return Confirm("Maxed card trade", "metagame.maxedCardsTradeHandler.confirmPlayerMaxedCardTradeOption",
                 json::Object(), tradeOptionId, net::kRetryOrRestart, [this] {
                   const int32_t quantity = _trade->PlayerItemQuantity();
                   if (_trade->PaidWithWildcards())
                     _boosters->IncreaseBoosterAmount(_trade->WildcardBoosterId(), -quantity);
                   else
                     _inventory->AddItemAmount(_trade->PlayerItemId(), -quantity);
                 });
}
core::Task<> MetagameMaxedCardTradeClient::BuyRefreshPlayerMaxedCardTrade() {
  return BuyRefresh("metagame.maxedCardsTradeHandler.buyRefreshPlayerMaxedCardTrade");
}

core::Task<> MetagameStringTradeClient::PreparePlayerStringTrade() {
  return Prepare("metagame.stringTradeHandler.preparePlayerStringTrade");
}
core::Task<> MetagameStringTradeClient::OpenPlayerStringTradeBag() {
  // The string is the one last stored with SetPlayerItemId, so the choice must be made before the
  // bag is opened.
  return OpenBag("metagame.stringTradeHandler.openPlayerStringTradeBag",
                 json::Object({{"stringToLoseID", _strings->PlayerItemId()}}));
}
core::Task<> MetagameStringTradeClient::ConfirmPlayerStringTradeOption(const std::string& stringToLoseId,
                                                                       const std::string& tradeOptionId) {
  // Must come before Confirm, as the payment reads the id back from the cache.
  _strings->SetPlayerItemId(stringToLoseId);
  // The counts have to be taken before Confirm changes them. If the option gives the same string
  // that is lost, both share one entry with the same count.
  std::map<std::string, int32_t> before{{stringToLoseId, _inventory->GetCopiesOwned(stringToLoseId)}};
  for (const PlayerMaxedCardTradeOption& option : _trade->TradeOptions())
    if (option.Id == tradeOptionId) before[option.ItemId] = _inventory->GetCopiesOwned(option.ItemId);
  const core::Task<> confirmed =
      Confirm("String trade", "metagame.stringTradeHandler.confirmPlayerStringTradeOption",
              json::Object({{"stringToLoseID", stringToLoseId}}), tradeOptionId, net::kClaim,
              [this] { _inventory->AddItemAmount(_trade->PlayerItemId(), -_trade->PlayerItemQuantity()); });
  // The game goes on after a refusal, so the player gets back what they had.
  confirmed.Then([inventory = _inventory, before = std::move(before)](const core::Task<>& task) {
    if (task.HasSucceeded()) return;
    // Sets the old counts rather than adding back: 12 copies that fell to 7 become 12 again. Ids
    // that the inventory doesn't hold are skipped.
    for (const auto& [id, copies] : before)
      if (inventory->HasItem(id)) inventory->UpdateItemAmount(id, copies);
    inventory->NotifyObservers();
  });
  return confirmed;
}
core::Task<> MetagameStringTradeClient::BuyRefreshPlayerStringTrade() {
  return BuyRefresh("metagame.stringTradeHandler.buyRefreshPlayerStringTrade");
}

}  // namespace metagame
