#pragma once

#include "backend/controls.h"

namespace backend {

// Who is in a match, from the moment it is being created until its server tells how it ended. Kept in memory only.
class CurrentMatches {
 public:
  explicit CurrentMatches(const Clock& clock) : _clock(clock) {}

  void Enter(const std::string& playerId,
             const json::Value& match = json::Object(),  // as its clients hear of it
             bool allowsAllStrings = true);
  void Leave(const std::string& playerId) { _matches.erase(playerId); }  // the match itself may go on
  void End(const std::string& matchId, bool wasForfeited = false);

  bool Plays(const std::string& playerId) const { return !_matches.empty() && Find(playerId); }
  int64_t SecondsOf(const std::string& playerId) const;      // since he was told of it
  json::Value Of(const std::string& playerId) const;         // an empty object: none that he could join again
  bool AllowsAllStrings(const std::string& playerId) const;  // in his match
  bool Runs(const std::string& matchId) const;               // whoever is still in it
  bool WasForfeited(const std::string& matchId) const { return _forfeited.contains(matchId); }
  // Somebody gave up in two matches between them within an hour: they may be taking turns.
  bool GiveUpOften(const std::string& playerId, const std::string& opponentId) const;

 private:
  struct Match {
    json::Value match;
    int64_t since = 0;
    bool allowsAllStrings = true;
  };
  const Match* Find(const std::string& playerId) const;

  struct Running {
    int64_t since = 0;
    std::set<std::string> players;  // who have entered it; some may be elsewhere by now
  };

  const Clock& _clock;
  std::map<std::string, Match> _matches;                   // by player
  std::map<std::string, Running> _running;                 // by match
  std::map<std::string, int64_t> _forfeited;               // when, those of the last hour
  std::multimap<std::set<std::string>, int64_t> _givenUp;  // the same by who played
};

}  // namespace backend
