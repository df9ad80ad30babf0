#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace physics {
class CapsuleCollider;
}
namespace render {
class Mesh;
}

namespace presentation {

// The net, which gives way where the ball touches it and swings back.
class NetVisual : public core::Behaviour {
 public:
  static NetVisual& Create(core::SceneObject& court);  // from its object "Net"

  core::Ref<physics::CapsuleCollider> Ball;  // pushes the net while it is switched on

  void EnableCloth();  // unless the player's quality level does without
  void DisableCloth();

 protected:
  void LateUpdate() override;

 private:
  void Push(float seconds);
  void Show() const;

  std::shared_ptr<render::Mesh> _mesh;
  bool _isCloth = false;
  core::Vector3 _place;          // of the dent's middle
  float _depth = 0, _speed = 0;  // of the dent, along the court
  float _side = 0;               // from which the ball comes
};

}  // namespace presentation
