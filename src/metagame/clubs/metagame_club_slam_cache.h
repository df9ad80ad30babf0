#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/clubs/club_slam.h"
#include "metagame/model/clubs/club_competition_configs.h"
#include "metagame/model/player/lifetime_events.h"

namespace foundation {
class IClock;
}

namespace metagame {

// The state of the club slam, and where the player can play for the club today.
class MetagameClubSlamCache final : public MetagameCache<MetagameClubSlamCache> {
 public:
  using LineupStates = std::map<int32_t, ClubSlamLineupState>;

  MetagameClubSlamCache(std::shared_ptr<const foundation::IClock> clock,
                        std::shared_ptr<const MetagameClubSlamConfig> metagameClubSlamConfig,
                        std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents)
      : _clock(std::move(clock)),
        _metagameClubSlamConfig(std::move(metagameClubSlamConfig)),
        _lifetimeEvents(std::move(lifetimeEvents)) {}

  void UpdateCache(const json::Value& data);  // after an error nothing has changed
  void WriteDefaults();                       // for a player who has left the club

  const ClubSlamCycle& Cycle() const { return _cycle; }
  ClubSlamStatus Status() const;
  const std::optional<ClubSlamPreviousCycle>& PreviousCycle() const { return _previousCycle; }
  const ClubSlamDivisionInfo& CurrentDivision() const {
    return _metagameClubSlamConfig->GetDivisionInfo(_division);
  }
  int32_t MatchLevelCap() const { return CurrentDivision().levelCap; }
  bool Expired() const;  // whether it is time to ask the back end again

  const ClubSlamCourtData::Courts& CourtData() const { return _courts; }
  bool AnyCourtAvailableForMatches() const;
  int64_t CooldownUntil() const { return _cooldownUntil; }  // when all courts can be played again
  bool DoubleSPBoosterForbidden() const { return _isDoubleSpBoosterForbidden; }  // SP: slam points
  core::Event<const LineupStates&> DecksStateUpdated;

  // What players are shown only once.
  bool ShouldShowNewClubSlamCycleBadge() const;
  void MarkCurrentCycleBadgeAsSeen() { _lifetimeEvents->MarkSeen(_cycle.BadgeEventIdentifier()); }
  bool ShouldShowDailyClubSlamHubBadge() const;
  void MarkDailyClubSlamHubBadgeAsSeen();  // until the courts open again
  bool ShouldSeeDoubleSPTutorial() const;
  void MarkSeenDoubleSPTutorial();
  void MarkPreviousCycleAsSeen();

 private:
  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<const MetagameClubSlamConfig> _metagameClubSlamConfig;
  const std::shared_ptr<IMetagameLifetimeEvents> _lifetimeEvents;
  std::string _division;
  ClubSlamCycle _cycle;
  std::optional<ClubSlamPreviousCycle> _previousCycle;
  ClubSlamCourtData::Courts _courts;
  int64_t _expirationTime = 0, _cooldownUntil = 0;
  bool _isDoubleSpBoosterForbidden = false;
};

}  // namespace metagame
