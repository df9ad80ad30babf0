/*
 * Checks how a player's numbers come from the configured attributes and how skills and moves
 * change them for a while. An AttributesWrapper bundles four shared sets of attributes, and Apply
 * turns them into components of a player. GameplayAttributes then holds the current values and
 * works out bonuses from an unchanged base. The remaining tests cover the skills themselves: their
 * chances, how they weaken with use and what they report to the screens.
 */
#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "match/model/components/character_critical_skill_component.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_spin_skill_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/score_handicap_parameters_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_content.h"

using namespace match;

namespace {

// Builds new sets on each call, so a test can change the skills of its wrapper without touching
// another test. The speed of 4 divides evenly into the times below, which keeps the expected
// values short.
AttributesWrapper Average() {
  AttributesWrapper wrapper{std::make_shared<PhysicsAttributes>(),
                            std::make_shared<DeckDependentAttributes>(), std::make_shared<SkillsAttributes>(),
                            std::make_shared<CharacterSkillsAttributes>()};
  wrapper.Physics->Stamina = 100;
  wrapper.Physics->CharacterSpeed = 4;
  wrapper.Physics->ForehandAttributes = {1.2f, 1};
  wrapper.Physics->ServeAttributes = {1.1f, 90};
  wrapper.DeckDependent->UnableToSwing = 0.5f;
  wrapper.DeckDependent->MaxPenalizedHandicapTime = 2;
  return wrapper;
}

// Loads the content once and keeps it for the rest of the run, as the returned reference points
// into it.
const CharacterCurveParameters& Curves() {
  static const auto content = GameplayContent::Load(
      "content/gameplay", std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  return content->CharacterCurves;
}

}  // namespace

TEST(GameplayAttributes, BonusesStartFromTheBaseAndNeverCompound) {
  const AttributesWrapper wrapper = Average();
  GameplayAttributes player(wrapper, {});

  player.UpdateStrokeBonus(StrokeType::Forehand, 1.5f, 2);
  // Repeating the bonus must not stack it: the power stays at 1.2 * 1.5 and doesn't grow to 1.2 *
  // 1.5 * 1.5.
  player.UpdateStrokeBonus(StrokeType::Forehand, 1.5f, 2);
  EXPECT_EQ(player.ForehandAttributes(), (StrokeAttributes{1.2f * 1.5f, 2}));
  player.UpdateStrokeBonus(StrokeType::Forehand | StrokeType::Volley, 9, 9);
  // Sets the values outright, where UpdateStrokeBonus multiplies the base. ResetStrokeBonus takes
  // back both kinds of change.
  player.ReplaceStroke(StrokeType::Service, 7, 8);
  EXPECT_EQ(player.ServeAttributes(), (StrokeAttributes{7, 8}));
  EXPECT_EQ(player.VolleyAttributes(), StrokeAttributes());
  // The player works on its own numbers, so the shared configuration stays as it was.
  EXPECT_EQ(wrapper.Physics->ForehandAttributes, (StrokeAttributes{1.2f, 1}));
  player.ResetStrokeBonus();
  EXPECT_EQ(player.ForehandAttributes(), (StrokeAttributes{1.2f, 1}));
  EXPECT_EQ(player.ServeAttributes(), (StrokeAttributes{1.1f, 90}));

  player.UpdateAgilityBonus(1.25f);
  // The configured 0.5 is divided by the current agility: 0.5 / (4 * 1.25) = 0.1. A bonus of -2
  // counts as none and gives 0.5 / 4 = 0.125.
  EXPECT_FLOAT_EQ(player.UnableToSwing(), 0.1f);
  player.UpdateAgilityBonus(-2);
  EXPECT_FLOAT_EQ(player.UnableToSwing(), 0.125f);

  player.UpdateMoveSpeedBonus(1.5f);
  EXPECT_EQ(player.CharacterSpeed(), 6);
  // A bonus on the move speed raises the speed to 4 * 1.5 but leaves the agility alone. As with
  // agility, a factor of 0 means no bonus, not standing still.
  EXPECT_EQ(player.CurrentAgility(), 4);
  player.UpdateMoveSpeedBonus(0);
  EXPECT_EQ(player.CharacterSpeed(), 4);
}

TEST(GameplayAttributes, SkillsAndMovesRaiseThemTogether) {
  GameplayAttributes player(Average(), {});
  const auto raise = [&](float factor) {
    // Bonuses set inside this call are kept apart from those set outside it, although the same
    // methods are used for both.
    player.UpdateMoveBonuses([&] {
      player.UpdateStrokeBonus(StrokeType::Forehand, factor, 1);
      player.UpdateMoveSpeedBonus(factor);
    });
  };

  player.UpdateStrokeBonus(StrokeType::Forehand, 1.5f, 2);
  for (int steps = 0; steps < 2; ++steps) raise(2);
  // The factors of the skill and of the move multiply, 1.2 * 1.5 * 2 = 3.6, while the repeated
  // move counts once.
  EXPECT_FLOAT_EQ(player.ForehandAttributes().Power, 1.2f * 1.5f * 2);
  EXPECT_EQ(player.CharacterSpeed(), 8);
  // Setting the skill's factor to 1 ends its share and leaves the move's 2 in place. The move's
  // share goes with ResetMoveBonuses, whatever the skill does.
  player.UpdateStrokeBonus(StrokeType::Forehand, 1, 1);  // the skill ends
  EXPECT_FLOAT_EQ(player.ForehandAttributes().Power, 1.2f * 2);
  player.ResetMoveBonuses();
  EXPECT_EQ(player.ForehandAttributes(), (StrokeAttributes{1.2f, 1}));
  EXPECT_EQ(player.CharacterSpeed(), 4);
}

TEST(GameplayAttributes, BotsTakeEveryStatFromTheirConfiguration) {
  PhysicsAttributes physics;
  // Set beforehand to show that a null in the configuration keeps the present value, here 5.
  physics.BallScoreAttributes.ScoreByBallDistanceCurveType = 5;
  json::Value stats = json::Parse(R"({"stamina": 145.1, "speed": 3.9, "forwardSpeedMultiplier": 1,
      "backwardSpeedMultiplier": 0.85, "height": 1.8, "reach": 1.1, "verticalReachFactor": 1.5,
      "maxShotSpeed": 30, "servePower": 1.1, "backhandPower": 1, "fronthandPower": 1.2, "volleyPower": 0.9,
      "serveAccuracy": 91.4, "backhandAccuracy": 0.9, "fronthandAccuracy": 0.95, "volleyAccuracy": 0.8,
      "scoreByBallSpeedCurveType": 2, "scoreByBallDistanceCurveType": null, "receivingInputScoreK": null})");
  physics.OverrideBotAttributes(stats);
  EXPECT_EQ(physics.ForehandAttributes, (StrokeAttributes{1.2f, 0.95f}));
  // A stat that is a single number comes back in the first place of the pair, with 0 in the
  // second.
  EXPECT_EQ(physics.GetAttributePhysics(AttributeIdentifierType::SPEED), (StrokeAttributes{3.9f, 0}));
  EXPECT_EQ(physics.BallScoreAttributes.ScoreByBallSpeedCurveType, 2);
  EXPECT_EQ(physics.BallScoreAttributes.ScoreByBallDistanceCurveType, 5);

