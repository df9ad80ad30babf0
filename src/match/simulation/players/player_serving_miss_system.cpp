#include "match/simulation/players/player_serving_miss_system.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

PlayerServingMissSystem::PlayerServingMissSystem(Contexts& contexts)
    : _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::FlightState,
                                                       GameMatcher::Owner, GameMatcher::Serving,
                                                       GameMatcher::StrokeContact))),
      _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::Player,
                                                         GameMatcher::Serving, GameMatcher::StrokeContact,
                                                         GameMatcher::MissedStroke))) {}

void PlayerServingMissSystem::Execute() {
  for (GameEntity& player : _players) {
    player.RemoveServing();
    player.RemoveStrokeContact();
    player.isLockedMovement(false);
    player.RemoveRecoverMovement();
    player.isMissedStroke(false);
    if (player.hasMovement()) player.RemoveMovement();
    for (GameEntity& ball : _balls) {
      ball.isInGame(false);
      ball.isThrow(false);
      ball.RemoveStrokeContact();
      ball.RemoveServing();
      ball.RemoveOwner();
      ball.RemoveFlightState();
      ball.RemoveExpectedReceiver();
    }
  }
}

}  // namespace match
