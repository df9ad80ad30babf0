#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match
namespace render {
class Camera;
}
namespace ui {
class RectTransform;
}

namespace presentation {

// Keeps the texts that belong to a player beside them on the screen.
class FollowPlayerVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit FollowPlayerVisualSystem(match::Contexts& contexts);
  void Execute() override;

  // Returns where a point of the world shows, counted from the middle of a canvas.
  static core::Vector3 GetScreenPosition(const ui::RectTransform& canvas, const render::Camera& camera,
                                         core::Vector3 position);

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _followers, _cameras;
};

}  // namespace presentation
