#include "match/netcode/server/latest_tick.h"

#include "match/model/components/match_start_timestamp_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/server/server_input_config.h"

namespace match {

LatestTick::LatestTick(Contexts& contexts, const ServerInputConfig& config)
    : _contexts(contexts),
      _start(contexts.game.GetGroup(GameMatcher::MatchStartTimestamp)),
      _step(contexts.time.FixedStep - config.FloatImprecisionThreshold),
      _extraAllowedTicks(config.ExtraAllowedTicks) {}

int64_t LatestTick::Get() const {
  const float started = _start.Single().matchStartTimestamp().MatchStartedTime;  // negative until then
  const double elapsed = started < 0 ? 0 : _contexts.time.Now - started;
  return _extraAllowedTicks + static_cast<int64_t>(std::ceil(elapsed / _step));
}

}  // namespace match
