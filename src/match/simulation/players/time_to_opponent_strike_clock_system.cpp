#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/time_to_opponent_strike_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Counts down the time until the opponent strikes. Drops the countdown of players whose movement is locked.
class TimeToOpponentStrikeClockSystem : public ecs::OccasionalSystem {
 public:
  explicit TimeToOpponentStrikeClockSystem(Contexts& contexts)
      : OccasionalSystem(contexts.game.GetGroup(GameMatcher::TimeToOpponentStrike)),
        _contexts(contexts),
        _waiting(contexts.game.GetGroup(GameMatcher::AllOf(
            GameMatcher::Clockable, GameMatcher::TimeToOpponentStrike, GameMatcher::Speed))),
        _locked(contexts.game.GetGroup(GameMatcher::AllOf(
            GameMatcher::Clockable, GameMatcher::TimeToOpponentStrike, GameMatcher::LockedMovement))) {}

  void Execute() override {
    const float step = _contexts.ScaledFixedStep();
    for (GameEntity& player : _waiting) {
      float& timeLeft = player.timeToOpponentStrike().Value;
      timeLeft -= step;
      if (timeLeft < 0) player.RemoveTimeToOpponentStrike();
    }
    for (GameEntity& player : _locked) player.RemoveTimeToOpponentStrike();
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _waiting;
  const ecs::Group<GameEntity> _locked;
};

}  // namespace

void RegisterTimeToOpponentStrikeClockSystem(SystemRegistry& registry) {
  AddSystem<TimeToOpponentStrikeClockSystem>(registry);
}

}  // namespace match
