#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Arms reach for the ball and the racket as far as the clips ask for it, until the match is over.
class CharacterIKSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterIKSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  core::Vector3 ShownBall(core::Vector3 strokePoint) const;

  const ecs::Group<match::GameEntity> _characters, _balls;
  const ecs::Group<match::GameStateEntity> _ends;
};

}  // namespace presentation
