#include "metagame/shop/metagame_shop_client.h"

#include "configuration/volatile_preferences.h"
#include "engine/core/fields.h"
#include "foundation/security/unique_id.h"
#include "metagame/player/player.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "net/metagame/request_options.h"

namespace metagame {

namespace {

using net::MetagameErrorHandlingStrategy;

constexpr std::string_view GetPlayerStore = "metagame.gemStoreHandler.getPlayerStore";

struct Sold {
  BuyInfo buyInfo;
  PackReward reward;
};

// A refusal changes nothing. Without an answer nobody knows what has happened.
auto UnlessRefused(MetagameErrorHandlingStrategy whenUnanswered) {
  return [whenUnanswered](const net::MetagameClientErrorResponse& error) {
    using foundation::TarrowCodes;
    constexpr std::string_view refusals[] = {TarrowCodes::AlreadyClaimed, TarrowCodes::NotFound,
                                             TarrowCodes::Forbidden, TarrowCodes::UnprocessableEntity};
    return std::ranges::find(refusals, error.Code) == std::end(refusals)
               ? whenUnanswered
               : MetagameErrorHandlingStrategy::None;
  };
}

json::Value ItemId(const std::string& id) { return json::Object({{"itemID", id}}); }

}  // namespace
}  // namespace metagame

FIELDS(metagame::Sold, {"buyInfo", &R::buyInfo}, {"reward", &R::reward})

