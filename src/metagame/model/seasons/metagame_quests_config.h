#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/seasons/quest_types.h"

namespace json {
class Value;
}

namespace metagame {

using PointsByDifficulty = core::OrderedMap<QuestDifficulty, int32_t>;

// What quests are worth and how often players can exchange them, for each group of players. Groups without a
// segment of their own use the first one.
class MetagameQuestsConfig {
 public:
  static constexpr int32_t PointsLeftToConsiderQuestAlmostCompleted = 1,
                           PercentageToConsiderQuestAlmostCompleted = 90;

  void UpdateConfig(const json::Value& data);

  // Points towards the victory bag. 0 for types that give none.
  int32_t GetQuestChestPoints(std::string_view group, QuestType type, QuestDifficulty difficulty) const;
  int32_t FreeMaxNumberOfRerolls(std::string_view group) const { return Find(group).rerolls; }
  int32_t PremiumMaxNumberOfRerolls(std::string_view group) const { return Find(group).premiumRerolls; }
  // Icons by quest template.
  const core::OrderedMap<std::string, std::string>& QuestIconTypes(std::string_view group) const {
    return Find(group).iconTypes;
  }

 private:
  struct Segment {
    std::string group;
    int32_t rerolls = 0, premiumRerolls = 0;
    core::OrderedMap<std::string, std::string> iconTypes;
    core::OrderedMap<QuestType, PointsByDifficulty> chestPoints;
  };
  const Segment& Find(std::string_view group) const;

  std::vector<Segment> _segments{Segment()};  // never empty
};

// The season's points for matches and quests.
class MetagameRewardTrackConfig {
 public:
  void UpdateConfig(const json::Value& data);

  int32_t GetMatchPoints(int32_t score) const { return score * _pointMultiplier; }  // the player's own score
  int32_t GetQuestPoints(QuestType type, QuestDifficulty difficulty) const;

 private:
  int32_t _pointMultiplier = 0;
  PointsByDifficulty _claimValue;
  core::OrderedMap<QuestType, PointsByDifficulty> _claimValueByClass;  // takes precedence over _claimValue
};

}  // namespace metagame
