#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class TimeoutEntity;
}  // namespace match

namespace modes {

class PracticeTimeTrialView;

// Practice against the clock: one minute, then what came of it.
class PracticeTimeTrialEndSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeTimeTrialEndSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void End(match::GameEntity& practice);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _practices;
};

// Shows time and score. The player may leave once the first ball has come.
class PracticeTimeTrialViewSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeTimeTrialViewSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void OnExit();

  match::Contexts& _contexts;
  const ecs::Group<match::TimeoutEntity> _expired;
  const ecs::Group<match::GameEntity> _views, _practices;
  core::Ref<PracticeTimeTrialView> _view;
  core::Connection _exit;
};

}  // namespace modes
