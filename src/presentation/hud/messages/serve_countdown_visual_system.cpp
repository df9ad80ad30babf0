#include "presentation/hud/messages/serve_countdown_visual_system.h"

#include "engine/core/numbers.h"
#include "match/model/components/countdown_timer_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace presentation {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

namespace {
constexpr float kSpare = 2, kFrom = 3, kUntil = -1;  // seconds
}

ServeCountdownVisualSystem::ServeCountdownVisualSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _countdowns(contexts.game.GetGroup(G::AllOf(G::CountdownTimer, G::Owner))),
      _serves(contexts.gameState.GetGroup(S::AllOf(S::Serve, S::FixedTimer).NoneOf(S::Paused, S::EndGame))) {}

void ServeCountdownVisualSystem::Execute() {
  for (GameEntity& entity : _countdowns) {
    auto& countdown = entity.countdownTimer();
    bool isVisible = false;
    for (const GameStateEntity& serve : _serves) {
      if (serve.serve().ServerId != entity.owner().Id) continue;
      const float left = _contexts.time.FixedStep * float(serve.fixedTimer().Ticks) - kSpare;
      isVisible = left > kUntil && left <= kFrom;
      if (isVisible) countdown.SetCountdown(core::CeilToInt32(left));
    }
    countdown.SetVisible(isVisible);
  }
}

}  // namespace presentation
