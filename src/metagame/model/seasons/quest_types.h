#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

ENUM(QuestType, int32_t, Premium, Lifetime, Daily, Seasonal, SeasonalPremium, LifetimeTest, Null = -1)
ENUM(QuestDifficulty, int32_t, Easy, Medium, Hard, Null = -1)
ENUM(QuestRewardType, int32_t, SoftCurrency, HardCurrency, Items, Chests, Tickets, Null)

// Names in documents, answers and reports. Unknown texts give Null, which has no name.
struct QuestUtils {
  static QuestType StringToQuestType(std::string_view type);
  static std::string_view QuestTypeToString(QuestType type);
  static QuestDifficulty StringToQuestDifficulty(std::string_view difficulty);
  static std::string_view QuestDifficultyToString(QuestDifficulty difficulty);
  static std::string_view QuestRewardTypeToString(QuestRewardType type);  // "unknown" for Null
};

}  // namespace metagame
