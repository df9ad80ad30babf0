/*
 * Builds a world with a receiver on team B's half and a ball struck towards it, for tests of how a
 * player takes the ball. A test places player 2 with AddReceiver, launches a ball with Strike or
 * one of its two ready-made strokes, then calls Answer to give player 2's receive input and run a
 * step.
 */
#pragma once

#include "match/simulation/match_world.h"

namespace match::testing {

// Player 1 strikes from the negative half, player 2 receives.
class ReceptionWorld : public MatchWorld {
 public:
  explicit ReceptionWorld(const char* systems = "ReceivePositionSystem") : MatchWorld({systems}) {}

  static AttributesWrapper Receiver() {
    AttributesWrapper player = AveragePlayer();
    PhysicsAttributes& physics = *player.Physics;
    physics.CharacterSpeed = 3.9f;
    physics.ForehandAttributes = {1.2f, 1};
    physics.BackhandAttributes = {1, 0.9f};
    physics.VolleyAttributes = {1, 0.8f};
    player.DeckDependent->UnableToSwing = 1.7f + 0.64f;
    return player;
  }

  // Call it once per world, since a further call would create a second walk area and a second
  // player 2.
  GameEntity& AddReceiver(core::Vector3 position, const AttributesWrapper& attributes = Receiver()) {
    GameStateEntity& walkArea = contexts.gameState.CreateEntity();
    walkArea.AddWalkArea(2);
    walkArea.AddRect(rules->GetRallyWalkableArea(Team::B));
    return AddPlayer(2, position, attributes);
  }

  // A good stroke.
  GameEntity& Strike(core::Vector3 from, core::Vector3 target, float timeToLand, float power) {
    const ITrajectoryMath& math = *config->TrajectoryMath;
    const WorldConstants& constants = *config->WorldConstants;
    // The caller sets the flight time and the velocity follows from it: Forehand travels 21.77
    // along z, from -12.6 to 9.17, in 1.113.
    const core::Vector3 velocity = math.GetWorldSpaceInitialVelocity(constants, from, target, timeToLand);
    GameEntity& ball = AddBall(1, from, velocity);
    // Restitution depends on the vertical speed at landing, so it needs the velocity after
    // timeToLand, not the initial one.
    ball.flightState().SetRestitution(
        config->Terrain->GetRestitution(math.WorldSpaceVelocityAtTime(constants, velocity, timeToLand).y));
    ball.flightState().SetBallPower(power);
    // Both flags are set whatever the target is, so a target outside the court would still count
    // as in.
    ball.isValidTrajectory(true);
    ball.isLandInbounds(true);
    return ball;
  }
  GameEntity& Serve() {
    GameEntity& ball = Strike({1, 2.7f, -12.2f}, {-1.99f, 0, 4.92f}, 1.010f, 1.1f);
    ball.isService(true);
    return ball;
  }
  GameEntity& Forehand() { return Strike({1.2f, 0.85f, -12.6f}, {-1.91f, 0, 9.17f}, 1.113f, 1.2f); }

  void Answer() {
    Receive(2);
    Step();
  }
};

}  // namespace match::testing
