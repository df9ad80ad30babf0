#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

// What a player sees of a bullseye game while it runs. None of it changes how the game goes.
namespace modes {

// The last ball of all, if it comes near the target, is shown slowly until it has landed.
class BullseyeSlowdownStartSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeSlowdownStartSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _cameras, _results, _slowdowns;
};

class BullseyeSlowdownEndSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeSlowdownEndSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _balls, _slowdowns;
};

class BullseyeSlowdownUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeSlowdownUpdateSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _slowdowns, _balls, _cameras;
};

// Shows the target where balls will be judged.
class BullseyeTargetAnimSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeTargetAnimSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _targets, _slowdowns;
};

// Says what a ball has brought, once it has landed.
class BullseyeTargetHitFeedbackSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeTargetHitFeedbackSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Show(const match::GameEntity& feedback, const match::GameEntity& target, bool isPremiumRound) const;

  const ecs::Group<match::GameEntity> _huds, _balls, _targets, _pending, _feedback;
};

// Each ball kicks the machine's head up. Then it sinks back.
class BullseyeMachineAnim : public ecs::IExecuteSystem {
 public:
  explicit BullseyeMachineAnim(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _machines, _launches;
};

class BullseyeHUDUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeHUDUpdateSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _huds;
};

}  // namespace modes
