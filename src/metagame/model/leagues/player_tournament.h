#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "metagame/model/leagues/tournament.h"
#include "metagame/model/matches/match_result_simplified.h"

namespace metagame {

// The player's state in a tournament that they signed up for.
ENUM(PlayerTournamentState, int32_t, Qualify, Intermediate, Final, WaitingToStart, WaitingResults,
     Disqualified, Claim, Finished, Unknown)

// What screens tell the player at the end of a round.
enum class RoundEndState : int32_t { None, Qualified, Disqualified, Final };

struct TournamentPlayerEntry {
  int32_t Rank = 0;
  std::string Id, Name;
  int32_t Score = 0, Balance = 0, TotalMatches = 0;
  std::string PictureUrl;
};

// The group in which the player competes in one round.
struct TournamentBracket {
  TournamentBracket(const json::Value& data, std::string playerId, TournamentRound round);

  const TournamentRound Round;
  const std::string BracketId;
  bool Promoted = false;  // the results are final
  bool Claimable = false, Claimed = false;
  int32_t QualificationZoneSize = 0;  // how many ranks qualify
  int32_t MatchesPlayed = 0;
  // Repeated matches in this round, and repetitions of the current match.
  int32_t BurnedMatches = 0, SlotBurnedMatches = 0;
  std::optional<MatchResultSimplified> LastMatchResult;
  bool TryAgainExpired = false;

  std::vector<TournamentPlayerEntry> Players;  // the standings; empty until they are loaded
  int32_t CurrentPlayerPosition = -1, PreviousPlayerPosition = -1;
  core::Event<> Updated;  // raised when the standings have changed

  const TournamentPlayerEntry& GetPlayer(std::string_view id) const;  // empty if the player isn't listed
  const TournamentPlayerEntry& PlayerEntry() const { return GetPlayer(_playerId); }
  bool PlayedAllMatches() const { return OwnMatches() >= Round.MaxMatches; }
  int32_t MatchNumber(bool isTryAgain) const;  // at most Round.MaxMatches
  bool IsQualified(int32_t rank) const { return QualificationZoneSize >= rank; }

  void UpdateData(const json::Value& data);            // clears the standings
  void UpdateFrom(const TournamentBracket& latest);    // copies everything but the standings
  void UpdateBracketPlayers(const json::Value& data);  // includes the standings
  void UpdateTryAgainMatchInfo(const json::Value& data);
  void UpdatePlayerPosition();
  void ClaimedReward();

 private:
  int32_t OwnMatches() const { return Players.empty() ? MatchesPlayed : PlayerEntry().TotalMatches; }

  const std::string _playerId;
};

// What a player chose when signing up, such as their team.
struct PlayerTournamentMetadata {
  json::Value Values = json::Object();

  void Concat(const PlayerTournamentMetadata& other);  // throws core::DuplicateKey; then nothing has changed
};

// The tournament that the player signed up for. Its brackets are in the order of their rounds.
struct PlayerTournament {
  PlayerTournament(const json::Value& data, std::string playerId,
                   std::shared_ptr<const foundation::IClock> clock, const MetagameEventsConfig& events);

  const metagame::Tournament Tournament;
  std::string LeagueType;
  std::vector<std::shared_ptr<TournamentBracket>> Brackets;
  PlayerTournamentMetadata Metadata;

  const std::string& Id() const { return Tournament.Id; }
  const TournamentLeague* League() const { return Tournament.GetLeague(LeagueType); }  // null if unknown

  // These throw core::InvalidOperation if there is no such bracket.
  TournamentBracket& LastBracket() const;
  TournamentBracket& PromotedBracket() const;
  TournamentBracket& GetBracket(TournamentRoundType round) const;
  PlayerTournamentState State() const;
  bool HasMatchesAvailable() const;

  void AddBracket(const json::Value& data);  // for the next round
  // Keeps the bracket objects of `former`, with their standings, so that screens can go on showing them.
  void KeepBrackets(const PlayerTournament& former);
  bool UpdateBracket(const json::Value& data);  // false if it isn't one of the player's

  bool BracketShouldBeClaimable(const TournamentBracket& bracket) const;
  TournamentBracket* GetLastUnclaimedBracket() const;  // null if there is none
  bool HasUnclaimedReward() const { return GetLastUnclaimedBracket(); }
  RoundEndState GetRoundEndStateForClaim() const;

  bool PlayerHasTeam() const { return Metadata.Values.Contains("teamId"); }
  int32_t GetPlayerTeamID() const;  // 0 or 1
  int32_t GetOpponentTeamID() const { return 1 - GetPlayerTeamID(); }

 private:
  template <class Test>
  TournamentBracket& LastWhere(Test test) const;

  const std::string _playerId;
};

struct TournamentMatchScore {
  int32_t Index = 0, PlayerScore = 0, OpponentScore = 0;

  int32_t Difference() const { return PlayerScore - OpponentScore; }
  // Puts the worse result first: the one with fewer points of the player or, if these are equal, with more
  // points of the opponent.
  bool operator<(const TournamentMatchScore& other) const {
    return std::tuple(PlayerScore, other.OpponentScore, Index) <
           std::tuple(other.PlayerScore, OpponentScore, other.Index);
  }
};

// The player's matches of one round.
struct TournamentRoundScoreCard {
  TournamentRoundType RoundType = TournamentRoundType::None;
  std::vector<TournamentMatchScore> Scores;
  int32_t LowestScoreIndex = 0, TotalScore = 0, OpponentTotalScore = 0;

  static TournamentRoundScoreCard Read(const json::Value& data);
};

struct TournamentScoreCard {
  std::vector<TournamentRoundScoreCard> Rounds;

  // Returns a card without scores if the player has no matches in this round.
  const TournamentRoundScoreCard& GetRound(TournamentRoundType type) const;
};

}  // namespace metagame
