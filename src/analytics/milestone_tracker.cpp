/*
 * Compares the player's totals with those of the previous check and sends an event for each
 * threshold crossed in between. The constructor records the starting totals without sending, so
 * milestones reached before then are not reported.
 */
#include "analytics/milestone_tracker.h"

namespace analytics {

SingularMilestoneTracker::SingularMilestoneTracker(std::function<void(std::string_view)> sendEvent,
                                                   ChampionTrophies championTrophies, int32_t totalMatches)
    : _sendEvent(std::move(sendEvent)),
      _championTrophies(std::move(championTrophies)),
      _matchesAtLastCheck(totalMatches) {
  EvaluateChampions(false);
}

void SingularMilestoneTracker::EvaluateMatchMilestones(int32_t totalMatches) {
  const int32_t before = std::exchange(_matchesAtLastCheck, totalMatches);
  if (before <= 0 && totalMatches > 0) _sendEvent("first_match_played");
  // One check can cross several milestones: going from 20 to 100 matches sends those for 25 and
  // 100.
  for (const int32_t milestone : {25, 100, 400})
    if (before < milestone && milestone <= totalMatches)
      _sendEvent("matches_played_" + std::to_string(milestone));
  EvaluateChampions(true);
}

void SingularMilestoneTracker::EvaluateChampions(bool sends) {
  const std::vector<int32_t> champions = _championTrophies();
  for (const int32_t trophies : {200, 400, 600, 800}) {
    const int64_t now = std::ranges::count_if(champions, [&](int32_t most) { return most >= trophies; });
    // The count is stored even when nothing is sent. If champions with at least 400 trophies go
    // from 2 to 3, char_trophies_400_x3 is sent.
    const int64_t before = std::exchange(_championsAboveTrophies[trophies], now);
    for (const int32_t count : {1, 3, 5})
      if (sends && before < count && count <= now)
        _sendEvent("char_trophies_" + std::to_string(trophies) + "_x" + std::to_string(count));
  }
}

}  // namespace analytics
