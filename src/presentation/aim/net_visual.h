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

// A net, which gives way where balls touch it and swings back.
class NetVisual : public core::Behaviour {
 public:
  static NetVisual& Create(core::SceneObject& court);                          // from its object "Net"
  static std::vector<NetVisual*> CreateInGoal(const core::SceneObject& goal);  // from all that it has

  void AddBall(physics::CapsuleCollider& ball);  // pushes the net while it runs

  void EnableCloth();  // unless the player's quality level does without
  void DisableCloth();

 protected:
  void LateUpdate() override;

 private:
  using Give = std::function<float(core::Vector2 at)>;  // from 0, where something holds it, to 1
  struct Dent {
    core::Ref<physics::CapsuleCollider> Ball;
    core::Vector3 Place;         // of its middle
    float Depth = 0, Speed = 0;  // out of the net's plane
    float Side = 0;              // from which the ball comes
    core::Vector3 Shown;         // place and depth
  };
  static NetVisual& Create(core::SceneObject& net, Give give);
  bool Swing(Dent& dent, float seconds) const;  // true: it looks different now
  void Push(Dent& dent, float seconds) const;
  void Show() const;

  std::shared_ptr<render::Mesh> _mesh;
  Give _give;
  bool _isCloth = false;
  std::vector<Dent> _dents;
};

}  // namespace presentation
