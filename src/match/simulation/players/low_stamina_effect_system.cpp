/*
 * Turns the stamina ratio of players into a movement handicap with two parts, one for speed and
 * one for agility. The speed part comes from the character's own curve if there is one, otherwise
 * from the shared stamina parameters. PlayerAgilityUpdateSystem reads the agility part, so it sees
 * this tick's value only if it runs later. Practice players are left out of the group.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_speed_handicap_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/character_skills_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Computes how much low stamina slows the players.
class LowStaminaEffectSystem : public ecs::IExecuteSystem {
 public:
  LowStaminaEffectSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _config(std::move(config)),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Stamina, GameMatcher::Clockable)
                                            .NoneOf(GameMatcher::PracticePlayer))) {}

  void Execute() override {
    const StaminaParameters& parameters = _config->StaminaParameters;
    for (GameEntity& player : _players) {
      const float stamina = player.stamina().GetCurrentRatio();
      // Only the speed curve can be personal; the agility handicap below uses the shared
      // parameters in both cases.
      const float speed = player.hasCharacterSpeedHandicap()
                              ? player.characterSpeedHandicap().attributes->Curve.Evaluate(stamina)
                              : parameters.GetSpeedHandicap(stamina);
      player.ReplaceMovementHandicap(speed, parameters.GetAgilityHandicap(stamina));
    }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterLowStaminaEffectSystem(SystemRegistry& registry) { AddSystem<LowStaminaEffectSystem>(registry); }

}  // namespace match
