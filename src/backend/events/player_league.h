#pragma once

#include "backend/events/event_calendar.h"
#include "backend/services.h"

namespace metagame {
struct LeagueInfoHolder;
}

namespace backend {

// Returns the league points of a match. `kind` is a list in league_points.json; `descriptor` is the match's
// tour, its tournament's league or the club's division.
int64_t LeaguePoints(const Services& services, const char* kind, std::string_view descriptor, bool hasWon);

// The weekly league of a player, among real players and the population. Once its week is over, the player
// enters the next one when the client asks for Change. Points that they earn before that wait for it.
class PlayerLeague {
 public:
  PlayerLeague(Player& player, Services& services);  // a new player enters the easiest one

  const std::string& Type() const { return _league.At("type").Text(); }
  const std::string& HighestType() const { return _league.At("maxLeagueType").Text(); }  // ever reached
  const metagame::LeagueInfoHolder& Info() const;
  // The league of somebody in the population, by number.
  static const std::string& TypeOf(int32_t number, const Services& services);
  // The numbers of those in the population who are in one of these leagues, or between them.
  static Population::Numbers NumbersOf(std::span<const std::string> types, const Services& services);
  const std::string& EventLeague() const;  // events have fewer leagues; each covers several weekly ones
  json::Value Answer() const;              // as clients read it
  json::Value Ranking() const;
  void AddPoints(int64_t points);  // for a match
  // Once the week is over, gives the prizes and enters the next league. Returns the old league's ranking.
  json::Value Change();

 private:
  struct Row {
    int64_t earnings = 0;
    std::string person;  // a real player's id; empty: somebody in the population
    int32_t number = 0;  // in the population
  };
  CalendarEvent Week() const;
  std::vector<Row> Rows() const;  // the best first
  int32_t Rank() const;
  void Enter(const std::string& type, const std::string& highestType);

  Player& _player;
  Services& _services;
  const json::Value _rules;
  // {"leaderboardId", "type", "maxLeagueType", "week", "earnings", "later": {"week", "earnings"}}
  json::Value _league;
};

}  // namespace backend
