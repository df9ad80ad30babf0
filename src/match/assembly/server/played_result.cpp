/*
 * Fills in a player's match result from their profile and the finished match, choosing the
 * winner's or the loser's side by id.
 */
#include "match/assembly/server/played_result.h"

namespace match {

EndMatchPlayerResult PlayedResultOf(const PlayerGameplayProfile& profile, const MatchResult& match) {
  // Any id other than the winner's gets the loser's points and goals.
  const bool hasWon = profile.Id == match.Winner.Id;
  EndMatchPlayerResult result;
  result.PublicId = profile.PlayerId;
  result.PlayerName = profile.Name;
  result.PlayerId = profile.Id;
  result.Score = static_cast<int16_t>(hasWon ? match.WinnerPoints : match.LoserPoints);
  result.FootballGoals = match.Goals ? (*match.Goals)[hasWon ? 0 : 1] : FootballGoals();
  // Without a matching entry, the signature move stats keep their defaults.
  for (const MatchEnd::PlayerResult& stats : match.End.Players)
    if (stats.Id == profile.Id) result.SignatureMoveMatchStats = stats.SignatureMoveStats;
  return result;
}

}  // namespace match
