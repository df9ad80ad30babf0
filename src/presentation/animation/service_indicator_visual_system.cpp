/*
 * Switches the indicator on while there is a server who is neither serving nor stroking, and moves
 * it over that player on each Execute. Nothing is remembered between calls: the two groups alone
 * decide whether and where it shows.
 */
#include "engine/core/scene_object.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/service_indicator_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

// Marks the player who serves next, until they toss the ball.
class ServiceIndicatorVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit ServiceIndicatorVisualSystem(match::Contexts& contexts)
      : _servers(
            contexts.game.GetGroup(G::AllOf(G::Server, G::RootTransform).NoneOf(G::Serving, G::Stroking))),
        _indicators(contexts.game.GetGroup(G::ServiceIndicatorVisual)) {}

  void Execute() override {
    constexpr float Height = 2;
    for (GameEntity& entity : _indicators) {
      core::SceneObject& indicator = *entity.serviceIndicatorVisual().Visual;
      // The group loses the server as soon as Serving or Stroking is added, which hides the
      // indicator. It then keeps its last place, as the loop below has nobody to follow.
      indicator.SetActive(!_servers.IsEmpty());
      for (GameEntity& server : _servers) {
        const Vector3 feet = server.rootTransform().Transform->Position();
        // Only x and z follow the player, so the height stays the same whatever the root's own y
        // is.
        indicator.GetTransform().SetPosition({feet.x, Height, feet.z});
      }
    }
  }

 private:
  const ecs::Group<match::GameEntity> _servers, _indicators;
};

}  // namespace

void RegisterServiceIndicatorVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<ServiceIndicatorVisualSystem>(registry);
}

}  // namespace presentation
