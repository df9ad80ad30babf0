/*
 * Logs what the player does with money and goods: purchases, refusals, store visits, currency
 * changes, card and string trades and redeemed codes. Purchases of different kinds share the
 * BuyItem event and are told apart by Kind; a method describes its purchase in a small struct, and
 * one helper builds the payload for success and another for refusal. Balances are read from the
 * player facts while the payload is built, so the moment of the call decides which balance is
 * reported. Store visits share a snapshot of the player, the collection and the shop.
 */
#include "analytics/reporting.h"
#include "engine/core/utf8.h"
#include "foundation/time/clock.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"

namespace analytics {

// A purchase that the player has made, or that was refused.
struct Purchase {
  // These are views, not copies, so the caller's text must outlive the struct. The callers fill
  // the struct by position, so the order of the fields matters.
  std::string_view Kind, ItemId;
  // Both are prices of the same type: swapping these two fields would still compile, but would
  // report coins as gems.
  int32_t Coins = 0, Gems = 0;
  std::string_view Location;
};

// Used for accepted and refused purchases alike, so both report the price and place under the same
// keys. Hard stands for gems and soft for coins.
static json::Value PriceKeys(const Purchase& purchase, const PlayerFacts& player) {
  return json::Object({{"ItemId", purchase.ItemId},
                       {"PriceHard", purchase.Gems},
                       {"PriceSoft", purchase.Coins},
                       {"Location", purchase.Location},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"PlayerLeague", player.League},
                       {"PlayerLeagueId", player.LeagueId}});
}

// Call this after the payment: it adds the price to get the old balances.
static json::Value BoughtKeys(const Purchase& purchase, const PlayerFacts& player,
                              const json::Value& more = {}) {
  // Example: a player who has 70 gems left after paying 30 is reported with PlayerHardNew 70 and
  // PlayerHardOld 100. Called before the payment, it would report 100 and 130.
  return Merge({json::Object({{"Kind", purchase.Kind},
                              {"Successful", true},
                              {"PlayerHardNew", player.Gems},
                              {"PlayerHardOld", player.Gems + purchase.Gems},
                              {"PlayerSoftNew", player.Coins},
                              {"PlayerSoftOld", player.Coins + purchase.Coins}}),
                more, PriceKeys(purchase, player)});
}

// Sends a reason instead of old and new balances, as a refused purchase changes neither. The price
// is still sent and tells what the purchase would have cost.
static json::Value RefusedKeys(const Purchase& purchase, std::string_view reason, const PlayerFacts& player,
                               const json::Value& more = {}) {
  return Merge({json::Object({{"Kind", purchase.Kind}, {"Successful", false}, {"Reason", reason}}), more,
                PriceKeys(purchase, player)});
}

// Returns JSON with the deals of each rarity as "id:limit:cost|id:limit:cost". Leaves out gifts.
static std::string StringfyShopCards(const ShopFacts& shop, const PlayerCollection& owned) {
  // Collects one text per rarity. The map is sorted by the enum value, so rarities are added to
  // the result in that order, and a rarity without deals gets no key.
  std::map<metagame::ItemRarity, std::string> texts;
  for (const metagame::PlayerStoreDeal& deal : shop.Deals) {
    // Must come first, because the lines below read the reward without another check.
    if (deal.IsGift() || !deal.Reward) continue;
    const std::string id = deal.Reward->ItemReward().Id;
    // The cost of a deal can depend on whether the player has the item, so ownership is looked up
    // before the price is written.
    const bool isOwned = owned.Has(id);
    // Creates an empty text at the first deal of a rarity. The rarity comes from the item's
    // config, not from the deal.
    std::string& text = texts[owned.Items().GetItemConfig(id).MetagameInfo.Rarity];
    // An empty text means that this is the first deal, so the separator goes only between deals.
    // Deals a with limit 3 and cost 10, then b with limit 1 and cost 40, give "a:3:10|b:1:40".
    if (!text.empty()) text += '|';
    text += id + ":" + std::to_string(deal.PurchaseLimit) + ":" + std::to_string(deal.ItemCost(isOwned));
  }
  json::Value all = json::Object();
  for (const auto& [rarity, text] : texts) all.Set(core::utf8::ToLower(core::Name(rarity)), text);
  return json::Write(all);
}

