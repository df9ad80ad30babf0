#pragma once

#include "engine/core/object.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameplayClient;
class IGameplayAnalytics;
struct LatencyLevelMessage;
}  // namespace match

namespace presentation {

// Shows whose connection lags, as the match server says, unless a warning stands in the same place.
class LagIconVisibilitySystem : public core::Object, public ecs::IExecuteSystem {
 public:
  LagIconVisibilitySystem(match::Contexts& contexts, std::shared_ptr<match::GameplayClient> client,
                          std::shared_ptr<match::IGameplayAnalytics> analytics);
  void Execute() override;

 private:
  void LatencyMessageReceived(const match::LatencyLevelMessage& message);

  match::Contexts& _contexts;
  const std::shared_ptr<match::GameplayClient> _client;
  const std::shared_ptr<match::IGameplayAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _icons;
};

// Keeps the icon over its player's head, and always of the same size in the picture.
class LagIconPositionAndScaleSystem : public ecs::IExecuteSystem {
 public:
  explicit LagIconPositionAndScaleSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _icons, _cameras;
};

}  // namespace presentation
