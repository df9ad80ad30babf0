#include "metagame/model/leagues/league_points.h"

#include "engine/core/fields.h"
#include "engine/core/format.h"
#include "metagame/model/clubs/club_competition_configs.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace metagame {
namespace {

struct MatchPoints {
  std::string matchDescriptor;
  int32_t winner = 0, loser = 0;
};
struct PointsSpec {
  std::vector<MatchPoints> tour, tournament, clubSlam;
};
struct TrophyRange {
  int32_t trophiesUpperBound = 0, leaguePoints = 0;
};
struct PointsAnswer {
  bool useLeaguePointsByCharacterTrophies = false;
  std::vector<TrophyRange> leaguePointsByCharacterTrophies;
  std::optional<PointsSpec> leaguePointsSpec;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::MatchPoints, {"matchDescriptor", &R::matchDescriptor}, {"winner", &R::winner},
       {"loser", &R::loser})
FIELDS(metagame::PointsSpec, {"tour", &R::tour, Optional}, {"tournament", &R::tournament, Optional},
       {"clubSlam", &R::clubSlam, Optional})
FIELDS(metagame::TrophyRange, {"trophiesUpperBound", &R::trophiesUpperBound, Optional},
       {"leaguePoints", &R::leaguePoints, Optional})
FIELDS(metagame::PointsAnswer,
       {"useLeaguePointsByCharacterTrophies", &R::useLeaguePointsByCharacterTrophies, Optional},
       {"leaguePointsByCharacterTrophies", &R::leaguePointsByCharacterTrophies, Optional},
       {"leaguePointsSpec", &R::leaguePointsSpec, Optional})

namespace metagame {
namespace {

using Rows = std::vector<LeaguePointsMatchPointsInfo>;

template <class Name>
Rows RowsOf(const std::vector<MatchPoints>& matches, Name name) {
  Rows rows;
  for (const MatchPoints& match : matches) {
    rows.push_back(name(match.matchDescriptor));
    rows.back().WinnerPoints = match.winner;
    rows.back().LoserPoints = match.loser;
  }
  return rows;
}

// The last range is shown as "x or more": its upper bound is ignored.
Rows RowsOf(const std::vector<TrophyRange>& ranges) {
  Rows rows;
  int32_t from = 0;
  for (const TrophyRange& range : ranges) {
    if (&range == &ranges.back())
      rows.push_back({"range_num_x_or_more", {core::FormatNumber(from, "N0")}, range.leaguePoints});
    else
      rows.push_back(
          {"range_num_a_to_b",
           {core::FormatNumber(from, "N0"), core::FormatNumber(range.trophiesUpperBound - 1, "N0")},
           range.leaguePoints});
    from = range.trophiesUpperBound;
  }
  return rows;
}

}  // namespace

std::optional<LeaguePointsTables> LeaguePointsTables::Read(const json::Value& data,
                                                           const MetagameTourConfigs& tours,
                                                           const MetagameClubSlamConfig& clubSlam) {
  const auto answer = json::Read<PointsAnswer>(data, json::Complete, "league points");
  if (!answer.leaguePointsSpec) return std::nullopt;
  const PointsSpec& spec = *answer.leaguePointsSpec;
  const bool byTrophies = answer.useLeaguePointsByCharacterTrophies;
  using Row = LeaguePointsMatchPointsInfo;
  return LeaguePointsTables{
      byTrophies,
      byTrophies ? RowsOf(answer.leaguePointsByCharacterTrophies)
                 : RowsOf(spec.tour,
                          [&](const std::string& tour) {
                            const TourConfig& config = tours.GetTourById(tour);
                            return config.TourNumber == 0 || config.IsGrandTour()
                                       ? Row{"grand_tour"}
                                       : Row{"tour_label", {std::to_string(config.TourNumber)}};
                          }),
      RowsOf(spec.tournament, [](const std::string& league) { return Row{"league_" + league + "_name"}; }),
      RowsOf(spec.clubSlam, [&](const std::string& division) {
        return Row{clubSlam.GetDivisionInfo(division).localizationKey};
      })};
}

}  // namespace metagame