// The snapshot behind StoreContents, EnteredStore and OpenBuyCardsToolTip. The free gift has its
// own key because StringfyShopCards skips gifts. A key added here appears in all three events.
static json::Value StoreKeys(const PlayerFacts& player, const PlayerCollection& owned,
                             const ShopFacts& shop) {
  return json::Object({{"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"AvailableGiftInStore", StringfyRewards(shop.FreeGift)},
                       {"AvailableCardsInStore", StringfyShopCards(shop, owned)},
                       {"PlayerCards", StringfyInventory(owned)},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"TotalTrophies", player.Trophies},
                       {"PlayerLeague", player.League},
                       {"PlayerLeagueId", player.LeagueId}});
}

// Gives text for the trade events, where Success is a string; the Successful key of BuyItem is a
// real JSON boolean. Replacing one with the other would change the type of the value.
static std::string_view TrueOrFalse(bool value) { return value ? "True" : "False"; }

// Takes a price in coins as well as gems, where the other BuyItem methods pass zero coins. The
// extra keys from the caller go between the balances and the price.
void RudaraAnalytics::BuyUpgrade(std::string_view itemId, int32_t coins, int32_t gems,
                                 std::string_view location, const json::Value& more) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return BoughtKeys({"Upgrade", itemId, coins, gems, location}, player, more);
  });
}

void RudaraAnalytics::CancelBuyUpgrade(std::string_view itemId, int32_t coins, int32_t gems,
                                       std::string_view reason, std::string_view location,
                                       const json::Value& more) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return RefusedKeys({"Upgrade", itemId, coins, gems, location}, reason, player, more);
  });
}

void RudaraAnalytics::BuyCard(std::string_view itemId, int32_t gems, std::string_view location,
                              bool isNewCard, int32_t quantity) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    // The zero is the price in coins: cards are bought with gems here, so PlayerSoftOld equals
    // PlayerSoftNew.
    return BoughtKeys({"Card", itemId, 0, gems, location}, player,
                      json::Object({{"IsNewCard", isNewCard}, {"Quantity", quantity}}));
  });
  // Card and consumable purchases also report a change to the collection, as a second message
  // after BuyItem. Upgrades, bags, coins and gems do not.
  SendCardVariation("BuyOnShop", location, Prizes{{std::string(itemId), 1}});
}

void RudaraAnalytics::CancelBuyCard(std::string_view itemId, int32_t gems, std::string_view reason,
                                    std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return RefusedKeys({"Card", itemId, 0, gems, location}, reason, player,
                       json::Object({{"IsNewCard", false}}));
  });
}

void RudaraAnalytics::BuyConsumable(std::string_view itemId, int32_t amount, int32_t gems,
                                    std::string_view location, bool isNewCard) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return BoughtKeys({"Consumable", itemId, 0, gems, location}, player,
                      json::Object({{"IsNewCard", isNewCard}}));
  });
  // The amount travels only in this second message; the BuyItem payload above does not include it.
  SendCardVariation("BuyOnShop", location, Prizes{{std::string(itemId), amount}});
}

void RudaraAnalytics::CancelBuyConsumable(std::string_view itemId, int32_t gems, std::string_view reason,
                                          std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return RefusedKeys({"Consumable", itemId, 0, gems, location}, reason, player,
                       json::Object({{"IsNewCard", false}}));
  });
}

void RudaraAnalytics::BuyBag(std::string_view itemId, int32_t gems, std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return BoughtKeys({"Bag", itemId, 0, gems, location}, player);
  });
}

void RudaraAnalytics::CancelBuyBag(std::string_view itemId, int32_t gems, std::string_view reason,
                                   std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return RefusedKeys({"Bag", itemId, 0, gems, location}, reason, player);
  });
}

// Differs from BuyBag only in its Kind, which is the one way to tell the two in the BuyItem data.
void RudaraAnalytics::BuyBagForcedOpen(std::string_view itemId, int32_t gems, std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return BoughtKeys({"ForceOpenBag", itemId, 0, gems, location}, player);
  });
}

void RudaraAnalytics::CancelBuyBagForcedOpen(std::string_view itemId, int32_t gems, std::string_view reason,
                                             std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return RefusedKeys({"ForceOpenBag", itemId, 0, gems, location}, reason, player);
  });
}

