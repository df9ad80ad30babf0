#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Lets the winner of a rally rejoice once.
class CelebrationPlaySystem : public ecs::IExecuteSystem {
 public:
  explicit CelebrationPlaySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _winners;
};

}  // namespace presentation
