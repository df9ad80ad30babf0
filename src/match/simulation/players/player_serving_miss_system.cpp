/*
 * Resets player and ball after a missed serve. The constructor's first group, players with a
 * missed stroke, triggers the system; the narrower _players group then picks those who were
 * serving with a stroke contact. The player gets his movement back, and the ball leaves the game
 * without owner or flight.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Takes back a serve if the player failed to hit the tossed ball.
class PlayerServingMissSystem : public ecs::OccasionalSystem {
 public:
  explicit PlayerServingMissSystem(Contexts& contexts)
      : OccasionalSystem(contexts.game.GetGroup(GameMatcher::MissedStroke)),
        _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::FlightState,
                                                         GameMatcher::Owner, GameMatcher::Serving,
                                                         GameMatcher::StrokeContact))),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::Player,
                                                           GameMatcher::Serving, GameMatcher::StrokeContact,
                                                           GameMatcher::MissedStroke))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      player.RemoveServing();
      player.RemoveStrokeContact();
      player.isLockedMovement(false);
      player.RemoveRecoverMovement();
      // The flag belongs to both the trigger and _players, so clearing it ends the handling of
      // this miss.
      player.isMissedStroke(false);
      // Movement isn't part of the group's conditions, so he may have none.
      if (player.hasMovement()) player.RemoveMovement();
      // Balls aren't compared with the player's id. One that has been reset lacks the components
      // that _balls asks for.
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

 private:
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterPlayerServingMissSystem(SystemRegistry& registry) {
  AddSystem<PlayerServingMissSystem>(registry);
}

}  // namespace match
