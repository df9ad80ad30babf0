#include "engine/core/transform.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene.h"

using namespace core;

namespace {

struct Transforms : EngineTest {
  Transform& New(Transform* parent = nullptr) { return SceneObject::Create("place", parent).GetTransform(); }
};

TEST_F(Transforms, FollowTheirParents) {
  Transform& player = New();
  Transform& hand = New(&player);
  Transform& racket = New(&hand);
  racket.SetLocalPosition({0, 0, 1});
  EXPECT_EQ(racket.Position(), Vector3(0, 0, 1));
  player.SetLocalPosition({10, 0, 0});
  player.SetLocalRotation(Quaternion::Euler(0, 90, 0));
  hand.SetLocalScale({2, 2, 2});
  EXPECT_EQ(racket.Position(), Vector3(12, 0, 0));
  EXPECT_EQ(racket.Forward(), Vector3::Right);
  EXPECT_EQ(racket.WorldScale(), Vector3(2, 2, 2));
  EXPECT_EQ(racket.ToLocal(racket.ToWorld({1, 2, 3})), Vector3(1, 2, 3));

  racket.SetPosition({10, 4, 0});
  EXPECT_EQ(racket.LocalPosition(), Vector3(0, 2, 0));
  racket.LookAt({10, 4, 5});
  EXPECT_EQ(racket.Forward(), Vector3::Forward);
}

TEST_F(Transforms, KeepTheirPlaceWhenTheParentChanges) {
  Transform& from = New();
  Transform& to = New();
  Transform& ball = New(&from);
  from.SetLocalPosition({1, 2, 3});
  from.SetLocalScale({2, 2, 2});
  to.SetLocalRotation(Quaternion::Euler(30, 60, 0));
  to.SetLocalScale({0.5f, 0.5f, 0.5f});
  ball.SetLocalPosition({1, 1, 1});
  ball.SetLocalRotation(Quaternion::Euler(0, 45, 0));
  const Matrix4x4 world = ball.LocalToWorld();

  ball.SetParent(&to);
  for (const Vector3 point : {Vector3::Zero, Vector3::Right, Vector3::Up, Vector3::Forward})
    EXPECT_LT(Distance(ball.ToWorld(point), world.MultiplyPoint3x4(point)), 1e-4f);
  ball.SetLocalPosition({1, 1, 1});
  ball.SetParent(&from, false);
  EXPECT_EQ(ball.Position(), Vector3(3, 4, 5));

  to.SetLocalScale(Vector3::Zero);  // a popup about to grow
  ball.SetLocalScale(Vector3::One);
  ball.SetParent(&to);
  to.SetLocalScale(Vector3::One);
  EXPECT_EQ(ball.WorldScale(), Vector3::One);

  EXPECT_THROW(to.SetParent(&ball), InvalidOperation);
}

}  // namespace
