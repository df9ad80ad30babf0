#pragma once

#include "backend/events/event_calendar.h"
#include "backend/population.h"
#include "metagame/model/leagues/player_tournament.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

// A match's points.
struct TournamentScore {
  int32_t own = 0, others = 0;
};

// A player's matches and state in one round.
struct TournamentRoundRecord {
  std::vector<TournamentScore> scores;  // by match
  int32_t burned = 0, slotBurned = 0;   // further tries: in all, and since the last regular match
  bool tryAgainExpired = false, claimed = false;
  std::optional<metagame::MatchResultSimplified> lastMatchResult;
};

// What a player's document says of the tournament that they have signed up for.
struct TournamentRecord {
  int64_t event = 0;
  std::string league;
  std::string currency = "softCurrency";  // of the entry fee and the prizes
  // The rules at the time of signing up: for the league, the final's prizes and the cost of further tries.
  // Null: the current rules.
  json::Value leagueRule, finalPrizes, burnCost;
  int32_t group = 0;
  json::Value metadata = json::Object();
  std::vector<TournamentRoundRecord> rounds;  // those reached
  int32_t playedRound = -1;                   // in which the running match counts; -1: none
  bool isTryAgain = false;
};

// content/metagame/tournaments.json
struct TournamentRules {
  struct Round {
    std::string type;
    int64_t startHour = 0, endHour = 0, limitHour = 0;  // the last is when results become final
  };
  // Where a tournament is played, its name and its looks.
  struct Tour {
    std::string tourId, nameKey;
    json::Value customization;
    json::Value footballTournament;  // what a goal counts there; null: no football
  };
  std::vector<Tour> tours;  // each event uses the next one
  int32_t matches = 0, groupSize = 0, qualified = 0;
  int32_t minMatches = 0;  // needed to reach the next round
  std::vector<Round> rounds;
  std::string tournamentPaymentType = "softCurrency";  // of costs and prizes; or "hardCurrency"
  std::vector<double> finalPrizes;                     // by rank, as a multiple of the league's PrizeUnit
  std::string winnerTitle;                             // a title that the winner gets as well; empty: none
  json::Value burnCost, leagues;                       // as clients read them; the easiest league first
  // Whether the highest weekly league that a player ever reached decides which leagues they may enter, in place
  // of their present one.
  bool signUpWithPlayerMaxLeague = false;
};

// The tournament that a player may enter, and the one that they have signed up for. The qualification is
// played in a group of real players and the population; the final joins the best of two groups. Real players'
// matches are in their documents, everything else is computed.
class Tournaments {
 public:
  Tournaments(Services& services, Player& player);

  void Check() const;          // throws a core::Error for rules with which players would lose their fee
  json::Value Answer() const;  // as clients read it
  void SignUp(const std::string& league, bool useGems, const json::Value& metadata);
  // Returns a round of the player's, with the standings. An empty id means the latest round, an unknown one
  // the first.
  json::Value Bracket(std::string_view id) const;
  json::Value ScoreCard(const std::string& playerId) const;  // of anybody in the player's groups
  json::Value Claim(metagame::TournamentRoundType round);
  void ExpireTryAgain();

  bool HasSignedUp() const { return _record.has_value(); }
  int32_t CountMatchesLeft() const;  // in this round of the current tournament, also before signing up

  // Matches in the tournament. Apart from CheckMatch, these require HasSignedUp().
  struct Match {
    std::string tourId, league;
    int32_t levelCap = 0;
    int32_t pointsPerGoal = 0;  // above 0 it is football
    json::Value terms;          // how its result counts: see Recall
  };
  void CheckMatch(bool isTryAgain) const;  // throws a Refusal if it can't be played now
  Match BeginMatch(bool isTryAgain);
  // Makes the match with these terms the last match for the functions below: its result may come after the
  // next match has begun. Null changes nothing. Returns false if it was in a former tournament.
  bool Recall(const json::Value& terms);
  std::string BagTour() const;  // tour of the bags that matches bring
  const std::string& Currency() const { return _record->currency; }
  int32_t MatchFee() const { return MatchFee(_record->isTryAgain); }  // for the last match, in Currency()
  int32_t MatchReward() const;                                        // for the winner of the last match
  const std::string& League() const { return _record->league; }
  // Returns what the match has cost if it was another try, else 0.
  int32_t EndMatch(const metagame::MatchResultSimplified& result);

  // What a tournament is called and looks like, as clients read it.
  static json::Value Metadata(const Services& services, const CalendarEvent& event);
  // How many rounds of all tournaments are settled by now.
  static int64_t CountSettledRounds(const Services& services);

 private:
  struct Row {
    std::string id, name, pictureUrl;
    std::vector<TournamentScore> scores;
    std::vector<TournamentRoundRecord> rounds;  // of a real player
    int32_t number = 0;                         // in the population; 0: a real player

    int32_t Score() const;
    int32_t Balance() const;
  };
  CalendarEvent Event() const;  // the one in `_record`
  int64_t TimeOf(const CalendarEvent& event, int64_t hour) const { return event.start + hour * 3600; }
  bool IsSettled(size_t round) const;
  bool IsOver() const;
  int32_t GroupOf(size_t round) const { return round == 0 ? _record->group : _record->group / 2; }
  std::string BracketId(size_t round) const;
  json::Value Describe(const CalendarEvent& event) const;
  json::Value Describe(size_t round) const;
  static metagame::PackReward Prize(const TournamentRules& rules, int64_t rank, const json::Value& league,
                                    const std::string& currency);  // of the final
  void ApplyTerms();

  std::vector<Row> Standings(size_t round, int32_t group) const;  // the best first
  std::vector<Row> Members(int32_t group) const;
  std::vector<TournamentScore> ScoresOf(const Row& row, size_t round) const;
  int32_t Rank(size_t round) const;  // of the player, from 1
  int32_t MatchFee(bool isTryAgain) const;
  int32_t TryAgainCost(size_t round) const;  // in gems
  void Advance();
  void Save();

  Services& _services;
  Player& _player;
  const TournamentRules _rules;
  TournamentRules _terms;  // the rules at the time of signing up
  std::optional<TournamentRecord> _record;
};

}  // namespace backend
