#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/animation/stroke_preparation.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Draws the racket back in time for the planned stroke.
class PrepareAnimationSystem : public ecs::IExecuteSystem {
 public:
  PrepareAnimationSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                         std::shared_ptr<match::GameplayRemoteConfig> remoteConfig)
      : _contexts(contexts),
        _config(std::move(config)),
        _remoteConfig(std::move(remoteConfig)),
        _strikers(contexts.game.GetGroup(
            G::AllOf(G::CharacterVisual, G::Clock, G::GameplayAttributes, G::Player, G::StrokeContact)
                .AndAnyOf(G::Receiver, G::Serving)
                .NoneOf(G::FakeStrokeAnimation))),
        _others(contexts.game.GetGroup(G::CharacterVisual.NoneOf(G::StrokeContact, G::Stroking))) {}

  void Execute() override {
    for (GameEntity& player : _others) player.characterVisual().Visual->ResetStrokeParameters();
    for (GameEntity& player : _strikers) {
      CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      if (player.hasStroking()) {
        visual.SetPrepare(false);
        continue;
      }
      const auto preparation = StrokePreparation::Of(player, _contexts, *_config, *_remoteConfig);
      if (!preparation.Includes(player.clock().Tick)) {
        visual.ResetStrokeParameters();
        continue;
      }
      visual.SetRandomSeed(preparation.contact);
      visual.SetPrepare(true);
      ShowStrokeType(player, preparation.type);
    }
  }

 private:
  const match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _strikers, _others;
};

}  // namespace

void RegisterPrepareAnimationSystem(match::SystemRegistry& registry) {
  match::AddSystem<PrepareAnimationSystem>(registry);
}

}  // namespace presentation
