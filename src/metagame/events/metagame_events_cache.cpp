/*
 * Brings all events together: the list of running and coming events, and the caches that hold the
 * data of single kinds. A refresh loads the list first, then starts a separate request for each
 * enabled kind that needs data, and hands each answer to the cache of that kind. Sign-ups and
 * claims wait for the back end's consent before they change the player's money, prizes or caches.
 * Prizes are credited through a reward claimer that this class does not own.
 */
#include "metagame/events/metagame_events_cache.h"

#include "engine/core/log.h"
#include "metagame/events/blitz.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/gacha.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/rewards/listed_prizes.h"
#include "metagame/player/player.h"

namespace metagame {

using Events = std::vector<std::shared_ptr<EventItem>>;

// The caches are built from `_services`, not from the parameter, which has been moved from.
// Members are initialised in the order of their declaration, so `_services` must be declared
// before them. The enabled kinds are read here, not at each refresh.
MetagameEventsCache::MetagameEventsCache(Services services)
    : _services(std::move(services)),
      _enabledEventTypes(_services.configuration->RemoteConfiguration().GetEnabledEventTypes()),
      _bullseye(core::Make<MetagameBullseyeCache>(MetagameBullseyeCache::Services{
          _services.player, _services.seen, _services.events, _services.tours, _services.clock})),
      _tournament(core::Make<MetagameTournamentCache>(
          MetagameTournamentCache::Services{_services.configuration, _services.player, _services.seen,
                                            _services.clock, _services.events, _services.tours})),
      _gacha(core::Make<MetagameGachaCache>(MetagameGachaCache::Services{
          _services.player, _services.clock, _services.configuration, _services.seen})),
      _popABarrel(core::Make<MetagamePopABarrelCache>(_services.clock, _services.configuration)),
      _freeKick(core::Make<MetagameFreeKickCache>(_services.clock, _services.configuration,
                                                  _services.freeKickPass)),
      _bossMode(core::Make<MetagameBossModeCache>(_services.clock, _services.configuration)),
      _blitz(core::Make<MetagameBlitzCache>(_services.configuration)) {
  // Makes a change in one of the caches listed below count as a change of this cache, so observers
  // need to watch only one object. The registrations are kept in `_kindsChanged`, as the callbacks
  // use `this`.
  const auto relay = [this](const auto& cache) {
    _kindsChanged.push_back(
        cache->AddCacheObserverCallback([this](const auto&) { NotifyObservers(); }, true));
  };
  relay(_bullseye);
  relay(_tournament);
  relay(_gacha);
  relay(_popABarrel);
  relay(_freeKick);
  relay(_blitz);
}

// Which events there are

Events MetagameEventsCache::AllOnGoing() const {
  Events events;
  if (!_list) return events;
  std::ranges::copy_if(_list->Ongoing, std::back_inserter(events), [this](const auto& event) {
    return !event->Removed() && EventTypeIsUnlocked(event->Type);
  });
  // An entry of the upcoming list that no longer reports itself as upcoming counts as running. An
  // event can thus begin without a new list from the back end.
  std::ranges::copy_if(_list->Upcoming, std::back_inserter(events),
                       [](const auto& event) { return !event->Upcoming(); });
  return events;
}

Events MetagameEventsCache::AllUpcoming() const {
  Events events;
  if (!_list) return events;
  std::ranges::copy_if(_list->Upcoming, std::back_inserter(events), [this](const auto& event) {
    // An academy is not announced in advance, even if its cache says that it is available.
    return event->Upcoming() && event->Type != MetagameEventType::Gacha && EventTypeIsUnlocked(event->Type);
  });
  return events;
}

const TourConfig& MetagameEventsCache::MinEventTour() const {
  // std::min returns one of its arguments by reference, so both functions must return references
  // to tours that outlive this call.
  return std::min(_bullseye->MinBullseyeTour(), _tournament->MinTournamentTour());
}
bool MetagameEventsCache::UnlockedEvents() const {
  // One kind of event is enough: if bullseye starts at the second tour and tournaments at the
  // fourth, events are unlocked from the second.
  return _services.player->HighestUnlockedTour() >= MinEventTour();
}
bool MetagameEventsCache::EventTypeIsUnlocked(MetagameEventType type) const {
  return type != MetagameEventType::Gacha || _gacha->IsAvailable();
}

// Updates from the back end

void MetagameEventsCache::Update(std::shared_ptr<metagame::EventsList> eventsList) {
  // Each new list gets a new token, even if its content is the same as before. Observers are not
  // notified here; RefreshEvents does that after the update.
  _refreshToken = foundation::UniqueId::Generate();
  _list = std::move(eventsList);
  _bossMode->UpdateActiveEvent(_list->ActiveBossModeEvent());
}
void MetagameEventsCache::UpdateEventsList(const json::Value& data) {
  Update(std::make_shared<metagame::EventsList>(data, _services.clock));
}

void MetagameEventsCache::UpdateEventOfType(MetagameEventType type, const json::Value& data) {
  // The raw answer is also kept with the list, if there is one. The cache of the kind is updated
  // even without a list.
  if (_list) _list->EventDataMap[type] = data;
  // Kinds with data return from here, so only the others get to the exception. Without a default
  // case, the compiler can warn when a new kind is not handled.
  switch (type) {
    case MetagameEventType::Tournament: return _tournament->UpdateCache(data);
    case MetagameEventType::Bullseye: return _bullseye->UpdateCache(data);
    case MetagameEventType::Gacha: return _gacha->UpdateCache(data);
    case MetagameEventType::PopABarrel: return _popABarrel->UpdateCache(data);
    case MetagameEventType::FreeKick: return _freeKick->UpdateCache(data);
    case MetagameEventType::BossMode: return _bossMode->UpdateCache(data);
    case MetagameEventType::Undefined:
    case MetagameEventType::Blitz:
    case MetagameEventType::Football: break;
  }
  throw core::Argument("the back end has nothing to say of this kind of event");
}

core::Task<> MetagameEventsCache::RefreshEvents(EventUpdated eventUpdated) {
  _refreshing = true;
  const auto request = _client->GetVisibleEvents(_services.player->GetPlayer().AccessToken());
  co_await request.Ended();
  // Cleared before the result is checked, so a failed request does not leave the cache marked as
  // refreshing. The old list then stays, and nobody is notified.
  _refreshing = false;
  if (!request.HasSucceeded()) co_return;
  UpdateEventsList(request.Get());
  NotifyObservers();
  // Needs the new list, which decides what data is worth loading. The requests are not awaited:
  // this task ends before their answers come, and `eventUpdated` is called for each kind that
  // arrives.
  for (const MetagameEventType type : _enabledEventTypes)
    if (MetagameEventsClient::ShouldUpdateEventOfType(type, *_list))
      RefreshEventOfType(type, eventUpdated).Forget();
}

core::Task<> MetagameEventsCache::RefreshEventOfType(MetagameEventType type, EventUpdated eventUpdated) {
  const auto request = _client->GetEventOfType(type, _services.player->GetPlayer().AccessToken());
  // A failed request throws here, so the cache keeps its data and the callback is not called. On
  // success the cache is updated first, so the callback can read the new data.
  UpdateEventOfType(type, co_await request);
  if (eventUpdated) eventUpdated(type);
}

void MetagameEventsCache::SubscribeToPromotion() {
  // The callback holds the bullseye cache itself instead of `this`, so it does not depend on the
  // life of this object.
  _client->SubscribeToBullseye(
      [bullseye = _bullseye](const json::Value& data) { bullseye->UpdateCache(data); });
  RefreshAfterQualification().Forget();
}
core::Task<> MetagameEventsCache::RefreshAfterQualification() {
  // Waits for one set of results and refreshes once; it does not wait again for later ones.
  co_await _client->Tournaments.NextQualificationResults();
  const EventUpdated nobody;
  co_await RefreshEvents(nobody);
}

// Tournaments

core::Task<TournamentSignUp> MetagameEventsCache::SignUpToTournament(
    const TournamentLeague& league, bool forceGems, const PlayerTournamentMetadata& metadata) {
  const int32_t cost = league.EntryCost;  // copied, as the answer replaces the leagues
  const auto next = _tournament->NextTournament();
  const auto request = _client->Tournaments.SignUp(league.Type, forceGems, metadata);
  co_await request.Ended();
  if (!request.HasSucceeded()) co_return TournamentSignUp();
  // Without a next tournament the price counts as soft currency.
  const bool costsGems = next && next->TournamentPaymentType == MatchPaymentMethod::HardCurrency;
  BuyInfo price;
  (costsGems ? price.HardCurrency : price.SoftCurrency) = cost;
  // Paid only after the back end has accepted. `forceGems` is passed on just for a price in soft
  // currency: a cost of 500 in soft currency keeps the flag, while 500 in hard currency sets it to
  // false.
  const Payment paid = _services.pay(price, !costsGems && forceGems);
  _tournament->UpdateCache(request.Get());
  // Reports the amounts that `pay` returned, not `cost`, as the payment may be made in another
  // currency.
  co_return TournamentSignUp{true, paid.SoftCurrency, paid.HardCurrency};
}

core::Task<bool> MetagameEventsCache::RefreshTournamentAsync(const std::string& bracketId) {
  const auto tournament = _tournament->SignedTournament();
  if (!tournament) co_return false;
  const auto request = _client->Tournaments.RefreshAsync(bracketId, tournament->Id());
  co_await request.Ended();
  // False can mean a failed request as well as a bracket that did not accept the update.
  co_return request.HasSucceeded() && tournament->UpdateBracket(request.Get());
}

core::Task<> MetagameEventsCache::UpdateTournament() {
  return RefreshEventOfType(MetagameEventType::Tournament, {});
}

core::Task<> MetagameEventsCache::ExpireTournamentTryAgain() {
  co_await _client->Tournaments.ExpireTournamentTryAgain();
  // Comes after the wait, so a failed request leaves the second try open locally.
  _tournament->ExpireTryAgain();
}

// Prizes

void MetagameEventsCache::Collect(const MetagameBagPrize& prize) const {
  // The claimer is held weakly. If it is gone, the prize is not credited here, but the caller
  // still gets it.
  if (const auto rewards = _rewards.lock()) rewards->ClaimReward(PackOf(prize));
}

void MetagameEventsCache::Collect(const RewardList& prizes) const {
  if (const auto rewards = _rewards.lock()) rewards->ClaimRewards(prizes);
}

core::Task<TournamentPrize> MetagameEventsCache::ClaimTournamentRewards() {
  const auto tournament = _tournament->SignedTournament();
  if (!tournament) throw core::InvalidOperation("the player has signed up for no tournament");
  const TournamentBracket* const unclaimed = tournament->GetLastUnclaimedBracket();
  // Looks up the shared pointer that belongs to the raw one, so the bracket stays alive during the
  // request and can be returned with the prize. If no bracket is unclaimed, the request is sent
  // with the round None.
  const auto bracket =
      std::ranges::find(tournament->Brackets, unclaimed, [](const auto& bracket) { return bracket.get(); });
  TournamentPrize claimed;
  if (bracket != tournament->Brackets.end()) claimed.Bracket = *bracket;
  const TournamentRoundType round =
      claimed.Bracket ? claimed.Bracket->Round.RoundType : TournamentRoundType::None;
  const auto read = [bracket = claimed.Bracket](const json::Value& answer) {
    // Marked before the prize is read, so the bracket counts as claimed even if reading fails: the
    // back end has already granted the reward.
    if (bracket) bracket->ClaimedReward();
    return MetagameBagPrize::Read(answer);
  };
  claimed.Prize = co_await net::ReadAnswer(_client->ClaimTournamentRewards(tournament->Id(), round), read);
  Collect(claimed.Prize);
  co_return claimed;
}

core::Task<MetagameBagPrize> MetagameEventsCache::BullseyeClaimReward(int32_t gameMode, int32_t rewardIndex) {
  // One answer carries both the new bullseye state and the prize, so it is read twice.
  const auto read = [bullseye = _bullseye](const json::Value& answer) {
    bullseye->UpdateCache(answer);
    return MetagameBagPrize::Read(answer);
  };
  const MetagameBagPrize prize =
      co_await net::ReadAnswer(_client->BullseyeClaimReward(gameMode, rewardIndex), read);
  Collect(prize);
  co_return prize;
}

core::Task<MinigamePrize> MetagameEventsCache::MiniGameClaimReward() {
  const auto read = [bullseye = _bullseye](const json::Value& answer) {
    bullseye->UpdateCache(answer);
    // Anything but a plain true, such as a missing field, counts as no pending rewards.
    return MinigamePrize{MetagameBagPrize::Read(answer), json::ToText(answer["rewardBagType"]),
                         answer["hasPendingRewards"] == json::Value(true)};
  };
  const MinigamePrize claimed = co_await net::ReadAnswer(_client->MiniGameClaimReward(), read);
  Collect(claimed.Prize);
  co_return claimed;
}

core::Task<MinigameFinishedMatch> MetagameEventsCache::MiniGameFinish(const json::Value& report) {
  const MinigameFinishedMatch finished = co_await _client->MiniGameFinish(report);
  // The match rewards come with the answer to the report, so they need no separate claim.
  Collect(finished.GetMatchRewardsList());
  co_return finished;
}

core::Task<RewardList> MetagameEventsCache::PopABarrelClaimMilestone(int32_t milestoneXP) {
  // The token kind also serves as the minigame type in the request.
  const RewardList prizes =
      co_await _client->MiniGameClaimMilestoneRewards(_popABarrel->TokenKind(), milestoneXP);
  // Reached only if the claim succeeded; after a failure the milestone remains open to claim.
  _popABarrel->UpdateClaimedMilestoneRewards(milestoneXP);
  Collect(prizes);
  co_return prizes;
}

core::Task<BullseyeMatchInfo> MetagameEventsCache::MiniGameContinue(int32_t extraRounds) {
  // The callback brings the bullseye cache up to date from the back end's answer, apart from the
  // match info that the task returns to the caller.
  return _client->MiniGameContinue(
      extraRounds, [bullseye = _bullseye](const json::Value& answer) { bullseye->UpdateCache(answer); });
}

}  // namespace metagame
