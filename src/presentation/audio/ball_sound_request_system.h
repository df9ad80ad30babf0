#pragma once

#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace core {
class SceneObject;
}
namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// The ball bounces, or meets the net.
class BallSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit BallSoundRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void OnBallHit(core::SceneObject& ball, float speed, std::string_view tag) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _flying;
  const ecs::Group<match::GameStateEntity> _terrains;
  std::vector<core::Connection> _hits;
};

}  // namespace presentation
