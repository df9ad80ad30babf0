#pragma once

#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace core {
class SceneObject;
}
namespace match {
class GameContext;
class GameEntity;
}  // namespace match

namespace modes {

// Balls that are out of play roll on and stay, while the real one is thrown anew. The oldest goes when there are too many.
class RollingBalls {
 public:
  explicit RollingBalls(match::GameContext& game) : _game(game) {}
  ~RollingBalls();
  RollingBalls(const RollingBalls&) = delete;

  void Follow(
      const match::GameEntity& ball);  // from where it has just been shown; one that isn't shown leaves none

 private:
  struct Rolling {
    match::GameEntity* Entity;
    core::Ref<core::SceneObject> Visual, Physics;
    void Destroy() const;
  };

  match::GameContext& _game;
  std::deque<Rolling> _balls;
};

}  // namespace modes
