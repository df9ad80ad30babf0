#include "assets/characters/motions.h"
#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/animation/stepping.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Makes characters stand, walk, run and side-step, as fast as they move.
class LegsVisualAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit LegsVisualAnimationSystem(match::Contexts& contexts,
                                     std::shared_ptr<const match::GameplayConfig> config)
      : _config(std::move(config)),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::CharacterVisual, G::GameplayAttributes, G::Position, G::Team))),
        _inGame(
            contexts.gameState.GetGroup(S::AllOf(S::LocalGameState).NoneOf(S::Point, S::Fault, S::EndGame))) {
  }

  void Execute() override {
    constexpr float NetZone = 6.5f;  // metres
    for (GameEntity& player : _players) {
      const Stepping step = SteppingOf(player, _config->PlayerMovementVisualParameters);
      CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      const bool moves = player.hasMovement(), jogs = player.isJogging();
      visual.SetMoving(moves);
      visual.SetRunning(moves && !jogs && !step.isShort);
      visual.SetSideStepping(jogs || (moves && step.isShort && step.direction == StepDirection::Sideway &&
                                      !visual.GetPrepare()));
      visual.SetIdleIndex(std::abs(visual.GetTransform().Position().z) < NetZone, player.isServiceReceiver(),
                          player.hasServer());
      visual.SetInGame(_inGame.IsEmpty());
      visual.SetServerWalk(player.hasServer() && !player.hasStroking() && !player.isStroker());

      // The speeds at which the clips were made, so that feet don't slide over the ground.
      visual.SetRunSpeed(assets::Motions::RunSpeed,
                         step.isShort && step.direction == StepDirection::Backward);
      visual.SetSideWalkSpeed(assets::Motions::WalkSpeed, Cross(Vector3::Up, step.toNet));
      if (player.hasStamina()) visual.SetStamina(player.stamina().GetCurrentRatio());
    }
  }

 private:
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _players;
  const ecs::Group<match::GameStateEntity> _inGame;
};

}  // namespace

void RegisterLegsVisualAnimationSystem(match::SystemRegistry& registry) {
  match::AddSystem<LegsVisualAnimationSystem>(registry);
}

}  // namespace presentation
