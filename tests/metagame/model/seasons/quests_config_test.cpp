/*
 * Checks how the quest settings and the reward track settings answer lookups, including those that
 * their documents don't cover. Both objects are queried before their first update as well, when
 * they answer 0. The lookups differ in how they treat a gap: some fall back to another entry, some
 * give 0 and one throws.
 */
#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "metagame/model/seasons/metagame_quests_config.h"

namespace metagame {
namespace {

using enum QuestDifficulty;

TEST(QuestsConfigTest, EachGroupOfPlayersHasItsSegment) {
  MetagameQuestsConfig quests;
  EXPECT_EQ(quests.FreeMaxNumberOfRerolls("a"), 0);
  quests.UpdateConfig(json::Parse(R"({"content": {"segments": [
    {"segmentationGroup": "a", "maxNumberOfRerolls": 1, "premiumMaxNumberOfRerolls": 3, "questIconTypes": {"Win": "cup"},
     "classes": {"daily": {"difficultyRewardsMapping": {"easy": "easy", "hard": "medium"}}, "of_later": {
                 "difficultyRewardsMapping": {}}},
     "questChestPoints": {"easy": 1, "medium": 2, "hard": 3}},
    {"segmentationGroup": "b", "maxNumberOfRerolls": 5, "premiumMaxNumberOfRerolls": 6, "questIconTypes": {},
     "classes": {}, "questChestPoints": {}}]}})"));
  // The points take two steps: daily "hard" is mapped to "medium", and "medium" is worth 2. A
  // difficulty missing from the mapping throws, while a class missing from the segment gives 0.
  EXPECT_EQ(quests.GetQuestChestPoints("a", QuestType::Daily, Hard), 2);
  EXPECT_THROW(quests.GetQuestChestPoints("a", QuestType::Daily, Medium), core::OutOfRange);
  EXPECT_EQ(quests.GetQuestChestPoints("a", QuestType::Lifetime, Easy), 0);
  EXPECT_EQ(quests.FreeMaxNumberOfRerolls("b"), 5);
  // A group without a segment gets the values of the first one, here "a" with 3.
  EXPECT_EQ(quests.PremiumMaxNumberOfRerolls("unlisted"), 3);
  EXPECT_EQ(quests.QuestIconTypes("a").at("Win"), "cup");
  EXPECT_THROW(quests.UpdateConfig(json::Parse(R"({"content": {"segments": []}})")), core::Format);
  // The refused document has left the earlier settings in place.
  EXPECT_EQ(quests.FreeMaxNumberOfRerolls("b"), 5);
}

TEST(QuestsConfigTest, TheSeasonCountsMatchesAndQuests) {
  MetagameRewardTrackConfig track;
  EXPECT_EQ(track.GetMatchPoints(12), 0);
  track.UpdateConfig(json::Parse(R"({"content": {"match": {"pointMultiplier": 3}, "quest": {
    "claimValue": {"easy": 10, "medium": null}, "claimValueByClass": {"daily": {"easy": 15}, "lifetime": null}}}})"));
  EXPECT_EQ(track.GetMatchPoints(12), 36);
  // The value by class wins over the general one, 15 against 10. Where the class is null, as for
  // lifetime, the general value applies.
  EXPECT_EQ(track.GetQuestPoints(QuestType::Daily, Easy), 15);
  EXPECT_EQ(track.GetQuestPoints(QuestType::Lifetime, Easy), 10);
  EXPECT_EQ(track.GetQuestPoints(QuestType::Daily, Medium), 0);
  EXPECT_EQ(track.GetQuestPoints(QuestType::Daily, Hard), 0);
}

}  // namespace
}  // namespace metagame
