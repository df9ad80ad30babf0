/*
 * Derives the players' agility from their character speed and the handicap rate that
 * LowStaminaEffectSystem stores. The result goes to two places, the agility component and the
 * character's attributes, which must be kept in step. Players without a movement handicap aren't
 * in the group and keep the agility they had.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/agility_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/movement_handicap_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Tired players react and recover more slowly.
class PlayerAgilityUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerAgilityUpdateSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Agility, GameMatcher::MovementHandicap,
                               GameMatcher::GameplayAttributes, GameMatcher::Clockable))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
      // Starts from the character's speed, not from the agility stored on the last tick. A speed
      // of 8 and a rate of 0.75 give 6.
      const float agility = attributes.CharacterSpeed() * player.movementHandicap().AgilityRate;
      player.agility().Value = agility;
      attributes.UpdateBaseAgility(agility);
    }
  }

 private:
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterPlayerAgilityUpdateSystem(SystemRegistry& registry) {
  AddSystem<PlayerAgilityUpdateSystem>(registry);
}

}  // namespace match
