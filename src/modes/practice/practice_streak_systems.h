#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
class TimeoutEntity;
}  // namespace match

// Who keeps failing is shown how to swipe: a hand on the court, between the ball's bounce and where he will meet it.
namespace modes {

// Balls that the player has let pass, in a row.
class PracticeNoStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeNoStrokeSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::TimeoutEntity> _failed;
  const ecs::Group<match::GameEntity> _receivers;
};

class PracticeNoStrokeCountSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeNoStrokeCountSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::TimeoutEntity> _failed;
  const ecs::Group<match::GameEntity> _streaks;
};

class PracticeNoStrokeResetSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeNoStrokeResetSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::InputEntity> _strokes;
  const ecs::Group<match::GameEntity> _streaks;
};

// Balls that have landed beside all targets, in a row.
class PracticeTargetMissCountSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeTargetMissCountSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _misses, _streaks;
};

class PracticeTargetMissResetSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeTargetMissResetSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _hits, _streaks;
};

// Decides when he needs help.
class PracticeSwipeHelperTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeSwipeHelperTriggerSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool HasNothingYet() const;  // and the next ball comes
  bool HasSwipedWeakly() const;
  bool CountsNoStrokes();
  bool CountsTargetMisses();
  void Start();

  const int32_t _startDelay;
  const ecs::Group<match::GameStateEntity> _ended;
  const ecs::Group<match::TimeoutEntity> _requests;
  const ecs::Group<match::GameEntity> _helpers, _scores, _landings, _strongDrills, _targetDrills, _aims,
      _noStrokes, _targetMisses;
};

class PracticeSwipeHelperPresentSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeSwipeHelperPresentSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Show();
  void Hide();
  void Place(match::GameEntity& helper) const;

  match::Contexts& _contexts;
  const int32_t _animationTicks;
  const ecs::Group<match::GameStateEntity> _ended;
  const ecs::Group<match::GameEntity> _due, _visible, _balls, _cameras, _strongDrills, _swipers, _moves;
};

void RegisterPracticeStreakSystems(match::SystemRegistry& registry);

}  // namespace modes
