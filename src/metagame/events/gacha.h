#pragma once

#include "metagame/caches/player_tokens_cache.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/events/events_cache.h"
#include "metagame/model/events/gacha.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

class PlayerInventoryCache;

// The current academy event and the player's progress in it.
class MetagameGachaCache final : public MetagameCache<MetagameGachaCache>,
                                 public IUpdatableCache,
                                 public IPlayerTokensAvailability,
                                 public core::Object {
 public:
  struct Services {
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
  };
  bool IsVideoSeenThisSession = false;

  explicit MetagameGachaCache(Services services) : _services(std::move(services)) {}

  void UpdateCache(const json::Value& data) override;  // {"response": academy or null}
  void UpdatePlayerGachaInformation(PlayerGachaInformation player);

  const std::optional<metagame::GachaInstance>& GachaInstance() const { return _instance; }
  bool IsAvailable() const;
  bool CheckEventAvailability() const override { return IsAvailable(); }
  std::string TokenKind() const override { return "gacha_academy"; }
  bool IsUnlocked() const { return _services.player->HasUnlockedTour(Configuration().TourIdToUnlock); }
  // False shortly before the event ends, when tickets are no longer sold.
  bool IsTicketPurchaseAvailable() const;
  bool IsTicketPopupEnabled() const { return Configuration().BuyTicketPopupEnabled; }
  bool IsMultiPullEnabled() const { return Configuration().MultiPullEnabled; }
  bool IsOnFinal24Hours() const { return _instance && SecondsToEnd() <= 86400; }
  int64_t SecondsToEnd() const;  // negative after the end; 0 without an academy
  bool PlayerHasEnoughTicketsToPlay(const IPlayerTokensCache& tokens) const;

  bool HasSeenGachaTutorial() const { return _services.seen->HasSeen("gacha_tutorial"); }
  void SetSeenGachaTutorial() { _services.seen->MarkSeen("gacha_tutorial"); }
  bool HasSeenIntroVideo() const { return _services.seen->HasSeen("GachaRouletteIntroVideo"); }
  void SetSeenIntroVideo() {
    _services.seen->MarkSeen("GachaRouletteIntroVideo");
    IsVideoSeenThisSession = true;
  }

 private:
  const configuration::GachaConfiguration& Configuration() const {
    return _services.configuration->RemoteConfiguration().GachaConfiguration;
  }
  bool WillRunFor(int64_t seconds) const;

  const Services _services;
  std::optional<metagame::GachaInstance> _instance;
};

// Returns `prize`, or the tour's fallback if `prize` is tickets for an event that has ended.
GachaPrize EvaluatePrizeFallback(const GachaPrize& prize, const GachaTourConfiguration& tour,
                                 const IPlayerTokensCache& tokensCache);

// The player has paid for draws, but this version knows none of the prizes.
class GachaDrawUnusableResponseException final : public core::Error {
 public:
  GachaDrawUnusableResponseException(const std::string& message, int32_t drawsCharged)
      : Error(message), DrawsCharged(drawsCharged) {}
  const int32_t DrawsCharged;
};

// `asked` is the academy before the draws. Unknown prizes are logged and left out.
DrawGachaPrizesResult IdentifyPrizes(const GachaInstance& asked, int32_t pulls,
                                     const GachaNewDrawResponseDTO& response,
                                     const IPlayerTokensCache& tokensCache);

class MetagameGachaClient final {
 public:
  struct Services {
    std::shared_ptr<net::IMetagameClientQueue> queue;
    std::shared_ptr<MetagameGachaCache> gacha;
    std::shared_ptr<IPlayerTokensCache> tokens;
    std::shared_ptr<const IRewardClaimer> rewards;
    std::shared_ptr<const PlayerInventoryCache> inventory;
  };
  explicit MetagameGachaClient(Services services) : _services(std::move(services)) {}

  // Takes the tickets and credits the prizes as soon as the answer arrives.
  core::Task<DrawGachaPrizesResult> RequestDrawGachaPrizesAsync(int32_t pulls);

 private:
  const Services _services;
};

}  // namespace metagame
