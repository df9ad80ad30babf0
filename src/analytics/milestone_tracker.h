#pragma once

namespace analytics {

// Reports the player's milestones in matches and trophies to advertisers.
class SingularMilestoneTracker {
 public:
  using ChampionTrophies = std::function<std::vector<int32_t>()>;  // each champion's highest trophy count

  SingularMilestoneTracker(std::function<void(std::string_view)> sendEvent, ChampionTrophies championTrophies,
                           int32_t totalMatches);

  void EvaluateMatchMilestones(int32_t totalMatches);  // after each match

 private:
  void EvaluateChampions(bool sends);

  const std::function<void(std::string_view)> _sendEvent;
  const ChampionTrophies _championTrophies;
  std::map<int32_t, int64_t> _championsAboveTrophies;
  int32_t _matchesAtLastCheck;
};

}  // namespace analytics
