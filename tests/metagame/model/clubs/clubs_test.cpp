/*
 * Feeds the club documents to their configurations and checks what they answer about permissions,
 * league rewards, divisions and competitions. Shipped documents show that the real content can be
 * read, and small ones written here reach the cases that it doesn't contain. The configurations
 * are updated more than once to show what a later document replaces. The search filter is tested
 * without a document.
 */
#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "metagame/model/clubs/club_competition.h"
#include "metagame/model/clubs/club_competition_configs.h"
#include "metagame/model/clubs/club_search_filter.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/shipped_document.h"

namespace metagame {
namespace {

TEST(ClubsTest, RanksSayWhoMayDoWhat) {
  using enum ClubMemberRole;
  MetagameClubsConfig clubs;
  json::Value document = ShippedDocument("clubs");
  clubs.UpdateConfig(document);
  EXPECT_TRUE(clubs.GetRolePermissions(Owner).CanRemove(SubLeader));
  EXPECT_TRUE(clubs.GetRolePermissions(SubLeader).Approve);
  // Sub-leaders can't remove their equals.
  EXPECT_FALSE(clubs.GetRolePermissions(SubLeader).CanRemove(SubLeader));
  EXPECT_TRUE(clubs.GetRolePermissions(VisitantNotInAClub).Join);
  EXPECT_FALSE(clubs.GetRolePermissions(Applicant).Leave);
  EXPECT_EQ(clubs.RecommendationExpirationInterval, std::chrono::minutes(1));

  // Without `subLeaderPermissions`, sub-leaders have the permissions of members. An entry "subleader" doesn't
  // count.
  json::Value content = document["content"];
  // The entries for "MEMBER" and "subleader" are opposites, so the checks below can tell which of
  // them was used.
  content.Set("ranks", json::Parse(R"({"permissions": {
      "MEMBER": {"approve": false, "editInfo": true, "remove": []}, "guest": {"approve": 1, "editInfo": 1, "remove": []},
      "subleader": {"approve": true, "editInfo": false, "remove": []}}})"));
  document.Set("content", content);
  clubs.UpdateConfig(document);
  EXPECT_TRUE(clubs.GetRolePermissions(SubLeader).EditInfo);
  EXPECT_FALSE(clubs.GetRolePermissions(SubLeader).Approve);
  // The second document has no entry for owners. What the first one said about them is gone, as an
  // update replaces the permissions and doesn't add to them.
  EXPECT_THROW(clubs.GetRolePermissions(Owner), core::OutOfRange);
}

TEST(ClubsTest, TheClubLeagueHasItsDivisionsInOrder) {
  MetagameClubLeagueConfig league;
  league.UpdateConfig(ShippedDocument("club_league"));
  EXPECT_EQ(league.Duration, std::chrono::hours(168));
  EXPECT_EQ(league.OrderedLeagues.front().Division, "beginner");
  // Nobody is promoted out of the highest division.
  EXPECT_EQ(league.OrderedLeagues.back().PromoteRegion, 0);
  const LeagueRewardsInfo& rewards = league.GetClubLeagueDivisionSpec("junior1").Rewards;
  EXPECT_EQ(rewards.GetPositionsReward(3)->Chests.at("king"), 1);
  EXPECT_EQ(rewards.GetPositionsReward(3)->ChestTourId, "Tour2");
  // Positions without a reward give a null pointer, which callers have to check.
  EXPECT_EQ(rewards.GetPositionsReward(21), nullptr);
}

TEST(ClubsTest, ClubSlamDivisionsFollowEachOther) {
  MetagameClubSlamConfig slam;
  slam.UpdateConfig(ShippedDocument("club_slam"));
  EXPECT_EQ(slam.GetDivisionInfo("junior2").levelCap, 9);
  EXPECT_EQ(slam.GetNextDivision(slam.GetDivisionInfo("rookie3"))->internalName, "junior1");
  // Both ends of the chain give null, but an unknown name gives the division "beginner" instead of
  // an error.
  EXPECT_EQ(slam.GetNextDivision(slam.GetLastDivision()), nullptr);
  EXPECT_EQ(slam.GetPreviousDivision(slam.GetFirstDivision()), nullptr);
  EXPECT_EQ(slam.GetDivisionInfo("unknown").internalName, "beginner");

  // The match group without a level cap must be the last.
  const auto document = [](const char* lastOrder) {
    // `y` has no order and counts as 0, so with "2" the order is Y, X, Z. The uncapped group `b`
    // stands before the capped group `c`.
    return json::Parse(R"({"content": {"cycleRewardsJoinedAtThreshold": "", "divisions": {
        "x": {"internalName": "X", "order": 1}, "y": {"internalName": "Y"},
        "z": {"internalName": "Z", "order": )" +
                       std::string(lastOrder) + R"(}},
      "matchmaking": {"matchGroups": {"a": {"levelCap": 10, "divisions": ["x", "y"]}, "b": {"levelCap": 0},
                                      "c": {"levelCap": 20, "divisions": ["z"]}}}}})");
  };
  slam.UpdateConfig(document("2"));
  EXPECT_EQ(slam.GetDivisionInfo("X").levelCap, 10);
  // Group `a` gives X its cap of 10. Z has none, although its group `c` says 20, because it
  // belongs to the last group.
  EXPECT_EQ(slam.GetDivisionInfo("Z").levelCap, 0);
  EXPECT_EQ(slam.GetFirstDivision().internalName, "Y");
  // The orders 0, 1 and 3 leave a gap, which is refused. The divisions can still be asked for
  // afterwards.
  EXPECT_THROW(slam.UpdateConfig(document("3")), core::Format);
  EXPECT_EQ(slam.GetLastDivision().internalName, "Z");
}

