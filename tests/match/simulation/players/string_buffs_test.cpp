#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/power_buff_component.h"
#include "match/model/components/random_count_component.h"
#include "match/model/components/score_buff_component.h"
#include "match/simulation/match_world.h"

namespace match::testing {
namespace {

class StringBuffs : public ::testing::Test {
 protected:
  // Receives an opponent's ball of this quality, so that the string's buffs apply.
  void Receive(ScoreVariables variables, bool longCatch = false) {
    player.ReplaceStrokeContact(20, 20, {}, StrokeType::Forehand, variables, longCatch);
    world.Receive(1);
    world.Step();
  }

  MatchWorld world{{"StringBuffResetSystems", "StringBuffSystems"}};
  AttributesWrapper attributes = AveragePlayer();
  SkillsAttributes& skills = *attributes.StringSkills;
  GameEntity& player = world.AddPlayer(1, {0, 0, -10}, attributes);
  GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 4, -20});
};

TEST_F(StringBuffs, ACatchFixesTheScoreOfTheReturn) {
  // The catch gives half of its possible help, so the score lies halfway between the limits of 40 and 65.
  // 52.5 rounds to the even 52.
  skills.QuickCatch.SetUnableToSwing({0.5f, 1});
  const float halfHelp = -0.25f * 0.64f / 4;
  attributes.DeckDependent->MaxQuickCatchScoreOverride = 65;
  Receive({.HandicapTime = halfHelp});
  EXPECT_TRUE(player.hasQuickCatch());
  EXPECT_EQ(player.ballScoreOverride().Value, 52);

  Receive({.HandicapTime = halfHelp});  // the string's catch is used up
  EXPECT_FALSE(player.hasQuickCatch() || player.hasBallScoreOverride());

  skills.LongCatch.SetMaxSpeed({1.5f});
  skills.LongCatch.CurrentSpeedBoost = 1.5f;
  Receive({}, true);
  EXPECT_TRUE(player.isLongCatchBoost());
  EXPECT_EQ(player.ballScoreOverride().Value, 40);
  Receive({});
  EXPECT_FALSE(player.isLongCatchBoost() || player.hasBallScoreOverride());
}

TEST_F(StringBuffs, CountersActOnTheirKindsOfStrokeUnlessACatchDid) {
  skills.Counters = {{StrokeType::Backhand, 0.1f, 1, false, false, false},
                     {StrokeType::Forehand, 0.5f, 1, false, false, false},
                     {StrokeType::Forehand, 0.7f, -1, false, false, false}};
  Receive({});
  EXPECT_EQ(player.scoreBuff().Value, 0.5f);
  EXPECT_EQ(player.randomCount().CounterCount, 3);
  skills.QuickCatch.SetUnableToSwing({0.5f});
  Receive({.HandicapTime = -0.01f});
  EXPECT_FALSE(player.hasScoreBuff());
  EXPECT_EQ(player.randomCount().CounterCount, 6);
}

TEST_F(StringBuffs, ACriticalHitNeedsAGoodReturn) {
  player.ReplaceConsumableCriticalLowStamina(1.3f, 1, 5);
  const ScoreVariables bad{.StrokeDistance = 1.76f, .BallSpeedAtStrokePosition = 28, .Accuracy = 1};
  const ScoreVariables good{
      .StrokeDistance = 1, .BallSpeedAtStrokePosition = 6, .BallRelativeHeight = 0.6f, .Accuracy = 1};
  Receive(bad);
  EXPECT_FALSE(player.hasPowerBuff());
  Receive(good);
  EXPECT_EQ(player.powerBuff().Value, 1.3f);
  EXPECT_EQ(player.randomCount().CriticalCount, 2);

  ball.ReplaceOwner(1);  // the player's own ball only ends the old buffs
  Receive(good);
  EXPECT_FALSE(player.hasPowerBuff());
  EXPECT_EQ(player.randomCount().CriticalCount, 2);
}

}  // namespace
}  // namespace match::testing
