/*
 * Carries the result of a finished match into the local caches and reports the changes to
 * analytics. HandleReward stores the results of both players, lets ApplyResult work with them, and
 * then notifies the observers of the inventory and the player. The update methods take their
 * numbers from the stored player result, so it must be set before they run. Where an event needs
 * amounts from before and after, the method reads the cache on both sides of its update, and that
 * order matters.
 */
#include "metagame/matches/match_handler_base.h"

#include "analytics/analytics_adapters.h"
#include "engine/core/preferences.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/events/champion_badge.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/one_time_offer_cache.h"

namespace metagame {

void MatchHandlerBase::HandleReward(const match::MatchEndedMessage& message) {
  const std::string& id = _services.Caches->PlayerCache->PublicId();
  playerResult = message.Result.at(id);
  // The first entry under another id counts as the opponent. If there is none, the opponent's
  // result is a default one, so it never keeps values from an earlier match.
  const auto opponent =
      std::ranges::find_if(message.Result, [&](const auto& result) { return result.first != id; });
  opponentResult = opponent == message.Result.end() ? match::EndMatchPlayerResult() : opponent->second;
  ApplyResult(message);
  // Comes after ApplyResult, so that these observers see the state with the whole result applied.
  _services.Caches->PlayerInventoryCache->NotifyObservers();
  _services.Caches->PlayerCache->NotifyObservers();
}

void MatchHandlerBase::UpdatePlayerMatchStats() const {
  MetagamePlayerCache& player = *_services.Caches->PlayerCache;
  // Whatever isn't a win counts as a loss; there is no third case.
  HasWon() ? player.IncreaseWins(1) : player.IncreaseLosses(1);
}

void MatchHandlerBase::UpdatePlayerCurrency() const {
  MetagamePlayerCache& player = *_services.Caches->PlayerCache;
  player.UpdateCurrencyRewards(playerResult.HardCurrency, playerResult.SoftCurrency);
  player.ClearReservedHardCurrency();
}

void MatchHandlerBase::UpdateInventoryCache(std::string_view location, std::optional<int32_t> deckId) const {
  PlayerInventoryCache& inventory = *_services.Caches->PlayerInventoryCache;
  for (const match::EndMatchConsumedItem& item : playerResult.ConsumedItems) {
    inventory.EquipItem(item.ItemId, deckId);
    inventory.UpdateItemAmount(item.ItemId, item.ItemAmount);
    _services.Analytics->ConsumedItem(item.ItemId, location);
  }
}

void MatchHandlerBase::UpdateBoosterInventoryCache(std::string_view location) const {
  // The result holds the amount consumed, hence the minus sign: 2 consumed boosters change the
  // balance by -2. The event is sent only if the cache reports success.
  for (const match::EndMatchConsumedBoosters& booster : playerResult.Boosters)
    if (_services.Caches->PlayerBoosterInventoryCache->IncreaseBoosterAmount(booster.Id,
                                                                             -booster.AmountConsumed))
      _services.Analytics->ConsumeBooster(booster.Id, location);
}

void MatchHandlerBase::UpdateRewardTrackCache(SeasonPointsSource source) const {
  MetagameSeasonCache& season = *_services.Caches->SeasonCache;
  // Must be connected before the points are given, as the reports come from signals raised
  // meanwhile. The handler refers to this method's parameter, so the connection may not outlive
  // the call; it ends with the scope.
  const core::Connection reports =
      season.IncrementedScore.Add([&](const PlayerSeason&, const RewardsTrack::Progress& progress) {
        _services.Analytics->BattlePassProgress(source, progress.PreviousScore, progress.Amount,
                                                progress.Score, progress.UnlockedMilestone);
      });
  season.GiveMatchPoints(playerResult.Score);
}

void MatchHandlerBase::UpdateChampionBadgeCache(std::string_view location) const {
  MetagameChampionBadgeCache& cache = *_services.Caches->ChampionBadgeCache;
  // Copied before the update, because the cache's current badge holds the new amount afterwards.
  const int32_t gemsBefore = cache.Current().HardCurrency;
  cache.UpdateAfterMatch(playerResult.Score);
  const ChampionBadge* badge = cache.CurrentBadge();
  // Without a badge there is nothing to report, though the cache has already received the score.
  if (!badge) return;
  const float multiplier =
      cache.Instances().GetActiveEventCustomization(_services.Clock->Now()).HardCurrencyPerPointMultiplier;
  // What the score is worth by the formula, with fractions cut off: a multiplier of 1.5, a score
  // of 3 and 5 gems per point give 22.5, so 22. It is reported next to the real gain, gemsAfter -
  // gemsBefore, which may differ.
  const int32_t intended =
      core::TruncToInt32(multiplier * static_cast<float>(playerResult.Score * badge->HardCurrencyPerPoint));
  const int32_t gemsAfter = cache.Current().HardCurrency;
  // Runs before the gem events, so a badge that was just unlocked is reported before the gems it
  // received.
  CheckChampionBadgeReceived(location);
  const analytics::ChampionBadge reported{cache.Current().Level, cache.Group(), cache.Current().TourId};
  _services.Analytics->ChampionBadgeGemsReceived(reported, gemsBefore, gemsAfter, intended,
                                                 gemsAfter - gemsBefore, location);
  // True only for the match that crosses the threshold. With a minimum of 50, going from 40 to 50
  // reports it, and going from 50 to 60 doesn't report it again.
  if (gemsBefore < badge->MinHardCurrency && badge->MinHardCurrency <= gemsAfter)
    _services.Analytics->ChampionBadgeHalfMilestoneReached(reported, location);
  if (cache.JustBecameFull()) _services.Analytics->ChampionBadgeFilled(reported, location);
}

// Stores a new badge for the home screen, which announces it.
void MatchHandlerBase::CheckChampionBadgeReceived(std::string_view location) const {
  const MetagameChampionBadgeCache& cache = *_services.Caches->ChampionBadgeCache;
  if (!cache.HasJustUnlocked()) return;
  const PlayerChampionBadge& badge = cache.Current();
  // The home screen finds the badge by these keys, so they can't be renamed here alone.
  core::Preferences::SetInt("ChampionBadgeHasBadge", 1);
  core::Preferences::SetInt("ChampionBadgeLevel", badge.Level);
  core::Preferences::SetInt("ChampionBadgeRefuseCount", badge.RefuseCount);
  core::Preferences::Save();
  _services.Analytics->ChampionBadgeReceived({badge.Level, cache.Group(), badge.TourId}, location);
}

void MatchHandlerBase::UpdateCoinsPiggyBankCache(std::string_view tourId, std::string_view location) const {
  CoinsPiggyBankCache& bank = *_services.Caches->CoinsPiggyBankCache;
  if (!bank.Value()) return bank.Get().Forget();  // the answer already contains this match's coins
  if (!bank.IsAvailable()) return;
  // Copied because the update may overwrite this field; the event carries its old and its new
  // value.
  const int32_t before = bank.Value()->CoinsEarnedOnLastPlayedMatch;
  bank.UpdateAfterMatch(tourId, playerResult.Score);
  _services.Analytics->CoinsPiggyBankCurrencyReceived(
      tourId, before, bank.Value()->CoinsEarnedOnLastPlayedMatch,
      _services.Configs->CoinsPiggyBankConfig->FillingRatioMultiplier, location);
}

void MatchHandlerBase::UpdateVictoryBag() const {
  // A match without points leaves the bag alone and sends no event.
  if (playerResult.Score < 1) return;
  const MetagameVictoryBag* bag = _services.Caches->BagCache->IncrementPoints(playerResult.Score);
  if (!bag) return;
  // The event gets the points still missing, not those collected: with 100 to unlock and 70 in the
  // bag, it says 30.
  _services.Analytics->IncrementVictoryBag(
      _services.Configs->TourConfig->GetTourById(bag->TourId).TourNumber,
      _services.Configs->BagsConfig->GetVictoryBagConfig().PointsToUnlock - bag->Points);
}

void MatchHandlerBase::UpdateBagCache() const {
  // Has to come before the test for an empty prize. Otherwise a lost match without a bag would be
  // reported as full slots.
  if (!HasWon()) return;
  const match::EndMatchPrize& bag = playerResult.Prize;
  if (bag.IsEmpty()) return _services.Analytics->BagSlotsAreFull();
  // The slot comes with the result and isn't chosen here, so the local bags keep the same
  // positions as the answer.
  _services.Caches->BagCache->AddBagAtIndex(bag.BagSlot, bag.BagType, bag.TourId);
  _services.Analytics->NewBag(bag.BagType, bag.TourId);
}

void MatchHandlerBase::UpdatePlayerMuAndSigma() const {
  _services.Caches->PlayerCache->UpdateMuAndSigma(static_cast<float>(playerResult.Mu),
                                                  static_cast<float>(playerResult.Sigma));
}

void MatchHandlerBase::UpdatePlayerTourProgress() const {
  const int32_t delta = playerResult.TrophiesDelta;
  // Gives the tour that these trophies unlocked, or null if there is no new one. The same delta
  // also goes to the character's trophies, while the total sent to analytics is the one from the
  // result.
  const TourConfig* unlocked = _services.Caches->PlayerCache->AddTrophiesAndGetNewTour(delta);
  _services.Caches->CharacterTrophyCache->AddTrophies(delta);
  _services.Analytics->TrophiesVariation(playerResult.Trophies, delta);
  if (unlocked)
    _services.Analytics->TourUnlocked(unlocked->TourNumber, unlocked->MinTrophies, playerResult.Trophies);
}

void MatchHandlerBase::UpdateOneTimeOfferCache() const {
  // An offer can be present and still be empty, so both tests are needed.
  if (playerResult.Offer && playerResult.Offer->HasOffer())
    _services.Caches->OneTimeOfferCache->AddOneTimeOffer(playerResult.TourId, *playerResult.Offer);
}

void MatchHandlerBase::UpdateShopCache() const {
  if (playerResult.ArenaOffer) _services.Caches->PlayerShopCache->AddArenaOffer(*playerResult.ArenaOffer);
}

void MatchHandlerBase::UpdateClubScore() const {
  MetagameClubCache& club = *_services.Caches->ClubCache;
  // The club's total is moved by this player's own change: 1200 trophies and a delta of 30 give
  // 1230. Trophies won by other members in the meantime aren't included.
  if (club.IsInAClub()) club.SetClubScore(club.Trophies() + playerResult.TrophiesDelta);
}

// The callback decides which event is sent, so a handler can report its kind of match differently
// while the match data is still assembled in one place.
void MatchHandlerBase::ReportFinished(const match::MatchEndedMessage& message, const Report& report) const {
  analytics::ReportFinishedMatch(*_services.Match, playerResult.PublicId, message, report);
}

void MatchHandlerBase::ReportFinished(const match::MatchEndedMessage& message) const {
  // Uses the outcome handed to the callback rather than HasWon(), so the event agrees with the
  // match data it carries.
  ReportFinished(message, [&](const analytics::FinishedMatch& match, bool hasWon) {
    hasWon ? _services.Analytics->WonMatch(match) : _services.Analytics->LostMatch(match);
  });
}

}  // namespace metagame
