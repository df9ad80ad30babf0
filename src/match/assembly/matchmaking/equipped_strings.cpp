/*
 * Reads and replaces the racket string, which is stored as one of a player's equipped items.
 * UpdateMatchdata passes each eligible profile through WithString, which works on a copy, so a
 * refused string leaves the profile as it was.
 */
#include "match/assembly/matchmaking/equipped_strings.h"

#include "engine/core/log.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/physics_aggregator.h"

namespace match {

std::string StringOf(const PlayerGameplayProfile& profile) {
  const std::vector<PlayerItem>& items = profile.EquippedItems;
  // Searching backwards finds the last string first; the result is a reverse iterator, hence the
  // comparison with rend.
  const auto string = std::ranges::find(items.rbegin(), items.rend(), ItemType::STRING, &PlayerItem::Type);
  return string == items.rend() ? "" : string->Id;
}

std::optional<PlayerGameplayProfile> WithString(const PlayerGameplayProfile& profile,
                                                const std::string& itemId, const std::string& packId,
                                                const metagame::ItemConfigCollection& itemConfigs) {
  PlayerGameplayProfile changed = profile;
  // The pack changes even if the string stays.
  changed.ConsumablePackId = packId;
  if (!itemId.empty()) {
    // HasItem comes first, so that an unknown id isn't looked up. A known item that is no string
    // is refused as well.
    if (!itemConfigs.HasItem(itemId) || !itemConfigs.GetItemConfig(itemId).IsString()) return std::nullopt;
    // Removes all strings, however many there are, so that the new one is the only one left.
    std::erase_if(changed.EquippedItems,
                  [&](const PlayerItem& item) { return itemConfigs.GetItemConfig(item.Id).IsString(); });
    changed.EquippedItems.push_back({itemId, 0, ItemType::STRING});
  }
  // Must follow the swap, because the attributes are computed from the final list of items.
  changed.AttributesWrapper = metagame::PhysicsAggregator(itemConfigs).Aggregate(changed.EquippedItems);
  return changed;
}

void UpdateMatchdata(MatchData& match, const core::OrderedMap<int32_t, std::string>& playerItemIds,
                     const core::OrderedMap<int32_t, std::string>& playerPackIds,
                     const metagame::ItemConfigCollection& itemConfigs) {
  for (PlayerGameplayProfile* profile : {&match.P1, &match.P2}) {
    const auto itemId = playerItemIds.find(profile->Id);
    // A player without an announced item is skipped. For the others, `playerPackIds` must have an
    // entry under the same game id.
    if (itemId == playerItemIds.end() || profile->IsBot()) continue;
    if (auto changed = WithString(*profile, itemId->second, playerPackIds.at(profile->Id), itemConfigs))
      *profile = *std::move(changed);
    else
      logging::Error("{playerId} can't have {itemId}, which is no string",
                     {profile->PlayerId, itemId->second});
  }
}

}  // namespace match
