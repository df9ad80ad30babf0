/*
 * Starts the net effect when the ball shown on screen reaches the net. It compares the flight's
 * crossing time with the stretch of parametric time shown in this frame, and takes the place of
 * the hit from the same trajectory.
 */
#include "presentation/aim/net_hit_visual_system.h"

#include "match/model/components/flight_state_component.h"
#include "match/model/components/net_hit_visual_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/aim/net_hit.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

bool HasJustMetNet(const GameEntity& ball) {
  const auto& flight = ball.flightState();
  // A ball that clears the net without a let never touches it; lets and balls that fail to cross
  // go on to the time check.
  if (!flight.IsLet() && flight.CrossNet()) return false;
  const auto& shown = ball.warpedParametricTime();
  const float atNet = flight.Trajectory().CrossNetTime();
  // The start is included and the end isn't, so a crossing at 0.5 counts in the frame from 0.5 to
  // 0.52 but not in the one from 0.48 to 0.5.
  return atNet >= shown.LastFrameParametricTime && atNet < shown.ParametricTime;
}

NetHitVisualSystem::NetHitVisualSystem(match::Contexts& contexts)
    : _flying(contexts.game.GetGroup(
          G::AllOf(G::FlightState, G::BallVisual, G::WarpedParametricTime).NoneOf(G::Physics))),
      _visuals(contexts.game.GetGroup(G::NetHitVisual)) {}

void NetHitVisualSystem::Execute() {
  for (const GameEntity& ball : _flying) {
    if (!HasJustMetNet(ball)) continue;
    const auto& trajectory = ball.flightState().Trajectory();
    for (const GameEntity& net : _visuals)
      net.netHitVisual().Visual->SetHit(trajectory.PositionAtTime(trajectory.CrossNetTime()));
  }
}

void RegisterNetHitVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<NetHitVisualSystem>(registry);
}

}  // namespace presentation
