#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/physics/ballon_gravity.h"
#include "engine/physics/collider.h"
#include "engine/physics/sphere_body.h"
#include "engine/physics/world.h"

namespace physics {
namespace {

using core::Frame;
using core::SceneObject;
using core::Vector3;

struct PhysicsTest : core::EngineTest {
  static SceneObject& At(Vector3 place, const char* tag = "") {
    auto& object = SceneObject::Create(tag);
    object.tag = tag;
    object.GetTransform().SetPosition(place);
    return object;
  }
  static BoxCollider& Box(Vector3 place, Vector3 size, const char* tag = "") {
    auto& box = At(place, tag).Add<BoxCollider>();
    box.size = size;
    return box;
  }
};

TEST_F(PhysicsTest, CastsFindTheNearestSurfaceExactly) {
  auto& ground = Box({0, -0.5f, 0}, {40, 1, 60}, "InputGround");
  auto& wall = Box({0, 1, 5}, {4, 2, 0.2f}, "Net");
  wall.GetTransform().SetRotation(core::Quaternion::Euler(0, 45, 0));
  wall.GetObject().layer = 3;
  auto& post = At({3, 1, 0}, "Post").Add<CapsuleCollider>();
  post.radius = 0.1f;

  auto hit = World::Raycast({{1, 10, -20}, {0, -0.6f, 0.8f}});
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->collider->GetObject().tag, "InputGround");
  EXPECT_LT(Distance(hit->point, {1, 0, -20 + 10 / 0.6f * 0.8f}), 1e-3f);
  EXPECT_LT(Distance(hit->normal, Vector3::Up), 1e-3f);

  hit = World::SphereCast({0, 1, 0}, 0.25f, Vector3::Forward, 20);
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->collider.Get(), &wall);
  EXPECT_NEAR(hit->distance, 5 - 0.35f * std::sqrt(2.f), 1e-3f);
  EXPECT_FALSE(World::SphereCast({0, 1, 0}, 0.25f, Vector3::Forward, 4));
  EXPECT_FALSE(World::SphereCast({0, 1, 0}, 0.25f, Vector3::Forward, 20, {.layers = ~(1u << 3)}));
  hit = World::SphereCast({0, 1.5f, 0.15f}, 0.1f, Vector3::Right, 20);  // beside the post, but near enough
  ASSERT_TRUE(hit);
  EXPECT_NEAR(hit->distance, 3 - std::sqrt(0.04f - 0.0225f), 1e-3f);
  EXPECT_FALSE(World::SphereCast({0, 1.5f, 0.21f}, 0.1f, Vector3::Right, 20));

  // Colliders touched at the start are ignored, or hit at once if the filter says so.
  EXPECT_FALSE(World::SphereCast({0, 0.1f, 0}, 0.2f, Vector3::Back, 3));
  hit = World::SphereCast({0, 0.1f, 0}, 0.2f, Vector3::Back, 3, {.atStart = Filter::AtStart::Hit});
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->collider.Get(), &ground);
  EXPECT_EQ(hit->distance, 0);
}

TEST_F(PhysicsTest, OverlapsOfTurnedShapes) {
  auto& barrel = Box({0, 0, 0}, {2, 2, 2}, "Barrel");
  barrel.GetTransform().SetRotation(core::Quaternion::Euler(0, 45, 0));
  for (const auto& [x, radius, touches] :
       {std::tuple(1.6f, 0.2f, true), {1.6f, 0.15f, false}, {1.3f, 0.f, true}, {0.f, 0.1f, true}})
    EXPECT_EQ(World::OverlapCapsule({x, -5, 0}, {x, 5, 0}, radius).size(), size_t(touches))
        << x << ", " << radius;
  EXPECT_EQ(World::OverlapBox({1.9f, 0, 0}, {0.5f, 0.5f, 0.5f}, core::Quaternion::Identity).size(), 1u);
  EXPECT_EQ(World::OverlapBox({1.95f, 0, 0}, {0.5f, 0.5f, 0.5f}, core::Quaternion::Identity).size(), 0u);
  barrel.isTrigger = true;
  EXPECT_TRUE(World::OverlapSphere({}, 1).empty());
  EXPECT_EQ(World::OverlapSphere({}, 1, {.triggers = true}).size(), 1u);
}

