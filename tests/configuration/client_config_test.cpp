/*
 * Parses a client configuration on top of an earlier one and checks where each value comes from. A
 * section that cannot be read keeps its earlier values and is named in the list of failures, while
 * one that is null or absent returns to its defaults.
 */
#include "configuration/client_config.h"

namespace configuration {

TEST(ClientConfig, SectionsThatCannotBeReadStayAsTheyWere) {
  // The section name is matched without regard to letter case: "trophyroad" fills TrophyRoad.
  const ClientConfig before = ParseClientConfig(json::Parse(R"({
      "trophyroad":{"AnimationSpeedMultiplier":2},"QelAds":{"Enable":false},
      "GameStatsConfiguration":{"enabled":true}})"))
                                  .Config;
  EXPECT_EQ(before.TrophyRoad.AnimationSpeedMultiplier, 2);
  EXPECT_EQ(before.GameStatsConfiguration.refreshOn, std::vector<std::string>{"MatchFinished"});

  const auto [now, failed] = ParseClientConfig(json::Parse(R"({
      "TrophyRoad":{"AnimationSpeedMultiplier":{}},"QelAds":null,"Unknown":1,
      "AchievementsConfiguration":{"instances":{"first":{"eventName":"WonMatch",
          "filters":[{"parameterName":"tour","parameterValue":"Tour2"}]}}}})"),
                                               before);
  // Neither the null section nor the unknown name counts as a failure.
  EXPECT_EQ(failed, std::vector<std::string>{"TrophyRoad"});
  EXPECT_EQ(now.TrophyRoad.AnimationSpeedMultiplier, 2);
  EXPECT_TRUE(now.QelAds.Enable);  // values that are no longer sent return to their defaults
  EXPECT_FALSE(now.GameStatsConfiguration.enabled);
  ASSERT_EQ(now.AchievementsConfiguration.instances.size(), 1u);
  EXPECT_EQ(now.AchievementsConfiguration.instances.at("first").filters[0].parameterValue, "Tour2");
}

}  // namespace configuration
