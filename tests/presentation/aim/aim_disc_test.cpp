#include "engine/render/renderer.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/visibility_component.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/aim/exclamation_mark.h"
#include "presentation/aim/random_polar_net_visual.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;

struct AimDiscTest : core::EngineTest {
  // The ball comes to the local player.
  AimDiscTest()
      : world({"TrajectoryTargetFixedFrameSystems", "LocalPlayerTrajectoryTargetVisualFeetPositionSystem",
               "LocalPlayerTrajectoryTargetNetPendingStrokeVisualSizeSystem"}),
        player(world.AddShownPlayer(1, {1, 0, -12})),
        opponent(world.AddShownPlayer(2, {0, 0, 12})),
        ball(world.AddBall(2, {0, 1, 12}, {0, 5, -22})),
        visual(world.assets.CreateLocalRandomPolarNetVisual()) {
    world.AddFollower(visual.GetObject())
        .AddLocalPlayerErrorVisual(1, &visual, false, true, false, {}, {}, false, false);
    world.contexts.gameState.CreateEntity().AddInboundsArea(1);
    for (auto& area : world.contexts.gameState.GetEntitiesWithInboundsArea(1))
      area.AddRect(world.rules->GetRallyInboundsRect(match::Team::A));
    ball.AddBallScore(60, 60, 0, 0, 0, 0);
    Contact(player);
    Contact(ball);
    player.AddReceiver(1);
  }

  static void Contact(GameEntity& entity) {
    entity.AddStrokeContact(10, 20, {1, 1, -11.5f}, match::StrokeType::Forehand, {}, false);
  }
  // The player has swiped early, and waits for the ball.
  void SaveStroke(Vector3 target, float timeToLand, float speed) {
    const Vector3 velocity = world.config->TrajectoryMath->GetWorldSpaceInitialVelocity(
        *world.config->WorldConstants, {1, 1, -11.5f}, target, timeToLand);
    player.AddAim({{0, 0, 1}, 0, 0, speed, velocity, timeToLand, timeToLand, 0.5f, target, target});
    player.AddStrokeInfo({0, 0, 1}, 0, 0, speed, velocity, timeToLand, timeToLand, 0.5f, target, target);
    world.contexts.game.CreateEntity().AddSavedStrokeInput(
        1, {1, velocity, target, speed, {}, 0, 0, timeToLand, timeToLand, 0.5f});
  }
  float ErrorOf(int32_t score) const { return world.config->Parameters.RadialErrorByScore(float(score)); }

  testing::PresentationWorld world;
  GameEntity &player, &opponent, &ball;
  RandomPolarNetVisual& visual;
};

TEST_F(AimDiscTest, WaitsAtThePlayersFeetAndJumpsToTheAim) {
  world.Step();
  EXPECT_TRUE(visual.Visible());
  EXPECT_EQ(visual.GetTransform().Position(), Vector3(1, 0.001f, -12));
  EXPECT_FLOAT_EQ(visual.Scale(), 4 * ErrorOf(60)) << "twice the error all around";
  EXPECT_EQ(visual.CourtInbounds(), RandomPolarNetVisual::Everywhere);

  SaveStroke({-3, 0, 9}, 1.2f, 1);
  world.Step();
  EXPECT_EQ(visual.GetTransform().Position(), Vector3(-3, 0.001f, 9));
  const float factor = world.config->Parameters.RadialErrorMultiplierBySwipeNormalizedSpeed(1);
  EXPECT_GT(factor, 1) << "fast strokes are wild";
  EXPECT_FLOAT_EQ(visual.Scale(), 4 * ErrorOf(60) * factor);
  EXPECT_EQ(visual.CourtInbounds(), world.rules->GetRallyInboundsRect(match::Team::A));
  EXPECT_NEAR(Distance(visual.TargetPosition(), {-3, 0.002f, 9}), 0, 0.01);
  EXPECT_FALSE(visual.TargetPositionVisible()) << "not before the stroke";
  player.isStroked(true);
  world.Step();
  EXPECT_TRUE(visual.TargetPositionVisible());
}

TEST_F(AimDiscTest, StaysUntilTheStruckBallHasBouncedTwice) {
  player.RemoveReceiver();
  player.isStroker(true);
  ball.ReplaceOwner(1);
  world.Step();
  EXPECT_TRUE(visual.Visible());
  ball.ball().ParametricTime = ball.flightState().Trajectory().TimeTillNthBounce(2);
  world.Step();
  EXPECT_FALSE(visual.Visible());
  ball.ball().ParametricTime = 0;
  ball.isInGame(false);
  world.Step();
  EXPECT_FALSE(visual.Visible());
}

