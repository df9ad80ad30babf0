#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/rewards/bag_prices.h"
#include "metagame/model/rewards/bag_prize_distribution.h"
#include "metagame/model/rewards/reward_config.h"
#include "metagame/model/seasons/quest_types.h"

namespace metagame {

class ItemConfigCollection;
class MetagameQuestsConfig;
struct MetagameMatchBag;
struct PackReward;

// What players can expect in a bag.
struct BagSummary {
  int32_t TotalItems = 0, TotalStrings = 0;
  std::map<ItemRarity, int32_t> TotalPerRarity;  // has every rarity
  std::vector<BagItemPrize> Tickets;
};

// A kind of bag.
struct BagConfig {
  BagConfigType Type = BagConfigType::FreeBag;
  core::OrderedMap<std::string, float> RarityToProbability;
  core::OrderedMap<std::string, MetagameBagPrizeDistribution> PrizePerTour;  // by tour or tutorial id

  int32_t GetTotalItemsPerRarity(ItemRarity rarity, int32_t totalItems) const;
  BagSummary GetSummary(std::string_view tourId) const;  // throws if the tour doesn't have this bag
};

struct MatchBagConfig : BagConfig {
  std::string SubType;
  int64_t SecondsToOpen = 0;

  // Returns the key of a bag's contents in PrizePerTour: the bag's tutorial if it has one, else its tour.
  const std::string& PrizeKeyOf(const MetagameMatchBag& bag) const;
};

struct VictoryBagConfig : BagConfig {
  int32_t PointsToUnlock = 0;
  // Screens show a victory bag as a quest of this difficulty.
  QuestDifficulty QuestChestPointsDifficulty = QuestDifficulty::Null;
  int32_t RewardTrackClaimScore = 0;

  int32_t GetQuestChestPoints(const MetagameQuestsConfig& quests, std::string_view tourId) const;
};

struct FreeBagConfig : BagConfig {
  int32_t ClaimInterval = 0;  // seconds
};

// All kinds of bags: won in matches, for victories, and free ones.
class MetagameBagsConfig {
 public:
  static constexpr int32_t kUnlimitedRerolls = std::numeric_limits<int32_t>::max();

  void UpdateConfig(const json::Value& data, const ItemConfigCollection& items,
                    const MetagameBoostersConfig& boosters);

  const std::vector<MatchBagConfig>& GetMatchBagConfigs() const { return _matchBags; }
  const MatchBagConfig* GetMatchBagConfigWithType(std::string_view subType) const;  // null if unknown
  const VictoryBagConfig& GetVictoryBagConfig() const { return _victoryBag; }
  const FreeBagConfig& GetFreeBagConfig() const { return _freeBag; }

  int64_t GetTotalSecondsToOpen(std::string_view subType) const;
  AccelerationCosts GetMatchChestAccelerationCosts() const { return _accelerationCosts; }

  int32_t GetChestsRerolls(const PackReward& reward) const;
  int32_t GetChestsRerolls(std::string_view chestTourId, int32_t chestRerolls) const {
    return std::min(chestRerolls, GetMaxChestRerolls(chestTourId));
  }
  int32_t GetMaxChestRerolls(std::string_view tourId) const;

 private:
  std::vector<MatchBagConfig> _matchBags;
  VictoryBagConfig _victoryBag;
  FreeBagConfig _freeBag;
  std::vector<MatchChestAccelerationCost> _accelerationCosts;
  core::OrderedMap<std::string, int32_t> _maxRerolls;
};

}  // namespace metagame
