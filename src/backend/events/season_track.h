#pragma once

#include "backend/services.h"
#include "metagame/model/seasons/reward_track.h"

namespace backend {

// How far a player is on the reward tracks of one season. content/metagame/season.json says what they give.
class SeasonTrack {
 public:
  // `cyclesAhead` is 0 for the current season, -1 for the previous one.
  SeasonTrack(Player& player, Services& services, int64_t cyclesAhead = 0);
  // Finds a season by its id. Throws a Refusal if it can't be claimed any more.
  static SeasonTrack Find(Player& player, Services& services, const std::string& id);

  const std::string& Id() const { return _id; }
  json::Value Answer() const;  // as clients read it
  void AddPoints(int32_t points);
  metagame::PackReward ClaimNext(std::string_view track);  // throws a Refusal if there is none to claim
  void SkipPending();
  void Save();

 private:
  json::Value Milestones() const;
  json::Value State() const;

  Player& _player;
  Services& _services;
  const json::Value _rules, _milestones;
  std::string _id;
  json::Value _season;
  bool _hasPremium = false;
  metagame::RewardsTrack _track;
};

}  // namespace backend