TEST_F(AimDiscTest, ShrinksToWhatTheSkillsMakeOfTheBall) {
  ball.ballScore().Score = 90;
  player.AddScoreBuff(0.5f);
  const core::SceneObject& ring = visual.GetTransform().Find("Ghost")->GetObject();
  const float whole = 4 * ErrorOf(60), left = 4 * ErrorOf(90);
  for (const int rate : {20, 30, 60, 120}) {  // frames a second
    SCOPED_TRACE(rate);
    visual.DidReachFinalPosition();  // as the previous stroke did
    world.Step();
    EXPECT_FLOAT_EQ(visual.Scale(), whole);
    core::Frame::Step(1.0 / rate, rate / 10);
    EXPECT_NEAR(visual.Scale(), core::Lerp(whole, left, 0.6f), 1e-4);
    core::Frame::Step(1.0 / rate, rate / 10);
    EXPECT_FLOAT_EQ(visual.Scale(), left);
    EXPECT_TRUE(ring.IsActive()) << "one can see how small it has become";
    core::Frame::Step(1.0 / rate, rate / 4);
    EXPECT_FALSE(ring.IsActive());
  }
}

TEST_F(AimDiscTest, WarnsOfBallsThatAreHardToReturn) {
  auto& mark = world.assets.CreateExclamationMarkVisual();
  GameEntity& entity = world.AddFollower(mark.GetObject());
  entity.AddExclamationMark(1, &mark);
  const auto isShown = [&] {
    world.Step();
    return entity.visibility().Visible();
  };
  ball.ballScore().Score = 70;
  EXPECT_TRUE(isShown());
  ball.ballScore().Score = 71;
  EXPECT_FALSE(isShown());
  ball.ballScore().Score = 20;
  player.strokeContact().LongCatch = true;
  EXPECT_FALSE(isShown()) << "the player's skill catches it";
  player.strokeContact().LongCatch = false;
  player.RemoveReceiver();
  EXPECT_FALSE(isShown());

  mark.SetVisible(true);
  auto& look = *mark.GetObject().Get<ExclamationVisual>();
  look.SetBorderColor({1, 0, 0});
  const render::Mesh& mesh = *mark.GetObject().Get<render::MeshFilter>()->SharedMesh();
  EXPECT_EQ(mesh.colors.back(), core::Color::White);
  EXPECT_EQ(mesh.lines.back(), (core::Color{1, 0, 0}));
  core::Frame::Step(0.25);
  EXPECT_GT(mark.GetTransform().LocalScale().x, 1.05f) << "it pulses";
}

TEST_F(AimDiscTest, AStrokeOverTheNetIsntShownToEndInIt) {
  visual.SetScale(1);
  visual.GetTransform().SetPosition({0, 0, 5});
  const auto inNet = [&](Vector3 landing, bool clearsNet) {
    visual.UpdateFakeNetProjection(0.5f, landing, 1, clearsNet);
    return visual.GetObject()
        .GetTransform()
        .Find("Net")
        ->GetObject()
        .Get<render::MeshFilter>()
        ->SharedMesh()
        ->bounds;
  };
  EXPECT_NEAR(inNet({0, 0, 4.4f}, false).Max().z, 0, 1e-4) << "the half next to the net";
  EXPECT_NEAR(inNet({0, 0, 4.4f}, false).Min().z, -1, 1e-4);
  EXPECT_LT(inNet({0, 0, 4.4f}, true).Max().z, -0.6f);
}

TEST_F(AimDiscTest, TheNetCanTakeAStripUpToItsProjectedEdge) {
  visual.GetTransform().SetPosition({1, 0, 5});
  const std::array<Vector3, 3> edge{{{0, 0, 6}, {1, 0, 7}, {4, 0, 6}}};
  visual.UpdateNetProjection(edge);
  const auto strip = visual.GetTransform().Find("Net")->GetObject().Get<render::MeshFilter>()->SharedMesh();
  EXPECT_EQ(strip->vertices,
            (std::vector<Vector3>{{-1, 0, 1}, {0, 0, 2}, {3, 0, 1}, {-1, 0, -5}, {0, 0, -5}, {3, 0, -5}}));
  EXPECT_EQ(strip->uv[1], core::Vector2(0.25f, 1));
  EXPECT_EQ(strip->uv[4], core::Vector2(0.25f, 0));
  EXPECT_EQ(strip->Triangles(), (std::vector<uint32_t>{0, 3, 4, 0, 4, 1, 1, 4, 5, 1, 5, 2}));
}

TEST(GroundShapes, ARingClosesAfterItsLastStep) {
  const auto ring = ground::TexturedRing(4, 1, 2);
  EXPECT_EQ(ring->vertices.size(), 8u);
  EXPECT_EQ(ring->vertices[1], Vector3(2, 0, 0));
  EXPECT_EQ(ring->tangents[1], core::Vector4(1, 0, 0, 0));
  EXPECT_EQ(ring->uv[1], core::Vector2(1, 0.5f));
  ASSERT_EQ(ring->Triangles().size(), 24u);
  EXPECT_TRUE(std::ranges::equal(std::span(ring->Triangles()).last(6), std::array{6u, 1u, 7u, 6u, 0u, 1u}));
}

}  // namespace
}  // namespace presentation