TEST_F(PhysicsTest, ABallBouncesAndComesToRest) {
  Box({0, -0.5f, 0}, {400, 1, 900}, "Ground").bounciness = 0.9f;
  Box({0, 2, 6}, {40, 4, 0.05f}, "Wall");
  auto& ball = At({0, 2, 0}).Add<SphereCollider>();
  ball.radius = 0.034f;
  ball.bounciness = 0.7f;
  auto& body = ball.GetObject().Add<SphereBody>();
  body.velocity = {0, 0, 60};  // 3 m a step: a thin wall must still stop it
  std::vector<std::pair<std::string, float>> hits;
  const auto connection = body.Collided.Add([&](const Collision& collision) {
    hits.emplace_back(collision.other.GetObject().tag,
                      std::abs(Dot(collision.relativeVelocity, collision.normal)));
  });
  Frame::StepFixed(400);
  ASSERT_GT(hits.size(), 3u);
  EXPECT_EQ(hits[0].first, "Wall");
  EXPECT_NEAR(hits[0].second, 60, 1);
  EXPECT_EQ(hits[1].first, "Ground");
  EXPECT_GT(hits[1].second, hits[3].second);
  EXPECT_LT(body.Position().z, 6);
  EXPECT_NEAR(body.Position().y, 0.034f, 0.01f);
  EXPECT_LT(std::abs(body.velocity.y), 0.6f);
}

TEST_F(PhysicsTest, BallsComeToRest) {
  Box({0, -0.5f, 0}, {40, 1, 40}).bounciness = 0.9f;
  std::vector<SphereBody*> balls;
  for (int i = 0; i < 20; ++i) {
    auto& ball = At({float(i) - 10, 1 + 0.07f * float(i), 0}).Add<SphereCollider>();
    ball.radius = 0.09f;
    ball.bounciness = 0.7f;
    balls.push_back(&ball.GetObject().Add<SphereBody>());
  }
  Frame::StepFixed(200);
  for (const SphereBody* ball : balls) EXPECT_NEAR(ball->velocity.y, 0, 0.01f);
}

TEST_F(PhysicsTest, ABalloonFloatsUp) {
  auto& body = At({0, 2, 0}).Add<SphereBody>();
  auto& lift = body.GetObject().Add<BallonGravity>();
  lift.rigidBody = &body;
  lift.force = World::Gravity * (-1.1f * body.mass);
  Frame::StepFixed(50);
  EXPECT_GT(body.Position().y, 2.5f);
}

TEST_F(PhysicsTest, TriggersReportWhatEntersAndLeaves) {
  auto& zone = Box({0, 0, 0}, {2, 2, 2});
  zone.isTrigger = true;
  auto& thing = At({5, 0, 0}, "Umpire").Add<SphereCollider>();
  std::string heard;
  const auto entered = zone.Entered.Add([&](Collider& other) { heard += "+" + other.GetObject().tag; });
  const auto left = zone.Left.Add([&](Collider& other) { heard += "-" + other.GetObject().tag; });
  Frame::StepFixed();
  thing.GetTransform().SetPosition({1.2f, 0, 0});
  Frame::StepFixed(3);
  EXPECT_EQ(heard, "+Umpire");
  thing.GetTransform().SetPosition({5, 0, 0});
  Frame::StepFixed();
  EXPECT_EQ(heard, "+Umpire-Umpire");
  thing.GetTransform().SetPosition({0, 0, 0});
  Frame::StepFixed();
  thing.SetEnabled(false);
  EXPECT_EQ(heard, "+Umpire-Umpire+Umpire-Umpire");
}

}  // namespace
}  // namespace physics
