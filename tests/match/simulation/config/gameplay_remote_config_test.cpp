#include "match/simulation/config/gameplay_remote_config.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"

using match::GameplayRemoteConfig;

TEST(GameplayRemoteConfig, ReadsWhatTheServerSentAndRefusesNonsense) {
  const GameplayRemoteConfig sent(
      json::Parse(R"({"maxTTL": 0, "fixedDeltaTime": -1, "minStrokeTime": "0.25"})"));
  GameplayRemoteConfig expected;
  expected.MinStrokeTime = 0.25f;
  EXPECT_EQ(sent, expected);
  EXPECT_EQ(GameplayRemoteConfig(sent.ToJson()), sent);
  sent.Store();
  EXPECT_EQ(GameplayRemoteConfig::FromPreferences(), sent);
  EXPECT_THROW(GameplayRemoteConfig(json::Parse(R"({"maxTTL": "long"})")), core::Error);
}
