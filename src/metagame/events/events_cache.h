#pragma once

#include "engine/core/task.h"
#include "foundation/security/unique_id.h"
#include "metagame/caches/metagame_cache.h"
#include "metagame/model/events/events_list.h"
#include "metagame/model/leagues/player_tournament.h"
#include "metagame/model/rewards/bag_prize.h"

namespace metagame {

struct BullseyeMatchInfo;
struct MinigameFinishedMatch;
class MetagameBlitzCache;
class MetagameBossModeCache;
class MetagameBullseyeCache;
class MetagameFreeKickCache;
class MetagameGachaCache;
class MetagamePopABarrelCache;
class MetagameTournamentCache;

// The cache of one kind of event, which stores what the back end says about it.
class IUpdatableCache {
 public:
  virtual ~IUpdatableCache() = default;
  virtual void UpdateCache(const json::Value& data) = 0;
};

struct TournamentSignUp {
  bool HasSignedUp = false;
  int64_t SoftCurrencyPaid = 0;
  int32_t HardCurrencyPaid = 0;
};
struct TournamentPrize {
  MetagameBagPrize Prize;
  std::shared_ptr<TournamentBracket> Bracket;  // the bracket of this prize; null if no prize was waiting
};
struct MinigamePrize {
  MetagameBagPrize Prize;
  std::string RewardBagType;
  bool AreOthersWaiting = false;
};

// All timed events, with a cache for each kind. Observers of this cache are also notified when one of those
// changes. Requests whose answers change nothing here are sent with MetagameEventsClient.
class IMetagameEventsCache : public MetagameCache<IMetagameEventsCache> {
 public:
  virtual const std::shared_ptr<metagame::EventsList>& EventsList() const = 0;  // null before the first load
  virtual foundation::UniqueId RefreshToken() const = 0;                        // changes with each new list
  virtual std::vector<std::shared_ptr<EventItem>> AllOnGoing() const = 0;  // those that the player may see
  virtual std::vector<std::shared_ptr<EventItem>> AllUpcoming() const = 0;

  virtual const std::shared_ptr<MetagameBullseyeCache>& BullseyeCache() const = 0;
  virtual const std::shared_ptr<MetagamePopABarrelCache>& PopABarrelCache() const = 0;
  virtual const std::shared_ptr<MetagameBlitzCache>& BlitzCache() const = 0;
  virtual const std::shared_ptr<MetagameTournamentCache>& TournamentCache() const = 0;
  virtual const std::shared_ptr<MetagameFreeKickCache>& FreeKickCache() const = 0;
  virtual const std::shared_ptr<MetagameBossModeCache>& BossModeCache() const = 0;
  virtual const std::shared_ptr<MetagameGachaCache>& GachaCache() const = 0;

  virtual const TourConfig& MinEventTour() const = 0;
  virtual bool UnlockedEvents() const = 0;
  virtual bool EventTypeIsUnlocked(MetagameEventType type) const = 0;

  // These store what the back end's answers and messages say about events.
  virtual void Update(std::shared_ptr<metagame::EventsList> eventsList) = 0;
  virtual void UpdateEventsList(const json::Value& data) = 0;
  virtual void UpdateEventOfType(MetagameEventType type, const json::Value& data) = 0;

  // Requests the list of events, then the data of each kind. What can't be loaded stays as it was. The task
  // ends when the list has arrived. `eventUpdated` is called later, whenever the data of a kind arrives.
  using EventUpdated = std::function<void(MetagameEventType type)>;
  virtual bool Refreshing() const = 0;
  virtual core::Task<> RefreshEvents(EventUpdated eventUpdated = {}) = 0;
  virtual void SubscribeToPromotion() = 0;  // to messages about bullseye events and tournament rounds

  virtual core::Task<TournamentSignUp> SignUpToTournament(const TournamentLeague& league, bool forceGems,
                                                          const PlayerTournamentMetadata& metadata) = 0;
  virtual core::Task<bool> RefreshTournamentAsync(const std::string& bracketId) = 0;  // false if nothing new
  virtual core::Task<> UpdateTournament() = 0;
  virtual core::Task<> ExpireTournamentTryAgain() = 0;

  // These credit the prizes to the player before their tasks end.
  virtual core::Task<TournamentPrize> ClaimTournamentRewards() = 0;
  virtual core::Task<MetagameBagPrize> BullseyeClaimReward(int32_t gameMode, int32_t rewardIndex) = 0;
  virtual core::Task<MinigamePrize> MiniGameClaimReward() = 0;
  // `report` is made by the finished match.
  virtual core::Task<MinigameFinishedMatch> MiniGameFinish(const json::Value& report) = 0;
  virtual core::Task<RewardList> PopABarrelClaimMilestone(int32_t milestoneXP) = 0;
  virtual core::Task<BullseyeMatchInfo> MiniGameContinue(int32_t extraRounds) = 0;  // only super bullseye
};

}  // namespace metagame
