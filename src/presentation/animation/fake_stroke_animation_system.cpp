#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/fake_stroke_animation_component.h"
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

// Swings at a ball before the match has confirmed the stroke. The real stroke takes over.
class FakeStrokeAnimationSystem : public ecs::IExecuteSystem {
 public:
  FakeStrokeAnimationSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _fakes(contexts.game.GetGroup(G::FakeStrokeAnimation)),
        _strikers(contexts.game.GetGroup(G::Stroking)) {}

  void Execute() override {
    const bool isReal = !_strikers.IsEmpty();
    for (GameEntity& fake : _fakes) {
      const auto& stroke = fake.fakeStrokeAnimation();
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(stroke.Id)) {
        if (!player.hasCharacterVisual()) continue;
        CharacterGameplayVisual& visual = *player.characterVisual().Visual;
        if (isReal ||
            player.clock().Tick > stroke.StartTick + SwingTicks(player, stroke.Type, _contexts, *_config)) {
          visual.ResetStrokeParameters();
          fake.Destroy();
          break;
        }
        visual.SetForehandGroundStroke(IsForehandGroundStroke(stroke.Type) || IsForwardForehand(stroke.Type));
        visual.SetBackhandGroundStroke(IsBackhandGroundStroke(stroke.Type) || IsForwardBackhand(stroke.Type));
        visual.SetWeak(IsWeak(stroke.Type));
        visual.SetMedium(IsMedium(stroke.Type));
        visual.SetStrong(IsStrong(stroke.Type));
        visual.SetSuperStrong(IsSuperStrong(stroke.Type));
        visual.SetOptimal(true);
        visual.SetSwing(true);
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _fakes, _strikers;
};

}  // namespace

void RegisterFakeStrokeAnimationSystem(match::SystemRegistry& registry) {
  match::AddSystem<FakeStrokeAnimationSystem>(registry);
}

}  // namespace presentation
