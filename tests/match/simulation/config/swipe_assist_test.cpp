#include "match/simulation/config/swipe_assist.h"

#include <gtest/gtest.h>

#include "configuration/progression_settings.h"
#include "engine/core/json.h"

using namespace match;

TEST(SwipeAssist, TheFirstSegmentThatReachesAPlayersTrophiesDecides) {
  const configuration::SwipeAssistConfiguration configuration{
      {{100, true, 6, 0.9f}, {500, false, 5, 0.9f}, {1000, true, 3, 0.95f}}};
  const std::pair<int32_t, int32_t> iterations[] = {{0, 6}, {100, 6}, {101, 0}, {501, 3}, {1001, 0}};
  for (const auto& [trophies, expected] : iterations)
    EXPECT_EQ(SwipeAssist::FromRemoteConfig(configuration, trophies).MaxIterations, expected) << trophies;
  EXPECT_EQ(SwipeAssist::FromRemoteConfig({}, 0).MaxIterations, 0);
}

TEST(SwipeAssist, WhatAProfileLeavesOutChangesNothing) {
  const SwipeAssist some = SwipeAssist::FromJson(json::Parse(R"({"maxIterations": 3})"));
  EXPECT_EQ(some.MaxIterations, 3);
  EXPECT_EQ(some.ReduceMultiplier, 1);
  EXPECT_EQ(SwipeAssist::FromJson({}).MaxIterations, 0);
}
