#pragma once

#include "engine/core/date_time.h"
#include "metagame/model/asset.h"
#include "metagame/model/seasons/reward_track.h"

namespace foundation {
class IClock;
}

namespace metagame {

class IMetagameLifetimeEvents;

// A season of the battle pass. Times are Unix seconds.
struct Season {
  std::string Id;
  int32_t Numeration = 0;
  core::DateTime StartDate, EndDate, TokenExpirationDate = core::DateTime::UnixEpoch;
  bool HasTokens = false;
  Asset CustomizationAsset;
  std::string NameKey, ButtonNameKeyOverride;
  int64_t ShowStartUntil = 0, ShowEndFrom = 0;  // when popups announce its start and its end
  std::string MinTourIdToShowPopups;

  static Season Read(const json::Value& data);

  int64_t StartTime() const { return StartDate.UnixSeconds(); }
  int64_t EndTime() const { return EndDate.UnixSeconds(); }
  int64_t TotalTime() const { return EndTime() - StartTime(); }
};

// A season and the player's progress in it.
class PlayerSeason {
 public:
  // Names for HasSeen and MarkSeen.
  static constexpr std::string_view kSeenSeasonStart = "seen_season_start",
                                    kSeenSeasonEnd = "seen_season_end",
                                    kSeenUnlockedMilestone = "seen_milestone_unlocked",
                                    kSeenUnlockedPremiumTrack = "seen_premium_track_unlocked";
  using HasUnlockedTour = std::function<bool(const std::string& tourId)>;

  // `suitableTour` returns the tour whose bags the player currently gets.
  PlayerSeason(const json::Value& data, std::shared_ptr<const foundation::IClock> clock,
               std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents,
               std::function<std::string()> suitableTour);

  metagame::Season Season;
  metagame::RewardsTrack RewardsTrack;

  const std::string& Id() const { return Season.Id; }
  int64_t RemainingTime() const;  // not below 0
  bool Started() const;
  bool Ended() const;
  bool Active() const { return Started() && !Ended(); }
  bool TokensExpired() const;  // also true if the season has none

  bool CanShowStartTransition() const;
  bool CanShowEndTransition() const;
  bool ShouldShowSeasonStart(const HasUnlockedTour& hasUnlockedTour) const;
  bool ShouldShowSeasonEnd(const HasUnlockedTour& hasUnlockedTour) const;

  bool HasSeen(std::string_view eventName) const;
  void MarkSeen(std::string_view eventName, bool seen = true);
  static std::string BuildEventIdentifier(std::string_view eventName, std::string_view eventId);

  RewardsTrack::Progress IncrementScore(int32_t amount, bool isPremium);  // only while the season is active
  void UnlockPremiumTrack();

 private:
  std::shared_ptr<const foundation::IClock> _clock;
  std::shared_ptr<IMetagameLifetimeEvents> _lifetimeEvents;
  std::function<std::string()> _suitableTour;
};

}  // namespace metagame
