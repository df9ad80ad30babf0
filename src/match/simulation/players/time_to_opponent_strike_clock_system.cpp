#include "match/simulation/players/time_to_opponent_strike_clock_system.h"

#include "match/model/components/time_to_opponent_strike_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

TimeToOpponentStrikeClockSystem::TimeToOpponentStrikeClockSystem(Contexts& contexts)
    : _contexts(contexts),
      _waiting(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Clockable, GameMatcher::TimeToOpponentStrike, GameMatcher::Speed))),
      _locked(contexts.game.GetGroup(GameMatcher::AllOf(
          GameMatcher::Clockable, GameMatcher::TimeToOpponentStrike, GameMatcher::LockedMovement))) {}

void TimeToOpponentStrikeClockSystem::Execute() {
  const float step = _contexts.ScaledFixedStep();
  for (GameEntity& player : _waiting) {
    float& timeLeft = player.timeToOpponentStrike().Value;
    timeLeft -= step;
    if (timeLeft < 0) player.RemoveTimeToOpponentStrike();
  }
  for (GameEntity& player : _locked) player.RemoveTimeToOpponentStrike();
}

}  // namespace match
