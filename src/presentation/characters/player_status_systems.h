#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Shows both players' stamina on the screen.
class StaminaVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit StaminaVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool BeginsStroke(const match::GameEntity& player) const;

  const ecs::Group<match::GameEntity> _home, _away, _views, _stroking;
};

// And on whoever is tired.
class LowStaminaVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit LowStaminaVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

// How fast a serve was, on the arena's board.
class SpeedVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit SpeedVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _boards, _servers;
};

// After-images of a ball that a racket's strings help to hit hard, and of whom they help to reach one.
class StringBuffsVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit StringBuffsVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _powerBuffs, _catchers;
};

}  // namespace presentation
