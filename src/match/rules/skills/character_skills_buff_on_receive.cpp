#include "match/rules/skills/character_skills_buff_on_receive.h"

#include "match/model/components/character_critical_skill_component.h"
#include "match/model/components/character_spin_skill_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/random_count_component.h"
#include "match/model/components/random_spin_count_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/spin_type.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/players/receive_skills.h"

namespace match {

namespace {

CharacterSkillsAttributes& SkillsOf(const GameEntity& player) {
  return player.gameplayAttributes().CharacterAttributes->CharacterSkillsAttributes();
}

// Only these can be critical or spin.
bool PlansGroundStroke(const GameEntity& player) {
  const StrokeType type = player.strokeContact().StrokeType;
  return IsForehandGroundStroke(type) || IsBackhandGroundStroke(type);
}

}  // namespace

CharacterSkillsBuffOnReceive::CharacterSkillsBuffOnReceive(Contexts& contexts,
                                                           std::shared_ptr<const GameplayConfig> config)
    : _contexts(contexts),
      _config(std::move(config)),
      _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

void CharacterSkillsBuffOnReceive::Execute() {
  for (InputEntity& input : _receiveInputs) {
    const ReceiveBallInputComponent& receive = input.receiveBallInput();
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(receive.OwnerId)) {
      for (GameEntity& ball : _contexts.game.GetEntitiesWithBall(receive.BallId)) {
        const bool fromOpponent = ball.hasOwner() && ball.owner().Id != player.player().Id;
        if (!fromOpponent || !player.hasStrokeContact()) continue;
        GiveCatches(player);
        GiveCounters(player, ball.flightState().StrokeType());
        GiveCriticalBonus(player);
        GiveSpin(player);
      }
    }
  }
}

void CharacterSkillsBuffOnReceive::GiveCatches(GameEntity& player) const {
  const GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  const QuickCatchAttributes& string = attributes.StringSkillsAttributes().QuickCatch;
  CharacterSkillsAttributes& skills = attributes.CharacterSkillsAttributes();
  if (!player.hasQuickCatch())
    ReceiveSkills::GiveQuickCatch(player, skills.QuickCatch, string.GetUnableToSwingMultiplier(),
                                  _config->Parameters);
  if (!player.isLongCatchBoost()) ReceiveSkills::GiveLongCatch(player, skills.LongCatch, _config->Parameters);
}

void CharacterSkillsBuffOnReceive::GiveCounters(GameEntity& player, StrokeType against) const {
  for (const CounterStrokeAttributes& counter : SkillsOf(player).Counters) {
    const bool succeeds = ReceiveSkills::RollCounter(player, counter, _contexts.game.seed().Seed);
    const bool besidesCatch = counter.HudCounter && !counter.SuppressedByCatch;
    if (!succeeds || !counter.HasCounterAgainstStroke(against)) continue;
    if (!besidesCatch && ReceiveSkills::HasCatch(player)) continue;
    if (counter.HudCounter)
      player.ReplaceCharacterCounterBuff(counter.ErrorRadiusMultiplier, counter.Mask);
    else
      player.ReplaceCharacterScoreBuff(counter.ErrorRadiusMultiplier);
  }
}

void CharacterSkillsBuffOnReceive::GiveCriticalBonus(GameEntity& player) {
  const bool hasSkill = player.hasCharacterCriticalSkill() && SkillsOf(player).CriticalBuff.Displayable();
  if (!hasSkill || !PlansGroundStroke(player)) return;
  const RandomCountComponent rolls = player.randomCount();
  const float bonus = player.characterCriticalSkill().GetPowerBonus(rolls.CriticalCount);
  player.ReplaceRandomCount(rolls.CriticalCount + 1, rolls.CounterCount);
  if (bonus > 1 && ReceiveSkills::NoPowerDump(player)) player.ReplaceCharacterCriticalBuff(bonus);
}

void CharacterSkillsBuffOnReceive::GiveSpin(GameEntity& player) {
  const bool hasSkill = player.hasCharacterSpinSkill() && SkillsOf(player).Spin.Displayable();
  if (!hasSkill || !player.hasRandomSpinCount() || !PlansGroundStroke(player)) return;
  const CharacterSpinSkillComponent& skill = player.characterSpinSkill();
  const int32_t rolls = player.randomSpinCount().TopSpinCount;
  player.ReplaceRandomSpinCount(rolls + 1, 0);
  if (skill.RollSpin(rolls) && ReceiveSkills::NoPowerDump(player))
    player.ReplacePendingCharacterSpinBuff(SpinType::Topspin, skill.TopspinBounceHeightFactor,
                                           skill.TopspinBounceSpeedFactor, skill.TopspinCriticalMultiplier);
}

}  // namespace match