// The Kind is "Gold", not "Coins"; the refusal below must use the same text for the two to be
// counted together.
void RudaraAnalytics::BuyCoins(std::string_view itemId, int32_t gems, std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return BoughtKeys({"Gold", itemId, 0, gems, location}, player);
  });
}

void RudaraAnalytics::CancelBuyCoins(std::string_view itemId, int32_t gems, std::string_view reason,
                                     std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return RefusedKeys({"Gold", itemId, 0, gems, location}, reason, player);
  });
}

// Passes no price in coins or gems, so BoughtKeys has nothing to add back to the balances.
void RudaraAnalytics::BuyGems(std::string_view itemId, std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return BoughtKeys({"Gems", itemId, 0, 0, location}, player);
  });
}

void RudaraAnalytics::CancelBuyBooster(std::string_view boosterId, int32_t gems, std::string_view reason,
                                       std::string_view location) {
  Log("BuyItem", [&](const PlayerFacts& player) {
    return RefusedKeys({"Booster", boosterId, 0, gems, location}, reason, player);
  });
}

// Reports the item of a free gift as a change to the collection, with the same text as kind and
// location. ClaimFreeGift does not call this, so a caller that wants both records must make both
// calls.
void RudaraAnalytics::GiftCardVar(std::string_view itemId, int32_t amount) {
  SendCardVariation("ShopFreeGift", "ShopFreeGift", Prizes{{std::string(itemId), amount}});
}

void RudaraAnalytics::ClaimFreeGift(int32_t coins, int32_t gems, std::string_view itemId,
                                    std::string_view chestKey) {
  Log("ClaimFreeGift", [&] {
    return json::Object({{"SoftCurrency", coins},
                         {"HardCurrency", gems},
                         {"ItemId", itemId},
                         {"Chest", chestKey},
                         {"Kind", "ShopFreeGift"}});
  });
}

// Logs the store snapshot, then one attribution event for each offer that has a test group. The
// loop depends on Log running its callback before it returns; if the callback ran later, groups
// would still be empty.
void RudaraAnalytics::StoreContents() {
  core::OrderedMap<std::string, std::string> groups;  // filled inside Log, which catches errors
  Log("StoreContents", [&](const PlayerFacts& player) {
    // Read once and kept, so the groups and the logged contents describe the same shop state.
    const ShopFacts shop = Shop();
    // Copied out before StoreKeys runs, so the groups are still there for the loop if building the
    // keys throws. The copy is needed because shop ends with the callback.
    groups = shop.OfferGroups;
    return StoreKeys(player, Collection(), shop);
  });
  for (const auto& [offer, group] : groups)
    Log("ABTestAttribution", [&] {
      return json::Object({{"name", offer}, {"version", "1"}, {"group", group}});
    });
}

void RudaraAnalytics::EnteredStore(std::string_view location) {
  // The same snapshot as StoreContents plus the location, but without the attribution events.
  Log("EnteredStore", [&](const PlayerFacts& player) {
    return Merge({StoreKeys(player, Collection(), Shop()), json::Object({{"Location", location}})});
  });
}

void RudaraAnalytics::OpenBuyCardsToolTip(std::string_view location) {
  Log("InventoryGetMoreCardsOptionsPopup", [&](const PlayerFacts& player) {
    return Merge({StoreKeys(player, Collection(), Shop()), json::Object({{"Location", location}})});
  });
}

// Call this after the balance has changed, as BalanceAfter is the current balance. Delta is
// signed: spending 80 coins is sent as -80 beside what is left.
void RudaraAnalytics::CoinsVariation(int64_t delta, std::string_view kind, const json::Value& more) {
  Log("SoftCurrencyVar", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"BalanceAfter", player.Coins}, {"Delta", delta}, {"Kind", kind}}), more});
  });
}

// Follows the same rule as CoinsVariation: change the gems first, then log the signed difference.
void RudaraAnalytics::GemsVariation(int32_t delta, std::string_view kind, const json::Value& more) {
  Log("HardCurrencyVar", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"BalanceAfter", player.Gems}, {"Delta", delta}, {"Kind", kind}}), more});
  });
}

// The caller supplies the balance here, so the call does not depend on when the player facts are
// updated. The tour is the number stored under "tour" in _intMemory.
void RudaraAnalytics::TrophiesVariation(int32_t balanceAfter, int32_t delta) {
  Log("TrophyVar", [&] {
    return json::Object({{"BalanceAfter", balanceAfter}, {"Delta", delta}, {"Tour", _intMemory.Get("tour")}});
  });
}

