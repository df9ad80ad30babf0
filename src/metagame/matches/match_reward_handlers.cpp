/*
 * Decides for each kind of match which of the player's caches change and what analytics hears of
 * it. The base class sets playerResult and opponentResult before ApplyResult runs, so the handlers
 * mainly choose and order the shared Update operations. They differ in the location names and
 * point sources they pass, in how they pick the tour or league for the piggy bank, and in how they
 * report the result. The guided matches share a basic set of updates, then add their own events
 * and bag.
 */
#include "metagame/matches/match_reward_handlers.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "match/assembly/data/match_data.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/events/blitz.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/player/tutorials.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/metagame_season_cache.h"

namespace metagame {

// Makes the fullest set of updates. UpdateClubScore is called here alone, and tour progress,
// offers and the shop are otherwise updated only for guided matches.
void TourMatchRewardHandler::ApplyResult(const match::MatchEndedMessage& message) {
  UpdatePlayerMatchStats();
  UpdatePlayerCurrency();
  UpdateInventoryCache("EndMatch");
  UpdateBoosterInventoryCache("EndMatch");
  UpdateRewardTrackCache(SeasonPointsSource::MatchPoints);
  UpdateChampionBadgeCache("TourMatch");
  UpdateCoinsPiggyBankCache(_services.Match->TourId, "RegularMatch");
  UpdateVictoryBag();
  UpdateBagCache();
  UpdatePlayerMuAndSigma();
  UpdatePlayerTourProgress();
  UpdateOneTimeOfferCache();
  UpdateShopCache();
  UpdateClubScore();
  ReportFinished(message);
}

void TournamentMatchRewardHandler::ApplyResult(const match::MatchEndedMessage& message) {
  UpdatePlayerMatchStats();
  UpdatePlayerCurrency();
  UpdateInventoryCache("TournamentEndMatch");
  UpdateBoosterInventoryCache("TournamentEndMatch");
  UpdateRewardTrackCache(SeasonPointsSource::TournamentMatchPoints);
  UpdateChampionBadgeCache("TournamentMatch");
  // Read once, so that the piggy bank step and the report below agree on whether there is a
  // tournament.
  const auto tournament = _services.Caches->EventsCache->TournamentCache()->SignedTournament();
  if (tournament) UpdateCoinsPiggyBankCache(tournament->LeagueType, "TournamentMatch");
  UpdateVictoryBag();
  UpdateBagCache();
  UpdatePlayerMuAndSigma();
  if (!tournament) return ReportFinished(message);  // the tournament has ended during the match
  // The function borrows `tournament` by reference, so it has to run before ApplyResult returns.
  // The return above guarantees that there is one to dereference.
  ReportFinished(message, [&](const analytics::FinishedMatch& match, bool hasWon) {
    if (hasWon)
      _services.Analytics->WonTournamentMatch(*tournament, match, _services.IsTryAgain);
    else
      _services.Analytics->LostTournamentMatch(*tournament, match, _services.IsTryAgain);
  });
}

// Uses the tournament source for season points, but unlike the tournament handler it neither
// updates currency or the bag cache nor calls ReportFinished.
void BlitzMatchRewardHandler::ApplyResult(const match::MatchEndedMessage&) {
  UpdatePlayerMatchStats();
  UpdateInventoryCache("BlitzEndMatch");
  UpdateBoosterInventoryCache("BlitzEndMatch");
  UpdateRewardTrackCache(SeasonPointsSource::TournamentMatchPoints);
  UpdateChampionBadgeCache("BlitzMatch");
  UpdateCoinsPiggyBankCache(_services.Caches->EventsCache->BlitzCache()->GetBlitzLeague(), "BlitzMatch");
  UpdateVictoryBag();
  UpdatePlayerMuAndSigma();
}

void ClubSlamMatchRewardHandler::ApplyResult(const match::MatchEndedMessage& message) {
  const MetagameClubSlamLineupCache& lineups = *_services.Caches->ClubSlamLineupCache;
  const std::shared_ptr<Deck> deck = lineups.ActiveDeckOf(lineups.ActiveLineupId());
  if (!deck)
    logging::Error(
        "[ClubSlam] No active deck at match end; granting rewards against the inventory's active deck.");
  UpdatePlayerMatchStats();
  UpdatePlayerCurrency();
  // A deck with Id 7 is passed as 7. Without a deck the rewards still go ahead, and nullopt
  // selects the inventory's active deck.
  UpdateInventoryCache("ClubSlamEndMatch", deck ? std::optional(deck->Id) : std::nullopt);
  UpdateBoosterInventoryCache("ClubSlamEndMatch");
  UpdateRewardTrackCache(SeasonPointsSource::MatchPoints);
  UpdateChampionBadgeCache("ClubSlamEndMatch");
  // The match's own TourId stands for a court, as the report below shows, so the piggy bank goes
  // by the player's highest unlocked tour.
  UpdateCoinsPiggyBankCache(_services.Caches->PlayerCache->HighestUnlockedTour().TourId, "ClubSlamMatch");
  UpdateVictoryBag();
  UpdatePlayerMuAndSigma();
  _services.Analytics->RefreshedClubSlam();
  const ClubSlamCourt court = ClubSlamCourtExtensions::GetCourtFromTourId(_services.Match->TourId);
  ReportFinished(message, [&](const analytics::FinishedMatch& match, bool hasWon) {
    if (hasWon)
      _services.Analytics->ClubSlamWonMatch(court, match);
    else
      _services.Analytics->ClubSlamLostMatch(court, match);
  });
}

// Leaves out the bag, which the derived handlers add with TakeBagOf because each names its own
// tutorial.
void MatchRewardHandler::ApplyResult(const match::MatchEndedMessage&) {
  UpdatePlayerCurrency();
  UpdateInventoryCache("EndMatch");
  UpdateOneTimeOfferCache();
  UpdateShopCache();
  UpdateBoosterInventoryCache("EndMatch");
  UpdatePlayerMuAndSigma();
  UpdatePlayerTourProgress();
}

void MatchRewardHandler::TakeBagOf(Tutorials tutorial) const {
  const match::EndMatchPrize& bag = playerResult.Prize;
  // Tests the prize and not the win, so a lost guided match can still give its bag. Without this
  // check an empty prize would be put into a slot and reported.
  if (bag.IsEmpty()) return;
  _services.Caches->BagCache->AddBagAtIndex(bag.BagSlot, bag.BagType, bag.TourId,
                                            TutorialExtensions::GetTutorialId(tutorial));
  _services.Analytics->TutorialNewBag(bag.BagType, bag.TourId);
}

void OnboardShortMatchRewardHandler::ApplyResult(const match::MatchEndedMessage& message) {
  UpdatePlayerCurrency();  // first, because the events tell the new balance
  _services.Analytics->TutorialWinScreen();
  _services.Analytics->CoinsVariation(playerResult.SoftCurrencyDelta, HasWon() ? "MatchWon" : "MatchLost");
  MatchRewardHandler::ApplyResult(message);
  TakeBagOf(Tutorials::V2GameplayStartupTutorial);
}

void OnboardFullMatchRewardHandler::ApplyResult(const match::MatchEndedMessage& message) {
  UpdatePlayerCurrency();
  // Either event gets the loser's score: a win by 7 to 4 sends 4, a loss by 5 to 7 sends 5.
  if (HasWon())
    _services.Analytics->TutorialWonMatch(opponentResult.Score, playerResult.SoftCurrencyDelta);
  else
    _services.Analytics->TutorialLostMatch(playerResult.Score, playerResult.SoftCurrencyDelta);
  MatchRewardHandler::ApplyResult(message);
  TakeBagOf(Tutorials::V2GameplayMatchTutorial);
}

}  // namespace metagame
