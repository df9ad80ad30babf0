/*
 * Keeps the player's badge up to date from match to match and sends the requests that concern it.
 * UpdateCache takes the back end's state, and between such answers the methods for matches, claims
 * and refusals move the same _badge forward locally. Events are read from JSON into _instances,
 * where they set how fast a badge fills and hold off its last chance while one is active. The
 * client's claim waits for the back end before it touches the caches, while its refusal is entered
 * in the cache at once.
 */
#include "metagame/events/champion_badge.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "net/metagame/request_options.h"

using namespace metagame;

namespace {

struct BuyInfo {
  std::string productSku;
};
struct Spec {
  int32_t level = 0;
  BuyInfo buyInfo;
};
void ReadSpec(const json::Place& place, const json::Value& value, ChampionBadgeEventSpec& target) {
  Spec spec;
  json::ReadInto(place, value, spec);
  target = {spec.level, std::move(spec.buyInfo.productSku)};
}
json::Value WriteSpec(const ChampionBadgeEventSpec& spec) {
  return json::Object({{"level", spec.Level}, {"buyInfo", json::Object({{"productSku", spec.ProductSKU}})}});
}

// The JSON has dates where ChampionBadgeEventInstance has Unix seconds, so this type has the
// JSON's shape and ReadEvent and WriteEvent convert between the two.
struct Event {
  core::DateTime startTime, endTime;
  std::string eventType;
};
void ReadEvent(const json::Place& place, const json::Value& value, ChampionBadgeEventInstance& target) {
  Event event;
  json::ReadInto(place, value, event);
  target = {event.startTime.UnixSeconds(), event.endTime.UnixSeconds(), std::move(event.eventType)};
}
json::Value WriteEvent(const ChampionBadgeEventInstance& event) {
  return json::From(Event{core::DateTime::FromUnixSeconds(event.StartTime),
                          core::DateTime::FromUnixSeconds(event.EndTime), event.EventType});
}

}  // namespace

FIELDS(BuyInfo, {"productSku", &R::productSku, json::Optional})
FIELDS(Spec, {"level", &R::level, json::Optional}, {"buyInfo", &R::buyInfo})
JSON_TYPE(ChampionBadgeEventSpec, ReadSpec, WriteSpec)
FIELDS(Event, {"startTime", &R::startTime}, {"endTime", &R::endTime},
       {"eventType", &R::eventType, json::Optional})
JSON_TYPE(ChampionBadgeEventInstance, ReadEvent, WriteEvent)
FIELDS(ChampionBadgeEventCustomization,
       {"HardCurrencyPerPointMultiplier", &R::HardCurrencyPerPointMultiplier, json::Optional},
       {"tourSpecs", &R::TourSpecs, json::Optional})
FIELDS(ChampionBadgeInstances, {"eventTypes", &R::EventTypes}, {"events", &R::Events})

