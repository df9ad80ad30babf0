#pragma once

#include "backend/controls.h"

namespace backend {

// Who is in a match, from the moment it is being created until its server reports how it ended, and who has
// met whom lately. Matches go on while the back end restarts, so `file` keeps who is in one. Who has met whom
// is only kept in memory.
class CurrentMatches {
 public:
  struct Place {  // where a match is played
    std::string serverId;
    int32_t room = 0;
    bool operator==(const Place&) const = default;
  };
  struct Match {  // of one player
    json::Value match;
    bool allowsAllStrings = true;
    int64_t since = 0, until = 0;  // in steady time; in the file, in Unix seconds
    std::optional<Place> place;    // none: a match that an earlier release stored
  };

  CurrentMatches(const Clock& clock, std::filesystem::path file);
  ~CurrentMatches();

  void Enter(const std::string& playerId,
             const json::Value& match = json::Object(),  // as clients receive it
             bool allowsAllStrings = true, const std::optional<Place>& place = {});
  void Leave(const std::string& playerId) { _matches.erase(playerId); }  // the match itself may go on
  void End(const std::string& matchId, bool wasForfeited = false);
  // Ends the matches that began before the back end started, if `isOver` returns true for their place.
  void EndMatchesFromBeforeStart(const std::function<bool(const Place&)>& isOver);
  // Call before End if the match's result counts for its players. The club slam is a tournament here, too.
  // `givenUpTo` is the winner if somebody gave up or both left; empty: the match was played to the end.
  void CountMeeting(const std::string& matchId, bool isOfTournament, const std::string& givenUpTo = "");

  bool Plays(const std::string& playerId) const { return !_matches.empty() && Find(playerId); }
  int64_t SecondsInMatch(const std::string& playerId) const;  // since the player was told of the match
  json::Value Of(const std::string& playerId) const;  // the match that the player can join again; empty: none
  bool AllowsAllStrings(const std::string& playerId) const;  // in the player's match
  bool Runs(const std::string& matchId) const;               // even if some have left it
  bool WasForfeited(const std::string& matchId) const { return _forfeited.contains(matchId); }
  // True if the two had two matches within an hour in which somebody gave up or both left: they may be
  // taking turns.
  bool MayBeTradingWins(const std::string& playerId, const std::string& opponentId) const;
  // True if one of the two may be getting help to win: they have met too often, or one of them has won too
  // often because opponents gave up.
  bool MayBeHelpedToWin(const std::string& playerId, const std::string& opponentId, bool inTournament) const;

 private:
  void Enter(const std::string& playerId, const Match& current);
  const Match* Find(const std::string& playerId) const;

  struct Running {
    int64_t until = 0;
    std::set<std::string> players;  // who have entered it; some may be elsewhere by now
  };

  struct Meeting {
    int64_t when = 0;
    bool isOfTournament = false;
  };
  using Meetings = std::vector<Meeting>;
  bool Counts(const Meeting& meeting) const;  // false: it's too long ago
  void ForgetOldMeetings();

  const Clock& _clock;
  const std::filesystem::path _file;
  std::map<std::string, Match> _matches;                   // by player
  std::map<std::string, Running> _running;                 // by match
  std::map<std::string, Place> _earlier;                   // by match: those from before the back end's start
  std::map<std::string, int64_t> _forfeited;               // by match, for an hour: when it was forfeited
  std::multimap<std::set<std::string>, int64_t> _givenUp;  // the same times, by the match's players
  // By the two players. Meetings in which somebody gave up are listed again under the winner alone.
  std::map<std::set<std::string>, Meetings> _meetings;
  int64_t _nextForgetting = 0;  // when to remove old meetings again
};

}  // namespace backend