TEST(ClubsTest, CompetitionsAreAnnouncedUntilTheyEnd) {
  // The types differ only in one capital, and just "clubSlam" is recognised. The end is given with
  // an offset: 12:00 at +02:00 is 10:00 UTC, which is the 1709632800 below.
  const auto status = ClubCompetitionStatus::Read(json::Parse(R"({"currentCompetitionType": "clubSlam",
      "previousCompetitionType": "clubslam", "currentCompetitionEndTime": "2024-03-05T12:00:00+02:00",
      "currentCompetitionRewardEligibilityTime": "2024-03-04T10:00:00Z",
      "currentEvent": {"endTime": "2024-03-05T10:00:00Z", "titleKey": "slam", "contentKey": "text"}})"));
  EXPECT_EQ(status.CurrentCompetitionType, ClubCompetitionType::ClubSlam);
  EXPECT_EQ(status.PreviousCompetitionType, ClubCompetitionType::NoCompetition);
  constexpr int64_t end = 1709632800;
  EXPECT_EQ(status.CurrentCompetitionEndTime, end);
  // The title and the end in UTC, month first, make up the identifier, so an event with the same
  // title but another end counts as a different one.
  EXPECT_EQ(status.CurrentEvent->EventIdentifier(), "slam03/05/2024 10:00:00");

  const ClubCompetitionAnnouncementPopup popup{status.CurrentCompetitionType, end};
  EXPECT_TRUE(popup.ShouldShow(end - 1, 3));
  // The end itself is already too late. The second argument has to be at least 3.
  EXPECT_FALSE(popup.ShouldShow(end, 3));
  EXPECT_FALSE(popup.ShouldShow(end - 1, 2));
  EXPECT_EQ(popup.EventIdentifier(), "ClubSlam1709632800");
  EXPECT_EQ(popup.TabRedirectionKey(), "Social");
  EXPECT_FALSE(ClubCompetitionAnnouncementPopup().ShouldShow(0, 9));
}

TEST(ClubsTest, TheSearchGoesRoundTheTypesOfClubsThatTakeMembers) {
  ClubSearchFilter filter;
  filter.FriendsProviderIds = {"friend"};
  // Neither a blank input nor the ids of friends count as a filter.
  filter.Input = " ";
  EXPECT_TRUE(filter.NoFiltersUsed());
  // Three steps go once round and end at the type without a value for `AutoApprove`. One step back
  // from there gives the last type, `ApplicationRequired`.
  for (const std::optional<bool> autoApprove : {std::optional(true), std::optional(false), {}}) {
    filter.SelectNextClubType();
    EXPECT_EQ(filter.AutoApprove(), autoApprove);
  }
  filter.SelectPreviousClubType();
  EXPECT_EQ(filter.Type(), ClubType::ApplicationRequired);
  EXPECT_FALSE(filter.NoFiltersUsed());
  filter.ClearAdvancedSearchFilters();
  EXPECT_TRUE(filter.NoFiltersUsed());
  // Clearing removes the choices of the search but keeps the friends.
  EXPECT_EQ(filter.FriendsProviderIds.size(), 1u);
}

}  // namespace
}  // namespace metagame
