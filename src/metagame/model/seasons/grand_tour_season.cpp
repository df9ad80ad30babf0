/*
 * Takes a snapshot of the player's season from the progression status and answers questions about
 * its end and its number. The status is copied once, so later changes to it don't show here; only
 * the remaining time is worked out anew on each call, from the clock.
 */
#include "metagame/model/seasons/grand_tour_season.h"

#include "engine/core/error.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"

namespace metagame {

PlayerGrandTourSeason::PlayerGrandTourSeason(std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents,
                                             const TrophyRoadPlayerProgressionStatus& status,
                                             std::optional<RewardList> claimedMarkers,
                                             std::shared_ptr<const foundation::IClock> clock)
    : GrandTourSeasonAssets(status.grandTourCustomization),
      Ranking(status.ranking),
      Trophies(status.trophies),
      MinTrophiesToReset(status.minTrophiesToReset),
      IsGrandTourSeparate(status.separateGrandTour),
      ClaimedMarkers(std::move(claimedMarkers)),
      StarChampionChangeCount(status.starChampionChangeCount),
      StarChampionChangeLimit(status.starChampionChangeLimit),
      _lifetimeEvents(std::move(lifetimeEvents)),
      _clock(std::move(clock)),
      _endTime(foundation::ParseStringDateWithMillis(status.endTime).UnixSeconds()) {
  // Completes the bundle name in this object's own copy of the assets. "cup" becomes
  // "cup.unity3d", and a name that already has the ending is kept, so it is never doubled.
  constexpr std::string_view kind = ".unity3d";
  if (GrandTourSeasonAssets && !GrandTourSeasonAssets->assetBundleName.ends_with(kind))
    GrandTourSeasonAssets->assetBundleName += kind;
}

// With an end at 1000 and a clock at 1060 the result is -60; it is not clamped to 0.
int64_t PlayerGrandTourSeason::RemainingSeasonTime() const { return _endTime - _clock->Now(); }

std::string PlayerGrandTourSeason::EventIdentifier(std::string_view eventName) const {
  // The number keeps the seasons apart: for season 7 the key ends in "_7", so a flag set in season
  // 6 does not count. Without assets there is no number to use.
  if (!GrandTourSeasonAssets) throw core::InvalidOperation("the season of the grand tour has no number");
  return std::string(eventName) + "_" + std::to_string(GrandTourSeasonAssets->seasonNumber);
}

}  // namespace metagame
