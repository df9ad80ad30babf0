/*
 * Converts a score into a radial error, scales the error by the receiver's buffs and converts it
 * back. Compute gathers the buffs into a Breakdown and derives the factor, which Apply uses and
 * also hands to its caller. The string buff is itself a factor, neutral at 1, while the character
 * buff is a share to take off, neutral at 0.
 */
#include "match/simulation/strokes/ball_score_buff_util.h"

#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/character_counter_buff_component.h"
#include "match/model/components/character_score_buff_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/score_buff_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_parameters.h"

namespace match::BallScoreBuffUtil {

bool HasScoreBuff(const GameEntity& receiver) {
  return receiver.hasScoreBuff() || receiver.hasCharacterScoreBuff() || receiver.hasCharacterCounterBuff();
}

bool CounterReplacesStringBuff(const GameEntity& receiver) {
  if (!receiver.hasCharacterCounterBuff() || !receiver.hasGameplayAttributes()) return false;
  const auto& counters =
      receiver.gameplayAttributes().CharacterAttributes->CharacterSkillsAttributes().Counters;
  // The mask has to match exactly. If no counter has it, the result is false and both buffs apply
  // together.
  const auto counter = std::ranges::find(counters, receiver.characterCounterBuff().CounterMask,
                                         &CounterStrokeAttributes::Mask);
  return counter != counters.end() && counter->ReplacesStringBuff;
}

Breakdown Compute(const GameEntity& receiver, int32_t rawScore) {
  if (!HasScoreBuff(receiver)) return {};
  // StringBuff starts at 1, so that a character buff on its own gives 1 - CharacterBuff.
  Breakdown buff{.StringBuff = 1, .BaseScore = rawScore};
  if (receiver.hasScoreBuff()) buff.StringBuff = receiver.scoreBuff().Value;
  if (receiver.hasCharacterScoreBuff()) buff.CharacterBuff = receiver.characterScoreBuff().Value;
  if (receiver.hasCharacterCounterBuff()) {
    // A counter buff replaces the character's score buff instead of adding to it. The score
    // override counts only together with a counter buff.
    buff.CharacterBuff = receiver.characterCounterBuff().Value;
    if (receiver.hasBallScoreOverride()) buff.BaseScore = receiver.ballScoreOverride().Value;
  }
  // With a string buff of 0.8 and a character buff of 0.3, the sum of both gives 0.5, while
  // replacement gives min(0.8, 0.7) = 0.7.
  buff.Combined = CounterReplacesStringBuff(receiver) ? std::min(buff.StringBuff, 1 - buff.CharacterBuff)
                                                      : buff.StringBuff - buff.CharacterBuff;
  // Keeps at least a tenth of the error. Strong buffs could otherwise bring the factor to zero or
  // below: 0.3 - 0.4 is -0.1.
  buff.Combined = std::max(buff.Combined, 0.1f);
  return buff;
}

int32_t Apply(const GameEntity& receiver, int32_t rawScore, const GameplayParameters& parameters,
              Breakdown& breakdown) {
  breakdown = Compute(receiver, rawScore);
  // Has to return before the conversion: without a buff, Combined is 0 and would wipe out the
  // whole error.
  if (!HasScoreBuff(receiver)) return rawScore;
  return parameters.ScoreByRadialError(
      breakdown.Combined * parameters.RadialErrorByScore(static_cast<float>(breakdown.BaseScore)));
}

}  // namespace match::BallScoreBuffUtil
