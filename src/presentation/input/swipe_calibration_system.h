#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class SwipeTimeGameplayParameters;
}  // namespace match

namespace presentation {

// A sensitivity that the player tries out holds for his next swipe.
class SwipeCalibrationSystem : public ecs::IExecuteSystem {
 public:
  SwipeCalibrationSystem(match::Contexts& contexts,
                         std::shared_ptr<match::SwipeTimeGameplayParameters> parameters);
  void Execute() override;

 private:
  const std::shared_ptr<match::SwipeTimeGameplayParameters> _parameters;
  const ecs::Group<match::GameEntity> _modifiers;
};

}  // namespace presentation
