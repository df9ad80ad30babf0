/*
 * Carries out the player's changes to cards, decks and boosters, both in the caches and at the
 * back end. Equipping a card shows the full path: check the wish against the cache, build the
 * parameters, report to analytics, change the cache, then send the request through Ask. Simpler
 * changes leave out the steps they don't need. The order matters, as the report has to see the old
 * deck, and a check that throws must come before any change. Methods that work on after an answer
 * are coroutines and hold their own pointers to the caches they use then.
 */
#include "metagame/metagame_item_client.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/session_caches.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "net/metagame/request_options.h"

namespace metagame {

// Completes the route, so "itemHandler.equipItem" becomes "metagame.itemHandler.equipItem", and
// drops the answer's content. Methods that read the answer call the queue directly.
core::Task<> MetagameItemClient::Ask(const std::string& route, const json::Value& parameters) const {
  return _services.queue->RequestAsync("metagame." + route, parameters, net::kRetryOrRestart).WithoutValue();
}

// Throws for requests that the back end would refuse, because a refusal restarts the game.
static void Require(bool isAllowed, const std::string& otherwise) {
  if (!isAllowed) throw core::InvalidOperation(otherwise);
}

void MetagameItemClient::RequireOpen(int32_t deckId) const {
  Require(!_services.caches->PlayerInventoryCache->GetDecks().at(deckId)->Locked, "this deck is closed");
}

// Reads the deck's tab and character from the cache at the time of the call. Callers add their own
// keys to these three or send them as they are.
json::Value MetagameItemClient::OfDeck(int32_t deckId) const {
  const PlayerInventoryCache& inventory = *_services.caches->PlayerInventoryCache;
  return json::Object({{"deck", deckId},
                       {"deckChar", inventory.GetDeckTabIndex(deckId)},
                       {"characterId", std::string(inventory.GetDecks().at(deckId)->CharacterItemId())}});
}

// Call before the cache changes, as the report names the replaced card.
void MetagameItemClient::ReportEquipped(const std::string& itemId, std::string_view location,
                                        bool isAutomatic, int32_t deckId) const {
  const Deck& deck = *_services.caches->PlayerInventoryCache->GetDecks().at(deckId);
  // The replaced card is the one of the same type as the new one. If the deck has none, the report
  // gets an empty id.
  const PlayerItemInfo* const old =
      deck.TryGetItemInfo(_services.items->GetItemConfig(itemId).MetagameInfo.Type);
  _services.analytics->EquippedNewCard(itemId, old ? old->ItemId : "", location, isAutomatic, deckId);
}

// This isn't a coroutine, so a card that doesn't fit throws from the call itself, not through the
// returned task. The check comes before the report and the cache change, so a refused card reaches
// neither.
core::Task<> MetagameItemClient::EquipItem(const std::string& itemId, std::string_view location,
                                           std::optional<int32_t> deckId, bool isAutomatic) {
  PlayerInventoryCache& inventory = *_services.caches->PlayerInventoryCache;
  const int32_t deck = deckId.value_or(inventory.ActiveDeckId());
  Require(inventory.CanEquip(itemId, deck), "this deck doesn't take card " + itemId);
  json::Value wish = OfDeck(deck);
  wish.Set("itemId", itemId);
  ReportEquipped(itemId, location, isAutomatic, deck);
  inventory.EquipItem(itemId, deck);
  return Ask("itemHandler.equipItem", wish);
}

core::Task<> MetagameItemClient::EquipSkin(const std::string& skinId, std::string_view location,
                                           std::optional<int32_t> deckId) {
  PlayerInventoryCache& inventory = *_services.caches->PlayerInventoryCache;
  const int32_t deck = deckId.value_or(inventory.ActiveDeckId());
  Require(inventory.CanWear(skinId, deck), "nobody in this deck wears outfit " + skinId);
  json::Value wish = OfDeck(deck);
  wish.Set("skinId", skinId);
  _services.analytics->EquippedNewSkin(skinId, location);
  inventory.EquipSkin(skinId, deck);
  return Ask("itemHandler.equipSkin", wish);
}

core::Task<> MetagameItemClient::CopyDeck(std::span<const std::string> itemIds, int32_t deckId,
                                          std::string_view location) {
  PlayerInventoryCache& inventory = *_services.caches->PlayerInventoryCache;
  // Checks all cards before the first is reported or equipped. If the third of eight doesn't fit,
  // the deck keeps its cards and nothing is reported.
  for (const std::string& id : itemIds)
    Require(inventory.CanEquip(id, deckId), "this deck doesn't take card " + id);
  json::Value wish = OfDeck(deckId);
  wish.Set("itemIds", json::From(std::vector(itemIds.begin(), itemIds.end())));
  // The reports come before EquipManyItems, since each looks up the card that it replaces. All are
  // marked as automatic.
  for (const std::string& id : itemIds) ReportEquipped(id, location, true, deckId);
  inventory.EquipManyItems(itemIds, deckId);
  return Ask("itemHandler.copyCharacterDeck", wish);
}

core::Task<> MetagameItemClient::EquipDeck(int32_t deckId) {
  RequireOpen(deckId);
  PlayerInventoryCache& inventory = *_services.caches->PlayerInventoryCache;
  const std::string form(inventory.GetDecks().at(deckId)->CharacterItemId()),
      before = inventory.GetPreferredForm(form), primary(_services.items->ResolvePrimary(form));
  // Without a stored preference, the primary form counts as the one selected so far. With primary
  // form A and other form B, a deck of A then sends no extra request, while a deck of B selects B
  // first. The returned task doesn't include that request.
  if (form != (before.empty() ? primary : before)) SelectCharacterForm(primary, form).Forget();
  inventory.EquipDeck(deckId);
  return Ask("itemHandler.equipCharacterDeck", OfDeck(deckId));
}

core::Task<> MetagameItemClient::SelectDeck(int32_t deckId) {
  RequireOpen(deckId);
  const json::Value wish = OfDeck(deckId);
  _services.caches->PlayerInventoryCache->ChangeDefaultDeckByCharacter(wish["characterId"].Text(), deckId);
  return Ask("itemHandler.selectCharacterDeck", wish);
}

core::Task<> MetagameItemClient::PersistCharacterDecks(const std::string& characterId,
                                                       std::span<const int32_t> deckIds) {
  _services.caches->PlayerInventoryCache->MarkDecksAsPersisted(deckIds);
  return Ask("itemHandler.persistCharacterDecks",
             json::Object({{"characterId", characterId},
                           {"deckIds", json::From(std::vector(deckIds.begin(), deckIds.end()))}}));
}

// Waits for the answer before changing the cache, because a name can be turned down by a normal
// answer. The name is taken by value, as it is used again after the wait.
core::Task<bool> MetagameItemClient::ChangeDeckName(int32_t deckId, std::string newName) {
  const auto inventory =
      _services.caches->PlayerInventoryCache;  // this client may be gone when the answer comes
  json::Value wish = OfDeck(deckId);
  wish.Set("name", newName);
  const json::Value answer = co_await _services.queue->RequestAsync(
      "metagame.itemHandler.changeCharacterDeckName", wish, net::kRetryOrRestart);
  // Only an explicit false refuses the name; any other value counts as consent.
  if (answer["isvalid"] == json::Value(false)) co_return false;
  inventory->ChangeDeckName(deckId, newName);
  co_return true;
}

core::Task<> MetagameItemClient::SelectCharacterForm(const std::string& characterId,
                                                     const std::string& formId) {
  _services.caches->PlayerInventoryCache->SetPreferredForm(characterId, formId);
  return Ask("itemHandler.selectCharacterForm",
             json::Object({{"characterId", characterId}, {"formId", formId}}));
}

core::Task<> MetagameItemClient::LoadInventory() {
  const Services services = _services;  // this client may be gone when the answer comes
  json::Value answer;
  bool hasChanged = false;
  // An answer is only used if neither cache reported a change while it was on its way; otherwise
  // the inventory is requested again. The flag stands outside the body because the condition of a
  // do loop can't see names declared inside.
  do {
    hasChanged = false;  // set if the player changes something that the answer doesn't contain
    const auto notice = [&hasChanged](const auto&) { hasChanged = true; };
    const core::Connection changing[] = {
        services.caches->PlayerInventoryCache->AddCacheObserverCallback(notice, /*addOnly=*/true),
        services.caches->CharacterTrophyCache->AddCacheObserverCallback(notice, /*addOnly=*/true)};
    answer = co_await services.queue->RequestAsync("metagame.itemHandler.getInventory", json::Object(),
                                                   net::kMayFail);
  } while (hasChanged);
  UpdateInventoryCache(*services.caches, answer["inventory"]);
}

core::Task<> MetagameItemClient::ChangeStarChampion(const std::string& championId) {
  const auto road = _services.caches->TrophyRoadCache;
  _services.caches->CharacterTrophyCache->ChangeStarCharacter(championId);
  road->RegisterStarChampionChange();
  const json::Value wish = json::Object({{"championID", championId}});
  const core::Task<> request = Ask("starChampionHandler.changeStarChampion", wish);
  // Waits for the end without throwing, so that the road is updated either way. The second wait on
  // the same task then passes a failure on to the caller.
  co_await request.Ended();
  road->UpdateData().Forget();  // even after a failure, as the road depends on the star champion
  co_await request;
}

core::Task<> MetagameItemClient::UpgradeItem(const std::string& itemId, bool useGems) {
  PlayerInventoryCache& inventory = *_services.caches->PlayerInventoryCache;
  const std::string id(_services.items->ResolvePrimary(itemId));
  const PlayerItemInfo* const card = inventory.GetPlayerItemInfo(id);
  if (!card) throw core::OutOfRange("the player has no card " + id);
  // The price depends on the level before the upgrade, so it is read before UpgradeItem. For a
  // card at level 4, it is the entry for 4, not for 5.
  const int32_t coins = _services.items->GetItemConfig(id)
                            .MetagameInfo.GetMetagameItemUpgradeInfo(card->Level)
                            .SoftCurrencyCost;
  // Payment comes before the upgrade, so if Pay throws, the card keeps its level and no request is
  // sent.
  _services.caches->PlayerShopCache->Pay(BuyInfo{.SoftCurrency = coins}, useGems);
  inventory.UpgradeItem(id);
  return Ask("itemHandler.upgradeItem", json::Object({{"itemId", id}, {"useGem", useGems}}));
}

// Unlike MarkManyItemsAsSeen, this sends the request even if the card isn't new.
core::Task<> MetagameItemClient::MarkItemAsSeen(const std::string& itemId) {
  _services.caches->PlayerInventoryCache->MarkManyCardsAsSeen({&itemId, 1});
  return Ask("itemHandler.itemSeen", json::Object({{"itemId", itemId}}));
}

void MetagameItemClient::MarkManyItemsAsSeen(std::span<const std::string> itemIds) {
  PlayerInventoryCache& inventory = *_services.caches->PlayerInventoryCache;
  // Only cards that the player has and that are still new cause a request. This must run before
  // the cache is changed below, because marking the cards as seen would take away the flag that is
  // tested here.
  for (const std::string& id : itemIds)
    if (const PlayerItemInfo* card = inventory.GetPlayerItemInfo(id); card && card->IsNew)
      Ask("itemHandler.itemSeen", json::Object({{"itemId", id}})).Forget();
  inventory.MarkManyCardsAsSeen(itemIds);
}

core::Task<> MetagameItemClient::DismissPurchaseWithGemsBadge(const std::string& itemId) {
  const std::string id(_services.items->ResolvePrimary(itemId));  // both forms of a champion share the badge
  _services.caches->PlayerInventoryCache->DismissGemBadge(id);
  return Ask("itemHandler.purchaseWithGemsBadgeDismissed", json::Object({{"itemId", id}}));
}

core::Task<> MetagameItemClient::MarkItemFavorite(const std::string& itemId) {
  _services.caches->PlayerInventoryCache->MarkItemFavorite(itemId);
  return Ask("itemHandler.favoriteItem", json::Object({{"itemId", itemId}}));
}

core::Task<> MetagameItemClient::UnmarkItemFavorite(const std::string& itemId) {
  _services.caches->PlayerInventoryCache->UnmarkItemFavorite(itemId);
  return Ask("itemHandler.unfavoriteItem", json::Object({{"itemId", itemId}}));
}

core::Task<> MetagameItemClient::EquipBooster(std::string boosterId, bool isEquipped) {
  const auto boosters = _services.caches->PlayerBoosterInventoryCache;
  const json::Value wish = json::Object({{"boosterID", boosterId}, {"equippedStatus", isEquipped}});
  // A failure throws here and skips the update, so the cache keeps the old status.
  co_await Ask("boosterHandler.equipBooster", wish);
  boosters->UpdateEquippedBooster(boosterId, isEquipped);
}

core::Task<> MetagameItemClient::BuyItemWithWildcard(std::string itemId, int32_t amount) {
  const auto caches = _services.caches;
  const std::string wildcard(caches->PlayerBoosterInventoryCache->GetWildcardBoosterIdByItemId(itemId));
  // Both caches change before the request. Buying 3 with 10 copies and 5 wildcards leaves 13 and
  // 2, which are compared with the answer later.
  caches->PlayerInventoryCache->EarnItem(itemId, amount);
  caches->PlayerBoosterInventoryCache->IncreaseBoosterAmount(wildcard, -amount);
  const json::Value wish = json::Object({{"itemId", itemId}, {"amount", amount}});
  const json::Value answer =
      co_await _services.queue->RequestAsync("metagame.wildcardsHandler.buyItem", wish, net::kRetryOrRestart);
  const int32_t copies = caches->PlayerInventoryCache->GetCopiesOwned(itemId),
                wildcards = (*caches->PlayerBoosterInventoryCache)[wildcard].Quantity;
  // A difference is only logged. The caches keep their own amounts, and the task still succeeds.
  if (answer["itemAmount"] != json::Value(copies) || answer["wildcardAmount"] != json::Value(wildcards))
    logging::Error(
        "Mismatching item amounts after buying item with wildcard. Item: {copies} - {copiesThere}, Wildcard: "
        "{wildcards} - {wildcardsThere}",
        {copies, json::Write(answer["itemAmount"]), wildcards, json::Write(answer["wildcardAmount"])});
}

}  // namespace metagame
