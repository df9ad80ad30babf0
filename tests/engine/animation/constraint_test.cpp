#include "engine/animation/arm_solver.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

namespace animation {
namespace {

using core::Frame;
using core::SceneObject;
using core::Vector3;

core::Transform& Joint(const char* name, Vector3 place, core::Transform* parent = nullptr) {
  auto& joint = SceneObject::Create(name, parent).GetTransform();
  joint.SetLocalPosition(place);
  return joint;
}

TEST(ArmSolver, ReachesItsTargetAndNeverAddsUp) {
  Frame::Reset();
  auto& shoulder = Joint("Shoulder", {0, 1.4f, 0});
  auto& upper = Joint("Upper", {0.15f, 0, 0}, &shoulder);
  auto& fore = Joint("Fore", {0, -0.25f, -0.02f}, &upper);
  auto& hand = Joint("Hand", {0, -0.22f, 0.02f}, &fore);
  auto& target = Joint("Target", {});
  auto& solver = shoulder.GetObject().Add<ArmSolver>();
  solver.chain = {nullptr, &shoulder, &upper, &fore, &hand};
  solver.target = &target;
  const Vector3 rest = hand.Position();

  target.SetPosition({0.3f, 1.5f, 0.3f});
  for (const float weight : {1.f, 0.5f, 0.f, 1.f}) {
    solver.positionWeight = weight;
    for (int frame = 0; frame < 3; ++frame) {  // no animator resets the joints between frames
      Frame::Step();
      EXPECT_LT(Distance(hand.Position(), Lerp(rest, target.Position(), weight)), 1e-3f) << weight;
    }
    EXPECT_NEAR(Distance(fore.Position(), upper.Position()), std::hypot(0.25f, 0.02f), 1e-4);
  }
  target.SetPosition({5, 1.4f, 0});  // out of reach: the arm points there
  Frame::Step();
  EXPECT_GT(Dot((hand.Position() - upper.Position()).Normalized(), Vector3::Right), 0.999f);

  for (int frame = 0; frame < 200; ++frame) {
    target.SetPosition({0.3f, 1.4f, 0.3f * std::sin(float(frame) / 10)});
    Frame::Step();
  }
  solver.SetEnabled(false);
  EXPECT_LT(Distance(hand.Position(), rest), 1e-4f);
  Frame::Reset();
}

TEST(ParentConstraint, FollowsItsSourceAsIfItHungThere) {
  Frame::Reset();
  auto& hand = Joint("Hand", {1, 0, 0});
  auto& racket = Joint("Racket", {1, 0, 2});
  auto& constraint = racket.GetObject().Add<ParentConstraint>();
  constraint.AddSource(hand);
  hand.SetPosition({0, 1, 0});
  hand.SetRotation(core::Quaternion::Euler(0, 90, 0));
  Frame::Step();
  EXPECT_EQ(racket.Position(), Vector3(2, 1, 0));
  EXPECT_EQ(racket.Forward(), Vector3::Right);
  Frame::Reset();
}

}  // namespace
}  // namespace animation
