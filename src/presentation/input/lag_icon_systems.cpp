#include "presentation/input/lag_icon_systems.h"

#include "engine/core/transform.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/lag_icon_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/visibility_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/messages/latency_level_message.h"
#include "presentation/camera/i_gameplay_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/view_at.h"
#include "presentation/input/lag_icon_view.h"

namespace presentation {

using core::Vector3;
using match::GameEntity;
using match::LatencyLevel;
using G = match::GameMatcher;

LagIconVisibilitySystem::LagIconVisibilitySystem(match::Contexts& contexts,
                                                 std::shared_ptr<match::GameplayClient> client,
                                                 std::shared_ptr<match::IGameplayAnalytics> analytics)
    : _contexts(contexts),
      _client(std::move(client)),
      _analytics(std::move(analytics)),
      _icons(contexts.game.GetGroup(G::LagIcon)) {
  _client->OnLatencyLevelReceived(
      [self = core::Ref<LagIconVisibilitySystem>(this)](const match::LatencyLevelMessage& message) {
        if (self) self->LatencyMessageReceived(message);
      });
}

void LagIconVisibilitySystem::LatencyMessageReceived(const match::LatencyLevelMessage& message) {
  const bool isHigh = message.Latency == LatencyLevel::HighLatency;
  for (GameEntity& icon : _contexts.game.GetEntitiesWithLagIcon(message.LaggedPlayerId)) {
    icon.visibility().SetVisible(isHigh);
    icon.isVisible(isHigh);
    if (isHigh) _analytics->HighLatencyIndicator(_client->CurrentLatency(), message.LaggedPlayerId);
  }
}

void LagIconVisibilitySystem::Execute() {
  for (GameEntity& icon : _icons)
    for (const GameEntity& mark : _contexts.game.GetEntitiesWithExclamationMark(icon.lagIcon().OwnerId))
      icon.visibility().SetVisible(icon.isVisible() && !mark.visibility().Visible());
}

LagIconPositionAndScaleSystem::LagIconPositionAndScaleSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _icons(contexts.game.GetGroup(G::AllOf(G::LagIcon, G::RootTransform, G::Visible))),
      _cameras(contexts.game.GetGroup(G::GameplayCamera)) {}

void LagIconPositionAndScaleSystem::Execute() {
  constexpr float heightShare = 0.05f;
  for (const GameEntity& camera : _cameras)
    for (GameEntity& icon : _icons)
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(icon.lagIcon().OwnerId)) {
        const Vector3 head = player.characterVisual().Visual->HeadSpine().Position();
        const ViewAt view(camera.gameplayCamera().Interface->Camera(), head);
        const float height = view.Size.y * heightShare;
        icon.lagIcon().Visual->SetScale(height / LagIconView::Height);
        icon.rootTransform().Transform->SetPosition(view.Inside(head + view.Up * (height / 2), {0, height}));
      }
}

}  // namespace presentation
