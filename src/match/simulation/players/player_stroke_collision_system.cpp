/*
 * Waits for the tick on which a player's stroke is due to hit the ball. If he holds the stroker
 * role, the stroke goes into the score's statistics; in either case he is then marked as stroked,
 * can move again and loses his stroke contact. Systems that need this contact on the same tick,
 * such as the one that advances the stroke seed, have to run before this one.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// When racket and ball meet, adds the stroke to the rally's statistics and unlocks the player's movement.
class PlayerStrokeCollisionSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerStrokeCollisionSystem(Contexts& contexts)
      : _scores(contexts.gameState.GetGroup(GameStateMatcher::Score)),
        _strokers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeContact,
                                                            GameMatcher::Stroking, GameMatcher::Clock,
                                                            GameMatcher::Clockable)
                                             .NoneOf(GameMatcher::Stroked))),
        _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::BallScore,
                                                         GameMatcher::FlightState,
                                                         GameMatcher::StrokeContact))) {}

  void Execute() override {
    for (GameEntity& player : _strokers) {
      // Before the collision tick the player stays in the group and is looked at again on the next
      // run.
      if (player.clock().Tick != player.stroking().CollisionTick) continue;
      if (player.isStroker()) Count(player);
      // This flag and the removal of the contact below both take him out of _strokers, so a stroke
      // is counted once.
      player.isStroked(true);
      player.isLockedMovement(false);
      player.RemoveStrokeContact();
    }
  }

 private:
  void Count(const GameEntity& player) const {
    for (GameStateEntity& state : _scores) {
      ScoreComponent& score = state.score();
      // The number of stored lengths serves as the index of the current rally: with three lengths
      // stored it is 3, counting from 0.
      const int32_t rally = static_cast<int32_t>(score.RallyLengths.size());
      // Not all strokes have a radial error; without one, the stroke still counts towards the
      // rally's length.
      if (player.hasRandomPolarInputType())
        score.RegisterLastStrokeRadialErrorCandidate(player.randomPolarInputType().RadialError, rally);
      for (GameEntity& ball : _balls)
        score.RegisterLastStrokeBallScoreCandidate(static_cast<float>(ball.ballScore().Score), rally);
      // Raised after the candidates are registered, so they see the length without this stroke.
      ++score.CurrentRallyLength;
    }
  }

  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _strokers;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace

void RegisterPlayerStrokeCollisionSystem(SystemRegistry& registry) {
  AddSystem<PlayerStrokeCollisionSystem>(registry);
}

}  // namespace match
