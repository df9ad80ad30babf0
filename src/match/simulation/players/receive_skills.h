#pragma once

namespace match {
class GameEntity;
class GameplayParameters;
class LongCatchAttributes;
class QuickCatchAttributes;
struct CounterStrokeAttributes;
struct CriticalSkill;
}  // namespace match

// What the skills of strings and characters do alike when their player is due to receive a ball.
namespace match::ReceiveSkills {

bool HasCatch(const GameEntity& player);

// A catch fixes the score of the return. `multiplier`: of the time in which the player can't swing.
void GiveQuickCatch(GameEntity& player, QuickCatchAttributes& skill, float multiplier,
                    const GameplayParameters& parameters);
void GiveLongCatch(GameEntity& player, LongCatchAttributes& skill, const GameplayParameters& parameters);

// Every counter that a player has costs a roll, whether it can act or not.
bool RollCounter(GameEntity& player, const CounterStrokeAttributes& counter, int32_t matchSeed);

// The factor on the return's power: 1 without a critical hit. Each call costs a roll.
float RollCritical(GameEntity& player, const CriticalSkill& skill);

// Whether the return is good enough to keep its power.
bool NoPowerDump(const GameEntity& player);

}  // namespace match::ReceiveSkills
