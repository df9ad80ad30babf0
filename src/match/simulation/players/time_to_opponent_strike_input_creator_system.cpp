#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/math_util.h"

namespace match {

namespace {

// After each stroke of the local player, creates the input that says when the ball reaches the opponent.
class TimeToOpponentStrikeInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  explicit TimeToOpponentStrikeInputCreatorSystem(Contexts& contexts)
      : _contexts(contexts),
        _strokers(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Stroker, GameMatcher::Clock, GameMatcher::Team,
                               GameMatcher::StaminaSpeed, GameMatcher::Player, GameMatcher::LocalPlayer)
                .NoneOf(GameMatcher::TimeToOpponentStrike, GameMatcher::PracticePlayer,
                        GameMatcher::MinigamePlayer))),
        // Only balls in flight: the server may just have taken back the serve that was struck.
        _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::FlightState))),
        _collisions(contexts.game.GetGroup(GameMatcher::StrokeCollisionHolder)) {}

  void Execute() override {
    if (_collisions.IsEmpty()) return;
    for (GameEntity& player : _strokers) {
      const auto opponents = _contexts.game.GetEntitiesWithTeam(player.team().GetOpponentTeam());
      if (opponents.IsEmpty()) continue;
      const core::Vector3 opponent = opponents.Single().position().Position;
      for (GameEntity& ball : _balls) {
        const float time = MathUtil::TimeToOpponentStrike(ball.flightState().Trajectory(),
                                                          ball.ball().ParametricTime, opponent);
        for (uint32_t i = 0; i < _collisions.Count(); ++i)
          _contexts.input.CreateEntity().AddTimeToOpponentStrikeInput(player.clock().Tick, player.player().Id,
                                                                      time);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _strokers;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace

void RegisterTimeToOpponentStrikeInputCreatorSystem(SystemRegistry& registry) {
  AddSystem<TimeToOpponentStrikeInputCreatorSystem>(registry);
}

}  // namespace match
