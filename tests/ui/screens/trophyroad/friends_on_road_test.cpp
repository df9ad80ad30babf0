#include "ui/screens/trophyroad/friends_on_road.h"

#include <gtest/gtest.h>

#include "ui/screens/trophyroad/friends_ranking.h"

namespace ui {
namespace {

using metagame::FriendInfo;

std::vector<TrophyRoadTour> Road(std::vector<int32_t> trophies) {
  TrophyRoadTour tour;
  for (const int32_t count : trophies)
    tour.OrderedMarkers.push_back(std::make_shared<metagame::TrophyRoadMarker>(
        metagame::TrophyRoadMarker{.UniqueID = std::to_string(count), .TrophyCount = count}));
  return {tour};
}
std::vector<FriendInfo> People(std::vector<int32_t> trophies) {
  std::vector<FriendInfo> people;
  for (const int32_t count : trophies) people.push_back({.Name = std::to_string(count), .Trophies = count});
  return people;
}
std::string Describe(const SocialBubblePerMarkerDTO& marker) {
  std::string text;
  for (const SocialBubbleSubMarker& step : marker.SocialBubbleSubMarkerList) {
    text += std::to_string(step.MinTrophies) + "-" + std::to_string(step.MaxTrophies);
    for (const FriendInfo& one : step.FriendInfos) text += " " + one.Name;
    text += "; ";
  }
  return text;
}

TEST(FriendsOnRoadTest, TrophiesDecideWhereEachStands) {
  const auto bubbles =
      PlaceFriends(Road({100, 200, 210}), People({124, 205, 99, 999, 125, 100}), {.StepsPerMarker = 4});
  EXPECT_EQ(Describe(bubbles.at("100")), "100-124 100 124; 125-149 125; 150-174; 175-199; ");
  EXPECT_EQ(Describe(bubbles.at("210")), "210-2147483647 999; ");
  EXPECT_EQ(Describe(PlaceFriends(Road({100, 110}), {}, {.StepsPerMarker = 3}).at("100")),
            "100-102; 103-105; 106-109; ");
}

TEST(FriendsOnRoadTest, OfTooManyFriendsThoseWithTheFewestTrophiesShow) {
  const auto bubbles = PlaceFriends(Road({0}), People({5, 4, 3, 2, 1}), {.MaxFriendsToBeShown = 4});
  const SocialBubbleSubMarker& all = bubbles.at("0").SocialBubbleSubMarkerList.at(0);
  EXPECT_EQ(all.FriendInfos.back().Trophies, 4);
  EXPECT_TRUE(all.HasExtraNumber());
  EXPECT_EQ(all.HowManyBubbles(), 1);
}

TEST(FriendsOnRoadTest, InTheRankingThePlayerComesBeforeEquals) {
  const RankingRows rows = RankPeople({{.PublicID = "me", .Trophies = 1200},
                                       {.PublicID = "b", .Trophies = 1200},
                                       {.PublicID = "a", .Trophies = 1500}},
                                      "me");
  EXPECT_EQ(rows.PlayerRow(), 1);
  EXPECT_EQ(rows.Entries.back().PublicId, "b");
  EXPECT_EQ(rows.Entries.back().Rank, 3);
}

}  // namespace
}  // namespace ui
