#pragma once

#include "backend/services.h"
#include "metagame/model/clubs/club_slam_court.h"

namespace backend {

// What a player can play today in the clubs' slam: each court once, and once more after a defeat, and each
// lineup once. Everything is new at midnight (UTC).
class ClubSlamDay {
 public:
  ClubSlamDay(Services& services, Player& player);

  // Both return JSON for clients.
  json::Value Courts() const;
  json::Value Lineups() const;
  int64_t End() const { return (_day + 1) * 86'400; }
  bool HasPlayedToday(std::string_view characterId) const;  // whether it, or its other form, has played today
  // Above 0, clubs play on football courts, with goals.
  static int32_t PointsPerGoal(const Services& services);

  // Lineups. Each is one of the player's characters. Members of a club get their first lineup automatically;
  // TakeFirstNews then returns true once, so that the game can report it.
  bool TakeFirstNews();
  json::Value AddLineup();
  void Equip(int32_t position);
  void SetCharacter(int32_t position, const std::string& characterId);
  std::string EquippedCharacter() const;  // empty: none

  void CheckCourt(metagame::ClubSlamCourt court) const;  // throws a Refusal if the player can't play there
  std::string BeginMatch();  // returns the character who plays; changing the lineup later has no effect
  int64_t MatchDay() const;  // midnight (Unix time) of the day when the match began, or else today
  struct Reward {
    int32_t coins = 0, gems = 0, points = 0;  // the gems are what another try costs
  };
  Reward Play(metagame::ClubSlamCourt court, bool hasWon);  // counts for the day when the match began

 private:
  json::Value Describe(size_t position) const;
  json::Value RewardsOn(const json::Value& court) const;
  json::Value Data() const { return _player.data["clubSlam"]; }
  void Set(const char* key, const json::Value& value);
  json::Value Rules() const { return _services.documents.Content("economy").At("clubSlam"); }

  Services& _services;
  Player& _player;
  const int64_t _day;
};

}  // namespace backend
