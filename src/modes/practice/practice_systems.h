#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameEntity;
class TimeoutEntity;
}  // namespace match

namespace modes {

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

// Who lets a ball pass is free for the next one.
class PracticeMissedBallSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeMissedBallSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::TimeoutEntity> _expired;
  const ecs::Group<match::GameEntity> _receivers;
};

class PracticeExitSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeExitSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _exits, _endViews;
};

}  // namespace modes
