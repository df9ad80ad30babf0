#pragma once

#include "metagame/events/events_cache.h"
#include "metagame/model/events/bullseye.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/player/metagame_player_cache.h"

namespace metagame {

// Where a bullseye match is played. Read with json::Read.
struct BullseyeMatchInfo {
  std::string MatchId, Region, Ip, ProxyAddress;
  int32_t Port = 0;
  json::Value ProtocolConfig, GameplayConfig;
};

// The player's latest match of the super bullseye.
struct SuperBullseyeMatchProgress {
  int32_t Score = 0, BallsUsed = 0;
  int32_t HardCurrencyCost = 0;  // the price for continuing
};
struct SuperBullseyeMatchMetadata {
  int32_t MatchCount = 0;
  std::string EntryType;
  SuperBullseyeMatchProgress RegularProgress;
  std::vector<SuperBullseyeMatchProgress> ContinueProgress;  // per continuation; Score is the total so far
};
struct MiniGameLatestMatchSummary {
  int32_t ContinueCount = 0, PremiumRoundsCount = 0;
  std::optional<SuperBullseyeMatchMetadata> MatchMetadata;
};

// The current bullseye event and the player's progress in it. All boolean functions return false if there
// is no event.
class MetagameBullseyeCache final : public MetagameCache<MetagameBullseyeCache>,
                                    public IUpdatableCache,
                                    public core::Object {
 public:
  struct Services {
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
    std::shared_ptr<const MetagameEventsConfig> config;
    std::shared_ptr<const MetagameTourConfigs> tours;
    std::shared_ptr<const foundation::IClock> clock;
  };
  core::Event<int32_t> AddedTickets;  // with the player's new total
  core::Event<> SeenTransition;       // raised when the player has seen the notice of the last hours
  std::string CurrentMatchId;
  int32_t RewardIndex = 0;  // index of the reward that the last match earned

  explicit MetagameBullseyeCache(Services services) : _services(std::move(services)) {}

  // Stores a new bullseye, changes of the current one and the latest match, as far as `data` has them. If it
  // throws, nothing has changed.
  void UpdateCache(const json::Value& data) override;

  const std::optional<Bullseye>& CurrentBullseye() const { return _bullseye; }
  // The shop's packs with tickets.
  const std::vector<std::string>& TicketPacks() const { return _ticketPacks; }
  const std::vector<BullseyeRewards>& Rewards() const { return _rewards; }
  const std::optional<MiniGameLatestMatchSummary>& LatestMatchSummary() const { return _latestMatch; }

  bool IsAvailable() const {
    return _bullseye && BullseyeExtensions::IsAvailable(*_bullseye, *_services.clock);
  }
  bool IsActive() const { return _bullseye && BullseyeExtensions::IsActive(*_bullseye, *_services.clock); }
  bool CanStart() const {
    return _bullseye && BullseyeExtensions::EventCanStart(*_bullseye, *_services.clock);
  }
  bool IsLastHours() const;
  int64_t TimeLeft() const;  // seconds until runs can't begin any more; then until the last tickets expire
  bool HasPendingRewards() const { return _bullseye && _bullseye->HasPendingRewards; }
  const TourConfig& MinBullseyeTour() const;
  bool UnlockedBullseye() const;

  bool ShouldSeeFreeTicket() const {
    return IsAvailable() && _bullseye->TicketsFree > 0 && UnlockedBullseye();
  }
  bool ShouldSeeNewEvent() const { return IsAvailable() && !HasSeen(Notice::NewEvent); }
  bool ShouldSeeLastHours() const { return IsAvailable() && IsLastHours() && !HasSeen(Notice::LastHours); }
  enum class Notice { NewEvent, LastHours };  // each is shown once for each bullseye
  bool HasSeen(Notice notice) const;
  void SetSeen(Notice notice, bool seen = true);

  void SpendTicket();  // uses free ones first
  void AddTickets(int32_t tickets);
  void UpdateHighscore(int32_t score);

 private:
  std::string KeyOf(Notice notice) const;

  const Services _services;
  std::optional<Bullseye> _bullseye;
  std::vector<std::string> _ticketPacks;
  std::vector<BullseyeRewards> _rewards;
  std::optional<MiniGameLatestMatchSummary> _latestMatch;
};

}  // namespace metagame
