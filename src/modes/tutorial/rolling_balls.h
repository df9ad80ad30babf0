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

// Leaves a rolling copy of each ball that goes out of play, while the real ball is thrown again. If there are
// too many copies, the oldest disappears.
class RollingBalls {
 public:
  explicit RollingBalls(match::GameContext& game) : _game(game) {}
  ~RollingBalls();
  RollingBalls(const RollingBalls&) = delete;

  // Adds a copy that rolls on from where `ball` is shown. No-op if the ball isn't shown.
  void Follow(const match::GameEntity& ball);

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
