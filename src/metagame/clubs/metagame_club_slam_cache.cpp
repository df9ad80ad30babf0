#include "metagame/clubs/metagame_club_slam_cache.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"

namespace metagame {
namespace {

constexpr std::string_view kSeenHubBadge = "EndOfClubSlamHubBadge",
                           kSeenDoubleSpTutorial = "DoubleSPConfirmationPopupViewingCounter",
                           kDateFormat = "MM/dd/yyyy HH:mm:ss";

struct Playability {
  core::DateTime cooldownUntil;
  json::Value courts, decks;
  bool doubleSPBoosterForbidden = false;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::Playability, {"cooldownUntil", &R::cooldownUntil}, {"courts", &R::courts, json::Optional},
       {"decks", &R::decks, json::Optional},
       {"doubleSPBoosterForbidden", &R::doubleSPBoosterForbidden, json::Optional})

namespace metagame {

void MetagameClubSlamCache::UpdateCache(const json::Value& data) {
  if (data.IsNull()) return;
  const json::Value& information = data.At("cycleInformation");
  const std::string division = information.At("division").Text();
  ClubSlamCycle cycle = ClubSlamCycle::Read(information);
  auto previousCycle = ClubSlamPreviousCycle::Read(information["previousCycle"]);
  std::optional<LineupStates> states;
  if (const json::Value& playable = data["playabilityInformation"]; playable.IsObject()) {
    const auto today = json::Read<Playability>(playable, json::Complete, "club slam's courts");
    const int64_t cooldownUntil = today.cooldownUntil.ToUtc().UnixSeconds();
    auto courts = ClubSlamCourtData::ReadAll(today.courts, cooldownUntil);
    if (today.decks.IsArray()) states = ClubSlamLineup::ReadStates(today.decks);
    _courts = std::move(courts);
    _cooldownUntil = cooldownUntil;
    _isDoubleSpBoosterForbidden = today.doubleSPBoosterForbidden;
  }
  _division = division;
  _cycle = std::move(cycle);
  _previousCycle = std::move(previousCycle);
  _expirationTime =
      _clock->Now() +
      std::chrono::duration_cast<std::chrono::seconds>(_metagameClubSlamConfig->CycleRefreshTime).count();
  if (states) DecksStateUpdated.Raise(*states);
  NotifyObservers();
}

void MetagameClubSlamCache::WriteDefaults() {
  _division.clear();
  _cycle = {};
  _expirationTime = 0;
}

ClubSlamStatus MetagameClubSlamCache::Status() const { return _cycle.Status(_clock->Now()); }

bool MetagameClubSlamCache::Expired() const {
  return _expirationTime >= 1 && _expirationTime < _clock->Now();
}

bool MetagameClubSlamCache::AnyCourtAvailableForMatches() const {
  return Status() == ClubSlamStatus::Running && std::ranges::any_of(_courts, [&](const auto& court) {
           return court.second.CourtState(_clock->Now()) != ClubSlamCourtState::Unavailable;
         });
}

bool MetagameClubSlamCache::ShouldShowNewClubSlamCycleBadge() const {
  return Status() == ClubSlamStatus::Running && !_lifetimeEvents->HasSeen(_cycle.BadgeEventIdentifier());
}

bool MetagameClubSlamCache::ShouldShowDailyClubSlamHubBadge() const {
  if (!AnyCourtAvailableForMatches()) return false;
  const auto seenUntil =
      core::DateTime::ParseExact(_lifetimeEvents->GetStringData(kSeenHubBadge), kDateFormat);
  return !seenUntil || _clock->Now() > seenUntil->UnixSeconds();
}

void MetagameClubSlamCache::MarkDailyClubSlamHubBadgeAsSeen() {
  constexpr int64_t day = 86'400;
  const int64_t midnight = (_clock->Now() / day + 1) * day;  // `_cooldownUntil` may still be yesterday's
  _lifetimeEvents->SetStringData(
      kSeenHubBadge, core::DateTime::FromUnixSeconds(std::max(_cooldownUntil, midnight)).Format(kDateFormat));
}

bool MetagameClubSlamCache::ShouldSeeDoubleSPTutorial() const {
  return _lifetimeEvents->GetLongData(kSeenDoubleSpTutorial) < 2;
}

void MetagameClubSlamCache::MarkSeenDoubleSPTutorial() {
  _lifetimeEvents->IncrementLongData(kSeenDoubleSpTutorial);
}

void MetagameClubSlamCache::MarkPreviousCycleAsSeen() {
  if (_previousCycle) _lifetimeEvents->MarkSeen(_previousCycle->EventIdentifier());
}

}  // namespace metagame
