#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// After a stroke, notes how long the player can run relaxed until the opponent strikes.
class TimeToOpponentStrikeSystem : public ecs::OccasionalSystem {
 public:
  explicit TimeToOpponentStrikeSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::TimeToOpponentStrikeInput)),
        _contexts(contexts),
        _players(
            contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Position,
                                                      GameMatcher::Speed, GameMatcher::Clockable)
                                       .NoneOf(GameMatcher::PracticePlayer, GameMatcher::MinigamePlayer))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      for (InputEntity& input :
           _contexts.input.GetEntitiesWithTimeToOpponentStrikeInput(player.player().Id)) {
        const TimeToOpponentStrikeInputComponent& strike = input.timeToOpponentStrikeInput();
        // If a client sends two inputs for one stroke, the second replaces the first.
        if (strike.SimulationTick == player.clock().Tick) player.ReplaceTimeToOpponentStrike(strike.Value);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterTimeToOpponentStrikeSystem(SystemRegistry& registry) {
  AddSystem<TimeToOpponentStrikeSystem>(registry);
}

}  // namespace match
