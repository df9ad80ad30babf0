#pragma once

#include "engine/core/json.h"

namespace backend {

class Database;

// By what players are found without reading them all. It follows from their documents: what stands there of a ranking
// or a group is named in player_index.cpp.
class PlayerIndex {
 public:
  explicit PlayerIndex(Database& database) : _database(database) {}

  // A player's document has changed. Null: there was none, or is none any more.
  void Update(const std::string& id, const json::Value& before, const json::Value& after);

  std::string FindByToken(std::string_view hash) const;  // empty: nobody
  std::vector<std::string> FindLinked(std::string_view provider, std::string_view userId) const;

  // A ranking, the best first; of equals those with the higher id.
  struct Place {
    int64_t points = 0;
    std::string id;
    auto operator<=>(const Place&) const = default;
  };
  bool Has(std::string_view board, std::string_view id) const;
  int64_t CountBefore(std::string_view board, const Place& place) const;
  int64_t CountAbove(std::string_view board, int64_t points) const;
  std::vector<Place> Before(std::string_view board, const Place& place,
                            int64_t count) const;  // the nearest ones
  std::vector<Place> After(std::string_view board, const Place& place, int64_t count) const;
  int64_t Total(std::string_view board) const;  // all points

  // Who has joined clubs, together.
  struct People {
    int64_t count = 0, trophies = 0;
  };
  People PeopleOf(const std::string& clubId) const;
  std::unordered_map<std::string, People> PeopleOfClubs() const;  // by club

  // A group of an event. Who has stood there stays in it as he was when he went on.
  std::map<std::string, json::Value> Group(std::string_view name) const;  // records by player
  // Of groups that fill one after the other, from 0: the number of the first with less people than that.
  int32_t FirstGroupBelow(int32_t size, std::string_view nameWithoutNumber) const;

 private:
  std::vector<Place> Read(std::string_view sql, std::string_view board, const Place& place,
                          int64_t count) const;

  Database& _database;
};

// Boards
constexpr std::string_view kTrophyBoard = "trophies";  // everybody who hasn't deleted his account
std::string CharacterBoard(std::string_view characterId);
std::string GrandTourBoard(int64_t season);
std::string ClubBoard(std::string_view clubId);  // its members
std::string JourneyBoard(std::string_view journeyId);
std::string ScoresBoard(std::string_view leaderboard);     // that a game fills through the platform
std::string ScoreEndsBoard(std::string_view leaderboard);  // when its scores end, those that do

// Groups
std::string TournamentGroups(int64_t event, std::string_view league);  // and the number

std::vector<std::string> TokenHashesOf(const json::Value& player);

}  // namespace backend
