/*
 * Builds the end-of-match message on the device. The returned callback turns a match and its
 * result into one entry per profile and passes the message to `answered` before it returns.
 */
#include "match/assembly/local/offline_match_results.h"

namespace match {

namespace {

MatchEndedMessage ResultOf(const MatchData& match, const MatchResult& result, int64_t softCurrency) {
  std::vector<EndMatchPlayerResult> players;
  for (const PlayerGameplayProfile* profile : match.Profiles()) {
    // Players are matched by PlayerId here and among the forfeiters; a profile that isn't the
    // winner's counts as the loser.
    const bool hasWon = profile->PlayerId == result.Winner.PlayerId;
    EndMatchPlayerResult& player = players.emplace_back();
    player.PublicId = profile->PlayerId;
    player.PlayerName = profile->Name;
    player.PlayerId = profile->Id;
    player.TourId = match.TourId;
    player.Score = static_cast<int16_t>(hasWon ? result.WinnerPoints : result.LoserPoints);
    player.TrophiesDelta = hasWon ? 5 : 0;
    player.SoftCurrencyDelta = hasWon ? 500 : 0;
    player.Trophies = profile->Trophies + player.TrophiesDelta;
    // With 1000 coins before the match, a winner ends at 1500 and a loser at 1000. A bot counts
    // from 0, so a winning bot ends at 500.
    player.SoftCurrency = (profile->IsBot() ? 0 : softCurrency) + player.SoftCurrencyDelta;
    player.HardCurrency = profile->HardCurrency;
    player.Forfeited = std::ranges::find(result.ForfeiterIds, profile->PlayerId) != result.ForfeiterIds.end();
    // Goals are ordered by outcome, not by side: index 0 is the winner's.
    player.FootballGoals = result.Goals ? (*result.Goals)[hasWon ? 0 : 1] : FootballGoals();
    for (const MatchEnd::PlayerResult& stats : result.End.Players)
      if (stats.Id == profile->Id) player.SignatureMoveMatchStats = stats.SignatureMoveStats;
  }
  return MatchEndedMessage(std::move(players));
}

}  // namespace

LocalMatchReport OfflineMatchResults(int64_t softCurrency) {
  // The balance is captured by value, so repeated matches with one callback all start from the
  // same amount.
  return [softCurrency](const MatchData& match, const MatchResult& result, const auto& answered) {
    answered(ResultOf(match, result, softCurrency));
  };
}

}  // namespace match
