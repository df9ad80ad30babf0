#pragma once

namespace match {
class GameEntity;
class GameplayParameters;
class LongCatchAttributes;
class QuickCatchAttributes;
struct CounterStrokeAttributes;
struct CriticalSkill;
}  // namespace match

// What the skills of strings and characters have in common when their player is about to receive a ball.
namespace match::ReceiveSkills {

bool HasCatch(const GameEntity& player);

// A catch skill overrides the ball score of the player's return. `multiplier` is the factor on the time in
// which the player can't swing.
void GiveQuickCatch(GameEntity& player, QuickCatchAttributes& skill, float multiplier,
                    const GameplayParameters& parameters);
void GiveLongCatch(GameEntity& player, LongCatchAttributes& skill, const GameplayParameters& parameters);

// Returns whether the counter succeeds. Each call uses up a roll, so call it for every counter that the
// player has, even if the counter can't act.
bool RollCounter(GameEntity& player, const CounterStrokeAttributes& counter, int32_t matchSeed);

// Returns the factor on the return's power, 1 if it isn't critical. Each call uses up a roll.
float RollCritical(GameEntity& player, const CriticalSkill& skill);

// Whether the return is good enough to keep its power.
bool NoPowerDump(const GameEntity& player);

}  // namespace match::ReceiveSkills
