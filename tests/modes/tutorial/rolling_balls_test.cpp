#include "modes/tutorial/rolling_balls.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/practice/practice_match.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/gameplay_assets_factory.h"

namespace modes {
namespace {

struct RollingBallsTest : core::EngineTest {};

// A frame may hold several steps, in which the visible ball stays where the last frame showed it.
TEST_F(RollingBallsTest, ABallRollsOnFromWhereItBouncesHoweverLongTheFrameIs) {
  testing::PracticeMatch match(match::ClientMatchKind::Practice);
  match::GameEntity& ball = match.Ball();
  ball.AddBallVisual(presentation::GameplayAssetsFactory().CreateBallVisual().Get<presentation::BallVisual>(),
                     core::Vector3());
  BallMachineCommandsFactory(match.Game(), BallMachineScript::EndlessStraightLine).AddCommands();
  RequestBall(match.match->Contexts(), ball.ball().Id, 1);
  match.aim = core::Vector3{1, 0, 8};
  for (int step = 0; step < 20 * 10 && (match.strokes == 0 || !presentation::HasJustBounced(ball)); ++step)
    match.Step();
  RollingBalls balls(match.Game());
  balls.Follow(ball);
  using G = match::GameMatcher;
  const match::GameEntity& copy = match.Game().GetGroup(G::BallPhysics.NoneOf(G::Ball)).Single();
  const core::Vector3 place = copy.ballPhysics().Value->RigidBodyPosition();
  constexpr float twoSteps = 2;  // metres
  EXPECT_LT(Distance(place, ball.flightState().Trajectory().BouncePosition(1)), twoSteps);
}

}  // namespace
}  // namespace modes