  // A null is accepted for some stats, but a missing key is an error, so an incomplete bot isn't
  // played with leftover values.
  stats.Remove("reach");
  EXPECT_THROW(physics.OverrideBotAttributes(stats), core::Error);
}

TEST(PhysicsAttributes, WeakPlayersPlayFaster) {
  PhysicsAttributes players[2];
  for (PhysicsAttributes& player : players)
    player.ForehandAttributes.Power = player.BackhandAttributes.Power = player.ServeAttributes.Power = 1;
  EXPECT_FLOAT_EQ(PhysicsAttributes::TimeScaleFactor(players), 1);
  for (PhysicsAttributes& player : players)
    player.ForehandAttributes.Power = player.BackhandAttributes.Power = player.ServeAttributes.Power = 0.5f;
  EXPECT_FLOAT_EQ(PhysicsAttributes::TimeScaleFactor(players), 1.4f);
}

TEST(AttributesWrapper, GivesThePlayerAttributesAndOnlyTheSkillsItHas) {
  const AttributesWrapper wrapper = Average();
  // The wrapper is const but its sets are shared and can still be changed, as long as that happens
  // before Apply.
  wrapper.StringSkills->StaminaBuff.StaminaMultiplier = 1.5f;
  wrapper.CharacterSkills->Spin.SpinChance = 0.5f;
  wrapper.CharacterSkills->RandomBuff.stats = {{{.speed = 1.2f}, 1}};

  RudaraContexts contexts(1);
  GameEntity& player = contexts.game.CreateEntity();
  player.AddPlayer(7, {});
  wrapper.Apply(player, Curves(), 100);

  // The string's multiplier is already part of the maximum, 100 * 1.5, and the player starts with
  // all of it.
  EXPECT_EQ(player.stamina().MaxValue, 150);
  EXPECT_EQ(player.stamina().CurrentValue, 150);
  // The configured time of 2 is divided by the speed of 4.
  EXPECT_FLOAT_EQ(player.scoreHandicapParameters().MaxPenalizedTime, 0.5f);
  // The seed is made of the number given to Apply, the player's id 7 and an offset of the skill,
  // so two players in a match don't share their rolls.
  EXPECT_EQ(player.characterSpinSkill().Seed, 100 + 7 + 997);
  EXPECT_EQ(player.characterRandomBuffSkill().randomBuffAttributes->stats.size(), 1u);
  // The options are there from the start, but no buff has been drawn yet, so code that reads this
  // must expect null.
  EXPECT_EQ(player.characterRandomBuffSkill().selectedRandomBuffStats, nullptr);
  // Skills left at their defaults get no component, so its presence alone tells that the player
  // has the skill.
  EXPECT_FALSE(player.hasCharacterCriticalSkill());
  EXPECT_FALSE(player.hasCharacterLucky());
  // 26 comes from the first distance curve in the content.
  const auto& curves = player.gameplayAttributes().CharacterAttributes->BallScoreCurves();
  EXPECT_FLOAT_EQ(curves.ScoreByBallDistanceCurve.Evaluate(1), 26);
}

