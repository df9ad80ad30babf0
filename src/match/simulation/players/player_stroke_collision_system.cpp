#include "match/simulation/players/player_stroke_collision_system.h"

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

namespace match {

PlayerStrokeCollisionSystem::PlayerStrokeCollisionSystem(Contexts& contexts)
    : _scores(contexts.gameState.GetGroup(GameStateMatcher::Score)),
      _strokers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeContact,
                                                          GameMatcher::Stroking, GameMatcher::Clock,
                                                          GameMatcher::Clockable)
                                           .NoneOf(GameMatcher::Stroked))),
      _balls(contexts.game.GetGroup(GameMatcher::AllOf(
          GameMatcher::Ball, GameMatcher::BallScore, GameMatcher::FlightState, GameMatcher::StrokeContact))) {
}

void PlayerStrokeCollisionSystem::Execute() {
  for (GameEntity& player : _strokers) {
    if (player.clock().Tick != player.stroking().CollisionTick) continue;
    if (player.isStroker()) Count(player);
    player.isStroked(true);
    player.isLockedMovement(false);
    player.RemoveStrokeContact();
  }
}

void PlayerStrokeCollisionSystem::Count(const GameEntity& player) const {
  for (GameStateEntity& state : _scores) {
    ScoreComponent& score = state.score();
    const int32_t rally = static_cast<int32_t>(score.RallyLengths.size());
    if (player.hasRandomPolarInputType())
      score.RegisterLastStrokeRadialErrorCandidate(player.randomPolarInputType().RadialError, rally);
    for (GameEntity& ball : _balls)
      score.RegisterLastStrokeBallScoreCandidate(static_cast<float>(ball.ballScore().Score), rally);
    ++score.CurrentRallyLength;
  }
}

}  // namespace match
