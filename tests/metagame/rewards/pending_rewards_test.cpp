/*
 * Checks the store of rewards that a player has earned but not yet been shown, which is kept as
 * JSON text in the preferences under a key for each origin. The tests append lists, read them back
 * and also look at or overwrite the raw text, so they depend on the process-wide preferences being
 * set first.
 */
#include "metagame/rewards/pending_rewards.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/preferences.h"

namespace metagame {
namespace {

constexpr const char* kKey = "pending_rewards::PopABarrelMatch";
constexpr RewardOrigin kMatch = RewardOrigin::PopABarrelMatch, kMilestone = RewardOrigin::PopABarrelMilestone;

std::shared_ptr<RewardBase> Of(const char* id, int32_t quantity) {
  return std::make_shared<RewardBase>(id, quantity, nullptr);
}

TEST(PendingRewardsTest, RewardsWaitUntilTheyAreShown) {
  core::Preferences::DeleteAll();
  const auto wildcards = Of("wildcard", 5);
  wildcards->Metadata = std::make_shared<RewardMetadata>(WildcardCapResult{
      .Cap = 100, .Converted = 3, .Conversion = WildcardCapConversion{.Card = {{"shoes", 3}}}});
  PendingRewardsHelper::AppendPendingRewards(kMatch, {Of("softCurrency", 100), wildcards});
  // An id that already waits is added to its entry: 100 + 50 gives one entry of 150, so the list
  // has two entries and not three.
  PendingRewardsHelper::AppendPendingRewards(kMatch, {Of("softCurrency", 50)});
  PendingRewardsHelper::AppendPendingRewards(kMilestone, {Of("ticket", 1)});

  const RewardList waiting = PendingRewardsHelper::GetPendingRewards(kMatch);
  ASSERT_EQ(waiting.size(), 2);
  EXPECT_EQ(waiting[0]->Quantity, 150);
  EXPECT_EQ(waiting[1]->WildcardCap()->Conversion->Card->CardId, "shoes");
  EXPECT_NE(core::Preferences::GetText(kKey).find(R"("WildcardCapResult":{"Rarity":0)"), std::string::npos);

  PendingRewardsHelper::ClearPendingRewards(kMatch);
  EXPECT_FALSE(PendingRewardsHelper::HasPendingRewards(kMatch));
  EXPECT_TRUE(PendingRewardsHelper::HasPendingRewards(kMilestone));
}

TEST(PendingRewardsTest, AListThatCannotBeReadIsEmpty) {
  // Blank text, a JSON null, an entry without a quantity and JSON that is cut off. The append that
  // follows has to start a new list.
  for (const char* text : {"  ", "null", "[{\"Id\": \"softCurrency\"}]", "[{"}) {
    core::Preferences::SetText(kKey, text);
    const logging::Capture log;
    EXPECT_TRUE(PendingRewardsHelper::GetPendingRewards(kMatch).empty()) << text;
    PendingRewardsHelper::AppendPendingRewards(kMatch, {Of("ticket", 2)});
    EXPECT_EQ(PendingRewardsHelper::GetPendingRewards(kMatch).size(), 1) << text;
  }
}

}  // namespace
}  // namespace metagame
