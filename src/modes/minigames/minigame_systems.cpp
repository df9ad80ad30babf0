/*
 * Judges misses, tires the player and takes missed balls out of play in the minigames with a ball
 * machine. The systems hold no state of their own beyond their groups and talk through flags and
 * short messages in the input and game contexts. MinigameNoStroke is the flag they share: a miss
 * sets it on both ball and receiver, after which the receiver can't miss again or be tired, and
 * the ball is held out of the game for as long as it carries the flag.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/minigame_stamina_consumption_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// What the minigames against a ball machine share.
namespace modes {

namespace {

using match::GameEntity;
using MinigameMatcher = match::GameMatcher;

// A ball that has passed the player counts as missed at once.
class MinigameEarlyMissSystem : public ecs::IExecuteSystem {
 public:
  // The exclusions matter as much as the required parts: a ball marked CloseToLine isn't judged
  // here, nor is a receiver who already has a stroke contact or a miss.
  explicit MinigameEarlyMissSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(
            MinigameMatcher::AllOf(MinigameMatcher::Owner, MinigameMatcher::Ball,
                                   MinigameMatcher::FlightState, MinigameMatcher::WarpedParametricTime,
                                   MinigameMatcher::ValidTrajectory, MinigameMatcher::ExpectedReceiver)
                .NoneOf(MinigameMatcher::CloseToLine))),
        _receivers(contexts.game.GetGroup(
            MinigameMatcher::AllOf(MinigameMatcher::Player, MinigameMatcher::Receiver,
                                   MinigameMatcher::MinigamePlayer)
                .NoneOf(MinigameMatcher::BallMachine, MinigameMatcher::MinigameNoStroke,
                        MinigameMatcher::StrokeContact))) {}

  void Execute() override {
    for (GameEntity& ball : _balls) {
      // The place comes from the trajectory at the ball's warped time, so it is judged with the
      // same curve that gives the direction of flight.
      const auto [position, velocity] = ball.flightState().Trajectory().PositionAndVelocityAtTime(
          ball.warpedParametricTime().ParametricTime);
      // Turns both directions of flight into one test. A ball at z -12.5 flying towards negative
      // z, with the receiver at -12, gives -0.5 * -1 = 0.5 and is missed; at -11.5 it gives -0.5
      // and is still to come. A ball level with the receiver gives 0 and isn't missed yet.
      const float ahead = velocity.z < 0 ? -1.f : 1.f;
      for (GameEntity& receiver : _receivers)
        if ((position.z - receiver.position().Position.z) * ahead > 0) Miss(ball, receiver);
    }
  }

 private:
  // Reports the miss in three ways: as an input for the receiver's own tick and player id, as
  // flags on both entities, and as an event entity for whoever reacts to a failed stroke.
  void Miss(GameEntity& ball, GameEntity& receiver) {
    _contexts.input.CreateEntity().AddNoStrokeInput(receiver.clock().Tick, receiver.player().Id);
    // Takes the receiver out of what _receivers matches, so that the same pass isn't reported
    // again in the next step.
    receiver.isMinigameNoStroke(true);
    ball.isMinigameNoStroke(true);
    ball.isInGame(false);
    receiver.isMinigameResetAnimation(true);
    GameEntity& event = _contexts.game.CreateEntity();
    event.isMinigameStrokeFailedEvent(true);
    event.isFixedLateDestroy(true);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _receivers;
};

// Makes strokes tire the player as in a match, though there is no opponent's stroke to wait for.
class MinigameStaminaConsumptionSystem : public ecs::IExecuteSystem {
 public:
  // Strikers who already carry MinigameStaminaConsumption are left out, so a stroke makes no
  // further requests once its player is marked.
  explicit MinigameStaminaConsumptionSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _strikers(contexts.game.GetGroup(
            MinigameMatcher::AllOf(MinigameMatcher::Stroker, MinigameMatcher::Clock, MinigameMatcher::Team,
                                   MinigameMatcher::StaminaSpeed, MinigameMatcher::Player,
                                   MinigameMatcher::LocalPlayer, MinigameMatcher::MinigamePlayer)
                .NoneOf(MinigameMatcher::MinigameStaminaConsumption, MinigameMatcher::TimeToOpponentStrike,
                        MinigameMatcher::PracticePlayer))),
        _balls(contexts.game.GetGroup(MinigameMatcher::Ball)),
        _collisions(contexts.game.GetGroup(MinigameMatcher::StrokeCollisionHolder)),
        _players(contexts.game.GetGroup(
            MinigameMatcher::AllOf(MinigameMatcher::Player, MinigameMatcher::Position, MinigameMatcher::Speed,
                                   MinigameMatcher::Clockable, MinigameMatcher::MinigamePlayer)
                .NoneOf(MinigameMatcher::PracticePlayer))),
        _clocks(contexts.gameState.GetGroup(match::GameStateMatcher::Clock)),
        _requests(contexts.input.GetGroup(match::InputMatcher::MinigameStaminaConsumptionInput)) {}

  // Works in two halves joined by input entities: the first asks for stamina to be used at a tick,
  // the second carries out the requests for the tick that the match clock shows.
  void Execute() override {
    if (!_balls.IsEmpty() && !_collisions.IsEmpty())
      for (const GameEntity& striker : _strikers)
        if (!_contexts.game.GetEntitiesWithTeam(striker.team().GetOpponentTeam()).IsEmpty())
          _contexts.input.CreateEntity().AddMinigameStaminaConsumptionInput(striker.clock().Tick);

    for (GameEntity& player : _players)
      for (const match::GameStateEntity& state : _clocks)
        for (const match::InputEntity& request : _requests)
          if (request.minigameStaminaConsumptionInput().SimulationTick == state.clock().Tick &&
              !player.isMinigameNoStroke())
            player.isMinigameStaminaConsumption(true);
  }

 private:
  match::Contexts& _contexts;
  // _strikers give rise to requests, while _players receive the mark; practice players are in
  // neither group.
  const ecs::Group<match::GameEntity> _strikers, _balls, _collisions, _players;
  const ecs::Group<match::GameStateEntity> _clocks;
  const ecs::Group<match::InputEntity> _requests;
};

// A missed ball stays out of the game until the machine throws it again.
class MinigameNoStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit MinigameNoStrokeSystem(match::Contexts& contexts)
      : _balls(contexts.game.GetGroup(
            MinigameMatcher::AllOf(MinigameMatcher::MinigameNoStroke, MinigameMatcher::Ball))) {}

  // Clears the flag anew in each step, so a marked ball that was put back into the game elsewhere
  // is taken out again.
  void Execute() override {
    for (GameEntity& ball : _balls) ball.isInGame(false);
  }

 private:
  const ecs::Group<match::GameEntity> _balls;
};

}  // namespace

void RegisterMinigameSystems(match::SystemRegistry& registry) {
  match::AddSystem<MinigameEarlyMissSystem>(registry);
  match::AddSystem<MinigameStaminaConsumptionSystem>(registry);
  match::AddSystem<MinigameNoStrokeSystem>(registry);
}

}  // namespace modes
