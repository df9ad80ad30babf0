/*
 * Starts, repeats and stops the bounce of a waiting server by adding and removing
 * ServeBounceAnimation and by setting a flag on the visual. Each Execute first stops bounces that
 * were cut short, then takes off those that have reached their end tick, then starts new ones for
 * servers who have been idle long enough. The wait is counted from the tick in ServeIdle, which
 * ServeIdleLifecycleSystem sets.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/serve_bounce_animation_component.h"
#include "match/model/components/serve_idle_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/cubic_polynomial_interpolation.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// While waiting, the serving player bounces the ball again and again.
class ServeBounceAnimationLifecycleSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeBounceAnimationLifecycleSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _busy(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::ServeBounceAnimation)
                                         .AndAnyOf(G::Movement, G::Serving, G::Stroking))),
        _waiting(contexts.game.GetGroup(
            G::AllOf(G::CharacterVisual, G::Clock, G::ServeIdle).NoneOf(G::ServeBounceAnimation))),
        _bouncing(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Clock, G::ServeBounceAnimation))),
        _interruptions(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe, S::EndGame))) {}

  void Execute() override {
    // An interruption stops everyone in `_bouncing`; otherwise only those stop who move, serve or
    // stroke. The flag is cleared with the component, so that the character stops too.
    for (GameEntity& server : _interruptions.IsEmpty() ? _busy : _bouncing) {
      server.RemoveServeBounceAnimation();
      server.characterVisual().Visual->SetServeBounce(false);
    }
    if (!_interruptions.IsEmpty()) return;
    // The visual's flag stays set here and ServeIdle keeps its tick, so the next bounce needs no
    // second wait.
    for (GameEntity& server : _bouncing)
      if (server.clock().Tick == server.serveBounceAnimation().EndTick) server.RemoveServeBounceAnimation();

    // Seconds, as in the character's clip
    constexpr float Wait = 0.8f, LeaveHand = 0.4334f, Bounce = 0.5373f, BackToHand = 0.6413f, End = 0.8667f;
    // The curve is the same for each bounce, so one object is made on first use and shared.
    static const auto height = std::make_shared<match::CubicPolynomialInterpolation>(
        0.45f, 0.8f, Vector3::Up, Vector3::Zero, Vector3::Up * 0.4f, Vector3::Up);
    const float step = _contexts.time.FixedStep;
    for (GameEntity& server : _waiting) {
      const int32_t tick = server.clock().Tick;
      // The wait is rounded down to whole ticks: with a step of 0.03 it is 26.
      if (tick < core::TruncToInt32(server.serveIdle().InitialTick) + core::TruncToInt32(Wait / step))
        continue;
      // Rounding up keeps a phase from beginning before its time in the clip: with a step of 0.03
      // and a start at tick 100, the four ticks are 115, 118, 122 and 129.
      const auto after = [&](float seconds) { return tick + core::CeilToInt32(seconds / step); };
      server.AddServeBounceAnimation(tick, after(LeaveHand), after(Bounce), after(BackToHand), after(End),
                                     height);
      server.characterVisual().Visual->SetServeBounce(true);
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _busy, _waiting, _bouncing;
  const ecs::Group<match::GameStateEntity> _interruptions;
};

}  // namespace

void RegisterServeBounceAnimationLifecycleSystem(match::SystemRegistry& registry) {
  match::AddSystem<ServeBounceAnimationLifecycleSystem>(registry);
}

}  // namespace presentation
