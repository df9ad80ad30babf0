/*
 * Moves balls into the net of a court and the nets of a goal and measures the bulge from the mesh
 * vertices, then checks the effect shown where a ball meets the net. The cloth tests place the
 * balls by hand and step frames, while the last test runs the hit system on a simulated
 * trajectory.
 */
#include "assets/procedural/court.h"
#include "assets/procedural/football_goal.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/aim/net_hit.h"
#include "presentation/aim/net_visual.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using core::Frame;

struct NetTest : core::EngineTest {};

TEST_F(NetTest, GivesWayToTheBallAndSwingsBack) {
  core::SceneObject& court = assets::CreateCourt({});
  NetVisual& net = NetVisual::Create(court);
  const auto addBall = [&]() -> core::SceneObject& {
    core::SceneObject& ball = GameplayAssetsFactory().CreateBallVisual();
    net.AddBall(ball.Get<BallVisual>()->GetClothTriggerCollider());
    return ball;
  };
  core::SceneObject &ball = addBall(), &other = addBall();
  other.GetTransform().SetPosition({-3, 0.1f, -1});
  net.EnableCloth();
  // Returns the signed z of the vertex that is farthest from the net's plane, looking only at
  // vertices with x above the given bound.
  const auto farthest = [&](float from = -10) {
    float z = 0;
    for (const core::Vector3& vertex : net.GetObject().Get<render::MeshFilter>()->SharedMesh()->vertices)
      if (vertex.x > from && std::abs(vertex.z) > std::abs(z)) z = vertex.z;
    return z;
  };
  const auto fly = [&](float height) {
    // The ball approaches in small steps and stops just short of z = 0, so a bulge beyond 0.1
    // comes from the ball's size and the cloth's motion, not from its centre passing through.
    for (const float z : {-1.f, -0.6f, -0.2f, -0.04f, -0.05f}) {
      ball.GetTransform().SetPosition({1, height, z});
      Frame::Step(1 / 60.0);
    }
    return farthest();
  };
  EXPECT_EQ(fly(2), 0) << "it flew over the net";
  EXPECT_GT(fly(0.5f), 0.1f);
  other.GetTransform().SetPosition({-3, 0.1f, -0.05f});  // the ball comes to rest in the net
  ball.GetTransform().SetPosition({1, 0.1f, -1});
  Frame::Step(1 / 60.0, 180);
  // Only the half with x > 0 has to be back, to within 0.0005, because the other ball still
  // presses on the net at x = -3.
  EXPECT_EQ(std::lround(farthest(0) * 1000), 0);
  EXPECT_GT(farthest(), 0.05f);
  other.SetActive(false);
  Frame::Step(1 / 60.0, 180);
  EXPECT_EQ(farthest(), 0);
}

TEST_F(NetTest, EachOfAGoalsNetsGivesWayOutwards) {
  core::SceneObject& goal = assets::CreateFootballGoal({5, 2.2f}, nullptr);
  core::SceneObject& ball = GameplayAssetsFactory().CreateBallVisual();
  const std::vector<NetVisual*> nets = NetVisual::CreateInGoal(goal);
  for (NetVisual* net : nets) {
    net->EnableCloth();
    net->AddBall(ball.Get<BallVisual>()->GetClothTriggerCollider());
  }
  const core::Vector3 middle{0, 1, 0.5f};
  // From the middle, these ways lead to z = 1.1, to x = -2.5 and 2.5, and to y = 2.2, which match
  // half the goal's width of 5 and its height of 2.2.
  const core::Vector3 outwards[] = {{0, 0, 0.6f}, {-2.5f, 0, 0}, {2.5f, 0, 0}, {0, 1.2f, 0}};
  for (const core::Vector3 way : outwards) {
    ball.GetTransform().SetPosition(middle);
    // Three seconds with the ball in the middle let the nets swing back, so that bulges from the
    // previous way are not counted.
    Frame::Step(1 / 60.0, 180);
    ball.GetTransform().SetPosition(middle + way);
    Frame::Step(1 / 60.0);
    int pushed = 0;
    for (const NetVisual* net : nets)
      for (const core::Vector3& knot : net->GetObject().Get<render::MeshFilter>()->SharedMesh()->vertices) {
        // Knots this close to their net's own plane count as at rest.
        if (std::abs(knot.z) < 0.01f) continue;
        EXPECT_GT(Dot(net->GetTransform().ToWorld(knot) - (middle + way), way), 0);
        ++pushed;
      }
    EXPECT_GT(pushed, 0) << way.x << " " << way.y << " " << way.z;
  }
}

TEST_F(NetTest, RaysShootUpWhereABallMeetsIt) {
  testing::PresentationWorld world({"NetHitVisualSystem"});
  NetHit& rays = world.assets.CreateNetHitVisual();
  world.contexts.game.CreateEntity().AddNetHitVisual(&rays);
  auto& visual = *world.assets.CreateBallVisual().Get<BallVisual>();
  // Shows a ball at a time relative to its crossing of the net plane. The entity is destroyed
  // after one step so that the next call starts with a new flight.
  const auto meets = [&](core::Vector3 velocity, float after) {
    match::GameEntity& ball = world.AddBall(2, {1, 0.9f, 6}, velocity);
    ball.AddBallVisual(&visual, {});
    const float time = ball.flightState().Trajectory().CrossNetTime() + after;
    ball.AddWarpedParametricTime(0, time, 0, 0, 0);
    world.Step();
    ball.Destroy();
    return rays.GetObject().IsActiveSelf();
  };
  // The cases without rays come first, since nothing in the helper hides rays that an earlier call
  // has shown.
  EXPECT_FALSE(meets({0, 6, -15}, 0.01f)) << "it flew over the net";
  EXPECT_FALSE(meets({0, 0, -30}, -0.01f));
  EXPECT_TRUE(meets({0, 0, -30}, 0.01f));
  EXPECT_NEAR(rays.GetTransform().Position().x, 1, 0.01f);
  EXPECT_NEAR(rays.GetTransform().Position().z, 0, 0.2f);
}

}  // namespace
}  // namespace presentation
