#pragma once

namespace json {
class Value;
}

namespace metagame {

class MetagameClubSlamConfig;
class MetagameTourConfigs;

// A table row: the league points for one kind of match. ExtraParams are the parameters of the text with this
// key.
struct LeaguePointsMatchPointsInfo {
  std::string Key;
  std::vector<std::string> ExtraParams;
  int32_t WinnerPoints = 0, LoserPoints = 0;
};

// The league points for each kind of match, as tables.
struct LeaguePointsTables {
  // If true, TourMatchInfo has a row for each range of trophies, not for each tour.
  bool TourMatchesUseLeaguePointsByCharacterTrophies = false;
  std::vector<LeaguePointsMatchPointsInfo> TourMatchInfo, TournamentMatchInfo, ClubSlamMatchInfo;

  // Returns nullopt if the answer has no points for matches.
  static std::optional<LeaguePointsTables> Read(const json::Value& data, const MetagameTourConfigs& tours,
                                                const MetagameClubSlamConfig& clubSlam);
};

}  // namespace metagame
