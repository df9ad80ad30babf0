#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Shows a guided player how many points he has won.
class TutorialProgressUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit TutorialProgressUpdateSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _visuals;
  const ecs::Group<match::GameStateEntity> _scores;
  int32_t _shown = 0;
};

}  // namespace presentation
