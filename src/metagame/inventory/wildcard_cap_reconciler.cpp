/*
 * Handles wildcards that reach their cap, in two separate parts. The reconciler corrects local
 * balances after the back end has converted surplus wildcards: it removes them, credits the card
 * copies or coins they became, and signals the cap once at the end. The evaluator changes nothing:
 * it filters and ranks the owned cards, then suggests the best one if the wildcards that fit it
 * have reached their cap.
 */
#include "metagame/inventory/wildcard_cap_reconciler.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/caches/player_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"

namespace metagame {
namespace {

void CreditConversion(const std::string& boosterId, const WildcardCapResult& result,
                      PlayerBoosterInventoryCache& boosters, IPlayerInventoryCache& inventory,
                      IMetagamePlayerCache& player, bool creditConvertedGold) {
  if (result.Converted < 1) return;
  // Converted wildcards were added along with the others, so they must go even if nothing can be
  // credited below. If 10 were granted and 3 converted, the balance falls by 3 and a net 7 remain.
  boosters.IncreaseBoosterAmount(boosterId, -result.Converted);
  if (!result.Conversion) return;
  const auto& [card, coins] = *result.Conversion;
  // A usable card takes precedence over coins. Coins count only if the card is missing, has no id
  // or has no quantity; a card that the player doesn't own is logged and not replaced by coins.
  if (card && !card->CardId.empty() && card->Qty > 0) {
    if (inventory.HasItem(card->CardId))
      inventory.AddItemAmount(card->CardId, card->Qty);
    else
      logging::Error(
          "Wildcard cap conversion credited card {card} (x{qty}) absent from local inventory; skipping local "
          "credit until next server sync.",
          {card->CardId, card->Qty});
  } else if (coins > 0) {
    // Tested inside the branch, so that coins left to the caller don't end up in the error below.
    if (creditConvertedGold) player.AddSoftCurrency(coins);
  } else {
    logging::Error(
        "Wildcard cap conversion for booster {boosterId} has neither a creditable card nor a gold fallback "
        "(converted={converted}); skipping local credit until next server sync.",
        {boosterId, result.Converted});
  }
}

// Rarity alone isn't enough: depending on it, wildcards go either to characters or to equipment,
// and cards of the other kind don't count.
bool IsSpentOn(ItemRarity rarity, const ItemConfig& item) {
  return item.MetagameInfo.Rarity == rarity &&
         (WildcardCapRarity::IsSpentOnCharacter(rarity) ? item.IsCharacter() : item.IsEquipment());
}

}  // namespace

void WildcardCapReconciler::Reconcile(std::span<const std::pair<std::string, WildcardCapResult>> results,
                                      PlayerBoosterInventoryCache& boosters, IPlayerInventoryCache& inventory,
                                      IMetagamePlayerCache& player, bool creditConvertedGold) {
  bool isReached = false;
  for (const auto& [boosterId, result] : results) {
    // Reported for each capped booster, before its balance is corrected. The general signal after
    // the loop comes once: two capped boosters give two reports and one signal.
    if (result.CapReached) boosters.ReportWildcardCapReached(boosterId, result);
    CreditConversion(boosterId, result, boosters, inventory, player, creditConvertedGold);
    isReached |= result.CapReached;
  }
  if (isReached) boosters.WildcardCapReached();
}

bool WildcardCapNudgeEvaluator::IsEligibleToReceiveWildcards(const ItemConfig& item,
                                                             const PlayerItemInfo& info) {
  // The highest level is ruled out before the copies for the next level are looked up. A card with
  // 7 of 10 copies qualifies; one with 10 of 10 doesn't, since it needs no wildcards to level up.
  return !item.IsString() && !item.IsStarterItem() && !item.MetagameInfo.IsMaxLevel(info.Level) &&
         item.MetagameInfo.GetCopiesForNextLevel(info.Level) > info.CopiesOwned;
}

int32_t WildcardCapNudgeEvaluator::CountOwnedOfRarity(ItemRarity rarity) const {
  // Counts different cards, not copies, and includes those that can't take more wildcards.
  return int32_t(std::ranges::count_if(_inventory.Inventory(), [&](const auto& card) {
    return IsSpentOn(rarity, _items.GetItemConfig(card.first));
  }));
}

const ItemConfig* WildcardCapNudgeEvaluator::TryFindEligibleCard(ItemRarity rarity, const Deck* deck) const {
  if (!WildcardCapRarity::IsSupportedByNudge(rarity)) return nullptr;
  const ItemConfig* best = nullptr;
  std::tuple<bool, int32_t, std::string_view> bestRank;
  for (const auto& [id, card] : _inventory.Inventory()) {
    const ItemConfig& item = _items.GetItemConfig(id);
    const ItemType type = item.MetagameInfo.Type;
    if (!IsSpentOn(rarity, item) || !IsEligibleToReceiveWildcards(item, *card)) continue;
    // The next line dereferences the deck's entry for this type, so it relies on this test.
    if (deck && !deck->HasItemEquipped(type)) continue;
    const bool isEquipped = deck && deck->TryGetItemInfo(type)->ItemId == id;
    const int32_t missing = item.MetagameInfo.GetCopiesForNextLevel(card->Level) - card->CopiesOwned;
    // The lowest rank wins, and false sorts before true. An equipped card that lacks 8 copies
    // therefore beats an unequipped one that lacks 2. The id settles ties, so the choice doesn't
    // depend on the inventory's order. Without a deck, only missing copies and id matter.
    const std::tuple rank(!isEquipped, missing, std::string_view(id));
    if (best && rank >= bestRank) continue;
    best = &item;
    bestRank = rank;
  }
  return best;
}

std::optional<WildcardCapDeferredNudge> WildcardCapNudgeEvaluator::NudgeTo(const ItemConfig* target,
                                                                           ItemRarity rarity) const {
  const int32_t cap = _configuration.RemoteConfiguration().WildcardsConfiguration.GetCap(core::Name(rarity));
  // A cap below 1 turns nudges off for this rarity.
  if (!target || cap < 1) return {};
  const std::string boosterId(_boosters.GetWildcardBoosterIdByItemId(target->Id));
  const int32_t amount = _boosters[boosterId].Quantity;
  // Reaching the cap is enough: with a cap of 100, an amount of 99 gives no nudge and 100 does.
  if (amount < cap) return {};
  return WildcardCapDeferredNudge{rarity, boosterId, amount, cap, target->Id, target->MetagameInfo.Type};
}

std::optional<WildcardCapDeferredNudge> WildcardCapNudgeEvaluator::TryFindChampionNudge(
    const std::string& preferredCharacterId) const {
  const PlayerItemInfo* preferred = _inventory.GetPlayerItemInfo(preferredCharacterId);
  const ItemConfig* target = preferred ? &_items.GetItemConfig(preferredCharacterId) : nullptr;
  // The null test must come first, since a null target also means that `preferred` is null and
  // can't be dereferenced. An unowned or unsuitable preference falls back to the best owned card,
  // whatever the deck holds.
  if (!target || !IsSpentOn(ItemRarity::UNIQUE, *target) ||
      !IsEligibleToReceiveWildcards(*target, *preferred))
    target = TryFindEligibleCard(ItemRarity::UNIQUE, nullptr);
  return NudgeTo(target, ItemRarity::UNIQUE);
}

std::optional<WildcardCapDeferredNudge> WildcardCapNudgeEvaluator::TryFindDeferredNudge(
    ItemRarity rarity, const Deck& deck) const {
  // Champions are left to TryFindChampionNudge, which needs no deck.
  if (rarity == ItemRarity::UNIQUE) return {};
  return NudgeTo(TryFindEligibleCard(rarity, &deck), rarity);
}

}  // namespace metagame
