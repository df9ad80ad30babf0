#include "match/rules/input/aim_systems.h"

#include "match/model/components/aim_component.h"
#include "match/model/components/swipe_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"
#include "match/rules/input/i_court_view.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {

using core::Vector3;
using G = GameMatcher;

namespace {
constexpr float kHorizon = 1000;  // metres
}

StartAimSystem::StartAimSystem(Contexts& contexts)
    : _players(
          contexts.game.GetGroup(G::AllOf(G::LocalPlayer).AndAnyOf(G::Server, G::Receiver).NoneOf(G::Aim))),
      _swipes(contexts.game.GetGroup(G::Swipe)),
      _touchBegan(contexts.input.GetGroup(InputMatcher::TouchBegan)) {}

void StartAimSystem::Execute() {
  if (_touchBegan.IsEmpty() && _swipes.IsEmpty()) return;
  for (GameEntity& player : _players) player.AddAim({});
}

SwipeAimSystem::SwipeAimSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                               std::shared_ptr<const ICourtView> view)
    : _config(std::move(config)),
      _view(std::move(view)),
      _swipes(contexts.game.GetGroup(G::Swipe)),
      _players(contexts.game.GetGroup(
          G::AllOf(G::Team, G::Aim, G::SwipeTime, G::GameplayAttributes, G::StrokeContact))),
      _touchEnded(contexts.input.GetGroup(InputMatcher::TouchEnded)) {}

void SwipeAimSystem::Execute() {
  for (GameEntity& player : _players) {
    if (_touchEnded.IsEmpty() && !player.isStrokeInputTimeout()) continue;
    for (const GameEntity& swipe : _swipes) Update(player, *swipe.swipe().Buffer);
  }
}

void SwipeAimSystem::Update(GameEntity& player, const SwipeBuffer& swipe) const {
  AimComponent& aim = player.aim();
  aim.SwipeLength =
      _config->SwipeTimeParameters.LengthNormalizationWithSwipeLength(swipe.GetSwipeVector().Magnitude());
  aim.AimDirection =
      ConvertToWorldPosition(swipe.GetLastPoint()) - ConvertToWorldPosition(swipe.GetFirstPoint());
  aim.SwipeSpeed = swipe.GetSwipeTime();
}

// Points at the horizon and above lie further away the higher they are, so that a swipe up always aims
// forward.
Vector3 SwipeAimSystem::ConvertToWorldPosition(core::Vector2 screenPoint) const {
  const core::Ray ray = _view->ScreenPointToRay(screenPoint);
  const Vector3 level{ray.direction.x, 0, ray.direction.z};
  const float slope = ray.direction.y / std::max(level.Magnitude(), core::kShortestDirection);
  if (-slope * kHorizon > ray.origin.y) return ray.At(-ray.origin.y / ray.direction.y);
  const Vector3 below{ray.origin.x, 0, ray.origin.z};
  return below + level.Normalized() * (kHorizon * (1 + std::max(slope, 0.f)));
}

}  // namespace match
