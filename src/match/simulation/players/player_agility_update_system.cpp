#include "match/simulation/players/player_agility_update_system.h"

#include "match/model/components/agility_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/movement_handicap_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"

namespace match {

PlayerAgilityUpdateSystem::PlayerAgilityUpdateSystem(Contexts& contexts)
    : _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Agility, GameMatcher::MovementHandicap,
                                                         GameMatcher::GameplayAttributes,
                                                         GameMatcher::Clockable))) {}

void PlayerAgilityUpdateSystem::Execute() {
  for (GameEntity& player : _players) {
    GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
    const float agility = attributes.CharacterSpeed() * player.movementHandicap().AgilityRate;
    player.agility().Value = agility;
    attributes.UpdateBaseAgility(agility);
  }
}

}  // namespace match
