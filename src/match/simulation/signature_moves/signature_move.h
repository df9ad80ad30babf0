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

// What the signature moves share. Each move has a file of its own with its systems: one decides when the move
// fires (SignatureMoveTrigger), one applies its effect, one ends it. Client and server run the same; what the
// server found comes back with its snapshots. Players with a CharacterVisual are a client's.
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

// The factor of a bonus that grows from 1 to its highest value with the stacks.
float NormalizeBuff(float maxValue, float maxStack, float currentStack);

// Stacks of the trigger; 0 without one.
float StacksOf(const GameEntity& player);
bool IsTriggered(const GameEntity& player);
// Whether more stacks count no more triggers.
bool IsMaxedOut(const GameEntity& player);
// One more, up to the maximum, with its sound and effects.
void AddStack(GameEntity& player, float maxStack, SmSfxType sound);
void CountTrigger(GameEntity& player);
// Of a move that follows its player's stamina: its stacks are the percentage.
void SetShare(const GameEntity& player, float& field, float share);
// Takes the trigger away, if there is one.
void EndMove(GameEntity& player);
// The same for a move that gave critical power.
void EndCriticalMove(GameEntity& player);

// Whether the player has just struck the ball and `judged` doesn't say yet that his stroke was looked at. The
// flag falls in his own tick when he receives the next ball: who owns it is news that a client hears late.
bool IsNewStroke(const GameEntity& player, const GameEntity& ball, bool& judged);

// A request that a client fulfils, for what the trigger doesn't tell: a move that strikes again at full stacks.
void ShowEffects(GameEntity& player, SmSfxTriggerType which, SmSfxType sound = SmSfxType::Power);
// The move begins, or begins anew, with so many stacks and its sound and effects.
void Renew(GameEntity& player, float stacks);

// From a serve's or its retry's beginning until the player swings. Client and server agree on this, while the
// server's news of a serve's end reaches a client late.
bool AwaitsFirstStroke(const GameEntity& player);

// A player's strokes in his own ticks. Client and server agree on those, however late the server plays them:
// by then the opponent may have struck the ball back already.
bool IsStriking(const GameEntity& player);              // the ball flies off later in this tick
bool HasStruck(const GameEntity& player);               // in the tick before
void SpendStacks(GameEntity& player, float count = 1);  // the move ends with its last
// Whether he is on his way to the ball, from the tick in which he plans it.
bool IsReceiving(const GameEntity& player, InputContext& inputs);

// How many points the player's team is behind.
int32_t ScoreDeficit(const GameEntity& player, const GameStateEntity& score);

HalfCourtSide GetOpposingHalfCourtSide(core::Vector3 position);
CourtServeSide GetCourtServeSide(core::Vector3 position);
// Compares only where across the court the player stands.
bool PlayerIsInsideTargetArea(const TargetPosition& target, core::Vector3 player, CourtServeSide side);
// The draw after `count` others, the same on client and server until the player strikes again.
float DrawFloat(Contexts& contexts, const GameEntity& player, int32_t count);
int32_t DrawInt(Contexts& contexts, const GameEntity& player, int32_t count);
GameEntity* GetOpponent(const GameEntity& player, const ecs::Group<GameEntity>& players);

}  // namespace match::moves
