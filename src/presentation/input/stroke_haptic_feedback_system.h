#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Lets the player feel how well a racket met the ball.
class StrokeHapticFeedbackSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeHapticFeedbackSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool IsStrong(int32_t playerId) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _collisions;
};

}  // namespace presentation
