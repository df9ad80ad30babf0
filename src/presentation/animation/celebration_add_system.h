#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Who has won the rally rejoices as soon as it can be seen.
class CelebrationAddSystem : public ecs::IExecuteSystem {
 public:
  explicit CelebrationAddSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Celebrate(match::GameEntity& player) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _receivers;
  const ecs::Group<match::GameStateEntity> _games;
};

}  // namespace presentation