TEST(Skills, CounterNeedsItsWholeMaskAndRollsReproducibly) {
  // The mask is a requirement: a stroke must have both Forehand and Low, and further flags such as
  // Strong don't matter. An empty mask would fit any stroke by that logic, so it has to be turned
  // away on its own.
  const CounterStrokeAttributes counter(StrokeType::Forehand | StrokeType::Low, 0.8f, 0.5f, false, false,
                                        false);
  EXPECT_TRUE(counter.HasCounterAgainstStroke(StrokeType::Forehand | StrokeType::Low | StrokeType::Strong));
  EXPECT_FALSE(counter.HasCounterAgainstStroke(StrokeType::Forehand));
  EXPECT_FALSE(CounterStrokeAttributes().HasCounterAgainstStroke(StrokeType::Forehand));

  int successes = 0;
  for (int32_t roll = 0; roll < 1000; ++roll) {
    successes += counter.CanCounterAgainstStroke(roll, 42);
    // The result depends on the roll and the seed alone; asking twice uses nothing up.
    EXPECT_EQ(counter.CanCounterAgainstStroke(roll, 42), counter.CanCounterAgainstStroke(roll, 42));
  }
  EXPECT_NEAR(successes, 500, 60);
}

TEST(Skills, CatchesWeakenWithEachUse) {
  LongCatchAttributes longCatch({1.5f, 1.2f});
  longCatch.IncreaseUsage();
  // The list has two values, so the second use stays at the last one, 1.2, instead of running past
  // the end.
  longCatch.IncreaseUsage();
  EXPECT_EQ(longCatch.GetMaxSpeedBoost(), 1.2f);
  longCatch.CurrentSpeedBoost = 1.1f;
  // Help is measured from a neutral boost of 1 up to the present maximum: (1.1 - 1) / (1.2 - 1) =
  // 0.5.
  EXPECT_NEAR(longCatch.GetNormalizedHelp(), 0.5f, 1e-5f);
  // A clone starts unused, so it offers 1.5 again while the original is at 1.2.
  EXPECT_EQ(longCatch.Clone().GetMaxSpeedBoost(), 1.5f);
  longCatch.ResetUsage();
  EXPECT_EQ(longCatch.GetMaxSpeedBoost(), 1.5f);
  longCatch.SetMaxSpeed({});
  // Counting a use must also work with an empty list, which means that the skill has no effect.
  longCatch.IncreaseUsage();
  EXPECT_FALSE(longCatch.HasEffect());

  EXPECT_NEAR(QuickCatchAttributes::GetNormalizedHelp(-0.1f, 0.5f, 0.6f), 0.5f, 1e-5f);
  // A quick catch helps when the time is short, shown by a negative handicap; with time to spare
  // it does nothing.
  EXPECT_TRUE(QuickCatchAttributes({0.6f}).HasEffect(-0.1f));
  EXPECT_FALSE(QuickCatchAttributes({0.6f}).HasEffect(0.1f));
}

