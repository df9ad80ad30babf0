#include "presentation/hud/messages/short_lived_message_systems.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_assets_factory_component.h"
#include "match/model/components/gameplay_short_lived_message_request_component.h"
#include "match/model/components/gameplay_short_lived_message_view_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/timer_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/trajectory/geometry_util.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/messages/gameplay_short_lived_message_view_controller.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

using core::Vector2;
using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

namespace {

constexpr float kHintShareOfFlight = 0.8f;

Vector2 OnGround(core::Vector3 point) { return {point.x, point.z}; }

}  // namespace

GameplayShortLivedMessageRequestSystem::GameplayShortLivedMessageRequestSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _outBalls(contexts.game.GetGroup(G::AllOf(G::Ball, G::Owner, G::FlightState).NoneOf(G::LandInbounds))),
      _firstMatches(contexts.gameState.GetGroup(S::OnboardShortMatch)),
      _swipeShorterMessage(ui::Localizer::Localize("gameplay_hint_swipe_shorter").Text),
      _swipeAimFurtherRightMessage(ui::Localizer::Localize("gameplay_hint_aim_further_right").Text),
      _swipeAimFurtherLeftMessage(ui::Localizer::Localize("gameplay_hint_aim_further_left").Text),
      _swipeFartherMessage(ui::Localizer::Localize("gameplay_hint_swipe_farther").Text),
      _swipeUpwardsMessage(ui::Localizer::Localize("gameplay_hint_swipe_upwards").Text) {}

void GameplayShortLivedMessageRequestSystem::Execute() {
  if (_firstMatches.IsEmpty()) return;
  for (const GameEntity& ball : _outBalls) {
    if (!IsOwnedByLocalPlayer(ball) || !IsTimeForHint(ball)) continue;
    for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(ball.owner().Id)) {
      GameEntity& request = _contexts.game.CreateEntity();
      request.AddGameplayShortLivedMessageRequest(GetHint(ball, area.rect().Value));
      request.AddFixedTimer(1);
    }
  }
}

bool GameplayShortLivedMessageRequestSystem::IsOwnedByLocalPlayer(const GameEntity& ball) const {
  for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(ball.owner().Id))
    if (player.isLocalPlayer() && !player.isFakePlayer()) return true;
  return false;
}

bool GameplayShortLivedMessageRequestSystem::IsTimeForHint(const GameEntity& ball) const {
  const float step = _contexts.time.FixedStep;
  const float hintTime = kHintShareOfFlight * ball.flightState().Trajectory().TimeTillNthBounce(1);
  return core::SecondsToTicks(ball.ball().ParametricTime, step) == core::SecondsToTicks(hintTime, step);
}

const std::string& GameplayShortLivedMessageRequestSystem::GetHint(const GameEntity& ball,
                                                                   const core::Rect& inbounds) const {
  const match::NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
  const Vector2 start = OnGround(flight.PositionAtTime(0)), bounce = OnGround(flight.BouncePosition(1));
  const Vector2 way = bounce - start, wanted = inbounds.Center() - start;
  if (wanted.y * way.y <= 0) return _swipeUpwardsMessage;
  const bool crossesNet = inbounds.Center().y * bounce.y > 0;
  if (!crossesNet) return start.y > 0 ? _none : _swipeFartherMessage;
  // Two crossings: as far as this the ball could have landed inside, in another direction.
  if (match::GeometryUtil::RectCircleIntersectionCount(start, way.Magnitude(), inbounds) != 2)
    return _swipeShorterMessage;
  return way.y * wanted.x > way.x * wanted.y ? _swipeAimFurtherRightMessage : _swipeAimFurtherLeftMessage;
}

GameplayShortLivedMessageShowSystem::GameplayShortLivedMessageShowSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _requests(contexts.game.GetGroup(G::AllOf(G::GameplayShortLivedMessageRequest, G::Expired))),
      _factories(contexts.game.GetGroup(G::GameplayAssetsFactory)),
      _running(
          contexts.game.GetGroup(G::AllOf(G::GameplayShortLivedMessageView, G::Timer).NoneOf(G::Expired))) {}

void GameplayShortLivedMessageShowSystem::Execute() {
  for (const GameEntity& request : _requests)
    for (const GameEntity& factory : _factories) {
      DeleteRunningMessages();
      RequestNewMessage(request, factory);
    }
}

void GameplayShortLivedMessageShowSystem::DeleteRunningMessages() {
  for (const GameEntity& message : _running) {
    message.gameplayShortLivedMessageView().ViewController->DestroyView();
    message.timer().Time = 0;
  }
}

void GameplayShortLivedMessageShowSystem::RequestNewMessage(const GameEntity& request,
                                                            const GameEntity& factory) {
  const auto controller = factory.gameplayAssetsFactory().Value->CreateShortLivedMessage();
  controller->Setup(request.gameplayShortLivedMessageRequest().Message, nullptr);
  GameEntity& message = _contexts.game.CreateEntity();
  message.AddGameplayShortLivedMessageView(controller);
  message.AddTimer(controller->AnimationTime());
  message.isDestroyWhenExpired(true);
}

GameplayShortLivedMessageRequestCleanupSystem::GameplayShortLivedMessageRequestCleanupSystem(
    match::Contexts& contexts)
    : _requests(contexts.game.GetGroup(G::AllOf(G::GameplayShortLivedMessageRequest, G::Expired))) {}

void GameplayShortLivedMessageRequestCleanupSystem::Execute() {
  for (GameEntity& request : _requests) request.Destroy();
}

}  // namespace presentation
