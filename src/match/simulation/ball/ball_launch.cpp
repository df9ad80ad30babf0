/*
 * Starts a flight for a ball shot by a machine. LaunchBall builds the flight state from the
 * machine's spawn point and the given velocity, then resets the ball's time, owner and flags.
 * BallParametricMovementSystem advances the flight from there.
 */
#include "match/simulation/ball/ball_launch.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"

namespace match {

void LaunchBall(Contexts& contexts, GameEntity& ball, const GameEntity& machine, core::Vector3 velocity,
                const Rules& rules, const GameplayConfig& config) {
  constexpr core::Vector3 restitution(0.7f, 0.9f, 0.7f);
  const core::Vector3 start = machine.position().Position + machine.ballMachine().SpawnPoint;
  const RudaraCourtProperties& court = rules.CourtProperties();
  // Net height depends on where along x the ball passes, so only the horizontal direction goes
  // into the crossing.
  const float netX = config.TrajectoryMath->GetXAxisIntersectionX({velocity.x, 0, velocity.z}, start);
  const float radius = ball.ball().RadiusInFlight;
  // Advance multiplies the scaled step by this, so a factor of 2 gives 0.5. The factor must not be
  // 0.
  const float power = 1 / contexts.game.timeScale().Factor;  // cancels the match's time scale
  ball.ReplaceFlightState(start, velocity, restitution, config.WorldConstants, power, radius,
                          court.GetNetHeight(netX), court.GetVisibleNetBounds(), StrokeType::None,
                          {radius, 1}, {config.Parameters.LetRestitution(), config.Parameters.LetFriction()});
  ball.ball().ParametricTime = 0;
  ball.isInGame(true);
  ball.ReplaceOwner(machine.player().Id);
  // A contact left from an earlier stroke would keep the ball open to collisions in
  // BallStrokeCreateCollisionSystem.
  ecs::RemoveIfPresent(ball, {GameMatcher::StrokeContact, GameMatcher::ExpectedReceiver});
  // Set outright, since a machine's shot isn't evaluated here.
  ball.isValidTrajectory(true);
  ball.isLandInbounds(true);
  ball.isCloseToLine(false);  // the last stroke may have set it
}

}  // namespace match
