/*
 * Tracks which boosters the player holds and has equipped, fills the booster slots of decks from
 * that, and decides which booster unlock to present next. The inventory is loaded as a whole and
 * then adjusted as boosters are used, gained or equipped; ids that the configuration doesn't know
 * are kept out. Deck slots are copies, so a deck has to be populated again after the inventory
 * changes. Unlocks are remembered through lifetime events, separately from the amounts held.
 */
#include "metagame/inventory/player_booster_inventory_cache.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/player/lifetime_events.h"

namespace metagame {

void PlayerBoosterInventoryCache::UpdateCache(const json::Value& inventory) {
  // Filled completely before it replaces the old boosters, so an error while reading leaves them
  // untouched.
  Boosters boosters;
  for (auto& [id, booster] : json::Read<Boosters>(inventory.At("boosters"), json::Complete, "boosters"))
    if (_boostersConfig->IsValidBooster(id)) boosters.insert_or_assign(id, std::move(booster));
  _playerBoosters = std::move(boosters);
  NotifyObservers();
}

void PlayerBoosterInventoryCache::UpdateCache(const Amounts& consumedBoosters) {
  // Boosters that the player doesn't hold are skipped and get no entry. Observers are notified
  // even if nothing matched.
  for (const auto& [id, count] : consumedBoosters)
    if (const auto held = _playerBoosters.find(id); held != _playerBoosters.end())
      held->second.Quantity -= count;
  NotifyObservers();
}

// Returns a copy. For a booster that isn't held it has the id and default values, and unlike
// `operator[]` of a map this adds no entry.
BoosterInfo PlayerBoosterInventoryCache::operator[](const std::string& boosterId) const {
  const auto held = _playerBoosters.find(boosterId);
  return held == _playerBoosters.end() ? BoosterInfo{boosterId} : held->second;
}

const BoosterInfo* PlayerBoosterInventoryCache::GetBoosterEquipped(BoosterType type) const {
  for (const auto& [id, booster] : _playerBoosters)
    if (booster.IsEquipped && _boostersConfig->GetBoosterTypeSafe(id) == type) return &booster;
  return nullptr;
}

const BoosterInfo* PlayerBoosterInventoryCache::IncreaseBoosterAmount(const std::string& boosterId,
                                                                      int32_t quantity) {
  if (!_boostersConfig->IsValidBooster(boosterId)) return nullptr;
  BoosterInfo& booster = _playerBoosters.try_emplace(boosterId, BoosterInfo{boosterId}).first->second;
  // A negative quantity takes boosters away but never below zero: 3 held and -5 give 0, not -2.
  booster.Quantity = std::max(booster.Quantity + quantity, 0);
  NotifyObservers();
  // Looked up again because an observer may have called UpdateCache, after which `booster` would
  // refer to an entry that no longer exists.
  return &_playerBoosters.at(boosterId);
}

// Stores the amount as given and, unlike IncreaseBoosterAmount, doesn't notify observers.
void PlayerBoosterInventoryCache::SetBoosterAmount(const std::string& boosterId, int32_t amount) {
  if (_boostersConfig->IsValidBooster(boosterId))
    _playerBoosters.try_emplace(boosterId, BoosterInfo{boosterId}).first->second.Quantity = amount;
}

void PlayerBoosterInventoryCache::UpdateEquippedBooster(const std::string& boosterId, bool isEquipped) {
  const BoosterType type = _boostersConfig->GetBoosterType(boosterId);
  // Keeps at most one booster of a type equipped. If A is equipped and B of the same type is
  // chosen, A is cleared and B set in the same pass. With `isEquipped` false, all of that type are
  // cleared.
  for (auto& [id, booster] : _playerBoosters)
    if (_boostersConfig->GetBoosterTypeSafe(id) == type) booster.IsEquipped = isEquipped && id == boosterId;
  NotifyObservers();
}

std::string_view PlayerBoosterInventoryCache::GetWildcardBoosterIdByItemId(std::string_view itemId) const {
  const ItemConfig& item = _itemsConfig->GetItemConfig(itemId);
  // Kind comes before rarity: an epic string takes the string wildcard, not the epic one. Other
  // items go by rarity, and a rarity without a wildcard gives an empty id.
  if (item.IsCharacter()) return MetagameBoostersConfig::kWildcardCharacterId;
  if (item.IsString()) return MetagameBoostersConfig::kWildcardStringId;
  switch (item.MetagameInfo.Rarity) {
    case ItemRarity::COMMON: return MetagameBoostersConfig::kWildcardCommonId;
    case ItemRarity::RARE: return MetagameBoostersConfig::kWildcardRareId;
    case ItemRarity::EPIC: return MetagameBoostersConfig::kWildcardEpicId;
    default: return {};
  }
}

void PlayerBoosterInventoryCache::ReportWildcardCapReached(const std::string& boosterId,
                                                           const WildcardCapResult& result) {
  WildcardCapNudgeRequest request{boosterId, result.Rarity, result.Cap, result.WalletAfter};
  // At most one request waits for each rarity. A second one for the same rarity overwrites the
  // first in its old position, so the latest numbers are kept and the order doesn't change.
  const auto pending =
      std::ranges::find(PendingWildcardCapNudges, result.Rarity, &WildcardCapNudgeRequest::Rarity);
  if (pending == PendingWildcardCapNudges.end())
    PendingWildcardCapNudges.push_back(std::move(request));
  else
    *pending = std::move(request);
}

void DeckBoosters::Populate(Deck& deck, const PlayerBoosterInventoryCache& boosters,
                            const MetagameBoostersConfig& boostersConfig) {
  for (auto& [type, slot] : deck.Boosters) {
    if (const BoosterInfo* equipped = boosters.GetBoosterEquipped(type)) {
      slot = *equipped;
      continue;
    }
    // With nothing equipped, the slot shows the first configured booster of the type with the
    // amount held, which may be 0. If none is configured, the slot stays as it was.
    for (const auto& [id, booster] : boostersConfig.GetAllBoosters())
      if (booster.Type == type) {
        slot = {id, boosters[id].Quantity};
        break;
      }
  }
}

namespace {

// The key depends on the type, not the id, so boosters of one type share a single mark.
std::string BuildBoosterLifetimeKey(const BoosterConfig& booster) {
  return "booster_unlocked_" + std::string(core::Name(booster.Type));
}

}  // namespace

const BoosterConfig* BoostersLifetimeEvents::HasBoosterToUnlock(int32_t highestUnlockedTour) const {
  const BoosterConfig* first =
      _boostersConfig->GetBoosterConfig(MetagameBoostersConfig::kEnergyDrinkBoosterId);
  // Has to come before the loop, which dereferences `first` to get its tour number.
  if (!first || !_configuration->RemoteConfiguration().BoostersConfiguration.Enabled) return nullptr;
  // MinTour is an id, so it is translated into the tour's number before it can be compared with
  // `highestUnlockedTour`.
  const auto tourOf = [&](const BoosterConfig& booster) {
    return _tourConfig->GetTourById(booster.MinTour).TourNumber;
  };
  // Returns the first unseen booster within reach. For tours 3, 5 and 7 with 5 as the highest and
  // the one of tour 3 seen, that is the one of tour 5. It is returned again at each call until
  // MarkBoosterSeen is called for it.
  for (const BoosterConfig* booster :
       _boostersConfig->GetBoostersSortedByUnlockTour(*_tourConfig, tourOf(*first)))
    if (!HasSeen(*booster) && tourOf(*booster) <= highestUnlockedTour) return booster;
  return nullptr;
}

bool BoostersLifetimeEvents::HasSeen(const BoosterConfig& booster) const {
  return _lifetimeEvents->HasSeen(BuildBoosterLifetimeKey(booster));
}
void BoostersLifetimeEvents::MarkBoosterSeen(const BoosterConfig& booster) {
  _lifetimeEvents->MarkSeen(BuildBoosterLifetimeKey(booster));
}

}  // namespace metagame
