#include "metagame/model/leagues/metagame_leagues_config.h"

#include "engine/core/fields.h"
#include "foundation/time/time_span_text.h"
#include "metagame/model/leagues/tournament.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace metagame {
namespace {

struct Events {
  struct Bullseye {
    std::string minTourId;
    int32_t lastHoursToEnd = 0;
  } bullseye;
  struct Tournaments {
    std::string minTourId;
  } tournaments;
  core::OrderedMap<std::string, LeagueInfo> leagues;
};
struct Leagues {
  std::string duration;
  core::OrderedMap<std::string, LeagueInfoHolder> types;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using metagame::Events;

FIELDS(metagame::LeagueInfo, {"capLevel", &R::CapLevel, Optional}, {"difficulty", &R::Difficulty, Optional},
       {"type", &R::LeagueType, Optional}, {"subLeagues", &R::SubLeagues, Optional},
       {"slowdownFactor", &R::SlowdownFactor, Optional}, {"minTour", &R::MinTourId, Optional},
       {"maxTour", &R::MaxTourId, Optional})
FIELDS(Events::Bullseye, {"minTourId", &R::minTourId, Optional},
       {"lastHoursToEnd", &R::lastHoursToEnd, Optional})
FIELDS(Events::Tournaments, {"minTourId", &R::minTourId, Optional})
FIELDS(Events, {"bullseye", &R::bullseye}, {"tournaments", &R::tournaments},
       {"leagues", &R::leagues, Optional})

FIELDS(metagame::LeagueRewardInfo, {"start", &R::Start}, {"end", &R::End}, {"tourId", &R::ChestTourId},
       {"chests", &R::Chests})
FIELDS(metagame::LeagueInfoHolder, {"total", &R::FullLeagueSize}, {"difficulty", &R::Difficulty},
       {"rewardMultiplier", &R::RewardMultiplier}, {"type", &R::Type}, {"nameKey", &R::NameKey},
       {"rewards", &R::RewardInfos})
FIELDS(metagame::Leagues, {"duration", &R::duration}, {"types", &R::types})

namespace metagame {

// Operators may also write whole days ("7"), or hours and minutes ("12:30").
static std::optional<core::TimeSpan> ParseDuration(std::string text) {
  const auto colons = std::ranges::count(text, ':');
  if (colons == 0) text += ".00:00:00";
  if (colons == 1) text += ":00";
  return foundation::ParseTimeSpan(text);
}

void MetagameEventsConfig::UpdateConfig(const json::Value& data) {
  auto events = json::Read<Events>(data.At("content"), json::Complete, "events");
  MinBullseyeTourId = std::move(events.bullseye.minTourId);
  BullseyeLastHoursToEnd = events.bullseye.lastHoursToEnd;
  MinTournamentTourId = std::move(events.tournaments.minTourId);
  _leagues = std::move(events.leagues);
}

const LeagueInfo& MetagameEventsConfig::GetLeagueInfo(std::string_view type) const {
  static const LeagueInfo unknown{.CapLevel = 0, .SlowdownFactor = 0};
  const auto league = _leagues.find(type);
  return league == _leagues.end() ? unknown : league->second;
}

const LeagueInfo& MetagameEventsConfig::GetLeagueInfoBySubleague(std::string_view playerLeagueType) const {
  for (const auto& [type, league] : _leagues)
    if (league.Contains(playerLeagueType)) return league;
  throw core::OutOfRange("no league of the events has players of " + std::string(playerLeagueType));
}

bool MetagameEventsConfig::CanEnrollToLeagueUsingTourConstraint(const LeagueInfo& league,
                                                                const MetagameTourConfigs& tours,
                                                                const TourConfig& highestUnlockedTour) const {
  return (league.MinTourId.empty() || highestUnlockedTour >= tours.GetTourById(league.MinTourId)) &&
         (league.MaxTourId.empty() || highestUnlockedTour <= tours.GetTourById(league.MaxTourId));
}

bool MetagameEventsConfig::CanEnrollToLeagueUsingLeagueConstraint(const TournamentLeague& league,
                                                                  std::string_view playerLeagueType) const {
  const int32_t difficulty = GetLeagueInfoBySubleague(playerLeagueType).Difficulty;
  return GetLeagueInfo(league.SignUpAllowedLeagueRange.Min).Difficulty <= difficulty &&
         difficulty <= GetLeagueInfo(league.SignUpAllowedLeagueRange.Max).Difficulty;
}

bool MetagameEventsConfig::HasAnyLeagueForTournamentAvailable(std::span<const TournamentLeague> leagues,
                                                              std::string_view playerLeagueType,
                                                              const MetagameTourConfigs& tours,
                                                              const TourConfig& highestUnlockedTour) const {
  return std::ranges::any_of(leagues, [&](const TournamentLeague& league) {
    return CanEnrollToLeagueUsingLeagueConstraint(league, playerLeagueType) &&
           CanEnrollToLeagueUsingTourConstraint(GetLeagueInfo(league.Type), tours, highestUnlockedTour);
  });
}

bool MetagameEventsConfig::IsLowestLeagueFromAvailable(std::string_view type,
                                                       const MetagameTourConfigs& tours,
                                                       const TourConfig& highestUnlockedTour) const {
  int32_t lowest = std::numeric_limits<int32_t>::max();
  for (const auto& [name, league] : _leagues)
    if (CanEnrollToLeagueUsingTourConstraint(league, tours, highestUnlockedTour))
      lowest = std::min(lowest, league.Difficulty);
  return GetLeagueInfo(type).Difficulty == lowest;
}

void MetagameLeaguesConfig::UpdateConfig(const json::Value& data) {
  auto read = json::Read<Leagues>(data.At("content"), json::Complete, "leagues");
  const auto duration = ParseDuration(read.duration);
  if (!duration) throw core::Format("leagues/duration: \"" + read.duration + "\" is no time span");
  _duration = *duration;
  _leagues.clear();
  for (auto& [name, league] : read.types) _leagues.push_back(std::move(league));
  std::ranges::stable_sort(_leagues, {}, &LeagueInfoHolder::Difficulty);
}

const LeagueInfoHolder& MetagameLeaguesConfig::GetLeagueInfo(std::string_view type) const {
  const auto league = std::ranges::find(_leagues, type, &LeagueInfoHolder::Type);
  if (league == _leagues.end()) throw core::OutOfRange("there is no league " + std::string(type));
  return *league;
}

}  // namespace metagame
