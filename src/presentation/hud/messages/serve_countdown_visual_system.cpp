/*
 * Pairs each countdown display with the running serve of its owner, and turns the ticks left on
 * the serve clock into whole seconds. Visibility is decided anew in every step, so a display
 * disappears as soon as its serve is paused, over or no longer in range.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/countdown_timer_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;
// kFrom and kUntil apply after kSpare is taken off. On the serve clock itself, the countdown
// therefore shows from 5 seconds left until just before 1 second left.
constexpr float kSpare = 2, kFrom = 3, kUntil = -1;  // seconds

// Shows a countdown of the last seconds to serve above the serving player. It ends two seconds early, so that
// players who heed it serve in time.
class ServeCountdownVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeCountdownVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _countdowns(contexts.game.GetGroup(G::AllOf(G::CountdownTimer, G::Owner))),
        _serves(
            contexts.gameState.GetGroup(S::AllOf(S::Serve, S::FixedTimer).NoneOf(S::Paused, S::EndGame))) {}

  void Execute() override {
    for (GameEntity& entity : _countdowns) {
      auto& countdown = entity.countdownTimer();
      // Stays false if no serve belongs to this owner, which hides the display.
      bool isVisible = false;
      for (const GameStateEntity& serve : _serves) {
        if (serve.serve().ServerId != entity.owner().Id) continue;
        // With steps of 0.02 seconds and 230 ticks to go, this is 4.6 − 2 = 2.6, shown as 3.
        const float left = _contexts.time.FixedStep * float(serve.fixedTimer().Ticks) - kSpare;
        isVisible = left > kUntil && left <= kFrom;
        // Rounding up gives 3, 2, 1 and 0 a second each: values above −1 up to 0 all become 0. Out
        // of range the number isn't touched, so no negative one is set.
        if (isVisible) countdown.SetCountdown(core::CeilToInt32(left));
      }
      countdown.SetVisible(isVisible);
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _countdowns;
  const ecs::Group<match::GameStateEntity> _serves;
};

}  // namespace

void RegisterServeCountdownVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<ServeCountdownVisualSystem>(registry);
}

}  // namespace presentation
