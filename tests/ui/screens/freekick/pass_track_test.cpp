#include "ui/screens/freekick/pass_track.h"

#include <gtest/gtest.h>

#include "metagame/events/free_kick_pass.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/rewards/reward_config.h"

namespace ui {
namespace {

using metagame::FreeKickPassDto;
using metagame::PackReward;

FreeKickPassDto PassWith(int32_t score, bool isPaid = false) {
  FreeKickPassDto pass{.InstanceId = "june", .Score = score, .PaidUnlocked = isPaid};
  for (const int32_t required : {10, 20, 30})
    pass.Milestones.push_back({.RequiredScore = required,
                               .Tier = required / 10,
                               .FreeReward = {{.Amount = 5, .RewardKind = "coins"}},
                               .PaidReward = {{.Amount = 2, .RewardKind = "gems"}}});
  return pass;
}

TEST(FreeKickPassTrackTest, ShowsWhatCanBeClaimedWhatWaitsForItAndWhatIsLocked) {
  using enum TrackPrizeState;
  FreeKickPassDto pass = PassWith(25, true);
  pass.Milestones[0].FreeClaimed = true;
  TrackData track = FreeKickPassRewardTrackBinder::Build(pass);
  const auto states = [&](TrackPrizeState TrackItemData::*lane) {
    std::vector<TrackPrizeState> all;
    for (const TrackItemData& item : track.Rewards) all.push_back(item.*lane);
    return all;
  };
  EXPECT_EQ(states(&TrackItemData::FreeState), (std::vector{Claimed, Unlocked, Locked}));
  EXPECT_EQ(states(&TrackItemData::PremiumState), (std::vector{Unlocked, Ready, Locked}));
  EXPECT_EQ(track.LastUnlocked, 1);
  EXPECT_EQ(track.LastClaimed, 0);
  track = FreeKickPassRewardTrackBinder::Build(PassWith(25));
  EXPECT_EQ(states(&TrackItemData::PremiumState), (std::vector{Locked, Locked, Locked}));
}

TEST(FreeKickPassTrackTest, FillsTheBarFromWhatWasSeen) {
  metagame::MetagameFreeKickPassCache cache(std::make_shared<metagame::NullLifetimeEvents>());
  EXPECT_EQ(FreeKickPassStateBuilder::Build(cache, nullptr).TrackLevel, 0);
  const auto at = [&](int32_t score) {
    cache.UpdateCache(json::From(PassWith(score), {.naming = json::Naming::LowerCamel}));
    cache.MarkSeenReachedScore(5);
    return FreeKickPassStateBuilder::Build(cache, nullptr);
  };
  const BattlePassState half = at(25);
  EXPECT_EQ(half.PreviousScore, 5);
  EXPECT_EQ(half.PreviousTargetScore, 10);
  EXPECT_EQ(half.CurrentScore, 5);
  EXPECT_EQ(half.CurrentTargetScore, 10);
  EXPECT_EQ(half.TrackLevel, 3);
  EXPECT_TRUE(half.UnlockedNewMilestone && !half.IsComplete);
  const BattlePassState full = at(31);
  EXPECT_TRUE(full.IsComplete && !full.UnlockedNewMilestone);
}

TEST(FreeKickPassTrackTest, PrizesBecomeWhatThePlayerGets) {
  const std::string bag =
      metagame::BagRewardConfig::CreateBagRewardId(metagame::BagConfigType::MatchBag, "Tour2", "gold");
  const std::array rewards{metagame::FreeKickPassRewardDto{100, "coins", "", ""},
                           metagame::FreeKickPassRewardDto{1, "chest", "gold", bag},
                           metagame::FreeKickPassRewardDto{4, "common", "", ""},
                           metagame::FreeKickPassRewardDto{2, "token", "", "free_kick"}};
  const PackReward pack = FreeKickPassPackRewardAdapter::FromDto(rewards);
  EXPECT_EQ(pack.SoftCurrency, 100);
  EXPECT_EQ(pack.Chests.at("gold"), 1);
  EXPECT_EQ(pack.ChestsTour, "Tour2");
  EXPECT_EQ(pack.Items.at("common"), 4);
  EXPECT_EQ(pack.Tickets.at("free_kick"), 2);
  EXPECT_TRUE(FreeKickPassPackRewardAdapter::FromDto({}).NoReward);
}

}  // namespace
}  // namespace ui
