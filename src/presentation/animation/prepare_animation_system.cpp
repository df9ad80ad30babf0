#include "presentation/animation/prepare_animation_system.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/animation/stroke_preparation.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

PrepareAnimationSystem::PrepareAnimationSystem(match::Contexts& contexts,
                                               std::shared_ptr<const match::GameplayConfig> config,
                                               std::shared_ptr<match::GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _config(std::move(config)),
      _remoteConfig(std::move(remoteConfig)),
      _strikers(contexts.game.GetGroup(
          G::AllOf(G::CharacterVisual, G::Clock, G::GameplayAttributes, G::Player, G::StrokeContact)
              .AndAnyOf(G::Receiver, G::Serving)
              .NoneOf(G::FakeStrokeAnimation))),
      _others(contexts.game.GetGroup(G::CharacterVisual.NoneOf(G::StrokeContact, G::Stroking))) {}

void PrepareAnimationSystem::Execute() {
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

}  // namespace presentation
