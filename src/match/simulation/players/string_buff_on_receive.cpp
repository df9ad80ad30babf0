#include "match/simulation/players/string_buff_on_receive.h"

#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/consumable_critical_low_stamina_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/random_count_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/score_by_ball_height_weight_component.h"
#include "match/model/components/score_handicap_parameters_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/strokes/ball_score_calculator.h"

namespace match {

namespace {

constexpr int32_t kLowestScoreWithPower = 60;

int32_t CatchScore(float share, int32_t min, int32_t max) {
  const float from = static_cast<float>(min);
  return core::RoundToInt32(from + core::Clamp01(share) * (static_cast<float>(max) - from));
}

// One catch is enough: it leaves no room for counters.
bool CanGiveCounter(const GameEntity& player) {
  return !player.hasQuickCatch() && !player.isLongCatchBoost();
}

// Whether the return is good enough to keep its power.
bool NoPowerDump(const GameEntity& player) {
  if (player.hasBallScoreOverride()) return player.ballScoreOverride().Value >= kLowestScoreWithPower;
  const auto score =
      BallScoreCalculator::ShotScore(player.gameplayAttributes().CharacterAttributes->BallScoreCurves(),
                                     player.strokeContact().ScoreVariables, player.scoreByBallHeightWeight(),
                                     player.scoreHandicapParameters());
  return core::TruncToInt32(score.Total) >= kLowestScoreWithPower;
}

}  // namespace

StringBuffOnReceive::StringBuffOnReceive(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
    : _contexts(contexts),
      _config(std::move(config)),
      _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

void StringBuffOnReceive::Execute() {
  for (InputEntity& input : _receiveInputs) {
    const ReceiveBallInputComponent& receive = input.receiveBallInput();
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(receive.OwnerId)) {
      for (GameEntity& ball : _contexts.game.GetEntitiesWithBall(receive.BallId)) {
        const bool fromOpponent = ball.hasOwner() && ball.owner().Id != player.player().Id;
        if (!fromOpponent || !player.hasStrokeContact()) continue;
        GiveCatches(player);
        GiveCounters(player, ball.flightState().StrokeType());
        GiveCriticalBonus(player);
      }
    }
  }
}

void StringBuffOnReceive::GiveCatches(GameEntity& player) const {
  const GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  const int32_t id = player.player().Id;

  QuickCatchAttributes& quick = attributes.StringSkillsAttributes().QuickCatch;
  const float handicapTime = player.strokeContact().ScoreVariables.HandicapTime;
  if (quick.HasEffect(handicapTime)) {
    const float help = QuickCatchAttributes::GetNormalizedHelp(handicapTime, attributes.UnableToSwing(),
                                                               quick.GetUnableToSwingMultiplier());
    player.ReplaceQuickCatch(help);
    player.ReplaceBallScoreOverride(
        id, CatchScore(_config->Parameters.QuickCatchScoreOverride(help),
                       attributes.MinQuickCatchScoreOverride(), attributes.MaxQuickCatchScoreOverride()));
    quick.IncreaseUsage();
  }

  LongCatchAttributes& distant = attributes.StringSkillsAttributes().LongCatch;
  if (distant.HasEffect() && player.strokeContact().LongCatch) {
    const float help = distant.GetNormalizedHelp();
    player.isLongCatchBoost(true);
    player.ReplaceBallScoreOverride(
        id, CatchScore(_config->Parameters.LongCatchScoreOverride(help),
                       attributes.MinLongCatchScoreOverride(), attributes.MaxLongCatchScoreOverride()));
    distant.IncreaseUsage();
  }
}

void StringBuffOnReceive::GiveCounters(GameEntity& player, StrokeType against) const {
  for (const CounterStrokeAttributes& counter :
       player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes().Counters) {
    const RandomCountComponent rolls = player.randomCount();
    const int32_t seed = static_cast<int32_t>(static_cast<uint32_t>(_contexts.game.seed().Seed) +
                                              static_cast<uint32_t>(player.strokeSeed().StrokeSeed));
    if (CanGiveCounter(player) && counter.HasCounterAgainstStroke(against) &&
        counter.CanCounterAgainstStroke(rolls.CounterCount, seed))
      player.ReplaceScoreBuff(counter.ErrorRadiusMultiplier);
    player.ReplaceRandomCount(rolls.CriticalCount, rolls.CounterCount + 1);
  }
}

void StringBuffOnReceive::GiveCriticalBonus(GameEntity& player) const {
  if (!player.hasConsumableCriticalLowStamina()) return;
  const RandomCountComponent rolls = player.randomCount();
  const float bonus = player.consumableCriticalLowStamina().GetPowerBonus(rolls.CriticalCount);
  player.ReplaceRandomCount(rolls.CriticalCount + 1, rolls.CounterCount);
  if (bonus > 1 && NoPowerDump(player)) player.ReplacePowerBuff(bonus);
}

}  // namespace match
