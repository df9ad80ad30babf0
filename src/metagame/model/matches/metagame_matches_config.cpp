/*
 * Answers how many points win a match and whether players may forfeit it, from tables that
 * UpdateConfig fills. Lookups fall back from the exact key to a more general one and then to a
 * constant, so they give an answer even before the first update.
 */
#include "metagame/model/matches/metagame_matches_config.h"

#include "engine/core/fields.h"
#include "match/model/match_type.h"

namespace metagame {

void MetagameMatchesConfig::UpdateConfig(const json::Value& data) {
  const json::Value* content = data.Find("content");
  // The previous tables stay in force.
  if (!content) return;
  _pointsToWinMatch = json::Read<decltype(_pointsToWinMatch)>(content->At("pointsToWinMatch"));
  _forfeitAllowed = json::Read<Flags>((*content)["forfeitAllowed"]);
  _disconnectionForfeitAllowed = json::Read<Flags>((*content)["disconnectionForfeitAllowed"]);
}

int32_t MetagameMatchesConfig::GetPointsToWinMatch(const std::string& matchType,
                                                   const std::string& tourId) const {
  constexpr int32_t kPointsToWin = 7;
  const auto findOrDefault = [](const auto& map, const std::string& key) {
    const auto found = map.find(key);
    return found != map.end() ? found : map.find("default");
  };
  // The outer "default" serves only unlisted match types. A listed type that has neither the tour
  // nor its own "default" yields 7, not the outer value.
  const auto tours = findOrDefault(_pointsToWinMatch, matchType);
  if (tours == _pointsToWinMatch.end()) return kPointsToWin;
  const auto points = findOrDefault(tours->second, tourId);
  return points != tours->second.end() ? points->second : kPointsToWin;
}

bool MetagameMatchesConfig::IsForfeitAllowed(std::string_view matchType) const {
  return IsAllowed(_forfeitAllowed, matchType);
}

bool MetagameMatchesConfig::IsDisconnectionForfeitAllowed(std::string_view matchType) const {
  return IsAllowed(_disconnectionForfeitAllowed, matchType);
}

bool MetagameMatchesConfig::IsAllowed(const Flags& flags, std::string_view matchType) {
  auto found = flags.find(matchType);
  // The exact name is tried first, so its entry wins over the normalized type's, even if it is
  // false.
  if (found == flags.end()) found = flags.find(match::MatchType::GetNormalizedMatchType(matchType));
  return found != flags.end() && found->second;
}

}  // namespace metagame
