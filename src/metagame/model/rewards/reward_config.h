#pragma once

#include "match/simulation/config/i_metagame_boosters_config.h"
#include "metagame/model/rewards/bag_prize_distribution.h"
#include "metagame/model/rewards/reward_base.h"

namespace metagame {

using match::BoosterConfig;

class ItemConfig;
struct SkinConfig;

ENUM(RewardCategory, int32_t, BagRewardCategory, ItemRewardCategory, SkinRewardCategory,
     SoftCurrencyRewardCategory, HardCurrencyRewardCategory, BoosterRewardCategory,
     BullseyeTicketRewardCategory, TowerOfFortuneTicketRewardCategory, TokenRewardCategory,
     SurpriseRewardCategory, RandomItemByRarityCategory, TitleRewardCategory,
     SignatureMoveShardRewardCategory, SignatureMoveRewardCategory)

ENUM(BagConfigType, int32_t, FreeBag, VictoryBag, MatchBag)

// A kind of bag as a reward. The id describes it completely, except for its contents: "match::king::Tour3",
// "free::Tour1".
struct BagRewardConfig {
  std::string Id;
  BagConfigType Type = BagConfigType::FreeBag;
  std::string TourId, Subtype;  // only match bags have subtypes
  MetagameBagPrizeDistribution PrizeDistribution;

  BagRewardConfig(BagConfigType type, std::string tourId, std::string subtype,
                  MetagameBagPrizeDistribution prizeDistribution);

  static std::string CreateBagRewardId(BagConfigType type, std::string_view tourId, std::string_view subtype);
  static std::string_view ExtractBagSubtype(std::string_view bagRewardId);  // only for match bags
  static std::string_view ExtractBagTourId(std::string_view bagRewardId);   // only for match bags
};

class IncompatibleRewardConfigException : public core::Error {
 public:
  IncompatibleRewardConfigException(std::string_view rewardId, RewardCategory category);
};

// What a reward's id stands for. Currencies, tickets and titles have no content.
struct RewardConfig {
  std::string Id;
  RewardCategory Category{};
  std::variant<std::monostate, const ItemConfig*, const SkinConfig*, const BoosterConfig*,
               std::shared_ptr<const BagRewardConfig>>
      Content;

  // These throw IncompatibleRewardConfigException if the content is of another category.
  const ItemConfig& Item() const;
  const SkinConfig& Skin() const;
  const BoosterConfig& Booster() const;
  const BagRewardConfig& Bag() const;
};

// A reward that screens can show.
struct Reward : RewardBase {
  std::shared_ptr<const RewardConfig> Config;

  RewardCategory Category() const { return Config->Category; }
};

struct RewardExtensions {
  using Rewards = std::vector<std::shared_ptr<Reward>>;

  static int32_t GetSoftCurrencyQuantity(const Rewards& rewards);
  static int32_t GetHardCurrencyQuantity(const Rewards& rewards);
  static std::map<RewardCategory, Rewards> MapByCategory(const Rewards& rewards);  // order is kept
};

}  // namespace metagame
