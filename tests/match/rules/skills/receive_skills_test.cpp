/*
 * Lets a player receive balls of a chosen quality and checks which buffs the skills of the
 * character and of the string give for the stroke. Each receive replaces the planned stroke
 * contact, has the player receive the ball and runs one step, in which old buffs end and new ones
 * are rolled. Most chances are set to 1, so that the stroke, the ball and the flags of a skill
 * decide the outcome instead of luck.
 */
#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/character_counter_buff_component.h"
#include "match/model/components/character_critical_buff_component.h"
#include "match/model/components/character_score_buff_component.h"
#include "match/model/components/pending_character_spin_buff_component.h"
#include "match/model/components/random_count_component.h"
#include "match/model/components/random_spin_count_component.h"
#include "match/model/spin_type.h"
#include "match/rules/skills/skills_world.h"

namespace match::testing {
namespace {

constexpr ScoreVariables kGood{
    .StrokeDistance = 1, .BallSpeedAtStrokePosition = 6, .BallRelativeHeight = 0.6f, .Accuracy = 1};
constexpr ScoreVariables kBad{.StrokeDistance = 1.76f, .BallSpeedAtStrokePosition = 28, .Accuracy = 1};

class ReceiveSkillsTest : public ::testing::Test {
 protected:
  GameEntity& Player() {
    // Made at the first use, so that a test can fill in the skills before the player gets them.
    // Counters replaced afterwards still apply.
    if (!_player) _player = &world.AddPlayer(1, {0, 0, -10}, attributes);
    return *_player;
  }
  // Receives an opponent's ball of this quality, so that the character's skills apply.
  void Receive(ScoreVariables variables, StrokeType planned = StrokeType::Forehand) {
    Player().ReplaceStrokeContact(20, 20, {}, planned, variables, false);
    world.Receive(1);
    world.Step();
  }

  SkillsWorld world{"StringBuffResetSystems", "StringBuffSystems", "CharacterSkillsBuffResetSystems",
                    "CharacterSkillsBuffSystems", "BuffResetOnRallyBoundary"};
  AttributesWrapper attributes = AveragePlayer();
  CharacterSkillsAttributes& skills = *attributes.CharacterSkills;
  GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 4, -20});

 private:
  GameEntity* _player = nullptr;
};

TEST_F(ReceiveSkillsTest, TheLastCounterThatAppliesHoldsAndEachCostsARoll) {
  // All five have a chance of 1 and each is rolled, even those that don't fit. The two forehand
  // counters with the first flag set share one buff, where 0.4 replaces 0.2; the third gives the
  // score buff of 0.5. A backhand counter doesn't fit a forehand, and None fits nothing.
  skills.Counters = {{StrokeType::Forehand, 0.2f, 1, true, false, false},
                     {StrokeType::Forehand, 0.4f, 1, true, false, false},
                     {StrokeType::Forehand, 0.5f, 1, false, false, false},
                     {StrokeType::Backhand, 0.6f, 1, true, false, false},
                     {StrokeType::None, 0.7f, 1, true, false, false}};
  Receive(kGood);
  EXPECT_EQ(Player().characterCounterBuff().Value, 0.4f);
  EXPECT_EQ(Player().characterCounterBuff().CounterMask, StrokeType::Forehand);
  EXPECT_EQ(Player().characterScoreBuff().Value, 0.5f);
  EXPECT_EQ(Player().randomCount().CounterCount, 5);

  ball.ReplaceOwner(1);  // the player's own ball only ends the old buffs
  Receive(kGood);
  EXPECT_FALSE(Player().hasCharacterCounterBuff() || Player().hasCharacterScoreBuff());
  EXPECT_EQ(Player().randomCount().CounterCount, 5);
}

TEST_F(ReceiveSkillsTest, ACatchOfTheStringStandsInForTheCharactersCatchAndSomeCounters) {
  attributes.StringSkills->QuickCatch.SetUnableToSwing({0.5f});
  skills.QuickCatch.SetUnableToSwing({0.1f, 0.2f});
  // Neither counter holds beside the string's catch. The first differs from the one that applies
  // further down in its last flag alone; the second is of the kind that gives a score buff.
  skills.Counters = {{StrokeType::Forehand, 0.2f, 1, true, false, true},
                     {StrokeType::Forehand, 0.3f, 1, false, false, false}};
  Receive({.HandicapTime = -0.01f});
  EXPECT_TRUE(Player().hasQuickCatch());
  // Still the first of the two multipliers, so the string's catch hasn't used up the character's.
  EXPECT_EQ(skills.QuickCatch.GetUnableToSwingMultiplier(), 0.1f);
  EXPECT_FALSE(Player().hasCharacterCounterBuff() || Player().hasCharacterScoreBuff());

  skills.Counters = {{StrokeType::Forehand, 0.2f, 1, true, false, false}};
  Receive({.HandicapTime = -0.01f});
  EXPECT_TRUE(Player().hasCharacterCounterBuff());
}

TEST_F(ReceiveSkillsTest, CriticalHitsAndSpinNeedAGoodGroundStroke) {
  skills.CriticalBuff = {1, 1.25f};
  skills.Spin.SpinChance = 1;
  skills.Spin.TopspinBounceHeightFactor = 1.3f;
  const auto isStronger = [&] {
    EXPECT_EQ(Player().hasCharacterCriticalBuff(), Player().hasPendingCharacterSpinBuff());
    return Player().hasCharacterCriticalBuff();
  };
  Receive(kBad);
  EXPECT_FALSE(isStronger());
  EXPECT_EQ(Player().randomCount().CriticalCount, 2);  // one roll for the character, one for the string
  Receive(kGood, StrokeType::Forehand | StrokeType::Volley);  // volleys don't even cause a roll
  EXPECT_FALSE(isStronger());
  // The bad forehand caused this one roll; the volley added none.
  EXPECT_EQ(Player().randomSpinCount().TopSpinCount, 1);
  Receive(kGood);
  EXPECT_TRUE(isStronger());
  EXPECT_EQ(Player().characterCriticalBuff().Value, 1.25f);
  EXPECT_EQ(Player().pendingCharacterSpinBuff().BounceHeightFactor, 1.3f);

  // An override takes the place of the real quality, with the limit at 60: a good ball counted as
  // 59 gets nothing, a bad one counted as 60 gets both buffs.
  Player().ReplaceBallScoreOverride(1, 59);
  Receive(kGood);
  EXPECT_FALSE(isStronger());
  Player().ReplaceBallScoreOverride(1, 60);
  Receive(kBad);
  EXPECT_TRUE(isStronger());

  // A retried serve ends both buffs without another receive.
  world.gameState.AddRetryServe(1, false);
  world.Step();
  EXPECT_FALSE(isStronger());
}

}  // namespace
}  // namespace match::testing
