/*
 * Keeps the next tournament and the one signed up for, works out which notices are due, and sends
 * tournament requests. UpdateCache replaces both tournaments; the ShouldShow methods then combine
 * their state with the keys of notices already seen, and the Seen methods store those keys and
 * raise SeenTransition. Being signed up takes precedence, as the teaser and the registration are
 * only offered without a signed tournament. The client at the end is independent of the cache: it
 * returns raw answers and leaves it to its callers to apply them.
 */
#include "metagame/events/tournament_cache.h"

#include "metagame/model/matches/metagame_tour_configs.h"
#include "net/metagame/request_options.h"

namespace metagame {

// Subscribing and unsubscribing must name the same route, hence the shared constant.
constexpr const char* kQualificationRoute = "tournament.roundQualification";

// Gives "teaser_t7" for "teaser" and the id "t7". The keys are remembered, so a changed format
// would show old notices again.
static std::string KeyOf(std::string_view what, const std::string& tournamentId) {
  return std::string(what) + "_" + tournamentId;
}

void MetagameTournamentCache::UpdateCache(const json::Value& data) {
  // Both tournaments are read into locals first, since assigning one before the other has been
  // read could leave a mix of old and new after an exception.
  std::shared_ptr<Tournament> next;
  std::shared_ptr<PlayerTournament> signedUp;
  if (const json::Value& tournament = data["nextTournament"]; !tournament.IsNull())
    next = std::make_shared<Tournament>(Tournament::Read(tournament, _services.clock, *_services.events));
  if (const json::Value& tournament = data["signedTournament"]; !tournament.IsNull())
    signedUp = std::make_shared<PlayerTournament>(tournament, _services.player->PublicId(), _services.clock,
                                                  *_services.events);
  // Has to happen before the old tournament is replaced below. The ids are compared so that a
  // different tournament doesn't take over its brackets.
  if (signedUp && _signedUp && signedUp->Id() == _signedUp->Id()) signedUp->KeepBrackets(*_signedUp);
  _next = std::move(next);
  _signedUp = std::move(signedUp);
  // Comes after both assignments, so observers see a matching pair.
  NotifyObservers();
}

// The signed tournament wins if both have this id. The cache owns the result, which an update may
// destroy, so don't keep the pointer.
const Tournament* MetagameTournamentCache::GetTournament(std::string_view id) const {
  if (_signedUp && _signedUp->Id() == id) return &_signedUp->Tournament;
  return _next && _next->Id == id ? _next.get() : nullptr;
}

const TourConfig& MetagameTournamentCache::MinTournamentTour() const {
  return _services.tours->GetTourById(_services.events->MinTournamentTourId);
}
bool MetagameTournamentCache::UnlockedTournaments() const {
  // The minimum tour itself is enough.
  return _services.player->HighestUnlockedTour() >= MinTournamentTour();
}

bool MetagameTournamentCache::ShouldShowTournamentHighlight() const {
  return CanPlay() || HasAvailableTournamentRegistration();
}
bool MetagameTournamentCache::ShouldShowMainMenuPlayButton() const {
  // The remote switch overrides the rest: when it is off, even an unclaimed reward doesn't bring
  // up the button.
  return _services.configuration->RemoteConfiguration().EnableMainMenuTournamentsPlayButton &&
         (ShouldShowTournamentHighlight() || HasPendingTransition());
}

// What players have seen

bool MetagameTournamentCache::HasSeen(std::string_view what, const std::string& tournamentId) const {
  return _services.seen->HasSeen(KeyOf(what, tournamentId));
}
void MetagameTournamentCache::MarkSeen(const std::string& key) {
  // Stored before the event is raised, so listeners that ask again find the notice already seen.
  _services.seen->MarkSeen(key);
  SeenTransition.Raise();
}

bool MetagameTournamentCache::ShouldShowTournamentTeaser() const {
  // IsNextIn also checks that there is a next tournament, so it must stay on the left of the
  // access to its id.
  return IsNextIn(TournamentState::Teaser) && !HasSeen("teaser", _next->Id);
}
bool MetagameTournamentCache::ShouldShowTournamentRegistration() const {
  return HasAvailableTournamentRegistration() && !HasSeen("signUp", _next->Id);
}
void MetagameTournamentCache::SeenTournament(std::string_view tournamentId) {
  // The id may come from a screen that still shows an earlier tournament, which mustn't use up the
  // notices of the current one.
  if (_next && _next->Id == tournamentId) UpdateTournamentSeenInfo();
}
void MetagameTournamentCache::UpdateTournamentSeenInfo() {
  // A tournament has one state at a time, so seeing the teaser doesn't use up the registration
  // notice, which becomes due later.
  if (ShouldShowTournamentTeaser()) MarkSeen(KeyOf("teaser", _next->Id));
  if (ShouldShowTournamentRegistration()) MarkSeen(KeyOf("signUp", _next->Id));
}

bool MetagameTournamentCache::ShouldShowTournamentDisqualificationTransition() const {
  // HasBrackets has to come first, as the other conditions read the signed tournament without
  // checking it.
  return HasBrackets() && _signedUp->State() == PlayerTournamentState::Disqualified &&
         !HasSeenDisqualification();
}
void MetagameTournamentCache::SeenTournamentDisqualificationTransition(std::string_view tournamentId) {
  if (_signedUp && _signedUp->Id() == tournamentId && ShouldShowTournamentDisqualificationTransition())
    MarkSeen(KeyOf("disqualification", _signedUp->Id()));
}

// Needs a signed tournament; callers check HasBrackets first. A round whose enum value is 2 gives
// the key "qualification_t7_2" for the id "t7", so renumbering the enum would change which rounds
// count as seen.
std::vector<std::string> MetagameTournamentCache::UnseenQualifications() const {
  std::vector<std::string> keys;
  for (const auto& bracket : _signedUp->Brackets) {
    const TournamentRoundType round = bracket->Round.RoundType;
    const std::string key =
        KeyOf("qualification", _signedUp->Id()) + "_" + std::to_string(static_cast<int32_t>(round));
    // The first stage is skipped because nobody has to qualify to be in it.
    if (round != TournamentRoundType::Qualification && !_services.seen->HasSeen(key)) keys.push_back(key);
  }
  return keys;
}
bool MetagameTournamentCache::ShouldShowTournamentQualificationTransition() const {
  // Once the player has seen the disqualification, news of rounds reached earlier is held back for
  // good.
  return HasBrackets() && _signedUp->LastBracket().Round.RoundType != TournamentRoundType::Qualification &&
         !UnseenQualifications().empty() && !HasSeenDisqualification();
}
void MetagameTournamentCache::SeenTournamentQualificationTransition(std::string_view tournamentId) {
  if (!_signedUp || _signedUp->Id() != tournamentId || !ShouldShowTournamentQualificationTransition()) return;
  // All the rounds are marked together, so a player who advanced twice since the last visit gets
  // one notice, and listeners one event.
  const auto keys = UnseenQualifications();
  _services.seen->MarkAllSeen(keys);
  SeenTransition.Raise();
}

bool MetagameTournamentCache::ShouldShowTournamentRewardsTransition() const {
  // No key is stored for this one: the notice stays due until the tournament no longer has an
  // unclaimed reward.
  return HasBrackets() && _signedUp->HasUnclaimedReward();
}
bool MetagameTournamentCache::HasPendingTransition() const {
  return ShouldShowTournamentDisqualificationTransition() || ShouldShowTournamentQualificationTransition() ||
         ShouldShowTournamentRewardsTransition();
}

// Another try

int32_t MetagameTournamentCache::CalculateNextTryAgainMatchCost(const TournamentBracket& bracket) const {
  // The result is 0 without a signed tournament, a league or a price for another try, so 0 alone
  // doesn't mean that a try is on offer.
  const TournamentLeague* league = _signedUp ? _signedUp->League() : nullptr;
  if (!league || !league->TryAgainCost) return 0;
  const auto& settings = _services.configuration->RemoteConfiguration().TournamentGroupConfiguration;
  // The remote setting picks the formula: one also depends on the matches played in the bracket,
  // the other only on those burned in the slot.
  return settings.ValuesByMatchSlotEnabled
             ? league->TryAgainCost->CalculateMatchCostByMatchSlot(bracket.MatchesPlayed,
                                                                   bracket.SlotBurnedMatches)
             : league->TryAgainCost->CalculateMatchCost(bracket.SlotBurnedMatches);
}
void MetagameTournamentCache::ExpireTryAgain() {
  // Changes just the local bracket. Telling the back end is a separate request in the client
  // below.
  if (HasBrackets()) _signedUp->LastBracket().TryAgainExpired = true;
}

// The client

MetagameTournamentClient::~MetagameTournamentClient() {
  // Without this, the subscription would outlast the client that asked for it.
  if (_isSubscribed) _queue->UnsubscribeFromPush(kQualificationRoute);
}

core::Task<json::Value> MetagameTournamentClient::SignUp(const std::string& league, bool forceGemsUsage,
                                                         const PlayerTournamentMetadata& metadata) const {
  return _queue->RequestAsync(
      "metagame.eventsHandler.tournamentSignUp",
      json::Object({{"league", league}, {"forceGems", forceGemsUsage}, {"metadata", metadata.Values}}),
      net::kClaim);
}

core::Task<json::Value> MetagameTournamentClient::RefreshAsync(const std::string& bracketId,
                                                               const std::string& tournamentId) const {
  json::Value parameters = json::Object({{"tournamentId", tournamentId}});
  // Without a bracket id the field is left out, not sent as empty text.
  if (!bracketId.empty()) parameters.Set("bracketId", bracketId);
  return _queue->RequestAsync("metagame.eventsHandler.getCurrentTournamentBracket", parameters,
                              net::kMayFail);
}

core::Task<> MetagameTournamentClient::ExpireTournamentTryAgain() const {
  return _queue
      ->RequestAsync("metagame.eventsHandler.expireTournamentTryAgain", json::Object(), net::kMayFail)
      .WithoutValue();
}

core::Task<> MetagameTournamentClient::NextQualificationResults() {
  // The exchange sets the flag and returns its old value, so the first call only subscribes and
  // later ones drop the previous subscription first. An answer doesn't reset the flag.
  if (std::exchange(_isSubscribed, true)) _queue->UnsubscribeFromPush(kQualificationRoute);
  return _queue->SubscribeToPush(kQualificationRoute).WithoutValue();
}

}  // namespace metagame
