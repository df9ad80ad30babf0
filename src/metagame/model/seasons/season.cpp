/*
 * Turns a season's JSON into a Season and answers, against an injected clock, which phase it is in
 * and which popups are due. Season::Read parses into SeasonDocument, a Season with its raw
 * metadata, and converts that metadata into plain fields once, so later queries just compare
 * times. PlayerSeason combines those times with the rewards track and the shared lifetime events,
 * which keep what was seen under a key of event name and season id.
 */
#include "metagame/model/seasons/season.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/model/player/lifetime_events.h"

namespace metagame {
namespace {

struct SeasonDocument : Season {
  struct Look {
    json::Value customization;
    std::string currentSeasonNameKey, buttonNameKeyOverride, minTourIdToShowPopups = "Tour3";
    float showStartWindow = 0.7f, showEndWindow = 0.25f;  // fractions of the season's length
  } metadata;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using metagame::SeasonDocument;

FIELDS(SeasonDocument::Look, {"customization", &R::customization, Optional},
       {"currentSeasonNameKey", &R::currentSeasonNameKey, Optional},
       {"buttonNameKeyOverride", &R::buttonNameKeyOverride, Optional},
       {"minTourIdToShowPopups", &R::minTourIdToShowPopups, Optional},
       {"showStartWindow", &R::showStartWindow, Optional}, {"showEndWindow", &R::showEndWindow, Optional})
FIELDS(SeasonDocument, {"id", &R::Id, Optional}, {"numeration", &R::Numeration, Optional},
       {"start", &R::StartDate}, {"end", &R::EndDate}, {"tokenExpiration", &R::TokenExpirationDate, Optional},
       {"hasTokens", &R::HasTokens, Optional}, {"metadata", &R::metadata, Optional})

namespace metagame {

Season Season::Read(const json::Value& data) {
  auto season = json::Read<SeasonDocument>(data, json::Complete, "season");
  SeasonDocument::Look& look = season.metadata;
  // Length of a window in whole seconds. For a season of 30 days (2,592,000 s), the default 0.7
  // gives 1,814,400 s, so start popups run for 21 days, and 0.25 gives 648,000 s, so end popups
  // begin 7.5 days before the end.
  const auto share = [&](float window) {
    return static_cast<int64_t>(window * static_cast<float>(season.TotalTime()));
  };
  season.CustomizationAsset = Asset::Read(look.customization);
  season.NameKey = std::move(look.currentSeasonNameKey);
  season.ButtonNameKeyOverride = std::move(look.buttonNameKeyOverride);
  season.MinTourIdToShowPopups = std::move(look.minTourIdToShowPopups);
  season.ShowStartUntil = season.StartTime() + share(look.showStartWindow);
  season.ShowEndFrom = season.EndTime() - share(look.showEndWindow);
  // Returning by the base type slices off the metadata, so whatever is needed from it must be in
  // Season's own fields by now.
  return season;
}

// Members initialize in the order the class declares them, so RewardsTrack gets suitableTour
// before the last initializer moves from it.
PlayerSeason::PlayerSeason(const json::Value& data, std::shared_ptr<const foundation::IClock> clock,
                           std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents,
                           std::function<std::string()> suitableTour)
    : Season(Season::Read(data.At("season"))),
      RewardsTrack(RewardsTrack::Read(data.At("rewardsTrack"), suitableTour)),
      _clock(std::move(clock)),
      _lifetimeEvents(std::move(lifetimeEvents)),
      _suitableTour(std::move(suitableTour)) {}

int64_t PlayerSeason::RemainingTime() const { return std::max<int64_t>(Season.EndTime() - _clock->Now(), 0); }
bool PlayerSeason::Started() const { return _clock->Now() >= Season.StartTime(); }
// The end second still belongs to the season: at exactly EndTime, RemainingTime is 0 but the
// season is active.
bool PlayerSeason::Ended() const { return _clock->Now() > Season.EndTime(); }

// Compares milliseconds, unlike the other checks, which use seconds. If HasTokens is set but the
// expiration is still UnixEpoch, the tokens count as expired.
bool PlayerSeason::TokensExpired() const {
  return !Season.HasTokens || Season.TokenExpirationDate.UnixMilliseconds() < _clock->NowInMilliseconds();
}

bool PlayerSeason::CanShowStartTransition() const {
  return Active() && _clock->Now() < Season.ShowStartUntil;
}
bool PlayerSeason::CanShowEndTransition() const { return Active() && _clock->Now() >= Season.ShowEndFrom; }

// The time window is tested first, so outside it neither the callback nor the lifetime events are
// asked.
bool PlayerSeason::ShouldShowSeasonStart(const HasUnlockedTour& hasUnlockedTour) const {
  return CanShowStartTransition() && hasUnlockedTour(Season.MinTourIdToShowPopups) &&
         !HasSeen(kSeenSeasonStart);
}
bool PlayerSeason::ShouldShowSeasonEnd(const HasUnlockedTour& hasUnlockedTour) const {
  return CanShowEndTransition() && hasUnlockedTour(Season.MinTourIdToShowPopups) && !HasSeen(kSeenSeasonEnd);
}

bool PlayerSeason::HasSeen(std::string_view eventName) const {
  return _lifetimeEvents->HasSeen(BuildEventIdentifier(eventName, Id()));
}
void PlayerSeason::MarkSeen(std::string_view eventName, bool seen) {
  _lifetimeEvents->MarkSeen(BuildEventIdentifier(eventName, Id()), seen);
}
// The id keeps seasons apart: "seen_season_start" and id "s7" give "seen_season_start_s7".
// Changing this format would orphan marks stored under the old keys.
std::string PlayerSeason::BuildEventIdentifier(std::string_view eventName, std::string_view eventId) {
  return std::string(eventName).append("_").append(eventId);
}

// Outside the season the score is dropped and an empty Progress returned. A newly unlocked
// milestone clears its seen mark, so that it counts as unseen again even if an earlier one was
// viewed.
RewardsTrack::Progress PlayerSeason::IncrementScore(int32_t amount, bool isPremium) {
  if (!Active()) return {};
  const auto progress = RewardsTrack.IncrementScore(amount, isPremium);
  if (progress.UnlockedMilestone) MarkSeen(kSeenUnlockedMilestone, false);
  return progress;
}

// Brings the premium track level with the free one, so milestones already unlocked there count on
// both.
void PlayerSeason::UnlockPremiumTrack() {
  RewardsTrack.PremiumTrack.LastUnlockedMilestoneIndex = RewardsTrack.FreeTrack.LastUnlockedMilestoneIndex;
  MarkSeen(kSeenUnlockedPremiumTrack, false);
}

}  // namespace metagame
