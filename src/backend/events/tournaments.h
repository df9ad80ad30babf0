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

// How a player stands in one round.
struct TournamentRoundRecord {
  std::vector<TournamentScore> scores;  // by match
  int32_t burned = 0, slotBurned = 0;   // tried again: in all, and since the last match that wasn't
  bool tryAgainExpired = false, claimed = false;
  std::optional<metagame::MatchResultSimplified> lastMatchResult;
};

// What his document says of a tournament for which he has signed up.
struct TournamentRecord {
  int64_t event = 0;
  std::string league;
  std::string currency = "softCurrency";  // in which he has paid, and wins
  // What the rules said of his league, of the final's prizes and of other tries when he signed up. Null: as they are now.
  json::Value leagueRule, finalPrizes, burnCost;
  int32_t group = 0;
  json::Value metadata = json::Object();
  std::vector<TournamentRoundRecord> rounds;  // that he has reached
  int32_t playedRound = -1;                   // in which the match that he plays counts
  bool isTryAgain = false;
};

// content/metagame/tournaments.json
struct TournamentRules {
  struct Round {
    std::string type;
    int64_t startHour = 0, endHour = 0, limitHour = 0;  // the last one is when its results hold
  };
  // Where one is played, and what it is called and looks like.
  struct Tour {
    std::string tourId, nameKey;
    json::Value customization;
    json::Value footballTournament;  // what a goal counts there; null: no football
  };
  std::vector<Tour> tours;  // in turn
  int32_t matches = 0, groupSize = 0, qualified = 0;
  int32_t minMatches = 0;  // that somebody must have played to go on
  std::vector<Round> rounds;
  std::string tournamentPaymentType =
      "softCurrency";               // what entries and matches cost and bring, or "hardCurrency"
  std::vector<double> finalPrizes;  // by rank, as a multiple of what the entry costs
  std::string winnerTitle;          // also for the first place; empty: none
  json::Value burnCost, leagues;    // as clients read them; the easiest league first
};

// The tournament that a player may enter, and the one for which he has signed up. He plays the qualification in a
// group of people and of the population; the final joins the best of two groups. His own matches stand in his document,
// all else is computed.
class Tournaments {
 public:
  Tournaments(Services& services, Player& player);

  json::Value Answer() const;  // as clients read it
  void SignUp(const std::string& league, bool useGems, const json::Value& metadata);
  json::Value Bracket(std::string_view id) const;            // with the standings; unknown: his last one
  json::Value ScoreCard(const std::string& playerId) const;  // of anybody in his groups
  json::Value Claim(metagame::TournamentRoundType round);
  void ExpireTryAgain();

  bool HasSignedUp() const { return _record.has_value(); }

  // His matches there, once he has signed up.
  struct Match {
    std::string tourId, league;
    int32_t levelCap = 0;
    int32_t pointsPerGoal = 0;  // above 0 it is football
  };
  void CheckMatch(bool isTryAgain) const;  // Refusal when he can't play it now
  Match BeginMatch(bool isTryAgain);
  std::string BagTour() const;  // where the bags come from that they bring
  const std::string& Currency() const { return _record->currency; }
  int32_t MatchFee() const { return MatchFee(_record->isTryAgain); }  // of the last match, in that currency
  int32_t MatchReward() const;                                        // for its winner
  const std::string& League() const { return _record->league; }
  // Returns what another try has cost.
  int32_t EndMatch(const metagame::MatchResultSimplified& result);

  // What a tournament is called and looks like, as clients read it.
  static json::Value Metadata(const Services& services, const CalendarEvent& event);
  // How many rounds of all tournaments are settled by now.
  static int64_t CountSettledRounds(const Services& services);

 private:
  struct Row {
    std::string id, name, pictureUrl;
    std::vector<TournamentScore> scores;
    std::vector<TournamentRoundRecord> rounds;  // of a person
    int32_t number = 0;                         // of somebody of the population; 0: a person

    int32_t Score() const;
    int32_t Balance() const;
  };
  CalendarEvent Event() const;  // that of his record
  int64_t TimeOf(const CalendarEvent& event, int64_t hour) const { return event.start + hour * 3600; }
  bool IsSettled(size_t round) const;
  bool IsOver() const;
  int32_t GroupOf(size_t round) const { return round == 0 ? _record->group : _record->group / 2; }
  std::string BracketId(size_t round) const;
  json::Value Describe(const CalendarEvent& event) const;
  json::Value Describe(size_t round) const;
  static metagame::PackReward Prize(const TournamentRules& rules, int64_t rank, const json::Value& league,
                                    const std::string& currency);  // of the final
  void TakeTerms();

  std::vector<Row> Standings(size_t round, int32_t group) const;  // the best first
  std::vector<Row> Members(int32_t group) const;
  std::vector<TournamentScore> ScoresOf(const Row& row, size_t round) const;
  int32_t Rank(size_t round) const;  // his, from 1
  int32_t MatchFee(bool isTryAgain) const;
  int32_t TryAgainCost(size_t round) const;  // in gems
  void Advance();
  void Save();

  Services& _services;
  Player& _player;
  const TournamentRules _rules;
  TournamentRules _terms;  // by which he plays: those of his record
  std::optional<TournamentRecord> _record;
};

}  // namespace backend
