/*
 * Covers four small pieces of player progress: a milestone track, a free kick pass, expiring
 * tickets and the Grand Tour season. Each test builds its object from JSON or a struct and then
 * changes points or time. ClockAt holds a fixed number of Unix seconds, so expiry can be checked
 * at the exact second.
 */
#include <gtest/gtest.h>

#include "../clock_at.h"
#include "engine/core/fields.h"
#include "metagame/model/events/tickets.h"
#include "metagame/model/minigames/free_kick.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "metagame/model/seasons/grand_tour_season.h"

namespace metagame {
namespace {

TEST(MinigamesTest, PointsMakeLevelsAndRewards) {
  auto progress = json::Read<MinigameProgression>(json::Parse(R"({"currentXP": 0, "milestones": [
      {"type": "level", "requiredXP": 0},
      {"type": "reward", "requiredXP": 50, "rewards": [
          {"amount": 2, "rewardKind": "booster", "rewardGroup": "double_sp"}, {"rewardKind": "Coins"}]},
      {"type": "level", "requiredXP": 100, "rewards": [{"rewardKind": "coins"}]},
      {"type": "reward", "requiredXP": 200, "claimed": true, "rewards": [{"rewardKind": "gems"}]},
      {"type": "level", "requiredXP": 300}]})"));
  // A booster's kind comes from its rewardGroup. Kinds are matched by exact letters, so "Coins"
  // with a capital gives None.
  EXPECT_EQ(progress.Milestones[1].Rewards[0].RewardKind, RewardKind::DoubleSPs);
  EXPECT_EQ(progress.Milestones[1].Rewards[1].RewardKind, RewardKind::None);
  // Three milestones are levels, but the one at 0 XP is the starting point and isn't counted.
  EXPECT_EQ(progress.GetLevelCount(), 2);
  // The share runs between neighbouring milestones of either type, not between levels: 99 XP lies
  // between 50 and 100, which gives 49 / 50 = 0.98. A level is reached at exactly its XP, but
  // rewards count only once the XP is above it, so 50 XP gives none and 99 gives two. The claimed
  // reward at 200 is left out.
  const struct {
    int32_t xp, level, start, toClaim;
    float share;
  } cases[] = {{50, 0, 0, 0, 0},
               {99, 0, 0, 2, 0.98f},
               {100, 1, 100, 2, 0},
               {150, 1, 100, 3, 0.5f},
               {300, 2, 300, 3, 1}};
  for (const auto& [xp, level, start, toClaim, share] : cases) {
    progress.CurrentXP = xp;
    EXPECT_EQ(progress.GetPlayerLevel(), level) << xp;
    EXPECT_EQ(progress.GetXpForCurrentLevel(), start) << xp;
    EXPECT_EQ(progress.QuantityRewardsToClaim(), toClaim) << xp;
    EXPECT_FLOAT_EQ(progress.ProgressionOnCurrentLevel(), share) << xp;
  }
  // Relies on the loop's last case, which leaves CurrentXP at 300, the last level.
  EXPECT_TRUE(progress.IsOnFinalLevel());
  const MinigameProgression empty;
  EXPECT_EQ(empty.ProgressionOnCurrentLevel(), 0);
  EXPECT_FALSE(empty.IsOnFinalLevel());
}

TEST(MinigamesTest, OneClaimOfThePassMarksOneMilestone) {
  auto pass =
      json::Read<FreeKickPassDto>(json::Parse(R"({"instanceId": "00000000-0000-0000-0000-000000000000",
      "score": 22, "milestones": [{"requiredScore": 10, "freeClaimed": true}, {"requiredScore": 20},
                                  {"requiredScore": 30}]})"));
  EXPECT_FALSE(pass.HasActivePass());
  pass.ApplyMatchProgress(3);
  // Negative progress is ignored, so the score stays at 22 + 3 = 25.
  pass.ApplyMatchProgress(-2);
  EXPECT_EQ(pass.Score, 25);
  // The first call marks the milestone at 20, since the one at 10 is already claimed. The second
  // finds nothing to mark, because 30 is above the score.
  for (int i = 0; i < 2; ++i) pass.MarkClaimedLocally(false);
  EXPECT_EQ(pass.LastClaimedFreeScore, 20);
  EXPECT_FALSE(pass.Milestones[2].FreeClaimed);
  // Paid claims are tracked apart from free ones and start again at the first milestone.
  pass.MarkClaimedLocally(true);
  EXPECT_EQ(pass.LastClaimedPaidScore, 10);
}

TEST(MinigamesTest, TicketsCountUntilTheyExpire) {
  TicketData tickets(json::Parse(R"({"data": {"nextUpdate": "", "expirations": {
      "1970-01-01T00:03:20Z": 2, "1970-01-01T00:01:40Z": 3}}})"));
  // The two groups expire at 200 and 100 seconds. Tickets are gone at the very second of their
  // expiry, so 5 become 2 at 100. The next expiry is the soonest one still ahead, or 0 when none
  // is left.
  EXPECT_EQ(tickets.GetTotalTickets(ClockAt(99)), 5);
  EXPECT_EQ(tickets.GetNextTicket(ClockAt(99)), 100);
  EXPECT_EQ(tickets.GetTotalTickets(ClockAt(100)), 2);
  EXPECT_EQ(tickets.GetNextTicket(ClockAt(200)), 0);
  EXPECT_FALSE(tickets.DataExpired(ClockAt(1'000'000)));
}

TEST(MinigamesTest, ASeasonEndsAtTheSameMomentEverywhere) {
  const TrophyRoadPlayerProgressionStatus status{
      .grandTourCustomization = GrandTourSeasonAssets{.assetBundleName = "season", .seasonNumber = 7},
      .endTime = "1970-01-01T09:00:00+09:00"};
  const auto events = std::make_shared<LifetimeEvents>();
  PlayerGrandTourSeason season(events, status, {}, std::make_shared<ClockAt>(-3600));
  EXPECT_EQ(season.RemainingSeasonTime(), 3600);
  EXPECT_EQ(season.GrandTourSeasonAssets->assetBundleName, "season.unity3d");
  season.SetSeenGrandTourSeasonEnd(true);
  // The season number is part of the key, so a new season starts unseen.
  EXPECT_TRUE(events->HasSeen("seen_grandtour_season_end_7"));
  EXPECT_FALSE(season.SeenChangeStarChampionPopup());
  // Takes the mark back, because lifetime events outlive the object that wrote them and could
  // reach another test.
  season.SetSeenGrandTourSeasonEnd(false);
}

}  // namespace
}  // namespace metagame
