/*
 * Converts quest enumerations to their names in documents and back, using one table per
 * enumeration. A name's position in its table is the enumeration's value, so both must be changed
 * together and in the same order.
 */
#include "metagame/model/seasons/quest_types.h"

namespace metagame {
namespace {

// Indexed by the enumerations' values.
constexpr std::string_view kTypes[] = {"premium",  "lifetime",        "daily",
                                       "seasonal", "seasonalPremium", "lifetimeTest"};
constexpr std::string_view kDifficulties[] = {"easy", "medium", "hard"};
constexpr std::string_view kRewardTypes[] = {"soft", "hard", "item", "bag", "ticket"};

// The match is exact, including case: "hard" is at position 2 and gives Hard, while "Hard" gives
// Null.
template <class E>
E Parse(std::span<const std::string_view> names, std::string_view text) {
  const auto name = std::ranges::find(names, text);
  return name == names.end() ? E::Null : static_cast<E>(name - names.begin());
}

// A Null of -1 becomes a huge size_t and QuestRewardType::Null is 5, just past its table, so a
// single comparison catches both.
std::string_view NameOf(std::span<const std::string_view> names, auto value, std::string_view other = {}) {
  const auto index = static_cast<size_t>(value);
  return index < names.size() ? names[index] : other;
}

}  // namespace

QuestType QuestUtils::StringToQuestType(std::string_view type) { return Parse<QuestType>(kTypes, type); }
std::string_view QuestUtils::QuestTypeToString(QuestType type) { return NameOf(kTypes, type); }

QuestDifficulty QuestUtils::StringToQuestDifficulty(std::string_view difficulty) {
  return Parse<QuestDifficulty>(kDifficulties, difficulty);
}
std::string_view QuestUtils::QuestDifficultyToString(QuestDifficulty difficulty) {
  return NameOf(kDifficulties, difficulty);
}

std::string_view QuestUtils::QuestRewardTypeToString(QuestRewardType type) {
  return NameOf(kRewardTypes, type, "unknown");
}

}  // namespace metagame
