#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Subtracts the stamina that running costs.
class StaminaConsumptionSystem : public ecs::IExecuteSystem {
 public:
  StaminaConsumptionSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _runners(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Stamina, GameMatcher::Movement,
                                                           GameMatcher::Clockable, GameMatcher::Clock,
                                                           GameMatcher::StaminaSpeed)
                                            .NoneOf(GameMatcher::PracticePlayer, GameMatcher::ResponseTime,
                                                    GameMatcher::ServiceReceiver))),
        _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball)
                                          .AndAnyOf(GameMatcher::InGame, GameMatcher::Owner)
                                          .NoneOf(GameMatcher::MinigameNoStroke))) {}

  // Running costs stamina while the ball is in the game. The ball's owner pays even after that: the ball may
  // leave the game as soon as the receiver's stroke is planned, and the owner's client learns of that late.
  void Execute() override {
    const float step = _contexts.ScaledFixedStep();
    for (GameEntity& ball : _balls) {
      for (GameEntity& player : _runners) {
        if (!ball.isInGame() && ball.owner().Id != player.player().Id) continue;
        StaminaComponent& stamina = player.stamina();
        if (player.clock().Tick < stamina.FreezeUntil) continue;
        const float speed = player.staminaSpeed().Value;
        const float cost = SimulationUtils::GetStaminaConsumptionK(player, *_config) * (step * speed) * speed;
        stamina.Consume(std::min(cost, stamina.CurrentValue));
      }
    }
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _runners;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace

void RegisterStaminaConsumptionSystem(SystemRegistry& registry) {
  AddSystem<StaminaConsumptionSystem>(registry);
}

}  // namespace match
