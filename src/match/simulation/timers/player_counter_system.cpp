/*
 * Watches the number of Player entities and reports the first time it exceeds two.
 */
#include "match/simulation/timers/player_counter_system.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

PlayerCounterSystem::PlayerCounterSystem(Contexts& contexts, Report reportMoreThanTwoPlayers)
    : _players(contexts.game.GetGroup(GameMatcher::Player)), _report(std::move(reportMoreThanTwoPlayers)) {}

void PlayerCounterSystem::Execute() {
  if (_anomalyReported || _players.Count() <= 2) return;
  // Set before the call, so the report is made at most once per system, even if the count changes
  // later.
  _anomalyReported = true;
  _report(static_cast<int32_t>(_players.Count()));
}

}  // namespace match
