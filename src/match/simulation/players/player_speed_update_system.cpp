#include "match/simulation/players/player_speed_update_system.h"

#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/movement_handicap_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"

namespace match {

PlayerSpeedUpdateSystem::PlayerSpeedUpdateSystem(Contexts& contexts)
    : _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Speed, GameMatcher::MovementHandicap,
                                                         GameMatcher::GameplayAttributes,
                                                         GameMatcher::Clockable))) {}

void PlayerSpeedUpdateSystem::Execute() {
  for (GameEntity& player : _players)
    player.speed().Value = player.gameplayAttributes().CharacterAttributes->CharacterSpeed() *
                           player.movementHandicap().SpeedRate;
}

}  // namespace match
