/*
 * Maps the trophy road's JSON to its structs and flattens a prize spec into pairs of name and
 * amount. TrophyRoadProgressionStatus::Read fills the tree of progressions, markers and prizes
 * through the field lists, then adds the rewards in a separate step, because RewardBase parses
 * those.
 */
#include "metagame/model/seasons/trophy_road.h"

#include "engine/core/fields.h"

using namespace metagame;

// Uses the member's own spelling as the JSON key, so renaming a member also changes the key that
// is read.
#define NAME(Field) \
  { #Field, &R::Field }
FIELDS(PrizeSpecItem, NAME(Type), NAME(Min), NAME(Max))
FIELDS(PrizeSpecFixedItem, NAME(ItemId), NAME(Min), NAME(Max))
FIELDS(PrizesSpec, NAME(Currencies), NAME(RandomItems), NAME(FixedItems), NAME(RandomItemsPerRarity),
       NAME(Tickets), NAME(Skins), NAME(Boosters), NAME(Chests))
FIELDS(RoadMarker, NAME(UID), NAME(markerID), NAME(tags), NAME(type), NAME(trophyCount), NAME(tourID),
       NAME(celebrationMessageTitle), NAME(celebrationMessage), NAME(celebrationMessageIcon), NAME(rewards),
       NAME(isSurprise), NAME(isPremium), NAME(isClaimed))
FIELDS(GrandTourSeasonAssets, NAME(assetBundleName), NAME(assetName), NAME(tourAsset), NAME(localizationKey),
       NAME(seasonNumber))
FIELDS(TrophyRoadPlayerProgressionStatus, NAME(name), NAME(markers), NAME(ongoing), NAME(separateGrandTour),
       NAME(id), NAME(startMarker), NAME(lastMarkerAchieved), NAME(lastMarkerViewed), NAME(lastMarkerClaimed),
       NAME(maxTrophiesAchieved), NAME(ranking), NAME(grandTourCustomization), NAME(trophies), NAME(endTime),
       NAME(minTrophiesToReset), NAME(starChampionChangeCount), NAME(starChampionChangeLimit))
FIELDS(TrophyRoadProgressionStatus, NAME(regularTours), NAME(grandTourCurrent), NAME(grandTourPrevious))
#undef NAME

namespace metagame {

// Keeps the upper bound and ignores Min: a currency with Min 5 and Max 10 yields its type with 10.
// Names aren't merged, so one that occurs twice gives two pairs.
std::vector<std::pair<std::string, int32_t>> PrizesSpec::GetRewardAndMaxAmountValuePairs() const {
  std::vector<std::pair<std::string, int32_t>> pairs;
  for (const auto& currency : Currencies) pairs.emplace_back(currency.Type, currency.Max);
  for (const auto& item : FixedItems) pairs.emplace_back(item.ItemId, item.Max);
  for (const auto& item : RandomItems) pairs.emplace_back(item.Type, item.Max);
  // The rarity, which is the map's key, serves as the name here, not the item's Type.
  for (const auto& [rarity, item] : RandomItemsPerRarity) pairs.emplace_back(rarity, item.Max);
  // Skins carry no amount, so each counts as one.
  for (const auto& skin : Skins) pairs.emplace_back(skin, 1);
  for (const auto* amounts : {&Tickets, &Boosters, &Chests})
    for (const auto& [kind, count] : *amounts) pairs.emplace_back(kind, count);
  return pairs;
}

TrophyRoadProgressionStatus TrophyRoadProgressionStatus::Read(const json::Value& data) {
  auto status = json::Read<TrophyRoadProgressionStatus>(data, json::Lenient, "trophy road");
  // Without the key the optional stays unset, which callers can tell apart from an empty list.
  if (data.Contains("rewards")) status.rewards = RewardBase::GetRewardContentFromJson(data, "rewards");
  return status;
}

}  // namespace metagame
