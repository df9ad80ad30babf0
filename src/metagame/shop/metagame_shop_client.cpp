/*
 * Buys from the shop through requests to the game server and applies the results to the player's
 * caches. Plain gem packs are charged in Pay and credited in Give without waiting for the answer,
 * while some deals, bags and remote offers wait for it first. Purchases for money go through the
 * store to ClaimOrder, which credits the goods before it finishes the order. Coroutines that need
 * members after a co_await hold shared_from_this() or copies of the pointers, because the client
 * may be destroyed while they wait.
 */
#include "metagame/shop/metagame_shop_client.h"

#include "configuration/volatile_preferences.h"
#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "foundation/security/unique_id.h"
#include "foundation/time/date_extensions.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/player.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/premium.h"
#include "metagame/shop/rolling_offer.h"
#include "net/metagame/failure.h"
#include "net/metagame/request_options.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

namespace {

using net::MetagameErrorHandlingStrategy;

struct Sold {
  BuyInfo buyInfo;
  PackReward reward;
};

bool IsRefusal(std::string_view code) {
  using foundation::TarrowCodes;
  // Codes that count as a definite no from the server. Any other error is treated as if there had
  // been no answer.
  constexpr std::string_view refusals[] = {TarrowCodes::AlreadyClaimed, TarrowCodes::NotFound,
                                           TarrowCodes::Forbidden, TarrowCodes::UnprocessableEntity};
  return std::ranges::find(refusals, code) != std::end(refusals);
}

// A refusal changes nothing. Without an answer it is unknown what has happened.
auto UnlessRefused(MetagameErrorHandlingStrategy whenUnanswered) {
  return [whenUnanswered](const net::MetagameClientErrorResponse& error) {
    return IsRefusal(error.Code) ? MetagameErrorHandlingStrategy::None : whenUnanswered;
  };
}

// The server expects the same key for ids of packs, deals, one time offers and cards.
json::Value ItemId(const std::string& id) { return json::Object({{"itemID", id}}); }

}  // namespace
}  // namespace metagame

FIELDS(metagame::Sold, {"buyInfo", &R::buyInfo}, {"reward", &R::reward})

