#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace analytics {
class RudaraAnalytics;
}
namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace modes {

// Shows on a drill's bar how far the player has come: with his points first, then with strong shots.
class PracticeProgressSystem : public ecs::IExecuteSystem {
 public:
  PracticeProgressSystem(match::Contexts& contexts, std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  void ReportPoints() const;

  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const ecs::Group<match::GameEntity> _bars, _points, _shots;
  const ecs::Group<match::GameStateEntity> _statistics;
  bool _hasPoints = false;  // enough of them
};

void RegisterPracticeProgress(match::SystemRegistry& registry);

}  // namespace modes