// Works from the balance before the change, the opposite of the coin and gem events, and computes
// the one after: 5 tokens with a delta of -2 give 3. Passing the new balance would count the
// change twice.
void RudaraAnalytics::LogTokenVariation(int32_t delta, std::string_view tokenKind, int32_t balanceBefore) {
  Log("PlayerTokenVar", [&](const PlayerFacts& player) {
    return json::Object({{"playerMaxTour", player.HighestTour},
                         {"playerLeague", player.League},
                         {"playerTrophies", std::to_string(player.Trophies)},
                         {"ticketType", tokenKind},
                         {"delta", delta},
                         {"balanceBefore", balanceBefore},
                         {"balanceAfter", balanceBefore + delta}});
  });
}

void RudaraAnalytics::ConvertedGemsToCoins(int32_t coins, int32_t missingCoins, int32_t gemsCost,
                                           std::string_view location) {
  // The two balances are the current ones and are not adjusted by coins or gemsCost, so they show
  // the state at the moment of the call.
  Log("ConvertedGemsToCoins", [&](const PlayerFacts& player) {
    return json::Object({{"Location", location},
                         {"PlayerTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"PlayerLeague", player.League},
                         {"Coins", coins},
                         {"MissingCoins", missingCoins},
                         {"GemsCost", gemsCost}});
  });
}

// The event name differs from the method name, so look for ChampionBadgeGemsReceived in the data.
void RudaraAnalytics::CoinsPiggyBankCurrencyReceived(std::string_view tourId, int32_t currencyBefore,
                                                     int32_t currencyAfter, float fillMultiplier,
                                                     std::string_view location) {
  Log("ChampionBadgeGemsReceived", [&] {
    return json::Object({{"CurrencyBefore", currencyBefore},
                         {"CurrencyAfter", currencyAfter},
                         {"TourId", tourId},
                         {"FillMultiplier", fillMultiplier},
                         {"Location", location}});
  });
}

void RudaraAnalytics::MaxedCardTradeAvailablePopupSeen() { Log("MaxedCardTradeAvailablePopupSeen"); }

void RudaraAnalytics::MaxedCardTradeAvailablePopupClosed() { Log("MaxedCardTradeAvailablePopupClosed"); }

void RudaraAnalytics::MaxedCardTradeAvailablePopupGoToStoreClicked() {
  Log("MaxedCardTradeAvailablePopupGoToStoreClicked");
}

void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupSeen() {
  Log("MaxedCardTradeOpenConfirmationPopupSeen");
}

void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupClosed() {
  Log("MaxedCardTradeOpenConfirmationPopupClosed");
}

// Carries the result of the trade, while the TradeClicked event below records just the press. The
// reason is sent whether or not the trade succeeded.
void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupTrade(bool success, std::string_view reason,
                                                               bool paidWithWildcards) {
  Log("MaxedCardTradeOpenConfirmationPopupTrade", [&] {
    return json::Object({{"Success", TrueOrFalse(success)},
                         {"Reason", reason},
                         {"PaidWithWildcards", TrueOrFalse(paidWithWildcards)}});
  });
}

void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupTradeClicked() {
  Log("MaxedCardTradeOpenConfirmationPopupTradeClicked");
}

void RudaraAnalytics::MaxedCardTradeInfoPopupSeen() { Log("MaxedCardTradeInfoPopupSeen"); }

void RudaraAnalytics::RefreshMaxedCardTradePopupSeen() { Log("RefreshMaxedCardTradePopupSeen"); }

// HardCurrencyCost is sent on failure too, so count it as spent only where Success is "True".
void RudaraAnalytics::RefreshMaxedCardTradeClicked(bool success, int32_t gems, std::string_view reason) {
  Log("RefreshMaxedCardTradeClicked", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"HardCurrencyCost", gems}, {"Reason", reason}});
  });
}

void RudaraAnalytics::MaxedCardTradeConfirmation(bool success, std::string_view reason) {
  Log("MaxedCardTradeConfirmation", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"Reason", reason}});
  });
}

// The string trade events from here on mirror those of the maxed card trade, under their own
// names.
void RudaraAnalytics::StringTradeAvailablePopupSeen() { Log("StringTradeAvailablePopupSeen"); }

