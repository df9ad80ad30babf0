/*
 * Passes hints about bad strokes from one system to the next as entities. The first system creates
 * a request with a timer of one tick; the second turns expired requests into a view with its own
 * timer; the third destroys those requests. Showing and cleaning up select the same expired
 * requests, so the cleanup has to run last.
 */
#include "presentation/hud/messages/short_lived_message_systems.h"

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
#include "match/simulation/strokes/stroke_hint_util.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/messages/gameplay_short_lived_message_view_controller.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

GameplayShortLivedMessageRequestSystem::GameplayShortLivedMessageRequestSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _outBalls(contexts.game.GetGroup(G::AllOf(G::Ball, G::Owner, G::FlightState).NoneOf(G::LandInbounds))),
      _firstMatches(contexts.gameState.GetGroup(S::OnboardShortMatch)) {}

void GameplayShortLivedMessageRequestSystem::Execute() {
  // Only the short onboarding match gives these hints.
  if (_firstMatches.IsEmpty()) return;
  for (const GameEntity& ball : _outBalls) {
    if (!IsOwnedByLocalPlayer(ball) || !match::StrokeHintUtil::IsDue(_contexts, ball)) continue;
    // The ball is judged against the inbounds area registered under its owner's id. Without such
    // an area, or if the stroke earns no hint, no request is made.
    for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(ball.owner().Id)) {
      const match::StrokeHint hint = match::StrokeHintUtil::GetHint(ball, area.rect().Value);
      if (hint == match::StrokeHint::None) continue;
      GameEntity& request = _contexts.game.CreateEntity();
      request.AddGameplayShortLivedMessageRequest(
          ui::Localizer::Localize(match::StrokeHintUtil::GetHintMessage(hint)).Text);
      // The other two systems pick up only expired requests. This timer lets the request expire a
      // tick later.
      request.AddFixedTimer(1);
    }
  }
}

// A fake player can be marked as local too, and gets no hints. An id without a player entity
// counts as not local.
bool GameplayShortLivedMessageRequestSystem::IsOwnedByLocalPlayer(const GameEntity& ball) const {
  for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(ball.owner().Id))
    if (player.isLocalPlayer() && !player.isFakePlayer()) return true;
  return false;
}

GameplayShortLivedMessageShowSystem::GameplayShortLivedMessageShowSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _requests(contexts.game.GetGroup(G::AllOf(G::GameplayShortLivedMessageRequest, G::Expired))),
      _factories(contexts.game.GetGroup(G::GameplayAssetsFactory)),
      _running(
          contexts.game.GetGroup(G::AllOf(G::GameplayShortLivedMessageView, G::Timer).NoneOf(G::Expired))),
      _reviews(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::OfficialReview))) {}

void GameplayShortLivedMessageShowSystem::Execute() {
  // Requests that expire during a review are lost, not postponed: this returns before the loop,
  // and the cleanup destroys them all the same.
  if (!_reviews.IsEmpty()) return DeleteRunningMessages();  // a message would cover the ball's mark
  for (const GameEntity& request : _requests)
    for (const GameEntity& factory : _factories) {
      // Has to come before the new message is created, or it could remove that one as well.
      DeleteRunningMessages();
      RequestNewMessage(request, factory);
    }
}

void GameplayShortLivedMessageShowSystem::DeleteRunningMessages() {
  for (const GameEntity& message : _running) {
    // The view goes at once, while the entity stays until its timer, set to zero here, is seen to
    // have run out. It was created with isDestroyWhenExpired, so nothing destroys it here.
    message.gameplayShortLivedMessageView().ViewController->DestroyView();
    message.timer().Time = 0;
  }
}

void GameplayShortLivedMessageShowSystem::RequestNewMessage(const GameEntity& request,
                                                            const GameEntity& factory) {
  // Each message gets a controller of its own, which the new entity keeps for
  // DeleteRunningMessages to reach.
  const auto controller = factory.gameplayAssetsFactory().Value->CreateShortLivedMessage();
  controller->Setup(request.gameplayShortLivedMessageRequest().Message, nullptr);
  GameEntity& message = _contexts.game.CreateEntity();
  message.AddGameplayShortLivedMessageView(controller);
  // The entity lives as long as the animation, so a message that isn't replaced ends by itself.
  message.AddTimer(controller->AnimationTime());
  message.isDestroyWhenExpired(true);
}

GameplayShortLivedMessageRequestCleanupSystem::GameplayShortLivedMessageRequestCleanupSystem(
    match::Contexts& contexts)
    : _requests(contexts.game.GetGroup(G::AllOf(G::GameplayShortLivedMessageRequest, G::Expired))) {}

void GameplayShortLivedMessageRequestCleanupSystem::Execute() {
  // Also takes requests that were never shown, because of a review or for want of a factory.
  // Without this, an expired request would start its message again in every step.
  for (GameEntity& request : _requests) request.Destroy();
}

void RegisterShortLivedMessageSystems(match::SystemRegistry& registry) {
  // Listed in the order in which a request passes through them; keep the cleanup behind the show
  // system.
  match::AddSystems<GameplayShortLivedMessageRequestSystem, GameplayShortLivedMessageShowSystem,
                    GameplayShortLivedMessageRequestCleanupSystem>(registry);
}

}  // namespace presentation
