#include "match/netcode/server/latest_tick.h"

#include "engine/core/time.h"
#include "match/model/components/match_start_timestamp_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/server/server_input_config.h"

namespace match {

LatestTick::LatestTick(Contexts& contexts, const ServerInputConfig& config)
    : _contexts(contexts),
      _start(contexts.game.GetGroup(GameMatcher::MatchStartTimestamp)),
      _replay(contexts.gameState.GetGroup(GameStateMatcher::Replay)),
      _step(contexts.time.FixedStep - config.FloatImprecisionThreshold),
      _extraAllowedTicks(config.ExtraAllowedTicks) {}

double LatestTick::Elapsed() const {
  // Replays run at any speed, so match time replaces real time. The recorded match may have taken up to four
  // times as long.
  constexpr double kSlowestServer = 4;
  if (!_replay.IsEmpty()) return _contexts.time.Now * kSlowestServer;
  const double started = _start.Single().matchStartTimestamp().MatchStartedTime;  // negative before the start
  return started < 0 ? 0 : core::Time::Real() - started;
}

int64_t LatestTick::Get() const {
  return _extraAllowedTicks + static_cast<int64_t>(std::ceil(Elapsed() / _step));
}

}  // namespace match
