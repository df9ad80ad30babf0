/*
 * Sets the running speed of players from two sources: the base speed in their character's
 * attributes and the rate in their movement handicap. Other code, such as the stamina speed
 * calculation, reads the result from the speed component, so it has to run after this system to
 * see the current handicap.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/movement_handicap_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Tired players run slower.
class PlayerSpeedUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerSpeedUpdateSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Speed, GameMatcher::MovementHandicap,
                                                           GameMatcher::GameplayAttributes,
                                                           GameMatcher::Clockable))) {}

  void Execute() override {
    // Starts from the character's base speed, not from the last result, so the handicap doesn't
    // pile up: a base of 6 and a rate of 0.8 give 4.8 on the first run and on later ones.
    for (GameEntity& player : _players)
      player.speed().Value = player.gameplayAttributes().CharacterAttributes->CharacterSpeed() *
                             player.movementHandicap().SpeedRate;
  }

 private:
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterPlayerSpeedUpdateSystem(SystemRegistry& registry) {
  AddSystem<PlayerSpeedUpdateSystem>(registry);
}

}  // namespace match