namespace metagame {

ChampionBadgeInstances ChampionBadgeInstances::Read(const json::Value& data) {
  return json::Read<ChampionBadgeInstances>(data.At("championBadgeInstances"), json::Complete,
                                            "champion badge events");
}

// If events overlap, the first in the list wins. The pointer leads into Events, so it must not be
// kept across UpdateInstancesCache, which replaces the list.
const ChampionBadgeEventInstance* ChampionBadgeInstances::GetActiveInstance(int64_t now) const {
  const auto active = std::ranges::find_if(Events, [&](const auto& event) { return event.IsActive(now); });
  return active == Events.end() ? nullptr : &*active;
}

// Returns a copy because the default for an unknown type is a temporary. Its multiplier of 1
// leaves the filling speed unchanged.
ChampionBadgeEventCustomization ChampionBadgeInstances::GetEventCustomization(
    std::string_view eventType) const {
  const auto found = EventTypes.find(eventType);
  return found == EventTypes.end() ? ChampionBadgeEventCustomization() : found->second;
}

ChampionBadgeEventCustomization ChampionBadgeInstances::GetActiveEventCustomization(int64_t now) const {
  const ChampionBadgeEventInstance* active = GetActiveInstance(now);
  return active ? GetEventCustomization(active->EventType) : ChampionBadgeEventCustomization();
}

void MetagameChampionBadgeCache::UpdateCache(const json::Value& data) {
  if (data.IsNull()) return;
  const json::Value state = data["championBadge"];
  if (state.IsObject()) {
    // Read into a local first, so that a throw here or in the check below leaves the old badge and
    // its flags as they were.
    PlayerChampionBadge read = PlayerChampionBadge::Read(state);
    read.Definition(*_services.config);  // throws if the tour has no badges
    _badge = std::move(read);
    _hasBadge = true;
    _isDismissed = _hasJustUnlocked = _justBecameFull = false;
    _pendingRefusals = 0;
  } else {
    _hasBadge = false;
    // With no badge, _isDismissed decides what the next match does: if set, UpdateAfterMatch stops
    // early, otherwise it begins a badge at level 0. It is set only if the config has a refusal
    // cap somewhere and badges are unlocked.
    _isDismissed = _services.config->HasAnyMaxRefuseCount() && IsUnlocked();
  }
  NotifyObservers();
}

void MetagameChampionBadgeCache::UpdateInstancesCache(const json::Value& data) {
  _instances = ChampionBadgeInstances::Read(data);
  NotifyObservers();
}

void MetagameChampionBadgeCache::UpdateAfterMatch(int32_t playerScore) {
  if (!IsUnlocked()) return;
  // Cleared before the check for dismissal, so that the flags don't still speak of an earlier
  // match.
  _hasJustUnlocked = _justBecameFull = false;
  if (_isDismissed) return;
  if (!_hasBadge) {
    BeginLevel(0);
    _hasBadge = _hasJustUnlocked = true;
  } else if (_badge.UsedLastChance) {
    BeginLevel(_badge.Level);  // a badge that the player has refused starts again empty
  }
  // One reading of the clock serves both the event's multiplier and Fill, so the two can't
  // disagree at the edge of an event.
  const int64_t now = _services.clock->Now();
  const float multiplier = _instances.GetActiveEventCustomization(now).HardCurrencyPerPointMultiplier;
  if (!_badge.Fill(*_services.config, playerScore, multiplier, now)) return;
  // _hasBadge is true on each path to this line, so CurrentBadge isn't null.
  _justBecameFull = _badge.HardCurrency == CurrentBadge()->MaxHardCurrency;
  // The player may have seen an earlier badge of the same level full.
  if (_justBecameFull) _services.seen->MarkSeen(FullBadgeKey(), false);
  NotifyObservers();
}

// Leaves _hasBadge to the callers. It has to run before Fill, since it starts the badge over and
// clears _justBecameFull.
void MetagameChampionBadgeCache::BeginLevel(int32_t level) {
  _badge.BeginLevel(*_services.config, level, _services.player->HighestUnlockedTour().TourId);
  _justBecameFull = false;
}

// Goes one level up, for example from 2 to 3, and forgets both counts of refusals, so that
// IsNewLevel holds and the cap is counted afresh.
void MetagameChampionBadgeCache::UpdateAfterClaim() {
  BeginLevel(_badge.Level + 1);
  _badge.RefuseCount = _pendingRefusals = 0;
  _hasBadge = true;
  _isDismissed = false;
  NotifyObservers();
}

void MetagameChampionBadgeCache::UpdateAfterLastChance() {
  // A repeated call finds the flag already set and returns, so one refusal isn't counted twice.
  // The flag also makes the next match start the badge over.
  if (std::exchange(_badge.UsedLastChance, true)) return;
  ++_pendingRefusals;
  NotifyObservers();
}

// Expects UpdateAfterLastChance to have run, since that is where the refusal is counted. Below the
// cap the player keeps the emptied badge; at the cap it goes, and matches bring no new one.
void MetagameChampionBadgeCache::ResetCacheAfterLastChance() {
  _badge.HardCurrency = 0;
  if (!ReachedRefuseCap()) return;
  _hasBadge = false;
  _isDismissed = true;
  NotifyObservers();
}

// Looks in the highest tour unlocked now, not in the current badge's tour, because BeginLevel will
// do the same after a claim.
const ChampionBadge& MetagameChampionBadgeCache::NextBadge() const {
  return PlayerChampionBadge::GetDefinition(*_services.config, _badge.Level + 1,
                                            _services.player->HighestUnlockedTour().TourId);
}

bool MetagameChampionBadgeCache::IsUnlocked() const {
  return _services.config->Enabled() &&
         _services.player->Profile().Wins >= _services.config->MinWinCountOnboarding;
}

// An ExpiresAt of 0 means that no deadline is running; without that check such a badge would count
// as long expired. The last second is exclusive: with 0 seconds left it has expired.
bool MetagameChampionBadgeCache::IsExpired() const { return _badge.ExpiresAt > 0 && SecondsToExpire() <= 0; }

bool MetagameChampionBadgeCache::ChampionBadgeInstanceActive() const {
  return _instances.HasActiveInstance(_services.clock->Now());
}

int64_t MetagameChampionBadgeCache::SecondsToExpire() const {
  return _badge.ExpiresAt - _services.clock->Now();
}

bool MetagameChampionBadgeCache::IsFirstLevel() const {
  return _hasBadge && _badge.Level == _services.config->ChampionBadgesPerTour().at(_badge.TourId).MinLevel();
}

// This and the next two methods split the unexpired badges between them. With a minimum of 50 and
// a maximum of 100, 49 gems can't be bought, 50 to 99 can, and 100 is full. _hasBadge is tested
// first because CurrentBadge is null without it.
bool MetagameChampionBadgeCache::CannotBuy() const {
  return _hasBadge && !IsExpired() && _badge.HardCurrency < CurrentBadge()->MinHardCurrency;
}
bool MetagameChampionBadgeCache::CanBuyAndIsFull() const {
  return _hasBadge && !IsExpired() && _badge.HardCurrency >= CurrentBadge()->MaxHardCurrency;
}
bool MetagameChampionBadgeCache::CanBuyWithoutBeingFull() const {
  return _hasBadge && !IsExpired() && !CannotBuy() && !CanBuyAndIsFull();
}

float MetagameChampionBadgeCache::Progression() const {
  if (!_hasBadge) return 0;
  // At least 1, to avoid dividing by zero. For example, 30 gems of 120 give 0.25.
  const int32_t full = std::max(CurrentBadge()->MaxHardCurrency, 1);
  return std::min(static_cast<float>(_badge.HardCurrency) / static_cast<float>(full), 1.f);
}

bool MetagameChampionBadgeCache::IsTutorialAvailable() const {
  return _hasBadge && !_services.tutorials->IsTutorialDone(Tutorials::ChampionBadgeTutorial);
}

// A cap of 0 means no limit. With a cap of 3, one refusal known to the back end and two pending
// ones reach it.
bool MetagameChampionBadgeCache::ReachedRefuseCap() const {
  const int32_t cap = _services.config->GetMaxRefuseCount(_badge.Level);
  return cap > 0 && _badge.RefuseCount + _pendingRefusals >= cap;
}

// The refusal count is part of the key, so a level that is filled again after a counted refusal
// has its own entry. Level 2 with one refusal gives "championBadgeFullPopupDisplayed_2_1".
std::string MetagameChampionBadgeCache::FullBadgeKey() const {
  return "championBadgeFullPopupDisplayed_" + std::to_string(_badge.Level) + "_" +
         std::to_string(_badge.RefuseCount);
}

bool MetagameChampionBadgeCache::ShouldShowChampionBadgePopup() const {
  return _services.config->Enabled() && _hasBadge &&
         ((IsLastChance() && !_badge.UsedLastChance) ||
          (_justBecameFull && !_services.seen->HasSeen(FullBadgeKey())));
}

core::Task<> MetagameChampionBadgeClient::UseLastChance() {
  const auto request = _queue->RequestAsync("metagame.championBadgeHandler.useLastChance", json::Object(),
                                            net::kRetryOrRestart);
  // Doesn't wait for the answer, so the popup for the last chance isn't due again in the meantime.
  _badge->UpdateAfterLastChance();
  return request.WithoutValue();
}

core::Task<bool> MetagameChampionBadgeClient::HasPendingChampionBadge() {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.championBadgeHandler.hasPendingChampionBadge"),
      [](const json::Value& answer) { return answer.At("hasPendingChampionBadge").Bool(); });
}

core::Task<> MetagameChampionBadgeClient::ClaimFreeChampionBadge() {
  // Copies of the pointers keep both caches alive if this client is destroyed while the request is
  // under way.
  const auto badge = _badge;
  const auto player = _player;
  // Read before the wait, because the badge may change during it and UpdateAfterClaim starts an
  // empty one.
  const int32_t gems = badge->Current().HardCurrency;
  co_await _queue->RequestAsync("metagame.championBadgeHandler.claimFreeChampionBadge", json::Object(),
                                net::kRetryOrRestart);
  player->AddHardCurrency(gems);
  badge->UpdateAfterClaim();
}

core::Task<> MetagameChampionBadgeClient::GetChampionBadgeInstances() {
  const auto badge = _badge;
  badge->UpdateInstancesCache(
      co_await _queue->RequestAsync("metagame.championBadgeHandler.getChampionBadgeInstances"));
}

}  // namespace metagame
