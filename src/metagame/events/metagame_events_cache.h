/*
 * Puts the event list and a cache for each of several event kinds behind one interface, so that
 * screens need a single object to read events, refresh them, sign up and claim prizes. The
 * collaborators come in as Services and stay fixed, while the client and the reward claimer arrive
 * later through SetClient, which therefore has to run before anything that needs the back end.
 * Reads hand out the members directly; requests are tasks that finish later.
 */
#pragma once

#include "metagame/caches/player_tokens_cache.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/events/events_client.h"
#include "metagame/model/shop/buy_info.h"

namespace metagame {

// Declaring the class is enough here, as a shared_ptr to an incomplete type can be stored and
// copied.
class MetagameFreeKickPassCache;

class MetagameEventsCache final : public IMetagameEventsCache, public core::Object {
 public:
  // Both amounts can be set for one purchase, when gems made up for only part of the coins.
  struct Payment {
    int32_t SoftCurrency = 0, HardCurrency = 0;
  };
  struct Services {
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
    std::shared_ptr<const MetagameEventsConfig> events;
    std::shared_ptr<const MetagameTourConfigs> tours;
    std::shared_ptr<MetagamePlayerCache> player;
    std::shared_ptr<MetagameFreeKickPassCache> freeKickPass;
    // With `useGems`, gems replace missing coins. Returns what was paid.
    std::function<Payment(const BuyInfo& price, bool useGems)> pay;
  };
  explicit MetagameEventsCache(Services services);

  // The claimer itself refers to this cache, so it is only kept weakly. The caller must keep it for the whole
  // session.
  void SetClient(std::shared_ptr<MetagameEventsClient> client, std::weak_ptr<const IRewardClaimer> rewards) {
    _client = std::move(client);
    _rewards = std::move(rewards);
  }

  // This refers to the member itself, so it shows a new list as soon as one is assigned. Copy the
  // pointer to hold on to the old list. The type is written with its namespace because this method
  // hides its name inside the class.
  const std::shared_ptr<metagame::EventsList>& EventsList() const override { return _list; }
  foundation::UniqueId RefreshToken() const override { return _refreshToken; }
  std::vector<std::shared_ptr<EventItem>> AllOnGoing() const override;
  std::vector<std::shared_ptr<EventItem>> AllUpcoming() const override;

  // This pointer and the ones below are const members, so they lead to the same cache objects for
  // as long as this object lives.
  const std::shared_ptr<MetagameBullseyeCache>& BullseyeCache() const override { return _bullseye; }
  const std::shared_ptr<MetagamePopABarrelCache>& PopABarrelCache() const override { return _popABarrel; }
  const std::shared_ptr<MetagameBlitzCache>& BlitzCache() const override { return _blitz; }
  const std::shared_ptr<MetagameTournamentCache>& TournamentCache() const override { return _tournament; }
  const std::shared_ptr<MetagameFreeKickCache>& FreeKickCache() const override { return _freeKick; }
  const std::shared_ptr<MetagameBossModeCache>& BossModeCache() const override { return _bossMode; }
  const std::shared_ptr<MetagameGachaCache>& GachaCache() const override { return _gacha; }

  const TourConfig& MinEventTour() const override;
  bool UnlockedEvents() const override;
  bool EventTypeIsUnlocked(MetagameEventType type) const override;

  void Update(std::shared_ptr<metagame::EventsList> eventsList) override;
  void UpdateEventsList(const json::Value& data) override;
  void UpdateEventOfType(MetagameEventType type, const json::Value& data) override;

  bool Refreshing() const override { return _refreshing; }
  core::Task<> RefreshEvents(EventUpdated eventUpdated = {}) override;
  void SubscribeToPromotion() override;

  // The league and the metadata are passed by reference, and a coroutine keeps only the reference,
  // so callers must keep both alive until the task has ended.
  core::Task<TournamentSignUp> SignUpToTournament(const TournamentLeague& league, bool forceGems,
                                                  const PlayerTournamentMetadata& metadata) override;
  core::Task<bool> RefreshTournamentAsync(const std::string& bracketId) override;
  core::Task<> UpdateTournament() override;
  core::Task<> ExpireTournamentTryAgain() override;

  core::Task<TournamentPrize> ClaimTournamentRewards() override;
  core::Task<MetagameBagPrize> BullseyeClaimReward(int32_t gameMode, int32_t rewardIndex) override;
  core::Task<MinigamePrize> MiniGameClaimReward() override;
  core::Task<MinigameFinishedMatch> MiniGameFinish(const json::Value& report) override;
  core::Task<RewardList> PopABarrelClaimMilestone(int32_t milestoneXP) override;
  core::Task<BullseyeMatchInfo> MiniGameContinue(int32_t extraRounds) override;

 private:
  core::Task<> RefreshEventOfType(MetagameEventType type, EventUpdated eventUpdated);
  core::Task<> RefreshAfterQualification();
  void Collect(const MetagameBagPrize& prize) const;
  void Collect(const RewardList& prizes) const;

  // Members are initialised in the order of their declaration, so this has to stay above the
  // caches for their initialisers to be able to read it.
  const Services _services;
  // Fixed at construction, so a configuration that changes later doesn't alter this list.
  const std::vector<MetagameEventType> _enabledEventTypes;
  std::shared_ptr<MetagameEventsClient> _client;
  // Has to be locked before each use, which gives null once the owner has let go of the claimer.
  std::weak_ptr<const IRewardClaimer> _rewards;
  std::shared_ptr<metagame::EventsList> _list;
  foundation::UniqueId _refreshToken;
  bool _refreshing = false;

  const std::shared_ptr<MetagameBullseyeCache> _bullseye;
  const std::shared_ptr<MetagameTournamentCache> _tournament;
  const std::shared_ptr<MetagameGachaCache> _gacha;
  const std::shared_ptr<MetagamePopABarrelCache> _popABarrel;
  const std::shared_ptr<MetagameFreeKickCache> _freeKick;
  const std::shared_ptr<MetagameBossModeCache> _bossMode;
  const std::shared_ptr<MetagameBlitzCache> _blitz;
  // Declared last and so destroyed first, while the caches above still exist.
  std::vector<core::Connection> _kindsChanged;
};

}  // namespace metagame
