#include "match/assembly/matchmaking/local_gameplay_match_factory.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"

namespace match {
namespace {

json::Value Player(const char* id) {
  return json::Parse(std::string(R"({"publicId": ")") + id + R"(", "name": "name_)" + id + R"(",
      "trophies": 20, "maxTrophies": 30, "skinId": "", "mu": 1500, "sigma": 90, "totalMatches": 2,
      "items": [{"id": "53172691-7421-4652-81ea-b91be4bd8fe5", "level": 1}],
      "boosters": [{"id": "drink", "amountAvailable": 3}, {"id": "drink", "amountAvailable": 5}],
      "signatureMove": {}, "botSkill": "", "hardCurrency": 0, "consumablePackId": "", "vipTier": 0,
      "swipeAssistConfig": {"maxIterations": 4}, "equippedTitle": {"id": "t1", "border": {"spriteName": "gold"}}})");
}

struct LocalGameplayMatchFactoryTest : ::testing::Test {
  MatchmakingData Create() {
    message.Set("teamA", json::Array({ann}));
    message.Set("teamB", json::Array({bob}));
    return factory.CreateMatchmakingData("Tour1", message);
  }

  json::Value ann = Player("ann"), bob = Player("bob");
  json::Value message = json::Parse(
      R"({"matchId": "m1", "slowdownFactor": 2, "matchType": "normalMatch", "rematchCount": 1,
          "matchQuality": 3, "localMatchOnly": false, "footballGameplay": {"goalScoreMultiplier": 3}})");
  const LocalGameplayMatchFactory factory{metagame::MetagameConfigCollection::Offline(),
                                          [](const std::string& key) { return "the " + key; }};
};

TEST_F(LocalGameplayMatchFactoryTest, ReadsAMatchOfTwoPeople) {
  const MatchmakingData data = Create();
  EXPECT_EQ(data.Match.TimeScale, 0.5f);
  EXPECT_EQ(data.Match.PointsToWinGame, 5);  // as in the first tour
  EXPECT_FALSE(data.Match.FootballGameplay);
  EXPECT_FALSE(data.Match.ServeType.Server);
  const PlayerGameplayProfile& player = data.GetPlayerProfile("bob");
  EXPECT_EQ(player.Team, Team::B);
  EXPECT_EQ(player.Name, "name_bob");
  EXPECT_EQ(player.Boosters, (std::vector<PlayerBooster>{{"drink", 5}}));
  EXPECT_EQ(player.SwipeAssist.MaxIterations, 4);
  EXPECT_EQ(player.EquippedPlayerTitle.Id, "t1");
  EXPECT_EQ(player.EquippedPlayerTitle.Border->SpriteName, "gold");
  EXPECT_GT(player.AttributesWrapper.Physics->CharacterSpeed, 0);
}

TEST_F(LocalGameplayMatchFactoryTest, BotsServeToBeginners) {
  bob.Set("botSkill", "hard");
  EXPECT_EQ(Create().Match.ServeType.Server, "bob");
  EXPECT_EQ(Create().Match.P2.Name, "the name_bob");
  EXPECT_GT(Create().Match.P2.AttributesWrapper.Physics->Stamina,
            Create().Match.P1.AttributesWrapper.Physics->Stamina);
  ann.Set("totalMatches", 3);
  EXPECT_FALSE(Create().Match.ServeType.Server);
}

TEST_F(LocalGameplayMatchFactoryTest, NullCountsAsAMissingValue) {
  ann.Set("totalMatches", nullptr);
  ann.Set("signatureMove", json::Object({{"id", nullptr}, {"level", nullptr}}));
  EXPECT_EQ(Create().Match.P1.NumberOfMatches, 0);
  EXPECT_TRUE(Create().Match.P1.SignatureMove.IsNull());
  ann.Set("trophies", nullptr);  // unlike the others, this value is required
  EXPECT_THROW(Create(), core::Error);
}

TEST_F(LocalGameplayMatchFactoryTest, FootballCountsWhereItIsPlayed) {
  const std::pair<const char*, std::optional<int32_t>> cases[] = {
      {R"({"isFootballGameplay": false, "goalScoreMultiplier": 3})", std::nullopt},
      {R"("yes")", std::nullopt},
      {R"({"isFootballGameplay": true})", 0},
      {R"({"isFootballGameplay": true, "goalScoreMultiplier": 3})", 3}};
  for (const auto& [football, multiplier] : cases) {
    message.Set("footballGameplay", json::Parse(football));
    const auto read = Create().Match.FootballGameplay;
    EXPECT_EQ(read ? std::optional(read->GoalScoreMultiplier) : std::nullopt, multiplier) << football;
  }
}

TEST_F(LocalGameplayMatchFactoryTest, RefusesInvalidMatches) {
  const logging::Capture log;
  const std::pair<const char*, json::Value> wrong[] = {
      {"slowdownFactor", 0}, {"slowdownFactor", nullptr}, {"matchQuality", "good"}};
  for (const auto& [key, value] : wrong) {
    const json::Value sound = message;
    message.Set(key, value);
    EXPECT_THROW(Create(), core::Error) << key;
    message = sound;
  }
  const json::Value sound = bob;
  bob.Set("publicId", PlayerGameplayProfile::BotId);  // a bot without a skill
  EXPECT_THROW(Create(), core::Error);
  bob = sound;
  ann.Remove("signatureMove");
  EXPECT_THROW(Create(), core::Error);
}

}  // namespace
}  // namespace match
