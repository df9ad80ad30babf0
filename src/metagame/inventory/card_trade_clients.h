/*
 * Declares the clients through which the game asks for a trade, opens it, takes an option and buys
 * the next one. The base holds the shared steps and the caches they change, and its subclasses fix
 * the routes and the payment for cards and for strings. The usual order is to prepare, open the
 * bag and confirm, and then to buy a refresh if the player won't wait.
 */
#pragma once

#include "metagame/caches/player_cache.h"
#include "metagame/inventory/card_trade_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

class PlayerBoosterInventoryCache;

// Requests a trade, opens its bag and takes one of the options. The caches apply the expected changes at
// once, and the trade's new state when the answer arrives.
class CardTradeClient {
 public:
  bool WaitingForRefresh() const { return *_waitingForRefresh; }  // a new trade is being requested

 protected:
  using Queue = std::shared_ptr<net::IMetagameClientQueue>;

  CardTradeClient(Queue queue, std::shared_ptr<CardTradeCache> trade,
                  std::shared_ptr<PlayerInventoryCache> inventory,
                  std::shared_ptr<IMetagamePlayerCache> player)
      : _queue(std::move(queue)),
        _trade(std::move(trade)),
        _inventory(std::move(inventory)),
        _player(std::move(player)) {}

  // Sets the waiting flag before it sends the request, and is the only step here that bypasses the
  // queue.
  core::Task<> Prepare(std::string route);
  core::Task<> OpenBag(std::string route, const json::Value& wish = json::Object());
  // `kind` is what reports call this kind of trade.
  core::Task<> Confirm(const std::string& kind, std::string route, json::Value wish,
                       const std::string& tradeOptionId,
                       const net::MetagameClientQueueRequestOptions& options,
                       const std::function<void()>& pay);
  core::Task<> BuyRefresh(std::string route);

  const Queue _queue;
  // Held as the base type, so the shared steps reach each variant's claim rules through virtual
  // calls.
  const std::shared_ptr<CardTradeCache> _trade;
  const std::shared_ptr<PlayerInventoryCache> _inventory;
  const std::shared_ptr<IMetagamePlayerCache> _player;

 private:
  // Shared rather than a plain bool, because Prepare passes it on to work that may outlast this
  // object.
  const std::shared_ptr<bool> _waitingForRefresh = std::make_shared<bool>(false);
};

class MetagameMaxedCardTradeClient final : public CardTradeClient {
 public:
  MetagameMaxedCardTradeClient(Queue queue, std::shared_ptr<MetagameMaxedCardTradeCache> trade,
                               std::shared_ptr<PlayerInventoryCache> inventory,
                               std::shared_ptr<IMetagamePlayerCache> player,
                               std::shared_ptr<PlayerBoosterInventoryCache> boosters)
      : CardTradeClient(std::move(queue), std::move(trade), std::move(inventory), std::move(player)),
        _boosters(std::move(boosters)) {}

  core::Task<> PreparePlayerMaxedCardTrade();
  core::Task<> OpenPlayerMaxedCardTradeBag();
  core::Task<> ConfirmPlayerMaxedCardTradeOption(const std::string& tradeOptionId);
  core::Task<> BuyRefreshPlayerMaxedCardTrade();

 private:
  const std::shared_ptr<PlayerBoosterInventoryCache> _boosters;
};

class MetagameStringTradeClient final : public CardTradeClient {
 public:
  // `trade` is copied for the base and moved only afterwards: the base is initialised first, so
  // moving it there would leave _strings null.
  MetagameStringTradeClient(Queue queue, std::shared_ptr<MetagameStringsTradeCache> trade,
                            std::shared_ptr<PlayerInventoryCache> inventory,
                            std::shared_ptr<IMetagamePlayerCache> player)
      : CardTradeClient(std::move(queue), trade, std::move(inventory), std::move(player)),
        _strings(std::move(trade)) {}

  core::Task<> PreparePlayerStringTrade();
  core::Task<> OpenPlayerStringTradeBag();
  core::Task<> ConfirmPlayerStringTradeOption(const std::string& stringToLoseId,
                                              const std::string& tradeOptionId);
  core::Task<> BuyRefreshPlayerStringTrade();

 private:
  // The same object as _trade, kept by its own type because SetPlayerItemId isn't part of the
  // base.
  const std::shared_ptr<MetagameStringsTradeCache> _strings;
};

}  // namespace metagame
