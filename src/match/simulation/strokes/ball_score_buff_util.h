#pragma once

namespace match {
class GameEntity;
class GameplayParameters;
}  // namespace match

// How buffs of strings and characters raise a ball's score: they shrink the aim error that the score stands
// for.
namespace match::BallScoreBuffUtil {

struct Breakdown {
  float StringBuff = 0, CharacterBuff = 0;
  float Combined = 0;  // the factor on the aim error
  int32_t BaseScore = 0;
};

bool HasScoreBuff(const GameEntity& receiver);
// True if the string's buff and the character's counter don't add up, so that only the stronger one applies.
bool CounterReplacesStringBuff(const GameEntity& receiver);

Breakdown Compute(const GameEntity& receiver, int32_t rawScore);  // zeros without a buff
int32_t Apply(const GameEntity& receiver, int32_t rawScore, const GameplayParameters& parameters,
              Breakdown& breakdown);

}  // namespace match::BallScoreBuffUtil
