#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/seasons/quest_types.h"

namespace foundation {
class IClock;
}

namespace metagame {

class ItemConfigCollection;
class MetagameQuestsConfig;
class MetagameRewardTrackConfig;
class SkinConfigCollection;

struct QuestRewards {
  int32_t QuestChestPoints = 0, RewardTrackPoints = 0;  // for the victory bag, and for the season's track
  PackReward Reward;

  int32_t GetPoints(bool premiumEnabled) const {
    return premiumEnabled ? RewardTrackPoints : QuestChestPoints;
  }
  QuestRewardType GetMainRewardType() const;
  int32_t GetMainRewardAmount() const;
};

// The character, stroke, tour or the like that a quest's texts mention.
struct QuestParameter {
  std::string Text;    // shown as it is if Key is empty
  std::string Key;     // text key, shown instead of Text
  std::string ItemId;  // the item whose name goes into the text of Key; may be empty

  bool operator==(const QuestParameter&) const = default;
};

// A task of the player.
struct Quest {
  static constexpr std::string_view kSeasonalTemplatePrefix = "Seasonal";

  std::string Id, TemplateId;
  std::string SeasonId;                                   // empty: belongs to no season
  core::OrderedMap<std::string, std::string> Parameters;  // the first one appears in the quest's texts
  QuestType Type = QuestType::Null;
  int32_t Score = 0, TargetScore = 0;
  QuestDifficulty Difficulty = QuestDifficulty::Null;
  bool Claimed = false, Rerolled = false;
  QuestRewards Rewards;
  int64_t ExpiresAtUnixTimestamp = 0;

  // `group` is the player's group in the quests document.
  static Quest Read(const json::Value& data, const MetagameQuestsConfig& quests,
                    const MetagameRewardTrackConfig& rewardTrack, std::string_view group);
  json::Value Write() const;  // in the shape that Read takes

  std::string_view BaseTemplateId() const;  // a quest and its seasonal version have the same one
  bool Completed() const { return Score >= TargetScore; }
  bool Claimable() const { return Completed() && !Claimed; }
  bool IsPremium() const { return Type == QuestType::Premium || Type == QuestType::SeasonalPremium; }
  bool IsSeasonal() const { return Type == QuestType::Seasonal || Type == QuestType::SeasonalPremium; }
  int64_t RemainingTimeInSeconds(const foundation::IClock& clock) const;  // not below 0
  bool Expired(const foundation::IClock& clock) const { return RemainingTimeInSeconds(clock) == 0; }
  bool IsFromPreviousSeason(std::string_view currentSeasonId) const;
  // Empty if there is none.
  std::string_view IconType(const MetagameQuestsConfig& quests, std::string_view tourId) const;

  // Keys of the quest's texts. The name has a placeholder for the quest's parameter. The description has one
  // for the parameter, if there is one, and then one for the target score.
  std::string NameKey() const { return std::string("quest_name_").append(BaseTemplateId()); }
  std::string ShortDescriptionKey() const {
    return std::string("quest_short_description_").append(BaseTemplateId());
  }
  QuestParameter GetParameter(const ItemConfigCollection& items, const SkinConfigCollection& skins,
                              const std::function<std::string(const std::string& itemId)>& itemNameKey) const;
};

}  // namespace metagame
