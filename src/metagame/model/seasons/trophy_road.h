/*
 * Plain data for the player's progress on the trophy road and the prizes along it. A
 * TrophyRoadProgressionStatus holds up to three progressions, each with its list of markers, and a
 * marker carries its prizes as a PrizesSpec. Apart from a few small queries the structs have no
 * behavior and enforce no rules on their values.
 */
#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/rewards/reward_base.h"

namespace metagame {

struct PrizeSpecItem {
  std::string Type;
  int32_t Min = 0, Max = 0;
};

struct PrizeSpecFixedItem {
  std::string ItemId;
  int32_t Min = 0, Max = 0;
};

// What may be won, as ranges.
struct PrizesSpec {
  std::vector<PrizeSpecItem> Currencies, RandomItems;
  std::vector<PrizeSpecFixedItem> FixedItems;
  // Keyed by rarity. GetRewardAndMaxAmountValuePairs reports that key and the entry's Max.
  core::OrderedMap<std::string, PrizeSpecItem> RandomItemsPerRarity;
  // Exact amounts by kind, not ranges.
  core::OrderedMap<std::string, int32_t> Tickets, Boosters, Chests;
  std::vector<std::string> Skins;

  std::vector<std::pair<std::string, int32_t>> GetRewardAndMaxAmountValuePairs() const;
};

enum class TrophyRoadMarkerState : int32_t { Undefined, Claimed, Achieved, Locked };

// A prize for reaching a number of trophies.
struct RoadMarker {
  std::string UID;
  int32_t markerID = 0;
  std::vector<std::string> tags;
  std::string type;
  int32_t trophyCount = 0;
  std::string tourID, celebrationMessageTitle, celebrationMessage, celebrationMessageIcon;
  PrizesSpec rewards;
  bool isSurprise = false, isPremium = false, isClaimed = false;

  // A claim outranks the trophy count, and it comes from the `claimed` argument, not from
  // isClaimed. The threshold is inclusive: with trophyCount 100 and no claim, 99 gives Locked and
  // 100 gives Achieved. Undefined is not returned.
  TrophyRoadMarkerState EvaluateState(int32_t maxTrophies, bool claimed) const {
    if (claimed) return TrophyRoadMarkerState::Claimed;
    return maxTrophies < trophyCount ? TrophyRoadMarkerState::Locked : TrophyRoadMarkerState::Achieved;
  }
};

struct GrandTourSeasonAssets {
  std::string assetBundleName, assetName, tourAsset, localizationKey;
  int32_t seasonNumber = 0;

  // An asset can only be located with both names, so one missing name already counts as empty.
  bool IsBundleEmpty() const { return assetName.empty() || assetBundleName.empty(); }
  bool IsTourEmpty() const { return tourAsset.empty(); }
  bool IsLocalizationEmpty() const { return localizationKey.empty(); }
};

struct TrophyRoadPlayerProgressionStatus {
  std::string name;
  std::vector<RoadMarker> markers;
  bool ongoing = false, separateGrandTour = false;
  std::string id;
  int32_t startMarker = 0, lastMarkerAchieved = 0, lastMarkerViewed = 0, lastMarkerClaimed = 0;
  int32_t maxTrophiesAchieved = 0, ranking = 0;
  std::optional<GrandTourSeasonAssets> grandTourCustomization;
  int32_t trophies = 0;
  // Kept as the text that was received; it isn't parsed into a time here.
  std::string endTime;
  int32_t minTrophiesToReset = 0, starChampionChangeCount = 0, starChampionChangeLimit = 0;
};

struct TrophyRoadProgressionStatus {
  // Each one is unset if the document has no such progression, so check before use.
  std::optional<TrophyRoadPlayerProgressionStatus> regularTours, grandTourCurrent, grandTourPrevious;
  // Rewards of markers that were claimed when the previous season ended. Sent only once, when the player gets
  // them.
  std::optional<RewardList> rewards;

  static TrophyRoadProgressionStatus Read(const json::Value& data);
};

}  // namespace metagame
