#pragma once

#include "engine/core/json.h"

namespace backend {

class Database;

// Tables for finding players without reading all their documents. They are derived from the documents:
// player_index.cpp says which members count for rankings and groups.
class PlayerIndex {
 public:
  explicit PlayerIndex(Database& database) : _database(database) {}

  // Call when a player's document has changed. `before` is null for a new player, `after` for a removed one.
  void Update(const std::string& id, const json::Value& before, const json::Value& after);

  std::string FindByToken(std::string_view hash) const;  // empty: nobody
  std::vector<std::string> FindLinked(std::string_view provider, std::string_view userId) const;

  // A place in a ranking, where the best come first. Of equal points, the higher id comes first.
  struct Place {
    int64_t points = 0;
    std::string id;
    auto operator<=>(const Place&) const = default;
  };
  std::optional<int64_t> PointsOf(std::string_view board, std::string_view id) const;  // nullopt: not on it
  bool Has(std::string_view board, std::string_view id) const { return PointsOf(board, id).has_value(); }
  int64_t CountBefore(std::string_view board, const Place& place) const;
  int64_t CountAbove(std::string_view board, int64_t points) const;
  // Before and After return the nearest `count` places.
  std::vector<Place> Before(std::string_view board, const Place& place, int64_t count) const;
  std::vector<Place> After(std::string_view board, const Place& place, int64_t count) const;
  int64_t Total(std::string_view board) const;  // all points

  // The real players who have joined a club, without members from the Population.
  struct People {
    int64_t count = 0, trophies = 0;
  };
  People PeopleOf(const std::string& clubId) const;
  std::unordered_map<std::string, People> PeopleOfClubs() const;  // by club

  // Returns the records of an event's group, by player. It includes players who have moved to another group
  // since, with their last record here.
  std::map<std::string, json::Value> Group(std::string_view name) const;
  // Groups are numbered from 0 and fill in that order. Returns the first with fewer than `size` players.
  int32_t FirstGroupBelow(int32_t size, std::string_view nameWithoutNumber) const;

 private:
  std::vector<Place> Read(std::string_view sql, std::string_view board, const Place& place,
                          int64_t count) const;

  Database& _database;
};

// Boards
constexpr std::string_view kTrophyBoard = "trophies";  // everybody but deleted accounts
std::string CharacterBoard(std::string_view characterId);
std::string GrandTourBoard(int64_t season);
std::string ClubBoard(std::string_view clubId);  // its members
std::string JourneyBoard(std::string_view journeyId);
std::string ScoresBoard(std::string_view leaderboard);     // filled by a game through the platform
std::string ScoreEndsBoard(std::string_view leaderboard);  // when its scores expire, if they do

// Groups
std::string TournamentGroups(int64_t event, std::string_view league);  // add the group's number

std::vector<std::string> TokenHashesOf(const json::Value& player);

}  // namespace backend
