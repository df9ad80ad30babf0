#include "presentation/animation/character_animation_time_system.h"

#include "engine/core/time.h"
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

CharacterAnimationTimeSystem::CharacterAnimationTimeSystem(
    match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
    std::shared_ptr<match::GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _config(std::move(config)),
      _remoteConfig(std::move(remoteConfig)),
      _strikers(contexts.game.GetGroup(
          G::AllOf(G::CharacterVisual, G::Clock, G::GameplayAttributes, G::Player, G::StrokeContact)
              .AndAnyOf(G::Receiver, G::Serving)
              .NoneOf(G::FakeStrokeAnimation, G::Stroking))) {}

void CharacterAnimationTimeSystem::Execute() {
  const float sinceStep = float(core::Time::Now() - core::Time::FixedNow()) / _contexts.time.FixedStep;
  for (GameEntity& player : _strikers) {
    const auto preparation = StrokePreparation::Of(player, _contexts, *_config, *_remoteConfig);
    const int32_t tick = player.clock().Tick;
    if (!preparation.Includes(tick)) continue;
    player.characterVisual().Visual->SetTime((float(tick - preparation.start) + sinceStep) /
                                             float(preparation.contact - preparation.start));
  }
}

}  // namespace presentation
