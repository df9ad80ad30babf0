#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Keeps the ball in the picture after each stroke, until it leaves the court or the point is over.
class CameraFrameBallSystem : public ecs::IExecuteSystem {
 public:
  explicit CameraFrameBallSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool HasLeftCourt(const match::GameEntity& ball) const;
  void Relax(match::GameEntity& camera) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _cameras;
  const ecs::Group<match::GameStateEntity> _courts, _intermissions;
};

}  // namespace presentation
