#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/simulation/match_world.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::testing {
namespace {

// A client may count a hit before it hears that the giant has volleyed the ball. It then takes the hit back.
TEST(BossModeGiant, VolleyedBallsDontCount) {
  for (const bool isVolley : {false, true}) {
    MatchWorld world{{"BossModeGiantTargetSystem"}};
    GameEntity &giant = world.AddPlayer(2, {0, 0, 11}), &ball = world.AddBall(1, {0, 1, -11}, {0, 6, 20});
    FlightStateComponent& flight = ball.flightState();
    const core::Vector3 landing = flight.Trajectory().BouncePosition(1);
    const std::vector<TargetPosition> targets(2, {{landing.x, landing.z}, 1});
    giant.AddBossModeGiant(2, targets, {}, {}, 0, 0, 0, 0, 0, -1);
    giant.rallyPlayerStrokeCounter().count = 1;
    world.Step();
    ball.ball().ParametricTime = flight.Trajectory().TimeTillNthBounce(1) + 0.1f;
    world.Step();
    EXPECT_EQ(giant.bossModeGiant().TargetsHit, 1);

    flight.SetStrokeType(isVolley ? StrokeType::Forehand | StrokeType::Volley : StrokeType::Forehand);
    ball.ReplaceOwner(2);
    giant.rallyPlayerStrokeCounter().count = 2;
    world.Step(2);
    EXPECT_EQ(giant.bossModeGiant().TargetsHit, isVolley ? 0 : 1);
  }
}

}  // namespace
}  // namespace match::testing