TEST(Skills, AReceivePlayedAgainUsesUpNothingMore) {
  QuickCatchAttributes quickCatch({0.5f, 0.6f, 0.7f});
  for (const int32_t tick : {10, 30, 10, 30}) {  // a correction repeats both receives
    // Has to come before the multiplier is read, because it finds the usage that belongs to this
    // tick. Going back to tick 10 brings back 0.5, and tick 30 gives 0.6 again, so 0.7 is never
    // reached.
    quickCatch.BeginReceive(tick);
    EXPECT_EQ(quickCatch.GetUnableToSwingMultiplier(), tick == 10 ? 0.5f : 0.6f);
    quickCatch.IncreaseUsage();
  }
}

TEST(Skills, ScreensSeeEachSkillAsItIs) {
  CharacterSkillsAttributes skills;
  skills.Counters.emplace_back(StrokeType::Backhand | StrokeType::Forehand, 0.8f, 1.f, true, false, false);
  // The list refers to the live skills instead of copying them: Lucky is changed after this call
  // and its entry follows. The skills must therefore outlive the list.
  const auto listed = skills.Attributes();
  ASSERT_EQ(listed.size(), 11u);
  EXPECT_EQ(listed[0]->IdentifierType(), AttributeIdentifierType::SCORE_BUFF_BACKHAND);
  // All the skills are listed, but those without an effect say that they shouldn't be displayed.
  EXPECT_EQ(std::ranges::count_if(listed, &ISkillAttribute::Displayable), 1);
  skills.Lucky.Probability = 0.25f;
  EXPECT_TRUE(listed[9]->Displayable());
  EXPECT_EQ(listed[9]->Value(), 0.25f);
}

TEST(RandomBuffStats, TellWhatTheyRaise) {
  using enum AttributeIdentifierType;
  // The second value of the first case is so close to 1 that it counts as neutral, which leaves a
  // pure power buff. Power and accuracy together name the stroke as a whole, and a stroke goes
  // before speed or stamina even if those are raised more. A lowered value counts as a change too.
  const std::pair<RandomBuffStats, AttributeIdentifierType> cases[] = {
      {{.servePower = 1.2f, .serveAccuracy = 1.0000001f}, POWER_BUFF_SERVE},
      {{.serveAccuracy = 1.2f}, ACCURACY_BUFF_SERVE},
      {{.servePower = 1.2f, .serveAccuracy = 1.2f, .speed = 2}, SERVE},
      {{.backhandAccuracy = 0.9f, .stamina = 2}, BACKHAND},
      {{.speed = 1.1f}, SPEED},
      {{}, NONE},
  };
  for (const auto& [stats, type] : cases) EXPECT_EQ(stats.MainAttributeType(), type);
  // A forehand volley is a volley.
  EXPECT_FALSE((RandomBuffStats{.forehandPower = 2}.IsActive(StrokeType::Forehand | StrokeType::Volley)));
}
