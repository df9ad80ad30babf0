/*
 * Holds the values of one season for reading and remembers which of its notices the player has
 * seen. The public seen methods each pair a fixed event name with HasSeen or MarkSeen, which add
 * the season's number and pass the key to the lifetime events. The flags themselves are not stored
 * in this object.
 */
#pragma once

#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/seasons/trophy_road.h"

namespace foundation {
class IClock;
}

namespace metagame {

// A season of the grand tour and the player's standing in it.
class PlayerGrandTourSeason {
 public:
  // These are the first part of the stored keys. With a changed text, flags that were set under
  // the old key are no longer found.
  static constexpr std::string_view kSeenGrandTourSeasonEnd = "seen_grandtour_season_end",
                                    kSeenChangeStarChampionPopup = "seen_change_star_champion_popup";

  PlayerGrandTourSeason(std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents,
                        const TrophyRoadPlayerProgressionStatus& status,
                        std::optional<RewardList> claimedMarkers,
                        std::shared_ptr<const foundation::IClock> clock);

  // Has the same name as its type, so the type must be qualified here. If it is empty, the seen
  // methods below throw.
  std::optional<metagame::GrandTourSeasonAssets> GrandTourSeasonAssets;
  int32_t Ranking = 0, Trophies = 0, MinTrophiesToReset = 0;
  bool IsGrandTourSeparate = false;
  // No value and an empty list are different states; check for a value before reading.
  std::optional<RewardList> ClaimedMarkers;
  int32_t StarChampionChangeCount = 0, StarChampionChangeLimit = 0;

  int64_t RemainingSeasonTime() const;  // seconds, negative after the end

  // Remembered for each season. These throw if the season has no number.
  bool SeenGrandTourSeasonEnd() const { return HasSeen(kSeenGrandTourSeasonEnd); }
  void SetSeenGrandTourSeasonEnd(bool seen) { MarkSeen(kSeenGrandTourSeasonEnd, seen); }
  bool SeenChangeStarChampionPopup() const { return HasSeen(kSeenChangeStarChampionPopup); }
  void SetSeenChangeStarChampionPopup(bool seen) { MarkSeen(kSeenChangeStarChampionPopup, seen); }

 private:
  std::string EventIdentifier(std::string_view eventName) const;
  // Reading and marking must build the key in the same way, or a marked event would never be
  // reported as seen.
  bool HasSeen(std::string_view event) const { return _lifetimeEvents->HasSeen(EventIdentifier(event)); }
  void MarkSeen(std::string_view event, bool seen) {
    _lifetimeEvents->MarkSeen(EventIdentifier(event), seen);
  }

  // Used without a null check, like the clock, so the constructor needs both.
  std::shared_ptr<IMetagameLifetimeEvents> _lifetimeEvents;
  std::shared_ptr<const foundation::IClock> _clock;
  // Unix time in seconds, parsed once from the status. It must have the same unit as the clock's
  // Now().
  int64_t _endTime = 0;
};

}  // namespace metagame
