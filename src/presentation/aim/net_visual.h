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

// A net that gives way where balls touch it, and swings back.
class NetVisual : public core::Behaviour {
 public:
  static NetVisual& Create(core::SceneObject& court);  // from the court's object "Net"
  static std::vector<NetVisual*> CreateInGoal(const core::SceneObject& goal);  // one for each net of the goal

  void AddBall(physics::CapsuleCollider& ball);  // the ball pushes the net while its collider is enabled

  void EnableCloth();  // no effect on quality levels without cloth
  void DisableCloth();

 protected:
  void LateUpdate() override;

 private:
  using Give = std::function<float(core::Vector2 at)>;  // 0 where the net is held, 1 where it is free
  struct Dent {
    core::Ref<physics::CapsuleCollider> Ball;
    core::Vector3 Place;         // the dent's middle
    float Depth = 0, Speed = 0;  // out of the net's plane
    float Side = 0;              // from which the ball comes
    core::Vector3 Shown;         // place and depth as last drawn
  };
  static NetVisual& Create(core::SceneObject& net, Give give);
  bool Swing(Dent& dent, float seconds) const;  // true if the dent looks different now
  void Push(Dent& dent, float seconds) const;
  void Show() const;

  std::shared_ptr<render::Mesh> _mesh;
  Give _give;
  bool _isCloth = false;
  std::vector<Dent> _dents;
};

}  // namespace presentation
