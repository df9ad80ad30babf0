#pragma once

#include "backend/controls.h"

namespace backend {

// Who is in a match, from the moment it is being created until its server tells how it ended. Kept in memory only.
class CurrentMatches {
 public:
  explicit CurrentMatches(const Clock& clock) : _clock(clock) {}

  void Enter(const std::string& playerId,
             const json::Value& match = json::Object());  // as its clients hear of it
  void Leave(const std::string& playerId) { _matches.erase(playerId); }
  void End(std::string_view matchId);

  bool Plays(const std::string& playerId) const { return !_matches.empty() && Find(playerId); }
  int64_t SecondsOf(const std::string& playerId) const;  // since he was told of it
  json::Value Of(const std::string& playerId) const;  // an empty object: none that he could join again

 private:
  struct Match {
    json::Value match;
    int64_t since = 0;
  };
  const Match* Find(const std::string& playerId) const;

  const Clock& _clock;
  std::map<std::string, Match> _matches;  // by player
};

}  // namespace backend
