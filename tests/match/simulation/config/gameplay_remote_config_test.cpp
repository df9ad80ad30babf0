#include "match/simulation/config/gameplay_remote_config.h"

#include "engine/core/engine_test.h"
#include "engine/core/json.h"

using match::GameplayRemoteConfig;

struct GameplayRemoteConfigTest : core::EngineTest {};  // with preferences of its own

TEST_F(GameplayRemoteConfigTest, ReadsWhatTheServerSentAndRefusesNonsense) {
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
