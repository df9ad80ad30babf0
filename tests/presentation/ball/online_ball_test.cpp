#include "match/assembly/factory/online_people.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_systems.h"

namespace presentation {
namespace {

using match::testing::OnlineClient;

// Measures how far one player sees the ball move within a frame.
class BallWatcher {
 public:
  void Watch(OnlineClient& client) {
    constexpr float framesInStep = 3;
    const match::GameEntity& ball = client.contexts.game.GetGroup(match::GameMatcher::Ball).Single();
    if (!ball.hasFlightState() || ball.hasServing()) return _last.reset();
    const auto& flight = ball.flightState().Trajectory();
    const auto& shown = ball.warpedParametricTime();
    const core::Vector3 from = flight.PositionAtTime(shown.ParametricTime),
                        to = flight.PositionAtTime(shown.NextFrameParametricTime);
    const float leap = _last ? (from - *_last).Magnitude() : 0;
    farthest = std::max(farthest, leap + (to - from).Magnitude() / framesInStep);
    _last = to;
  }
  float farthest = 0;

 private:
  std::optional<core::Vector3> _last;
};

TEST(OnlineBall, NeverLeapsHoweverFarThePlayersAreApart) {
  // `farthest` is how far the ball may move within a frame, in metres. After a gap of 1.5 s, the ball leaves
  // the racket a bit late.
  for (const auto& [quality, farthest] :
       std::initializer_list<std::pair<match::testing::NetworkQuality, float>>{
           {{}, 1},
           {{.Delay = 3}, 1},
           {{.Delay = 3, .Jitter = 1, .LossPercent = 10}, 1},
           {{.Delay = 6, .Jitter = 1}, 1},
           {{.Delay = 1, .Gap = 30}, 1.5f}}) {
    for (int32_t seed = 1; seed <= 10; ++seed) {
      match::testing::OnlineMatch match(match::testing::MatchOfTwoPeople(seed), quality,
                                        [](OnlineClient& client, core::Services& services) {
                                          match::testing::LetPersonPlay(client, services);
                                          RegisterBallSystems(client.registry);
                                        });
      std::map<int32_t, BallWatcher> eyes;
      for (const size_t i : {0, 1}) {
        const auto balls = match.Client(i).contexts.game.GetGroup(match::GameMatcher::Ball);
        balls.Single().AddWarpedParametricTime(0, 0, 0, 0, 0);
      }
      match.AfterStep = [&](OnlineClient& client) { eyes[client.id].Watch(client); };
      match.Play();
      for (const auto& [player, eye] : eyes)
        EXPECT_LT(eye.farthest, farthest) << "delay " << quality.Delay << ", seed " << seed;
    }
  }
}

}  // namespace
}  // namespace presentation