namespace metagame {

core::Task<json::Value> MetagameShopClient::Request(std::string_view method, const json::Value& wish) {
  return _services.queue->RequestAsync("metagame.gemStoreHandler." + std::string(method), wish,
                                       net::kRetryOrRestart);
}

json::Value MetagameShopClient::WithToken(std::string_view key, json::Value wish) const {
  // Callers pass the key because its spelling differs: UpdateShop sends "AccessToken", but
  // GetNewCharacterUnlockedOffer "accessToken". Without a token the wish stays as it is.
  const std::string& token = Player().GetPlayer().AccessToken();
  if (!token.empty()) wish.Set(key, token);
  return wish;
}

// The shop

core::Task<json::Value> MetagameShopClient::UpdateShop() const {
  return _services.queue->RequestOffQueueAsync("metagame.gemStoreHandler.getPlayerStore",
                                               WithToken("AccessToken"));
}

// A new season brings a new piggy bank. The current one isn't updated, or points of a bag that is just being
// shown would count twice.
static void NoticeNewPiggyBank(MetagamePiggyBankCache& bank, const json::Value& store) {
  // Without a start date in the answer the bank stays untouched. An equal date means the same
  // bank, so only a later one replaces it.
  const json::Value& start = store["piggyBank"]["startedAt"];
  if (start.IsText() && foundation::SecondsSinceStringDateWithMillis(start.Text()) > bank.Current().StartedAt)
    bank.UpdateCache(store);
}

core::Task<> MetagameShopClient::RefreshShop() {
  const auto caches = _services.caches;  // this client may be gone when the answer comes
  const auto store = UpdateShop();
  // Ended() waits without throwing. After a failure the old stock simply stays, and the task still
  // ends normally.
  co_await store.Ended();
  if (!store.HasSucceeded()) co_return;
  // Comes before RefreshCache, which notifies the observers, so that they already find the new
  // piggy bank.
  NoticeNewPiggyBank(*caches->PiggyBankCache, store.Get());
  caches->PlayerShopCache->RefreshCache(store.Get());
}

core::Task<> MetagameShopClient::TryRefreshShop() {
  const auto self = shared_from_this();
  // Stays set during the refresh and the pause after it, so that it covers the whole wait.
  _waitingForRefresh = true;
  const core::Task<> refreshing = RefreshShop();
  co_await refreshing.Ended();
  refreshing.Forget();
  // If something is still expired, the refresh has failed or brought nothing newer. The pause
  // spaces out the attempts, which could otherwise follow each other immediately.
  if (Shop().Expired() || Shop().GemUpsellExpired()) co_await core::RealDelay(net::kPauseAfterFailure);
  _waitingForRefresh = false;
}

core::Task<> MetagameShopClient::GetNewCharacterUnlockedOffer(const std::string& characterId) {
  const auto shop = _services.caches->PlayerShopCache;
  const json::Value wish = WithToken("accessToken", json::Object({{"characterId", characterId}}));
  const json::Value answer = co_await Request("getNewCharacterUnlockedOffer", wish);
  shop->AddCharacterUnlockedPacks(answer);
}

// Packs

core::Task<json::Value> MetagameShopClient::Pay(const PurchasePackData& pack) {
  // Sends the request and takes the gems without waiting for the answer. The returned task must
  // still be awaited, as a failure shows up only there.
  const auto request = Request("buyPack", ItemId(pack.Id));
  Player().RemoveHardCurrency(pack.BuyInfo.HardCurrency);
  return request;
}

core::Task<json::Value> MetagameShopClient::Give(PackReward goods, core::Task<json::Value> request) {
  // Pay has already run when this starts, because it is called for the `request` argument. So the
  // price is taken before the goods are credited, and observers are notified once, with both
  // changes made.
  const auto rewards = _services.rewards;
  rewards->ClaimReward(goods);
  Shop().NotifyObservers();
  const json::Value answer = co_await request;
  // The goods were credited without knowing the answer, so wildcards are adjusted to what the
  // server says.
  rewards->CorrectWildcards(answer);
  co_return answer;
}

core::Task<> MetagameShopClient::Buy(const ShopPacks& packs, const std::string& packId) {
  // Looks up the pack before anything is sent or charged, so an unknown id changes nothing. As
  // this isn't a coroutine, such an error reaches the caller directly and not through the task.
  const auto pack = packs.at(packId);
  return Give(pack->Reward, Pay(*pack)).WithoutValue();
}

core::Task<> MetagameShopClient::BuySkinWithId(const std::string& packId) {
  return Buy(Shop().Stock().Skins, packId);
}

core::Task<> MetagameShopClient::BuyConsumableWithId(const std::string& packId) {
  return Buy(Shop().Stock().Consumables, packId);
}

core::Task<> MetagameShopClient::BuyBoosterWithId(const std::string& packId) {
  return Buy(Shop().Stock().Boosters, packId);
}

core::Task<> MetagameShopClient::BuyCoinsPackWithId(const std::string& packId) {
  return Buy(Shop().ShopCoins(), packId);
}

core::Task<> MetagameShopClient::BuyHardCurrencyTicketPackWithId(const std::string& packId) {
  return Buy(Shop().Stock().Tickets, packId);
}

core::Task<> MetagameShopClient::BuyHardCurrencyBullseyeTicketPackWithId(const std::string& packId) {
  const auto self = shared_from_this();
  const auto pack = Shop().Stock().BullseyeTickets.at(packId);
  // Unlike Buy, this waits before it credits the goods, because ClaimReward needs the answer here.
  // The gems are already taken in Pay.
  const json::Value answer = co_await Pay(*pack);
  _services.rewards->ClaimReward(pack->Reward, answer);
  Shop().NotifyObservers();
}

// Deals

core::Task<> MetagameShopClient::BuyCardWithId(std::string dealId) {
  const auto self = shared_from_this();
  // A copy, because a refresh of the shop may replace the stock during the wait.
  const PlayerStoreDeal deal = Shop().GetStoreItem(dealId);
  const std::string card = deal.Goods().ItemReward().Id;
  const auto isOwned = [&] { return _services.caches->PlayerInventoryCache->HasItem(card); };
  // Must be decided before the goods are credited, since the card counts as owned afterwards.
  const bool isNew = deal.IsGift() || !isOwned();
  const auto request = Request("buyPack", ItemId(dealId));
  // Gifts and cards that the player doesn't own wait for the server, so a refusal throws before
  // anything is charged or credited. Cards that are owned already are credited at once.
  if (isNew) co_await request;
  PlayerStoreDeal bought = deal;
  // If the deal has left the shop in the meantime, the copy from the start still gives the price
  // and the goods.
  if (const PlayerStoreDeal* current = Shop().FindStoreItem(dealId)) {
    bought = *current;  // the price depends on purchases made while the answer was on its way
    Shop().UpdateBoughtStoreItem(dealId);
  }
  // The cost depends on whether the card is owned, so it must be taken before Give adds the card.
  Player().RemoveHardCurrency(bought.ItemCost(isOwned()));
  co_await Give(bought.Goods(), request);
}

core::Task<std::optional<MetagameBagPrize>> MetagameShopClient::BuyGiftPackWithId(std::string dealId) {
  const auto self = shared_from_this();
  // Copies the goods before UpdateBoughtStoreItem changes the deal, and so that the bag can be
  // removed from them below.
  PackReward gift = Shop().GetStoreItem(dealId).Goods();
  const auto request = Request("buyPack", ItemId(dealId));
  // Marks the gift as bought without waiting for the answer, so the shop stops offering it as new
  // during the request.
  Shop().UpdateBoughtStoreItem(dealId);
  const bool hasBag = !std::exchange(gift.Chests, {}).empty();  // a bag isn't credited, but opened at once
  // The bag can be opened only after the server has answered the purchase, so this must finish
  // first.
  co_await Give(std::move(gift), request);
  if (!hasBag) co_return std::nullopt;
  co_return co_await OpenBoughtBag();
}

// Bags

core::Task<MetagameBagPrize> MetagameShopClient::BuyBagPackWithId(const std::string& packId) {
  const auto self = shared_from_this();
  const auto pack = Shop().ShopBags().at(packId);
  // Kept so that exactly the amount taken can be given back. If a pack for 50 gems fails, the
  // balance drops by 50 and then rises by 50.
  const int32_t price = pack->BuyInfo.HardCurrency;
  const auto options = net::AnswerRecoveryOptions(UnlessRefused(MetagameErrorHandlingStrategy::Abort));
  Player().RemoveHardCurrency(price);
  const auto request =
      _services.queue->RequestAsync("metagame.gemStoreHandler.buyPack", ItemId(packId), options);
  // Waits without throwing, so that the gems are returned first. The second co_await then passes
  // the error on to the caller, and no bag is opened.
  co_await request.Ended();
  if (!request.HasSucceeded()) Player().AddCurrencyRewards(price, 0);
  co_await request;
  co_return co_await OpenBoughtBag();
}

core::Task<MetagameBagPrize> MetagameShopClient::OpenBoughtBag() {
  const auto self = shared_from_this();
  // The request doesn't name a bag, since the server opens the one that is pending. Call this only
  // after the purchase has been answered.
  const auto request = _services.queue->RequestAsync("metagame.chestHandler.openPendingChest", json::Object(),
                                                     net::kRetryOrRestart);
  MetagameBagPrize prize = co_await net::ReadAnswer(request, &MetagameBagPrize::Read);
  Shop().NotifyObservers();
  co_return prize;
}

// Offers

core::Task<MetagameShopClient::BoughtOffer> MetagameShopClient::BuyRemoteOfferWithCurrency(
    std::shared_ptr<const Offer> offer, bool useGems) {
  const auto self = shared_from_this();
  const json::Value wish =
      json::Object({{"offerID", offer->Id}, {"packID", offer->Pack->Id}, {"forceGems", useGems}});
  // Nothing is charged or credited until the server agrees. The shared pointer keeps the offer
  // alive even if the stock changes meanwhile.
  const json::Value answer = co_await Request("buyRemotePack", wish);
  BoughtOffer bought;
  // Observers are notified only after payment, offer and reward are all updated, so they don't see
  // a state in between.
  bought.Paid = Shop().Pay(offer->Pack->BuyInfo, useGems);
  Shop().UpdateBoughtOffer(offer->Id);
  bought.Reward = _services.rewards->ClaimReward(offer->Reward(), answer);
  Shop().NotifyObservers();
  co_return bought;
}

core::Task<MetagameShopClient::TemporaryPack> MetagameShopClient::BuyTemporaryPack(
    const std::string& offerId) {
  // The reference is used only before this function returns. It must not be captured for the
  // answer, as the cached offer may have changed by then.
  const match::MatchEndOfferMessage& offer = _services.caches->OneTimeOfferCache->GetOffer();
  if (offer.Id != offerId)
    throw core::InvalidOperation("trying to buy a one time offer " + offerId +
                                 " that is different from current offer " + offer.Id);
  // Negative rewards take the price, gems first and coins second: a cost of 20 gems is added as
  // -20.
  Player().AddCurrencyRewards(-offer.HardCurrencyCost, -offer.SoftCurrencyCost);
  // Only the offer's gems and coins are credited here. The pack itself is known from the answer
  // and is returned to the caller, not claimed.
  const PackReward coins{.HardCurrency = offer.HardCurrencyReward, .SoftCurrency = offer.SoftCurrencyReward};
  const auto answer = Give(coins, Request("buyTemporaryPack", ItemId(offerId)));
  return net::ReadAnswer(answer, [](const json::Value& answer) {
    const Sold pack = json::Read<Sold>(answer["pack"], json::Complete, "pack");
    return TemporaryPack{pack.buyInfo, pack.reward};
  });
}

// Money

namespace {

using configuration::VolatilePreferences;
using foundation::StoreOrder;
using foundation::StoreOutcome;

// Marks a purchase as ongoing while this object exists, even if the session ends meanwhile.
struct [[nodiscard]] OngoingPurchase {
  explicit OngoingPurchase(std::string sku) : Sku(std::move(sku)) {
    // Uses the member, because the parameter `sku` has been moved from and may be empty.
    VolatilePreferences::Current().AddOngoingIap(Sku);
  }
  ~OngoingPurchase() { VolatilePreferences::Current().RemoveOngoingIap(Sku); }
  const std::string Sku;
};
// Marks the claim of an order as ongoing, by its transaction and not by its product, since several
// orders can be for the same product.
struct [[nodiscard]] OngoingClaim {
  explicit OngoingClaim(const StoreOrder& order) : TransactionId(order.TransactionId) {
    VolatilePreferences::Current().AddOngoingOrderClaim(TransactionId, order.Sku);
  }
  ~OngoingClaim() { VolatilePreferences::Current().RemoveOngoingOrderClaim(TransactionId); }
  const std::string TransactionId;
};

}  // namespace

core::Task<MetagameShopClient::StorePurchase> MetagameShopClient::PurchaseSKUAsync(
    std::string sku, std::string packId, std::string packType,
    std::shared_ptr<foundation::IWebCheckout> checkout) {
  const auto self = shared_from_this();
  StorePurchase purchase;
  // Without a store the purchase ends with the default outcome and no transaction id.
  if (!_services.store) co_return purchase;
  // The id generated here identifies the order from now on: in the claim, in the list of claimed
  // orders and when the store finishes it. The documents' version tells the server which stock the
  // player bought from.
  const StoreOrder order{
      "game", foundation::UniqueId::Generate().ToString(), sku, packId, packType, Shop().Documents()};
  // Lives until the coroutine ends, so it covers the claim as well as the payment.
  const OngoingPurchase buying(sku);
  const auto paid = checkout ? checkout->Buy(order) : _services.store->Buy(order);
  purchase.Outcome = co_await paid;
  if (purchase.Outcome != StoreOutcome::Bought) co_return purchase;

  purchase.TransactionId = order.TransactionId;
  const auto claim = ClaimOrder(order, MetagameErrorHandlingStrategy::Abort);
  // Waits without throwing, so that a refused order can be kept as pending before the next
  // co_await passes the error on.
  co_await claim.Ended();
  // Only refused orders become pending here. If there was no answer, the next start asks for the order.
  if (IsRefusal(net::CodeOf(claim))) Shop().AddPendingOrders({order});
  // An order that was already claimed ends without an error but also without a reward, so the
  // caller gets an empty one.
  purchase.Reward = (co_await claim).value_or(ClaimedReward());
  co_return purchase;
}

core::Task<std::optional<ClaimedReward>> MetagameShopClient::ClaimPendingOrder(StoreOrder order) {
  // Unlike after a fresh purchase, a missing answer triggers no error handling here; the caller
  // just gets the failed task.
  return ClaimOrder(std::move(order), MetagameErrorHandlingStrategy::None);
}

core::Task<std::optional<ClaimedReward>> MetagameShopClient::ClaimOrder(
    StoreOrder order, MetagameErrorHandlingStrategy whenUnanswered) {
  const auto self = shared_from_this();
  // Keeps the order marked as being claimed on every way out, also if an exception ends the
  // coroutine.
  const OngoingClaim claiming(order);
  const json::Value wish = json::Object({{"transactionId", order.TransactionId},
                                         {"sku", order.Sku},
                                         {"packId", order.PackId},
                                         {"packType", order.PackType},
                                         {"documents", order.Documents}});
  const auto options = net::AnswerRecoveryOptions(UnlessRefused(whenUnanswered));
  const auto answer = _services.queue->RequestAsync("metagame.gemStoreHandler.claimOrder", wish, options);
  co_await answer.Ended();
  std::optional<ClaimedReward> claimed;
  // AlreadyClaimed counts as success without goods, so nothing is credited twice. After any other
  // failure Get() throws, and the order is neither marked as claimed nor finished, so it can be
  // claimed again.
  if (net::CodeOf(answer) != foundation::TarrowCodes::AlreadyClaimed)
    claimed = _services.rewards->ClaimReward(json::Read<PackReward>(answer.Get()["reward"]), answer.Get());
  // Both steps must follow the crediting. If the order were finished first and the claim then
  // failed, the store would no longer report goods that the player still lacks.
  VolatilePreferences::Current().MarkOrderClaimed(order.TransactionId);
  _services.store->Finish(order.TransactionId);
  if (claimed) co_await UpdateAfter(order);
  Shop().NotifyObservers();
  co_return claimed;
}

// Updates what else a purchase for money changes, once its goods have been delivered.
core::Task<> MetagameShopClient::UpdateAfter(StoreOrder order) const {
  const auto self = shared_from_this();
  const MetagameCacheCollection& caches = *_services.caches;
  // Refers to the coroutine's own copy of the order, so it stays valid across each co_await.
  const std::string& pack = order.PackId;
  Shop().UpdateBoughtPack(pack);
  caches.RollingOfferCache->UpdateBoughtPack(pack);
  if (Shop().Stock().ChampionBadges.contains(pack)) caches.ChampionBadgeCache->UpdateAfterClaim();
  if (Shop().Stock().CoinsPiggyBanks.contains(pack)) caches.CoinsPiggyBankCache->UpdateAfterClaim();
  if (Shop().Stock().Subscriptions.contains(pack)) {
    // A temporary client that must outlive its request, hence the wait inside this block. Ended()
    // doesn't throw, so a failed refresh doesn't make the delivered purchase look failed.
    MetagamePremiumClient premium(_services.queue, caches.PremiumCache, caches.SeasonCache);
    const auto asking = premium.GetPremium();
    co_await asking.Ended();
  }
  if (order.PackType == FreeKickPassDto::PackType) {
    MetagameFreeKickPassClient pass(_services.queue, caches.FreeKickPassCache, _services.rewards);
    const auto asking = pass.GetFreeKickPass();
    co_await asking.Ended();
    // The goods are already delivered, so a failure is only recorded and the remaining updates
    // still run.
    if (asking.HasFailed())
      platform::ObservabilityToolsWrapper::RecordException(
          core::Error("Free Kick Pass refresh failed: " + net::ErrorOf(asking.Error()).Msg));
  }
  // Not awaited, so the claim can end before the wheels are up to date.
  if (WheelTicketOrder::FromPackType(order.PackType)) caches.WheelCache->UpdateWheelsAsync({}).Forget();
  if (order.PackType == MetagamePiggyBankConfig::BagType) {
    // Here the current bank has just been bought, so it is updated even if its start date is the
    // same, unlike in NoticeNewPiggyBank.
    const auto store = UpdateShop();
    co_await store.Ended();
    if (store.HasSucceeded()) caches.PiggyBankCache->UpdateCache(store.Get());
  }
}

core::Task<> MetagameShopClient::ConvertGemsToPayCoins(int32_t coins) {
  // Charges the coins as a price with gems allowed, then credits the same number of coins. Both
  // happen before the request is sent, and the balances don't wait for its answer.
  Shop().Pay({.SoftCurrency = coins}, true);
  Player().AddSoftCurrency(coins);
  const auto request = Request("convertGemsToPayCoins", json::Object({{"coins", coins}}));
  Shop().NotifyObservers();
  return request.WithoutValue();
}

core::Task<> MetagameShopClient::BuyMissingCardsWithGems(const std::string& itemId, int32_t amount,
                                                         int32_t consumedGems) {
  PackReward cards;
  cards.Items[itemId] = amount;
  // The gems and the number of cards are applied as the caller has worked them out; the request
  // names only the card.
  Player().RemoveHardCurrency(consumedGems);
  return Give(cards, Request("purchaseCardsWithGems", ItemId(itemId))).WithoutValue();
}

}  // namespace metagame
