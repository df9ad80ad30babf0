/*
 * Shows an icon over the head of a player whose connection lags. A latency message sets two things
 * on that player's icons: the Visible flag, which remembers the verdict, and the visibility
 * component, which decides what is seen. One system then works out the component again from the
 * flag and the exclamation mark, while the other places and scales the flagged icons for the
 * gameplay camera. The two systems share no fields and meet only in the entities.
 */
#include "engine/core/object.h"
#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"
#include "presentation/camera/i_gameplay_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/visible_area_at.h"
#include "presentation/input/lag_icon_view.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using match::LatencyLevel;
using G = match::GameMatcher;

// Marks players who lag according to the match server, unless their exclamation mark is shown there.
class LagIconVisibilitySystem : public core::Object, public ecs::IExecuteSystem {
 public:
  LagIconVisibilitySystem(match::Contexts& contexts, std::shared_ptr<match::GameplayClient> client,
                          std::shared_ptr<match::IGameplayAnalytics> analytics)
      : _contexts(contexts),
        _client(std::move(client)),
        _analytics(std::move(analytics)),
        _icons(contexts.game.GetGroup(G::LagIcon)) {
    // The callback keeps a Ref to the system and tests it before use, because the client is shared
    // and may still deliver messages after the system is gone.
    _client->OnLatencyLevelReceived(
        [self = core::Ref<LagIconVisibilitySystem>(this)](const match::LatencyLevelMessage& message) {
          if (self) self->LatencyMessageReceived(message);
        });
  }

  void Execute() override {
    // An icon whose owner has no exclamation mark entity is not touched here and keeps what the
    // last message set. With a mark, the icon gives way while the mark is seen and returns when it
    // goes, since the Visible flag still holds the verdict.
    for (GameEntity& icon : _icons)
      for (const GameEntity& mark : _contexts.game.GetEntitiesWithExclamationMark(icon.lagIcon().OwnerId))
        icon.visibility().SetVisible(icon.isVisible() && !mark.visibility().Visible());
  }

 private:
  void LatencyMessageReceived(const match::LatencyLevelMessage& message) {
    const bool isHigh = message.Latency == LatencyLevel::HighLatency;
    // Both values must change together: without the flag, the next Execute would hide the icon of
    // an owner who has a mark, and the positioning system would not pick it up. Any level other
    // than HighLatency clears both.
    for (GameEntity& icon : _contexts.game.GetEntitiesWithLagIcon(message.LaggedPlayerId)) {
      icon.visibility().SetVisible(isHigh);
      icon.isVisible(isHigh);
      if (isHigh) _analytics->HighLatencyIndicator(_client->CurrentLatency(), message.LaggedPlayerId);
    }
  }

  match::Contexts& _contexts;
  const std::shared_ptr<match::GameplayClient> _client;
  const std::shared_ptr<match::IGameplayAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _icons;
};

// Keeps the icon over its player's head, and always of the same size in the picture.
class LagIconPositionAndScaleSystem : public ecs::IExecuteSystem {
 public:
  // Asking for Visible leaves out icons without a lag verdict. An icon that is hidden behind an
  // exclamation mark keeps the flag, so it goes on following its player.
  explicit LagIconPositionAndScaleSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _icons(contexts.game.GetGroup(G::AllOf(G::LagIcon, G::RootTransform, G::Visible))),
        _cameras(contexts.game.GetGroup(G::GameplayCamera)) {}

  void Execute() override {
    constexpr float heightShare = 0.05f;
    for (const GameEntity& camera : _cameras)
      for (GameEntity& icon : _icons)
        for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(icon.lagIcon().OwnerId)) {
          const Vector3 head = player.characterVisual().Visual->HeadSpine().Position();
          // The visible area is measured at the head, so the icon grows with distance and keeps
          // its share of the picture. If 10 units are visible there, the icon is 0.5 high, and its
          // scale is 0.5 / 4 = 0.125.
          const VisibleAreaAt view(camera.gameplayCamera().Interface->Camera(), head);
          const float height = view.Size.y * heightShare;
          icon.lagIcon().Visual->SetScale(height / LagIconView::Height);
          icon.rootTransform().Transform->SetPosition(
              view.Inside(head + view.Up * (height / 2), {0, height}));
        }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _icons, _cameras;
};

}  // namespace

void RegisterLagIconSystems(match::SystemRegistry& registry) {
  match::AddSystem<LagIconPositionAndScaleSystem>(registry);
  match::AddSystem<LagIconVisibilitySystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<LagIconVisibilitySystem>(build.Contexts,
                                                     build.Services.Get<match::GameplayClient>(),
                                                     build.Services.Get<match::IGameplayAnalytics>());
  });
}

}  // namespace presentation
