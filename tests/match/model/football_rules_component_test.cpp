#include "match/model/components/football_rules_component.h"

#include <gtest/gtest.h>

#include "match/model/football_court.h"

namespace match {
namespace {

TEST(FootballRules, SeesWhetherABallCrossesTheGoalLineBetweenThePosts) {
  FootballRulesComponent rules;
  rules.FootballCourt = std::make_shared<FootballCourt>(FootballCourt{{-5, -10, 10, 20}, {-2, 2}});
  const auto reaches = [&](core::Vector3 from, core::Vector3 velocity) {
    return rules.CheckIfBallHasReachedFootballGoal(from, velocity);
  };
  EXPECT_TRUE(reaches({4, 1, -5}, {-4, 3, 15}));  // the far line, at x = 0
  EXPECT_FALSE(reaches({4, 1, -5}, {0, 3, 15}));  // beside the post
  EXPECT_TRUE(reaches({-3, 1, 5}, {3, 0, -15}));  // the near line
  EXPECT_FALSE(reaches({0, 1, -5}, {3, 0, 0}));   // never reaches the line
}

}  // namespace
}  // namespace match
