/*
 * Sets the animation time of characters from match ticks instead of letting clips run freely. Four
 * groups are handled in turn: players drawing back, swinging, bouncing the ball before a serve,
 * and playing a fake stroke. Ticks are turned into a fraction of the movement's span, and the part
 * of a step since the last tick is added to keep motion smooth in between. A later loop overwrites
 * the time that an earlier one set for the same player.
 */
#include "engine/core/time.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/fake_stroke_animation_component.h"
#include "match/model/components/serve_bounce_animation_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/animation/stroke_preparation.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Moves arms by the match's clock, so that the racket is drawn back in time and meets the ball. The hand that
// bounces the ball before a serve follows the same clock.
class CharacterAnimationTimeSystem : public ecs::IExecuteSystem {
 public:
  // Players with Stroking or FakeStrokeAnimation are kept out of the preparing group, so that
  // drawing back does not compete with the swing.
  CharacterAnimationTimeSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                               std::shared_ptr<match::GameplayRemoteConfig> remoteConfig)
      : _contexts(contexts),
        _config(std::move(config)),
        _remoteConfig(std::move(remoteConfig)),
        _preparing(contexts.game.GetGroup(
            G::AllOf(G::CharacterVisual, G::Clock, G::GameplayAttributes, G::Player, G::StrokeContact)
                .AndAnyOf(G::Receiver, G::Serving)
                .NoneOf(G::FakeStrokeAnimation, G::Stroking))),
        _swinging(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Clock, G::Stroking))),
        _bouncing(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Clock, G::ServeBounceAnimation))),
        _fakes(contexts.game.GetGroup(G::FakeStrokeAnimation)) {}

  void Execute() override {
    // The share of a fixed step that has passed since the last one: 0.01 s into a step of 0.02 s
    // gives 0.5.
    const float sinceStep = float(core::Time::Now() - core::Time::FixedNow()) / _contexts.time.FixedStep;
    for (GameEntity& player : _preparing) {
      const auto preparation = StrokePreparation::Of(player, _contexts, *_config, *_remoteConfig);
      const int32_t tick = player.clock().Tick;
      if (!preparation.Includes(tick)) continue;
      // With start 100 and contact 120, tick 110 and half a step give 10.5 / 20 = 0.525. The time
      // reaches 1 at the contact.
      player.characterVisual().Visual->SetTime((float(tick - preparation.start) + sinceStep) /
                                               float(preparation.contact - preparation.start));
    }
    // The swing is shown DisplayDelayTicks late, so the delay is taken off the clock before the
    // place in the stroke is worked out.
    for (GameEntity& player : _swinging)
      player.characterVisual().Visual->SetTime(
          PartOfSwing(player.stroking(), float(player.clock().Tick - DisplayDelayTicks(player)) + sinceStep));
    for (GameEntity& server : _bouncing) {
      const auto& bounce = server.serveBounceAnimation();
      server.characterVisual().Visual->SetTime((float(server.clock().Tick - bounce.StartTick) + sinceStep) /
                                               float(bounce.EndTick - bounce.StartTick));
    }
    // A fake stroke names its player by Id, so the player has to be looked up and may lack a
    // visual.
    for (GameEntity& fake : _fakes) {
      const auto& stroke = fake.fakeStrokeAnimation();
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(stroke.Id))
        if (player.hasCharacterVisual())
          player.characterVisual().Visual->SetTime(
              (float(player.clock().Tick - stroke.StartTick) + sinceStep) /
              float(SwingTicks(player, stroke.Type, _contexts, *_config)));
    }
  }

 private:
  // The match counts in whole steps, so the parts of the swing before and after the contact are stretched
  // separately.
  float PartOfSwing(const match::StrokingComponent& stroke, float tick) const {
    const auto& swing = _config->AnimationMetadata.GetAnimatorSwingType(stroke.StrokeType);
    // The share of the clip at which the racket meets the ball: 0.3 s of 1.2 s gives 0.25.
    const float contact = swing.StrokeContactTime / swing.StrokeAnimationDuration;
    const float start = float(stroke.StartTick), hit = float(stroke.CollisionTick);
    // Say the contact share is 0.25, the start tick 100, the hit 110 and the duration 40. Tick 105
    // gives 0.25 * 0.5 = 0.125; tick 125 is halfway from 110 to 140 and gives 0.625. Both formulas
    // meet at 0.25 on the hit, so the swing does not jump there.
    if (tick < hit) return contact * core::InverseLerp(start, hit, tick);
    return core::Lerp(contact, 1, core::InverseLerp(hit, start + float(stroke.TicksDuration), tick));
  }

  const match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _preparing, _swinging, _bouncing, _fakes;
};

}  // namespace

void RegisterCharacterAnimationTimeSystem(match::SystemRegistry& registry) {
  match::AddSystem<CharacterAnimationTimeSystem>(registry);
}

}  // namespace presentation
