/*
 * Fills in for players who haven't answered when a timeout expires. An expired flight leads to a
 * no-stroke input for the server or receiver, and an expired receive timeout to a receive input
 * for the players of its team. Both are created only if HasApproved finds no answer for that
 * player, and both carry a tick on the client's own count, estimated by PresentTick.
 */
#include "match/rules/input/automatic_input_systems.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/receive_position_timeout_component.h"
#include "match/model/components/received_input_server_timestamp_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/approved_input.h"
#include "match/simulation/systems/add_system.h"

namespace match {

using G = GameMatcher;
using T = TimeoutMatcher;

namespace {

// Dates a receive input slightly ahead of the estimated present. A no-stroke input gets no such
// lead.
constexpr int32_t kTicksToReceive = 2;

bool HasApproved(const ecs::Group<InputEntity>& inputs) {
  bool approved = false;
  for (const InputEntity& input : inputs) approved = input.isApproved();
  return approved;
}

// Estimates the tick that the player's client has reached by now.
int32_t PresentTick(Contexts& contexts, const GameEntity& player) {
  // Adds the server ticks that have passed since the last input arrived to the client's tick. With
  // a client tick of 500, an arrival at 480 and a global tick of 492, the result is 512. This
  // assumes that both counts advance at the same rate.
  return player.clock().Tick + GlobalTick(contexts) - player.receivedInputServerTimestamp().ServerTick;
}

}  // namespace

// The strikers must have a ReceivedInputServerTimestamp, because PresentTick reads it.
NoStrokeCreateOnTimeoutSystem::NoStrokeCreateOnTimeoutSystem(Contexts& contexts)
    : _contexts(contexts),
      _flights(contexts.timeout.GetGroup(
          T::AllOf(T::FlightTimeout, T::FlightState, T::Strokable, T::Expired, T::StrokeContact, T::Owner))),
      _strikers(contexts.game.GetGroup(
          G::AllOf(G::Player, G::ReceivedInputServerTimestamp).AndAnyOf(G::Receiver, G::Server))) {}

void NoStrokeCreateOnTimeoutSystem::Execute() {
  // An expired flight serves only as the signal; the players come from their roles.
  if (_flights.IsEmpty()) return;
  for (const GameEntity& player : _strikers) {
    const int32_t id = player.player().Id;
    if (!HasApproved(_contexts.input.GetEntitiesWithPreNoStrokeInput(id)))
      CreateApprovedInput(_contexts).AddPreNoStrokeInput({PresentTick(_contexts, player), id});
  }
}

ReceivePositionCreateOnTimeoutSystem::ReceivePositionCreateOnTimeoutSystem(Contexts& contexts)
    : _contexts(contexts),
      _timeouts(contexts.timeout.GetGroup(T::AllOf(T::ReceivePositionTimeout, T::Expired))) {}

void ReceivePositionCreateOnTimeoutSystem::Execute() {
  for (const TimeoutEntity& timeout : _timeouts) {
    const ReceivePositionTimeoutComponent& receive = timeout.receivePositionTimeout();
    // The timeout names a team and a ball, so each of the team's players is checked separately and
    // gets an input for that same ball.
    for (const GameEntity& player : _contexts.game.GetEntitiesWithTeam(receive.Team)) {
      const int32_t id = player.player().Id;
      if (!HasApproved(_contexts.input.GetEntitiesWithPreReceiveBallInput(id)))
        CreateApprovedInput(_contexts).AddPreReceiveBallInput(
            {PresentTick(_contexts, player) + kTicksToReceive, id, receive.BallId});
    }
  }
}

void RegisterAutomaticInputSystems(SystemRegistry& registry) {
  AddSystems<NoStrokeCreateOnTimeoutSystem, ReceivePositionCreateOnTimeoutSystem>(registry);
}

}  // namespace match
