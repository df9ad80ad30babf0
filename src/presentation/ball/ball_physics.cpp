#include "presentation/ball/ball_physics.h"

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/sphere_body.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

core::SceneObject& GameplayAssetsFactory::CreateBallPhysics() const {
  core::SceneObject& object = core::SceneObject::Create("BallPhysics");
  auto& ball = object.Add<BallPhysics>();  // added first, so that it sees each step before the body moves
  auto& collider = object.Add<physics::SphereCollider>();
  collider.radius = 0.09f;
  collider.bounciness = 0.7f;
  object.Add<physics::SphereBody>();
  ball.DisablePhysics();
  return object;
}

physics::SphereBody& BallPhysics::Body() const { return *GetObject().Get<physics::SphereBody>(); }

void BallPhysics::EnablePhysics(core::Vector3 position, core::Vector3 velocity) {
  GetObject().SetActive(true);
  Body().SetPosition(position);
  Body().velocity = velocity;
  _lastPosition = position;
  // The match updates after the bodies. Without this step, the ball would hang in the air until the next one.
  Body().Step();
}

void BallPhysics::DisablePhysics() {
  GetObject().SetActive(false);
  Body().SetPosition({});
  Body().velocity = {};
}

void BallPhysics::FixedUpdate() { _lastPosition = RigidBodyPosition(); }
core::Vector3 BallPhysics::RigidBodyPosition() const { return Body().Position(); }
float BallPhysics::ColliderRadius() const { return GetObject().Get<physics::SphereCollider>()->radius; }

}  // namespace presentation
