/*
 * Applies catch skills, counters and critical strokes to the player entity. Catches leave a ball
 * score override on the player, and the power check behind critical strokes prefers that override
 * to the calculated score. A catch therefore has to be given before the critical roll if it is to
 * count there. Rolls are numbered by two counters in one component, which is replaced as a whole.
 */
#include "match/simulation/players/receive_skills.h"

#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/random_count_component.h"
#include "match/model/components/score_by_ball_height_weight_component.h"
#include "match/model/components/score_handicap_parameters_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/critical_skill.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/strokes/ball_score_calculator.h"

namespace match::ReceiveSkills {

namespace {

constexpr int32_t kLowestScoreWithPower = 60;

// Maps a share from 0 to 1 onto the range from min to max: 0.5 between 60 and 90 gives 75, and a
// share of 1.4 is cut to 1 and gives 90.
void OverrideScore(GameEntity& player, float share, int32_t min, int32_t max) {
  const float from = static_cast<float>(min);
  player.ReplaceBallScoreOverride(
      player.player().Id, core::RoundToInt32(from + core::Clamp01(share) * (static_cast<float>(max) - from)));
}

}  // namespace

bool HasCatch(const GameEntity& player) { return player.hasQuickCatch() || player.isLongCatchBoost(); }

void GiveQuickCatch(GameEntity& player, QuickCatchAttributes& skill, float multiplier,
                    const GameplayParameters& parameters) {
  const GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  const float handicapTime = player.strokeContact().ScoreVariables.HandicapTime;
  // Returns before anything is changed, so a skill without effect costs no usage.
  if (!skill.HasEffect(handicapTime)) return;
  const float help =
      QuickCatchAttributes::GetNormalizedHelp(handicapTime, attributes.UnableToSwing(), multiplier);
  player.ReplaceQuickCatch(help);
  OverrideScore(player, parameters.QuickCatchScoreOverride(help), attributes.MinQuickCatchScoreOverride(),
                attributes.MaxQuickCatchScoreOverride());
  skill.IncreaseUsage();
}

void GiveLongCatch(GameEntity& player, LongCatchAttributes& skill, const GameplayParameters& parameters) {
  if (!skill.HasEffect() || !player.strokeContact().LongCatch) return;
  const GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  player.isLongCatchBoost(true);
  // Replaces an override left by a quick catch; the later of the two calls wins.
  OverrideScore(player, parameters.LongCatchScoreOverride(skill.GetNormalizedHelp()),
                attributes.MinLongCatchScoreOverride(), attributes.MaxLongCatchScoreOverride());
  skill.IncreaseUsage();
}

bool RollCounter(GameEntity& player, const CounterStrokeAttributes& counter, int32_t matchSeed) {
  const RandomCountComponent rolls = player.randomCount();
  // Added as unsigned numbers because a sum that is too large then wraps around, while signed
  // overflow would be undefined.
  const int32_t seed = static_cast<int32_t>(static_cast<uint32_t>(matchSeed) +
                                            static_cast<uint32_t>(player.strokeSeed().StrokeSeed));
  // The counter goes up whether or not the roll succeeds. The roll below uses the old value: with
  // a count of 3 it is roll 3, and 4 is stored.
  player.ReplaceRandomCount(rolls.CriticalCount, rolls.CounterCount + 1);
  return counter.CanCounterAgainstStroke(rolls.CounterCount, seed);
}

float RollCritical(GameEntity& player, const CriticalSkill& skill) {
  const RandomCountComponent rolls = player.randomCount();
  const float bonus = skill.GetPowerBonus(rolls.CriticalCount);
  player.ReplaceRandomCount(rolls.CriticalCount + 1, rolls.CounterCount);
  // The return's score is only checked if there is a bonus above 1. A weak return loses the bonus,
  // but the roll is used up all the same.
  return bonus > 1 && NoPowerDump(player) ? bonus : 1;
}

bool NoPowerDump(const GameEntity& player) {
  if (player.hasBallScoreOverride()) return player.ballScoreOverride().Value >= kLowestScoreWithPower;
  const auto score =
      BallScoreCalculator::ShotScore(player.gameplayAttributes().CharacterAttributes->BallScoreCurves(),
                                     player.strokeContact().ScoreVariables, player.scoreByBallHeightWeight(),
                                     player.scoreHandicapParameters());
  // Cuts off the fraction, so a total of 59.9 becomes 59 and falls short.
  return core::TruncToInt32(score.Total()) >= kLowestScoreWithPower;
}

}  // namespace match::ReceiveSkills
