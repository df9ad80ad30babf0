/*
 * Moves each swipe hint through three states, held in its Scheduled and Showing flags: idle,
 * waiting and shown. Execute first schedules idle hints for a local server, then counts the
 * waiting and shown ones down, and at last turns hints off if the player isn't serving, a point or
 * rally has begun, or time is short. The counters live in the hint's component, so the system
 * itself keeps nothing but its groups.
 */
#include "engine/core/scene_object.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/metagame_cache_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/swipe_to_serve_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "metagame/caches/player_cache.h"
#include "metagame/caches/tutorial_cache.h"
#include "presentation/input/swipe_helper.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

SwipeHelper& Guide(const GameEntity& hint) { return *hint.swipeToServeVisual().Visual; }

void Place(const GameEntity& hint, core::Vector3 server) {
  // The guide stands 7 from the net in the server's half, a little to the other side of the
  // middle. A server at x = 2, z = 11 gives side -1 and half 1, so position {-0.1, 0, 7} and a
  // turn of 195 degrees; x = -2, z = -11 gives {0.1, 0, -7} and 15 degrees. Zero counts as
  // positive on both axes.
  const float side = server.x >= 0 ? -1.f : 1.f, half = server.z >= 0 ? 1.f : -1.f;
  core::Transform& guide = Guide(hint).GetTransform();
  guide.SetPosition({0.1f * side, 0, 7 * half});
  guide.SetRotation(core::Quaternion::Euler(0, half > 0 ? 180 - 15 * side : 15 * side, 0));
  Guide(hint).SetFeet(server);
}

// With both flags cleared the hint is idle again, so a later Schedule can pick it up.
void TurnOff(GameEntity& hint) {
  hint.isShowing(false);
  hint.isScheduled(false);
  Guide(hint).GetObject().SetActive(false);
}

// Shows how to swipe when the player hesitates to serve: in guided matches, and in others until the player
// has won a match and has finished or skipped the lessons.
class GameHintsVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit GameHintsVisualSystem(match::Contexts& contexts)
      : _hints(contexts.game.GetGroup(G::SwipeToServeVisual)),
        _unscheduled(contexts.game.GetGroup(G::SwipeToServeVisual.NoneOf(G::Scheduled, G::Showing))),
        _scheduled(contexts.game.GetGroup(G::AllOf(G::SwipeToServeVisual, G::Scheduled).NoneOf(G::Showing))),
        _visible(contexts.game.GetGroup(G::AllOf(G::SwipeToServeVisual, G::Showing))),
        _servers(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Server, G::Position))),
        _nonServers(contexts.game.GetGroup(G::LocalPlayer.NoneOf(G::Server))),
        _caches(contexts.game.GetGroup(G::MetagameCache)),
        _points(contexts.gameState.GetGroup(S::Point)),
        _startRallies(contexts.gameState.GetGroup(S::StartRally)),
        _onboarding(contexts.gameState.GetGroup(S::AnyOf(S::OnboardShortMatch, S::OnboardFullMatch))),
        _serves(contexts.gameState.GetGroup(S::AllOf(S::Serve, S::FixedTimer))),
        _ended(contexts.gameState.GetGroup(S::AllOf(S::LocalGameState, S::EndGame))) {}

  void Execute() override {
    for (const GameEntity& entity : _caches) {
      const auto& caches = entity.metagameCache();
      const bool isExperienced =
          caches.TutorialCache->HasFinishedOnboarding() && caches.PlayerCache->Wins() > 0;
      // An experienced player outside guided matches skips the whole pass, countdowns and turning
      // off included.
      if (isExperienced && _onboarding.IsEmpty()) continue;
      for (const GameEntity& server : _servers) {
        // Schedule takes only idle hints, so if both conditions hold, the first call's wait of 30
        // ticks stands and the guided match's 90 don't replace it.
        if (!isExperienced && WantsHint(server, *caches.PlayerCache)) Schedule(SwipeToServeTicksCooldown);
        if (!_onboarding.IsEmpty()) Schedule(SwipeToServeTicksCooldown * 3);
      }
      TurnOnWhenServing();
      TurnOffWhenNotServing();
      // Comes last, so that it also undoes what was scheduled or turned on earlier in the same
      // pass.
      if (!_points.IsEmpty() || !_startRallies.IsEmpty() || IsTooLate())
        for (GameEntity& hint : _hints) TurnOff(hint);
    }
  }

 private:
  static constexpr int32_t SwipeToServeTicksDuration = 46, SwipeToServeTicksCooldown = 30;

  // Hints come on second serves, but not in the player's second and third match.
  static bool WantsHint(const GameEntity& server, const metagame::IMetagamePlayerCacheReadonly& player) {
    return server.server().TimesTried > 0 && player.TotalMatches() != 1 && player.TotalMatches() != 2;
  }

  void Schedule(int32_t cooldown) {
    if (!_ended.IsEmpty()) return;
    for (GameEntity& hint : _unscheduled) {
      Guide(hint).GetObject().SetActive(false);
      // Both counters are filled here, but TicksRemaining isn't touched until the hint shows, so
      // the wait doesn't shorten the 46 ticks of display.
      hint.swipeToServeVisual().TicksRemaining = SwipeToServeTicksDuration;
      hint.swipeToServeVisual().TicksCooldown = cooldown;
      hint.isScheduled(true);
    }
  }

  void TurnOnWhenServing() {
    // Nothing counts down without a local server. With one server and a wait of 30, a hint
    // scheduled in pass 1 drops to 29 at once, shows in pass 30 and is turned off in pass 76.
    // Shown hints are counted before waiting ones are turned on, so a new hint doesn't lose a tick
    // in its first pass.
    for (const GameEntity& server : _servers) {
      for (GameEntity& hint : _visible)
        if (--hint.swipeToServeVisual().TicksRemaining < 1) TurnOff(hint);
      if (_ended.IsEmpty())
        for (GameEntity& hint : _scheduled) {
          if (--hint.swipeToServeVisual().TicksCooldown >= 1) continue;
          hint.isShowing(true);
          hint.isScheduled(false);
          Guide(hint).GetObject().SetActive(true);
        }
      // Runs after the switch above, so a hint is in place in the very pass that shows it.
      for (const GameEntity& hint : _visible) Place(hint, server.position().Position);
    }
  }

  void TurnOffWhenNotServing() {
    if (_nonServers.IsEmpty()) return;
    for (GameEntity& hint : _hints) {
      TurnOff(hint);
      hint.isBlocked(false);
    }
  }

  // True if the countdown is so far gone that a swipe wouldn't arrive in time.
  bool IsTooLate() const {
    // The limit is inclusive: 20 ticks left is too late, 21 is not. Without a serve that has a
    // timer, it is never too late.
    constexpr int32_t ticks = 20;
    for (const match::GameStateEntity& serve : _serves)
      if (serve.fixedTimer().Ticks <= ticks) return true;
    return false;
  }

  const ecs::Group<match::GameEntity> _hints, _unscheduled, _scheduled, _visible, _servers, _nonServers,
      _caches;
  const ecs::Group<match::GameStateEntity> _points, _startRallies, _onboarding, _serves, _ended;
};

}  // namespace

void RegisterGameHintsVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<GameHintsVisualSystem>(registry);
}

}  // namespace presentation
