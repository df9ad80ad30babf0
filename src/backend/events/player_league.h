#pragma once

#include "backend/events/event_calendar.h"
#include "backend/services.h"

namespace metagame {
struct LeagueInfoHolder;
}

namespace backend {

// What a match is worth in leagues: by its tour, the league of its tournament, or the club's division.
int64_t LeaguePoints(const Services& services, const char* kind, std::string_view descriptor, bool hasWon);

// The weekly league in which a player stands, among people and the population. Once its week is over he earns nothing
// more there, until his client moves him on.
class PlayerLeague {
 public:
  PlayerLeague(Player& player, Services& services);  // a new player enters the easiest one

  const std::string& Type() const { return _league.At("type").Text(); }
  const metagame::LeagueInfoHolder& Info() const;
  // Of somebody of the population, by his number.
  static const std::string& TypeOf(int32_t number, const Services& services);
  const std::string& EventLeague()
      const;                   // events have leagues of their own, each for a part of the weekly ones
  json::Value Answer() const;  // as clients read it
  json::Value Ranking() const;
  int64_t AddPoints(int64_t points);  // for a match; returns how many count
  // Once the week is over: gives the prizes and enters the next league. Returns the ranking with which the old one
  // ended.
  json::Value Change();

 private:
  struct Row {
    int64_t earnings = 0;
    std::string person;  // his id; empty: somebody of the population
    int32_t number = 0;  // his
  };
  CalendarEvent Week() const;
  std::vector<Row> Rows() const;  // the best first
  int32_t Rank() const;
  void Enter(const std::string& type, const std::string& highestType);

  Player& _player;
  Services& _services;
  const json::Value _rules;
  json::Value _league;  // {"leaderboardId", "type", "maxLeagueType", "week", "earnings"}
};

}  // namespace backend
