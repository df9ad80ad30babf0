#pragma once

namespace json {
class Value;
}

namespace metagame {

class MetagameClubSlamConfig;
class MetagameTourConfigs;

// What a kind of match gives in league points, as a row of a table. Its key is a text with parameters.
struct LeaguePointsMatchPointsInfo {
  std::string Key;
  std::vector<std::string> ExtraParams;
  int32_t WinnerPoints = 0, LoserPoints = 0;
};

// The tables of a league's points.
struct LeaguePointsTables {
  bool TourMatchesUseLeaguePointsByCharacterTrophies = false;  // instead of a row for each tour
  std::vector<LeaguePointsMatchPointsInfo> TourMatchInfo, TournamentMatchInfo, ClubSlamMatchInfo;

  // None when the answer lacks what matches give.
  static std::optional<LeaguePointsTables> Read(const json::Value& data, const MetagameTourConfigs& tours,
                                                const MetagameClubSlamConfig& clubSlam);
};

}  // namespace metagame