void RudaraAnalytics::StringTradeAvailablePopupClosed() { Log("StringTradeAvailablePopupClosed"); }

void RudaraAnalytics::StringTradeAvailablePopupGoToStoreClicked() {
  Log("StringTradeAvailablePopupGoToStoreClicked");
}

void RudaraAnalytics::StringTradeOpenConfirmationPopupSeen() { Log("StringTradeOpenConfirmationPopupSeen"); }

void RudaraAnalytics::StringTradeOpenConfirmationPopupClosed() {
  Log("StringTradeOpenConfirmationPopupClosed");
}

// Unlike the maxed card version, this has no PaidWithWildcards key.
void RudaraAnalytics::StringTradeOpenConfirmationPopupTrade(bool success, std::string_view reason) {
  Log("StringTradeOpenConfirmationPopupTrade", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"Reason", reason}});
  });
}

void RudaraAnalytics::StringTradeOpenConfirmationPopupTradeClicked() {
  Log("StringTradeOpenConfirmationPopupTradeClicked");
}

void RudaraAnalytics::StringTradeInfoPopupSeen() { Log("StringTradeInfoPopupSeen"); }

void RudaraAnalytics::RefreshStringTradePopupSeen() { Log("RefreshStringTradePopupSeen"); }

void RudaraAnalytics::RefreshStringTradeClicked(bool success, int32_t gems, std::string_view reason) {
  Log("RefreshStringTradeClicked", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"HardCurrencyCost", gems}, {"Reason", reason}});
  });
}

void RudaraAnalytics::StringTradeConfirmation(bool success, std::string_view reason) {
  Log("StringTradeConfirmation", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"Reason", reason}});
  });
}

void RudaraAnalytics::RedeemCode(std::string_view code, std::string_view statusCode) {
  Log("RedeemCode", [&] {
    // A refusal is recognised only by its row here; every other status is reported as a success,
    // so a new refusal code needs its own row. Two codes share the text "redeem_fail_na" and
    // cannot be told apart by redeem_status.
    constexpr std::array<std::pair<std::string_view, std::string_view>, 4> refusals{
        {{"DOZ-404", "redeem_fail_na"},
         {"DOZ-427", "redeem_fail_once"},
         {"DOZ-403", "redeem_fail_date"},
         {"DOZ-422", "redeem_fail_na"}}};
    // Searches by the first half of each pair. For a status that is not listed the result is
    // end(), which must not be dereferenced, so isRefused is tested before the text is read.
    const auto refusal =
        std::ranges::find(refusals, statusCode, &std::pair<std::string_view, std::string_view>::first);
    const bool isRefused = refusal != refusals.end();
    const std::time_t now = _services.Clock->Now();
    std::tm local{};
    // Converts to the device's local time, unlike the UTC time of the matchmaking event.
    // localtime_r writes into the given struct and not into a shared buffer.
    localtime_r(&now, &local);
    std::array<char, 32> date{};
    std::strftime(date.data(), date.size(), "%Y-%m-%d %I:%M:%S", &local);  // expected as 12-hour times
    return json::Object({{"code_uid", code},
                         {"redeem_success", isRefused ? "no" : "yes"},
                         {"redeem_status", isRefused ? refusal->second : "redeem_success"},
                         {"redeem_date", date.data()}});
  });
}

// Logs an offer paid in gems, coins or both, then passes on the rewards. Call it after the
// payment, since the variation events report the current balance.
void RudaraAnalytics::PurchasedOfferWithCurrency(const metagame::PackReward& reward, EnumName productKind,
                                                 int32_t gems, int32_t coins) {
  // Prices come in as positive numbers and are negated to show spending: 120 gems give a delta of
  // -120. A price of zero sends no variation event.
  if (gems > 0) GemsVariation(-gems, "OfferPurchase");
  if (coins > 0) CoinsVariation(-coins, "OfferPurchase");
  ReceivedRewards(reward, productKind);
}

void RudaraAnalytics::PurchaseCardsWithGemsShow(std::string_view publicPlayerID) {
  Log("InventoryPurchaseCardsWithGemsPopupShow", [&] {
    return json::Object({{"publicPlayerID", publicPlayerID}});
  });
}

}  // namespace analytics
