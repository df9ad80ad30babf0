#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/matcher.h"
#include "match/model/court_serve_side.h"
#include "match/model/sm_sfx_trigger_type.h"
#include "match/model/sm_sfx_type.h"
#include "match/model/target_position.h"
#include "match/simulation/config/court_sides.h"
#include "match/simulation/systems/add_system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputContext;
}  // namespace match

// What the signature moves share. Each move has its own file with its systems: one decides when the move
// fires (SignatureMoveTrigger), one applies its effect, one ends it. Client and server run the same systems;
// the server's results come back with its snapshots. Only clients' players have a CharacterVisual.
namespace match::moves {

void AddMoveFeature(SystemRegistry& registry, ecs::Holding<GameEntity> move, SystemId feature,
                    const std::vector<SystemId>& systems);
// Registers a move's systems in their order, and last the one that shows it. A match has them only if one of
// its players has the move.
template <class... Systems>
void AddMove(SystemRegistry& registry, ecs::Holding<GameEntity> move, SystemId feature, SystemId visual) {
  AddMoveFeature(registry, move, feature, {IdOf<Systems>()..., visual});
  (AddSystem<Systems>(registry), ...);
}

// Returns the factor of a bonus, which grows with the stacks from 1 to `maxValue`.
float NormalizeBuff(float maxValue, float maxStack, float currentStack);

// Returns the stacks of the player's SignatureMoveTrigger, or 0 if there is none.
float StacksOf(const GameEntity& player);
bool IsTriggered(const GameEntity& player);
// Whether the stacks are at their maximum: further ones don't count as triggers.
bool IsMaxedOut(const GameEntity& player);
// Adds a stack, up to the maximum, with its sound and effects.
void AddStack(GameEntity& player, float maxStack, SmSfxType sound);
void CountTrigger(GameEntity& player);
// For moves that follow the player's stamina: sets `field` to the share, and the stacks to its percentage.
void SetStaminaShare(const GameEntity& player, float& field, float share);
// Removes the player's SignatureMoveTrigger, if any.
void EndMove(GameEntity& player);
// Like EndMove, but also removes the CharacterCriticalBuff that the move gave.
void EndCriticalMove(GameEntity& player);

// Whether the player has struck the ball and `judged` isn't set for this stroke yet. Clears `judged`, in the
// player's own tick, when they are about to strike again. It doesn't look at the ball's owner for this,
// because clients learn late who that is.
bool IsNewStroke(const GameEntity& player, const GameEntity& ball, bool& judged);

// Requests the move's sound and effects. The presentation plays them by itself only when the stacks grow, not
// when a move fires again at full stacks.
void ShowEffects(GameEntity& player, SmSfxTriggerType which, SmSfxType sound = SmSfxType::Power);
// Starts or restarts the move with this number of stacks, with sound and effects.
void RestartMove(GameEntity& player, float stacks);

// True from the beginning of a serve, or of its repetition, until the player swings. Client and server agree
// on this, whereas clients learn late from the server that a serve has ended.
bool AwaitsFirstStroke(const GameEntity& player);

// A player's strokes in the player's own ticks. Client and server agree on these, however late the server
// simulates them: by then the opponent may already have struck the ball back.
bool IsStriking(const GameEntity& player);              // the ball flies off later in this tick
bool HasStruck(const GameEntity& player);               // the ball flew off in the tick before
void SpendStacks(GameEntity& player, float count = 1);  // the move ends with the last stack
// Whether the player is on the way to the ball, from the tick in which this is planned.
bool IsReceiving(const GameEntity& player, InputContext& inputs);

// How many points the player's team is behind.
int32_t ScoreDeficit(const GameEntity& player, const GameStateEntity& score);

HalfCourtSide GetOpposingHalfCourtSide(core::Vector3 position);
CourtServeSide GetCourtServeSide(core::Vector3 position);
// Compares only x: how far left or right the player stands.
bool PlayerIsInsideTargetArea(const TargetPosition& target, core::Vector3 player, CourtServeSide side);
// Return the random draw that follows `count` others. Client and server draw the same numbers. Each stroke of
// the player starts a new series.
float RandomFloat(Contexts& contexts, const GameEntity& player, int32_t count);
int32_t DrawInt(Contexts& contexts, const GameEntity& player, int32_t count);
GameEntity* GetOpponent(const GameEntity& player, const ecs::Group<GameEntity>& players);

}  // namespace match::moves
