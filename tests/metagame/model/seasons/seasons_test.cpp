/*
 * Checks the reward track of a season and the season around it. Points go into the track's score,
 * each milestone reached takes its scoreToReach from that score, and the rest carries over to the
 * next one. Unlocking and claiming are separate steps with an index of their own per track, where
 * -1 means none so far. The season adds time to this: it reads a clock that the tests can move,
 * and refuses points once it has ended.
 */
#include <gtest/gtest.h>

#include "../clock_at.h"
#include "engine/core/engine_test.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/seasons/season.h"

namespace metagame {
namespace {

using Progress = RewardsTrack::Progress;

// Returns milestones with these scores. A negative one means that there is no reward.
std::string Milestones(std::initializer_list<int32_t> scores) {
  json::Value list = json::Array();
  for (const int32_t score : scores)
    list.Add(json::Object({{"scoreToReach", std::abs(score)},
                           {"tier", 1},
                           {"rewards", json::Object({{"softCurrency", score}, {"noReward", score < 0}})}}));
  return json::Write(list);
}

// Free and premium get the same milestones, so a difference between them in a test comes from
// unlocking or claiming alone.
RewardsTrack Tracks(std::initializer_list<int32_t> free, std::initializer_list<int32_t> extra = {}) {
  return RewardsTrack::Read(json::Parse(R"({"lastClaimedMilestone": {"free": -1, "premium": -1},
    "lastUnlockedMilestone": {"free": -1, "premium": -1}, "milestones": {"free": )" +
                                        Milestones(free) + R"(, "premium": )" + Milestones(free) +
                                        R"(, "extra": )" + Milestones(extra) + "}}"),
                            [] { return "Tour2"; });
}

TEST(RewardTrackTest, BonusesAtTheStartAreNotCounted) {
  std::vector<int32_t> numbers;
  for (const RewardTrackMilestone& milestone : Tracks({0, 0, 10, 20, 0, 30}).FreeTrack.Milestones)
    numbers.push_back(milestone.Number);
  // Milestones that need no points get the number 0. The others count from the first that needs
  // points, and a later zero still takes up a place: 30 is at index 5, less two leading zeros,
  // plus one, which gives 4.
  EXPECT_EQ(numbers, (std::vector{0, 0, 1, 2, 0, 4}));
}

TEST(RewardTrackTest, PointsUnlockMilestonesAndThenTheExtraTrack) {
  RewardsTrack tracks = Tracks({5, 5, 5}, {100, 50});
  // Progress starts with the score before and after, then the points added. Here two milestones
  // take 5 each from 12, which leaves 2.
  EXPECT_EQ(tracks.IncrementScore(12, false), (Progress{0, 2, 12, true, false}));
  EXPECT_EQ(tracks.PremiumTrack.LastUnlockedMilestoneIndex, -1);
  // The free track has passed two milestones that the premium track hasn't unlocked yet.
  EXPECT_EQ(tracks.ImmediatelyUnlockableMilestones().size(), 2);
  EXPECT_EQ(tracks.IncrementScore(1, true), (Progress{2, 3, 1, false, false}));
  // The score was 3, so there are 265 points. The last free milestone takes 5 and the extra ones
  // 250, which leaves 10.
  EXPECT_EQ(tracks.IncrementScore(262, false), (Progress{3, 10, 262, true, true}));
  // The extra milestones take 100, 50, and again 100 points.
  EXPECT_EQ(tracks.ExtraTrack.LastUnlockedMilestoneIndex, 2);
  // The extra milestones repeat in a cycle, so after 100, 50 and 100 the next one asks 50.
  EXPECT_EQ(tracks.TargetScore(), 50);
  // Three free and three extra milestones are open. The premium track has unlocked none.
  EXPECT_EQ(tracks.CountClaimableRewards(), 6);

  EXPECT_EQ(tracks.ClaimNextExtraMilestone().SoftCurrency, 100);
  EXPECT_EQ(tracks.ClaimNextExtraMilestone().SoftCurrency, 50);
  // One extra reward, the second 100, is still pending here and is given up.
  tracks.SkipPendingMilestones();
  EXPECT_FALSE(tracks.ClaimNextExtraMilestone().HasRewards());
  EXPECT_FALSE(tracks.HasClaimableRewards());
}

TEST(RewardTrackTest, StepsWithoutARewardAreSkipped) {
  RewardsTrack tracks = Tracks({1, -2, 3, -4});
  // The steps ask 1 + 2 + 3 + 4 = 10 points, so this unlocks them all.
  tracks.IncrementScore(10, false);
  EXPECT_EQ(tracks.FreeTrack.CountClaimableRewards(), 2);
  EXPECT_EQ(tracks.ClaimNextFreeMilestone().SoftCurrency, 1);
  // This list also holds the steps without a reward, at indexes 1 and 3, unlike the count above.
  EXPECT_EQ(tracks.GetRewardsToClaim().size(), 3);
  EXPECT_EQ(tracks.ClaimNextFreeMilestone().SoftCurrency, 3);
  EXPECT_EQ(tracks.FreeTrack.LastClaimedMilestoneIndex, 2);
  // The last step is unlocked and unclaimed, but it has no reward to give.
  EXPECT_FALSE(tracks.HasClaimableRewards());
  EXPECT_EQ(tracks.GetCollectedRewards().size(), 3);
}

TEST(RewardTrackTest, EmptyTracksHaveNothing) {
  RewardsTrack tracks = Tracks({});
  EXPECT_TRUE(tracks.IsComplete());
  EXPECT_EQ(tracks.FreeTrack.TargetMilestone(), nullptr);
  EXPECT_EQ(tracks.TargetScore() + tracks.PreviousTargetScore() + tracks.TargetMilestone(), 0);
  EXPECT_FALSE(tracks.IncrementScore(7, true));
  // Points are still added to the score when there is no milestone to reach, though no progress is
  // reported.
  EXPECT_EQ(tracks.Score, 7);
  EXPECT_FALSE(tracks.ClaimNextPremiumMilestone().HasRewards());
}

TEST(RewardTrackTest, AWrongExtraTrackIsLeftOut) {
  // One extra milestone that asks no points makes the whole extra track unavailable, while the
  // rest of the document is still read.
  EXPECT_FALSE(Tracks({5}, {100, 0}).ExtraTrack.IsAvailable());
  EXPECT_THROW(RewardsTrack::Read(json::Parse(R"({"milestones": {"free": [], "premium": []}})"), {}),
               core::Format);
}

struct SeasonTest : core::EngineTest {
  // The season asks for the tour through a callback that captures this fixture, so a season must
  // not outlive its test. The clock is shared, and changing it or the tour affects a season that
  // already exists.
  PlayerSeason Make(const char* season) {
    return {json::Parse(std::string(R"({"season": )") + season + R"(, "rewardsTrack": {
              "lastClaimedMilestone": {"free": -1, "premium": -1}, "milestones": {
                "free": [{"scoreToReach": 5, "tier": 0, "reachedAtTourId": "Tour1"}, {"scoreToReach": 5, "tier": 0}],
                "premium": []},
              "lastUnlockedMilestone": {"free": -1, "premium": -1}}})"),
            clock, std::make_shared<LifetimeEvents>(), [this] { return tour; }};
  }
  std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(1'700'000'000);
  std::string tour = "Tour3";
};

TEST_F(SeasonTest, RunsByTheUtcClock) {
  // The test's clock shows 2023-11-14T22:13:20Z.
  PlayerSeason season =
      Make(R"({"id": "s1", "start": "2023-11-14T13:13:20Z", "end": "2023-11-14T23:13:20Z"})");
  EXPECT_EQ(season.RemainingTime(), 3600);
  EXPECT_TRUE(season.Active() && season.CanShowEndTransition() && !season.CanShowStartTransition());
  EXPECT_TRUE(season.TokensExpired());
  const auto has = [](const std::string& tour) { return tour == "Tour3"; };
  EXPECT_TRUE(season.ShouldShowSeasonEnd(has));
  season.MarkSeen(PlayerSeason::kSeenSeasonEnd);
  // The end is shown once: the flag set above suppresses it, although the tour check still passes.
  EXPECT_FALSE(season.ShouldShowSeasonEnd(has));

  season.MarkSeen(PlayerSeason::kSeenUnlockedMilestone);
  EXPECT_TRUE(season.IncrementScore(5, false));
  // Reaching a milestone clears the flag, so that the new one can be announced.
  EXPECT_FALSE(season.HasSeen(PlayerSeason::kSeenUnlockedMilestone));
  season.UnlockPremiumTrack();
  // The premium track catches up with the index that the free track has reached.
  EXPECT_EQ(season.RewardsTrack.PremiumTrack.LastUnlockedMilestoneIndex, 0);

  // One second past the end. The five points would have unlocked the second milestone, but they
  // are dropped.
  clock->now += 3601;
  EXPECT_FALSE(season.IncrementScore(5, false));
  EXPECT_EQ(season.RewardsTrack.Score, 0);
  EXPECT_EQ(season.RemainingTime(), 0);
}

TEST_F(SeasonTest, BagsAreOfTheTourInWhichTheirMilestoneWasReached) {
  const PlayerSeason season =
      Make(R"({"start": "2023-11-14T13:13:20Z", "end": "2023-11-14T23:13:20+01:00"})");
  tour = "Tour4";  // reached since the season began
  const auto& milestones = season.RewardsTrack.FreeTrack.Milestones;
  // A milestone that stores its tour keeps it. The other one asks for the current tour when it is
  // queried, so it follows the change to Tour4.
  EXPECT_EQ(milestones[0].Rewards.ChestsTourId(), "Tour1");
  EXPECT_EQ(milestones[1].Rewards.ChestsTourId(), "Tour4");
  EXPECT_THROW(Make(R"({"start": "2023-11-14T13:13:20Z"})"), core::Format);
}

}  // namespace
}  // namespace metagame
