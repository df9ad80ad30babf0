#include "metagame/clubs/league_points_client.h"

namespace metagame {

core::Task<LeaguePointsTables> LeaguePointsClient::GetMatchInfo() {
  const auto known = _known;  // this client may be gone when the answer comes
  if (*known) co_return **known;
  const auto tours = _tourConfig;
  const auto clubSlam = _clubSlamConfig;
  const json::Value answer = co_await _queue->RequestAsync(_route);
  *known = LeaguePointsTables::Read(answer, *tours, *clubSlam);
  if (!*known) throw core::Format("the answer doesn't say what matches give in league points");
  co_return **known;
}

}  // namespace metagame