namespace metagame {

core::Task<json::Value> MetagameShopClient::Request(std::string_view method, const json::Value& wish) {
  return _services.queue->RequestAsync("metagame.gemStoreHandler." + std::string(method), wish);
}

json::Value MetagameShopClient::WithToken(std::string_view key, json::Value wish) const {
  const std::string& token = _services.player->GetPlayer().AccessToken();
  if (!token.empty()) wish.Set(key, token);
  return wish;
}

// The shop

core::Task<json::Value> MetagameShopClient::UpdateShop() const {
  return _services.queue->RequestOffQueueAsync(std::string(GetPlayerStore), WithToken("AccessToken"));
}

core::Task<> MetagameShopClient::RefreshShop() {
  const auto shop = _services.shop;
  const auto store = UpdateShop();
  co_await store.Ended();
  if (!store.HasFailed() && !store.IsCancelled()) shop->RefreshCache(store.Get());
}

core::Task<> MetagameShopClient::TryRefreshShop() {
  const auto self = shared_from_this();
  LoadingShop();
  _waitingForRefresh = true;
  const net::MetagameClientQueueRequestOptions options{.MaxRetries = 3};
  const json::Value store =
      co_await _services.queue->RequestAsync(std::string(GetPlayerStore), WithToken("AccessToken"), options);
  _services.shop->RefreshCache(store);
  _waitingForRefresh = false;
  LoadedShop();
}

core::Task<> MetagameShopClient::GetNewCharacterUnlockedOffer(const std::string& characterId) {
  const auto shop = _services.shop;
  const json::Value wish = WithToken("accessToken", json::Object({{"characterId", characterId}}));
  const json::Value answer = co_await Request("getNewCharacterUnlockedOffer", wish);
  shop->AddCharacterUnlockedPacks(answer);
}

// Packs

void MetagameShopClient::Credit(const PackReward& reward) {
  _services.player->AddCurrencyRewards(reward.HardCurrency, reward.SoftCurrency);
  _services.inventory->AddReward(reward);
  _services.boosters->AddReward(reward);
}

core::Task<> MetagameShopClient::Buy(const ShopPacks& packs, const std::string& packId) {
  const auto pack = packs.at(packId);
  const auto request = Request("buyPack", ItemId(packId));
  _services.player->RemoveHardCurrency(pack->BuyInfo.HardCurrency);
  Credit(pack->Reward);
  TransactionFinished();
  return request.WithoutValue();
}

core::Task<> MetagameShopClient::BuySkinWithId(const std::string& packId) {
  return Buy(_services.shop->Stock().Skins, packId);
}

core::Task<> MetagameShopClient::BuyConsumableWithId(const std::string& packId) {
  return Buy(_services.shop->Stock().Consumables, packId);
}

core::Task<> MetagameShopClient::BuyBoosterWithId(const std::string& packId) {
  return Buy(_services.shop->Stock().Boosters, packId);
}

core::Task<> MetagameShopClient::BuyCoinsPackWithId(const std::string& packId) {
  return Buy(_services.shop->ShopCoins(), packId);
}

core::Task<> MetagameShopClient::BuyHardCurrencyTicketPackWithId(const std::string& packId) {
  return Buy(_services.shop->Stock().Tickets, packId);
}

core::Task<> MetagameShopClient::BuyHardCurrencyBullseyeTicketPackWithId(const std::string& packId) {
  const auto self = shared_from_this();
  const auto pack = _services.shop->Stock().BullseyeTickets.at(packId);
  co_await Buy(_services.shop->Stock().BullseyeTickets, packId);
  PackReward tickets;
  tickets.BullseyeTickets = pack->Reward.BullseyeTickets;
  _services.claimReward(tickets);
}

// Deals

core::Task<> MetagameShopClient::BuyCardWithId(std::string dealId) {
  const auto self = shared_from_this();
  const PlayerStoreDeal deal = _services.shop->GetStoreItem(dealId);
  const std::string card = deal.Goods().ItemReward().Id;
  const bool isOwned = !deal.IsGift() && _services.inventory->HasItem(card);
  const auto request = Request("buyPack", ItemId(dealId));
  if (!isOwned) co_await request;
  PlayerStoreDeal bought = deal;
  if (const PlayerStoreDeal* current = _services.shop->FindStoreItem(dealId)) {
    bought = *current;  // others that were bought while the answer was on its way count for the price
    _services.shop->UpdateBoughtStoreItem(dealId);
  }
  _services.player->RemoveHardCurrency(bought.ItemCost(_services.inventory->HasItem(card)));
  _services.inventory->AddReward(bought.Goods());
  if (isOwned) co_await request;
  TransactionFinished();
}

core::Task<std::optional<MetagameBagPrize>> MetagameShopClient::BuyGiftPackWithId(std::string dealId) {
  const auto self = shared_from_this();
  const PackReward gift = _services.shop->GetStoreItem(dealId).Goods();
  const auto request = Request("buyPack", ItemId(dealId));
  _services.shop->UpdateBoughtStoreItem(dealId);
  Credit(gift);
  TransactionFinished();
  co_await request;
  if (gift.Chests.empty()) co_return std::nullopt;
  co_return co_await OpenBoughtBag();
}

// Bags

core::Task<MetagameBagPrize> MetagameShopClient::BuyBagPackWithId(const std::string& packId) {
  const auto self = shared_from_this();
  const auto pack = _services.shop->ShopBags().at(packId);
  const int32_t price = pack->BuyInfo.HardCurrency;
  net::MetagameClientQueueRequestOptions options;
  options.CustomErrorHandlingStrategy = UnlessRefused(MetagameErrorHandlingStrategy::Abort);
  _services.player->RemoveHardCurrency(price);
  const auto request =
      _services.queue->RequestAsync("metagame.gemStoreHandler.buyPack", ItemId(packId), options);
  co_await request.Ended();
  if (request.HasFailed()) _services.player->AddCurrencyRewards(price, 0);
  co_await request;
  co_return co_await OpenBoughtBag();
}

core::Task<MetagameBagPrize> MetagameShopClient::OpenBoughtBag() {
  const auto self = shared_from_this();
  const auto request =
      _services.queue->RequestAsync("metagame.chestHandler.openPendingChest", json::Object(), net::kRecovers);
  MetagameBagPrize prize = co_await net::ReadAnswer(request, &MetagameBagPrize::Read);
  TransactionFinished();
  co_return prize;
}

// Offers

core::Task<MetagameShopClient::BoughtOffer> MetagameShopClient::BuyRemoteOfferWithCurrency(
    std::shared_ptr<const Offer> offer, bool useGems) {
  const auto self = shared_from_this();
  const json::Value wish =
      json::Object({{"offerID", offer->Id}, {"packID", offer->Pack->Id}, {"forceGems", useGems}});
  co_await Request("buyRemotePack", wish);
  BoughtOffer bought;
  bought.Paid = _services.shop->Pay(offer->Pack->BuyInfo, useGems);
  _services.shop->UpdateBoughtOffer(*offer);
  bought.Reward = _services.claimReward(offer->Reward());
  TransactionFinished();
  co_return bought;
}

core::Task<MetagameShopClient::TemporaryPack> MetagameShopClient::BuyTemporaryPack(
    const std::string& offerId) {
  const match::MatchEndOfferMessage& offer = _services.oneTimeOffer->GetOffer();
  if (offer.Id != offerId)
    throw core::InvalidOperation("trying to buy a one time offer " + offerId +
                                 " that is different from current offer " + offer.Id);
  _services.player->AddCurrencyRewards(offer.HardCurrencyReward - offer.HardCurrencyCost,
                                       int64_t{offer.SoftCurrencyReward} - offer.SoftCurrencyCost);
  const auto request = Request("buyTemporaryPack", ItemId(offerId));
  TransactionFinished();
  return net::ReadAnswer(request, [](const json::Value& answer) {
    const Sold pack = json::Read<Sold>(answer["pack"], json::Complete, "pack");
    return TemporaryPack{pack.buyInfo, pack.reward};
  });
}

// Money

namespace {

using configuration::VolatilePreferences;
using foundation::StoreOrder;
using foundation::StoreOutcome;

// As long as it stands, also when the session ends meanwhile.
struct [[nodiscard]] BeingBought {
  explicit BeingBought(std::string sku) : Sku(std::move(sku)) {
    VolatilePreferences::Current().AddOngoingIap(Sku);
  }
  ~BeingBought() { VolatilePreferences::Current().RemoveOngoingIap(Sku); }
  const std::string Sku;
};
struct [[nodiscard]] BeingClaimed {
  explicit BeingClaimed(const StoreOrder& order) : TransactionId(order.TransactionId) {
    VolatilePreferences::Current().AddOngoingOrderClaim(TransactionId, order.Sku);
  }
  ~BeingClaimed() { VolatilePreferences::Current().RemoveOngoingOrderClaim(TransactionId); }
  const std::string TransactionId;
};

}  // namespace

core::Task<MetagameShopClient::StorePurchase> MetagameShopClient::PurchaseSKUAsync(std::string sku,
                                                                                   std::string packId,
                                                                                   std::string packType) {
  const auto self = shared_from_this();
  StorePurchase purchase;
  if (!_services.store) co_return purchase;
  const StoreOrder order{"game", foundation::UniqueId::Generate().ToString(), sku, packId, packType};
  const BeingBought buying(sku);
  const auto paid = _services.store->Buy(order);
  purchase.Outcome = co_await paid;
  if (purchase.Outcome != StoreOutcome::Bought) co_return purchase;

  purchase.TransactionId = order.TransactionId;
  const auto claim = ClaimOrder(order, MetagameErrorHandlingStrategy::Abort);
  co_await claim.Ended();
  if (claim.HasFailed()) _services.shop->AddPendingOrders({order});
  purchase.Reward = (co_await claim).value_or(ClaimedReward());
  co_return purchase;
}

core::Task<std::optional<ClaimedReward>> MetagameShopClient::ClaimPendingOrder(StoreOrder order) {
  return ClaimOrder(std::move(order), MetagameErrorHandlingStrategy::None);
}

core::Task<std::optional<ClaimedReward>> MetagameShopClient::ClaimOrder(
    StoreOrder order, MetagameErrorHandlingStrategy whenUnanswered) {
  const auto self = shared_from_this();
  const BeingClaimed claiming(order);
  const json::Value wish = json::Object({{"transactionId", order.TransactionId},
                                         {"sku", order.Sku},
                                         {"packId", order.PackId},
                                         {"packType", order.PackType}});
  // Without an answer nobody knows whether he has his goods: a new login will.
  net::MetagameClientQueueRequestOptions options;
  options.CustomErrorHandlingStrategy = UnlessRefused(whenUnanswered);
  const auto answer = _services.queue->RequestAsync("metagame.gemStoreHandler.claimOrder", wish, options);
  co_await answer.Ended();
  std::optional<ClaimedReward> claimed;
  try {
    claimed = _services.claimReward(json::Read<PackReward>(answer.Get()["reward"]));
    _services.shop->UpdateBoughtPack(order.PackId);
    if (_services.coinsBank && _services.coinsBank->PurchasePackID() == order.PackId)
      _services.coinsBank->UpdateAfterClaim();
    if (_services.badgeBought && _services.shop->Stock().ChampionBadges.contains(order.PackId))
      _services.badgeBought();
  } catch (const net::MetagameClientResponseException& error) {
    if (error.Code() != foundation::TarrowCodes::AlreadyClaimed) throw;
  }
  VolatilePreferences::Current().MarkOrderClaimed(order.TransactionId);
  _services.store->Finish(order.TransactionId);
  TransactionFinished();
  co_return claimed;
}

core::Task<> MetagameShopClient::ConvertGemsToPayCoins(int32_t coins) {
  _services.shop->Pay({.SoftCurrency = coins}, true);
  _services.player->AddSoftCurrency(coins);
  const auto request = Request("convertGemsToPayCoins", json::Object({{"coins", coins}}));
  TransactionFinished();
  return request.WithoutValue();
}

core::Task<> MetagameShopClient::BuyMissingCardsWithGems(const std::string& itemId, int32_t amount,
                                                         int32_t consumedGems) {
  _services.inventory->EarnItem(itemId, amount);
  _services.player->RemoveHardCurrency(consumedGems);
  const auto request = Request("purchaseCardsWithGems", ItemId(itemId));
  TransactionFinished();
  return request.WithoutValue();
}

}  // namespace metagame
