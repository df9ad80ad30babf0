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
class TimeoutEntity;
}  // namespace match

namespace modes {

class ICoach;

// Everything that drills, practice and minigames add to a match.
void RegisterPracticeSystems(match::SystemRegistry& registry);

// Asks for the first ball of a new practice. Its clock begins with that ball.
class PracticeBeginSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeBeginSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _new, _waiting, _balls;
  const ecs::Group<match::TimeoutEntity> _expired;
};

// Lets the coach explain a tutorial match, then calls that match's callback.
class PracticeFakeMatchBeginSystem : public ecs::IExecuteSystem {
 public:
  PracticeFakeMatchBeginSystem(match::Contexts& contexts, std::shared_ptr<ICoach> coach,
                               std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  const std::shared_ptr<ICoach> _coach;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const ecs::Group<match::GameStateEntity> _starts;
};

// Lets players who missed a ball receive the next one. A missed bomb explodes.
class PracticeMissedBallSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeMissedBallSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::TimeoutEntity> _expired;
  const ecs::Group<match::GameEntity> _receivers, _bombs, _launches;
};

class PracticeExitSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeExitSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _exits, _endViews;
};

}  // namespace modes
