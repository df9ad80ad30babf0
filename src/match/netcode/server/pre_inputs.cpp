/*
 * Turns inputs into entities of the input context, with one overload for each kind of input
 * component. An overload creates an entity, copies the fields into the matching Pre component and
 * returns the entity, so that the caller can go on to add what it knows itself, such as the clock,
 * the owner and the waiting flag. These entities are not approved here. The identity input is the
 * exception: it has no input component as its source, is approved at once and is not returned.
 */
#include "match/netcode/server/pre_inputs.h"

#include "match/model/components/booster_input_component.h"
#include "match/model/components/emoji_input_component.h"
#include "match/model/components/forfeit_input_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/input_context.h"

namespace match {

// The booster's id comes before the owner here, while the emoji's id comes after the owner in the
// overload below. Keep to the order of each Add method when changing these calls.
InputEntity& CreatePreInput(InputContext& context, const BoosterInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreBoosterInput(input.SimulationTick, input.BoosterId, input.OwnerId);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const EmojiInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreEmojiInput(input.SimulationTick, input.OwnerId, input.EmojiId);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const ForfeitInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreForfeitInput(input.SimulationTick, input.OwnerId);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const MoveInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreMoveInput(input.SimulationTick, input.OwnerId, input.Position);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const NoStrokeInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreNoStrokeInput(input.SimulationTick, input.OwnerId);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const ReceiveBallInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreReceiveBallInput(input.SimulationTick, input.OwnerId, input.BallId);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const StrokeInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  // The values are matched by position only. Several floats stand side by side, such as
  // SwipeLength and SwipeSpeed, so two swapped ones would still compile and give the stroke wrong
  // data.
  entity.AddPreStrokeInput(input.SimulationTick, input.OwnerId, input.BallId, input.InitialVelocity,
                           input.TargetPosition, input.SwipeNormalizedSpeed, input.SwipeDirection,
                           input.SwipeLength, input.SwipeSpeed, input.TimeToLand,
                           input.TimeToLandWithoutPowerDump, input.MinTimeToLand);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const ThrowInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreThrowInput(input.SimulationTick, input.OwnerId);
  return entity;
}
InputEntity& CreatePreInput(InputContext& context, const TimeToOpponentStrikeInputComponent& input) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreTimeToOpponentStrikeInput(input.SimulationTick, input.OwnerId, input.Value);
  return entity;
}

// Tick and owner have the same type, so a swapped call compiles; the tick comes first.
// ServerInputHandlerSystem calls this with the player's current tick when it discards a late
// input.
void CreateIdentityInput(InputContext& context, int32_t simulationTick, int32_t ownerId) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreIdentityInput(simulationTick, ownerId);
  entity.isApproved(true);
}

}  // namespace match
