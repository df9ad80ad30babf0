#include "match/simulation/players/player_stroke_seed_system.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

PlayerStrokeSeedSystem::PlayerStrokeSeedSystem(Contexts& contexts)
    : _players(contexts.game.GetGroup(GameMatcher::Player)),
      _strokers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeSeed,
                                                          GameMatcher::StrokeContact, GameMatcher::Stroking,
                                                          GameMatcher::Clock, GameMatcher::Clockable)
                                           .NoneOf(GameMatcher::Stroked))) {}

void PlayerStrokeSeedSystem::Execute() {
  for (GameEntity& player : _strokers) {
    if (player.clock().Tick == player.stroking().CollisionTick)
      player.strokeSeed().StrokeSeed += static_cast<int32_t>(_players.Count());
  }
}

}  // namespace match
