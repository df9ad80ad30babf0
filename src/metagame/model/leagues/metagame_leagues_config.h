#pragma once

#include "engine/core/date_time.h"
#include "metagame/model/leagues/league_info.h"

namespace json {
class Value;
}

namespace metagame {

class MetagameTourConfigs;
struct TourConfig;
struct TournamentLeague;

// A group of the ladder's leagues whose players compete together in events. Documents may leave out fields
// that should have their initial value.
struct LeagueInfo {
  int32_t CapLevel = 1;  // for cards
  int32_t Difficulty = 0;
  std::string LeagueType;
  std::vector<std::string> SubLeagues;
  float SlowdownFactor = 1;
  std::string MinTourId, MaxTourId;  // the player's highest tour must lie between them; empty: no limit

  bool Contains(std::string_view type) const { return std::ranges::count(SubLeagues, type) > 0; }
};

// Who may take part in events, and how strong their cards may be there.
class MetagameEventsConfig {
 public:
  std::string MinTournamentTourId, MinBullseyeTourId;
  int32_t BullseyeLastHoursToEnd = 0;

  void UpdateConfig(const json::Value& data);

  bool LeagueExists(std::string_view type) const { return _leagues.contains(type); }
  const LeagueInfo& GetLeagueInfo(std::string_view type) const;  // for unknown ones all numbers are 0
  // Throws core::OutOfRange if unknown.
  const LeagueInfo& GetLeagueInfoBySubleague(std::string_view playerLeagueType) const;
  int32_t GetCapLevel(std::string_view type) const { return GetLeagueInfo(type).CapLevel; }
  float GetSlowdownFactor(std::string_view type) const { return GetLeagueInfo(type).SlowdownFactor; }

  bool HasReachedLeague(std::string_view playerLeagueType, const LeagueInfo& requested) const {
    return GetLeagueInfoBySubleague(playerLeagueType).Difficulty >= requested.Difficulty;
  }
  bool CanEnrollToLeagueUsingTourConstraint(const LeagueInfo& league, const MetagameTourConfigs& tours,
                                            const TourConfig& highestUnlockedTour) const;
  bool CanEnrollToLeagueUsingLeagueConstraint(const TournamentLeague& league,
                                              std::string_view playerLeagueType) const;
  bool HasAnyLeagueForTournamentAvailable(std::span<const TournamentLeague> leagues,
                                          std::string_view playerLeagueType, const MetagameTourConfigs& tours,
                                          const TourConfig& highestUnlockedTour) const;
  // True if no league that the player's tour allows is easier.
  bool IsLowestLeagueFromAvailable(std::string_view type, const MetagameTourConfigs& tours,
                                   const TourConfig& highestUnlockedTour) const;

 private:
  core::OrderedMap<std::string, LeagueInfo> _leagues;
};

// The weekly leagues.
class MetagameLeaguesConfig {
 public:
  void UpdateConfig(const json::Value& data);

  core::TimeSpan Duration() const { return _duration; }
  const std::vector<LeagueInfoHolder>& LeaguesInfo() const { return _leagues; }  // the easiest first
  const LeagueInfoHolder& GetLeagueInfo(std::string_view type) const;            // throws if unknown

 private:
  core::TimeSpan _duration{};
  std::vector<LeagueInfoHolder> _leagues;
};

}  // namespace metagame
